#pragma once

#include "viewer/games/match3/board/BoardEffects.h"
#include "viewer/games/match3/board/BoardPainter.h"
#include "viewer/games/match3/board/BoardSounds.h"
#include "viewer/games/match3/rules/moves/Selection.h"

namespace tessarine::viewer::match3 {

/// A board as it is seen and heard in a scene. What happens on it is up to `GBoard`.
class GBoardView : public GObject {
public:
    GBoardView(Engine& engine, GDataPtr params, const Variant& variant, const Style& style);

    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    void sayToAll(Broadcast message) override;
    GVec2f globalToLocal(GVec2f point) const override { return GObject::globalToLocal(point - m_space.pivot()); }

    /// Empty before `start`.
    [[nodiscard]] Board& board() { return m_board; }
    [[nodiscard]] GVec2f cellOnScreen(int cell) const { return localToScreen(m_space.anchor(m_board.grid[cell].home)); }

protected:
    void onDestroy() override { clearCopies(); }

    void readParams() override;
    /// The board in play stays, and so does its place.
    bool needsReset() const override { return false; }
    /// One tick of play.
    virtual void step(float dt) = 0;
    [[nodiscard]] virtual bool isShown() const = 0;
    virtual void drawOverlay(IGRender&) {}
    /// Destroys what the board has put on the stage.
    virtual void clearCopies() { m_effects.clear(); }

    [[nodiscard]] bool isLaidOut() const { return m_board.grid.size() > 0; }
    [[nodiscard]] GVec2f cellSize(int columns, int rows) const;
    /// For a point in this object's coordinates; `kNoCell` far from the board. A drag may leave the cells.
    [[nodiscard]] int cellUnder(GVec2f local) const;
    /// `kNoCell` beside the cells and in a gap, where the press belongs to whatever is seen there.
    [[nodiscard]] int cellPressedAt(GVec2f local) const;

    const Style& m_style;
    Board m_board;
    Selection m_selection{m_board};
    BoardSpace m_space;
    TokenLooks m_looks;
    BoardSounds m_sounds;
    BoardEffects m_effects{*this, m_board, m_space};

private:
    void showEffects();

    BoardPainter m_painter;
};

} // namespace tessarine::viewer::match3
