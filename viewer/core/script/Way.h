#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tessarine::viewer {

/// How a machine has gone on by itself since it was told of what happens only once. The next visit has it go the same
/// way again, to where it was left. A round leads nowhere, and is left out.
class Way {
public:
    struct Step {
        std::string state;
        /// The player has set it off.
        bool isPlayers = false;
    };

    Way() = default;
    /// As `text` has written it.
    explicit Way(std::string_view text);
    [[nodiscard]] std::string text() const;
    [[nodiscard]] const std::vector<Step>& steps() const { return m_steps; }
    /// Whether the machine still is where it leads.
    [[nodiscard]] bool isFollowed() const { return m_isFollowed; }

    void begin(std::string_view state);
    void goOn(Step step);
    /// For a state into which somebody else has put the machine: that belongs to the way only if it has come through.
    void leaveFor(std::string_view state) { m_isFollowed = returnTo(state); }
    /// Leaves it before the last step that the player has set off, and tells whether there is one.
    bool undo();

private:
    bool returnTo(std::string_view state);

    std::vector<Step> m_steps;
    bool m_isFollowed = false;
};

} // namespace tessarine::viewer
