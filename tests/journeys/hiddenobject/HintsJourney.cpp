/*
 * Builds a zoomed-in room with a button for each hint, writes it as a project and plays it in the
 * real game, judging the result by pixel colours and by the saved tally. A test calls build()
 * before it starts the game, with the attributes that make its list of things special, and then
 * use(), which waits for a button to be ready and clicks it. The shared fixture holds the buttons'
 * places and the part of the window that is searched for the marker. The parameterised fixture
 * runs the same room once for each anomaly that recolours the wall.
 */
#include "tests/journeys/hiddenobject/Attic.h"

namespace tessarine::test {
namespace {

// The loop in build() makes buttons 31 to 41 from this, and each has its own hnt element in the
// overlay, so a change here needs one there too.
constexpr int kHints = 11;
constexpr QColor kButton{240, 200, 0};
constexpr QColor kWaitingButton{90, 90, 90};

/// A room that is zoomed in, with a button for each hint down the left side.
struct Hints : Attic {
    // The attributes are pasted as they are into the opening tag of the hidlst, so an empty string
    // leaves a plain game. The project is written at the end, and what is added later would not be
    // in it.
    void build(const QString& listAttributes) {
        project.addImage(14, GameProject::box({800, 600}, Qt::black));
        project.addImage(15, GameProject::disc(150, Qt::white));
        project.addImage(16, GameProject::box({40, 40}, kWaitingButton));
        QString buttons;
        // Image and object share a number: type 3 gives image 33 and object 33 at y 135.
        for (int type = 1; type <= kHints; ++type) {
            project.addImage(30 + type, GameProject::box({40, 40}, kButton, QString::number(type)));
            buttons +=
                QString(
                    R"(<obj id="%1" type="button" res="%1" dis="16" x="25" y="%2"><nst obj="50" st="start"/></obj>)")
                    .arg(30 + type)
                    .arg(type * 45);
        }
        // The states beg and end only turn the opacity to 1 and 0, so a hint is seen exactly while
        // its machine is in beg. Both strings go into one arg() call, which never looks for place
        // marks in what it has just put in.
        const auto shown = [](int id, int image, const QString& more, const QString& content = {}) {
            return QString(
                       R"(<obj id="%1" type="machine" res="%2" passClk="1" %3><st id="end"><init al="0"/></st><st id="beg"><init al="1"/></st>
                <st id="over"/><st id="stop_birth"/>%4</obj>)")
                .arg(id)
                .arg(image)
                .arg(more, content);
        };
        // The effect lies around the whole room, and the list picks one of its two matrices by
        // tag. A wall of 200, 170, 120 becomes 40, 34, 48 with the first (a fifth of red and
        // green, 0.4 of blue) and 55, 85, 135 with the second, which takes each channel from 255.
        // The tests expect these very colours.
        project.addScreen(
            R"(<obj id="60" type="effect" passClk="2"><awl tag="1" r="0.2,0,0,0" g="0,0.2,0,0" b="0,0,0.4,0" lr="60"/>
                <awl tag="2" r="-1,0,0,1" g="0,-1,0,1" b="0,0,-1,1" lr="1"/>)" +
                QString(kRoom).arg(109) + "</obj>" + things(100) + shown(61, 12, R"(z="9")") +
                shown(62, 14, R"(z="5")") +
                shown(63, 15, R"(z="5" w="150" h="150")", R"(<obj id="64" type="image" res="12"/>)") +
                shown(65, 12, R"(z="9" al="0")") + shown(66, 14, R"(z="8" sy="0.3")") +
                R"(<obj id="67" type="machine"><st id="zoom"><set obj="9500" par="sx" val="1.5"/><set obj="9500" par="sy" val="1.5"/></st></obj>)",
            kScene);
        // The list refers by number to objects of the screen (60 and 66) and of the overlay (50,
        // 110, 111, 112). The charge time of button 33 is so long that the first test still finds
        // it grey at its end.
        project.addOverlay(
            table(110) +
            R"(<obj id="111" type="flyer" fltype="1" state="end" fn="0" num="1" tot="1" r="0" tmLife="700"/>
            <obj id="100" type="hidlst" table="110" hint="50" vf="700" tmGm="3000000" timer="112" )" +
            listAttributes + R"(>
                <hlPars wait="0" dt="200" fl="111"/><nightPars ef="60" eftag="1"/><colInvPars ef="60" eftags="2"/><smokePars ef="66"/>
                <nstOk obj="1" st="count"/></obj>
            <obj id="112" type="timer" x="700" y="30" fn="0" fs="24" fc="ffffffff"/>
            <obj id="50" type="hiddenhint" anim_scene="9500"><hnt1 button="31" hint="61" v_ellipse="60"/><hnt2 time="4000" button="32" hint="62"/>
                <hnt3 time="4000" button="33" hint="61" chargeable="1" charge_time="3000000"/><hnt4 time="4000" button="34" hint="63" hint_all="1"/><hnt5 time="4000" button="35"/>
                <hnt6 button="36" tail="61" ptr="65" tm="4000"/><hnt7 button="37" tail="61" ptr="65" tm="4000"/><hnt8 button="38" tm="4000"/>
                <hnt9 button="39" etm="300"/><hnt10 button="40" ef="60" er="400" tm="4000"/><hnt11 button="41"/></obj>)" +
            buttons + GameProject::tally(1, "won"));
        project.write();
    }
    // The same step of 45 as in build(), so button(3) is the point 12, 135 on object 33.
    static QPoint button(int type) { return {12, type * 45}; }
    // Waiting for the ready colour also waits for an earlier hint to end. A failed wait leaves
    // only this method, and the test goes on.
    void use(int type) {
        ASSERT_TRUE(game.awaitColour(button(type), kButton));
        game.click(button(type));
    }
    /// Only then is the hat that far out.
    [[nodiscard]] bool isZoomedIn() const { return game.awaitColour({730, 147}, kColours[2]); }

    // Reaches from x 50 to 799 and from y 50 to 509, which leaves out the column of buttons and
    // the words below the room.
    const QRect scene{50, 50, 750, 460};
};

TEST_F(Hints, EachShowsItsObjectOnAStageThatZoomsOutAndComesBack) {
    build("");
    ASSERT_TRUE(game.start(game.exportBuild(project.projectFile())));
    const auto marker = [&](int type) {
        // The type is captured by value, since the inner function is called long after marker()
        // has returned.
        return [this, type] {
            return game.awaitPicture([&](const QImage& picture) {
                if (pixelsOf(picture, kMarker, scene) > 20)
                    return true;
                // On a busy machine it can come and go between two looks.
                if (PlayedGame::isNear(picture.pixelColor(button(type)), kButton))
                    game.click(button(type));
                return false;
            });
        };
    };
    // Hint 2 covers the wall with the black picture of object 62, and hint 4 shows the white disc
    // of object 63. Hint 8 has no picture of its own to look for, so the grey buttons must do.
    const std::pair<int, std::function<bool()>> hints[] = {
        {1, marker(1)},
        {2, [&] { return game.awaitColour(kBareWall, Qt::black) && sees(0); }},
        {3, marker(3)},
        {4,
         [&] {
             return game.awaitColour({450, 300}, Qt::white) && sees(1);
         }},
        {5,
         [&] {
             return game.awaitPicture([&](const QImage& picture) {
                 // All three things are counted in the same picture, and it does not matter which
                 // of them is away.
                 return std::ranges::count_if(std::array{0, 1, 2}, [&](int thing) {
                            return PlayedGame::isNear(picture.pixelColor(on(thing)), kColours[thing]);
                        }) == 2;
             });
         }},
        {6, marker(6)},
        {7, marker(7)},
        {8, [&] { return game.awaitColour(button(1), kWaitingButton); }}};
    for (const auto& [type, isShown] : hints) {
        ASSERT_TRUE(isZoomedIn());
        use(type);
        EXPECT_TRUE(isShown()) << type;
        game.keepPicture(QString("hint-%1").arg(type));
        // Button 1 tells for all types that the hint is over. Button 3 could not, as it stays grey
        // from its own hint onwards.
        ASSERT_TRUE(game.awaitColour(button(1), kButton));
    }
    EXPECT_TRUE(game.awaitColour(button(3), kWaitingButton)) << "it is still charging";
    // Comes last because it wins the game, after which no hint could be tried.
    use(9);
    EXPECT_TRUE(game.awaitOption("won", "1"));
    EXPECT_TRUE(game.quit());
}

TEST_F(Hints, TheLampLightsTheNightAndTheLastHintEndsIt) {
    build(R"(anom="2")");
    ASSERT_TRUE(game.start(project.folder()));
    ASSERT_TRUE(game.awaitColour(kBareWall, {40, 34, 48}));
    game.keepPicture("night");
    // The light has to come and go again before the last hint is used, or the wall's own colour at
    // the end might still be the lamp's.
    use(10);
    EXPECT_TRUE(game.awaitColour(kBareWall, kWall));
    EXPECT_TRUE(game.awaitColour(kBareWall, {40, 34, 48}));
    use(11);
    EXPECT_TRUE(game.awaitColour({790, 60}, kWall));
}

TEST_F(Hints, TheLastOneBringsVanishedLettersBack) {
    build(R"(anom="1")");
    ASSERT_TRUE(game.start(project.folder()));
    // A single letter stays in the middle of its cell, and a whole word reaches this far to the right.
    const QRect lastLetter(418, 530, 30, 50);
    // Seeing the wall first makes sure that the room is drawn. A picture without black letters
    // could otherwise be one from before.
    ASSERT_TRUE(game.awaitColour(kBareWall, kWall));
    EXPECT_TRUE(
        game.awaitPicture([&](const QImage& picture) { return pixelsOf(picture, Qt::black, lastLetter) == 0; }));
    game.keepPicture("letters-gone");
    use(11);
    EXPECT_TRUE(seesSome(Qt::black, lastLetter));
}

/// The number of an anomaly, and what it makes of the wall.
struct Anomalies : Hints, testing::WithParamInterface<std::pair<int, QColor>> {};

TEST_P(Anomalies, ShowInAMirroredSceneUntilTheyAreStopped) {
    build(QString(R"(anom="%1" invProb="100")").arg(GetParam().first));
    ASSERT_TRUE(game.start(project.folder()));
    // In a window 800 wide, the hat of isZoomedIn() at x 730 is found at x 70 when mirrored.
    EXPECT_TRUE(game.awaitColour({800 - 730, 147}, kColours[2]));
    EXPECT_TRUE(game.awaitColour(kBareWall, GetParam().second));
    use(11);
    EXPECT_TRUE(game.awaitColour(kBareWall, kWall));
}

// Anomaly 3 uses the inverting matrix of the effect, and anomaly 4 draws the smoke of object 66,
// whose picture is black.
INSTANTIATE_TEST_SUITE_P(ColoursAndSmoke, Anomalies,
                         testing::Values(std::pair{3, QColor(55, 85, 135)}, std::pair{4, QColor(Qt::black)}));

} // namespace
} // namespace tessarine::test
