/*
 * Gives the particles of a flyer their look, either an image drawn by lot at birth or one shared
 * text. The image list is built again on each reset, while the text and its font are read once in
 * the constructor, so a reset keeps a text that was set later.
 */
#include "viewer/widgets/motion/flyer/Performers.h"

#include "viewer/core/Engine.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kDefaultFontSize = 18;

} // namespace

bool GImagePerformer::readLooks() {
    m_images.clear();
    // Repeating an image makes a uniform pick a weighted one. Image 5 with weight 3 and image 7
    // with weight 1 give 5, 5, 5, 7, so 7 comes up in about one birth of four. A negative weight
    // counts as zero.
    const auto add = [this](int image, int weight) {
        // No random number reaches further into the list.
        const int room = Random::kMax + 1 - static_cast<int>(m_images.size());
        if (image >= 0)
            m_images.insert(m_images.end(), std::clamp(weight, 0, room), image);
    };
    add(m_owner.getParamInt("res", kNoId), 1);
    for (const GDataPtr& element : m_owner.params().findGroup("img"))
        add(element->getInt("res", kNoId), element->getInt("num", 1));
    return !m_images.empty();
}

// The list cannot be empty here, because readLooks would have left the pool without slots.
void GImagePerformer::dress(Flyer& particle) {
    particle.clip.setRes(m_images[m_random.below(static_cast<int>(m_images.size()))]);
}

bool GImagePerformer::beginDrawing(IGRender& render) {
    render.setAlphaMode(m_owner.blend);
    return !m_images.empty();
}

void GImagePerformer::drawAt(IGRender& render, const Flyer& particle) {
    IGResImg& images = m_owner.engine().images;
    const GClip& clip = particle.clip;
    // An image that is not found is skipped for this draw. The position is cut to whole pixels.
    if (const ImageFrame* frame = images.findImage(clip.res(), clip.frame())) {
        images.drawEx(clip.res(), clip.frame(), render, {0, 0, frame->cw, frame->ch}, truncateToInt(particle.pos.x),
                      truncateToInt(particle.pos.y));
    }
}

GTextPerformer::GTextPerformer(GFlyer& owner)
    : GPerformer(owner), m_text(owner.getParamStr("txt")), m_font(owner.getParamInt("fn", kNoId)),
      m_fontSize(owner.getParamInt("fntSz", kDefaultFontSize)), m_colour(owner.getParamColor("fc1", kWhite.argb())) {}

// Without a text or font nothing is drawn, but the particles are still born, move and die.
bool GTextPerformer::beginDrawing(IGRender& render) {
    if (m_text.empty() || m_font == kNoId)
        return false;
    render.setFont(m_font);
    render.setFontSize(m_fontSize);
    render.setColor(m_colour);
    return true;
}

void GTextPerformer::drawAt(IGRender& render, const Flyer& particle) {
    render.drawText(m_text, particle.pos.x, particle.pos.y);
}

void GTextPerformer::drawAtOrigin(IGRender& render, const Flyer&) {
    render.drawText(m_text, 0, 0);
}

} // namespace tessarine::viewer
