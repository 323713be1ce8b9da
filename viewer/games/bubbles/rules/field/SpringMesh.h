#pragma once

#include "viewer/games/bubbles/rules/field/GBSBubble.h"

#include <span>
#include <vector>

namespace tessarine::viewer::bubbles {

/// How the field wobbles.
struct Physics {
    /// The push of a shot, for each pixel a step of its speed, and how many cells it reaches.
    float impulse = 1000;
    float reach = 2;
    /// Squared, in 256ths of a pixel: a node that is slower and nearer than these snaps to its cell.
    int restingDistance = 1000;
    int restingSpeed = 100;
    float damping = 0.75F;
    float maxSpeed = 1.1F;
    float stiffness = 1.0F / 128;
    /// The speed that a burst gives its neighbours.
    float kick = 0.5F;
    /// Applied to every distance between two nodes.
    float scale = 1;
};

/// The point on which the bubble of one cell hangs.
struct GBSPNode {
    GVec2f rest;
    GVec2f position;
    GVec2f velocity;
    GVec2f force;
};

/// A node for every cell, tied to its six neighbours by springs, inside a border of nodes that never move.
class SpringMesh {
public:
    explicit SpringMesh(const Geometry& geometry) : m_geometry(geometry) {}

    /// For the geometry as it is now, with every node at rest.
    void build(const Physics& physics);
    /// After the geometry has gained a row.
    void appendRow();
    void shiftY(float distance);
    /// How far the field has been moved down.
    [[nodiscard]] float shift() const { return m_shift; }

    [[nodiscard]] GBSPNode& node(Cell cell) { return m_nodes[indexOf(cell)]; }
    [[nodiscard]] const GBSPNode& node(Cell cell) const { return m_nodes[indexOf(cell)]; }
    void reset(Cell cell);

    /// Moves the nodes of the cells that have a bubble. A `shot` pushes those near it away.
    void step(std::span<const GBSBubble> cells, const GBSBubble* shot = nullptr, float speed = 0);
    /// A burst drives its neighbours apart.
    void kick(Cell burst);

    // Rows and columns slide without forces: stop all nodes, send some, integrate, and relax at the end.

    void stop();
    void send(Cell from, Cell to, int steps);
    void integrate();
    /// Puts every node back into its cell, with a nudge in the direction that it had.
    void relax();

private:
    [[nodiscard]] int stride() const { return m_geometry.columns + 2; }
    [[nodiscard]] int indexOf(Cell cell) const { return (cell.row + 1) * stride() + cell.column + 1; }
    [[nodiscard]] GVec2f restOf(Cell cell) const;
    void addRow(int row);
    [[nodiscard]] GVec2f springForce(Cell cell) const;
    void repel(GVec2f shot, float speed);
    void advance(GBSPNode& node) const;
    template <typename Visit>
    void forEachCell(Visit&& visit);

    const Geometry& m_geometry;
    Physics m_physics;
    std::vector<GBSPNode> m_nodes;
    float m_shift = 0;
};

} // namespace tessarine::viewer::bubbles
