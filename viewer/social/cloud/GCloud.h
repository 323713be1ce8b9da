#pragma once

#include "viewer/core/scene/Keeper.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/social/cloud/CloudBackend.h"
#include "viewer/social/cloud/Leaderboards.h"
#include "viewer/social/cloud/Polls.h"
#include "viewer/social/cloud/PushList.h"
#include "viewer/social/cloud/SaveSync.h"

#include <deque>

namespace tessarine::viewer::social {

/// The game's line to its backend: saves, leaderboards, polls and pushes. A state is one request. The object stays in
/// it until the answer has been handled, and states that are asked for meanwhile wait their turn.
class GCloud : public ICloud, public Keeper, private IGHTTPHandler {
public:
    static constexpr ClassInfo kClass{"GCloud", "cloud", TypeCode{96}};
    enum class State {
        LocalDeviceSynchronization,
        Resolve,
        Idle,
        Load,
        Save,
        Leaderboards,
        LeaderboardsFriends,
        Submit,
        Apply,
        GetPublicLb,
        Poll,
        PollPrev,
        Vote,
        SharePoll,
        ForcedSave,
        ApplyServer,
        ClearNotifications,
        AddNotification
    };

    GCloud(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;
    /// The layout's cloud object, initialised; or null.
    [[nodiscard]] static GCloud* instance(const Engine& engine);

    void onLoaded() override;
    /// Its time comes through `advance`.
    void timer(float) override {}
    void advance(int elapsedMs) override;
    void finishSaves() override;
    void sayToAll(Broadcast message) override;

    void setEconomy(GObject& economy) override { m_context.economyObject = &economy; }
    void addPurchaseEvent(const IAnalytics::Parameters& parameters) override {
        m_saves.addEvent("purchase", parameters);
    }
    void removeNotification(const std::string& name) { m_pushes.removeNotification(name); }
    [[nodiscard]] std::string_view getSocialPrefix() const { return m_context.getSocialPrefix(); }
    [[nodiscard]] const Leaderboards& leaderboards() const { return m_leaderboards; }
    [[nodiscard]] const Polls& polls() const { return m_polls; }

protected:
    void readParams() override;
    int enterNamedState(std::string_view name, GObject* sender) override;
    void enterState(int code) override;
    void onDestroy() override;

private:
    void OnError() override;
    void OnComplete(IGHTTP& client) override;

    [[nodiscard]] static bool isSave(State state) { return state == State::Save || state == State::ForcedSave; }
    void enqueue(State asked);
    void logStateRequest(int code) const;
    /// As if "parse_idle" were asked for.
    void finishStep();
    /// Enters a state and runs its step. False when that has ended already.
    [[nodiscard]] bool run(State asked);
    [[nodiscard]] CloudStep stepOf(State asked);
    /// False when the request did not go out.
    [[nodiscard]] bool post(const CloudStep& step);
    /// Runs what waits, or else sends the pending votes, or else rests.
    void runNext();
    void handleResult(State answered, const JsonView& result);
    void handleErrorAnswer(State answered, const JsonView& error);
    void reportFailure(int code);

    CloudContext m_context{*this};
    CloudBackend m_backend{*this, *this};
    CloudPictures m_pictures{engine()};
    SaveSync m_saves{m_context};
    Leaderboards m_leaderboards{m_context, m_pictures};
    Polls m_polls{m_context, m_pictures};
    PushList m_pushes{m_context};

    std::deque<State> m_queue;
    /// Counts the entries of states, so that a step can tell when one of its hooks has moved the object on.
    int m_turn = 0;
    /// Votes that failed are not sent again before the next request.
    bool m_votesWait = false;
};

} // namespace tessarine::viewer::social
