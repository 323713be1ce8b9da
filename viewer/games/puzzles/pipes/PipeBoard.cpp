/*
 * Keeps the pieces of a pipes board and works out where each flow runs. A piece numbers its sides
 * as they lie before it is turned, so a flow steps from a piece's own side to a side of the board,
 * over to the neighbour, and back to that one's own side. Turns change the target at once and the
 * drawn angle little by little, and the flow goes by the target. The size, enters and exits have
 * to be set before fillUp, which lays its ways by them.
 */
#include "viewer/games/puzzles/pipes/PipeBoard.h"

#include "viewer/base/Math.h"
#include "viewer/games/puzzles/pipes/PipeWays.h"

#include <algorithm>
#include <queue>

namespace tessarine::viewer::pipes {
namespace {

constexpr unsigned kUp = 1;
constexpr unsigned kRight = 2;
constexpr unsigned kDown = 4;
constexpr unsigned kLeft = 8;
constexpr unsigned kAll = kUp | kRight | kDown | kLeft;

/// For each kind and each of its sides, the sides by which a flow that enters there leaves.
constexpr unsigned kConnections[][kSides] = {{0, 0, 0, 0},
                                             {kDown, 0, kUp, 0},
                                             {0, kDown, kRight, 0},
                                             {0, kDown | kLeft, kRight | kLeft, kRight | kDown},
                                             {kAll, kAll, kAll, kAll},
                                             {kDown, kLeft, kUp, kRight},
                                             {kLeft, kDown, kRight, kUp}};

unsigned outlets(Kind kind, int side) {
    return kind >= Kind::Empty && kind <= Kind::DoubleCorner ? kConnections[static_cast<int>(kind)][side] : 0;
}

constexpr unsigned bit(int side) {
    return 1U << side;
}

int wrapped(int quarters) {
    return (quarters % kSides + kSides) % kSides;
}

float degrees(int quarters) {
    return static_cast<float>(quarters) * kQuarterTurn;
}

// The difference is taken before the target is replaced. From here on turns() counts the piece as
// already lying at the new target.
void beginTurn(GPipeNode& node, float target) {
    node.turn = target - node.target;
    node.target = target;
    node.elapsed = 0;
    node.turning = true;
}

void endTurn(GPipeNode& node) {
    if (node.target > kFullTurn)
        node.target -= kFullTurn;
    else if (node.target < 0)
        node.target += kFullTurn;
    node.angle = node.target;
    node.turning = false;
}

} // namespace

int GPipeNode::turns() const {
    return wrapped(truncateToInt(target / kQuarterTurn));
}

// A piece turned once has its own top, side 0, at the board's right, side 1: 1 - 1 = 0.
int GPipeNode::localSide(int boardSide) const {
    return wrapped(wrapped(boardSide) - turns());
}

void PipeBoard::parseField(std::span<const int> pairs, int kindCount, Random& random) {
    nodes.clear();
    for (std::size_t at = 0; at + 1 < pairs.size(); at += 2) {
        GPipeNode& node = nodes.emplace_back();
        // Kinds run round past the last frame, and a negative one becomes Empty. With 7 frames, 9
        // gives 2, a corner.
        node.kind = static_cast<Kind>(kindCount > 0 ? std::max(pairs[at] % kindCount, 0) : 0);
        node.solution = degrees(wrapped(pairs[at + 1]));
        if (node.kind == Kind::Empty)
            continue;
        do
            node.angle = node.target = degrees(random.below(kSides));
        while (node.target == node.solution);
    }
}

void PipeBoard::fix(std::span<const int> pairs) {
    for (std::size_t at = 0; at + 1 < pairs.size(); at += 2) {
        if (has(pairs[at]))
            nodes[pairs[at]].angle = nodes[pairs[at]].target = degrees(pairs[at + 1] % kSides);
    }
}

// A level that gives every place is taken as it is, without a search for ways. Otherwise surplus
// pieces are cut off, missing ones are dealt, and layWays may change the kind only of those dealt.
bool PipeBoard::fillUp(int kindCount, Random& random) {
    const std::size_t places = static_cast<std::size_t>(cols) * rows;
    if (nodes.size() == places)
        return true;
    const auto dealRest = [&] {
        const std::size_t given = nodes.size();
        while (nodes.size() < places)
            nodes.push_back({.kind = static_cast<Kind>(random.below(kindCount))});
        return layWays(*this, given, kindCount, random);
    };
    nodes.resize(std::min(nodes.size(), places));
    if (dealRest())
        return true;
    // The pieces of a level for another size may leave no way on this one.
    nodes.clear();
    return dealRest();
}

void PipeBoard::turnNode(std::size_t node) {
    GPipeNode& turned = nodes[node];
    beginTurn(turned, turned.target + kQuarterTurn);
    if (turned.lights.empty())
        return;
    // Copied, as the loop also erases from this piece. Lights are numbered in the order the flows
    // lit them: if this piece holds 4 and 9, all from 9 on go out, and 4 stays.
    const int first = turned.lights.back().order;
    for (GPipeNode& each : nodes)
        std::erase_if(each.lights, [first](const Light& light) { return light.order >= first; });
}

std::vector<std::size_t> PipeBoard::takeTurnsAhead() {
    std::vector<std::size_t> due;
    for (std::size_t node = 0; node < nodes.size(); ++node) {
        if (nodes[node].turning || nodes[node].turnsAhead == 0)
            continue;
        --nodes[node].turnsAhead;
        due.push_back(node);
    }
    return due;
}

void PipeBoard::forgetTurnsAhead() {
    for (GPipeNode& node : nodes)
        node.turnsAhead = 0;
}

void PipeBoard::turnToSolution() {
    forgetTurnsAhead();
    for (GPipeNode& node : nodes) {
        if (node.target == node.solution)
            continue;
        beginTurn(node, node.solution);
        node.lights.clear();
    }
}

PipeBoard::Ended PipeBoard::advance(float dt, float turnTime) {
    Ended ended;
    for (GPipeNode& node : nodes) {
        if (!node.turning)
            continue;
        node.elapsed += dt;
        // A turn time of 0 ends the turn here, before the division. With 500 ms, a quarter turn
        // moves 9 degrees in a step of 50 ms.
        if (node.elapsed < turnTime) {
            node.angle += dt * node.turn / turnTime;
            continue;
        }
        endTurn(node);
        ++ended.count;
        // A turn from 270 leaves the target at 360, which turns() counts as 0, so the solution is
        // compared with that and not with the target.
        ended.inSolution += degrees(node.turns()) == node.solution;
    }
    return ended;
}

void PipeBoard::darken() {
    for (GPipeNode& node : nodes)
        node.lights.clear();
}

int PipeBoard::neighbourOf(int node, int boardSide) const {
    const int col = node % cols;
    const int row = node / cols;
    // Without this the numbers would run over the edge: with 3 columns, the right of node 2 would
    // be node 3, in the next row.
    const bool atEdge[kSides] = {row == 0, col == cols - 1, row == rows - 1, col == 0};
    const int steps[kSides] = {-cols, 1, cols, -1};
    return atEdge[boardSide] || !has(node + steps[boardSide]) ? -1 : node + steps[boardSide];
}

unsigned PipeBoard::lightNode(int node, int side) {
    GPipeNode& lit = nodes[node];
    // Sides that this flow has marked are left out, so each is queued once and the spreading ends.
    const unsigned reached = (bit(side) | outlets(lit.kind, side)) & ~m_marks[node];
    m_marks[node] |= reached;
    Light light{.order = m_lightings++};
    if (lit.kind == Kind::Corner) {
        light.look = Light::Look::Corner;
    } else if (m_marks[node] == kAll) {
        light.look = Light::Look::Full;
        light.angle = lit.lights.empty() ? 0 : lit.lights.back().angle;
    } else {
        light.angle = degrees(side % 2);
    }
    lit.lights.push_back(light);
    return reached;
}

void PipeBoard::spread(int firstNode, int firstSide) {
    // The lights are numbered as if the board were swept side by side, again and again. The queue holds just the sides
    // that such a sweep would act on: first by the sweep that reaches them, then by their place.
    using Visit = std::pair<int, int>;
    std::priority_queue<Visit, std::vector<Visit>, std::greater<>> waiting;
    const auto light = [&](int node, int entry, Visit now) {
        const unsigned reached = lightNode(node, entry);
        for (int side = 0; side < kSides; ++side) {
            // A place behind the present one waits for the next sweep: from place 9, 6 is put off
            // and 12 still belongs to this one.
            if (const int place = node * kSides + side; reached & bit(side))
                waiting.emplace(now.first + (place < now.second), place);
        }
    };
    light(firstNode, firstSide, {});
    while (!waiting.empty()) {
        const Visit now = waiting.top();
        waiting.pop();
        const int node = now.second / kSides;
        const int side = now.second % kSides;
        const int boardSide = wrapped(nodes[node].turns() + side);
        const int next = neighbourOf(node, boardSide);
        const int entry = next < 0 ? 0 : nodes[next].localSide(boardSide + kSides / 2);
        if (next >= 0 && outlets(nodes[next].kind, entry)) {
            if (!(m_marks[next] & bit(entry)))
                light(next, entry, now);
        } else if (strict && (node != firstNode || side != firstSide)) {
            // An open side that meets no opening spills. The side by which the flow entered is let
            // off, as the flow comes from outside there.
            m_leaks[node] |= bit(side);
        }
    }
}

bool PipeBoard::updateFlow() {
    darken();
    m_lightings = 0;
    m_leaks.assign(nodes.size(), 0);
    bool allArrive = true;
    for (std::size_t flow = 0; flow < enters.size(); ++flow) {
        if (!has(enters[flow].node))
            return false;
        m_marks.assign(nodes.size(), 0);
        const auto first = static_cast<int>(enters[flow].node);
        if (const int side = nodes[first].localSide(enters[flow].side); outlets(nodes[first].kind, side))
            spread(first, side);
        for (std::size_t node = 0; flow == 0 && node < nodes.size(); ++node)
            nodes[node].firstFlow = m_marks[node];
        if (flow < exits.size()) {
            const auto [last, side] = exits[flow];
            // The check of the node comes first, since there are no marks for one off the board.
            allArrive = allArrive && has(last) && (m_marks[last] & bit(nodes[last].localSide(side)));
        }
    }
    if (!allArrive)
        return false;
    // Every exit that is paired with an enter is known to lie on the board by now. The side by
    // which a flow leaves there may have been marked as a spill, and must not count as one.
    for (std::size_t flow = 0; flow < std::min(enters.size(), exits.size()); ++flow)
        m_leaks[exits[flow].node] &= ~bit(nodes[exits[flow].node].localSide(exits[flow].side));
    return std::ranges::all_of(m_leaks, [](unsigned sides) { return sides == 0; });
}

} // namespace tessarine::viewer::pipes
