#include "viewer/widgets/basic/displays/GProgress.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/widgets/basic/displays/StoredValue.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kDefaultMax = 100;
constexpr float kDefaultSpeed = 10;
constexpr int kNoNewValue = -1;

StoredValue storage(const GProgress& bar) {
    return {bar, StoredValue::Scope::Global};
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
    }
    readValue();
    begins() ? takeAsFound() : applyChange();
    // What a script has given counts once, and what the designer gave at each visit.
    if (getParamFloat("new_val", kNoNewValue) != kNoNewValue && getParamStr("new_val") != m_designedNewValue) {
        setParamInt("new_val", kNoNewValue);
        save();
    }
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
    m_decreasing = getParamInt("chType") != 0;
    m_speed = getParamFloat("vel", kDefaultSpeed);
    m_min = getParamFloat("minVal");
    m_max = getParamFloat("maxVal", kDefaultMax);
    m_ranges = params().findGroup("range");
    m_bar.readParams();
    if (m_currentRange && !begins())
        m_bar.setTail(m_currentRange->getInt("resTail", kNoId));
}

void GProgress::readValue() {
    const std::string stored = storage(*this).load();
    if ((!storage(*this).isShared() && m_start.followPlayer(*this)) || m_start.news(*this, stored))
        m_start.restore(*this);
    // What a script has given counts, whatever is stored.
    if (!stored.empty() && !m_start.isGiven(*this))
        m_start.write(*this, stored);
    m_start.noteStored(stored);
    m_shown = getParamFloat("val");
    if (const float given = getParamFloat("new_val", kNoNewValue); given != kNoNewValue)
        m_shown = given;
    m_target = m_shown;
    updateRange();
}

/// What a visit, a start or another player brings has not been reached just now.
void GProgress::takeAsFound() {
    m_value = m_target;
    m_start.write(*this, valueText());
    m_isEndTold = isAtEnd();
    recordState(m_isEndTold ? State::End : State::Idle);
}

/// Another display, a script or another player may have changed it since.
void GProgress::followStored() {
    if ((storage(*this).isShared() || !m_start.followPlayer(*this)) && !m_start.news(*this, storage(*this).load()))
        return;
    readValue();
    takeAsFound();
}

std::string GProgress::getParam(std::string_view path) const {
    const std::optional<std::string> news =
        path == m_start.key() ? m_start.news(*this, storage(*this).load()) : std::nullopt;
    return news.value_or(GObject::getParam(path));
}

void GProgress::onScreenVisit() {
    if (isFrozen())
        followStored();
}

void GProgress::showValue(std::int64_t value, std::int64_t max) {
    setParamInt("new_val", value);
    if (max > 0)
        setParamInt("maxVal", max);
    if (!std::exchange(m_isFed, true)) {
        readParams();
        readValue();
        takeAsFound();
    }
    state(State::Update);
}

void GProgress::enterState(int code) {
    switch (static_cast<State>(code)) {
    case State::Change:
        applyChange();
        break;
    case State::Next:
        followStored();
        next();
        break;
    case State::Update:
        update();
        break;
    case State::End:
        setParamObjects("parEnd");
        setStateObjects("stEnd");
        recordState(State::End);
        break;
    default:
        break;
    }
}

void GProgress::applyChange() {
    if (m_value == m_target)
        return;
    m_value = m_target;
    m_isEndTold = m_isEndTold && isAtEnd();
    save();
    setParamObjects("parCh");
    setStateObjects("stCh");
    recordState(State::Animate);
    updateRange();
}

void GProgress::next() {
    const float step = getParamFloat("chVal", 1);
    const bool overshoots = !m_decreasing && m_value + step > m_max;
    m_target = m_decreasing ? std::max(m_min, m_value - step) : std::min(m_value + step, m_max);
    applyChange();
    if (overshoots)
        tellEnd();
    // A step during the last move must not leave the bar short of its end.
    if (m_shown != m_value)
        recordState(State::Animate);
}

void GProgress::update() {
    readParams();
    readValue();
    applyChange();
    // It counts for this update only, and not for the next visit or player.
    setParamInt("new_val", kNoNewValue);
    save();
    tellEnd();
}

void GProgress::tellEnd() {
    const bool isNews = isAtEnd() && !std::exchange(m_isEndTold, true);
    isNews ? state(State::End) : recordState(isAtEnd() ? State::End : State::Idle);
}

std::string GProgress::valueText() const {
    return formatFixed(m_value, m_value == std::trunc(m_value) ? 0 : 2);
}

void GProgress::save() {
    m_start.write(*this, valueText());
    storage(*this).save(valueText());
    m_start.noteStored(storage(*this).load());
}

/// Nobody sees the rest of the move, and what follows its end must not be lost.
void GProgress::sayToAll(Broadcast message) {
    if ((message == Broadcast::Leave || message == Broadcast::Close) && is(State::Animate)) {
        m_shown = m_value;
        tellEnd();
    }
    GObject::sayToAll(message);
}

void GProgress::timer(float dt) {
    if (visible && is(State::Animate))
        animate(dt);
    GObject::timer(dt);
}

void GProgress::animate(float dt) {
    const float direction = m_value < m_shown ? -1 : 1;
    m_shown += m_speed * dt / kMillisecondsPerSecond * direction;
    if ((m_shown - m_value) * direction >= 0) {
        m_shown = m_value;
        tellEnd();
    }
    updateRange();
}

void GProgress::updateRange() {
    const auto found = std::ranges::find_if(m_ranges, [this](const GDataPtr& range) {
        return range->getFloat("begVal") <= m_shown && m_shown <= range->getFloat("endVal", kDefaultMax);
    });
    const GDataPtr entered = found != m_ranges.end() ? *found : nullptr;
    const GDataPtr left = std::exchange(m_currentRange, entered);
    if (left == entered)
        return;
    if (left)
        tellRangeObject(*left, "objEnd", "stEnd");
    m_bar.setTail((entered ? *entered : params()).getInt("resTail", kNoId));
    if (entered)
        tellRangeObject(*entered, "objBeg", "stBeg");
}

void GProgress::tellRangeObject(const GData& range, std::string_view objectKey, std::string_view stateKey) const {
    if (GObject* target = getObject(range.getInt(objectKey, kNoId)); target && range.has(stateKey))
        target->state(range.getStr(stateKey));
}

bool GProgress::mouseUp(const PointerEvent& event) {
    return routePointer(&GObject::mouseUp, event, takesInput() && alpha() != 0, Order::LastToFirst, [&](GVec2f point) {
        if (!hitTest(point) || GScreen::isPressAbove(*this))
            return false;
        setParamObjects("chg_up");
        setStateObjects("nst_up");
        return keepsInput();
    });
}

void GProgress::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    // The value may pass the maximum, as experience does until the level is given.
    m_bar.draw(render, m_max == m_min ? 1 : std::clamp((m_shown - m_min) / (m_max - m_min), 0.0F, 1.0F));
    GObject::draw(render);
}

} // namespace tessarine::viewer
