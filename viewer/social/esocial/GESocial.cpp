/*
 * Turns state codes into work for the parts that hold friends, invitations, gifts and wishes, and
 * passes the outcome of network tasks back to them. enterState() offers a code to four dispatchers
 * in turn, which start requests on the Facebook or game service object. Those report back through
 * onTaskComplete() or onTaskError(), because reset() has made this object their handler. Task
 * codes of both networks are first mapped to Facebook's numbering, so that one chain of
 * comparisons serves both. The parts share one SocialContext, while m_loginRefused and
 * m_listsAllFriends carry a fact from one call to a later one.
 */
#include "viewer/social/esocial/GESocial.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/core/services/IErrorManager.h"
#include "viewer/social/cloud/GCloud.h"
#include "viewer/social/common/Links.h"
#include "viewer/social/esocial/OwnProfile.h"
#include "viewer/social/facebook/FacebookSession.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

using Job = GSocialCommon::Job;
using Selection = SocialContext::Selection;
using Task = FacebookTask;

/// Added to the errors of the game service when they go to the error manager.
constexpr int kGameServiceErrors = 1000;
constexpr std::int64_t kInvitableListLifeSeconds = 3600;

/// Scripts see the game service's tasks under the codes that Facebook's have. Nothing for a task that only it has.
std::optional<Task> sharedTask(const GSocialCommon& network, int task) {
    constexpr std::pair<Job, Task> kShared[] = {{Job::GetMe, Task::GetMe},
                                                {Job::GetFriends, Task::GetFriends},
                                                {Job::GetInvitableFriends, Task::GetInvitableFriends},
                                                {Job::GetRequests, Task::GetRequests},
                                                {Job::PostRequest, Task::PostRequest},
                                                {Job::DeleteRequest, Task::DeleteRequest}};
    // The code of a job is looked up per network, since the two need not number the same job
    // alike.
    for (const auto& [job, shared] : kShared) {
        if (network.taskOf(job) == task)
            return shared;
    }
    // A Facebook code outside the table already has the right numbering and is only cast. For the
    // game service the result is empty: the callers then use its raw number, and none of their
    // comparisons with a Task holds.
    return SocialContext::isFacebook(network) ? std::optional(static_cast<Task>(task)) : std::nullopt;
}

void logToBoth(const std::string& line) {
    logMessage("\n%s", line.c_str());
    consoleLog("%s", line.c_str());
}

} // namespace

StateNames GESocial::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Ready, "ready"},
        {State::Friends, "friends", "Lists all friends"},
        {State::FriendsDebug, "friends_debug", "Lists invented friends, to try things out"},
        {State::FriendsInst, "friends_inst", "Lists the friends who play"},
        {State::FriendsNotInst, "friends_not_inst", "Lists the friends who do not play yet"},
        {State::Report, "report"},
        {State::Invite, "invite", "Invites the chosen friends"},
        {State::Cancel, "cancel", "Gives up what is being sent"},
        {State::Retry, "retry", "Tries again what could not be sent"},
        {State::ContinueFb, "continue_fb", "Skips what Facebook refused"},
        {State::ContinueGoogle, "continue_google", "Skips what the game service refused"},
        {State::NextInv, "next_inv", "Announces the next friend who has joined"},
        {State::Gift, "gift", "Shows the window of a gift"},
        {State::GiftConfirm, "gift_confirm", "Sends the chosen gift to the chosen friend"},
        {State::Wish, "wish", "Shares the wish for a collection"},
        {State::CheckRequests, "check_requests", "Asks for gifts and requests"},
        {State::NextGift, "next_gift", "Shows the next gift received"},
        {State::RefreshGifts, "refresh_gifts", "Lists the gifts anew"},
        {State::RefreshVipGifts, "refresh_vip_gifts", "Lists the gifts that cost money"},
        {State::GiftSend, "gift_send", "Sends the touched gift"},
        {State::Logout, "logout", "Logs the player out"},
        {State::ClearGifts, "clear_gifts", "Forgets the gifts sent today"},
        {State::WishTable, "wish_table", "Adds a collection to the wish list"},
        {State::WishAll, "wish_all", "Shares the wish list on Facebook"},
        {State::RemoveGift, "remove_gift", "Removes a wish"},
        {State::GiftFb, "gift_fb", "Sends a gift in Facebook's own window"},
        {State::GiftInfo, "gift_info", "Shows what the gift is"},
        {State::GiftLb, "gift_lb", "Shows the gifts for a player of the leaderboard"},
        {State::GiftSendLb, "gift_send_lb", "Sends a gift to a player of the leaderboard"},
        {State::GiftReceive, "gift_receive", "Takes the touched gift"},
        {State::InviteLb, "invite_lb", "Invites a player of the leaderboard"},
        {State::GetMeGoogle, "get_me_google", "Asks the game service for the player's name"},
        {State::FriendsInstGoogle, "friends_inst_google", "Lists the game service's friends who play"},
        {State::FriendsNotInstGoogle, "friends_not_inst_google",
         "Lists the game service's friends who do not play yet"},
        {State::MessageFriend, "message_friend", "Sends a friend a message"},
        {State::FriendsRandom, "friends_random", "Picks friends to invite at random"},
        {State::WishAllGoogle, "wish_all_google", "Only counts in the statistics that the wish list was shared"},
        {State::GetMeFb, "get_me_fb", "Asks Facebook for the player's name"},
        {State::CheckRequestsFb, "check_requests_fb", "Asks Facebook for requests"},
        {State::CheckRequestsGoogle, "check_requests_google", "Asks the game service for requests"},
    };
    // Checked while compiling, so a table that inOrder() rejects stops the build. The rows follow
    // the order of the State enum, so a new state goes to the same place in both.
    static_assert(inOrder(kStates));
    return kStates;
}

void GESocial::reset() {
    // Either network object may be missing. The handler is what brings the end of a task back to
    // onTaskComplete() and onTaskError().
    for (GSocialCommon* network : {m_social.facebook(), m_social.gameService()}) {
        if (network)
            network->handler = {this, lifeToken()};
    }
    m_social.showActivity(false);
    m_sender.loadGifts();
    m_sender.saveGifts();
}

void GESocial::start() {
    GObject::start();
    m_wishes.load();
}

void GESocial::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    for (const int wish : m_wishes.stored())
        addIconOfRow(lists, engine(), wish);
    if (IEconomy* economy = m_social.economy()) {
        // The gift tables can be refilled with either offer, so the icons of both are listed. A
        // gift that is in both is passed on twice.
        for (const GiftShelf::Offer offer : {GiftShelf::Offer::All, GiftShelf::Offer::OnlyPaid}) {
            for (const GGiftInfo& gift : GiftShelf::offeredBy(*economy, offer))
                addIconOfRow(lists, engine(), gift.id);
        }
    }
}

void GESocial::timer(float dt) {
    GObject::timer(dt);
    m_inbox.timer();
    m_sender.settle();
    m_wishes.followPlayer();
}

// No code belongs to two of the dispatchers, so their order does not matter. Ready and Report
// belong to none: entering them is only recorded and written to the debug trees. The code is
// recorded before the dispatchers run, because some of them ask for a further state themselves, as
// Gift does with FriendsInst.
void GESocial::enterState(int code) {
    ensureInit();
    recordState(code);
    m_social.writeDebugTrees("_s");
    const auto entered = static_cast<State>(code);
    runFriendState(entered);
    runSendingState(entered);
    runReceivingState(entered);
    runQueueState(entered);
}

void GESocial::runFriendState(State entered) {
    switch (entered) {
    case State::Friends:
    case State::FriendsInst:
        // Both states send the same GetFriends job and the answer does not tell them apart, so the
        // difference is kept here until onFriendsArrived() shows the list.
        m_listsAllFriends = entered == State::Friends;
        return m_social.askForFriends(m_social.firstSide(), Job::GetFriends);
    case State::FriendsInstGoogle:
        m_listsAllFriends = false;
        return m_social.askForFriends(m_social.gameServiceSide(), Job::GetFriends);
    case State::FriendsNotInst:
        return askForInvitableFriends();
    case State::FriendsNotInstGoogle:
        return m_social.askForFriends(m_social.gameServiceSide(), Job::GetInvitableFriends);
    case State::GetMeFb:
    case State::GetMeGoogle:
        // Asks only the network that the state names, and does nothing when that one is missing.
        if (GSocialCommon* network = entered == State::GetMeFb ? m_social.facebook() : m_social.gameService())
            network->request(Job::GetMe);
        return;
    case State::FriendsDebug:
        return m_friends.fillDebugFriends();
    case State::FriendsRandom:
        return m_friends.showRandom();
    case State::Invite:
        return m_invitations.stateInvite();
    case State::InviteLb:
        return m_invitations.inviteLeaderboardRow();
    case State::NextInv:
        return m_invitations.checkInvitations();
    case State::MessageFriend:
        return m_invitations.messageFriends();
    case State::Logout:
        return logout();
    default:
        return;
    }
}

void GESocial::runSendingState(State entered) {
    switch (entered) {
    case State::RefreshGifts:
        return m_shelf.refill(GiftShelf::Offer::All);
    case State::RefreshVipGifts:
        return m_shelf.refill(GiftShelf::Offer::OnlyPaid);
    case State::Gift:
        m_choice.openWindow();
        // The window is opened without waiting for friends. They are asked for only if none are
        // loaded, and come in later through onTaskComplete().
        if (m_friends.all().empty())
            state(State::FriendsInst);
        return;
    case State::GiftInfo:
        m_choice.pickByParamOrCursor();
        // A negative id means that neither the parameter nor the cursor gave a gift, so there is
        // nothing to show.
        if (m_choice.giftId() >= 0)
            m_choice.showPicked();
        return;
    case State::GiftLb:
        return m_choice.openLeaderboardWindow();
    case State::GiftSend:
    case State::GiftSendLb:
        // Two ways of picking lead to the same confirmation, which is entered only when the pick
        // has succeeded.
        if (entered == State::GiftSend ? m_choice.pickByCursor("STATE_GIFT_SEND") : m_choice.pickForLeaderboardRow())
            state(State::GiftConfirm);
        return;
    case State::GiftConfirm:
        return m_sender.confirm();
    case State::GiftFb:
        m_choice.pickByParamOrCursor("STATE_GIFT_FB");
        return m_sender.sendThroughFacebookDialog();
    case State::ClearGifts:
        return m_sender.clearGifts();
    default:
        return;
    }
}

void GESocial::runReceivingState(State entered) {
    switch (entered) {
    case State::CheckRequests:
        // There is no return after asking for friends: the requests are asked for in either case.
        if (m_friends.all().empty())
            state(State::FriendsInst);
        return m_inbox.askForRequests(m_social.firstSide(), true);
    case State::CheckRequestsFb:
        return checkRequests(m_social.facebook());
    case State::CheckRequestsGoogle:
        return checkRequests(m_social.gameService());
    case State::NextGift:
        return m_inbox.showGiftReceivedDialog();
    case State::GiftReceive:
        if (const GTable* table = m_social.table("giftreceivetable"))
            m_inbox.receiveGiftAt(table->touchedCellIndex());
        return;
    case State::WishTable:
        return m_wishes.add(getParamInt("param", kNoId));
    case State::RemoveGift:
        return m_wishes.removeTouched();
    case State::Wish:
        // A single wish takes the same way as the whole list, as a vector of one id.
        return m_wishes.shareWishList(std::vector{getParamInt("param", kNoId)}, true);
    case State::WishAll:
    case State::WishAllGoogle:
        return m_wishes.shareWishList(m_wishes.stored(), entered == State::WishAll);
    default:
        return;
    }
}

void GESocial::runQueueState(State entered) {
    // Takes the operation as a pointer to a member of TaskStack, so that the null check and the
    // log line are written once for all the queue states. Without the network neither the log line
    // nor the operation happens.
    const auto onStack = [](GSocialCommon* network, void (TaskStack::*operation)(), const char* line) {
        if (network) {
            logMessage("\nGESocial %s", line);
            (network->tasks().*operation)();
        }
    };
    if (entered == State::Cancel) {
        // Elsewhere the indicator goes away when friends arrive or a task fails. A cancel waits
        // for neither, so it is hidden here.
        m_social.showActivity(false);
        onStack(m_social.facebookSide(), &TaskStack::stackClear, "STATE_CANCEL facebook");
        onStack(m_social.gameServiceSide(), &TaskStack::stackClear, "STATE_CANCEL gamecenter");
    } else if (entered == State::Retry) {
        // Cancel and Retry act on the queues of both networks. The two Continue states each touch
        // one queue only, so skipping a refusal of one network leaves the tasks of the other
        // alone.
        onStack(m_social.facebookSide(), &TaskStack::stackRetry, "STATE_RETRY facebook");
        onStack(m_social.gameServiceSide(), &TaskStack::stackRetry, "STATE_RETRY gamecenter");
    } else if (entered == State::ContinueFb) {
        onStack(m_social.facebookSide(), &TaskStack::stackContinue, "STATE_CONTINUE ");
    } else if (entered == State::ContinueGoogle) {
        onStack(m_social.gameServiceSide(), &TaskStack::stackContinue, "STATE_CONTINUE gamecenter");
    }
}

void GESocial::askForInvitableFriends() {
    GSocialCommon* facebook = m_social.facebookSide();
    // A list younger than an hour is used again. If it was stamped 10000, a call at 13599 still
    // takes it, as 10000 > 9999, while a call at 13600 asks anew, as 10000 > 10000 is false. Only
    // Facebook's list is looked at for this.
    if (facebook && facebook->params().getValueInt64("friends.invitable_updated_time") >
                        engine().clock.now() - kInvitableListLifeSeconds)
        onTaskComplete(*facebook, {.task = facebook->taskOf(Job::GetInvitableFriends)});
    else
        m_social.askForFriends(m_social.firstSide(), Job::GetInvitableFriends);
}

// Differs from the CheckRequests state in where missing friends come from: here they are asked of
// the same network as the requests, there FriendsInst asks the first side. Friends already loaded
// from either network are enough to skip that step.
void GESocial::checkRequests(GSocialCommon* network) {
    if (m_friends.all().empty())
        m_social.askForFriends(network, Job::GetFriends);
    m_inbox.askForRequests(network, false);
}

// Drops everything held for the old account, first in the parts and then in each network object.
// Only Facebook is told to log out; for the game service just the local data goes.
void GESocial::logout() {
    m_friends.forget();
    m_inbox.forget();
    m_social.showActivity(false);
    for (GSocialCommon* network : {m_social.gameService(), m_social.facebook()}) {
        if (!network)
            continue;
        // What is still on its way belongs to the old account.
        network->tasks().stackClear();
        // People and requests are kept in the network object itself, so forgetting them in
        // m_friends and m_inbox alone would leave the old ones to be read again.
        network->forgetPeople();
        network->params().removeChildren("requests");
    }
    // This is the profile node that storeOwnProfile() has set. Left in place, it would go on
    // naming the old player.
    m_social.me = nullptr;
    m_social.hasLoggedOut = true;
    // Comes after the loop, so that clearing the queues cannot take the logout with it.
    if (GSocialCommon* facebook = m_social.facebook())
        facebook->state(Task::Logout);
}

void GESocial::postScore(std::int64_t score) {
    // A negative score is dropped before anything is initialised. Zero is a score and is posted.
    if (score < 0)
        return;
    ensureInit();
    for (GSocialCommon* network : {m_social.facebookSide(), m_social.gameService()}) {
        // A network that is offline is passed over, and this method does not keep the score for a
        // later try.
        if (network && !network->isOffline())
            network->stPostScore(score, {}, false);
    }
    // The cloud gets the score only if the "parse" parameter of this object is set. The value must
    // be in the cloud's parameters before Submit is entered, because the state call itself carries
    // none.
    if (GCloud* cloud = GCloud::instance(engine()); cloud && getParamBool("parse")) {
        cloud->setParamInt("score", score);
        cloud->state(GCloud::State::Submit);
    }
}

// A story comes from the game and not from a step of the player, so it may ask for a login only
// while none has been refused. onTaskError() sets m_loginRefused when a Facebook login fails, and
// the next Facebook task that completes clears it.
void GESocial::stPostStory(const Story& story) {
    ensureInit();
    if (GSocialCommon* facebook = m_social.facebook())
        facebook->stPostStory(story, !m_loginRefused);
}

void GESocial::shareText(const std::string& text) {
    ensureInit();
    m_social.postToWall(text);
}

// May be called before this object is initialised, and then forces that. The result is empty when
// there is no Facebook object.
std::string GESocial::getRealAppId() {
    // Looked at before ensureInit(), since afterwards the count could no longer tell that this
    // call was the one to force it.
    if (initCount() == 0)
        logMessage("\n\n\nGEsocial::getRealAppId() - forced init\n\n\n");
    ensureInit();
    const GSocialCommon* facebook = m_social.facebook();
    if (!facebook)
        logMessage("\n\n\nGEsocial::getRealAppId() - no facebook object\n\n\n");
    return facebook ? facebook->getParamStr("appID") : std::string();
}

void GESocial::onTaskComplete(GSocialCommon& network, const StateTask& task) {
    const std::optional<Task> shared = sharedTask(network, task.task);
    // This is the number that scripts find in "compl_task": Facebook's code for a shared task, or
    // the game service's own for a task that only it has.
    const int code = shared ? static_cast<int>(*shared) : task.task;
    logMessage("\nGESocial::onComplete state = %d task = %d", getState(), code);
    consoleLog("GESocial::onComplete task = %d", code);
    m_social.writeDebugTrees("");
    // A completed Facebook task ends the time in which stories must not ask for a login.
    if (SocialContext::isFacebook(network))
        m_loginRefused = false;
    if (shared == Task::GetMe)
        storeOwnProfile(m_social, network, task.player);
    else if (shared == Task::GetGroups)
        storeGroupMembership(m_social, network);
    else if (shared == Task::GetIsLike)
        storeLike(m_social, network);
    else if (shared == Task::GetFriends || shared == Task::GetInvitableFriends)
        onFriendsArrived(network, shared == Task::GetInvitableFriends);
    else if (shared == Task::PostRequest && task.params)
        onRequestPosted(task);
    else if (shared == Task::GetRequests)
        m_inbox.onRequests(network);
    else if (shared == Task::DeleteRequest)
        onRequestDeleted(network, task);
    flushLog();
    if (GOptions* options = m_social.options()) {
        // Stored before the objects change their state, so that whatever reacts to the change
        // finds the new code. This happens for every completed task, also for one that no branch
        // above has handled.
        options->setPlayerInt(m_social.optionsKey("compl_task"), code);
        setStateObjects("nst_compl_task");
    }
}

void GESocial::onRequestPosted(const StateTask& task) {
    // The type held in the purpose tells which part has sent the request, since gifts and
    // invitations each have their own. The pointer form of any_cast gives null for another type
    // instead of throwing, so a request with a foreign purpose is ignored.
    if (const auto* gift = std::any_cast<GiftSender::Purpose>(&task.params->purpose))
        m_sender.onSent(*gift);
    else if (std::any_cast<Invitations::Purpose>(&task.params->purpose))
        m_invitations.onSent(task.player);
}

void GESocial::onRequestDeleted(const GSocialCommon& network, const StateTask& task) {
    // The cast gives null for missing parameters and for those of another kind. The inbox then is
    // not told of a deleted message, but still goes on to the next one.
    if (const auto* deleted = dynamic_cast<const ParamDeleteRequest*>(task.params.get()))
        m_inbox.onDeleted(network, deleted->messageId);
    // Deletions form a chain in which the end of one starts the next. onTaskError() does the same,
    // so that a message which cannot be deleted does not hold up the rest.
    m_inbox.deleteNext("onComplete");
}

void GESocial::onFriendsArrived(const GSocialCommon& network, bool invitable) {
    m_social.showActivity(false);
    logMessage("\nGESocial::onComplete - after saving debug");
    // True when the network that has answered is the only one selected.
    const bool alone =
        m_social.selection() == (SocialContext::isFacebook(network) ? Selection::Facebook : Selection::GameService);
    // With both networks in use, the lists are built again from both, whichever has answered:
    // Facebook's first with true, then the game service's with false. If only one is selected, or
    // there is no Facebook object, the list of the answering network is enough.
    if (alone || !m_social.facebook()) {
        m_friends.refreshFriendsFromGFacebook(&network, true);
    } else {
        m_friends.refreshFriendsFromGFacebook(m_social.facebook(), true);
        m_friends.refreshFriendsFromGFacebook(m_social.gameService(), false);
    }
    // Must follow the refresh, so that invitations are compared with the friends that have just
    // arrived.
    m_invitations.checkInvitations();
    logMessage("\nGESocial::onComplete - before clearing table");
    logMessage("\nGESocial::onComplete - before pushing items");
    if (invitable) {
        m_friends.showInvitable();
    } else {
        m_sender.loadGifts();
        m_friends.showFriends(m_listsAllFriends);
    }
    logMessage("\nGESocial::onComplete - after pushing items");
}

void GESocial::onTaskError(GSocialCommon& network, const StateTask& task, TaskError error) {
    const std::optional<Task> shared = sharedTask(network, task.task);
    const int code = shared ? static_cast<int>(*shared) : task.task;
    const int errorCode = static_cast<int>(error);
    m_social.writeDebugTrees("_e");
    m_social.showActivity(false);
    // Only a failed login counts as a refusal. Other Facebook errors leave the flag as it is.
    if (SocialContext::isFacebook(network) && error == TaskError::LoginFailed)
        m_loginRefused = true;
    logToBoth(formatText("GEsocial::onError task = %d error = %d", code, errorCode));
    if (shared == Task::GetFriends || shared == Task::GetInvitableFriends) {
        onFriendsError(network, shared == Task::GetFriends ? Job::GetFriends : Job::GetInvitableFriends, error);
    } else if (shared == Task::GetRequests) {
        m_inbox.onRequestsError(network);
    } else if (shared == Task::PostRequest) {
        // A request that has failed gives the invitations a chance to go on with the game service.
        // The result is not needed, as the error is reported below in either case.
        logToBoth(formatText("GEsocial::ST_INTERNAL_POST_REQUEST error = %d", errorCode));
        (void)m_invitations.continueOnGameService();
    } else if (shared == Task::DeleteRequest) {
        m_inbox.deleteNext("onError");
    }
    // One refusal is reported once, however many tasks it ends.
    if (GOptions* options = m_social.options(); options && !task.loginRefused) {
        const bool onFacebook = SocialContext::isFacebook(network);
        options->setPlayerInt(m_social.optionsKey("err_task"), code);
        options->setPlayerInt(m_social.optionsKey("err_code"), errorCode);
        setStateObjects(onFacebook ? "nst_err_task" : "nst_err_task_google");
        // Moves the game service's errors out of the range of Facebook's: error 7 is reported as 7
        // from Facebook and as 1007 from the game service. "err_code" keeps the plain 7 for both,
        // and there the state object tells them apart.
        reportError(*this, onFacebook ? errorCode : errorCode + kGameServiceErrors);
    }
    flushLog();
}

void GESocial::onFriendsError(const GSocialCommon& network, Job list, TaskError error) {
    logToBoth(formatText("GEsocial::Loading friends error = %d", static_cast<int>(error)));
    GSocialCommon* gameService = m_social.gameService();
    // The game service steps in only when both are selected and Facebook was the one to fail. Its
    // own failure does not meet the condition, so the two cannot go on asking in turns.
    if (gameService && SocialContext::isFacebook(network) && m_social.selection() == Selection::Both) {
        logMessage("\nGESocial::onTaskError - facebook error, but asking gamecener friends = %d",
                   gameService->taskOf(list));
        m_social.askForFriends(gameService, list);
    }
}

} // namespace tessarine::viewer::social
