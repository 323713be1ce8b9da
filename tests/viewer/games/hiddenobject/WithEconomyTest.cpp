/*
 * Runs hidden-object lists together with collections, locations and an inventory, to check what
 * finding, winning, buying and selling leave behind. Each test describes its scene as XML strings
 * for a rig of its own, drives it by clicks, states or commands, and steps time so that reactions
 * can run. Results are read from table cells, saved values, sounds or object states, in several
 * tests again after a restart, which shows what was kept.
 */
#include "tests/support/economy/EconomyRig.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace testing;
using Rig = test::EconomyRig;

// These ids are also written out as digits in the XML, as in table="10" and lst="11", so both
// places have to change together.
constexpr int kTable = 10;
constexpr int kList = 11;

/// An object of the list 11, named by the text row of its own id.
std::string thing(int id, const std::string& attributes = {}, const std::string& content = {}) {
    // The x position is 20 times the id, so 21 stands at 420 and 22 at 440, and a click can tell
    // them apart. Attributes end up inside the opening tag, content between the tags.
    return formatText(R"(<obj id="%d" type="hidobj" lst="11" txtID="%d" res="%d" x="%d" y="100" %s>%s</obj>)", id, id,
                      id, 20 * id, attributes.c_str(), content.c_str());
}

void find(Rig& rig, int id) {
    // The click goes to the object's current position, so it must already exist in the scene.
    rig.click(rig.object(id).x, rig.object(id).y);
    rig.step(250);
}

TEST(HiddenObjectsAndEconomy, ACollectableIsNewOnceAndStaysInItsCollections) {
    Rig rig(
        {.others = Rig::table(kTable) + Rig::windows({14}) + Rig::tally(15) +
                   R"(<obj id="12" type="collection" table="10" showall="1"/>
                          <obj id="13" type="collection" numobj="1"><nstOk obj="14" st="complete"/></obj>)" +
                   thing(21, R"(col="12")") +
                   thing(22, R"(col="12")", R"(<add_col col="13"/><add_col col="4"/><nstComp obj="15" st="count"/>)") +
                   R"(<obj id="11" type="hidlst" sndNrm="8" sndCol="9" stay="1"/>)"});
    EXPECT_EQ(rig.cells(kTable), "21 22");
    // The second click on 22 must add nothing: one sound is played and the tally stays at 1.
    find(rig, 22), find(rig, 22);
    EXPECT_THAT(rig.media.sounds.playedIds(), ElementsAre(9));
    EXPECT_EQ(rig.object(15).x, 1);
    EXPECT_THAT(rig.log.text, HasSubstr("wrong additional collection id=4"));

    rig.object(Rig::kScreenId).sayToAll(Broadcast::Close);
    EXPECT_EQ(rig.stateOf(14), "complete");
    rig.restart();
    // Before any find the order was 21 22. Now 22 leads, because it has been found, and 21 is
    // still shown through showall.
    EXPECT_EQ(rig.cells(kTable), "22 21");
    find(rig, 22);
    // Finding 22 again after the restart gives the sndNrm sound 8, not the sndCol sound 9, and
    // neither collection stores the id twice.
    EXPECT_EQ(rig.media.sounds.playedIds().back(), 8);
    EXPECT_EQ(rig.saved("col12id") + ' ' + rig.saved("col13id"), "22 22");
}

TEST(HiddenObjectsAndEconomy, BothSidesOfADifferenceAreOneThingToCollect) {
    Rig rig({.others = Rig::table(kTable) + R"(<obj id="12" type="collection" table="10"/>)" +
                       thing(21, R"(col="12")") + thing(22, R"(col="12")") +
                       R"(<obj id="11" type="hidlst" kind="5" num="2"/>)"});
    rig.step(250);
    for (GHiddenObject* side : rig.object(Rig::kScreenId).findByType<GHiddenObject>()) {
        // The sides are found by setting their state, without clicks. More than one side can share
        // an id, yet 21 and 22 must each be saved once.
        side->state("find");
        rig.step(250);
    }
    rig.object(Rig::kScreenId).sayToAll(Broadcast::Close);
    EXPECT_EQ(rig.saved("col12id"), "21, 22");
}

TEST(HiddenObjectsAndEconomy, ACollectableStaysFoundWhenTheGameIsKilledAMomentLater) {
    Rig rig({.others = Rig::table(kTable) + R"(<obj id="12" type="collection" table="10"/>)" +
                       thing(21, R"(col="12")", R"(<chg obj="4" par="p.door" val="open"/>)") +
                       R"(<obj id="11" type="hidlst" stay="1"/>)"});
    find(rig, 21);
    // No Close is broadcast before the kill, so both the find and the door value must have been
    // saved within this step.
    rig.step(3100);
    rig.kill();
    rig.restart();
    EXPECT_EQ(rig.cells(kTable) + rig.saved("door"), "21open");
}

TEST(HiddenObjectsAndEconomy, ALocationSetsItsListUpAndPaysForTheWin) {
    Rig rig({{R"(dExp="0,1000" maxEn="50")",
              R"(<loc_hid hdn="11" scr="1000001" result="last_game.total_score">
                 <level len="20" lres1="18" hdn_kind="1" hdn_num="2" hdn_num_max="2" hdn_tmGm="60000" hdn_score="20"/>
                 <level/></loc_hid>)"},
             {},
             Rig::table(kTable) + thing(21, R"(kind="1")") + thing(22, R"(kind="2")") + thing(23, R"(kind="3")") +
                 R"(<obj id="11" type="hidlst" table="10" game_id="attic" score="10" vf="9000">
                    <nstOk obj="1" st="completed"/></obj>)"});
    rig.run("location", 0);
    rig.run("play", 0);
    rig.frame(0);
    ASSERT_TRUE(rig.settle());
    // hdn_num="2" limits the search to two of the three things.
    EXPECT_EQ(rig.cells(kTable), "name21 name22");
    EXPECT_NEAR(rig.object<GHiddenList>(kList).time().left(), 60'000, 100);
    find(rig, 21), find(rig, 22);
    // Energy falls from 50 by the level's len of 20 to 30, and lres1 pays 18.
    EXPECT_THAT((std::array{rig.value("energy"), rig.value("res1"), rig.value("loc0.sl")}), ElementsAre(30, 18, 1));
}

TEST(HiddenObjectsAndEconomy, ASearchAtRandomNamesItsThingsByWhatTheyHave) {
    constexpr int kIconAlone = 21;
    constexpr int kTextAlone = Rig::kRows;
    Rig::Scene scene{.economy = {"", R"(<loc_hid hdn="11" scr="1000002"><level/></loc_hid>)"},
                     .texts = {{kIconAlone, ""}, {kTextAlone, "vase"}}};
    Rig rig(scene);
    // What was drawn for the last things is kept with the game.
    for (const auto& [row, mode] :
         {std::pair(kIconAlone, "3"), std::pair(kTextAlone, "1"), std::pair(kIconAlone, "3")}) {
        scene.elsewhere = thing(row) + R"(<obj id="11" type="hidlst"/>)";
        rig.update(scene);
        rig.run("play", 0);
        EXPECT_EQ(rig.object(kList).getParam("kind"), mode);
    }
}

TEST(HiddenObjectsAndEconomy, ABoughtToolLiesInTheInventoryUntilItIsSold) {
    Rig rig({{R"(begRes1="10")", R"(<item nm="5" res1="10" sell="1" obj="21"/>)"},
             {R"(inv="12")"},
             Rig::table(kTable) + R"(<obj id="12" type="inventory" table="10" vf="9000"/>
                                     <obj id="21" type="tool" res="21" x="500" vis="0"/>)"});
    rig.command(Rig::kItems, "buy_param", 5);
    rig.step(500);
    // The first pass checks the purchase itself, the second the state after a restart; the sale
    // then follows another restart.
    for (int run = 0; run < 2; ++run) {
        EXPECT_EQ(rig.object(21).parent(), &rig.object(kTable));
        EXPECT_TRUE(rig.object(21).visible);
        rig.restart();
    }
    // The sell command carries no item number, so item 5 is named first.
    rig.command(Rig::kItems, "wnd_param", 5);
    rig.command(Rig::kItems, "sell");
    EXPECT_THAT(std::tuple(rig.saved("inv12id"), rig.cells(kTable), rig.object(21).visible), FieldsAre("", "", false));
}

} // namespace
} // namespace tessarine::viewer
