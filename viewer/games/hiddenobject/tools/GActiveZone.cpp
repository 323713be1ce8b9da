/*
 * Runs a zone that answers clicks and dropped objects with a fixed sequence of reactions.
 * `mouseDn` and `acceptDrop` lead to `react`, which compares the input with the awaited reaction,
 * passes a change on to another object, moves on by one and puts the zone into its next state.
 * With "saveopt" the state and the progress are kept in the player's options. `findProgress` reads
 * them back and fits them to the present list of reactions, so it must run before the saved state
 * is entered.
 */
#include "viewer/games/hiddenobject/tools/GActiveZone.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/options/SavedRows.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/games/hiddenobject/tools/GActiveZoneManager.h"
#include "viewer/media/render/IGRender.h"

#include <numeric>

namespace tessarine::viewer {
namespace {

constexpr float kInactiveAlpha = 0.2F;
constexpr std::string_view kNameSeparator = "|";

/// A condition without a state asks nothing of the state, unless being in one is what the object is for.
bool hasState(const GObject& object, const std::string& wanted) {
    const TypeCode type = object.getType();
    // For these types an empty name is compared like any other, so the condition holds only while
    // the object has no state name.
    const bool isKnownByState =
        type == TypeCode::Machine || type == TypeCode::Button || type == GActiveZone::kClass.type;
    return (wanted.empty() && !isKnownByState) || object.getStateName() == wanted;
}

std::string valueOf(GObject& object, const std::string& path) {
    const auto* options = object.as<GOptions>();
    if (!options)
        return object.getParam(path);
    // A parameter of the options object itself goes before a value of the player.
    return object.params().hasPath(path) ? object.params().getValue(path) : options->getPlayerStr(path);
}

std::vector<std::string> splitNames(const std::string& joined) {
    const std::vector<std::string_view> names = strTok(joined, kNameSeparator);
    // The views point into `joined`, so the names are copied to outlive it.
    return {names.begin(), names.end()};
}

/// The zones that were loaded before the options.
class EarlyZones : public IGService {
public:
    void add(GActiveZone& zone) { m_zones.emplace_back(&zone); }
    void onOptionsCreate() override {
        // The list is emptied before the calls, so a zone may register again during its own
        // without disturbing the loop. A zone that has gone in the meantime is skipped.
        for (const Handle<GActiveZone>& zone : std::exchange(m_zones, {})) {
            if (zone)
                zone->onLoaded();
        }
    }

private:
    std::vector<Handle<GActiveZone>> m_zones;
};

} // namespace

StateNames GActiveZone::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Disabled, "disabled", "Takes no clicks, and doesn't show its image"},
        {State::Active, "active", "Can be used"},
        {State::Work, "work", "Counts as used"},
        {State::Reset, "reset", "Can be used from the start again"},
        {State::Hint, "hint", "Has the manager point at it"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

/// The saved game follows an update of this zone also while the player is elsewhere.
void GActiveZone::onLoaded() {
    // Without options there is nowhere to save yet. The zone is then put on a list, and this runs
    // again when they are created.
    m_saves = getParamBool("saveopt") && engine().options();
    if (m_saves)
        (void)findProgress();
    else if (getParamBool("saveopt"))
        engine().services.registerService<EarlyZones>().add(*this);
}

void GActiveZone::readParams() {
    m_saves = getParamBool("saveopt") && engine().options();
}

void GActiveZone::reset() {
    // The result doesn't matter here, because the first state is entered in either case.
    m_player.follow(engine());
    enterFirstState();
}

void GActiveZone::enterFirstState() {
    if (!restoreState()) {
        awaitReaction(0);
        // A name that isn't a state gives a negative result, and the zone is then disabled.
        if (state(getParamStr("state", "disabled")) < 0)
            state(State::Disabled);
    }
}

void GActiveZone::followPlayer() {
    // Another player has other progress, so the zone starts over from what is saved for that one.
    if (m_saves && m_player.follow(engine()))
        enterFirstState();
}

void GActiveZone::timer(float dt) {
    GObject::timer(dt);
    followPlayer();
}

void GActiveZone::start() {
    GObject::start();
    restoreState();
}

void GActiveZone::readReactions() {
    m_reactions.clear();
    m_names.clear();
    for (const GDataPtr& element : params().findGroup("reaction")) {
        // The place in the parameters is stored with the reaction, because `goOnAfter` may change
        // the order later.
        const GReaction added{static_cast<int>(m_reactions.size()), element->getInt("drop", kNoId),
                              element->getInt("obj", kNoId), element->getStr("st"), element->getStr("stz", "work")};
        // Drop 5, object 7 and state "open" give "5,7,open". The state of the zone is left out, as
        // it belongs to the position and not to the reaction.
        m_names.append(m_names.empty() ? "" : kNameSeparator)
            .append(formatText("%d,%d,%s", added.drop, added.object, added.objectState.c_str()));
        m_reactions.push_back(added);
    }
}

// Fits saved progress to the present reactions. `names` is the list as it was saved, `done` holds
// row numbers in that list and `count` is how many were done. The result is false if a saved
// reaction no longer exists.
bool GActiveZone::goOnAfter(std::size_t count, const std::string& names, std::vector<int> done) {
    m_current = count;
    const SavedRows<std::string> saved({splitNames(names)}, {splitNames(m_names)});
    if (count == 0 || saved.size() == 0)
        return true;
    count = std::min(count, saved.size());
    // If the rows don't agree with the count, the first ones are taken as done: a count of 3 gives
    // rows 0, 1 and 2.
    if (done.size() != count) {
        done.resize(count);
        std::iota(done.begin(), done.end(), 0);
    }

    enum class Step { New, Left, Done };
    std::vector<Step> steps(m_reactions.size());
    int reached = 0;
    std::optional<int> awaited;
    bool hasAll = true;
    for (int row = 0; row < static_cast<int>(saved.size()); ++row) {
        const bool isDone = std::ranges::find(done, row) != done.end();
        const int place = saved.placeOf(row);
        // The first saved row that isn't done. Its place is negative if that reaction is gone, and
        // then the last one done sets the limit below.
        if (!isDone && !awaited)
            awaited = place;
        hasAll = hasAll && place >= 0;
        if (place < 0)
            continue;
        steps[static_cast<std::size_t>(place)] = isDone ? Step::Done : Step::Left;
        reached = isDone ? std::max(reached, place + 1) : reached;
    }
    // Up to the awaited reaction, or else the last one done, what is new comes too late for this player.
    std::replace(steps.begin(), steps.begin() + (awaited >= 0 ? *awaited : reached), Step::New, Step::Done);

    // The states of the zone lead from one reaction to the next, so they stay where they are.
    std::vector<GReaction> ordered;
    // Done reactions go first, and the second round leaves their number in `m_current`. If A of A,
    // B, C was done and the list is now A, X, B, C, the awaited B is at 2, so X counts as done and
    // `m_current` becomes 2.
    for (const bool isDone : {true, false}) {
        m_current = ordered.size();
        for (std::size_t i = 0; i < steps.size(); ++i) {
            if ((steps[i] == Step::Done) == isDone)
                ordered.push_back(m_reactions[i]);
        }
    }
    for (std::size_t i = 0; i < ordered.size(); ++i)
        ordered[i].zoneState = m_reactions[i].zoneState;
    m_reactions = std::move(ordered);
    // What the player was to do is gone, so the last reaction has to end it.
    if (count < saved.size() && m_current > 0 && m_current == m_reactions.size())
        --m_current;
    return hasAll;
}

std::string GActiveZone::findProgress() {
    readReactions();
    // Without saving, the name stays empty and the reactions keep the order of the parameters.
    const GOptions* options = m_saves ? engine().options() : nullptr;
    const std::string saved = options ? options->getPlayerStr(savedKey("st")) : "";
    // A negative number counts as none done. Calling `awaitReaction` writes the progress back in
    // terms of the present list.
    if (findStateName(saved)) {
        // What only another version of the game has waits for that one.
        if (goOnAfter(static_cast<std::size_t>(std::max(options->getPlayerInt(savedKey("num")), 0)),
                      options->getPlayerStr(savedKey("ids")), parseIntList(options->getPlayerStr(savedKey("done")))))
            awaitReaction(m_current);
        return saved;
    }
    if (!saved.empty())
        log("GActiveZone::state: no state: %s\n", saved.c_str());
    return {};
}

bool GActiveZone::restoreState() {
    const std::string saved = findProgress();
    return !saved.empty() && state(saved) >= 0;
}

// The three values are written together, since `goOnAfter` needs the list to make sense of the
// rows. `m_names` keeps the order of the parameters, so the rows saved as done are places there
// and not positions in `m_reactions`.
void GActiveZone::awaitReaction(std::size_t index) {
    m_current = index;
    if (GOptions* options = m_saves ? engine().options() : nullptr) {
        options->setPlayerInt(savedKey("num"), static_cast<int>(index));
        options->setPlayerStr(savedKey("ids"), m_names);
        std::vector<int> done;
        for (std::size_t i = 0; i < std::min(index, m_reactions.size()); ++i)
            done.push_back(m_reactions[i].place);
        options->setPlayerStr(savedKey("done"), joinInts(done));
    }
}

void GActiveZone::enterState(int code) {
    logMessage("\n\n\nGActiveZone::state zone = %d old state = %d, new state = %d by object = %d\n\n\n", id(),
               getState(), code, sender() ? sender()->id() : kNoId);
    setSender(nullptr);
    // Comes before the state is saved, so that it is stored for the player who is there now.
    followPlayer();
    // A hint is passed to the manager and not recorded, so the zone keeps the state it was in and
    // nothing is saved.
    if (static_cast<State>(code) == State::Hint) {
        if (manager) {
            manager->setParamInt("param", id());
            manager->state("hint_id", this);
        }
        return;
    }
    recordState(code);
    if (GOptions* options = m_saves && !getStateName().empty() ? engine().options() : nullptr)
        options->setPlayerStr(savedKey("st"), getStateName());
    // Reading the reactions again brings back their original order, and the zone becomes active at
    // the first of them.
    if (is(State::Reset)) {
        readReactions();
        awaitReaction(0);
        state(State::Active);
    }
    visible = is(State::Active);
}

// `dropped` is `kNoId` for a click, which matches a reaction without "drop". Input that isn't
// awaited changes nothing.
bool GActiveZone::react(int dropped) {
    followPlayer();
    if (!is(State::Active) || m_current >= m_reactions.size() || m_reactions[m_current].drop != dropped)
        return false;
    // A copy, because entering the reset state below clears and refills the list.
    const GReaction reaction = m_reactions[m_current];
    // If the object is missing or no state is given, only this change is left out; the zone still
    // moves on.
    if (getObject(reaction.object) && !reaction.objectState.empty()) {
        const auto change = std::make_shared<GData>("reaction");
        change->setAttr("obj", std::to_string(reaction.object));
        change->setAttr("st", reaction.objectState);
        OnceTold::of(*this).handOn(*this, GDataGroup{change}, false);
    }
    // Comes before the new state, because a reset there goes back to reaction 0 and this would
    // overwrite it.
    awaitReaction(m_current + 1);
    state(reaction.zoneState);
    saveSoon(engine());
    return true;
}

bool GActiveZone::acceptDrop(GObject& dropped) {
    // An object without an id would otherwise pass for a click.
    return dropped.id() != kNoId && react(dropped.id());
}

bool GActiveZone::mouseDn(const PointerEvent& event) {
    const bool taken = routePointer(&GObject::mouseDn, event, takesInput() && is(State::Active), [&](GVec2f point) {
        if (!hitTest(point))
            return false;
        engine().press.touch(this);
        // The press is taken even if the zone awaits a drop and nothing happens.
        react(kNoId);
        return true;
    });
    return taken && keepsInput();
}

// An active zone without an "objEx" object passes. Otherwise state and value must both match, but
// an object without parameters is judged by its state alone.
bool GActiveZone::checkCondition() const {
    if (!is(State::Active))
        return false;
    GObject* object = getParamObject("objEx");
    if (!object)
        return true;
    const bool matches =
        hasState(*object, getParamStr("stEx")) &&
        (!object->hasParams() || compareValues(valueOf(*object, getParamStr("parEx")), getParamStr("valEx")) == 0);
    // "notEx" turns the answer round: a match then fails and a mismatch passes.
    return matches != getParamBool("notEx");
}

// Reactions to a click and those whose object isn't found are passed over, so this can be the
// object of a later step.
GObject* GActiveZone::awaitedObject() const {
    for (std::size_t i = m_current; i < m_reactions.size(); ++i) {
        if (GObject* awaited = getObject(m_reactions[i].drop))
            return awaited;
    }
    return nullptr;
}

void GActiveZone::draw(IGRender& render) {
    const DrawScope scope(render, *this);
    if (engine().showFrames && !clip.hasImage()) {
        constexpr std::array kOutlines{kBlack, IGColor::fromRgb(0x0000FF), IGColor::fromRgb(0x00FF00)};
        // The kind of hit area picks the colour, so its values must stay below the number of
        // outlines.
        render.setHighlight(kOutlines[static_cast<std::size_t>(hitKind)]);
        render.drawRectFrame(0, 0, w, h);
    }
    GObject::draw(render);
    // A zone that has done its work is invisible to the pointer and the hints, but its picture stays.
    if (is(State::Active) || is(State::Work)) {
        clip.draw(render);
    } else if (engine().showFrames) {
        // In other states the picture appears only along with the frames, and faintly.
        render.setAlpha(kInactiveAlpha);
        clip.draw(render);
    }
}

} // namespace tessarine::viewer
