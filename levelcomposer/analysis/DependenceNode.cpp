/*
 * Builds a tree of nodes from a dependence record, level by level, until no children are left or
 * the node limit is passed. buildNodes counts the next level before addChildren makes it, so a
 * level is made in full or not at all. Parents own their children; the raw pointers in an OpenNode
 * serve only while the tree grows.
 */
#include "levelcomposer/analysis/DependenceNode.h"

namespace tessarine::level {
namespace {

constexpr float kWeightPerLevel = 0.8F;

/// A node whose children are still to be made from its record.
struct OpenNode {
    DependenceNode* node;
    const Dependencies* record;
};

// The weight shrinks with each level: a root with one child and one grandchild gives 1 + 0.8 +
// 0.64 = 2.44.
float weightOf(const DependenceNode& node, float own) {
    float weight = own;
    for (const auto& child : node.children)
        weight += weightOf(*child, own * kWeightPerLevel);
    return weight;
}

QString typeOf(DependenceKind kind) {
    switch (kind) {
    case DependenceKind::Image:
        return QStringLiteral("Image resource");
    case DependenceKind::Sound:
        return QStringLiteral("Sound resource");
    case DependenceKind::Video:
        return QStringLiteral("Video resource");
    default:
        return QStringLiteral("Texts resource");
    }
}

DependenceNode objectNode(const Dependencies& record) {
    return {DependenceKind::Object, record.id, record.name, record.type};
}

// The child must have no children yet: it is moved to the heap, and their parent pointers would
// keep the old address. From then on it stays in place while the parent's vector grows.
DependenceNode* addChild(DependenceNode& parent, DependenceNode child) {
    child.parent = &parent;
    return parent.children.emplace_back(std::make_unique<DependenceNode>(std::move(child))).get();
}

size_t countChildren(const std::vector<OpenNode>& level) {
    size_t count = 0;
    for (const auto& [node, record] : level) {
        count += record->objects.size() + static_cast<size_t>(record->images.size() + record->sounds.size() +
                                                              record->videos.size() + record->texts.size());
    }
    return count;
}

std::vector<OpenNode> addChildren(const std::vector<OpenNode>& level, const ProjectResources& resources) {
    std::vector<OpenNode> next;
    for (const auto& [node, record] : level) {
        for (const NamedDependence& used : namedDependences(*record, resources))
            addChild(*node, {used.kind, used.id, used.name, typeOf(used.kind)});
        for (const auto& object : record->objects)
            next.push_back({addChild(*node, objectNode(*object)), object.get()});
    }
    return next;
}

} // namespace

float DependenceNode::subtreeWeight() const {
    return weightOf(*this, 1);
}

void DependenceNode::collectDescendants(std::vector<DependenceNode*>& nodes) const {
    // Siblings come first, but this is no strict level order: a over c over d, and b over e, give
    // a, b, c, d, e.
    for (const auto& child : children)
        nodes.push_back(child.get());
    for (const auto& child : children)
        child->collectDescendants(nodes);
}

DependenceTree buildNodes(const Dependencies& record, const ProjectResources& resources, size_t mostNodes) {
    DependenceTree tree{std::make_unique<DependenceNode>(objectNode(record))};
    std::vector<OpenNode> level{{tree.root.get(), &record}};
    size_t nodes = 1;
    for (int depth = 0; const size_t children = countChildren(level); ++depth) {
        nodes += children;
        // The root's own children are made even past the limit. With a limit of 10, a root gets
        // all its 20 children; if these have 5 more, 26 is too many and cutAtLevel becomes 1.
        if (depth > 0 && nodes > mostNodes) {
            tree.cutAtLevel = depth;
            break;
        }
        level = addChildren(level, resources);
    }
    return tree;
}

} // namespace tessarine::level
