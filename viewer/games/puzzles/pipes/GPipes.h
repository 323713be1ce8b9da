#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/puzzles/pipes/PipeBoard.h"

namespace tessarine::viewer::pipes {

/// The puzzle in which pieces of pipe are turned until each flow runs from its enter to its exit.
class GPipes : public GObject {
public:
    static constexpr ClassInfo kClass{"GPipes", "pipes", TypeCode{48}};
    enum class State { Idle, Skip, HideEffect };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    /// One that is kept between visits begins anew once it is solved.
    void onScreenVisit() override {
        if (isFrozen() && m_isSolved)
            reset();
    }
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool hitTest(GVec2f point) override { return recordHit(nodeAt(point).has_value(), HitKind::Rectangle); }
    bool mouseDn(const PointerEvent& event) override;

    [[nodiscard]] const PipeBoard& board() const { return m_board; }

protected:
    void readParams() override;
    void reset() override;
    bool needsReset() const override;
    void enterState(int code) override;

private:
    void readBoard();
    /// Whether the first enter or exit is, whose place the parameters with `prefix` give.
    [[nodiscard]] bool isOnBoard(const std::string& prefix, int defaultPlace) const;
    /// The first from the object's own parameters that begin with `prefix`, the others from a group.
    [[nodiscard]] std::vector<GEnterInfo> readEnds(const std::string& prefix, const char* group, int firstDefault,
                                                   const char* complaint) const;
    void loadLevel(const std::string& file, int id);
    bool parseField(std::string_view text);
    void announce();
    void turn(std::size_t node);
    [[nodiscard]] GVec2f centreOf(std::size_t node) const;
    [[nodiscard]] std::optional<std::size_t> nodeAt(GVec2f point) const;
    void drawNode(IGRender& render, const GPipeNode& node) const;
    void drawDiagnostics(IGRender& render, std::size_t node) const;
    void drawEdge(IGRender& render, int side) const;

    PipeBoard m_board;
    GVec2f m_nodeSize{1, 1};
    /// By `Light::Look`.
    std::array<GClip, 3> m_lights{clip, clip, clip};
    float m_turnTime = 0;
    /// Told already, and nothing has come undone since.
    bool m_isSolved = false;
    /// The pieces that "skip" turns are on their way.
    bool m_isSkipping = false;
    bool m_crossingsTurn = true;
    /// The level has left places open, and these have ways from the enters to the exits.
    bool m_hasDealtWays = false;
};

} // namespace tessarine::viewer::pipes
