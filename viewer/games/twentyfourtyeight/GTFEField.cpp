/*
 * Shows the board's tiles and animates their changes. The model reports each change through the
 * BoardView methods, advance() then moves the tiles along, and isBusy() tells the game when the
 * move has been shown. A tile is filed under its target cell at once, while its drawn position
 * catches up.
 */
#include "viewer/games/twentyfourtyeight/GTFEField.h"

#include "viewer/core/DrawScope.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>

namespace tessarine::viewer::tfe {
namespace {

// Multiplies rather than replaces, so that a tint already set around the board still shows: an
// outer red of 1 and a tile red of 51 give 0.2.
Tint tinted(Tint tint, IGColor color) {
    constexpr float kFull = 255;
    return {tint.r * color.r / kFull, tint.g * color.g / kFull, tint.b * color.b / kFull};
}

} // namespace

GTFEField::GTFEField(int cols, int rows, TileSettings settings, IGResImg& images)
    : m_settings(std::move(settings)), m_cell(images), m_border(images), m_items(cols, rows), m_partners(cols, rows) {
    setLook(m_settings);
}

void GTFEField::setLook(TileSettings settings) {
    m_settings = std::move(settings);
    m_cell.setRes(m_settings.cellImage);
    m_border.setRes(m_settings.borderImage);
    m_cellSize = {m_cell.w(), m_cell.h()};
    // A new cell image can change the spacing. Resting tiles jump to their new place, while
    // sliding ones get a new target and keep their speed.
    for (auto* tiles : {&m_items, &m_partners}) {
        for (const GridPos at : tiles->positions()) {
            if (std::optional<GTFEItem>& tile = (*tiles)[at])
                (tile->slide ? tile->slide->target : tile->position) = placeOf(at);
        }
    }
}

GVec2f GTFEField::placeOf(GridPos at) const {
    return {static_cast<float>(at.col) * m_cellSize.x, static_cast<float>(at.row) * m_cellSize.y};
}

GRectf GTFEField::area() const {
    const GVec2f size = placeOf({m_items.cols(), m_items.rows()});
    return {-m_cell.getDx(), -m_cell.getDy(), size.x, size.y};
}

void GTFEField::createItem(int value, GridPos at) {
    m_items[at] = GTFEItem{.value = value, .position = placeOf(at)};
    m_items[at]->startScaling(m_settings, m_settings.popsNumberOnAppear);
    m_appeared = true;
}

void GTFEField::moveItem(GridPos from, GridPos to) {
    std::optional<GTFEItem>& item = m_items[to] = std::exchange(m_items[from], std::nullopt);
    if (!item)
        return;
    // The speed fits the distance, so that near and far tiles arrive together: 300 in a time of
    // 200 gives 1.5 per millisecond.
    const float distance = (placeOf(to) - item->position).length();
    item->slide = Slide{placeOf(to), m_settings.movingTime > 0 ? distance / m_settings.movingTime : 0};
}

void GTFEField::mergeItem(GridPos from, GridPos to, int value) {
    // moveItem() overwrites the target cell, so the tile resting there is put aside first. It
    // stays visible until the other arrives and takes the new value.
    m_partners[to] = m_items[to];
    moveItem(from, to);
    if (m_items[to])
        m_items[to]->mergedValue = value;
}

void GTFEField::advance(float dt) {
    m_cell.timer(dt);
    for (const GridPos at : m_items.positions()) {
        if (m_items[at])
            m_items[at]->advance(m_settings, dt);
        // The arriving tile gives up its mergedValue in the step above, so its partner vanishes in
        // that same step and is not seen beneath the pop.
        if (!m_items[at] || !m_items[at]->mergedValue)
            m_partners[at].reset();
        else if (m_partners[at])
            m_partners[at]->advance(m_settings, dt);
    }
}

bool GTFEField::isBusy() const {
    return std::ranges::any_of(m_items, [](const auto& item) { return item && item->isBusy(); });
}

void GTFEField::draw(IGRender& render) const {
    // An item of value 0 paints an empty cell, without a number. All cells come before the tiles,
    // so that none covers a sliding tile.
    for (const GridPos at : m_items.positions())
        drawItem(render, {.position = placeOf(at)});
    for (const auto* layer : {&m_partners, &m_items}) {
        for (const std::optional<GTFEItem>& item : *layer) {
            if (item)
                drawItem(render, *item);
        }
    }
}

void GTFEField::drawItem(IGRender& render, const GTFEItem& item) const {
    const TileStyle style = m_settings.styleOf(item.value);
    const DrawScope scope(render);
    render.translate(item.position.x, item.position.y);
    render.scale(item.pop.scale(), item.pop.scale());
    const Tint outer = render.tint();
    render.setTint(tinted(outer, style.tint));
    m_cell.draw(render);
    // Only the cell image takes the colour of the value.
    render.setTint(outer);
    m_border.draw(render);
    if (item.value > 0)
        drawNumber(render, item, style.numberColor);
}

void GTFEField::drawNumber(IGRender& render, const GTFEItem& item, IGColor color) const {
    render.setFontSize(m_settings.fontSize);
    render.setColor(color);
    const std::string text = std::to_string(item.value);
    const float width = render.textWidth(text);
    const float room = m_settings.maxTextRatio * m_cell.w();
    // Numbers are shrunk to fit but not enlarged: with a ratio of 0.65 and a cell of 100, a text
    // of 130 is drawn at half size.
    const float scale = item.numberPop.scale() * (room < width && width > 0 ? room / width : 1);
    render.scale(scale, scale);
    render.drawText(text, -std::trunc(width / 2), 0);
}

} // namespace tessarine::viewer::tfe
