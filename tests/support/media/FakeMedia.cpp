/*
 * Fills the real image store with images of one colour, and turns what the renderer drew back into
 * quads that tests can compare. Each frame gets a texture of its own, whose name is noted with the
 * clip and frame; reading back looks that name up to tell which image a quad shows.
 */
#include "tests/support/media/FakeMedia.h"

#include "tests/support/media/TestFiles.h"

#include <algorithm>

namespace tessarine::test {

using namespace viewer;

void FakeMedia::addImage(int id, int width, int height, const ImageOptions& options) {
    const Bitmap pixels = filledBitmap(width, height, options.color);
    ImageClip clip{options.fps, options.loop};
    for (int frame = 0; frame < options.frames; ++frame) {
        auto atlas = std::make_unique<Atlas>();
        atlas->width = width;
        atlas->height = height;
        atlas->ramData = pixels;
        atlas->rendererSlot = render.createTexture(TextureFormat::Rgba, pixels);
        atlas->inVram = true;
        atlas->videoFrames = atlas->ramFrames = 1;
        // The device gives the name of the newest texture, so this must follow createTexture
        // before another texture is made.
        m_clipAndFrame[device.lastName()] = {id, frame};
        // The clip keeps a bare pointer, taken before the atlas is moved into the resources below.
        clip.images.push_back({atlas.get(), 0, 0, width, height, options.px, options.py, false, options.shapes});
        clip.images.back().mask = options.mask;
        clip.order.push_back(frame);
        res.addRuntimeFile(std::move(atlas));
    }
    images.putClip(id, std::move(clip));
}

std::vector<DrawnQuad> FakeMedia::drawnQuads(bool textured) {
    constexpr std::size_t kQuadVertices = 6;
    render.flush();
    std::vector<DrawnQuad> quads;
    for (const RecordingRenderDevice::Batch& batch : device.batches) {
        // Texture 0 marks a batch without a texture, as the recording device names its textures
        // from 1 up.
        if ((batch.texture != 0) != textured)
            continue;
        const auto known = m_clipAndFrame.find(batch.texture);
        const auto [clip, frame] = known == m_clipAndFrame.end() ? std::pair(-1, 0) : known->second;
        for (std::size_t i = 0; i + kQuadVertices <= batch.vertices.size(); i += kQuadVertices) {
            const Vertex* v = &batch.vertices[i];
            // Six vertices make two triangles, of which these four are taken as the corners. The
            // bounds are the upright box around them, so a turned quad has bounds larger than
            // itself.
            const QuadPoints corners{v[0].position, v[1].position, v[2].position, v[5].position};
            const auto [left, right] = std::ranges::minmax(corners, {}, &IGVector3::x);
            const auto [top, bottom] = std::ranges::minmax(corners, {}, &IGVector3::y);
            quads.push_back({clip,
                             frame,
                             corners,
                             {left.x, top.y, right.x - left.x, bottom.y - top.y},
                             {v[0].color, v[5].color, v[2].color, v[1].color},
                             batch.alphaMode,
                             batch.scissor});
        }
    }
    return quads;
}

} // namespace tessarine::test
