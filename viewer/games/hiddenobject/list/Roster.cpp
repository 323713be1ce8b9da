/*
 * Turns the objects that name a list into a running game. A deal undoes the previous game,
 * describes the suitable objects as plain candidates, has these ordered and chosen from, and turns
 * the verdicts into visibility, a queue and a record of what is in play. Later calls draw on that:
 * the queue supplies replacements, and the recorded parents tell where a found object goes back
 * to. The containers hold handles that can turn null, so they are checked or filtered before use.
 */
#include "viewer/games/hiddenobject/list/Roster.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/games/hiddenobject/Pick.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

#include <algorithm>

namespace tessarine::viewer::hidden {
namespace {

// A candidate's index is its place in `objects`. deal() needs it to get from a verdict back to the
// object, whatever order the candidates have by then.
std::vector<Candidate> describe(const std::vector<GHiddenObject*>& objects) {
    // Texts that are no rows are numbered below 0.
    std::map<std::string, int> ownTexts;
    std::vector<Candidate> described;
    for (const GHiddenObject* object : objects) {
        const GHiddenObject::Traits& traits = object->traits();
        // emplace() keeps an existing entry, so equal texts share a number: "apple", "pear",
        // "apple" give -1, -2, -1. Rows are 0 or more and can't collide with these.
        const int text = object->row() >= 0
                             ? object->row()
                             : ownTexts.emplace(object->text(), -1 - static_cast<int>(ownTexts.size())).first->second;
        described.push_back({described.size(), text, traits.kind, traits.session, object->findCount(), traits.randomKey,
                             object->position(), traits.forced, traits.preferred});
    }
    return described;
}

} // namespace

std::vector<GHiddenObject*> Roster::ownObjects() const {
    std::vector<GHiddenObject*> own;
    for (const int screenId : m_list.engine().navigation.screenIds) {
        if (const GObject* screen = m_list.getObject(screenId); screen && screen->initCount() > 0)
            std::ranges::copy_if(screen->findByType<GHiddenObject>(), std::back_inserter(own),
                                 [this](const GHiddenObject* each) { return each->list() == &m_list; });
    }
    return own;
}

std::vector<GHiddenObject*> Roster::gather() {
    // A game that is started again without a new visit to the screen would lack what was found in the last.
    for (const GHiddenInfo& info : std::exchange(m_inPlay, {})) {
        if (info.object && info.parent && info.object->wasFound())
            info.object->returnTo(*info.parent);
    }
    std::vector<GHiddenObject*> suited;
    for (GHiddenObject* object : ownObjects()) {
        object->withdraw();
        // A list of kit 2 refuses kit 3 and also objects without a kit, which have -1. A list
        // whose own kit is below 0 takes them all.
        const bool isOfOtherKit = m_settings.kit >= 0 && m_settings.kit != object->traits().kit;
        // deal() later shows those again whose verdict is Shown or Active.
        if (isOfOtherKit || m_settings.selection.hidesOthers)
            object->visible = false;
        if (!isOfOtherKit && object->suits(m_settings))
            suited.push_back(object);
    }
    return suited;
}

int Roster::deal(std::optional<int> session) {
    using Fate = Selection::Fate;
    const std::vector<GHiddenObject*> objects = gather();
    SelectionRules rules = m_settings.selection;
    rules.session = session;
    std::vector<Candidate> described = describe(objects);
    orderCandidates(described, rules, m_list.engine().random);
    const Selection selection = choose(described, rules, m_list.engine().random);

    // Emptied before the early returns below, so that a game which can't be dealt keeps nothing of
    // the last one.
    m_candidates.clear();
    m_queue.clear();
    // Counts refused objects too. With 7 of them and none suitable, 7 finds are asked for while
    // none can be made.
    const int all = static_cast<int>(ownObjects().size());
    if (m_settings.kind == ListKind::Nothing && all > 0) {
        logError("The search %s(%d) can't be won: it \"Shows\" nothing", m_list.getNameOrUnknown(), m_list.id());
        return all;
    }
    if (objects.empty() && all > 0) {
        logError("The search %s(%d) can't be won: none of its %d things %shas a %s to be listed by",
                 m_list.getNameOrUnknown(), m_list.id(), all, m_settings.kit >= 0 ? "fits its \"Kit\" and " : "",
                 m_settings.showsTexts() ? "text" : "picture");
        return all;
    }
    for (const auto& [index, fate] : selection.verdicts) {
        GHiddenObject& object = *objects[index];
        m_candidates.emplace_back(&object);
        // Hides queued and active objects alike. activateObject() shows the active ones, so it has
        // to come later.
        if (fate != Fate::Untouched)
            object.visible = fate == Fate::Shown;
        if (fate == Fate::Queued) {
            m_queue.emplace_back(&object);
        } else if (fate == Fate::Active) {
            // The parent is noted now, before a flight can take the object elsewhere.
            m_inPlay.push_back({&object, object.parent()});
            activateObject(object);
        }
    }
    return selection.needed;
}

void Roster::activateObject(GHiddenObject& object) {
    object.active = object.visible = true;
    m_cells.give(object);
}

// A front entry whose object is gone is dropped and also gives null, so null alone doesn't prove
// that the queue is empty.
GHiddenObject* Roster::bringInNext() {
    if (m_queue.empty())
        return nullptr;
    GHiddenObject* next = m_queue.front();
    m_queue.pop_front();
    if (next) {
        m_inPlay.push_back({next, next->parent(), true});
        activateObject(*next);
    }
    return next;
}

GHiddenObject* Roster::putBack() {
    std::vector<GHiddenObject*> gone = candidates();
    // An object that is still in flight has not reached End and can't be picked.
    std::erase_if(gone, [](const GHiddenObject* each) { return !each->is(GHiddenObject::State::End); });
    GHiddenObject* object = pickOne(gone, m_list.engine().random);
    if (!object)
        return nullptr;
    const auto info = std::ranges::find(m_inPlay, object, [](const GHiddenInfo& each) { return each.object.get(); });
    // There is one pick per call: if it came from the queue or its parent is gone, no other is
    // tried.
    if (info == m_inPlay.end() || info->cameFromQueue || !info->parent) {
        logMessage("\nGHiddenList::state(STATE_PUTBACK): parent for object %d not found", object->id());
        return nullptr;
    }
    // The find has cleared `active`, and a flight may have hidden the object. activateObject()
    // sets both again after the return.
    object->returnTo(*info->parent);
    activateObject(*object);
    return object;
}

// One stage is flipped, that of the first candidate that is both active and visible. A second call
// on the same stage flips it back.
void Roster::mirror() const {
    const std::vector<GHiddenObject*> objects = candidates();
    const auto shown =
        std::ranges::find_if(objects, [](const GHiddenObject* each) { return each->active && each->isVisible(); });
    if (shown != objects.end()) {
        GObject& stage = (*shown)->getStage();
        stage.setScaleX(-stage.sx());
    }
}

std::vector<GHiddenObject*> Roster::candidates() const {
    std::vector<GHiddenObject*> living(m_candidates.begin(), m_candidates.end());
    std::erase(living, nullptr);
    return living;
}

std::vector<GHiddenObject*> Roster::objectsToFind() const {
    std::vector<GHiddenObject*> left = candidates();
    std::erase_if(left, [](const GHiddenObject* each) { return !each->active || each->wasFound(); });
    return left;
}

// Without candidates all_of() holds, so the answer is false.
bool Roster::hasUnfound() const {
    return !std::ranges::all_of(candidates(), &GHiddenObject::wasFound);
}

} // namespace tessarine::viewer::hidden
