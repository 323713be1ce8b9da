/*
 * Plays the bubble shooters "bs" and "bs2", and the bomb panel "bs2hint", in small projects that
 * the tests put together themselves. The fixture supplies numbered pictures in flat colours; write
 * makes a screen with one shooter, addLevel gives it a field, and both have to be done before the
 * game starts. Shots are clicks at fixed cells. Results are read as pixels of the window and as
 * options, in which small machines count wins, losses and shots; these counts go on from one start
 * to the next.
 */
#include "tests/support/playing/GameProject.h"
#include "tests/support/playing/PlayedGame.h"
#include "tests/support/project/TestEditor.h"

namespace tessarine::test {
namespace {

const QColor kBackground("#203040");
const QList<QColor> kColours{"#e03030", "#30c040", "#3060f0", "#e0d020", "#c040d0", "#30d0d0", "#f08020", "#f0a0b0"};
const QColor kRed = kColours[0];
/// Also the picture of "Y". "bs" never deals it, nor "bs2" a "Y", so they fill a field and leave the gun red.
const QColor kSeventh = kColours[6];
const QColor kSpecial("#a0a0a0");
const QColor kBomb("#805020");

/// The images after those of the eight colours.
enum Image { Dot = 9, Backdrop, Bomb, Joker, Effect, Button, FirstKind = 20 };

/// The field's corner on the screen, and the gun from there.
constexpr QPoint kCorner{200, 20};
// This is (401, 520) on the screen and has to agree with fbx="201" and fby="500" in write; the
// next bubble's 45 is fdy.
constexpr QPoint kGun = kCorner + QPoint(201, 500);
constexpr QPoint kNext = kGun + QPoint(0, 45);

// The centre of a cell, counted from 0, for bubbles 42 apart in rows 36 apart, odd rows shifted by
// 21: cell(1, 0) is (243, 78). A change to bw or bh in write has to be repeated here.
QPoint cell(int row, int column) {
    return kCorner + QPoint(22 + 42 * column + 21 * (row % 2), 22 + 36 * row);
}

/// Beside a bubble's label.
bool shows(const QImage& picture, QPoint centre, const QColor& colour) {
    // The discs have a radius of 20, so 15 above the centre is still inside. Asked for
    // kBackground, this tells whether a cell is empty.
    return PlayedGame::isNear(picture.pixelColor(centre - QPoint(0, 15)), colour);
}

QString counter(int id, int x, int y, const QString& more = {}) {
    return QString(
               R"(<obj id="%1" type="counter" x="%2" y="%3" fn="0" fs="24" fc="ffffffff" left="2" max="99999" %4/>)")
        .arg(id)
        .arg(x)
        .arg(y)
        .arg(more);
}

/// A machine that counts in an option how often it is put into one of these states.
QString listener(int id, const QString& option, const QStringList& states) {
    // Takes the closing tag, 6 characters, off the tally's text so that more states fit in; sizeof
    // counts the terminating null too, hence the - 1.
    QString machine = GameProject::tally(id, option).chopped(sizeof "</obj>" - 1);
    for (const QString& state : states)
        machine += QString(R"(<st id="%1"><set obj="%2" st="count"/></st>)").arg(state).arg(id);
    return machine + "</obj>";
}

class Bubbles : public testing::Test {
protected:
    // The ids given here are what write refers to: 1 to 8 for the colours, then the enum, then 21
    // to 35 for the kinds. Kind 10 is labelled "A" and has the id 30.
    Bubbles() {
        for (int colour = 1; colour <= kColours.size(); ++colour)
            project.addImage(colour, GameProject::disc(40, kColours[colour - 1], QString::number(colour)));
        project.addImage(Dot, GameProject::disc(8, Qt::white));
        project.addImage(Backdrop, GameProject::box({402, 570}, kBackground));
        project.addImage(Bomb, GameProject::disc(40, kBomb, "B"));
        project.addImage(Joker, GameProject::disc(40, kRed, "J"));
        project.addImage(Effect, GameProject::box({16, 16}, Qt::white));
        project.addImage(Button, GameProject::box({60, 40}, kBomb, "Use"));
        for (int kind = 1; kind < 16; ++kind)
            project.addImage(FirstKind + kind, GameProject::disc(40, kSpecial, QString::number(kind, 16).toUpper()));
    }

    /// A shooter with the id 1, a score, and the options "won", "lost" and "shots".
    void write(const QString& type, const QString& attributes, const QString& blocks = {},
               const QString& objects = {}) {
        // The two types are placed differently: "bs" by its centre, (401, 305), "bs2" by its upper
        // left corner, (200, 20). With 402 by 570 pixels both cover the same area, so kCorner
        // holds for either.
        const bool first = type == "bs";
        QString pictures = first
                               ? QString(R"(x="401" y="305" res="%1" shotlst="4" pnw="9" pnh="12")").arg(Backdrop)
                               : QString(R"(x="200" y="20" w="402" h="570" bslst="4" rest1="%1" resY="7")").arg(Joker);
        QString lists;
        for (int n = 1; n < 16; ++n) {
            const QString digit = QString::number(n, 16).toUpper();
            // The same pictures go to "bs" as child elements and to "bs2" as attributes. One arg()
            // fills both places of a repeated marker.
            if (n <= kColours.size())
                (first ? lists : pictures) += QString(first ? R"(<bres col="%1" res="%1"/>)" : R"( res%1="%1")").arg(n);
            lists += QString(R"(<fres f="%1" res="%2" ef="6"/>)").arg(digit).arg(FirstKind + n);
            if (!first && n != 7)
                pictures += QString(R"( resf%1="%2")").arg(n).arg(FirstKind + n);
        }
        // The ids 1 to 7 are taken here, so objects that a test passes in need others. A won game
        // counts in object 2, a lost one in object 3, and the score goes to counter 5.
        project.addScreen(
            QString(R"(<obj id="7" type="image" x="401" y="305" res="%1"/>)").arg(Backdrop) +
            QString(R"(<obj id="1" type="%1" nm="shooter" br="20" brmx="26" bw="42" bh="36" fbx="201" fby="500" fdy="45"
                curres="%2" bomb1res="%3" bomb2res="%3" bomb3res="%3" resrainbow="%3" )")
                .arg(type)
                .arg(Dot)
                .arg(Bomb) +
            pictures + ' ' + attributes + '>' + lists + blocks +
            R"(<tsv o="5"/><gost obj="2" st="count"/><gofst obj="3" st="count"/></obj>)" +
            GameProject::tally(2, "won") + GameProject::tally(3, "lost") +
            listener(4, "shots", {"shot", "mine", "bullet", "color", "onshot"}) + counter(5, 700, 40) +
            QString(R"(<obj id="6" type="machine" x="-50" res="%1" passClk="1"><st id="idle"/><st id="beg"/></obj>)")
                .arg(Effect) +
            objects);
        project.write();
    }
    // The field is read row by row, nine cells to a row, with "*" for an empty one: in "* * * * 1
    // 1" the first bubble is at cell(0, 4).
    void addLevel(const QString& attributes, const QString& inner) const {
        project.addFile(
            "levels/bubbles.xml",
            ("<levels><level id='0' w='9' h='12' " + attributes + '>' + inner + "</level></levels>").toUtf8());
    }

    /// The next bubble takes its place only when the gun is ready.
    [[nodiscard]] bool awaitTurn() const {
        // One picture has to show it all: the field's lower left as background, so the screen is
        // drawn, and bubbles at the gun and behind it. The last point, 12 left of and 5 above the
        // next bubble's centre, makes sure that this one is there in its full width.
        return game.awaitPicture([](const QImage& picture) {
            return PlayedGame::isNear(picture.pixelColor(kCorner + QPoint(10, 560)), kBackground) &&
                   !shows(picture, kGun, kBackground) && !shows(picture, kNext, kBackground) &&
                   !shows(picture, kNext + QPoint(-12, 10), kBackground);
        });
    }
    /// "bs" counts a shot as it leaves, and "bs2" when it is over.
    [[nodiscard]] bool shoot(QPoint target) const {
        // The three counts are joined, so a change in one is enough: a shot that ends the game is
        // noticed by "won" or "lost" as well. The text has to be taken before the click.
        const auto progress = [this] { return game.option("shots") + game.option("won") + game.option("lost"); };
        if (!awaitTurn())
            return false;
        const QString before = progress();
        game.click(target);
        return waitUntil([&] { return progress() != before; });
    }

    [[nodiscard]] bool awaitBubble(QPoint centre, const QColor& colour) const {
        return game.awaitPicture([&](const QImage& picture) { return shows(picture, centre, colour); });
    }

    GameProject project;
    PlayedGame game;
};

TEST_F(Bubbles, TheFirstIsWonWithABankedShotInTheProjectAndInItsBuild) {
    addLevel("moves='9'", "<field>1 1 * 1 1 1 1 1 *  * * 7 * * * * * *  * * 7</field>");
    write("bs", R"(levelFile="levels/bubbles.xml" addrow="0" curlns="-1" sckbub="10" sckmov="100" lst="8")", {},
          R"(<obj id="8" type="matchbattle" match="1" mode="2" objehpc1="9"/>
          <obj id="10" type="machine" passClk="1"><st id="begin"><set obj="1" st="cur_on"/></st></obj>)" +
              counter(9, 700, 80));
    // The line from the gun through this point meets the wall, 380 from the field's left, after
    // 179 pixels sideways and 179 * 221 / 153 = 259 upwards. That is y = 261, where the dot is
    // awaited.
    const QPoint bank = kGun + QPoint(153, -221);
    // The count of wins outlasts the first run, so the build has to bring it to 2.
    for (const QString wins : {"1", "2"}) {
        ASSERT_TRUE(game.start(wins == "1" ? project.folder() : game.exportBuild(project.projectFile())));
        ASSERT_TRUE(awaitTurn());
        game.press(kGun - QPoint(50, 100));
        game.moveTo(bank);
        // The first dot of a segment is at its end, on the wall.
        ASSERT_TRUE(game.awaitColour(kCorner + QPoint(380, 241), Qt::white));
        game.keepPicture("first-aim");
        game.release(bank);
        // The banked shot takes the five bubbles of colour 1 on the right of row 0. The 7 at
        // cell(1, 2) hung from cell(0, 3), as cell(0, 2) is empty, so it falls and takes the one
        // below along.
        ASSERT_TRUE(awaitBubble(cell(2, 2), kBackground));
        game.keepPicture("first-drop");
        ASSERT_TRUE(shoot(cell(1, 0)));
        ASSERT_TRUE(game.awaitOption("won", wins));
        game.keepPicture("first-won");
        // Nine bubbles of the field and two shots make 11 * 10 = 110. Of nine moves seven are
        // left, at 100 each.
        EXPECT_EQ(game.option("p0.bs1.scbub"), "110");
        EXPECT_EQ(game.option("p0.bs1.scmov"), "700");
        ASSERT_TRUE(game.quit());
    }
}

TEST_F(Bubbles, ARandomFieldIsLeftTakenUpAgainAndLost) {
    write("bs", R"(save="1" opt="game" stepsinit="1" lv="2" stv="8")", {}, counter(8, 700, 80));
    // Writes the screen in the form of the saved options: gun, next bubble, then 108 cells, a
    // digit each. A colour that is not found has the index 8, and (8 + 1) % 9 gives 0 for an empty
    // cell.
    const auto colours = [this] {
        const QImage picture = game.picture();
        QString seen;
        QList<QPoint> places{kGun, kNext};
        for (int index = 0; index < 9 * 12; ++index)
            places << cell(index / 9, index % 9);
        for (const QPoint place : places) {
            const auto colour =
                std::ranges::find_if(kColours, [&](const QColor& each) { return shows(picture, place, each); });
            seen += QString::number((colour - kColours.begin() + 1) % 9);
        }
        return seen;
    };
    const auto saved = [this] {
        return game.option("p0.game.ccol") + game.option("p0.game.ncol") + game.option("p0.game.field");
    };
    ASSERT_TRUE(game.start(project.folder()));
    ASSERT_TRUE(shoot(cell(5, 1)));
    ASSERT_TRUE(shoot(cell(5, 7)));
    // Only a field that has come to rest can be compared with the saved one.
    ASSERT_TRUE(awaitTurn());
    ASSERT_TRUE(game.quit());
    EXPECT_EQ(game.option("p0.game.shcnt"), "2");
    const QString left = saved();

    ASSERT_TRUE(game.start(project.folder()));
    ASSERT_TRUE(awaitTurn());
    EXPECT_TRUE(waitUntil([&] { return colours() == left; })) << colours() << '\n' << left;
    game.keepPicture("first-restored");
    // The option is empty until the first loss is counted; 20 shots are the limit.
    for (int shot = 0; shot < 20 && game.option("lost").isEmpty(); ++shot) {
        const QString shots = game.option("shots");
        // A click that comes too early does nothing.
        ASSERT_TRUE(waitUntil([&] {
            game.click(cell(5, 4));
            return game.option("shots") != shots || game.option("lost") == "1";
        }));
    }
    EXPECT_TRUE(game.awaitOption("lost", "1"));
    game.keepPicture("first-lost");
}

TEST_F(Bubbles, TheSecondIsWonByItsGoalFromTheEditorAndInItsBuild) {
    addLevel("colors='1' moves='20'", R"(<goal goal1007="3"/>
        <field>Y 1007 1007 Y Y 1 Y 1007 Y  * * * Y Y Y * * *</field>)");
    QString gun =
        QString(R"(<obj id="20" type="machine" x="340" y="520" res="%1" passClk="1"><st id="idle"/>)").arg(Effect);
    // Shows the sector of the aim as a height: sector 1 puts the white box at y = 500, sector 2 at
    // 520, sector 3 at 540. The closing tag is added in the call of write.
    for (int sector = 1; sector <= 3; ++sector)
        gun += QString(R"(<st id="st%1"><set obj="20" par="y" val="%2"/></st>)").arg(sector).arg(480 + 20 * sector);
    write("bs2",
          R"(levelFile="levels/bubbles.xml" addrow="0" curcnt="12" curminsc="0.2" curmaxsc="0.5" numAngles="3" lst="8"
          mouseMvList="20" trackFile="track.xml" trackTable="21")",
          R"(<tinds tstb1="22" tind1="23" tcnt11="24" tcnt21="25"/><gost obj="1" st="show_stat"/>)",
          gun + "</obj>" + counter(9, 700, 80) +
              QString(R"(<obj id="8" type="matchbattle" match="1" objehpc1="9"/>
              <obj id="21" type="table" x="5" y="10" w="190" h="200" fn="0" fs="8" fc1="ffffffff" bystr="1" passClk="1"/>
              <obj id="22" type="image" x="650" y="200" res="%1"/>
              <obj id="23" type="image" x="-99" res="%2">%3</obj>
              <obj id="26" type="bs2hint" bs="1" stub1="27" btnmine="28"/><obj id="27" type="image" x="700" y="400" res="%1"/>
              <obj id="28" type="button" x="-99" res="%4"><chg obj="1" par="hntt" val="1"/><nst obj="1" st="hint"/></obj>)")
                  .arg(Effect)
                  .arg(Joker)
                  .arg(counter(24, 50, 0) + counter(25, 90, 0))
                  .arg(Button));
    for (const QString wins : {"1", "2"}) {
        ASSERT_TRUE(wins == "1" ? game.start(game.exportBuild(project.projectFile()))
                                : game.startFromEditor(project.projectFile()));
        ASSERT_TRUE(awaitTurn());
        EXPECT_TRUE(awaitBubble({650, 200}, kRed));
        // The box starts at 520, the height of sector 2. A flat aim has to move it to 540 first,
        // or the wait for 520 below would prove nothing.
        game.press(kGun + QPoint(-150, -30));
        ASSERT_TRUE(game.awaitColour({340, 540}, Qt::white));
        game.moveTo(cell(1, 1));
        ASSERT_TRUE(game.awaitColour({340, 520}, Qt::white));
        game.keepPicture("second-aim");
        game.release(cell(1, 1));
        ASSERT_TRUE(awaitBubble(cell(0, 1), kBackground));
        ASSERT_TRUE(awaitTurn());
        // The button itself is placed off the screen at x = -99; the panel puts it where the stub,
        // object 27, is. The goal of three is reached by two at columns 1 and 2 and, with this
        // bomb, the one at column 7.
        game.click({700, 400});
        ASSERT_TRUE(awaitBubble(kGun, kBomb));
        game.keepPicture("second-mine");
        ASSERT_TRUE(shoot(cell(1, 7)));
        ASSERT_TRUE(game.awaitOption("won", wins));
        // The table gains a line of 20 pixels with each win: the first at y = 10, the second at y
        // = 30. A line counts as written when it differs from the strip at y = 400, which serves
        // as blank.
        ASSERT_TRUE(game.awaitPicture([&](const QImage& picture) {
            const QImage row = picture.copy(5, 10 + 20 * (wins.toInt() - 1), 190, 20);
            return row != picture.copy(5, 400, 190, 20) && shows(picture, cell(0, 0), kBackground);
        }));
        game.keepPicture("second-won");
        ASSERT_TRUE(wins == "2" || game.quit());
    }
}

TEST_F(Bubbles, TheSecondShowsItsSpecialBubblesAndTheirLabelsAlsoAfterARestart) {
    addLevel("colors='1'", R"(<field>1001 1002 1003 1004 10052 1006 1008 1009 100D
        Y 100B Y Y Y 1 1 Y 100B  Y Y Y Y 100A Y 100E Y Y  * * * * * * 100E 100B *</field>)");
    write("bs2", R"(levelFile="levels/bubbles.xml" addrow="0" save="1" opt="game")",
          R"(<fparfog num="3" eff="6" cnt="8"/><fparfire num="2" eff="6" effoff="-22" cnt="8"/><fpargear vel="300"/>)",
          counter(8, 0, 0, R"(vis="0")"));
    ASSERT_TRUE(game.start(project.folder()));
    ASSERT_TRUE(awaitTurn());
    for (const QPoint fog : {cell(1, 1), cell(1, 8), cell(3, 7)})
        EXPECT_TRUE(game.awaitColour(fog, Qt::white));
    ASSERT_TRUE(shoot(cell(4, 7)));
    // One of the two 100E bubbles is at cell(3, 6), and the 22 pixels above it match effoff="-22".
    EXPECT_TRUE(game.awaitColour(cell(3, 6) - QPoint(0, 22), Qt::white));
    game.keepPicture("second-labels");
    ASSERT_TRUE(shoot(cell(3, 4)));
    EXPECT_TRUE(awaitBubble(cell(2, 0), kBackground));
    game.keepPicture("second-gear");
    ASSERT_TRUE(game.quit());

    // The second start has to take the field from the saved options; read from the level file
    // again, cell(2, 0) would hold a bubble.
    ASSERT_TRUE(game.start(project.folder()));
    ASSERT_TRUE(awaitTurn());
    EXPECT_TRUE(game.awaitColour(cell(1, 8), Qt::white));
    for (const auto& [centre, colour] :
         {std::pair{cell(0, 0), kSpecial}, {cell(1, 0), kSeventh}, {cell(2, 0), kBackground}, {cell(3, 6), kSpecial}})
        EXPECT_TRUE(awaitBubble(centre, colour));
    game.keepPicture("second-restored");
    EXPECT_TRUE(game.quit());
}

TEST_F(Bubbles, TheFirstsSpecialBubblesAct) {
    addLevel("", "<field>7001 7 7002 7 1003 7 7 7004 7</field>");
    write("bs", R"(levelFile="levels/bubbles.xml" addrow="0")",
          R"(<fparhole tlf="600000" tmv="200" tda="200"/><fparthorn tlf="600000"/><fparsnowflake tlf="600000"/>
          <fparpest tlf="600000" tsk="200"/>)");
    ASSERT_TRUE(game.start(project.folder()));
    // Below the hole, the thorn, the snowflake and the pest, and the cell on which the effect of each plays.
    for (const auto& [target, effect] : {std::pair{cell(1, 0), cell(0, 0)},
                                         {cell(1, 2), cell(1, 2)},
                                         {cell(1, 4), cell(0, 4)},
                                         {cell(1, 6), cell(1, 6)}}) {
        ASSERT_TRUE(shoot(target));
        ASSERT_TRUE(game.awaitColour(effect, Qt::white));
    }
    // What the shots leave: nothing where the first two landed, a red bubble in place of 1003, and
    // a special one where the fourth came to rest.
    for (const auto& [centre, colour] :
         {std::pair{cell(1, 0), kBackground}, {cell(1, 2), kBackground}, {cell(0, 4), kRed}, {cell(1, 6), kSpecial}})
        EXPECT_TRUE(awaitBubble(centre, colour));
    game.keepPicture("first-specials");
    EXPECT_TRUE(game.quit());
}

struct EitherShooter : Bubbles, testing::WithParamInterface<const char*> {};

TEST_P(EitherShooter, GetsItsBombsFromTheButtonsOfAPanel) {
    const struct {
        const char* key;
        int hint;
        int column;
    } bombs[] = {{"btnmine", 1, 0}, {"btnbullet", 3, 4}, {"btncolor", 5, 7}};
    const auto placeOf = [](int hint) { return QPoint(700, 200 + 40 * hint); };
    QString panel = R"(<obj id="20" type="bs2hint" bs="1")";
    QString buttons;
    // The places 1 to 3 give the stubs the ids 31 to 33 and the buttons 41 to 43. The hints 1, 3
    // and 5 put them at y = 240, 320 and 400.
    for (int place = 0; const auto& bomb : bombs) {
        panel += QString(R"( stub%1="3%1" %2="4%1")").arg(++place).arg(bomb.key);
        buttons += QString(R"(<obj id="3%1" type="image" x="700" y="%2"/><obj id="4%1" type="button" x="-99" res="%3">
            <chg obj="1" par="hntt" val="%4"/><nst obj="1" st="hint"/></obj>)")
                       .arg(place)
                       .arg(placeOf(bomb.hint).y())
                       .arg(Button)
                       .arg(bomb.hint);
    }
    addLevel("", "<field>2 2 2 2 2 2 2 2 2</field>");
    write(GetParam(), R"(levelFile="levels/bubbles.xml" addrow="0")", {}, panel + "/>" + buttons);
    ASSERT_TRUE(game.start(project.folder()));
    for (const auto& bomb : bombs) {
        ASSERT_TRUE(awaitTurn());
        game.click(placeOf(bomb.hint));
        ASSERT_TRUE(awaitBubble(kGun, kBomb));
        // The target lies in the row below the bubbles, so the bomb goes off beside the cell that
        // is checked next.
        ASSERT_TRUE(shoot(cell(1, bomb.column)));
        ASSERT_TRUE(awaitBubble(cell(0, bomb.column), kBackground));
    }
    EXPECT_TRUE(game.awaitOption("won", "1"));
    EXPECT_TRUE(game.quit());
}

INSTANTIATE_TEST_SUITE_P(Bubbles, EitherShooter, testing::Values("bs", "bs2"),
                         [](const auto& each) { return each.param; });

TEST_F(Bubbles, EachKindOfLevelAnswersAShotInItsOwnWay) {
    // Text for whole rows of one token: rowsOf("Y", 10) has 90. In the first level the place is
    // (243, 42), the height of row 0 with the shift of row 1, where row 0's own bubbles do not
    // reach.
    const auto rowsOf = [](const char* token, int rows) { return QString(token).append(' ').repeated(9 * rows); };
    const struct {
        const char* attributes;
        QString field;
        int shots;
        QPoint place;
        QColor before;
        QColor after;
    } kinds[] = {{"pattern='1' maxRows='1' ha='12'", rowsOf("1", 1) + rowsOf("Y", 1), 1, cell(1, 0) - QPoint(0, 36),
                  kSeventh, kRed},
                 {"kind='1'", "1 1", 1, cell(1, 1), kBackground, kRed},
                 {"kind='2' maxRows='2'", rowsOf("Y", 10) + "* * * * 1", 2, cell(1, 0), kBackground, kSeventh}};
    write("bs2", R"(levelFile="levels/bubbles.xml")");
    for (int kind = 0; const auto& each : kinds) {
        // The screen stays the same; the level file is written anew for each kind, after the game
        // before has quit.
        addLevel(QString("colors='1' ") + each.attributes, "<field>" + each.field + "</field>");
        ASSERT_TRUE(game.start(project.folder()));
        ASSERT_TRUE(awaitTurn());
        EXPECT_TRUE(awaitBubble(each.place, each.before)) << kind;
        for (int shot = 0; shot < each.shots; ++shot)
            ASSERT_TRUE(shoot(kGun - QPoint(0, 100))) << kind;
        EXPECT_TRUE(awaitBubble(each.place, each.after)) << kind;
        game.keepPicture(QString("second-kind%1").arg(kind++));
        ASSERT_TRUE(game.quit());
    }
    EXPECT_EQ(game.option("lost"), "");
}

TEST_F(Bubbles, AllThreeTypesPlayAsTheEditorMakesThem) {
    project.addScreen(
        GameProject::tally(2, "won") +
        QString(R"(<obj id="3" type="image" x="750" y="300"/><obj id="4" type="image" x="-99" res="%1"/>)")
            .arg(Button));
    project.write();
    addLevel("", "<field>* * * * 1 1</field>");

    TestEditor editor;
    ASSERT_TRUE(editor.storage.openProject(project.projectFile()));
    level::SceneObject& scene = *editor.layout().findObject(2)->holdingScene();
    // Adds a block of the given kind and fills in its values. The lambda has to return nothing, as
    // ASSERT_GE leaves it with a plain return.
    const auto enter = [](level::SceneObject& object, const char* block, const level::PropertyList& values) {
        ASSERT_GE(object.addProperty(block), 0);
        for (const level::Property& pair : values)
            object.changeAddedProperty(pair.id, pair.value);
    };
    const auto addShooter = [&](const QString& type, const level::PropertyList& values) -> level::SceneObject& {
        level::SceneObject& shooter = editor.addObject(scene, type, type, values);
        // The same measures as in write, so cell, kGun and kNext hold here too once moved 200
        // pixels to the left for "bs" or to the right for "bs2".
        for (const auto& [key, value] : {std::pair{"br", "20"},
                                         {"brmx", "26"},
                                         {"bw", "42"},
                                         {"bh", "36"},
                                         {"fby", "500"},
                                         {"fdy", "45"},
                                         {"levelFile", "levels/bubbles.xml"}})
            shooter.changeProperty(key, value);
        enter(shooter, "gost", {{"obj", "2"}, {"st", "count"}});
        return shooter;
    };
    // The first of the colours that a new shooter has a block for.
    addShooter("bs", {{"x", "201"}, {"y", "305"}, {"res", QString::number(Backdrop)}}).changeAddedProperty("res", "2");
    const int second =
        addShooter("bs2", {{"x", "400"}, {"y", "20"}, {"w", "400"}, {"h", "570"}, {"fbx", "201"}, {"res1", "3"}}).id();
    editor.addObject(scene, "bs2hint", "panel", {{"bs", QString::number(second)}, {"stub1", "3"}, {"btnmine", "4"}});
    // The build and the editor's start both work from the project's files, so the changes have to
    // be saved first.
    ASSERT_TRUE(editor.storage.saveProject());
    editor.storage.closeProject();

    // Both shooters count in the same option, so it goes 1, 2 in the build and 3, 4 from the
    // editor.
    int wins = 0;
    for (const bool exported : {true, false}) {
        ASSERT_TRUE(exported ? game.start(game.exportBuild(project.projectFile()))
                             : game.startFromEditor(project.projectFile()));
        // The button is 60 wide around x = 750, so 725 is 5 pixels inside its left edge and beside
        // the label.
        EXPECT_TRUE(game.awaitColour({725, 300}, kBomb));
        for (const auto& [aside, colour] : {std::pair{QPoint(-200, 0), kColours[1]}, {QPoint(200, 0), kColours[2]}}) {
            for (const QPoint place : {cell(0, 4), kGun, kNext})
                ASSERT_TRUE(awaitBubble(place + aside, colour));
            game.keepPicture("made-in-editor");
            game.click(cell(1, 4) + aside);
            ASSERT_TRUE(game.awaitOption("won", QString::number(++wins)));
        }
        ASSERT_TRUE(!exported || game.quit());
    }
}

} // namespace
} // namespace tessarine::test
