/*
 * Exports a row of small pictures in several texture formats and compares what the real viewer
 * shows with a picture painted from the sources. The stage writes the sources, then exports,
 * converts and packs them. The packed images replace those of a minimal game, whose layout puts
 * them at the places used for painting. The expected picture and the objects are made once; a case
 * changes the export settings and the tolerance and gets a new game folder.
 */
#include "tests/support/exporting/AssetStage.h"
#include "tests/support/media/SmallestGame.h"
#include "tests/support/programs/Installation.h"

#include <QBuffer>
#include <QPainter>

namespace tessarine::test {
namespace {

constexpr QPoint kFirstPlace(20, 20);
constexpr QPoint kStep(80, 0);

/// The largest difference of any colour channel.
int distance(const QImage& left, const QImage& right) {
    // Alpha is not compared. The loops follow the size of left, so right must be at least as
    // large.
    int largest = 0;
    for (int y = 0; y < left.height(); ++y) {
        for (int x = 0; x < left.width(); ++x) {
            for (int (*channel)(QRgb) : std::array<int (*)(QRgb), 3>{qRed, qGreen, qBlue})
                largest = std::max(largest, std::abs(channel(left.pixel(x, y)) - channel(right.pixel(x, y))));
        }
    }
    return largest;
}

TEST(ExportedAssets, TheViewerShowsThemAsTheyWereDrawn) {
    AssetStage stage;
    const QList<int> ids{stage.addImage("a/wide.png", {60, 20}, 2), stage.addImage("a/tall.png", {20, 60}, 1),
                         stage.addImage("a/single.png", {33, 21}, 2), stage.addAnimation("a/walk", {14, 50}, 2),
                         stage.addImage("a/glass.png", {16, 16}, 1)};
    stage.base.images[ids[2]].tm = 0;
    // The animation comes to rest on the frame that is expected.
    stage.base.animations[ids[3]].framesOrder = "1,0";
    QImage glass(16, 16, QImage::Format_ARGB32);
    glass.fill(qRgba(250, 250, 250, 128));
    QBuffer encoded;
    glass.save(&encoded, "png");
    // The half-transparent picture takes the place of the drawn source. Here and in the loop below
    // it is found as ids.last(), so it must stay at the end of the list.
    stage.writeSource(stage.base.images[ids.last()], "a/glass.png", encoded.data());
    stage.show(ids);
    stage.settings.textureSize = {64, 128};
    stage.settings.jpegQuality = 100;

    // Large enough for the whole row: the fifth object starts at x 20 + 4 * 80 = 340, and the
    // tallest, 60 pixels high, ends at y 80.
    QImage expected(450, 100, QImage::Format_RGB32);
    expected.fill(kFirstScreenColor);
    QString objects;
    for (int i = 0; i < ids.size(); ++i) {
        const QImage picture = ids[i] == ids.last() ? glass : stage.source(ids[i]);
        const QPoint place = kFirstPlace + kStep * i;
        // The painter is gone at the end of this line, so the next one can paint on the same
        // picture. Painting on an opaque background blends the glass as the viewer is expected to.
        QPainter(&expected).drawImage(place, picture);
        objects += QString(R"(<obj id="%1" type="image" x="%2" y="%3" w="%4" h="%5" res="%6"/>)")
                       .arg(10 + i)
                       .arg(place.x())
                       .arg(place.y())
                       .arg(picture.width())
                       .arg(picture.height())
                       .arg(ids[i]);
    }
    const QString layout = R"(<layout><stages><stg id="3" x="0" y="0" w="800" h="600">%1</stg></stages>
        <screens><scr id="1" w="800" h="600" c="ff203040"><stg id="3"/></scr></screens></layout>)";

    Display display;
    // Keeps the pointer out of the compared pictures.
    display.xdotool({"mousemove", "0", "0"});
    struct Case {
        const char* format;
        int platform, quality, optimization;
        bool pvr;
        int tolerance;
    };
    // The jpg and bc3 cases lose detail in compression and may differ by 40 in a channel. The
    // others may be off by 1, which leaves room for rounding.
    for (const Case& c : {Case{"png", 2, 0, 0, false, 1},
                          {"jpg", 2, 1, 0, false, 40},
                          {"png beside its opacity", 1, 1, 1, false, 1},
                          {"pvr_8888", 8, 0, 1, true, 1},
                          {"bc3", 8, 1, 1, true, 40}}) {
        SCOPED_TRACE(c.format);
        stage.settings.platformTypeId = c.platform;
        stage.settings.textureQuality = c.quality;
        stage.settings.textureOptimization = c.optimization;
        stage.settings.convertToPvr = c.pvr;
        // The name of the format is part of the folder's name, so the files of one case do not mix
        // with those of another.
        ASSERT_TRUE(stage.exportResources(QString("out ") + c.format) && stage.convertAndPack()) << stage.problems();
        ASSERT_TRUE(
            std::ranges::any_of(stage.context->state.exported.images, [](const auto& image) { return image.r != 0; }));
        const QtTemporaryFolder game;
        for (const auto& [name, bytes] : smallestGameFiles())
            game.write(QString::fromStdString(name), QByteArray::fromStdString(bytes));
        game.write("project.ridova", game.read("project.ridova").replace(R"(uid="7")", R"(uid="99")"));
        game.write("layout.xml", layout.arg(objects).toUtf8());
        // The minimal game's own images are removed first, so the viewer cannot fall back on them
        // where an exported one is absent.
        ASSERT_TRUE(removeFolder(game / "imgs") && copyFolder(stage.convertedFolder() + "/common/imgs", game / "imgs"));

        Installation installation{&display};
        RunningProgram& viewer = installation.start(Program::Viewer, {}, game.path());
        const QString window = display.awaitWindow(kViewerWindow);
        const auto isRight = [&](const QImage& shown) {
            // Only the corner that expected covers is compared, 450 by 100 pixels of the larger
            // screen.
            return distance(shown.copy(expected.rect()), expected) <= c.tolerance;
        };
        EXPECT_FALSE(display.awaitPicture(window, isRight).isNull()) << viewer.output();
        // The display is shared by the cases, so this viewer has to end before the next one opens
        // its window.
        viewer.requestEnd();
        EXPECT_EQ(viewer.awaitExit(), 0);
    }
}

} // namespace
} // namespace tessarine::test
