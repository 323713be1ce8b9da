#pragma once

#include "viewer/games/puzzles/patchwork/portion/Portion.h"

namespace tessarine::viewer::patchwork {

/// What a pointer does to the portions, be it the player's or a hint's. Points are in the coordinates of the
/// portion's parent.
class Handling {
public:
    explicit Handling(GPatchwork& game) : m_game(game) {}

    [[nodiscard]] Portion* held() const { return m_held; }

    void press(Portion& portion, GVec2f point);
    void drag(GVec2f point);
    /// Near the press this is a click.
    void release(GVec2f point);
    /// Lets go without a click.
    void drop();
    void forget() { m_held = nullptr; }
    /// What a click or a double tap does: rotates the portion or turns it over.
    void gesture(Portion& portion);

private:
    void lift(Portion& portion);
    void dragFree(Portion& portion, GVec2f point);
    /// Gives the point in the coordinates of the portion's new parent.
    GVec2f takeFromTable(Portion& portion, GVec2f point);

    GPatchwork& m_game;
    Handle<Portion> m_held;
    GVec2f m_pressPoint;
    GVec2f m_lastPoint;
    /// Of a portion that is upright only while it is dragged.
    std::optional<float> m_savedAngle;
};

} // namespace tessarine::viewer::patchwork
