#include "viewer/core/scene/GGlobalTimer.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/core/script/FormerNames.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr std::string_view kTimerTag = "timer";
constexpr std::string_view kIdentifyingKeys[] = {"obj", "st", "paramName", "paramValue"};

/// Checks the global timers in every frame, whatever screen is shown.
class GlobalTimerService : public IGService {
public:
    void add(GGlobalTimer& timer) {
        std::erase(m_timers, nullptr);
        m_timers.emplace_back(&timer);
    }
    void update(int) override {
        for (const Due& due : dueTimers()) {
            const std::vector<Due> left = dueTimers();
            // An earlier one may have cleared it.
            if (std::ranges::find(left, due.timer, &Due::timer) == left.end())
                continue;
            // One that has started anew goes first, in the next frame. So after a night each finds what those before it
            // have left, as if the game had been open: a mill stands still once its workers have gone. But what was
            // started later, and is up just now, waits for none of them.
            const bool isLater = due.end - due.timer->getInt("time") >= left.front().end;
            if (left.front().timer == due.timer || (isLater && due.end == due.owner->engine().clock.now()))
                due.owner->fire(due.timer);
        }
    }

private:
    struct Due {
        Handle<GGlobalTimer> owner;
        GDataPtr timer;
        std::int64_t end = 0;
    };

    /// In the order in which their times were up.
    [[nodiscard]] std::vector<Due> dueTimers() const {
        std::vector<Due> due;
        for (const Handle<GGlobalTimer>& owner : m_timers) {
            for (const GDataPtr& timer : owner ? owner->dueTimers() : GDataGroup())
                due.push_back({owner, timer, timer->getInt64("end")});
        }
        std::ranges::stable_sort(due, {}, &Due::end);
        return due;
    }

    std::vector<Handle<GGlobalTimer>> m_timers;
};

} // namespace

StateNames GGlobalTimer::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Add, "add", "Starts one more timer, which runs on while the game is closed"},
        {State::Clear, "clear", "Stops the timers of the same object, state and value"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GGlobalTimer::onLoaded() {
    engine().services.registerService<GlobalTimerService>().add(*this);
}

GData& GGlobalTimer::timers() {
    GOptions* options = engine().options();
    return options ? options->getPlayerGroup().addChild("gltimer" + std::to_string(id()), true) : m_unsavedTimers;
}

void GGlobalTimer::followClock() {
    GOptions* options = engine().options();
    if (!options)
        return;
    // Each player has his own, since another one may have had the clock ahead for a while.
    GData& player = options->getPlayerGroup();
    const std::string key = "time_gltimer" + std::to_string(id());
    const std::int64_t now = engine().clock.now();
    const std::int64_t seen = player.getInt64(key);
    for (const GDataPtr& timer : now < seen ? timers().findGroup(kTimerTag) : GDataGroup()) {
        const std::int64_t end = timer->getInt64("end");
        timer->setValueInt64("end", end > seen - now ? end - (seen - now) : 0);
    }
    if (now != seen)
        player.setValueInt64(key, now);
}

void GGlobalTimer::enterState(int code) {
    recordState(code);
    if (is(State::Add))
        add(*sharedParams());
    else if (is(State::Clear))
        clear(*sharedParams());
}

void GGlobalTimer::add(const GData& wanted) {
    followClock();
    saveSoon(engine());
    if (wanted.getInt("obj", kNoId) < 0)
        return;
    GData& timer = timers().addChild(kTimerTag);
    for (const std::string_view key : kIdentifyingKeys)
        timer.setAttr(key, wanted.getStr(key));
    timer.setValueInt("time", wanted.getInt("time"));
    timer.setValueInt64("end", engine().clock.now() + wanted.getInt("time"));
}

void GGlobalTimer::clear(const GData& unwanted) {
    followClock();
    saveSoon(engine());
    const GObject* target = engine().objects.at(unwanted.getInt("obj", kNoId));
    for (const GDataPtr& timer : timers().findGroup(kTimerTag)) {
        const auto isSame = [&](std::string_view key) {
            const std::string value = timer->getStr(key);
            return value == unwanted.getStr(key) || (key == "st" && areOneState(target, value, unwanted.getStr(key)));
        };
        if (std::ranges::all_of(kIdentifyingKeys, isSame))
            timers().removeChild(timer.get());
    }
}

GDataPtr GGlobalTimer::timerOf(int objectId, std::string_view state, std::string_view taskId) {
    for (const GDataPtr& timer : timers().children()) {
        if (timer->getInt("obj") == objectId && timer->getStr("st") == state &&
            timer->getStr("paramName") == "taskID" && timer->getStr("paramValue") == taskId)
            return timer;
    }
    return nullptr;
}

std::int64_t GGlobalTimer::timeLeft(int objectId, std::string_view taskId) {
    const GDataPtr timer = timerOf(objectId, "time_to_timeout", taskId);
    const std::int64_t now = engine().clock.now();
    return timer ? std::max(timer->getInt64("end"), now) - now : 0;
}

GDataGroup GGlobalTimer::dueTimers() {
    followClock();
    const std::int64_t now = engine().clock.now();
    GDataGroup due;
    for (const GDataPtr& timer : timers().findGroup(kTimerTag)) {
        // A clock that was set back unseen must not keep it waiting for longer than it was set for.
        const std::int64_t latest = now + timer->getInt("time");
        if (timer->has("time") && timer->getInt64("end") > latest)
            timer->setValueInt64("end", latest);
        const int target = timer->getInt("obj", kNoId);
        if (timer->getInt64("end") <= now && engine().objects.at(target) && getObject(target))
            due.push_back(timer);
    }
    return due;
}

void GGlobalTimer::fire(const GDataPtr& timer) {
    GObject* target = getObject(timer->getInt("obj"));
    // An earlier timer of this pass may have cleared this one.
    if (!target || !timers().removeChild(timer.get()))
        return;
    target->ensureInit();
    if (timer->has("paramName"))
        target->giveParam(timer->getStr("paramName"), timer->getStr("paramValue"));
    const std::int64_t end = std::max<std::int64_t>(timer->getInt64("end"), 0);
    target->setParamInt("last_overtime", engine().clock.now() - end);
    // A gift that has become ready in a place that was opened is so at the next visit, too.
    OnceTold& told = OnceTold::of(*this);
    engine().telling.during({.isOnce = told.isTold(*target)}, [&] {
        if (told.isDue(*this, *target, timer->getStr("st")))
            target->switchAfter(timer->getStr("paramName"), timer->getStr("st"), *this);
    });
}

} // namespace tessarine::viewer
