#pragma once

#include "viewer/games/bubbles/rules/field/GBSField.h"

namespace tessarine::viewer::bubbles {

/// Moves a tall field so that its lowest rows are in sight.
class Scroll {
public:
    /// At once, as a level starts: all but the last `maxRows` go above the top edge. Gives the number of those rows.
    static int hideTopRows(GBSField& field, int maxRows) {
        const int hidden = maxRows > 0 ? std::max(field.massHeight() - maxRows, 0) : 0;
        field.shiftY(static_cast<float>(-hidden * field.geometry().rowHeight) - field.mesh().shift());
        return hidden;
    }

    /// After a shot. False when the field can stay where it is.
    bool plan(const GBSField& field, int maxRows) {
        // So many more may show before the field moves up.
        constexpr int kSlack = 2;
        const int visible = field.visibleRows();
        const int rows = visible < maxRows ? std::clamp(field.massHeight() - visible, 0, maxRows - visible)
                                           : std::min(maxRows + kSlack - visible, 0);
        m_stepsLeft = std::abs(rows) * field.geometry().radius;
        m_target = field.mesh().shift() + static_cast<float>(rows * field.geometry().rowHeight);
        return m_stepsLeft > 0;
    }
    /// False when it has arrived.
    bool step(GBSField& field) {
        field.shiftY((m_target - field.mesh().shift()) / static_cast<float>(std::max(m_stepsLeft, 1)));
        return --m_stepsLeft > 0;
    }

private:
    int m_stepsLeft = 0;
    float m_target = 0;
};

} // namespace tessarine::viewer::bubbles
