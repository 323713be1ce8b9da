/*
 * Tests what the render and the font manager put on the screen, in three ways. Some tests draw
 * into FakeMedia and compare the batches, rectangles and counts it recorded, so they do not depend
 * on the OpenGl fixture. Tests on that fixture draw into a small offscreen surface, read the
 * pixels back and compare single pixels, whole frames or the bounds that inkOf finds. Text tests
 * fill a GameConfig first, then build a GFontManager from the render and that config, and only
 * then draw or measure. The last tests feed damaged font files to the font code: some must be
 * refused and logged, while the random ones must merely do no harm.
 */
#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/media/FakeMedia.h"
#include "tests/support/media/RecordingEngineLog.h"
#include "tests/support/opengl/OffscreenGl.h"
#include "tests/support/random/Seeds.h"
#include "viewer/media/fonts/GFontManager.h"
#include "viewer/media/fonts/TrueTypeFont.h"
#include "viewer/media/images/Dxt5.h"

#include <gmock/gmock.h>

#include <random>

namespace tessarine::viewer {
namespace {

using namespace test;

// inkOf looks at the red channel alone, so kRed counts as ink and kGreen does not. Several tests
// below depend on that difference.
constexpr IGColor kRed{255, 0, 0};
constexpr IGColor kGreen{0, 255, 0};

/// The smallest rectangle around all that is brighter than half.
GRect inkOf(const Bitmap& frame) {
    // The edges start inside out so that the first bright pixel sets all four. A frame without ink
    // keeps them: 100 by 80 gives {100, 80, -100, -80}, which matches no sensible expectation.
    int left = frame.width;
    int top = frame.height;
    int right = 0;
    int bottom = 0;
    for (int y = 0; y < frame.height; ++y) {
        for (int x = 0; x < frame.width; ++x) {
            if (colorAt(frame, x, y).r < 128)
                continue;
            left = std::min(left, x);
            top = std::min(top, y);
            right = std::max(right, x + 1);
            // Rows are visited from top to bottom, so the latest bright row is the lowest and
            // needs no std::max. Like right, bottom lies one past the last pixel, which makes the
            // differences below true sizes.
            bottom = y + 1;
        }
    }
    return {left, top, right - left, bottom - top};
}

TEST(Render, BatchesUntilTheTextureOrTheBlendingChanges) {
    FakeMedia media;
    IGRender& render = media.render;
    media.addImage(0, 4, 4);
    render.startFrame();
    // One texture and one blending, yet 700 quads are expected to take two of the four draw calls,
    // because a batch also has a size limit.
    for (int i = 0; i < 700; ++i)
        media.images.draw(0, 0, render);
    render.drawStateRect(0, 0, 1, 1);
    // Spans x from -9 to -4, wholly left of the screen, so it must not add to the quads.
    render.drawStateRect(-9, 0, 5, 1);
    render.pushAlphaMode();
    render.setAlphaMode(AlphaMode::Add);
    // Inherit must leave the enclosing Add in force; the last recorded rectangle is checked for
    // that.
    render.setAlphaMode(AlphaMode::Inherit);
    render.drawStateRect(0, 0, 1, 1);
    render.popAlphaMode();
    // So faint that the image after it must be dropped altogether. If it were drawn, it would be
    // the last rectangle, and the check for Add at the end would be looking at the wrong one.
    render.setAlpha(0.019F);
    media.images.draw(0, 0, render);
    render.endFrame();
    // 700 images, the rectangle before the push and the one under Add make 702. The draw calls are
    // two for the images and one for each of the two rectangles, as the first changes the texture
    // and the second the blending.
    EXPECT_EQ(render.statistics().lastQuads, 702);
    EXPECT_EQ(render.statistics().lastDrawCalls, 4);
    EXPECT_EQ(media.drawnRects().back().alphaMode, AlphaMode::Add);
}

TEST(Render, KeepsATurnedRectangleThatOnlyOneCornerShowsOf) {
    FakeMedia media;
    // Three corners end up left of the screen: the turned square has corners at x -10, 25.36, -10
    // and -45.36. Culling by the origin or by a single corner would lose it. The expected y is 100
    // + 50 * sin 45°, or 135.36.
    media.render.translate(-10, 100);
    media.render.rotate(45);
    media.render.drawStateRect(0, 0, 50, 50);
    ASSERT_EQ(media.drawnRects().size(), 1U);
    EXPECT_NEAR(media.drawnRects()[0].corners[3].y, 135.36, 0.01);
}

TEST(Render, SplitsALargeMeshBetweenTriangles) {
    FakeMedia media;
    // 5001 vertices are 1667 whole triangles and too many for one batch. The range asked for below
    // runs to 9000, so it must also be cut to what the mesh holds. If the first batch ends on a
    // multiple of three, so does the second.
    const IGMesh mesh{std::vector<IGVector3>(5001), std::vector<IGVector2>(5001)};
    media.render.drawImage(media.render.createTexture(TextureFormat::Rgba, Bitmap(1, 1)), mesh, 0, 9000);
    media.render.flush();
    ASSERT_EQ(media.device.batches.size(), 2U);
    EXPECT_EQ(media.device.batches[0].vertices.size() % 3, 0U);
    EXPECT_EQ(media.device.batches[0].vertices.size() + media.device.batches[1].vertices.size(), 5001U);
}

// Skipping in SetUp keeps the test body from running, so the bodies may create an OffscreenGl
// without asking again. The alias DrawnText shares this fixture but gives the text tests a suite
// name of their own.
struct OpenGl : testing::Test {
    void SetUp() override {
        if (!OffscreenGl::isAvailable())
            GTEST_SKIP() << OffscreenGl::kAbsence;
    }
};
using DrawnText = OpenGl;

TEST_F(OpenGl, ClipsNestAndLinesFollowTheTransform) {
    OffscreenGl gl(100, 80);
    gl.render.startFrame();
    gl.render.pushClip(10, 10, 50, 50);
    // Vertically, 10 to 60 meets 30 to 530 and leaves 30 to 60. The expected right edge is 40,
    // which is what a clip 40 wide gives when it starts at 0 instead of -10.
    gl.render.pushClip(-10, 30, 40, 500);
    gl.render.drawRect(0, 0, 100, 80, kRed);
    gl.render.popClip();
    gl.render.popClip();
    EXPECT_EQ(inkOf(gl.render.readPixels()), (GRect{10, 30, 30, 30}));

    // Without this the red rectangle from the first half would still count as ink.
    gl.render.clear();
    gl.render.translate(70, 5);
    gl.render.setHighlight(kRed);
    // The lines run through both end coordinates, so a frame of 10 by 20 covers 11 by 21 pixels.
    gl.render.drawRectFrame(0, 0, 10, 20);
    EXPECT_EQ(inkOf(gl.render.readPixels()), (GRect{70, 5, 11, 21}));
}

TEST_F(OpenGl, BlendsAsTheModeSays) {
    OffscreenGl gl(8, 8);
    gl.render.setClearColor({100, 100, 100});
    // Red 200 at opacity 128 goes over a background of 100. Normal gives about 100 + 50 = 150, Add
    // gives 100 + 100 = 200. Darken matches 100 * (1 - 200 / 255), about 22, and Replace keeps
    // 200, so the opacity does not show in either.
    for (const auto& [mode, red] : {std::pair{AlphaMode::Normal, 150},
                                    {AlphaMode::Add, 200},
                                    {AlphaMode::Darken, 22},
                                    {AlphaMode::Replace, 200}}) {
        // Each mode but Replace mixes with what is already there, so every round has to start from
        // the same grey.
        gl.render.clear();
        gl.render.setAlphaMode(mode);
        gl.render.drawRect(0, 0, 8, 8, IGColor{200, 0, 0, 128});
        EXPECT_NEAR(gl.pixel(4, 4).r, red, 1) << static_cast<int>(mode);
    }
}

TEST_F(OpenGl, AShrunkenPictureIsSmoothAndShowsChangesAtOnce) {
    OffscreenGl gl(16, 16);
    // In every four columns the second and third are white. Averaging all four gives 128, whereas
    // sampling only the texels nearest to the centre of a shrunken pixel would give pure white.
    Bitmap stripes = filledBitmap(64, 64, kBlack);
    for (int y = 0; y < stripes.height; ++y) {
        for (int x = 1; x < stripes.width; x += 4)
            std::fill_n(stripes.pixel(x, y), 2 * Bitmap::kRgba, 255);
    }
    const int texture = gl.render.createTexture(TextureFormat::Rgba, stripes);
    // Draws the picture at the given scale in a frame of its own and returns the red of one pixel.
    // At 0.25 the 64 pixels just fill the 16 of the surface. At 1, pixel 8 shows column 8, which
    // is black as 8 % 4 is 0.
    const auto middle = [&](float scale) {
        gl.render.startFrame();
        gl.render.pushMatrix();
        gl.render.scale(scale, scale);
        gl.render.drawImage({texture, 64, 64}, {0, 0, 64, 64}, IGVector3{});
        gl.render.popMatrix();
        const int red = gl.pixel(8, 8).r;
        gl.render.endFrame();
        return red;
    };
    EXPECT_NEAR(middle(0.25F), 128, 2);
    EXPECT_EQ(middle(1), 0) << "sharp at its own size";
    // The shrunken drawing has been used before this update, so any smaller versions kept for it
    // must be renewed too; otherwise the next result would still be 128.
    gl.render.updateTexture(texture, filledBitmap(64, 64, kWhite), {0, 0, 64, 64});
    EXPECT_EQ(middle(0.25F), 255);
}

TEST_F(OpenGl, AShrunkenPictureMayBeCompressed) {
    OffscreenGl gl(16, 16);
    // One byte for each pixel is the size of DXT5 data: 64 * 64 = 4096 bytes, or 256 blocks of 16
    // bytes that cover 4 by 4 pixels each.
    Bitmap blocks(64, 64, 1);
    for (std::size_t block = 0; block < blocks.data.size(); block += 16)
        std::ranges::copy(std::array{0xFF, 0xFF, 0, 0, 0, 0, 0, 0, 0xE0, 0x07, 0xE0, 0x07}, &blocks.data[block]);
    const int texture = gl.render.createTexture(TextureFormat::Dxt5, blocks);
    gl.render.scale(0.25F, 0.25F);
    gl.render.drawImage({texture, 64, 64}, {0, 0, 64, 64}, IGVector3{});
    EXPECT_EQ(gl.pixel(8, 8), kGreen);
}

TEST_F(OpenGl, CompressedPixelsAreReadAsTheyAreDrawn) {
    OffscreenGl gl(32, 16);
    Bitmap blocks(30, 15, 1);
    // DXT5 stores whole blocks of 4 by 4, so 30 by 15 pixels take the room of 32 by 16, which is
    // 512 bytes instead of 450.
    blocks.data.resize(32 * 16);
    std::minstd_rand random(test::firstSeed());
    std::ranges::generate(blocks.data, [&] { return static_cast<std::uint8_t>(random() >> 8); });
    const int texture = gl.render.createTexture(TextureFormat::Dxt5, blocks);
    // Over black, normal blending leaves colour * opacity / 255, which is the product computed
    // from the decompressed pixels below.
    gl.render.setClearColor(kBlack);
    gl.render.startFrame();
    gl.render.drawImage({texture, 30, 15}, {0, 0, 30, 15}, IGVector3{});
    const Bitmap drawn = gl.render.readPixels();
    const Bitmap read = decompressDxt5(blocks);
    // Each of these is rounded down: a block's two colours, what lies between them, its opacity, and the product here.
    constexpr int kRoundings = 4;
    for (int y = 0; y < read.height; ++y) {
        for (int x = 0; x < read.width; ++x) {
            const IGColor pixel = colorAt(read, x, y);
            ASSERT_NEAR(colorAt(drawn, x, y).r, pixel.r * pixel.a / 255, kRoundings) << x << ' ' << y;
            ASSERT_NEAR(colorAt(drawn, x, y).b, pixel.b * pixel.a / 255, kRoundings) << x << ' ' << y;
        }
    }
}

TEST_F(OpenGl, TheAmbientEffectRecoloursAllButItsLight) {
    OffscreenGl gl(64, 64);
    // The new red is always 0 and the new green takes the old red, so a red surface turns green
    // wherever the effect applies.
    gl.render.beginEffect(
        {.red = {0, 0, 0, 0}, .green = {1, 0, 0, 0}, .light = {10, 10}, .lightRadius = 8, .lightBorder = 2});
    gl.render.drawRect(0, 0, 64, 64, kRed);
    gl.render.endEffect();
    gl.render.drawRect(60, 60, 4, 4, kRed);
    EXPECT_EQ(gl.pixel(10, 10), kRed);
    // Row 54 mirrors row 10 in a surface 64 high. If the light were placed upside down, this pixel
    // would lie within it and stay red.
    EXPECT_EQ(gl.pixel(10, 54), kGreen);
    // Drawn after endEffect, so it must keep its colour although it is far from the light.
    EXPECT_EQ(gl.pixel(62, 62), kRed);
}

TEST_F(OpenGl, APartOfACaptureIsDrawnUprightInALaterFrame) {
    OffscreenGl gl(30, 20);
    GRes resources;
    IGResImg images(resources, gl.render, GameConfig());
    images.beginCapture();
    gl.render.drawRect(0, 0, 30, 20, kGreen);
    gl.render.drawRect(20, 10, 10, 5, kRed);
    images.endCapture();

    gl.render.setClearColor(kBlack);
    gl.render.startFrame();
    // Takes the 10 by 10 part at (20, 10) and draws it at the origin. Its upper five rows hold the
    // red rectangle and its lower five the green ground, so a flipped capture would swap rows 4
    // and 5.
    images.drawCapture(20, 10, 10, 10);
    EXPECT_EQ(gl.pixel(9, 4), kRed);
    EXPECT_EQ(gl.pixel(9, 5), kGreen);
    EXPECT_EQ(gl.pixel(10, 5), kBlack);
    images.releaseCapture();
    EXPECT_EQ(gl.render.statistics().liveTextures, 0);
}

TEST_F(DrawnText, CapitalsHaveTheSizeAroundTheirMiddleEvenWhenAtlasesFillUp) {
    OffscreenGl gl(300, 100);
    GameConfig config;
    // Slot 0 names a font that neither folder has, so slot 3 must become the current one. Atlases
    // of 32 by 32 have room for just one capital of size 24.
    config.read("[Fonts]\nfont_0=absent\nfont_3=main\natlasW=32\natlasH=32\nkoef_3_de=0.5");
    GFontManager fonts(gl.render, config, {"nowhere", binFolder()});
    EXPECT_EQ(fonts.getFont(), 3);
    gl.render.startFrame();
    gl.render.setColor(kWhite);
    gl.render.setFontSize(24);
    // The last two letters are Cyrillic. They look like the first two but are different
    // characters, so four glyphs are needed and, at one for each atlas, four textures.
    gl.render.drawText("HEНЕ", 20, 50);
    const GRect ink = inkOf(gl.render.readPixels());
    // The y given to drawText is the middle of the capitals: 50 - 24 / 2 = 38.
    EXPECT_EQ(ink.y, 38);
    EXPECT_EQ(ink.h, 24);
    EXPECT_NEAR(ink.x + ink.w, 20 + fonts.textWidth("HEНЕ"), 3);
    EXPECT_EQ(gl.render.statistics().liveTextures, 4);

    // A no-break space and a line break are as wide as a space, and a soft hyphen takes no room.
    const float width = fonts.textWidth("H\u00A0H");
    EXPECT_EQ(width, fonts.textWidth("H H"));
    EXPECT_EQ(width, fonts.textWidth("H\nH"));
    EXPECT_EQ(fonts.drawnWidth("H\u00ADH"), fonts.drawnWidth("HH"));
    fonts.setLanguage("de");
    EXPECT_NEAR(fonts.textWidth("H H"), width / 2, 0.01);
    // Nothing is compared here; sizes that are zero, negative or huge only have to be survived.
    for (const float size : {0.0F, -3.0F, 1e9F}) {
        fonts.setSize(size);
        gl.render.drawText("H", 0, 0);
    }
}

TEST_F(DrawnText, LettersSurviveTheGrowthOfTheirAtlas) {
    OffscreenGl gl(100, 100);
    GameConfig config;
    config.read("[Fonts]\nfont_0=main\natlasW=128");
    // Nothing else links the font to the render than this constructor. Being declared after gl,
    // the manager is also destroyed before it.
    GFontManager fonts(gl.render, config, {binFolder()});
    gl.render.setClearColor(kBlack);
    gl.render.setColor(kWhite);
    gl.render.setFontSize(40);
    const auto frameWith = [&](std::string_view unseen) {
        gl.render.startFrame();
        gl.render.drawText("A", 20, 50);
        // At x 200 these letters fall outside the surface of 100 pixels. They fill the atlas after
        // "A" has been drawn from it, but leave no ink, so both frames must be equal.
        gl.render.drawText(unseen, 200, 50);
        return gl.render.readPixels();
    };
    const Bitmap growing = frameWith("BCDEFGHIJKLMNOP");
    EXPECT_EQ(inkOf(growing).h, 40);
    EXPECT_TRUE(frameWith("") == growing);
    EXPECT_EQ(gl.render.statistics().liveTextures, 1);
}

TEST_F(DrawnText, WhatAFontLacksIsDrawnWithWhatItHas) {
    const TemporaryFolder folder;
    // This font goes into a folder of its own, under the res/ path where the manager looks for
    // main, so that the one in binFolder() is not found instead.
    folder.write("res/main.ttf", *readDataFile({sourceFolder()}, "samples/Arcade/art/fonts/main.ttf"));
    OffscreenGl gl(100, 100);
    GameConfig config;
    config.read("[Fonts]\nfont_0=main");
    GFontManager fonts(gl.render, config, {folder.path()});
    gl.render.setColor(kWhite);
    const auto frameWith = [&](std::string_view text) {
        gl.render.startFrame();
        gl.render.drawText(text, 20, 50);
        return gl.render.readPixels();
    };
    // The no-break hyphen falls back to the plain one, the invisible characters vanish, and a
    // letter with a separate breve becomes the single composed letter.
    for (const auto& [text, same] : {std::pair{"H\u2011H", "H-H"}, {"\uFEFFH\u200BH\uFE0F", "HH"}, {"и\u0306", "й"}})
        EXPECT_TRUE(frameWith(text) == frameWith(same)) << text;
    EXPECT_GT(fonts.drawnWidth("H\u202FH"), fonts.drawnWidth("HH"));
    EXPECT_LT(fonts.drawnWidth("H\u202FH"), fonts.drawnWidth("H H"));
}

TEST_F(DrawnText, WithTheSizeFactorMagnifiedTextIsAsSharpAsLargeText) {
    OffscreenGl gl(200, 100);
    GameConfig config;
    config.read("[Fonts]\nfont_0=main");
    GFontManager fonts(gl.render, config, {binFolder()});
    gl.render.setClearColor(kBlack);
    gl.render.setColor(kWhite);
    const auto draw = [&](int size, float scale) {
        gl.render.startFrame();
        gl.render.scale(scale, scale);
        gl.render.setFontSize(size);
        // Dividing by the scale puts the text at the same pixels each time: at scale 2, (10, 20)
        // lands on (20, 40) again. Only then can whole frames be compared.
        gl.render.drawText("Wg", 20 / scale, 40 / scale);
        return gl.render.readPixels();
    };
    const Bitmap large = draw(48, 1);
    fonts.setSize(24);
    const float width = fonts.textWidth("Wg");
    fonts.setSizeFactor(2);
    EXPECT_TRUE(draw(24, 2) == large);
    // The factor refines the glyphs but must not change the measure, or layouts would shift with
    // it.
    EXPECT_FLOAT_EQ(fonts.textWidth("Wg"), width);
}

TEST_F(DrawnText, ABorderLiesInsideTheLetter) {
    OffscreenGl gl(100, 200);
    GameConfig config;
    config.read("[Fonts]\nfont_0=main");
    GFontManager fonts(gl.render, config, {binFolder()});
    gl.render.startFrame();
    gl.render.setFontSize(120);
    gl.render.addTextEffect({3, kRed, kGreen});
    gl.render.drawText("I", 10, 100);
    // Only the red border counts as ink, so this rectangle shows how far the border reaches
    // outwards.
    const GRect ink = inkOf(gl.render.readPixels());
    EXPECT_EQ(gl.pixel(ink.x + ink.w / 2, 100), kGreen);
    EXPECT_GT(gl.pixel(ink.x + 1, 100).r, gl.pixel(ink.x + 1, 100).g);
    EXPECT_LE(ink.h, 121) << "the capitals are no higher for it";
}

TEST_F(DrawnText, ABorderTakesTheSameShareOfTheLetterInASmallWindow) {
    const auto fillAt = [](int windowHeight) {
        OffscreenGl gl(100, windowHeight);
        GameConfig config;
        config.read("[Fonts]\nfont_0=main\nsize_0=64");
        GFontManager fonts(gl.render, config, {binFolder()});
        gl.render.setClearColor(kBlack);
        gl.render.startFrame();
        gl.render.setFontSize(32);
        gl.render.addTextEffect({3, kRed, kGreen});
        gl.render.drawText("M", 20, 50);
        const Bitmap frame = gl.render.readPixels();
        int green = 0;
        // Only the top 100 rows are summed, so that windows of different heights are compared over
        // the same area.
        for (int y = 0; y < 100; ++y) {
            for (int x = 0; x < 100; ++x)
                green += colorAt(frame, x, y).g;
        }
        return green;
    };
    // Guards the next check, which two empty frames would pass as well.
    EXPECT_GT(fillAt(700), 0);
    EXPECT_EQ(fillAt(576), fillAt(700));
}

TEST(Fonts, ANumberThatTheSettingsLeaveOutIsTheProjectsOwnFont) {
    const TemporaryFolder folder;
    folder.write("fonts/title.ttf", *readDataFile({binFolder()}, "res/bold.ttf"));
    // Number 0 is configured below, so its missing file must not even be reported. Number 5 exists
    // only here, and its koef doubles the size: 20 becomes 40.
    folder.write("art.vova", R"(<resources max_int_id="1" max_int_fid="3"><files/><fonts>
        <fnt fid="1" fntid="0" dir="fonts/" src="absent.ttf"/>
        <fnt fid="2" fntid="5" dir="fonts/" src="title.ttf" koef="2"/></fonts></resources>)");
    RecordingEngineLog log;
    FakeMedia media;
    media.config.read("[Fonts]\nfont_0=main");
    GFontManager fonts(media.render, media.config, {binFolder()}, &media.res);
    const std::string base = folder.path().string() + '/';
    std::vector<std::string> errors;
    media.res.open(base, base, "res.dat");
    media.res.loadDB(base, "art.vova", nullptr, media.images, errors);
    // A script may give it to a text though the screen doesn't list it.
    fonts.loadResources(std::array{0});

    fonts.select(5, 20);
    EXPECT_EQ(fonts.getFont(), 5);
    EXPECT_EQ(fonts.getSize(), 40);
    EXPECT_EQ(log.errors, "") << "a slot that is configured stays as it is";
}

TEST(Fonts, ADamagedFileIsNamedAndNotUsed) {
    const std::string whole = *readDataFile({binFolder()}, "res/main.ttf");
    std::string garbled = whole;
    // Exchanges 1000 bytes for as many others, so the length and the start of the file stay right
    // and only the content betrays the damage.
    garbled.replace(whole.size() / 2, 1000, 1000, '\xFF');
    for (const std::string& bytes : {std::string(), whole.substr(0, 100), whole.substr(0, whole.size() / 2), garbled}) {
        const TemporaryFolder folder;
        folder.write("res/bad.ttf", bytes);
        RecordingEngineLog log;
        FakeMedia media;
        media.config.read("[Fonts]\nfont_0=bad");
        GFontManager fonts(media.render, media.config, {folder.path()});
        EXPECT_FALSE(fonts.hasFont());
        EXPECT_EQ(fonts.textWidth("abc"), 0);
        EXPECT_THAT(log.errors, testing::HasSubstr("res/bad.ttf"));
        EXPECT_TRUE(GFontManager(media.render, media.config, {folder.path(), binFolder()}).hasFont())
            << "the default font takes its place";
    }
}

/// With other bytes here and there, and with checksums that fit them.
std::string damaged(std::string font, std::mt19937& random) {
    // Reads four bytes with the highest first, as font files store them. Bytes past the end count
    // as 0, which lets the sum below run over a last word that is cut short.
    const auto number = [&](std::size_t position) {
        std::uint32_t value = 0;
        for (std::size_t i = position; i < position + 4; ++i)
            value = value << 8 | (i < font.size() ? static_cast<std::uint8_t>(font[i]) : 0);
        return value;
    };
    // The table count is the 16-bit number at byte 4, so the upper half of the word is kept:
    // 0x000C0080 gives 12. The records follow from byte 12, 16 bytes each, with checksum, start
    // and length at 4, 8 and 12.
    const std::size_t tables = number(4) >> 16;
    for (std::size_t record = 12; record < 12 + tables * 16; record += 16) {
        const std::size_t start = number(record + 8);
        const std::size_t length = number(record + 12);
        // Most of what is trusted stands at the start of a table.
        for (int i = random() % 8; i > 0; --i)
            font[start + random() % std::min<std::size_t>(length, random() % 2 == 0 ? 40 : length)] =
                static_cast<char>(random());
        // Has to come after the changes, as the sum must cover the new bytes. With a stale one, a
        // reader that compares checksums would refuse the font before the damaged values were ever
        // used.
        std::uint32_t sum = 0;
        for (std::size_t at = 0; at < length; at += 4)
            sum += number(start + at);
        for (int i = 0; i < 4; ++i)
            font[record + 4 + i] = static_cast<char>(sum >> (24 - 8 * i));
    }
    return font;
}

class RandomDamage : public testing::TestWithParam<unsigned> {};

TEST_P(RandomDamage, OfAFontLeadsNowhere) {
    const std::string whole = *readDataFile({binFolder()}, "res/main.ttf");
    // One generator serves all rounds, so a failure in a late round comes back only when the test
    // runs from the start with the same seed.
    std::mt19937 random(GetParam());
    for (int round = 0; round < 100; ++round) {
        // Refusing the font is a fine outcome. One that is accepted must stand up to a lookup, a
        // drawing and a kerning for each character from the space to U+017F.
        const auto font = TrueTypeFont::fromBytes(damaged(whole, random));
        if (!font)
            continue;
        for (char32_t character = U' '; character < U'\u0180'; ++character) {
            static_cast<void>((*font)->rasterise((*font)->findGlyph(character), 0.01F, 256));
            static_cast<void>((*font)->kerning(U'A', character, 1));
        }
    }
}

// Each seed becomes a test named after it, such as Seed/RandomDamage.OfAFontLeadsNowhere/5489, so
// the name of a failure tells how to repeat it.
INSTANTIATE_TEST_SUITE_P(Seed, RandomDamage, testing::ValuesIn(test::seedsOr({5489})),
                         testing::PrintToStringParamName());

} // namespace
} // namespace tessarine::viewer
