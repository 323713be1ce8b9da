/*
 * Checks how a GGameCenter counts achievements, passes reports on and trades the saved options
 * with a cloud copy. The fixture loads a small project whose options start at level 10, and a fake
 * service is added before that load and before the login it has to answer. Tests then drive the
 * object by script states or direct calls and read the outcome from the options, the hooks that
 * fired and the calls the fake recorded. Uploads depend on the manual clock, so a test that
 * expects a save to upload moves the time on first.
 */
#include "tests/support/online/FakeFacebook.h"
#include "tests/support/online/FakeGameService.h"
#include "tests/viewer/social/SocialTesting.h"
#include "viewer/core/options/BoughtCurrencies.h"
#include "viewer/social/gamecenter/GGameCenter.h"

namespace tessarine::viewer::social {
namespace {

using namespace test;
using namespace testing;

class GameCenter : public Test, public OnlineRig {
protected:
    // cloud_major names the option by which copies are compared, here level: 12 in the cloud beats
    // the 10 loaded here, and 9 does not. The string in more is appended as further objects behind
    // the table and its row template.
    void begin(const std::string& more = {}) {
        load(R"(<obj type="gamecenter" id="1" category="best" cloud_major="level" loctable="2" loctemplate="3">
                <ach achID="first" achText="5" achGoogleID="g-first" achWebfbID="http://first"/><ach achID="second" achText="6"/>
                <lid lidID="best" lidGoogleID="g-best" lidAmazonID="a-best"/>)" +
                 hooks({"authst", "autherrst", "deauthst", "cloudst", "cloudnost", "clouderrst"}) + "</obj>" +
                 table(2, 0) + R"(<obj type="achievementitem" id="3" name="4" desc="5" ico="6">)" + text(4) + text(5) +
                 plain("image", 6) + "</obj>" + more,
             R"(level="10" sound="0.5")");
    }
    // The copy is set before the login because authenticating already looks at it: with level 12
    // in it, cloudst has fired by the time this returns. Through the returned reference a test can
    // swap the copy later, as if another device had written it.
    FakeGameService& beginWithCopy(const std::string& copy) {
        auto& service = add<FakeGameService>();
        service.cloudCopy = copy;
        begin();
        perform("authenticate");
        return service;
    }
    GGameCenter& center() { return object<GGameCenter>(1); }
    // A state may only queue a task, so the frames that follow are needed before its result can be
    // checked.
    void perform(std::string_view state) { center().state(state), run(), settle(); }
    void saveOptions() { (void)options().save(nullptr, CloudSave::Yes, "test"); }
};

TEST_F(GameCenter, OfflineItKeepsProgressLogsReportsAndListsAchievements) {
    begin();
    perform("authenticate");
    EXPECT_EQ(fired("autherrst"), 1);
    // Reports add up and stop at 100, where the fourth 30 would make 120.
    for (const int total : {30, 60, 90, 100}) {
        center().reportAchievement("second", 30);
        EXPECT_EQ(options().getInt("gamecenter.second"), total);
    }
    center().reportScore(7);
    EXPECT_EQ(options().getPlayerInt("public.GamecenterAchivementsCompleted"), 1);
    EXPECT_THAT(workingFolder.read("gamecenter.log"),
                EndsWith("achievement = second, percent = 100\nGGameCenter::reportScore category = best, score = 7\n"));
    // Listing twice must replace the rows, since the texts below appear once per achievement.
    perform("local");
    perform("local");
    EXPECT_EQ(words(), "text5 part5 text6 part6");
    std::map<int, int> opacity;
    // A later quad of the same clip overwrites an earlier one, so the map ends with one opacity
    // per picture. The achievement without progress is drawn at 153, which is 60 percent of 255,
    // and the completed one fully opaque.
    for (const DrawnQuad& quad : media.drawnImages())
        opacity[quad.clip] = quad.colors.topLeft.a;
    EXPECT_THAT(opacity, IsSupersetOf({Pair(5, 153), Pair(6, 255)}));
}

TEST_F(GameCenter, AButtonInARowMayListTheAchievementsAnew) {
    // The row template holds a button that performs local on the object that fills the table, so
    // the tap rebuilds the rows while the tapped button is still being handled.
    begin(R"(<obj type="achievementitem" id="7">)" + rowButton(8, R"(<nst obj="1" st="local"/>)") + "</obj>");
    set(1, {{"loctemplate", "7"}}, "local");
    tapRow(*this, 2, 1), run();
    EXPECT_FALSE(host.exitCode);
    EXPECT_EQ(rowCount(*this, 2), 2);
}

TEST_F(GameCenter, AchievementsOfAnotherDeviceAreCountedWhenTheyCome) {
    begin();
    // The values are written past reportAchievement, so the number of completed achievements has
    // to follow from the options themselves on a later frame.
    for (const char* achievement : {"first", "second"})
        options().setInt(std::string("gamecenter.") + achievement, 100);
    run();
    EXPECT_EQ(options().getPlayerInt("public.GamecenterAchivementsCompleted"), 2);
}

TEST_F(GameCenter, AServiceGetsItsOwnIdsAndItsLoginIsFollowed) {
    FakeGameService& service = beginWithCopy("");
    // The fake notes the total and then the increment. A listed achievement goes out under its
    // Google id, one that is not listed goes out unchanged, and the score finds g-best through the
    // category best.
    center().reportAchievement("first", 40);
    center().reportAchievement("unlisted", 100);
    center().reportScore(7);
    for (const char* state : {"score_show", "achievements_show", "show_settings"})
        center().state(state);
    EXPECT_THAT(service.calls, ElementsAre("authenticate with cloud", "afterLogin", "achievement g-first 40 +40",
                                           "achievement unlisted 100 +100", "score g-best 7", "show g-best",
                                           "show achievements", "show settings"));
    // Progress comes back under the service's id and has to be translated to the project's own
    // before it is stored.
    service.listener->onAchievementProgress("g-first", 70);
    EXPECT_EQ(options().getInt("gamecenter.first"), 70);
    EXPECT_EQ(fired("authst") + fired("cloudnost"), 2);
    EXPECT_EQ(center().getParam("gc_login") + center().getParam("gc_login_google"), "11");
    // Two resumes, one deauthst: a login that has gone is reported once.
    game().onResume(false);
    game().onResume(false);
    EXPECT_EQ(fired("deauthst"), 1);
    perform("logout");
    service.acceptsLogin = false;
    perform("authenticate");
    EXPECT_EQ(fired("autherrst"), 1);
}

TEST_F(GameCenter, AScriptReportsWhatItHasSetAlsoAfterTheEconomysReports) {
    const FakeGameService& service = beginWithCopy("");
    // The parameters are set before the direct reports and used after them. If reportAchievement
    // or reportScore wrote to the same parameters, the states would send first and 7 instead of
    // treasure and 500.
    center().setParam("achievement", "treasure");
    center().setParam("score", "500");
    center().reportAchievement("first", 40);
    center().reportScore(7);
    perform("achievement");
    perform("score");
    EXPECT_THAT(service.calls, IsSupersetOf({"achievement treasure 100 +100", "score g-best 500"}));
}

TEST_F(GameCenter, OnlyGooglesServiceHasFriendsAndNoTaskBlocksTheStack) {
    auto& service = add<FakeGameService>();
    // An emptied kind shows which service the project itself picks. With no mode set in the config
    // that is Amazon, and the friends answer prepared here must leave no trace in friends.n.
    service.kind.reset();
    service.results[GSocialCommon::Job::GetInvitableFriends] = "<friends n='1'/>";
    begin();
    perform("get_invitable_friends");
    EXPECT_EQ(service.kind, GameServiceKind::Amazon);
    EXPECT_EQ(center().getParam("friends.n"), "");

    service.kind.reset();
    media.config.set("GameCenter", "mode", "android_google");
    game().reloadProject();
    ASSERT_TRUE(settle());
    // Both posts are queued ahead of the friends request. One that stayed unfinished could hold
    // the request up, so the answer in friends.n and the empty task list show that both have
    // ended.
    center().stPostStory({}, true);
    center().stPostScore(1, {}, true);
    perform("get_invitable_friends");
    EXPECT_EQ(center().getParam("friends.n"), "1");
    EXPECT_EQ(center().tasks().size(), 0);
}

TEST_F(GameCenter, AnEarnedAchievementIsAStoryOnAWebMarket) {
    media.config.set("Game", "Market", "webfb");
    auto& facebook = add<FakeFacebook>();
    facebook.loggedIn = true;
    begin(R"(<obj type="facebook" id="9"><user_permissions publish_actions="granted"/></obj>)");
    // The first 50 leaves the achievement unfinished and must not call Facebook; the second brings
    // it to 100 and sends the story with the achWebfbID.
    center().reportAchievement("first", 50), run();
    EXPECT_THAT(facebook.calls, IsEmpty());
    center().reportAchievement("first", 50), run();
    EXPECT_EQ(facebook.calls.back().parameters["achievement"], "http://first");
}

TEST_F(GameCenter, ABetterCloudCopyWaitsForThePlayerAndThenReloadsTheGame) {
    FakeGameService& service = beginWithCopy(R"(<o level="12" sound="1"/>)");
    EXPECT_EQ(fired("cloudst"), 1);
    // 200 seconds is past the upload interval, so the copy keeps its level 12 because the player
    // has not answered yet, not because it is too early to write.
    clock.elapsedMs += 200'000;
    saveOptions();
    EXPECT_THAT(service.cloudCopy, HasSubstr(R"(level="12")"));
    EXPECT_EQ(options().getInt("level"), 10);
    perform("cloud_apply");
    // Two values are joined here: level 12 from the copy, and sound 0.5, which stays as it is on
    // this device although the copy says 1.
    EXPECT_EQ(options().getStr("level") + options().getStr("sound"), "120.5");
    EXPECT_EQ(host.folder.read("cloud_state.dat"), "1");

    // The player has agreed, so the next better copy only waits for a screen change.
    service.cloudCopy = R"(<o level="15"/>)";
    saveOptions();
    run();
    EXPECT_EQ(options().getInt("level"), 12);
    engine().navigation.nextScreenId = kOtherScreenId;
    run();
    ASSERT_TRUE(settle());
    EXPECT_EQ(options().getInt("level"), 15);

    // One that waits while the player comes further is out of date.
    service.cloudCopy = R"(<o level="20"/>)";
    saveOptions();
    run();
    // The copy was ahead of level 15 when it began to wait. Progress to 21 before the screen
    // change means the levels have to be compared again at the moment of applying.
    options().setInt("level", 21);
    engine().navigation.nextScreenId = kScreenId;
    run();
    ASSERT_TRUE(settle());
    EXPECT_EQ(options().getInt("level"), 21);
}

TEST_F(GameCenter, ACopyBringsEachPlayerHisOwnGameAndKeepsThoseOfTheOthers) {
    auto& service = add<FakeGameService>();
    service.cloudCopy = "<o max_player='3'><p0 level='8'/><p1 level='7'/><p2 level='5'/></o>";
    load(R"(<obj type="gamecenter" id="1" cloud_major="p.level"/>)");
    // Adding a player also makes him the current one, so both get level 3 and Bob is playing when
    // the copy arrives.
    for (const char* name : {"Ann", "Bob"}) {
        options().addPlayer(name);
        options().setPlayerInt("level", 3);
    }
    perform("authenticate");
    perform("cloud_apply");
    // Bob takes his 7 at once, while Ann, who is not playing, still has 3.
    EXPECT_EQ(options().getStr("p0.level") + options().getStr("p1.level"), "37");
    saveOptions();
    run();
    clock.elapsedMs += 200'000;
    saveOptions();
    const GDataPtr copy = parseRecord(service.cloudCopy);
    // The upload holds 8 for Ann and not the local 3, since her better game still waits to be
    // taken over. The third player is unknown on this device and keeps his 5.
    EXPECT_EQ(copy->getValue("p0.level") + copy->getValue("p1.level") + copy->getValue("p2.level"), "875");

    options().selectPlayer(0);
    engine().navigation.nextScreenId = kOtherScreenId;
    run();
    ASSERT_TRUE(settle());
    EXPECT_EQ(options().getPlayerInt("level"), 8);
}

TEST_F(GameCenter, ACopyThatWasNotSeenOrIsOfANewerGameIsNotReplaced) {
    // With this set the login cannot read the copy, and a copy that was not read must survive a
    // save even when the interval is over.
    add<FakeGameService>().cloudFails = true;
    FakeGameService& service = beginWithCopy("<o level='99'/>");
    const auto saveLater = [&] {
        clock.elapsedMs += 200'000;
        saveOptions();
        run();
        return service.cloudCopy;
    };
    EXPECT_EQ(saveLater(), "<o level='99'/>");
    service.cloudFails = false;
    service.cloudCopy = "<o level='9' VersionLogic='1'/>";
    // Saving twice gives the game a chance to read the new copy and then to write its own. Level 9
    // is below the local 10, so it is VersionLogic that keeps the copy from being replaced.
    saveLater();
    EXPECT_EQ(saveLater(), "<o level='9' VersionLogic='1'/>");
}

TEST_F(GameCenter, TheOptionsGoUpOncePerIntervalUnlessThePlayerHasRefused) {
    FakeGameService& service = beginWithCopy(R"(<o level="9"/>)");
    EXPECT_EQ(fired("cloudst"), 0);
    // The copy is emptied first, so level 10 can be found in it only if this very save has written
    // it.
    const auto uploads = [&](int seconds) {
        service.cloudCopy.clear();
        clock.elapsedMs += seconds * 1000;
        saveOptions();
        return service.cloudCopy.find(R"(level="10")") != std::string::npos;
    };
    // The interval has to be exceeded: 121 seconds is enough, 120 after the last upload is not.
    // After cloud_cancel even 500 do not help, until cloud_check lifts the refusal.
    EXPECT_TRUE(uploads(121));
    EXPECT_FALSE(uploads(120));
    perform("cloud_cancel");
    EXPECT_FALSE(uploads(500));
    perform("cloud_check");
    EXPECT_TRUE(uploads(121));
}

TEST_F(GameCenter, AConflictIsSettledInPlaceButNeverWithWhatDoesNotParse) {
    FakeGameService& service = beginWithCopy("");
    // The accepted case comes last because it raises the options to 12, while the others rely on
    // 10. Server level 9 beats the 5 in localData and is still turned down, as it is below the
    // level in the options. VersionMain 2 is refused in spite of its level 12.
    for (const auto& [local, server, level] : {std::tuple{"<o", "<o", 10},
                                               {"<o level='5'/>", "<o level='12' VersionMain='2'/>", 10},
                                               {"<o level='5'/>", "<o level='9'/>", 10},
                                               {"<o level='5'/>", "<o level='12'/>", 12}}) {
        service.listener->onCloudEvent(
            {.kind = CloudEvent::Kind::Conflict, .conflictToken = "t", .localData = local, .serverData = server});
        step();
        EXPECT_EQ(options().getInt("level"), level);
    }
    EXPECT_THAT(service.cloudCopy, HasSubstr(R"(level="12")"));
}

TEST_F(GameCenter, TheCopyOfAnotherDeviceThatSettlesAConflictGetsWhatWasBoughtHere) {
    FakeGameService& service = beginWithCopy("");
    GData& economy = options().getPlayerGroup().addChild("ecomics1", true);
    economy.setAttr("res1", "10");
    // Three of them after this device's copy went up.
    BoughtCurrencies(economy).add("here", {10, 0});
    // As an example, copyOf(12, "map", "there", 5) gives level 12, a new map, 5 coins in res1 and
    // the same 5 booked as bought on the device there.
    const auto copyOf = [](int level, const char* product, const char* device, int coins) {
        return formatText(
            R"(<o level="%d" %s="1" %s_new="1"><p0><ecomics1 res1="%d"><bought %s="%d, 0"/></ecomics1></p0></o>)",
            level, product, product, coins, device, coins);
    };
    service.listener->onCloudEvent({.kind = CloudEvent::Kind::Conflict,
                                    .conflictToken = "t",
                                    .localData = copyOf(10, "lamp", "here", 7),
                                    .serverData = copyOf(12, "map", "there", 5)});
    step();
    const GDataPtr copy = parseRecord(service.cloudCopy);
    ASSERT_TRUE(copy);
    EXPECT_TRUE(copy->getBool("lamp") && copy->getBool("map"));
    // The server's copy wins by its level and brings 5 coins, and the 10 bought here are added to
    // make 15. Counting the 7 of localData instead would give 12.
    EXPECT_EQ(copy->getValue("p0.ecomics1.res1"), "15");
    EXPECT_EQ(options().getPlayerStr("ecomics1.res1"), "15");
}

} // namespace
} // namespace tessarine::viewer::social
