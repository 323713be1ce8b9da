#pragma once

#include "viewer/core/Input.h"
#include "viewer/widgets/table/layout/TableAxis.h"

#include <array>
#include <memory>

namespace tessarine::viewer {

class GTable;

/// Turns drags over a table into offsets, and flies its window to the target. Points are in the table's coordinates.
class Scrollig {
public:
    /// The kind that the table's "scrType" names.
    [[nodiscard]] static std::unique_ptr<Scrollig> create(GTable& table);

    explicit Scrollig(GTable& table);
    virtual ~Scrollig() = default;

    /// What a move has done to the press in progress.
    enum class Move { NotPressed, Waiting, Began, Dragged };

    void press(GVec2f point, bool onTable);
    Move move(GVec2f point);
    /// The table has read its parameters anew, which the press in progress outlasts.
    void goOnFrom(const Scrollig& former);
    [[nodiscard]] bool isPressed() const { return m_pressed; }
    [[nodiscard]] bool isDragged() const { return m_drags[0].active || m_drags[1].active; }
    /// Whether the player can drag it, and there is more than is seen.
    [[nodiscard]] bool canScroll() const { return scrolls(0) || scrolls(1); }
    /// Whether a release there ends a press that has hardly moved.
    [[nodiscard]] bool isTap(GVec2f point) const { return m_pressed && isNearPress(point); }
    /// Ends the press and picks the line to fly to: the nearest, unless the drag may flick and was fast enough.
    void release(bool mayFlick);
    virtual void timer(float dt) { m_sinceLastMove += dt; }
    /// True when the window is at its target.
    bool step(float dt);

    bool fastFinish = true;

protected:
    /// The drag along one axis.
    struct Drag {
        bool allowed = true;
        bool active = false;
        float lastDelta = 0;
        /// In pixels a second.
        float flySpeed = 0;
        float measuredSpeed = 0;
        float previousOffset = 0;
    };
    /// From which line, and over how many, a flick carries the window.
    struct Flick {
        TableAxis::Step from;
        int lines;
    };

    /// Where a drag by `delta` takes an axis that does not loop.
    [[nodiscard]] virtual float draggedOffset(const TableAxis& axis, float delta) const = 0;
    [[nodiscard]] virtual std::optional<Flick> flick(const TableAxis& axis, Drag& drag) = 0;
    /// The factor for the speed at a distance from the target, with a fast finish.
    [[nodiscard]] virtual float finishFactor(float distance) const = 0;
    [[nodiscard]] TableAxis& axis(std::size_t index) const;

    std::array<Drag, 2> m_drags;
    float m_sinceLastMove = 0;

private:
    [[nodiscard]] bool isNearPress(GVec2f point) const;
    Move beginDrag(GVec2f point);
    [[nodiscard]] bool scrolls(std::size_t index) const;
    void dragAxis(std::size_t index, float delta);
    bool flickAxis(std::size_t index);

    GTable& m_table;
    GVec2f m_pressPoint;
    GVec2f m_lastPoint;
    float m_speed;
    float m_startDistance;
    bool m_freeDirection;
    bool m_pressed = false;
};

} // namespace tessarine::viewer
