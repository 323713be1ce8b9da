#pragma once

#include "viewer/core/GClip.h"
#include "viewer/games/jigsaw/PuzzlePlay.h"
#include "viewer/games/jigsaw/PuzzleSettings.h"

namespace tessarine::viewer::jigsaw {

/// The images that a puzzle lays over its picture.
struct PuzzleImages {
    PuzzleImages(const GData& params, IGResImg& images);

    GClip mask;
    /// On pieces that are not home.
    GClip frame;
    /// On the selected piece and on its neighbours, where only those may be exchanged.
    GClip selection;
    GClip neighbour;
};

/// Draws one frame of a puzzle, with the picture's pivot at the origin.
class PuzzlePainter {
public:
    PuzzlePainter(IGRender& render, const GClip& picture, const PuzzleImages& images, const PuzzlePlay& play,
                  const PuzzleSettings& settings)
        : m_render(render), m_picture(picture), m_images(images), m_play(play), m_settings(settings) {}

    /// `mixAlpha` is the opacity that the pieces reach as they are mixed.
    void draw(PuzzleState state, float mixAlpha) const;

private:
    void drawPlay(PuzzleState state) const;
    void drawMove(PuzzleState state) const;
    void drawTurn(PuzzleState state) const;
    void drawMargins() const;
    void drawPicture(float alpha = 1) const;
    void drawPart(GRectf part, GVec2f corner) const;
    void drawStretched(const GClip& image, GRectf area) const;
    void drawCell(const Piece& piece, GVec2f centre, float angle, bool framed, float alpha = 1) const;
    void drawLifted(const Lifted& lifted, GVec2f centre, float alpha = 1) const;
    void drawCells(float alpha = 1) const;
    void drawNeighbourMarks() const;
    void drawGrid() const;

    IGRender& m_render;
    const GClip& m_picture;
    const PuzzleImages& m_images;
    const PuzzlePlay& m_play;
    const PuzzleSettings& m_settings;
};

} // namespace tessarine::viewer::jigsaw
