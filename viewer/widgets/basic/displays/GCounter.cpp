/*
 * Keeps a whole number in the store that KeptDisplay gives it, steps it within limits and draws it
 * from digit images or a font. The value changes at once, while the number on display runs after
 * it in the states Inc and Dec. Each tick first takes over what others have stored, then moves the
 * count or the fade on. State changes arrive in enterState(), which leads to step() for a step of
 * its own and to countFrom() for the animation. Most paths end in Wait, where the value itself is
 * drawn.
 */
#include "viewer/widgets/basic/displays/GCounter.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/Targets.h"
#include "viewer/media/images/IGResImg.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr char kDivider = ':';
constexpr int kDividerFrame = 10;

} // namespace

StateNames GCounter::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Beg, "beg", "Hides it and shows it anew"},
        {State::Open, "open", "Fades it in"},
        {State::Wait, "wait"},
        {State::Init, "init", "Reads its parameters anew"},
        {State::Reset, "reset", "Takes what \"val\" is now"},
        {State::Read, "read", "Shows the stored value"},
        {State::Min, "min", "Goes back to the minimum"},
        {State::Max, "max", "Sets the greatest value"},
        {State::Inc, "inc", "Adds a step"},
        {State::Dec, "dec", "Takes a step away"},
        {State::Close, "close", "Fades it out"},
        {State::Save, "save", "Stores \"new_val\" as the value"},
        {State::End, "end", "Hides it at once"},
        {State::ReadAnimated, "read_anim", "Counts up or down to the stored value"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GCounter::readParams() {
    if (!hasParams())
        return;
    readLimits();
    m_digitGap = getParamFloat("digShift");
    m_align = static_cast<Align>(getParamInt("left"));
    m_fade = Fade(*this);
    m_tmChg = getParamInt("tmChg");
    m_tmChgIt = getParamInt("tmChgIt");
    m_velChg = getParamFloat("velChg");
    m_mode = static_cast<Mode>(getParamInt("time"));
    m_font = DigitFont(*this);
    m_divider = getParamStr("divider", ":");
    m_maxWidth = getParamFloat("sw");
    takeValue();
    // readLimits() renews the visibility only if the limits change it, so it is settled here once
    // the value is known, too.
    showInRange();
}

void GCounter::readLimits() {
    const bool wasInRange = isInRange();
    m_min = getParamInt("min");
    m_max = getParamInt("max");
    // Limits in the wrong order are exchanged: a "min" of 5 without a "max" gives 0 to 5.
    if (m_max < m_min)
        std::swap(m_min, m_max);
    if (isInRange() != wasInRange)
        showInRange();
}

void GCounter::reset() {
    if (!hasParams())
        return;
    passClk = static_cast<PassClick>(getParamInt("passClk", 1));
    state(State::Wait);
}

void GCounter::follow() {
    // A script may just have set them.
    readLimits();
    if (!hasNews())
        return;
    // Read before the value is replaced, so that a count under way goes on from the number on
    // display and does not jump.
    const int former = shown();
    const bool wasInRange = isInRange();
    takeValue();
    if (isInRange() != wasInRange)
        showInRange();
    if (value == former || (!isCounting() && !is(State::Wait)))
        return;
    // Only records the state. Entering it would run step(), with its conditions and its messages
    // to other objects.
    recordState(value < former ? State::Dec : State::Inc);
    countFrom(former);
}

void GCounter::takeValue() {
    value = toInt(takeKept());
    m_value2 = getParamInt("val2");
}

void GCounter::showInRange() {
    visible = isInRange() && getParamBool("vis", true);
}

void GCounter::saveValue(int newValue) {
    keep(std::to_string(value = newValue));
}

void GCounter::showValue(std::int64_t newValue, std::int64_t max) {
    // "max" ends the counter's own steps. What it is given to show it shows.
    if (const std::int64_t limit = max > 0 ? max : m_max; limit > 0 && newValue > limit)
        max = newValue;
    saveValue(truncateToInt(static_cast<double>(newValue)));
    if (max > 0) {
        setParamInt("max", max);
        init();
    }
    setParamInt("new_val", newValue);
    state(State::Save);
}

void GCounter::countTo(int newValue, int max) {
    if (hasNews())
        takeValue();
    if (max > 0) {
        // Below what it still shows, the limit would hide it.
        setParamInt("max", std::max(max, value));
        init();
    }
    if (newValue == value)
        return;
    // Hands the distance to step(), which the change of state below runs: from 40 to 100 it is 60.
    // The subtraction is done in double, as two distant ints could overflow.
    m_distance = truncateToInt(std::abs(static_cast<double>(newValue) - value));
    state(newValue < value ? State::Dec : State::Inc);
    // Clears what is left if the state was not entered, or a later "inc" would go that far.
    m_distance = 0;
}

void GCounter::countToKept(int from) {
    takeValue();
    if (value >= m_min && value <= m_max)
        return countTo(std::exchange(value, from), -1);
    // Its limits are those of its own steps, and take nothing that others have stored.
    recordState(value < from ? State::Dec : State::Inc);
    countFrom(from);
}

void GCounter::beginAnew() {
    ensureInit();
    forgetOwn();
    state(State::Reset);
}

void GCounter::enterState(int code) {
    const auto entered = static_cast<State>(code);
    if (isCounting() && is(entered)) {
        const char* name = entered == State::Inc ? "ST_INC" : "ST_DEC";
        logMessage("\nGCounter::state(): set %s during %s", name, name);
    }
    const auto previous = getState<State>();
    // Both depend on the state or the limits from before, so they are read ahead of recordState()
    // and readLimits().
    const int former = shown();
    const bool wasInRange = isInRange();
    recordState(code);
    m_fade.complete(*this, previous);
    if ((isCounting() || entered == State::Save) && hasNews())
        takeValue();
    // A script may just have set them, and they may hide it for now.
    readLimits();
    const bool isHidden = !wasInRange || !isInRange();
    switch (entered) {
    case State::Init:
        init();
        break;
    case State::Reset:
    case State::Read:
    case State::Min:
    case State::Max:
    case State::Save:
        runInstantState(entered);
        break;
    case State::Inc:
    case State::Dec:
        step(entered == State::Inc);
        break;
    case State::End:
        setAlpha(0);
        break;
    case State::ReadAnimated:
        // Comes first because countTo() returns without a change of state if the stored value is
        // already shown. The counter then rests in Wait.
        state(State::Wait);
        countToKept(former);
        break;
    default:
        m_fade.step(*this, State::Wait);
    }
    // Its value has hidden it, and is back.
    if (isHidden && isInRange())
        showInRange();
}

void GCounter::runInstantState(State entered) {
    if (entered == State::Reset || entered == State::Read)
        takeValue();
    else if (entered != State::Save)
        saveValue(entered == State::Min ? m_min : m_max);
    else
        saveValue(getParamInt("new_val", value) >= m_min ? getParamInt("new_val", value) : value);
    if (entered == State::Reset)
        showInRange();
    state(State::Wait);
}

void GCounter::step(bool up) {
    // Taken out at once, so that a step set off by the objects told below uses "dval" and not this
    // distance.
    const int asked = std::exchange(m_distance, 0);
    const double distance = asked ? asked : getParamInt("dval", 1);
    const double change = up ? distance : -distance;
    const int before = value;
    // Stored before the conditions are checked and others are told, so that they find the new
    // value. The sum is a double and is cut to an int only here.
    saveValue(truncateToInt(value + change));
    const int reached = value;
    const bool beyondLimit = up ? value > m_max : value < m_min;
    m_metLimit = beyondLimit && checkConditions(*this, up ? "maxIf" : "minIf");
    if (beyondLimit) {
        if (m_metLimit)
            setStateParamObjects(*this, up ? "maxChg" : "minChg");
        // What follows the limit may have begun anew. What lay beyond the limit before the step stays there.
        if (value == reached && !hasNews())
            saveValue(std::clamp(reached, std::min(m_min, before), std::max(m_max, before)));
    } else if (checkConditions(*this, up ? "incIf" : "decIf")) {
        setStateParamObjects(*this, up ? "incChg" : "decChg");
    }
    countFrom(before);
}

void GCounter::countFrom(int former) {
    // A speed replaces "tmChg" with a time that fits the distance: from 20 to 50 at 60 a second
    // takes 500 ms.
    if (m_velChg > 0)
        m_tmChg = truncateToInt(std::abs(static_cast<double>(value) - former) * kMillisecondsPerSecond / m_velChg);
    m_stepSum = 0;
    m_shown = m_countFrom = former;
    // Without a duration there is nothing to animate, and Wait shows the value at once.
    if (m_tmChg == 0)
        state(State::Wait);
}

void GCounter::timer(float dt) {
    // Comes before the check for visibility, since a new value or new limits can bring a hidden
    // counter back.
    follow();
    if (!visible)
        return;
    GObject::timer(dt);
    isCounting() ? count(dt) : m_fade.step(*this, State::Wait);
}

void GCounter::count(float dt) {
    // Also keeps a duration of 0 away from the division below.
    if (stateTime >= static_cast<float>(m_tmChg)) {
        state(State::Wait);
    } else if ((m_stepSum += dt) >= static_cast<float>(m_tmChgIt)) {
        m_stepSum = 0;
        // Straight-line progress, renewed every "tmChgIt" milliseconds at most: from 20 to 50 in
        // 500 ms, it shows 35 after 250 ms.
        m_shown = truncateToInt(m_countFrom + (static_cast<double>(value) - m_countFrom) * stateTime / m_tmChg);
    }
}

void GCounter::draw(IGRender& render) {
    if (!visible || is(State::End) || (!clip.hasImage() && !m_font.isUsed()))
        return;
    const DrawScope scope(render, *this);
    drawCells(render);
    GObject::draw(render);
}

std::string GCounter::characters() const {
    // Widened first, because the lowest int has no positive counterpart. The sign is not drawn.
    const std::int64_t number = std::abs(std::int64_t{shown()});
    // The value counts seconds here: 125 gives "2:05".
    if (m_mode == Mode::Time)
        return std::to_string(number / kSecondsPerMinute) +
               formatText(":%02d", static_cast<int>(number % kSecondsPerMinute));
    if (m_mode == Mode::Fraction)
        return std::to_string(number) + kDivider + std::to_string(std::abs(std::int64_t{m_value2}));
    return std::to_string(number);
}

void GCounter::drawCells(IGRender& render) const {
    float width = engine().images.w(clip.res());
    if (m_font.isUsed()) {
        m_font.select(render);
        width = 0;
        // The widest digit sets the width of all cells, so that the number does not shift as its
        // digits change.
        for (char digit = '0'; digit <= '9'; ++digit)
            width = std::max(width, render.textWidth({&digit, 1}));
    }
    const std::string shown = characters();
    const float pitch = width + m_digitGap;
    // The distance from the first cell to the last: three characters at a pitch of 20 give 40.
    const float reach = pitch * static_cast<float>(shown.size() - 1);
    const DrawScope scope(render);
    if (m_mode == Mode::Number && m_maxWidth > 0 && reach > m_maxWidth)
        render.scale(m_maxWidth / reach, m_maxWidth / reach);
    if (m_align == Align::Left || m_align == Align::Centre)
        render.translate(m_align == Align::Left ? reach : reach / 2, 0);
    // Drawn from the last character to the first, moving left. The origin is thus the last cell,
    // unless the alignment has moved it.
    for (auto character = shown.rbegin(); character != shown.rend(); ++character) {
        drawCell(render, *character, width);
        render.translate(-pitch, 0);
    }
}

void GCounter::drawCell(IGRender& render, char character, float width) const {
    if (m_font.isUsed()) {
        const std::string text = character == kDivider ? m_divider : std::string(1, character);
        render.drawText(text, (width - render.textWidth(text)) / 2, 0);
    } else if (character != kDivider || clip.getFrameCount() > kDividerFrame) {
        // A copy, so that drawing leaves the frame of the counter's own clip as it is.
        GClip cell = clip;
        cell.setFrame(character == kDivider ? kDividerFrame : character - '0');
        cell.draw(render);
    }
}

} // namespace tessarine::viewer
