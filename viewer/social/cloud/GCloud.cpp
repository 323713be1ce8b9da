/*
 * Runs the cloud's work one step at a time: saves, leaderboards, polls and notifications each
 * build a request, and the answer goes back to whoever built it. enterState() starts a step when
 * Idle and otherwise queues it; runNext() takes the following one when a step ends. The state
 * tells which step an answer belongs to. Scripts that run in between may change the state, so
 * m_turn grows with every step, and code that finds it changed leaves the rest to the newer step.
 */
#include "viewer/social/cloud/GCloud.h"

#include "viewer/base/Log.h"
#include "viewer/core/services/IErrorManager.h"
#include "viewer/core/services/NetworkService.h"
#include "viewer/social/common/DebugFiles.h"

namespace tessarine::viewer::social {
namespace {

/// What the error manager is told.
enum ErrorCode { NoAnswer = -1, Refused = 0, VoteRefused = 6, GameTooOld = 7, NoNetwork = 1000 };

constexpr std::chrono::seconds kLongestWaitForLastSave{2};

} // namespace

GCloud::GCloud(Engine& engine, GDataPtr params) : ICloud(engine, std::move(params)) {
    // Only recorded: entering Idle by state() would decline a record and run the queue.
    recordState(State::Idle);
}

StateNames GCloud::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::LocalDeviceSynchronization, "local_device_synchronization"},
        {State::Resolve, "parse_resolve"},
        {State::Idle, "parse_idle", "Keeps the game of this device, or goes on after \"parse_apply\""},
        {State::Load, "parse_load", "Loads the game kept in the cloud"},
        {State::Save, "parse_save", "Saves the game in the cloud"},
        {State::Leaderboards, "parse_leaderboards", "Lists the best players"},
        {State::LeaderboardsFriends, "parse_leaderboards_friends", "Lists the best of the friends"},
        {State::Submit, "parse_submit", "Reports the score"},
        {State::Apply, "parse_apply", "Takes over the game kept in the cloud"},
        {State::GetPublicLb, "parse_get_public_lb", "Reads what the touched player shares"},
        {State::Poll, "parse_poll", "Shows the present poll"},
        {State::PollPrev, "parse_poll_prev", "Shows the last poll"},
        {State::Vote, "parse_vote", "Votes in the poll"},
        {State::SharePoll, "parse_share_poll", "Shares the poll"},
        {State::ForcedSave, "parse_forced_save", "Saves in the cloud at once"},
        {State::ApplyServer, "parse_apply_server", "Takes over the chosen one of two games"},
        {State::ClearNotifications, "parse_clear_notifications", "Cancels all pushes"},
        {State::AddNotification, "parse_add_notification", "Plans a notification"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

GCloud* GCloud::instance(const Engine& engine) {
    // Null until onLoaded() has registered a cloud.
    auto* cloud = dynamic_cast<GCloud*>(engine.singletons.cloud.get());
    if (cloud)
        cloud->ensureInit();
    return cloud;
}

void GCloud::onLoaded() {
    engine().singletons.cloud = this;
}

void GCloud::onDestroy() {
    m_backend.close();
    m_pictures.release();
}

void GCloud::readParams() {
    // The keys must be read before the first step at the end of this method, since a request
    // without them is not sent.
    m_backend.readKeys();
    m_context.readSettings();
    m_saves.readSettings();
    logMessage("\n\n\nGCloud::init _firstClear = %d\n\n\n", initCount() > 1);
    // Takes back what the last run has registered.
    if (initCount() == 1)
        state(State::ClearNotifications);
}

void GCloud::advance(int elapsedMs) {
    ensureInit();
    GObject::timer(static_cast<float>(elapsedMs));
    m_leaderboards.followOwnPicture();
    // Idle with a filled queue occurs when scripts added steps while runNext() was working; they
    // get their turn here, a frame later.
    if (is(State::Idle) && !m_queue.empty())
        runNext();
}

void GCloud::finishSaves() {
    const auto* service = engine().services.find<NetworkService>();
    const auto deadline = std::chrono::steady_clock::now() + kLongestWaitForLastSave;
    // Two saves at a time could reach the server in the wrong order, or leave it with a record each.
    while (service && !isDestroyed() && !is(State::Idle) && !is(State::Apply) && std::ranges::any_of(m_queue, isSave) &&
           service->network.await(deadline))
        service->network.deliver();
}

void GCloud::sayToAll(Broadcast message) {
    logMessage("\nGCloud::sayToAll what = %d\n", static_cast<int>(message));
    GObject::sayToAll(message);
    if (message == Broadcast::Pause || message == Broadcast::Close || message == Broadcast::Resume)
        m_saves.setHurried(message != Broadcast::Resume);
    if (message == Broadcast::Resume) {
        state(State::ClearNotifications);
    } else if (message == Broadcast::Pause || message == Broadcast::Close) {
        const CloudStep registration = m_pushes.stateParseNotificationsSendAll();
        // Sent beside the queue, so a step under way keeps its client and its answer.
        if (registration && m_backend.postAndForget(*registration) == CloudBackend::Posted::NoNetwork)
            reportFailure(NoNetwork);
    }
}

int GCloud::enterNamedState(std::string_view name, GObject* sender) {
    // By its code the state only takes back what is registered, which the next leave registers again.
    if (name == "parse_clear_notifications")
        m_pushes.cancel();
    return ICloud::enterNamedState(name, sender);
}

void GCloud::enterState(int code) {
    ensureInit();
    logStateRequest(code);
    switch (const auto asked = static_cast<State>(code)) {
    // Nothing is recorded, so a step under way goes on undisturbed.
    case State::LocalDeviceSynchronization:
        return;
    case State::GetPublicLb:
        return m_leaderboards.stateParseGetPublicLb();
    case State::SharePoll:
        return m_polls.stateParseSharePoll();
    case State::AddNotification:
        return m_pushes.add();
    case State::Idle:
        // A script may enter this state also when the player has agreed, and that may still wait for its turn.
        if (std::ranges::count(m_queue, State::ApplyServer) == 0)
            m_saves.declineRecord();
        // Moves on even if a step is under way, which thereby loses its turn.
        return runNext();
    case State::Submit:
        // The score is noted when the script asks, because the request itself may have to wait in
        // the queue.
        m_leaderboards.noteScore();
        [[fallthrough]];
    default:
        // It asks nothing of the server, and must come before whatever waits.
        if (!is(State::Idle) && asked == State::Apply)
            m_saves.applyLoadedRecord();
        else if (!is(State::Idle) && asked != State::Resolve)
            enqueue(asked);
        else if (!run(asked))
            finishStep();
    }
}

void GCloud::enqueue(State asked) {
    if (!m_queue.empty())
        logMessage("\n\n\nGCloud::state schedulling state warning - queue not empty\n\n\n");
    // Votes wait in the polls' own queue, not in m_queue. Clearing the flag lets runNext() send
    // them once m_queue is empty.
    if (asked == State::Vote) {
        m_votesWait = false;
        return m_polls.stateParseVote();
    }
    // Every screen change asks for a save, and one that waits will carry the latest options anyway.
    if (isSave(asked) && std::ranges::count(m_queue, asked) > 0)
        return;
    // Urgent steps go to the front: Save and Submit in the queue become ForcedSave, Save, Submit.
    // Of two urgent ones the later runs first.
    const bool isUrgent = asked == State::ForcedSave || asked == State::ApplyServer;
    m_queue.insert(isUrgent ? m_queue.begin() : m_queue.end(), asked);
}

void GCloud::logStateRequest(int code) const {
    logMessage("\n\n\nGCloud::state val = %d state = %d \n\n\n", code, getState());
}

void GCloud::finishStep() {
    logStateRequest(static_cast<int>(State::Idle));
    // Does not enter Idle by state(), which would decline a loaded record as if the player had
    // chosen to.
    runNext();
}

void GCloud::runNext() {
    // A script that answers a failure with the same request would never let go, so what it adds waits for a frame.
    for (std::size_t waiting = m_queue.size(); waiting > 0 && !m_queue.empty(); --waiting) {
        const State next = m_queue.front();
        m_queue.pop_front();
        if (run(next))
            return;
    }
    if (m_queue.empty() && !m_votesWait && m_polls.hasPendingVotes()) {
        // The same pattern as in run(): if building or posting the request has let a script start
        // something, the newer step keeps its state.
        const int turn = ++m_turn;
        recordState(State::Vote);
        if (post(m_polls.stateParseVoteFromQueue()) || m_turn != turn)
            return;
    }
    // Reaching Idle also counts as a turn, so callers further up see that the step has been ended
    // and do not end it twice.
    ++m_turn;
    recordState(State::Idle);
}

// True when the step needs no ending by the caller: its request is under way, a script has moved
// on, or it is Apply. False when it ended without a request.
bool GCloud::run(State asked) {
    if (isSave(asked) && m_backend.isReachable() && m_saves.mustLoadFirst()) {
        // The save goes back to the front and follows as soon as the load has ended. When the
        // server cannot be reached the load is not put before it.
        m_queue.push_front(asked);
        asked = State::Load;
    }
    // If this is turn 5 and a script enters Idle while stepOf() works, m_turn is at least 6 and
    // the old request is not posted. It is compared again after post(), which may report a failure
    // to scripts.
    const int turn = ++m_turn;
    m_votesWait = false;
    recordState(asked);
    const CloudStep step = stepOf(asked);
    // After "parse_apply" the game must reload, or say that it goes on.
    return m_turn != turn || post(step) || m_turn != turn || asked == State::Apply;
}

CloudStep GCloud::stepOf(State asked) {
    switch (asked) {
    case State::Resolve:
        return m_saves.stateParseResolve();
    case State::Load:
        return m_saves.stateParseLoad();
    case State::Save:
    case State::ForcedSave:
        return m_saves.stateParseSave(asked == State::ForcedSave);
    case State::Leaderboards:
    case State::LeaderboardsFriends:
        return m_leaderboards.stateParseLeaderboards(asked == State::LeaderboardsFriends);
    case State::Submit:
        return m_leaderboards.stateParseSubmit();
    case State::Apply:
        m_saves.applyLoadedRecord();
        return std::nullopt;
    case State::Poll:
    case State::PollPrev:
        return m_polls.stateParsePoll(asked == State::Poll ? Polls::Which::Current : Polls::Which::Previous);
    case State::Vote:
        // The new vote joins those that still wait, and the request is then built from that queue.
        m_polls.stateParseVote();
        return m_polls.stateParseVoteFromQueue();
    case State::ApplyServer:
        return m_saves.stateParseApplyServer();
    case State::ClearNotifications:
        return m_pushes.stateParseNotificationsClear();
    default:
        return std::nullopt;
    }
}

bool GCloud::post(const CloudStep& step) {
    using Posted = CloudBackend::Posted;
    // Building the step may have run scripts that destroyed this object.
    if (!step || isDestroyed())
        return false;
    // Until an answer says that they were counted.
    m_votesWait = is(State::Vote);
    const Posted posted = m_backend.Post(*step);
    // Missing keys are not reported to the scene, only logged by the backend.
    if (posted == Posted::NoNetwork)
        reportFailure(NoNetwork);
    return posted == Posted::Yes;
}

void GCloud::reportFailure(int code) {
    reportError(*this, code);
    setStateObjects("clouderrst");
}

void GCloud::OnError() {
    // Taken before the scene hears of the failure: a script that enters another state has then
    // already ended this step.
    const int turn = m_turn;
    if (is(State::Load))
        m_saves.noteLoadEnded();
    reportFailure(NoAnswer);
    if (m_turn == turn && !is(State::Apply))
        finishStep();
}

void GCloud::OnComplete(IGHTTP& client) {
    const int turn = m_turn;
    // State and text are copied first. Scripts may change the state, and a step that starts in
    // here posts through the same client, while the answer is still read at the end.
    const auto answered = getState<State>();
    const std::string text(client.getData());
    const JsonView answer = JsonView::parse(text);
    logMessage("\n\n\nGCloud::OnComplete data = %s\n\n\n", text.c_str());
    writeDebugFile(*this, "parse_ans.log", text);
    if (answered == State::Load)
        m_saves.noteLoadEnded();
    // Set for any answer that arrives, also for one that carries an error.
    setStateObjects("cloudparseok");
    if (isDestroyed())
        return;
    // An answer without "result", including text that does not parse into one, is treated as an
    // error.
    if (answer["result"].isNull())
        handleErrorAnswer(answered, answer["error"]);
    else
        handleResult(answered, answer["result"]);
    if (m_turn == turn && !is(State::Apply))
        finishStep();
    // Comes last, when the following step may already run, and therefore goes by the state that
    // was answered.
    if (!answer["result"].isNull() && (answered == State::Resolve || answered == State::ApplyServer))
        setStateObjects("cloudparseresolve");
}

void GCloud::handleResult(State answered, const JsonView& result) {
    const auto confirmed = [&] {
        if (!result["success"].isTrue())
            setStateObjects("clouderrst");
        return result["success"].isTrue();
    };
    switch (answered) {
    case State::Load:
    case State::Save:
    case State::ForcedSave:
        if ((answered == State::Load ? m_saves.onLoadAnswer(result) : m_saves.onSaveAnswer(result)) ==
            SaveSync::Next::Resolve)
            state(State::Resolve);
        return;
    case State::Resolve:
    case State::ApplyServer:
        return m_saves.onResolveAnswer(result);
    case State::Leaderboards:
    case State::LeaderboardsFriends:
        return m_leaderboards.onRowsAnswer(result);
    case State::Submit:
        confirmed();
        return;
    case State::Poll:
    case State::PollPrev:
        return m_polls.onPollAnswer(answered == State::Poll ? Polls::Which::Current : Polls::Which::Previous, result);
    case State::Vote:
        // Votes leave their queue only when the server confirms them. Otherwise they stay, with
        // m_votesWait still set.
        if (confirmed()) {
            m_polls.dropSentVotes();
            m_votesWait = false;
        }
        return;
    default:
        return;
    }
}

void GCloud::handleErrorAnswer(State answered, const JsonView& error) {
    const std::string text = error.isString() ? error.text() : std::string();
    if (error.isString())
        logMessage("\n\n\nGCloud::OnComplete error = %s\n\n\n", text.c_str());
    const auto carries = [&](int code) {
        const std::string mark = formatText("\"errorCode\":-%d", code);
        const std::size_t at = text.find(mark);
        // The digit test keeps "errorCode":-60 from passing for 6. At the end of the text the
        // index yields the terminating null character, which is no digit.
        return at != text.npos && !std::isdigit(static_cast<unsigned char>(text[at + mark.size()]));
    };
    const ErrorCode code = carries(VoteRefused) ? VoteRefused : carries(GameTooOld) ? GameTooOld : Refused;
    // Refused votes are dropped, as they would otherwise stay queued and be sent again. After
    // other errors they are kept.
    if (code == VoteRefused && answered == State::Vote) {
        m_polls.dropSentVotes();
        m_votesWait = false;
    } else if (code == GameTooOld) {
        setStateObjects("cloudparseerrorver");
    }
    setStateObjects("clouderrst");
    reportError(*this, code);
}

} // namespace tessarine::viewer::social
