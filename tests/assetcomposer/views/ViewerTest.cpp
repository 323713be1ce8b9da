/*
 * Checks what the viewer widget paints for folders and pictures, how an animation player times its
 * steps, and how Ogg sounds are decoded. The painting tests grab the widget and look at single
 * pixels, so their numbers follow from the widget's size and the picture's place in its middle.
 * The player is advanced by hand instead of by a clock, which makes its times exact.
 */
#include "tests/support/assets/AssetProject.h"

#include "assetcomposer/views/sound/OggDecoder.h"
#include "assetcomposer/views/viewer/TImageViewer.h"
#include "tests/support/files/TestFolders.h"

#include <QApplication>
#include <QTest>
#include <QWheelEvent>

namespace tessarine::assets {
namespace {

struct ViewerTest : testing::Test, test::AssetProject {
    TImageViewer viewer;
};

TEST_F(ViewerTest, ShowsAFolderAtOnceAndItsThumbnailsLater) {
    for (const char* name : {"a.png", "b.png", "c.png", "d.png"})
        base().addImage(picture(name, {40, 40}));
    base().addSound(artFile("e.ogg"));
    base().addAnimation("walk", {picture("walk/1.png")});
    viewer.setAvailableWidth(500);
    viewer.ShowDirectory(base());

    EXPECT_EQ(viewer.minimumSize(), QSize(480, 696));
    const auto thumbnailIsThere = [&] { return viewer.grab().toImage().pixelColor(40, 40) == Qt::red; };
    // The first look comes straight after opening: the folder must not wait for its pictures to
    // load.
    EXPECT_FALSE(thumbnailIsThere());
    EXPECT_TRUE(test::waitUntil(thumbnailIsThere));
}

TEST_F(ViewerTest, ZoomsAboutTheCentreOfThePicture) {
    viewer.resize(400, 400);
    TImageResource& image = *base().addImage(picture("a.png", {100, 50}));
    viewer.ShowResource(image);
    QWheelEvent doubling({}, {}, {}, {0, 10'000}, Qt::NoButton, Qt::ControlModifier, Qt::NoScrollPhase, false);
    QApplication::sendEvent(&viewer, &doubling);

    const QImage shown = viewer.grab().toImage();
    // At twice its size the picture covers 200 by 100 in the middle of 400 by 400, from (100, 150)
    // to (300, 250).
    EXPECT_EQ(shown.pixelColor(105, 155), Qt::red);
    EXPECT_EQ(shown.pixelColor(295, 245), Qt::red);
    EXPECT_NE(shown.pixelColor(305, 255), Qt::red);

    viewer.setEditPivot(true);
    QTest::mousePress(&viewer, Qt::LeftButton, {}, {200, 200});
    // One screen pixel is half a picture pixel here, so rounding each small move by itself would
    // lose the way. In total (20, -10) on screen moves the pivot by (10, -5) from (50, 25).
    for (int x = 200; x <= 220; ++x) {
        QMouseEvent move(QEvent::MouseMove, QPoint(x, 190), Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(&viewer, &move);
    }
    EXPECT_EQ(image.pivot(), QPoint(60, 20));
}

TEST_F(ViewerTest, ShowsAPictureAsItIsOnDiskNow) {
    viewer.resize(400, 400);
    TImageResource& image = *base().addImage(picture("a.png", {40, 40}));
    const auto colour = [&] {
        viewer.ShowResource(image);
        // This point lies inside the picture both at 40 by 40 and at 200 by 200.
        return viewer.grab().toImage().pixelColor(190, 190);
    };
    EXPECT_EQ(colour(), Qt::red);
    QImage repainted(200, 200, QImage::Format_ARGB32);
    repainted.fill(Qt::blue);
    ASSERT_TRUE(repainted.save(image.filePath()));
    EXPECT_EQ(colour(), Qt::blue);
}

TEST_F(ViewerTest, PlaysEachStepForItsDuration) {
    TAnimationResource& walk = *base().addAnimation("walk", {picture("0.png"), picture("1.png"), picture("2.png")});
    walk.setOrder({{2, 100}, {0, 200}, {1, 100}});
    TAnimationPlayer player;
    player.setAnimation(&walk);
    walk.setFps(10);
    walk.setLoop(true);
    int tick = 0;
    QStringList shown;
    QObject::connect(&player, &TAnimationPlayer::frameDue,
                     [&](TFrame* frame) { shown << QString("%1@%2").arg(frame->name).arg(tick); });

    player.start();
    for (tick = 1; tick <= 500; ++tick)
        player.advance(1);
    // Frame 2 runs first but is not reported by start(). Its 100 ticks end at 100, then come 200
    // for frame 0 and 100 for frame 1, and the loop begins again at 400.
    EXPECT_EQ(shown, QStringList({"0@100", "1@300", "2@400", "0@500"}));

    walk.setLoop(false);
    for (tick = 1; tick <= 300; ++tick)
        player.advance(1);
    EXPECT_FALSE(player.playing());
}

TEST_F(ViewerTest, DecodesOggInItsOwnFormatAndSurvivesOtherFiles) {
    const OggSound sound =
        loadOgg(fromPath(test::sourceFolder() / "samples/Arcade/art/sounds/win.ogg"), OggParts::HeaderAndSamples);
    EXPECT_EQ(sound.sampleRate, 22050);
    EXPECT_EQ(sound.channels, 1);
    EXPECT_NEAR(sound.seconds, 1.5, 0.02);
    // Mono samples of two bytes make 66150 bytes; the tolerance is 1024 samples.
    EXPECT_NEAR(sound.pcm.size(), 1.5 * 22050 * 2, 2048);
    EXPECT_TRUE(loadOgg(artFile("not.ogg"), OggParts::HeaderAndSamples).pcm.isEmpty());
}

} // namespace
} // namespace tessarine::assets
