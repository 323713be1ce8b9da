/*
 * Draws loading feedback from images whose ids come from the Progress section of the
 * configuration. loadActivity sets the clips and requests their images, so it has to come before
 * the drawing. drawProgress picks a bar by the kind of load and falls back to the spinner or a
 * plain bar where that bar has no image. The first load's images can be dropped afterwards, while
 * the others stay for later loads.
 */
#include "viewer/app/loading/LoadingIndicator.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// A longer frame turns the spinner no further.
constexpr int kLongestSpinMs = 30;
// 18 degrees over 30 ms is 0.6 a millisecond, so a 10 ms frame turns the spinner by 6.
constexpr float kDegreesPerMs = 18.0F / kLongestSpinMs;
constexpr GVec2f kPlainBarSize{100, 5};
/// The plain bar lies the spinner's height over this below the middle.
constexpr float kSpinnerClearance = 1.7F;

void moveToMiddle(IGRender& render, const Placement& placement) {
    render.translate(placement.window.x / 2, placement.window.y / 2);
    render.scale(placement.scale.x, placement.scale.y);
}

std::vector<int> imagesOf(std::initializer_list<const GClip*> clips) {
    std::vector<int> ids;
    for (const GClip* clip : clips) {
        if (clip->hasImage())
            ids.push_back(clip->res());
    }
    return ids;
}

} // namespace

// The other four clips are copied from m_activity by their initialisers in the class, so it has to
// stay declared before them.
LoadingIndicator::LoadingIndicator(Engine& engine) : m_engine(engine), m_activity(engine.images) {}

void LoadingIndicator::loadActivity() {
    logMessage("\nGOptions::loadActivity()\n");
    for (const auto& [key, clip] : {std::pair{"activity", &m_activity},
                                    {"firstBg", &m_firstBackground},
                                    {"firstBar", &m_firstBar},
                                    {"usualBg", &m_usualBackground},
                                    {"usualBar", &m_usualBar}}) {
        const std::optional<int> image = m_engine.config.getIcfInt("Progress", key);
        if (!image)
            logMessage("\nGOptions::loadActivity Warning: [Progress] %s is not specified!\n", key);
        // A missing key leaves the clip without an image, which is what sends drawProgress to its
        // fallbacks.
        clip->setRes(image.value_or(kNoId));
    }
    m_engine.images.loadResources(
        imagesOf({&m_activity, &m_firstBar, &m_firstBackground, &m_usualBar, &m_usualBackground}));
}

void LoadingIndicator::unloadFirstLoadResources() {
    logMessage("\nGOptions::unloadFirstLoadResources()\n");
    m_engine.images.unloadResources(imagesOf({&m_firstBar, &m_firstBackground}));
}

void LoadingIndicator::drawActivity(IGRender& render, const Placement& placement, int dt) {
    logMessage("\nGOptions::drawActivity: dt = %d", dt);
    const DrawScope scope(render);
    moveToMiddle(render, placement);
    render.rotate(m_angle);
    m_activity.draw(render);
    m_angle += static_cast<float>(std::min(dt, kLongestSpinMs)) * kDegreesPerMs;
}

void LoadingIndicator::drawProgress(IGRender& render, const Placement& placement, Load load, float fraction) {
    fraction = std::clamp(fraction, 0.0F, 1.0F);
    const GClip& bar = load == Load::First ? m_firstBar : m_usualBar;
    if (bar.hasImage()) {
        const DrawScope scope(render);
        moveToMiddle(render, placement);
        (load == Load::First ? m_firstBackground : m_usualBackground).draw(render);
        // Shows the left part of the bar over the background: at 0.25 a bar 200 wide is drawn 50
        // wide.
        bar.drawEx(render, {0, 0, bar.w() * fraction, bar.h()}, {});
    } else if (load == Load::First) {
        // No frame time is passed in here, so each call turns the spinner by the full 18 degrees.
        drawActivity(render, placement, kLongestSpinMs);
    } else {
        drawPlainBar(render, placement, fraction);
    }
}

void LoadingIndicator::drawPlainBar(IGRender& render, const Placement& placement, float fraction) const {
    const float x = placement.area().centre().x - kPlainBarSize.x / 2;
    // A spinner 34 high puts the bar 20 below the window's middle.
    const float y = m_activity.h() / kSpinnerClearance + placement.window.y / 2;
    render.setHighlight(kWhite);
    render.setRGB(kWhite);
    render.drawRectFrame(x, y, kPlainBarSize.x, kPlainBarSize.y);
    // Cut to whole units, so 0.256 fills 25 of 100.
    render.drawStateRect(x, y, std::trunc(fraction * kPlainBarSize.x), kPlainBarSize.y);
}

} // namespace tessarine::viewer
