/*
 * Runs the economy of a game in small scenes: locations, monsters, items, collections, energy and
 * the windows that show them. Each Rig gets the attributes and children of the economy, then the
 * attributes of the items, then further objects on the map, and where needed objects on a second
 * screen. A test sends states with run() or command(), often with a number that becomes the
 * object's "param", lets time or a change of screen pass, and compares live values, saved texts
 * and the states of windows. States are often joined into one text, so "openshow" means that the
 * first window is open and the second shows.
 */
#include "tests/support/economy/EconomyRig.h"
#include "tests/support/viewer/Revisit.h"
#include "viewer/economy/economics/GEconomics.h"
#include "viewer/economy/economics/rules/EconomyModel.h"
#include "viewer/economy/economics/views/CollectionWindows.h"
#include "viewer/games/jigsaw/GPuzzle.h"
#include "viewer/games/match3/battle/GMatchBattle.h"
#include "viewer/games/match3/board/GBoard.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;
using Rig = EconomyRig;

GData parsed(const std::string& xml) {
    GData element;
    EXPECT_TRUE(element.loadFromString(xml));
    return element;
}

// The location is given to both commands. Tests in which the economy has to remember the place by
// itself send "completed" without a number instead.
void win(Rig& rig, int location = 0) {
    rig.run("play", location);
    rig.run("completed", location);
}

TEST(LevelTables, GoOnBeyondTheirListsAndTurnTotalsBackIntoLevels) {
    // The lists are read by level, and the last entry is not the end. For energy, 7 is the value
    // of level 2 and the 5 of maxEn2 is added for each level beyond: 7 + 5 + 5 = 17 at level 4.
    // For experience, the listed 10 + 20 + 30 make the 60 that level 3 begins with, 5 more points
    // give 65, and the steps 45 and 54 follow.
    const economy::LevelTables tables(
        parsed(R"(<e dExp="10,20,30" dExp2="1,2,30" maxEn="5,6,7" maxEn2="5" DRRep="0.1,0.2"/>)"));
    EXPECT_EQ(tables.expForLevel(4), 54);
    EXPECT_EQ(tables.maxEnergyForLevel(4), 17);
    EXPECT_EQ(tables.totalExp(3, 5), 65);
    EXPECT_EQ(tables.totalExp(5, 0), 60 + 45 + 54);
    // Checks both edges of a level: the total with which it begins belongs to it, and one point
    // less than the next level's total still does. Level 50 lies far outside the lists.
    for (const int level : {1, 2, 3, 4, 50}) {
        EXPECT_EQ(tables.levelForExp(tables.totalExp(level, 0)), level);
        EXPECT_EQ(tables.levelForExp(tables.totalExp(level + 1, 0) - 1), level);
    }
    // A negative total counts as level 1, and a sum that would not fit into an int stops at the
    // greatest one. The last entry of a list of bands also serves a reputation above it.
    EXPECT_EQ(tables.levelForExp(-3), 1);
    EXPECT_EQ(tables.totalExp(economy::kMostInt, 0), economy::kMostInt);
    EXPECT_EQ(tables.getRepBandFactor(499), 0.1F);
    EXPECT_EQ(tables.getRepBandFactor(1000), 0.2F);
}

TEST(Monster, ASeriesGrowsByItsSteps) {
    economy::Monster monster(parsed(
        R"(<m><slevels cnt="2000000000" en="10" en_add="5" en_max="18" res1="100" exp="30" zero_penal="2" penal="7"/></m>)"));
    std::vector<std::array<int, 4>> levels;
    // The loop counts with the monster's own skill, by reference, because level() answers for the
    // skill that the monster has at that moment.
    for (int& skill = monster.progress.skill; skill < 3; ++skill)
        levels.push_back({monster.level()->energy, monster.level()->reward.price.res1, monster.level()->reward.exp,
                          monster.level()->pointsForLoss});
    // Energy goes 10, 15 and then 20, which en_max cuts to 18. Rewards and experience name no step
    // and still grow, by 10 and by 5. With zero_penal at 2, levels 0 and 2 cost nothing when lost
    // and level 1 costs the 7.
    EXPECT_EQ(levels, (std::vector<std::array<int, 4>>{{10, 100, 30, 0}, {15, 110, 35, 7}, {18, 120, 40, 0}}));
}

// First compares what the window promises, then plays and compares what is really taken and paid.
// The two have to agree, because the player decides by the numbers in the window.
TEST(Economics, APlayTakesAndPaysWhatItsWindowShowed) {
    Rig rig(
        {{R"(dExp="0,1000" maxEn="50" begRep="900" DRRep="0,0.1" wndroot="10" anroot="11" wndroot2="12" wndloclevel="13"
                 cntleven="20" cntlevenan="21" cntlevenrep="22" cntres1award="23" cntres1awardan="24" cntres1awardrep="25"
                 cntres1award2="26" cntres1awardan2="27")",
          R"(<anomaly en="0.3" r1="0.5"/><loc_hid hdn="14"><level len="20" lres1="18" lexp="10" hdn_const="1" hdn_score="1"
                 hdn_num="7" hdn_tmGm="60" hdn_tmGm_an="45"/><level lres1="999"/></loc_hid>)"},
         {},
         Rig::windows({10, 11, 12, 13}) + R"(<obj id="14" type="window" code="13"/>)" +
             Rig::many("counter", {20, 21, 22, 23, 24, 25, 26, 27})});
    rig.run("anomaly_set_everywhere", 0);
    rig.run("location", 0);
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(11), "openshow");
    EXPECT_THAT((std::array{rig.shown(20), rig.shown(21), rig.shown(22)}), ElementsAre(20, 10, 2));
    EXPECT_THAT((std::array{rig.shown(23), rig.shown(24), rig.shown(25)}), ElementsAre(18, 10, 1));

    win(rig);
    // The anomaly is still there when the search is set up, so its time is the 45 of hdn_tmGm_an
    // and not the usual 60.
    EXPECT_THAT((std::array{rig.object(14).getParamInt("num"), rig.object(14).getParamInt("tmGm"),
                            rig.object(14).getParamInt("anom")}),
                ElementsAre(7, 45, 1));
    // The 28 are the 20 of the level and 10 for the anomaly, less 2 for the reputation. The 29
    // coins are 18 for the level, 10 for the anomaly and 1 for the reputation: the six numbers
    // that the counters showed above.
    EXPECT_EQ(rig.value("energy"), 50 - 28);
    EXPECT_EQ(rig.value("res1"), 29);
    // After the win the anomaly is gone, which is -1, and the location stands at level 1, whose
    // reward is 999. The result window must still show the 18 and 10 of level 0.
    EXPECT_EQ(rig.value("loc0.an"), -1);
    EXPECT_EQ(rig.value("loc0.sl"), 1);
    EXPECT_EQ(rig.stateOf(12) + rig.stateOf(13), "openopen");
    EXPECT_THAT((std::array{rig.shown(26), rig.shown(27)}), ElementsAre(18, 10)) << "the level that was played";
    EXPECT_THAT(rig.online, Contains(StartsWith(
                                "loc_0_success N_exp=1 sec_per_obj=00-01 hint_per_obj=0.00-0.04 mode=1 anomaly=0")));
}

TEST(Economics, EachPlaySetsUpItsSearchInTheModeOfTheLocation) {
    Rig rig({{"", R"(<loc_hid hdn="14"><level hdn_kind="1"/></loc_hid>)"},
             {},
             R"(<obj id="14" type="window" code="13"/>)"});
    for (int play = 0; play < 3; ++play) {
        // The search is put back to kind 0 before each play. Setting it up at the first play alone
        // would leave 0 in the second and third round.
        rig.object(14).setParamInt("kind", 0);
        win(rig);
        EXPECT_EQ(rig.object(14).getParamInt("kind"), 1);
    }
}

TEST(Economics, TheLocationWindowSaysWhatIsInTheWay) {
    // The player is at level 1 with 10 energy. A location for level 3 can be bought from level 3
    // less leveldelta: 2 is too high for him, 1 is enough, but without a price there is nothing to
    // buy. Item 7 is not owned and item 8 once, so a need of two of them fails; together with a
    // length of 11 the state names both obstacles.
    const std::pair<std::string, const char*> cases[] = {
        {R"(n="3" leveldelta="1" priceres1="5"><level/>)", "open_lvl"},
        {R"(n="3" leveldelta="2"><level/>)", "open_lvl"},
        {R"(n="3" leveldelta="2" priceres2="5"><level/>)", "open_buy"},
        {R"(><level len="11"/>)", "open_energy"},
        {R"(needitem="7"><level/>)", "open_item"},
        {R"(needitem="8"><level/>)", "open"},
        {R"(><level lsneeditem="8" lsneeditemnum="2"/>)", "open_need_item"},
        {R"(><level lsneeditem="8" lsneeditemnum="2" len="11"/>)", "open_need_item_energy"}};
    for (const auto& [location, state] : cases) {
        Rig rig({{R"(maxEn="10" wndroot="10")",
                  R"(<item nm="7"/><item nm="8" begnum="1"/><loc_hid )" + location + "</loc_hid>"},
                 {},
                 Rig::windows({10})});
        rig.run("location", 0);
        EXPECT_EQ(rig.stateOf(10), state) << location;
    }
}

TEST(Economics, TheWindowsOfALocationAndAMonsterOfferTheirGameOnceTheEnergyIsBack) {
    Rig rig({{R"(maxEn="10" tmEn="1000" wndroot="10" wndroot3="11")",
              R"(<loc_hid><level len="10"/></loc_hid><monster><slevel en="10"/></monster>)"},
             {},
             Rig::windows({10, 11})});
    // Two units are taken from the full 10, so both games, which cost 10, are out of reach. One
    // unit returns each 1000 ms, and the four steps below bring back more than the two.
    rig.run("energy", -2);
    rig.run("location", 0);
    rig.run("monster", 0);
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(11), "open_energyopen_energy");
    rig.object(10).visible = false;
    for (int second = 0; second < 4; ++second)
        rig.step(1000);
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(11), "open_energyopen") << "a closed one stays closed";
    // The location's window was hidden while the energy came back and kept its state. Once it is
    // visible again, a single step has to bring it up to date.
    rig.object(10).visible = true;
    rig.step();
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(11), "openopen");
}

TEST(Economics, AWindowActsOnThePlaceThatItShowsUnlessAScriptNamesAnotherAfterAnAmount) {
    using Named = std::optional<int>;
    // A row without a number leaves the choice to the window, which shows place 1; a row with 0
    // names the other place. The prices 20 and 30 and the rewards 5 and 6 differ, so the coins
    // tell which one was used.
    for (const auto& [show, press, end, named, coins] :
         {std::tuple{"location", "unlock", "update", Named(), 100 - 30},
          {"location", "unlock", "update", Named(0), 100 - 20},
          {"monster", "monster_play", "monster_completed", Named(), 100 + 6},
          {"monster", "monster_play", "monster_completed", Named(0), 100 + 5}}) {
        Rig rig({{R"(begRes1="100" maxEn="9" wndroot="10" wndroot3="11")",
                  R"(<loc_hid n="9" leveldelta="9" priceres1="20"/><loc_hid n="9" leveldelta="9" priceres1="30"/>
                     <monster><slevel res1="5"/></monster><monster><slevel res1="6"/></monster>)"},
                 {},
                 Rig::windows({10, 11})});
        rig.run(show, 1);
        // An amount travels in the same "param" as the number of a place. This command leaves a 0
        // there, which must not be taken for place 0 when the button is pressed without a number.
        rig.run("energy", 0);
        rig.run(press, named);
        rig.run(end);
        EXPECT_EQ(rig.value("res1"), coins) << press;
    }
}

TEST(Economics, AWindowKeepsItsPlaceWhileAnotherIsLookedAtAndAButtonGoesOnWithWhatItHasOpened) {
    constexpr int kMapButton = 14;
    // Each row opens a place, lets someone look at another, then presses a button in a window. In
    // the first four the look comes from a button of the map, so the window keeps its own place.
    // In the last the window 11 itself opens location 2, and its next press goes there. A mix-up
    // shows in the coins: location 1 costs 300, the other artefact 80, the other monster pays 5.
    for (const auto& [show, shown, asker, look, other, window, press, end, coins] :
         {std::tuple{"location", 2, kMapButton, "monster", 1, 10, "unlock", "update", 500 - 30},
          {"monster", 1, kMapButton, "location", 0, 11, "monster_play", "monster_completed", 500 + 6},
          {"show_artefacts", 0, kMapButton, "location", 1, 12, "location_buy_all_switchers", "update", 500 - 7},
          {"location", 2, kMapButton, "show_artefacts", 1, 10, "unlock", "update", 500 - 30},
          {"monster", 1, 11, "location", 2, 11, "unlock", "update", 500 - 30}}) {
        Rig rig({{R"(begRes1="500" maxEn="9" wndroot="10" wndroot3="11" wndbuyart="12")",
                  R"(<item nm="7" res1="7"/><item nm="8" res1="80"/><loc_hid><addloc_artefact id="7" lp="1"/></loc_hid>
                     <loc_hid n="9" leveldelta="9" priceres1="300"><addloc_artefact id="8" lp="1"/></loc_hid>
                     <loc_hid n="9" leveldelta="9" priceres1="30"/>
                     <monster><slevel res1="5"/></monster><monster><slevel res1="6"/></monster>)"},
                 {},
                 Rig::windows({10, 11, 12, kMapButton})});
        rig.run(show, shown);
        rig.object(Rig::kEconomy).giveParam("param", std::to_string(other));
        // The second argument says which object has sent the state. The economy needs it here,
        // since "param" holds the place of the look and is the same for both.
        rig.object(Rig::kEconomy).state(look, &rig.object(asker));
        rig.object(Rig::kEconomy).state(press, &rig.object(window));
        rig.run(end);
        EXPECT_EQ(rig.value("res1"), coins) << press << " after " << look;
    }
}

TEST(Economics, AButtonOfTheResultActsOnTheNextPlaceThatIsShownThere) {
    // Runs once with a location window inside the result window and once with none. In both,
    // button 31 shows location 1 and a different button, 32, buys it: 500 - 100 = 400. Location 0,
    // which was just played, must no longer be meant.
    for (const char* windows : {R"(wndroot2="30")", R"(wndroot="20" wndroot2="30")"}) {
        Rig rig({{R"(begRes1="500" maxEn="99" )" + std::string(windows),
                  R"(<loc_hid><level/></loc_hid><loc_hid n="9" leveldelta="9" priceres1="100"><level/></loc_hid>)"},
                 {},
                 R"(<obj id="30" type="window"><obj id="31" type="button"/><obj id="32" type="button"/>
                     <obj id="20" type="window"/></obj>)"});
        rig.run("play", 0);
        rig.run("completed");
        rig.arrive();
        rig.object(Rig::kEconomy).setParam("param", "1");
        rig.object(Rig::kEconomy).state("location", &rig.object(31));
        rig.step();
        rig.object(Rig::kEconomy).state("unlock", &rig.object(32));
        EXPECT_EQ(rig.value("res1"), 400) << windows;
    }
}

TEST(Economics, TheButtonForWhatALocationNeedsBuysThatThoughAnotherItemHasBeenUsedMeanwhile) {
    Rig rig({{R"(begRes1="100" needitbuy="10")", R"(<item nm="7" res1="5" en="1" begnum="1"/><item nm="8" res1="20"/>
                 <loc_hid><level lsneeditem="8" lsneeditemnum="2"/></loc_hid>)"},
             {},
             Rig::windows({10})});
    // The state comes from the button that the location's window has set up for item 8. Its sender
    // has to count for more than the 7 that "use_param" has left in "param".
    const auto press = [&rig] {
        rig.object(Rig::kItems).state("buy_param", &rig.object(10));
        return std::pair(rig.owned(7), rig.owned(8));
    };
    rig.run("location", 0);
    rig.command(Rig::kItems, "use_param", 7);
    EXPECT_EQ(press(), std::pair(0, 1));
    EXPECT_EQ(press(), std::pair(0, 2));
    // giveParam() stands for an order in a script of the button that names the item. That is newer
    // than what the window has set up, so item 7 is bought and the count of item 8 stays at 2.
    rig.object(Rig::kItems).giveParam("param", "7");
    EXPECT_EQ(press(), std::pair(1, 2)) << "its own script names another";
}

TEST(Economics, ALocationSellsWhatItNeedsAgainThoughThatCouldBeHadOnlyOnce) {
    Rig rig({{R"(begRes1="100" needitbuy="10")", R"(<item nm="7" res1="5" uni="2" begnum="1"/>
                 <loc_hid><level lsneeditem="7" lsneeditemnum="1"/></loc_hid>)"},
             {},
             Rig::windows({10})});
    // Uses up the only piece of item 7, which the location then asks for. The first press buys it
    // for 5 of the 100 coins; at the second the need is met, so the count stays at 1 and the coins
    // at 95.
    rig.command(Rig::kItems, "use_param", 7);
    rig.run("location", 0);
    for (int press = 0; press < 2; ++press) {
        rig.object(Rig::kItems).state("buy_param", &rig.object(10));
        EXPECT_EQ(std::pair(rig.owned(7), rig.value("res1")), std::pair(1, 95));
    }
}

TEST(Economics, ALocationIsBoughtOnceAndItsArtefactsOpenTheLinkedOne) {
    Rig rig(
        {{R"(begRes1="20" begRes2="9" wndroot="10" addloc_table="11" addloc_root="12" wndbuyart="13" cntbuyart="20")",
          R"(<item nm="7" res2="4"/><item nm="8" res2="5"/><loc_hid n="2" leveldelta="1" priceres1="5" addloc="1"><level/>
                 <addloc_artefact id="7" lp="1"/><addloc_artefact id="8" lp="1"/></loc_hid><loc_hid><level/></loc_hid>)"},
         {},
         Rig::windows({10, 12, 13}) + Rig::table(11) + Rig::many("counter", {20})});
    // The second "unlock" must not cost anything: 20 - 5 leaves 15. An "x" in the table's cells
    // marks an artefact that the player does not have yet, and while one is missing the way to the
    // linked location is disabled.
    rig.run("unlock", 0);
    rig.run("unlock", 0);
    EXPECT_EQ(rig.value("res1"), 15);
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(12) + rig.cells(11), "open_unlockdisable7x 8x");
    rig.run("show_artefacts", 0);
    EXPECT_EQ(rig.shown(20), 9) << "the price of all";
    rig.run("location_buy_all_switchers", 0);
    EXPECT_EQ(std::to_string(rig.value("res2")) + rig.stateOf(12), "0enable");
    // As the purchase of a single one leaves it.
    rig.object(Rig::kEconomy).setParamInt("param2", -1);
    // With both artefacts owned the marks are gone, and the switch moves "param" from location 0
    // to the linked location 1, so that later commands act there.
    rig.run("location_switch", 0);
    EXPECT_EQ(rig.stateOf(12) + rig.cells(11), "enable7 8");
    EXPECT_EQ(rig.object(Rig::kEconomy).getParamInt("param"), 1);
}

TEST(Economics, AButtonThatIsPressedAgainWhileTheScreenChangesCountsOnce) {
    Rig rig({.economy = {R"(begRes1="20")", formatText(R"(<item nm="7" res1="5" begnum="5"/>
        <loc_hid scr="%d" needitem="7" needitem_n="2"><level lres1="3"/></loc_hid>
        <monster scr="%d"><slevel res1="4"/></monster>)",
                                                       Rig::kOtherScreenId, Rig::kOtherScreenId)}});
    // Both presses come before the frame in which the screen changes, as with a fast double click.
    // The second one finds the command already under way.
    const auto pressTwice = [&](const char* state) {
        rig.run(state, 0);
        rig.run(state, 0);
        rig.frame(0);
        (void)rig.settle();
    };
    pressTwice("unlock_item");
    EXPECT_THAT((std::array{rig.value("res1"), rig.owned(7)}), ElementsAre(15, 6));
    // Buying item 7 for 5 has left 15 coins and 6 pieces. A round then pays 3 for the location and
    // 4 for the monster and takes 2 pieces, so 22 and 4 are expected, then 29 and 2. Counting a
    // press twice would break one of these sums.
    for (const int round : {1, 2}) {
        for (const char* state : {"play", "completed", "monster_play", "monster_completed"})
            pressTwice(state);
        EXPECT_THAT((std::array{rig.value("res1"), rig.owned(7)}), ElementsAre(15 + 7 * round, 6 - 2 * round));
    }
}

TEST(Economics, ALevelUpPaysRefillsAndPresentsTheNextLocation) {
    Rig rig(
        {{R"(dExp="0,10,20" dExp2="0,0,99" maxEn="0,10,15" addRes1="0,7" wndlevel="10" wndlevel2="11" wndlevelEn2="20" fbopt="rank")",
          R"(<loc_hid n="2" ico="12"/><monster ico="13" min="2" max="3"/>)"},
         {},
         Rig::windows({10, 11, 12, 13}) + Rig::many("counter", {20})});
    EXPECT_EQ(rig.stateOf(12) + rig.stateOf(13), "hide");
    rig.run("exp", 500);
    rig.run("level_up");
    // The player gets the 7 coins and full energy for level 2, which is 15; the counter shows the
    // 5 more than before. Although 500 points are far above the 10 that the level asks for, only 2
    // are left over and not 490.
    EXPECT_THAT(
        (std::array{rig.value("level"), rig.value("exp"), rig.value("res1"), rig.value("energy"), rig.shown(20)}),
        ElementsAre(2, 2, 7, 15, 5));
    // Location 12 opens because it is for level 2, and the monster 13 shows because its range
    // begins there. Both were hidden at level 1.
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(11) + rig.stateOf(12) + rig.stateOf(13), "openopenshow");
    EXPECT_EQ(rig.saved("rank"), "512");
    EXPECT_THAT(rig.online, IsSupersetOf({"xplevel_up N_lev=2", "score 12"}));
}

TEST(Economics, AFindAddsOneToTheLiveCountOfItsOwnCollection) {
    Rig rig({{R"(colsort="1" animRes1="10" tblcolfound="12")",
              R"(<flyer obj="11"/><collection name="50" items="5,6,9"/><collection name="51" items="7,8"/>
                 <loc_hid><level lres1="3" litems="5"/></loc_hid>)"},
             {},
             Rig::windows({10}) + R"(<obj id="11" type="window" state="hide"/><obj id="12" type="table" cols="3"/>)"});
    win(rig);
    rig.run("completed_animation");
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(11), "showwait");
    EXPECT_EQ(rig.value("res1"), 0);
    // Meanwhile gifts arrive, and the other collection goes to the top.
    for (const int gift : {5, 7, 8})
        rig.run("col_item_param", gift);
    // The visit ends while the find is still on its way and after gifts have changed counts and
    // order. The find has to be added to the count as it is now and to its own collection, not to
    // whichever stands first.
    rig.revisit();
    rig.run("col_item_found");
    rig.run("completed_reward");
    rig.run("completed_reward");
    // Saved are the positions within a collection, not the items: the gift and the find of item 5
    // are both position 0, which gives "0, 0". Two "completed_reward" in a row pay the 3 coins
    // once.
    EXPECT_EQ(rig.saved("ecomics1col50") + '/' + rig.saved("ecomics1col51"), "0, 0/0, 1");
    EXPECT_EQ(rig.stateOf(11) + ' ' + rig.cells(12), "collection 6x 5 9x");
    EXPECT_EQ(rig.value("res1"), 3);

    // A flyer that a visit to another screen has reset in mid-air will not arrive.
    rig.object(11).state("hide");
    win(rig);
    rig.run("completed_animation");
    rig.object(11).state("hide");
    rig.revisit();
    // Nothing reports the arrival of this flyer any more, so the visit itself brings the third
    // piece of item 5 home.
    EXPECT_EQ(rig.saved("ecomics1col50"), "0, 0, 0");
}

TEST(Economics, ACellOfTheResultOpensTheItemThatItShows) {
    Rig rig({{R"(tblcol2="10" resdigits="90" txtinvitem="20" txtcolitem="21")",
              R"(<item nm="7"/><collection items="5"/><loc_hid><level litems="5,5,5" iitems="7"/></loc_hid>)"},
             {},
             Rig::table(10, 0, R"(<tapst obj="1" st="item_review"/>)") + Rig::many("text", {20, 21})});
    win(rig);
    // Three pieces of item 5 share one cell, written with the digits of image 90 and the number 3,
    // and the inventory item 7 has the next. A cell has to open its own kind of item: touching
    // cell 1 fills the text for items, cell 0 the one for collections.
    EXPECT_EQ(rig.cells(10), "5+90.3 7");
    rig.touch(10, 1);
    EXPECT_EQ(rig.shown(20), 7);
    rig.touch(10, 0);
    EXPECT_EQ(rig.shown(21), 5);
}

TEST(Economics, AMonsterIsBeatenUpALevelAndLostBackDown) {
    Rig rig(
        {{R"(dExp="0,999" maxEn="200" begRes2="6" decMonstrLev="1" wndroot3="10" cntleven3="20" cntres1award4="21")",
          R"(<item nm="7" res2="3"/><collection name="50" items="5"/><anomaly r1="1"/><loc_hid><level lres1="10"/></loc_hid>
                 <monster beglev="1" item="7" itnum="2" replayexp="0" mbattle="11"><slevel/>
                 <slevel en="30" en_perc="10" res1="4" exp="9" const="10" score="10" litems="5" ehp="77"/>
                 <slevel res1="50" score="10" penal="4"/></monster>)"},
         {},
         Rig::windows({10}) + R"(<obj id="11" type="window" code="61"/>)" + Rig::many("counter", {20, 21})});
    rig.run("monster", 0);
    EXPECT_EQ(rig.stateOf(10), "open_item");
    // The monster starts at level 1, where en_perc goes before en: 10 percent of 200 are 20, not
    // the 30 that is also given.
    EXPECT_THAT((std::array{rig.shown(20), rig.object(11).getParamInt("ehp")}), ElementsAre(20, 77));
    rig.run("monster_buy", 0);
    EXPECT_EQ(rig.stateOf(10), "open");
    rig.run("monster_play", 0);
    rig.run("monster_completed", 0);
    // The win takes these 20 from 200 and moves the monster from level 1 to 2.
    EXPECT_THAT((std::array{rig.value("mon0.sl"), rig.value("energy"), rig.value("exp"), rig.shown(21)}),
                ElementsAre(2, 180, 9, 4));
    EXPECT_EQ(rig.saved("ecomics1col50"), "0");
    rig.run("monster_failed", 0);
    // A loss costs the 4 points of level 2, so 10 become 6, and decMonstrLev takes it back to
    // level 1. The highest level reached stays at 2.
    EXPECT_THAT((std::array{rig.value("mon0.sl"), rig.value("mon0.sc"), rig.value("mon0.msl")}), ElementsAre(1, 6, 2));

    rig.run("monster_removed", 0);
    rig.run("monster_removed", 0);
    // Two items were bought with the 6 coins of the second kind, and the first removal uses both.
    // The second finds none and changes nothing, so the experience grows from 9 to 18 and not to
    // 27.
    EXPECT_THAT((std::array{rig.owned(7), rig.value("mon0.sc"), rig.value("exp")}), ElementsAre(0, 6, 18))
        << "the item is used up";
    rig.run("monster_completed", 0);
    EXPECT_EQ(rig.value("exp"), 18) << "a replay";
    rig.run("anomaly_set_everywhere", 0);
    win(rig);
    // The three fours come from the first win, the removal and the replay, which pays coins but no
    // experience. The location gives 10, and the anomaly with r1 at 1 the same once more.
    EXPECT_EQ(rig.value("res1"), 3 * 4 + 20) << "a location after a monster has its extras";
}

TEST(Economics, AKeptFightGoesOnWithItsMonsterAndBeginsAnewWithTheNextThoughThatIsAsStrong) {
    constexpr int kStronger = 2;
    std::string monsters;
    // Monsters 0 and 1 have the same 400 points, so strength alone cannot tell them apart. The
    // third, with 500, is only looked at and must not disturb a fight that is kept.
    for (const int health : {400, 400, 500})
        monsters += formatText(R"(<monster mbattle="11" match="10" scr="%d"><slevel begehp="%d"/></monster>)",
                               Rig::kOtherScreenId, health);
    for (const char* board : {"match", "bejewelled"}) {
        SCOPED_TRACE(board);
        Rig rig({.economy = {R"(maxEn="50")", monsters},
                 .elsewhere =
                     formatText(R"(<obj id="10" type="%s" override="1" cols="9" rows="9" w="360" h="360" listener="11"
                                    memo="1"><skilllevel numTokenNums="3"/></obj>)",
                                board) +
                     R"(<obj id="11" type="matchbattle" match="10" memo="1" eshields="0" vdmg1="350"/>)"});
        const auto tokens = [&rig] {
            std::vector<int> numbers;
            for (const match3::Cell& cell : rig.object<match3::GBoard>(10).board().grid)
                numbers.push_back(cell.token.number);
            return numbers;
        };
        std::vector<int> before;
        // Each pair names a monster and whether its fight is expected to go on. Meeting the same
        // one again does; changing to the other, or coming back to the first after that, begins
        // anew. The list of tokens is empty at first, so the first board counts as new.
        for (const auto& [index, goesOn] : {std::pair{0, false}, {0, true}, {1, false}, {1, true}, {0, false}}) {
            // The player only looks at that one's window.
            rig.run("monster", kStronger);
            rig.run("monster", index);
            rig.run("monster_play", index);
            rig.arrive();
            EXPECT_EQ(tokens() == before, goesOn) << index;
            const int hitPoints = rig.object<GMatchBattle>(11).duel().enemy.hitPoints.value;
            // The test deals 350 in a new fight and then leaves without a win or a loss. A fight
            // that goes on therefore shows 400 - 350 = 50, and a new one the full 400.
            EXPECT_EQ(hitPoints, goesOn ? 50 : 400) << index;
            if (!goesOn)
                rig.object(11).state("bonusdmg1");
            rig.engine().navigation.nextScreenId = Rig::kScreenId;
            rig.arrive();
            before = tokens();
        }
    }
}

TEST(Economics, AJigsawGoesOnWithItsMonsterAndIsMixedAnewForAnotherAndAfterAWin) {
    const std::string monster =
        formatText(R"(<monster mbattle="12" match="11" scr="%d"><slevel/></monster>)", Rig::kOtherScreenId);
    Rig rig({.economy = {R"(maxEn="50")", monster + monster},
             .elsewhere = R"(<obj id="11" type="puzzle" res="1" cols="4" rows="3" battle="12" w="100" h="100"/>
                             <obj id="12" type="matchbattle" match="11" mode="2" strturns="90"/>)"});
    // Lists the home of every piece in the order in which the board holds them. Two equal lists
    // thus mean the same arrangement.
    const auto homes = [&rig] {
        std::vector<GridPos> all;
        for (const jigsaw::Piece& piece : rig.object<GPuzzle>(11).board().pieces)
            all.push_back(piece.home);
        return all;
    };
    // Returns the arrangement found on arrival and the one left behind. It stops placing as soon
    // as the picture is whole, so a number that is too high does no harm.
    const auto fight = [&](int index, int placements) {
        rig.run("monster_play", index);
        rig.arrive();
        rig.step(100);
        const std::vector<GridPos> found = homes();
        for (; placements > 0 && !rig.object<GPuzzle>(11).board().isSolved(); --placements) {
            rig.object(11).state("swap");
            rig.step(100);
        }
        const std::vector<GridPos> left = homes();
        rig.engine().navigation.nextScreenId = Rig::kScreenId;
        rig.arrive();
        return std::pair(found, left);
    };
    // Three placements leave the 12 pieces of monster 0 unfinished, while 12 are enough to solve
    // the puzzle of monster 1. Going back to monster 1 must then show a new mix, and monster 0
    // must have its half-done one even after the other's win and a restart.
    const std::vector<GridPos> halfDone = fight(0, 3).second;
    const auto [others, whole] = fight(1, 12);
    EXPECT_NE(others, halfDone);
    EXPECT_NE(fight(1, 0).first, whole);
    rig.restart();
    EXPECT_EQ(fight(0, 0).first, halfDone);
}

TEST(Economics, ABoardHasItsOwnKindsOfTokenUnlessTheMonsterNamesTheirNumber) {
    Rig rig({.economy = {R"(maxEn="50")", R"(<monster match="10"><slevel numTokenNums="5"/></monster>
                 <monster match="10"><slevel numTokenNums="-1"/></monster><monster match="10"><slevel/></monster>)"},
             .elsewhere = R"(<obj id="10" type="match" override="1" numTokenNums="3"/>)"});
    // Monster 0 names 5 kinds. Monster 1 says -1, which leaves the board its own 3, also after the
    // 5 of the fight before. Monster 2 names nothing and gets 8, so a missing number is not the
    // same as -1.
    for (const auto& [monster, kinds] : {std::pair{1, 3}, {0, 5}, {1, 3}, {2, 8}}) {
        rig.run("monster_play", monster);
        rig.revisit();
        EXPECT_EQ(rig.object<match3::GBoard>(10).board().rules.numbers, kinds) << monster;
    }
}

TEST(Economics, TheBattleFightsAtTheMonstersLevelFromTheFirstTimeOn) {
    Rig rig({{R"(maxEn="50")", R"(<item nm="7" begnum="5"/><monster mbattle="11">
                 <slevel en="5" res1="3" const="1" score="1" begehp="100" eregen="1000"/>
                 <slevel en="5" res1="40" begehp="150" eregen="500"/></monster>)"},
             {},
             R"(<obj id="11" type="matchbattle" economics="1" items="2" itdmg1="7" eshields="0" eregenhp="1" coins="2">
                <nst obj="1" st="monster_completed"/></obj>)"});
    const auto fightFor = [&](int milliseconds) {
        rig.run("monster_play", 0);
        rig.revisit();
        rig.command(11, "resume");
        rig.step(milliseconds);
        return rig.object<GMatchBattle>(11).duel().enemy.hitPoints.value;
    };
    rig.run("monster", 0);
    // The enemy regains one point per 1000 ms at level 0, so 3300 ms add 3.
    EXPECT_EQ(fightFor(3300), 100 + 3);
    rig.object(11).say(nullptr, battle::kRemoval, battle::removalValue(5, 3));
    rig.command(11, "bonusdmg1");
    rig.command(11, "bonusdmg1");
    // The removal brings 6 coins and the win 3. The fight has cost 5 of the 50 energy, the monster
    // goes up to level 1, and the two blows have each used one of the 5 items.
    EXPECT_THAT((std::array{rig.value("res1"), rig.value("energy"), rig.value("mon0.sl"), rig.owned(7)}),
                ElementsAre(3 * 2 + 3, 45, 1, 3));
    EXPECT_THAT(rig.online, Contains(AllOf(StartsWith("match3_win"), EndsWith("time=3-10 time_log=26"))));
    // The second level has 150 points and gains one per 500 ms: two within 1300 ms. Its numbers
    // have to reach the battle through "monster_play" alone, as the monster's window is not opened
    // again.
    EXPECT_EQ(fightFor(1300), 150 + 2) << "without the monster's window";
}

TEST(Economics, WhatIsStillInTheAirWhenTheGameEndsIsKeptOnce) {
    using End = void (*)(Rig&);
    // Ends the game in the two ways the rig offers, an orderly restart and one after the process
    // was killed. What was won has to survive either.
    const End ends[] = {[](Rig& rig) { rig.restart(); }, [](Rig& rig) { rig.restartAfterKill(); }};
    for (const End end : ends) {
        Rig rig(
            {{R"(dExp="0,999" begRes1="5" rand_res1="5" rand_excl="5" animRes1="10")",
              R"(<flyer obj="11"/><collection name="50" items="5,6"/><loc_hid><level lres1="3" litems="5"/><level lres1="70"/></loc_hid>
                     <monster replayexp="0"><slevel res1="4" exp="2" score="1" const="1"/><slevel res1="90"/></monster>)"},
             {},
             Rig::windows({10}) + R"(<obj id="11" type="window" state="hide"/>)"});
        // Reads the saved texts and not the live values: first coins, then experience, then the
        // positions of collected items.
        const auto saved = [&] {
            return rig.saved("ecomics1.res1") + '/' + rig.saved("ecomics1.exp") + '/' + rig.saved("ecomics1col50");
        };
        // The 5 coins at the start pay for a random item. Since rand_excl rules out item 5, it is
        // item 6 at position 1, and the later "0, 1" is this one together with the find of item 5.
        rig.run("buy_random_col");
        win(rig);
        rig.revisit();
        EXPECT_EQ(saved(), "0/0/");
        end(rig);
        EXPECT_EQ(saved(), "3/0/0, 1");
        rig.run("monster_completed", 0);
        end(rig);
        // A second end has nothing left to pay. The 3 coins of the location and the 4 of the
        // monster stay 7.
        end(rig);
        EXPECT_EQ(saved(), "7/2/0, 1");
    }
}

/// A map with two locations and a monster, whose games take place on the other screen.
Rig::Scene journey(const std::string& economy = "", const std::string& others = "", const std::string& elsewhere = "") {
    constexpr int kGame = Rig::kOtherScreenId;
    // The time for a unit of energy is so long that none comes back during a test. What is left of
    // the 50 thus tells what was paid: 48 after location 1, 46 after the monster.
    return {.economy = {R"(maxEn="50" tmEn="999999999" wndroot2="90" wndroot4="91" )" + economy,
                        formatText(
                            R"(<loc_hid scr="%d" hdn="80"><level len="1" lres1="1" hdn_num="7" hdn_tmGm="60"/></loc_hid>
                                      <loc_hid scr="%d"><level len="2" lres1="10"/></loc_hid>
                                      <monster scr="%d" mbattle="81"><slevel en="4" res1="100" ehp="77"/></monster>)",
                            kGame, kGame, kGame)},
            .others = Rig::windows({90, 91}) + others,
            .elsewhere = elsewhere};
}

TEST(Economics, AGameGoesOnAfterARestartAndPaysAtItsPlace) {
    for (const auto& [play, place, win, window, money, energy] :
         {std::tuple{"play", 1, "completed", 90, 10, 48}, {"monster_play", 0, "monster_completed", 91, 100, 46}}) {
        Rig rig(journey("", "", R"(<obj id="80" type="window" code="13"/><obj id="81" type="window" code="61"/>)"));
        // The place is named here and not again. After two restarts the winning command comes
        // without a number, so the economy has to know from what it has kept which game this was
        // and on which map it began.
        rig.run(play, place);
        rig.arrive();
        rig.restart();
        rig.restartAfterKill();
        EXPECT_EQ(rig.screenId(), Rig::kOtherScreenId);
        // The reward of 100 marks the row of the monster. Its battle has the 77 points of its
        // level again, while in the row of the location the battle is left alone.
        EXPECT_EQ(rig.object(81).getParamInt("ehp"), money == 100 ? 77 : 0) << "the monster's own battle";
        // A hint has its price.
        rig.run("res1s", 7);
        rig.run(win);
        rig.arrive();
        EXPECT_THAT(std::tuple(rig.screenId(), rig.stateOf(window), rig.value("res1"), rig.value("energy")),
                    FieldsAre(Rig::kScreenId, "open", money, energy));
    }
    // Location 0 has settings for its search, 7 objects and 60 seconds, and these have to be there
    // after a restart as well.
    Rig rig(journey("", "", R"(<obj id="80" type="window" code="13"/>)"));
    rig.run("play", 0);
    rig.arrive();
    rig.restart();
    EXPECT_THAT((std::array{rig.object(80).getParamInt("num"), rig.object(80).getParamInt("tmGm")}),
                ElementsAre(7, 60));
}

TEST(Economics, AKeptListSearchesAsItWasClosedAndInAnotherLocationAsThatSays) {
    const std::string location = formatText(R"(<loc_hid scr="%d" hdn="80">)", Rig::kOtherScreenId);
    Rig rig({.economy = {R"(maxEn="50")", location + R"(<level hdn_num="3" hdn_num_max="3" hdn_tmGm="60"/></loc_hid>)" +
                                              location + R"(<level hdn_num="8" hdn_tmGm="90"/></loc_hid>)"},
             .elsewhere = R"(<obj id="80" type="window" code="13" persist="1"/>)"});
    const auto search = [&] { return rig.object(80).getParam("num") + " in " + rig.object(80).getParam("tmGm"); };
    rig.run("play", 0);
    rig.arrive();
    // Changes the time from the 60 of the level to 70, as playing would. The restart on the same
    // screen has to keep this 70 and not set the search up from the level again.
    rig.object(80).giveParam("tmGm", "70");
    rig.restart();
    EXPECT_EQ(search(), "3 in 70");
    // Starts on the map this time, so the next search is begun with "play" for location 1. Now the
    // level's 8 and 90 go over the 3 and 70 that are still kept for the list.
    rig.launch.screen = 0;
    rig.restart();
    rig.run("play", 1);
    rig.arrive();
    EXPECT_EQ(search(), "8 in 90");
}

TEST(Economics, AScreenThatIsShownByItselfLeadsBackToTheMap) {
    for (const char* end : {"completed", "failed", "monster_failed", "return_to_map"}) {
        Rig rig(journey());
        // Opens the second screen directly, without a "play" before it. There is no game to count
        // then, but every one of these endings still has to find the way to the map.
        rig.launch.screen = 1;
        rig.restart();
        ASSERT_EQ(rig.screenId(), Rig::kOtherScreenId);
        rig.run(end);
        rig.arrive();
        EXPECT_EQ(rig.screenId(), Rig::kScreenId) << end;
    }
}

TEST(Economics, AGameOnTheFirstScreenIsSetUpAndCountsForItsPlaceAndCostsItsEnergy) {
    const char* locations = R"(<loc_hid><level len="1" lres1="1"/></loc_hid>
        <loc_hid scr="%d" hdn="80"><level len="2" lres1="10" hdn_num="7"/></loc_hid>)";
    const char* monsters = R"(<monster><slevel en="1" res1="1"/></monster>
        <monster scr="%d" mbattle="80"><slevel en="2" res1="10" ehp="7"/></monster>)";
    for (const auto& [places, type, setting, win] :
         {std::tuple{locations, 13, "num", "completed"}, {monsters, 61, "ehp", "monster_completed"}}) {
        Rig rig({.economy = {R"(maxEn="50" tmEn="999999999")", formatText(places, Rig::kOtherScreenId)},
                 .elsewhere = formatText(R"(<obj id="80" type="window" code="%d"/>)", type)});
        // No "play" tells the economy which place this is. It has to find it by the screen: the
        // second place names this one. The pay of 10 and the cost of 2 are that place's, where the
        // first would give 1 for 1.
        rig.launch.screen = 1;
        rig.restart();
        EXPECT_EQ(rig.object(80).getParamInt(setting), 7);
        rig.run(win);
        EXPECT_EQ(std::pair(rig.value("res1"), rig.value("energy")), std::pair(10, 48)) << win;
    }
}

TEST(Economics, WhoeverStopsAfterAVictoryGoesOnOnTheMapAndNotInAnotherFight) {
    Rig rig(journey());
    rig.run("monster_play", 0);
    rig.arrive();
    rig.run("monster_completed_no_return");
    // The fight is won but the player is still on its screen when the game ends. A fight that was
    // kept as running would bring him back there, so the win has to end it.
    rig.restart();
    EXPECT_EQ(rig.screenId(), Rig::kScreenId);
    rig.run("monster_play", 0);
    rig.arrive();
    rig.run("monster_completed_no_return");
    // The same win, but followed by a new "monster_play" before the restart. This later game is
    // unfinished and therefore goes on where it is.
    rig.run("monster_play", 0);
    rig.arrive();
    rig.restart();
    EXPECT_EQ(rig.screenId(), Rig::kOtherScreenId) << "he has begun once more";
}

TEST(Economics, OneOnAGlobalScreenShowsTheMapAnewAtEachVisit) {
    const std::string games = formatText(R"(<loc_hid ico="92" scr="%d"><level/></loc_hid>)", Rig::kOtherScreenId);
    Rig rig({.economy = {R"(maxEn="50" tmEn="1000")", games},
             .others = R"(<obj id="92" type="machine"><st id="shut"/><st id="open"/></obj>)",
             .isGlobal = true});
    rig.run("play", 0);
    rig.arrive();
    // Leaves 41 of 50 energy during the game, so that the last check can see it grow at one unit
    // per 1000 ms. The pin 92 belongs to the map, which is set up anew on return, while the
    // economy on its global screen lives on.
    rig.run("energy", -9);
    rig.run("completed");
    rig.arrive();
    EXPECT_EQ(rig.stateOf(92), "open");
    rig.step(1100);
    EXPECT_GT(rig.value("energy"), 41) << "time passes for it";
}

TEST(Economics, TimePassesOnEachScreenOfAGameWithoutAMap) {
    Rig rig(
        {.economy = {R"(maxEn="50" tmEn="1000" cntEn="30")"}, .others = Rig::many("counter", {30}), .isGlobal = true});
    rig.run("energy", -40);
    for (const int screen : {Rig::kScreenId, Rig::kOtherScreenId, Rig::kScreenId}) {
        // There is no location or monster in this scene. After the loss of 40 the energy has to
        // rise on the first screen, on the second and on the first again, seen on a counter of the
        // global screen.
        ASSERT_TRUE(visit(rig, screen));
        const int before = rig.shown(30);
        rig.step(2100);
        EXPECT_GT(rig.shown(30), before);
    }
}

TEST(Economics, EachScreenShowsWhatThePlayerHas) {
    for (const bool isGlobal : {false, true}) {
        Rig rig({.economy = {R"(begRes1="20" cntRes1="30")"},
                 .others = R"(<obj id="30" type="group"/><obj id="31" type="counter" max="999" gr="30"/>)",
                 .elsewhere = R"(<obj id="32" type="counter" max="999" gr="30"/>)",
                 .isGlobal = isGlobal});
        EXPECT_EQ(rig.shown(31), 20) << isGlobal;
        // The economy names the group 30 and not a single counter; 31 and 32 belong to it on their
        // own screens. The 10 coins added on the second screen have to show on the map's counter
        // when it comes back: 20, then 30.
        for (const auto& [screen, counter, coins] :
             {std::tuple{Rig::kOtherScreenId, 32, 20}, {Rig::kScreenId, 31, 30}}) {
            ASSERT_TRUE(visit(rig, screen));
            EXPECT_EQ(rig.shown(counter), coins) << isGlobal;
            rig.run("res1", 10);
        }
    }
}

TEST(Economics, CountersKnowWhatThePlayerHasBeforeHeSeesTheMapAgain) {
    Rig rig({.economy = {R"(begRes1="20" cntRes1="30" cntEnAll="31")"},
             .others = R"(<obj id="30" type="counter"/>
                 <obj id="31" type="timer"><nstLow obj="32" st="full" val="0"/></obj>)" +
                       Rig::windows({32})});
    // Ann ends with 20 + 1 coins and Bob with 20 + 2, so the counter tells whose values are shown.
    // The visit in between lets the economy take over the new player before coins are added.
    for (const int coins : {1, 2}) {
        rig.options().addPlayer(coins == 1 ? "Ann" : "Bob");
        rig.revisit();
        rig.run("res1", coins);
    }
    ASSERT_TRUE(visit(rig, Rig::kOtherScreenId));
    rig.restart();
    EXPECT_EQ(rig.shown(30), 22) << "after a restart on another screen";
    rig.options().selectPlayer(0);
    rig.frame(0);
    EXPECT_EQ(rig.shown(30), 21) << "for another player";
    // The timer would send "full" to window 32 when it is set. Away from the map only the number
    // is brought up to date, and the window hears nothing.
    EXPECT_EQ(rig.object(32).getParamInt("times"), 0) << "what the map's displays tell is told there";
    // For Cid nothing is saved yet and the counter shows 0. Neither Bob's coins nor the 20 of the
    // design may appear before his beginning is settled.
    rig.options().addPlayer("Cid");
    rig.frame(0);
    EXPECT_EQ(rig.saved("ecomics1.res1"), "") << "what a new player begins with may still be set up";
    EXPECT_EQ(rig.shown(30), 0) << "it is not what the former one has";
}

TEST(Economics, ThePinOfALocationThatABarHasOpenedWorksAtEachVisit) {
    Rig rig({{"", formatText(R"(<loc_hid scr="%d"><level lres1="10"/></loc_hid>)", Rig::kOtherScreenId)},
             {},
             R"(<obj id="30" type="progress" maxVal="1" level="stars"><stEnd obj="31" st="open"/></obj>
                <obj id="31" type="machine" w="20" h="20"><st id="shut"/><st id="open"><click go="play"/></st>
                    <st id="play"><set obj="1" par="param" val="0"/><set obj="1" st="play"/></st></obj>)"});
    // Fills the bar, whose end opens the pin 31. The economy has not opened it and must not shut
    // it either: on each return a click has to start the location again, and each win adds 10
    // coins.
    rig.object(30).state("next");
    for (const int coins : {10, 20, 30}) {
        rig.step(1000);
        rig.click(5, 5);
        rig.arrive();
        EXPECT_EQ(rig.screenId(), Rig::kOtherScreenId) << coins;
        rig.run("completed");
        rig.arrive();
        EXPECT_EQ(rig.value("res1"), coins);
    }
}

TEST(Economics, APurchaseThatWasRefusedIsNotMadeLaterThoughABarHasPaidBefore) {
    Rig rig({.economy = {R"(dExp="0,1000" begRes1="30" cntRes1="29")", ""},
             .others = R"(<obj id="29" type="counter" max="999"/>
                <obj id="30" type="progress" maxVal="1" level="stars"><stEnd obj="31" st="pay"/></obj>
                <obj id="31" type="machine"><st id="idle"/><st id="pay"><set obj="1" par="param" val="5" st="res1"/></st></obj>
                <obj id="32" type="machine"><st id="idle"/><st id="poor"/>
                    <st id="buy"><if obj="29" par="val" op="&lt;" val="20" go="poor"/>
                        <set obj="1" par="param" val="-20" st="res1"/></st></obj>
                <obj id="33" type="button" w="20" h="20"><nst obj="32" st="buy"/></obj>)"});
    // The bar's end pays 5 coins on top of 30. The first click finds 35, enough for the 20, and
    // leaves 15; the second finds less than 20 and goes to "poor".
    rig.object(30).state("next");
    rig.step(1000);
    for (int click = 0; click < 2; ++click) {
        rig.click(5, 5);
        rig.step(100);
    }
    EXPECT_EQ(std::pair(rig.value("res1"), rig.stateOf(32)), std::pair(15, std::string("poor")));
    // Now there would be enough for the refused purchase. After the visit the coins must still be
    // 15 + 50 = 65 and not 45.
    rig.run("res1", 50);
    rig.revisit();
    rig.step(100);
    EXPECT_EQ(rig.value("res1"), 65);
}

TEST(Economics, ALocationOpensOnceThoughItsScriptGoesOn) {
    Rig rig({.economy = {R"(dExp="20,20" maxEn="30,30")", R"(<loc_hid ico="92"><level/></loc_hid>)"},
             .others = R"(<obj id="92" type="machine"><st id="shut"/>
                 <st id="open"><set obj="93" st="count"/><wait tm="100" go="stay"/></st><st id="stay"/></obj>)" +
                       Rig::tally(93)});
    // The pin's script leaves "open" by itself after 100 ms and goes on to "stay". Each coin makes
    // the economy look at its map again; object 93 counts the openings and has to stay at 1,
    // though the pin is no longer in the state it was given.
    for (int coin = 0; coin < 3; ++coin) {
        rig.run("res1", 1);
        rig.step(200);
        EXPECT_EQ(std::pair(rig.object(93).x, rig.stateOf(92)), std::pair(1.0F, std::string("stay")));
    }
}

TEST(Economics, TimeAwayGivesEnergyAlsoOnAGlobalScreenAndWhileTheComputerSleeps) {
    constexpr int kHoursMs = 8 * 3'600'000;
    for (const bool isGlobal : {false, true}) {
        // In one case the game is told of the pause and the return, in the other only the clock
        // jumps, as when the computer sleeps. A unit takes one hour, so 8 hours turn the 10 that
        // are left into 18, and both ways must give the same.
        for (const bool sleeps : {false, true}) {
            SCOPED_TRACE(formatText("global %d, sleeps %d", isGlobal, sleeps));
            Rig rig({.economy = {R"(maxEn="50" tmEn="3600000")", ""}, .isGlobal = isGlobal});
            rig.run("energy", -40);
            if (!sleeps)
                rig.game().onPause();
            rig.clock.elapsedMs += kHoursMs;
            if (!sleeps)
                rig.game().onResume(false);
            rig.frame(10);
            EXPECT_EQ(rig.value("energy"), 18);
        }
    }
}

TEST(Economics, OneOnAGlobalScreenReturnsToTheMapOrStays) {
    Rig::Scene scene = journey();
    scene.isGlobal = true;
    for (const bool hasMap : {true, false}) {
        Rig rig(scene);
        // With "play" the economy knows the map from which the player came and returns there.
        // Without it he has merely walked to the other screen, so he stays. The result window
        // opens either way.
        if (hasMap)
            rig.run("play", 1);
        else
            rig.engine().navigation.nextScreenId = Rig::kOtherScreenId;
        rig.arrive();
        rig.run("completed");
        rig.arrive();
        EXPECT_EQ(rig.screenId(), hasMap ? Rig::kScreenId : Rig::kOtherScreenId);
        EXPECT_EQ(rig.stateOf(90), "open");
    }
}

TEST(Economics, WhatEndsDuringAGameIsShownOnTheMap) {
    const auto window = [](int id, const char* open) {
        return formatText(R"(<obj id="%d" type="machine"><st id="hide"/><st id="%s"/></obj>)", id, open);
    };
    Rig rig(journey(R"(dExp="0,5,9,99" addRes1="0,3,4" wndlevel="92" wndlevelRes1="94")",
                    window(92, "open") + window(93, "show") + Rig::many("counter", {94}) + Rig::table(95) +
                        R"(<obj id="3" type="taskorganizer" economics="1" items="2" table="95">
                           <task id="30" who_2="93"/></obj>)"));
    rig.command(Rig::kTasks, "generate");
    rig.run("play", 1);
    rig.arrive();
    // Two levels are gained and a task is checked while the map and its windows are away. All of
    // it waits for the return: the level window, the task's window and the result have to stand
    // open together, and the counter shows the pay of both levels, 3 + 4.
    rig.run("exp", 99);
    rig.run("level_up");
    rig.run("exp", 99);
    rig.run("level_up");
    rig.command(Rig::kTasks, "check");
    rig.run("completed");
    rig.arrive();
    EXPECT_EQ(rig.stateOf(90) + rig.stateOf(92) + rig.stateOf(93), "openopenshow");
    EXPECT_EQ(rig.shown(94), 3 + 4);
}

TEST(Economics, AnotherPlayerNeitherPaysForAGameNorIsPaidForIt) {
    Rig rig(journey());
    rig.options().addPlayer("one");
    rig.frame(0);
    rig.run("play", 1);
    rig.arrive();
    // Player two takes over in the middle of a game of player one. The end leads him to the map,
    // yet he has all 50 energy and no coins, since the game was not his.
    rig.options().addPlayer("two");
    rig.run("completed");
    rig.arrive();
    EXPECT_THAT(std::tuple(rig.screenId(), rig.value("res1"), rig.value("energy")), FieldsAre(Rig::kScreenId, 0, 50));

    // Now two begins a game himself, one takes over for a frame and two comes back before the end.
    // The game is still his, so he pays 1 energy and gets 1 coin.
    rig.run("play", 0);
    rig.arrive();
    rig.options().addPlayer("one");
    rig.frame(0);
    rig.options().addPlayer("two");
    rig.run("completed");
    EXPECT_THAT((std::array{rig.value("res1"), rig.value("energy")}), ElementsAre(1, 49)) << "he is back at his own";
}

TEST(Economics, FindsThatNoFlyerIsFreeForAreThereAtOnce) {
    Rig rig({{R"(animRes1="10")", R"(<flyer obj="11"/><collection name="50" items="5,6"/>
                  <loc_hid><level lres1="3" litems="5,6" lp1="1" lp2="1"/></loc_hid>)"},
             {},
             Rig::windows({10}) + R"(<obj id="11" type="window" state="hide"/>)"});
    // There is one flyer for two finds. Item 5 travels with it and arrives with "col_item_found";
    // item 6 has none and has to be added without an arrival. The flyer is hidden at the end of a
    // round to be free for the next.
    for (int round = 0; round < 3; ++round) {
        win(rig);
        rig.run("completed_animation");
        rig.run("col_item_found");
        rig.run("completed_reward");
        rig.object(11).state("hide");
    }
    EXPECT_EQ(rig.saved("ecomics1col50"), "0, 0, 0, 1, 1, 1");
}

TEST(Economics, EachFindArrivesWithItsFlyerInWhateverOrder) {
    std::string flyers;
    std::string machines;
    for (const auto& [id, time] : {std::pair{11, 300}, {12, 100}, {13, 200}}) {
        flyers += formatText(R"(<flyer obj="%d"/>)", id);
        machines += formatText(
            R"(<obj id="%d" type="machine"><st id="hide"/><st id="wait"><wait tm="%d" go="arrive"/></st>
                <st id="arrive"><set obj="1" st="col_item_found"/></st><st id="collection"/></obj>)",
            id, time);
    }
    Rig rig({{R"(animRes1="10")", flyers + R"(<collection name="50" items="5,6,7"/>
                  <loc_hid><level lres1="3" litems="5,6,7" lp1="1" lp2="1" lp3="1"/></loc_hid>)"},
             {},
             Rig::windows({10}) + machines});
    // The flyers need 300, 100 and 200 ms, so they do not arrive in the order in which they set
    // out. At 250 ms the second and third are there and the first still waits, which holds only if
    // each arrival is matched to the flyer that reports it.
    win(rig);
    rig.run("completed_animation");
    rig.step(250);
    EXPECT_EQ(rig.stateOf(11) + ' ' + rig.stateOf(12) + ' ' + rig.stateOf(13), "wait collection collection");
    rig.step(250);
    EXPECT_EQ(rig.saved("ecomics1col50"), "0, 1, 2");

    rig.revisit();
    win(rig);
    rig.run("completed_animation");
    // Leaves while all three are under way. Each find has to be added once, which gives every
    // position a second time.
    rig.revisit();
    EXPECT_EQ(rig.saved("ecomics1col50"), "0, 0, 1, 1, 2, 2") << "left in mid-air";
}

TEST(Economics, AMonsterDrivenOffPaysWhileItsAnimationIsStillToCome) {
    Rig rig(
        {{R"(animRes1="10")", R"(<item nm="7" begnum="2"/><monster item="7" itnum="1"><slevel res1="4"/></monster>)"},
         {},
         Rig::windows({10})});
    rig.run("monster_removed", 0);
    // The 4 coins are there before the animation and the reward have been reported. Those two
    // reports follow below and must not pay a second time.
    EXPECT_EQ(rig.value("res1"), 4);
    rig.run("completed_animation");
    rig.run("completed_reward");
    EXPECT_THAT(std::tuple(rig.stateOf(10), rig.value("res1")), FieldsAre("show", 4));
}

TEST(Economics, ALocationThatALevelHasOpenedIsNoLongerForSale) {
    for (const bool isClosed : {false, true}) {
        Rig rig({{R"(begRes1="9" dExp="0,1,99" wndroot="10")",
                  R"(<loc_hid n="2" leveldelta="1" priceres1="5"><level/></loc_hid>)"},
                 {},
                 Rig::windows({10})});
        rig.run("location", 0);
        EXPECT_EQ(rig.stateOf(10), "open_buy");
        // Closes the window in one of the two rounds. It then keeps the outdated "open_buy", so
        // the next command comes from a window that still offers a sale.
        rig.object(10).visible = !isClosed;
        rig.run("exp", 1);
        rig.run("level_up");
        EXPECT_EQ(rig.stateOf(10), isClosed ? "open_buy" : "open") << "a closed window stays closed";
        // At level 2 the location is open by itself. The order to buy it must take none of the 9
        // coins and instead put the window right.
        rig.run("unlock", 0);
        EXPECT_THAT(std::tuple(rig.stateOf(10), rig.value("res1")), FieldsAre("open", 9));
    }
}

TEST(Economics, TheMapClosesWhatTheNextPlayerHasNotOpened) {
    Rig rig({{R"(begRes1="5" wndroot="11")", R"(<loc_hid n="9" ico="10"><level/></loc_hid>)"},
             {},
             R"(<obj id="10" type="machine"><st id="shut"/><st id="open"/></obj>
                <obj id="11" type="machine"><st id="hide"/><st id="open_unlock"/></obj>)"});
    rig.options().addPlayer("one");
    rig.frame(0);
    rig.run("unlock", 0);
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(11), "openopen_unlock");
    // Player two has not bought the location, so the pin and the window have to go back to their
    // first states, "shut" and "hide".
    rig.options().addPlayer("two");
    rig.frame(0);
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(11), "shuthide");
}

TEST(Economics, APlayerWhoTakesOverGetsHisOwnValuesAndLeavesThoseOfTheOther) {
    Rig rig({{R"(dExp="0,9" cntRes1="20" begRes1="1")", R"(<item nm="7" begnum="3"/><loc_hid><level/></loc_hid>)"},
             {},
             Rig::many("counter", {20}) + R"(<obj id="3" type="taskorganizer" economics="1" items="2">
                 <task id="30"/><task id="31"/></obj>)"});
    // Changes three stores at once: coins in the economy, an item in the inventory and a task. The
    // saved text of a player then shows whether each of the three has followed the change.
    const auto play = [&](int amount, int task) {
        rig.run("res1", amount);
        rig.command(Rig::kItems, "add_param", 7);
        rig.object(Rig::kTasks).setParamInt("taskID", task);
        rig.object(Rig::kTasks).state("time_to_activate");
    };
    const auto savedOf = [&](int player) {
        std::string all;
        for (const char* key : {"ecomics1.res1", "eitems2.i7", "tasks3.t30.s", "tasks3.t31.s"})
            all += rig.options().getPlayerStrOf(key, player) + ' ';
        return all;
    };
    rig.options().addPlayer("one");
    play(10, 30);
    rig.options().addPlayer("two");
    rig.frame(0);
    EXPECT_EQ(rig.shown(20), 1);
    play(20, 31);
    // One has 1 + 10 coins, 3 + 1 items and task 30; two has 1 + 20 coins, the same items and task
    // 31. Saving the old values after the change would mix these rows.
    EXPECT_EQ(savedOf(0), "11 4 1 0 ");
    EXPECT_EQ(savedOf(1), "21 4 0 1 ");
    // Two begins anew, and no frame passes before he plays. His row has to grow from the designed
    // 1 coin and 3 items and not from the 21 and 4 that he had.
    rig.options().deletePlayer(1, true);
    play(30, 30);
    EXPECT_EQ(savedOf(1), "31 4 1 0 ") << "he has begun anew";
}

TEST(Economics, AStartingPresetIsOnlyForThePlayerWhoHasIt) {
    Rig rig({.economy = {R"(begRes2="5" maxEn="10")", R"(<start_params begRes2="100" maxEn="30"/>)"}});
    rig.options().addPlayer("one");
    rig.options().addPlayer("two");
    // The preset is chosen before the first frame with the new player, which is when his beginning
    // is settled. Player three has none and must get the plain 5 and 10, not the 100 and 30 that
    // were in use just before.
    rig.options().setPlayerInt("ecomics1.preset", 0);
    rig.frame(0);
    EXPECT_THAT((std::array{rig.value("res2"), rig.value("energy")}), ElementsAre(100, 30));
    rig.options().addPlayer("three");
    rig.frame(0);
    EXPECT_THAT((std::array{rig.value("res2"), rig.value("energy")}), ElementsAre(5, 10));
}

TEST(Economics, AnAnomalyIsBanishedOnlyWithItsItem) {
    Rig rig({{R"(anroot="10")", R"(<item nm="7"/><anomaly item="7"/><loc_hid><level/></loc_hid>)"},
             {R"(buwnd="11")"},
             Rig::windows({10, 11})});
    rig.run("anomaly_set_everywhere", 0);
    // Without the item nothing happens, and the anomaly stays at 0. After the purchase the same
    // command uses the piece up and sets the anomaly to -1.
    rig.run("anomaly_item", 0);
    EXPECT_EQ(rig.value("loc0.an"), 0);
    rig.run("anomaly_buy");
    rig.command(Rig::kItems, "buy");
    rig.run("anomaly_item", 0);
    EXPECT_THAT((std::array{rig.value("loc0.an"), rig.owned(7)}), ElementsAre(-1, 0));
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(11), "removopen");
}

TEST(Economics, TheItemAgainstTheAnomalyOfALinkedLocationIsOfferedInItsWindow) {
    Rig rig({{R"(wndroot="10")", R"(<item nm="7"/><anomaly item="7"/><loc_hid addloc="1"><level/></loc_hid>
                 <loc_hid><level/></loc_hid>)"},
             {R"(buwnd="11")"},
             Rig::windows({10, 11})});
    rig.run("anomaly_set_everywhere", 0);
    // Frees location 0 from its anomaly before the switch, so that only the linked location 1
    // still has one. The purchase window opens only if the order is meant for the location that is
    // shown now.
    rig.run("anomaly_game", 0);
    rig.run("anomaly_completed");
    rig.run("location_switch", 0);
    rig.run("anomaly_buy");
    EXPECT_EQ(rig.stateOf(11), "open");
}

TEST(Economics, ALocationsWindowStaysWithItAsThePlayerBuysItOrBanishesItsAnomaly) {
    constexpr int kLocations = 8;
    std::string locations;
    for (int index = 0; index < kLocations; ++index)
        locations += R"(<loc_hid n="9" leveldelta="9" priceres1="1" addloc="8"><level/></loc_hid>)";
    Rig rig(
        {.economy = {R"(begRes1="20")", R"(<item nm="7" begnum="9"/><anomaly item="7"/>)" + locations + "<loc_hid/>"}});
    rig.run("anomaly_set_everywhere", 0);
    for (int index = 0; index < kLocations; ++index) {
        // All eight locations are linked to the ninth. Buying one or freeing it from its anomaly
        // must leave "param" at its own number, as only a switch goes on to the linked one. Each
        // costs one coin and one item, which the last check adds up.
        for (const char* state : {"unlock", "anomaly_item"}) {
            rig.run(state, index);
            EXPECT_EQ(rig.object(Rig::kEconomy).getParamInt("param"), index) << state;
        }
    }
    EXPECT_THAT((std::array{rig.value("res1"), rig.owned(7)}), ElementsAre(20 - kLocations, 9 - kLocations));
}

TEST(Economics, AnItemInARowOfTheCollectionsOpensItsWindowAndIsSearchedFor) {
    Rig rig({{R"(collTable="10" collTemplate="11" wndcolitemc="13" txtcolitemc="20" wndroot3="15")",
              R"(<collection name="49" items="3,4"/><collection name="50" items="5,6"/>
                 <loc_hid ico="14"><level litems="6"/></loc_hid><monster><slevel litems="3"/></monster>)"},
             {},
             Rig::table(10) + Rig::windows({13, 14, 15}) + Rig::many("text", {20}) +
                 R"(<obj id="11" type="ecollection" economics="1" table="12">
                    <obj id="12" type="table" x="-50" y="-25" w="100" h="50" cols="2" cShw="2" dx="0" dy="0">
                    <tapst obj="1" st="item_collections"/></obj></obj>)"});
    // The row's table is filled anew for every row that is drawn while the button is down.
    const auto search = [&](float x, float y) {
        // Steps between press and release, so that the rows are drawn while the button is down.
        // The cell under the finger has to be remembered from the press, since the table holds
        // another row's items by the time of the release.
        rig.step();
        rig.press(x, y);
        rig.step();
        rig.release(x, y);
        rig.step();
        rig.run("search_collection");
        return rig.shown(20);
    };
    rig.run("collections");
    // Rows are 50 high and cells 50 wide, so the point (75, 75) is the second item of the second
    // collection, 6, and (25, 25) the first of the first, 3. Item 6 is found in the location,
    // whose pin is highlighted, and item 3 with the monster, whose window opens.
    EXPECT_EQ(search(75, 75), 6);
    EXPECT_EQ(rig.stateOf(13) + rig.stateOf(14) + rig.stateOf(15), "openhighlight");
    EXPECT_EQ(search(25, 25), 3);
    EXPECT_EQ(rig.stateOf(15), "open");
}

TEST(Economics, AnAbsenceIsCreditedOnce) {
    Rig rig(
        {{R"(maxEn="1000" tmEn="60000" begRep="800" KOfflineRep="-1")",
          R"(<item nm="7" begnum="1" tm="10" listener="10" listener_st="over"/><item nm="8" begnum="1" tm="4000" dBonus1="3"/>)"},
         {},
         Rig::windows({10})});
    rig.run("energy", -1000);
    rig.command(Rig::kItems, "use_param", 7);
    rig.command(Rig::kItems, "use_param", 8);
    // An hour passes while the game is closed. Two visits and an update follow, and none of them
    // may credit the same hour again.
    rig.restart(3600);
    const std::string rep = rig.saved("ecomics1.rep");
    rig.revisit();
    rig.run("update", 0);
    rig.revisit();
    // A unit takes 60000 ms, so 3600 seconds bring 60 from nothing.
    EXPECT_EQ(rig.value("energy"), 60);
    EXPECT_EQ(rig.saved("ecomics1.rep"), rep);
    EXPECT_LT(toFloat(rep), 700);
    // Item 8 works for 4000 seconds, of which 3600 are over, leaving 400000 ms. Item 7 lasted 10
    // seconds and has ended during the absence: it is off the list, and its listener was told
    // once.
    EXPECT_EQ(rig.saved("ecomics1itms"), "8, 400000");
    EXPECT_EQ(rig.object(10).getParamInt("times"), 1);
    EXPECT_EQ(rig.object(Rig::kEconomy).getParamInt("total_amulet_bonus1"), 3);

    // The clock goes backwards here. Nothing may be taken away or added for a negative absence.
    rig.restart(-100'000);
    EXPECT_EQ(rig.value("energy"), 60);
    EXPECT_EQ(rig.saved("ecomics1itms"), "8, 400000");
}

TEST(Economics, TheNextUnitOfEnergyTakesItsWholeTimeOnceItWasFull) {
    Rig rig({.economy = {R"(maxEn="50" tmEn="60000")", ""}});
    rig.run("energy", -1);
    // One unit is missing, and 60 of the 110 seconds bring it back. The other 50 pass with full
    // energy and must not count for the next one: with them, the 20 seconds below would already be
    // enough.
    rig.restart(60 + 50);
    ASSERT_EQ(rig.value("energy"), 50);
    rig.run("energy", -1);
    rig.step(20'000);
    EXPECT_EQ(rig.value("energy"), 49);
    rig.step(41'000);
    EXPECT_EQ(rig.value("energy"), 50);
}

TEST(Economics, MoreEnergyThatAScriptSellsOnTheMapFillsUpAtOnceAndOvernight) {
    Rig rig({.economy = {R"(maxEn="10" tmEn="1000" cntEnMax="20")"}, .others = Rig::many("counter", {20})});
    // The script raises the most by 5, to 15, without a command to the economy. The counter has to
    // follow, and three units come back in 3500 ms; overnight the energy stops at the new 15.
    rig.options().setPlayerInt("ecomics1.energyaddabs", 5);
    rig.step(3500);
    EXPECT_EQ(rig.shown(20), 15);
    EXPECT_EQ(rig.value("energy"), 13);
    rig.restart(3600);
    rig.run("update");
    EXPECT_EQ(rig.value("energy"), 15);
}

TEST(Economics, EffectsRunInTheirPanelAndEnd) {
    Rig rig({{R"(maxEn="100" timeftable="12" amulet="13")",
              R"(<timeeffect bg="10" timer="20"/><timeeffect bg="11"/>
                 <item nm="7" begnum="2" tm="2" dRes1="50" dTm="100" listener="14" listener_st="over"/>)"},
             {},
             Rig::windows({10, 11, 13, 14}) + Rig::table(12) + Rig::many("counter", {20})});
    rig.run("energy", -100);
    // The same item is used twice, and its times add up to 4 seconds. After 2 seconds more than
    // 2000 ms are still left on the timer, where a single use would be at its end.
    rig.command(Rig::kItems, "use_param", 7);
    rig.command(Rig::kItems, "use_param", 7);
    rig.run("res1", 10);
    rig.run("res1_nobonus", 10);
    rig.step(2000);
    // The item adds half to the 10 coins of the first command, and the second gives its plain 10:
    // 15 + 10 = 25.
    EXPECT_THAT((std::array{rig.value("res1"), rig.value("energy")}), ElementsAre(25, 4));
    EXPECT_THAT(rig.shown(20), AllOf(Gt(2000), Lt(3000)));
    EXPECT_TRUE(rig.object(10).visible && !rig.object(11).visible);
    EXPECT_EQ(rig.cells(12), "-1 -1");
    rig.step(3000);
    // The joined text is the listener's state "over", the empty cell -1 and a saved time of 0. The
    // panel is hidden with the effect that stood in it.
    EXPECT_EQ(rig.stateOf(14) + rig.cells(12) + rig.saved("ecomics1.ittimes.itm7"), "over-10");
    EXPECT_FALSE(rig.object(10).visible);
}

TEST(Economics, ACollectionIsTradedInFromItsRowOnceItsChargersAreBought) {
    Rig rig({{R"(begRes1="5" collTable="10" collTemplate="11" wndcharger="14" wndchargerres1="20" wndcolrew="15")",
              R"(<item nm="7" res1="3"/><item nm="8"/><collection name="49" items="4"/>
                 <collection name="50" items="5,6" chargers="7,7,60" cres2="9" creward="8" achvm="set" apcnt="40"/>
                 <chfailst obj="16" st="poor"/><sellcollst obj="1" st="collections"/>)"},
             {},
             Rig::table(10) + Rig::windows({14, 15, 16}) + Rig::many("counter", {20}) +
                 R"(<obj id="11" type="ecollection" economics="1" btnSell1="12" btnSell2="13">
                    <obj id="12" type="button" res="70" dis="71" state="up"><nst obj="11" st="collection"/></obj>
                    <obj id="13" type="button" res="72" state="up"/></obj>)"});
    const auto buttons = [&] {
        rig.step();
        std::vector<int> images;
        for (const DrawnQuad& quad : rig.media.drawnImages())
            images.push_back(quad.clip);
        return images;
    };
    rig.run("col_item_param", 5);
    rig.run("col_item_param", 6);
    rig.run("collections");
    // The first collection lacks its item and shows the disabled image 71. The second is complete
    // but lacks chargers, so its other button, image 72, is there. With the chargers bought this
    // becomes the enabled 70.
    EXPECT_THAT(buttons(), ElementsAre(71, 72));
    rig.touch(10, 1);
    EXPECT_EQ(rig.stateOf(14), "open");
    EXPECT_EQ(rig.shown(20), 6);
    // The two chargers cost 6 together, one more than the player has. The purchase is made as a
    // whole or not at all, so he must not end up with one charger and 2 coins.
    rig.run("buy_charger", -1);
    EXPECT_EQ(rig.stateOf(16), "poor");
    EXPECT_EQ(rig.owned(7), 0);
    rig.run("res1", 1);
    rig.run("buy_charger", -1);
    EXPECT_THAT(buttons(), ElementsAre(71, 70));
    rig.touch(10, 1);
    // The trade takes both chargers and the items of the collection and gives item 8 and 9 coins
    // of the second kind. The saved list is then empty, and the collection counts as traded in
    // once.
    EXPECT_THAT((std::array{rig.owned(7), rig.owned(8), rig.value("res2")}), ElementsAre(0, 1, 9));
    EXPECT_EQ(rig.saved("ecomics1col50") + '/' + rig.saved("ecomics1col50sc") + rig.stateOf(15), "/1open");
    EXPECT_THAT(rig.online, Contains("achievement set 40"));
    EXPECT_FALSE(rig.host.exitCode) << "the row has refilled its own table";
}

TEST(Economics, ALineOfTheChargerWindowIsHiddenForACollectionWithFewerChargers) {
    Rig rig(
        {{"",
          R"(<item nm="7" res1="3"/><item nm="8" res1="4"/><no_charger buy="20"/><no_charger nm="21" buy="22" dsc="23"/>
                     <collection name="50" items="5" chargers="7,8"/><collection name="51" items="6" chargers="7"/>)"},
         {},
         Rig::windows({20, 21, 22, 23})});
    rig.object(23).visible = false;
    // The second line of the window is needed for the first collection, which has two chargers,
    // and not for the second. Repeats are part of the list: a line hidden by the call before must
    // not be taken for one that the designer has hidden, and object 23, which he did hide, has to
    // stay so.
    for (const auto& [collection, isShown] : {std::pair{0, true}, {1, false}, {1, false}, {0, true}, {0, true}}) {
        economy::CollectionWindows(rig.object<GEconomics>(1).core()).showChargerWindow(collection, true);
        EXPECT_THAT((std::array{rig.object(20).visible, rig.object(21).visible, rig.object(22).visible,
                                rig.object(23).visible}),
                    ElementsAre(true, isShown, isShown, false))
            << "the designer has hidden the last one";
    }
}

TEST(Economics, WhatTheStoreHidesAndHasNoPriceIsNotForSaleElsewhere) {
    // Item 7 is hidden in the store both times, and the price alone decides. With 5 every window
    // offers to buy it; with 0 those buttons are gone, and the location shows the one for finding
    // instead.
    for (const int price : {0, 5}) {
        const bool isForSale = price > 0;
        Rig rig(
            {{R"(begRes1="50" btnbuy="20" btnfind="21" needitbuy="22" wndbuyart="10" tblbuyart="11" but1buyart="24")",
              formatText(R"(<item nm="7" hidden="2" res1="%d"/><item nm="8" res1="3"/>
                      <collection name="50" items="5" chargers="7,8"/><no_charger buy="23"/>
                      <loc_hid needitem="7"><level/><addloc_artefact id="7" lp="1"/><addloc_artefact id="8" lp="1"/></loc_hid>
                      <loc_hid><level lsneeditem="7" lsneeditemnum="1"/></loc_hid>)",
                         price)},
             {},
             Rig::table(11) + Rig::windows({10, 20, 21, 22, 23, 24})});
        rig.run("location", 0);
        rig.run("location", 1);
        rig.run("show_artefacts", 0);
        economy::CollectionWindows(rig.object<GEconomics>(1).core()).showChargerWindow(0, true);
        EXPECT_THAT((std::array{rig.object(20).visible, rig.object(21).visible, rig.object(22).visible,
                                rig.object(23).visible, rig.stateOf(24) == "up"}),
                    ElementsAre(isForSale, !isForSale, isForSale, isForSale, isForSale));
        // Tries the single charger 0 and then -1, which stands for all. Without a price neither
        // may hand item 7 over for nothing. Item 8 has a price, and the player has it in both
        // rounds.
        for (const int charger : {0, -1})
            rig.run("buy_charger", charger);
        rig.run("location_buy_all_switchers", 0);
        EXPECT_THAT((std::array{rig.owned(7) > 0, rig.owned(8) > 0}), ElementsAre(isForSale, true));
    }
}

TEST(Economics, RedeemPatchesArePaidNewestFirstAndAnUnknownKeyPaysNothing) {
    Rig rig({{R"(wndredeem="10" cntRes2="20")", R"(<item nm="7"/><item/>)"},
             {},
             Rig::windows({10}) + Rig::many("counter", {20})});
    for (int index = 0; const char* key : {"res2", "7", "gold"}) {
        rig.options().setPlayerStr(formatText("redeem_patch.patch%d.key", index), key);
        rig.options().setPlayerInt(formatText("redeem_patch.patch%d.value", index++), 5);
    }
    // Four patches are announced but three are written, so one has no key at all. That one and
    // "gold" pay nothing; in particular their 5 must not land on the item without a name, which is
    // in the list for that reason.
    rig.options().setPlayerInt("redeem_patch.num", 4);
    rig.run("check_redeem");
    EXPECT_EQ(rig.stateOf(10), "");
    rig.run("add_redeem");
    rig.run("add_redeem");
    rig.run("check_redeem");
    EXPECT_EQ(rig.stateOf(10), "open_res2");
    rig.run("add_redeem");
    rig.run("add_redeem");
    EXPECT_THAT((std::array{rig.value("res1"), rig.value("res2"), rig.owned(7), rig.owned(-1)}),
                ElementsAre(0, 5, 5, 0));
    EXPECT_EQ(rig.shown(20), 5);
}

TEST(Economics, EachSavePlansTheRemindersAnew) {
    for (const auto& [drift, warnings] : {std::pair{"-10", 1}, {"0", 0}}) {
        Rig rig({{R"(maxEn="25" begRep="800" notifEn="5" notifRep1="6" KOfflineRep=")" + std::string(drift) + '"'},
                 {},
                 Rig::many("reminders", {10})});
        // Drops what the start has reported, so that the count below belongs to the one command
        // after it.
        rig.online.clear();
        rig.run("energy", -25);
        // Both old reminders are erased before new ones are planned. All 25 units are missing, so
        // the one for energy is due in 25 seconds. The one for reputation is planned if the
        // reputation falls during an absence, as with -10, and with 0 it is just erased.
        EXPECT_THAT(rig.online, IsSupersetOf({"erase about5", "erase about6", "remind 5 in 25"}));
        EXPECT_EQ(
            std::ranges::count_if(rig.online, [](const std::string& line) { return line.starts_with("remind 6"); }),
            warnings);
        EXPECT_EQ(std::ranges::count(rig.online, "remind 6 in 120"), warnings);
    }
}

TEST(Economics, AScriptMayInitialiseItInTheMiddleOfACommand) {
    Rig rig({{R"(wndlevel="10" dExp="0,1,9" addRes1="4")"},
             {},
             R"(<obj id="10" type="window"><on_open obj="1" st="init"/></obj>)"});
    rig.run("exp", 1);
    // Level 2 opens window 10, whose own script sends "init" to the economy while "level_up" is
    // still at work. The level must be gained and its 4 coins paid exactly once, neither lost nor
    // doubled.
    rig.run("level_up");
    EXPECT_THAT((std::array{rig.value("level"), rig.value("res1")}), ElementsAre(2, 4));
}

} // namespace

} // namespace tessarine::viewer
