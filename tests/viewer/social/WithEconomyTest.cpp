/*
 * Puts an economy, a store with its wallet and a collection beside the social objects, drives them
 * by commands and checks what goes out to the cloud and to Facebook. A test begins with begin,
 * which sets up the login, loads the scene and applies an empty record. After that it sends a
 * state, lets it run out and looks at the posts or at the body of the last request. Where a test
 * waits for another save, it answers the one before it first.
 */
#include "tests/viewer/social/SocialScene.h"
#include "viewer/core/options/BoughtCurrencies.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/core/services/ObjectInterfaces.h"

namespace tessarine::viewer::social {
namespace {

using namespace test;
using namespace testing;

/// What the real economy and store ask of the social layer, the cloud and Facebook. The player is logged in and known
/// to the cloud, has 100 coins, and needs 20 experience for the second level and 30 more for the third.
class EconomyOnline : public SocialScene {
protected:
    // RowButton and Store count on from 61 to 62 and 63, the ids that the markup below spells out,
    // so a new name must not be put between them. Collections shares its number with
    // RandomFriends.
    enum MoreIds { Collections = RandomFriends, CollectionRow = 61, RowButton, Store };

    /// The button of a collection's row puts the row into `rowState`.
    void begin(const std::string& rowState = "gift", const std::string& layerAttributes = {}) {
        // The login and the permissions are in place before the scene is loaded, so whatever asks
        // for them while loading already finds them.
        facebook.loggedIn = true;
        facebook.answers["GET me/permissions"] = R"({"data":[{"permission":"user_friends","status":"granted"},
                                                             {"permission":"publish_actions","status":"granted"}]})";
        SocialScene::begin(
            R"(<obj type="economics" id="3" items="60" esocial="1" begRes1="100" dExp="10,20,30" dExp2="0,0,1000" fbminlev="3"
                    collTable="30" collTemplate="61" fbstoryactionlevel="reach" fbstoryobjectlevel="level"
                    fbstoryurllevel="https://level/%1%" fbstoryactioncoll="finish" fbstoryobjectcoll="set"
                    fbstoryurlcoll="https://set/%1%">
                   <collection name="9" items="10,11"/><loc_hid lbrd="attic"><level/></loc_hid><monster lbrd="troll"><slevel/></monster>
               </obj><obj type="eitems" id="60" economics="3"/>
               <obj type="store" id="63" wallet="64"><inapp id="gems" numid="1" consumable="1" id_ios="com.gems"/></obj>
               <obj type="wallet" id="64" economics="3"><inapp id="gems" res2="50"/></obj>
               <obj type="ecollection" id="61" economics="3" esocial="1" param="1">)" +
                rowButton(RowButton, R"(<nst obj="61" st=")" + rowState + R"("/>)") + "</obj>",
            layerAttributes);
        loadRecord({});
    }
    void loadRecord(const std::string& data) {
        object(Cloud).state("parse_load");
        answer("load", R"({"result":[{"user":{"objectId":"player"},"data":)" + jsonText(data) + "}]}");
    }
    // The argument goes along as param, and the default 0 is written too, so the argument of an
    // earlier command does not linger.
    void command(std::string_view state, int argument = 0) {
        set(Economy, {{"param", std::to_string(argument)}}, state), run();
    }
    void gain(int experience) { command("exp", experience), command("level_up"); }
    void tapCollection() { command("collections"), tapRow(*this, Collections, 0), run(); }
    IEconomy& economy() { return object<IEconomy>(Economy); }
};

TEST_F(EconomyOnline, ANewLevelIsSavedToTheCloudAndFromTheThirdOnItsScoreIsPosted) {
    begin("gift", R"(parse="1")");
    gain(20);
    EXPECT_EQ(lastBody(*this, "save")["user"]["gold"].toInt(), economy().res1());
    answer("save", R"({"result":[{}]})");
    // fbminlev is 3 and this is level 2, so nothing may be posted yet.
    EXPECT_THAT(takePosts(), IsEmpty());

    gain(30);
    ASSERT_THAT(takePosts(), ElementsAre("POST me/scores"));
    // 20 and 30 were gained, yet the score is 60: the sum of the steps 10, 20 and 30 in dExp.
    EXPECT_EQ(lastSent("score"), "60");
    EXPECT_EQ(lastBody(*this, "submit")["table"]["score"].toInt(), 60);

    // A score is no reason to ask the player to log in.
    facebook.loggedIn = false;
    clock.elapsedMs += 60'000;
    gain(1);
    // The log proves that the score was offered, so the empty list of calls is not just a score
    // that nobody tried to post.
    EXPECT_THAT(log.text, HasSubstr("GFacebook::stPostScore -> score = 61"));
    EXPECT_THAT(facebook.takeCalls(), IsEmpty());
}

TEST_F(EconomyOnline, ALevelAndATradedCollectionAreSharedAsStories) {
    begin("collection");
    gain(20);
    command("share_last_level");
    EXPECT_EQ(lastSent("level"), "https://level/2");
    // Collection 9 consists of items 10 and 11, so it takes one of each before the row is tapped.
    command("col_item_param", 10);
    command("col_item_param", 11);
    tapCollection();
    command("share_last_collection");
    EXPECT_EQ(lastSent("set"), "https://set/9");
    EXPECT_THAT(takePosts(), ElementsAre("POST me/:reach?", "POST me/:finish?"));
}

TEST_F(EconomyOnline, ACollectionsRowSendsItsItemToAFriend) {
    begin("gift", R"(scroll_gifts="1")");
    command("col_item_param", 10);
    command("col_item_param", 11);
    tapCollection();
    // Cell 1 is item 11, the second of items 10 and 11. It is the one that is sent, and its count
    // falls from 1 to 0.
    EXPECT_EQ(object<GTable>(Gifts).cursorCellIndex(), 1);
    tapRow(*this, Recipients, 0);
    perform("gift_confirm");
    EXPECT_THAT(takePosts(), ElementsAre("POST bob/apprequests"));
    EXPECT_EQ(lastSent("data"), "3,me,11");
    EXPECT_EQ(economy().holdings().at(0).items.at(1).count, 0);
}

TEST_F(EconomyOnline, AWishFromACollectionsRowReachesThePublicDataOfASave) {
    begin("wish");
    // Unlike with the gift, nothing was collected before: the wish is for an item that the player
    // does not have.
    tapCollection();
    EXPECT_EQ(rowCount(*this, Wishes), 1);
    object(Cloud).state("parse_save");
    EXPECT_THAT(lastBody(*this, "save")["user"]["data"].text(), HasSubstr(R"(colWishList="11")"));
}

TEST_F(EconomyOnline, TheWindowOfALocationOrMonsterChoosesTheLeaderboard) {
    begin();
    for (const auto& [window, leaderboard] : {std::pair{"location", "attic"}, {"monster", "troll"}}) {
        command(window);
        object(Cloud).state("parse_leaderboards");
        EXPECT_EQ(lastBody(*this, "leader")["table"]["id"].text(), leaderboard);
        // The request is answered before the next window opens, so the second round does not start
        // with the first one still pending.
        answer("leader", R"({"result":[]})");
    }
}

TEST_F(EconomyOnline, APurchaseIsSavedAtOnceWithItsEventAndWhatItBought) {
    begin();
    object(Cloud).state("parse_save");
    // This save is finished before the purchase, so the body read below belongs to the save that
    // the purchase causes. Its 50 crystals are the res2 of the wallet's entry for the gems.
    answer("save", R"({"result":[{}]})");
    object<IStore>(Store).buy("gems", {}, {}), run();
    const JsonView user = lastBody(*this, "save")["user"];
    EXPECT_EQ(user["crystals"].toInt(), 50);
    EXPECT_EQ(user["stats"].at(0)["params"].at(0)["value"].text(), "gems");
}

TEST_F(EconomyOnline, AnAppliedRecordIsWhatTheEconomyHasAfterTheReload) {
    begin();
    command("res1", 400);
    options().setInt("xp", 5);
    // The record is taken at 100 + 400 = 500 coins and xp 5. The device then drops to 50 coins and
    // xp 1, which leaves the record further on.
    const std::string ahead = options().getData().toXml();
    command("res1", -450);
    options().setInt("xp", 1);
    loadRecord(ahead);
    game().reloadProject();
    ASSERT_TRUE(settle());
    EXPECT_EQ(economy().res1(), 500);
}

/// With the progress that the game of the other device has. This one has 5.
class TwoEconomies : public EconomyOnline, public WithParamInterface<int> {};

TEST_P(TwoEconomies, KeepWhatWasBoughtOnEitherDevice) {
    begin();
    options().setInt("xp", GetParam());
    // Copied before the purchase, so the record knows nothing of the gems bought below. Its own 30
    // are noted as bought under another run.
    const GDataPtr record = options().getData().copy();
    GData& theirs = record->addChild("p0", true).addChild("ecomics3", true);
    theirs.setAttr("res2", "30");
    BoughtCurrencies(theirs).add("other", {0, 30});

    options().setInt("xp", 5);
    object<IStore>(Store).buy("gems", {}, {}), run();
    const std::int64_t boughtAt = options().getInt64("store_last_purchase_date");
    answer("save", {});
    loadRecord(record->toXml());
    EXPECT_EQ(options().getInt("xp"), std::max(GetParam(), 5));
    EXPECT_EQ(options().getInt64("store_last_purchase_date"), boughtAt);
    // 30 from the other device and 50 from this one, whichever of the two has the higher xp.
    EXPECT_EQ(economy().res2(), 80);
    game().reloadProject();
    ASSERT_TRUE(settle());
    // Still 80 after the reload: the purchases that were merged are not credited a second time.
    EXPECT_EQ(economy().res2(), 80);
}

// One value lies below the 5 of this device and one above, so each side is once the one further
// on.
INSTANTIATE_TEST_SUITE_P(Progress, TwoEconomies, Values(1, 9), PrintToStringParamName());

} // namespace
} // namespace tessarine::viewer::social
