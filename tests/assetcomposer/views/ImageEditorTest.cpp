/*
 * Checks picture editing from the bottom up: the document with its pixels, pivot and shapes, its
 * way from and to an image resource, the eraser, and then the dialog, driven by clicks and typed
 * values. Loading trims a picture to its opaque part, so document coordinates differ from those
 * stored in the node. Edits stay in the document, where undo and redo walk through them, until a
 * save writes file and node. The dialog tests share a 10 by 4 picture whose pivot starts at (5,
 * 2), and that pivot is the origin of the scene they click in.
 */
#include "tests/support/assets/AssetProject.h"

#include "assetcomposer/views/editor/TImageShapeViewer.h"
#include "assetcomposer/views/editor/TShapeEditorDialog.h"
#include "assetcomposer/views/editor/document/ImageStorage.h"
#include "assetcomposer/views/editor/items/PolyEditor.h"
#include "assetcomposer/views/editor/items/ResizableRect.h"
#include "common/ui/Controls.h"

#include <QListWidget>
#include <QTest>

namespace tessarine::assets {
namespace {

using Rule = ImageDocument::PivotRule;

QImage opaque(int width, int height) {
    QImage image(width, height, QImage::Format_ARGB32);
    image.fill(Qt::red);
    return image;
}

TEST(ImageDocument, PivotAndShapesFollowThePictureWhenLoadingTrimsIt) {
    ImageDocument document;
    // Copying from outside an image yields transparent pixels, so this is a 14 by 12 picture with
    // its opaque part at (5, 3). The 2 is added to the given coordinates before the trimmed margin
    // is taken off: the pivot becomes (4 + 2 - 5, 2 + 2 - 3) = (1, 1).
    document.load(opaque(4, 4).copy(-5, -3, 14, 12), 2, {4, 2}, {.polygons = {QPolygonF({QPointF(3, 1)})}});

    EXPECT_EQ(document.image().size(), QSize(4, 4));
    EXPECT_EQ(document.pivot(), QPointF(1, 1));
    EXPECT_EQ(document.shapes().polygons[0][0], QPointF(0, 0));
}

TEST(ImageDocument, OperationsKeepThePivotOnItsPointAndAreUndone) {
    struct Case {
        std::function<void(ImageDocument&)> operation;
        QSize size;
        QPointF pivot;
    };
    // The start is 10 by 4 with the pivot at (2, 1). A quarter turn takes (x, y) to (4 - y, x),
    // here (3, 2), and mirroring takes x to 10 - 2 = 8. A crop with true is cut to the picture, so
    // rows -2 to 3 leave a height of 3; with false the picture may grow. LastAnchor here means the
    // centre in whole pixels, 5 / 2 = 2, and a frame that starts at 0.5 must not become 6 wide.
    const Case cases[] = {
        {[](auto& d) { d.applyRotate(90); }, {4, 10}, {3, 2}},
        {[](auto& d) { d.applyTransform(2, 0.5); }, {20, 2}, {4, 0.5}},
        {[](auto& d) { d.applyTransform(-1, 1); }, {10, 4}, {8, 1}},
        {[](auto& d) { d.applyCrop(QRectF(1, -2, 5, 5), true, Rule::KeepOnPicture); }, {5, 3}, {1, 1}},
        {[](auto& d) { d.applyCrop(QRectF(-1, -2, 13, 8), false, Rule::KeepOnPicture); }, {13, 8}, {3, 3}},
        {[](auto& d) { d.applyCrop(QRectF(0, 0, 5, 4), true, Rule::LastAnchor); }, {5, 4}, {2, 2}},
        {[](auto& d) { d.applyCrop(QRectF(0.5, 0, 5, 4), true, Rule::LastAnchor); }, {5, 4}, {2, 2}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(&one - cases);
        ImageDocument document;
        document.load(opaque(10, 4), 0, {2, 1}, {});
        one.operation(document);
        document.undo();
        EXPECT_EQ(document.image(), opaque(10, 4));
        EXPECT_EQ(document.pivot(), QPointF(2, 1));
        // The result is compared after a redo, so each case covers both directions.
        document.redo();
        EXPECT_EQ(document.image().size(), one.size);
        EXPECT_EQ(document.pivot(), one.pivot);
    }
}

TEST(ImageDocument, StepsBackThroughPivotsShapesAndOperationsInTurn) {
    const QPolygonF area({QPointF(3, 1), QPointF(5, 1), QPointF(4, 3)});
    ImageDocument document;
    document.load(opaque(10, 4), 0, {2, 1}, {.polygons = {area}});
    document.anchorPivot(PivotAnchor::TopLeft);
    document.anchorPivot(PivotAnchor::Centre);
    document.applyRotate(90);
    // This changes the shapes through a reference and announces no step, yet undo has to treat it
    // as one.
    document.shapes().polygons.clear();

    const auto state = [&] {
        return std::tuple(document.image().width(), document.pivot(), document.shapes().polygons.size());
    };
    // Width, pivot and number of polygons after each step. The turn takes the pivot from (5, 2) to
    // (4 - 2, 5).
    const std::tuple<int, QPointF, int> states[] = {
        {10, {2, 1}, 1}, {10, {0, 0}, 1}, {10, {5, 2}, 1}, {4, {2, 5}, 1}, {4, {2, 5}, 0}};
    for (int step = 3; step >= 0; --step) {
        document.undo();
        EXPECT_EQ(state(), states[step]) << step;
    }
    // One undo too many must change nothing. If it were counted, the first redo would lead to
    // state 0 instead of 1.
    document.undo();
    for (int step = 1; step <= 4; ++step) {
        document.redo();
        EXPECT_EQ(state(), states[step]) << step;
    }
}

TEST(ImageStorage, EncodesAJpegAgainOnlyWhenItsPixelsHaveChanged) {
    test::AssetProject assets;
    const QString source = assets.picture("photo.jpg", {24, 16}, {3, 3, 9, 7});
    ASSERT_TRUE(QImage(source).save(source, "jpg", 100));
    TImageResource& photo = *assets.base().addImage(source);
    ImageDocument document;
    loadImage(photo, document);

    // A pivot is kept in the node, so the file must keep its bytes: encoding a JPEG again would
    // cost quality.
    document.setPivot({1, 2});
    ASSERT_TRUE(saveImage(document, photo));
    EXPECT_EQ(photo.pivot(), QPoint(1, 2));
    EXPECT_EQ(assets.folder.read("project/main/photo.jpg"), assets.folder.read("art/photo.jpg"));

    document.applyRotate(90);
    ASSERT_TRUE(saveImage(document, photo));
    EXPECT_EQ(QImage(photo.filePath()).size(), QSize(16, 24));
}

TEST(ImageStorage, ANewPivotLeavesAPictureItsMarginsAndItsShapesTheirPlace) {
    test::AssetProject assets;
    TImageResource& walls =
        *assets.base().addImage(assets.picture("walls.png", {40, 30}, {20, 10, 8, 6}), {.border = 2, .crop = false});
    // These shapes count from the corner of the whole 40 by 30 picture, while the document holds
    // the opaque 8 by 6 part at (20, 10).
    const HitShapes shapes{{7}, {QPolygonF(QRectF(20, 10, 8, 6))}, QPolygonF(QRectF(21, 11, 4, 4))};
    writeShapes(shapes, walls.node());
    const QByteArray file = assets.folder.read("project/main/walls.png");
    ImageDocument document;
    loadImage(walls, document);
    document.setPivot({1, 2});
    ASSERT_TRUE(saveImage(document, walls));
    EXPECT_EQ(assets.folder.read("project/main/walls.png"), file);
    // The pivot (1, 2) of the trimmed part is (20 + 1, 10 + 2) in the whole picture.
    EXPECT_EQ(test::attributesOf(walls.node(), "cw ch px py"), "cw=40 ch=30 px=21 py=12");
    EXPECT_EQ(readShapes(walls.node()), shapes);
}

TEST(ImageStorage, AJpegThatBecomesTransparentIsStoredAsAPng) {
    test::AssetProject assets;
    const QString source = assets.picture("photo.jpg");
    ASSERT_TRUE(opaque(24, 16).save(source));
    TImageResource& photo = *assets.base().addImage(source);
    ImageDocument document;
    loadImage(photo, document);
    Eraser eraser(document.image());
    // A hard brush at full opacity leaves alpha 0 at its centre, which a JPEG cannot hold.
    eraser.beginStroke({4, 100, 100}, {12, 8});
    document.applyErase(eraser, Rule::KeepOnPicture);

    // The answers are taken in order. No makes the save fail and leaves the resource as it was,
    // while the document keeps the erased pixels for the second attempt.
    assets.prompts.answers = {Answer::No, Answer::Yes};
    EXPECT_FALSE(saveImage(document, photo));
    EXPECT_EQ(photo.fileName(), "photo.jpg");
    ASSERT_TRUE(saveImage(document, photo));
    EXPECT_EQ(photo.fileName(), "photo.png");
    EXPECT_EQ(qAlpha(QImage(photo.filePath()).pixel(12, 8)), 0);
}

TEST(ImageStorage, AnEditedLayerKeepsItsPlaceOnTheCanvas) {
    const QSize canvas(40, 30);
    test::AssetProject project;
    TImageResource* image =
        project.base().addImage(project.picture("a.png", canvas, {20, 10, 8, 6}), {.pivot = QPoint(4, 3), .border = 0});
    ImageDocument document;
    loadImage(*image, document);
    // The crop begins at (2, 1) within the layer, so the layer's place on the canvas goes from
    // (20, 10) to (22, 11). The canvas size in sw and sh must not follow the crop.
    document.applyCrop(QRectF(2, 1, 6, 5), true, Rule::LastAnchor);
    document.setPivot({1, 1});
    ASSERT_TRUE(saveImage(document, *image));
    EXPECT_EQ(test::attributesOf(image->node(), "cx cy cw ch px py sw sh"),
              "cx=22 cy=11 cw=6 ch=5 px=1 py=1 sw=40 sh=30");
}

TEST(Eraser, FadesTowardsTheRimAndStepsThroughStrokes) {
    Eraser eraser(opaque(40, 10));
    // A brush is given as radius, hardness and opacity. At hardness 0 the effect falls evenly
    // towards the rim: opacity 50 leaves 127 in the middle, half of that effect at 2 of 4 pixels
    // leaves 191, and at 4 pixels nothing is taken. The point (0.5, 0.5) is the middle of pixel
    // (0, 0).
    eraser.beginStroke({4, 0, 50}, {0.5, 0.5});
    eraser.beginStroke({3, 100, 100}, {20, 5});
    // With a radius of 3 the first dab at 20 does not reach pixel 31, so that pixel shows whether
    // the stroke went on.
    eraser.continueStroke({30.5, 5});
    const auto alphaAt = [&](int x, int y) { return qAlpha(eraser.image().pixel(x, y)); };

    EXPECT_THAT((std::array{alphaAt(0, 0), alphaAt(2, 0), alphaAt(4, 0), alphaAt(31, 5)}),
                testing::ElementsAre(127, 191, 255, 0));
    EXPECT_EQ(eraser.strokeTexts(), QStringList({"4,0,50|0.5:0.5;", "3,100,100|20:5;30.5:5;"}));
    eraser.undo();
    EXPECT_EQ(alphaAt(0, 0), 127);
    EXPECT_EQ(alphaAt(31, 5), 255);
    eraser.redo();
    EXPECT_EQ(alphaAt(31, 5), 0);
}

// Opens the editor on a fresh picture. The order of the members matters: the picture needs the
// project in the base class, the dialog needs the picture, and the viewer is found inside the
// dialog. The dialog is shown so that isVisible() can tell later whether it has closed.
struct ShapeEditorTest : testing::Test, test::AssetProject {
    TImageResource& image = *base().addImage(picture("hero.png", {10, 4}));
    TShapeEditorDialog dialog{image};
    TImageShapeViewer& viewer = *dialog.findChild<TImageShapeViewer*>();

    ShapeEditorTest() { dialog.show(); }
    void click(const QString& name) { dialog.findChild<QAbstractButton*>(name)->click(); }
    QDoubleSpinBox& field(const QString& name) { return *dialog.findChild<QDoubleSpinBox*>(name); }
    // Scene points count from the pivot, so (-5, -2) is the top left corner of the fresh picture.
    void pressAt(QPointF scenePoint) {
        QTest::mouseClick(viewer.viewport(), Qt::LeftButton, {}, viewer.mapFromScene(scenePoint));
    }

    // Turns the picture to 4 by 10, with an undo and a redo on the way, and adds a circle. The
    // click 30 units from the pivot sets the radius to 30.
    void rotateAndAddCircle() {
        click("button_mode_rotate");
        field("spinbox_transform_ang").setValue(90);
        for (const char* button :
             {"button_rotate_apply", "button_mode_undo", "button_mode_redo", "button_mode_shape", "button_shape_Add"})
            click(button);
        pressAt({30, 0});
    }
};

TEST_F(ShapeEditorTest, SaveWritesPictureAndShapesAndKeepsTheSettings) {
    // The dialog is already open, so saving must not put back settings it may have read earlier.
    image.setName("renamed");
    image.setDynamic(true);
    image.setHasMask(true);
    rotateAndAddCircle();
    dialog.accept();

    EXPECT_EQ(QImage(image.filePath()).size(), QSize(4, 10));
    EXPECT_EQ(test::attributesOf(image.node(), "nm modified dyn hasmask px py"),
              "nm=renamed modified=1 dyn=1 hasmask=1 px=2 py=5");
    EXPECT_EQ(readShapes(image.node()).circleRadii, QList<double>{30});
}

TEST_F(ShapeEditorTest, CancelChangesNothingAndEscapeAsksFirst) {
    rotateAndAddCircle();
    // No answer is prepared for the prompt, and the dialog then stays open; the cancel button
    // closes it at once.
    QTest::keyClick(&dialog, Qt::Key_Escape);
    EXPECT_TRUE(dialog.isVisible());
    click("cancelButton");
    EXPECT_FALSE(dialog.isVisible());
    EXPECT_EQ(QImage(image.filePath()).size(), QSize(10, 4));
    EXPECT_EQ(image.node().child("shapes"), nullptr);
}

TEST_F(ShapeEditorTest, APolygonIsClosedOnItsFirstPoint) {
    for (const char* button : {"button_mode_shape", "radioButton_shapePoly", "button_shape_Add"})
        click(button);
    for (QPointF point : {QPointF(-5, -2), QPointF(25, -2), QPointF(60, 60), QPointF(70, 60)})
        pressAt(point);
    // Delete takes back the fourth point and the two undos the third and second; the redo returns
    // the second. In picture coordinates (0, 0) and (30, 0) are left.
    QTest::keyClick(&viewer, Qt::Key_Delete);
    for (const char* button : {"button_mode_undo", "button_mode_undo", "button_mode_redo"})
        click(button);
    // The first click sets the third point, (30, 20). The next is near enough to the first point
    // to close the polygon, so the last one adds nothing.
    for (QPointF point : {QPointF(25, 18), QPointF(-4, -1), QPointF(90, 90)})
        pressAt(point);
    dialog.accept();
    EXPECT_EQ(image.node().child("shapes")->child("shape")->attribute("v"), "0,0,30,0,30,20");

    TShapeEditorDialog again(image);
    again.findChild<QAbstractButton*>("button_mode_shape")->click();
    EXPECT_EQ(again.findChild<QListWidget*>("list_shapes")->count(), 1);
}

TEST_F(ShapeEditorTest, UndoTakesBackOneDraggedPoint) {
    for (const char* button : {"button_mode_shape", "radioButton_shapeMorph", "button_shape_Add"})
        click(button);
    for (int drag = 1; drag <= 2; ++drag) {
        const QList<QGraphicsItem*> items = viewer.scene()->items();
        // A scene lists its topmost item first, so this picks the uppermost drag point.
        const auto last = std::ranges::find_if(items, [](auto* item) { return dynamic_cast<PolyDragPoint*>(item); });
        const QPoint from = viewer.mapFromScene((*last)->scenePos());
        QTest::mousePress(viewer.viewport(), Qt::LeftButton, {}, from);
        // The event names the left button as held, which makes the move part of a drag.
        QMouseEvent move(QEvent::MouseMove, from + QPoint(0, 20), Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(viewer.viewport(), &move);
        QTest::mouseRelease(viewer.viewport(), Qt::LeftButton, {}, from + QPoint(0, 20));
    }
    click("button_mode_undo");
    dialog.accept();
    // The corner starts at (0, 4) and the first drag adds 20; the undo must take back no more than
    // the second.
    EXPECT_EQ(readShapes(image.node()).morphPolygon.value(3), QPointF(0, 24));
}

TEST_F(ShapeEditorTest, ADeletedShapeComesBackAndThePivotStays) {
    // The pivot goes to the top left before any shape is added, so an undo that reached back too
    // far would show in it.
    click("button_mode_pivot");
    click("button_pivot_1");
    for (const char* button : {"button_mode_shape", "button_shape_Add", "button_shape_End", "button_shape_Add"})
        click(button);
    auto& shapes = *dialog.findChild<QListWidget*>("list_shapes");
    click("button_shape_Delete");
    EXPECT_EQ(shapes.count(), 1);
    click("button_mode_undo");
    EXPECT_EQ(shapes.count(), 2);
    click("button_mode_redo");
    dialog.accept();
    EXPECT_EQ(readShapes(image.node()).circleRadii.size(), 1);
    EXPECT_EQ(image.pivot(), QPoint(0, 0));
}

TEST_F(ShapeEditorTest, StrokesAreNotDiscardedUnaskedAndAnEmptyPictureIsNotSaved) {
    click("button_mode_erase");
    // At full hardness and opacity one dab in the middle wipes out the whole small picture.
    for (const char* name : {"spinBox_erase_bhard", "spinBox_erase_bopacity"})
        dialog.findChild<QSpinBox*>(name)->setValue(100);
    pressAt({0, 0});
    click("button_mode_crop");
    // Changing the mode would lose the stroke, so the preferred answer is No and the erase button
    // has to stay the active one.
    EXPECT_EQ(prompts.shown.back().preferred, Answer::No);
    EXPECT_EQ(dialog.findChild<QWidget*>("button_mode_erase")->styleSheet(), "button_active");

    click("button_erase_apply");
    dialog.accept();
    EXPECT_TRUE(prompts.said("empty"));
    EXPECT_EQ(QImage(image.filePath()).size(), QSize(10, 4));
}

TEST_F(ShapeEditorTest, SaveWritesTheStrokesThatItShows) {
    click("button_mode_erase");
    // The stroke is not applied with its button, so saving has to take it in. The scene's origin
    // lies at pixel (5, 2).
    pressAt({0, 0});
    dialog.accept();
    EXPECT_FALSE(dialog.isVisible());
    EXPECT_LT(qAlpha(QImage(image.filePath()).pixel(5, 2)), 255);
}

TEST_F(ShapeEditorTest, SaveWritesTheTurnAndTheSizeThatItShowsAndAsksOnlyAboutACropFrame) {
    click("button_mode_scale");
    // A typed size that is not applied yet already counts as a change when Escape is pressed.
    dialog.findChild<QSpinBox*>("spinbox_transform_x")->setValue(30);
    QTest::keyClick(&dialog, Qt::Key_Escape);
    EXPECT_TRUE(dialog.isVisible());
    click("button_transform_apply");
    click("button_mode_crop");
    field("spinbox_crop_ang").setValue(90);
    // A crop frame that is not applied makes saving ask. This is the second prompt after the one
    // for Escape, and without an answer the dialog stays.
    dialog.accept();
    EXPECT_TRUE(dialog.isVisible());
    EXPECT_EQ(prompts.shown.size(), 2U);

    // The Yes is for the third prompt, which comes from leaving the crop mode. The turn typed
    // afterwards is written unasked and makes 4 by 30 out of 30 by 4.
    prompts.answers = {Answer::Yes};
    click("button_mode_rotate");
    field("spinbox_transform_ang").setValue(90);
    dialog.accept();
    EXPECT_FALSE(dialog.isVisible());
    EXPECT_EQ(QImage(image.filePath()).size(), QSize(4, 30));
    EXPECT_EQ(prompts.shown.size(), 3U);
}

TEST_F(ShapeEditorTest, APictureThatWasRepaintedMeanwhileIsNotOverwrittenUnasked) {
    image.frame().cx = 3;
    // The file changes while the open dialog still holds the 10 by 4 picture. A new pivot needs no
    // new pixels, so the save keeps this file and just brings cw up to 20.
    ASSERT_TRUE(opaque(20, 8).save(image.filePath()));
    click("button_pivot_1");
    dialog.accept();
    EXPECT_EQ(QImage(image.filePath()), opaque(20, 8));
    EXPECT_EQ(test::attributesOf(image.node(), "px py cx cw"), "px=0 py=0 cx=3 cw=20");

    click("button_mode_rotate");
    field("spinbox_transform_ang").setValue(90);
    click("button_rotate_apply");
    // The turn has changed the pixels, so saving would replace the newer file and has to ask. Yes
    // writes the dialog's own picture, 4 by 10, not the repainted one turned.
    prompts.answers = {Answer::No, Answer::Yes};
    dialog.accept();
    EXPECT_EQ(QImage(image.filePath()).size(), QSize(20, 8));
    dialog.accept();
    EXPECT_EQ(QImage(image.filePath()).size(), QSize(4, 10));
}

TEST_F(ShapeEditorTest, APolygonThatIsSavedFollowsAPictureThatWasRepaintedMeanwhile) {
    writeShapes({{}, {QVector{QPointF(0, 0), QPointF(4, 0), QPointF(4, 4)}}}, image.node());
    // The fixture's dialog was opened before the shapes were written, so a second one loads them.
    TShapeEditorDialog again(image);
    ASSERT_TRUE(opaque(20, 8).save(image.filePath()));
    again.accept();
    EXPECT_EQ(image.pivot(), QPoint(10, 4));
    // The pivot stays central and moves by (5, 2). The polygon moves with it and is not scaled:
    // (4, 4) becomes (9, 6).
    EXPECT_EQ(image.node().child("shapes")->child("shape")->attribute("v"), "5,2,9,2,9,6");
}

TEST_F(ShapeEditorTest, AFrameThatIsLeftInTheMiddleOfADragComesBackWhole) {
    const auto shownHandles = [&] {
        return std::ranges::count_if(viewer.scene()->items(), [](const QGraphicsItem* item) {
            return item->isVisible() && dynamic_cast<const DraggableItem*>(item);
        });
    };
    click("button_mode_crop");
    EXPECT_EQ(shownHandles(), 1 + ResizableRect::AnchorCount);
    // The press begins a drag that hides handles, and no release follows. The mode button is
    // therefore clicked in mid-drag, and after the second click the handles must be back.
    QTest::mousePress(viewer.viewport(), Qt::LeftButton, {}, viewer.mapFromScene(QPointF(0, 0)));
    EXPECT_LT(shownHandles(), 1 + ResizableRect::AnchorCount);
    click("button_mode_crop");
    click("button_mode_crop");
    EXPECT_EQ(shownHandles(), 1 + ResizableRect::AnchorCount);
}

TEST_F(ShapeEditorTest, TypedValuesScaleAndCrop) {
    click("button_mode_scale");
    click("checkBox_scale_sync");
    // With both scales tied together, a factor of 2 for the width makes the height 4 * 2 = 8.
    field("spinbox_transform_sx").setValue(2);
    EXPECT_EQ(dialog.findChild<QSpinBox*>("spinbox_transform_y")->value(), 8);
    click("button_transform_apply");
    click("button_mode_crop");
    // The value comes round to 400 - 720 = -320, which is the same direction.
    field("spinbox_crop_ang").setValue(400);
    EXPECT_EQ(field("spinbox_crop_ang").value(), -320);
    field("spinbox_crop_ang").setValue(0);
    dialog.findChild<QSpinBox*>("spinbox_crop_w")->setValue(7);
    click("button_crop_apply");
    dialog.accept();
    EXPECT_EQ(QImage(image.filePath()).size(), QSize(7, 8));
}

} // namespace
} // namespace tessarine::assets
