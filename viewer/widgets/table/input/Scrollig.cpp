/*
 * Follows a press through its moves to its release, changing the offsets of the column and row
 * axes, and then flies them to their targets. Dragging by a positive delta lowers an offset. The
 * base class decides which axes a drag moves and where a flick lands, while its two kinds decide
 * how a drag behaves at the ends, when a flick counts and how the flight finishes. The timer must
 * run between moves, as both kinds judge a flick by what it measures.
 */
#include "viewer/widgets/table/input/Scrollig.h"

#include "viewer/widgets/table/GTable.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kDefaultSpeed = 4;
constexpr int kDefaultStartDistance = 50;
// Used when no axis may be dragged: releases within this distance still count as taps.
constexpr float kNeverStarts = 10'000;
// The last move must be longer than this for a release to flick.
constexpr float kShortestFlick = 5;

bool coversWindow(const TableAxis& axis, float offset) {
    return offset <= axis.extra() + axis.range();
}

/// Stops at the ends, and a flick turns one page.
class ScrolligPage final : public Scrollig {
public:
    using Scrollig::Scrollig;

private:
    float draggedOffset(const TableAxis& axis, float delta) const override {
        // Everything fits, so the axis stays at its start.
        if (axis.extra() + axis.range() <= 0)
            return 0;
        const float moved = axis.offset - delta;
        // A move past the far end is refused whole: with the end at 100, offset 95 and delta -10
        // stays at 95. Moving back is allowed even from beyond the end, but stops at 0.
        return std::max(coversWindow(axis, moved) || delta > 0 ? moved : axis.offset, 0.0F);
    }

    std::optional<Flick> flick(const TableAxis& axis, Drag&) override {
        constexpr float kLongestPauseMs = 100;
        return m_sinceLastMove < kLongestPauseMs ? std::optional(Flick{TableAxis::Step::Current, axis.visible})
                                                 : std::nullopt;
    }

    float finishFactor(float distance) const override {
        constexpr float kFinishDistance = 10;
        constexpr float kBoost = 1.2F;
        // At distance 4 the factor is 12 / 4 = 3, so the last stretch does not drag on. The caller
        // leaves out a distance of 0.
        return distance < kFinishDistance ? kFinishDistance * kBoost / distance : 1;
    }
};

/// Gives way at the ends, and a flick goes the further the faster it was.
class ScrolligSpeed final : public Scrollig {
public:
    using Scrollig::Scrollig;

    void timer(float dt) override {
        // A dt of 0 would divide by zero, so it keeps the former speeds.
        for (std::size_t i = 0; dt > 0 && i < m_drags.size(); ++i) {
            const float offset = axis(i).offset;
            // Moving 8 in 16 ms gives 500 a second.
            m_drags[i].measuredSpeed =
                std::abs(std::exchange(m_drags[i].previousOffset, offset) - offset) / dt * kMillisecondsPerSecond;
        }
        Scrollig::timer(dt);
    }

private:
    float draggedOffset(const TableAxis& axis, float delta) const override {
        const float moved = axis.offset - delta;
        // Outside the range the offset follows at half the pace: with the end at 100, offset 98
        // and delta -10 gives 103. Release brings it back by a flick or snap.
        return moved >= 0 && coversWindow(axis, moved) ? moved : axis.offset - delta / 2;
    }

    std::optional<Flick> flick(const TableAxis&, Drag& drag) override {
        constexpr float kSlowest = 400;
        constexpr float kFastest = 2000;
        constexpr float kSpeedPerLine = 200;
        if (!(drag.measuredSpeed > kSlowest))
            return std::nullopt;
        drag.flySpeed = drag.measuredSpeed;
        // A speed of 1000 carries 5 lines. At 3000 the lines are held to 10, while the flight
        // keeps the full speed.
        return Flick{TableAxis::Step::Nearest, truncateToInt(std::min(drag.measuredSpeed, kFastest) / kSpeedPerLine)};
    }

    float finishFactor(float distance) const override {
        constexpr float kFinishDistance = 200;
        constexpr float kSlowest = 0.1F;
        // Slows down over the last 200: at distance 100 the factor is 0.55. The lower bound keeps
        // the window moving until it arrives.
        return std::lerp(kSlowest, 1.0F, std::min(distance / kFinishDistance, 1.0F));
    }
};

} // namespace

std::unique_ptr<Scrollig> Scrollig::create(GTable& table) {
    if (table.getParamBool("scrType"))
        return std::make_unique<ScrolligSpeed>(table);
    return std::make_unique<ScrolligPage>(table);
}

Scrollig::Scrollig(GTable& table)
    : m_table(table), m_speed(table.getParamFloat("vel", kDefaultSpeed)),
      m_startDistance(static_cast<float>(table.getParamInt("scrSt", kDefaultStartDistance))),
      m_freeDirection(table.getParamBool("scr360", true)) {
    m_drags = {{{.allowed = table.getParamBool("scrH", true), .flySpeed = m_speed},
                {.allowed = table.getParamBool("scrV", true), .flySpeed = m_speed}}};
    if (!m_freeDirection && !m_drags[0].allowed && !m_drags[1].allowed)
        m_startDistance = kNeverStarts;
}

TableAxis& Scrollig::axis(std::size_t index) const {
    return index == 0 ? m_table.layout().columns : m_table.layout().rows;
}

bool Scrollig::isNearPress(GVec2f point) const {
    return (point - m_pressPoint).lengthSquared() <= m_startDistance * m_startDistance;
}

// Clearing the drags sends the next move through beginDrag, and clearing the deltas keeps a
// release without a move from flicking by an old one.
void Scrollig::press(GVec2f point, bool onTable) {
    m_pressed = onTable;
    m_pressPoint = m_lastPoint = point;
    m_sinceLastMove = 0;
    for (Drag& drag : m_drags) {
        drag.active = false;
        drag.lastDelta = 0;
    }
}

void Scrollig::goOnFrom(const Scrollig& former) {
    m_pressed = former.m_pressed;
    m_pressPoint = former.m_pressPoint;
    m_lastPoint = former.m_lastPoint;
    // A drag goes on only along axes that the new parameters allow.
    for (std::size_t i = 0; i < m_drags.size(); ++i)
        m_drags[i].active = former.m_drags[i].active && m_drags[i].allowed;
}

Scrollig::Move Scrollig::beginDrag(GVec2f point) {
    auto& [across, down] = m_drags;
    // With free direction, or with at most one axis allowed, there is no direction to choose, so
    // the drag starts without waiting for the start distance.
    if (m_freeDirection || !across.allowed || !down.allowed) {
        across.active = m_freeDirection || across.allowed;
        down.active = m_freeDirection || down.allowed;
        return across.active || down.active ? Move::Dragged : Move::NotPressed;
    }
    if (isNearPress(point)) {
        // Keeps up with the pointer, so the table does not jump by the distance covered while
        // waiting.
        m_lastPoint = point;
        return Move::Waiting;
    }
    // The longer way since the press picks the axis for the whole drag; a tie goes to the columns.
    across.active = std::abs(point.y - m_pressPoint.y) <= std::abs(point.x - m_pressPoint.x);
    down.active = !across.active;
    return Move::Began;
}

Scrollig::Move Scrollig::move(GVec2f point) {
    if (!m_pressed)
        return Move::NotPressed;
    const Move result = isDragged() ? Move::Dragged : beginDrag(point);
    if (result == Move::Began || result == Move::Dragged) {
        const GVec2f delta = point - std::exchange(m_lastPoint, point);
        // Both axes are told, but an inactive one takes a delta of 0.
        dragAxis(0, delta.x);
        dragAxis(1, delta.y);
        m_sinceLastMove = 0;
    }
    return result;
}

bool Scrollig::scrolls(std::size_t index) const {
    const TableAxis& scrolled = axis(index);
    return m_drags[index].allowed && (scrolled.loop ? scrolled.count() : scrolled.last + 1) > scrolled.visible;
}

void Scrollig::dragAxis(std::size_t index, float delta) {
    Drag& drag = m_drags[index];
    TableAxis& dragged = axis(index);
    drag.lastDelta = drag.active && scrolls(index) ? delta : 0;
    // An axis with nothing to scroll is pinned to its start, even during a drag along the other.
    if (!scrolls(index))
        dragged.offset = 0;
    else
        dragged.offset = dragged.loop ? dragged.offset - drag.lastDelta : draggedOffset(dragged, drag.lastDelta);
    dragged.wrapOffset();
}

void Scrollig::release(bool mayFlick) {
    m_pressed = false;
    fastFinish = true;
    // Must come before the flick, which may set a speed of its own.
    for (Drag& drag : m_drags)
        drag.flySpeed = m_speed;
    // At most one axis flicks, the columns being asked first. With no flick the table snaps.
    if (!mayFlick || !(flickAxis(0) || flickAxis(1)))
        m_table.snap();
}

bool Scrollig::flickAxis(std::size_t index) {
    TableAxis& flicked = axis(index);
    const float delta = m_drags[index].lastDelta;
    const std::optional<Flick> found = std::abs(delta) > kShortestFlick ? flick(flicked, m_drags[index]) : std::nullopt;
    if (!found)
        return false;
    const bool back = delta > 0;
    const int end = flicked.step(TableAxis::Step::Last);
    int line = flicked.step(found->from) + (back ? -found->lines : found->lines);
    if (line < 0)
        line = flicked.loop ? line + end : 0;
    else if (!back && line > end)
        line = flicked.loop ? line - end : end;
    index == 0 ? m_table.setFirstCol(line) : m_table.setFirstRow(line);
    m_table.updateTargets();
    // In a loop the target may lie behind the flick. From offset 600 to target 200 with content
    // 700, a forward flick aims at 900 to keep its direction.
    if (flicked.loop && (back ? flicked.offset < flicked.target : flicked.offset > flicked.target))
        flicked.target += back ? -flicked.content() : flicked.content();
    return true;
}

bool Scrollig::step(float dt) {
    bool arrived = true;
    for (std::size_t i = 0; i < m_drags.size(); ++i) {
        TableAxis& flying = axis(i);
        const float distance = std::abs(flying.target - flying.offset);
        if (!(distance > 0))
            continue;
        // A flight ends the press, so later moves are ignored. The step that reaches the target
        // still returns false; the next one reports the arrival.
        arrived = m_pressed = false;
        flying.fly(m_drags[i].flySpeed * (fastFinish ? finishFactor(distance) : 1) * dt / kMillisecondsPerSecond);
    }
    return arrived;
}

} // namespace tessarine::viewer
