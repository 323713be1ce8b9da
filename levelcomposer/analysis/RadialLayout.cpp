#include "levelcomposer/analysis/RadialLayout.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace tessarine::level {
namespace {

constexpr int kFullCircle = 360;
constexpr float kRadiansPerDegree = 0.017453292F;
constexpr float kRadiansPerCircle = 6.2831855F;
/// The length of arc that each child gets on its ring.
constexpr float kArcSpacing = 60;
constexpr float kMinimumRingGap = 300;
constexpr float kMaximumSector = 90;
constexpr float kGapPerChild = 10;
/// How far the children of a crowded node lie off their ring, outside and inside by turns.
constexpr float kStagger = 100;

using Level = std::vector<DependenceNode*>;

float childCount(const DependenceNode& node) {
    return static_cast<float>(node.children.size());
}

QPointF pointAt(float distance, float degrees) {
    const double radians = degrees * kRadiansPerDegree;
    return QPointF(std::cos(radians), std::sin(radians)) * distance;
}

/// The heaviest child comes first, the second half-way round, the next two in the middle of the gaps, and so on.
void spreadChildren(DependenceNode& node) {
    using Weighed = std::pair<float, std::unique_ptr<DependenceNode>>;
    std::vector<Weighed> sorted;
    for (auto& child : node.children) {
        const float weight = child->subtreeWeight();
        sorted.emplace_back(weight, std::move(child));
    }
    std::ranges::stable_sort(sorted, std::greater(), &Weighed::first);

    std::vector<std::unique_ptr<DependenceNode>> places(std::bit_ceil(sorted.size() + 1));
    auto next = sorted.begin();
    for (size_t stride = places.size(); next != sorted.end(); stride /= 2) {
        for (size_t place = 0; place < places.size() && next != sorted.end(); place += stride) {
            if (!places[place])
                places[place] = std::move(next++->second);
        }
    }
    std::erase(places, nullptr);
    node.children = std::move(places);
}

void layoutRoot(DependenceNode& root) {
    if (root.children.empty())
        return;
    spreadChildren(root);
    const float exactStep = kFullCircle / childCount(root);
    const float step = exactStep < 1 ? exactStep : std::floor(exactStep);
    root.ringRadius = std::max(kMinimumRingGap, kArcSpacing * childCount(root) / kRadiansPerCircle);
    float angle = 0;
    for (const auto& child : root.children) {
        child->angle = angle;
        child->position = pointAt(root.ringRadius, angle);
        angle += step;
    }
}

void layoutChildren(DependenceNode& node) {
    spreadChildren(node);
    if (node.children.size() == 1) {
        node.children.front()->angle = node.sectorStart + node.sectorWidth / 2;
        node.children.front()->position = pointAt(node.ringRadius, node.angle);
        return;
    }
    float angle = node.sectorStart;
    float offset = node.children.size() > 2 ? kStagger : 0;
    for (const auto& child : node.children) {
        child->angle = angle;
        child->position = pointAt(node.ringRadius + offset, angle);
        angle += node.sectorWidth / (childCount(node) - 1);
        offset = -offset;
    }
}

/// Shares the circle out by the number of children. A sector that would overlap the one before it is pushed on.
void assignSectors(const Level& level) {
    float shares = 0;
    for (const DependenceNode* node : level)
        shares += childCount(*node) + 1;
    const DependenceNode* previous = nullptr;
    for (DependenceNode* node : level) {
        node->sectorWidth = std::min(kMaximumSector, (childCount(*node) + 1) / shares * kFullCircle);
        node->sectorStart = node->angle - node->sectorWidth / 2;
        if (previous)
            node->sectorStart = std::max(node->sectorStart, previous->sectorStart + previous->sectorWidth);
        previous = node;
    }
}

/// Places the children of a level that lies on the ring, and gives the radius of the next ring.
float layoutLevel(const Level& level, float ring) {
    assignSectors(level);
    float widestGap = kMinimumRingGap;
    for (DependenceNode* node : level) {
        const float needed = childCount(*node) * kArcSpacing / (node->sectorWidth * kRadiansPerDegree) +
                             childCount(*node) * kGapPerChild;
        const float gap = std::max(kMinimumRingGap, needed);
        node->ringRadius = ring + gap;
        widestGap = std::max(widestGap, gap);
        layoutChildren(*node);
    }
    return std::trunc(ring + widestGap);
}

Level childrenOf(const Level& level) {
    Level children;
    for (const DependenceNode* node : level) {
        for (const auto& child : node->children)
            children.push_back(child.get());
    }
    return children;
}

} // namespace

void layoutRadially(DependenceNode& root) {
    layoutRoot(root);
    float ring = std::trunc(root.ringRadius);
    for (Level level = childrenOf({&root}); !level.empty(); level = childrenOf(level))
        ring = layoutLevel(level, ring);
}

} // namespace tessarine::level
