#include "viewer/widgets/basic/displays/GProgress.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/core/scene/OwnSettings.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kDefaultMax = 100;
constexpr float kDefaultSpeed = 10;
constexpr int kNoNewValue = -1;
constexpr std::string_view kChangeGroups = "parCh,stCh";
constexpr std::string_view kEndGroups = "parEnd,stEnd";

std::string textOf(float value) {
    return formatFixed(value, value == std::trunc(value) ? 0 : 2);
}

} // namespace

StateNames GProgress::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Beg, "beg"},
        {State::Idle, "idle"},
        {State::Change, "change"},
        {State::Next, "next", "Moves on by a step"},
        {State::Update, "update", "Reads its parameters anew and shows them"},
        {State::Animate, "animate"},
        {State::End, "end", "Sets what follows a full bar"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GProgress::reset() {
    if (!hasParams())
        return;
    passClk = static_cast<PassClick>(getParamInt("passClk", 1));
    if (begins()) {
        m_currentRange = nullptr;
        m_isFed = false;
        m_awaitsVisit = false;
        takeAsFound(takeValue());
    } else {
        changeAtOnce(takeValue());
        updateRange();
    }
    // What a script has given counts once, and what the designer gave at each visit.
    if (getParamStr("new_val") != m_designedNewValue)
        setParamInt("new_val", kNoNewValue);
    if (const std::string first = getParamStr("state");
        (begins() || isGiven("state")) && !first.empty() && first != "init")
        state(first);
}

void GProgress::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"resBBord", "resTail", "resCurr"});
    for (const GDataPtr& range : params().findGroup("range"))
        lists.addImage(*range, "resTail");
}

void GProgress::readParams() {
    if (!hasParams())
        return;
    readLimits();
    m_speed = getParamFloat("vel", kDefaultSpeed);
    m_ranges = params().findGroup("range");
    m_bar.readParams();
    if (m_currentRange && !begins())
        m_bar.setTail(m_currentRange->getInt("resTail", kNoId));
}

void GProgress::readLimits() {
    m_decreasing = getParamInt("chType") != 0;
    m_min = getParamFloat("minVal");
    m_max = getParamFloat("maxVal", kDefaultMax);
}

float GProgress::takeValue() {
    if (const float given = getParamFloat("new_val", kNoNewValue); given != kNoNewValue)
        keep(textOf(given));
    return toFloat(takeKept());
}

void GProgress::takeAsFound(float value) {
    m_shown = value;
    setValue(value);
    if (isAtEnd() && !m_isFed)
        recallEnd();
    rest();
    updateRange();
}

void GProgress::recallEnd() {
    const std::optional<float> told = toldUpTo();
    // An update of the game may ask for less than before.
    if (told && isBefore(end(), *told))
        setTold(end(), true);
    else if (isTold(end()))
        setToldUpTo(end());
}

void GProgress::followPlayer() {
    if (!isAnothers())
        return;
    m_currentRange = nullptr;
    m_awaitsVisit = true;
    takeAsFound(toFloat(takeKept()));
    if (GObject* target = m_currentRange ? getObject(m_currentRange->getInt("objBeg", kNoId)) : nullptr)
        OnceTold::of(*this).goAgain(*target);
}

void GProgress::follow() {
    followPlayer();
    // It may have left its end and come back unseen.
    if (!hasNews() && !isEndNews())
        return;
    // He plays already, and somebody else has changed it.
    if (hasNews())
        m_awaitsVisit = false;
    // A script may just have set them.
    readLimits();
    setValue(toFloat(takeKept()));
    if (!is(State::Animate))
        rest();
}

void GProgress::rest() {
    const bool isToTell = isEndNews() || (isAtEnd() && tellsEnd() && m_shown != m_value);
    recordState(isToTell ? State::Animate : isAtEnd() ? State::End : State::Idle);
}

void GProgress::setValue(float newValue) {
    m_value = newValue;
    if (!isAtEnd())
        setTold(end(), false);
    if (const std::optional<float> told = toldUpTo(); told ? isBefore(m_value, *told) : !isAtEnd()) {
        if (told)
            setToldUpTo(m_value);
        OnceTold::of(*this).forget(*this, kEndGroups);
    }
}

void GProgress::showValue(std::int64_t value, std::int64_t max) {
    setParamInt("new_val", value);
    if (max > 0)
        setParamInt("maxVal", max);
    // What a game shows first has not been reached just now.
    if (!std::exchange(m_isFed, true)) {
        readParams();
        takeAsFound(takeValue());
        if (isAtEnd())
            setFound(end());
    }
    state(State::Update);
}

void GProgress::beginAnew() {
    ensureInit();
    forgetOwn();
    takeAsFound(takeValue());
}

void GProgress::enterState(int code) {
    switch (static_cast<State>(code)) {
    case State::Next:
        // A script may just have set them.
        readLimits();
        follow();
        next();
        break;
    case State::Update:
        update();
        break;
    case State::End:
        // Whoever is told may end it in turn. Only a new round has another end.
        if (is(State::End) && engine().stateChanges.isRepeated())
            break;
        // First, since the groups may empty it.
        recordState(State::End);
        OnceTold::of(*this).tell(*this, kEndGroups);
        break;
    default:
        break;
    }
}

void GProgress::change(float newValue) {
    if (newValue == m_value)
        return;
    m_awaitsVisit = false;
    // What it has only found stays as it was stored, and can be finer than a bar.
    if (newValue != toFloat(kept())) {
        // As it is kept, or many small steps would end just short of the last.
        newValue = toFloat(textOf(newValue));
        keep(textOf(newValue));
    }
    setValue(newValue);
    tellChange(kChangeGroups);
    recordState(State::Animate);
}

void GProgress::changeAtOnce(float newValue) {
    m_shown = newValue;
    change(newValue);
}

void GProgress::next() {
    const float step = getParamFloat("chVal", 1);
    const bool overshoots = !m_decreasing && m_value + step > m_max;
    // An update may ask for less than the player has, and scripts may give him more. No step takes that from him.
    const float limit = isAtEnd() ? m_value : end();
    change(m_decreasing ? std::max(limit, m_value - step) : std::min(m_value + step, limit));
    if (overshoots)
        settle();
    // A step during the last move must not leave the bar short of its end.
    if (m_shown != m_value)
        recordState(State::Animate);
}

void GProgress::update() {
    followPlayer();
    readParams();
    changeAtOnce(takeValue());
    updateRange();
    // It counts for this update only, and not for the next visit or player.
    setParamInt("new_val", kNoNewValue);
    settle();
}

bool GProgress::tellsEnd() const {
    return params().findChild("parEnd") || params().findChild("stEnd");
}

bool GProgress::isEndNews() const {
    return !m_awaitsVisit && isAtEnd() && !isTold(end()) && tellsEnd();
}

void GProgress::settle() {
    if (isEndNews()) {
        // An update of the game may ask for more than this round has told of already.
        const std::optional<float> told = toldUpTo();
        const auto& settings = engine().services.registerService<OwnSettings>(engine());
        const bool isOld = told && isBefore(*told, end()) && !m_isFed &&
                           !settings.isSet(*this, m_decreasing ? "minVal" : "maxVal") &&
                           OnceTold::of(*this).hasTold(*this, kEndGroups);
        setTold(end(), true);
        setToldUpTo(end());
        if (!isOld) {
            // Whoever was told of one goal may have set the next, and the value may be there already.
            recordState(State::Animate);
            return state(State::End);
        }
        // It gives nothing more, but the game ends there, too.
        OnceTold::of(*this).leadAgain(*this, true);
    }
    recordState(isAtEnd() ? State::End : State::Idle);
    // Another display of the value may have been the first to tell, but only of its own.
    if (isAtEnd())
        tellRest(end(), kEndGroups);
}

void GProgress::start() {
    GObject::start();
    // Also a hidden one, which may only count. What the designer has each visit begin with is no change.
    if (getParamFloat("new_val", kNoNewValue) == kNoNewValue)
        tellChangeElsewhere(kChangeGroups);
}

void GProgress::timer(float dt) {
    follow();
    if (visible && std::exchange(m_isNewVisit, false) && isAtEnd())
        tellRest(end(), kEndGroups);
    if (visible && (m_shown != m_value || is(State::Animate)))
        animate(dt);
    GObject::timer(dt);
}

void GProgress::animate(float dt) {
    const float direction = m_value < m_shown ? -1 : 1;
    // Without a speed it is there at once.
    m_shown = m_speed > 0 ? m_shown + m_speed * dt / kMillisecondsPerSecond * direction : m_value;
    if ((m_shown - m_value) * direction >= 0) {
        m_shown = m_value;
        if (is(State::Animate))
            settle();
    } else if (is(State::Animate) && isEndNews() && !isBefore(m_shown, end())) {
        // It is full, however far beyond that the value is or still rises.
        settle();
    }
    updateRange();
}

void GProgress::updateRange() {
    const auto found = std::ranges::find_if(m_ranges, [this](const GDataPtr& range) {
        return range->getFloat("begVal") <= m_shown && m_shown <= range->getFloat("endVal", kDefaultMax);
    });
    const GDataPtr entered = found != m_ranges.end() ? *found : nullptr;
    const GDataPtr left = std::exchange(m_currentRange, entered);
    ValueNote range{std::to_string(entered ? found - m_ranges.begin() : kNoId)};
    // A game shows anew what it has, and nobody else changes that.
    if (entered && !m_isFed) {
        range.least = entered->getFloat("begVal");
        range.most = entered->getFloat("endVal", kDefaultMax);
    }
    const ValueNote former = m_ranges.empty() ? range : noteRange(range);
    // An update of the game may have moved it in the list, or changed its limits.
    const bool isKnown = former.text == range.text || (!left && range.least && former.least == range.least);
    if (left == entered)
        return;
    if (left)
        tellRangeObject(*left, "objEnd", "stEnd", true);
    m_bar.setTail((entered ? *entered : params()).getInt("resTail", kNoId));
    // What a game shows first has not been reached just now.
    if (entered)
        tellRangeObject(*entered, "objBeg", "stBeg", former.text.empty() ? !m_isFed : !isKnown);
}

void GProgress::tellRangeObject(const GData& range, std::string_view objectKey, std::string_view stateKey,
                                bool isNews) {
    GObject* target = getObject(range.getInt(objectKey, kNoId));
    if (!target || !range.has(stateKey))
        return;
    engine().telling.during({.isOnce = true, .isAgain = !isNews}, [&] {
        if (const std::string state = range.getStr(stateKey); OnceTold::of(*this).isDue(*this, *target, state))
            target->state(state, this);
    });
}

bool GProgress::mouseUp(const PointerEvent& event) {
    return routePointer(&GObject::mouseUp, event, takesInput(), [&](GVec2f point) {
        if (!hitTest(point))
            return false;
        setStateObjects("chg_up,nst_up");
        return keepsInput();
    });
}

void GProgress::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    // The value may pass the maximum, as experience does until the level is given.
    m_bar.draw(render,
               m_max == m_min ? 1 : static_cast<float>(std::clamp((m_shown - m_min) / (m_max - m_min), 0.0, 1.0)));
    GObject::draw(render);
}

} // namespace tessarine::viewer
