#pragma once

#include "tests/support/media/RecordingFonts.h"
#include "tests/support/media/RecordingRenderDevice.h"
#include "tests/support/media/RecordingSounds.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/resources/GRes.h"

#include <map>
#include <vector>

namespace tessarine::test {

/// What a made-up image has beside its size.
struct ImageOptions {
    int px = 0;
    int py = 0;
    int frames = 1;
    float fps = 0;
    bool loop = false;
    viewer::IGColor color = viewer::kWhite;
    std::vector<viewer::ImageShape> shapes;
    std::optional<HitMask> mask;
};

/// A quad of the last frame.
struct DrawnQuad {
    /// -1 unless it shows an image of `FakeMedia::addImage`.
    int clip = -1;
    int frame = 0;
    /// On the screen.
    viewer::QuadPoints corners;
    viewer::GRectf bounds;
    /// With tint and opacity applied.
    viewer::CornerColors colors;
    viewer::AlphaMode alphaMode;
    std::optional<viewer::GRect> scissor;
};

/// The real renderer and image store over a device that records, with fonts and sounds that record too.
class FakeMedia {
public:
    explicit FakeMedia(int width = 800, int height = 600) { render.init(width, height); }

    viewer::GameConfig config;
    viewer::GRes res;
    RecordingRenderDevice device;
    viewer::IGRender render{device};
    viewer::IGResImg images{res, render, config};
    RecordingFonts fonts{render};
    RecordingSounds sounds;

    /// An image or animation that is always loaded, in video and in main memory.
    void addImage(int id, int width, int height, const ImageOptions& options = {});

    /// The textured quads, in drawing order.
    [[nodiscard]] std::vector<DrawnQuad> drawnImages() { return drawnQuads(true); }
    [[nodiscard]] std::vector<DrawnQuad> drawnRects() { return drawnQuads(false); }

private:
    [[nodiscard]] std::vector<DrawnQuad> drawnQuads(bool textured);

    std::map<viewer::RenderDevice::TextureName, std::pair<int, int>> m_clipAndFrame;
};

} // namespace tessarine::test
