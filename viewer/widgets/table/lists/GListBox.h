#pragma once

#include "viewer/core/GObject.h"

#include <functional>

namespace tessarine::viewer {

/// A plain scrolling list of lines for the program's own tools. Whoever makes it sets its fields.
class GListBox : public GObject {
public:
    static constexpr ClassInfo kClass{"GListBox", "", TypeCode{8}};
    static constexpr float kLineHeight = 20;

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;

    void addItem(std::string text) { items.push_back(std::move(text)); }

    std::vector<std::string> items;
    int selected = -1;
    int firstVisible = 0;
    int visibleLines = 1;
    bool separators = false;
    bool highlightsSelection = true;
    /// Scrolls to the end whenever the number of items changes.
    bool followsNewItems = false;

protected:
    int enterNamedState(std::string_view, GObject*) override { return -1; }

private:
    [[nodiscard]] int count() const { return static_cast<int>(items.size()); }
    [[nodiscard]] int itemAt(GVec2f point) const { return truncateToInt(point.y / kLineHeight) + firstVisible; }
    [[nodiscard]] bool hasMoreBelow() const { return visibleLines < count() - firstVisible; }
    /// Lets `react` see the point and whether it hits the box, then hands the event to every child.
    bool handle(InputHandler handler, const PointerEvent& event, const std::function<void(GVec2f, bool)>& react);
    void drag(GVec2f point);
    void drawLines(IGRender& render) const;

    float m_pressY = 0;
    int m_hovered = -1;
    int m_seenCount = 0;
    bool m_dragging = false;
};

} // namespace tessarine::viewer
