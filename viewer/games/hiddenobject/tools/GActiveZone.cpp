#include "viewer/games/hiddenobject/tools/GActiveZone.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/options/SavedRows.h"
#include "viewer/games/hiddenobject/tools/GActiveZoneManager.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer {
namespace {

constexpr float kInactiveAlpha = 0.2F;
constexpr std::string_view kNameSeparator = "|";

/// A condition without a state asks nothing of the state, unless being in one is what the object is for.
bool hasState(const GObject& object, const std::string& wanted) {
    const TypeCode type = object.getType();
    const bool isKnownByState =
        type == TypeCode::Machine || type == TypeCode::Button || type == GActiveZone::kClass.type;
    return (wanted.empty() && !isKnownByState) || object.getStateName() == wanted;
}

bool hasValue(GObject& object, const std::string& path, const std::string& wanted) {
    const GOptions* options = object.params().hasPath(path) ? nullptr : object.as<GOptions>();
    return !object.hasParams() ||
           (options ? options->getPlayerStr(path, "0") : object.params().getValue(path)) == wanted;
}

} // namespace

StateNames GActiveZone::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Disabled, "disabled", "Takes no clicks"},
        {State::Active, "active", "Can be used"},
        {State::Work, "work", "Counts as used"},
        {State::Reset, "reset", "Can be used from the start again"},
        {State::Hint, "hint", "Has the manager point at it"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

bool GActiveZone::init() {
    if (!GObject::init())
        return false;
    m_saves = getParamBool("saveopt") && engine().options();
    m_player = m_saves ? engine().options()->sharedPlayerGroup() : nullptr;
    enterFirstState();
    return true;
}

void GActiveZone::enterFirstState() {
    readReactions();
    if (!restoreState()) {
        awaitReaction(0);
        if (state(getParamStr("state", "disabled")) < 0)
            state(State::Disabled);
    }
}

void GActiveZone::followPlayer() {
    GOptions* options = m_saves ? engine().options() : nullptr;
    const GDataPtr player = options ? options->sharedPlayerGroup() : nullptr;
    if (player && std::exchange(m_player, player) != player)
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

std::string GActiveZone::GReaction::name() const {
    return formatText("%d,%d,%s", drop, object, objectState.c_str());
}

void GActiveZone::readReactions() {
    m_reactions.clear();
    for (const GDataPtr& element : params().findGroup("reaction"))
        m_reactions.push_back({element->getInt("drop", kNoId), element->getInt("obj", kNoId), element->getStr("st"),
                               element->getStr("stz", "work")});
}

std::string GActiveZone::reactionNames() const {
    std::string names;
    for (const GReaction& reaction : m_reactions)
        names.append(names.empty() ? "" : kNameSeparator).append(reaction.name());
    return names;
}

void GActiveZone::goOnAfter(std::size_t count, const std::string& names) {
    m_current = count;
    if (count == 0 || names.empty() || names == reactionNames())
        return;
    std::vector<std::string> now;
    for (const GReaction& reaction : m_reactions)
        now.push_back(reaction.name());
    const std::vector<std::string_view> former = strTok(names, kNameSeparator);
    const std::vector<int> places = placesIn(now, std::vector<std::string>(former.begin(), former.end()));

    // Up to the awaited reaction, or else the last one done, what is new comes too late for this player.
    enum class Step { New, Left, Done };
    std::vector<Step> steps(m_reactions.size());
    std::size_t reached = 0;
    for (std::size_t i = 0; i < places.size(); ++i) {
        if (places[i] < 0)
            continue;
        const auto place = static_cast<std::size_t>(places[i]);
        steps[place] = i < count ? Step::Done : Step::Left;
        reached = i < count ? std::max(reached, place + 1) : (i == count ? place : reached);
    }
    std::replace(steps.begin(), steps.begin() + static_cast<std::ptrdiff_t>(reached), Step::New, Step::Done);

    // The states of the zone lead from one reaction to the next, so they stay where they are.
    std::vector<GReaction> ordered;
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
    if (count < places.size() && m_current > 0 && m_current == m_reactions.size())
        --m_current;
}

bool GActiveZone::restoreState() {
    const GOptions* options = m_saves ? engine().options() : nullptr;
    const std::string saved = options ? options->getPlayerStr(savedKey("st")) : "";
    if (findStateName(saved)) {
        goOnAfter(static_cast<std::size_t>(std::max(options->getPlayerInt(savedKey("num")), 0)),
                  options->getPlayerStr(savedKey("ids")));
        awaitReaction(m_current);
        return state(saved) >= 0;
    }
    if (!saved.empty())
        log("GActiveZone::state: no state: %s\n", saved.c_str());
    return false;
}

void GActiveZone::awaitReaction(std::size_t index) {
    m_current = index;
    if (GOptions* options = m_saves ? engine().options() : nullptr) {
        options->setPlayerInt(savedKey("num"), static_cast<int>(index));
        options->setPlayerStr(savedKey("ids"), reactionNames());
    }
}

void GActiveZone::enterState(int code) {
    logMessage("\n\n\nGActiveZone::state zone = %d old state = %d, new state = %d by object = %d\n\n\n", id(),
               getState(), code, sender() ? sender()->id() : kNoId);
    setSender(nullptr);
    followPlayer();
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
    if (is(State::Reset)) {
        readReactions();
        awaitReaction(0);
        state(State::Active);
    }
    visible = is(State::Active);
}

bool GActiveZone::react(int dropped) {
    followPlayer();
    if (!is(State::Active) || m_current >= m_reactions.size() || m_reactions[m_current].drop != dropped)
        return false;
    const GReaction reaction = m_reactions[m_current];
    if (GObject* object = getObject(reaction.object); object && !reaction.objectState.empty())
        object->state(reaction.objectState);
    awaitReaction(m_current + 1);
    state(reaction.zoneState);
    saveSoon(engine());
    return true;
}

bool GActiveZone::acceptDrop(GObject& dropped) {
    return dropped.id() != kNoId && react(dropped.id());
}

bool GActiveZone::mouseDn(const PointerEvent& event) {
    const bool taken = routePointer(&GObject::mouseDn, event, takesInput() && is(State::Active), Order::FirstToLast,
                                    [&](GVec2f point) {
                                        if (!hitTest(point))
                                            return false;
                                        engine().setPressed(this);
                                        react(kNoId);
                                        return true;
                                    });
    return taken && keepsInput();
}

bool GActiveZone::checkCondition() const {
    if (!is(State::Active))
        return false;
    GObject* object = getParamObject("objEx");
    if (!object)
        return true;
    const bool matches =
        hasState(*object, getParamStr("stEx")) && hasValue(*object, getParamStr("parEx"), getParamStr("valEx"));
    return matches != getParamBool("notEx");
}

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
        render.setHighlight(kOutlines[static_cast<std::size_t>(hitKind)]);
        render.drawRectFrame(0, 0, w, h);
    }
    GObject::draw(render);
    // A zone that has done its work is invisible to the pointer and the hints, but its picture stays.
    if (is(State::Active) || is(State::Work)) {
        clip.draw(render);
    } else if (engine().showFrames) {
        render.setAlpha(kInactiveAlpha);
        clip.draw(render);
    }
}

} // namespace tessarine::viewer
