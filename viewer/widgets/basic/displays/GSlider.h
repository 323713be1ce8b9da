#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// A handle in a groove that stands for a value from 0 to 1. It can scroll a list, and then follows it.
class GSlider : public GObject {
public:
    static constexpr ClassInfo kClass{"GSlider", "slider", TypeCode{93}};
    enum class State { Increase, Decrease };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    /// The handle may stand out at both ends.
    bool hitTest(GVec2f point) override;
    bool capturedMove(GVec2f screenPoint) override;
    bool capturedRelease(GVec2f screenPoint) override;

    [[nodiscard]] float value() const { return m_value; }
    /// Fires the groups of the change and tells the target.
    void setValue(float value);

protected:
    void readParams() override;
    void enterState(int code) override;

private:
    /// From 0 to 1; 0 for a list that is seen whole.
    [[nodiscard]] float listPlace() const;
    void tellEnds(float from, float to);
    [[nodiscard]] float along(GVec2f vector) const { return m_vertical ? vector.y : vector.x; }
    [[nodiscard]] float margin() const;
    [[nodiscard]] float travel() const { return along({w, h}) - 2 * margin(); }
    [[nodiscard]] float valueAt(GVec2f point) const;
    [[nodiscard]] GVec2f handlePosition() const;
    [[nodiscard]] GVec2f handleSize() const;
    [[nodiscard]] bool isOnHandle(GVec2f point) const;
    void drawPlainLook(IGRender& render) const;
    void drawGroovePart(IGRender& render, const GClip& image, float start, float length) const;

    GClip m_handle = clip;
    GClip m_groove = clip;
    GClip m_grooveBegin = clip;
    GClip m_grooveEnd = clip;
    Handle<GObject> m_target;
    float m_value = 0;
    /// Where the list was last found.
    float m_listPlace = 0;
    float m_shift = 0;
    float m_margin = 0;
    bool m_plain = false;
    bool m_vertical = false;
    bool m_reversed = false;
    bool m_dragging = false;
};

} // namespace tessarine::viewer
