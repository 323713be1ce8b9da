#include "viewer/games/bubbles/rules/RowOrders.h"

namespace tessarine::viewer::bubbles {

int RowOrders::serve(const GBSField& field) {
    const std::pair now{heightOf(field), field.usedRows()};
    // A field that does not follow, being pinned or of a kind without new rows, would never be handed to the player.
    if (m_lastServed == now) {
        m_wanted = -1;
        m_toRemove = 0;
    }
    const int missing = m_wanted < 0 ? 0 : std::min(m_wanted, field.geometry().rows) - now.first;
    m_lastServed = missing != 0 ? std::optional(now) : std::nullopt;
    if (missing < 0)
        m_toRemove = -missing;
    if (m_toRemove == 0)
        return missing;
    --m_toRemove;
    return -1;
}

} // namespace tessarine::viewer::bubbles
