#pragma once

#include "viewer/core/scene/Keeper.h"
#include "viewer/games/hiddenobject/CellRef.h"
#include "viewer/games/hiddenobject/Flight.h"

namespace tessarine::viewer {

/// Keeps the things that the player has picked up, one in each cell of a table, and remembers them for each player.
class GInventory : public GObject, public Keeper {
public:
    static constexpr ClassInfo kClass{"GInventory", "inventory", TypeCode{36}};
    enum class State { Idle, Add, Remove, Extract, Return, Pos };
    /// The sender is to be added; with the value 1, the one that was taken out goes back to its own cell.
    static constexpr Message kAdd{3};
    /// The sender leaves for good; with the value 1 it is taken out for use, and its cell waits for it.
    static constexpr Message kTake{4};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onLoaded() override;
    void onScreenVisit() override;
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    int say(GObject* from, Message message, int value) override;

    /// What is on its way into a closed bag is there at once.
    void moveFlights(float dt);
    /// To be told when a tool that stays outside is let go.
    void save() const;
    /// Whether the player no longer has an object, which was used up or sold. The shop asks for it later, when the
    /// object may have begun anew or belong to another player.
    void noteGone(const GObject& object, bool isGone) const;
    /// Whether an object is the player's, also before a visit has put it into the table.
    [[nodiscard]] bool stores(const GObject& object) const;
    /// Whether it is in any inventory, on whatever screen.
    [[nodiscard]] static bool isHeld(const GObject& object);
    /// Brings the cell of an object into view; false when it has none.
    bool scrollToItem(int objectId);

protected:
    void readParams() override;
    bool needsReset() const override { return false; }
    void enterState(int code) override;

private:
    struct GInventoryItem {
        int objectId = kNoId;
        hidden::CellRef cell;
        /// Its place among the held ones, to which it returns after it was taken out.
        std::size_t index = 0;
        hidden::Flight flight;
        float elapsed = 0;
    };
    using Items = std::vector<GInventoryItem>;

    [[nodiscard]] std::string savedKey() const { return formatText("inv%did", id()); }
    [[nodiscard]] bool addsFirst() const { return getParamInt("add_begin") != 0; }
    [[nodiscard]] bool canHold(GObject& object) const;
    [[nodiscard]] static const GInventoryItem* find(const Items& items, int objectId);
    /// The objects that the options name or, without options, those that are held.
    [[nodiscard]] std::vector<GObject*> storedObjects() const;
    /// An object that was taken out is held all the same while the player has it in his hand.
    [[nodiscard]] bool holdsExtracted() const;
    /// Another player finds what he has himself, and what the former one had where a visit would find it.
    void followPlayer();
    /// All that the former player held or had taken out.
    [[nodiscard]] std::vector<Handle<GObject>> takeFromPlayer();
    void putBack(GObject& object);
    /// Fills the table anew, but for one object that is to stay where it is.
    void rebuild(int exceptId);
    /// A tool belongs to the inventory that holds it, whichever a press would have put it into.
    void own(GObject& object) const;
    void add(GObject& object, bool isReturn);
    /// A thing is in one inventory at a time, or a used one would be back in the other at the next visit.
    void takeFromOthers(GObject& object) const;
    void land(GObject& object, GInventoryItem item);
    [[nodiscard]] hidden::CellRef putIntoCell(GObject& object, const hidden::CellRef& waiting);
    void take(GObject& object, bool forUse);
    /// Its cell no longer waits for it.
    void forgetExtracted(const GObject& object);
    void bringIntoScene(GObject& object);

    Handle<GTable> m_table;
    Items m_flying;
    Items m_held;
    GInventoryItem m_extracted;
    /// Out of the inventory since the screen was entered.
    std::vector<Handle<GObject>> m_takenOut;
    /// Whose things these are.
    KnownPlayer m_player;
    hidden::Flight::Speeds m_speeds;
    bool m_started = false;
    bool m_rebuildPending = false;
};

} // namespace tessarine::viewer
