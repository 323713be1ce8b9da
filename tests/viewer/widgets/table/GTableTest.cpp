/*
 * Tests how the table places its cells, scrolls, marks rows and works together with arrows,
 * sliders, templates and the options object. tableOf() writes a table without margins, so that
 * expected places follow from dividing its size by the rows or columns shown. The tests change it
 * through its methods, states, parameters or the pointer, then compare contents(), the offsets of
 * its layout or the texts drawn. Scrolling takes time, so a step usually stands between a change
 * and the look at its result.
 */
#include "viewer/widgets/table/GTable.h"
#include "tests/support/viewer/Revisit.h"
#include "viewer/widgets/basic/displays/GSlider.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

/// The table 1, without margins, with a text cell for each letter.
std::string tableOf(std::string_view letters, const std::string& attributes, const std::string& inside = {}) {
    // The high speed lets a page arrive within the short steps of the tests. Children given as
    // inside come before the letters.
    std::string xml =
        R"(<obj id="1" type="table" dx="0" dy="0" dxC="0" dyC="0" vel="10000" )" + attributes + ">" + inside;
    for (const char letter : letters)
        xml += formatText(R"(<cell txt="%c"/>)", letter);
    return xml + "</obj>";
}

/// Row by row, with "." for a position without a text.
std::string contents(const GTable& table) {
    std::string all;
    for (int row = 0; row < table.grid().rows(); ++row) {
        all += row > 0 ? "/" : "";
        for (int column = 0; column < table.grid().columns(); ++column) {
            const TableCell* cell = table.getCell(row, column);
            // An image or an object also gives ".", so the string alone doesn't tell such a cell
            // from a free position.
            all += cell && cell->kind == TableCell::Kind::Text ? cell->text.getText() : ".";
        }
    }
    return all;
}

void drag(SceneRig& rig, GVec2f from, GVec2f to, int pauseMs) {
    rig.press(from.x, from.y);
    rig.dragTo(to.x, to.y);
    // The time between the last movement and the release decides what follows: after a short one
    // the table flicks on, after a long one it settles near where it was dragged.
    rig.step(pauseMs);
    rig.release(to.x, to.y);
    rig.step(500);
}

TEST(GTable, TypingStaysInItsRowWhenTheWheelBringsAnother) {
    SceneRig rig(tableOf("", R"(w="100" h="60" cols="1" rows="4" rShw="2")") +
                 R"(<obj id="2" type="edit" w="100" h="30"/><obj id="3" type="edit" w="100" h="30"/>
                    <obj id="4" type="edit" w="100" h="30"/><obj id="5" type="edit" w="100" h="30"/>)");
    for (const int id : {2, 3, 4, 5})
        rig.object<GTable>(1).addObjectCell(rig.object(id));
    rig.step(500);
    // The place is taken after the step, when the table has put the field into its cell.
    const GVec2f field = rig.object(2).localToScreen();
    rig.click(field.x + 5, field.y + 5);
    rig.game().onText("a");
    const auto turn = [&](Wheel direction) {
        rig.game().onWheel(direction, {50, 30});
        rig.step(500);
        rig.game().onText("b");
    };
    // Each turn moves by one row and then types "b". Field 2 is out of view after the first three,
    // as the first row shown goes 0, 1, 2, 1, and is back after the fourth, so one "b" joins the
    // "a" and no other field gets the rest.
    turn(Wheel::TowardUser);
    turn(Wheel::TowardUser);
    EXPECT_FALSE(rig.object(2).isVisible());
    turn(Wheel::AwayFromUser);
    turn(Wheel::AwayFromUser);
    EXPECT_EQ(rig.object(2).getParam("text"), "ab");
    for (const int other : {3, 4, 5})
        EXPECT_EQ(rig.object(other).getParam("text"), "") << other;
}

TEST(GTable, LeavesTheWheelToWhatCoversIt) {
    for (const bool isCovered : {false, true}) {
        SceneRig rig(tableOf("", R"(w="100" h="60" cols="1" rows="4" rShw="2" vel="900")") +
                     (isCovered ? R"(<obj id="2" type="rectangle" w="300" h="300"/>)" : ""));
        for (const char* text : {"a", "b", "c", "d"})
            rig.object<GTable>(1).addTextCell(text);
        rig.game().onWheel(Wheel::TowardUser, {50, 30});
        rig.step(1000);
        // One turn moves one row on, so "b" comes first, unless the rectangle above the table has
        // kept the wheel from it.
        EXPECT_EQ(rig.media.fonts.drawn().front().text, isCovered ? "a" : "b");
    }
}

TEST(GTable, CellsMakeWayAndCloseGaps) {
    // Without bystr the four letters fill the columns downwards, giving ad/b./c., and with it the
    // rows, giving ab/cd/... Note the order of arguments: delCellAt(1, 0) takes away b, so it
    // names the column first, while setTextCell(0, 1, "x") names the row first.
    const std::tuple<const char*, void (*)(GTable&), const char*> cases[] = {
        {"", [](GTable&) {}, "ad/b./c."},
        {R"(bystr="1")", [](GTable& table) { table.delCellAt(1, 0); }, "ac/d./.."},
        {R"(bystr="1" fillEmpty="1")", [](GTable& table) { table.delCellAt(0, 0), table.addTextCell("x"); },
         "bc/dx/.."},
        {R"(bystr="1")", [](GTable& table) { table.setTextCell(0, 1, "x"); }, "ax/bc/d."},
        {R"(fillEmpty="1")", [](GTable& table) { table.setTextCell(0, 0, "x"); }, "xc/ad/b."},
        {"", [](GTable& table) { table.setTextCell(2, 1, "x"), table.addTextCell("y"), table.addTextCell("z"); },
         "ad/by/cx"},
        {R"(bystr="1")", [](GTable& table) { table.setImageCellInRow(1, 7); }, "ab/.c/d."},
        {"", [](GTable& table) { table.moveCell(*table.getCell(0, 0), 2, 0); }, "bd/c./a."},
        {"", [](GTable& table) { table.resize(1, 9), table.resize(2, 2); }, "ad/b."},
        {"", [](GTable& table) { table.state("clear"); }, "../../.."}};
    for (const auto& [attributes, change, expected] : cases) {
        SceneRig rig(tableOf("abcd", R"(cols="2" rows="3" )" + std::string(attributes)));
        change(rig.object<GTable>(1));
        EXPECT_EQ(contents(rig.object<GTable>(1)), expected);
    }
}

TEST(GTable, ItsArrowsTurnThePages) {
    SceneRig rig(
        tableOf("abcdef", R"(w="300" h="40" cols="6" cShw="3" iLBtn="2" iRBtn="3")") +
        R"(<obj id="2" type="button" y="100" w="50" h="50"/><obj id="3" type="button" x="100" y="100" w="50" h="50"/>)");
    // Three columns of 100 are shown, so their middles are at 50, 150 and 250, and a letter begins
    // 4 to the left of them.
    EXPECT_EQ(rig.drawnTexts(), "a@46,20 b@146,20 c@246,20");
    EXPECT_EQ(rig.stateOf(2), "disable");
    // This hits button 3, the right arrow. The page turns by three columns and reaches the end, so
    // the arrows exchange their states.
    rig.click(110, 110);
    rig.step(100);
    EXPECT_EQ(rig.drawnTexts(), "d@46,20 e@146,20 f@246,20");
    EXPECT_EQ(rig.stateOf(1), "idle");
    EXPECT_EQ(rig.stateOf(2), "up");
    EXPECT_EQ(rig.stateOf(3), "disable");
}

TEST(GTable, ADragSnapsOrFlicks) {
    // Attributes, distance dragged to the left, pause before the release, and the column where the
    // table comes to rest. A slow drag of 140 settles on column 1, while a quick one of 60 goes a
    // page on to 3. The last page of ten begins at 10 - 3 = 7, which a loop also reaches by going
    // back from 0.
    const std::tuple<const char*, float, int, int> cases[] = {{"", 140, 200, 1},
                                                              {"", 60, 10, 3},
                                                              {R"(scrType="1")", 60, 10, 7},
                                                              {R"(scrH="0")", 140, 10, 0},
                                                              {R"(scrLoop="1")", -60, 10, 7}};
    for (const auto& [attributes, distance, pauseMs, column] : cases) {
        SceneRig rig(tableOf("abcdefghij", R"(w="300" h="40" cols="10" cShw="3" )" + std::string(attributes)));
        drag(rig, {200, 20}, {200 - distance, 20}, pauseMs);
        EXPECT_EQ(rig.object<GTable>(1).layout().columns.offset, 100 * column) << attributes << distance;
    }
}

TEST(GTable, AWindowBeyondTheEndCanBeDraggedBack) {
    SceneRig rig(tableOf("abcd", R"(w="100" h="200" rows="4" rShw="2" scr360="0" scrH="0")"));
    float& offset = rig.object<GTable>(1).layout().rows.offset;
    // Four rows of 100 in a window of 200 end at an offset of 200, so 300 lies beyond the end. The
    // drag of 30 must simply be taken off, without a jump to the limit.
    offset = 300;
    rig.press(50, 20);
    rig.dragTo(50, 50);
    EXPECT_EQ(offset, 270);
}

TEST(GTable, AListThatBecameShorterShowsItsEnd) {
    SceneRig rig(tableOf("abcdefgh", R"(w="100" h="100" rows="8" rShw="2")"));
    rig.object(1).state("last");
    rig.step(100);
    EXPECT_EQ(rig.drawnTexts(), "g@46,25 h@46,75");
    GData& params = rig.object(1).params();
    // findChild() gives the first cell, so a to e go and f, g and h remain. The old offset of six
    // rows is then too far for three, and the table has to return to the last page, which shows g
    // and h once more.
    for (int taken = 0; taken < 5; ++taken)
        params.removeChild(params.findChild("cell"));
    EXPECT_TRUE(revisit(rig));
    rig.step(50);
    EXPECT_EQ(rig.drawnTexts(), "g@46,25 h@46,75");
}

TEST(GTable, GoesToACellOfItsLastPage) {
    // With 20 rows there is room below the letters, but the last page still begins at 8 - 3 = 5,
    // where cells 6 and 7 are both in view.
    for (const int rows : {8, 20}) {
        SceneRig rig(tableOf("abcdefgh", formatText(R"(w="100" h="150" rows="%d" rShw="3")", rows)));
        for (const auto& [cell, first] : {std::pair{7, 5}, {6, 5}, {2, 2}}) {
            rig.object<GTable>(1).goToCell(cell);
            EXPECT_EQ(rig.object<GTable>(1).layout().rows.first, first) << rows << ' ' << cell;
        }
    }
}

TEST(GTable, ALaterVisitBeginsWhereTheListWasLeft) {
    SceneRig rig(tableOf("abcdefgh", R"(w="100" h="100" rows="8" rShw="2" curRow="6")"));
    // Offset and target agree straight after loading, so the table stands at its row instead of
    // travelling there.
    EXPECT_EQ(rig.object<GTable>(1).layout().rows.offset, rig.object<GTable>(1).layout().rows.target);
    EXPECT_GT(rig.object<GTable>(1).layout().rows.offset, 0);
}

TEST(GTable, ALoopIsFoundAsItWasLeft) {
    SceneRig rig(tableOf("abcdefghi", R"(w="300" h="40" cols="9" cShw="3" scrLoop="1")"));
    // Pages of three out of nine columns: 0, 3, 6, and then round to 0, from where "prev" leads
    // back to 6.
    for (const auto& [step, column] : {std::pair{"next", "3"}, {"next", "6"}, {"next", "0"}, {"prev", "6"}}) {
        rig.object(1).state(step);
        rig.step(500);
        const std::string left = rig.drawnTexts();
        EXPECT_EQ(rig.object(1).getParam("curCol"), column);
        ASSERT_TRUE(revisit(rig));
        rig.step(500);
        EXPECT_EQ(rig.drawnTexts(), left) << column;
    }
}

TEST(GTable, RowsAsHighAsTheirTextsAreReadToTheEnd) {
    SceneRig rig(tableOf("abcde", R"(w="100" h="100" rows="9" rShw="4" fixY="0" iDnBtn="2")") +
                 R"(<obj id="2" type="button" y="100" w="50" h="50"/>)");
    // With fixY="0" a row here is 32 high, whatever rShw says. Three of them take 96 of the 100,
    // so the end begins with c.
    const std::string end = "c@46,16 d@46,48 e@46,80";
    // The first "down" leads to b, with more below, and the second to c, where the arrow is
    // switched off.
    for (const char* isAtEnd : {"up", "disable"}) {
        rig.object(1).state("down");
        rig.step(500);
        EXPECT_EQ(rig.stateOf(2), isAtEnd);
    }
    EXPECT_EQ(rig.drawnTexts(), end);
    ASSERT_TRUE(revisit(rig));
    rig.step(500);
    EXPECT_EQ(rig.drawnTexts(), end);
    rig.object(1).state("first");
    rig.object(1).state("last");
    rig.step(500);
    EXPECT_EQ(rig.drawnTexts(), end);
    // A new cell lies below the window, so the arrow must come back without any scrolling.
    rig.object<GTable>(1).addTextCell("f");
    EXPECT_EQ(rig.stateOf(2), "up");
}

TEST(GTable, AnotherTextIsReadFromItsBeginningUnlessAScriptSaysWhere) {
    // The last column is the first row expected. Five texts with two in view allow 3 at most,
    // which is what a curRow of 9 is cut down to; a new text begins at 0 even if it is as short as
    // "h".
    const std::tuple<const char*, const char*, int> cases[] = {
        {"tTxt", "h|i|j|k|l", 0}, {"tTxt", "h", 0}, {"curRow", "1", 1}, {"curRow", "9", 3}};
    for (const auto& [parameter, value, row] : cases) {
        SceneRig rig(tableOf("", R"(w="100" h="40" fs="20" skip="0" tTxt="a|b|c|d|e" iUpBtn="2")") +
                     R"(<obj id="2" type="button" y="100" w="50" h="50"/>)");
        rig.object(1).state("last");
        rig.step(500);
        EXPECT_EQ(rig.stateOf(2), "up");
        rig.object(1).giveParam(parameter, value);
        rig.object(1).switchAfter(parameter, "init", rig.object(2));
        rig.step(500);
        const TableAxis& rows = rig.object<GTable>(1).layout().rows;
        EXPECT_EQ(rows.first, row) << parameter << value;
        // The table must stand at the row already, not be on its way to it.
        EXPECT_EQ(rows.offset, rows.target) << parameter << value;
        EXPECT_EQ(rig.stateOf(2), row == 0 ? "disable" : "up") << parameter << value;
    }
}

TEST(GTable, ALoopTakesTapsWhereItDrawsItsCellsAndKeepsItsPace) {
    SceneRig rig(tableOf("abcd", R"(w="300" h="40" cols="4" cShw="3" scrLoop="1" cursor="1")",
                         R"(<tapst obj="2" st="count"/>)") +
                 SceneRig::tally(2));
    auto& table = rig.object<GTable>(1);
    table.state("next");
    rig.step(100);
    // The page has moved on by three, so d, a and b are in view. The tap at 250 meets the third of
    // them, b, whose index is 1 and not 5.
    rig.click(250, 20);
    EXPECT_THAT(table.selectedIndices(), ElementsAre(1));
    EXPECT_EQ(rig.object(2).x, 1);
    // Four columns of 100 make a round of 400. From 300 a page leads to 600, which is 200, and
    // then to 500, which is 100; both must be reached within 40 ms.
    for (const float offset : {200, 100}) {
        table.state("next");
        rig.step(40);
        EXPECT_EQ(table.layout().columns.offset, offset);
    }
}

TEST(GTable, PlaysOnUntilItIsStoppedOrSentElsewhere) {
    // The machine sets "play" before the acts below. The last column tells whether the table
    // should still be in its state "fly" afterwards.
    const std::tuple<const char*, void (*)(SceneRig&), bool> cases[] = {
        {"a script above it", [](SceneRig&) {}, true},
        {"a colour", [](SceneRig& rig) { rig.object(1).giveAndInit("fc1", "ff00ff00"); }, true},
        {"its first column", [](SceneRig& rig) { rig.object(1).giveAndInit("curCol", "3"); }, false},
        {"stop", [](SceneRig& rig) { rig.object(1).state("stop"); }, false},
        {"refresh", [](SceneRig& rig) { rig.object(1).state("refresh"), rig.object(1).state("flyto"); }, false},
        {"a swipe", [](SceneRig& rig) { drag(rig, GVec2f(90, 20), GVec2f(10, 20), 0); }, false}};
    for (const auto& [what, act, plays] : cases) {
        SceneRig rig(R"(<obj id="2" type="machine" state="go"><st id="go"><set obj="1" st="play"/></st></obj>)" +
                     tableOf("abcdef", R"(w="100" h="40" cols="6" scrLoop="1")"));
        rig.step(500);
        act(rig);
        rig.step(500);
        EXPECT_EQ(rig.stateOf(1) == "fly", plays) << what;
    }
}

TEST(GTable, ALoopFliesOnToItsBeginningWhenAParameterIsSet) {
    SceneRig rig(tableOf("abc", R"(w="1000" h="40" cols="3" scrLoop="1" curCol="2")"));
    rig.object(1).state("next");
    rig.step(50);
    const float offset = rig.object<GTable>(1).layout().columns.offset;
    rig.object(1).giveAndInit("fc1", "ff00ff00");
    rig.step(20);
    // An offset that has grown shows the flight going on; a table put back to its column by the
    // parameter would have a smaller one.
    EXPECT_GT(rig.object<GTable>(1).layout().columns.offset, offset);
}

TEST(GTable, ALoopGoesRoundWhatIsInItHoweverMuchRoomItHas) {
    SceneRig rig(tableOf("abcde", R"(w="300" h="40" cols="100" cShw="3" scrLoop="1")"));
    auto& table = rig.object<GTable>(1);
    // The round is as long as the five letters, 500, and not the 100 columns. So "prev" from 0
    // gives -300, which is 200, and "next" from there gives 500, which is 0.
    for (const auto& [step, offset] :
         {std::pair{"prev", 200}, {"next", 0}, {"next", 300}, {"prev", 0}, {"prev", 200}}) {
        table.state(step);
        rig.step(300);
        EXPECT_EQ(table.layout().columns.offset, offset);
    }
    ASSERT_TRUE(revisit(rig));
    rig.step(100);
    EXPECT_EQ(table.layout().columns.offset, 200);
}

TEST(GTable, ARowWhoseMarkWasTakenAwayIsNoLongerChosen) {
    SceneRig rig(tableOf("ab", R"(w="100" h="80" rows="2" rShw="2" cursor="1")"));
    const auto& players = rig.object<GTable>(1);
    EXPECT_EQ(players.selectedRow(), 0);
    rig.click(50, 20);
    // A tap on the row that is already marked takes its mark away, and -1 stands for no row.
    EXPECT_EQ(players.selectedRow(), -1);
    rig.click(50, 60);
    EXPECT_EQ(players.selectedRow(), 1);
}

TEST(GTable, AListOfPlayersAlwaysHasOneMarked) {
    const std::string list = tableOf("", R"(w="100" h="80" rows="2" rShw="2" cursor="1")");
    const std::string machine = R"(<obj id="3" type="machine"><st id="fill"><set obj="2" st="update"/></st></obj>)";
    // Both orders of the objects are tried, as the list must be filled and marked whichever of
    // them is loaded first.
    for (const std::string& objects : {list + machine, machine + list}) {
        SceneRig rig;
        // Written before the load, so that the options object finds two players with the second as
        // the current one, which is row 1.
        rig.host.folder.write("options.xml",
                              R"(<obj cur_player="1" max_player="2"><p0 name="Sam"/><p1 name="Ada"/></obj>)");
        rig.load(R"(<obj id="2" type="options" table="1"/>)" + objects);
        const auto& players = rig.object<GTable>(1);
        EXPECT_EQ(players.selectedRow(), 1);
        // The second tap on row 0 must leave its mark in place, where an ordinary table would take
        // it away.
        for (const int tapped : {1, 0, 0}) {
            rig.click(50, tapped == 0 ? 20 : 60);
            EXPECT_EQ(players.selectedRow(), tapped);
        }
    }
}

TEST(GTable, WhatAThingInARowPassesOnIsForTheRow) {
    const std::tuple<const char*, const char*, int, bool> cases[] = {
        {"", R"(passClk="0")", 1, false},
        {"", R"(passClk="2")", 1, false},
        {R"(passClk="2")", R"(passClk="2")", 1, true},
        {"", R"(passClk="1")", 0, true},
    };
    for (const auto& [table, thing, row, reachesButton] : cases) {
        SceneRig rig(R"(<obj id="2" type="button" w="100" h="80"><nst obj="3" st="count"/></obj>)" +
                     SceneRig::tally(3) +
                     tableOf("a", R"(w="100" h="80" rows="2" rShw="2" cursor="1" )" + std::string(table),
                             formatText(R"(<obj id="4" type="image" w="100" h="40" %s/>)", thing)));
        // The tap falls into row 1, from 40 to 80. Row 0 is marked at the start, so a result of 1
        // shows that the table got the tap, and 0 that it went past it.
        rig.click(60, 60);
        EXPECT_THAT(rig.object<GTable>(1).selectedIndices(), ElementsAre(row)) << table << thing;
        EXPECT_EQ(rig.object(3).x, reachesButton) << table << thing;
    }
}

TEST(GTable, ASliderScrollsAndFollowsIt) {
    SceneRig rig(tableOf("abcd", R"(w="200" h="40" cols="4" cShw="2")") +
                 R"(<obj id="2" type="slider" shift_value="0.25" target_object="1">
                     <max_reached_state obj="3" st="count"/><value_changed_state obj="4" st="count"/></obj>)" +
                 SceneRig::tally(3) + SceneRig::tally(4));
    auto& table = rig.object<GTable>(1);
    rig.object(2).state("increase");
    // The content of 400 exceeds the window by 200, and a quarter of that is 50.
    EXPECT_EQ(table.layout().columns.offset, 50);
    table.state("last");
    rig.step(100);
    EXPECT_EQ(rig.object<GSlider>(2).value(), 1);
    EXPECT_EQ(rig.object(3).x, 1) << "the list has come to its end";
    EXPECT_EQ(rig.object(4).x, 1) << "the slider has moved once";

    // Two cells of 100 remain in a window of 200, so there is nothing to scroll and the slider's
    // share would have 0 as its divisor.
    table.delCell(0);
    table.delCell(0);
    rig.step();
    EXPECT_EQ(rig.object<GSlider>(2).value(), 0) << "the content exactly fills the window";
}

TEST(GTable, GoesOnFromWhereItsSliderHasPutIt) {
    SceneRig rig(tableOf("abcdefghi", R"(w="100" h="20" rows="9")") +
                 R"(<obj id="2" type="slider" vertical="1" shift_value="0.3" target_object="1"/>)");
    const TableAxis& rows = rig.object<GTable>(1).layout().rows;
    rig.object(1).state("first");
    rig.object(2).state("increase");
    rig.step(500);
    // Nine rows of 20 in a window of 20 can scroll by 160, and 0.3 of that is 48, between the rows
    // at 40 and 60.
    EXPECT_EQ(rows.offset, 48) << "between two rows";
    rig.object(1).state("down");
    rig.step(500);
    EXPECT_EQ(rows.offset, 60);
    rig.object(2).state("increase");
    ASSERT_TRUE(revisit(rig));
    // From 60 the slider goes 48 further, to 108. The visit brings the table to the row there,
    // which begins at 100.
    EXPECT_EQ(rows.offset, 100);
}

TEST(GTable, HidesOnlyWhatIsScrolledAway) {
    SceneRig rig(tableOf("", R"(w="100" h="60" cols="1" rows="4" rShw="2")",
                         R"(<obj id="2" type="image"/><obj id="3" type="image" vis="0"/>
                            <obj id="4" type="image"/><obj id="5" type="image"/>)"));
    // Sets one object's vis, scrolls, and lists the ids that are visible then. The sets add up
    // from call to call, so the order of the calls below is part of the test.
    const auto seenAfter = [&](std::pair<int, const char*> set, const char* scroll) {
        rig.object(set.first).setParam("vis", set.second);
        rig.object(1).state(scroll);
        rig.step(1000);
        std::string seen;
        for (const int id : {2, 3, 4, 5})
            seen += rig.object(id).isVisible() ? std::to_string(id) : "";
        return seen;
    };
    EXPECT_EQ(seenAfter({4, "1"}, "first"), "2");
    // Object 3 has been vis="0" from the start, and now 2 is as well. Scrolling to them must not
    // turn on what was switched off on purpose.
    EXPECT_EQ(seenAfter({2, "0"}, "first"), "");
    EXPECT_EQ(seenAfter({5, "0"}, "last"), "4");
    EXPECT_EQ(seenAfter({3, "1"}, "first"), "3");
    EXPECT_EQ(seenAfter({4, "0"}, "last"), "");
}

TEST(GTable, WhatRunsInARowGoesOnOutOfViewButATextWaitsForItsReader) {
    SceneRig rig(tableOf("", R"(w="100" h="30" rows="3")", R"(<obj id="2" type="image"/>
        <obj id="3" type="machine"><st id="bake"><wait tm="1000" go="baked"/></st><st id="baked"/></obj>
        <obj id="4" type="text" txt="a#b" auto="1" tmSn="500"/>)"));
    // The machine's wait of 1000 is long over although its row was out of view. The text would
    // have turned its page too by now if it ran unseen, yet it must still show "a".
    rig.step(5000);
    EXPECT_EQ(rig.stateOf(3), "baked");
    rig.object(1).state("last");
    rig.step(100);
    EXPECT_THAT(rig.drawnTexts(), StartsWith("a@"));
}

TEST(GTable, CoversNothingInAWindowWithRowsThatAreScrolledAway) {
    std::string goods;
    // Twelve rows of 100 are 1200 high in a window of 400 that begins at y 100. Unclipped, one
    // would lie right over the button at 540, which the click must nevertheless reach.
    for (int id = 20; id < 32; ++id)
        goods += formatText(R"(<obj id="%d" type="rectangle" w="700" h="90"/>)", id);
    SceneRig rig(R"(<obj id="2" type="button" x="300" y="540" w="150" h="50"><nst obj="3" st="count"/></obj>)" +
                 SceneRig::tally(3) + R"(<obj id="5" type="mwindow" iswindow="1"><st id="open"><init vis="1"/></st>
        <obj id="7" type="table" x="40" y="100" w="720" h="400" rows="100" rShw="4" bystr="1" fn="0" cellAlHor="2"
             cellAlVer="2" vel="900" scrSt="12">)" +
                 goods + "</obj></obj>");
    rig.step(500);
    rig.click(375, 565);
    EXPECT_EQ(rig.object(3).x, 1);
}

TEST(GTable, ATemplateCellHidesBeforeItGoes) {
    SceneRig rig(tableOf("ab", R"(w="200" h="40" cols="2" cShw="2" tCellT="2")") + R"(
        <obj id="2" type="machine" vis="0"><obj id="3" type="text" txt="?" w="20" h="20"/>
        <st id="idle"/><st id="hide"><set obj="3" par="y" val="50"/><move dx="1" tm="100" go="finish"/></st><st id="finish"/></obj>)");
    rig.object<GTable>(1).delCell(0);
    // Half way through the template's move of 100 ms the cell is still there, and its text has
    // gone down from 30 to 80. b keeps its place at 156 until the hiding is over.
    rig.step(50);
    EXPECT_THAT(rig.drawnTexts(), MatchesRegex("a@.*,80 b@156,30"));
    rig.step(100);
    EXPECT_EQ(rig.drawnTexts(), "b@56,30");
}

TEST(GTable, ATemplateWithoutThatStateGoesAtOnce) {
    SceneRig rig(tableOf("ab", R"(w="200" h="40" cols="2" cShw="2" tCellT="2")") +
                 R"(<obj id="2" type="image"><obj id="3" type="text" txt="?" w="20" h="20"/></obj>)");
    // This template has no "hide" to wait for, so the cell must go within the step instead of
    // staying for good.
    rig.object<GTable>(1).delCell(0);
    rig.step(50);
    EXPECT_EQ(rig.object<GTable>(1).grid().cells().size(), 1U);
}

TEST(GTable, AButtonInARowMayHaveItsTableFilledAnew) {
    for (const std::string action :
         {R"(<nst obj="1" st="reload"/>)", R"(<nst obj="1" st="init"/>)", R"(<chg obj="1" par="cols" val="2"/>)"}) {
        SceneRig rig(
            tableOf("", R"(w="100" h="100")",
                    R"(<obj id="2" type="button" w="40" h="40"><nst obj="3" st="count"/>)" + action + "</obj>") +
            SceneRig::tally(3));
        for (int clicks = 1; clicks <= 2; ++clicks) {
            // The action refills the table while the button in it is still working on its click.
            // The count and the second round show that the button has survived this and can be
            // clicked again.
            rig.click(60, 60);
            rig.step(500);
            EXPECT_EQ(rig.object(3).x, clicks) << action;
        }
        EXPECT_FALSE(rig.host.exitCode) << action;
    }
}

TEST(GTable, DeletingACellThatIsInUseEndsTheGameAsAFailure) {
    SceneRig rig(tableOf("", R"(w="100" h="100")",
                         R"(<obj id="2" type="button" w="40" h="40"><nst obj="1" st="clear"/></obj>)"));
    // Here the button removes its own cell, which is busy with the click. Unlike a refill, this
    // ends the game with exit code 1 and a line in the log.
    rig.click(60, 60);
    EXPECT_EQ(rig.host.exitCode, 1);
    EXPECT_THAT(rig.log.text, HasSubstr("Cell protection, someone try to delete busy cell tableID=1"));
}

TEST(GTable, TextsWrapInCellsAndIntoRows) {
    // A letter is 8 wide and the lines are set to the right edge at 60: "a_b #c" takes 48 and
    // begins at 12, and "dd" begins at 44. The "|" starts a new line for e.
    SceneRig cell(
        tableOf("", R"(w="60" h="100" skip="4" cellAlHor="3" cellAlVer="1")", R"(<cell txt="a_b #c dd|e"/>)"));
    EXPECT_EQ(cell.drawnTexts(), "a_b@12,16 #c@44,16 dd@44,36 e@52,56");
    // "one two" takes 56 of the 60, so "three" goes into the next row, and "||" leaves an empty
    // one.
    SceneRig rows(tableOf("", R"(w="60" h="100" tTxt="one two three||x")"));
    EXPECT_EQ(contents(rows.object<GTable>(1)), "one two/three//x");
    EXPECT_EQ(rows.object(1).h, 96);
}

TEST(GTable, ATextKeepsItsRowsWhenItIsReadAgain) {
    SceneRig rig(R"(<obj id="1" type="table" w="60" h="100" dyC="0" tTxt="one two three"/>)");
    for (const char* state : {"show", "reload", "refresh"}) {
        rig.object(1).state(state);
        EXPECT_EQ(rig.object(1).h, 96) << state;
        // Six rows of 16 fit into the 100, and the height shrinks to 96. Reading the text again
        // from that height must give six rows once more, not fewer.
        EXPECT_EQ(rig.object<GTable>(1).layout().rows.visible, 6) << state;
    }
}

TEST(GTable, KeepsItsColumnsOwnWidthsWhenItGetsAnotherRow) {
    SceneRig rig(
        tableOf("abcd", R"(w="200" h="20" cols="2" cShw="2" rows="2" bystr="1")", R"(<addcW custW="150;50"/>)"));
    auto& table = rig.object<GTable>(1);
    // Adds a row, after which the widths from addcW must still hold instead of an even 100 for
    // both columns.
    table.makeRoom();
    EXPECT_THAT(table.layout().columns.customSizes, ElementsAre(150, 50));
}

TEST(GTable, ADotOpensItsPage) {
    SceneRig rig;
    rig.media.addImage(1, 10, 10);
    rig.load(tableOf("abcde", R"(w="200" h="40" cols="6" cShw="2" indResOn="1")"));
    // Five letters, two at a time, need three pages and so three dots.
    EXPECT_THAT(rig.media.drawnImages(), SizeIs(3));
    // The last dot. Its page would begin at column 4, but with two columns shown the last start is
    // 5 - 2 = 3.
    rig.click(110, 45);
    EXPECT_EQ(rig.object(1).getParam("curCol"), "3");
}

} // namespace
} // namespace tessarine::viewer
