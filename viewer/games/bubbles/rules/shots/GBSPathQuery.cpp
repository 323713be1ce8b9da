/*
 * Traces a shot in small steps through the grid to find where it would come to rest. `walk`
 * reflects the point at the edges and hands its cell to `stopsIn`, which records empty cells and
 * looks for bubbles inside or beside them. When something stops the shot, `land` takes the last
 * recorded cell that no other shot has claimed. The working state and the result are members, so
 * the returned path is overwritten by the next walk. A path without a landing means that the shot
 * finds no place.
 */
#include "viewer/games/bubbles/rules/shots/GBSPathQuery.h"

namespace tessarine::viewer::bubbles {
namespace {

/// A shot may be caught between bouncers, or be aimed almost level.
constexpr int kMostSteps = 400'000;
constexpr std::size_t kMostTurns = 4000;
/// In radii: three sevenths of the way from a diameter to a third of one, so that shots slip through narrow gaps.
constexpr float kContactDistance = 2 + 3 * (0.66F - 2) / 7;
/// That of one degree.
constexpr float kLeastSlope = 0.01745F;

} // namespace

GVec2f GBSPathQuery::launchDirection(GVec2f toPoint) {
    // Raises a flat or downward aim to at least one degree: {100, 0} becomes {100, -1.745}.
    return {toPoint.x, std::min(toPoint.y, -std::abs(toPoint.x) * kLeastSlope)};
}

const ShotPath& GBSPathQuery::walk(GVec2f start, GVec2f direction, std::span<const Cell> planned) {
    const Geometry& geometry = m_field.geometry();
    m_path.turns.clear();
    m_path.landing = m_path.touched = std::nullopt;
    m_passed.clear();
    m_planned = planned;
    m_point = start;
    m_step = scaledTo(direction, 1);

    const float firstRowY = geometry.ceiling() + m_field.mesh().shift();
    // The second generation may have no settled row. A prediction then gives up, while a real shot
    // falls back to row 0.
    const std::optional<int> topRow = m_field.isSecond() ? m_field.firstSettledRow() : 0;
    if (m_field.cells().empty() || start.y <= firstRowY || (!topRow && m_purpose == Purpose::Prediction))
        return m_path;
    m_topRow = topRow.value_or(0);
    // Rows are counted from the shifted mesh in the second generation and from the fixed top in
    // the first.
    m_origin = m_field.isSecond() ? firstRowY : static_cast<float>(geometry.top);

    for (m_stepsLeft = kMostSteps; advance();) {
        reflectAtEdges();
        // Below the grid a rising shot just goes on. A falling one is clamped to the last row,
        // where `stopsIn` ends it.
        const int row = rowAt(m_point.y);
        if (row >= geometry.rows && m_step.y < 0)
            continue;
        // Leaving through the top gives no landing.
        if (row < 0 && !m_field.rules.ceilingBounce)
            break;
        if (stopsIn(geometry.cellAt(std::clamp(row, 0, geometry.rows - 1), m_point.x))) {
            land();
            break;
        }
    }
    return m_path;
}

bool GBSPathQuery::advance() {
    m_point = m_point + m_step;
    // Both limits end the walk. The point has already moved by then, so callers must not treat a
    // false result as no movement.
    return --m_stepsLeft > 0 && m_path.turns.size() < kMostTurns;
}

int GBSPathQuery::rowAt(float y) const {
    // The test for -1 is needed because a cast rounds toward zero and would put a point slightly
    // above the origin into row 0.
    return y < m_origin ? -1 : static_cast<int>((y - m_origin) / static_cast<float>(m_field.geometry().rowHeight));
}

void GBSPathQuery::turn(float& component, bool atEdge) {
    component = -component;
    m_path.turns.push_back({m_point, atEdge});
}

void GBSPathQuery::reflectAtEdges() {
    const Geometry& geometry = m_field.geometry();
    if (m_point.x <= geometry.leftWall() || m_point.x >= geometry.rightWall()) {
        const bool left = m_point.x <= geometry.leftWall();
        // Putting the point back on the wall makes the recorded turn lie exactly there.
        m_point.x = left ? geometry.leftWall() : geometry.rightWall();
        // A shot that runs along the wall, or already away from it, does not turn.
        if (left ? m_step.x < 0 : m_step.x > 0)
            turn(m_step.x, true);
    }
    if (m_field.rules.ceilingBounce && m_point.y <= geometry.ceiling() && m_step.y < 0) {
        m_point.y = geometry.ceiling();
        turn(m_step.y, true);
    }
}

bool GBSPathQuery::isBouncer(const GBSBubble& bubble) const {
    return m_field.isSecond() && bubble.kind == BSFunc::Bouncer;
}

float GBSPathQuery::reachSquared(const GBSBubble& bubble) const {
    // With a radius of 10, an ordinary bubble is touched at about 14.3 and a bouncer or thorn at
    // 20. Squares are compared to spare the root.
    const auto radius = static_cast<float>(m_field.geometry().radius);
    float reach = kContactDistance * radius;
    if (isBouncer(bubble) || bubble.kind == BSFunc::Thorn)
        reach = 2 * radius;
    else if (bubble.kind == BSFunc::Predator && m_field.rules.predatorReach > 0)
        reach = m_field.rules.predatorReach;
    return reach * reach;
}

bool GBSPathQuery::stopsIn(Cell cell) {
    if (m_field.at(cell).color > 0) {
        // An occupied cell before any empty one stops the shot without a landing. If the shot may
        // pass through the bubble, it is still checked against the contacts of the last empty
        // cell.
        if (stopsInside(cell) || m_passed.empty())
            return true;
        cell = m_passed.back();
    } else if (m_passed.empty() || m_passed.back() != cell) {
        // The cell and its contacts are stored together, so `m_contacts` always belongs to the
        // last entry of `m_passed` and is not rebuilt in each step.
        m_passed.push_back(cell);
        listContacts(cell);
    }
    // Any empty cell of the top row holds a shot unless the ceiling bounces. A falling shot ends
    // in the last row.
    if ((!m_field.rules.ceilingBounce && cell.row == m_topRow) ||
        (m_step.y > 0 && cell.row == m_field.geometry().rows - 1))
        return true;
    return stopsBeside(cell);
}

bool GBSPathQuery::stopsInside(Cell occupied) {
    const Geometry& geometry = m_field.geometry();
    const GBSBubble& bubble = m_field.at(occupied);
    if (isBouncer(bubble)) {
        turn(m_step.y, false);
        // Leaves the cell before going on, or the next step would flip the direction back.
        while (advance() && geometry.cellAt(rowAt(m_point.y), m_point.x) == occupied) {
        }
        return false;
    }
    // Outside its reach a predator lets the shot through its cell.
    if (m_field.isSecond() && bubble.kind == BSFunc::Predator &&
        (m_field.mesh().node(occupied).rest - m_point).lengthSquared() >= reachSquared(bubble))
        return false;
    m_path.touched = occupied;
    return true;
}

void GBSPathQuery::listContacts(Cell cell) {
    const auto [row, column] = cell;
    // The adjacent rows are offset by half a cell, so the second neighbour there lies right of a
    // shifted cell and left of others.
    const int aside = cell.isShifted() ? column + 1 : column - 1;
    const bool ceiling = m_field.rules.ceilingBounce;
    m_contacts.clear();
    // Bubbles count where they hang and not where they swing, so that a shot goes where the aim line has shown it.
    const auto centreOf = [this](Cell each) { return m_field.mesh().node(each).rest; };
    for (const Cell each :
         {Cell{row - 1, column}, {row - 1, aside}, {row + 1, aside}, {row, column - 1}, {row, column + 1}}) {
        // Cells below matter only when shots can come back from the ceiling.
        if (!m_field.geometry().contains(each) || (each.row > row && !ceiling))
            continue;
        if (const GBSBubble& bubble = m_field.at(each); bubble.color > 0)
            m_contacts.push_back({each, centreOf(each), reachSquared(bubble), isBouncer(bubble)});
    }
    // Cells claimed by other shots act as bubbles that are already there, with the reach of a
    // default one.
    for (const Cell each : m_planned) {
        if (each == Cell{row - 1, column} || (each.row == row && std::abs(each.column - column) == 1))
            m_contacts.push_back({each, centreOf(each), reachSquared({}), false});
    }
}

bool GBSPathQuery::stopsBeside(Cell cell) {
    // The first contact that touches decides, so the order in `listContacts` puts the cells above
    // before those beside.
    for (const Contact& contact : m_contacts) {
        const auto touches = [&] { return (contact.centre - m_point).lengthSquared() < contact.reachSquared; };
        if (!touches())
            continue;
        if (!contact.bounces) {
            m_path.touched = contact.cell;
            return true;
        }
        // A bouncer in the same row turns the shot sideways, one in another row up or down. The
        // shot then moves clear of it, and the remaining contacts are tested from the new point.
        turn(contact.cell.row == cell.row ? m_step.x : m_step.y, false);
        while (advance() && touches()) {
        }
    }
    return false;
}

void GBSPathQuery::land() {
    // Steps back to the last cell that is still free.
    while (!m_passed.empty() && std::ranges::find(m_planned, m_passed.back()) != m_planned.end())
        m_passed.pop_back();
    // The steps can run out inside a bounce and another contact still stop the shot, so the limit
    // is checked here too.
    if (m_passed.empty() || m_stepsLeft <= 0)
        return;
    m_path.landing = m_passed.back();
    // `end` and `fallsOut` are set only together with a landing; without one they may be left over
    // from an earlier walk.
    m_path.end = m_point;
    m_path.fallsOut = m_step.y > 0 && m_passed.back().row == m_field.geometry().rows - 1;
}

} // namespace tessarine::viewer::bubbles
