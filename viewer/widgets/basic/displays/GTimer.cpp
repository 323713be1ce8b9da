/*
 * Keeps a time in milliseconds, counts it up or down, stores it for the player and draws it as
 * clock digits. In each visible frame timer() first takes over a stored time that has changed,
 * then counts by whole seconds in Run and Alarm, at its own pace in Fast, or moves a fade on. A
 * countdown that runs out in run() goes through endTime(), which tells bar and thresholds before
 * it enters Close. Instead of counting, it can also show a time fed from outside; m_counts tells
 * the two modes apart. What is stored is m_value times m_multiplier, so both must change together
 * through setTime().
 */
#include "viewer/widgets/basic/displays/GTimer.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/widgets/basic/displays/StoredValue.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kMinute = 60;
constexpr int kHour = 3600;
constexpr int kHoursPerDay = 24;
constexpr int kDefaultDays = 3;
constexpr int kMostTwoDigitHours = 99;
constexpr int kThreeDigits = 1000;
/// Where "relMin" starts, in seconds since 1970.
constexpr std::int64_t kMinutesEpoch = 1'345'037'700;
/// Within these the stored product cannot overflow.
constexpr std::int64_t kLongestTime = std::int64_t{1} << 48;
// The largest product is 2^48 * 2^14 = 2^62, which fits a signed 64-bit number.
constexpr std::int64_t kLargestMultiplier = 1 << 14;
// Divided by 1000 this gives 1e9 seconds, which still fits the int that runFast() makes of it.
constexpr float kLongestFrame = 1e12F;
constexpr std::string_view kEndGroups = "chgEnd,nstEnd";

StoredValue storage(const GTimer& timer) {
    return {timer, StoredValue::Scope::Player, ".time"};
}

// With all parts on, 3'725'000 gives "01:02:05". Negative times show as zero. Two-digit hours stop
// at 99, while other widths start again from 0 after 999.
std::string clockText(std::int64_t milliseconds, const GTimer::Face& face) {
    const std::int64_t seconds = std::max<std::int64_t>(milliseconds / kMillisecondsPerSecond, 0);
    const auto hours =
        static_cast<int>(face.hourDigits == 2 ? std::min<std::int64_t>(seconds / kHour, kMostTwoDigitHours)
                                              : seconds / kHour % kThreeDigits);
    const auto twoDigits = [](std::int64_t number) { return formatText("%02d", static_cast<int>(number)); };
    std::string text;
    if (face.showHours)
        text = (face.hourDigits > 2 ? formatText("%03d", hours) : twoDigits(hours)) + (face.showMinutes ? ":" : "");
    if (face.showMinutes)
        text += twoDigits(seconds % kHour / kMinute) + (face.showSeconds ? ":" : "");
    // Seconds on their own run up to a whole hour, so 90 seconds read "90" and not "30".
    if (face.showSeconds)
        text += twoDigits(seconds % (face.showHours || face.showMinutes ? kMinute : kHour));
    return text;
}

} // namespace

StateNames GTimer::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Beg, "beg", "Hides it and starts anew"},
        {State::Open, "open", "Fades it in and starts anew"},
        {State::Start, "start", "Starts anew with the full time"},
        {State::Run, "run", "Runs, or goes on after a pause"},
        {State::Save, "save", "Stops and keeps the time for the next visit"},
        {State::Fast, "fast", "Counts at the \"Fast pace\", and does not close at zero"},
        {State::Pause, "pause", "Stops the time"},
        {State::Alarm, "alarm", "Looks as if time were short"},
        {State::Add, "add", "Adds \"delta\" seconds"},
        {State::Del, "del", "Takes \"delta\" seconds away"},
        {State::Stop, "stop", "Stops the time"},
        {State::Close, "close", "Ends the timer and sets what follows its end"},
        {State::End, "end", "Stops for good and keeps the time"},
        {State::Time, "time",
         "Notes the date and time in its parameters \"curYear\", \"curMon\", \"curDay\", \"curHour\", \"curMin\" and "
         "\"curSec\". A script works out the time left from \"relMin\", a running count of minutes"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GTimer::readParams() {
    if (!hasParams())
        return;
    showLook(is(State::Alarm) || is(State::Fast));
    face.font = DigitFont(*this);
    face.hourDigits = getParamInt("hDig", 2);
    face.showHours = getParamBool("shH");
    face.showMinutes = getParamBool("shM", true);
    face.showSeconds = getParamBool("shS", true);
    face.digitGap = getParamFloat("digShift");
    face.colonGap = getParamFloat("colShift");
    face.shift = {getParamFloat("dx"), getParamFloat("dy")};
    m_fade = Fade(*this);
}

void GTimer::reset() {
    if (!hasParams())
        return;
    showLook(false);
    m_value = m_startValue = getParamInt("val");
    m_secondSum = 0;
    // Has to follow m_startValue, from which it takes the limit.
    countAsUsual();
    // One whose time has been kept is shown with it.
    visible = load() || visible;
    state(State::Pause);
    // followResult() replaces only a value that equals the former result. Making the two equal
    // lets it take the player's result at once.
    m_result = m_value;
    followResult();
    // Comes last, since the state may start the count and needs the time in place.
    if (params().has("state"))
        state(getParamStr("state"), this);
}

void GTimer::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"digNorm", "digAlarm", "colNorm", "colAlarm"});
}

void GTimer::showLook(bool alarm) {
    readLook(face.digits, *this, alarm ? "digAlarm" : "digNorm", getParamInt("digNorm", kNoId));
    readLook(face.colon, *this, alarm ? "colAlarm" : "colNorm", getParamInt("colNorm", kNoId));
}

// The multiplier is at least 1 because load() divides by it, also when none is stored.
void GTimer::setTime(std::int64_t milliseconds, std::int64_t multiplier) {
    m_value = std::clamp(milliseconds, -kLongestTime, kLongestTime);
    m_multiplier = std::clamp<std::int64_t>(multiplier, 1, kLargestMultiplier);
}

// Undoes whatever stopCounting(), showTimeLeft() or countDownFrom() has set, so that the timer
// counts by its own parameters again.
void GTimer::countAsUsual() {
    m_reverse = getParamInt("reverse") != 0;
    m_limit = m_startValue;
    m_isOver = false;
    m_counts = true;
    m_game = nullptr;
    m_end.reset();
    m_afterFade = State::Start;
}

// After a fade it goes on with Run, because Start would call countAsUsual() and switch its own
// counting back on.
void GTimer::stopCounting() {
    m_counts = false;
    m_end.reset();
    m_afterFade = State::Run;
}

void GTimer::showTimeLeft(std::int64_t milliseconds) {
    stopCounting();
    // Must come after stopCounting(), which clears m_end. timer() passes the rest back in here,
    // and now plus the rest gives the same end again until it is reached; from then on the rest is
    // 0.
    m_end = engine().clock.now() + milliseconds / kMillisecondsPerSecond;
    showValue(milliseconds, 0);
}

void GTimer::awaitPlay() {
    m_afterFade = State::Pause;
    if (!isFadingIn())
        state(State::Pause);
}

// Start sets up the round and awaitPlay() pauses it at once. During a fade-in Start is left out,
// and the fade ends in Pause instead.
void GTimer::beginAnew() {
    if (!isFadingIn())
        state(State::Start);
    awaitPlay();
}

void GTimer::countDownFrom(std::int64_t milliseconds) {
    setTime(milliseconds);
    // Taken from m_value and not from the argument, as setTime() may have limited it.
    m_limit = m_value;
    m_reverse = true;
}

// Leaves m_value as it is when nothing is stored, so callers put the starting value there first.
// The result says whether a time was found.
bool GTimer::load() {
    const StoredValue stored = storage(*this);
    m_player.follow(engine());
    // The multiplier has to be known before the stored product can be divided by it.
    setTime(m_value, strToInt64(stored.load(".mult")));
    m_stored = stored.load();
    if (!m_stored.empty())
        setTime(strToInt64(m_stored) / m_multiplier, m_multiplier);
    if (stored && m_value > 0)
        OnceTold::of(*this).forget(*this, kEndGroups, false);
    return !m_stored.empty();
}

void GTimer::followResult() {
    if (!params().has("result") || !engine().options())
        return;
    const std::int64_t former = std::exchange(m_result, engine().options()->getPlayerInt(getParamStr("result")));
    // Only a value that still equals the result last read moves along. If the result goes from
    // 5000 to 8000, a value of 5000 becomes 8000, but one that has counted down to 4000 stays.
    if (m_value == former)
        m_value = m_result;
}

void GTimer::follow() {
    const StoredValue stored = storage(*this);
    // Two players can have the same stored text, so a change of player is checked as well. A
    // save() of its own doesn't count as a change, since it updates m_stored.
    if (stored.load() == m_stored && !(stored.isPlayers() && m_player.hasChanged(engine())))
        return;
    // load() changes nothing for a player without a stored time, who would otherwise inherit the
    // time of the one before.
    m_value = m_startValue;
    m_secondSum = 0;
    (void)load();
}

void GTimer::save() {
    const StoredValue stored = storage(*this);
    stored.save(std::to_string(m_value * m_multiplier));
    stored.save(std::to_string(m_multiplier), ".mult");
    // Read back so that the next follow() compares with exactly what the storage returns.
    m_stored = stored.load();
    if (stored && m_value > 0)
        OnceTold::of(*this).forget(*this, kEndGroups, false);
}

void GTimer::showValue(std::int64_t milliseconds, std::int64_t) {
    const std::int64_t hours = milliseconds / (kHour * kMillisecondsPerSecond);
    // Days are shown in the place of the hours.
    const bool inDays = hours / kHoursPerDay > getParamInt("days", kDefaultDays);
    // From one hour on it shows hours and minutes, below that minutes and seconds, and in days
    // only the number of days.
    face.showHours = inDays || hours > 0;
    face.showMinutes = !inDays;
    face.showSeconds = !face.showHours;
    // Five days are 432'000'000 ms. Divided by 24 they become 18'000'000 ms, which clockText()
    // writes as 5 hours: "05". The multiplier 24 lets save() restore the full time.
    const int unit = inDays ? kHoursPerDay : 1;
    setTime(milliseconds / unit, unit);
    // In days m_value is a 24th of the real time, and the thresholds would be met far too early.
    if (!inDays)
        checkLowStates();
}

std::string GTimer::place() const {
    return storage(*this).name();
}

// Sends their states to the targets of all thresholds at or above the time, once for each new
// second. A threshold of 10'000 thus acts at 10 seconds and again at 9, not just when it is
// crossed.
void GTimer::checkLowStates() {
    // A game or the economy shows its time in every frame.
    const std::int64_t second = (m_value + kMillisecondsPerSecond - 1) / kMillisecondsPerSecond;
    // The second is rounded up, so 1 to 1000 ms count as 1 and zero is a second of its own.
    if (std::exchange(m_checkedSecond, second) == second)
        return;
    // What its end has told has come further.
    const bool isOver = m_value <= 0 && OnceTold::of(*this).hasTold(*this, kEndGroups);
    for (const GDataPtr& threshold : params().findGroup("nstLow")) {
        if (threshold->getInt64("val") < m_value)
            continue;
        GObject* target = getObject(threshold->getInt("obj", kNoId));
        if (target && !(isOver && OnceTold::of(*this).isTold(*target)) && threshold->has("st"))
            target->state(threshold->getStr("st"), this);
    }
}

void GTimer::enterState(int code) {
    const auto entered = static_cast<State>(code);
    // Returns before recordState(), so that noting the date doesn't disturb a running count.
    if (entered == State::Time)
        return storeDate();
    // A script may just have given the new round another time.
    if (entered == State::Start && initCount() > 0)
        init();
    // Done before the state acts, or a save() below could overwrite a newer time that another
    // clock has stored.
    follow();
    // Whoever has paid to end a stored countdown early finds it run out at the next visit, too.
    if (entered == State::Close && storage(*this) && m_reverse && m_value > 0) {
        showBeforeChange();
        // endTime() enters Close again, and the zero keeps that second entry out of this branch.
        m_value = 0;
        return endTime();
    }
    // Has to be read before recordState() replaces it: the fade, Add, Del and Close need it.
    const auto previous = getState<State>();
    recordState(code);
    m_fade.complete(*this, previous);
    switch (entered) {
    case State::Beg:
        if (m_fade.wait(*this))
            state(State::Open);
        break;
    case State::Open:
        m_fade.step(*this, m_afterFade);
        break;
    case State::Start:
        countAsUsual();
        // A stored time goes on where the player has left it.
        if (!engine().telling.isAgain || m_stored.empty()) {
            m_value = m_startValue;
            m_secondSum = 0;
        }
        // Whoever leaves in the middle comes back to this round, and not to the last one.
        if (m_stored == "0" || (!m_stored.empty() && getParamBool("deactsave")))
            save();
        // Start is only passed through; the count itself takes place in Run.
        state(State::Run);
        break;
    case State::Run:
        setAlpha(m_fade.shownAlpha(*this));
        showLook(false);
        break;
    case State::Save:
    case State::End:
        save();
        break;
    case State::Fast:
    case State::Alarm:
        showLook(true);
        break;
    case State::Add:
    case State::Del: {
        // It goes on as before. To enter "close" again would tell the end once more.
        recordState(previous);
        // A stored time has it already.
        if (engine().telling.isAgain && !m_stored.empty())
            break;
        showBeforeChange();
        const std::int64_t change = std::int64_t{getParamInt("delta")} * kMillisecondsPerSecond;
        // Taking away stops at zero: 5 seconds less 8 leave 0, and the end isn't told here. A
        // running countdown tells it at its next second.
        setTime(entered == State::Add ? m_value + change : std::max<std::int64_t>(m_value - change, 0), m_multiplier);
        save();
        break;
    }
    case State::Close:
        // Saved before the groups are told, so that whatever they set off finds this time stored.
        save();
        // A later visit finds a stored time run out again.
        if (storage(*this) && m_reverse && m_value <= 0) {
            OnceTold::of(*this).leadAgain(*this, false);
            OnceTold::of(*this).tellRest(*this, kEndGroups);
        } else if (previous != State::Close || !engine().stateChanges.isRepeated()) {
            // Whoever is told may close it in turn. Only a new round has another end.
            OnceTold::of(*this).handOn(*this, kEndGroups, true);
        }
        setAlpha(m_fade.shownAlpha(*this));
        break;
    // Pause and Stop need nothing more, because timer() counts only in Run, Alarm and Fast.
    default:
        break;
    }
}

void GTimer::storeDate() {
    constexpr int kFirstYear = 1900;
    const std::int64_t now = engine().clock.now();
    const std::tm date = localTime(now);
    // std::tm counts years from 1900 and months from 0, hence the additions here and for "curMon".
    setParam("curYear", formatText("%.4d", date.tm_year + kFirstYear));
    for (const auto& [key, number] : {std::pair{"curMon", date.tm_mon + 1},
                                      {"curDay", date.tm_mday},
                                      {"curHour", date.tm_hour},
                                      {"curMin", date.tm_min},
                                      {"curSec", date.tm_sec}})
        setParam(key, formatText("%.2d", number));
    // Whole minutes since the epoch above: a clock at 1'345'037'760 gives 1.
    setParamInt("relMin", (now - kMinutesEpoch) / kMinute);
}

void GTimer::timer(float dt) {
    if (!visible)
        return;
    GObject::timer(dt);
    // While its game is out of sight no time passes for the count, but stored changes are still
    // taken over below.
    if (m_counts && m_game && !m_game->isInSight())
        dt = 0;
    // Compared after follow(): if another clock has stored a new time, this frame only tells it
    // and doesn't take off one more second.
    const std::string former = m_stored;
    follow();
    followResult();
    if (m_end)
        showTimeLeft(std::max<std::int64_t>(*m_end - engine().clock.now(), 0) * kMillisecondsPerSecond);
    // Whoever counts for it has more time again.
    if (!m_counts && m_value > 0 && std::exchange(m_isOver, false))
        state(State::Run);
    // Of several clocks that show one time, the first counts for all.
    if (is(State::Run) || is(State::Alarm))
        m_stored != former ? tellTime() : run(dt);
    else if (is(State::Fast))
        runFast(dt);
    else
        m_fade.step(*this, m_afterFade);
}

bool GTimer::countSeconds(std::int64_t seconds) {
    // A time fed from outside isn't changed here; the result only says whether a countdown has any
    // left.
    if (!m_counts)
        return !m_reverse || m_value > 0;
    setTime(m_value + (m_reverse ? -seconds : seconds) * kMillisecondsPerSecond, m_multiplier);
    // Zero itself isn't the end yet. From 1000 one second leads to 0, and only the next, at -1000,
    // reports the end and sets the value back to 0.
    const bool runOut = m_reverse && m_value < 0;
    if (runOut)
        m_value = 0;
    return !runOut;
}

void GTimer::run(float dt) {
    if ((m_secondSum += dt) < kMillisecondsPerSecond)
        return;
    // Counts at most one second per call and keeps the rest: 2500 ms count one now and leave 1500,
    // so the next frame counts another.
    m_secondSum -= kMillisecondsPerSecond;
    showBeforeChange();
    // Has to be worked out before countSeconds() changes the value.
    const bool wasOver = m_isOver && m_value <= 0;
    if (!countSeconds(1)) {
        // A pause menu above the message of its end has let it run on.
        if (wasOver)
            recordState(static_cast<int>(State::Close));
        else
            endTime();
    }
    // Its end may have had it run on.
    m_isOver = !is(State::Run) && !is(State::Alarm);
    tellTime();
    if (getParamBool("deactsave")) {
        // Whoever was told may have chosen another player, who has a time of his own.
        follow();
        save();
    }
}

void GTimer::endTime() {
    // Time that was taken away may have passed marks and emptied the bar, and the end comes after them.
    tellTime();
    // One of them may have given it more time.
    if (m_value <= 0)
        state(State::Close);
}

void GTimer::tellTime() {
    showOnBar();
    checkLowStates();
}

void GTimer::showOnBar() {
    setObjectValue(getParamObject("progress"), m_value, m_startValue);
}

void GTimer::showBeforeChange() {
    // Any other bar would take the start of a new round for its end.
    const GObject* bar = getParamObject("progress");
    if (m_reverse && m_value > 0 && bar && bar->getParamBool("chType"))
        showOnBar();
}

void GTimer::runFast(float dt) {
    // Whole milliseconds for each frame would let a slow clock stand still.
    m_secondSum += std::min(std::max(0.0F, getParamFloat("fast", 1) * dt), kLongestFrame);
    // The result is ignored, as Fast stays at zero without closing. At a pace of 100 a frame of 16
    // ms adds 1600, which counts one second and leaves 600 for the next frame.
    countSeconds(truncateToInt(m_secondSum / kMillisecondsPerSecond));
    m_secondSum = std::fmod(m_secondSum, float{kMillisecondsPerSecond});
}

void GTimer::sayToAll(Broadcast message) {
    if ((message == Broadcast::Pause || message == Broadcast::Close) && getParamBool("deactsave")) {
        logMessage("\n\n\nGTimer::sayToAll - lost focus \n\n\n");
        // A newer time from another clock is taken over first, so that save() doesn't put an older
        // one in its place.
        follow();
        save();
    }
    GObject::sayToAll(message);
}

void GTimer::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    clip.draw(render);
    drawClock(render, m_value, face);
    GObject::draw(render);
}

// The face is a copy, since choosing the font and setting digit frames change it.
void GTimer::drawClock(IGRender& render, std::int64_t milliseconds, Face face) {
    const bool written = face.font.isUsed();
    if (written)
        face.font.select(render);
    const float digit = written ? render.textWidth("0") : face.digits.w();
    const float colon = written ? render.textWidth(":") : face.colon.w();
    const std::string text = clockText(milliseconds, face);
    // The distance from the centre of one character to the next: half of each beside a colon, else
    // a full digit. For the last character text[i + 1] is the terminating null, which std::string
    // allows to be read.
    const auto stepAfter = [&](std::size_t i) {
        return text[i] == ':' || text[i + 1] == ':' ? (colon + digit) / 2 + face.colonGap : digit + face.digitGap;
    };
    float reach = 0;
    // Written as i + 1 < size() because size() - 1 would wrap around for an empty text.
    for (std::size_t i = 0; i + 1 < text.size(); ++i)
        reach += stepAfter(i);

    const DrawScope scope(render);
    // Moves back by half the reach to centre the text. "05:30" with digits of 10, a colon of 4 and
    // no gaps has steps of 10, 7, 7 and 10, so it starts at -17.
    render.translate(std::ceil(-reach / 2) + face.shift.x, face.shift.y);
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (written) {
            render.drawText(text.substr(i, 1), text[i] == ':' ? colon / 2 : 0, 0);
        } else if (text[i] == ':') {
            face.colon.draw(render);
        } else {
            // The frame number is the digit itself, so the clip has to hold the digits in order
            // from frame 0.
            face.digits.setFrame(text[i] - '0');
            face.digits.draw(render);
        }
        render.translate(stepAfter(i), 0);
    }
}

} // namespace tessarine::viewer
