#pragma once

#include "viewer/games/puzzles/patchwork/TurnOver.h"
#include "viewer/games/puzzles/patchwork/portion/PortionLook.h"
#include "viewer/widgets/basic/GImage.h"

namespace tessarine::viewer::patchwork {

class GPatchwork;
class Portion;
using Portions = std::vector<Portion*>;

/// A position and an angle, or the difference between two.
struct Pose {
    friend Pose operator+(Pose a, Pose b) { return {a.position + b.position, a.angle + b.angle}; }
    friend Pose operator-(Pose a, Pose b) { return {a.position - b.position, a.angle - b.angle}; }

    GVec2f position;
    float angle = 0;
};

/// A piece of a patchwork's picture. It lies, flies, rotates and turns over; `Handling` lets the player move it.
class Portion : public GImage {
public:
    enum class State {
        Waiting,
        Free,
        Dragged,
        Rotating,
        TurningOver,
        /// Follows the portion of its group that turns over.
        Carried,
        Placed,
        FlyingToTable,
        FlyingToScreen,
        FlyingToNeighbour,
        FlyingHomeAtEnd,
        FlyingToPlace,
        InTable,
        PressedInTable,
        DraggedInTable
    };

    Portion(Engine& engine, GDataPtr params, GPatchwork& owner);

    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool doubleTouch(const PointerEvent& event) override;
    bool capturedMove(GVec2f screenPoint) override;
    bool capturedRelease(GVec2f screenPoint) override;

    [[nodiscard]] Pose pose() const { return {position(), angle}; }
    /// Its right place for the side that it shows.
    [[nodiscard]] Pose home() const { return {homes[static_cast<std::size_t>(side)]}; }
    [[nodiscard]] bool isInTable() const { return getState<State>() >= State::InTable; }
    [[nodiscard]] GVec2f drawScale() const;
    /// The size of the upright box around it.
    [[nodiscard]] GVec2f extent() const;
    /// The point is in the parent's coordinates.
    [[nodiscard]] bool isHit(GVec2f point);
    /// Itself and all that are joined to it, directly or through others, except a fixed one.
    [[nodiscard]] Portions group();

    /// Back to the picture, as before the mix.
    void putBack();
    /// As far from its right place as the offset says.
    void flyBeside(Pose offset, State flight);
    void turnOver();
    /// Ends a turn at once for a player who goes on before it is shown.
    void finishTurn();

    PortionLook look;
    std::array<GVec2f, 2> homes;
    Side side = Side::Front;
    /// Where it flies, or the angle that it rotates to.
    Pose target;
    /// Shrinks as it turns over or comes near the table.
    GVec2f turnScale{1, 1};
    GVec2f inTableScale{1, 1};
    bool nearTable = false;
    /// It never moves.
    bool fixed = false;
    int index = 0;
    /// The child that it was cut from.
    Handle<GObject> source;
    /// The portions that it touches in the picture: those that it has still to join, and the others.
    std::vector<Handle<Portion>> neighbours;
    std::vector<Handle<Portion>> joined;

protected:
    void enterState(int code) override;
    void onDestroy() override { look.release(); }

private:
    [[nodiscard]] bool isHeld() const;
    /// Tells whether it had arrived before this step.
    bool fly(float dt);
    void arrive();
    void celebrate(std::string_view effect, std::string_view sound);
    void rotate(float dt);
    void advanceTurn(float dt);

    GPatchwork& m_owner;
    /// It is drawn with its shadow and its contour.
    bool m_standsOut = false;
    TurnOver m_turn;
    float m_scaleBeforeTurn = 1;
    GVec2f m_placeBeforeTurn;
    /// The press in progress began in the table.
    bool m_pressedInTable = false;
};

} // namespace tessarine::viewer::patchwork
