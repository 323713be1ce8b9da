#pragma once

#include "viewer/base/IGColor.h"
#include "viewer/base/Math.h"
#include "viewer/core/ClassInfo.h"
#include "viewer/media/render/RenderTypes.h"

namespace tessarine::viewer {

class IGRender;
class IGResImg;

/// A reference to an image or animation, with the frame it has reached. Copies carry on from the same frame.
class GClip {
public:
    explicit GClip(IGResImg& images) : m_images(&images) {}

    /// Shows an image from its first frame. An id that names none clears the clip and gives false.
    bool setRes(int id);
    [[nodiscard]] int res() const { return m_res; }
    [[nodiscard]] bool hasImage() const { return m_res >= 0; }

    [[nodiscard]] int frame() const { return m_frame; }
    /// Stops on that frame, or on the last when there are fewer.
    void setFrame(int frame);
    /// Runs from the first frame.
    void restart();
    [[nodiscard]] int getFrameCount() const { return m_frameCount; }
    void timer(float dt);

    /// With the frame's pivot at the origin.
    void draw(IGRender& render) const;
    /// Draws a part of the frame, with the frame's pivot at `at`.
    void drawEx(IGRender& render, GRectf source, GVec2f at) const;
    void drawOutline(IGRender& render) const;
    [[nodiscard]] bool hitTest(GVec2f point) const;

    /// Of the current frame; 0 without an image.
    [[nodiscard]] float w() const;
    [[nodiscard]] float h() const;
    [[nodiscard]] float getDx() const;
    [[nodiscard]] float getDy() const;

    static constexpr float kDefaultFrameTime = 100;

    bool stopped = false;
    bool loop = true;
    bool forward = true;
    /// In milliseconds.
    float frameTime = kDefaultFrameTime;
    CornerColors colors;

private:
    IGResImg* m_images;
    int m_res = kNoId;
    int m_frame = 0;
    int m_frameCount = 0;
    float m_elapsed = 0;
};

} // namespace tessarine::viewer
