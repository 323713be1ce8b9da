#pragma once

#include <vector>

namespace tessarine::level {

/// Numbers the states of a project to which the edits of the user lead. An undo returns to a number, and with it
/// returns what follows the edits only now and then.
class EditStates {
public:
    static constexpr int kNone = -1;

    [[nodiscard]] int current() const { return m_current; }
    /// An edit has led from the current state to a new one.
    void advance() {
        m_former.push_back(m_current);
        m_current = static_cast<int>(m_former.size()) - 1;
    }
    void returnTo(int state) { m_current = state; }
    /// The state that an edit has changed into this one; `kNone` for the first.
    [[nodiscard]] int before(int state) const { return m_former[state]; }

private:
    std::vector<int> m_former{kNone};
    int m_current = 0;
};

} // namespace tessarine::level
