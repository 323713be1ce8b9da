#pragma once

#include "viewer/games/bubbles/rules/shots/ColorChoice.h"
#include "viewer/games/bubbles/scene/Play.h"

namespace tessarine::viewer::bubbles {

/// Gives the gun of "bs2" its bubbles, and the field the colours of its new ones.
class Dealer {
public:
    /// `weights` are those of whichever level is played.
    Dealer(Play& play, const ColorWeights& weights)
        : m_play(play), m_gun(play.board.gun), m_field(play.board.field), m_weights(weights), m_choice(m_field) {}

    /// Those that wait as a game begins.
    void dealFirstColors();
    void useThirdBubble(bool used);
    /// Moves the waiting bubbles up into the empty gun, and deals one more.
    void reload();
    /// One of the field's colours or that of the next bubble; 0 when there is none.
    [[nodiscard]] int newColor() { return choose(m_gun.next.color); }
    /// No bubble that can be matched has another colour than the one in the gun.
    [[nodiscard]] bool holdsLastColor() const;

private:
    [[nodiscard]] int choose(int waitingColor) { return m_choice.getColor(m_gun.muzzle(), m_weights, waitingColor); }
    [[nodiscard]] int colorOfField() { return choose(0); }
    void replaceVanishedColors();

    Play& m_play;
    Gun& m_gun;
    GBSField& m_field;
    const ColorWeights& m_weights;
    ColorChoice m_choice;
};

} // namespace tessarine::viewer::bubbles
