#pragma once

#include "viewer/games/hiddenobject/list/ListEntry.h"
#include "viewer/games/hiddenobject/list/ListSettings.h"
#include "viewer/games/hiddenobject/object/FlightClone.h"

namespace tessarine::viewer {

class GHiddenList;

/// One thing that the player looks for. When it is found it tells its list, and leaves the scene in the list's way.
class GHiddenObject : public GObject {
public:
    static constexpr ClassInfo kClass{"GHiddenObject", "hidobj", TypeCode{12}};
    /// `FlyFinal` and `Find` are deeds: the object stays in the state that it has.
    enum class State { Beg, Wait, Raise, Fly, FlyActor, FlyFinal, End, Find };
    /// Of the two sides of a difference, the one that is drawn and the one that is not.
    enum class Role { None, Present, Missing };

    /// What the list chooses by.
    struct Traits {
        int kind = 0;
        int session = -1;
        int kit = -1;
        int randomKey = 0;
        bool forced = false;
        bool colored = true;
        bool preferred = false;
    };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onScreenVisit() override { m_clone.remove(); }
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override { return visible && release(event, false); }
    bool tap(const PointerEvent& event) override {
        return (visible || m_role == Role::Missing) && release(event, true);
    }
    bool doubleTouch(const PointerEvent& event) override { return takesInput() && GObject::doubleTouch(event); }
    int say(GObject* from, Message message, int value) override;
    void sayToAll(Broadcast message) override;

    [[nodiscard]] const Traits& traits() const { return m_traits; }
    /// Both may be null.
    [[nodiscard]] GHiddenList* list() const;
    [[nodiscard]] GHiddenObject* linkedObject() const { return m_linked; }
    [[nodiscard]] int row() const { return getParamInt("txtID", kNoId); }
    /// The word or the sentence of its text row; without a row, its own text.
    [[nodiscard]] std::string text(bool sentence = false) const;
    [[nodiscard]] int rowImage(hidden::RowImage use) const;
    /// Whether it has what such a list shows.
    [[nodiscard]] bool suits(const hidden::ListSettings& search) const;
    [[nodiscard]] hidden::CellRef cell() const { return entry ? entry->cell : hidden::CellRef(); }
    /// Since it was last initialised.
    [[nodiscard]] bool wasFound() const { return m_wasFound; }
    [[nodiscard]] int findCount() const { return m_findCount; }
    [[nodiscard]] bool canBeFound() const;
    [[nodiscard]] bool isNewCollectable() const;

    /// Takes it out of the last game.
    void withdraw();
    /// Puts it into the scene again, as its parameters describe it.
    void returnTo(GObject& home);
    void pairWith(GHiddenObject& other, Role role);
    /// In its parent's coordinates. Only its own picture makes the flight.
    void setFlightTarget(GVec2f target);

    /// The list asks for it now.
    bool active = false;
    std::shared_ptr<hidden::ListEntry> entry;

protected:
    void readParams() override;
    void reset() override;
    bool needsReset() const override { return false; }
    int enterNamedState(std::string_view name, GObject* sender) override;
    void enterState(int code) override;
    void onDestroy() override { m_clone.remove(); }

private:
    bool release(const PointerEvent& event, bool isTap);
    /// Whether it is to be found, or was before.
    [[nodiscard]] bool heedsPress() const;
    /// True when the object was found, now or before.
    bool find();
    void revealDifference(const hidden::ListSettings& rules);
    void leaveScene(GHiddenList& owner);
    /// Until it is found.
    void hideActor() const;
    void showActor(GObject& actor);
    void fly();
    void waitForActor();
    void notifyCollections(Message message);
    void showChildren(bool shown);

    Traits m_traits;
    GClip m_background = clip;
    Handle<GHiddenList> m_list;
    Handle<GHiddenObject> m_linked;
    Role m_role = Role::None;
    int m_findCount = 0;
    bool m_wasFound = false;

    GVec2f m_target;
    hidden::Flight m_flight;
    GVec2f m_startScale;
    float m_startAlpha = 1;
    /// The list has aimed the flight, and may ask for it to shrink and fade.
    bool m_aimed = false;
    hidden::FlightClone m_clone{*this};

    /// Of a press that counts only when it is sure not to drag the stage.
    float m_touchDelay = 0;
};

} // namespace tessarine::viewer
