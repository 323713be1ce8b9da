/*
 * Checks how pictures travel from loose files or a resource pack, through an index and the load
 * steps of an IGResImg store, to textures, kept pixels and the screen. A typical test writes its
 * files, reads an index with open(), asks for clips, runs the load to its end and then looks at
 * pixels, textures or logged errors. Tests that judge drawn pixels of a store need an offscreen GL
 * context and skip themselves without one; those that count textures use the device of the
 * fixture. A test with its own store must hand it to open(), because only that store is filled.
 */
#include "common/formats/LittleEndian.h"
#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/media/FakeMedia.h"
#include "tests/support/media/RecordingEngineLog.h"
#include "tests/support/opengl/OffscreenGl.h"
#include "viewer/media/images/ImageDecoders.h"
#include "viewer/media/images/PageSpreader.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using namespace test;

constexpr IGColor kRed{255, 0, 0};
constexpr IGColor kBlue{0, 0, 255};

class Images : public testing::Test, public FakeMedia {
protected:
    // Clip ids may run to 4 and file ids to 6; an index that goes beyond them is treated as wrong.
    // The pack res.dat is named even when a test has written none, and the files are then read
    // loose from the folder.
    void open(const std::string& files, const std::string& clips, IGResImg* into = nullptr) {
        folder.write("imgs.vova",
                     "<resources max_int_id='4' max_int_fid='6'><files>" + files + "</files>" + clips + "</resources>");
        const std::string base = folder.path().string() + "/";
        res.open(base, base, "res.dat");
        res.loadDB(base, "imgs.vova", nullptr, into ? *into : images, errors);
    }

    /// Images 0 to 2, each on an atlas of 8 x 8 pixels, and image 3 on the first atlas again.
    void openThreeAtlases(bool dynamic, IGResImg* into = nullptr) {
        // One file serves all three atlases, but each fid still gets a texture of its own. Such a
        // texture takes 8 * 8 * 4 = 256 bytes, and the dynamic tests count on that number for
        // their budgets.
        folder.write("a.png", encodePng(filledBitmap(8, 8, kRed)));
        std::string atlases;
        std::string clips = "<img id='3' fid='0' cw='2' ch='2'/>";
        for (int i = 0; i < 3; ++i) {
            atlases += formatText("<atl fid='%d' nm='a.png' rw='8' rh='8' dyn='%d'/>", i, dynamic);
            clips += formatText("<img id='%d' fid='%d' cw='8' ch='8'/>", i, i);
        }
        open("<atlases>" + atlases + "</atlases>", "<images>" + clips + "</images>", into);
    }

    // A load that never ends fails here after 1000 steps instead of hanging the run. The assertion
    // leaves only this helper, so the calling test still goes on to its own checks.
    static void finishLoading(IGResImg& store) {
        for (int steps = 0; steps < 1000 && store.hasPendingLoads(); ++steps)
            store.loadStep();
        ASSERT_FALSE(store.hasPendingLoads());
    }

    // Clips in video get a texture on the device, while those in ram keep their pixels for
    // getTexture(). The two uses are counted apart and must be given back apart.
    void load(const std::vector<int>& video, const std::vector<int>& ram = {}) {
        images.loadResources(video, ram);
        finishLoading(images);
    }

    TemporaryFolder folder;
    // What goes wrong while files are loaded ends up here, whereas errors below receives what
    // loadDB() finds wrong in the index itself.
    RecordingEngineLog log;
    std::vector<std::string> errors;
};

TEST_F(Images, LooseAndPackedFilesDrawTheSamePixels) {
    if (!OffscreenGl::isAvailable())
        GTEST_SKIP() << OffscreenGl::kAbsence;
    // The picture is stored on its side and drawn upright through r='90', where (x, y) comes from
    // (9 - y, x) of the file. The red part at x 5 to 9, y 0 to 9 thus becomes the upper left
    // quarter of a 20 x 10 image: (2, 2) is read from (7, 2) and is red, (12, 2) from (7, 12) and
    // is blue.
    Bitmap turned = filledBitmap(10, 20, kBlue);
    turned.paste(filledBitmap(5, 10, kRed), 5, 0);
    // The header takes 52 bytes, with the height at offset 24 and the width at 28. The pixel data
    // follows directly unless offset 48 announces metadata, as it does for the plain picture
    // below, whose pixel starts at 52 + 3 = 55.
    std::string dxt5(52, '\0');
    // Its one block is only partly used.
    writeLittleEndian32(dxt5, 24, 2);
    writeLittleEndian32(dxt5, 28, 2);
    dxt5 += std::string("\xFF\xFF\0\0\0\0\0\0\x1F\0\x1F\0\0\0\0\0", 16);
    // Another tool may write three bytes of metadata before the pixel.
    std::string plain(55, '\0');
    for (const int field : {24, 28})
        writeLittleEndian32(plain, field, 1);
    writeLittleEndian32(plain, 48, 3);
    plain += "\x01\x02\x03\xFF";
    // The position in this list is the fid of the file, both in the index below and when the pack
    // is written, so the order must not change without the index.
    const std::vector<std::pair<std::string, std::string>> files{
        {"pics/turned.png", encodePng(turned)},
        {"photo.jpg", encodeJpeg(filledBitmap(6, 6, kWhite, Bitmap::kRgb))},
        {"alpha.png", encodePng(filledBitmap(6, 6, {128}, Bitmap::kGrey))},
        {"blocks.bc3", dxt5},
        {"grey.png", encodePng(filledBitmap(4, 4, {90}, Bitmap::kGrey))},
        {"grey.msk", "\x0F\xFF"},
        {"plain.pvr_8888", plain}};
    // Each run has its own context, store and index, so the second cannot reuse anything decoded
    // by the first. The store is declared after the context and is therefore destroyed before it,
    // while the context still exists.
    const auto play = [&] {
        OffscreenGl gl(64, 32);
        IGResImg store(res, gl.render, config);
        open("<atlases><atl fid='0' dir='pics/' nm='turned.png'/><atl fid='1' aid='2' nm='photo.jpg'/>"
             "<atl fid='3' nm='blocks.bc3'/><atl fid='4' nm='grey.png'/><atl fid='6' nm='plain.pvr_8888'/></atlases>"
             "<alphas><alpha fid='2' nm='alpha.png'/></alphas><hitmasks><msk fid='5' nm='grey.msk'/></hitmasks>",
             "<images><img id='0' fid='0' cw='20' ch='10' r='90'/><img id='1' fid='1' cw='6' ch='6' px='-20'/>"
             "<img id='2' fid='3' cw='2' ch='2' px='-30'/><img id='3' fid='4' cw='4' ch='4' px='-40' hid='5'/>"
             "<img id='4' fid='6' cw='1' ch='1' px='-50'/></images>",
             &store);
        // Only clips 0 and 2 are also asked for in memory, because getTexture() is called for just
        // these two.
        store.loadResources(std::vector{0, 1, 2, 3, 4}, std::vector{0, 2});
        finishLoading(store);
        // A px of -40 puts clip 3 at x 40, so x 41 is its second column. The mask is clear there
        // in the first row and set in the second.
        EXPECT_FALSE(store.hitTest(3, 0, 41, 0));
        EXPECT_TRUE(store.hitTest(3, 0, 41, 1));
        EXPECT_EQ(colorAt(store.getTexture(0), 9, 4), kRed);
        EXPECT_EQ(colorAt(store.getTexture(0), 10, 4), kBlue);
        EXPECT_EQ(colorAt(store.getTexture(2), 1, 1), kBlue);
        gl.render.startFrame();
        for (int clip = 0; clip < 5; ++clip)
            store.draw(clip, 0, gl.render);
        // Draws only the part from (0, 5), 10 wide and 5 high, at (0, 20). Screen pixel (2, 22)
        // therefore shows (2, 7) of the picture, which lies in the blue lower half.
        store.drawEx(0, 0, gl.render, {0, 5, 10, 5}, 0, 20);
        return gl.render.readPixels();
    };

    for (const auto& [name, bytes] : files)
        folder.write(name, bytes);
    const Bitmap loose = play();
    EXPECT_EQ(colorAt(loose, 2, 2), kRed);
    EXPECT_EQ(colorAt(loose, 12, 2), kBlue);
    EXPECT_EQ(colorAt(loose, 2, 7), kBlue);
    EXPECT_EQ(colorAt(loose, 2, 22), kBlue);
    // White with an alpha of 128 comes out at about half brightness. The tolerance allows for
    // rounding in JPEG and in blending.
    EXPECT_NEAR(colorAt(loose, 22, 2).g, 128, 2);
    EXPECT_EQ(colorAt(loose, 31, 1), kBlue);
    EXPECT_EQ(colorAt(loose, 41, 1), (IGColor{90, 90, 90}));
    EXPECT_EQ(colorAt(loose, 50, 0), (IGColor{1, 2, 3}));

    ResourcePackWriter pack(folder / "res.dat", 6);
    for (int fid = 0; fid < std::ssize(files); ++fid) {
        ASSERT_TRUE(pack.add(fid, files[fid].second));
        // With the loose file gone, the second run can find its bytes only in the pack.
        std::filesystem::remove(folder / files[fid].first);
    }
    ASSERT_TRUE(pack.commit());
    EXPECT_TRUE(play() == loose);
    EXPECT_EQ(log.errors, "");
}

TEST_F(Images, AFrameShowsNeitherItsNeighboursNorTheColourOfClearPixels) {
    if (!OffscreenGl::isAvailable())
        GTEST_SKIP() << OffscreenGl::kAbsence;
    // The page is 74 x 57: the red frame at the upper left, a blue one to its right and a turned
    // blue one below it. Both neighbours touch the red frame directly, so a sample that strays
    // over its edge picks up blue.
    constexpr int kSide = 37;
    Bitmap page = filledBitmap(2 * kSide, kSide + 20, kBlue);
    page.paste(filledBitmap(kSide, kSide, kRed), 0, 0);
    // These pixels are blue but fully clear. Filtering that mixes colours without regard to alpha
    // would let the blue show around the hole.
    page.paste(filledBitmap(10, 10, {0, 0, 255, 0}), 12, 12);
    folder.write("page.png", encodePng(page));
    OffscreenGl gl(256, 256);
    IGResImg store(res, gl.render, config);
    open("<atlases><atl fid='0' nm='page.png'/></atlases>",
         "<images><img id='0' fid='0' cw='37' ch='37' px='18' py='18'/>"
         "<img id='1' fid='0' tx='37' cw='37' ch='37'/><img id='2' fid='0' ty='37' cw='20' ch='74' r='90'/></images>",
         &store);
    store.loadResources(std::vector{0}, {});
    finishLoading(store);
    gl.render.setClearColor(kBlack);
    // Enlarging, shrinking and turning each make the filter read beyond the edge in a different
    // way, and the uneven translation keeps the samples off the pixel centres. At 0.07 the frame
    // is only 37 * 0.07, or about 2.6, pixels wide.
    for (const float scale : {4.3F, 1.5F, 0.75F, 0.4F, 0.2F, 0.07F}) {
        for (const float angle : {0.F, 30.F}) {
            gl.render.startFrame();
            gl.render.pushMatrix();
            gl.render.translate(128.3F, 128.6F);
            gl.render.rotate(angle);
            gl.render.scale(scale, scale);
            store.draw(0, 0, gl.render);
            gl.render.popMatrix();
            const Bitmap frame = gl.render.readPixels();
            gl.render.endFrame();
            int brightest = 0;
            int bluest = 0;
            for (int y = 0; y < frame.height; ++y) {
                for (int x = 0; x < frame.width; ++x) {
                    brightest = std::max<int>(brightest, colorAt(frame, x, y).r);
                    bluest = std::max<int>(bluest, colorAt(frame, x, y).b);
                }
            }
            // Without this check an empty black screen would pass the test for blue.
            EXPECT_GT(brightest, 200) << scale << ' ' << angle;
            EXPECT_EQ(bluest, 0) << scale << ' ' << angle;
        }
    }
}

TEST_F(Images, ATurnedPictureIsBentAsAnUprightOne) {
    if (!OffscreenGl::isAvailable())
        GTEST_SKIP() << OffscreenGl::kAbsence;
    Bitmap upright(16, 8);
    Bitmap turned(8, 16);
    for (int y = 0; y < upright.height; ++y) {
        for (int x = 0; x < upright.width; ++x) {
            // Steps of 16 and 32 reach at most 240 and 224, so they fit a byte and give each of
            // the 128 pixels its own colour. A corner of the picture that is swapped or mirrored
            // cannot go unnoticed.
            const std::uint8_t pixel[]{static_cast<std::uint8_t>(x * 16), static_cast<std::uint8_t>(y * 32), 90, 255};
            std::ranges::copy(pixel, upright.pixel(x, y));
            // This is the turn that r='90' undoes: the upper left pixel (0, 0) of the upright
            // picture is stored at (7, 0), the lower left one (0, 7) at (0, 0).
            std::ranges::copy(pixel, turned.pixel(upright.height - 1 - y, x));
        }
    }
    folder.write("upright.png", encodePng(upright));
    folder.write("turned.png", encodePng(turned));
    OffscreenGl gl(64, 64);
    IGResImg store(res, gl.render, config);
    open("<atlases><atl fid='0' nm='upright.png'/><atl fid='1' nm='turned.png'/></atlases>",
         "<images><img id='0' fid='0' cw='16' ch='8'/><img id='1' fid='1' cw='16' ch='8' r='90'/></images>", &store);
    store.loadResources(std::vector{0, 1}, {});
    finishLoading(store);
    // Both clips go through the same uneven quad and the same corner colours, so any difference
    // comes from how the turned clip assigns its texture corners.
    const auto bent = [&](int clip) {
        gl.render.startFrame();
        store.drawQuad(clip, 0, gl.render, 0, 16, 8, {{{2, 2}, {10, 60}, {40, 40}, {62, 6}}},
                       {kRed, kWhite, kBlue, kWhite});
        return gl.render.readPixels();
    };
    const Bitmap expected = bent(0);
    const Bitmap shown = bent(1);
    int largest = 0;
    for (std::size_t i = 0; i < shown.data.size(); ++i)
        largest = std::max(largest, std::abs(shown.data[i] - expected.data[i]));
    EXPECT_LT(largest, 8);
}

TEST(SpreadPage, KeepsItWholeForAModelAndGivesTheFramesRoom) {
    Bitmap pixels = filledBitmap(32, 32, kBlue);
    pixels.paste(filledBitmap(8, 8, kRed), 8, 8);
    ImageFrame model;
    ImageFrame frame{.cw = 8, .ch = 8};
    AtlasPage page;
    page.places = {{&model, 0, 0}, {&frame, 8, 8}};
    const Bitmap spread = spreadPage(pixels, page, 128);
    // The frame is 8 wide, so -1 and 8 lie just outside it. They must repeat its red edge,
    // although the page has blue there.
    for (const int x : {-1, 0, 7, 8})
        EXPECT_EQ(colorAt(spread, frame.tx + x, frame.ty), kRed) << x;
    // The model needs the page as it was, so an unchanged copy 32 wide is kept beside the spread
    // frames. The columns 7, 8, 15 and 16 lie on both sides of the red square's edges, where added
    // room would show.
    ASSERT_EQ(page.packed.w, 32);
    for (const int x : {7, 8, 15, 16})
        EXPECT_EQ(colorAt(spread, page.packed.x + x, page.packed.y + 8), colorAt(pixels, x, 8)) << x;

    // No card takes what would not fit.
    EXPECT_EQ(spreadPage(pixels, page, 32).data, pixels.data);
    EXPECT_EQ(page.packed, GRect());
    // The first call moved the frame. The second must put it back to the 8 recorded in places, or
    // it would point into a layout that was not made.
    EXPECT_EQ(frame.tx, 8);
}

TEST_F(Images, ACompressedPictureHidesTheColourOfItsClearPixels) {
    if (!OffscreenGl::isAvailable())
        GTEST_SKIP() << OffscreenGl::kAbsence;
    std::string blocks(52, '\0');
    // A height of 4 and a width of 8 make two blocks of 4 x 4 pixels, red on the left and clear
    // white on the right.
    writeLittleEndian32(blocks, 24, 4);
    writeLittleEndian32(blocks, 28, 8);
    blocks += std::string("\xFF\xFF\0\0\0\0\0\0\0\xF8\0\xF8\0\0\0\0", 16); // red
    blocks += std::string("\0\0\0\0\0\0\0\0\xFF\xFF\xFF\xFF\0\0\0\0", 16); // clear white
    folder.write("blocks.bc3", blocks);
    OffscreenGl gl(64, 64);
    IGResImg store(res, gl.render, config);
    open("<atlases><atl fid='0' nm='blocks.bc3'/></atlases>", "<images><img id='0' fid='0' cw='8' ch='4'/></images>",
         &store);
    store.loadResources(std::vector{0}, {});
    finishLoading(store);
    gl.render.setClearColor(kBlack);
    gl.render.startFrame();
    gl.render.scale(8, 8);
    store.draw(0, 0, gl.render);
    const Bitmap frame = gl.render.readPixels();
    EXPECT_EQ(colorAt(frame, 8, 8), kRed);
    // Red has no green in it and neither has the black background. Any green along this row would
    // be the hidden white, mixed in where the blocks meet at x 32.
    for (int x = 0; x < frame.width; ++x)
        EXPECT_EQ(colorAt(frame, x, 8).g, 0) << x;
}

TEST_F(Images, StreamsOfOnePackKeepTheirOwnPlaceAndEndWithTheirFile) {
    ResourcePackWriter pack(folder / "res.dat", 3);
    ASSERT_TRUE(pack.add(1, "first") && pack.add(2, "second") && pack.commit());
    // The pack is committed before this call, which opens it.
    open("", "");
    std::optional<ResStream> first = res.setSeekToResData("one", 0, 1);
    std::optional<ResStream> second = res.setSeekToResData("other", 0, 2);
    ASSERT_TRUE(first && second);
    const auto next = [](ResStream& stream) {
        std::string bytes(4, ' ');
        // The read fills the buffer before substr() runs, and the count it returns cuts off what
        // was not filled. A read at the end gives 0 and so an empty string.
        return bytes.substr(0, stream.read(bytes));
    };
    // Braces evaluate their elements from left to right, so the reads of the two streams really
    // alternate in the order written.
    EXPECT_THAT((std::array{next(*first), next(*second), next(*first), next(*first), next(*second)}),
                ElementsAre("firs", "seco", "t", "", "nd"));
    EXPECT_FALSE(res.setSeekToResData("absent", 0, 3));
}

TEST(Pictures, AreReadAsTheEditorsReadThem) {
    // The red that is left where half of the black ink lies.
    const std::string forPrint = encodeJpeg(filledBitmap(16, 16, {255, 0, 0, 128}));
    // Both pictures must give the same red: 128 directly, or 255 * 128 / 255 = 128 with the fourth
    // channel applied. The tolerance of 3 covers the loss in JPEG.
    for (const std::string& bytes : {encodeJpeg(filledBitmap(16, 16, {128, 0, 0}, Bitmap::kRgb)), forPrint}) {
        const Result<Bitmap> picture = decodePicture(bytes);
        ASSERT_TRUE(picture) << picture.reason();
        EXPECT_NEAR(picture->pixel(5, 5)[0], 128, 3);
        EXPECT_NEAR(picture->pixel(5, 5)[1], 0, 3);
    }
}

TEST_F(Images, AnAtlasThatCannotBeLoadedIsNamedAndEndsItsLoad) {
    const std::string png = encodePng(filledBitmap(32, 32, kRed));
    const std::string jpeg = encodeJpeg(filledBitmap(32, 32, kRed, Bitmap::kRgb));
    // The length is given because the text holds zero bytes, at which a plain C string would end.
    folder.write("res.dat", std::string("\0\0\x0A\0\0\0\xFF\xFF\0\0cut", 13));
    folder.write("cut.png", png.substr(0, png.size() - 30));
    folder.write("noise.png", "noise");
    folder.write("cut.jpg", jpeg.substr(0, jpeg.size() - 10));
    folder.write("empty.jpg", "");
    folder.write("whole.jpg", jpeg);
    folder.write("small.png", encodePng(filledBitmap(4, 4, kRed, Bitmap::kGrey)));
    // The sides are 0x40 = 64 each, so 16 * 16 blocks of 16 bytes, or 4096 bytes, are due after
    // the header. Only 72 - 52 = 20 are there.
    folder.write("short.bc3", std::string(24, '\0') + std::string("\x40\0\0\0\x40\0\0\0", 8) + std::string(40, '\0'));
    folder.write("phone.pvr", png);
    for (const auto& [name, alpha] : {std::pair{"missing.png", -1},
                                      {"cut.png", -1},
                                      {"noise.png", -1},
                                      {"cut.jpg", -1},
                                      {"empty.jpg", -1},
                                      {"whole.jpg", 1},
                                      {"whole.jpg", 2},
                                      {"short.bc3", -1},
                                      {"phone.pvr", -1},
                                      {"../outside.png", -1}}) {
        // A name left from an earlier round would satisfy the check, as whole.jpg comes twice:
        // first with an alpha of the wrong size, then with an aid that has no entry.
        log.errors.clear();
        open(formatText("<atlases><atl fid='0' nm='%s' aid='%d'/></atlases>", name, alpha) +
                 "<alphas><alpha fid='1' nm='small.png'/></alphas>",
             "<images><img id='0' cw='8' ch='8'/></images>");
        load({0});
        EXPECT_THAT(log.errors, HasSubstr(name));
        // A failed atlas still counts as loaded, so whoever waits for the count is not kept
        // waiting by it.
        EXPECT_EQ(images.loader().loadedCount(), 1) << name;
        EXPECT_TRUE(device.textures.empty()) << name;
    }
}

TEST_F(Images, APictureForWhichThereIsNoRoomIsRefusedBeforeItIsDecoded) {
    const std::string png = encodePng(filledBitmap(33, 32, kRed));
    // A width of 33 is rounded up to 64 for the texture, so the picture needs 64 * 32 * 4 = 8192
    // bytes. That is just enough here, and one byte less is refused on the next line.
    EXPECT_TRUE(decodePng(png, {.textureBytes = 64 * 32 * 4}));
    EXPECT_FALSE(decodePng(png, {.textureBytes = 64 * 32 * 4 - 1}));

    openThreeAtlases(false);
    auto& first = static_cast<Atlas&>(*res.findFile(0));
    // The first atlas only pretends to fill the card: its flag and sides are set by hand, and no
    // texture exists. Once the flag is cleared again, the one texture counted at the end belongs
    // to image 2.
    first.inVram = true;
    first.width = first.height = Bitmap::kMaxSide;
    load({1});
    EXPECT_THAT(log.errors, AllOf(HasSubstr("a.png"), HasSubstr("too large")));
    first.inVram = false;
    load({2});
    EXPECT_EQ(device.textures.size(), 1);
}

TEST_F(Images, AFrameWhoseMaskIsMissingOrShortStillTakesClicks) {
    folder.write("a.png", encodePng(filledBitmap(8, 8, kRed)));
    // An 8 x 8 mask needs 64 bits, or 8 bytes. These 7 are all zero, so if they were used the
    // click below would miss.
    folder.write("short.msk", std::string(7, '\0'));
    open("<atlases><atl nm='a.png'/></atlases><hitmasks><msk fid='1' nm='short.msk'/><msk fid='2' "
         "nm='no.msk'/></hitmasks>",
         "<images><img id='0' cw='8' ch='8' hid='1'/><img id='1' cw='8' ch='8' hid='2'/></images>");
    load({0, 1});
    EXPECT_TRUE(images.hitTest(0, 0, 1, 1) && images.hitTest(1, 0, 1, 1));
    // The frame covers x 0 to 7, so without a usable mask its rectangle still sets the limit.
    EXPECT_FALSE(images.hitTest(0, 0, 8, 1));
    EXPECT_THAT(log.errors, testing::AllOf(HasSubstr("short.msk"), HasSubstr("no.msk")));
}

TEST_F(Images, NoNumberOfTheIndexIsTrusted) {
    open("<atlases><atl fid='-1' nm='a.png'/><atl fid='99' nm='a.png'/></atlases><hitmasks><msk fid='1'/></hitmasks>",
         "<images><img id='0' fid='-1'/><img id='1' fid='1'/><img id='5'/><img id='3' fid='99'/></images><animations>"
         "<animation id='2' frames_order='1,7,-1,0,1'><img cw='5'/><img cw='6' bs='2'/></animation></animations>");
    // Only an id beyond max_int_id is reported. The clips with a fid out of range, or with one
    // that belongs to a mask, exist but have no texture.
    EXPECT_THAT(errors, ElementsAre("loadDB> wrong id=5"));
    for (const int clip : {0, 1, 3})
        EXPECT_EQ(images.findImage(clip, 0)->texture, nullptr);
    // Of the order 1, 7, -1, 0, 1 only 1, 0, 1 name existing frames, so three remain. Frame 0 is
    // then the second image, 6 wide, and asking for frame 3 gives a width of 0.
    EXPECT_EQ(images.frameCount(2), 3);
    EXPECT_EQ(images.w(2, 0), 6);
    EXPECT_EQ(images.findImage(2, 0)->tx, 2);
    EXPECT_EQ(images.w(2, 3), 0);
}

TEST_F(Images, ABrokenIndexIsNamedAndKeepsWhatWasLoaded) {
    openThreeAtlases(false);
    for (const char* text :
         {"", "<resources", "<p/>", "<resources max_int_id='1'/>", "<resources max_int_id='1' max_int_fid='1'/>"}) {
        errors.clear();
        folder.write("bad.vova", text);
        res.loadDB(res.baseDir(), "bad.vova", nullptr, images, errors);
        // Exactly one message is expected for each text, and the clips of the earlier index must
        // survive all of them.
        EXPECT_THAT(errors, ElementsAre(HasSubstr("bad.vova"))) << text;
    }
    EXPECT_EQ(images.w(1), 8);
}

TEST_F(Images, AnAtlasStaysUntilItsLastUserLetsGo) {
    openThreeAtlases(false);
    const std::vector first{0};
    const std::vector sibling{3};
    // Clip 0 now has a video use and a memory use, and clip 3 a memory use of the same atlas. The
    // next call adds a second video use without loading anything again.
    load(first, {0, 3});
    images.loadResources(first);
    EXPECT_FALSE(images.hasPendingLoads());
    images.unloadResources(first, first);
    // Clip 3 still needs the pixels after clip 0 has given up its own use of them. Once it lets go
    // too, the texture alone remains, held by the second video use of clip 0.
    EXPECT_FALSE(images.getTexture(3).empty());
    images.unloadResources({}, sibling);
    EXPECT_TRUE(images.getTexture(3).empty());
    EXPECT_EQ(device.textures.size(), 1U);
    images.unloadResources(first);
    EXPECT_TRUE(device.textures.empty());
}

TEST_F(Images, ACancelledAtlasIsQueuedAgain) {
    openThreeAtlases(false);
    images.loadResources(std::vector{0, 1});
    images.loadStep();
    images.cancelBackgroundLoading();
    load({0});
    EXPECT_EQ(device.textures.size(), 1U);
    // Atlas 0 was asked for twice and atlas 1 once, before the cancelling, so this list gives back
    // each request.
    images.unloadResources(std::vector{0, 1, 0});
    EXPECT_TRUE(device.textures.empty());
}

TEST_F(Images, DynamicAtlasesComeWhenDrawnAndTheOldestMakesRoom) {
    // Two atlases of 256 bytes make 512 and fit, a third would make 768 and does not.
    config.set("GameMemory", "DYNAMIC_TEXTURES", "600");
    IGResImg store(res, render, config);
    openThreeAtlases(true, &store);
    const auto frameWith = [&](const std::vector<int>& clips) {
        render.startFrame();
        for (const int clip : clips)
            store.draw(clip, 0, render);
        finishLoading(store);
        std::string loaded;
        for (int clip = 0; clip < 3; ++clip)
            loaded += store.findImage(clip, 0)->texture->inVram ? '+' : '-';
        return loaded;
    };
    store.draw(0, 0, render);
    // A request that is cancelled must not leave the atlas marked as queued, or drawing it in the
    // next frame would never bring it.
    store.cancelBackgroundLoading();
    EXPECT_EQ(frameWith({0, 0, 1}), "++-");
    // Atlases 0 and 1 are both drawn in this frame, so neither may be thrown out for atlas 2.
    EXPECT_EQ(frameWith({0, 1, 2}), "++-");
    EXPECT_EQ(frameWith({0}), "++-");
    std::filesystem::rename(folder / "a.png", folder / "gone");
    // Atlas 1 was drawn longest ago and makes room, but the file of atlas 2 is gone, so nothing
    // takes its place.
    EXPECT_EQ(frameWith({2}), "+--");
    store.draw(2, 0, render);
    EXPECT_FALSE(store.hasPendingLoads()) << "a broken atlas would hold the game up for ever";
}

TEST_F(Images, WithoutABudgetOfTheGameAllThatIsDrawnComes) {
    // Two of the first three are too many for the usual budget, and so is the last alone.
    constexpr const char* kSizes[] = {"rw='2048'", "rw='2048'", "rw='2048'", "rw='4096'"};
    folder.write("a.png", encodePng(filledBitmap(8, 8, kRed)));
    std::string atlases;
    std::string clips;
    for (int i = 0; i < 4; ++i) {
        atlases += formatText("<atl fid='%d' nm='a.png' rh='2048' dyn='1' %s/>", i, kSizes[i]);
        clips += formatText("<img id='%d' fid='%d' cw='8' ch='8'/>", i, i);
    }
    open("<atlases>" + atlases + "</atlases>", "<images>" + clips + "</images>");
    const auto loadedAfter = [&](const std::vector<int>& clipsOfFrame) {
        // The result is read after three frames with the same clips, so it shows the settled state
        // and not what the first frame brings.
        for (int frame = 0; frame < 3; ++frame) {
            render.startFrame();
            for (const int clip : clipsOfFrame)
                images.draw(clip, 0, render);
            finishLoading(images);
        }
        std::string loaded;
        for (int clip = 0; clip < 4; ++clip)
            loaded += images.findImage(clip, 0)->texture->inVram ? '+' : '-';
        return loaded;
    };
    EXPECT_EQ(loadedAfter({0, 1, 2}), "+++-");
    // Atlases 1 and 2 are no longer drawn but stay, because nothing else asks for their room.
    EXPECT_EQ(loadedAfter({0}), "+++-");
    EXPECT_EQ(loadedAfter({3, 0}), "+--+") << "what was drawn last stays, and all else makes room";
}

TEST_F(Images, ADynamicAtlasKeepsThePixelsThatAreNeededWhileItsTextureComesAndGoes) {
    // Room for one atlas of 256 bytes but not for two, so drawing clip 1 pushes the texture of
    // clip 0 out.
    config.set("GameMemory", "DYNAMIC_TEXTURES", "300");
    IGResImg store(res, render, config);
    openThreeAtlases(true, &store);
    store.loadResources({}, std::vector{0});
    // Each round draws at its end, and the load follows at the start of the next. The pixels are
    // thus checked before the texture of clip 0 exists and again after it has come.
    for (const int clip : {0, 1}) {
        finishLoading(store);
        EXPECT_EQ(colorAt(store.getTexture(0), 1, 1), kRed);
        render.startFrame();
        store.draw(clip, 0, render);
    }
    finishLoading(store);
    EXPECT_FALSE(store.findImage(0, 0)->texture->inVram);
    EXPECT_FALSE(store.getTexture(0).empty());
    store.unloadResources({}, std::vector{0});
    EXPECT_TRUE(store.getTexture(0).empty());
}

TEST_F(Images, AnImageMadeAtRunTimeOwnsItsTexture) {
    openThreeAtlases(false);
    const int clip = images.addImage(filledBitmap(10, 10, kRed, Bitmap::kRgb), 1, 1, 2);
    // Clips made at run time are numbered after the max_int_id of 4.
    EXPECT_EQ(clip, 5);
    EXPECT_EQ(images.w(clip), 6);
    // The area reaches beyond the 10 x 10 picture and is cut to x 8 to 9 and y 0 to 1, since -5 +
    // 7 = 2. Row 1 is therefore blue and row 2 still red.
    images.updateImage(clip, filledBitmap(10, 10, kBlue), {8, -5, 100, 7});
    EXPECT_EQ(colorAt(device.textures.begin()->second, 9, 1), kBlue);
    EXPECT_EQ(colorAt(device.textures.begin()->second, 9, 2), kRed);
    load({clip});
    images.destroyClip(clip);
    EXPECT_TRUE(device.textures.empty());
    // The three files of the index are left, so the image made here leaves no entry behind.
    EXPECT_EQ(res.files().size(), 3U);
}

TEST_F(Images, AModelAsksForItsAtlasAndIsPlacedByTheTransform) {
    // One surface holds a quad and a triangle over the same four vertices. Its ResID of 2 is the
    // id of the model in the index, and its FID of 0 is the atlas.
    ASSERT_TRUE(sql::Database::open(folder / "viewer.db", sql::Database::Mode::Create)->execute(R"(
        CREATE TABLE Model AS SELECT 2 ResID, 1 ModelID;
        CREATE TABLE Mesh AS SELECT 1 ModelID, 1 MeshID;
        CREATE TABLE Surface AS SELECT 1 MeshID, 1 SurfaceID, 0 FID;
        CREATE TABLE Quads AS SELECT 1 SurfaceID, 1 A_Vert, 2 B_Vert, 3 C_Vert, 4 D_Vert, 1 A_UV, 1 B_UV, 1 C_UV, 1 D_UV;
        CREATE TABLE Tris AS SELECT 1 SurfaceID, 1 A_Vert, 2 B_Vert, 3 C_Vert, 1 A_UV, 1 B_UV, 1 C_UV;
        CREATE TABLE UVs AS SELECT 1 UVsID, 0.5 X, 0.5 Y;
        CREATE TABLE Verts(VertsID, X, Y, Z);
        INSERT INTO Verts VALUES (1, 1, -4, 0), (2, 2, 0, 0), (3, 3, 0, 0), (4, 4, 0, 0);)"));
    folder.write("a.png", encodePng(filledBitmap(8, 8, kRed)));
    open("<atlases><atl nm='a.png' dyn='1'/></atlases>", "<models><mdl id='2'><img fid='0'/></mdl></models>");
    const int index = images.models().findModel(2);
    ASSERT_TRUE(images.models().loadModel(index));
    EXPECT_FLOAT_EQ(images.models().model(index)->radius, 5);
    // The atlas is dynamic, so this first call only asks for it and adds no vertices; the batch
    // read below holds just those of the second call.
    images.models().drawModel(index, render);
    finishLoading(images);
    render.translate(10, 0);
    images.models().drawModel(index, render);
    render.flush();
    std::vector<float> xs;
    for (const Vertex& vertex : device.batches.at(0).vertices)
        xs.push_back(vertex.position.x);
    // Each x is that of the vertex plus the translation of 10. The quad comes first as the
    // triangles C, B, A and C, A, D, then the single triangle as C, B, A.
    EXPECT_THAT(xs, ElementsAre(13, 12, 11, 13, 11, 14, 13, 12, 11));
}

} // namespace
} // namespace tessarine::viewer
