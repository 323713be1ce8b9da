#include "viewer/games/puzzles/pipes/PipeWays.h"

#include <algorithm>
#include <numeric>
#include <queue>

namespace tessarine::viewer::pipes {
namespace {

constexpr int kNone = -1;

constexpr unsigned bit(int side) {
    return 1U << side;
}

constexpr int opposite(int side) {
    return (side + kSides / 2) % kSides;
}

float degrees(int turns) {
    return static_cast<float>(turns % kSides) * kQuarterTurn;
}

/// Unturned, a T is closed at the top, and a corner joins the right side to the lower one.
int turnsFor(Kind kind, int in, int out) {
    if (kind == Kind::Tee)
        return in != 0 && out != 0 ? 0 : (in != 1 && out != 1 ? 1 : 2);
    if (out == opposite(in))
        return in % 2;
    return (out == (in + 1) % kSides ? in : out) + kSides - 1;
}

/// Finds the cheapest way, where each place costs something at random.
class WayFinder {
public:
    WayFinder(PipeBoard& board, std::size_t firstDealt, int kindCount, Random& random)
        : m_board(board), m_firstDealt(static_cast<int>(firstDealt)), m_kindCount(kindCount), m_random(random),
          m_taken(board.nodes.size()) {
        constexpr int kHighestCost = 8;
        for (std::size_t node = 0; node < board.nodes.size(); ++node)
            m_costs.push_back(1 + random.below(kHighestCost));
    }

    bool lay(const GEnterInfo& enter, const GEnterInfo& exit) {
        if (enter.node < 0 || enter.node >= std::ssize(m_costs))
            return false;
        // By their cost: a place with the side by which the flow comes in.
        using Visit = std::pair<int, int>;
        std::priority_queue<Visit, std::vector<Visit>, std::greater<>> waiting;
        std::vector<std::optional<int>> before(m_costs.size() * kSides);
        const auto reach = [&](int cost, int visit, int former) {
            if (before[visit])
                return;
            before[visit] = former;
            waiting.emplace(cost, visit);
        };
        reach(0, static_cast<int>(enter.node) * kSides + sideOf(enter), kNone);
        while (!waiting.empty()) {
            const auto [cost, visit] = waiting.top();
            waiting.pop();
            const int node = visit / kSides;
            for (int side = 0; side < kSides; ++side) {
                if (!passes(node, visit % kSides, side))
                    continue;
                if (node == exit.node && side == sideOf(exit))
                    return place(before, visit, side);
                if (const int next = m_board.neighbourOf(node, side); next >= 0)
                    reach(cost + m_costs[next], next * kSides + opposite(side), visit);
            }
        }
        return false;
    }

    /// Else a flow could run on beyond its enter or its exit, and spill there.
    void closeBeyond(const GEnterInfo& end) {
        const int next = m_board.neighbourOf(static_cast<int>(end.node), sideOf(end));
        if (next >= m_firstDealt && !m_taken[next])
            m_board.nodes[next] = {};
    }

private:
    static int sideOf(const GEnterInfo& end) { return static_cast<int>(static_cast<unsigned>(end.side) % kSides); }

    [[nodiscard]] bool passes(int node, int in, int out) const {
        if (in == out || (m_taken[node] & (bit(in) | bit(out))))
            return false;
        const bool isStraight = out == opposite(in);
        if (node >= m_firstDealt)
            return static_cast<int>(kindFor(node, isStraight)) < m_kindCount;
        const Kind kind = m_board.nodes[node].kind;
        if (m_taken[node] && kind != Kind::Crossing && kind != Kind::DoubleCorner)
            return false;
        switch (kind) {
        case Kind::Straight:
        case Kind::Crossing:
            return isStraight;
        case Kind::Corner:
        case Kind::DoubleCorner:
            return !isStraight;
        case Kind::Tee:
        case Kind::Full:
            return !m_board.strict;
        default:
            return false;
        }
    }

    /// Two flows can pass the same place, each by two sides.
    [[nodiscard]] Kind kindFor(int node, bool isStraight) const {
        if (m_taken[node])
            return isStraight ? Kind::Crossing : Kind::DoubleCorner;
        return isStraight ? Kind::Straight : Kind::Corner;
    }

    /// False when the way would need a piece in two turns at once.
    bool place(const std::vector<std::optional<int>>& before, int visit, int out) {
        for (; visit != kNone; visit = before[visit].value_or(kNone)) {
            const int node = visit / kSides;
            const int in = visit % kSides;
            if (!passes(node, in, out))
                return false;
            GPipeNode& piece = m_board.nodes[node];
            if (node >= m_firstDealt)
                piece.kind = kindFor(node, out == opposite(in));
            m_taken[node] |= bit(in) | bit(out);
            const int turns = turnsFor(piece.kind, in, out);
            piece.solution = degrees(turns);
            // The pieces of the level lie at random already.
            if (node >= m_firstDealt)
                piece.angle = piece.target = degrees(turns + 1 + m_random.below(kSides - 1));
            out = opposite(in);
        }
        return true;
    }

    PipeBoard& m_board;
    int m_firstDealt;
    int m_kindCount;
    Random& m_random;
    std::vector<int> m_costs;
    /// For each place, a bit for each side that another flow uses.
    std::vector<unsigned> m_taken;
};

} // namespace

bool layWays(PipeBoard& board, std::size_t firstDealt, int kindCount, Random& random) {
    // Some flows are always in each other's way.
    constexpr int kMostTries = 30;
    const std::vector<GPipeNode> dealt = board.nodes;
    std::vector<std::size_t> flows(std::min(board.enters.size(), board.exits.size()));
    std::iota(flows.begin(), flows.end(), 0);
    for (int i = 0; i < kMostTries; ++i) {
        board.nodes = dealt;
        WayFinder finder(board, firstDealt, kindCount, random);
        const auto stuck = std::ranges::find_if_not(
            flows, [&](std::size_t flow) { return finder.lay(board.enters[flow], board.exits[flow]); });
        if (stuck == flows.end()) {
            for (std::size_t flow = 0; board.strict && flow < flows.size(); ++flow) {
                finder.closeBeyond(board.enters[flow]);
                finder.closeBeyond(board.exits[flow]);
            }
            return true;
        }
        // It comes first now, and the others go round it.
        std::rotate(flows.begin(), stuck, stuck + 1);
    }
    return false;
}

} // namespace tessarine::viewer::pipes
