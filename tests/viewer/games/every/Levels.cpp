/*
 * Builds a table of small game levels as scene markup, together with the files and images they
 * use, so that tests can play them with random presses. Five builders each return a group of
 * levels, and levels() joins them once. The games report through their own markup: two helpers
 * write groups that send "count" to the tallies 50 and 51, and some results also close the game or
 * hide it through object 52. Whoever loads a level has to supply those three objects. Positions
 * and areas here follow from the image sizes in addImages(), so the two have to be changed
 * together.
 */
#include "tests/viewer/games/every/Levels.h"

#include "viewer/base/Text.h"

namespace tessarine::test {
namespace {

/// Groups that count a win and a loss. Either name may be empty.
std::string outcomes(const std::string& won, const std::string& lost = {}) {
    // An empty name adds nothing, so a game that cannot be lost passes only the first one. With
    // "nst" alone the result is a single nst group that sends "count" to object 50. The ids are
    // written out here and have to stay equal to Level::kWon and Level::kLost.
    return (won.empty() ? "" : '<' + won + R"( obj="50" st="count"/>)") +
           (lost.empty() ? "" : '<' + lost + R"( obj="51" st="count"/>)");
}

/// For a game that goes on until its groups end it.
std::string endings(const std::string& won, const std::string& lost, const std::string& object,
                    const std::string& state) {
    std::string all = outcomes(won, lost);
    // Each name is written a second time with the other target, so that one result both counts and
    // ends the game. With nst, nst_f, object 1 and "close" the text has four elements: nst to 50,
    // nst_f to 51, then nst and nst_f to 1.
    for (const std::string& group : {won, lost})
        all += group.empty() ? "" : '<' + group + " obj=\"" + object + "\" st=\"" + state + "\"/>";
    return all;
}

// The space at either end lets this be spliced in after another attribute. Four columns over 160
// pixels make cells of 40, the size of the images 1 to 9.
constexpr const char* kBoard =
    R"( x="100" y="100" w="160" h="160" cols="4" rows="4" cursor="4" tmRot="100" tmMov="50" tmDel="100" )";
// Reaches from 80 to 280 on both axes. The cells stop at 240 across, so some of the random presses
// fall beside the board.
constexpr viewer::GRectf kBoardArea{80, 80, 200, 200};
// Holds attributes only and leaves the tag open: bubbles() puts the type in front and adds the
// closing bracket.
constexpr const char* kShooter = R"( w="300" h="400" br="20" brmx="26" bw="42" bh="36" fbx="130" fby="330" addrow="0"
    levelFile="bubbles.xml" res1="1" res2="2" res3="3" curres="4" )";
constexpr const char* kBubbles = R"(<bres col="1" res="1"/><bres col="2" res="2"/><bres col="3" res="3"/>)";
// Unlike the constexpr texts around it, this string is constructed at start-up. levels() reads it
// and so must not be called from a static initialiser of another source file, where the order of
// construction is not fixed.
const std::string kBubbleLevel = R"(<levels><level id="0" w="5" h="7" colors="3" moves="20">
    <field>1 1 2 2 3, 0 0 0 0 0</field></level></levels>)";
constexpr const char* kMemo = R"( x="140" y="100" rows="2" cols="3" tmOpening="40" tmClosing="40" )";
constexpr const char* kPuzzle =
    R"( x="300" y="300" res="20" load="0" tmFin="-1" tmSwp="40" tmRot="40" cols="2" rows="2" )";
// Follows from kPuzzle and from image 20, which is 240 by 160 with px 120 and py 80: 300 - 120 =
// 180 and 300 - 80 = 220 give the corner.
constexpr viewer::GRectf kPictureArea{180, 220, 240, 160};

std::vector<Level> matchThree() {
    const std::vector<Level::Command> puzzleButtons{{1, "undo"},          {1, "shuffle_cols"}, {1, "rotate_left"},
                                                    {1, "remove_single"}, {1, "remove_color"}, {1, "del_last"}};
    // The clock of a board goes on after a loss.
    const std::string closed = endings("nst", "nst_f", "1", "close");
    // A board without a move tells only its own groups.
    const std::string foughtOver = R"(<obj id="1" type="bejewelled" listener="2")" + std::string(kBoard) + '>' +
                                   endings({}, "nst_f", "1", "close") + "</obj>";
    // The values follow the field order of Level: name, objects, area, begin, buttons, files.
    // Empty braces hold the place of a field that is skipped; without them the buttons would
    // become the commands that begin a round. The field of jewels lists 16 tokens, to fit its four
    // columns and four rows.
    return {
        {"jewels",
         R"(<obj id="1" type="bejewelled" levelFile="jewels.xml" levelNum="1" objHnt="2" time="60000")" +
             std::string(kBoard) + '>' + closed + R"(</obj><obj id="2" type="flyer"/>)",
         kBoardArea,
         {},
         {},
         {{"jewels.xml", R"(<levels><level id="1" cols="4" rows="4" numTokenNums="4" numNodeTypes="1">
            <field>0 0 0 0 001 001 000Z 001 001 001 001 001 * 001 001 001</field></level></levels>)"}}},
        {"collapse",
         R"(<obj id="1" type="collapse" rules="3")" + std::string(kBoard) + '>' + closed + "</obj>",
         kBoardArea,
         {},
         puzzleButtons},
        {"match", R"(<obj id="1" type="match" rules="4" time="60000")" + std::string(kBoard) + '>' + closed + "</obj>",
         kBoardArea},
        {"match10",
         R"(<obj id="1" type="match10" rules="1")" + std::string(kBoard) + '>' + closed + "</obj>",
         kBoardArea,
         {},
         puzzleButtons},
        {"battle",
         foughtOver + R"(<obj id="2" type="matchbattle" match="1" php="2000" begehp="900" eshields="0">)" + closed +
             "</obj>",
         kBoardArea,
         {},
         {{2, "bonusbomb"}, {2, "bonuscross"}, {2, "bonuscolor"}, {2, "bonusshuffle"}, {2, "bonusdmg1"}}},
        {"turns",
         foughtOver + R"(<obj id="2" type="matchbattle" match="1" mode="2" strturns="2">)" + closed + "</obj>",
         kBoardArea,
         {},
         {{2, "bonusturns"}}},
    };
}

std::vector<Level> bubbles() {
    // The name has to match levelFile in kShooter.
    const std::vector<std::pair<const char*, std::string>> files{{"bubbles.xml", kBubbleLevel}};
    // Everything that follows the type, including the end of the object. The second shooter can
    // therefore append its companions directly behind it.
    const std::string field = kShooter + std::string(">") + kBubbles + outcomes("gost", "gofst") + "</obj>";
    // The area ends at x 260, while the button of the second shooter stands at x 400, so random
    // presses do not reach it.
    return {
        {"firstshooter",
         R"(<obj id="1" type="bs")" + field,
         {0, 0, 260, 400},
         {},
         {{1, "hint"}, {1, "fbubswap"}},
         files},
        {"secondshooter",
         R"(<obj id="1" type="bs2")" + field +
             R"(<obj id="2" type="bs2hint" bs="1" stub1="3" btnmine="4"/><obj id="3" type="image" x="400"/>
                        <obj id="4" type="button" res="1" x="400" y="50"><nst obj="1" st="hint"/></obj>)",
         {0, 0, 260, 400},
         {},
         {{1, "hint"}, {1, "fbubswap"}, {1, "rainbow"}},
         files},
    };
}

std::vector<Level> miniGames() {
    // Areas are worked out from the markup: words is placed at 200, 200 with a size of 200 by 100,
    // and taking off half the size gives the corner 100, 150. In gemslider the game lies inside
    // object 9, so object 1 is not always at the top of the tree. The machine beside words leaves
    // "select", "unselect" and "swap" for "end" by itself, after 20 or 100 ms.
    return {
        {"tapthebubble",
         R"(<obj id="1" type="tapthebubble" x="50" y="50" w="300" h="200" game_time="9000" fever_score="100" fever_time="500">
            <bubble_type res="1"/><bubble_size score="10"/><bubble_bonus res="2" boom_radius="50"/>)" +
             outcomes("nst") + "</obj>",
         {0, 0, 400, 300},
         {{1, "restart"}}},
        {"2048",
         R"(<obj id="1" type="twentyfourtyeight" x="100" y="100" cols="2" rows="2" cell_res="1">)" +
             outcomes({}, "game_lost_state") + "</obj>",
         {50, 50, 400, 400},
         {{1, "create_items"}},
         {{1, "undo"}, {1, "skip"}, {1, "mix"}}},
        {"gemslider",
         R"(<obj id="9" type="image" x="300" y="300"><obj id="1" type="gemslider" res="1" color_1_res="2" color_2_res="3"
            level_file="gems.xml">)" +
             outcomes("game_won_state", "game_lost_state") + "</obj></obj>",
         {180, 180, 240, 240},
         {},
         {{1, "spray"}, {1, "cross_bomb"}, {1, "break_gem"}, {1, "unlock_gem"}, {1, "mix_field"}, {1, "remove_color"}},
         {{"gems.xml", R"(<levels><level id="0" scols="3" srows="3" steps_to_drop="3" drop_amount="1">
            <field>100 110 100 120 111 1E0 100 120 100</field></level></levels>)"}}},
        {"memo",
         R"(<obj id="1" type="memory" mod="1" modtm="60000")" + std::string(kMemo) +
             R"(><memoClassicPars bg="1" pict0="2"/><player key="a"/><player key="b" pltype="1" pltime="100"/>)" +
             outcomes("winChgSt", "loseChgSt") + "</obj>",
         {80, 80, 200, 160},
         {},
         {{1, "hint"}, {1, "hint_show_field"}, {1, "match_pair"}, {1, "skip"}}},
        {"memoown",
         R"(<obj id="1" type="memory" memoType="1")" + std::string(kMemo) +
             R"(><memoClassicPars bg="1"/><memoFindOwnPars bg="1" pict="2" pictNeutral="3"/><player key="a"/>
                <player key="b"/>)" +
             outcomes("winChgSt", "loseChgSt") + "</obj>",
         {80, 80, 200, 160}},
        {"memocopy",
         R"(<obj id="1" type="memory" memoType="2")" + std::string(kMemo) +
             R"(><memoClassicPars bg="1"/><memoCopyPars imgs0="1" bgs="2" imgs1="3" imgs2="4" emptyArray="2,3" numIters="2"
                preShowTm="200"/>)" +
             outcomes("winChgSt", "loseChgSt") + "</obj>",
         {80, 80, 200, 160}},
        {"jigsaw",
         R"(<obj id="1" type="puzzle" rot="4")" + std::string(kPuzzle) + '>' + outcomes("nst") + "</obj>",
         kPictureArea,
         {{1, "mix"}},
         {{1, "hint"}, {1, "swap"}, {1, "scale"}}},
        {"slidepuzzle",
         R"(<obj id="1" type="puzzle" fif="1")" + std::string(kPuzzle) + '>' + outcomes("nst") + "</obj>",
         kPictureArea,
         {{1, "mix"}},
         {{1, "hint"}, {1, "swap"}}},
        {"neighbours",
         R"(<obj id="1" type="puzzle" nei="1")" + std::string(kPuzzle) + '>' + outcomes("nst") + "</obj>",
         kPictureArea,
         {{1, "mix"}},
         {{1, "hint"}, {1, "swap"}}},
        {"words",
         R"(<obj id="1" type="words" x="200" y="200" w="200" h="100" mletter="2" levels_file="words.xml" cell1="1" cell2="2">
            <lib path="lib.xml"/>)" +
             outcomes("wst", "lst") +
             R"(</obj><obj id="2" type="machine" vis="0"><st id="init"/><st id="end"/><st id="drag"/>
            <st id="select"><wait tm="20" go="end"/></st><st id="unselect"><wait tm="20" go="end"/></st>
            <st id="swap"><spline key="0,0,50,20,100,0" tm="100" go="end"/></st></obj>)",
         {100, 150, 200, 100},
         {{1, "restart"}},
         {{1, "hint_letter"}, {1, "hint_word"}, {1, "hint_correct"}},
         {{"words.xml", R"(<a><level id="1" w="4" h="2" moves="5"><field>1110 2222</field></level></a>)"},
          {"lib.xml", "<lib>cat dog bird fish</lib>"}}},
    };
}

std::vector<Level> puzzles() {
    // Where a result sends "off" to object 52, begin sends it "on", so that a new round is visible
    // again. In dragbox two groups count as a loss, but only nst_s1 hides the game. Its layout has
    // three rows of four entries, as rows and cols demand, and pipes gives ten numbers for five
    // cells. The area of patchwork runs down to 490 to take in the table, which covers y 400 to
    // 490.
    return {
        {"dragbox",
         R"(<obj id="1" type="dragbox" x="100" y="100" cols="4" rows="3" field_w="160" field_h="120" tmPreIn="0" tmIn="50" steps="9"
            del_delay="20" cell_layout="0,0,0,1|0,C,E,2|1,1,2,2">)" +
             outcomes("nst", "nst_cuf") + endings({}, "nst_s1", "52", "off") + "</obj>",
         {80, 80, 200, 160},
         {{52, "on"}},
         {{1, "undo"}, {1, "ask_hint"}, {1, "delay_hint"}}},
        {"labyrinth",
         R"(<obj id="1" type="labyrinth" w="300" h="300" msk="21" mover="1" start_x="30" start_y="30" exit_x="60" exit_y="120">
            <chaser ch_res="2" ch_start_x="220" ch_start_y="250" ch_r="150" ch_vel="200"/>)" +
             endings("sst", "fst", "52", "off") + "</obj>",
         {0, 0, 300, 300},
         {{52, "on"}}},
        {"patchwork",
         R"(<obj id="1" type="patchwork" x="300" y="150" w="240" h="80" res="22" resT="23" table="2" rot="1" rotAng="90" rotVel="900"
            overtVel="900" velFly="3000" h1VelH="2000" h1Pause="10" resBack="22">)" +
             outcomes("nstOk") +
             R"(</obj><obj id="2" type="table" x="100" y="400" w="400" h="90" cols="9" cShw="4" bystr="1"/>)",
         {100, 50, 400, 440},
         {{1, "mix"}},
         {{1, "hint1"}, {1, "hint2"}}},
        {"digitz",
         R"(<obj id="1" type="digitz" x="100" y="100" cols="3" rows="3" cell_size="50" field_busy="50" num_needed_2048="16">)" +
             endings("game_value_reached_state", "game_lost_state", "52", "off") + "</obj>",
         {80, 80, 200, 200},
         {{52, "on"}, {1, "restart"}},
         {{1, "undo"}, {1, "mix"}},
         {},
         true},
        {"pipes",
         R"(<obj id="1" type="pipes" res="1" x="100" y="100" cols="1" rows="5" ex_x="0" ex_y="4" ex_e="2" rott="50" level="1,0,1,0,1,0,1,0,1,0">)" +
             endings("nst", {}, "52", "off") + "</obj>",
         {80, 80, 40, 200},
         {{52, "on"}}},
    };
}

std::vector<Level> adventures() {
    // Spaces the objects 60 apart around the origin: ids 4, 5 and 6 come to x -60, 0 and 60. With
    // the scene at x 300 that is 240, 300 and 360, inside the area from 200 to 460. The text ids
    // have to exist in the text.xml of writeFiles().
    const auto thing = [](int id, int text) {
        return viewer::formatText(
            R"(<obj id="%d" type="hidobj" lst="1" res="1" w="40" h="40" x="%d" y="100" txtID="%d"/>)", id,
            60 * (id - 5), text);
    };
    // Not all of these report a result through outcomes(): in inventory the zone counts on object
    // 50 by a reaction, and isomap counts nothing, so a test must not wait for its end. Both
    // buttons of isomap lie inside its area, so random presses also send states to mover 2.
    return {
        {"hiddenlist",
         thing(4, 1) + thing(5, 2) + thing(6, 3) +
             R"(<obj id="2" type="table" x="-300" y="500" w="400" h="50" cols="8" cShw="4"
            bystr="1" dx="0" dy="0"/><obj id="1" type="hidlst" table="2" hint="3" num="3" tmGm="60000" tmInt="1" vf="2000" tmWt="100" anom="1"
            game_id="attic" tmPen="1000" wrngC="5" wrngT="900" blockTime="300"><hlPars wait="900" dt="300" time="9000"/>)" +
             outcomes("nstOk", "nstOv") +
             R"(</obj><obj id="3" type="hiddenhint"><hnt3 button="7" hint="8" time="900"/><hnt5 button="7" time="200"/></obj>
            <obj id="7" type="button" res="1" x="120" y="100"/><obj id="8" type="machine" res="1" x="-100"><st id="idle"/><st id="beg"/><st id="end"/></obj>)",
         {200, 80, 260, 60},
         {},
         {{1, "invert"}, {1, "putback"}, {3, "start"}},
         {},
         false,
         // In the middle of what it shows, since "invert" turns it over there.
         R"(x="300")"},
        {"inventory",
         R"(<obj id="2" type="table" y="500" w="200" h="80" cols="6" cShw="2" bystr="1" dx="0" dy="0"/>
            <obj id="1" type="inventory" table="2" vf="2000"/>
            <obj id="3" type="tool" inv="1" res="1" w="40" h="40" x="60" y="400" del="1"><drag x1="-9999" x2="9999" y1="-9999" y2="9999"/></obj>
            <obj id="4" type="activezone" x="100" y="400" w="100" h="80" state="active"><reaction drop="3" stz="active"/><reaction obj="50" st="count"/></obj>
            <obj id="5" type="azmanager" timeobj="6" timedelay="1000"><addzone obj="4"/></obj>
            <obj id="6" type="machine" res="1" x="-100"><st id="idle"/><st id="beg"/></obj>)",
         {20, 380, 180, 200}},
        {"isomap",
         R"(<obj id="1" type="isomap" w="800" h="600"><node x="50" y="50"/><node x="200" y="50"/><node x="200" y="200"/>
            <edge n1="0" n2="1"/><edge n1="1" n2="2"/><edge n1="2" n2="0"/><edge n1="1" n2="0"/>
            <obj id="2" type="isomover" start="0" finish="2" res0="1" res1="2" res2="3" res3="4" char_ico="5" pow="50" powsave="1" vel_max="300"/>
            <obj id="3" type="isomover" start="1" finish="0" res0="1" res1="2" res2="3" res3="4" mtype="1"/></obj>
            <obj id="4" type="button" res="20" x="360" y="110"><nst obj="2" st="move_to_clicked"/></obj>
            <obj id="5" type="button" res="1" x="350" y="180"><nst obj="2" st="healing"/></obj>)",
         {30, 30, 400, 200},
         {{2, "move"}},
         {{3, "move"}, {2, "move_to_smooth"}}},
    };
}

} // namespace

const std::vector<Level>& levels() {
    // Built on the first call and never changed afterwards, so references into it stay valid for
    // the whole run. Fixtures hold on to such references.
    static const std::vector<Level> all = [] {
        std::vector<Level> joined;
        // Tests walk the levels in this order. A name must be unique across all five groups,
        // because a lookup by name takes the first match.
        for (const auto& part : {matchThree(), bubbles(), miniGames(), puzzles(), adventures()})
            joined.insert(joined.end(), part.begin(), part.end());
        return joined;
    }();
    return all;
}

void writeFiles(const Level& level, const TemporaryFolder& project) {
    for (const auto& [name, text] : level.files)
        project.write(name, text);
    // The same texts go to all levels. The iid values 1 to 3 are those that the hidden objects ask
    // for by txtID, so a new txtID needs an entry here.
    project.write("text.xml", R"(<p iid="9"><ts><t iid="1" rid="1" tps="1"><l n="en"><c n="0" v="key"/></l></t>
        <t iid="2" rid="2" tps="1"><l n="en"><c n="0" v="cup"/></l></t>
        <t iid="3" rid="3" tps="1"><l n="en"><c n="0" v="hat"/></l></t></ts></p>)");
    // The layout it names, layout.xml, is not written here: the caller has to put the objects of
    // the level there, for a screen of 800 by 600.
    project.write("project.ridova", R"(<project><settings uid="1000003"><resource path="" base_name="imgs"/>
        <string_resource path="" base_name="text"/></settings>
        <layouts><layout nm="main" file="layout.xml" w="800" h="600"/></layouts></project>)");
}

void addImages(FakeMedia& media) {
    // With px and py at half the size, an object lies around its position: a button with image 1
    // at x 262 covers 242 to 282.
    for (int image = 1; image < 10; ++image)
        media.addImage(image, 40, 40, {.px = 20, .py = 20, .frames = 12});
    media.addImage(20, 240, 160, {.px = 120, .py = 80});
    // A wall hangs from the top, in the middle.
    static const HitMask kWall =
        HitMask::fromPixels(300, 300, [](int x, int y) { return x >= 120 && x < 150 && y < 200; });
    // The wall fills x 120 to 149 and y 0 to 199, which leaves the lowest 100 rows open. The
    // labyrinth has its start and exit to the left of it and the chaser to the right, so the way
    // between them leads below y 200.
    media.addImage(21, 300, 300, {.mask = kWall});
    media.addImage(22, 240, 80, {.px = 120, .py = 40});
    // Three portions, with seams between them.
    media.addImage(23, 240, 80);
    // A reference to the pixels of the registered image, which therefore has to be added first.
    // What is written below changes image 23 itself.
    viewer::Bitmap& stencil = media.images.findImage(23, 0)->texture->ramData;
    // One index runs through all pixels row by row: 320 is x 80 in row 1.
    for (int at = 0; at < 240 * 80; ++at) {
        std::uint8_t* pixel = stencil.pixel(at % 240, at / 240);
        std::fill_n(pixel, viewer::Bitmap::kRgb, 0);
        // Since 240 is a multiple of 80, at % 80 equals x % 80, and the opaque pixels form
        // straight columns at x 0, 80 and 160. With a width that 80 does not divide, the seams
        // would shift from row to row.
        pixel[viewer::Bitmap::kAlpha] = at % 80 == 0 ? 255 : 0;
    }
}

} // namespace tessarine::test
