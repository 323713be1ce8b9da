/*
 * Decides which sales events to fire when the manager enters "check", and switches the object that
 * each one names. A check reads the player's history, goes through the groups that include him and
 * fires the events that are due. Counts per event and the time of the last one are kept in the
 * player's options under this manager's id, so they carry over from check to check.
 */
#include "viewer/economy/sales/GSalesManager.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/economy/common/Elements.h"
#include "viewer/economy/common/Numbers.h"
#include "viewer/economy/common/Widget.h"

#include <unordered_set>

namespace tessarine::viewer {

using namespace economy;

class GSalesManager::Check {
public:
    Check(GSalesManager& manager, GOptions& options)
        : m_manager(manager), m_options(options), m_groups(manager.m_groups) {}

    void run() {
        // From when the clock was ahead. It would hold back every event until the clock gets there again.
        put(stored(), "last_ev", std::min(stored().getInt64("last_ev"), now()));
        const PlayerHistory history = readHistory();
        // One that repeats may stand in several groups, too.
        std::unordered_set<int> fired;
        for (const UsersGroup& group : m_groups) {
            for (const SalesEvent& event : group.events) {
                // The id is inserted last, so only an event that really is due gets marked. One
                // that isn't due in the first group can still fire from a later one, but an id
                // fires at most once per check.
                if (group.includes(history) && isDue(event, history) && fired.insert(event.id).second)
                    fire(event);
            }
        }
    }

private:
    [[nodiscard]] GData& stored() const {
        // Fetched at every use instead of being kept, because an object told of an event may run
        // scripts in between.
        return m_options.getPlayerGroup().addChild(numbered("salesmanager", m_manager.id()), true);
    }
    [[nodiscard]] std::int64_t now() const { return m_manager.engine().clock.now(); }

    [[nodiscard]] PlayerHistory readHistory() const {
        // Comes before the install time is read through playTime() below.
        m_options.updateInstallTime();
        const std::int64_t started = m_manager.engine().programStartTime;
        const auto secondsFrom = [this](const char* key, std::int64_t fallback, std::int64_t until) {
            // A stored time later than the end point counts as 0 seconds, not as a negative span:
            // from 400 until 1000 is 600, from 1600 until 1000 is 0.
            return std::max<std::int64_t>(until - boundedTime(m_options.getInt64(key, fallback)), 0);
        };
        // Without a stored previous session the span is 0. Without a stored purchase it is counted
        // from time 0, so a player who never bought looks like one whose purchase was very long
        // ago.
        return {.sinceLastSession = secondsFrom("time_prev_session_start", started, started),
                .sincePurchase = secondsFrom("store_last_purchase_date", 0, now()),
                .sinceInstall = scaled(m_options.playTime().hoursSinceInstall(), kSecondsPerHour),
                .today = localTime(now())};
    }

    /// How often it has fired. Events of one id count as one.
    [[nodiscard]] int eventCount(int id) const { return stored().getInt(numbered("ev", id)); }

    // An event that doesn't repeat is due only while its count is 0. One with "ev_before" 3 and 5
    // also waits until both have fired at least once; an empty list asks for nothing.
    [[nodiscard]] bool isDue(const SalesEvent& event, const PlayerHistory& history) const {
        // Worked out anew for each event, unlike the rest of the history: once one has fired in
        // this check, the following ones see about 0 seconds since the last event.
        const std::int64_t sinceLastEvent = now() - boundedTime(stored().getInt64("last_ev"));
        return (event.repeats || eventCount(event.id) <= 0) &&
               event.fits(history, sinceLastEvent, m_options.getPlayerInt(event.levelKey)) &&
               std::ranges::all_of(event.before, [this](int id) { return eventCount(id) > 0; });
    }

    /// Saved before the object hears of it, since that may ask for another check.
    void fire(const SalesEvent& event) {
        put(stored(), numbered("ev", event.id), plus(eventCount(event.id), 1));
        put(stored(), "last_ev", now());
        Widget(m_manager, event.objectId).tell(event.state);
    }

    GSalesManager& m_manager;
    GOptions& m_options;
    std::vector<UsersGroup> m_groups;
};

StateNames GSalesManager::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Check, "check", "Offers the sale that is due"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GSalesManager::readParams() {
    m_groups = readGroup(params(), "users_group", [](const GData& group) { return UsersGroup(group); });
}

void GSalesManager::enterState(int code) {
    // The groups must have been read before the check copies them.
    ensureInit();
    recordState(code);
    if (GOptions* options = engine().options(); options && is(State::Check))
        Check(*this, *options).run();
}

} // namespace tessarine::viewer
