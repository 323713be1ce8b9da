#pragma once

#include <utility>

namespace tessarine::viewer {

/// Tells a loss once, and again when the player has used help since and the game is still lost: the button for that
/// help may have taken the message away. What the telling itself sets off is no such help, or it could go round for
/// ever. A script may also answer it a moment later, which is cut short after some rounds.
class LossNews {
public:
    template <typename Tell>
    void tell(Tell&& tell) {
        if (std::exchange(m_isTold, true))
            return;
        ++m_tellings;
        tellMore(tell);
    }
    /// Somebody else tells of the same loss.
    template <typename Tell>
    void tellMore(Tell&& tell) {
        m_isTelling = true;
        tell();
        m_isTelling = false;
    }
    /// Before it acts.
    void onHelp() { m_isTold = m_isTold && (m_isTelling || m_tellings >= kMostTellings); }
    /// There is a move again.
    void forget() {
        m_isTold = false;
        m_tellings = 0;
    }
    [[nodiscard]] bool isTold() const { return m_isTold; }

private:
    static constexpr int kMostTellings = 10;

    int m_tellings = 0;
    bool m_isTold = false;
    bool m_isTelling = false;
};

} // namespace tessarine::viewer
