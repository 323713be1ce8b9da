#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

class GTable;

/// The base of an object that a table draws once in each of its cells (`addObjectCell` by reference). It is filled from
/// a row before that row is drawn, and from the touched row before its children get a press or a release. Outside the
/// table it is invisible.
class RowTemplate : public GObject {
public:
    using GObject::GObject;
    /// Only "idle".
    StateNames stateNames() const override;

    bool init() override;
    /// Advances the children, also while the template is invisible.
    void timer(float dt) override;
    /// To draw a button disabled in one row, override this and call it under a `GButton::Disguise`.
    void draw(IGRender& render) override;
    /// A row is drawn neither turned nor scaled, so it is not touched that way either.
    GVec2f globalToLocal(GVec2f point) const override { return point - position(); }
    bool mouseDn(const PointerEvent& event) override { return fillTouched() && GObject::mouseDn(event); }
    bool mouseUp(const PointerEvent& event) override { return fillTouched() && GObject::mouseUp(event); }
    bool tap(const PointerEvent& event) override { return fillTouched() && GObject::tap(event); }
    int say(GObject* from, Message message, int value) override;

protected:
    /// Shows a row, by its cell's number, in the children. The list behind the table may have become shorter.
    virtual void fill(int row) = 0;
    /// The parameters that name the buttons which look pressed or hovered only in the touched row.
    [[nodiscard]] virtual std::vector<std::string_view> rowButtons() const { return {}; }
    /// What the children's alpha is multiplied by.
    [[nodiscard]] virtual float rowAlpha() const { return alpha(); }

    /// The table that drew this last; null before that.
    [[nodiscard]] GTable* table() const;
    /// Both are -1 for none.
    [[nodiscard]] int drawnRow() const;
    [[nodiscard]] int touchedRow() const;

private:
    /// False while invisible.
    bool fillTouched();

    Handle<GObject> m_table;
};

} // namespace tessarine::viewer
