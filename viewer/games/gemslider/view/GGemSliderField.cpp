/*
 * Shows the board, the launchpads and the effects, and carries out the changes it is told of.
 * m_items holds the pieces by position; one that is matched, or only flies through, goes to
 * m_leaving and stays there until it has faded. show renews the cells and slots, timer advances
 * the items and drops the faded ones, and draw paints them in layers.
 */
#include "viewer/games/gemslider/view/GGemSliderField.h"

#include "viewer/core/Engine.h"
#include "viewer/games/gemslider/rules/Launchpads.h"
#include "viewer/media/sound/ISoundManager.h"
#include "viewer/widgets/basic/Look.h"

#include <algorithm>

namespace tessarine::viewer::gemslider {

GGemSliderField::GGemSliderField(Engine& engine, GDataPtr params, const GData& game, const GemGrid& grid)
    : GObject(engine, std::move(params)), m_resources(game),
      m_feedback{{{game.getInt("wrong_place_bonus_flyer", kNoId), game.getInt("wrong_place_bonus_sound", kNoId)},
                  {game.getInt("futile_usage_bonus_flyer", kNoId), game.getInt("futile_usage_bonus_sound", kNoId)}}},
      m_speed(static_cast<float>(game.getInt("move_speed", 500)) / kMillisecondsPerSecond), m_cellImage(engine.images),
      m_items(grid.cols(), grid.rows()) {
    m_cellImage.setRes(game.getInt("res", kNoId));
    m_cellSize = {m_cellImage.w(), m_cellImage.h()};
    // Moves the field in by one cell, which leaves room for the Top and Left slots at row and
    // column -1.
    setPosition(m_cellSize);
}

void GGemSliderField::onDestroy() {
    m_effects.clear();
    playIdleSound(Kind::None);
}

GVec2f GGemSliderField::placeOf(GridPos at) const {
    return {static_cast<float>(at.col) * m_cellSize.x, static_cast<float>(at.row) * m_cellSize.y};
}

std::optional<GridPos> GGemSliderField::positionAt(GVec2f point) const {
    if (m_cellSize.x <= 0 || m_cellSize.y <= 0)
        return std::nullopt;
    // Rounding gives each position half a cell on either side of its place. With cells 60 wide, x
    // = 80 gives column 1 and x = -40 gives column -1, beside the board.
    return GridPos{truncateToInt(std::round(point.x / m_cellSize.x)),
                   truncateToInt(std::round(point.y / m_cellSize.y))};
}

GGemSliderField::ItemPtr GGemSliderField::makeItem(Kind kind, GridPos at, int lock) {
    // The item keeps a reference to its look, so m_resources has to stay declared before the
    // containers of items and be destroyed after them.
    return std::make_shared<GGemSliderItem>(*this, m_resources[kind], placeOf(at), lock);
}

void GGemSliderField::moveItem(GridPos from, GridPos to) {
    // There must be an item at `from`, as the one that arrives at `to` is used unchecked.
    std::swap(m_items[from], m_items[to]);
    m_items[to]->moveTo({placeOf(to), m_speed});
}

void GGemSliderField::shiftItem(GridPos from, GridPos to) {
    std::swap(m_items[from], m_items[to]);
    m_items[to]->jumpTo(placeOf(to));
}

void GGemSliderField::matchItem(GridPos at) {
    // Moving the pointer out frees the position at once, while the item fades in m_leaving.
    m_leaving.emplace_back(std::move(m_items[at]))->startMatch();
}

void GGemSliderField::launchFlying(Kind kind, GridPos from, GridPos to) {
    GGemSliderItem& item = *m_leaving.emplace_back(makeItem(kind, from));
    // The move comes first, so that startMatch only notes the fade, and the match image and flyer
    // wait for the landing.
    item.moveTo({placeOf(to), m_speed});
    item.startMatch();
}

void GGemSliderField::addEffect(int templateId, GridPos at, float turn) {
    GObject* original = getObject(templateId);
    if (original && original->getType() == TypeCode::Image)
        m_effects.spawn(*original, *this, placeOf(at), turn);
    else
        m_effects.spawnEffect(original, *this, placeOf(at), turn);
}

void GGemSliderField::showCross(GridPos at) {
    constexpr float kUpright = 90;
    const int flyer = m_resources[Kind::CrossBomb].flyer(Moment::Match);
    for (int col = 0; col < m_items.cols(); ++col)
        addEffect(flyer, {col, at.row});
    for (int row = 0; row < m_items.rows(); ++row)
        addEffect(flyer, {at.col, row}, kUpright);
}

void GGemSliderField::showFeedback(Feedback feedback, GridPos at) {
    const FeedbackIds ids = m_feedback[static_cast<std::size_t>(feedback)];
    addEffect(ids.flyer, at);
    engine().playSound(ids.sound);
}

void GGemSliderField::playSound(Moment moment, Kind kind) {
    const int sound = m_resources[kind].sound(moment);
    if (engine().sound && !engine().sound->isSoundFilePlaying(sound))
        engine().playSound(sound);
}

void GGemSliderField::playIdleSound(Kind offered) {
    if (std::exchange(m_idleSoundKind, offered) != offered)
        m_idleSound.play(isColor(offered) ? kNoId : m_resources[offered].sound(Moment::Idle));
}

void GGemSliderField::show(const GemGrid& grid, const Launchpads& launchpads) {
    m_cells = grid.where(std::mem_fn(&GGemSliderNode::hasCell));
    for (const Side side : kSides) {
        const std::vector<Shot> shots = shotsFrom(side, grid);
        const Kind offered = launchpads.offer(side);
        m_slots[side].resize(shots.size());
        for (std::size_t i = 0; i < shots.size(); ++i) {
            ItemPtr& slot = m_slots[side][i];
            // A slot whose look is unchanged keeps its item, and with it the idle flyer.
            if (!grid[shots[i].entry].hasCell || (slot && &slot->look() == &m_resources[offered]))
                continue;
            slot = makeItem(offered, shots[i].slot());
            slot->attachFlyer(Moment::Idle);
        }
    }
    // A bonus is offered on all sides alike, so Top can answer for the four; colours have no idle
    // sound.
    playIdleSound(launchpads.offer(Top));
}

/// In drawing order.
template <typename Visit>
void GGemSliderField::forEachItem(Visit visit) {
    const auto visitAll = [&](const auto& items) {
        for (const ItemPtr& item : items) {
            if (item)
                visit(*item);
        }
    };
    visitAll(m_items);
    visitAll(m_leaving);
    visitAll(std::span(&m_marker, 1));
    std::ranges::for_each(m_slots, visitAll);
}

bool GGemSliderField::isBusy() const {
    // Fading items count as well as moving ones, but the marker and the slots do not.
    return !m_leaving.empty() ||
           std::ranges::any_of(m_items, [](const ItemPtr& item) { return item && item->isMoving(); });
}

void GGemSliderField::finishMoves() {
    // Leaving items land here too but still have to fade, so isBusy can stay true afterwards.
    forEachItem(std::mem_fn(&GGemSliderItem::finishMove));
}

void GGemSliderField::timer(float dt) {
    m_effects.advance(dt);
    forEachItem([dt](GGemSliderItem& item) { item.advance(dt); });
    // Erased after the visit, as removing items while m_leaving is being walked would break the
    // loop. The item's destructor takes its flyer along.
    std::erase_if(m_leaving, std::mem_fn(&GGemSliderItem::hasFaded));
    GObject::timer(dt);
}

void GGemSliderField::draw(IGRender& render) {
    const DrawScope scope(render, *this);
    for (const GridPos at : m_cells)
        drawAt(render, m_cellImage, placeOf(at));
    forEachItem([&](const GGemSliderItem& item) { item.draw(render); });
    GObject::draw(render);
}

} // namespace tessarine::viewer::gemslider
