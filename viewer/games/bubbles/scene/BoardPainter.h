/*
 * Declares the painter that turns a board, its running animations and its pictures into draw
 * calls. It keeps references and no state of its own between calls, so each paint() shows the
 * board as it is then.
 */
#pragma once

#include "viewer/games/bubbles/rules/Board.h"
#include "viewer/games/bubbles/scene/GBSAnim.h"

#include <functional>

namespace tessarine::viewer::bubbles {

/// Draws a board in the field's coordinates.
class BoardPainter {
public:
    /// The picture that a bubble's label lends it, if any.
    using LabelPicture = std::function<const GClip*(int label)>;

    BoardPainter(IGRender& render, const Board& board, const GBSRes& resources, const Animations& animations,
                 LabelPicture labelPicture)
        : m_render(render), m_board(board), m_resources(resources), m_animations(animations),
          m_labelPicture(std::move(labelPicture)) {}

    void paint(const GClip& dot, std::optional<GVec2f> marker) const;

private:
    void paintAll(std::span<const GBSBubble> bubbles) const;
    void paintBubble(const GBSBubble& bubble) const;
    void paintClip(const GClip& clip, GVec2f position, float scale, float degrees = 0, float alpha = 1) const;
    [[nodiscard]] const GClip& pictureOf(const GBSBubble& bubble) const;

    // The four references must outlive the painter.
    IGRender& m_render;
    const Board& m_board;
    const GBSRes& m_resources;
    const Animations& m_animations;
    // Must hold a function, as it is called without a test for any label but 0. It may return
    // null.
    LabelPicture m_labelPicture;
};

} // namespace tessarine::viewer::bubbles
