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

    /// Advances the children, also while the template is invisible.
    void timer(float dt) override;
    void draw(IGRender& render) override;
    /// A row is drawn neither turned nor scaled, so it is not touched that way either.
    GVec2f globalToLocal(GVec2f point) const override { return point - position(); }
    bool mouseDn(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool tap(const PointerEvent& event) override;
    int say(GObject* from, Message message, int value) override;

protected:
    void readParams() override;
    /// Shows a row, by its cell's number, in the children. The list behind the table may have become shorter.
    virtual void fill(int row) = 0;
    /// The parameters that name the buttons which look pressed or hovered only in the touched row.
    [[nodiscard]] virtual std::vector<std::string_view> rowButtons() const { return {}; }
    /// The parameter that names a button which this row draws disabled and keeps from acting; empty for none.
    [[nodiscard]] virtual std::string_view disabledButton(int /*row*/) { return {}; }
    /// What the children's alpha is multiplied by.
    [[nodiscard]] virtual float rowAlpha() const { return alpha(); }

    /// The table that drew this last; null before that.
    [[nodiscard]] GTable* table() const;
    /// Both are -1 for none.
    [[nodiscard]] int drawnRow() const;
    [[nodiscard]] int touchedRow() const;

private:
    /// Runs a handler of the base class for the touched row.
    template <typename Handler>
    bool inTouchedRow(Handler handler);

    Handle<GObject> m_table;
};

} // namespace tessarine::viewer
