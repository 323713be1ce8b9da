/*
 * Parses small level documents and checks what the two generations' readers make of them: cells,
 * rule presets, goals and colours. Every test gets its document from fileOf, reads level 3 and
 * compares the result with values written out by hand. The texts dwell on the places where the
 * generations part.
 */
#include "tests/viewer/games/bubbles/Fields.h"

namespace tessarine::viewer::bubbles {
namespace {

using namespace testing;
using Cells = std::vector<GBSBubbleInfo>;

// Surrounds the wanted level with decoys: one without an id before it, and a second level 3 after
// it whose width of 9 would show if the last match won.
LevelFile fileOf(const std::string& attributes, const std::string& inner) {
    return *LevelFile::parse("<any><level/><level id='3' " + attributes + ">" + inner +
                             "</level><level id='3' w='9'><field>1</field></level></any>");
}

TEST(Level, ReadsItsCellsAsEachGenerationDoes) {
    constexpr auto kDirectional = BSFunc::Directional;
    const struct {
        const char* text;
        Cells first;
        Cells second;
    } cases[] = {
        {"1,2 ,\n Z", {{1}, {2}, {35}}, {{1}, {2}, {35}}},
        {"123", {{1, 3}, {}, {}}, {{1, 3}, {}, {}}},
        {"1A203", {{1, 2}, {3}, {}}, {{1, 2}, {3}, {}}},
        {"**0", {{}, {}, {-1}}, {{}, {}, {-1}}},
        {"100542", {{1, 0, kDirectional}, {4}, {}}, {{1, 0, kDirectional, 4}, {2}, {}}},
        {"1*a", {{1}, {}, {-1}}, {{1, -1}, {}, {}}},
    };
    // In "100542" the second generation takes 4 as a fourth value of the first cell, which leaves
    // 2 for the next, whereas the first generation begins its second cell with 4.
    for (const auto& each : cases) {
        const LevelFile file = fileOf("w='3' h='1'", "<field>" + std::string(each.text) + "</field>");
        EXPECT_EQ(readFirstLevel(file, 3, -1)->cells, each.first) << each.text;
        EXPECT_EQ(readSecondLevel(file, 3)->cells, each.second) << each.text;
    }
}

TEST(Level, ARuleReplacesColoursAndMovesOnlyWhenItIsThere) {
    const LevelFile file = fileOf("colors='5' moves='9'", R"(<rules><rule id="1" colors="3" moves="7"/><rule id="1"/>
        <rule id="2"/></rules><field>1</field>)");
    // Presets -1 and 8 match no rule, so the level's own 5 and 9 stay. Preset 1 takes the first of
    // two rules with that id. Rule 2 exists but is bare, and gives 4 and -1 instead of the level's
    // values.
    for (const auto& [preset, colors, moves] : {std::tuple{-1, 5, 9}, {1, 3, 7}, {2, 4, -1}, {8, 5, 9}}) {
        const GBSLevelData level = *readFirstLevel(file, 3, preset);
        EXPECT_EQ(std::tuple(level.columns, level.rows, level.colors, level.moves), std::tuple(16, 17, colors, moves));
    }
}

TEST(Level, ShufflesGoalsWithTheColoursAndNotesItsKinds) {
    Random random(7);
    GBS2LevelData level =
        *readSecondLevel(fileOf("", R"(<goal goal1007="2" goalY007="1"/><field>1007 Y007 0 2001 200Z</field>)"), 3);
    ColorSet colors;
    colors.add(1);
    colors.add(8);
    // The goals must follow the colours, so the counts of 2 and 1 are looked up under whatever
    // colours the cells have now. The cell written as 0 keeps -1.
    level.shuffle(colors, random);
    EXPECT_NE(level.cells[0].color, 1);
    EXPECT_EQ(level.goals.jokers[level.cells[0].color], 2);
    EXPECT_EQ(level.goals.jokers[level.cells[1].color], 1);
    EXPECT_EQ(level.cells[2].color, -1);
    EXPECT_EQ(level.kinds, 0b11);
    EXPECT_FALSE(level.goals.everyJoker);
    EXPECT_TRUE(readSecondLevel(fileOf("", "<field>1007</field>"), 3)->goals.everyJoker);
}

} // namespace

} // namespace tessarine::viewer::bubbles
