/*
 * Packs frames onto atlas pages, writes the pages as pictures and reads them back. AtlasPacker
 * gives each frame a page number and a placedRect; savePages() then draws the frames from their
 * files at those places, and encodePng() gets a round trip of its own. One packing test takes
 * random sizes from a seed, while the other layouts are small enough to work out by hand.
 */
#include "tests/support/qt/QtTesting.h"

#include "export/assets/packing/AtlasPacker.h"
#include "export/assets/packing/PageImages.h"
#include "export/assets/packing/PngEncoder.h"
#include "tests/support/random/Seeds.h"

#include <QRegion>

#include <random>

namespace tessarine::exporting {
namespace {

using testing::HasSubstr;

class RandomFrames : public testing::TestWithParam<unsigned> {};

// A frame averages some 45 x 45 pixels, so 400 of them need a dozen pages or more. The set shows
// that no id is placed twice, and its final size that none is lost.
TEST_P(RandomFrames, ArePlacedOnceWithoutOverlap) {
    std::mt19937 random(GetParam());
    std::uniform_int_distribution side(1, 90);
    std::vector<AtlasFrame> frames;
    for (int id = 0; id < 400; ++id)
        frames.push_back({"", id, {side(random), side(random)}, id % 3 != 0});

    const std::vector<AtlasPage> pages = AtlasPacker({256, 256}).pack(frames, PackMode::ShrinkRect, 3);

    std::set<int> placed;
    int number = 3;
    for (const AtlasPage& page : pages) {
        QRegion taken;
        for (const AtlasFrame& frame : page.frames()) {
            EXPECT_TRUE(placed.insert(frame.imageId).second);
            EXPECT_EQ(frame.page, number);
            EXPECT_TRUE(frame.canRotate || frame.rotation == 0);
            EXPECT_EQ(frame.placedRect.size(), frame.rotation ? frame.size.transposed() : frame.size);
            EXPECT_TRUE(QRect({}, page.size()).contains(frame.placedRect));
            // Ask before adding: afterwards taken would contain the frame itself.
            EXPECT_FALSE(taken.intersects(frame.placedRect));
            taken += frame.placedRect;
        }
        ++number;
    }
    EXPECT_EQ(placed.size(), frames.size());
    // Only the first page is held to 90 percent, since the last one takes whatever remains.
    EXPECT_GT(pages.front().occupancy(), 0.9F);
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomFrames, testing::ValuesIn(test::seedsOr({7})), testing::PrintToStringParamName());

// 100x40 needs 128 by 64 as powers of two; the square takes the longer side for both.
TEST(AtlasPacker, ShrinksTheLastPageAsItsModeSays) {
    const std::pair<PackMode, QSize> cases[] = {
        {PackMode::ShrinkRect, {128, 64}}, {PackMode::ShrinkSquare, {128, 128}}, {PackMode::KeepSize, {2048, 2048}}};
    for (const auto& [mode, size] : cases)
        EXPECT_EQ(AtlasPacker({2048, 2048}).pack({{"", 1, {100, 40}}}, mode).at(0).size(), size);
}

// The 60x70 block leaves a column of 50x100 at its right and a row of 110x30 below. For 30x30 the
// row leaves 80 and 0, the column 20 and 70: the row wins on the short side (0 against 20) and on
// area (3300 against 5000), the column on the long side (70 against 80) and by starting at y = 0.
// In the row the frame touches something on three sides, in the column on two.
TEST(AtlasPage, EachRuleChoosesItsOwnPlace) {
    const std::pair<PlacementRule, QRect> cases[] = {{PlacementRule::ShortSideFit, {0, 70, 30, 30}},
                                                     {PlacementRule::LongSideFit, {60, 0, 30, 30}},
                                                     {PlacementRule::AreaFit, {0, 70, 30, 30}},
                                                     {PlacementRule::BottomLeft, {60, 0, 30, 30}},
                                                     {PlacementRule::ContactPoint, {0, 70, 30, 30}}};
    for (const auto& [rule, place] : cases) {
        AtlasPage page(0, {110, 100});
        ASSERT_TRUE(page.insert({60, 70}, false, PlacementRule::BottomLeft));
        EXPECT_EQ(page.insert({30, 30}, false, rule), place) << static_cast<int>(rule);
    }
}

TEST(AtlasPacker, RefusesFramesThatAreTooLargeOrUnreadable) {
    const AtlasPacker packer({2048, 2048});
    EXPECT_TRUE(packer.selecting({{"a.png", 1, {2048, 2048}}}));
    EXPECT_EQ(
        packer.selecting({{"ui/wide.png", 4, {2049, 10}}}, [](int id) { return QString("\nid=%1").arg(id); }).reason(),
        "Size of the frame \"wide\" = 2049x10 and size of the texture = 2048x2048\n"
        "Increase the size of the texture.\nid=4");
    EXPECT_THAT(packer.selecting({AtlasFrame::fromFile("gone.png", 1)}).reason(), HasSubstr("gone.png"));
}

TEST(PageImages, TurnsFramesClockwiseAndBleedsThreeRings) {
    const test::QtTemporaryFolder folder;
    QImage tall(2, 6, QImage::Format_ARGB32);
    tall.fill(qRgba(9, 9, 9, 0));
    tall.setPixel(0, 0, qRgba(200, 10, 20, 77));
    ASSERT_TRUE(tall.save(folder / "tall.png"));
    // The 2x6 picture lies turned on the page as 6x2, so its one coloured pixel moves from (0, 0)
    // to (5, 0). (2, 1) is three columns away and gets the colour at alpha 0; (1, 0) is four away
    // and stays neutral, as does (6, 0) outside the frame.
    const auto pages =
        AtlasPacker({64, 64}).pack({AtlasFrame::fromFile(folder / "tall.png", 1)}, PackMode::KeepSize, 2);

    for (const ColorCorrosion corrosion : {ColorCorrosion::Off, ColorCorrosion::On}) {
        ASSERT_TRUE(savePages(pages, folder.path(), "menu", corrosion));
        const QImage page(folder / "menu_0002.png");
        EXPECT_EQ(page.pixel(5, 0), qRgba(200, 10, 20, 77));
        EXPECT_EQ(page.pixel(2, 1), corrosion == ColorCorrosion::On ? qRgba(200, 10, 20, 0) : kNeutralTransparent);
        EXPECT_EQ(page.pixel(1, 0), kNeutralTransparent);
        EXPECT_EQ(page.pixel(6, 0), kNeutralTransparent);
    }

    EXPECT_THAT(savePages(pages, folder / "missing", "menu", ColorCorrosion::Off).reason(), HasSubstr("menu_0002.png"));
    // 45 bytes keep the PNG signature and the header with the size, 33 bytes together, but no
    // pixel data. The pages were packed earlier, so the damage shows only when they are drawn.
    folder.write("tall.png", folder.read("tall.png").left(45));
    EXPECT_THAT(savePages(pages, folder.path(), "menu", ColorCorrosion::Off).reason(), HasSubstr("tall.png"));
}

TEST(PageImages, APictureComesBackFromItsFileAsItWas) {
    std::mt19937 random(test::firstSeed());
    const auto noise = [&](int, int) { return random(); };
    const auto gradient = [](int x, int y) { return qRgba(x, y, x + y, 255 - x / 2); };
    const auto flat = [](int x, int y) { return x / 50 + y / 50 > 3 ? 0xFF2040A0 : 0x007F7F7F; };
    const auto check = [](const char* what, QSize size, QImage::Format format, const auto& colour) {
        QImage picture(size, format);
        for (int y = 0; y < size.height(); ++y) {
            for (int x = 0; x < size.width(); ++x)
                picture.setPixel(x, y, colour(x, y));
        }
        for (const PngSize effort : {PngSize::Small, PngSize::Quick}) {
            const QImage read = QImage::fromData(encodePng(picture, effort), "png");
            // Asked before the conversion to the old format, which would hide a lost or added
            // alpha channel.
            EXPECT_EQ(read.hasAlphaChannel(), picture.hasAlphaChannel()) << what;
            EXPECT_EQ(read.convertToFormat(format), picture) << what;
        }
        return encodePng(picture, PngSize::Small).size();
    };
    check("one pixel", {1, 1}, QImage::Format_ARGB32, noise);
    check("noise", {67, 300}, QImage::Format_ARGB32, noise);
    check("no alpha", {67, 129}, QImage::Format_RGB32, noise);
    check("flat", {256, 256}, QImage::Format_ARGB32, flat);
    // Only the differences between neighbours make this one small.
    EXPECT_LT(check("gradient", {256, 256}, QImage::Format_ARGB32, gradient), 4000);
}

} // namespace
} // namespace tessarine::exporting
