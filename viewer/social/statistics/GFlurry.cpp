/*
 * Turns parameters written by a script into analytics events. Names and values gather in two
 * lists, and entering an event state sends them through `IAnalytics` as pairs. Entering a state
 * other than the current one ends by emptying the lists and going back to idle, so the next event
 * starts from nothing.
 */
#include "viewer/social/statistics/GFlurry.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/social/statistics/Analytics.h"

namespace tessarine::viewer::social {

StateNames GFlurry::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Event, "event", "Reports an event"},
        {State::EventBegin, "event_begin", "Reports an event that lasts"},
        {State::EventEnd, "event_end", "Reports the end of a lasting event"},
        {State::Clean, "clean"},
        {State::AdPreload, "ad_preload"},
        {State::AdShow, "ad_show", "Shows an advertisement"},
        {State::AdHide, "ad_hide", "Hides the advertisement"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GFlurry::readParams() {
    // The targets are read at the first `init` and then kept. Masks are joined bit by bit, and a
    // sender without `msk` counts as 1: masks 1 and 4 give 5. No senders, or a joined mask of
    // zero, means `Both`.
    if (initCount() == 1) {
        int mask = 0;
        for (const GDataPtr& sender : params().findGroup("sender"))
            mask |= sender->getInt("msk", 1);
        m_targets = mask != 0 ? static_cast<EventTargets>(mask) : EventTargets::Both;
    }
    collect();
}

void GFlurry::setParam(std::string_view path, std::string_view value) {
    // What a full bar tells again at each visit belongs to an event that was reported.
    if (!engine().telling.isAgain)
        GObject::setParam(path, value);
}

void GFlurry::collect() {
    const auto take = [this](std::string_view key) {
        std::string value = getParamStr(key);
        params().setAttr(key, "");
        return value;
    };
    if (params().has("event"))
        m_event = take("event");
    // Names and values are stored apart and matched by position, so both must be written in the
    // same order.
    if (params().has("param_name"))
        m_names.push_back(take("param_name"));
    if (params().has("param_value"))
        m_values.push_back(take("param_value"));
}

void GFlurry::enterState(int code) {
    // The state falls back to idle at the end, so this test does not stop a script from sending
    // two events in a row.
    if (code == getState())
        return;
    recordState(code);
    if (is(State::AdShow))
        logMessage("\nGFlurry::show_ad()");
    else if (is(State::AdHide))
        logMessage("\nGFlurry::hide_ad()");
    // Not all that was set has been followed by an `init`.
    if (initCount() == 0)
        ensureInit();
    else
        collect();
    if (!m_event.empty() && (is(State::Event) || is(State::EventBegin)))
        log_event(is(State::EventBegin));
    else if (!m_event.empty() && is(State::EventEnd))
        endTimedEvent();
    m_event.clear();
    m_names.clear();
    m_values.clear();
    recordState(State::Idle);
}

void GFlurry::log_event(bool timed) {
    logMessage("\n GFlurry::log_event event = %s, timed = %d ", m_event.c_str(), timed);
    if (isTraced())
        consoleLog("GFlurry::log_event event = %s, timed = %d", m_event.c_str(), timed);
    IAnalytics::Parameters pairs;
    // A name still without a value is left out: three names and two values give two pairs.
    for (std::size_t i = 0; i < std::min(m_names.size(), m_values.size()); ++i) {
        logMessage("%s (%s = %s) ", i == 0 ? "Params " : "", m_names[i].c_str(), m_values[i].c_str());
        pairs.emplace_back(m_names[i], m_values[i]);
    }
    if (auto* analytics = engine().services.find<IAnalytics>())
        analytics->logEvent(m_event, pairs, m_targets, timed);
    logMessage("\n");
}

void GFlurry::endTimedEvent() {
    logMessage("\n GFlurry::log_event_end = %s\n", m_event.c_str());
    // The end goes straight to the platform's provider; the statistics and Facebook are not told
    // of it.
    if (auto* provider = engine().services.find<IAnalyticsProvider>(); provider && provider->isSessionStarted())
        provider->endTimedEvent(m_event);
}

} // namespace tessarine::viewer::social
