#pragma once

#include "viewer/base/Random.h"

#include <span>

namespace tessarine::viewer::pipes {

enum class Kind { Empty, Straight, Corner, Tee, Full, Crossing, DoubleCorner };
/// Sides are numbered clockwise from the top.
inline constexpr int kSides = 4;
inline constexpr float kQuarterTurn = 90;

/// What a flow shows on a piece that it has reached.
struct Light {
    enum class Look { Straight, Corner, Full };

    Look look = Look::Straight;
    float angle = 0;
    /// Counts the lightings of the whole board.
    int order = 0;
};

/// A piece. Angles are degrees, clockwise.
struct GPipeNode {
    /// The quarter turns, from 0 to 3, that it has or is about to have.
    [[nodiscard]] int turns() const;
    [[nodiscard]] int localSide(int boardSide) const;

    /// Also the frame of its image. One without a name has no openings.
    Kind kind = Kind::Empty;
    float target = 0;
    float angle = 0;
    float solution = 0;
    /// The angle of the turn in progress, and its milliseconds so far.
    float turn = 0;
    float elapsed = 0;
    bool turning = false;
    /// The quarter turns that the player has asked for during this one.
    int turnsAhead = 0;
    /// The last one is shown.
    std::vector<Light> lights;
    /// A bit for each of its own sides that carries the first flow.
    unsigned firstFlow = 0;
};

/// Where a flow enters or must leave. The node may lie outside the board.
struct GEnterInfo {
    std::int64_t node = 0;
    int side = 0;
};

/// The pieces of a pipes puzzle, their turns and the flows through them.
class PipeBoard {
public:
    /// The turns that have ended in one step of time.
    struct Ended {
        int count = 0;
        int inSolution = 0;
    };

    /// Takes pairs of a kind and the quarter turns of the solution. Each piece starts at another angle.
    void parseField(std::span<const int> pairs, int kindCount, Random& random);
    /// Takes pairs of a node and the quarter turns that it starts with.
    void fix(std::span<const int> pairs);
    /// Gives the places that are left random pieces, with a way for each flow. False when there is none.
    bool fillUp(int kindCount, Random& random);

    /// Also withdraws the lights that came after the node's own.
    void turnNode(std::size_t node);
    void turnToSolution();
    /// Gives the pieces that lie still and are to turn on.
    [[nodiscard]] std::vector<std::size_t> takeTurnsAhead();
    void forgetTurnsAhead();
    Ended advance(float dt, float turnTime);

    /// Lights the board anew, and tells whether it is solved.
    bool updateFlow();
    void darken();

    /// -1 off the board.
    [[nodiscard]] int neighbourOf(int node, int boardSide) const;

    int cols = 1;
    int rows = 1;
    /// A flow that spills prevents the solution.
    bool strict = false;
    std::vector<GPipeNode> nodes;
    std::vector<GEnterInfo> enters;
    std::vector<GEnterInfo> exits;

private:
    [[nodiscard]] bool has(std::int64_t node) const { return node >= 0 && node < std::ssize(nodes); }
    /// Gives the sides that the flow had not reached before.
    unsigned lightNode(int node, int side);
    void spread(int firstNode, int firstSide);

    /// For each node, a bit for each of its own sides: those that the present flow has reached, and those that spill.
    std::vector<std::uint8_t> m_marks;
    std::vector<std::uint8_t> m_leaks;
    int m_lightings = 0;
};

} // namespace tessarine::viewer::pipes
