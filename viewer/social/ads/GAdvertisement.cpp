/*
 * Decides at each start of its screen whether an advertisement shows, and has one provider, drawn
 * by share, show it. start() sets up the counters once, takes over the served rules if they have
 * come, and lets attemptToShow() weigh the rules and the counted events. The state Show then runs
 * show(), which draws the provider and makes this placement the engine's current one. Providers
 * report to all placements that listen to them, and only the current one accepts. A report, a
 * failure or the timeout brings the state back to Idle.
 */
#include "viewer/social/ads/GAdvertisement.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/social/ads/IAdConfigService.h"
#include "viewer/social/common/Numbers.h"

namespace tessarine::viewer::social {
namespace {

// Includes the three parameters that sendStatEvent() sets itself, so 17 are left for the extra
// ones.
constexpr std::size_t kMostEventParameters = 20;
constexpr float kMinutesPerHour = 60;
constexpr int kHoursPerDay = 24;

/// Placements share providers, whose reports are about the placement that showed last.
struct CurrentAdvertisement final : IGService {
    Handle<GObject> placement;
};

Handle<GObject>& currentAdvertisement(Engine& engine) {
    return engine.services.registerService<CurrentAdvertisement>().placement;
}

std::string typeOf(const GObject& provider) {
    return provider.getParamStr("type", "???");
}

} // namespace

StateNames GAdvertisement::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Show, "show", "Shows an advertisement"},
        {State::Hide, "hide", "Hides the advertisement"},
        {State::Event, "event", "Counts an event toward the next advertisement"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GAdvertisement::readParams() {
    // A "scrType" other than 0 and 1 leaves the placement without a name, and readProviders() then
    // accepts no provider.
    m_kind = static_cast<Kind>(getParamInt("scrType"));
    m_placementName = m_kind == Kind::Ad          ? getParamStr("adname")
                      : m_kind == Kind::MoreGames ? getParamStr("mgname")
                                                  : "";
    // Only at the first initialisation: a repeated one would add every provider again and
    // overwrite rules that were served meanwhile.
    if (initCount() == 1) {
        readRules();
        readProviders();
    }
}

void GAdvertisement::readRules() {
    m_rules = {.startDays = getParamInt("days"),
               .startSession = getParamInt("launches"),
               .startGameplayTime = getParamInt("sesTm"),
               .showInterval = getParamInt("showInterval"),
               .showFirst = getParamInt("showFirst"),
               .showSkip = getParamInt("showSkip"),
               .showMax = getParamInt("showMax"),
               .events = getParamInt("events")};
    m_onlyByEvents = getParamBool("force");
}

void GAdvertisement::readProviders() {
    for (const GDataPtr& element : params().findGroup("prov")) {
        GObject* object = getObject(element->getInt("obj", kNoId));
        auto* provider = object ? object->as<IGAdProvider>() : nullptr;
        // A provider must support the kind of this placement. One that is left out adds to neither
        // list, which keeps m_providers and m_shares in step.
        if (!provider ||
            !(m_kind == Kind::Ad ? provider->supportsAd() : m_kind == Kind::MoreGames && provider->supportsMg()))
            continue;
        provider->addListener({this, lifeToken()});
        m_providers.push_back({object, element->getStr("plname")});
        m_shares.push_back(element->getInt("prob"));
    }
    // Zero shares must be split before scaling, because scaling leaves a sum of 0 as it is. Two
    // providers with "prob" 0 end at 50 each.
    splitZeroShares(m_shares);
    scaleShares(m_shares);
}

// For a placement with the id 7, "showNum" is the option "ad7.showNum". Without options every
// counter reads as its fallback and setCounter() does nothing.
int GAdvertisement::counter(const char* name, int fallback) const {
    const GOptions* options = engine().options();
    return options ? options->getInt(formatText("ad%d.%s", id(), name), fallback) : fallback;
}

void GAdvertisement::setCounter(const char* name, std::int64_t value) {
    if (GOptions* options = engine().options())
        options->setInt(formatText("ad%d.%s", id(), name), clampToInt(value));
}

std::int64_t GAdvertisement::playSeconds() const {
    const GOptions* options = engine().options();
    return options ? options->playTime().playedSeconds() : 0;
}

void GAdvertisement::start() {
    GObject::start();
    // The interval is measured from the first start, not from 0, and the first attempt gets the
    // number 0 because -1 precedes it. "events" is not reset here, so events counted earlier still
    // count.
    if (!std::exchange(m_started, true)) {
        setCounter("lastShowTime", playSeconds());
        setCounter("showNum", 0);
        setCounter("lastShowAttempt", -1);
        setCounter("lastShow", 0);
    }
    applyServedRules();
    attemptToShow();
}

void GAdvertisement::applyServedRules() {
    const auto* service = engine().services.find<IAdConfigService>();
    const IGAdPlacement* served = service ? service->findPlacement(m_placementName) : nullptr;
    // The flag is only set once a placement was found. Until the download has ended each start
    // tries again; afterwards the served rules are taken over a single time.
    if (!served || std::exchange(m_servedRulesApplied, true))
        return;
    m_rules = served->rules;
    for (std::size_t i = 0; i < m_providers.size(); ++i) {
        const GObject* provider = m_providers[i].object;
        // A provider that has no channel of its type keeps the share from its parameters.
        const auto channel = std::ranges::find(served->channels, provider ? typeOf(*provider) : "", &IGAdChannel::name);
        if (channel != served->channels.end())
            m_shares[i] = channel->prob;
    }
}

AdSituation GAdvertisement::situation() const {
    const GOptions* options = engine().options();
    const float hours = options ? options->playTime().hoursSinceInstall() : 0;
    // In a test the minutes since the installation stand for days: 1.5 hours give 90. Otherwise 50
    // hours give 50 / 24 = 2 whole days.
    return {.days = getParamBool("test") ? truncateToInt(hours * kMinutesPerHour) : truncateToInt(hours) / kHoursPerDay,
            .launches = engine().host.launchCount(),
            .playSeconds = playSeconds(),
            .secondsSinceShow = playSeconds() - counter("lastShowTime"),
            .shows = counter("showNum")};
}

void GAdvertisement::attemptToShow() {
    const AdSituation now = situation();
    const int attempt = addClamped(counter("lastShowAttempt", -1), 1);
    // Every start counts as an attempt, also one that shows nothing, since "showFirst" and
    // "showSkip" count attempts and not shows.
    setCounter("lastShowAttempt", attempt);
    if (m_rules.isEligible(attempt))
        setCounter("lastShow", attempt);
    const int events = counter("events");
    logMessage("\nGAdvertisement::start(): days[%d], launches[%d], sesTime[%d], showInterval[%d], events[%d]", now.days,
               now.launches, clampToInt(now.playSeconds), clampToInt(now.secondsSinceShow), events);
    // Enough events force a show past all the other rules, also past the starting days and the
    // interval. With "force" they are the only way to a show, and then "events" of 0 means that
    // none comes from here.
    const bool byRule = !m_onlyByEvents && m_rules.isEligible(attempt) && m_rules.allows(now);
    if (byRule || (m_rules.events > 0 && events >= m_rules.events))
        state(State::Show);
    // The count starts again whenever it was reached, even if the show came by rule. With a limit
    // of 3, a count of 3 shows and goes back to 0; with a limit of 0 it is cleared at every
    // attempt.
    if (events >= m_rules.events)
        setCounter("events", 0);
}

void GAdvertisement::enterState(int code) {
    // Recorded first, since the checks below ask for the new state. Show lasts until a report or
    // the timeout, while Hide and Event fall back to Idle at once.
    recordState(code);
    if (is(State::Show))
        return show();
    // A provider that meanwhile shows for another placement must not be told to hide, or it would
    // take away the other's advertisement.
    if (is(State::Hide) && !isProviderTaken())
        tellProvider("ad_hide", "mg_cancel");
    else if (is(State::Event))
        setCounter("events", addClamped(counter("events"), 1));
    recordState(State::Idle);
}

void GAdvertisement::show() {
    // isAdEnabled() is true without options, so their presence is asked for separately. A list of
    // more games needs neither.
    const bool allowed = m_kind == Kind::MoreGames || (engine().options() && isAdEnabled(engine()));
    const auto drawn = allowed ? shareCovering(m_shares, engine().random.below(kWholeShare)) : std::nullopt;
    bool asked = false;
    if (drawn) {
        const ProviderInfo& provider = m_providers[*drawn];
        m_chosen = provider.object;
        m_record = {getParamInt("adtype"), getParamStr("adname"), getParamStr("mgname")};
        // The provider's own name replaces only the one that belongs to this kind; the other keeps
        // its parameter.
        if (!provider.placementName.empty())
            (m_kind == Kind::MoreGames ? m_record.mgName : m_record.adName) = provider.placementName;
        // Must precede the call to the provider, because acceptReport() would turn down a report
        // that comes during it.
        currentAdvertisement(engine()) = this;
        asked = tellProvider("ad_show", "mg_show");
    }
    // Counted even if no provider was asked, so an attempt without a result also starts the
    // interval anew.
    setCounter("lastShowTime", playSeconds());
    setCounter("showNum", addClamped(counter("showNum"), 1));
    if (asked)
        setStateObjects("chgsttest");
    else
        recordState(State::Idle);
}

bool GAdvertisement::tellProvider(std::string_view adState, std::string_view moreGamesState) {
    // Empty before the first draw, or when the provider no longer exists.
    GObject* provider = m_chosen;
    if (!provider)
        return false;
    // The record has to be there before the state changes, as the provider's state reads what to
    // show from it. Only objects that readProviders() accepted as IGAdProvider get into m_chosen,
    // so the result of as() is not tested.
    provider->ensureInit().as<IGAdProvider>()->showRecord = m_record;
    provider->state(m_kind == Kind::MoreGames ? moreGamesState : adState, this);
    return true;
}

void GAdvertisement::timer(float dt) {
    GObject::timer(dt);
    // Without the parameter "timeout" the value is -1 and the placement waits for a report without
    // limit.
    if (const float timeout = getParamFloat("timeout", -1); is(State::Show) && timeout > 0 && timeout <= stateTime)
        fail();
}

bool GAdvertisement::isProviderTaken() const {
    const auto* current = dynamic_cast<const GAdvertisement*>(currentAdvertisement(engine()).get());
    return current && current != this && current->m_chosen.get() == m_chosen.get();
}

void GAdvertisement::sayToAll(Broadcast message) {
    GObject::sayToAll(message);
    if (message == Broadcast::Leave)
        state(State::Hide);
}

bool GAdvertisement::acceptReport(const char* report, const GObject& provider) const {
    if (currentAdvertisement(engine()).get() != this)
        return false;
    logMessage("\nGAdvertisement::%s() placement = %s from %s", report, m_placementName.c_str(),
               typeOf(provider).c_str());
    return true;
}

void GAdvertisement::onAdDidDisplay(const GObject& provider) {
    if (!acceptReport("onAdDidDisplay", provider))
        return;
    sendStatEvent(provider, "banner_show");
    // Leaving Show stops the timeout. A click is still accepted afterwards, because acceptReport()
    // looks at the current placement and not at the state.
    state(State::Idle);
}

void GAdvertisement::onAdDidClick(const GObject& provider) {
    if (!acceptReport("onAdDidClick", provider))
        return;
    sendStatEvent(provider, "banner_click");
    state(State::Idle);
}

void GAdvertisement::onAdFailed(const GObject& provider) {
    if (acceptReport("onAdFailed", provider))
        fail();
}

void GAdvertisement::fail() {
    // The scene hears of the failure before Hide calls the provider off and returns to Idle.
    setStateObjects("chgparfailed,chgstfailed");
    state(State::Hide);
}

void GAdvertisement::sendStatEvent(const GObject& provider, const std::string& name) const {
    const std::int64_t minutes = (engine().clock.now() - engine().programStartTime) / kSecondsPerMinute;
    IAnalytics::Parameters parameters{
        {"t_ses", std::to_string(minutes)}, {"provider", typeOf(provider)}, {"placement", m_placementName}};
    GOptions* options = engine().options();
    if (const GData* extra = options ? options->getData().findChild("ad_extra_stat") : nullptr) {
        for (const GData::Attribute& attribute : extra->attrs()) {
            if (parameters.size() < kMostEventParameters)
                parameters.emplace_back(attribute.name, attribute.value);
            else
                logMessage("\nGAdvertisement::sendStatEvent(): too many ad extra stat params in options");
        }
    } else {
        logMessage("\nGAdvertisement::sendStatEvent(): there are not ad extra stat params in options");
    }
    engine().logEvent(name, parameters);
}

} // namespace tessarine::viewer::social
