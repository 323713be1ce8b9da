/*
 * Drives the "facebook" object against a fake platform that records calls and gives the answers a
 * case has prepared. Tasks are queued by state() or the st... methods and move on during run(): a
 * login comes first if needed, then a check of permissions, then the call itself. The outcome
 * reaches the fixture, which is the object's handler and notes it as text in "heard". While a
 * handler is set, a failed task stays at the front until it is retried, continued or dropped by
 * the next task. Answers and failures have to be prepared before the run() that uses them.
 */
#include "tests/support/media/TestFiles.h"
#include "tests/support/online/FakeFacebook.h"
#include "tests/viewer/social/SocialTesting.h"
#include "viewer/social/facebook/GFacebook.h"

namespace tessarine::viewer::social {
namespace {

using namespace test;
using namespace testing;

// The fixture is its own handler, so the order in which tasks end can be compared as a plain list
// of texts.
class Facebook : public Test, public OnlineRig, public SocialHandler {
protected:
    void begin(const std::string& attributes = {}) {
        load(R"(<obj type="facebook" id="1" appID="77" appSecr="S" namespace="game" )" + attributes + ">" +
             hooks({"succst", "errst"}) + "</obj>");
        // Possible only after load(), since the object and its life token do not exist before.
        facebook().handler = {this, facebook().lifeToken()};
    }
    // The platform must be logged in before the scene is loaded, so that the object finds the
    // session when it starts.
    void beginLoggedIn(const std::string& attributes = {}) {
        platform.loggedIn = true;
        begin(attributes);
    }
    // Looks the object up on each call, so it also finds the one that a reload has put in place of
    // the former.
    GFacebook& facebook() { return object<GFacebook>(1); }
    // state() only queues the task. Cases that want several tasks to wait together call state()
    // directly and run() once at the end.
    void perform(std::string_view state) { facebook().state(state), run(); }
    std::string value(std::string_view path) { return facebook().getParam(path); }
    // Marks the permission as already read and given, so a task that needs it goes straight to its
    // call.
    void grant(const std::string& permission) { facebook().setParam("user_permissions." + permission, "granted"); }

    void onTaskComplete(GSocialCommon&, const StateTask& task) override { heard.push_back(std::to_string(task.task)); }
    void onTaskError(GSocialCommon&, const StateTask& task, TaskError error) override {
        // The text is the task's number and then the error's: "3 failed 7" is get_me ended by a
        // refused login, while a bare "3" is its success.
        heard.push_back(formatText("%d failed %d", task.task, static_cast<int>(error)));
    }
    void onStateFromSocialNet() override {}

    FakeFacebook& platform = add<FakeFacebook>();
    std::vector<std::string> heard;
};

TEST(DesktopFacebook, WaitsForItsLoginForEver) {
    SceneRig rig(
        R"(<obj type="facebook" id="1"/><obj type="twitter" id="2" x="5"/><obj type="googleplus" id="3"/><obj type="odnoklassniki" id="4"/>)");
    rig.object(1).state("get_me");
    // 100 seconds are well beyond the 30 after which an unanswered call fails in the cases below,
    // so the login has no such limit.
    rig.frame(100'000);
    EXPECT_TRUE(rig.object<GFacebook>(1).tasks().isWaitingFor(GSocialCommon::kLoginTask));
    EXPECT_THAT(
        rig.log.text,
        HasSubstr("FLASH_INSTRUCTIONS return CPPASBridge::Instance()->s3eCommonInt(fbExtName,\"s3eFBSession_Login\","
                  "&s3eFBSession_LoginCB,params)==0?S3E_RESULT_SUCCESS:S3E_RESULT_ERROR"));
    EXPECT_EQ(rig.object(2).x, 0);
    EXPECT_EQ(rig.object(3).state("anything"), 0);
}

TEST_F(Facebook, ATaskLogsInFirstAndLaterOnesWaitTheirTurn) {
    media.config.set("extFacebook", "read_permission_4", "email");
    begin();
    // With false as the last argument the score does not bring up a login. It leaves neither a
    // call nor a report, and get_me is the task that logs in.
    facebook().stPostScore(5, {}, false);
    facebook().state("get_me");
    perform("get_requests");
    EXPECT_THAT(platform.takeCalls(), ElementsAre("login", "GET me", "GET me/apprequests"));
    // The configured permission is added behind the two built-in ones.
    EXPECT_THAT(platform.loginPermissions, ElementsAre("user_friends", "user_games_activity", "email"));
    EXPECT_THAT(heard, ElementsAre("3", "6"));
    EXPECT_EQ(value("fb_login"), "1");
    EXPECT_EQ(events.back(), "social_login network=0");
    EXPECT_EQ(platform.openHandles, 0);
}

TEST_F(Facebook, AFailedTaskStaysForItsHandlerToRetryOrForTheNextToDrop) {
    platform.acceptsLogin = false;
    begin();
    perform("get_me");
    platform.acceptsLogin = true;
    platform.unanswered = {"GET me"};
    facebook().tasks().stackRetry();
    run();
    // The task is running again after the retry, so continuing must not drop it. It still fails by
    // itself after 29 + 1 = 30 seconds without an answer.
    facebook().tasks().stackContinue();
    frame(29'000);
    EXPECT_THAT(heard, ElementsAre("3 failed 7"));
    frame(1000);
    // The failed get_me is still at the front. A new task drops it and runs, which gives "8"
    // without a further report for 3.
    perform("get_is_like");
    // A score cannot be posted through a bare state, as its number is missing, and 70 is no known
    // task. Both are reported at once, without a run().
    facebook().state(FacebookTask::PostScore);
    facebook().state(70);
    EXPECT_THAT(heard, ElementsAre("3 failed 7", "3 failed 4", "8", "9 failed 5", "70 failed 1"));
}

TEST_F(Facebook, WithoutAHandlerAFailureLetsTheNextTaskRunAndOfflineAllFail) {
    beginLoggedIn();
    // With nobody to decide about a retry, the failed get_me must not block the queue, so
    // get_requests still gets its call.
    facebook().handler = {};
    platform.failures["GET me"] = 1;
    facebook().state("get_me");
    perform("get_requests");
    EXPECT_THAT(platform.takeCalls(), ElementsAre("GET me", "GET me/apprequests"));

    platform.starts = false;
    game().reloadProject();
    ASSERT_TRUE(settle());
    perform("send_to_wall");
    EXPECT_EQ(fired("errst"), 1);
    engine().logEvent("won");
    EXPECT_THAT(log.text, HasSubstr("ERROR-invalid-session (eventName: won, numKeys: 2)"));
}

TEST_F(Facebook, OneRefusedLoginEndsAllThatWaitedForIt) {
    platform.acceptsLogin = false;
    begin();
    facebook().state("get_me");
    facebook().state("get_is_like");
    perform("get_friends");
    // The refusal is reported for the first task, and continuing ends the other two with the same
    // error instead of showing the login two more times. A task started afterwards may ask for it
    // again.
    facebook().tasks().stackContinue();
    run();
    EXPECT_THAT(platform.takeCalls(), ElementsAre("login"));
    EXPECT_THAT(heard, ElementsAre("3 failed 7", "8 failed 7", "4 failed 7"));
    perform("get_me");
    EXPECT_THAT(platform.takeCalls(), ElementsAre("login"));
}

TEST_F(Facebook, ATaskWithAnExpiredLoginCanBeTriedAgainAndAnyErrorMemberFails) {
    beginLoggedIn();
    grant("publish_actions");
    grant("user_groups");
    for (const char* call : {"GET me/apprequests", "GET me/groups", "POST me/scores", "DELETE r1"})
        platform.answers[call] = R"({"error":{"type":"Other"}})";
    perform("get_requests");
    perform("get_groups");
    facebook().stPostScore(1, {}, true), run();
    facebook().stDeleteRequest("r1", true), run();
    // This error type means that the login has expired. It is reported as 8 instead of the general
    // 0, and it keeps the task for a retry.
    platform.answers["GET me/friends"] = R"({"error":{"type":"OAuthException"}})";
    facebook().state("get_friends");
    perform("get_is_like");
    EXPECT_THAT(heard, ElementsAre("6 failed 0", "7 failed 0", "9 failed 0", "11 failed 0", "4 failed 8"));
    // The login flag is back at 0 and the permission is empty, which together give "0".
    EXPECT_EQ(value("fb_login") + value("user_permissions.user_groups"), "0");
    heard.clear();
    platform.answers["GET me/friends"] = "{}";
    facebook().tasks().stackRetry();
    run();
    // These are task numbers: the retried get_friends, then the get_is_like that had waited behind
    // it.
    EXPECT_THAT(heard, ElementsAre("4", "8"));
}

TEST_F(Facebook, APermissionIsAskedForOnceAndReadAgain) {
    beginLoggedIn();
    // The player grants nothing when asked. The permissions are read again after the question,
    // since the answer to it is not relied on.
    platform.permissionsAfterAsking = "{}";
    facebook().stPostScore(5, {}, false), run();
    EXPECT_THAT(platform.takeCalls(),
                ElementsAre("GET 77/permissions", "GET me/permissions", "ask", "GET me/permissions"));
    EXPECT_EQ(platform.calls.front().parameters["access_token"], "77|S");
    // The second background score fails at once without a call, because the player has only just
    // been asked.
    facebook().stPostScore(6, {}, false), run();
    EXPECT_THAT(platform.takeCalls(), IsEmpty());

    // Takes the default answer of a fresh fake, in which the permission is granted. With true as
    // the last argument the question may be shown again although it was asked a moment ago, and
    // this time the score goes out.
    platform.permissionsAfterAsking = FakeFacebook().permissionsAfterAsking;
    facebook().stPostScore(7, {}, true), run();
    EXPECT_THAT(platform.takeCalls(), ElementsAre("GET me/permissions", "ask", "GET me/permissions", "POST me/scores"));
    EXPECT_EQ(platform.calls.back().parameters["score"], "7");
    perform("get_groups");
    facebook().setParam("user_permissions.user_friends", "declined");
    perform("get_friends");
    EXPECT_THAT(heard, ElementsAre("9 failed 9", "9 failed 9", "9", "7 failed 9", "4 failed 9"));
}

TEST_F(Facebook, FriendsCanBeReadAgainAfterALogoutAndAReadPermissionCannotBeAskedFor) {
    beginLoggedIn();
    perform("get_friends");
    perform("logout");
    perform("get_friends");
    perform("logout");
    // The read permission is gone and cannot be asked for separately, so get_friends has nothing
    // to go on with and ends by the time limit of 30 seconds.
    platform.answers["GET me/permissions"] = "{}";
    perform("get_friends");
    frame(30'000);
    EXPECT_THAT(heard, ElementsAre("4", "1", "4", "1", "4 failed 4"));
}

TEST(PermissionCycle, ABackgroundTaskAsksOnlyEveryFifthLaunch) {
    PermissionCycle cycle{
        .appPermissionsRead = true, .appApproved = true, .launchesSinceAsk = 4, .userPermissionsRead = true};
    // At 4 launches since the last question the cycle still holds back, and at 5 it asks again.
    EXPECT_EQ(cycle.next(), PermissionCycle::Step::AskedRecently);
    cycle.launchesSinceAsk = 5;
    EXPECT_EQ(cycle.next(), PermissionCycle::Step::Ask);
}

TEST_F(Facebook, AnswersAreStoredInTheObjectsParameters) {
    beginLoggedIn();
    grant("user_groups");
    // The score must come from the entry whose application is 77, the object's appID. The null and
    // the entry of application 8 are to be passed over, which gives 40.
    platform.answers["GET me"] =
        R"({"id":5,"name":"Me","installed":false,"picture":{"data":{"url":"https://pictures/me"}},
        "scores":{"data":[null,{"score":1,"application":{"id":"8"}},{"score":40,"application":{"id":"77"}}]}})";
    // Two requests share the id "r", and the later one wins with "1,5". The empty object and the
    // bare 3 must do no harm.
    platform.answers["GET me/apprequests"] =
        R"({"data":[{"id":"r","data":"old"},{"id":"r","data":"1,5","from":{"id":"a"}},{},3]})";
    platform.answers["GET me/groups"] = R"({"data":[{"id":"g","name":"Fans"}]})";
    platform.answers["GET me/og.likes"] = R"({"data":[{"id":"l","application":{"id":"77"}}]})";
    for (const char* state : {"get_me", "get_me", "get_requests", "get_groups", "get_is_like"})
        perform(state);
    answer("https://pictures/me", encodePng(filledBitmap(9, 9, kWhite)));
    run();
    for (const auto& [path, stored] : {std::pair{"me.id", "5"},
                                       {"me.installed", "0"},
                                       {"me.score", "40"},
                                       {"me.data", "40"},
                                       {"is_like", "1"},
                                       {"requests.request.data", "1,5"},
                                       {"requests.request.from", "a"},
                                       {"groups.group.name", "Fans"}})
        EXPECT_EQ(value(path), stored) << path;
    EXPECT_EQ(media.images.w(toInt(value("me.picture"))), 9);
    // get_me ran twice, but the picture at the unchanged address was fetched once.
    EXPECT_THAT(network.requests, SizeIs(1));

    // This answer has neither a name nor a picture, so the old values must be emptied and not be
    // mixed with the new id.
    platform.answers["GET me"] = R"({"id":6})";
    perform("get_me");
    EXPECT_EQ(value("me.picture_url") + value("me.name"), "");
}

TEST_F(Facebook, InvitableFriendsReplaceThoseWhoDoNotPlayAndFreeTheirPictures) {
    beginLoggedIn();
    platform.answers["GET me/friends"] =
        R"({"data":[{"id":"a","picture":{"data":{"url":"http://a"}}},{"id":"b","installed":true}]})";
    platform.answers["GET me/invitable_friends"] = R"({"data":[{"id":"c"}]})";
    perform("get_friends");
    answer("http://a", encodePng(filledBitmap(9, 9, kWhite)));
    run();
    const int picture = toInt(value("friends.friend.picture"));
    // Makes sure the picture was there, or the check after the replacement would pass without
    // anything having been freed.
    ASSERT_TRUE(media.images.findClip(picture));
    perform("get_invitable_friends");
    EXPECT_FALSE(media.images.findClip(picture));
    // Of the former friends "a" does not play and goes together with its picture, "b" plays and
    // stays, and "c" joins as invitable.
    EXPECT_THAT(facebook().params().getGroupAt("friends.friend"), SizeIs(2));
    EXPECT_EQ(value("friends.friend.id"), "b");
}

TEST_F(Facebook, AStoryEndsSilentlyAndAnAchievementIsPostedOnce) {
    beginLoggedIn();
    grant("publish_actions");
    platform.answers["GET me/achievements"] =
        R"({"data":[{"application":{"id":"77"},"data":{"achievement":{"url":"old"}}}]})";
    // "old" is already among the player's achievements, and the second "new" repeats the first, so
    // a single achievement is posted. The list is fetched once for all three.
    for (const char* url : {"old", "new", "new"})
        facebook().stPostStory({"achieve", "achievement", url}, false);
    facebook().stPostStory({"reach", "level", "u", "Hi", "i"}, false);
    run();
    EXPECT_THAT(platform.takeCalls(),
                ElementsAre("GET me/achievements", "POST me/achievements", "POST me/game:reach?"));
    EXPECT_THAT(platform.calls.back().parameters,
                IsSupersetOf({Pair("level", "u"), Pair("message", "Hi"), Pair("image[0][url]", "i"),
                              Pair("locale", "en"), Pair("fb:explicitly_shared", "true")}));
    // Four stories were started, but there are two reports, as many as there were posts.
    EXPECT_THAT(heard, ElementsAre("12", "12"));
}

TEST_F(Facebook, AWallPostCountsOnlyWithAPostId) {
    beginLoggedIn(
        R"(name="1" href="2" description_txt="Say &quot;hi&quot;" btnImHref="3" btnHref="4" anLnkTxt="5" lnkNm="6" lnkHref="7")");
    // Being closed without an address and coming back with an error_code both end as 6. Only the
    // address with a post_id counts as a success.
    for (const char* url : {"", "fb://done?error_code=1", "fb://done?post_id=9"}) {
        platform.answers["stream.publish"] = url;
        perform("send_to_wall");
    }
    // The numbers in the attributes are ids of texts, so 1 becomes "text1", while description_txt
    // is taken literally and escaped for JSON.
    EXPECT_EQ(
        platform.calls.back().parameters["attachment"],
        R"({"name":"text1","href":"text2","description":"Say \"hi\"","media":[{"type":"image","src":"text3","href":"text4"}],)"
        R"("properties":{"text5":{"text":"text6","href":"text7"}}})");
    EXPECT_EQ(events.back(), "social_share_accept network=0");
    platform.failures["stream.publish"] = 2;
    set(1, {{"description_txt", std::string(11'000, 'x')}}, "send_to_wall"), run();
    // With a description of 11,000 characters the attachment is left out. Looking up a missing key
    // here also gives an empty text.
    EXPECT_EQ(platform.calls.back().parameters["attachment"], "");
    EXPECT_THAT(heard, ElementsAre("2 failed 6", "2 failed 6", "2", "2 failed 0"));
    EXPECT_EQ(fired("succst"), 1);
    EXPECT_EQ(fired("errst"), 3);
}

TEST_F(Facebook, RequestsGoThroughTheDialogOrOneByOne) {
    beginLoggedIn();
    // In order: the code for a cancelled dialog gives 6, another error gives 0, no address at all
    // gives 6 again, and the last one, with its percent-encoded "to[0]" and "to[1]", succeeds.
    for (const char* url : {"x?error_code=4201", "x?error_code=1", "", "x?request=1&to%5B0%5D=11&to%5B1%5D=22"}) {
        platform.answers["apprequests"] = url;
        facebook().stPostRequest({.message = "M", .userId = "11,22"}, true), run();
    }
    EXPECT_THAT(platform.calls.back().parameters,
                AllOf(Contains(Pair("to", "11,22")), Not(Contains(testing::Key("title")))));
    platform.takeCalls();
    // Only 44 has a prepared answer that confirms the recipient. The task sends one call for each
    // id and still succeeds.
    platform.answers["POST 44/apprequests"] = R"({"to":["44"]})";
    facebook().stPostRequest({.userId = "33,44", .type = AppRequest::Type::Direct}, true), run();
    EXPECT_THAT(platform.takeCalls(), ElementsAre("POST 33/apprequests", "POST 44/apprequests"));
    EXPECT_THAT(heard, ElementsAre("10 failed 6", "10 failed 0", "10 failed 6", "10", "10"));
    // These are 11 and 22 from the dialog and 44 from the direct requests; 33 was never confirmed.
    EXPECT_THAT(facebook().params().getGroupAt("friends.friend"), SizeIs(3));
}

TEST_F(Facebook, AnAnswerForAnObjectThatIsGoneIsIgnored) {
    beginLoggedIn();
    facebook().state("get_me");
    // The call is under way when the object goes. The answer arrives in the run() that follows and
    // must be recognised as one without an owner instead of reaching the destroyed object.
    facebook().destroy();
    run();
    EXPECT_THAT(log.text, HasSubstr("onFBGetMe: not valid callback"));
}

} // namespace
} // namespace tessarine::viewer::social
