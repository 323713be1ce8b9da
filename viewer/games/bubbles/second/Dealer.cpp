/*
 * Chooses colours for the bubbles that wait in the gun, all through one weighted choice over the
 * field. A reload first replaces waiting colours that the field has lost, if the settings ask for
 * it, then advances the gun and fills its last waiting place.
 */
#include "viewer/games/bubbles/second/Dealer.h"

namespace tessarine::viewer::bubbles {

void Dealer::dealFirstColors() {
    // A level may begin without one ordinary colour.
    m_gun.next.color = std::max(colorOfField(), 1);
    // Comes second, because newColor() hands the colour of the next bubble to the choice.
    useThirdBubble(m_gun.hasThird);
}

void Dealer::useThirdBubble(bool used) {
    m_gun.hasThird = used;
    m_gun.third.color = used ? newColor() : 0;
}

void Dealer::replaceVanishedColors() {
    const ColorSet present = m_field.colors();
    for (GBSBubble* waiting : {&m_gun.next, &m_gun.third}) {
        if (waiting->color > 0 && !present.empty() && !present.contains(waiting->color))
            waiting->color = colorOfField();
    }
}

void Dealer::reload() {
    if (m_play.settings.keepsColorsPresent && !m_play.keepsRestoredColors)
        replaceVanishedColors();
    if (m_play.advanceGun())
        (m_gun.hasThird ? m_gun.third : m_gun.next).color = std::max(newColor(), 1);
    m_gun.load();
}

// Also true when the field has no matchable bubble at all.
bool Dealer::holdsLastColor() const {
    return std::ranges::none_of(m_field.cells(), [this](const GBSBubble& bubble) {
        return m_field.isMatchable(bubble) && bubble.color != m_gun.current.color;
    });
}

} // namespace tessarine::viewer::bubbles
