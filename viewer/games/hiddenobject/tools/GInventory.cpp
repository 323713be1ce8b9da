/*
 * Moves objects between the scene, a flight towards the table, a table cell and the player's hand,
 * and saves the ids of those he has. An added object flies, lands in a cell and joins the held
 * ones; one taken out for use leaves its cell empty until it returns or is given up. With options
 * present the saved list is what counts: the table is rebuilt from it, so a change has to be saved
 * before a rebuild. Requests and timer steps first check whether the player has changed, since
 * that restarts everything from the new player's list.
 */
#include "viewer/games/hiddenobject/tools/GInventory.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/games/hiddenobject/tools/GTool.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// Also has those of rooms that the player hasn't entered since the start of the game.
struct Inventories : IGService {
    std::vector<Handle<GInventory>> all;
};

TableCell* giveCell(GTable& table, GObject& object, bool isFirst) {
    // Whatever the player finds is his.
    table.makeRoom();
    return isFirst ? table.setObjectCell(0, 0, object) : table.addObjectCell(object);
}

} // namespace

StateNames GInventory::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Add, "add", "Takes in the object that \"obj\" names"},
        {State::Remove, "remove", "Removes the object that \"obj\" names; another Set has to hide it"},
        {State::Extract, "extract", "Hands out the object that \"obj\" names"},
        {State::Return, "return", "Takes back the object handed out last"},
        {State::Pos, "pos", "Writes the cell of \"obj\" into \"posRow\" and \"posCol\""},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GInventory::onLoaded() {
    // The list is shared through the engine, which lets one inventory find and empty another that
    // lies on a different screen.
    std::vector<Handle<GInventory>>& all = engine().services.registerService<Inventories>().all;
    std::erase(all, nullptr);
    all.emplace_back(this);
}

// Goes through what was taken out since the last visit. A frozen object that still has a parent
// stays on the list; the others are forgotten, after being detached if their parent is not their
// home.
void GInventory::onScreenVisit() {
    // What another player has taken out is put back at the start.
    if (m_player.hasChanged(engine()))
        return;
    // What came from another scene would lie in this one, and could be taken again. Its own takes it back.
    std::erase_if(m_takenOut, [](const Handle<GObject>& object) {
        const GObject* parent = object ? object->parent() : nullptr;
        if (parent && object->isFrozen())
            return false;
        if (parent && !parent->isHomeOf(*object))
            object->detach();
        return true;
    });
}

void GInventory::readParams() {
    if (!hasParams())
        passClk = PassClick::Ignore;
    m_speeds = hidden::Flight::Speeds::of(*this);
}

void GInventory::start() {
    m_started = true;
    GObject::start();
    m_table = getParamObject<GTable>("table");
    const bool isAnother = m_player.follow(engine());
    // Must come before the rebuild, which replaces the held list with that of the new player.
    const std::vector<Handle<GObject>> former = isAnother ? takeFromPlayer() : std::vector<Handle<GObject>>();
    // What is still on its way has been saved, and is put into the table with the rest.
    if (engine().options()) {
        // Without options the flights go on, because a rebuild would then look at the held objects
        // alone and lose those in the air.
        for (const GInventoryItem& item : std::exchange(m_flying, {})) {
            if (GObject* object = getObject(item.objectId))
                object->angle = item.flight.startAngle();
        }
    }
    rebuild(kNoId);
    for (const GInventoryItem& item : m_held) {
        if (auto* tool = getObject<GTool>(item.objectId))
            tool->letGo();
    }
    // An object in the hand may have been saved as the player's, and the rebuild has then put it
    // into a cell. It can't be taken out as well.
    if (find(m_held, m_extracted.objectId))
        m_extracted = {};
    // What the new player holds too has just been put into the table and must stay there.
    for (const Handle<GObject>& object : former) {
        if (object && !find(m_held, object->id()))
            putBack(*object);
    }
}

void GInventory::followPlayer() {
    if (m_player.hasChanged(engine()))
        start();
}

// The held and flying lists are copied, not emptied; that is left to the start. The result may
// have nulls, and an object in the hand may occur twice, as it is also among those taken out.
std::vector<Handle<GObject>> GInventory::takeFromPlayer() {
    std::vector<Handle<GObject>> taken = std::exchange(m_takenOut, {});
    for (const Items& items : {m_held, m_flying, Items{std::exchange(m_extracted, {})}}) {
        for (const GInventoryItem& item : items)
            taken.emplace_back(getObject(item.objectId));
    }
    return taken;
}

void GInventory::putBack(GObject& object) {
    if (auto* tool = object.as<GTool>())
        tool->letGo();
    object.setParam("in_table", "0");
    object.detach();
    // The visit no longer finds it here.
    object.ensureInit();
    // The home is looked for only in the tree that this inventory lies in. An object from
    // elsewhere stays detached.
    const std::vector<GObject*> scene = getRoot().descendants();
    const auto home = std::ranges::find_if(scene, [&](const GObject* each) { return each->isHomeOf(object); });
    // The next visit brings back the others.
    if (home == scene.end())
        return;
    (*home)->insert(object);
    (*home)->orderAsListed();
    object.initAnew();
    (*home)->sortChildren();
}

// Refuses screens, stages and anything that is or contains an inventory. The table and all that
// surrounds it are refused too, since putting one of them into the table would make it its own
// ancestor.
bool GInventory::canHold(GObject& object) const {
    if (object.getType() == TypeCode::Screen || object.getType() == TypeCode::Stage || object.as<GInventory>() ||
        !object.findByType<GInventory>().empty())
        return false;
    for (const GObject* around = getParamObject("table"); around; around = around->parent()) {
        if (around == &object)
            return false;
    }
    return true;
}

// The pointer leads into the list itself, so it is good only until that list changes.
const GInventory::GInventoryItem* GInventory::find(const Items& items, int objectId) {
    const auto found = std::ranges::find(items, objectId, &GInventoryItem::objectId);
    return found != items.end() ? &*found : nullptr;
}

// Works before the first start, as the saved list is read directly. Ids without a loaded object,
// objects that can't be held and repeated ids are skipped: 7, 3, 7 gives 7 and 3. With options
// this also covers objects still in flight.
std::vector<GObject*> GInventory::storedObjects() const {
    std::vector<int> ids;
    if (const GOptions* options = engine().options())
        ids = parseIntList(options->getPlayerStr(savedKey()));
    else
        std::ranges::transform(m_held, std::back_inserter(ids), &GInventoryItem::objectId);
    std::vector<GObject*> objects;
    for (const int each : ids) {
        GObject* object = engine().objects.at(each);
        if (object && canHold(*object) && std::ranges::find(objects, object) == objects.end())
            objects.push_back(object);
    }
    return objects;
}

bool GInventory::stores(const GObject& object) const {
    const std::vector<GObject*> stored = storedObjects();
    return std::ranges::find(stored, &object) != stored.end();
}

bool GInventory::isHeld(const GObject& object) {
    return std::ranges::any_of(object.engine().services.registerService<Inventories>().all,
                               [&](const GInventory* each) { return each && each->stores(object); });
}

bool GInventory::holdsExtracted() const {
    const auto* tool = getObject<GTool>(m_extracted.objectId);
    return getParamBool("save_extr") || (tool && tool->isInHand());
}

void GInventory::save() const {
    std::vector<int> ids;
    for (const Items* items : {&m_held, &m_flying})
        std::ranges::transform(*items, std::back_inserter(ids), &GInventoryItem::objectId);
    if (m_extracted.objectId != kNoId && holdsExtracted())
        ids.push_back(m_extracted.objectId);
    std::vector<int> distinct;
    // Repeated ids are saved once, at their first place, except that the last id of all keeps the
    // last place. Held 5 and 8 with 5 flying in again make 5, 8, 5, which is saved as 8, 5.
    for (std::size_t i = 0; i < ids.size(); ++i) {
        if (i + 1 == ids.size() || (ids[i] != ids.back() && std::ranges::find(distinct, ids[i]) == distinct.end()))
            distinct.push_back(ids[i]);
    }
    GOptions* options = engine().options();
    // After a change of player the lists still describe the former one, and must not be written
    // over what the new one has.
    if (!options || m_player.hasChanged(engine()) || options->getPlayerStr(savedKey()) == joinInts(distinct))
        return;
    options->setPlayerStr(savedKey(), joinInts(distinct));
    saveSoon(engine());
}

void GInventory::rebuild(int exceptId) {
    m_rebuildPending = false;
    std::vector<GObject*> objects = storedObjects();
    std::erase_if(objects, [exceptId](const GObject* each) { return each->id() == exceptId; });
    // All at once: a script of one of them may hand out another, and so have the list saved.
    m_held.clear();
    for (const GObject* object : objects)
        m_held.push_back({.objectId = object->id()});
    GTable* table = m_table;
    if (!table)
        return;
    table->ensureInit().start();
    table->liftCellProtection();
    table->clear();
    for (GObject* object : objects) {
        // It takes part in each visit, as it would lying on the screen.
        object->beginning().initForVisit();
        object->beginning().start();
        // Looked up only after its scripts have run, since they may have had it taken out or given
        // it a cell already.
        const auto item = std::ranges::find(m_held, object->id(), &GInventoryItem::objectId);
        if (item == m_held.end() || item->cell)
            continue;
        object->visible = true;
        own(*object);
        if (auto* tool = object->as<GTool>())
            tool->state(GTool::State::Extract);
        table->getStage().insert(*object);
        // Added at the end even with "add_begin", because the saved list is already in the order
        // wanted.
        item->cell = {*table, giveCell(*table, *object, false)};
        object->setParam("in_table", "1");
    }
}

void GInventory::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    for (GObject* object : storedObjects()) {
        // An object from a room not yet entered may never have been initialised, so that is done
        // before it is asked for its resources.
        object->ensureInit().getResources(lists);
        if (object->clip.hasImage())
            lists.video.push_back(object->clip.res());
    }
}

// Each state but Idle is a command: it is carried out at once and the state falls back to Idle.
// Changes go through say, so they get the same checks as messages from other objects. A position
// is written only for a held object with a cell; otherwise the two parameters keep their values.
void GInventory::enterState(int code) {
    recordState(code);
    if (is(State::Idle))
        return;
    GObject* object = getParamObject("obj");
    if (is(State::Add)) {
        say(object, kAdd, 1);
    } else if (is(State::Remove) || is(State::Extract)) {
        say(object, kTake, is(State::Extract));
    } else if (is(State::Return)) {
        say(getObject(m_extracted.objectId), kAdd, 1);
        // A successful return has emptied this already; it matters when the object is gone or was
        // refused.
        m_extracted = {};
    } else if (const GInventoryItem* item = object ? find(m_held, object->id()) : nullptr; item && item->cell) {
        setParamInt("posRow", item->cell->row);
        setParamInt("posCol", item->cell->column);
    }
    state(State::Idle);
}

// Gives 0 only when there is no sender; an object that can't be held still gets 1. A return counts
// as one only for the object that is out: if that is 12, the value 1 from 15 is an ordinary
// addition.
int GInventory::say(GObject* from, Message message, int value) {
    if (!from)
        return 0;
    // One that was never started knows nothing of what the player holds, and would save that.
    if (!m_started)
        start();
    // Noted before the player is followed, because a restart may clear it.
    const int inHand = m_extracted.objectId;
    followPlayer();
    // What the former player had in his hand is not for the next one.
    if (message == kAdd && value == 1 && from->id() == inHand && m_extracted.objectId != inHand)
        return 1;
    if (message == kAdd && canHold(*from))
        add(*from, value == 1 && from->id() == m_extracted.objectId);
    else if (message == kTake)
        take(*from, value == 1);
    if (m_table)
        m_table->refresh();
    return 1;
}

void GInventory::takeFromOthers(GObject& object) const {
    // Inventories that were never started are asked as well, since stores reads the saved list.
    // Taking the object out then starts them.
    for (GInventory* other : engine().services.registerService<Inventories>().all) {
        if (other && other != this && other->stores(object))
            other->say(&object, kTake, 0);
    }
}

void GInventory::noteGone(const GObject& object, bool isGone) const {
    const std::string key = formatText("obj%dgone", object.id());
    GOptions* options = engine().options();
    if (!options || (options->getPlayerInt(key) != 0) == isGone)
        return;
    options->setPlayerInt(key, isGone);
    saveSoon(engine());
}

void GInventory::own(GObject& object) const {
    if (object.as<GTool>())
        object.setParamInt("inv", id());
}

// A new object ends up in a fresh cell, while a returning one takes back its record with the
// waiting cell and its place in the list. The others must let go first, because their removal may
// move the object to another parent.
void GInventory::add(GObject& object, bool isReturn) {
    takeFromOthers(object);
    own(object);
    noteGone(object, false);
    GInventoryItem item{.objectId = object.id()};
    if (isReturn) {
        item = std::exchange(m_extracted, {});
    } else {
        m_rebuildPending = true;
        forgetExtracted(object);
    }
    // Added again on its way, it would stay as its flight has turned it.
    if (const GInventoryItem* flying = find(m_flying, object.id()))
        object.angle = flying->flight.startAngle();
    // Without a table the target is where the object already is. With one, the object is moved
    // into the table's stage before the target is worked out, as the target is in the coordinates
    // of its parent.
    GVec2f target = object.position();
    if (GTable* table = m_table) {
        table->getStage().insert(object);
        const GVec2f inTable = item.cell ? table->layout().cellCentre(*item.cell.get()) : table->box().centre();
        target = object.screenToParent(table->localToScreen(inTable));
    }
    item.flight = hidden::Flight(object, target, m_speeds);
    item.elapsed = 0;
    // In a closed bag no time passes, and the object would lie where it was until that is opened.
    if (!isVisible())
        return land(object, item);
    m_flying.insert(addsFirst() ? m_flying.begin() : m_flying.end(), item);
    // Saved at take-off, so an object in flight is not lost if the game ends before it lands.
    save();
}

void GInventory::timer(float dt) {
    GObject::timer(dt);
    followPlayer();
    moveFlights(dt);
}

void GInventory::moveFlights(float dt) {
    for (std::size_t i = 0; i < m_flying.size();) {
        GInventoryItem& item = m_flying[i];
        GObject* object = getObject(item.objectId);
        // Time is added only while the object exists and the inventory is visible. A missing
        // object is dropped without landing, and in a closed bag the flight ends at once.
        if (object && isVisible() && !item.flight.isOverAt(item.elapsed += dt)) {
            item.flight.place(*object, item.elapsed);
            ++i;
            continue;
        }
        // Copied and erased before landing, because the landing saves both lists and rebuilds the
        // table only when no flight is left. The index stays, as the next flight has moved into
        // this place.
        const GInventoryItem arrived = item;
        m_flying.erase(m_flying.begin() + static_cast<std::ptrdiff_t>(i));
        if (object)
            land(*object, arrived);
    }
}

void GInventory::land(GObject& object, GInventoryItem item) {
    object.setParam("in_table", "1");
    object.angle = item.flight.startAngle();
    if (const GInventoryItem* held = find(m_held, item.objectId)) {
        logMessage("\nGInventory WARNING!!! Trying to add item which is already in inventory");
        if (m_table && object.parent() != m_table.get()) {
            const hidden::CellRef cell = putIntoCell(object, held->cell);
            std::ranges::find(m_held, item.objectId, &GInventoryItem::objectId)->cell = cell;
        }
    } else {
        // With A, B, C held and B taken out from index 1, B goes back between A and C. C, from
        // index 2, finds only two left and goes to the end. A new object goes to the front with
        // "add_begin", otherwise to the end.
        const bool hasOwnPlace = item.cell && item.index < m_held.size();
        const std::size_t place = hasOwnPlace ? item.index : (addsFirst() && !item.cell ? 0 : m_held.size());
        if (m_table)
            item.cell = putIntoCell(object, item.cell);
        m_held.insert(m_held.begin() + static_cast<std::ptrdiff_t>(std::min(place, m_held.size())), item);
    }
    save();
    // Waits for the last flight, since a rebuild would put objects still in the air straight into
    // cells. The object in the hand is left out, as it may be in the saved list too.
    if (m_flying.empty() && m_rebuildPending)
        rebuild(m_extracted.objectId);
}

hidden::CellRef GInventory::putIntoCell(GObject& object, const hidden::CellRef& waiting) {
    // Callers make sure that there is a table. A waiting cell is filled again; without one the
    // object gets a new cell.
    GTable& table = *m_table;
    if (waiting) {
        table.replaceCellObject(waiting->row, waiting->column, &object);
        return waiting;
    }
    return {table, giveCell(table, object, addsFirst())};
}

// Also handles an object that is in neither list, such as the one in the hand when it is used up:
// then only its waiting cell is given up.
void GInventory::take(GObject& object, bool forUse) {
    object.setParam("in_table", "0");
    std::optional<GInventoryItem> taken;
    if (const GInventoryItem* flying = find(m_flying, object.id())) {
        taken = *flying;
        object.angle = flying->flight.startAngle();
    }
    const GInventoryItem* held = find(m_held, object.id());
    if (held) {
        taken = *held;
        // Worked out before the erasure below, which leaves the pointer invalid; the third held
        // object gets index 2.
        taken->index = static_cast<std::size_t>(held - m_held.data());
    }
    const bool wasHeld = held != nullptr;
    for (Items* items : {&m_flying, &m_held})
        std::erase_if(*items, [&](const GInventoryItem& each) { return each.objectId == object.id(); });

    if (taken && forUse) {
        // Only one cell waits at a time, so the cell of the object taken out before is removed.
        // The new one's cell is merely emptied, which keeps its place.
        std::exchange(m_extracted, *taken).cell.remove();
        if (const hidden::CellRef& cell = taken->cell)
            cell.table().replaceCellObject(cell->row, cell->column, nullptr);
    } else if (taken) {
        taken->cell.remove();
    }
    if (!forUse) {
        forgetExtracted(object);
        if (auto* tool = object.as<GTool>())
            tool->noteRemoved();
    }
    if (taken)
        m_takenOut.emplace_back(&object);
    // One caught in flight stays where it is.
    if (wasHeld)
        bringIntoScene(object);
    save();
}

void GInventory::forgetExtracted(const GObject& object) {
    if (object.id() == m_extracted.objectId)
        std::exchange(m_extracted, {}).cell.remove();
}

void GInventory::bringIntoScene(GObject& object) {
    object.visible = true;
    const GObject* screen = getObject(engine().navigation.currentScreenId);
    if (!screen)
        return;
    // An object in a table cell doesn't count as lying on the screen, even if the table is on it.
    // The object named by "ret" comes first in any case.
    const bool isOnScreen = object.getStage().parent() == screen && !object.parent()->as<GTable>();
    if (GObject* home = getParamObject("ret"))
        home->insert(object);
    else if (!isOnScreen)
        getStage().insert(object);
}

bool GInventory::scrollToItem(int objectId) {
    // Objects in flight or in the hand are not found here.
    const GInventoryItem* item = find(m_held, objectId);
    if (!item || !item->cell)
        return false;
    const hidden::CellRef cell = item->cell;
    GTable& table = cell.table();
    // A first line beyond the last page would make the table start over.
    const auto firstLine = [](const TableAxis& axis, int line) {
        return std::max(std::min(line, axis.last + 1 - axis.visible), 0);
    };
    const int column = firstLine(table.layout().columns, cell->column);
    const int row = firstLine(table.layout().rows, cell->row);
    table.setFirstCol(column);
    table.setFirstRow(row);
    table.state(GTable::State::Refresh);
    return true;
}

} // namespace tessarine::viewer
