#pragma once

namespace tessarine::viewer {

class GObject;
class IGRender;

/// While it lives, the renderer draws in an object's coordinates with its alpha and blend mode.
class DrawScope {
public:
    DrawScope(IGRender& render, const GObject& object);
    /// Only saves the renderer's transform, alpha and blend mode.
    explicit DrawScope(IGRender& render);
    ~DrawScope();
    DrawScope(const DrawScope&) = delete;
    DrawScope& operator=(const DrawScope&) = delete;

private:
    IGRender& m_render;
};

} // namespace tessarine::viewer
