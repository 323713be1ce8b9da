#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/common/Slide.h"
#include "viewer/games/gemslider/GGemSliderResources.h"

namespace tessarine::viewer::gemslider {

/// A piece on the screen, on the board or in a launchpad, with the flyer that follows it.
class GGemSliderItem {
public:
    /// Flyers become children of `layer`, whose coordinates the item uses.
    GGemSliderItem(GObject& layer, const KindLook& look, GVec2f position, int lock);
    ~GGemSliderItem() { removeFlyer(); }
    GGemSliderItem(const GGemSliderItem&) = delete;
    GGemSliderItem& operator=(const GGemSliderItem&) = delete;

    void jumpTo(GVec2f position) { m_position = position; }
    void moveTo(Slide slide);
    void finishMove();
    /// Fades out, after its move if it makes one.
    void startMatch();
    void unlockStep();
    /// Takes the place of the flyer that it has, if there is a template for the moment.
    void attachFlyer(Moment moment);

    void advance(float dt);
    void draw(IGRender& render) const;
    [[nodiscard]] bool isMoving() const { return m_slide.has_value(); }
    [[nodiscard]] bool hasFaded() const { return m_alpha <= 0; }
    [[nodiscard]] const KindLook& look() const { return m_look; }

private:
    void removeFlyer();

    GObject& m_layer;
    const KindLook& m_look;
    GClip m_clip;
    GVec2f m_position;
    int m_lock;
    std::optional<Slide> m_slide;
    bool m_fading = false;
    float m_alpha = 1;
    Handle<GObject> m_flyer;
};

} // namespace tessarine::viewer::gemslider
