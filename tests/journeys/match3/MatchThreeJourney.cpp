/*
 * Plays match boards in the real program until an option shows that the game has ended. A test
 * describes its screens as layout text, writes the project, starts it from the editor or as an
 * exported build, and lets a `Player` read the board from the screen and make the moves. The
 * player is told the rules and size separately, so the numbers given to `Player` have to agree
 * with those given to `board`. Results come back through tallies, which are read as options.
 */
#include "tests/support/boards/BoardPlayer.h"
#include "tests/support/playing/GameProject.h"
#include "viewer/base/GData.h"

namespace tessarine::test {
namespace {

using namespace viewer::match3;

// The distance from cell to cell in pixels. A board of 6 cells is 336 wide, and the discs of 50
// leave a gap between them.
constexpr int kPitch = 56;
constexpr QPoint kFirstCell{100, 130};
/// Those of a board without images.
const QList<QColor> kColours{0xFF0000, 0x00FF00, 0x0000FF, 0x00FFFF, 0xFF00FF,
                             0xFFFF00, 0xFFFFFF, 0xCCCCCC, 0x999999, 0x555555};

/// Plays by one of the presets.
class Player : public BoardPlayer {
public:
    // The base class is built before `m_game` is set, which works because `paramsOf` is static and
    // needs no member. The game is held by reference and has to outlive the player.
    Player(PlayedGame& game, const Variant& variant, int preset, int side, bool hexagonal = false)
        : BoardPlayer(game, variant, paramsOf(preset, side, hexagonal), {kFirstCell, kColours}), m_game(game) {}

    /// Plays until one of the game's groups has counted itself in that option.
    [[nodiscard]] bool playUntil(const QString& option) {
        // The option is empty until the first count. A game that has counted twice by then reads
        // "2" and fails.
        return BoardPlayer::playUntil([&] { return !m_game.option(option).isEmpty(); }) && m_game.option(option) == "1";
    }

private:
    // Repeats for the player what `board` writes for the game: a side of 8 gives 8 columns, 8 rows
    // and a width of 448.
    static viewer::GData paramsOf(int preset, int side, bool hexagonal) {
        viewer::GData params;
        params.setValueInt("rules", preset);
        params.setValueInt("cols", side);
        params.setValueInt("rows", side);
        params.setValueInt("w", side * kPitch);
        params.setValueInt("fieldForm", hexagonal ? 1 : 0);
        return params;
    }

    PlayedGame& m_game;
};

QString board(const QString& tag, int id, int side, const QString& attributes, const QString& content) {
    // Columns and rows share one marker, and so do width and height, so the board is square. The
    // attributes and the content go in with one call, so that a marker inside the attributes is
    // not mistaken for the place of the content.
    return QString(
               R"(<obj id="%1" type="%2" x="%3" y="%4" cols="%5" rows="%5" w="%6" h="%6" tmRot="0" tmMov="20" tmDel="40"
                      %7>%8</obj>)")
        .arg(id)
        .arg(tag)
        .arg(kFirstCell.x())
        .arg(kFirstCell.y())
        .arg(side)
        .arg(side * kPitch)
        .arg(attributes, content);
}

/// The image 1 has a disc for each number, 2 the layers of a cell, and 3 is a backdrop in no token's colour.
void addPictures(GameProject& project) {
    // The order has to be that of `kColours`: the frame with the number n gets the colour n, by
    // which the player tells the tokens apart.
    QList<QImage> discs;
    for (const QColor& colour : kColours)
        discs += GameProject::disc(kPitch - 6, colour, QString::number(discs.size()));
    project.addFrames(1, discs);
    project.addFrames(2, {GameProject::box({kPitch - 2, kPitch - 2}, 0x203060),
                          GameProject::box({kPitch - 2, kPitch - 2}, 0x806020)});
    project.addImage(3, GameProject::box(GameProject::kWindow, 0x102030));
}

QString backdrop(int id) {
    return QString(R"(<obj id="%1" type="image" x="400" y="300" res="3"/>)").arg(id);
}

TEST(MatchThree, AStockJewelBoardIsClearedAfterF5) {
    GameProject project;
    addPictures(project);
    project.addImage(4, GameProject::box({40, 8}, 0xFF8000));
    // This board names no `token` image, so it shows the colours of `kColours` by itself. It gives
    // no `rules` either, and the player below is told preset 2 for it.
    project.addScreen(backdrop(9) +
                      board("bejewelled", 1, 8, R"(radius="2" objHnt="3")", R"(<nst obj="2" st="count"/>)") +
                      GameProject::tally(2, "won") +
                      R"(<obj id="3" type="machine" x="-100" res="4"><st id="hide"/><st id="show"/></obj>)");
    project.write();

    PlayedGame game;
    ASSERT_TRUE(game.startFromEditor(project.projectFile()));
    ASSERT_TRUE(game.awaitPicture([](const QImage& shown) {
        // The hint can show up anywhere, so the whole picture is searched. Steps of 4 are fine
        // enough: at full size its 40 x 8 pixels hold 10 x 2 of the points looked at.
        for (int y = 0; y < shown.height(); y += 4) {
            for (int x = 0; x < shown.width(); x += 4) {
                if (PlayedGame::isNear(shown.pixelColor(x, y), 0xFF8000))
                    return true;
            }
        }
        return false;
    })) << "the hint";
    game.keepPicture("jewels-stock");
    EXPECT_TRUE(Player(game, kJewelVariant, 2, 8).playUntil("won"));
}

TEST(MatchThree, AnExportedLevelIsWonInATurnsBattle) {
    GameProject project;
    addPictures(project);
    project.addImage(4, GameProject::box({kPitch, kPitch}, 0xA04020, "brick"));
    project.addImage(5, GameProject::box({kPitch, kPitch}, 0x502810, "choc"));
    project.addImage(6, GameProject::box({kPitch, 14}, 0x008060, "lock"));
    project.addFile("levels/jewels.xml", R"(<levels><level id="1" cols="6" rows="6"><field>
        001 001 *   001 001  001
        001 001 001 001 001  001
        001 201Z 0  0   001  001
        001 001 0   0   001Y 001
        001 001 001 001 001  001
        001X 001 001 001 001 001</field></level></levels>)");
    // Board and battle name each other, with `listener="3"` on one side and `match="1"` on the
    // other. The tally hangs on the battle, so "won" counts its end and not that of the board.
    project.addScreen(
        backdrop(9) +
        board("bejewelled", 1, 6, R"(levelFile="levels/jewels.xml" levelNum="1" token="1" cell="2" nt_brick="4" g="0"
              nt_chocolate="5" nt_lock_="6" nt_chocotime="99" listener="3" score="5" override_score="1" scoreTokens="10" scoreTurn="1")",
              {}) +
        R"(<obj id="3" type="matchbattle" match="1" mode="2" strturns="500" objehpc1="4"><nst obj="2" st="count"/></obj>
           <obj id="4" type="counter" x="700" y="130" fn="0" fs="30" fc="ffffffff"/><obj id="5" type="counter" x="700" y="200" fn="0" fs="30" fc="ffffffff"/>)" +
        GameProject::tally(2, "won"));
    project.write();

    PlayedGame game;
    ASSERT_TRUE(game.start(game.exportBuild(project.projectFile())));
    // The cell in column 4 of row 3, counted from 0, is the `001Y` of the level. The point 20
    // below its middle is still on the picture of 56 pixels but clear of the word on it.
    ASSERT_TRUE(game.awaitColour(kFirstCell + QPoint(4 * kPitch, 3 * kPitch + 20), 0xA04020));
    Player player(game, kJewelVariant, 2, 6);
    player.look();
    game.keepPicture("jewels-level");
    EXPECT_TRUE(player.playUntil("won"));
    game.keepPicture("jewels-won");
    // A missing option would read as 0 and fail. The total has to be above the part for turns, so
    // points of another sort must have been added as well.
    EXPECT_GT(game.option("p0.bejewelled1.scturns").toInt(), 0);
    EXPECT_GT(game.option("p0.bejewelled1.sctotal").toInt(), game.option("p0.bejewelled1.scturns").toInt());
    EXPECT_TRUE(game.quit());
}

TEST(MatchThree, TheOtherBoardsAreExportedPlayedOutAndResumed) {
    GameProject project;
    addPictures(project);
    project.addImage(4, GameProject::box({120, 50}, 0xFF8000, "Go on"));
    // The picture of 120 x 50 lies around (680, 520), so it covers x from 620 to 740 and y from
    // 495 to 545.
    const auto button = [](int id, const QString& attributes, const QString& content = {}) {
        return QString(R"(<obj id="%1" type="button" x="680" y="520" res="4" %2>%3</obj>)")
            .arg(id)
            .arg(attributes, content);
    };
    // Both ways for a game to end count into one tally, so a test can wait for the end without
    // caring how it came.
    const auto ends = [](int tally) {
        return QString(R"(<nst obj="%1" st="count"/><nst_f obj="%1" st="count"/>)").arg(tally);
    };
    // With numbers up to 9 the first move can be the last, and a game that is over can't be resumed.
    project.addScreen(backdrop(19) +
                      board("match10", 10, 4, R"(rules="1" token="1" fieldForm="1" maxNum="5")",
                            ends(11) + R"(<nst_good obj="12" st="count"/>)") +
                      GameProject::tally(11, "tens") + GameProject::tally(12, "moves") + button(13, R"(scr="9001")") +
                      R"(<obj id="14" type="button" x="680" y="400" res="4"><nst obj="10" st="load"/></obj>)");
    project.addScreen(backdrop(29) + board("collapse", 20, 6, R"(rules="3" token="1" g="0")", ends(21)) +
                      GameProject::tally(21, "collapsed") + button(22, R"(scr="9002")"));
    // As above, the battle holds the tally, and board and battle name each other by their ids, 30
    // and 32.
    project.addScreen(
        backdrop(39) + board("match", 30, 7, R"(token="1" cell="2" listener="32")", {}) +
        GameProject::tally(31, "fought") +
        R"(<obj id="32" type="matchbattle" match="30" score="40" score2="40" score3="40" score4="40" score5="40"
                          eshields="0" strike="1" objehpc1="33" objpshieldsc1="34"><nst obj="31" st="count"/></obj>
                         <obj id="33" type="counter" x="700" y="130" fn="0" fs="30" fc="ffffffff"/><obj id="34" type="counter" x="700" y="200" fn="0" fs="30" fc="ffffffff"/>)");
    project.write();

    PlayedGame game;
    const QString build = game.exportBuild(project.projectFile());
    // (630, 505) is a corner of the button, away from its text. The function serves for the first
    // start and for the one after quitting.
    const auto start = [&] { return game.start(build) && game.awaitColour({630, 505}, 0xFF8000); };
    ASSERT_TRUE(start());
    Player tens(game, kMatchTenVariant, 1, 4, true);
    tens.look();
    game.keepPicture("tens");
    // More than one good move may have been counted before the option is looked at. `playUntil`
    // takes a 2 for a failure, but here it will do.
    ASSERT_TRUE(tens.playUntil("moves") || game.option("moves").toInt() > 1);
    ASSERT_TRUE(game.quit());
    QList<int> saved;
    // Turns a text such as "3, 1, 4" into the numbers 3, 1 and 4, in the form in which `look`
    // gives the board.
    for (const QString& number : game.option("p0.matchten10.nums").split(", ", Qt::SkipEmptyParts))
        saved += number.toInt();

    ASSERT_TRUE(start());
    // Button 14 sends the state `load` to board 10. The new run does not take up the old game
    // without it.
    game.click({680, 400});
    // The board may still show other numbers at first, so it is read again until it equals the
    // saved one.
    ASSERT_TRUE(waitUntil([&] { return tens.look() == saved; }));
    EXPECT_TRUE(tens.playUntil("tens"));
    game.keepPicture("tens-over");

    game.click({680, 520});
    // Both screens have the lower button, so it can't tell them apart. The upper one is on the
    // first screen only, and the backdrop at its corner proves that the second has come.
    ASSERT_TRUE(game.awaitColour({630, 385}, 0x102030));
    Player collapse(game, kCollapseVariant, 3, 6);
    collapse.look();
    game.keepPicture("collapse");
    EXPECT_TRUE(collapse.playUntil("collapsed"));
    game.keepPicture("collapse-over");

    game.click({680, 520});
    // The third screen has no button at all, so here the place of the lower one will do.
    ASSERT_TRUE(game.awaitColour({630, 505}, 0x102030));
    EXPECT_TRUE(Player(game, kMatchVariant, 2, 7).playUntil("fought"));
    game.keepPicture("battle-won");
    EXPECT_TRUE(game.quit());
}

} // namespace

} // namespace tessarine::test
