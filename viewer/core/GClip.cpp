/*
 * Keeps the playing position of an image or animation and hands the drawing and measuring to the
 * image store. `setRes` takes over the frame count, speed and looping of an image, `timer` moves
 * the frame on, and the other methods ask the store about the current frame.
 */
#include "viewer/core/GClip.h"

#include "viewer/media/images/IGResImg.h"

#include <algorithm>

namespace tessarine::viewer {

bool GClip::setRes(int id) {
    const IGResImg::Clip* image = m_images->findClip(id);
    m_res = image ? id : kNoId;
    m_frameCount = image ? m_images->frameCount(id) : 0;
    loop = !image || image->loop;
    // 25 frames per second give 40 ms each.
    frameTime = image && image->fps > 0 ? kMillisecondsPerSecond / static_cast<float>(image->fps) : kDefaultFrameTime;
    forward = true;
    restart();
    return image != nullptr;
}

void GClip::setFrame(int frame) {
    // The lower bound is applied last: with no frames the upper one is -1, and the result must
    // still be 0.
    m_frame = std::max(std::min(frame, m_frameCount - 1), 0);
    stopped = true;
}

void GClip::restart() {
    m_frame = 0;
    m_elapsed = 0;
    stopped = false;
}

void GClip::timer(float dt) {
    if (stopped || m_frameCount < 2 || !(frameTime > 0))
        return;
    m_elapsed += dt;
    const std::int64_t steps = truncateToInt(m_elapsed / frameTime);
    if (steps <= 0)
        return;
    // The rest is kept for the next call, so no time is lost: 250 ms at 100 ms a frame make two
    // steps and leave 50.
    m_elapsed = std::fmod(m_elapsed, frameTime);
    const std::int64_t frame = m_frame + (forward ? steps : -steps);
    if (loop) {
        // The added count keeps a backward step in range: from frame 0 of 5, one back is -1, then
        // 4.
        m_frame = static_cast<int>((frame % m_frameCount + m_frameCount) % m_frameCount);
        return;
    }
    m_frame = static_cast<int>(std::clamp<std::int64_t>(frame, 0, m_frameCount - 1));
    // Without looping it ends at the last frame, or at frame 0 when running backwards.
    stopped = m_frame == (forward ? m_frameCount - 1 : 0);
}

void GClip::draw(IGRender& render) const {
    if (hasImage())
        m_images->draw(m_res, m_frame, render, colors);
}

void GClip::drawEx(IGRender& render, GRectf source, GVec2f at) const {
    const GRect part{truncateToInt(source.x), truncateToInt(source.y), truncateToInt(source.w),
                     truncateToInt(source.h)};
    m_images->drawEx(m_res, m_frame, render, part, truncateToInt(at.x), truncateToInt(at.y), colors);
}

void GClip::drawOutline(IGRender& render) const {
    m_images->drawFrameRect(m_res, m_frame, render);
}

bool GClip::hitTest(GVec2f point) const {
    return m_images->hitTest(m_res, m_frame, point.x, point.y);
}

float GClip::w() const {
    return m_images->w(m_res, m_frame);
}

float GClip::h() const {
    return m_images->h(m_res, m_frame);
}

float GClip::getDx() const {
    return m_images->px(m_res, m_frame);
}

float GClip::getDy() const {
    return m_images->py(m_res, m_frame);
}

} // namespace tessarine::viewer
