#pragma once

#include "viewer/base/GData.h"
#include "viewer/core/motion/GSpline.h"

#include <optional>
#include <string>
#include <vector>

namespace tessarine::viewer {

/// Places joined by paths of steps, and how far a player has come along them. Each place costs one unit of progress.
class ProgressGraph {
public:
    struct GNode {
        std::string name;
        GVec2f pos;
        bool open = false;
    };
    struct Step {
        /// The knot parameter on the edge's path.
        float place = 0;
        GVec2f pos;
        /// Toward the next step, in degrees.
        float direction = 0;
    };
    struct GEdge {
        int n1 = 0;
        int n2 = 0;
        int weight = 1;
        int filled = 0;
        GBreakedSpline path;
        /// One for each unit of weight; none when the path has fewer than two knots.
        std::vector<Step> steps;
    };
    struct Progress {
        int completedEdges = 0;
        /// These two count from the first edge that is not completed.
        int steps = 0;
        int pointer = 0;
    };
    /// The last stretch of the pointer's way, as knot parameters on a path.
    struct Glide {
        GBreakedSpline path;
        float from = 0;
        float to = 0;
    };

    /// Takes the groups "node" and "edge" and the margins, with nothing open or filled.
    void read(const GData& element);
    /// Fills the edges in order and leaves the nodes closed.
    void spread(int value);
    void apply(Progress progress);

    [[nodiscard]] const std::vector<GNode>& nodes() const { return m_nodes; }
    [[nodiscard]] const std::vector<GEdge>& edges() const { return m_edges; }
    /// Of the pointer, on the edge that leaves its node; -1 while it stands on the node.
    [[nodiscard]] int currentStep() const { return m_currentStep; }
    /// The first edge that leaves the pointer's node, or null.
    [[nodiscard]] const GEdge* currentEdge() const;
    /// Nothing until `apply` has found a place for it.
    [[nodiscard]] std::optional<GVec2f> pointerPlace() const { return m_pointerPlace; }
    [[nodiscard]] const Glide& glide() const { return m_glide; }

private:
    void placeOnNode();
    void placeOnStep();

    std::vector<GNode> m_nodes;
    std::vector<GEdge> m_edges;
    int m_currentNode = 0;
    int m_currentStep = -1;
    std::optional<GVec2f> m_pointerPlace;
    Glide m_glide;
};

} // namespace tessarine::viewer
