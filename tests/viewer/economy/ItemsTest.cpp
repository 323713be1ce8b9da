/*
 * Plays the economy of a viewer game from end to end: items, collections, the store, sales events
 * and split tests. Each test describes a small scene as markup strings, loads it into a rig, sends
 * commands or touches by object id and then checks counts, listed ids, window states, drawn
 * images, saved keys or online messages. Data passes from the markup into live objects and from
 * there into the player's saved values, which restart, kill, update and a change of player read
 * back in different ways. Much of the work is asynchronous, so the step between a command and its
 * check is part of the scenario. The ids in the markup link the objects, so an id that changes in
 * one string has to change in those that refer to it.
 */
#include "tests/support/economy/EconomyRig.h"
#include "tests/support/files/FullDisk.h"
#include "viewer/core/options/BoughtCurrencies.h"
#include "viewer/core/services/ObjectInterfaces.h"
#include "viewer/economy/collectables/GCollection.h"
#include "viewer/economy/items/GEItems.h"
#include "viewer/economy/store/BillingService.h"
#include "viewer/widgets/basic/displays/GTimer.h"
#include "viewer/widgets/table/GTable.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;
using Rig = EconomyRig;

/// The list 10 with a row for the store and one for the inventory, whose buttons buy and use.
std::string lists(const std::string& table = Rig::table(10)) {
    // Object 11 is the row of the store and 13 that of the inventory; eitems="2" ties both to the
    // items object. Their buttons show clip 70 or 73 when up, so a test can tell from the drawn
    // clips which list is on screen. Windows 15 and 16 only record the state they were last sent.
    return table + R"(<obj id="11" type="estoreitem" eitems="2" btnSell="12">
            <obj id="12" type="button" res="70" rdn="71" dis="72" state="up"><nst obj="11" st="buy"/></obj></obj>
        <obj id="13" type="einventoryitem" eitems="2" btnUse="14"><nst_store obj="15" st="shop"/>
            <obj id="14" type="button" res="73" state="up"><nst obj="13" st="use"/></obj></obj>)" +
           Rig::windows({15, 16});
}
// Links the items object to the ids that lists() creates. It must be used together with that
// scene, or the table, the templates and the buy window would name nothing.
constexpr const char* kLists = R"(table="10" storeTemplate="11" invTemplate="13" buwnd="16" )";

// Reads the current list through the public index lookup. The next index is the number of ids
// gathered so far, so the loop ends at the first index without an item, and an empty list gives an
// empty vector.
std::vector<int> listed(Rig& rig) {
    std::vector<int> ids;
    while (const auto item = rig.object<GEItems>(Rig::kItems).getFilteredItem(static_cast<int>(ids.size())))
        ids.push_back(item->id);
    return ids;
}

// Switches the list and then reads it. The switch stays in force, so a later call without a state
// reads the same list again.
std::vector<int> listed(Rig& rig, const char* state) {
    rig.command(Rig::kItems, state);
    return listed(rig);
}

// The five items differ in one trait each: 5 can be crafted, 6 and 9 are owned and unique, 7 and 8
// are hidden in two degrees. The store is left with 5 alone. The inventory shows hidden="2" but
// not hidden="1", and al_mis adds the item that is not owned, 5, at the end.
TEST(Items, EachListShowsItsOwnAndHiddenItemsStayHiddenWithTheirCounts) {
    Rig rig(
        {{"",
          R"(<item nm="5"><ingr id="6" inum="1"/></item><item nm="6" begnum="1" uni="1"/><item nm="7" begnum="2" hidden="2"/>
                     <item nm="8" begnum="1" hidden="1"/><item nm="9" begnum="1" uni="2"/>)"},
         {R"(al_mis="0.5" filter="-1")", R"(<customfilter customitems="7,5"/>)"}});
    rig.restart();
    EXPECT_THAT(listed(rig, "store"), ElementsAre(5));
    EXPECT_THAT(listed(rig, "craft"), ElementsAre(5));
    EXPECT_THAT(listed(rig, "inventory"), ElementsAre(6, 7, 9, 5));
    EXPECT_EQ(rig.owned(7), 2);
    // Item 9 has uni="2", so once it is used it leaves the inventory for good, whereas item 5
    // stays listed with a count of zero because of al_mis. The restart proves that the difference
    // is saved.
    rig.command(Rig::kItems, "use_param", 9);
    rig.restart();
    EXPECT_THAT(listed(rig, "inventory"), ElementsAre(6, 7, 5));
    // The filter is an index into the customfilter entries: 0 picks the one with "7,5", and -1
    // stands for none. The revisit that follows checks that the choice is kept without another
    // command.
    rig.object(Rig::kItems).setParamInt("filter", 0);
    EXPECT_THAT(listed(rig, "custom_filter"), ElementsAre(7, 5));
    rig.revisit();
    EXPECT_THAT(listed(rig), ElementsAre(7, 5));
    rig.object(Rig::kItems).setParamInt("filter", -1);
    rig.revisit();
    EXPECT_THAT(listed(rig), ElementsAre(6, 7, 5));
}

// The chosen list belongs to the player. Ann filters by "5,6" and owns only 6 of these, so she
// sees 6. Without al_mis in this scene, item 5 is left out of her lists.
TEST(Items, EachPlayerComesBackToWhatHeHasListed) {
    Rig rig({{"", R"(<item nm="5"/><item nm="6" begnum="1"/><item nm="7" begnum="1"/>)"},
             {R"(filter="-1")", R"(<customfilter customitems="5,6"/>)"}});
    rig.options().addPlayer("Ann");
    rig.step();
    EXPECT_THAT(listed(rig, "inventory"), ElementsAre(6, 7));
    rig.object(Rig::kItems).setParamInt("filter", 0);
    EXPECT_THAT(listed(rig, "custom_filter"), ElementsAre(6));
    rig.step();
    // Bob is new and has chosen no list, so he gets all three items. Adding Ann again returns to
    // the player who already exists, and she must find her own filter rather than Bob's view.
    for (const auto& [player, items] : {std::pair{"Bob", std::vector{5, 6, 7}}, {"Ann", {6}}}) {
        rig.options().addPlayer(player);
        rig.step();
        rig.revisit();
        EXPECT_EQ(listed(rig), items) << player;
    }
}

// The old format holds all counts in one value, by the position of the items: 5 has 3, 6 has -1
// and 7 has 2. Item 7 is now a pack of ten of item 5, so its two become 20 and item 5 ends at 3 +
// 20 = 23. The -1 is carried over as it is, and the old key is emptied so that it cannot be
// converted twice.
TEST(Items, OlderSavedGamesAreConverted) {
    Rig rig({.economy = {"", R"(<item nm="5"/><item nm="6"/><item nm="7" use_id="5" num="10"/>)"}});
    rig.restart(0, {{"eitems2", "3, -1, 2"}});
    EXPECT_THAT((std::array{rig.owned(5), rig.owned(6), rig.owned(7)}), ElementsAre(23, -1, 0));
    EXPECT_EQ(rig.saved("eitems2"), "");
}

// The opt attribute names a player value that receives the count, here "keys" with the 2 of
// begnum. It has to be written for each new player, within one frame of zero length, as scripts
// may read it at once.
TEST(Items, ScriptsKnowWhatEachPlayerBeginsWith) {
    Rig rig({.economy = {"", R"(<item nm="7" begnum="2" opt="keys"/>)"}});
    for (const char* player : {"Ann", "Bob"}) {
        rig.options().addPlayer(player);
        rig.frame(0);
        EXPECT_EQ(rig.saved("keys"), "2") << player;
    }
}

TEST(Items, AnUpdateShowsWhatWasHiddenByDesignAndOnlyWhatWasUsedUpCountsAsHad) {
    // With hidden at 1, item 5 gets hidden="1" and item 6 gets hidden="2"; with 0 both are open.
    // The tasks get the ids 35, 37 and 38, one for each item whose possession is tested.
    const auto scene = [](int hidden) {
        std::string tasks;
        for (const int item : {5, 7, 8})
            tasks += formatText(R"(<task id="3%d"><subt1 item="%d"/></task>)", item, item);
        return Rig::Scene{
            .economy = {"",
                        formatText(R"(<item nm="5" uni="2" hidden="%d"/><item nm="6" hidden="%d"/><item nm="7" uni="2"/>
                                          <item nm="8" uni="2" begnum="1"/>)",
                                   hidden, 2 * hidden)},
            .others = R"(<obj id="3" type="taskorganizer" economics="1" items="2" table="10">)" + tasks + "</obj>" +
                      Rig::table(10)};
    };
    // Gives the items whose task has reached state 3. The tasks must be generated before they are
    // checked, as the check has nothing to look at otherwise.
    const auto done = [](Rig& rig) {
        rig.command(Rig::kTasks, "generate");
        rig.command(Rig::kTasks, "check_multiple");
        std::vector<int> items;
        for (const int item : {5, 7, 8}) {
            if (rig.saved(formatText("tasks3.t3%d.s", item)) == "3")
                items.push_back(item);
        }
        return items;
    };
    // Items 7 and 8 both leave the store, one because it was hidden by command and one because it
    // was used up. Only the second counts as had, so only task 38 is done. Items 5 and 6, hidden
    // by the old design, come into view with the update.
    Rig rig(scene(1));
    rig.command(Rig::kItems, "hide_param", 7);
    rig.command(Rig::kItems, "use_param", 8);
    rig.update(scene(0));
    EXPECT_THAT(listed(rig, "store"), ElementsAre(5, 6));
    EXPECT_THAT(done(rig), ElementsAre(8));

    // Here the marks come from an earlier save. The -2 of item 6 does not keep it out of the
    // store, while the -1 of item 8 means used up: it stays out and its task is done.
    Rig older(scene(0));
    older.restart(0, {{"eitems2.i6", "-2"}, {"eitems2.i8", "-1"}});
    EXPECT_THAT(listed(older, "store"), ElementsAre(5, 6, 7));
    EXPECT_THAT(done(older), ElementsAre(8)) << "later tasks would wait for it";
}

// Three rows stand for the three looks of a button: item 5 is untouched and shows clip 70, item 6
// is held down and shows 71, and item 7 asks for level 5 and shows 72. The touch on row 2 must not
// even open the window.
TEST(Items, OnlyTheTouchedRowIsPressedAndARowAboveTheLevelSellsNothing) {
    Rig rig({{R"(begRes1="15" achbuy="shopper" achbuyn="1")",
              R"(<item nm="5"/><item nm="6" res1="10" section="9"/><item nm="7" minlvl="5"/>)"},
             {kLists, R"(<failst obj="15" st="poor"/>)"},
             lists()});
    rig.touch(10, 2);
    EXPECT_EQ(rig.stateOf(16), "");
    // The press is not released before the picture is taken, because the pressed clip exists only
    // in between. The window opens on the release.
    rig.press(52, 77);
    rig.step();
    EXPECT_THAT(rig.media.drawnImages(),
                ElementsAre(Field(&DrawnQuad::clip, 70), Field(&DrawnQuad::clip, 71), Field(&DrawnQuad::clip, 72)));
    rig.release(52, 77);
    EXPECT_EQ(rig.stateOf(16), "open");
    // The player has 15 and the item costs 10. The first purchase leaves 5, the second one fails
    // and sends "poor" to window 15. The purchase counter therefore stays at 1, and the online
    // report goes out with the level and the price of the one that succeeded.
    rig.command(Rig::kItems, "buy");
    rig.command(Rig::kItems, "buy");
    EXPECT_THAT((std::array{rig.owned(6), rig.value("res1")}), ElementsAre(1, 5));
    EXPECT_EQ(rig.stateOf(15) + rig.saved("eitems2.bc"), "poor1");
    EXPECT_THAT(rig.online, AllOf(Contains("achievement shopper 100"),
                                  Contains(StartsWith("buy_name9 id=6 exp_level=1 discount=0 coins_price=10"))));
}

// The price goes to counter 21 and the text reads it through the variable N. Both are part of the
// row template, so each row has to resolve id 21 within itself. If it looked up the scene instead,
// both rows would show the same number and not 5 and 10.
TEST(Items, ATextInARowShowsThatRowsValues) {
    Rig rig({.economy = {"", R"(<item nm="5" res1="5"/><item nm="6" res1="10"/>)"},
             .items = {R"(table="10" storeTemplate="11")"},
             .others = Rig::table(10) + R"(<obj id="11" type="estoreitem" eitems="2" price="21" w="90" h="30">
                 <obj id="21" type="counter" max="99"/>
                 <obj id="22" type="text" fn="0" w="90" h="10" txtID="50"><var nm="N" obj="21" par="val"/></obj></obj>)",
             .texts = {{50, "for N"}}});
    rig.command(Rig::kItems, "store");
    rig.step(500);
    EXPECT_THAT(rig.drawnTexts(), AllOf(HasSubstr("5@"), HasSubstr("10@")));
}

// al_mis keeps the emptied row in the list, which is what makes the second touch possible. The
// first touch uses the only item and gives 3 energy; the second finds none left, sends "shop" to
// window 15 and switches the table to the store, seen from clip 70 in both rows.
TEST(Items, UsingWhatHasRunOutLeadsToTheStore) {
    Rig rig({{"", R"(<item nm="5" begnum="1" en="3"/><item nm="6"/>)"},
             {kLists + std::string(R"(al_mis="0.4")")},
             lists()});
    rig.command(Rig::kItems, "inventory");
    rig.touch(10, 0);
    EXPECT_THAT((std::array{rig.owned(5), rig.value("energy"), rig.object(Rig::kItems).getParamInt("have_energy")}),
                ElementsAre(0, 3, 0));
    rig.touch(10, 0);
    rig.step();
    // An exit code would mean that the viewer had stopped, which the change of list in the middle
    // of a row's own touch must not cause.
    EXPECT_FALSE(rig.host.exitCode);
    EXPECT_EQ(rig.stateOf(15), "shop");
    EXPECT_THAT(rig.media.drawnImages(), AllOf(SizeIs(2), Each(Field(&DrawnQuad::clip, 70))));
}

// After the last of item 5 is used, the row of item 6 moves up under the finger. The second click
// follows after only 100 ms and must not reach it. Both values of al_mis are tried, since the
// emptied item leaves the list in one case and is sorted to the end in the other.
TEST(Items, ADoubleClickOnTheLastOfAnItemLeavesTheNextRowAlone) {
    for (const char* missing : {"0", "0.4"}) {
        Rig rig({{"", R"(<item nm="5" begnum="1" en="3"/><item nm="6" begnum="3" en="3"/>)"},
                 {formatText(R"(%s al_mis="%s")", kLists, missing)},
                 lists()});
        rig.command(Rig::kItems, "inventory");
        // Each round is two clicks, 100 ms apart, followed by a longer pause. The first round uses
        // up item 5 and leaves the three of item 6 alone. In the second round item 6 is the one
        // aimed at, and both clicks count: 3 - 2 = 1.
        for (const int left : {3, 1}) {
            for (const int pause : {100, 300}) {
                rig.click(52, 27);
                rig.step(pause);
            }
            EXPECT_THAT((std::array{rig.owned(5), rig.owned(6)}), ElementsAre(0, left)) << missing;
        }
    }
}

// The table shows three rows of 50 at a time out of the nine items that the filter lets through.
// Removing items changes the length of the list under the view, and the first visible row should
// move only if it has to.
TEST(Items, WhatIsGoneLeavesTheListAndTheRestStaysWhereThePlayerHasScrolledIt) {
    std::string items;
    for (int id = 5; id < 15; ++id)
        items += formatText(R"(<item nm="%d" begnum="1" en="3"/>)", id);
    Rig rig({{"", items},
             {kLists, R"(<customfilter customitems="5,6,7,8,9,10,11,12,13"/>)"},
             lists(R"(<obj id="10" type="table" w="100" h="150" rows="10" rShw="3" vel="900" dx="0" dy="0"/>)")});
    rig.command(Rig::kItems, "inventory");
    rig.object(Rig::kItems).setParamInt("filter", 0);
    rig.command(Rig::kItems, "custom_filter");
    // Four steps down put row 4, item 9, at the top, each with time for the scrolling to finish.
    // The click at the top row thus uses item 9, and hiding item 10 takes away the next row.
    for (int row = 0; row < 4; ++row) {
        rig.object(10).state("down");
        rig.step(300);
    }
    rig.click(52, 27);
    rig.step(300);
    rig.command(Rig::kItems, "hide_param", 10);
    rig.step();
    // Seven items are left and the top row is still 4, which now shows 11, 12 and 13. When item 5
    // goes too, six are left, and three visible rows allow 3 as the highest top row, so the view
    // has to follow.
    EXPECT_THAT(listed(rig), ElementsAre(5, 6, 7, 8, 11, 12, 13));
    EXPECT_EQ(rig.object<GTable>(10).layout().rows.first, 4);
    EXPECT_THAT(rig.media.drawnImages(), SizeIs(3));
    rig.command(Rig::kItems, "hide_param", 5);
    rig.step();
    EXPECT_EQ(rig.object<GTable>(10).layout().rows.first, 3);
}

TEST(Items, WhatWouldDoNothingIsNotTaken) {
    // The number is the count that is left: 1 means the item was kept, 0 that it was taken. An
    // item is kept if its one effect would change nothing, such as a box without contents, and
    // taken as soon as there is a second effect or something in the box. use="0" stops "use", but
    // not "use_param", which a script sends.
    const std::tuple<const char*, const char*, int> cases[] = {{R"(en="-1")", "use_param", 1},
                                                               {R"(en="-1" tm="60" dExp="50")", "use_param", 0},
                                                               {R"(num="3")", "use_param", 1},
                                                               {R"(num="3" items="8")", "use_param", 0},
                                                               {R"(use="0")", "use", 1},
                                                               {R"(use="0")", "use_param", 0},
                                                               {"", "use", 0}};
    for (const auto& [item, command, left] : cases) {
        Rig rig({{R"(maxEn="10")", R"(<item nm="8"/><item nm="7" begnum="1" )" + std::string(item) + "/>"},
                 {R"(buwnd="10")"},
                 Rig::windows({10})});
        // "use" acts on the selected item, so the window is opened first; "use_param" gets its
        // item with the command.
        rig.command(Rig::kItems, "wnd_param", 7);
        rig.command(Rig::kItems, command, 7);
        EXPECT_EQ(rig.owned(7), left) << item << ' ' << command;
    }
}

// listener_beg has object 4 told to save as the item is used, and the kill follows without a step.
// That save must contain both halves of the use: the item gone and the energy at 10 + 5 = 15. With
// only one of them, the player would lose the item for nothing or have the effect for free.
TEST(Items, AnEffectIsKeptWithTheItemThatIsUsedUp) {
    Rig rig(
        {.economy = {R"(maxEn="10")", R"(<item nm="7" begnum="1" en="5" listener_beg="4" listener_beg_st="save"/>)"}});
    rig.command(Rig::kItems, "use_param", 7);
    rig.kill();
    rig.restart();
    EXPECT_THAT((std::array{rig.owned(7), rig.value("energy")}), ElementsAre(0, 15));
}

// A kill gives no chance to save, so what is left after it was written during the 3100 ms before.
// Both sides of the purchase must be there: one item, and 15 - 10 = 5 of the money.
TEST(Items, WhatWasBoughtOutlivesAKillAMomentLater) {
    Rig rig({.economy = {R"(begRes1="15")", R"(<item nm="7" res1="10"/>)"}});
    rig.command(Rig::kItems, "buy_param", 7);
    rig.step(3100);
    rig.kill();
    rig.restart();
    EXPECT_THAT((std::array{rig.owned(7), rig.value("res1")}), ElementsAre(1, 5));
}

TEST(Items, WhatAScriptGivesOutlivesAKillAMomentLater) {
    // Each entry names the object that takes the command, the command and the saved key that must
    // change. Argument 7 serves as an amount for the first three and as an item id for the last
    // two; item 7 is also the piece of collection 50.
    const std::tuple<int, const char*, const char*> gifts[] = {{Rig::kEconomy, "res1", "ecomics1.res1"},
                                                               {Rig::kEconomy, "exp", "ecomics1.exp"},
                                                               {Rig::kEconomy, "reputation", "ecomics1.rep"},
                                                               {Rig::kEconomy, "col_item_param", "ecomics1col50"},
                                                               {Rig::kItems, "add_param", "eitems2.i7"}};
    for (const auto& [object, command, key] : gifts) {
        Rig rig({.economy = {R"(dExp="0,100" begRep="50")", R"(<item nm="7"/><collection name="50" items="7"/>)"}});
        // Lets the saves of the start go by first, so that the value read before the gift is
        // settled and a change after the kill can come only from the gift.
        rig.step(2000);
        const std::string before = rig.saved(key);
        rig.command(object, command, 7);
        rig.step(3100);
        rig.kill();
        rig.restart();
        EXPECT_NE(rig.saved(key), before) << command;
    }
}

// Item 7 can be had in three ways: bought for 5, crafted from item 5, or inside pack 6. Once the
// purchase has succeeded, the other ways must be closed and take nothing: the money stays at 20 -
// 5 = 15 and both of item 5 remain. It holds for uni="1" as well as uni="2".
TEST(Items, AnItemOfWhichThereIsOneIsPaidForOnlyOnce) {
    for (const int kind : {1, 2}) {
        Rig rig({{R"(begRes1="20")", formatText(R"(<item nm="5" begnum="2"/><item nm="6" res1="5" use_id="7" num="1"/>
                     <item nm="7" res1="5" uni="%d"><ingr id="5" inum="1"/></item>)",
                                                kind)},
                 {R"(buwnd="10" bubuy="11" cuwnd="12" cucraft="13")"},
                 Rig::windows({10, 11, 12, 13})});
        // Both windows are open on the same item before it is bought, so the purchase has to
        // disable the craft button of the other window too.
        rig.command(Rig::kItems, "show_craft_param", 7);
        rig.command(Rig::kItems, "wnd_param", 7);
        EXPECT_EQ(rig.stateOf(11) + ' ' + rig.stateOf(13), "up up");
        rig.command(Rig::kItems, "buy");
        EXPECT_EQ(rig.stateOf(11), "disable");
        rig.command(Rig::kItems, "craft_item");
        EXPECT_EQ(rig.stateOf(13), "disable");
        for (const int item : {6, 7}) {
            rig.command(Rig::kItems, "buy_param", item);
            rig.command(Rig::kItems, "wnd_param", item);
            EXPECT_EQ(rig.stateOf(11), "disable") << item;
        }
        EXPECT_THAT((std::array{rig.owned(7), rig.owned(5), rig.value("res1")}), ElementsAre(1, 2, 15)) << kind;
    }
}

// The three kinds are absent from the store for different reasons: owned and unique in two ways,
// or hidden. The window opens all the same, with buying disabled and using enabled.
TEST(Items, TheWindowOfWhatThePlayerHasOpensThoughTheStoreDoesNotOfferIt) {
    for (const char* kind : {R"(uni="1")", R"(uni="2")", R"(hidden="2")"}) {
        Rig rig({{"", formatText(R"(<item nm="7" %s/>)", kind)},
                 {R"(buwnd="10" bubuy="11" buuse="12")"},
                 Rig::windows({10, 11, 12})});
        rig.command(Rig::kItems, "add_param", 7);
        rig.object<GEItems>(Rig::kItems).selectItemById(true, 7);
        EXPECT_EQ(rig.stateOf(10) + ' ' + rig.stateOf(11) + ' ' + rig.stateOf(12), "open disable up") << kind;
        rig.command(Rig::kItems, "use");
        // Using leaves 0, or -1 for uni="2", where the mark for used up takes the place of the
        // count.
        EXPECT_LE(rig.owned(7), 0) << kind;
    }
}

// The counter for what is lacking shows 50 - 20 = 30. When 100 more comes in while the window is
// open, the counter must vanish and the button come to life without the window being opened again.
TEST(Items, AnOpenWindowSellsOnceThePlayerCanPay) {
    Rig rig({{R"(begRes1="20")", R"(<item nm="7" res1="50"/>)"},
             {R"(buwnd="10" bubuy="11" bulack="12")"},
             Rig::windows({10}) + Rig::many("button", {11}) + Rig::many("counter", {12})});
    rig.command(2, "wnd_param", 7);
    EXPECT_EQ(std::to_string(rig.shown(12)) + rig.stateOf(11), "30disable");
    rig.run("res1", 100);
    rig.step(100);
    EXPECT_TRUE(!rig.object(12).visible && rig.stateOf(11) != "disable");
}

// Selling the only one disables the button. The purchase comes from elsewhere and does not touch
// the window, which has to notice the new count by itself with the next step.
TEST(Items, AnOpenWindowTakesBackWhatThePlayerBuysAgainBesideIt) {
    Rig rig({{"", R"(<item nm="5" begnum="1" sell="1"/>)"}, {R"(suwnd="10" subuy="11")"}, Rig::windows({10, 11})});
    auto& items = rig.object<GEItems>(Rig::kItems);
    items.showSellWindow(items.findItem(5));
    rig.command(Rig::kItems, "sell");
    EXPECT_EQ(rig.stateOf(11), "disable");
    rig.command(Rig::kItems, "buy_param", 5);
    rig.step();
    EXPECT_EQ(rig.stateOf(11), "up");
}

// Incoming money refreshes an open window. If that refresh set the button or the text up anew, the
// press would be lost and the text animation would start over. The test runs for the sell window
// and the buy window, each with its own button and text.
TEST(Items, AnOpenWindowHeedsAClickDuringWhichMoneyComesIn) {
    for (const auto& [window, button, text, state] :
         {std::tuple{"suwnd", "subuy", "sutxt", "sell"}, {"buwnd", "buuse", "butxt", "use"}}) {
        Rig rig({{"", R"(<item nm="5" res1="100" begnum="2" sell="1" use="1"/>)"},
                 {formatText(R"(%s="10" %s="11" %s="12")", window, button, text)},
                 Rig::windows({10}) + Rig::many("text", {12}) +
                     formatText(R"(<obj id="11" type="button" x="100" y="100" w="50" h="50" state="up">
                         <nst obj="2" st="%s"/></obj>)",
                                state)});
        auto& items = rig.object<GEItems>(Rig::kItems);
        // Both windows are asked to show the item, but the scene names only one of them in each
        // round, so the other call has nothing to open.
        items.showSellWindow(items.findItem(5));
        items.showBuyWindow(items.findItem(5), true);
        rig.object(12).state("end");
        rig.press(110, 110);
        // A finger that is held down is seldom still. The money comes in once without a movement
        // and once after a movement of one pixel, and the press must survive both.
        for (const float trembling : {0, 1}) {
            rig.dragTo(110 + trembling, 110);
            rig.run("res1", 1);
            rig.step();
        }
        EXPECT_EQ(rig.stateOf(12), "end") << "the text begins anew";
        rig.release(111, 110);
        // Selling and using both take one of the two, so the same count proves that the click
        // arrived in either case.
        EXPECT_EQ(items.getItemCount(5), 1) << state;
    }
}

// Window 12 lies inside window 10, and button 11 is beside it in the outer one. The outer window
// shows item 5 and the pane item 6. "sell" from that button must go to the item of the sell pane,
// also the second time, after the first sale has refreshed the windows.
TEST(Items, AButtonBesideAPaneSellsTheSameItemAgain) {
    Rig rig({{"", R"(<item nm="5" res1="90" begnum="3" sell="1"/><item nm="6" begnum="3" sell="1" sres1="5"/>)"},
             {R"(buwnd="10" suwnd="12")"},
             R"(<obj id="10" type="window"><obj id="11" type="button"/><obj id="12" type="window"/></obj>)"});
    auto& items = rig.object<GEItems>(Rig::kItems);
    items.showBuyWindow(items.findItem(5), false);
    items.showSellWindow(items.findItem(6));
    for (const int left : {2, 1}) {
        rig.step();
        items.state("sell", &rig.object(11));
        EXPECT_THAT((std::array{items.getItemCount(5), items.getItemCount(6)}), ElementsAre(3, left));
    }
}

// Item 5 may be had once in all. After its use neither it nor pack 6, which holds nothing else,
// may be sold, be it from the window or by a script. Only the first purchase is paid for: 90 - 10
// = 80.
TEST(Items, WhatWasUsedUpIsNotSoldAgain) {
    Rig rig({{R"(begRes1="90")", R"(<item nm="5" uni="2" res1="10"/><item nm="6" res1="10" use_id="5" num="3"/>)"},
             {R"(buwnd="10" bubuy="11")"},
             Rig::windows({10, 11})});
    rig.command(Rig::kItems, "wnd_param", 5);
    rig.command(Rig::kItems, "buy");
    rig.command(Rig::kItems, "use_param", 5);
    for (const int item : {5, 6}) {
        rig.command(Rig::kItems, "wnd_param", item);
        EXPECT_EQ(rig.stateOf(11), "disable") << item;
        rig.command(Rig::kItems, "buy");
        rig.command(Rig::kItems, "buy_param", item);
    }
    EXPECT_EQ(rig.value("res1"), 80);
}

// The use leaves -1 as a mark. A gift must replace the mark with a true count of 1 and not add to
// it, which would give 0. The second use then sets the mark again, and the store goes on leaving
// the item out.
TEST(Items, WhatWasUsedUpAndIsGivenAgainIsThereUntilItIsUsed) {
    for (const int hidden : {0, 1, 2}) {
        Rig rig({.economy = {"", formatText(R"(<item nm="5" uni="2" begnum="1" hidden="%d"/>)", hidden)}});
        rig.command(Rig::kItems, "use_param", 5);
        rig.command(Rig::kItems, "add_param", 5);
        rig.restart();
        EXPECT_EQ(rig.owned(5), 1) << hidden;
        EXPECT_THAT(listed(rig, "inventory"), SizeIs(hidden == 1 ? 0 : 1)) << hidden;
        rig.command(Rig::kItems, "use_param", 5);
        EXPECT_EQ(rig.owned(5), -1) << hidden;
        EXPECT_THAT(listed(rig, "store"), IsEmpty()) << hidden;
    }
}

// Box 6 gives both of its contents: item 5 and item 9, which belongs to collection 50. The saved
// "0" and the state of the flyer's window show that the piece has arrived.
TEST(Items, BoxesPacksAndMultipliedPurchases) {
    Rig rig({{R"(begRes1="10")", R"(<collection name="50" items="9"/><flyer obj="10"/><item nm="5" sell="1" sres2="4"/>
                 <item nm="6" begnum="1" num="0" items="5,9"/><item nm="7" res1="10" use_id="5" num="3"/><item nm="8" begnum="1" tm="9" dPurchase="1"/>
                 <item nm="10" res1="1" use_id="77" num="3"/>)"},
             {},
             R"(<obj id="10" type="window" state="hide"/>)"});
    rig.command(Rig::kItems, "use_param", 6);
    rig.run("chest_animation");
    EXPECT_EQ(rig.saved("ecomics1col50") + rig.stateOf(10), "0inventory");
    // Item 8 doubles purchases for a while. Item 10 is a pack of an item that does not exist, so
    // it must not be paid for; if it took its 1, the remaining 9 would not pay for pack 7. That
    // pack costs 10 and gives 2 * 3 = 6 of item 5, from which one is sold for 4 of the second
    // currency.
    rig.command(Rig::kItems, "use_param", 8);
    rig.command(Rig::kItems, "buy_param", 10);
    rig.command(Rig::kItems, "buy_param", 7);
    rig.command(Rig::kItems, "wnd_param", 5);
    rig.command(Rig::kItems, "sell");
    EXPECT_THAT((std::array{rig.owned(5), rig.owned(7), rig.value("res1"), rig.value("res2")}),
                ElementsAre(1 + 6 - 1, 0, 0, 4));
}

// A pack is opened at once even if it comes out of a box: box 8 holds pack 6, which gives three of
// item 5. Pack 7 names no amount and counts as one, which makes 4.
TEST(Items, APackIsWhatItHoldsHoweverThePlayerHasComeByIt) {
    Rig rig({.economy = {"", R"(<item nm="5"/><item nm="6" use_id="5" num="3"/><item nm="7" use_id="5"/>
                 <item nm="8" begnum="1" num="0" items="6"/>)"}});
    rig.command(Rig::kItems, "use_param", 8);
    EXPECT_EQ(rig.owned(5), 3);
    rig.command(Rig::kItems, "buy_param", 7);
    EXPECT_EQ(rig.owned(5), 4) << "no amount was designed";
}

// Each item is used by another part of the economy instead of by a command: 5 removes a monster, 6
// an anomaly, and 7 is needed for a level. The tasks must hear of all three.
TEST(Items, ATaskCountsAnItemAsUsedWhereverItDoesWhatItIsFor) {
    std::string tasks;
    for (const int item : {5, 6, 7})
        tasks += formatText(R"(<task id="3%d"><subt1 useitem="%d"/></task>)", item, item);
    Rig rig({.economy = {"", R"(<item nm="5" begnum="1"/><item nm="6" begnum="1"/><item nm="7"/>
                 <monster item="5" itnum="1"/><anomaly item="6"/>
                 <loc_hid><level lsneeditem="7" lsneeditemnum="1"/></loc_hid>)"},
             .others = R"(<obj id="3" type="taskorganizer" economics="1" items="2" table="10">)" + tasks + "</obj>" +
                       Rig::table(10)});
    const auto done = [&rig] {
        rig.command(Rig::kTasks, "check_multiple");
        std::vector<int> items;
        for (const int item : {5, 6, 7}) {
            if (rig.saved(formatText("tasks3.t3%d.s", item)) == "3")
                items.push_back(item);
        }
        return items;
    };
    rig.command(Rig::kTasks, "generate");
    // The order adds one use at a time. The first "completed" comes without item 7 in hand, so
    // nothing is used and its task stays open; after the item is given, the same event completes
    // it.
    rig.run("monster_removed", 0);
    EXPECT_THAT(done(), ElementsAre(5));
    rig.run("anomaly_set_everywhere", 0);
    rig.run("anomaly_item", 0);
    rig.run("completed", 0);
    EXPECT_THAT(done(), ElementsAre(5, 6)) << "a play without the needed item";
    rig.command(Rig::kItems, "add_param", 7);
    rig.run("completed", 0);
    EXPECT_THAT(done(), ElementsAre(5, 6, 7));
}

// Items 6 and 7 can be crafted, so index 1 of the craft list is item 7. Item 6 names itself as its
// ingredient, which makes it both a listed item and a part of the other one.
TEST(Items, TheCraftWindowCraftsItsOwnItemWhateverIsListed) {
    Rig rig({{"", R"(<item nm="5" begnum="1"/><item nm="6" begnum="5"><ingr id="6" inum="1"/></item>
                     <item nm="7"><ingr id="5" inum="2"/><ingr id="6" inum="3"/></item>)"},
             {R"(cutable="10" cupercent="20" butxt="21")"},
             Rig::table(10, 0, R"(<tapst obj="2" st="ingridient_click"/>)") + Rig::many("counter", {20}) +
                 Rig::many("text", {21})});
    rig.command(Rig::kItems, "craft");
    auto& items = rig.object<GEItems>(Rig::kItems);
    items.showCraftWindow(items.getFilteredItem(1), true);
    // Each ingredient shows what is owned and what is needed. Only as much as is needed counts for
    // the percentage: 1 of 2 and 3 of 3 make 4 of 5, that is 80.
    EXPECT_EQ(rig.cells(10), "5 1/2 6 5/3");
    EXPECT_EQ(rig.shown(20), 80);
    // The touch selects item 5 for buying, as text 21 shows. Yet "craft_item" still makes item 7,
    // the one of the craft window: the purchase brings item 5 to 2, then 2 and 3 are taken,
    // leaving 0 and 2.
    rig.touch(10, 1);
    EXPECT_EQ(rig.shown(21), 5);
    rig.command(Rig::kItems, "buy");
    rig.command(Rig::kItems, "craft_item");
    EXPECT_THAT((std::array{rig.owned(5), rig.owned(6), rig.owned(7)}), ElementsAre(0, 2, 1));
}

TEST(Items, AButtonActsOnTheItemOfItsOwnWindow) {
    // Each window gets a button of its own with the next higher id, so button 11 belongs to the
    // buy window, 21 to the sell window and 31 to the craft window.
    const auto window = [](int id) {
        return formatText(R"(<obj id="%d" type="window"><obj id="%d" type="button"/></obj>)", id, id + 1);
    };
    Rig rig({{R"(begRes1="90")", R"(<item nm="5" res1="10" en="3" sell="1"/><item nm="6" begnum="3" sell="1"/>
                                    <item nm="7" hidden="2"><ingr id="5" inum="4"/></item>)"},
             {R"(buwnd="10" suwnd="20" cuwnd="30")"},
             window(10) + window(20) + window(30)});
    auto& items = rig.object<GEItems>(Rig::kItems);
    // Sends the commands as if the given button had been pressed, since the sender decides which
    // window's item is meant. All commands of one call follow each other without a step, as those
    // of one button do.
    const auto press = [&](int button, std::initializer_list<const char*> states) {
        rig.step();
        for (const char* state : states)
            items.state(state, &rig.object(button));
        return std::array{items.getItemCount(5), items.getItemCount(6), items.getItemCount(7)};
    };
    rig.command(Rig::kItems, "show_craft_param", 7);
    rig.command(Rig::kItems, "wnd_param", 5);
    // "craft_refresh" updates the craft window, which shows item 7. It must not leave that item
    // selected for the next "buy", so two presses give two of item 5 and none of item 7.
    press(11, {"buy", "craft_refresh"});
    EXPECT_THAT(press(11, {"buy", "craft_refresh"}), ElementsAre(2, 3, 0));

    items.showSellWindow(items.findItem(6));
    rig.command(Rig::kItems, "wnd_param", 5);
    EXPECT_THAT(press(11, {"use"}), ElementsAre(1, 3, 0));
    EXPECT_THAT(press(21, {"sell"}), ElementsAre(1, 2, 0));
    // The button is in the sell window, which shows item 6, but its script selects the item by
    // parameter first. That choice goes before the window's own, so the purchase adds to item 5.
    EXPECT_THAT(press(21, {"wnd_param", "buy"}), ElementsAre(2, 2, 0)) << "as its script has selected";
}

// Button 31 is in the craft window of item 7, but "buy" is meant for item 5, which was selected
// for buying. This must work with a buy pane inside the craft window and also where the items
// object names no buy window at all.
TEST(Items, AButtonBesideAPaneActsOnTheItemThatThePaneShows) {
    for (const auto& [attributes, pane] :
         {std::pair{R"(cuwnd="30" buwnd="10")", R"(<obj id="10" type="window"/>)"}, {R"(cuwnd="30")", ""}}) {
        Rig rig(
            {{R"(begRes1="90")", R"(<item nm="5" res1="10"/><item nm="7" hidden="2"><ingr id="5" inum="4"/></item>)"},
             {attributes},
             formatText(R"(<obj id="30" type="window"><obj id="31" type="button"/>%s</obj>)", pane)});
        rig.command(Rig::kItems, "show_craft_param", 7);
        rig.command(Rig::kItems, "wnd_param", 5);
        rig.step();
        rig.object(Rig::kItems).state("buy", &rig.object(31));
        auto& items = rig.object<GEItems>(Rig::kItems);
        EXPECT_THAT((std::array{items.getItemCount(5), items.getItemCount(7)}), ElementsAre(1, 0)) << attributes;
    }
}

// hidden="2" keeps item 6 out of the store. The command to show its recipe has to open the window
// regardless, and crafting from it has to work.
TEST(Items, AButtonShowsHowToMakeWhatCannotBeBought) {
    Rig rig({{"", R"(<item nm="5" begnum="1"/><item nm="6" hidden="2"><ingr id="5" inum="1"/></item>)"},
             {R"(cuwnd="10")"},
             Rig::windows({10})});
    rig.command(Rig::kItems, "show_craft_param", 6);
    EXPECT_EQ(rig.stateOf(10), "open");
    rig.command(Rig::kItems, "craft_item");
    EXPECT_EQ(rig.owned(6), 1);
}

// Item 7 is unique, so the second attempt to show it finds it owned. The "craft_item" that follows
// in the same breath was meant for 7 and must not fall back on item 6 from the window. Item 5 is
// therefore taken twice only: 9 - 2 = 7.
TEST(Items, AButtonThatMakesAnItemMakesNoOtherInItsPlace) {
    Rig rig({{"", R"(<item nm="5" begnum="9"/><item nm="6"><ingr id="5" inum="1"/></item>
                     <item nm="7" uni="1"><ingr id="5" inum="1"/></item>)"},
             {R"(cuwnd="10")"},
             Rig::windows({10})});
    for (const int item : {7, 6, 7}) {
        rig.command(Rig::kItems, "show_craft_param", item);
        rig.command(Rig::kItems, "craft_item");
    }
    EXPECT_THAT((std::array{rig.owned(5), rig.owned(6), rig.owned(7)}), ElementsAre(7, 1, 1));
    // After a step the command stands for itself again and belongs to the window, which still
    // shows item 6.
    rig.step();
    rig.command(Rig::kItems, "craft_item");
    EXPECT_EQ(rig.owned(6), 2) << "the open window still shows it";
}

// Item 5 stands for object 12 of the scene. Buying it moves the object itself into the table of
// the inventory, so its parent becomes table 10, and a restart has to restore this from the save.
TEST(Items, ABoughtObjectOrToolGoesIntoTheInventoryAndLeavesItWhenSold) {
    for (const std::string type : {"image", "tool"}) {
        Rig rig({{"", R"(<item nm="5" obj="12" sell="1"/>)"},
                 {R"(inv="11")"},
                 Rig::table(10) + R"(<obj id="11" type="inventory" table="10" vf="9000" obj="7"/>
                    <obj id="12" res="5" x="300" type=")" +
                     type + R"("/>)"});
        rig.command(Rig::kItems, "buy_param", 5);
        rig.step(2000);
        EXPECT_EQ(rig.object(12).parent(), &rig.object(10)) << type;
        rig.restart();
        EXPECT_EQ(rig.object(12).parent(), &rig.object(10)) << type;
        rig.command(Rig::kItems, "wnd_param", 5);
        rig.command(Rig::kItems, "sell");
        rig.step();
        EXPECT_THAT(rig.media.drawnImages(), IsEmpty()) << type;
        rig.restart();
        EXPECT_EQ(rig.cells(10), "") << type;
        // The inventory's "obj" parameter tells it which object a command is about, and scripts
        // set it to 7 here. The shop puts things in and takes them out without leaving its own id
        // there.
        EXPECT_EQ(rig.object(11).getParamStr("obj"), "7") << "what scripts add there";
    }
}

TEST(Items, AThingOfTheSceneIsSoldAsOftenAsItWasBoughtAndNotUsedUp) {
    // The thing is the id of the tool in the scene, and named is the id that the item refers to.
    // They are separate so that an update can rename the tool or cut the link.
    const auto scene = [](int thing, int named) {
        return Rig::Scene{.economy = {"", formatText(R"(<item nm="5" obj="%d" sell="1" sres1="30"/>)", named)},
                          .items = {R"(inv="11")"},
                          .others = Rig::table(10) + R"(<obj id="11" type="inventory" table="10" vf="9000"/>)" +
                                    formatText(R"(<obj id="%d" type="tool" inv="11" res="5" x="300"/>)", thing)};
    };
    Rig rig(scene(12, 12));
    const auto buy = [&rig](int times) {
        for (; times > 0; --times)
            rig.command(Rig::kItems, "buy_param", 5);
        rig.step(2000);
    };
    const auto moneyAfterSale = [&rig] {
        rig.command(Rig::kItems, "wnd_param", 5);
        rig.command(Rig::kItems, "sell");
        return rig.value("res1");
    };
    // Two are owned but the scene has only one tool. The first sale must leave it in the inventory
    // for the second item, and only the last sale takes it out. Each sale brings 30.
    buy(2);
    EXPECT_EQ(moneyAfterSale(), 30);
    EXPECT_EQ(rig.saved("inv11id"), "12") << "one is left";
    EXPECT_EQ(moneyAfterSale(), 60);
    EXPECT_EQ(rig.saved("inv11id"), "");

    buy(2);
    // Removing the tool uses up one of the two, so only one more sale pays: 60 + 30 = 90, and the
    // next attempt adds nothing.
    rig.object(12).state("remove");
    EXPECT_EQ(moneyAfterSale(), 90);
    EXPECT_EQ(moneyAfterSale(), 90) << "used up";
    buy(1);
    EXPECT_EQ(moneyAfterSale(), 120);
    EXPECT_EQ(moneyAfterSale(), 120);
    buy(1);
    // What was bought is held by the item's count and not by the id of the tool, so a tool that
    // comes back as 13 can still be sold.
    rig.update(scene(13, 13));
    EXPECT_EQ(moneyAfterSale(), 150) << "the thing was made anew";
    buy(1);
    // With -1 the item names no tool any more. The sale must still pay and must also take out the
    // tool that the inventory kept from before.
    rig.update(scene(13, -1));
    EXPECT_EQ(moneyAfterSale(), 180);
    EXPECT_EQ(rig.saved("inv11id"), "") << "the item no longer names it";
}

// Items 5 and 6 both refer to tool 12, so the tool may leave only when neither is owned. After the
// first is gone the inventory must still hold "12", after the second nothing.
TEST(Items, AThingOfTheSceneThatItemsShareLeavesWithTheLastOfThem) {
    const auto scene = [](int five, int six) {
        return Rig::Scene{
            .economy = {"",
                        formatText(R"(<item nm="5" obj="%d" sell="1"/><item nm="6" obj="%d" sell="1"/>)", five, six)},
            .items = {R"(inv="11")"},
            .others = Rig::table(10) + R"(<obj id="11" type="inventory" table="10" vf="9000"/>
                              <obj id="12" type="tool" inv="11" res="5" x="300"/>)"};
    };
    // An update may also have moved it from one to the other.
    for (const int updated : {12, -1}) {
        for (const char* way : {"sell", "use", "use_param"}) {
            const bool isUsed = way != std::string("sell");
            Rig rig(scene(12, 12));
            rig.command(Rig::kItems, "buy_param", 5);
            rig.update(scene(updated, 12));
            rig.command(Rig::kItems, "buy_param", 6);
            rig.step(2000);
            for (const char* held : {"12", ""}) {
                if (isUsed) {
                    // A tool that is used up reports this itself. In the "use_param" case a script
                    // reports the same use as well, and together they must count as one.
                    rig.object(12).state("remove");
                    if (way == std::string("use_param"))
                        rig.command(Rig::kItems, way, rig.owned(6) > 0 ? 6 : 5);
                } else {
                    // Sells item 5 as long as it is owned and then 6, which gives the order that
                    // the last check relies on.
                    rig.command(Rig::kItems, "wnd_param", rig.owned(5) > 0 ? 5 : 6);
                    rig.command(Rig::kItems, way);
                }
                rig.step(2000);
                EXPECT_EQ(rig.saved("inv11id"), held) << updated << way;
                EXPECT_EQ(rig.owned(5) + rig.owned(6), *held ? 1 : 0);
                // When item 5 has lost its link, the tool belongs to item 6. Using it takes away 6
                // and leaves 5, whereas a sale takes the item that was chosen, here 5.
                if (updated < 0 && *held) {
                    EXPECT_EQ(rig.owned(5), isUsed ? 1 : 0) << "a used thing was that of the item that names it";
                }
            }
        }
    }
}

// The four items take different ways: 8 is owned from the start, 5 comes twice out of pack 6, and
// 7 is crafted from both of these.
TEST(Items, AThingOfTheSceneThatComesInAPackOrIsCraftedIsInTheInventoryUntilItIsMadeIntoAnother) {
    Rig rig(
        {.economy = {"", R"(<item nm="5" obj="12"/><item nm="6" use_id="5" num="2"/><item nm="8" obj="14" begnum="1"/>
                 <item nm="7" obj="13"><ingr id="5" inum="2"/></item>)"},
         .items = {R"(inv="11")"},
         .others = Rig::table(10) + R"(<obj id="11" type="inventory" table="10" vf="9000"/>
                 <obj id="12" type="tool" res="5" x="300" vis="0"/><obj id="13" type="tool" res="5" x="300" vis="0"/>
                 <obj id="14" type="tool" inv="11" res="5" x="300"/>
                 <obj id="3" type="taskorganizer" economics="1" items="2" table="10"><task id="30"><subt1 useitem="7"/></task></obj>)"});
    // Waits for the things to finish flying into the inventory before it reads the saved ids.
    const auto bag = [&rig] {
        rig.step(2000);
        return rig.saved("inv11id");
    };
    rig.command(Rig::kTasks, "generate");
    EXPECT_EQ(bag(), "") << "what he begins with lies in the scene";
    rig.command(Rig::kItems, "buy_param", 6);
    EXPECT_EQ(bag(), "12");
    // Crafting takes both of item 5, so tool 12 has to leave as tool 13 arrives.
    rig.command(Rig::kItems, "show_craft_param", 7);
    rig.command(Rig::kItems, "craft_item");
    EXPECT_EQ(bag(), "13");
    rig.object(13).state("remove");
    EXPECT_EQ(bag(), "");
    rig.command(Rig::kTasks, "check");
    EXPECT_EQ(rig.saved("tasks3.t30.s"), "3") << "it was used";
}

TEST(Items, AThingOfTheSceneThatWasUsedUpIsNoLongerHadAndTheNextOneTakesItsPlace) {
    // One way to get the item, with what is expected after the tool was used once. An
    // ownedAfterUse of -1 is the mark for used up, with which the store no longer offers the item.
    struct Kind {
        const char* way;
        int uniqueness, had, ownedAfterUse;
        const char* bagAfterUse;
        std::vector<int> soldAfterUse;
    };
    // With two of an item, the next one takes the place of the used one, so the tool is in the
    // inventory again. With one, the inventory is empty. uni="2" can be had only once in all, so
    // it also leaves the store.
    const Kind kKinds[] = {{"buy_param", 0, 2, 1, "12", {5}}, {"buy_param", 0, 1, 0, "", {5}},
                           {"buy_param", 1, 1, 0, "", {5}},   {"buy_param", 2, 1, -1, "", {}},
                           {"add_param", 0, 2, 1, "12", {5}}, {"add_param", 1, 1, 0, "", {5}}};
    // The window may hear of it only once the thing has begun anew.
    for (int round = 0; round < 2 * std::ssize(kKinds); ++round) {
        const Kind& kind = kKinds[round / 2];
        Rig rig({.economy = {"", formatText(R"(<item nm="5" obj="12" uni="%d"/>)", kind.uniqueness)},
                 .items = {R"(inv="11")"},
                 .others = Rig::table(10) + R"(<obj id="11" type="inventory" table="10" vf="9000"/>
                     <obj id="12" type="tool" inv="11" res="5" x="300"/>
                     <obj id="3" type="taskorganizer" economics="1" items="2" table="10"><task id="30" inv_before="5"/></obj>)"});
        for (int times = 0; times < kind.had; ++times)
            rig.command(Rig::kItems, kind.way, 5);
        // What was found is put there by a script.
        if (rig.saved("inv11id").empty())
            rig.object(12).state("forced_add");
        rig.step(2000);
        rig.object(12).state("remove");
        // Every kind is tried twice, and the second time with a restart right after the removal,
        // when the items object has had no step in which to notice it.
        if (round % 2 == 1)
            rig.restart();
        rig.step(2000);
        EXPECT_EQ(rig.owned(5), kind.ownedAfterUse);
        EXPECT_EQ(rig.saved("inv11id"), kind.bagAfterUse);
        EXPECT_EQ(listed(rig, "store"), kind.soldAfterUse);
        rig.command(Rig::kTasks, "generate");
        // The task depends on whether the item was had before. A -1 satisfies it just as an owned
        // one does; only a plain 0 does not.
        EXPECT_EQ(rig.saved("tasks3.t30.s") == "1", kind.ownedAfterUse != 0) << "what was had once counts as had";
    }
}

// The items object is on one screen, and the inventory and the tool are on the other. The use
// happens while the shop is away, yet the count must fall from 2 to 1 and the next tool must
// appear there.
TEST(Items, AThingOfTheSceneIsFollowedByTheNextOneAlsoWhereTheShopIsNot) {
    Rig rig({.economy = {"", R"(<item nm="5" obj="12"/><loc_hid><level lsneeditem="5" lsneeditemnum="1"/></loc_hid>)"},
             .items = {R"(inv="11")"},
             .elsewhere = Rig::table(10) + R"(<obj id="11" type="inventory" table="10" vf="9000"/>
                 <obj id="12" type="tool" inv="11" res="5" x="300"/>)"});
    for (int times = 0; times < 2; ++times)
        rig.command(Rig::kItems, "buy_param", 5);
    rig.engine().navigation.nextScreenId = Rig::kOtherScreenId;
    rig.arrive();
    rig.object(12).state("remove");
    rig.step(2000);
    EXPECT_EQ(rig.saved("inv11id"), "12");
    EXPECT_EQ(rig.owned(5), 1);
    // Finishing the level takes the needed item 5. As it was the last, its tool has to leave the
    // inventory as well.
    rig.run("completed", 0);
    EXPECT_EQ(rig.saved("inv11id"), "") << "a play has taken the last";
}

TEST(Items, AnUpdateHandsOutTheNewThingsOfTheSceneOfWhatWasBought) {
    // Item 5 is bought and item 6 only given. The scene has tools 12 to 15 throughout, while an
    // update changes which of them the items name.
    const auto scene = [](int bought, int won) {
        std::string things;
        for (int thing = 12; thing < 16; ++thing)
            things += formatText(R"(<obj id="%d" type="tool" inv="11" res="5" x="300"/>)", thing);
        return Rig::Scene{.economy = {"", formatText(R"(<item nm="5" obj="%d"/><item nm="6" obj="%d"/>)", bought, won)},
                          .items = {R"(inv="11")"},
                          .others =
                              Rig::table(10) + R"(<obj id="11" type="inventory" table="10" vf="9000"/>)" + things};
    };
    Rig rig(scene(-1, -1));
    rig.command(Rig::kItems, "buy_param", 5);
    rig.command(Rig::kItems, "add_param", 6);
    // When item 5 first names a tool, the player gets it, since he paid before the tool was
    // linked. The tool of item 6, one id higher, is not handed out. A value of -2 names none and
    // changes nothing; a new id of 14 replaces 12 instead of adding to it.
    for (const auto& [thing, held] : {std::pair{12, "12"}, {-2, "12"}, {14, "14"}, {-2, "14"}}) {
        rig.update(scene(thing, thing + 1));
        rig.step(2000);
        EXPECT_EQ(rig.saved("inv11id"), held) << thing;
    }
    rig.object(14).state("remove");
    rig.step();
    EXPECT_EQ(rig.owned(5), 0);
}

// The tool's own script sends "add_param" when it is added, and param="5" points it at the same
// item. Two purchases must therefore remain 2. In the same way, a removal together with
// "use_param" takes one and not two.
TEST(Items, AThingThatIsBoughtOrUsedCountsOnceThoughAScriptTellsTheShopToo) {
    Rig rig({.economy = {"", R"(<item nm="5" obj="12"/>)"},
             .items = {R"(inv="11" param="5")"},
             .others = Rig::table(10) + R"(<obj id="11" type="inventory" table="10" vf="9000"/>
                 <obj id="12" type="tool" inv="11" res="5" x="300"><add obj="2" st="add_param"/></obj>)"});
    for (int times = 0; times < 2; ++times)
        rig.command(Rig::kItems, "buy_param", 5);
    rig.step(2000);
    EXPECT_EQ(rig.owned(5), 2);
    rig.object(12).state("remove");
    rig.command(Rig::kItems, "use_param");
    rig.step(2000);
    EXPECT_EQ(rig.owned(5), 1);
}

// "extract" takes the tool out of the inventory and puts it into the scene, where it has yet to be
// used. Until then it still counts as owned.
TEST(Items, AThingThatStaysInTheSceneIsStillHadUntilTheNextOneTakesItsPlace) {
    for (const int bought : {1, 2}) {
        Rig rig({.economy = {"", R"(<item nm="5" obj="12"/>)"},
                 .items = {R"(inv="11")"},
                 .others = Rig::table(10) + R"(<obj id="11" type="inventory" table="10" vf="9000"/>
                     <obj id="12" type="tool" inv="11" res="5" x="300" vis="0"/>)"});
        for (int times = 0; times < bought; ++times)
            rig.command(Rig::kItems, "buy_param", 5);
        rig.step(2000);
        rig.object(11).setParam("obj", "12");
        rig.object(11).state("extract");
        rig.step();
        EXPECT_EQ(rig.owned(5), bought);
        // After the restart the count is 1 in both cases. Of two, the one that was taken out has
        // given way to the next, which is back in the inventory; of one, it still counts and the
        // inventory is empty.
        rig.restart();
        rig.step(2000);
        EXPECT_EQ(rig.owned(5), 1);
        EXPECT_EQ(rig.saved("inv11id"), bought > 1 ? "12" : "");
    }
}

// Both players share the one tool object of the scene, and both have taken it out. Ann's use of it
// must lower her count only, and Bob must find his own still at 1 although the object was last
// seen as removed.
TEST(Items, AThingThatStaysInTheSceneIsStillHadAfterAnotherPlayerHasUsedUpHis) {
    Rig rig({.economy = {"", R"(<item nm="5" obj="12"/>)"},
             .items = {R"(inv="11")"},
             .others = Rig::table(10) + R"(<obj id="11" type="inventory" table="10" vf="9000"/>
                 <obj id="12" type="tool" inv="11" res="5" x="300" vis="0"/>)"});
    for (const char* player : {"Bob", "Ann"}) {
        rig.options().addPlayer(player);
        rig.step();
        rig.command(Rig::kItems, "buy_param", 5);
        rig.step(2000);
        rig.object(11).setParam("obj", "12");
        rig.object(11).state("extract");
        rig.step();
    }
    rig.object(12).state("remove");
    rig.object(12).visible = false;
    rig.step();
    EXPECT_EQ(rig.owned(5), 0);
    rig.options().addPlayer("Bob");
    rig.step();
    EXPECT_EQ(rig.owned(5), 1);
}

// A row needs both gift_t="2" and a count, so item 6, with none, and item 7, which is no such
// gift, are left out. The second part of a cell is the digit for the count: 2 shows as 2, while 9
// shows as 3.
TEST(Items, TheVipTableGetsThePaidGiftsThatAreOwned) {
    Rig rig({{"", R"(<item nm="5" gift_t="2" begnum="2"/><item nm="6" gift_t="2"/><item nm="7" begnum="1"/>
                     <item nm="8" gift_t="2" begnum="9"/>)"},
             {R"(vipTable="10" resdigits="90")"},
             Rig::table(10)});
    rig.command(Rig::kItems, "fill_vip");
    EXPECT_EQ(rig.cells(10), "5+90.2 8+90.3");
}

TEST(Collectables, ReachTheirTargetWhenFlushedAndSurviveARestart) {
    std::string scene =
        Rig::table(10) + Rig::windows({11}) +
        R"(<obj id="12" type="collection" table="10" showall="1" numobj="2"><nstOk obj="11" st="all"/></obj>)";
    // The picture of each thing is given the same number as its id, so the cells of the table can
    // be read as ids.
    for (const int id : {21, 22, 23})
        scene += formatText(R"(<obj id="%d" type="window" code="12" col="12" res="%d"/>)", id, id);
    Rig rig({.others = scene});
    // The return value tells whether the find was new: 1 for the first report and 0 for a repeat,
    // which must not count towards the target.
    EXPECT_EQ(rig.object(12).say(&rig.object(23), ICollection::kFound, 0), 1);
    EXPECT_EQ(rig.object(12).say(&rig.object(23), ICollection::kFound, 0), 0);
    // A pause may be the last that the game hears.
    rig.game().onPause();
    rig.kill();
    rig.restart();
    // showall lists the missing things too. The found 23 comes first and 21 and 22 follow.
    EXPECT_EQ(rig.cells(10), "23 21 22");
    rig.object(12).say(&rig.object(22), ICollection::kFound, 0);
    // The second find meets numobj="2", but the target hears of it only with "flush". Until then
    // window 11 keeps an empty state.
    EXPECT_EQ(rig.stateOf(11), "");
    // "session" covers what was found since the restart, so 23 is no longer among the cells, while
    // "all" brings it back.
    for (const auto& [state, listed] : {std::pair{"session", "22 21"}, {"all", "23 21 22"}}) {
        rig.command(12, state);
        EXPECT_EQ(rig.cells(10), listed) << state;
    }
    rig.command(12, "flush");
    EXPECT_EQ(rig.stateOf(11), "all");
    rig.restart();
    rig.step(100);
    EXPECT_EQ(rig.stateOf(11), "all") << "after a restart, which the window has forgotten";

    // One that has never started.
    auto& late = rig.engine().create<GCollection>(rig.object(12).params().copy());
    late.state("flush");
    EXPECT_EQ(rig.saved("col12id"), "23, 22");
}

TEST(Collectables, FollowAnUpdateThatAsksForFewerAndHasOtherPictures) {
    const auto scene = [](int wanted) {
        return Rig::Scene{.others = Rig::table(10) + Rig::windows({11}) +
                                    formatText(R"(<obj id="12" type="collection" table="10" numobj="%d">
            <nstOk obj="11" st="all"/></obj><obj id="21" type="window" code="12" col="12" res="5"/>)",
                                               wanted)};
    };
    Rig rig(scene(2));
    rig.object(12).say(&rig.object(21), ICollection::kFound, 0);
    rig.command(12, "flush");
    constexpr const char* kDeleted = "999";
    // Stands for a picture that was saved once and is gone from the new version. The table must
    // show the present picture 5 of thing 21 instead.
    rig.options().setPlayerStr("col12res", kDeleted);
    // One thing was found where two were wanted. The update asks for one, so the goal is met
    // without another find.
    rig.update(scene(1));
    EXPECT_EQ(rig.cells(10), "5");
    rig.step(100);
    EXPECT_EQ(rig.stateOf(11), "all");
}

TEST(Collectables, PayForEachGoalOfAScriptButOnceThoughAnUpdateAsksForMore) {
    // Reaching the goal puts the machine into "won", which raises counter 30 by one and moves to
    // another screen. The counter thus tells how often the goal was paid for.
    const auto scene = [](int wanted) {
        return Rig::Scene{.others = formatText(R"(<obj id="30" type="counter" max="9" level="coins"/>
            <obj id="31" type="machine"><st id="idle"/><st id="won"><set obj="30" st="inc"/><init scr="%d"/></st></obj>
            <obj id="12" type="collection" numobj="%d"><nstOk obj="31" st="won"/></obj>)",
                                               Rig::kOtherScreenId, wanted) +
                                    R"(<obj id="21" type="window" code="12" col="12"/>
            <obj id="22" type="window" code="12" col="12"/><obj id="23" type="window" code="12" col="12"/>)"};
    };
    Rig rig(scene(1));
    // Finds one thing, reports it and follows the change of screen, then gives the value of the
    // counter. The move to the other screen is expected each time, also when nothing is paid.
    const auto find = [&rig](int id) {
        rig.object(12).say(&rig.object(id), ICollection::kFound, 0);
        rig.command(12, "flush");
        rig.arrive();
        EXPECT_EQ(rig.screenId(), Rig::kOtherScreenId) << id;
        return rig.object(30).getParam("val");
    };
    EXPECT_EQ(find(21), "1");
    // The goal of one was already paid, so reaching the raised goal of two leaves the counter at
    // 1. A goal that a script sets with giveParam is a new one: the visits before it is met pay
    // nothing, and the third find brings the counter to 2.
    rig.update(scene(2));
    EXPECT_EQ(find(22), "1");
    rig.object(12).giveParam("numobj", "3");
    for (int visits = 0; visits < 3; ++visits)
        rig.revisit();
    EXPECT_EQ(find(23), "2");
}

// The player changes without a frame in between, and the pause then saves at once. What the first
// player found must by then no longer be written under the second, whose own find of the same
// thing must still count as new.
TEST(Collectables, AreNotStoredForThePlayerWhoComesNext) {
    Rig rig({.others = Rig::table(10) + R"(<obj id="12" type="collection" table="10"/>
        <obj id="21" type="window" code="12" col="12" res="5"/>)"});
    rig.options().addPlayer("one");
    EXPECT_EQ(rig.object(12).say(&rig.object(21), ICollection::kFound, 0), 1);
    rig.options().addPlayer("two");
    rig.game().onPause();
    EXPECT_EQ(rig.cells(10), "");
    EXPECT_EQ(rig.object(12).say(&rig.object(21), ICollection::kFound, 0), 1);
    rig.command(12, "flush");
    rig.game().onResume(false);
    for (const auto& [player, found] : {std::pair{"one", "5"}, {"two", "5"}}) {
        rig.options().addPlayer(player);
        rig.frame(0);
        EXPECT_EQ(rig.cells(10), found);
    }
}

// The collection lives on the global screen and stays while the table comes and goes with the
// local one. It has to fill the table at the find, at each new visit, after a restart, and anew
// for another player.
TEST(Collectables, AreListedThoughTheirCollectionIsOnAGlobalScreen) {
    Rig rig({.others = Rig::table(10) + R"(<obj id="21" type="window" code="12" col="12" res="5"/>)",
             .global = R"(<obj id="12" type="collection" table="10"/>)"});
    rig.options().addPlayer("one");
    rig.command(12, "session");
    rig.object(12).say(&rig.object(21), ICollection::kFound, 0);
    EXPECT_EQ(rig.cells(10), "5") << "at once";
    rig.revisit();
    EXPECT_EQ(rig.cells(10), "5") << "at the next visit";
    rig.restart();
    EXPECT_EQ(rig.cells(10), "5") << "after a restart";
    rig.options().addPlayer("two");
    rig.frame(0);
    EXPECT_EQ(rig.cells(10), "") << "for the next player";
}

// Ties several parts together: the location sets up a hidden object game, its things belong to a
// collection, and the end of the game flushes the collection and completes the location.
TEST(Collectables, AreFoundInTheHiddenObjectGameThatALocationSetsUp) {
    std::string scene = Rig::windows({11}) + R"(<obj id="10" type="table" y="500" w="400" h="50" cols="4" cShw="4"/>
        <obj id="12" type="collection" numobj="2"><nstOk obj="11" st="all"/></obj>)";
    for (const int id : {21, 22})
        scene += formatText(R"(<obj id="%d" type="hidobj" lst="13" col="12" res="5" txtID="5" x="%d" y="99"/>)", id,
                            id * 20);
    scene += R"(<obj id="13" type="hidlst" table="10" num="1" vf="9000" game_id="attic">
        <nstOk obj="12" st="flush"/><nstOk obj="1" st="completed"/></obj>)";
    Rig rig(
        {{"",
          R"(<loc_hid hdn="13"><level lres1="7" hdn_num="2" hdn_num_max="2" hdn_kind="1" hdn_tmGm="60000"/></loc_hid>)"},
         {},
         scene});
    rig.run("play", 0);
    rig.revisit();
    // The reward of 7 must come only after both things are found, so it is checked for 0 before
    // each click. The level's hdn_num of 2 has to win over the num="1" of the list.
    for (const int id : {21, 22}) {
        EXPECT_EQ(rig.value("res1"), 0);
        rig.step(1000);
        rig.click(rig.object(id).x, rig.object(id).y);
        rig.step(1000);
    }
    EXPECT_EQ(rig.value("res1"), 7);
    EXPECT_EQ(rig.stateOf(11) + rig.saved("col12id"), "all21, 22");
    // The logged time must not be 0, which shows that the length of the play was measured.
    EXPECT_THAT(rig.online, Contains(AllOf(StartsWith("loc_0_success"), Not(EndsWith("time_log=0")))));
}

// Stands in for the market. It answers nothing by itself: requests are written into a shared list
// of strings, and the handler is passed out so that a test can give the market's answers when it
// wants to.
class FakeBilling : public BillingService {
public:
    // Both arguments are references to what the fixture holds, the first even to its pointer, so
    // the fixture sees the handler as soon as start() has stored it. They must outlive the
    // service.
    FakeBilling(OBillingHandler*& handler, std::vector<std::string>& calls) : m_handler(handler), m_calls(calls) {}

    void start(OBillingHandler& handler, bool) override { m_handler = &handler; }
    void update(int) override {}
    // Records the first id only; at() throws if the list is empty.
    void requestProductsInfo(const std::vector<std::string>& ids) override { m_calls.push_back("info " + ids.at(0)); }
    // Nothing is due here, so the tests ask for each restore themselves.
    bool isRestoreDue() override { return false; }
    void restore() override { m_calls.emplace_back("restore"); }
    void consume(const std::string& id) override { m_calls.push_back("consume " + id); }
    void consumePurchases() override {}
    void showMarket() override {}

private:
    OBillingHandler*& m_handler;
    std::vector<std::string>& m_calls;
};

// Gives each test a running store with two products: "gems" is consumable and worth 50 in the
// wallet, "pack" lasts and is worth 7. The constructor's body builds the store by hand after the
// rig has loaded the rest of the scene.
class Store : public Test {
protected:
    /// Adds the store late, so that the billing service is there first.
    Store() {
        // Has to be registered before the store is created. The creator keeps this, so the service
        // writes into the handler and the online list of the same fixture.
        rig.engine().services.registerService<BillingRegistry>().creators["ios"] = [this](const GData&) {
            return std::make_unique<FakeBilling>(handler, rig.online);
        };
        const auto params = std::make_shared<GData>();
        EXPECT_TRUE(params->loadFromString(
            R"(<obj id="9" wallet="12"><resSucc obj="10" st="restored"/><resErr obj="10" st="lost"/>
            <inapp id="gems" id_ios="com.gems" consumable="1"/><inapp id="pack" id_ios="com.pack"/></obj>)"));
        // The order matters: the store is created from its parameters, joins the stage, is told
        // that it is loaded, and then gets one step before a test uses it.
        store = rig.engine().factory.Create("store", rig.engine(), params)->as<IStore>();
        rig.object(Rig::kStageId).addChild(*store);
        store->onLoaded();
        rig.step();
    }

    Rig rig{
        {.others =
             Rig::windows({10, 11}) + Rig::many("text", {20}) +
             R"(<obj id="12" type="wallet" economics="1"><inapp id="gems" res2="50"/><inapp id="pack" res2="7"/></obj>
                          <obj id="13" type="errormanager"><error src="9" errcode="3" text="7" textobj="20"/><error src="9" obj="11" st="sorry"/></obj>
                          <obj id="14" type="machine"><st id="idle"/><st id="give"><set obj="4" par="p.sword" val="1"/></st></obj>)"}};
    // Null until the fake service is started by the store.
    OBillingHandler* handler = nullptr;
    IStore* store = nullptr;
};

TEST_F(Store, CreditsAPurchaseOnceAndNothingElse) {
    handler->OnLoadedInfo("com.gems", {"$2", "USD", 2});
    // In this setup buy() alone already credits the purchase, as the tests below rely on. The
    // report from the market that follows is thus a repeat and must add nothing, so the value
    // stays at 50.
    store->buy("gems", {10, "bought"}, {10, "failed"});
    handler->OnPurchased("com.gems");
    // The store does not know this product, so neither a purchase nor a restore of it may change
    // the wallet or the state of window 10.
    handler->OnPurchased("com.other");
    handler->OnRestored("com.other");
    EXPECT_EQ(rig.value("res2"), 50);
    EXPECT_EQ(rig.stateOf(10), "bought");
    EXPECT_THAT(rig.online,
                IsSupersetOf({"info com.gems", "consume com.gems",
                              "viewer_purchase_ok id=purchase_gems price=2.00 currency=USD t_log_ses=0 paycount=1"}));
    // An unknown product fails at once through the second target. The store then rests: it is
    // still in cooldown after 900 ms and ready again 200 ms later.
    store->buy("nothing", {10, "bought"}, {10, "failed"});
    EXPECT_EQ(rig.stateOf(10), "failed");
    rig.step(900);
    EXPECT_EQ(store->getStateName(), "cooldown");
    rig.step(200);
    EXPECT_EQ(store->getStateName(), "inactive");
}

// The purchase triggers a script that sets a player value. The file is read straight after buy(),
// without a step, so the save must happen within the call and after the script has run.
TEST_F(Store, WhatAPurchaseHandsOutIsOnTheDiskAtOnce) {
    store->buy("gems", {14, "give"}, {10, "failed"});
    GData saved;
    ASSERT_TRUE(saved.load(rig.host.folder / GOptions::kFile, true));
    EXPECT_EQ(saved.getValue("p0.sword"), "1");
}

// Consuming tells the market that the goods were delivered. If this came before the save, a kill
// would lose what was paid for, so while the disk is full the player has his 50 but the market is
// not told.
TEST_F(Store, TheMarketKeepsAPurchaseUntilItIsOnTheDisk) {
    {
        const test::FullDisk full;
        store->buy("gems", {10, "bought"}, {10, "failed"});
        rig.step();
        EXPECT_EQ(rig.value("res2"), 50);
        EXPECT_THAT(rig.online, Not(Contains("consume com.gems")));
    }
    // The disk has room again once the block ends. The store must try the save again by itself
    // within this time and consume only then.
    rig.step(6000);
    rig.step();
    EXPECT_THAT(rig.online, Contains("consume com.gems"));
}

TEST_F(Store, ARestoreEndsInItsGroupOrInTheMappedError) {
    store->restore();
    EXPECT_TRUE(store->purchaseInProgress());
    handler->OnRestored("com.gems");
    // A restore without a product marks the end of the list. Only then is the success target sent.
    handler->OnRestored(std::nullopt);
    EXPECT_EQ(rig.stateOf(10), "restored");
    EXPECT_EQ(rig.value("res2"), 50);
    store->restore();
    // Two entries of the error manager match: the one for code 3 shows text 7, and the one without
    // a code sends "sorry" to window 11. The store's own error target gets "lost".
    handler->OnError(std::nullopt, "offline", 3);
    EXPECT_EQ(rig.stateOf(10) + rig.stateOf(11), "lostsorry");
    EXPECT_EQ(rig.shown(20), 7);
    EXPECT_FALSE(store->purchaseInProgress());
}

TEST_F(Store, ARestoreGivesOnlyWhatIsMissing) {
    const auto restore = [this](const char* marketId) {
        store->restore();
        handler->OnRestored(marketId);
        handler->OnRestored(std::nullopt);
        return rig.value("res2");
    };
    // The first of each was paid for in a game that was killed before it heard of that.
    EXPECT_EQ(restore("com.pack"), 7);
    EXPECT_EQ(restore("com.pack"), 7);
    // "gems" is consumable, so each restored one is a purchase of its own that was not delivered
    // yet: 7 + 50 = 57 and then 107.
    EXPECT_EQ(restore("com.gems"), 57);
    EXPECT_EQ(restore("com.gems"), 107);
    // A purchase is credited even if the product was credited before, 7 each time. The restore
    // that follows must see all of them as delivered and add nothing to 121.
    for (const int gems : {114, 121}) {
        store->buy("pack", {10, "bought"}, {10, "failed"});
        EXPECT_EQ(rig.value("res2"), gems);
    }
    EXPECT_EQ(restore("com.pack"), 121);
}

TEST_F(Store, APurchaseThatLastsIsCreditedOnceToEachPlayerOnAllHisDevices) {
    store->buy("pack", {10, "bought"}, {10, "failed"});
    // The copy is taken before the player is deleted and plays the part of another device that
    // still has the old game.
    const GDataPtr otherDevice = rig.options().getPlayerGroup().copy();
    rig.options().deletePlayer(rig.options().currentPlayer(), true);
    rig.step();
    rig.revisit();
    EXPECT_EQ(rig.value("res2"), 0);
    store->restore();
    handler->OnRestored("com.pack");
    handler->OnRestored(std::nullopt);
    EXPECT_EQ(rig.value("res2"), 7) << "in a new game";
    // Both games hold the same lasting purchase, one from buying and one from restoring. The join
    // must recognise it as one, giving 7 and not 14.
    BoughtCurrencies::join(rig.options().getPlayerGroup(), *otherDevice);
    rig.step();
    EXPECT_EQ(rig.value("res2"), 7) << "after the two games have met";
}

// The counterpart for a consumable: the purchases before and after the new game are two different
// ones, although they are the same product. The join must add them, 50 + 50, and not take the
// second for a copy of the first.
TEST_F(Store, WhatIsBoughtRightAfterANewGameComesOnTopOfWhatWasBoughtBefore) {
    store->buy("gems", {10, "bought"}, {10, "failed"});
    const int bought = rig.value("res2");
    const GDataPtr saved = rig.options().getPlayerGroup().copy();
    rig.options().deletePlayer(rig.options().currentPlayer(), true);
    rig.step();
    rig.revisit();
    store->buy("gems", {10, "bought"}, {10, "failed"});
    BoughtCurrencies::join(rig.options().getPlayerGroup(), *saved);
    rig.step();
    EXPECT_EQ(rig.value("res2"), 2 * bought);
}

TEST(SalesManager, FiresTheEventsThatFit) {
    // Pairs the conditions of an event with how often it fires in three checks. Without conditions
    // it fires once, with ev_repeat each time, and a minimum gap between events brings that back
    // to one. The other rows have one condition each that the fresh player meets or fails, such as
    // level 1 against "2" or "1,5".
    const std::pair<const char*, int> cases[] = {{"", 1},
                                                 {R"(ev_repeat="1")", 3},
                                                 {R"(ev_repeat="1" ev_ev_min="5")", 1},
                                                 {R"(ev_inst_min="5")", 0},
                                                 {R"(ev_purch_max="5")", 0},
                                                 {R"(ev_before="9")", 0},
                                                 {R"(ev_opt="ecomics1.level" ev_lev="2")", 0},
                                                 {R"(ev_opt="ecomics1.level" ev_levs="1,5")", 1},
                                                 {R"(ev_date="1" ev_month="5" ev_day="15")", 1},
                                                 {R"(ev_date="2" ev_month="5" ev_day="15" ev_year="2020")", 0}};
    for (const auto& [conditions, times] : cases) {
        // The second group does not apply, and has an event of the same id.
        Rig rig({.others = Rig::windows({10}) + R"(<obj id="11" type="salesmanager"><users_group t_last_buy_max="99999">
            <event ev_id="1" ev_obj="10" ev_st="offer" )" +
                           conditions + R"(/></users_group>
            <users_group><event ev_id="1" ev_obj="10" ev_st="offer"/></users_group></obj>)"});
        for (int check = 0; check < 3; ++check)
            rig.command(11, "check");
        EXPECT_EQ(rig.object(10).getParamInt("times"), times) << conditions;
    }
}

// The same event is in two groups that both apply. One check may fire it only once, so two checks
// give 2 with ev_repeat and not 4. Without it, the event of the second group counts as the same
// one and the total stays at 1.
TEST(SalesManager, AnEventOfTwoGroupsComesOnceWithACheck) {
    for (const auto& [repeats, times] : {std::pair{0, 1}, {1, 2}}) {
        const std::string group = formatText(
            R"(<users_group t_last_buy_max="99999"><event ev_id="1" ev_obj="10" ev_st="offer" ev_repeat="%d"/></users_group>)",
            repeats);
        Rig rig({.others = Rig::windows({10}) + R"(<obj id="11" type="salesmanager">)" + group + group + "</obj>"});
        for (int check = 0; check < 2; ++check)
            rig.command(11, "check");
        EXPECT_EQ(rig.object(10).getParamInt("times"), times) << repeats;
    }
}

// The purchase date is set to the present and the clock is then turned back, so the last purchase
// lies in the future. The time since then is negative, and the group must still apply for the
// event to fire a second time.
TEST(SalesManager, GoesOnWhenTheClockIsSetBack) {
    Rig rig({.others = Rig::windows({10}) + R"(<obj id="11" type="salesmanager"><users_group t_last_buy_max="99999">
        <event ev_id="1" ev_obj="10" ev_st="offer" ev_repeat="1"/></users_group></obj>)"});
    for (const int times : {1, 2}) {
        rig.command(11, "check");
        EXPECT_EQ(rig.object(10).getParamInt("times"), times);
        rig.options().setInt64("store_last_purchase_date", rig.clock.now());
        rig.clock.start -= 1'000'000;
    }
}

// No screen is left between the two checks, so the time since the installation has to be read when
// it is needed. After 1,000,000 ms, that is 1000 s, the minimum of 600 is passed and the tally
// goes from 0 to 1.
TEST(SalesManager, KnowsHowLongThePlayerHasHadTheGameThoughHeStaysInOneRoom) {
    SceneRig rig(R"(<obj id="9" type="options"/>)" + SceneRig::tally(10) +
                 R"(<obj id="11" type="salesmanager"><users_group t_last_ses_max="99999" t_last_buy_max="99999">
                    <event ev_id="1" ev_obj="10" ev_st="count" ev_inst_min="600"/></users_group></obj>)");
    for (const float times : {0, 1}) {
        rig.object(11).state("check");
        rig.step(100);
        EXPECT_EQ(rig.object(10).x, times);
        rig.step(1'000'000);
    }
}

// Split 5 has weight 0, so the draw can only give split 6 and the counter shows 2. The second set
// has no splits and must not disturb this.
TEST(SplitManager, ChoosesOnceForANewPlayer) {
    Rig rig(
        {.others =
             R"(<obj id="11" type="splitmanager"><splitset id="1"><split id="5" weight="0"><param obj="20" par="val" val="1"/></split>
        <split id="6"><param obj="20" par="val" val="2"/></split></splitset><splitset id="2"/></obj>)" +
             Rig::many("counter", {20})});
    EXPECT_EQ(rig.shown(20), 2);
    // The save holds the index of the split, so "0" means split 5. The stored choice is used even
    // with weight 0, and no second draw is reported online.
    rig.restart(0, {{"splitmanager11.split1", "0"}});
    EXPECT_EQ(rig.shown(20), 1);
    EXPECT_THAT(rig.online, ElementsAre("split_choose split_id=name6", "splitter name6"));
}

// Split 5 changes nothing and leaves the designed values 1 and 1000; split 6 sets 2 and 2000. Ann
// has index 0 in her save, while Bob is new and draws split 6.
TEST(SplitManager, GivesEachPlayerHisOwnAtOnce) {
    Rig rig({.others = R"(<obj id="11" type="splitmanager"><splitset id="1"><split id="5" weight="0"/>
        <split id="6"><param obj="20" par="val" val="2"/><param obj="21" par="val" val="2000"/></split></splitset></obj>
        <obj id="20" type="counter" val="1"/><obj id="21" type="timer" val="1000" reverse="1"/>)"});
    rig.options().addPlayer("Ann");
    rig.restart(0, {{"splitmanager11.split1", "0"}});
    EXPECT_EQ(rig.shown(20), 1);
    // Going back and forth shows that the designed values return as well. A frame of zero length
    // has to be enough, for the timer as for the counter.
    for (const auto& [player, price] : {std::pair{"Bob", 2}, {"Ann", 1}, {"Bob", 2}}) {
        rig.options().addPlayer(player);
        rig.frame(0);
        EXPECT_EQ(rig.shown(20), price) << player;
        EXPECT_EQ(rig.object<GTimer>(21).value(), 1000 * price) << player;
    }
}

// The split manager is only on the first screen, but the player goes on at another one after a
// night. His split must apply there too, to the counter of that screen and to the economy.
TEST(SplitManager, GivesAPlayerHisOwnWhereverHeGoesOn) {
    constexpr int kNight = 8 * 3600;
    Rig rig({.economy = {R"(tmEn="60000" maxEn="20")",
                         formatText(R"(<loc_hid scr="%d"><level/></loc_hid>)", Rig::kOtherScreenId)},
             .others = R"(<obj id="11" type="splitmanager"><splitset id="1"><split id="5">
        <param obj="1" par="maxEn" val="30"/><param obj="20" par="val" val="2"/></split></splitset></obj>)",
             .elsewhere = R"(<obj id="20" type="counter" val="1"/>)"});
    rig.run("play", 0);
    rig.arrive();
    rig.restart(kNight);
    ASSERT_EQ(rig.screenId(), Rig::kOtherScreenId);
    EXPECT_EQ(rig.shown(20), 2);
    rig.run("update");
    // One energy comes back per minute, so 8 hours would give 480. The limit decides the result:
    // 30 from the split rather than the designed 20, which needs the split to be applied before
    // the time away is counted.
    EXPECT_EQ(rig.value("energy"), 30);
}

// A script leaves the price at 70 after each player. Bob has index 0, whose split sets nothing, so
// he must get the designed 100 and neither the 70 of the script nor the 50 of Ann's split. Cy then
// gets 50 again.
TEST(SplitManager, LeavesTheNextPlayerWhatWasDesignedAfterAScriptHasChangedItsValue) {
    Rig rig({.others = R"(<obj id="11" type="splitmanager"><splitset id="1"><split id="5"/>
        <split id="6"><param obj="20" par="price" val="50"/></split></splitset></obj>
        <obj id="20" type="machine" price="100"/>)"});
    for (const auto& [player, split, price] : {std::tuple{"Ann", 1, "50"}, {"Bob", 0, "100"}, {"Cy", 1, "50"}}) {
        rig.options().addPlayer(player);
        rig.options().setPlayerInt("splitmanager11.split1", split);
        rig.revisit();
        EXPECT_EQ(rig.object(20).getParam("price"), price) << player;
        rig.object(20).setParam("price", "70");
        rig.frame(10);
    }
}

} // namespace

} // namespace tessarine::viewer
