/*
 * Turns the player's progress into filled steps, open places and a spot for the pointer. Reading
 * builds the places and edges and lays the steps out along each path; applying progress then walks
 * the edges in their listed order, using up the step and pointer counts as it goes. That walk ends
 * by choosing the glide, which for a step may begin where the former glide ended, so the result
 * depends on earlier calls.
 */
#include "viewer/widgets/motion/graph/ProgressGraph.h"

#include "viewer/base/Log.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kDefaultMargin = 0.1F;
/// A path of more steps is a mistake, and drawing it would stall the game.
constexpr int kMostSteps = 10'000;

void layOutSteps(ProgressGraph::GEdge& edge, float marginBefore, float marginAfter) {
    if (edge.path.count() < 2)
        return;
    // Gives a path position, where each whole number is a point of the path. With 4 steps, margins
    // of 0.1 and 3 points, the first step is at (0.1 + 0.8 * 0.2) * 2 = 0.52 and the last at 1.48.
    const auto place = [&](int step) {
        const float share = static_cast<float>(step + 1) / static_cast<float>(edge.weight + 1);
        return (marginBefore + (1 - marginBefore - marginAfter) * share) * static_cast<float>(edge.path.count() - 1);
    };
    for (int step = 0; step < edge.weight; ++step) {
        const GVec2f pos = edge.path.pointAt(place(step));
        // The last step looks towards the start of the end margin, which is where one more step
        // would stand.
        const GVec2f ahead = edge.path.pointAt(place(step + 1)) - pos;
        edge.steps.push_back({place(step), pos, std::atan2(ahead.y, ahead.x) / kRadiansPerDegree});
    }
}

} // namespace

void ProgressGraph::read(const GData& element) {
    m_nodes.clear();
    m_edges.clear();
    m_pointerPlace.reset();
    for (const GDataPtr& node : element.findGroup("node"))
        m_nodes.push_back({node->getStr("nm"), {node->getFloat("x"), node->getFloat("y")}});

    const auto isNode = [this](int index) { return index >= 0 && index < std::ssize(m_nodes); };
    for (const GDataPtr& definition : element.findGroup("edge")) {
        GEdge edge{definition->getInt("n1"), definition->getInt("n2"),
                   std::clamp(definition->getInt("weight", 1), 0, kMostSteps)};
        // Edges to unknown places are dropped here, so the later code can use n1 and n2 as indices
        // without a check.
        if (!isNode(edge.n1) || !isNode(edge.n2)) {
            consoleLog("Invalid edge %d", static_cast<int>(m_edges.size()));
            continue;
        }
        edge.path.fromString(definition->getStr("path"));
        layOutSteps(edge, element.getFloat("margin", kDefaultMargin), element.getFloat("margin2", kDefaultMargin));
        m_edges.push_back(std::move(edge));
    }
}

// Fills the edges in order: 5 over weights of 3 and 4 gives 3 and 2. The value must not be
// negative.
void ProgressGraph::spread(int value) {
    for (GEdge& edge : m_edges) {
        edge.filled = std::min(value, edge.weight);
        value -= edge.filled;
    }
}

void ProgressGraph::apply(Progress progress) {
    m_currentNode = 0;
    m_currentStep = -1;
    for (GNode& node : m_nodes)
        node.open = false;
    // The first node is free, also without a path.
    if (m_edges.empty() && !m_nodes.empty())
        m_nodes.front().open = true;
    // The extra one pays for the first open place, and the wider type keeps the addition from
    // overflowing.
    std::int64_t steps = std::int64_t{progress.steps} + 1;
    int index = 0;
    for (GEdge& edge : m_edges) {
        if (index++ < progress.completedEdges) {
            m_nodes[edge.n1].open = m_nodes[edge.n2].open = true;
            edge.filled = edge.weight;
            m_currentNode = edge.n2;
            continue;
        }
        // The pointer counts the steps of an edge and then the next place. With a weight of 3, a
        // pointer of 2 is step 1, 4 is place n1 + 1, and 5 is step 0 of the next edge. This takes
        // the places to be numbered along the way.
        if (progress.pointer > edge.weight) {
            m_currentNode = edge.n1 + 1;
            m_currentStep = -1;
            progress.pointer -= 1 + edge.weight;
        } else if (progress.pointer > 0) {
            m_currentNode = edge.n1;
            m_currentStep = std::exchange(progress.pointer, 0) - 1;
        }
        m_nodes[edge.n1].open |= steps > 0;
        // One is spent on the starting place and the rest on steps. With 4 steps and weights of 3
        // and 5, the count starts at 5, fills 3, and the 1 left opens the second place, where the
        // next edge spends it.
        edge.filled = steps > 0 ? static_cast<int>(std::min<std::int64_t>(--steps, edge.weight)) : 0;
        steps -= edge.filled;
        m_nodes[edge.n2].open |= steps > 0;
    }
    if (m_currentStep < 0)
        placeOnNode();
    else
        placeOnStep();
}

// Null when no edge leaves the current place, as at the end of the map.
const ProgressGraph::GEdge* ProgressGraph::currentEdge() const {
    const auto edge = std::ranges::find(m_edges, m_currentNode, &GEdge::n1);
    return edge != m_edges.end() ? &*edge : nullptr;
}

void ProgressGraph::placeOnNode() {
    m_glide = {};
    if (const auto arriving = std::ranges::find(m_edges, m_currentNode, &GEdge::n2); arriving != m_edges.end()) {
        const auto end = static_cast<float>(arriving->path.count() - 1);
        // Takes the steps as evenly spread without margins: with 4 steps and 3 points the glide
        // starts at 2 * (1 - 1/4) = 1.5. Without steps it covers the whole path.
        const float lastStep = arriving->weight >= 1 ? end * (1 - 1 / static_cast<float>(arriving->weight)) : 0;
        m_pointerPlace = m_nodes[m_currentNode].pos;
        // A place that no edge reaches is treated as the first one below.
        m_glide = {arriving->path, lastStep, end};
    } else if (!m_nodes.empty()) {
        m_pointerPlace = m_nodes.front().pos;
        if (!m_edges.empty())
            m_glide.path = m_edges.front().path;
    }
}

void ProgressGraph::placeOnStep() {
    const auto edge = std::ranges::find_if(m_edges, [this](const GEdge& each) {
        return each.n1 == m_currentNode && m_currentStep < std::ssize(each.steps);
    });
    // Without a laid out step the pointer keeps its former place and there is no glide.
    if (edge == m_edges.end()) {
        m_glide = {};
        return;
    }
    const Step& step = edge->steps[m_currentStep];
    m_pointerPlace = step.pos;
    // The old end is read before the glide is replaced, so the pointer goes on from there.
    // Applying the same progress twice leaves no distance to glide, except for step 0, which
    // starts from the beginning of the path.
    m_glide = {edge->path, m_currentStep > 0 ? m_glide.to : 0, step.place};
}

} // namespace tessarine::viewer
