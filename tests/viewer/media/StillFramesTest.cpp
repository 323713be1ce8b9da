/*
 * Checks that StillFrames passes a frame on to the device only when it differs from the one
 * before. IGRender draws into StillFrames, which stands in front of Display; Display counts the
 * calls of present() and forwards the other calls to a recording device. The tests draw the same
 * picture twice after a change, then look at the counter and at what the recorder holds.
 */
#include "viewer/media/render/StillFrames.h"
#include "tests/support/media/RecordingRenderDevice.h"
#include "viewer/media/render/IGRender.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

/// Counts the frames that are shown, and keeps what the last one held.
class Display final : public RenderDevice {
public:
    int shown = 0;
    test::RecordingRenderDevice device;

    void present() override { ++shown; }
    void init(int width, int height) override { device.init(width, height); }
    void clear(IGColor color) override { device.clear(color); }
    Bitmap readPixels() override { return device.readPixels(); }
    void setAlphaMode(AlphaMode mode) override { device.setAlphaMode(mode); }
    void setCullMode(CullMode mode) override { device.setCullMode(mode); }
    void setScissor(std::optional<GRect> area) override { device.setScissor(area); }
    void setEffect(const IGRenderEffectAmbientWithLight* effect) override { device.setEffect(effect); }
    Result<TextureName> createTexture(TextureFormat format, const Bitmap& pixels) override {
        return device.createTexture(format, pixels);
    }
    void updateTexture(TextureName texture, const Bitmap& pixels, GRect area) override {
        device.updateTexture(texture, pixels, area);
    }
    void createMipmaps(TextureName texture) override { device.createMipmaps(texture); }
    void deleteTexture(TextureName texture) override { device.deleteTexture(texture); }
    void drawTriangles(TextureName texture, Mipmaps mipmaps, std::span<const Vertex> vertices,
                       std::span<const std::uint16_t> indices) override {
        device.drawTriangles(texture, mipmaps, vertices, indices);
    }
    void drawPrimitive(Primitive kind, std::span<const IGVector3> points, IGColor color) override {
        device.drawPrimitive(kind, points, color);
    }
};

struct StillFramesTest : testing::Test {
    // Each of these three is built on the one above it, so their order matters.
    Display display;
    StillFrames frames{display};
    IGRender render{frames};
    int texture = kNoTexture;
    float x = 0;
    AlphaMode firstMode = AlphaMode::Normal;

    StillFramesTest() {
        render.init(100, 100);
        texture = render.createTexture(TextureFormat::Rgba, Bitmap(8, 8), -1, Mipmaps::Off);
        // Puts the picture up once, so that a test starts from a frame that is already shown.
        showTwice();
    }

    void drawFirst() {
        render.startFrame();
        render.setAlphaMode(firstMode);
        render.drawImage({texture, 8, 8}, {0, 0, 8, 8}, IGVector3{x, 0});
    }
    void drawRest() {
        // The new mode closes the image's batch, so a whole frame holds two batches and one
        // primitive.
        render.setAlphaMode(AlphaMode::Add);
        render.drawRectFrame(1, 1, 5, 5);
        render.drawRect(0, 20, 9, 9, kWhite);
        render.endFrame();
    }
    /// How many of two frames were shown.
    int showTwice() {
        const int before = display.shown;
        for (int i = 0; i < 2; ++i) {
            drawFirst();
            drawRest();
        }
        // The result is 1 when the first frame was new and the second repeated it, and 0 when both
        // were repeats.
        return display.shown - before;
    }
};

TEST_F(StillFramesTest, OnlyAFrameThatLooksOtherIsShown) {
    EXPECT_EQ(showTwice(), 0);
    // The changes add up, as none is undone: the last frame still has x = 10 and Replace.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"a moved image", [&] { x = 10; }},
        {"a state that only the start of the frame uses", [&] { firstMode = AlphaMode::Replace; }},
        {"another background", [&] { render.setClearColor(kWhite); }},
        {"new pixels of a texture",
         [&] {
             // These pixels equal the ones the texture was made with, yet the update alone makes
             // the next frame count as new.
             render.updateTexture(texture, Bitmap(8, 8), {0, 0, 8, 8});
         }},
        {"a window that lost its picture", [&] { frames.redraw(); }},
        {"a window of another size", [&] { render.init(50, 50); }},
    };
    for (const auto& [what, change] : changes) {
        change();
        EXPECT_EQ(showTwice(), 1) << what;
        EXPECT_EQ(showTwice(), 0) << what;
    }
    ASSERT_EQ(display.device.batches.size(), 2U);
    EXPECT_EQ(display.device.batches[0].alphaMode, AlphaMode::Replace);
    EXPECT_EQ(display.device.batches[0].vertices[0].position.x, 10);
    EXPECT_EQ(display.device.primitives.size(), 1U);
}

TEST_F(StillFramesTest, AnInterruptedFrameIsWhole) {
    drawFirst();
    // What is drawn so far has to be in the picture, and keeps the old pixels.
    (void)render.readPixels();
    // Reading back sends on what is drawn so far, which is the image's batch alone.
    EXPECT_EQ(display.device.batches.size(), 1U);
    render.updateTexture(texture, Bitmap(8, 8), {0, 0, 8, 8});
    drawRest();
    // The rest joined the batch already sent, without a second copy of the image.
    EXPECT_EQ(display.device.batches.size(), 2U);
    // The picture on show has the image with its old pixels, so the same drawing calls now give
    // another picture.
    EXPECT_EQ(showTwice(), 1);
}

} // namespace
} // namespace tessarine::viewer
