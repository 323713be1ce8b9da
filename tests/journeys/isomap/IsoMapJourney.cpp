/*
 * Builds a small game in code, exports it and plays it through clicks on the window. A button
 * closes the short road, so the first mover must take the dear one, where a second mover stands in
 * its way. The test reads the outcome from pixel colours and from two tallies, so the images have
 * different colours.
 */
#include "tests/support/playing/GameProject.h"
#include "tests/support/playing/PlayedGame.h"

namespace tessarine::test {
namespace {

/// From the west a road leads over the middle to the east, and a dear one round by the north.
void buildVillage(GameProject& project) {
    project.addImage(1, GameProject::disc(40, Qt::red));
    project.addImage(2, GameProject::disc(40, Qt::blue));
    project.addImage(3, GameProject::box({120, 70}, Qt::white));
    project.addImage(4, GameProject::box({90, 90}, Qt::magenta));
    project.addImage(5, GameProject::box({80, 40}, Qt::yellow, "Go"));
    project.addImage(6, GameProject::box({800, 600}, Qt::darkGreen), QPoint());
    QList<QImage> digits;
    for (int digit = 0; digit < 10; ++digit)
        digits << GameProject::box({14, 20}, Qt::lightGray, QString::number(digit));
    project.addFrames(7, digits);
    // One call of arg fills all four places, since they share the marker %1: walks.arg(1) gives
    // the first mover the red disc throughout, walks.arg(2) the second one the blue disc.
    const QString walks = R"( res0="%1" res1="%1" res3="%1" res4="%1")";
    // Edges count the nodes from 0 in the order of the list: west 0, fork 1, middle 2, east 3,
    // north 4. So the edge from 2 to 3 is the road that the map's own n1 and n2 name, and that the
    // button closes.
    project.addScreen(R"(<obj id="1" type="image" res="6"/>
        <obj id="2" type="isomap" n1="middle" n2="east">
            <node nm="west" x="100" y="400"/><node nm="fork" x="250" y="400"/><node nm="middle" x="450" y="400"/>
            <node nm="east" x="700" y="400"/><node nm="north" x="450" y="200"/>
            <edge n1="0" n2="1" path="100,400,180,430,250,400"/><edge n1="1" n2="2" path="250,400,450,400"/>
            <edge n1="2" n2="3" path="450,400,700,400"/><edge n1="1" n2="4" weight="9" path="250,400,300,250,450,200"/>
            <edge n1="4" n2="3" path="450,200,620,250,700,400"/><crossroad n="1" nodes="1,2"/>
            <obj id="3" type="isomover" x="100" y="400" start="0" vel_max="200" mradius="40" digBg="3" digNorm="7" dy="-70")" +
                      walks.arg(1) + R"(>
                <act mtype="1" ico="4" ico_shift="-20" stype="2" stime="600000" atime="500" o_fail="1" obj="11" st="count" obj_w="5" st_w="on"/>
                <nst_finish obj="10" st="count"/></obj>
            <obj id="4" type="isomover" x="450" y="200" mtype="1" resad="1" fail_time="0" appear_time="200")" +
                      walks.arg(2) + R"(/></obj>
        <obj id="5" type="machine"><st id="idle"/><st id="on"><set obj="3" st="move_to_smooth"/></st></obj>
        <obj id="6" type="button" res="5" x="60" y="40"><nst obj="3" st="move_to_clicked"/><nst obj="2" st="disable_edge"/></obj>)" +
                      GameProject::tally(10, "arrived") + GameProject::tally(11, "met"));
    project.write();
}

TEST(IsoMap, AMoverGoesRoundAClosedEdgeActsOnAClickAndArrives) {
    GameProject project;
    buildVillage(project);
    PlayedGame game;
    ASSERT_TRUE(game.start(game.exportBuild(project.projectFile())));
    ASSERT_TRUE(game.awaitColour({100, 400}, Qt::red));
    // This click must come before the one on the button, which sends the mover to the place
    // clicked. The point is not exactly on the east node at 700,400, but near it.
    game.click({690, 420});
    game.click({60, 40});
    ASSERT_TRUE(game.awaitOption("met", "1")) << "the other stands on the way round";
    // The road from 300,250 to 450,200 passes through 375,225. The mover's dy of -70 lifts that to
    // 155.
    const QPoint onPanel(375, 155);
    ASSERT_TRUE(game.awaitColour(onPanel, Qt::white));
    game.keepPicture("mover-waits");
    game.click(onPanel);
    EXPECT_TRUE(game.awaitOption("arrived", "1"));
    EXPECT_TRUE(game.awaitColour({700, 400}, Qt::red));
    // Here the blue disc stood. The dark green of the background shows that it has gone.
    EXPECT_TRUE(game.awaitColour({450, 200}, Qt::darkGreen));
    EXPECT_TRUE(game.quit());
}

} // namespace
} // namespace tessarine::test
