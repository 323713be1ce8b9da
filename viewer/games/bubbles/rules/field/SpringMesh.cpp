/*
 * Simulates the wobble of the field with one node per cell, inside a fixed border that gives edge
 * cells six neighbours as well. `step` first works out the forces on all nodes, adds the push of a
 * shot, and then advances the nodes that hold a bubble. Nodes of empty cells stay put in `step`
 * but still pull on their neighbours. The sliding calls `stop`, `send`, `integrate` and `relax`
 * share the same velocities but ignore the forces, so they are not to be mixed with `step` during
 * a move.
 */
#include "viewer/games/bubbles/rules/field/SpringMesh.h"

namespace tessarine::viewer::bubbles {
namespace {

constexpr float kMass = 100;
/// Turns a squared length in pixels into one in 256ths.
constexpr float kFineSquared = 256 * 256;
constexpr float kRestingForce = 10;
/// A slow node that is still far from its cell goes this part of the way in a step.
constexpr float kEasing = 0.1F;
constexpr int kNudgeDivisor = 10;

} // namespace

template <typename Visit>
void SpringMesh::forEachCell(Visit&& visit) {
    for (int row = 0; row < m_geometry.rows; ++row) {
        for (int column = 0; column < m_geometry.columns; ++column)
            visit(Cell{row, column}, node({row, column}));
    }
}

GVec2f SpringMesh::restOf(Cell cell) const {
    const int width = m_geometry.cellWidth;
    // Half a cell, rounded up for odd widths: a width of 25 shifts by 13.
    const int across = cell.column * width + (cell.isShifted() ? width - width / 2 : 0);
    return {m_geometry.leftWall() + static_cast<float>(across),
            m_geometry.ceiling() + static_cast<float>(cell.row * m_geometry.rowHeight) + m_shift};
}

void SpringMesh::addRow(int row) {
    for (int column = -1; column <= m_geometry.columns; ++column) {
        const GVec2f rest = restOf({row, column});
        m_nodes.push_back({rest, rest, {}, {}});
    }
}

void SpringMesh::build(const Physics& physics) {
    m_physics = physics;
    m_shift = 0;
    m_nodes = {};
    for (int row = -1; row <= m_geometry.rows; ++row)
        addRow(row);
}

void SpringMesh::appendRow() {
    // The geometry has already grown, so the former border row is now the last real row and this
    // adds a new border. Going from 10 rows to 11 adds row 11.
    addRow(m_geometry.rows);
}

void SpringMesh::shiftY(float distance) {
    m_shift += distance;
    for (int row = -1; row <= m_geometry.rows; ++row) {
        for (int column = -1; column <= m_geometry.columns; ++column) {
            GBSPNode& each = node({row, column});
            // The offset is kept so that a wobble goes on undisturbed while the field moves.
            const GVec2f offset = each.position - each.rest;
            each.rest = restOf({row, column});
            each.position = each.rest + offset;
        }
    }
}

void SpringMesh::reset(Cell cell) {
    GBSPNode& each = node(cell);
    each.position = each.rest;
    each.velocity = {};
}

GVec2f SpringMesh::springForce(Cell cell) const {
    const GBSPNode* centre = &node(cell);
    const int aside = cell.isShifted() ? 1 : -1;
    GVec2f sum;
    // The border makes these offsets valid for edge cells. The two nodes in each adjacent row are
    // at the same column and one `aside`, which depends on the shift of the row.
    for (const int offset : {-1, 1, -stride(), aside - stride(), stride(), aside + stride()}) {
        const GVec2f spring = centre[offset].position - centre->position;
        // Zero at the resting length, a pull when stretched and a push when squeezed. A spring of
        // 20 stretched to 22 gives 22 * (484 - 400) = 1848, or about 14.4 with stiffness 1/128 and
        // scale 1.
        sum = sum + spring * (spring.lengthSquared() - (centre[offset].rest - centre->rest).lengthSquared());
    }
    // The scale is cubed because each term is a length times a squared length.
    return sum * (m_physics.scale * m_physics.scale * m_physics.scale * m_physics.stiffness);
}

void SpringMesh::repel(GVec2f shot, float speed) {
    const int cells = static_cast<int>(m_physics.reach);
    const int shotRow = truncateToInt((shot.y - m_shift - static_cast<float>(m_geometry.top)) / m_geometry.rowHeight);
    const int shotColumn = m_geometry.cellAt(shotRow, shot.x).column;
    const float range = static_cast<float>(m_geometry.cellWidth) * m_physics.reach;
    const float strength = static_cast<float>(m_geometry.radius) * m_physics.impulse * speed;
    for (int row = std::max(shotRow - cells, 0); row <= std::min(shotRow + cells, m_geometry.rows - 1); ++row) {
        const int last = std::min(shotColumn + cells + 1, m_geometry.columns - 1);
        // One column wider on both sides, as adjacent rows are offset by half a cell; the range
        // test below trims the corners.
        for (int column = std::max(shotColumn - cells - 1, 0); column <= last; ++column) {
            GBSPNode& each = node({row, column});
            const GVec2f toShot = shot - each.position;
            // The push falls with the squared distance, and the lower bound of 1 keeps it finite
            // close by. At distance 0 there is no direction to push in.
            if (const float squared = toShot.lengthSquared(); squared > 0 && squared <= range * range)
                each.force = each.force - scaledTo(toShot, strength / std::max(squared, 1.0F));
        }
    }
}

void SpringMesh::advance(GBSPNode& node) const {
    const GVec2f acceleration = node.force * (1 / kMass);
    node.velocity = node.velocity + acceleration;
    // Limited before damping, so with the default values a node moves at most 1.1 * 0.75 = 0.825
    // pixels in a step.
    if (node.velocity.lengthSquared() > m_physics.maxSpeed * m_physics.maxSpeed)
        node.velocity = scaledTo(node.velocity, m_physics.maxSpeed);
    node.velocity = node.velocity * m_physics.damping;
    node.position = node.position + node.velocity;

    // With the defaults, slow means under 10/256 of a pixel per step, and near means within about
    // 32/256. A near node snaps home, which ends the endless tiny movements; a far one gets a
    // velocity towards home for the next step.
    if (kFineSquared * acceleration.lengthSquared() >= kRestingForce ||
        kFineSquared * node.velocity.lengthSquared() >= static_cast<float>(m_physics.restingSpeed))
        return;
    const GVec2f home = node.rest - node.position;
    const bool far = kFineSquared * home.lengthSquared() > static_cast<float>(m_physics.restingDistance);
    node.velocity = far ? home * kEasing : GVec2f{};
    if (!far)
        node.position = node.rest;
}

void SpringMesh::step(std::span<const GBSBubble> cells, const GBSBubble* shot, float speed) {
    const auto holdsBubble = [&](Cell cell) { return cells[m_geometry.indexOf(cell)].color > 0; };
    // All forces are set before any node moves, so the result does not depend on the order of the
    // cells.
    forEachCell([&](Cell cell, GBSPNode& each) { each.force = holdsBubble(cell) ? springForce(cell) : GVec2f{}; });
    if (shot)
        repel(shot->position, speed);
    forEachCell([&](Cell cell, GBSPNode& each) {
        if (holdsBubble(cell))
            advance(each);
    });
}

void SpringMesh::kick(Cell burst) {
    for (const Cell cell : m_geometry.around(burst))
        node(cell).velocity = scaledTo(node(cell).position - node(burst).rest, m_physics.kick);
}

void SpringMesh::stop() {
    forEachCell([](Cell, GBSPNode& each) { each.velocity = {}; });
}

void SpringMesh::send(Cell from, Cell to, int steps) {
    GBSPNode& each = node(from);
    each.position = each.rest;
    // After exactly `steps` calls of `integrate` the node is at the target's rest, so `steps` must
    // not be 0.
    each.velocity = (node(to).rest - each.rest) * (1.0F / steps);
}

void SpringMesh::integrate() {
    forEachCell([](Cell, GBSPNode& each) { each.position = each.position + each.velocity; });
}

void SpringMesh::relax() {
    // Whole-number division: a radius of 16 gives a nudge of 1, and one below 10 gives none.
    const auto nudge = static_cast<float>(m_geometry.radius / kNudgeDivisor);
    forEachCell([nudge](Cell, GBSPNode& each) {
        each.position = each.rest;
        each.velocity = scaledTo(each.velocity, nudge);
    });
}

} // namespace tessarine::viewer::bubbles
