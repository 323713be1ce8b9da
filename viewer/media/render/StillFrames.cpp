/*
 * Notes draw calls and state changes as steps in m_frame, with their vertices, indices and points
 * appended to shared arrays. present plays the finished frame to the device only if it differs
 * from m_last or the window may no longer show that one. Calls that change or delete a texture,
 * set up the device or read its pixels go through catchUp first, so the steps noted before them
 * reach the device before them.
 */
#include "viewer/media/render/StillFrames.h"

#include <cstring>

namespace tessarine::viewer {
namespace {

/// By their bytes, which is quicker than by their values.
template <typename Value>
bool sameBytes(const std::vector<Value>& a, const std::vector<Value>& b) {
    static_assert(std::is_trivially_copyable_v<Value>);
    return a.size() == b.size() && (a.empty() || std::memcmp(a.data(), b.data(), a.size() * sizeof(Value)) == 0);
}

} // namespace

/// Hands a frame's steps to the device.
class StillFrames::Player {
public:
    Player(RenderDevice& device, const Frame& frame) : m_device(device), m_frame(frame) {}

    void operator()(const Clear& step) { m_device.clear(step.color); }
    void operator()(AlphaMode mode) { m_device.setAlphaMode(mode); }
    void operator()(CullMode mode) { m_device.setCullMode(mode); }
    void operator()(const Scissor& step) { m_device.setScissor(step.area); }
    void operator()(const Effect& step) { m_device.setEffect(step.effect ? &*step.effect : nullptr); }
    void operator()(const Triangles& step) {
        m_device.drawTriangles(step.texture, step.mipmaps, next(m_frame.vertices, m_vertex, step.vertices),
                               next(m_frame.indices, m_index, step.indices));
    }
    void operator()(const Shape& step) {
        m_device.drawPrimitive(step.kind, next(m_frame.points, m_point, step.points), step.color);
    }

private:
    template <typename Value>
    static std::span<const Value> next(const std::vector<Value>& values, std::size_t& position, std::size_t count) {
        // exchange yields the old position and moves it on, so steps must be played in order by a
        // new Player: after steps of 4 and 3 vertices, the next begins at 7.
        return {values.data() + std::exchange(position, position + count), count};
    }

    RenderDevice& m_device;
    const Frame& m_frame;
    std::size_t m_vertex = 0;
    std::size_t m_index = 0;
    std::size_t m_point = 0;
};

void StillFrames::Frame::clear() {
    steps.clear();
    vertices.clear();
    indices.clear();
    points.clear();
}

bool StillFrames::Frame::looksLike(const Frame& other) const {
    // The start state matters because change notes only differences: in the steps draw, Normal,
    // Add, the drawing is done in Inherit if the frame began so, but in Add if it began with that.
    return steps == other.steps && sameBytes(vertices, other.vertices) && sameBytes(indices, other.indices) &&
           sameBytes(points, other.points) && start == other.start;
}

void StillFrames::play() {
    Player player(m_device, m_frame);
    for (const Step& step : m_frame.steps)
        std::visit(player, step);
}

void StillFrames::catchUp() {
    // Needed even with nothing noted yet: the texture or device is about to change, so equal steps
    // may no longer give an equal picture.
    m_isShown = false;
    if (m_frame.steps.empty())
        return;
    play();
    m_frame.clear();
    m_isSplit = true;
}

void StillFrames::present() {
    // Skipping a frame leaves the device in the right state, since an equal start and equal steps
    // also end in the same state.
    if (!m_isShown || !m_frame.looksLike(m_last)) {
        play();
        m_device.present();
        std::swap(m_frame, m_last);
        // After a split, m_last holds only the steps since the last catchUp and cannot stand for
        // the whole picture, so the next frame is played too.
        m_isShown = !std::exchange(m_isSplit, false);
    }
    m_frame.clear();
    m_frame.start = m_state;
}

void StillFrames::init(int width, int height) {
    catchUp();
    m_device.init(width, height);
}

Bitmap StillFrames::readPixels() {
    catchUp();
    return m_device.readPixels();
}

void StillFrames::setEffect(const IGRenderEffectAmbientWithLight* effect) {
    change(m_state.effect, Effect{effect ? std::optional(*effect) : std::nullopt});
}

void StillFrames::updateTexture(TextureName texture, const Bitmap& pixels, GRect area) {
    catchUp();
    m_device.updateTexture(texture, pixels, area);
}

void StillFrames::createMipmaps(TextureName texture) {
    catchUp();
    m_device.createMipmaps(texture);
}

void StillFrames::deleteTexture(TextureName texture) {
    // Noted steps refer to the texture by name, so they must be drawn while it still exists.
    catchUp();
    m_device.deleteTexture(texture);
}

void StillFrames::drawTriangles(TextureName texture, Mipmaps mipmaps, std::span<const Vertex> vertices,
                                std::span<const std::uint16_t> indices) {
    m_frame.steps.emplace_back(Triangles{texture, mipmaps, vertices.size(), indices.size()});
    m_frame.vertices.insert(m_frame.vertices.end(), vertices.begin(), vertices.end());
    m_frame.indices.insert(m_frame.indices.end(), indices.begin(), indices.end());
}

void StillFrames::drawPrimitive(Primitive kind, std::span<const IGVector3> points, IGColor color) {
    m_frame.steps.emplace_back(Shape{kind, points.size(), color});
    m_frame.points.insert(m_frame.points.end(), points.begin(), points.end());
}

} // namespace tessarine::viewer
