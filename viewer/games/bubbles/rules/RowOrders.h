#pragma once

#include "viewer/games/bubbles/rules/field/GBSField.h"

namespace tessarine::viewer::bubbles {

/// The rows that a battle or a hint has asked to have added or removed. They are served between shots, but for a
/// row that a hint has promised: it goes before the next shot is judged.
class RowOrders {
public:
    /// From now on the field is kept at this height; a negative one ends that.
    void want(int rows) {
        m_wanted = rows;
        m_lastServed.reset();
    }
    void removeMore(int rows) { m_toRemove += rows; }
    /// The player has changed the field.
    void onShot() { m_lastServed.reset(); }

    /// Gives the rows to add, or -1 to remove one, or 0.
    [[nodiscard]] int serve(const GBSField& field);
    [[nodiscard]] int toRemove() const { return m_toRemove; }

private:
    int m_wanted = -1;
    int m_toRemove = 0;
    /// The field's height and its last row when the wanted height was last worked toward.
    std::optional<std::pair<int, int>> m_lastServed;
};

/// As a battle and "rows_num" count it.
[[nodiscard]] inline int heightOf(const GBSField& field) {
    return field.isSecond() ? field.massHeight() : field.usedRows();
}

} // namespace tessarine::viewer::bubbles
