#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/puzzles/labyrinth/GChaser.h"

namespace tessarine::viewer::labyrinth {

/// A maze through which the player drags a mover to the exit, past chasers. The walls are a mask's opaque pixels.
class GLabyrinth : public GObject {
public:
    static constexpr ClassInfo kClass{"GLabyrinth", "labyrinth", TypeCode{47}};
    struct Chaser {
        GChaser mind;
        GClip look;
    };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool hitTest(GVec2f point) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool capturedMove(GVec2f screenPoint) override;
    bool capturedRelease(GVec2f screenPoint) override;

    [[nodiscard]] GVec2f moverPosition() const { return m_mover.position; }
    [[nodiscard]] const std::vector<Chaser>& chasers() const { return m_chasers; }

private:
    void readParams() override;
    void reset() override;
    bool needsReset() const override { return isAnotherGiven({"msk", "start_x", "start_y", "chaser"}); }
    bool isPlayedOut() const override { return m_isOver; }

    [[nodiscard]] std::vector<GVec2f> moverOutline() const;
    void dragMover(GVec2f goal);
    void tellEnd(std::string_view group);
    void drawScene(IGRender& render);

    GClip m_mask{clip};
    GClip m_moverLook{clip};
    Maze m_maze;
    Walker m_mover;
    std::vector<GVec2f> m_trail;
    std::vector<Chaser> m_chasers;
    GVec2f m_exit;
    /// Of the mover, from its position.
    std::optional<GVec2f> m_grip;
    GVec2f m_pressPoint;
    /// The pointer has left the place of its press.
    bool m_dragging = false;
    /// The mover's last move was refused.
    bool m_blocked = false;
    /// Told to be won or lost.
    bool m_isOver = false;
    bool m_debug = false;
};

} // namespace tessarine::viewer::labyrinth
