#include "common/files/Files.h"
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/hiddenobject/HiddenRig.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/displays/GProgress.h"
#include "viewer/widgets/basic/displays/GTimer.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

#include <ranges>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

struct HiddenList : Test, HiddenRig {};

TEST_F(HiddenList, IsWonWhenEachObjectHasFlownToItsWord) {
    play(threeThings() + R"(<obj id="20" type="counter" max="999"/>)",
         R"(num="2" score="10" score_counter="20" sndNrm="8" scale_object="1" scrOk="1000002" pack_id="house")");
    EXPECT_THAT(words(), ElementsAre("key", "cup"));
    find(3);
    EXPECT_EQ(stateOf(13), "wait") << "the hat is not asked for";

    find(1, 200);
    EXPECT_EQ(stateOf(11), "fly");
    EXPECT_NEAR(thing(1).y, 299, 1);
    EXPECT_LT(thing(1).sx(), 0.7);
    EXPECT_EQ(thing(1).getParamStr("targetY"), "525.00");
    step(300);
    EXPECT_FALSE(thing(1).visible);
    EXPECT_THAT(words(), ElementsAre("cup"));

    find(2);
    EXPECT_EQ(object(kWon).x, 1);
    EXPECT_EQ(object<GCounter>(20).value, 20);
    EXPECT_THAT(media.sounds.playedIds(), ElementsAre(8, 8));
    EXPECT_THAT(std::tuple(result("total_score"), result("record_total_score"), result("clicks"), result("time_spent")),
                FieldsAre(20, 20, 2, -1));
    EXPECT_EQ(engine().options()->getPlayerInt("last_game.total_score"), 20);
    step(1000);
    settle();
    EXPECT_EQ(screenId(), kOtherScreenId);
    EXPECT_EQ(engine().options()->getPlayerInt("house.pack_score"), 20);
}

TEST_F(HiddenList, CanBePlayedAgainAndKeepsTheBetterRecord) {
    play(thing(1, R"(txt="key")"), R"(score="30" pack_id="house" prof="0")");
    for (const char* score : {"10", "50", "0"}) {
        find(1, 600);
        list().setParam("score", score);
        list().state("init");
        EXPECT_EQ(thing(1).position(), (GVec2f{100, 100}));
    }
    EXPECT_EQ(object(kWon).x, 3);
    EXPECT_EQ(engine().options()->getInt("attic.kind1.record_total_score"), 50);
    EXPECT_EQ(engine().options()->getInt("house.pack_score"), 50);
}

TEST_F(HiddenList, PlaysTheEffectOfAMissWhereThatWas) {
    HiddenRig machines;
    machines.play(
        HiddenRig::threeThings() +
            R"(<obj id="21" type="machine" x="100" vis="0"><st id="splash"><wait tm="200" go="gone"/></st><st id="gone"/></obj>)",
        R"(wrngC="9" wrngT="100" fl="21")");
    machines.miss();
    machines.step(500);
    EXPECT_EQ(machines.object(HiddenRig::kStageId).findByType<GMachine>().back()->getStateName(), "gone");

    HiddenRig sparks;
    sparks.play(
        HiddenRig::threeThings() +
            R"(<obj id="21" type="flyer" x="100" res="1" num="50" tot="50" nms="1" r="40" vMax="1000" tmLife="1500" fr="20"/>)",
        R"(wrngC="9" wrngT="100" fl="21")");
    sparks.miss();
    for (int frame = 0; frame < 50; ++frame)
        sparks.step(20);
    for (const auto& spark : sparks.object(HiddenRig::kStageId).findByType<GFlyer>().back()->performer()->pool())
        EXPECT_LT(spark.pos.length(), 100) << "they gather there";
}

TEST_F(HiddenList, IsLostWhenTimeRunsOutButNotWhileItIsHeld) {
    play(threeThings(), R"(tmGm="2000" tmInt="1" tmPen="500" flurry="1" num="2")");
    list().state("pause");
    list().time().hold(this);
    find(1, 3000);
    EXPECT_TRUE(thing(1).active);
    list().state("run");
    step(3000);
    EXPECT_EQ(stateOf(kList), "run");
    list().time().release(this);
    miss(900); // The click in the pause was a miss as well.
    EXPECT_EQ(object(kLost).x, 0);
    step(200);
    EXPECT_EQ(object(kLost).x, 1);
    EXPECT_EQ(engine().options()->getPlayerStr("last_game.nfobjs"), "11,12");

    list().state("invert");
    list().state("putback");
    EXPECT_EQ(object(kLost).x, 1) << "the outcome is reported once";
}

TEST_F(HiddenList, IsLostAlsoWhileItsWordsAreFoldedAwayButNotBehindClosedDoors) {
    play(threeThings() + R"(<obj id="30" type="machine"/><obj id="31" type="machine"/>)", R"(tmGm="2000" tmInt="1")");
    object(30).addChild(list());
    object(30).setAlpha(0);
    for (const int n : {1, 2, 3})
        object(31).addChild(thing(n));
    object(31).setAlpha(0);
    step(5000);
    EXPECT_EQ(object(kLost).x, 0);
    object(31).setAlpha(1);
    step(5000);
    EXPECT_EQ(object(kLost).x, 1);
}

TEST_F(HiddenList, AGameThatIsKeptBetweenVisitsGoesOn) {
    tableAttributes = R"(memo="1")";
    play(thing(1, R"(txtID="1" memo="1")") + thing(2, R"(txtID="2" memo="1")") +
             R"(<obj id="30" type="machine" memo="1"/>)",
         R"(num="2" memo="1")");
    find(1, 600);
    // By a menu that is kept as well.
    list().state("pause", &object(30));
    ASSERT_TRUE(revisit(*this));
    list().state("run");
    EXPECT_THAT(std::tuple(words(), stateOf(kTimer)), FieldsAre(ElementsAre("cup"), "run"));
    list().state("putback");
    EXPECT_EQ(thing(1).position(), (GVec2f{100, 100}));
    for (const int wins : {1, 2}) {
        find(1), find(2, 2000);
        EXPECT_EQ(object(kWon).x, wins);
        list().state("init");
    }
    engine().options()->addPlayer("Ann");
    find(1), find(2, 2000);
    engine().options()->addPlayer("Bob");
    ASSERT_TRUE(revisit(*this));
    EXPECT_THAT(words(), SizeIs(2)) << "he has yet to search";
    find(1), find(2, 2000);
    EXPECT_EQ(object(kWon).x, 1) << "the wins before were those of others";

    HiddenRig differences;
    differences.play(thing(1, ""), R"(kind="5" memo="1")", "", R"(x="400" y="300")");
    ASSERT_TRUE(revisit(differences));
    EXPECT_EQ(differences.object(kScreenId).children().size(), 2U) << "both pictures are there again";
}

TEST_F(HiddenList, QuickMissesBlockItButDragsDoNot) {
    play(threeThings() + R"(<obj id="20" type="machine"><st id="end"/><st id="beg"/></obj><obj id="21" type="flyer"/>)",
         R"(wrngC="3" wrngT="2000" blockTime="1000" blockImg="20" fl="21" mvSens="5")");
    for (int i = 0; i < 3; ++i) {
        press(700, 300), dragTo(700, 320), release(700, 320);
        step(250);
    }
    miss(), miss();
    EXPECT_EQ(stateOf(kList), "run");
    miss();
    EXPECT_EQ(stateOf(kList) + stateOf(20), "blockedbeg");
    const auto flyers = object(kStageId).findByType<GFlyer>();
    ASSERT_EQ(flyers.size(), 4U);
    EXPECT_EQ(flyers.back()->position(), (GVec2f{700, 300}));
    step(1000);
    EXPECT_EQ(stateOf(kList) + stateOf(20), "runend");
    step(10'000);
    EXPECT_EQ(object(kStageId).findByType<GFlyer>().size(), 1U);
}

TEST_F(HiddenList, OnlyAPressOnItsSceneCanMiss) {
    for (const char* way : {R"(touch_up="0")", R"(touch_up="1")", R"(touch_up="1" finger_tap="1")"}) {
        HiddenRig rig;
        rig.play(HiddenRig::threeThings(), std::string(R"(num="3" tmGm="60000" tmPen="10000" )") + way,
                 R"(</obj><obj id="50" type="machine" res="1" x="100" y="100" z="9">
                    <st id="open"><click go="closed"/></st><st id="closed"><set obj="-2" par="vis" val="0"/></st>)");
        rig.tapAt({100, 100}, 500);
        EXPECT_THAT(std::tuple(rig.stateOf(50), rig.thing(1).findCount(), rig.list().time().left()),
                    FieldsAre("closed", 0, Gt(55'000)))
            << way << ": the message was in front";
        rig.find(1), rig.miss();
        EXPECT_LT(rig.list().time().left(), 50'000) << way;
    }
}

TEST_F(HiddenList, AFindIsNoMissForAnotherSearchOfTheRoom) {
    play(threeThings() + R"(<obj id="20" type="hidlst" num="1" tmGm="60000" tmPen="10000"/>
                            <obj id="21" type="hidobj" lst="20" txt="bag" res="1" w="20" h="20" x="100" y="200"/>)",
         "");
    find(1);
    EXPECT_GT(object<GHiddenList>(20).time().left(), 55'000);
    miss();
    EXPECT_LT(object<GHiddenList>(20).time().left(), 50'000);
}

TEST_F(HiddenList, APauseHoldsUpABlockAndTheEnd) {
    play(threeThings() + R"(<obj id="20" type="machine"><st id="end"/><st id="beg"/></obj>)",
         R"(wrngC="2" wrngT="2000" blockTime="1000" blockImg="20" num="1" tmWt="1000" scrOk="1000002")");
    const auto pauseFor = [this](int milliseconds) {
        list().state("pause");
        step(milliseconds);
        list().state("run");
    };
    miss(), miss();
    pauseFor(2000);
    step(500);
    EXPECT_EQ(stateOf(kList) + stateOf(20), "blockedbeg");
    step(500);
    EXPECT_EQ(stateOf(kList) + stateOf(20), "runend");

    find(1);
    pauseFor(2000);
    EXPECT_EQ(stateOf(kList), "wait");
    step(1000);
    settle();
    EXPECT_THAT(std::tuple(screenId(), object(kWon).x), FieldsAre(kOtherScreenId, 1));
}

TEST_F(HiddenList, NothingIsFoundAfterTheEnd) {
    play(threeThings(), R"(num="2" score="10" tmGm="1000" tmInt="1" scrOk="1000002")");
    step(1010);
    find(1);
    thing(2).state("find");
    step(1000);
    settle();
    EXPECT_THAT(std::tuple(screenId(), words(), result("total_score")), FieldsAre(kScreenId, SizeIs(2), 0));
    EXPECT_TRUE(thing(1).visible && thing(2).visible);

    HiddenRig won;
    won.play(thing(1, R"(txt="key" forced="1")") + thing(2, R"(txt="cup" forced="1")"),
             R"(num="1" score="10" tmGm="60000" bonusTime="10")");
    won.find(1);
    const int total = won.result("total_score");
    EXPECT_GT(total, 600);
    won.find(2, 1000);
    EXPECT_EQ(won.result("total_score"), total);
}

TEST_F(HiddenList, AGameWithoutALimitDoesNotReportTheTimeBonusOfTheLastOne) {
    play(thing(1, R"(txt="key")"), R"(score="10" tmGm="60000" tmInt="1" bonusTime="5")");
    step(5000);
    find(1, 600);
    EXPECT_THAT(std::tuple(result("bonus_for_time"), result("time_spent")), FieldsAre(Gt(200), 5));
    list().setParam("tmGm", "0");
    list().state("init");
    find(1, 600);
    EXPECT_THAT(std::tuple(result("total_score"), result("bonus_for_time"), result("time_spent")), FieldsAre(10, 0, 0));
    EXPECT_EQ(engine().options()->getPlayerInt("last_game.bonus_for_time"), 0);
}

TEST_F(HiddenList, ShowsItsMultiplierFalling) {
    play(threeThings() + R"(<obj id="20" type="progress"/>)", R"(cmb2Num="4" cmb2Tm="1000" cmb2Pr="20")");
    find(1, 500);
    EXPECT_NEAR(object<GProgress>(20).shown(), 125, 1);
    step(600);
    EXPECT_EQ(object<GProgress>(20).shown(), 0);
}

TEST_F(HiddenList, ADifferenceGameMayLieInTheSceneThatItCopies) {
    play(thing(1, ""), R"(kind="5")", "", R"(x="400" y="300")");
    step(2000);
    EXPECT_EQ(object(kWon).x, 0) << "the copy of the list plays no game of its own";
}

TEST_F(HiddenList, QueuedObjectsFadeInAfterAFindToTheLookThatTheyWereGiven) {
    play(thing(1, R"(txtID="1" kind="1")") + thing(2, R"(txtID="2" kind="2" sx="-0.4" sy="0.4" al="0.6")") +
             thing(3, R"(txtID="3" kind="3")") + tally(20),
         R"(numact="1" actal="0" actsc="0.5" acttm="1000" scale_object="1")", R"(<actst obj="20" st="count"/>)");
    EXPECT_FALSE(thing(2).visible);
    find(1, 500);
    EXPECT_THAT(words(), ElementsAre("cup"));
    EXPECT_NEAR(thing(2).alpha(), 0.3, 0.02);
    EXPECT_NEAR(thing(2).sx(), -0.3, 0.02);
    EXPECT_EQ(object(20).x, 1);
    find(2);
    EXPECT_LT(thing(2).sx(), 0) << "mirrored to the end of its flight";
    find(3);
    EXPECT_EQ(object(kWon).x, 1);
}

TEST_F(HiddenList, WhatLeavesTheQueueIsNamedThoughTheTableIsFull) {
    for (const char* attributes : {R"(numact="1")", R"(numact="1" kind="3" cross="1")"}) {
        HiddenRig rig;
        rig.play(threeThings(), attributes);
        rig.table().createTable(1, 1);
        rig.list().state("init");
        for (const int n : {1, 2, 3}) {
            EXPECT_TRUE(rig.thing(n).cell()) << attributes << ": " << n;
            rig.find(n, 600);
        }
    }
}

TEST_F(HiddenList, EqualTextsShareACellUntilTheLastHasArrived) {
    play(thing(1, R"(txtID="1")") + thing(2, R"(txtID="1")") + thing(3, R"(txtID="1")"), R"(num="1" same_txt="1")");
    EXPECT_THAT(words(), ElementsAre("key x3"));
    find(1, 100);
    EXPECT_THAT(words(), ElementsAre("key x2"));
    find(2, 100), find(3, 420);
    EXPECT_EQ(stateOf(12), "end");
    EXPECT_THAT(words(), ElementsAre("key"));
    step(200);
    EXPECT_THAT(words(), IsEmpty());
}

TEST_F(HiddenList, IconsCountDownTurnAndComeBack) {
    play(thing(1, R"(txtID="1")") + thing(2, R"(txtID="1")", R"(<nstPb obj="20" st="count"/>)") +
             thing(3, R"(txtID="2" kind="1")") + tally(20),
         R"(kind="4" same_txt="1" ico_res="2" cross="1" stay="1" tmActor="0")");
    ResourceLists lists;
    list().getResources(lists);
    EXPECT_THAT(lists.video, IsSupersetOf({2, 11, 21, 12, 22}));
    const TableCell& cell = *table().getCell(0, 0);
    EXPECT_THAT(std::tuple(cell.image.res(), cell.overlay.res(), cell.overlay.frame()), FieldsAre(11, 2, 0));
    find(1);
    EXPECT_FALSE(cell.overlay.hasImage());
    find(2);
    EXPECT_THAT(std::tuple(cell.image.res(), cell.mark), FieldsAre(21, TableCell::kCrossed));

    thing(2).state("end");
    list().state("putback");
    EXPECT_THAT(std::tuple(cell.image.res(), cell.mark, object(20).x, stateOf(kList)), FieldsAre(11, 0, 1, "run"));
    find(3);
    EXPECT_EQ(object(kWon).x, 0);
    find(2);
    EXPECT_EQ(object(kWon).x, 1);
}

TEST_F(HiddenList, AColourFadeOutlivesItsCell) {
    play(thing(1, R"(txt="a" forced="1")") + thing(2, R"(txt="b")"),
         R"(c_forced="0000ff" c_found="ff0000" c_time="1000")");
    EXPECT_EQ(table().getCellColor(0, 0), IGColor::fromRgb(0x0000FF));
    find(1, 250);
    EXPECT_NEAR(table().getCellColor(0, 0).r, 64, 2);
    step(1000);
    EXPECT_THAT(words(), ElementsAre("b"));
    EXPECT_FALSE(table().getCell(0, 0)->color);
}

TEST_F(HiddenList, ACellOutOfViewIsBroughtInUnlessItHidesItsObject) {
    std::string things;
    for (int n = 1; n <= 6; ++n)
        things += thing(n, formatText(R"(txt="w%d" kind="%d")", n, n));
    play(things, R"(num="6" canInvis="0")");
    find(6);
    EXPECT_TRUE(thing(6).active);
    list().setParam("canInvis", "1");
    list().state("init");
    find(6, 10);
    EXPECT_EQ(words().front(), "w6");
}

/// The template 30 of a cell, with a text and an image. It takes 100 ms to hide.
const std::string kCellTemplate = R"(<obj id="30" type="machine"><obj id="31" type="text" txt="?" w="90" h="20"/>
    <obj id="32" type="image"/><st id="idle"/><st id="cross"/><st id="show"/>
    <st id="hide"><move dx="1" tm="100" go="finish"/></st><st id="finish"/></obj>)";

std::vector<std::string> drawnWords(HiddenRig& rig) {
    rig.frame(0);
    std::vector<std::string> words;
    for (const auto& drawn : rig.media.fonts.drawn())
        words.push_back(drawn.text);
    return words;
}

TEST_F(HiddenList, TemplateCellsCountDownCrossThemselvesOutAndHide) {
    tableAttributes = R"(tCellT="30")";
    play(kCellTemplate + thing(1, R"(txtID="1")") + thing(2, R"(txtID="1")") + thing(3, R"(txtID="2" kind="1")"),
         R"(same_txt="1" tmWt="9000")");
    EXPECT_THAT(drawnWords(*this), ElementsAre("key", "x2", "cup"));
    const Handle<GObject> item = table().getCell(0, 0)->object;
    find(1, 600);
    EXPECT_THAT(drawnWords(*this), ElementsAre("key", "cup"));
    find(2, 400);
    EXPECT_EQ(item->getStateName(), "cross");
    step(80);
    EXPECT_EQ(item->getStateName(), "hide");

    list().state("putback");
    step(300);
    EXPECT_FALSE(item);
    EXPECT_THAT(drawnWords(*this), ElementsAre("cup", "key")) << "a cell that is going serves nobody";
    find(thing(1).active ? 1 : 2), find(3, 900);
    EXPECT_THAT(drawnWords(*this), IsEmpty());
    EXPECT_EQ(object(kWon).x, 1);
}

TEST_F(HiddenList, AnIconInATemplateTurnsAndComesBack) {
    tableAttributes = R"(tCellR="30")";
    play(kCellTemplate + threeThings(), R"(kind="4" cross="1")");
    const GObject& item = *table().getCell(0, 0)->object;
    const auto look = [&] { return std::pair(std::string(item.getStateName()), item.children().back()->clip.res()); };
    find(1, 600);
    EXPECT_THAT(look(), Pair("cross", 21));
    list().state("putback");
    EXPECT_THAT(look(), Pair("show", 11));
}

TEST_F(HiddenList, WordsInTemplatesLoseLettersAndGetThemBack) {
    tableAttributes = R"(tCellT="30")";
    play(kCellTemplate + thing(1, R"(txtID="1")") + R"(<obj id="20" type="flyer" state="end"/>)",
         R"(anom="1" tmGm="9000")", R"(<hlPars wait="100" dt="100" fl="20"/>)");
    step(1000);
    EXPECT_THAT(drawnWords(*this), ElementsAre(SizeIs(1)));
    EXPECT_EQ(object(kStageId).findByType<GFlyer>().back()->position(), (GVec2f{50, 525}));
    list().stopAnomaly();
    EXPECT_THAT(drawnWords(*this), ElementsAre("key"));
}

TEST_F(HiddenList, AnActorCarriesThePictureAlongItsPathToTheCell) {
    play(thing(1, R"(txt="key" sx="2" ang="30")") + R"(<obj id="20" type="machine"><st id="idle"/>
            <st id="fly"><move dy="-50" tm="100" go="aim"/></st><st id="aim"><set st="fly_final" go="fly_final"/></st>
            <st id="fly_final"><spline key="0,0,50,-20,100,0" tm="500" go="done"/><move al="1" tm="9000"/></st>
            <st id="done"><set st="end"/></st></obj>)",
         R"(actor="20")");
    find(1, 200);
    const Handle<GObject> clone = object(kStageId).children().back();
    EXPECT_FALSE(thing(1).visible);
    EXPECT_THAT(std::tuple(clone->clip.res(), clone->sx(), clone->angle, clone->getStateName()),
                FieldsAre(kPicture, 2, 30, "fly_final"));
    const GData& last = *clone->params().findGroup("st")[3];
    EXPECT_THAT(last.getValue("spline.key"), AllOf(StartsWith("100.00,50.00,"), EndsWith(",50.00,525.00")));
    EXPECT_EQ(last.getValue("move.ty"), "525");
    step(600);
    EXPECT_FALSE(clone);
    EXPECT_THAT(words(), IsEmpty());
}

TEST_F(HiddenList, AKeptListDropsTheWordOfWhatFliesAsThePlayerLeaves) {
    tableAttributes = R"(memo="1")";
    play(thing(1, R"(txtID="1" memo="1")") + thing(2, R"(txtID="2" memo="1")") +
             R"(<obj id="20" type="machine"><st id="idle"/><st id="fly"/></obj>)",
         R"(num="2" actor="20" memo="1")");
    find(1);
    ASSERT_TRUE(revisit(*this));
    EXPECT_THAT(words(), ElementsAre("cup"));
}

TEST_F(HiddenList, AnObjectsOwnActorTakesItsPlace) {
    play(thing(1, R"(txt="key" actor="20")") + R"(<obj id="20" type="machine"><st id="idle"/><st id="show"/></obj>)",
         R"(tmActor="600" tmWtHide="300")");
    EXPECT_FALSE(object(20).visible);
    find(1);
    EXPECT_THAT(std::tuple(thing(1).visible, object(20).visible, stateOf(20), object(20).getParamStr("hox")),
                FieldsAre(true, true, "show", "100.00"));
    step(100);
    EXPECT_THAT(std::tuple(thing(1).visible, stateOf(11)), FieldsAre(false, "fly_actor"));
    step(300);
    EXPECT_EQ(stateOf(11), "end");
}

TEST_F(HiddenList, AnObjectsActorIsKeptAsTheFindHasLeftIt) {
    play(thing(1, R"(txtID="1" memo="1" actor="20")") + thing(2, R"(txtID="2" memo="1" actor="21")") +
             R"(<obj id="20" type="machine" memo="1"/><obj id="21" type="machine"/>)",
         R"(num="2" memo="1")");
    find(1);
    ASSERT_TRUE(revisit(*this));
    EXPECT_TRUE(object(20).visible);
    EXPECT_FALSE(object(21).visible) << "it begins anew, and its object is yet to be found";
    list().state("init");
    EXPECT_FALSE(object(20).visible) << "its object is to be found again";
}

TEST_F(HiddenList, ADifferenceIsFoundOnBothSidesOfOneCopy) {
    play(thing(1, "") + thing(2, R"(resd="2")"), R"(kind="5")", "", R"(x="400" y="300")");
    list().state("init");
    ASSERT_EQ(object(kScreenId).children().size(), 2U);
    const auto twins = object(kScreenId).children().back()->findByType<GHiddenObject>();
    step();
    EXPECT_EQ(thing(2).clip.res(), 2);
    EXPECT_EQ(thing(1).linkedObject(), twins[0]);
    EXPECT_EQ(media.drawnImages().size(), 3U) << "one side of the first pair is missing";
    find(1), find(2), tapAt(twins[0]->localToScreen());
    EXPECT_EQ(object(kWon).x, 0);
    tapAt(twins[1]->localToScreen());
    EXPECT_EQ(object(kWon).x, 1);
    EXPECT_EQ(media.drawnImages().size(), 4U);
    object(kScreenId).sayToAll(Broadcast::Leave);
    EXPECT_EQ(object(kScreenId).children().size(), 1U);
}

TEST(HiddenObject, EachPictureOfADifferenceGameHasACupboardOfItsOwn) {
    for (const char* door : {R"(res="1")", R"(al="0" w="40" h="40")"}) {
        HiddenRig rig;
        rig.play(formatText(R"(<obj id="30" type="button" %s x="200" y="200"><nst obj="31" st="open"/></obj>
            <obj id="31" type="machine"><st id="closed"><init vis="0"/></st>
                <st id="open"><init vis="1"/><set obj="5" par="opened" op="+" val="1"/><set obj="30" st="disable"/></st>)",
                            door) +
                     HiddenRig::thing(1, "") + "</obj>",
                 R"(kind="5")", "", R"(x="400" y="300")");
        const std::vector<GButton*> doors = rig.object(HiddenRig::kScreenId).findByType<GButton>();
        for (const GButton* each : doors | std::views::reverse)
            rig.tapAt(each->localToScreen({5, 5}));
        EXPECT_EQ(rig.engine().options()->getInt("opened"), 2) << door << ": there is one for both";
        for (const GHiddenObject* side : rig.object(HiddenRig::kScreenId).findByType<GHiddenObject>())
            rig.tapAt(side->localToScreen());
        EXPECT_EQ(rig.object(HiddenRig::kWon).x, 1) << door;
    }
}

TEST_F(HiddenList, ACupboardOfADifferenceGameNeedsNeitherAPictureNorASize) {
    play(R"(<obj id="30" type="button" res="1" x="200" y="200"><chg obj="31" par="vis" val="1"/></obj>
            <obj id="31" type="image" vis="0">)" +
             thing(1, "") + "</obj>",
         R"(kind="5")", "", R"(x="400" y="300")");
    for (const GButton* door : object(kScreenId).findByType<GButton>())
        tapAt(door->localToScreen({5, 5}));
    for (const GHiddenObject* side : object(kScreenId).findByType<GHiddenObject>())
        tapAt(side->localToScreen());
    EXPECT_EQ(object(kWon).x, 1);
}

TEST_F(HiddenList, AFoundDifferenceIsSeenOnBothSidesOrOnNone) {
    for (const bool vanishes : {false, true}) {
        HiddenRig rig;
        rig.play(thing(1, ""), vanishes ? R"(kind="5" difbeh="1")" : R"(kind="5")", "", R"(x="400" y="300")");
        rig.step();
        EXPECT_EQ(rig.media.drawnImages().size(), 1U);
        for (const GHiddenObject* side : rig.object(kScreenId).findByType<GHiddenObject>())
            rig.tapAt(side->localToScreen());
        rig.step();
        EXPECT_EQ(rig.media.drawnImages().size(), vanishes ? 0U : 2U);
    }
}

TEST_F(HiddenList, DifferencesComeFromTheQueueUntilAllAreFoundOnBothSides) {
    std::string things;
    for (int n = 0; n < 5; ++n)
        things += thing(n, "");
    play(things, R"(kind="5" num="4" numact="2")", "", R"(x="400" y="300")");
    step();
    const auto pictures = object(kScreenId).findByType<GHiddenObject>();
    for (int finds = 0; finds < 8; ++finds) {
        EXPECT_EQ(object(kWon).x, 0) << finds;
        EXPECT_LE(std::ranges::count_if(pictures, [](const GHiddenObject* each) { return each->active; }), 4);
        const auto next = std::ranges::find_if(pictures, [](const GHiddenObject* each) { return each->active; });
        ASSERT_NE(next, pictures.end());
        tapAt((*next)->localToScreen());
    }
    EXPECT_EQ(object(kWon).x, 1);
}

TEST_F(HiddenList, EachGameBeginsItsClockAnewAlsoWithoutALimit) {
    play(threeThings(), "");
    object(kTimer).state("start");
    step(5000);
    const auto shown = [this] { return object<GTimer>(kTimer).value(); };
    for (const char* before : {"run", "pause", "stop"}) {
        SCOPED_TRACE(before);
        if (std::string_view(before) == "stop")
            object(kTimer).state(before);
        else
            list().state(before);
        EXPECT_GE(shown(), 2000);
        list().state("init");
        step(3000);
        EXPECT_EQ(shown(), 3000);
    }
}

TEST_F(HiddenList, TheClockShowsTheTimeThatMissesCost) {
    for (const bool countsDown : {true, false}) {
        HiddenRig rig;
        rig.play(HiddenRig::threeThings(), R"(tmGm="20000" tmInt="1" tmPen="5000")");
        rig.object(kTimer).setParam("reverse", countsDown ? "1" : "0");
        rig.object(kTimer).setParam("val", countsDown ? "20000" : "0");
        rig.object(kTimer).init();
        rig.list().state("init");
        rig.miss(1100);
        EXPECT_EQ(rig.object<GTimer>(kTimer).value(), countsDown ? 13'900 : 6100);
    }
}

TEST(HiddenObject, IsFoundByThePartOfAClickThatItsListNames) {
    const std::pair<const char*, const char*> cases[] = {{"", "1111"},
                                                         {R"(touch_delay="50")", "0111"},
                                                         {R"(touch_delay="100")", "0001"},
                                                         {R"(touch_up="1")", "0011"},
                                                         {R"(touch_up="1" finger_tap="1")", "0001"}};
    for (const auto& [attributes, expected] : cases) {
        HiddenRig rig;
        rig.play(HiddenRig::threeThings(), std::string(R"(num="1" accuracy="1" )") + attributes);
        std::string found;
        const auto note = [&] { found += std::to_string(rig.thing(1).findCount()); };
        rig.press(100, 100), note();
        rig.step(60), note();
        rig.release(100, 100), note();
        rig.step(300), note();
        EXPECT_EQ(found, expected) << attributes;
        EXPECT_EQ(rig.result("last_star_accuracy0"), 1) << attributes << ": the click counts as a hit";
    }
}

TEST(HiddenObject, DoesNotMakeTheNextMissFree) {
    for (const char* delay : {"0", "100"}) {
        HiddenRig rig;
        rig.play(HiddenRig::threeThings(), formatText(R"(num="3" tmGm="90000" tmPen="3000" touch_delay="%s")", delay));
        rig.find(1, 600);
        const auto before = rig.list().time().left();
        rig.miss(600);
        EXPECT_EQ(before - rig.list().time().left(), 3600) << delay;
    }
}

TEST(HiddenObject, KeepsThePressFromWhatLiesBelowAlsoWhileItWaits) {
    for (const char* delay : {"0", "50"}) {
        HiddenRig rig;
        rig.play(R"(<obj id="60" type="button" x="80" y="80" w="40" h="40"><nst obj="61" st="count"/></obj>)" +
                     HiddenRig::tally(61) + HiddenRig::threeThings(),
                 formatText(R"(num="3" touch_delay="%s")", delay));
        rig.thing(2).setPosition(rig.thing(1).position());
        rig.find(1, 1000);
        EXPECT_THAT(std::tuple(rig.thing(1).findCount(), rig.thing(2).findCount(), rig.object(61).x),
                    FieldsAre(0, 1, 0))
            << delay;
    }
}

TEST_F(HiddenList, QuickTapsEachFindTheirObject) {
    play(threeThings(), R"(num="3" touch_up="1" finger_tap="1")");
    for (const int n : {1, 2, 3})
        find(n, 170);
    step(300);
    EXPECT_EQ(object(kWon).x, 1);
}

TEST_F(HiddenList, StoresItsResultsForNobodyWhomItsEndHasChosen) {
    play(
        thing(1, R"(txt="key")") +
            R"(<obj id="70" type="machine"><st id="idle"/><st id="won"><set obj="5" par="cur_player" val="0"/></st></obj>)",
        R"(score="30" tmWt="900")", R"(<nstOk obj="70" st="won"/>)");
    GOptions& options = *engine().options();
    options.addPlayer("Bob");
    options.addPlayer("Ann");
    find(1, 3000);
    ASSERT_TRUE(list().is(GHiddenList::State::End));
    ASSERT_EQ(options.currentPlayer(), 0);
    list().sayToAll(Broadcast::Leave);
    EXPECT_EQ(result("total_score"), -1);
    EXPECT_EQ(result("time_spent"), -1);
    options.setParam("cur_player", "1");
    EXPECT_EQ(result("record_total_score"), 30);
}

TEST_F(HiddenList, CountsSessionsUpToItsLimit) {
    play(thing(1, R"(txt="first" ses="0")") + thing(2, R"(txt="second" ses="1")") + thing(3, R"(txt="other" kit="2")"),
         R"(ses="1" sesLim="1" num="1" tmWt="900")");
    for (const int n : {1, 2}) {
        EXPECT_THAT(words(), ElementsAre(n == 1 ? "first" : "second"));
        if (n == 1)
            find(n);
        else
            list().state("close");
        list().state("init");
    }
    EXPECT_TRUE(list().is(GHiddenList::State::Inert));
    find(3);
    EXPECT_EQ(thing(3).findCount(), 0);
}

TEST_F(HiddenList, IsNotWonByItselfWhenItsThingsHaveNoText) {
    play(thing(1, "") + thing(2, ""), "");
    step(3000);
    EXPECT_EQ(object(kWon).x, 0);
    EXPECT_THAT(log.errors, HasSubstr("none of its 2 things has a text"));
}

TEST_F(HiddenList, IsNotWonByItselfWhenItTakesNoneOfItsThings) {
    for (const auto& [attributes, reason] :
         {std::pair(R"(kit="1")", "none of its 3 things fits its \"Kit\""), {R"(kind="0")", "it \"Shows\" nothing"}}) {
        HiddenRig rig;
        rig.play(threeThings(), attributes);
        rig.step(3000);
        EXPECT_EQ(rig.object(kWon).x, 0);
        EXPECT_THAT(rig.log.errors, HasSubstr(reason));
    }
}

TEST_F(HiddenList, LeavesATableToTheListThatHasIt) {
    play(threeThings() + R"(<obj id="20" type="hidlst" nm="other" table="2" z="1"/>)", R"(kit="-1")");
    EXPECT_THAT(log.text, HasSubstr(R"(ERROR: list other(20) and ???(1) have one table ???(2);)"));
    EXPECT_THAT(words(), SizeIs(3));
}

TEST_F(HiddenList, RemindsAndScattersBonuses) {
    play(threeThings() + tally(20) + R"(<obj id="21" type="machine" vis="0"><st id="idle"/>
            <st id="show"><wait tm="50" go="pay"/></st><st id="pay"/></obj>)",
         "",
         R"(<notfnd obj="20" st="count" tm="1000"/><extraBonus coinsObj="21" coinsProb="1" expObj="21" expProb="0"/>)");
    const std::size_t before = object(kStageId).children().size();
    step(900);
    find(1, 900);
    EXPECT_EQ(object(20).x, 0);
    EXPECT_EQ(object(kStageId).children().size(), before + 1);
    EXPECT_THAT(object(kStageId).children(),
                Contains(Pointee(AllOf(Property(&GObject::getStateName, "pay"), Field(&GObject::x, 100)))));
    step(100);
    EXPECT_EQ(object(20).x, 1);
}

TEST_F(HiddenList, TheHitTestLogsWhatIsCovered) {
    const std::filesystem::path former = std::filesystem::current_path();
    std::filesystem::current_path(host.folder.path());
    media.config.read("[GHiddenList]\nHitTest=1\nHitTestDx=0\nHitTestDy=18\n");
    play(threeThings() + R"(<obj id="20" type="image" x="208.5" y="0" w="9" h="100"/>)", R"(nm="../up")");
    std::filesystem::current_path(former);
    EXPECT_EQ(*readFile(host.folder.path() / "hittest_.._up_1.log"), "name=???; id=12; (209.0, 91.0) ; fail\n");
    EXPECT_EQ(thing(1).findCount(), 0);
}

} // namespace
} // namespace tessarine::viewer
