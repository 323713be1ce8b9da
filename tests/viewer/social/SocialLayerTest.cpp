/*
 * Drives a whole social layer against faked online services and checks what it sends, draws, books
 * and remembers. A test prepares answers or failures, loads the scene through begin or
 * beginOnBoth, sends states to the layer and compares the logged calls with the tables and the two
 * fake stores. Coins, collected and counts live in those stores, so they show whether a gift was
 * paid for. Recipients are picked by table row, and a friend who has had a gift leaves the table,
 * so the same row number can mean somebody else later in a test.
 */
#include "tests/viewer/social/SocialScene.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/core/services/IItems.h"
#include "viewer/social/cloud/GCloud.h"
#include "viewer/social/esocial/GESocial.h"

namespace tessarine::viewer::social {
namespace {

using namespace test;
using namespace testing;

/// The item 11 is owned twice, 12 is sent for 30 coins and 13 needs a higher level.
struct FakeItems final : IItems {
    // The second name is the type that begin writes into its layout, so the two have to change
    // together.
    static constexpr ClassInfo kClass{"GEItems", "fakeitems", kType};
    using IItems::IItems;

    // An id that is not in the map reads as 0 and is added to it.
    int getItemCount(int id) override { return counts[id]; }
    std::vector<Stock> stock() override {
        // The last value of 13 is 99, above the level 7 of FakeEconomy, which keeps it out of the
        // gift table. That leaves 10 from the economy, 11 and 12, in the rows 0, 1 and 2.
        return {{11, counts[11], 5, 0, 0}, {12, 1, 30, 0, 0, GiftKind::Paid}, {13, 1, 0, 0, 99}};
    }
    bool addItem(int id, int amount) override { return counts[id] += amount; }
    // The result is the count before the decrement: with 2 owned it returns true and leaves 1.
    bool takeItem(int id, bool) override { return counts[id]--; }
    bool useItemById(int) override { return false; }
    void selectItemById(bool, int) override {}

    std::map<int, int> counts{{11, 2}};
};

/// The item 10 belongs to a collection.
struct FakeEconomy final : IEconomy {
    static constexpr ClassInfo kClass{"GEconomics", "fakeeconomy", kType};
    using IEconomy::IEconomy;

    int level() override { return 7; }
    int res1() override { return coins; }
    int res2() override { return 2; }
    // Integer division puts Bob's 3000 at level 4 and the 100 of Ann and Cy at level 1, which are
    // the numbers beside their names in the tables.
    int levelForExp(int total) override { return 1 + total / 1000; }
    void addRes1(int amount, bool) override { coins += amount; }
    void addRes2(int, bool) override {}
    void addBought(int, int, const std::string&) override {}
    bool hasBought(const std::string&) override { return false; }
    // The amount of item 10 follows collected, so a booked gift shows here at once. The items 0
    // and 14 of the second group do not appear in the gift table.
    std::vector<Holdings> holdings() override { return {{0, {{10, collected}}}, {0, {{0, 1}, {14, 1}}}}; }
    bool addCollectionItem(int id) override { return id == 10 && ++collected; }
    // Another id stops before the decrement. For 10 the result is the amount before it, so with
    // one collected it returns true and leaves 0.
    bool removeCollectionItem(int id) override { return id == 10 && collected--; }
    IItems* items() override { return getParamObject<IItems>("items"); }
    // Copies the amount, so that a test can tell a gift that was saved from one that was merely
    // added.
    void save(const char*) override { savedCollected = collected; }

    int coins = 50;
    int collected = 1;
    int savedCollected = 0;
};

// Adds the fake economy and items to the scene, and the steps that several tests share. The
// helpers look objects up by id at the time of the call, which keeps them usable after a project
// reload has replaced the objects.
class SocialLayer : public SocialScene {
protected:
    void begin(const std::string& attributes = {}) {
        // Both types have to be known before the layout is loaded, because the layout creates them
        // by name.
        engine().factory.Register<FakeEconomy>();
        engine().factory.Register<FakeItems>();
        SocialScene::begin(R"(<obj type="fakeeconomy" id="3" items="60"/><obj type="fakeitems" id="60">)" +
                               hooks({"failst"}) + "</obj>",
                           attributes);
        object<ICloud>(Cloud).setEconomy(economy());
        // Friends and gifts are in their tables before a test goes on; tapping a row needs that.
        perform("friends_inst");
        perform("refresh_gifts");
    }
    // The service and its results are in place before the scene loads. Ann is on both networks
    // under two names, which shows whose entry wins, Hal has the service but does not play, and
    // the last friend has no name at all.
    FakeGameService& beginOnBoth() {
        auto& service = add<FakeGameService>();
        using Job = GSocialCommon::Job;
        service.results[Job::GetFriends] =
            R"(<friends><friend id="gil" name="Gil" installed="1" data="9000"/><friend id="hal" name="Hal"/>
                                              <friend id="ann" name="Twin" installed="1"/><friend id="nameless"/></friends>)";
        service.results[Job::PostRequest] = R"(<last_friends><friend id="gil"/></last_friends>)";
        begin(R"(socialnet="2")");
        perform("friends_inst_google");
        return service;
    }
    FakeEconomy& economy() { return object<FakeEconomy>(Economy); }
    // Without the game service the rows of friends are Bob 0, Cy 1 and Ann 2; with it Gil comes
    // first. The gift is chosen by a tap, the friend by moving the cursor, and both must be set
    // before gift_send.
    void sendGift(int giftRow, int friendRow) {
        perform("refresh_gifts");
        tapRow(*this, Gifts, giftRow);
        object<GTable>(WindowFriends).moveCursor(0, friendRow, false);
        perform("gift_send");
    }
    // Answers the leaderboard with a single row that wishes for item 12. The prefix of the id
    // names the network: fb_ann is a Facebook friend, while go_x is nobody on the friend lists.
    void openBoard(const std::string& socialId) {
        options().setPlayerStr("ParseUserID", "me");
        object(Cloud).state("parse_leaderboards");
        answer("leader", R"({"result":[{"score":5,"user":{"name":"Row","data":"<p colWishList='12'/>","usid":[")" +
                             socialId + "\"]}}]}");
    }
};

TEST_F(SocialLayer, MergesBothNetworksByLevelAndFallsBackWhenFacebookFails) {
    beginOnBoth();
    // Ann keeps her Facebook name here. Twin, the name she has on the game service, appears
    // further down, once Facebook has failed.
    EXPECT_EQ(shownIn(Friends), "Gil 1 Bob 4 Cy 1 Ann 1");
    EXPECT_EQ(options().getPlayerInt("social_friends_inst_num"), 4);
    perform("friends_random");
    EXPECT_EQ(shownIn(RandomFriends), "Hal 1");
    perform("logout");
    EXPECT_EQ(shownIn(Friends) + shownIn(Recipients), "");

    facebook.failures["GET me/friends"] = 1;
    perform("friends");
    EXPECT_EQ(fired("nst_err_task"), 1);
    // The state friends also lists those who do not play, hence Hal, whom friends_inst left out.
    EXPECT_EQ(shownIn(Friends), "Gil 1 Twin 1 Hal 1");
    EXPECT_FALSE(object(Activity).visible);
    perform("friends_debug");
    EXPECT_THAT(shownIn(Friends), HasSubstr("Hal 1 Invalid Index 1"));
}

// The groups and permissions are answered before begin, since the layer already talks to Facebook
// while it starts. Although friends are requested again afterwards, exactly one story is posted.
TEST_F(SocialLayer, TheOwnProfileGoesToTheOptionsTheCloudAndOneFirstStory) {
    facebook.answers["GET me/groups"] = R"({"data":[{"id":"fans"}]})";
    facebook.answers["GET me/permissions"] = R"({"data":[{"permission":"user_friends","status":"granted"},
        {"permission":"user_groups","status":"granted"},{"permission":"publish_actions","status":"granted"}]})";
    begin(R"(fbstoryactionme="join" parse="1")");
    engine().debugMode = true;
    set(Layer, {{"checkgroup", "fans"}}, "friends"), run();
    EXPECT_THAT(takePosts(), ElementsAre("POST me/:join?"));
    EXPECT_EQ(options().getPlayerInt("facebook_is_in_group"), 1);
    // The debug file holds the friends but not the appSecr value from the layout.
    EXPECT_THAT(workingFolder.read("facebook_debug.xml"), AllOf(HasSubstr("Ann"), Not(HasSubstr("hush"))));

    object(Cloud).state("parse_load");
    answer("load", R"({"result":[{"user":{"objectId":"u"}}]})");
    object(Cloud).state("parse_save");
    // Crystals and gold come from res2 and res1 of the fake economy, 2 and 50. The friends carry
    // the prefix fb_ and stand in the order of the table, not in that of Facebook's answer.
    EXPECT_THAT(network.bodies("save"),
                ElementsAre(HasSubstr(R"("user":{"crystals":2,"gold":50,"name":"Me","invitable_friends":0,)"
                                      R"("friends":{"param":"usid","values":["fb_bob","fb_cy","fb_ann"]},"data":)")));
    answer("save", R"({"result":[]})");
    // One call has to reach both places, Facebook and the cloud.
    object<ISocialLayer>(Layer).postScore(500), run();
    EXPECT_EQ(lastSent("score"), "500");
    EXPECT_EQ(lastBody(*this, "submit")["table"]["score"].toInt(), 500);
}

TEST_F(SocialLayer, TheDialogLeavesOutWhoPlaysOrWasInvitedLatelyInAListOfWholeEntries) {
    begin(R"(invite_tm="100")");
    const auto record = [&](int number, const std::string& id, std::int64_t age) {
        options().setPlayerStr(formatText("esocial1.invite%d.id", number), id);
        options().setPlayerInt64(formatText("esocial1.invite%d.tm", number), clock.now() - age);
    };
    // The stored count is far larger than the number of records that exist, and the dialog still
    // has to open with the right list.
    options().setPlayerInt("esocial1.max_invite", INT_MAX);
    // The first record is 10 old and within the 100 of invite_tm, and its id is cut at the
    // question mark to 123. The second is exactly 100 old and no longer counts.
    record(0, "123?to=1", 10);
    record(1, "long-ago", 100);
    perform("invite");
    EXPECT_EQ(lastSent("exclude_ids"), R"(["bob","cy","ann","123"])");
    // These 198 records take 10 characters each with quotes and comma, nearly 2000 together. The
    // list must therefore stop at 1024 or less, and after a whole entry, or the JSON would be
    // broken.
    for (int number = 2; number < 200; ++number)
        record(number, "1234567", 0);
    perform("invite");
    EXPECT_THAT(lastSent("exclude_ids"), AllOf(SizeIs(AllOf(Gt(1000), Le(1024))), EndsWith(R"("1234567"])")));
}

TEST_F(SocialLayer, ASelectionIsInvitedNetworkByNetworkAndTheListIsKeptForAnHour) {
    const FakeGameService& service = beginOnBoth();
    perform("friends_not_inst");
    // Empties the log, so that the next check sees just the second request for the list, which has
    // to be served without a call.
    facebook.takeCalls();
    perform("friends_not_inst");
    EXPECT_THAT(facebook.takeCalls(), IsEmpty());
    EXPECT_EQ(shownIn(Invitable), "Di 1 Ed 1 Hal 1");
    object(Invitable).state("select_all");
    facebook.failures["apprequests"] = 0;
    perform("invite");
    // Di and Ed go to Facebook by id. Hal was ticked too, but the request to the game service
    // names no recipient.
    EXPECT_EQ(lastSent("to"), "di,ed");
    EXPECT_EQ(service.calls.back(), "request 0 to ");
    EXPECT_FALSE(object(Activity).visible);
    set(Layer, {{"notif_m", "6"}}, "message_friend"), run();
    // The 4 is the data of a message to a friend, and text6 is the text that notif_m points to.
    EXPECT_EQ(lastSent("data") + lastSent("message"), "4text6");
}

TEST_F(SocialLayer, ARequestIsPaidForOnlyWhenItWasAGiftAndHasGone) {
    begin();
    // The price 30 appears as 0 3, because the counter draws its last digit first.
    EXPECT_EQ(shownIn(Gifts), "text10 text11 text12 0 3");
    facebook.failures["POST bob/apprequests"] = 1;
    sendGift(2, 0);
    // This invitation goes out right after a gift that failed. If the price of the gift were still
    // pending, the 30 coins would be taken here.
    perform("invite");
    EXPECT_EQ(economy().coins, 50);

    facebook.failures = {{"apprequests", 0}, {"POST bob/apprequests", 1}};
    perform("invite");
    sendGift(2, 0);
    facebook.failures.clear();
    // Chooses another item before the retry, which must still send and charge the gift that
    // failed: data 3,me,12 and 50 - 30 = 20 coins, while item 10 stays at 1.
    perform("gift_info", "10");
    perform("retry");
    EXPECT_EQ(lastSent("data") + lastSent("message"), "3,me,12Me: text4");
    EXPECT_EQ(economy().coins, 20);
    EXPECT_EQ(economy().collected, 1);

    takePosts();
    // With 20 coins left the price of 30 is refused before anything is sent.
    sendGift(2, 0);
    EXPECT_EQ(fired("failst"), 1);
    EXPECT_THAT(takePosts(), IsEmpty());
    // The prices of that gift do not stick to the next, and a dialog that is only closed sends nothing.
    perform("gift_fb", "11");
    EXPECT_EQ(object<FakeItems>(60).counts[11], 2);
    // The escaped answer reads to[0]=cy, and this named recipient is what makes the gift count: 11
    // falls from 2 to 1. It was owned already, so the coins stay at 20.
    facebook.answers["apprequests"] = "done?to%5B0%5D=cy";
    perform("gift_fb", "11");
    EXPECT_THAT(takePosts(), ElementsAre("apprequests", "apprequests"));
    EXPECT_EQ(economy().coins, 20);
    EXPECT_EQ(object<FakeItems>(60).counts[11], 1);
    EXPECT_EQ(counterValue(*this, Sent), 1);
    perform("refresh_vip_gifts");
    EXPECT_EQ(shownIn(RowGifts), "text12 0 3");
}

TEST_F(SocialLayer, ALateAnswerIsNotThatOfTheNextGiftAndTheSenderPays) {
    begin();
    options().addPlayer("Me");
    // Both answers are held back, so the two gifts are under way at different times and can be
    // answered in the order they were sent.
    facebook.unanswered = {"POST bob/apprequests", "POST cy/apprequests"};
    sendGift(2, 0);
    frame(30'000);
    perform("cancel");
    EXPECT_FALSE(object(Activity).visible);
    sendGift(2, 1);
    // This answers the gift to Bob, which was cancelled. Taking it for that of the gift to Cy
    // would charge 30 coins now.
    facebook.answerLate();
    run();
    EXPECT_EQ(economy().coins, 50);

    // The second answer arrives while another player is active. The charge waits until the sender
    // is selected again, and then falls once.
    options().addPlayer("Other");
    facebook.answerLate();
    run();
    EXPECT_EQ(economy().coins, 50);
    options().selectPlayer(0);
    run();
    EXPECT_EQ(economy().coins, 20);
    EXPECT_EQ(counterValue(*this, Sent), 1);
}

TEST_F(SocialLayer, AProfileIsThatOfWhoHasAskedForItAndIsForgottenOnLeaving) {
    begin();
    options().addPlayer("Me");
    facebook.unanswered = {"GET me"};
    perform("get_me_fb");
    options().addPlayer("Other");
    facebook.answerLate();
    run();
    // Joined together, the two values show that one player alone has the id; if both had it, the
    // text would be meme.
    EXPECT_EQ(options().getStr("p0.facebook_user_id") + options().getStr("p1.facebook_user_id"), "me");

    perform("logout");
    perform("gift_fb", "11");
    // After logout the sender's place in the data holds the text id instead of me.
    EXPECT_EQ(lastSent("data"), "3,id,11");
}

TEST_F(SocialLayer, GiftsToSeveralFriendsNeverTakeMoreThanThePlayerHas) {
    begin();
    // The layer runs once, after the last friend, so several gifts are confirmed before one of
    // them has been answered. That is the case in which a balance checked too late would be
    // overspent.
    const auto confirmFor = [this](std::initializer_list<int> friends) {
        for (const int row : friends) {
            object<GTable>(WindowFriends).moveCursor(0, row, false);
            object(Layer).state("gift_confirm");
        }
        run();
    };
    tapRow(*this, Gifts, 2);
    perform("gift_info", "-1");
    // Two gifts of 30 would need 60 of the 50 coins. The second is refused while the first is
    // still open, which leaves 20.
    confirmFor({0, 1});
    EXPECT_EQ(fired("failst"), 1);
    EXPECT_EQ(economy().coins, 20);
    economy().coins = 50;
    // Row 0 is Cy now, since Bob has left the table with his gift.
    confirmFor({0});
    EXPECT_EQ(economy().coins, 20);
    EXPECT_THAT(takePosts(), ElementsAre("POST bob/apprequests", "POST cy/apprequests"));

    // Forgets the gifts given so far, which brings Bob back to row 0 for the same check with an
    // owned item, of which there is one.
    perform("clear_gifts");
    perform("friends_inst");
    tapRow(*this, Gifts, 0);
    perform("gift_info", "-1");
    confirmFor({0, 1});
    confirmFor({0});
    EXPECT_THAT(takePosts(), ElementsAre("POST bob/apprequests"));
    EXPECT_EQ(economy().collected, 0);
}

TEST_F(SocialLayer, TheRecipientIsTheFriendThatTheTableShowsAndGetsOneGiftADayAndOnePush) {
    media.config.set("Push", "app", "P");
    media.config.set("Push", "key", "Q");
    begin(R"(scroll_gifts="1" gift_not_t="7" gift_not_m="8")");
    sendGift(0, 0);
    EXPECT_EQ(object(Cloud).getParam("notif_to"), "");
    // The push leaves when the game is paused, not when the gift is sent.
    game().onPause();
    EXPECT_THAT(network.bodies("/register"), ElementsAre(AllOf(HasSubstr(R"("from":"me","to":"bob","message":"text8")"),
                                                               HasSubstr(R"("appId":"77")"))));
    game().onResume(false);
    answer("unregister", R"({"result":1})");

    openBoard("fb_ann");
    tapRow(*this, Board, 0);
    perform("gift_lb");
    // Bob has had his gift, so the rows are Cy 0 and Ann 1. The gift cursor moves to the wished
    // 12, which follows 11 now that the single item 10 is given away.
    EXPECT_EQ(object<GTable>(WindowFriends).cursorCellIndex(), 1);
    EXPECT_EQ(object<GTable>(RowGifts).cursorCellIndex(), 1);
    takePosts();
    perform("gift_send_lb");
    EXPECT_THAT(takePosts(), ElementsAre("POST ann/apprequests"));
    // Another item does not help: the limit is on the friend, not on the gift.
    object<GTable>(RowGifts).goToCell(0);
    perform("gift_send_lb");
    EXPECT_EQ(fired("nst_many_gifts_fr"), 1);
    perform("clear_gifts");
    // Two confirmations without a run in between stand for a double tap and must give one request.
    object(Layer).state("gift_confirm");
    perform("gift_confirm");
    EXPECT_THAT(takePosts(), ElementsAre("POST ann/apprequests"));
}

TEST_F(SocialLayer, FriendsWhoDoNotPlayFillALeaderboardAndCanBeInvitedFromIt) {
    begin();
    perform("friends_not_inst");
    openBoard("go_x");
    // The cloud object asks for two rows by recnum and the server gave one, so a friend who does
    // not play takes the second.
    ASSERT_EQ(rowCount(*this, Board), 2);
    tapRow(*this, Board, 0);
    perform("invite_lb");
    EXPECT_THAT(takePosts(), IsEmpty());
    tapRow(*this, Board, 1);
    perform("invite_lb");
    EXPECT_THAT(lastSent("to"), AnyOf("di", "ed"));

    object(Cloud).setParam("pollsharing", "6");
    object(Cloud).state("parse_poll");
    answer("poll", R"({"result":{"answers":[{"text":"A"}]}})");
    object(Cloud).state("parse_share_poll"), run();
    EXPECT_EQ(lastSent("attachment"), R"({"description":"text6"})");
}

TEST_F(SocialLayer, AGiftOnTheGameServiceIsBookedForWhomThePlatformNames) {
    const FakeGameService& service = beginOnBoth();
    sendGift(0, 0);
    EXPECT_EQ(service.calls.back(), "request 3,me,10 to gil");
    EXPECT_EQ(shownIn(WindowFriends), "Bob 4 Cy 1 Ann 1");
    options().setPlayerInt("esoc1.gifts", INT_MAX);
    sendGift(0, 0);
    // This is the first look at the Facebook log in this test, so it also shows that the gift to
    // Gil did not go there.
    EXPECT_THAT(takePosts(), IsEmpty());
}

TEST_F(SocialLayer, RequestsWithoutAGiftAreDeletedOnTheirOwnNetworkAndUnknownItemsWaitForAnUpdate) {
    FakeGameService& service = beginOnBoth();
    service.results[GSocialCommon::Job::GetRequests] =
        R"(<requests><request id="g0" data="0"/><request id="g1" data="4"/></requests>)";
    // The entries become r0 to r6. Those naming the items 999 and 0, r2 and r5, must stay in the
    // inbox; incomplete and empty ones are deleted.
    putInInbox({"3", "3,bob", "3,bob,999", "2,10", "", "1,0", "1,10"});
    perform("check_requests");
    EXPECT_THAT(takePosts(), UnorderedElementsAre("DELETE r0", "DELETE r1", "DELETE r3", "DELETE r4", "DELETE r6"));
    EXPECT_THAT(service.calls,
                AllOf(Contains("delete g0"), Contains("delete g1"), Not(Contains(StartsWith("delete r")))));
    EXPECT_EQ(textOf(SenderName), "Bob");
    // Two entries name item 10, but the collection grows by one, from 1 to 2.
    EXPECT_EQ(economy().savedCollected, 2);
}

TEST_F(SocialLayer, ARequestThatCouldNotBeDeletedGivesItsGiftOnce) {
    begin();
    // The data names a stranger, yet Bob is shown: the sender comes from the request itself.
    putInInbox({"3,stranger,10"});
    // The request stays in the inbox, so the second check finds it again. It may try the deletion
    // once more but must not add the item twice.
    facebook.failures["DELETE r0"] = 1;
    perform("check_requests");
    perform("check_requests_fb");
    EXPECT_EQ(textOf(SenderName), "Bob");
    EXPECT_EQ(economy().collected, 2);
    EXPECT_THAT(takePosts(), ElementsAre("DELETE r0", "DELETE r0"));

    game().reloadProject();
    ASSERT_TRUE(settle());
    facebook.failures.clear();
    // Swaps in an empty inbox and keeps the old one. The check in between must not drop the note
    // that r0 was already taken, or the gift would be given again when r0 returns.
    const std::string requests = std::exchange(facebook.answers["GET me/apprequests"], R"({"data":[]})");
    perform("check_requests");
    facebook.answers["GET me/apprequests"] = requests;
    perform("check_requests");
    EXPECT_EQ(economy().collected, 1) << "as it begins here, also after somebody with another account has looked";
    EXPECT_THAT(takePosts(), ElementsAre("DELETE r0"));
    // The note is cleared once the deletion has succeeded.
    EXPECT_EQ(options().getStr("esocial1.taken0"), "");
}

} // namespace
} // namespace tessarine::viewer::social
