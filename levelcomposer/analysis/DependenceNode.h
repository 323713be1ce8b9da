#pragma once

#include "levelcomposer/analysis/ObjectDependences.h"
#include "project/model/ValueCodec.h"

#include <QPointF>

namespace tessarine::level {

/// One dot of the dependency graph. An item has a node for every path that leads to it.
struct DependenceNode {
    DependenceKind kind = DependenceKind::None;
    int id = kNoId;
    QString label;
    /// An object's type, or the words for a kind of resource.
    QString type;
    bool highlighted = true;

    /// In degrees, as seen from the root.
    float angle = 0;
    /// The directions that are reserved for the children.
    float sectorStart = 0;
    float sectorWidth = 360;
    /// The children's distance from the root.
    float ringRadius = 100;
    QPointF position;

    DependenceNode* parent = nullptr;
    std::vector<std::unique_ptr<DependenceNode>> children;

    [[nodiscard]] bool isMissing() const { return kind != DependenceKind::Object && label == kUnknownName; }
    /// 1, and for each descendant the less the deeper it lies.
    [[nodiscard]] float subtreeWeight() const;
    /// Appends the children, then the descendants of each.
    void collectDescendants(std::vector<DependenceNode*>& nodes) const;
};

struct DependenceTree {
    std::unique_ptr<DependenceNode> root;
    /// The number of levels below the root, when deeper ones were left out; else 0.
    int cutAtLevel = 0;
};

/// More than can be told apart in a picture. Objects that refer to each other multiply with every level.
inline constexpr size_t kMostDependenceNodes = 20'000;

/// Adds whole levels for as long as the tree stays within `mostNodes`, and always the first.
[[nodiscard]] DependenceTree buildNodes(const Dependencies& record, const ProjectResources& resources,
                                        size_t mostNodes = kMostDependenceNodes);

} // namespace tessarine::level
