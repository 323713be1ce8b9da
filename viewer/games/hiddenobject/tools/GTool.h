#pragma once

#include "viewer/core/scene/Keeper.h"

namespace tessarine::viewer {

class GFlyer;
class GInventory;
class GText;

/// A thing that a press puts into an inventory, and that the player later drags out of it onto what it is for.
class GTool : public GObject, public Keeper {
public:
    static constexpr ClassInfo kClass{"GTool", "tool", TypeCode{45}};
    /// In `Add` it lies in the scene, and in `Extract` it belongs to the inventory.
    enum class State { Idle, Add, ForcedAdd, Extract, Return, Remove, Hint };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    /// What a script puts into the inventory, or takes out for good, is saved there.
    [[nodiscard]] bool keeps(std::string_view state) const override {
        return (state == "forced_add" || state == "remove") && getParamObject("inv");
    }

    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool mouseOver(const PointerEvent& event) override;
    bool capturedMove(GVec2f screenPoint) override;
    bool capturedRelease(GVec2f screenPoint) override;
    void onPressLost() override;
    void sayToAll(Broadcast message) override;

    /// Dragged, or carried between two clicks.
    [[nodiscard]] bool isInHand() const { return m_dragging || m_stuck; }
    /// For an inventory that takes it back without a drop, as after a change of the screen.
    void letGo();
    /// For an inventory that it leaves for good: when a script of its use asks for that, it doesn't go back afterwards.
    void noteRemoved() { m_isRemoved = true; }

protected:
    void readParams() override;
    void reset() override;
    bool needsReset() const override { return isGiven("state"); }
    void enterState(int code) override;

private:
    [[nodiscard]] bool listens() const { return takesInput(); }
    /// Initialises an object that the tool needs before its screen was visited, and warns of that.
    void forceInit(GObject& object, const char* operation, const char* deed, const char* what = "object") const;
    [[nodiscard]] GInventory* inventory(const char* operation,
                                        const char* deed = "trying to extract itself from") const;
    void stateAdd(bool isReturn);
    void stateRemove();
    void stateHint();
    void saveScale() { m_savedScale = {sx(), sy()}; }
    void restoreScale();

    void toggleStuck();
    /// The point is in the parent's coordinates.
    void drag(GVec2f point);
    void drop();
    bool dropOnListedTarget();
    bool dropOnZone();
    /// Above 0 the tool is used up, below 0 it goes back, and with 0 it stays.
    void dispose(int how);
    void showText();
    void hideText();

    GVec2f m_grabOffset;
    GVec2f m_savedScale{1, 1};
    Handle<GText> m_text;
    /// Nothing while no text was shown for a set time.
    std::optional<float> m_textTimeLeft;
    Handle<GFlyer> m_hintFlyer;
    Handle<GObject> m_hintFlyerHome;
    bool m_pressed = false;
    bool m_dragging = false;
    /// From its inventory, since it was last dropped.
    bool m_isRemoved = false;
    /// One click takes the tool up and the next puts it down.
    bool m_sticks = false;
    bool m_stuck = false;
};

} // namespace tessarine::viewer
