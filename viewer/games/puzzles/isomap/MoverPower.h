#pragma once

#include "viewer/widgets/basic/displays/StartValue.h"

namespace tessarine::viewer::isomap {

/// A mover's power. It lives in the parameter "pow", where scripts and partners change it, or with "powsave" in the
/// player's options.
class MoverPower {
public:
    explicit MoverPower(GObject& mover) : m_mover(mover) {}

    void readParams();
    /// For a new visit: what it was before the last one, or what a script has set since. What is saved stays.
    void beginAnew();
    /// Takes over what others have written.
    void refresh();
    /// On the display that "objlife" names.
    void show() const;
    void set(float value);
    /// Keeps the result between 0 and the maximum.
    void addWithinLimits(float change);

    [[nodiscard]] float value() const { return m_value; }
    [[nodiscard]] float max() const { return m_max; }
    /// Below this the mover asks for its healing item.
    [[nodiscard]] float min() const { return m_min; }
    /// From 0 to 1.
    [[nodiscard]] float share() const;

private:
    void followPlayer();
    void loadSaved();
    void save() const;

    GObject& m_mover;
    StartValue m_start{"pow"};
    float m_value = 0;
    float m_max = 0;
    float m_min = 0;
    int m_displayId = -1;
    bool m_saved = false;
};

} // namespace tessarine::viewer::isomap
