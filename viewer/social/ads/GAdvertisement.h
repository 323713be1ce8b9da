#pragma once

#include "viewer/core/scene/Keeper.h"
#include "viewer/social/ads/AdRules.h"
#include "viewer/social/ads/IGAdProvider.h"

namespace tessarine::viewer::social {

/// One place for an advertisement. Whenever its screen starts it decides by its rules whether to show, and then asks
/// one of its providers, drawn by their shares. Its counters are the options "ad<id>.*".
class GAdvertisement : public GObject, public Keeper, private IGAdListener {
public:
    static constexpr ClassInfo kClass{"GAdvertisement", "ad", TypeCode{60}};
    enum class State { Idle, Show, Hide, Event };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void timer(float dt) override;
    void sayToAll(Broadcast message) override;

protected:
    void readParams() override;
    void reset() override { state(State::Idle); }
    void enterState(int code) override;

private:
    /// The values of "scrType".
    enum class Kind { MoreGames = 0, Ad = 1 };
    struct ProviderInfo {
        Handle<GObject> object;
        /// The provider's own name for this placement, if it has one.
        std::string placementName;
    };

    void onAdDidDisplay(const GObject& provider) override;
    void onAdDidClick(const GObject& provider) override;
    void onAdFailed(const GObject& provider) override;
    /// Logs a report. False when it is about another placement's advertisement.
    [[nodiscard]] bool acceptReport(const char* report, const GObject& provider) const;
    void sendStatEvent(const GObject& provider, const std::string& name) const;

    void readRules();
    void readProviders();
    void applyServedRules();
    [[nodiscard]] AdSituation situation() const;
    void attemptToShow();
    void fail();
    /// Another placement shows through the same provider by now.
    [[nodiscard]] bool isProviderTaken() const;
    void show();
    /// False when there is no chosen provider.
    bool tellProvider(std::string_view adState, std::string_view moreGamesState);
    [[nodiscard]] std::int64_t playSeconds() const;
    [[nodiscard]] int counter(const char* name, int fallback = 0) const;
    void setCounter(const char* name, std::int64_t value);

    Kind m_kind = Kind::MoreGames;
    std::string m_placementName;
    AdRules m_rules;
    std::vector<ProviderInfo> m_providers;
    std::vector<int> m_shares;
    Handle<GObject> m_chosen;
    ShowRecord m_record;
    bool m_onlyByEvents = false;
    bool m_servedRulesApplied = false;
    bool m_started = false;
};

} // namespace tessarine::viewer::social
