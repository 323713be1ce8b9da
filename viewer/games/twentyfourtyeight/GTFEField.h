#pragma once

#include "viewer/core/GClip.h"
#include "viewer/games/twentyfourtyeight/GTFEItem.h"
#include "viewer/games/twentyfourtyeight/GTFEModel.h"

namespace tessarine::viewer::tfe {

/// The board on the screen: the empty cells and the tiles on them. The first cell lies at the origin.
class GTFEField : public BoardView {
public:
    GTFEField(int cols, int rows, TileSettings settings, IGResImg& images);

    /// Also during a game.
    void setLook(TileSettings settings);

    void createItem(int value, GridPos at) override;
    void deleteItem(GridPos at) override { m_items[at].reset(); }
    void moveItem(GridPos from, GridPos to) override;
    void mergeItem(GridPos from, GridPos to, int value) override;

    void advance(float dt);
    void draw(IGRender& render) const;
    /// Whether a move is still being shown.
    [[nodiscard]] bool isBusy() const;
    /// Whether a tile has appeared since the last call.
    [[nodiscard]] bool takeAppeared() { return std::exchange(m_appeared, false); }
    [[nodiscard]] GVec2f placeOf(GridPos at) const;
    [[nodiscard]] GRectf area() const;
    [[nodiscard]] const TileSettings& settings() const { return m_settings; }

private:
    void drawItem(IGRender& render, const GTFEItem& item) const;
    void drawNumber(IGRender& render, const GTFEItem& item, IGColor color) const;

    TileSettings m_settings;
    GClip m_cell;
    GClip m_border;
    GVec2f m_cellSize;
    CellGrid<std::optional<GTFEItem>> m_items;
    /// Each tile here stays until the one that merges into it has arrived.
    CellGrid<std::optional<GTFEItem>> m_partners;
    bool m_appeared = false;
};

} // namespace tessarine::viewer::tfe
