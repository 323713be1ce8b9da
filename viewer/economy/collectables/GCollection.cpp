/*
 * Keeps a player's finds in two lists without common ids: those since the last flush, and the
 * earlier ones. Hidden objects report through `say`; a new find is saved at once together with
 * both lists, while a flush moves the recent list into the earlier one. Starting reloads the
 * earlier list from the player's values and rebuilds the table, so changes are saved before a
 * refresh is asked for. Reaching the goal "numobj" runs the target groups, with the told goal
 * saved beside the finds.
 */
#include "viewer/economy/collectables/GCollection.h"

#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/core/scene/OwnSettings.h"
#include "viewer/economy/common/Elements.h"
#include "viewer/economy/common/Numbers.h"
#include "viewer/economy/common/Screens.h"
#include "viewer/economy/common/Widget.h"
#include "viewer/economy/economics/Resumption.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer {

using namespace economy;

namespace {

constexpr TypeCode kHiddenObject{12};
constexpr std::uint32_t kDefaultCellColor = 0x55;
constexpr std::string_view kTargetGroups = "chgOk,nstOk";

template <typename List>
bool holds(const List& list, int id) {
    return positionOf(list, id, &List::value_type::id) >= 0;
}

// An object that several screens reach gives one id, because the sets are merged.
std::set<int> idsOfLayout(const Engine& engine) {
    std::set<int> ids;
    for (const int screenId : engine.navigation.screenIds) {
        if (const auto* screen = engine.getObject<GScreen>(screenId))
            ids.merge(objectsOf(*screen));
    }
    return ids;
}

} // namespace

StateNames GCollection::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::All, "all", "Shows the collection, as \"flush\" or a pause has left it"},
        {State::Session, "session", "Shows what was found since the start"},
        {State::Flush, "flush", "Moves what was found into the collection"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GCollection::readParams() {
    clip.setRes(getParamInt("frame", kNoId));
    if (!getParamBool("showall"))
        return;
    // The loop below adds without looking for duplicates, so a second reading has to begin with an
    // empty list.
    m_known.clear();
    for (const int objectId : idsOfLayout(engine())) {
        if (const GObject* object = engine().objects.at(objectId); object && isMember(*object))
            m_known.push_back({objectId, object->getParamInt("res", kNoId)});
    }
}

// The object's own "col" must not be negative, even when "add_col" names this collection. For
// collection 7, an object with "col" 3 and an added 7 is a member; one with "col" -1 and an added
// 7 is not.
bool GCollection::isMember(const GObject& hidden) const {
    const auto namesThis = [this](const GDataPtr& element) { return element->getInt("col", kNoId) == id(); };
    return hidden.getType() == kHiddenObject && hidden.getParamInt("col", kNoId) >= 0 &&
           (namesThis(hidden.sharedParams()) || std::ranges::any_of(hidden.params().findGroup("add_col"), namesThis));
}

GCollection::Collectables GCollection::loadStored() {
    // What another player has found would be stored as this one's.
    if (m_values.areAnothers())
        m_found.clear();
    m_values.noteLoad();
    const GData& values = m_values.element();
    const std::vector<int> images = values.getIntArray(numbered("col", id(), "res"));
    Collectables stored;
    for (int position = 0; const int objectId : values.getIntArray(numbered("col", id(), "id"))) {
        // The position advances for skipped ids too, so each id keeps its own image. An id beyond
        // the end of the image list gets `kNoId`.
        const int image = valueAt(images, position++, kNoId);
        const GObject* object = engine().objects.at(objectId);
        // An update of the game may have deleted the picture.
        const bool isLost = object && !engine().images.findClip(image);
        // Recent finds are in the saved list as well. Leaving them out here keeps `saveStored`
        // from writing them twice.
        if (!holds(m_found, objectId))
            stored.push_back({objectId, isLost ? object->getParamInt("res", kNoId) : image});
    }
    return stored;
}

// Replaces both saved lists, in which equal positions belong together. `m_stored` must be freshly
// loaded: `collect` gets that from `isCollected`, and `flush` loads it itself.
void GCollection::saveStored() {
    std::vector<int> ids;
    std::vector<int> images;
    for (const Collectables* list : {&m_stored, &m_found}) {
        for (const Collectable& each : *list) {
            ids.push_back(each.id);
            images.push_back(each.res);
        }
    }
    m_values.element().setAttr(numbered("col", id(), "id"), joinInts(ids));
    m_values.element().setAttr(numbered("col", id(), "res"), joinInts(images));
}

bool GCollection::isCollected(int objectId) {
    // A hidden object may ask before this one has started.
    m_stored = loadStored();
    return holds(m_stored, objectId) || holds(m_found, objectId);
}

void GCollection::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"frame"});
    // The braces are evaluated from left to right, so after a change of player `m_found` is
    // emptied before it is copied.
    for (const Collectables& list : {loadStored(), m_found, m_known}) {
        for (const Collectable& each : list)
            preload(lists, each.res);
    }
}

void GCollection::onLoaded() {
    // A table begins anew at each visit, while what is on a global screen has started once and for all.
    engine().services.registerService<Resumption>().prepare(*this, [this] {
        GObject* table = getParamObject("table");
        if (GScreen* screen = table && !screenOf(*this) ? screenOf(*table) : nullptr)
            accompany(*screen, *this);
    });
}

void GCollection::start() {
    GObject::start();
    m_stored = loadStored();
    fillTable();
}

void GCollection::timer(float dt) {
    GObject::timer(dt);
    if (m_values.areAnothers())
        m_stored = loadStored();
    // Comes after the reload, since `fillTable` draws the lists as they stand.
    if (m_values.takeChange())
        fillTable();
    if (std::exchange(m_isNewVisit, false)) {
        // An update of the game may ask for fewer.
        checkTarget();
        remindOfTarget();
    }
}

// With 4 stored, 9 found since the flush, 4, 9 and 15 known and "showall" set, the state All lists
// 4, then 9 and 15 as known ones. Session lists 9, then 15.
void GCollection::fillTable() {
    GTable* table = Widgets(*this)["table"].emptiedTable();
    if (!table)
        return log("GTableList::start() wrong tbl=%d", getParamInt("table", kNoId));
    // Copies, since a cell's template runs scripts.
    const Collectables shown = is(State::All) ? m_stored : m_found;
    for (const Collectable& each : shown) {
        TableCell* cell = table->addImageCell(each.res, clip.res());
        if (cell && getParamBool("use_color"))
            cell->color = IGColor::fromRgb(getParamHex("c_notfound", kDefaultCellColor));
    }
    for (const Collectable& each : getParamBool("showall") ? m_known : Collectables()) {
        if (!holds(m_stored, each.id) && !holds(shown, each.id))
            table->addImageCell(each.res);
    }
}

void GCollection::enterState(int code) {
    recordState(code);
    if (is(State::Flush)) {
        say(this, kFlush, 0);
        // The refresh inside `say` still ran in the state Flush and drew the emptied `m_found`.
        // The one below draws the stored list, so it has to follow this change.
        recordState(State::All);
    }
    refreshFor(*this);
}

void GCollection::sayToAll(Broadcast message) {
    if (message == Broadcast::Pause || message == Broadcast::Close)
        say(this, kFlush, 0);
    GObject::sayToAll(message);
}

// Answers 0 only for a find that was collected before. Any other message gets 1, also one that
// nothing here handles.
int GCollection::say(GObject* from, Message message, int) {
    ensureInit();
    const bool fromHidden = from && from->getType() == kHiddenObject;
    if (message == kFound && fromHidden)
        return collect(*from) ? 1 : 0;
    if (message == kRegister && fromHidden)
        enlist(*from);
    if (message == kFlush) {
        flush();
        // Without a sender the flush happens, but the table stays as it is.
        if (from)
            refreshFor(*from);
    }
    return 1;
}

bool GCollection::collect(GObject& hidden) {
    if (isCollected(hidden.id()))
        return false;
    m_found.push_back({hidden.id(), hidden.clip.res()});
    // At once, since the game may be killed, or closed on a screen without this collection.
    saveStored();
    saveSoon(engine());
    checkTarget();
    refreshFor(hidden);
    return true;
}

// The first entry for an id stays, with its image. Without "showall" it is still noted, and its
// image is preloaded.
void GCollection::enlist(GObject& hidden) {
    if (holds(m_known, hidden.id()))
        return;
    m_known.push_back({hidden.id(), hidden.clip.res()});
    if (getParamBool("showall"))
        refreshFor(hidden);
}

void GCollection::flush() {
    // Loading comes first: after a change of player it empties `m_found`, whose entries would
    // otherwise go to the new player.
    m_stored = loadStored();
    std::ranges::copy(std::exchange(m_found, {}), std::back_inserter(m_stored));
    saveStored();
    checkTarget();
}

// Counts stored finds alone: with a goal of 5, four stored and one recent find, the groups wait
// for the flush. The saved value is the last goal told, so 5 does not pass again, while a goal
// raised to 8 needs eight stored.
void GCollection::checkTarget() {
    const int target = getParamInt("numobj");
    const std::string told = numbered("col", id(), "told");
    GData& values = m_values.element();
    if (target > values.getInt(told) && countOf(m_stored) >= target) {
        // Saved with what the groups hand out.
        values.setValueInt(told, target);
        saveSoon(engine());
        OnceTold& telling = OnceTold::of(*this);
        // A script that asks for more sets another goal.
        if (engine().services.registerService<OwnSettings>(engine()).isSet(*this, "numobj"))
            return telling.tell(*this, kTargetGroups);
        // An update of the game that does so gives nothing twice, but its end leads on as before.
        telling.leadAgain(*this, true);
        telling.tellRest(*this, kTargetGroups);
    }
}

void GCollection::remindOfTarget() {
    const int target = getParamInt("numobj");
    const std::string told = numbered("col", id(), "told");
    // A goal lowered since then counts as told too: 8 told covers a goal of 5.
    if (target > 0 && m_values.element().getInt(told) >= target)
        OnceTold::of(*this).tellRest(*this, kTargetGroups);
}

// Redraws only for a sender under the same root as this object or its table; other finds show at
// the next start.
void GCollection::refreshFor(GObject& sender) {
    GObject* table = getParamObject("table");
    if (&sender.getRoot() == &getRoot() || (table && &sender.getRoot() == &table->getRoot()))
        start();
}

} // namespace tessarine::viewer
