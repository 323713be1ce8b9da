#pragma once

#include "viewer/core/Handle.h"
#include "viewer/core/services/IGService.h"
#include "viewer/core/services/ServiceInterfaces.h"

#include <optional>

namespace tessarine::viewer {

class IGRender;
struct Player;

/// The Viewer's side of the script debugger: it asks for breakpoints, and holds the game at one until it may go on.
/// A subclass supplies the transport.
class IDebugger : public IGService, public IBreakPoints {
public:
    struct GBreakPoint {
        int id = kNoId;
        /// "*" stands for every state.
        std::string state;
        /// A parameter that the object must have set, or "name=value" for one that must have that value; or empty.
        std::string parameter = {};

        [[nodiscard]] bool covers(const GObject& object) const;
        friend bool operator==(const GBreakPoint&, const GBreakPoint&) = default;
    };

    explicit IDebugger(Player& player) : m_player(player) {}

    /// Connects to "DebuggerIP" and "DebuggerPort"; false when the configuration lacks one of them.
    bool connectFromConfig();
    /// Polls once a second.
    void update(int elapsedMs) override;
    bool setBreakpoint(const GBreakPoint& breakpoint);
    void onBreakPoint(GObject& machine) override;
    /// Frames the object that the editor wants to see, for a few seconds.
    void drawHighlight(IGRender& render);
    [[nodiscard]] const std::vector<GBreakPoint>& breakpoints() const { return m_breakpoints; }

protected:
    virtual void connect(const std::string& address, int port) = 0;
    virtual bool send(const std::string& text) = 0;
    /// Nothing while no message has arrived.
    virtual std::optional<std::string> receive() = 0;
    /// Passes the time between two looks at a breakpoint. False when the game must go on without the debugger's word.
    virtual bool sleep(int milliseconds) = 0;

    /// Asks for one command and carries it out.
    void poll();
    /// The connection is lost, and with it every breakpoint.
    void disconnect();

    /// Set by the transport.
    bool m_connected = false;

private:
    enum class Action { None, Add, Continue, Remove, Describe, Highlight };
    struct Command {
        Action action = Action::None;
        GBreakPoint breakpoint;
    };

    /// A text that is no JSON is logged under the name of the operation.
    [[nodiscard]] static std::optional<Command> parse(const std::string& text, const char* operation);
    void apply(const Command& command);
    /// Sends the object's state, its parameters and the values that it has by now.
    void describe(const GObject& object);
    [[nodiscard]] bool stopsAt(const GObject& machine) const;
    /// Whether it was the debugger's Continue that ended the wait.
    bool waitAt(const GObject& machine);

    Player& m_player;
    std::vector<GBreakPoint> m_breakpoints;
    Handle<GObject> m_highlighted;
    int m_highlightMs = 0;
    int m_pollTime = 0;
};

} // namespace tessarine::viewer
