/*
 * Plays scenes with an inventory, tools that can be picked up, and zones or objects on which they
 * are dropped, by sending presses, drags and script states to a game that runs in a test rig. Each
 * test builds its layout from small pieces of XML, acts as a player would, and lets time pass in
 * steps, because flights, saving and changes of screen need frames. Results are read from three
 * places that have to agree: the cells of the table, the list saved for the player, and the states
 * of the objects. Many tests then leave the screen, restart, kill the game or change the player,
 * and look whether tools and doors still match.
 */
#include "tests/support/viewer/SceneRig.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"
#include "viewer/games/hiddenobject/tools/GActiveZone.h"
#include "viewer/widgets/table/GTable.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

constexpr int kInventory = 1;
constexpr int kTable = 2;
constexpr int kDoor = 3;
constexpr int kZone = 20;
constexpr int kMenu = 999996;
// The table is 200 wide with its top at 500 and shows two columns of 50 in height, so the cells
// are 100 wide and have their centres at x = 50 and 150, y = 525.
constexpr GVec2f kFirstCell{50, 525};
constexpr GVec2f kSecondCell{150, 525};
// The centre of zone 20, which covers 600 to 700 by 200 to 300. The zones 21 and 22 lie 100 and
// 200 below it.
constexpr GVec2f kOnZone{650, 250};
constexpr GVec2f kNowhere{400, 300};

// Holds the rig and the shorthand of the tests. Image 1 has its pivot in its middle, so the
// position of a tool is also the point at which it can be clicked.
struct Tools : Test, SceneRig {
    Tools() { media.addImage(1, 80, 80, {.px = 40, .py = 40}); }
    // Opens the project again from the files on disk. The image has to be registered anew before
    // the screen settles, or the tools would have no picture.
    void restart() {
        openProject();
        media.addImage(1, 80, 80, {.px = 40, .py = 40});
        ASSERT_TRUE(settle());
    }

    /// The tool 10 + n lies at (100 n, 100).
    static std::string tool(int n, const std::string& attributes = {}, const std::string& content = {}) {
        return formatText(R"(<obj id="%d" type="tool" inv="1" res="1" w="80" h="80" x="%d" y="100" %s>
            <drag x1="-9999" x2="9999" y1="-9999" y2="9999"/>%s</obj>)",
                          10 + n, 100 * n, attributes.c_str(), content.c_str());
    }
    static std::string zone(int id, const std::string& attributes, const std::string& reactions = {}) {
        return formatText(R"(<obj id="%d" type="activezone" x="600" y="%d" w="100" h="100" %s state="active">%s</obj>)",
                          id, 200 + (id - kZone) * 100, attributes.c_str(), reactions.c_str());
    }
    // Six columns of which two are shown let the table scroll as soon as a third tool is held. The
    // tally with the id of the door counts in its x how often it has been sent the state "count".
    void play(const std::string& objects, const std::string& inventoryAttributes = {}) {
        load(
            R"(<obj id="5" type="options"/><obj id="2" type="table" y="500" w="200" h="50" cols="6" cShw="2" bystr="1" dx="0" dy="0"/>
            <obj id="1" type="inventory" table="2" vf="2000" )" +
            inventoryAttributes + "/>" + tally(kDoor) + objects);
    }
    /// The tools lie on the first screen. The other has the inventory too, and the menu only a button.
    void playOnScreens(const std::string& objects, const std::string& shared = {}, const std::string& inMenu = {}) {
        // Sets up the files of the rig with a plain project first. The layout is then replaced by
        // one with three screens, and a reload makes it take effect.
        play("");
        const auto scene = [](int id, const std::string& content) {
            return formatText(R"(<stg id="%d">%s</stg>)", id, content.c_str());
        };
        // The screens refer to their scenes by numbers written out here, so kStageId has to be
        // 1000003 for the tools to lie on the first screen. Scene 999998 is used by two screens,
        // and that is what lets the inventory be met on both.
        project.write(
            "layout.xml",
            "<layout><stages>" + scene(kStageId, objects) +
                scene(999998, R"(<obj id="5" type="options"/><obj id="1" type="inventory" table="2" vf="2000"/>
                          <obj id="2" type="table" y="500" w="200" h="50" cols="6" cShw="2" bystr="1" dx="0" dy="0"/>)" +
                                  tally(kDoor) + shared) +
                scene(999997, R"(<obj id="9" type="button" res="1" x="40" y="40"/>)" + inMenu) +
                R"(</stages><screens><scr id="1000001" w="800" h="600"><stg id="1000003"/><stg id="999998"/></scr>
                         <scr id="1000002" w="800" h="600"><stg id="999998"/></scr>
                         <scr id="999996" w="800" h="600"><stg id="999997"/></scr></screens></layout>)");
        game().reloadProject();
        ASSERT_TRUE(settle());
    }
    // The first step starts the change of screen, settling waits for it to finish, and the last
    // step lets the new screen run one frame.
    void visit(int screen) {
        engine().navigation.nextScreenId = screen;
        step();
        ASSERT_TRUE(settle());
        step();
    }
    // Half a second is enough for the flight to the inventory to end. Tests that want a tool still
    // in the air click and step only 50 ms.
    void pickUp(int n) {
        click(100.0F * static_cast<float>(n), 100);
        step(500);
    }
    // The tool is lifted out of its cell before it is taken to the target, and one frame passes
    // while it hovers there, before it is let go.
    void carry(GVec2f from, GVec2f to) {
        press(from.x, from.y);
        dragTo(from.x, from.y - 30);
        dragTo(to.x, to.y);
        step();
        release(to.x, to.y);
        step(500);
    }
    // What is stored for the current player, as ids with commas between them. It still names a
    // tool that is being dragged, while cells() shows a gap for it.
    std::string saved() { return engine().options()->getPlayerStr("inv1id"); }
    std::vector<int> cells() {
        std::vector<int> ids;
        // Walks the first row until the table has no further cell. An empty cell gives kNoId, so a
        // gap in front of tool 12 reads {kNoId, 12}, while an inventory without cells gives an
        // empty list.
        for (int column = 0; const TableCell* cell = object<GTable>(kTable).getCell(0, column); ++column)
            ids.push_back(cell->object ? cell->object->id() : kNoId);
        return ids;
    }
    // The parameter has to be set first, because the state acts on the tool it names.
    void order(const char* state, int id) {
        object(kInventory).setParamInt("obj", id);
        object(kInventory).state(state);
        step(500);
    }
    // Enters the same screen anew, which builds its objects again from the layout and the saved
    // values.
    void revisit() {
        engine().navigation.nextScreenId = kScreenId;
        step();
        settle();
    }
};

TEST_F(Tools, AKeyReturnsFromNothingAndIsUsedUpOnItsZone) {
    play(tool(1, R"(del="1" savesc="1")", R"(<fail obj="4" st="count"/>)") + tool(2) + tally(4) +
         zone(kZone, R"(saveopt="1")", R"(<reaction drop="11" obj="3" st="count"/>)"));
    pickUp(1), pickUp(2);
    EXPECT_EQ(saved(), "11, 12");
    revisit();
    EXPECT_THAT(cells(), ElementsAre(11, 12));

    // The cell of a dragged tool stays as a gap, so tool 12 does not move up, and the tool is
    // shown at full scale in the hand.
    press(kFirstCell.x, kFirstCell.y), dragTo(kNowhere.x, kNowhere.y);
    EXPECT_THAT(std::tuple(cells(), object(11).position(), object(11).sx()),
                FieldsAre(ElementsAre(kNoId, 12), kNowhere, 1));
    release(kNowhere.x, kNowhere.y);
    step(500);
    // A drop on nothing brings the tool back to its own cell, leaves the saved list alone and runs
    // the fail block once.
    EXPECT_THAT(std::tuple(cells(), saved(), object(4).x), FieldsAre(ElementsAre(11, 12), "11, 12", 1));

    // Tool 12 is not what the reaction asks for, so it goes back and the reaction goes on waiting.
    carry(kSecondCell, kOnZone);
    EXPECT_EQ(object(kDoor).x, 0) << "the zone waits for the other";
    press(kFirstCell.x, kFirstCell.y), dragTo(kOnZone.x, kOnZone.y);
    engine().press.end();
    step(500);
    EXPECT_EQ(object(kDoor).x, 0) << "another window has come up, and nobody has let go of the key";
    carry(kFirstCell, kOnZone);
    EXPECT_THAT(std::tuple(cells(), saved(), object(kDoor).x, object(11).visible),
                FieldsAre(ElementsAre(12), "12", 1, false));
    EXPECT_FALSE(host.exitCode);
    // With saveopt the zone keeps its final state for the player, so it does not ask again for a
    // key that no longer exists.
    revisit();
    EXPECT_EQ(stateOf(kZone), "work");
}

TEST_F(Tools, AGateThatABarHasShownStaysOpenedByItsKey) {
    play(tool(1, R"(del="1" memo="1")", R"(<drop obj="31" obj2go="31" go="open"/>)") +
         formatText(R"(<obj id="30" type="progress" maxVal="1" level="pearls"><stEnd obj="31" st="shut"/></obj>
             <obj id="31" type="machine" x="650" y="250" w="50" h="50"><st id="hidden"/><st id="shut"/>
                 <st id="open"><click go="garden"/></st><st id="garden"><init scr="%d"/></st></obj>)",
                    kOtherScreenId));
    // One step fills a bar with a maximum of 1, and its end sends the gate from "hidden" to
    // "shut".
    object(30).state("next");
    step(500);
    pickUp(1);
    carry(kFirstCell, {660, 260});
    // The click leads through "garden" to the other screen. On the way back the full bar must not
    // shut the gate again, and the gate must not come back in "garden" either, which would send
    // the player straight off once more.
    for (int visits = 0; visits < 3; ++visits) {
        EXPECT_EQ(stateOf(31), "open") << visits;
        click(660, 260);
        step(500);
        visit(kScreenId);
    }
}

TEST_F(Tools, ATurnedToolIsHeldWhereItWasPressed) {
    constexpr GVec2f kGrip{20, 10};
    play(tool(1, R"(ang="90")"));
    object(11).setParam("drag.piv", "0");
    click(100, 100);
    // After 50 ms the tool is still flying and turning, after 500 ms it lies in its cell. In both
    // cases the point that was pressed, given in the tool's own coordinates, has to end up under
    // the pointer.
    for (const int wait : {50, 500}) {
        step(wait);
        const GVec2f from = object(11).localToScreen(kGrip);
        press(from.x, from.y), dragTo(kNowhere.x, kNowhere.y);
        EXPECT_LT((object(11).localToScreen(kGrip) - kNowhere).length(), 0.01F) << wait;
        release(kNowhere.x, kNowhere.y);
    }
}

TEST_F(Tools, AFullInventoryGrowsByTheNextTool) {
    play(tool(1) + tool(2) + tool(3) + tool(4) + tool(5));
    const std::string layout = project.read("layout.xml");
    // Each shape has exactly four cells, so tool 15 needs a new one. The single row gets a fifth
    // column, and the shapes with several rows get a new row that starts at column 0. The pairs
    // are row, then column.
    const std::pair<const char*, std::pair<int, int>> cases[] = {
        {R"(cols="4")", {0, 4}}, {R"(cols="1" rows="4")", {4, 0}}, {R"(cols="2" rows="2")", {2, 0}}};
    for (const auto& [shape, place] : cases) {
        project.write("layout.xml", strReplaceAll(layout, R"(cols="6")", shape));
        restart();
        for (const int id : {11, 12, 13, 14, 15})
            order("add", id);
        const TableCell* last = object<GTable>(kTable).findObjectCell(object(15));
        ASSERT_TRUE(last) << shape;
        EXPECT_EQ(std::pair(last->row, last->column), place) << shape;
    }
}

TEST_F(Tools, NothingInAWindowThatHasFadedOutTakesATool) {
    play(R"(<obj id="50" type="machine"><obj id="30" type="image" x="650" y="250" w="50" h="50"/>)" +
         zone(kZone, "", R"(<reaction drop="12" obj="3" st="count"/>)") + "</obj>" +
         tool(1, R"(del="1")", R"(<drop obj="30"/>)") + tool(2, R"(del="1")") +
         R"(<obj id="31" type="flyer" vis="0"/><obj id="33" type="flyer" vis="0"/>
            <obj id="32" type="azmanager" hintobj="31" timeobj="33" timedelay="100"><addzone obj="20"/></obj>)");
    // The two flights take a second, longer than the delay of 100 ms, so the time marker is up
    // before the window fades.
    pickUp(1), pickUp(2);
    EXPECT_TRUE(object(33).visible);
    // Only the alpha of the parent changes. The image and the zone inside count as out of reach
    // for drops, and the manager has no zone left to point at.
    object(50).setAlpha(0);
    carry(kFirstCell, kOnZone), carry(kSecondCell, kOnZone);
    object(32).state("hint");
    EXPECT_THAT(std::tuple(cells(), object(31).visible, object(33).visible),
                FieldsAre(ElementsAre(11, 12), false, false));
    object(50).setAlpha(1);
    object(32).state("hint");
    EXPECT_TRUE(object(31).visible);
    // The second cell is emptied first. Were tool 11 used up first, tool 12 would move into its
    // cell and the second carry would find nothing there.
    carry(kSecondCell, kOnZone), carry(kFirstCell, kOnZone);
    EXPECT_THAT(std::tuple(cells(), object(kDoor).x), FieldsAre(IsEmpty(), 1));
}

TEST_F(Tools, ALabelIsShownForItsTimeOrWhileItsToolIsHeld) {
    play(R"(<obj id="7" type="text" txt="Key" vis="0"/>)" + tool(1, R"(text="7")") +
         tool(2, R"(text="7" textv="2000")"));
    // Tool 11 has no textv, so its label is tied to the press and goes when the button is let go.
    press(100, 100);
    EXPECT_TRUE(object(7).visible);
    release(100, 100);
    EXPECT_FALSE(object(7).visible);
    step(500);
    object(11).setParam("textv", "2000");
    // Tool 11 shows the label from 0 to 2000 ms. Tool 12 is clicked at 1500 and shows the same
    // label until 3500, so at 3000 it must still be there although the first time has run out, and
    // at 4000 it is gone.
    click(kFirstCell.x, kFirstCell.y);
    step(1500);
    pickUp(2);
    step(1000);
    EXPECT_TRUE(object(7).visible) << "the time of the other is over";
    step(1000);
    EXPECT_FALSE(object(7).visible);
}

TEST_F(Tools, AUsedUpToolLiesOnNoOtherScreen) {
    playOnScreens(tool(1, R"(del="1")") + tool(2, R"(del="-1")") +
                  zone(kZone, "", R"(<reaction drop="11" obj="3" st="count"/>)"));
    pickUp(1), pickUp(2);
    carry(kFirstCell, kOnZone);
    ASSERT_EQ(object(kDoor).x, 1);
    visit(kOtherScreenId);
    // The other screen fetches what the inventory holds. A root on that screen would mean that the
    // used tool is still carried along.
    EXPECT_NE(&object(11).getRoot(), &object(kOtherScreenId));
    EXPECT_THAT(cells(), ElementsAre(12));
    visit(kScreenId);
    EXPECT_EQ(object(11).position(), (GVec2f{100, 100})) << "its own scene begins anew";
}

TEST_F(Tools, OneThatWasUsedOnItsWayIntoTheBagLiesOnNoOtherScreen) {
    playOnScreens(tool(1, R"(del="1")", R"(<drag x1="-10000" x2="10000" y1="-10000" y2="10000"/>)") +
                  zone(kZone, "", R"(<reaction drop="11" obj="3" st="count"/>)"));
    // The tool is dragged straight from where it lies to the zone, so it is used before it has
    // ever had a cell. Its saved place must go all the same.
    carry({100, 100}, kOnZone);
    ASSERT_EQ(object(kDoor).x, 1);
    visit(kOtherScreenId);
    EXPECT_NE(&object(11).getRoot(), &object(kOtherScreenId));
}

TEST_F(Tools, OneThatWasPutIntoTheChestOfAnotherRoomIsOnlyThere) {
    constexpr int kChest = 7;
    // Tool 12 belongs to inventory 7, which exists only on the menu screen. It can be picked up
    // here and is saved under "inv7id" without its inventory being present.
    playOnScreens(tool(1) + R"(<obj id="12" type="tool" inv="7" res="1" x="200" y="100"/>)", "",
                  R"(<obj id="7" type="inventory" table="8"/><obj id="8" type="table" w="200" h="50" cols="6"/>)");
    const auto inChest = [this] { return engine().options()->getPlayerStr("inv7id"); };
    pickUp(1), pickUp(2);
    visit(kMenu);
    // Written out because order() speaks only to inventory 1. Adding the tool to the chest has to
    // take it out of the bag, or it would be held twice.
    object(kChest).setParamInt("obj", 11);
    object(kChest).state("add");
    step(500);
    const std::function<void()> ways[] = {[this] { visit(kScreenId); }, [this] { restart(); }};
    for (const auto& enter : ways) {
        enter();
        EXPECT_THAT(std::tuple(cells(), inChest(), object(11).visible), FieldsAre(IsEmpty(), "12, 11", false));
        EXPECT_TRUE(object(12).isVisible()) << "the chest is its own inventory, and it can be used from here";
    }
    // A forced add puts the tool into the inventory it names itself, which is 1, and takes it off
    // the list of the chest.
    object(11).state("forced_add");
    step(500);
    EXPECT_THAT(std::tuple(cells(), inChest(), object(11).visible), FieldsAre(ElementsAre(11), "12", true));
}

TEST_F(Tools, WhatIsHeldTakesPartInEachVisit) {
    playOnScreens(tool(1, "", R"(<add obj="3" st="count"/>)") + tool(2, R"(state="idle" vis="0")") +
                  R"(<obj id="13" type="machine" res="1"><st id="shining"/></obj>)");
    pickUp(1), order("add", 12), order("add", 13);
    // Each screen is entered twice in a row, so a visit that follows one to the same screen is
    // covered as well as a real change.
    for (const int screen : {kOtherScreenId, kOtherScreenId, kScreenId, kScreenId}) {
        SCOPED_TRACE(screen);
        visit(screen);
        // As a script does that asks for them.
        for (const int id : {11, 12, 13})
            object(id).ensureInit();
        // A held tool is in the state "extract" on every visit, also the one that starts idle and
        // invisible in the layout. The machine is no tool and keeps its own state.
        EXPECT_THAT(std::tuple(cells(), stateOf(11), stateOf(12), stateOf(13), object(12).visible),
                    FieldsAre(ElementsAre(11, 12, 13), "extract", "extract", "shining", true));
        click(kFirstCell.x, kFirstCell.y);
        EXPECT_EQ(object(kDoor).x, 1) << "it was picked up once";
    }
}

TEST_F(Tools, AHeldMachineThatHandsOutAToolLosesNoOther) {
    playOnScreens(tool(1) + tool(2, R"(state="idle" vis="0")") +
                  R"(<obj id="13" type="machine" res="1"><st id="give"><set obj="12" st="forced_add"/></st></obj>)");
    order("add", 13), pickUp(1);
    // The only state of 13 adds tool 12 whenever it is entered, also at a visit while the held
    // things are coming in. The list written at that moment has to name all three, in whatever
    // order.
    for (const int screen : {kOtherScreenId, kOtherScreenId, kScreenId}) {
        visit(screen);
        EXPECT_THAT(parseIntList(saved()), UnorderedElementsAre(11, 12, 13));
    }
    step(1000);
    EXPECT_THAT(cells(), UnorderedElementsAre(11, 12, 13));
}

TEST_F(Tools, ARoomsFirstStateKnowsWhatThePlayerHolds) {
    playOnScreens(tool(1) + tool(2, R"(state="forced_add")", R"(<add obj="3" st="count"/>)") +
                  R"(<obj id="30" type="machine"><st id="ask"><if obj="11" st="extract" go="thanks"/></st>
                     <st id="thanks"/></obj>)");
    // Tool 12 adds itself as the screen loads, which is why it stands in front of 11 later. Nobody
    // holds 11 yet, so the condition does not lead on.
    EXPECT_EQ(stateOf(30), "ask");
    pickUp(1);
    const std::function<void()> ways[] = {[this] { visit(kOtherScreenId), visit(kScreenId); },
                                          [this] { visit(kScreenId); }, [this] { restart(); }};
    for (const auto& enter : ways) {
        // The tally is cleared before each way in. It has to stay at 0, since 12 is held already
        // and its add block must not run again, although its first state is "forced_add".
        object(kDoor).setParam("x", "0");
        enter();
        step(500);
        EXPECT_THAT(std::tuple(stateOf(30), cells(), object(kDoor).x), FieldsAre("thanks", ElementsAre(12, 11), 0));
    }
}

TEST_F(Tools, AClosedBagTakesInWhatIsPickedUpOrDroppedOnNothing) {
    // The table and the inventory are children of machine 50 here, so hiding that machine closes
    // the whole bag. The usual layout has them at the top level.
    load(R"(<obj id="5" type="options"/><obj id="50" type="machine"><st id="open"/>
                <obj id="2" type="table" y="500" w="200" h="50" cols="6" cShw="2" bystr="1" dx="0" dy="0"/>
                <obj id="1" type="inventory" table="2" vf="2000"/></obj>)" +
         tool(1) + tool(2));
    object(50).visible = false;
    pickUp(1);
    EXPECT_THAT(std::tuple(cells(), saved(), object(11).isVisible()), FieldsAre(ElementsAre(11), "11", false));
    object(50).visible = true;
    click(200, 100);
    step(50);
    ASSERT_TRUE(object(12).isVisible()) << "on its way";
    // Half of the first 100 ms pass with an open bag and half with a closed one. The flight has no
    // visible goal any more, so the tool has to be in its cell at once.
    object(50).visible = false;
    step(50);
    EXPECT_THAT(std::tuple(cells(), object(12).isVisible()), FieldsAre(ElementsAre(11, 12), false));
    object(50).visible = true;
    press(kFirstCell.x, kFirstCell.y), dragTo(kNowhere.x, kNowhere.y);
    // The bag is closed while tool 11 is in the hand. Let go over nothing, it still returns to its
    // cell and becomes invisible with the bag.
    object(50).visible = false;
    release(kNowhere.x, kNowhere.y);
    EXPECT_THAT(std::tuple(cells(), object(11).isVisible()), FieldsAre(ElementsAre(11, 12), false));
}

TEST_F(Tools, AFlightThatIsBrokenOffLeavesNoToolAskew) {
    play(tool(1, R"(memo="1")") + tool(2));
    click(200, 100);
    step(50);
    ASSERT_NE(object(12).angle, 0);
    // The order ends the flight of tool 12 halfway, where its angle is not 0. The second flight is
    // broken off by entering the screen anew. Both tools must lie straight in their cells
    // afterwards.
    order("add", 12);
    click(100, 100);
    step(50);
    revisit();
    EXPECT_THAT(std::tuple(cells(), object(11).angle, object(12).angle), FieldsAre(ElementsAre(12, 11), 0, 0));
}

TEST_F(Tools, OneThatWasTakenOutMayBeAddedAnew) {
    play(tool(1) + tool(2));
    pickUp(1), pickUp(2);
    // Taking a tool out ends its claim to its old cell, so it is added behind tool 12.
    order("extract", 11);
    object(11).state("forced_add");
    step(500);
    EXPECT_THAT(cells(), ElementsAre(12, 11));
}

TEST_F(Tools, ADropIsNoClickOnWhatLiesBelow) {
    // With touch_up the list finds objects when the button is let go. Object 41 lies exactly where
    // the tool is dropped, so the release of the drag could be taken for a find.
    play(R"(<obj id="40" type="hidlst" touch_up="1"/>
            <obj id="41" type="hidobj" lst="40" txt="hat" x="400" y="300" w="80" h="80" px="40" py="40" res="1"/>)" +
         tool(1));
    pickUp(1);
    carry(kFirstCell, kNowhere);
    EXPECT_THAT(std::tuple(cells(), object<GHiddenObject>(41).findCount()), FieldsAre(ElementsAre(11), 0));
    click(kNowhere.x, kNowhere.y);
    EXPECT_EQ(object<GHiddenObject>(41).findCount(), 1);
}

TEST_F(Tools, ADropBlockOverridesWhatBecomesOfTheTool) {
    play(R"(<obj id="30" type="image" x="650" y="250" w="50" h="50"/><obj id="31" type="text" w="99" h="99"/>)" +
         tool(1, R"(del="1" text="31" txt_y="-50")",
              R"(<drop obj="30" obj2go="3" go="count" par="y" val="7" del="-1"/>)"));
    pickUp(1);
    // The label becomes a child of its tool, so it moves along with it.
    EXPECT_EQ(object(31).parent(), &object(11));
    // The del="-1" of the drop block wins over the del="1" of the tool, so the tool goes back to
    // its cell. The block sends a state and sets a parameter as well: x counts 1 and y becomes 7.
    carry(kFirstCell, kOnZone);
    EXPECT_THAT(std::tuple(cells(), object(kDoor).position(), object(31).visible),
                FieldsAre(ElementsAre(11), GVec2f{1, 7}, false));
    // A target that is not visible takes no drop, so the tally stays at 1.
    object(30).visible = false;
    carry(kFirstCell, kOnZone);
    EXPECT_EQ(object(kDoor).x, 1);
}

TEST_F(Tools, GoesBackAfterItsUseUnlessAScriptOfThatHasRemovedIt) {
    const std::string back = R"(del="-1")";
    play(tool(1, back) + tool(2, back) + tool(3, back) + tool(4) +
         zone(kZone, "", R"(<reaction drop="11" obj="30" st="remove"/>)") +
         zone(kZone + 1, "", R"(<reaction drop="12" obj="30" st="removeFromBag"/>)") +
         zone(kZone + 2, "", R"(<reaction drop="13" obj="30" st="handOutAnother"/>)") +
         R"(<obj id="30" type="machine"><st id="idle"/><st id="remove"><set obj="11" st="remove"/></st>
            <st id="removeFromBag"><set obj="1" par="obj" val="12" st="remove"/></st>
            <st id="handOutAnother"><set obj="1" par="obj" val="14" st="extract"/></st></obj>)");
    pickUp(1), pickUp(2), pickUp(3), pickUp(4);
    float y = kOnZone.y;
    for (const char* left : {"12, 13, 14", "13, 14", "13"}) {
        // The first cell holds 11, then 12, then 13, because each removal moves the rest up. Tool
        // 13 is not removed by its script and returns, while the extraction of 14 takes that one
        // off the list.
        carry(kFirstCell, {kOnZone.x, y});
        EXPECT_EQ(saved(), left);
        y += 100;
    }
    EXPECT_THAT(cells(), ElementsAre(13));
}

TEST_F(Tools, AStickyToolFollowsThePointerBetweenTwoClicks) {
    media.config.set("Game", "mouseOver", "1");
    play(tool(1, R"(stick="1" del="1" state="forced_add")") +
         zone(kZone, "", R"(<reaction drop="11" obj="3" st="count"/>)"));
    game().player().settings.mouseOver = true;
    step(500);
    press(kFirstCell.x, kFirstCell.y);
    // The hand trembles.
    dragTo(kFirstCell.x + 5, kFirstCell.y);
    // A move of 5 pixels between press and release still counts as a click, so the tool sticks to
    // the pointer instead of being dropped.
    game().onMouseHover({{kFirstCell.x + 5, kFirstCell.y}, true});
    release(kFirstCell.x + 5, kFirstCell.y);
    // No button is down from here on. The tool follows the hover alone, and the next click uses
    // it.
    game().onMouseHover({kOnZone});
    step(500);
    EXPECT_EQ(object(11).position(), kOnZone);
    click(kOnZone.x, kOnZone.y);
    EXPECT_THAT(std::tuple(cells(), object(kDoor).x), FieldsAre(IsEmpty(), 1));
}

TEST_F(Tools, AStickyToolIsPutDownWhereItsPictureIsTransparent) {
    const auto isRim = [](int x, int y) { return std::hypot(x - 40, y - 40) > 20; };
    media.config.set("Game", "mouseOver", "1");
    // The picture is solid only farther than 20 pixels from its middle. While it is carried the
    // pointer is over the hole, so a click there does not hit the tool itself.
    media.addImage(1, 80, 80, {.px = 40, .py = 40, .mask = HitMask::fromPixels(80, 80, isRim)});
    play(tool(1, R"(stick="1" del="1" state="forced_add")") +
         zone(kZone, "", R"(<reaction drop="11" obj="3" st="count"/>)"));
    game().player().settings.mouseOver = true;
    step(500);
    // The first round puts the tool down over nothing and it has to be back in its cell for the
    // second, which uses it up on the zone.
    for (const GVec2f place : {kNowhere, kOnZone}) {
        EXPECT_THAT(cells(), ElementsAre(11));
        // Relies on the picture being smaller in its cell: at full size a point 15 pixels from the
        // middle would still lie in the hole.
        click(kFirstCell.x + 15, kFirstCell.y);
        game().onMouseHover({place});
        click(place.x, place.y);
        step(500);
    }
    EXPECT_THAT(std::tuple(cells(), object(kDoor).x), FieldsAre(IsEmpty(), 1));
}

TEST_F(Tools, AnIdleToolIsNotTakenByAClickToCarry) {
    media.config.set("Game", "mouseOver", "1");
    play(tool(1, R"(stick="1" state="idle")"));
    game().player().settings.mouseOver = true;
    // An idle tool lies there as scenery, so neither the click nor the hover that follows may move
    // it or change its state.
    click(100, 100);
    game().onMouseHover({kNowhere});
    EXPECT_THAT(std::tuple(stateOf(11), object(11).position()), FieldsAre("idle", GVec2f{100, 100}));
}

TEST_F(Tools, ScriptsAddTakeOutAndReturn) {
    play(tool(1) + tool(2) + tool(3), R"(add_begin="1" save_extr="1")");
    // With add_begin each tool goes to the front, which turns 11, 12, 13 round. The second 13 is
    // refused with a message and changes nothing.
    for (const int id : {11, 12, 13, 13})
        order("add", id);
    EXPECT_THAT(cells(), ElementsAre(13, 12, 11));
    EXPECT_THAT(log.text, HasSubstr("already in inventory"));
    order("pos", 11);
    EXPECT_EQ(object(kInventory).getParamInt("posCol"), 2);
    // With save_extr a tool that was taken out is still saved, behind those in the cells, so 13
    // moves from the front to the end.
    order("extract", 13);
    EXPECT_EQ(saved(), "12, 11, 13");
    order("extract", 12);
    EXPECT_THAT(cells(), ElementsAre(kNoId, 11));
    // Without an id the order brings back the tool that was taken out last. That is 12, which goes
    // into the gap it has left, while 13 stays out.
    order("return", kNoId);
    EXPECT_THAT(cells(), ElementsAre(12, 11));
    order("remove", 12), order("remove", 11);
    EXPECT_EQ(saved(), "");
}

TEST_F(Tools, AreUsedFromTheInventoryThatHoldsThemWhicheverAPressWouldPutThemInto) {
    play(
        R"(<obj id="11" type="tool" del="1" res="1" w="80" h="80"><drag x1="-9999" x2="9999" y1="-9999" y2="9999"/></obj>)" +
        zone(kZone, "", R"(<reaction drop="11" obj="3" st="count"/>)"));
    // The tool has no inv attribute, so a press on it would not lead to inventory 1. Being held
    // there, also after a restart, must be enough for its drop to be handled.
    order("add", 11);
    restart();
    carry(kFirstCell, kOnZone);
    EXPECT_THAT(std::tuple(object(kDoor).x, saved()), FieldsAre(1, ""));
}

TEST_F(Tools, AToolThatIsOutWhileAnotherLandsTakesNoOnesCell) {
    play(tool(1) + tool(2));
    pickUp(1);
    click(200, 100);
    // Tool 11 is taken out while 12 is still flying. Tool 12 lands in the first cell, so 11 has to
    // go behind it when it is let go.
    press(kFirstCell.x, kFirstCell.y), dragTo(kNowhere.x, kNowhere.y);
    step(500);
    release(kNowhere.x, kNowhere.y);
    step(500);
    EXPECT_THAT(cells(), ElementsAre(12, 11));
}

TEST_F(Tools, WhatThePlayerHasInHisHandIsHeldWhereverTheGameEnds) {
    play(R"(<obj id="30" type="image" x="650" y="250" w="50" h="50"/>)" + tool(1, "", R"(<drop obj="30"/>)"));
    pickUp(1);
    // The button is never released before an end. A kill leaves what has been written so far, the
    // restart closes the game in the usual way, and the revisit stays within one run.
    const std::function<void()> ends[] = {[this] {
                                              kill();
                                              restart();
                                          },
                                          [this] { restart(); }, [this] { revisit(); }};
    for (const auto& end : ends) {
        press(kFirstCell.x, kFirstCell.y), dragTo(kNowhere.x, kNowhere.y);
        // The long wait gives the game time to write the player's values with the tool still out
        // of its cell. Even then they have to count it as held.
        step(3100);
        ASSERT_THAT(cells(), ElementsAre(kNoId));
        end();
        step();
        EXPECT_THAT(cells(), ElementsAre(11));
    }
    release(kNowhere.x, kNowhere.y);
    // The drop block has no del, so the tool is laid down on the image. From then on it no longer
    // belongs to the player, and the next visit shows no cell for it.
    carry(kFirstCell, kOnZone);
    revisit();
    EXPECT_THAT(cells(), IsEmpty()) << "it was left lying there";
}

TEST_F(Tools, AScriptThatChangesTheScreenLeavesTheToolInTheHandToItsPlayer) {
    playOnScreens(tool(1, R"(del="1")") + zone(kZone, R"(saveopt="1")", R"(<reaction drop="11" obj="3" st="count"/>)"));
    GOptions& options = *engine().options();
    options.addPlayer("Ann");
    pickUp(1);
    for (const char* next : {"Ann", "Tom"}) {
        SCOPED_TRACE(next);
        press(kFirstCell.x, kFirstCell.y), dragTo(kNowhere.x, kNowhere.y), dragTo(kOnZone.x, kOnZone.y);
        // The screen changes while the tool hovers over the zone that waits for it. The release
        // afterwards belongs to the menu and must not use the key.
        visit(kMenu);
        release(kOnZone.x, kOnZone.y);
        EXPECT_EQ(saved(), "11");
        // In the first round Ann is chosen again and gets her key back. In the second Tom takes
        // over, and his zone and his list must know nothing of it.
        options.addPlayer(next);
        click(40, 40);
        visit(kScreenId);
        EXPECT_THAT(std::tuple(stateOf(kZone), object(kDoor).x), FieldsAre("active", 0));
    }
    // For Tom the key is not held and lies at its first place. The step after choosing Ann again
    // is enough to bring it back into the cell.
    EXPECT_THAT(std::tuple(cells(), saved(), object(11).position()), FieldsAre(IsEmpty(), "", GVec2f{100, 100}));
    options.addPlayer("Ann");
    step();
    EXPECT_THAT(cells(), ElementsAre(11));

    press(kFirstCell.x, kFirstCell.y), dragTo(kNowhere.x, kNowhere.y);
    options.addPlayer("Tom");
    // Neither the change of player nor that of the screen has been followed by a frame when the
    // drag goes on. It must not write Ann's key to Tom's list.
    engine().navigation.nextScreenId = kMenu;
    dragTo(kOnZone.x, kOnZone.y);
    EXPECT_EQ(saved(), "") << "before a frame has passed";
}

TEST_F(Tools, NoneGoesToTheNextPlayerWhetherKeptBetweenVisitsOrNot) {
    for (const char* kept : {"", R"(memo="1")"}) {
        for (const std::string_view before : {"", "restart", "other screen", "script"}) {
            SCOPED_TRACE(std::string(kept) + " " + std::string(before));
            // The old game has to be gone before its files are removed, or it could write them
            // again. Each of the eight combinations then starts without a saved player.
            kill();
            for (const char* save : {GOptions::kFile, GOptions::kBackupFile})
                std::filesystem::remove(host.folder / save);
            openProject();
            media.addImage(1, 80, 80, {.px = 40, .py = 40});
            playOnScreens(tool(1, kept) + tool(2, kept) + tool(3, kept));
            engine().options()->addPlayer("Ann");
            pickUp(1), pickUp(2), pickUp(3);
            // Ann keeps tool 11 in her bag, while 12 and 13 are taken out but not used. All three
            // are away from their first places, in two different ways.
            order("extract", 12), order("extract", 13);
            visit(kOtherScreenId);
            if (before == "restart")
                restart();
            // The menu has no inventory that could clear up, so the change of player happens where
            // nothing of the bag is present. The tools may even be touched by a script there.
            visit(kMenu);
            GOptions& options = *engine().options();
            options.addPlayer("Tom");
            // On a screen without an inventory.
            for (const int id : {11, 12, 13}) {
                if (before == "script")
                    object(id).giveParam("note", "1");
            }
            if (before == "other screen") {
                visit(kOtherScreenId);
                for (const int id : {11, 12, 13})
                    EXPECT_NE(&object(id).getRoot(), &object(kOtherScreenId)) << id;
            }
            visit(kScreenId);
            EXPECT_THAT(cells(), IsEmpty());
            for (const int id : {11, 12, 13}) {
                // Everything a pickup changes has to be undone for Tom: the place, the scale, the
                // state and the parent, which is the room again and not the table.
                EXPECT_THAT(std::tuple(object(id).position(), object(id).sx(), stateOf(id), object(id).parent()),
                            FieldsAre(GVec2f{100.0F * static_cast<float>(id - 10), 100}, 1, "add", &object(kStageId)))
                    << id;
            }
            pickUp(2);
            EXPECT_EQ(saved(), "12");
            visit(kMenu);
            // Ann's list is untouched by what Tom has picked up in the meantime.
            options.addPlayer("Ann");
            visit(kScreenId);
            EXPECT_THAT(std::tuple(cells(), saved()), FieldsAre(ElementsAre(11), "11"));
        }
    }
}

TEST_F(Tools, AUsedKeyAndItsDoorAgreeAfterAKillHoweverSlowlyItOpens) {
    constexpr int kOpensMs = 2500;
    constexpr int kWrittenMs = kOpensMs + 3100;
    // Either the player's values tell that the door is open, or its own, which are kept.
    for (const char* note : {R"(obj="5" par="p.open")", R"(obj="6" par="open")"}) {
        // The door needs 2500 ms to open, and up to 3100 more may pass before the values are on
        // disk. Only the last of the five times reaches that. At 2600 and 4000 the door is open in
        // the game, but not yet in the files.
        for (const int killedAfter : {0, 1200, kOpensMs + 100, 4000, kWrittenMs}) {
            SCOPED_TRACE(formatText("%s %d", note, killedAfter));
            kill();
            for (const char* save : {"options.xml", "options.bak", "obj_6.xml"})
                std::filesystem::remove(host.folder / save);
            openProject();
            media.addImage(1, 80, 80, {.px = 40, .py = 40});
            play(tool(1, R"(del="1")") + zone(kZone, R"(saveopt="1")", R"(<reaction drop="11" obj="6" st="open"/>)") +
                 formatText(
                     R"(<obj id="6" type="machine" persist="1"><st id="shut"/><st id="open"><wait tm="%d" go="end"/>
                    </st><st id="end"><set %s val="1"/></st></obj>)",
                     kOpensMs, note));
            pickUp(1);
            // Lets the pickup be written first, so that a kill right after the drop still finds
            // the key in the bag.
            step(3100);
            carry(kFirstCell, kOnZone);
            step(killedAfter);
            kill();
            restart();
            const bool isOpen = object(6).getParamBool("open") || engine().options()->getPlayerInt("open") == 1;
            // The two sides must never differ. An open door goes with an empty bag and a finished
            // zone, and a shut one with the key back in its cell and a zone that still waits.
            EXPECT_EQ(isOpen, killedAfter == kWrittenMs);
            EXPECT_EQ(std::pair(cells(), stateOf(kZone)), isOpen ? std::pair(std::vector<int>{}, std::string("work"))
                                                                 : std::pair(std::vector{11}, std::string("active")));
        }
    }
}

TEST_F(Tools, APressIsNotLostWhenAnotherToolLands) {
    play(tool(1, R"(del="1")") + tool(2) + zone(kZone, "", R"(<reaction drop="11" obj="3" st="count"/>)"));
    pickUp(1);
    click(200, 100);
    // The press begins while tool 12 is in the air, and its landing rearranges the table before
    // the pointer has moved. The press must still belong to tool 11.
    press(kFirstCell.x, kFirstCell.y);
    step(500);
    dragTo(kNowhere.x, kNowhere.y), dragTo(kOnZone.x, kOnZone.y), release(kOnZone.x, kOnZone.y);
    step(500);
    EXPECT_THAT(std::tuple(cells(), object(kDoor).x), FieldsAre(ElementsAre(12), 1));
}

TEST_F(Tools, NoScriptSavesHalfOfWhatAPressBrings) {
    for (const char* command : {R"(<set obj="5" st="save"/>)", R"(<init reload="1"/>)"}) {
        SCOPED_TRACE(command);
        kill();
        std::filesystem::remove(host.folder / "options.xml");
        openProject();
        media.addImage(1, 80, 80, {.px = 40, .py = 40});
        // Both zones run the command in the middle of their own work. A click on zone 20 hands out
        // the tool, whose add block then saves or reloads. Zone 21 uses the tool up and does the
        // same from its reaction.
        play(tool(1, R"(del="1" state="idle")", R"(<add obj="6" st="save"/>)") +
             zone(kZone, R"(saveopt="1")", R"(<reaction obj="11" st="forced_add"/>)") +
             zone(kZone + 1, R"(saveopt="1")", R"(<reaction drop="11" obj="6" st="save"/>)") +
             formatText(R"(<obj id="6" type="machine"><st id="idle"/><st id="save">%s</st></obj>)", command));
        const auto end = [&] {
            // The reload command brings its own restart, so nothing is killed then. For the save
            // command a kill shows what was in the file at that moment.
            if (!engine().navigation.needReload)
                kill(), restart();
            ASSERT_TRUE(settle());
            step(500);
        };
        click(kOnZone.x, kOnZone.y);
        end();
        // A save that came too early would leave the tool in the bag with the zone still "active",
        // and a second click would hand it out again.
        EXPECT_THAT(std::tuple(cells(), stateOf(kZone)), FieldsAre(ElementsAre(11), "work"));

        press(kFirstCell.x, kFirstCell.y), dragTo(kNowhere.x, kNowhere.y), dragTo(kOnZone.x, kOnZone.y + 100);
        release(kOnZone.x, kOnZone.y + 100);
        end();
        EXPECT_THAT(std::tuple(cells(), stateOf(kZone + 1)), FieldsAre(IsEmpty(), "work"));
    }
}

TEST_F(Tools, APlayerWhoIsChosenOnTheScreenHasHisOwnToolsAndDoors) {
    play(tool(1, R"(del="1")") + tool(2) + tool(3) +
         zone(kZone, R"(saveopt="1")", R"(<reaction drop="11" obj="3" st="count"/>)"));
    GOptions& options = *engine().options();
    // Zero milliseconds leave no frame between the choice of a player and the next line, so what
    // follows has to cope with the change by itself.
    const auto choose = [&](const char* name, int milliseconds) {
        options.addPlayer(name);
        step(milliseconds);
    };
    choose("Ann", 10);
    pickUp(1), pickUp(2);
    // Ann has tool 11 in a cell and 12 in her hand when Tom is chosen. The release that follows is
    // no drop of his.
    press(kSecondCell.x, kSecondCell.y), dragTo(kNowhere.x, kNowhere.y);
    choose("Tom", 10);
    release(kNowhere.x, kNowhere.y);
    EXPECT_THAT(std::tuple(cells(), saved(), object(11).position(), object(12).position()),
                FieldsAre(IsEmpty(), "", GVec2f{100, 100}, GVec2f{200, 100}))
        << "what Ann has taken lies there for Tom";
    pickUp(1);
    carry(kFirstCell, kOnZone);
    EXPECT_THAT(std::tuple(saved(), stateOf(kZone), object(kDoor).x), FieldsAre("", "work", 1));

    choose("Ann", 0);
    object(13).state("forced_add");
    EXPECT_EQ(saved(), "11, 12, 13") << "before a frame has passed";
    step(500);
    EXPECT_THAT(std::tuple(cells(), stateOf(kZone)), FieldsAre(ElementsAre(11, 12, 13), "active"));
    // The tally belongs to the scene and not to a player. It counts Tom's key as 1 and Ann's as 2.
    carry(kFirstCell, kOnZone);
    EXPECT_THAT(std::tuple(saved(), object(kDoor).x), FieldsAre("12, 13", 2));

    choose("Tom", 0);
    // This state is meant for Tom, although his choice has not been followed by a frame. Ann's
    // saved "work" must not be overwritten by it.
    object(kZone).state("disabled");
    choose("Ann", 0);
    EXPECT_EQ(options.getPlayerStr("azones.z20.st"), "work");
    revisit();
    EXPECT_THAT(std::tuple(cells(), stateOf(kZone)), FieldsAre(ElementsAre(12, 13), "work"));
}

TEST_F(Tools, AKeyLiesUnderItsCarpetAgainForTheNextPlayer) {
    play(tool(1) + R"(<obj id="30" type="machine" res="1" x="100" y="100"><st id="flat"/></obj>)");
    engine().options()->addPlayer("Ann");
    step(10);
    object(11).state("forced_add");
    step(500);
    ASSERT_THAT(cells(), ElementsAre(11));
    engine().options()->addPlayer("Tom");
    step(10);
    // The tool stands before the machine in the layout, and so among the children of the room. Put
    // back at the end of that list, it would lie on top of the machine.
    const auto& inRoom = object(11).parent()->children();
    EXPECT_LT(std::ranges::find(inRoom, &object(11)), std::ranges::find(inRoom, &object(30)));
}

TEST_F(Tools, NonsenseInTheSavedValuesIsDropped) {
    play(tool(1) + zone(kZone, R"(saveopt="1")"));
    // No object has the id 77 or -4; 1 and 2 are the inventory itself and its table, and the large
    // numbers are a scene and a screen. Of the two entries for tool 11 one is kept.
    engine().options()->setPlayerStr("inv1id", "77, 2, 1000003, 1000001, 1, -4, 11, 11");
    // This is no state that can be saved for a zone. It is reported, and the zone keeps the state
    // from the layout.
    engine().options()->setPlayerStr("azones.z20.st", "init");
    revisit();
    EXPECT_THAT(cells(), ElementsAre(11));
    EXPECT_EQ(stateOf(kZone), "active");
    EXPECT_THAT(log.text, HasSubstr("GActiveZone::state: no state: init"));
}

TEST_F(Tools, AZoneWorksThroughItsReactions) {
    play(tool(1) +
         zone(kZone, "",
              R"(<reaction obj="3" st="count" stz="active"/><reaction drop="11" obj="3" st="count" stz="active"/>)"));
    // The reactions are worked through in order. The first wants a click, so the key is refused
    // until it is done; the second wants the key, so the second click does nothing. Once both are
    // through, the key is refused again, until a reset starts with the first one.
    EXPECT_FALSE(object(kZone).acceptDrop(object(11)));
    click(kOnZone.x, kOnZone.y), click(kOnZone.x, kOnZone.y);
    EXPECT_EQ(object(kDoor).x, 1);
    EXPECT_TRUE(object(kZone).acceptDrop(object(11)));
    EXPECT_FALSE(object(kZone).acceptDrop(object(11)));
    object(kZone).state("reset");
    click(kOnZone.x, kOnZone.y);
    EXPECT_EQ(object(kDoor).x, 3);
}

TEST_F(Tools, AZoneAndItsKeyGoOnWhenOneOfTheirParametersIsSet) {
    play(tool(1, R"(del="-1")") +
         zone(kZone, "", R"(<reaction drop="11" stz="active"/><reaction obj="3" st="count"/>)"));
    // Setting a parameter and then calling init() runs the object's start again. That must not
    // throw a held tool out of its cell or send a zone back to its first reaction.
    const auto set = [&](int id, const char* key, const char* value) {
        object(id).giveParam(key, value);
        object(id).init();
    };
    pickUp(1);
    set(11, "al", "0.5");
    EXPECT_THAT(std::tuple(stateOf(11), object(11).localToScreen()), FieldsAre("extract", kFirstCell));
    carry(kFirstCell, kOnZone);
    set(kZone, "vis", "1");
    click(kOnZone.x, kOnZone.y);
    EXPECT_EQ(object(kDoor).x, 1) << "it does not ask for the key again";
    set(kZone, "state", "active");
    click(kOnZone.x, kOnZone.y);
    // Setting the state is the exception: the zone asks for the key once more, so the click does
    // not count.
    EXPECT_EQ(object(kDoor).x, 1) << "a first state that is set begins it anew";
    EXPECT_EQ(object<GActiveZone>(kZone).awaitedObject(), &object(11));
}

TEST_F(Tools, AFullBarHandsOutAKeyOnce) {
    play(R"(<obj id="30" type="progress" maxVal="1" level="pearls" prof="1"><stEnd obj="11" st="forced_add"/></obj>)" +
         tool(1, R"(del="1" state="idle" vis="0")") + zone(kZone, "", R"(<reaction drop="11" obj="3" st="count"/>)"));
    object(30).state("next");
    step(1000);
    EXPECT_EQ(saved(), "11");
    carry(kFirstCell, kOnZone);
    // The bar is full for good, and each visit brings it up full again. It must not hand out the
    // key a second time after that has been used.
    for (const char* when : {"at once", "at the next visit", "after a restart"}) {
        step(1000);
        EXPECT_EQ(saved(), "") << when;
        // Runs after the check and leads to the next one: the first pass ends with a new visit,
        // the later ones with a restart.
        when == std::string_view("at once") ? revisit() : restart();
    }
}

TEST_F(Tools, AChestThatABarHasFilledHandsOutAKeyOnce) {
    play(R"(<obj id="30" type="progress" maxVal="1" level="pearls" prof="1"><stEnd obj="31" st="full"/></obj>
            <obj id="32" type="button" w="20" h="20"><nst obj="31" st="give"/></obj>
            <obj id="31" type="machine"><st id="empty"/><st id="full"/>
                <st id="give"><set obj="11" st="forced_add" go="rest"/></st><st id="rest"/></obj>)" +
         tool(1, R"(del="1" state="idle" vis="0")") + zone(kZone, "", R"(<reaction drop="11" obj="3" st="count"/>)"));
    object(30).state("next");
    step(1000);
    // The button has no position of its own, so it covers the 20 by 20 pixels in the upper left
    // corner. It sends the chest on to hand out the key.
    click(5, 5);
    step(1000);
    EXPECT_EQ(saved(), "11");
    carry(kFirstCell, kOnZone);
    // The bar has set the chest to "full" and stays full. The chest must neither fall back to that
    // state and be ready to give again, nor repeat "give".
    for (const char* when : {"at once", "at the next visit", "after a restart"}) {
        step(1000);
        EXPECT_EQ(saved(), "") << when;
        when == std::string_view("at once") ? revisit() : restart();
    }
}

TEST_F(Tools, WhatWasDroppedOnWhomABarHasBroughtStaysWithHim) {
    play(R"(<obj id="30" type="progress" maxVal="1" level="pearls" prof="1"><parEnd obj="31" par="vis" val="1"/></obj>
            <obj id="31" type="image" x="650" y="250" w="50" h="50" vis="0"><obj id="32" type="image" vis="0"/></obj>)" +
         tool(1, R"(del="1")", R"(<drop obj="31" obj2go="32" par="vis" val="1"/>)"));
    object(30).state("next");
    step(1000);
    pickUp(1);
    // Image 31 starts at (650, 250), so the usual drop point would be its very corner. This one
    // lies well inside.
    carry(kFirstCell, {660, 260});
    EXPECT_TRUE(object(32).visible);
    // After the restart the bar makes image 31 visible again. What the drop has changed on its
    // child has to come back as well.
    restart();
    step(1000);
    EXPECT_TRUE(object(32).visible);
}

TEST_F(Tools, AKeyThatABarHasShownStaysUsedUp) {
    play(R"(<obj id="30" type="progress" maxVal="1" level="pearls" prof="1"><parEnd obj="11" par="vis" val="1"/></obj>
            <obj id="31" type="machine"><st id="shut"/><st id="open"><set obj="11" par="vis" val="0"/></st></obj>)" +
         tool(1, R"(del="1" vis="0")") + zone(kZone, "", R"(<reaction drop="11" obj="31" st="open"/>)"));
    object(30).state("next");
    step(1000);
    pickUp(1);
    // The key is hidden twice, by being used up and by the script of machine 31. The full bar,
    // which shows it at its end, must not win over that after the restart.
    carry(kFirstCell, kOnZone);
    EXPECT_EQ(stateOf(31), "open");
    restart();
    step(1000);
    EXPECT_FALSE(object(11).visible);
}

TEST_F(Tools, ASavedZoneAwaitsTheSameReactionAfterARestart) {
    play(zone(kZone, R"(saveopt="1")", R"(<reaction stz="active"/><reaction obj="3" st="count"/>)"));
    click(kOnZone.x, kOnZone.y);
    ASSERT_TRUE(start());
    // If the zone had started over, this click would only pass the first reaction, which has no
    // target, and the tally would stay at 0.
    click(kOnZone.x, kOnZone.y);
    EXPECT_EQ(object(kDoor).x, 1);
}

TEST_F(Tools, ASavedZoneFollowsItsReactionsWhenAnUpdateMovesThem) {
    // The reactions turn the images 31 to 34, and the player has been through the first of three.
    const auto reactions = [](const std::string& turned) {
        std::string all;
        for (const char id : turned)
            all +=
                formatText(R"(<reaction obj="3%c" st="init" stz="%s"/>)", id, id == turned.back() ? "work" : "active");
        return all;
    };
    const std::string first = reactions("123");
    play(zone(kZone, R"(saveopt="1")", first) + R"(<obj id="31" type="image"/><obj id="32" type="image"/>
         <obj id="33" type="image"/><obj id="34" type="image"/>)");
    click(kOnZone.x, kOnZone.y);
    // Writes the values at once, so that the file with one reaction done can serve as the same
    // starting point for every case.
    engine().options()->state("save");
    const std::string layout = project.read("layout.xml");
    const std::string saved = host.folder.read("options.xml");
    // What is clicked from then on.
    for (const auto& [now, left] : {std::pair{"123", "23"},
                                    {"4123", "23"},
                                    {"1423", "23"},
                                    {"231", "23"},
                                    {"132", "32"},
                                    {"13", "3"},
                                    {"143", "43"},
                                    {"41", "1"},
                                    {"1234", "234"}}) {
        for (const bool isBack : {false, true}) {
            kill();
            project.write("layout.xml", strReplaceAll(layout, first, reactions(now)));
            host.folder.write("options.xml", saved);
            ASSERT_TRUE(start());
            // Starts once with the changed layout and then again with the old one. What the first
            // start makes of the saved place must not spoil it, so "23" is left in each case.
            if (isBack) {
                project.write("layout.xml", layout);
                ASSERT_TRUE(start());
            }
            std::string turned;
            // Clicks until the zone is finished. The limit of 9 ends the loop if the zone stays
            // active for ever.
            while (stateOf(kZone) == "active" && turned.size() < 9) {
                const auto countOf = [this](char id) { return object(30 + id - '0').initCount(); };
                std::map<char, int> before;
                for (const char id : std::string("1234"))
                    before[id] = countOf(id);
                // Each click is matched to its reaction by the image whose count of inits has gone
                // up.
                click(kOnZone.x, kOnZone.y);
                for (const auto& [id, count] : before)
                    turned += countOf(id) > count ? std::string(1, id) : "";
            }
            EXPECT_EQ(turned, isBack ? "23" : left) << now << (isBack ? " and back" : "");
        }
    }
}

TEST_F(Tools, AZoneIsReadyWhenItsConditionHolds) {
    play(R"(<obj id="30" type="counter" val="4"/>)" + zone(kZone, ""));
    engine().options()->setPlayerInt("lit", 1);
    // The columns are object, state, parameter, value and negation. A condition on an object that
    // does not exist holds, and so does one that compares an unset value with 0. For the options
    // object the parameter is looked up among the player's values.
    const std::pair<std::array<const char*, 5>, bool> cases[] = {
        {{"99", "", "", "", ""}, true},      {{"3", "idle", "", "", ""}, true},   {{"3", "", "", "", ""}, false},
        {{"3", "", "", "", "1"}, true},      {{"30", "", "val", "4", ""}, true},  {{"30", "", "val", "5", ""}, false},
        {{"5", "", "lit", "1", ""}, true},   {{"5", "", "unset", "0", ""}, true}, {{"30", "", "vis", "1", ""}, true},
        {{"30", "", "unset", "0", ""}, true}};
    for (const auto& [values, ready] : cases) {
        // All five are written in each case, also the empty ones, so nothing is left over from the
        // case before.
        for (std::size_t i = 0; const char* key : {"objEx", "stEx", "parEx", "valEx", "notEx"})
            object(kZone).setParam(key, values[i++]);
        EXPECT_EQ(object<GActiveZone>(kZone).checkCondition(), ready) << PrintToString(values);
    }
}

TEST_F(Tools, TheManagerMarksReadyZonesAndThenTheirTool) {
    play(tool(1) + tool(2) + tool(3, R"(flyer="33")") + zone(22, "", R"(<reaction drop="13"/>)") +
         R"(<obj id="31" type="flyer"/><obj id="32" type="flyer"/><obj id="33" type="flyer"/>
         <obj id="30" type="azmanager" hintobj="31" timeobj="32" timedelay="2000"><addzone obj="22"/><noazone obj="3" st="count"/>)" +
         zone(20, "") + zone(21, R"(objEx="3" stEx="never")") + "</obj>");
    pickUp(1), pickUp(2), pickUp(3);
    // The marker goes from zone 20 to 22 and back. Zone 21, at y = 350, is left out because its
    // condition does not hold, and 22 takes part through addzone although it is not a child of the
    // manager.
    for (const float y : {250.0F, 450.0F, 250.0F}) {
        object(30).state("hint_seq");
        EXPECT_EQ(object(31).position(), (GVec2f{650, y}));
    }
    object(22).state("hint");
    // Zone 22 has been pointed at, so the next hint goes to the tool it waits for. That is 13 in
    // the third cell, which is out of sight until the table scrolls by one.
    object(30).state("hint_tool");
    step(600);
    EXPECT_EQ(object(33).localToScreen(), kSecondCell) << "the table has scrolled to the third cell";
    // The three pickups and the wait make 2100 ms, more than the delay of 2000, so the time marker
    // has come up at zone 20.
    EXPECT_EQ(object(32).y, 250);
    object(20).state("work"), object(22).state("disabled");
    step();
    EXPECT_FALSE(object(32).visible);
    // With one zone finished, one disabled and one not ready there is nothing to show, and the
    // noazone block runs instead.
    object(30).state("hint");
    EXPECT_EQ(object(kDoor).x, 1);
}

TEST_F(Tools, AManagerOfSeveralRoomsPointsAtNoZoneOfAnother) {
    playOnScreens(zone(kZone, ""), R"(<obj id="31" type="flyer" vis="0"/><obj id="30" type="azmanager" hintobj="31">
                                          <addzone obj="20"/><noazone obj="3" st="count"/></obj>)");
    for (const int screen : {kScreenId, kOtherScreenId, kScreenId}) {
        visit(screen);
        // The manager is on both screens, but zone 20 only on the first. On the other each of the
        // two hints runs the noazone block, which makes 2.
        object(30).state("hint");
        object(30).state("hint_seq");
        EXPECT_EQ(object(31).visible, screen == kScreenId);
        EXPECT_EQ(object(kDoor).x, screen == kScreenId ? 0 : 2);
        object(kDoor).setParam("x", "0");
    }
}

TEST_F(Tools, OneMarkerMayServeForBothAndForTwoManagers) {
    play(R"(<obj id="31" type="flyer"/><obj id="30" type="azmanager" hintobj="31" timeobj="31" timedelay="2000">)" +
         zone(20, "") + zone(21, "") + R"(</obj><obj id="32" type="azmanager" hintobj="31">)" + zone(22, "") +
         "</obj>");
    // The wait brings up marker 31 as the time marker, and finishing the zone it stands at takes
    // it away again.
    step(2000);
    object(20).state("work");
    step();
    EXPECT_FALSE(object(31).visible);
    // A frame passes after each hint, in which the other manager, or the same one in its role as
    // timer, could hide the shared marker.
    for (const int manager : {32, 30}) {
        object(manager).state("hint");
        step();
        EXPECT_TRUE(object(31).visible) << manager;
    }
}

} // namespace
} // namespace tessarine::viewer
