#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/scene/Keeper.h"

namespace tessarine::viewer {

class GActiveZoneManager;

/// A rectangle of the scene that waits for a click, or for an object to be dropped on it, and works through a list of
/// reactions. Its origin is its top left corner.
class GActiveZone : public GObject, public Keeper {
public:
    static constexpr ClassInfo kClass{"GActiveZone", "activezone", TypeCode{100}};
    enum class State { Disabled, Active, Work, Reset, Hint };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    [[nodiscard]] bool keeps(std::string_view) const override { return m_saves; }
    void onLoaded() override;
    void start() override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool acceptDrop(GObject& dropped) override;

    [[nodiscard]] GRectf area() const { return {0, 0, w, h}; }
    [[nodiscard]] bool isCoveredBy(GObject& object) { return intersects(object, area()); }
    /// Whether it is active and the condition on another object, if it has one, holds.
    [[nodiscard]] bool checkCondition() const;
    /// The first object that one of the remaining reactions waits for, or null.
    [[nodiscard]] GObject* awaitedObject() const;

    /// The one that has collected this zone.
    Handle<GActiveZoneManager> manager;

protected:
    void readParams() override;
    void reset() override;
    void goOn() override { visible = is(State::Active); }
    bool needsReset() const override { return isGiven("state"); }
    void enterState(int code) override;

private:
    struct GReaction {
        /// In the designer's order.
        int place = 0;
        /// -1 waits for a click.
        int drop = kNoId;
        int object = kNoId;
        std::string objectState;
        std::string zoneState;
    };

    [[nodiscard]] std::string savedKey(const char* value) const { return formatText("azones.z%d.%s", id(), value); }
    void readReactions();
    /// Goes on after the reactions that the player has been through, which `done` has by place. An update of the game
    /// may have moved them, added some or deleted some: he keeps to those that he has left, in their new order. False
    /// when some are missing.
    [[nodiscard]] bool goOnAfter(std::size_t count, const std::string& names, std::vector<int> done);
    /// Finds the reaction that the player has reached, and gives the saved state; empty when there is none.
    std::string findProgress();
    /// Enters the state that was saved, at the reaction that was reached; false when there is none.
    bool restoreState();
    void awaitReaction(std::size_t index);
    /// Fires the current reaction if this is what it waits for.
    bool react(int dropped);
    void enterFirstState();
    /// A state that is kept is its player's alone: another one finds his own, or the first.
    void followPlayer();

    std::vector<GReaction> m_reactions;
    /// What saved games call them, in the designer's order.
    std::string m_names;
    std::size_t m_current = 0;
    bool m_saves = false;
    /// Whose state it is, when it is saved.
    KnownPlayer m_player;
};

} // namespace tessarine::viewer
