#pragma once

#include "viewer/app/Placement.h"
#include "viewer/core/GClip.h"

namespace tessarine::viewer {

class Engine;

/// The spinner and the progress bars that the game configuration names, drawn in the middle of the window.
class LoadingIndicator {
public:
    enum class Load { First, Usual };

    explicit LoadingIndicator(Engine& engine);

    void loadActivity();
    void unloadFirstLoadResources();
    void drawActivity(IGRender& render, const Placement& placement, int dt);
    /// Without its images the first load shows the spinner, and a later one a plain bar.
    void drawProgress(IGRender& render, const Placement& placement, Load load, float fraction);

private:
    void drawPlainBar(IGRender& render, const Placement& placement, float fraction) const;

    Engine& m_engine;
    GClip m_activity;
    GClip m_firstBackground = m_activity;
    GClip m_firstBar = m_activity;
    GClip m_usualBackground = m_activity;
    GClip m_usualBar = m_activity;
    float m_angle = 0;
};

} // namespace tessarine::viewer
