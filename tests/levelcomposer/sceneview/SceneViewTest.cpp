/*
 * Drives a scene view by mouse, keyboard, menu and drop events and checks what it draws, selects
 * and writes into the scene objects. The fixture shows the view in a window with one red image in
 * the scene and sets the zoom to 100%. Tests give points in screen coordinates, which are mapped
 * through the canvas's view matrix before an event is sent. Results are read back as property
 * texts, as colours of a grabbed picture, or from the undo steps and the guides. Questions the
 * view asks take their replies from prompts.answers, so these must be set before the step that
 * asks.
 */
#include "tests/support/panels/PanelRig.h"

#include "levelcomposer/history/LogHistoryManager.h"
#include "levelcomposer/properties/ProjectPropertyBrowser.h"
#include "levelcomposer/properties/states/StateColumn.h"
#include "levelcomposer/sceneview/RenderWidget.h"
#include "levelcomposer/sceneview/SceneView.h"
#include "levelcomposer/sceneview/painting/ObjectGeometry.h"
#include "project/objects/ObjectIsomap.h"

#include <QLineEdit>
#include <QMainWindow>
#include <QMenu>
#include <QMimeData>
#include <QSettings>
#include <QTest>

namespace tessarine::level {
namespace {

using test::sendMouse;
using test::trigger;

// Members are built in the order of declaration: the red image, then the settings and the window,
// then the view, whose canvas the reference binds to. The window owns the view once it is the
// central widget, and being declared after the settings it is destroyed before them. The red image
// is 100 by 50 around its position, so at 100,100 it covers x 50 to 150 and y 75 to 125; most
// numbers in the tests follow from that.
struct SceneViewTest : testing::Test, test::PanelRig {
    SceneViewTest() {
        window.setCentralWidget(view);
        view->attachToWindow(window, settings);
        window.resize(800, 600);
        window.show();
        QCoreApplication::processEvents();
        // Read after the pending events have laid out the window and before zoom100 changes the
        // matrix. Adding canvas.pos() turns canvas coordinates into those of the viewport.
        openingView = canvas.viewMatrix().mapRect(QRect(0, 0, screen->getWidth(), screen->getHeight()));
        openingView.translate(canvas.pos());
        view->commands().zoom100->trigger();
    }
    // The matrix is asked for at each call, so points stay right after a test has changed the
    // zoom.
    QPoint pixel(QPoint point) { return canvas.viewMatrix().map(point); }
    // Moves halfway first, so that the view sees a drag in steps and not one jump; the release
    // comes where the last move ended.
    void drag(QPoint from, QPoint to) {
        sendMouse(canvas, QEvent::MouseButtonPress, pixel(from));
        sendMouse(canvas, QEvent::MouseMove, pixel((from + to) / 2));
        sendMouse(canvas, QEvent::MouseMove, pixel(to));
        sendMouse(canvas, QEvent::MouseButtonRelease, pixel(to));
    }
    void click(QPoint point) { drag(point, point); }
    // The grab starts at the screen's origin, so at 100% a pixel of the picture has the same
    // coordinates as the point on the screen. Points beyond 450 x 350 are outside it.
    QImage picture() { return canvas.grab(QRect(pixel({0, 0}), QSize(450, 350))).toImage(); }
    // The menu is filled for the given point, so the actions found in it depend on what lies
    // there. The result is false if the named action could not be run.
    bool runFromMenu(QPoint point, const char* name) {
        QMenu menu;
        view->fillContextMenu(menu, pixel(point));
        return trigger(menu, name);
    }
    static QString values(const SceneObject& object, const QStringList& ids = {"x", "y"}) {
        QStringList texts;
        for (const QString& id : ids)
            texts << object.value(id);
        return texts.join(' ');
    }

    SceneObject& red = addImage(*scene, 10, 100, 100);
    QSettings settings{folder / "window.ini", QSettings::IniFormat};
    QMainWindow window;
    SceneView* view = new SceneView(panels, editors);
    RenderWidget& canvas = view->state().canvas;
    /// Where the screen lay in the viewport before the zoom was set to 100%.
    QRect openingView;
};

TEST_F(SceneViewTest, AProjectOpensOnTheWholeOfItsScreen) {
    const QRect viewport = canvas.parentWidget()->rect();
    // At 100% the screen would not fit, so the checks below hold only if opening has zoomed out,
    // and by no more than needed.
    ASSERT_GT(screen->getWidth(), viewport.width());
    EXPECT_TRUE(viewport.contains(openingView));
    EXPECT_GT(openingView.width(), viewport.width() * 0.8);
}

TEST_F(SceneViewTest, ClickSelectsAndDragAndArrowsMove) {
    EXPECT_EQ(picture().pixelColor(150, 110), QColor(Qt::red));
    // The move of 30,20 takes the image to 130,120. Its right edge is then at x 180, which is
    // where the green of the selection is looked for.
    drag({110, 110}, {140, 130});
    EXPECT_EQ(treeObject, &red);
    EXPECT_EQ(picture().pixelColor(180, 110), QColor(Qt::green));
    // The cover spans x 80 to 180 and y 75 to 125 and lies above by its z, yet the selection's
    // edge must still show through.
    SceneObject& cover = addImage(*scene, 11, 130, 100, 6);
    cover.setFloatProperty("z", 1);
    EXPECT_EQ(picture().pixelColor(180, 110), QColor(Qt::green)) << "what is selected can be found";
    cover.setHiddenInGame(true);
    // Shift makes the arrow step 10 and a plain arrow steps 1: 130 + 10 = 140 and 120 - 1 = 119.
    QTest::keyClick(&canvas, Qt::Key_Right, Qt::ShiftModifier);
    QTest::keyClick(&canvas, Qt::Key_Up);
    EXPECT_EQ(values(red), "140 119");

    drag({150, 130}, {151, 131});
    EXPECT_EQ(values(red), "140 119") << "a click that has slipped";
    // Qt sends a double click in place of the second press, so a drag that follows a click quickly
    // begins with this event and must still move the object by its 10 pixels.
    sendMouse(canvas, QEvent::MouseButtonDblClick, pixel({150, 130}));
    sendMouse(canvas, QEvent::MouseMove, pixel({160, 130}));
    sendMouse(canvas, QEvent::MouseButtonRelease, pixel({160, 130}));
    EXPECT_EQ(values(red), "150 119") << "dragged right after a click";
}

TEST_F(SceneViewTest, APictureThatIsTooLargeToBeShownIsNamedOnce) {
    QImage wide(17'000, 1, QImage::Format_Mono);
    wide.fill(0);
    ASSERT_TRUE(wide.save(bases.shownImagePath(6)));
    addImage(*scene, 11, 300, 200, 6);
    QDialog other;
    other.setModal(true);
    other.show();
    // Events are processed after the grab so that a message queued by painting has a chance to
    // appear before the prompts are counted.
    const auto paint = [&] {
        EXPECT_EQ(picture().pixelColor(320, 210), QColor(Qt::black));
        QCoreApplication::processEvents();
    };
    // While another modal dialog is open the message has to wait. It comes once that dialog has
    // closed, and painting the same picture again must not repeat it.
    paint();
    EXPECT_EQ(prompts.shown.size(), 0U) << "A key for the other dialog would close this one.";
    other.close();
    EXPECT_TRUE(test::waitUntil([&] { return prompts.said("17000 x 1 pixels"); }));
    paint();
    EXPECT_EQ(prompts.shown.size(), 1U);
}

TEST_F(SceneViewTest, LocksAndSwitchesKeepThingsInPlace) {
    screen->setLocked(true);
    drag({110, 110}, {140, 130});
    QTest::keyClick(&canvas, Qt::Key_Right);
    screen->setLocked(false);
    // Nothing lies at 300,200, so this drag has no object to move even though the screen is
    // unlocked again.
    drag({300, 200}, {320, 200});
    view->commands().disableObjectMovements->trigger();
    drag({110, 110}, {140, 130});
    EXPECT_FALSE(document.isModified());

    // The second trigger switches the lock on movements off again; without it the scene could not
    // be dragged below.
    view->commands().disableObjectMovements->trigger();
    view->commands().moveSceneByMouse->trigger();
    drag({110, 110}, {140, 130});
    // The scene itself has taken the 30,20, while the image keeps its place within the scene.
    EXPECT_EQ(values(*scene) + ' ' + values(red), "30 20 100 100");
}

TEST_F(SceneViewTest, PickingFollowsDepthAlphaAndTransforms) {
    SceneObject& blue = addImage(*scene, 11, 100, 100, 6);
    // Both images share position and depth, so the one added later is on top. With an alpha of 0
    // it no longer takes the pick, and the red one beneath is found.
    EXPECT_EQ(findObjectAt(*screen, {100, 100}), &blue);
    blue.setFloatProperty("al", 0);
    EXPECT_EQ(findObjectAt(*screen, {100, 100}), &red);
    EXPECT_EQ(findObjectAt(*screen, {50, 100}), scene);
    // Turned by 90 degrees, the image reaches from y 50 to 150, so 100,140 is inside; unturned it
    // ended at y 125.
    red.setAngle(90);
    EXPECT_EQ(findObjectAt(*screen, {100, 140}), &red);

    Scene& upper = addScene(*screen, 4);
    SceneObject& front = addImage(upper, 13, 100, 75, 6);
    // A depth of -60 does not sink the image below the other scene's objects, because the order of
    // the scenes decides first. Only raising the other scene's z changes the pick.
    front.changeProperty("z", "-60");
    EXPECT_EQ(findObjectAt(*screen, {120, 110}), &front);
    scene->changeProperty("z", "1");
    EXPECT_NE(findObjectAt(*screen, {120, 110}), &front);
    upper.setHiddenInGame(true);

    // In a parent turned by 90 degrees the child's 100,0 lies at 100,200 on the screen. Dragging
    // it 10 to the right there is -10 along the parent's y, hence 100,-10; the child's own flip
    // plays no part.
    SceneObject& child = addImage(red, 12, 100, 0);
    child.setFloatProperty("fsx", 1);
    drag({100, 200}, {110, 200});
    EXPECT_EQ(values(child), "100 -10");
}

TEST_F(SceneViewTest, ScenesCoverEachOtherAsInTheGame) {
    addImage(addScene(*screen, 4), 11, 50, 50, 6);
    EXPECT_EQ(picture().pixelColor(120, 110), QColor(Qt::blue));
    // With equal depth the scene added later covers the first; a z of 1 brings the first one to
    // the front.
    scene->changeProperty("z", "1");
    EXPECT_EQ(picture().pixelColor(120, 110), QColor(Qt::red));
}

TEST_F(SceneViewTest, AnImageLiesOnItsOwnCorners) {
    PropertyList properties = red.properties();
    properties << Property{"useVertex", "1"};
    int number = 0;
    // The corners form a diamond around 250,50 relative to the image's position, so on the screen
    // its middle is 350,150 and it spans 300 to 400 by 100 to 200. The first two points checked
    // lie on either side of the middle; 305,105 is within the bounding box but outside the
    // diamond.
    for (const QPoint corner : {QPoint(250, 0), QPoint(200, 50), QPoint(250, 100), QPoint(300, 50)}) {
        ++number;
        properties << Property{QString("vertex_x%1").arg(number), QString::number(corner.x())}
                   << Property{QString("vertex_y%1").arg(number), QString::number(corner.y())};
    }
    red.setProperties(properties);
    const QImage shown = picture();
    EXPECT_EQ(shown.pixelColor(340, 150), QColor(Qt::red));
    EXPECT_EQ(shown.pixelColor(360, 150), QColor(Qt::red));
    EXPECT_NE(shown.pixelColor(305, 105), QColor(Qt::red));
}

TEST_F(SceneViewTest, FramesAndFillsLieWhereTheGameDrawsThem) {
    // The id is kept in the lambda and raised at each call, so every frame is a new object with an
    // id of its own.
    auto frame = [&, id = 30](const char* type, const char* align) mutable {
        SceneObject& object = addObject(*scene, ++id, type);
        object.setProperties({{"w", "60"}, {"h", "20"}, {"fs", "20"}, {"left", align}, {"cols", "6"}});
        return objectRect(object);
    };
    EXPECT_EQ(frame("counter", "0"), QRectF(-50, -10, 60, 20));
    EXPECT_EQ(frame("counter", "1"), QRectF(0, -10, 60, 20));
    EXPECT_EQ(frame("counter", "2"), QRectF(-25, -10, 60, 20));
    EXPECT_EQ(frame("memory", ""), QRectF(-30, -10, 60, 20));
    EXPECT_EQ(frame("match", ""), QRectF(-5, -5, 60, 20));
    EXPECT_EQ(frame("image", ""), QRectF(0, 0, 60, 20));
    SceneObject& board = addObject(*scene, 40, "match");
    // The stated 60 x 20 gives way to the token's image, 100 wide: six columns make 600 and two
    // rows 200. The origin is the middle of the first cell, hence -50,-50.
    board.setProperties({{"w", "60"}, {"h", "20"}, {"cols", "6"}, {"rows", "2"}, {"autosize", "1"}, {"token", "6"}});
    EXPECT_EQ(objectRect(board), QRectF(-50, -50, 600, 200)) << "with cells as large as their images";

    const QColor before = picture().pixelColor(300, 250);
    scene->setProperties(scene->properties() + PropertyList{{"fill", "ff00ff00"}});
    const QColor filled = picture().pixelColor(300, 250);
    EXPECT_TRUE(filled != before && filled.green() > 200);
}

TEST_F(SceneViewTest, WhatLiesInAnObjectThatDoesNotCarryItStaysWhereTheGameDrawsIt) {
    // The wallet's offset, turn, scale and alpha would all show in the child if it were carried.
    // The child is drawn, dragged and placed globally as if its own coordinates were those of the
    // scene.
    SceneObject& wallet =
        addObject(*scene, 20, "wallet", {{"x", "40"}, {"y", "30"}, {"ang", "90"}, {"sx", "2"}, {"al", "0"}});
    SceneObject& blue = addImage(wallet, 21, 300, 200, 6);
    EXPECT_EQ(picture().pixelColor(320, 210), QColor(Qt::blue));
    drag({300, 200}, {310, 190});
    EXPECT_EQ(values(blue), "310 190");
    blue.setGlobalPos(5, 6);
    EXPECT_EQ(values(blue), "5 6");
}

TEST_F(SceneViewTest, TheGlobalRectHoldsTheWholeSubtree) {
    SceneObject& group = addObject(*scene, 20, "image", {{"x", "10"}, {"y", "20"}, {"w", "30"}, {"h", "40"}});
    group.setFloatProperty("sx", 2);
    group.setPivotX(3);
    // The pivot is scaled with the object: 10 - 3 * 2 = 4 on the left, and the width of 30 becomes
    // 60.
    EXPECT_EQ(globalRect(group), QRect(4, 20, 60, 40));
    addObject(group, 21, "image", {{"x", "100"}, {"y", "-5"}, {"w", "10"}, {"h", "10"}});
    // The child's offset is added without the parent's scale, so it spans x 110 to 120 and y 15 to
    // 25. United with the parent, that gives 4 to 120 and 15 to 60.
    EXPECT_EQ(globalRect(group), QRect(4, 15, 116, 45));
}

TEST_F(SceneViewTest, HandlesScaleAndTurnInFewUndoStepsAndCanBeCancelled) {
    click({100, 100});
    view->commands().toggleObjectScale->trigger();
    // The lower right corner is pulled while the upper left stays at 50,75. The size grows to 200
    // x 75, so the scales are 2 and 1.5 and the centre moves to 150,112.5.
    drag({150, 125}, {250, 150});
    EXPECT_EQ(values(red, {"sx", "sy", "x", "y"}), "2 1.5 150 112.5");
    EXPECT_LE(history.edits.size(), 4U);
    // A click on an empty place must not drop the selection while the handles are shown, or Escape
    // would have nothing to restore.
    click({350, 250});
    EXPECT_TRUE(red.isSelected());
    QTest::keyClick(&canvas, Qt::Key_Escape);
    EXPECT_EQ(values(red, {"sx", "sy", "x", "y"}), "1 1 100 100");

    view->commands().toggleObjectRotation->trigger();
    // Seen from the centre, the pointer goes from 50,25 to -25,50, which is exactly a quarter
    // turn. A single undo takes the whole turn back.
    drag({150, 125}, {75, 150});
    EXPECT_EQ(red.value("ang"), "90");
    undo();
    EXPECT_EQ(red.value("ang"), "0");
}

TEST_F(SceneViewTest, EscapeCancelsOnlyWhatTheHandlesDid) {
    ProjectStructure structure(document);
    test::ManualClock clock;
    LogHistoryManager steps(structure, clock, 50);
    steps.log().setFolder(folder / "logs");
    steps.startLog("Demo");
    const auto stretch = [&] { drag({150, 125}, {250, 150}); };
    // Each case starts from the same values and an empty history, with the handles shown. The
    // reset has to come before steps.clear(), or it would itself be a step that can be undone.
    const auto afterEscape = [&](const std::function<void()>& edits) {
        for (const char* id : {"sx", "sy"})
            red.changeProperty(id, "1");
        for (const char* id : {"x", "y"})
            red.changeProperty(id, "100");
        steps.clear();
        click({100, 100});
        view->commands().toggleObjectScale->trigger();
        edits();
        QTest::keyClick(&canvas, Qt::Key_Escape);
        return values(red, {"sx", "sy", "x", "y"});
    };

    // Stands for an edit from outside the handles, which Escape must leave alone even if it came
    // after a stretch: scale and x go back, y stays 11.
    const auto type = [&] { red.changeProperty("y", "11"); };
    EXPECT_EQ(afterEscape([&] { type(); }), "1 1 100 11");
    EXPECT_EQ(afterEscape([&] { stretch(), type(); }), "1 1 100 11");
    EXPECT_EQ(afterEscape([&] { stretch(), type(), steps.undoAction(); }), "1 1 100 100");
    EXPECT_EQ(afterEscape([&] { type(), steps.undoAction(), stretch(); }), "1 1 100 100");
    EXPECT_TRUE(steps.redoAction() && red.value("y") == "11") << "what was undone before the drag";
    // Resetting the modified state marks the stretched values as the saved ones, and Escape does
    // not go back behind them.
    EXPECT_EQ(afterEscape([&] { stretch(), document.resetModified(); }), "2 1.5 150 112.5") << "and saved";
    const auto dragByTheMiddle = [&] { drag({120, 100}, {160, 100}); };
    EXPECT_EQ(afterEscape([&] { stretch(), dragByTheMiddle(); }), "1 1 100 100");
    // Escape leaves no undo steps behind for the edits it took back.
    EXPECT_TRUE(steps.undoList().empty());
    EXPECT_EQ(afterEscape([&] { stretch(), dragByTheMiddle(), steps.undoAction(); }), "1 1 100 100");
    EXPECT_FALSE(steps.redoAction()) << "which began where the object no longer is";
    EXPECT_EQ(afterEscape([&] { stretch(), steps.undoAction(); }), "1 1 100 100");
    EXPECT_TRUE(steps.redoAction() && red.value("sx") == "2");

    // The arrow key arrives between press and release, so its step is mixed into the stretch. Both
    // Escape and undoing to the very beginning must still reach the starting values.
    const auto stretchWithAnArrowKey = [&] {
        sendMouse(canvas, QEvent::MouseButtonPress, pixel({150, 125}));
        sendMouse(canvas, QEvent::MouseMove, pixel({250, 150}));
        QTest::keyClick(&canvas, Qt::Key_Right);
        sendMouse(canvas, QEvent::MouseButtonRelease, pixel({250, 150}));
    };
    EXPECT_EQ(afterEscape([&] { stretchWithAnArrowKey(); }), "1 1 100 100");
    afterEscape([&] {
        stretchWithAnArrowKey();
        while (steps.undoAction()) {
        }
        EXPECT_EQ(values(red, {"sx", "sy", "x", "y"}), "1 1 100 100");
    });

    // Applying ends the handles, so this drag from 100 to 120 is an ordinary edit made before they
    // are shown again. Escape goes back to 120 and no further.
    const auto dragWithoutHandles = [&] {
        view->commands().editObjectApply->trigger();
        drag({110, 100}, {130, 100});
        view->commands().toggleObjectScale->trigger();
    };
    // The menu action moves the left edge onto the guide. It is used while the handles are shown,
    // so Escape takes it back together with the drags.
    const auto snap = [&] {
        view->state().guides()->addGuide(true, 150, GuideType::Geometry);
        EXPECT_TRUE(runFromMenu({170, 100}, "actionSnapToGGuide2"));
    };
    EXPECT_EQ(afterEscape([&] { dragWithoutHandles(), dragByTheMiddle(), snap(), dragByTheMiddle(); }), "1 1 120 100");
    EXPECT_TRUE(steps.undoAction());
    EXPECT_EQ(values(red, {"x"}), "100") << "where the drag before the handles began";
    EXPECT_TRUE(steps.undoList().empty());
}

TEST_F(SceneViewTest, TheCacheShowsWhatDirectDrawingShows) {
    addImage(*scene, 11, 60, 90, 6).setZ(-1);
    SceneObject& front = addImage(*scene, 12, 170, 130, 6);
    view->commands().turboRender->trigger();
    // The press hits the red image where the front one does not cover it. Painting before the move
    // lets the view draw once with the object already held.
    sendMouse(canvas, QEvent::MouseButtonPress, pixel({115, 85}));
    picture();
    sendMouse(canvas, QEvent::MouseMove, pixel({125, 95}));
    const QImage dragged = picture();
    sendMouse(canvas, QEvent::MouseButtonRelease, pixel({125, 95}));
    // The dragged image must stay between its neighbours: above the one with z -1 and below the
    // one added later.
    EXPECT_EQ(dragged.pixelColor(80, 100), QColor(Qt::red));
    EXPECT_EQ(dragged.pixelColor(140, 120), QColor(Qt::blue));
    // A change made in code rather than by the mouse must reach the cached picture too; with the
    // front image gone from there, the red one shows.
    front.setX(300);
    EXPECT_EQ(picture().pixelColor(140, 120), QColor(Qt::red));
}

TEST_F(SceneViewTest, GuidesAreLaidSnappedToAndDeleted) {
    GuidesContainer& guides = *view->state().guides();
    // With no guide laid yet, there is nothing to snap to and the action cannot be run.
    EXPECT_FALSE(runFromMenu({80, 90}, "actionSnapToGGuide1"));
    for (const int y : {60, 40, 90})
        guides.addGuide(false, y, GuideType::Geometry);
    // The top edge at 75 is 15 away from both 60 and 90 and goes to 60, which puts the centre at
    // 85. The later action snaps the centre instead, from 85 to the guide at 90.
    EXPECT_TRUE(runFromMenu({80, 110}, "actionSnapToGGuide1"));
    EXPECT_EQ(values(red), "100 85");
    runFromMenu({80, 100}, "actionSnapToGGuide5");
    EXPECT_EQ(values(red), "100 90");

    view->commands().deleteAllGuides->trigger();
    runFromMenu({80, 100}, "actionGuides2");
    // The image now spans y 65 to 115 and x 50 to 150; the guides come in the order top, left,
    // bottom, right.
    EXPECT_EQ(guides.guides(), (QVector<Guide>{{false, 65}, {true, 50}, {false, 115}, {true, 150}}));
    // The drag starts well below the image, so it takes hold of the guide. Moved to 157, that
    // guide no longer lies on the object's border and survives the deletion of the object's
    // guides.
    drag({150, 250}, {157, 250});
    runFromMenu({80, 100}, "actionDeleteObjectGuides");
    EXPECT_EQ(guides.guides(), (QVector<Guide>{{true, 157}}));

    prompts.answers = {Answer::Yes};
    runFromMenu({157, 250}, "actionSnapNearbyObjects");
    EXPECT_EQ(calls, QStringList{"save"});
    // The right edge goes from 150 to the guide at 157, and the centre moves by the same 7.
    EXPECT_EQ(red.value("x"), "107");
}

TEST_F(SceneViewTest, OnlyWhatAGuideHasMarkedMovesOntoIt) {
    red.setX(158);
    const SceneObject& unmarked = addImage(red, 12, 10, 0);
    // The left edges start at 108 for red, 118 for the unmarked child and 91 for this one, with
    // the guide at 100. Moving red by -8 carries the unmarked child to 110, yet it keeps its own
    // x, so what snaps is settled before anything moves. The marked child ends at x 0, since red's
    // new position already puts its edge on 100.
    const SceneObject& marked = addImage(red, 13, -17, 60);
    view->state().guides()->addGuide(true, 100, GuideType::Geometry);
    prompts.answers = {Answer::No};
    ASSERT_TRUE(runFromMenu({100, 280}, "actionSnapNearbyObjects"));
    EXPECT_EQ(values(red, {"x"}), "150");
    EXPECT_EQ(values(unmarked, {"x"}), "10");
    EXPECT_EQ(values(marked, {"x"}), "0");
}

TEST_F(SceneViewTest, GuidesFollowScaledTurnedAndNestedObjects) {
    GuidesContainer& guides = *view->state().guides();
    red.setFloatProperty("sx", 0.1F);
    red.setAngle(90);
    runFromMenu({100, 100}, "actionGuides2");
    // Scaled to 10 x 50 and then turned, the image is 50 wide and 10 high around 100,100.
    EXPECT_EQ(guides.guides(), (QVector<Guide>{{false, 95}, {true, 75}, {false, 105}, {true, 125}}));
    red.setFloatProperty("sx", 0.5);

    // Half scale and the quarter turn put the child at 180,150 with its left edge at 155. Snapping
    // to the guide at 125 moves it 30 to the left on the screen, which is +30 along the parent's
    // y.
    SceneObject& child = addImage(red, 12, 100, -80);
    runFromMenu({180, 150}, "actionSnapToGGuide2");
    EXPECT_EQ(values(child), "100 -50");
}

TEST_F(SceneViewTest, AGuideIsPulledOutOfARuler) {
    QWidget& ruler = *view->findChild<QWidget*>("widget_roler_top");
    // The ruler that was pressed keeps receiving the mouse, so the point over the canvas is
    // expressed in the ruler's coordinates.
    const QPoint target = ruler.mapFromGlobal(canvas.mapToGlobal(pixel({200, 220})));
    sendMouse(ruler, QEvent::MouseButtonPress, {200, 5});
    sendMouse(ruler, QEvent::MouseMove, target);
    sendMouse(ruler, QEvent::MouseButtonRelease, target);
    EXPECT_EQ(view->state().guides()->guides(), (QVector<Guide>{{false, 220}}));
}

TEST_F(SceneViewTest, ZoomKeepsThePointUnderThePointer) {
    const QPoint before = canvas.mapToGlobal(pixel({300, 200}));
    // A delta of 12000 is a hundred notches of 120, far more than needed to reach the largest
    // zoom, 3. The event is ignored first because Qt creates it accepted, which would make the
    // check below meaningless.
    QWheelEvent wheel(pixel({300, 200}), before, {}, {0, 12000}, {}, Qt::ControlModifier, Qt::NoScrollPhase, false);
    wheel.ignore();
    QApplication::sendEvent(&canvas, &wheel);
    EXPECT_TRUE(wheel.isAccepted()) << "the scroll area would scroll as well";
    EXPECT_EQ(canvas.zoom(), 3);
    EXPECT_EQ(canvas.mapToGlobal(pixel({300, 200})), before);
}

TEST_F(SceneViewTest, DropsCreateObjectsInTheCurrentScene) {
    scene->setX(20);
    test::dropOn(canvas, pixel({220, 150}), *test::resourceDrag(DraggedType::Image, {6}));
    test::dropOn(canvas, pixel({0, 0}), *dragMimeData(encodeDrag(TextsDrag{"/project", "text", {9}})));
    EXPECT_FALSE(test::dropOn(canvas, pixel({0, 0}), *test::resourceDrag(DraggedType::Sound, {8})));
    test::dropOn(canvas, pixel({0, 0}), *test::resourceDrag(DraggedType::Model, {5}));
    ASSERT_EQ(scene->childCount(), 4);
    // The scene lies at x 20, so a drop at 220 becomes 200 within it. Width and height come from
    // the image.
    EXPECT_EQ(values(*scene->child(1), {"type", "nm", "res", "x", "y", "w", "h"}), "image blue 6 200 150 100 50");
    EXPECT_EQ(values(*scene->child(2), {"type", "txtID"}), "text 9");
    EXPECT_EQ(values(*scene->child(3), {"type", "mdl", "curs"}), "object3d 5 ") << "the cursor is an image too";

    document.setCurrentScene(nullptr);
    test::dropOn(canvas, pixel({0, 0}), *test::resourceDrag(DraggedType::Image, {6}));
    EXPECT_EQ(prompts.texts(), QStringList{"Select scene first!"});
}

TEST_F(SceneViewTest, APathOfAStateIsBuiltInTheParentsCoordinates) {
    // The half pixel shows the rounding: 115 - 5.5 = 109.5 is saved as 110, and 205 - 5.5 = 199.5
    // as 200.
    red.setX(5.5F);
    SceneObject& machine = addObject(red, 11, "machine");
    ObjectState& state = machine.addState();
    state.setAddedProperties({{"spline", "b"}, {"key", "10,20"}, {"spline", "e"}});
    auto* dialog = static_cast<ObjectStatesDialog*>(editors.showEditor(machine, PropertyTypeCode::StatesEditor));
    StateMachinePropertyBrowser& browser = dialog->currentColumn()->browser();
    browser.setCurrentItem(browser.findRow("key"));
    ASSERT_TRUE(trigger(*dialog, "buildSpline"));
    EXPECT_TRUE(view->isBuilding() && !dialog->isVisible());

    click({105, 200});
    click({205, 100});
    // Closing repeats the first knot, 10,20, at the end of the path, and a closed path takes no
    // further knots.
    trigger(window, "actionCloseUncloseSpline");
    EXPECT_FALSE(trigger(window, "actionAddSplineKnot"));
    drag({105, 200}, {115, 210});
    trigger(window, "actionDeleteAllSplineKnots");
    EXPECT_TRUE(prompts.said("Delete all spline knots."));
    trigger(window, "actionStopSplineBuildingWithSave");
    EXPECT_EQ(state.addedProperties().value("key"), "10,20,110,110,200,0,10,20");
    EXPECT_TRUE(!view->isBuilding() && dialog->isVisible());
}

TEST_F(SceneViewTest, APathLiesWhereTheGameFollowsItAndIsHitAtAnyZoom) {
    for (const char* scale : {"sx", "sy"})
        red.setFloatProperty(scale, 2);
    SceneObject& text = addObject(red, 11, "every", {{"x", "30"}, {"way", "10,20"}});
    ProjectPropertyBrowser panel(panels, editors);
    panel.setOwner(&text);
    panel.setCurrentItem(panel.findRow("way"));
    panel.pressCurrentRow();
    click({200, 160});
    // At a quarter of the size, the 8 units between the knot at 200 and the press at 208 are only
    // 2 pixels, so the knot is still hit.
    canvas.setZoom(0.25);
    trigger(window, "actionSelectSplineKnot");
    drag({208, 160}, {240, 160});
    trigger(window, "actionStopSplineBuildingWithSave");
    // The parent's scale of 2 and the object's x of 30 are taken out: (240 - 100) / 2 - 30 = 40
    // and (160 - 100) / 2 = 30. The knot goes to the pointer itself, without the 8 units it was
    // missed by.
    EXPECT_EQ(text.value("way"), "10,20,40,30");
}

// The least an editor needs, so that the test can end it with the result that starts the building
// of a graph.
struct MapDialog : ObjectEditorDialog {
    using ObjectEditorDialog::ObjectEditorDialog;
    void objectChanged() override {}
    [[nodiscard]] QString caption() const override { return "map"; }
};

TEST_F(SceneViewTest, AGraphIsBuiltAndSavedOnlyWithUniqueNames) {
    editors.registerEditor(PropertyTypeCode::IsomapEditor,
                           [&](QWidget* parent) { return new MapDialog(panels, parent); });
    SceneObject& map = addObject(*scene, 11, "isomap", {{"x", "10"}});
    ObjectIsomap(*map.specialData()).setGraph({{"gone", 0, 0}, {"a", 10, 10}}, {{0, 1, 0, 1, "0,0,5,5,10,10"}});
    editors.showEditor(map, PropertyTypeCode::IsomapEditor)->done(ObjectEditorDialog::kBuildGraph);

    // The map lies at x 10, so the new node is at 210,110 in its coordinates. Typing "a" then
    // gives it the name of a node that exists already.
    click({220, 110});
    trigger(window, "actionSelectGraphNode");
    click({220, 110});
    auto* name = window.findChild<QLineEdit*>("graphNodeNameLineEdit");
    QTest::keyClicks(name, "a");
    trigger(window, "actionEdge_mode");
    // Clicking the node a in edge mode joins the selected node to it. Deleting the node at 0,0
    // afterwards also removes that node's edge.
    click({20, 10});
    trigger(window, "actionDeleteGraphNode");
    click({10, 0});
    prompts.answers = {Answer::Yes, Answer::Yes};
    trigger(window, "actionStopGraphBuildingWithoutSave");
    EXPECT_TRUE(prompts.said("have the same name: a") && view->isBuilding());

    trigger(window, "actionSelectGraphNode");
    QTest::keyClicks(name, "2");
    QTest::keyClick(&canvas, Qt::Key_Down);
    trigger(window, "actionStopGraphBuildingWithoutSave");
    const ObjectIsomap saved(*map.specialData());
    EXPECT_EQ(saved.getNodes(), (QList<GraphNode>{{"a", 10, 10}, {"a2", 210, 111}}));
    // Deleting the first node shifts the indexes, so the edge runs from 1 to 0. Its middle,
    // 110,60, was set halfway between 210,110 and 10,10; the arrow key then moved only the end at
    // the node, to 111.
    EXPECT_EQ(saved.getEdges(), (QList<GraphEdgeInfo>{{1, 0, 0, 3, "210,111,110,60,10,10"}}));
}

TEST_F(SceneViewTest, ClosingTheProjectEndsEveryMode) {
    // The callback fails the test if it is called, so unloading must end the building without
    // handing over a path.
    editors.splineEditor(red, "1,2", [](const QString&) { ADD_FAILURE(); });
    ASSERT_TRUE(view->isBuilding());
    document.unloadProject();
    // A click and a repaint after unloading make sure the view can still take events with no
    // project.
    click({100, 100});
    picture();
    EXPECT_FALSE(view->isBuilding());
}

} // namespace
} // namespace tessarine::level
