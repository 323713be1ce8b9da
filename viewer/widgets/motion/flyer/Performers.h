#pragma once

#include "viewer/widgets/motion/flyer/GPerformer.h"

#include <string>

namespace tessarine::viewer {

/// Particles that each show one of a list of images.
class GImagePerformer final : public GPerformer {
public:
    using GPerformer::GPerformer;

private:
    bool readLooks() override;
    void dress(Flyer& particle) override;
    bool beginDrawing(IGRender& render) override;
    void drawAt(IGRender& render, const Flyer& particle) override;
    void drawAtOrigin(IGRender& render, const Flyer& particle) override { particle.clip.draw(render); }

    /// An image stands here as often as its weight says.
    std::vector<int> m_images;
};

/// Particles that all show the same text.
class GTextPerformer final : public GPerformer {
public:
    explicit GTextPerformer(GFlyer& owner);

    void setText(std::string_view text) override { m_text = text; }

private:
    bool beginDrawing(IGRender& render) override;
    void drawAt(IGRender& render, const Flyer& particle) override;
    void drawAtOrigin(IGRender& render, const Flyer& particle) override;

    std::string m_text;
    int m_font;
    int m_fontSize;
    IGColor m_colour;
};

} // namespace tessarine::viewer
