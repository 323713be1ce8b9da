/*
 * Checks that the resources of an asset base keep their XML attributes and the files in
 * project/main in step. The tests make source files with picture() or artFile(), add them through
 * base(), change them and compare the element with attributesOf() and the folder with baseFiles().
 * Where the stored form matters, reopen() comes in between, and the resource is then looked up
 * again with find() instead of using the earlier pointer. Messages are collected in prompts, whose
 * queued answers are used up in order. The border and hit shape functions are also called
 * directly, without a project.
 */
#include "assetcomposer/base/resources/HitShapes.h"
#include "assetcomposer/base/resources/Pictures.h"
#include "tests/support/assets/AssetProject.h"

namespace tessarine::assets {
namespace {

using test::attributesOf;
using testing::ElementsAre;
using testing::IsEmpty;

struct Resources : testing::Test, test::AssetProject {};

TEST_F(Resources, AnImageIsCroppedBorderedAndMasked) {
    TImageResource* image = base().addImage(picture("a.png", {40, 40}, {10, 5, 10, 10}), {.border = 2});
    image->setHasMask(true);
    // cx and cy tell where the visible 10 by 10 part lay in the source, and px and py are its
    // centre. cw and ch leave out the border, while the file is 10 + 2 * 2 = 14 pixels wide.
    EXPECT_EQ(attributesOf(image->node(), "cx cy cw ch px py bs tx hasmask"),
              "cx=10 cy=5 cw=10 ch=10 px=5 py=5 bs=2 tx=2 hasmask=1");
    EXPECT_EQ(pictureSize(image->filePath()), QSize(14, 14));
    // The mask has one bit per pixel, without the border and without padding at the end of a row:
    // 10 * 10 = 100 bits fill twelve bytes and the upper half of a thirteenth.
    EXPECT_EQ(folder.read("project/main/a.msk"), QByteArray(12, '\xFF') + '\xF0');

    const QImage bordered(image->filePath());
    ASSERT_TRUE(image->setBorderSize(0));
    EXPECT_EQ(pictureSize(image->filePath()), QSize(10, 10));
    ASSERT_TRUE(image->setBorderSize(2));
    EXPECT_EQ(QImage(image->filePath()), bordered);
    // The file now has a size that the element does not know. Taking off the border must go by the
    // file: 34 by 24 less 2 on each side leaves 30 by 20.
    ASSERT_TRUE(bordered.scaled(34, 24).save(image->filePath()));
    ASSERT_TRUE(image->setBorderSize(0));
    EXPECT_EQ(QImage(image->filePath()), bordered.scaled(34, 24).copy(2, 2, 30, 20));
    image->setHasMask(false);
    EXPECT_THAT(baseFiles(), ElementsAre("a.png"));
}

TEST_F(Resources, TheParametersAndOptionsShapeANewImage) {
    // The crop starts at (10, 5), so the source centre (20, 20) gives px = 20 - 10 = 10, while the
    // centre of the 10 pixel high result gives py = 5. The last option is the border, which the
    // system image and the JPEG go without.
    project->options() = {PivotPlacement::SourceCenter, PivotPlacement::ResultCenter, 1};
    const struct {
        const char* name;
        ImageParameters parameters;
        const char* expected;
    } cases[] = {
        {"plain.png", {}, "cw=10 px=10 py=5 bs=1 bss=0"},
        {"whole.png", {.crop = false}, "cw=40 px=20 py=20 bs=1 bss=0"},
        {"pivot.png", {.pivot = QPoint(7, 8)}, "cw=10 px=7 py=8 bs=1 bss=0"},
        {"system.png", {.systemImage = true}, "cw=40 px=0 py=0 bs=0 bss=0"},
        {"photo.jpg", {}, "cw=40 px=20 py=20 bs=0 bss=1"},
    };
    for (const auto& [name, parameters, expected] : cases) {
        const TImageResource* image = base().addImage(picture(name, {40, 40}, {10, 5, 10, 10}), parameters);
        EXPECT_EQ(attributesOf(image->node(), "cw px py bs bss"), expected) << name;
    }
    EXPECT_EQ(folder.read("project/main/photo.jpg"), folder.read("art/photo.jpg"));
    EXPECT_EQ(find<TImageResource>("system")->id(), 0);
}

TEST(Border, RepeatsTheEdgeWithTransparencyAsWhite) {
    QImage picture(2, 1, QImage::Format_ARGB32);
    picture.setPixel(0, 0, 0x01102030);
    picture.setPixel(1, 0, 0);
    EXPECT_EQ(opaqueBounds(picture), QRect(0, 0, 1, 1));
    const QImage framed = withBorder(picture, 1);
    for (const int y : {0, 2}) {
        EXPECT_EQ(framed.pixel(0, y), 0x01102030U);
        // Next to a fully transparent pixel the border becomes white with alpha 0, while the pixel
        // itself stays 0 inside the 4 by 3 result.
        EXPECT_EQ(framed.pixel(2, y), 0x00FFFFFFU);
        EXPECT_EQ(framed.pixel(3, y), 0x00FFFFFFU);
    }
    EXPECT_EQ(framed.pixel(2, 1), 0U);
}

TEST(HitShapes, AreWrittenOnceAndLeaveNoEmptyList) {
    XmlElement image("img");
    const HitShapes shapes{{7}, {QVector{QPointF(0, 0), QPointF(12.5, 3)}}, QPolygonF({QPointF(1, 2)})};
    writeShapes(shapes, image);
    // The second call must replace the first list; if it appended, each shape would be read back
    // twice.
    writeShapes(shapes, image);
    EXPECT_EQ(readShapes(image), shapes);
    EXPECT_EQ(image.child("shapes")->children()[1]->attribute("v"), "0,0,12.5,3");
    writeShapes({}, image);
    EXPECT_EQ(image.child("shapes"), nullptr);
}

TEST(HitShapes, AMorphOutlineRunsClockwiseFromTheTopLeft) {
    const QPolygonF outline({QPointF(10, 10), QPointF(0, 0), QPointF(0, 10), QPointF(10, 0)});
    // order holds indices into the given points: 1 is (0, 0), 3 is (10, 0), 0 is (10, 10) and 2 is
    // (0, 10), which is clockwise with y pointing down.
    EXPECT_EQ(normalizeMorphPolygon(outline).order, QList<int>({1, 3, 0, 2}));
}

TEST_F(Resources, ABadPictureAddsNothing) {
    for (const QString& file :
         {artFile("junk.png"), picture("huge.png", {kLargestPictureSide + 1, 1}), folder / "art/missing.png"}) {
        prompts.shown.clear();
        EXPECT_EQ(base().addImage(file), nullptr);
        EXPECT_TRUE(prompts.said(file));
    }
    EXPECT_THAT(baseFiles(), IsEmpty());
    EXPECT_THAT(base().document().child("images")->children(), IsEmpty());
}

TEST_F(Resources, AReplacedImageKeepsItsIdAndGetsANewMask) {
    TImageResource* image = base().addImage(picture("a.png"));
    image->setHasMask(true);
    image->setName("hero");
    image->setDynamic(true);
    // The second part of the pair is the file name to store, so edit.png lands as a.png. Without
    // keepName, as in the later replacement, the name comes from the file.
    ASSERT_TRUE(image->replaceImage({picture("edit.png", {8, 8}), "a.png"}, {.keepName = true}));
    EXPECT_EQ(attributesOf(image->node(), "nm id src dyn cw"), "nm=hero id=1 src=a.png dyn=1 cw=8");
    EXPECT_EQ(folder.read("project/main/a.msk").size(), 8);

    ASSERT_TRUE(image->setBorderSize(3));
    image->frame().bss = true;
    ASSERT_TRUE(image->replaceImage(picture("b.png", {3, 3})));
    EXPECT_EQ(attributesOf(image->node(), "nm id src dyn bs bss hasmask"),
              "nm=b id=1 src=b.png dyn=1 bs=3 bss=1 hasmask=1");
    // The last of 3 by 3 pixels is the ninth bit and so lies in the second byte of the new mask.
    // Black stands for a visible pixel.
    EXPECT_EQ(image->readMask().pixel(2, 2), qRgb(0, 0, 0));
}

TEST_F(Resources, AReplacedImageKeepsItsPivotOnTheSameCanvas) {
    const QSize canvas(20, 20);
    const struct {
        QSize canvas;
        QRect visible;
        QPoint pivot;
    } versions[] = {
        {canvas, {4, 4, 10, 10}, {1, 9}},
        {canvas, {3, 2, 14, 11}, {2, 11}},
        {{30, 20}, {3, 4, 10, 10}, {5, 5}},
    };
    // The pivot (1, 9) in a crop at (4, 4) is the canvas point (5, 13). With the crop at (3, 2) it
    // becomes (5 - 3, 13 - 2) = (2, 11). The third canvas has another size, so the old point means
    // nothing there and the pivot returns to the centre, (5, 5).
    for (const auto& version : versions) {
        TImageResource* image = base().addImage(picture("a.png", canvas, {4, 4, 10, 10}), {.pivot = QPoint(1, 9)});
        EXPECT_TRUE(image->replaceImage(picture("new/a.png", version.canvas, version.visible)));
        EXPECT_EQ(image->pivot(), version.pivot);
        base().removeChild(*image);
    }

    // An import may cut the margins that the former one has, or adds the picture again that it had cut out.
    TImageResource* bar =
        base().addImage(picture("bar.png", canvas, {4, 4, 10, 10}), {.pivot = QPoint(), .crop = false});
    // The pivot stays on the corner of the canvas. Once 4 pixels are cut off at the left and top,
    // that corner is at (-4, -4) as seen from the picture.
    EXPECT_TRUE(bar->replaceImage(picture("new/bar.png", canvas, {4, 4, 10, 10}), {.crop = true}));
    EXPECT_EQ(bar->pivot(), QPoint(-4, -4));
    // The new file is as large as the part cut out before, so it takes that part's place on the
    // canvas and the pivot stays.
    EXPECT_TRUE(bar->replaceImage(picture("cut/bar.png", {10, 10})));
    EXPECT_EQ(attributesOf(bar->node(), "cx cy px py"), "cx=4 cy=4 px=-4 py=-4");
    TImageResource* strip =
        base().addImage(picture("s.png", canvas, {4, 4, 10, 10}), {.pivot = QPoint(), .crop = false});
    EXPECT_TRUE(strip->replaceImage(picture("cut/s.png", {10, 10})));
    EXPECT_EQ(attributesOf(strip->node(), "cx cy px py"), "cx=4 cy=4 px=-4 py=-4");
}

TEST_F(Resources, AnAnimationsFramesShareOnePivot) {
    TAnimationResource* walk = base().addAnimation(
        "walk", {picture("1.png", {40, 40}, {10, 0, 20, 40}), picture("2.png", {40, 40}), picture("3.png", {8, 8})});
    EXPECT_TRUE(prompts.said("Size of the imgs:\n3.png\n"));
    EXPECT_EQ(attributesOf(walk->node(), "frames_order offpx sw"), "frames_order=0, 1, 2 offpx=20 sw=40");
    // A frame stores the shared pivot relative to its own crop, so px + cx is 40 throughout: 30 +
    // 10, 45 - 5 and 36 + 4.
    walk->setPivotX(40, true);
    walk->setFrameEditMode(true);
    walk->setSelectedFrame(1);
    // In frame edit mode this moves the selected frame alone: px goes from 40 to 45 and cx from 0
    // to -5.
    walk->changePivotX(5, true);
    ASSERT_TRUE(walk->replaceFrameFile(2, picture("x.png", {40, 40}, {4, 4, 4, 4})));
    reopen();

    walk = find<TAnimationResource>("walk");
    QStringList frames;
    for (const auto& frame : walk->node().children())
        frames << attributesOf(*frame, "src px cx");
    EXPECT_THAT(frames, ElementsAre("src=1.png px=30 cx=10", "src=2.png px=45 cx=-5", "src=x.png px=36 cx=4"));
    // Another frame already uses 1.png, so the third one cannot take that file name.
    EXPECT_FALSE(walk->replaceFrameFile(2, picture("1.png")));
    EXPECT_THAT(baseFiles(), ElementsAre("walk/1.png", "walk/2.png", "walk/x.png"));
}

TEST_F(Resources, AnAnimationsOrderFollowsItsFrames) {
    TAnimationResource* walk = base().addAnimation("walk", {picture("w.1.png"), picture("w.2.png")});
    // Ignore passes over w.1.png, w.3.png then joins as frame 2, and Cancel at w.2.png ends the
    // call before never.png.
    prompts.answers = {Answer::Ignore, Answer::Cancel};
    walk->addFrames({picture("w.1.png"), picture("w.3.png"), picture("w.2.png"), picture("never.png")});
    // A position without a duration gets 100, and frame 7 is dropped because it does not exist.
    walk->setOrder({{0, 150}, {1}, {2}, {2}, {1}, {0}, {7}});
    EXPECT_EQ(attributesOf(walk->node(), "frames_order frames_duration"),
              "frames_order=0,1,2,2,1,0 frames_duration=150,100,100,100,100,100");

    // Deleting a frame removes its positions and moves the later indices down: 0,1,2,2,1,0 becomes
    // 1,2,2,1 and then 0,1,1,0.
    walk->deleteFrames({0});
    ASSERT_TRUE(walk->setName("run"));
    EXPECT_FALSE(walk->setName("../run"));
    reopen();
    EXPECT_EQ(attributesOf(find<TAnimationResource>("run")->node(), "frames_order frames_duration"),
              "frames_order=0,1,1,0 frames_duration=-");
    EXPECT_EQ(find<TAnimationResource>("run")->frameAtPosition(0)->src, "w.2.png");
    EXPECT_THAT(baseFiles(), ElementsAre("run/w.2.png", "run/w.3.png"));
}

TEST_F(Resources, AFontKeepsItsOwnIdAndItsCoefficients) {
    adder.addFonts(base(), {artFile("a.ttf"), artFile("b.ttf")});
    auto* font = find<TFontResource>("b");
    // Font ids count from 0, apart from the object ids, so a.ttf has font id 0 and object id 1.
    EXPECT_FALSE(font->changeFontId(0));
    EXPECT_TRUE(prompts.said("Font with id:0 already exist! \n Existing font objID: 1"));
    font->applyCoefficients({{"koef", 1.2}, {"koef_de", 0.9}});
    // A call gives the whole set, so koef_de, which is missing here, must lose its locale element.
    font->applyCoefficients({{"koef", 1.2}, {"koef_fr", 1}});
    reopen();

    font = find<TFontResource>("b");
    EXPECT_EQ(attributesOf(font->node(), "fntid koef"), "fntid=1 koef=1.2");
    EXPECT_EQ(attributesOf(*font->node().child("locale"), "name koef"), "name=fr koef=1");
    EXPECT_THAT(font->coefficients().keys(), ElementsAre("koef", "koef_fr"));
}

TEST_F(Resources, RenamingAFolderCarriesEverythingInIt) {
    TResourcesDir* effects = base().addFolder("fx");
    const TMPResource* fire = effects->addMagicParticles(artFile("fire.ptc"), picture("spark.png"));
    base().addContainer("ui");
    folder.write("project/main/stale/left.txt", "x");
    // A container has the name ui, stale exists on disk alone, and the other names would lead to a
    // different directory.
    for (const char* refused : {"ui", "..", "a/b", "a\\b", "stale"}) {
        prompts.shown.clear();
        EXPECT_FALSE(effects->setName(refused)) << refused;
        EXPECT_EQ(prompts.shown.size(), 1) << refused;
    }
    ASSERT_TRUE(effects->setName("effects"));
    for (const auto& child : fire->node().children())
        EXPECT_EQ(child->attribute("dir"), "effects/");
    EXPECT_THAT(baseFiles(), ElementsAre("effects/fire.ptc", "effects/spark.png", "stale/left.txt"));
}

TEST_F(Resources, AnEffectTakesOtherFiles) {
    TMPResource* fire = base().addMagicParticles(artFile("fire.ptc"), picture("spark.png"));
    ASSERT_TRUE(fire->replaceFiles(artFile("smoke.ptc"), QString()));
    EXPECT_EQ(attributesOf(*fire->node().child("mpcfg"), "nm src"), "nm=smoke src=smoke.ptc");
    ASSERT_TRUE(fire->replaceFiles(artFile("smoke.ptc"), picture("ash.png")));
    EXPECT_EQ(attributesOf(*fire->node().child("mpimg"), "nm src"), "nm=ash src=ash.png");
}

TEST_F(Resources, AConfigurationTakesAnotherFileWithItsName) {
    TConfigResource* config = base().addConfig(artFile("old.json"));
    config->setResIds("4,5");
    ASSERT_TRUE(config->replaceFile(artFile("new.1.json")));
    EXPECT_EQ(attributesOf(config->node(), "nm id src resIds"), "nm=new id=1 src=new.1.json resIds=4,5");
}

TEST_F(Resources, AnElementThatNamesAnOutsideFileCannotDeleteIt) {
    // From project/main this path leads back to the source file in art, and removing the sound
    // must not follow it there.
    base().addSound(artFile("s.ogg"))->node().setAttribute("src", "../../art/s.ogg");
    reopen();
    base().removeChild(*find<TSoundResource>("s"));
    EXPECT_TRUE(folder.exists("art/s.ogg"));
}

} // namespace
} // namespace tessarine::assets
