#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/script/Process.h"

#include <set>

namespace tessarine::viewer {

struct CommandResult;
struct SoundPlayParams;

/// An image with a script. Each "st" child of its element is a state, whose children are commands. They are read
/// whenever the state is entered, so other objects may rewrite them.
class GMachine : public GObject {
public:
    static constexpr ClassInfo kClass{"GMachine", "machine", TypeCode::Machine};
    /// How a command names the machine itself, and the sender of its current state.
    static constexpr int kThis = -2;
    static constexpr int kGuest = -3;

    GMachine(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }

    void onScreenVisit() override;
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    /// A window without a picture of its own covers what lies below those in it.
    bool hitTest(GVec2f point) override;
    bool mouseDn(const PointerEvent& event) override;
    bool capturedMove(GVec2f screenPoint) override;
    bool capturedRelease(GVec2f screenPoint) override;
    void sayToAll(Broadcast message) override;

    std::string_view getStateName() const override { return m_stateName; }
    /// One that has not begun yet, such as on a global screen, is in its first state.
    bool isState(std::string_view name) const override;
    /// Also finds a state by a name that it had before an update of the game, and gives the present one.
    std::optional<std::string_view> findStateName(std::string_view name) const override;
    /// For a later visit: goes on in a state of which some commands are done for good.
    void goOn(const std::string& state, int done);
    /// How many commands of its state it has begun, while it runs these, or 0.
    [[nodiscard]] int begunCommands() const { return m_begun; }
    /// The last state that anybody else has put it into since the visit began, or its first one. It may have gone on by
    /// itself.
    [[nodiscard]] const std::string& toldState() const { return m_toldState; }
    /// Whether it may get from one state to another without the player.
    [[nodiscard]] bool comesByItself(const std::string& from, const std::string& to) const;
    /// The element of a state, or null.
    [[nodiscard]] GData* findState(std::string_view name) const;
    /// The object that a command's "obj" stands for, initialised. One that is missing is logged.
    [[nodiscard]] GObject* target(int id);
    /// A loop of a "memo" machine is heard on its own screen, at each visit. What a machine says ends what it said
    /// before. A "memo" machine that is left while it waits for something says the rest at the next visit.
    void playSound(int soundId, SoundPlayParams params);
    /// So does its music, unless another "memo" machine has chosen since. Without an id it is silent.
    void playMusic(int soundId, bool loop, int fade);

    /// Set while a process that takes time lives.
    bool running = false;

protected:
    int enterNamedState(std::string_view name, GObject* sender) override;
    void enterState(int code) override;
    void onDestroy() override;

private:
    /// Enters the next state of what it does.
    void follow(std::string_view name, GObject* sender);
    /// Goes on to a state once something is done.
    void leadOn(const std::string& state, bool byClick);
    void cancelProcesses();
    void stopLoops();
    void runCommands(const GData& stateElement);
    /// For a command that is done for good: only what takes time goes on, and the last one leads on.
    CommandResult runAgain(const GData& command, bool isLast);
    void updateRunning();
    /// Lets every process act, drops those that are done, and follows the first "go" among them.
    template <typename Action>
    void driveProcesses(Action action);

    std::string m_stateName;
    std::string m_toldState;
    bool m_follows = false;
    /// How many commands of the state that it is about to enter are done for good.
    int m_done = 0;
    int m_begun = 0;
    /// Shared, so that a process outlives a state change that it sets off itself.
    std::vector<std::shared_ptr<Process>> m_processes;
    /// Counts state changes; whoever sees it move knows that the state it works for is over.
    unsigned m_entry = 0;
    bool m_entered = false;
    /// The channels of its looping sounds, by the sound.
    std::map<int, int> m_loops;
    /// The channel on which it speaks.
    int m_voice = kNoId;
    /// The player has left in the middle of a line, and hears the rest in the same state.
    bool m_isCutShort = false;
    int m_music = kNoId;
    int m_musicFade = 0;
    mutable std::set<std::string, std::less<>> m_lastingNames;
};

} // namespace tessarine::viewer
