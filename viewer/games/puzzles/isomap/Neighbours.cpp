/*
 * Answers what one mover can see of the others on its map: who blocks it, whom it may chase and
 * who is near enough for an act. The questions share one search through the map's children,
 * findWithin(), and differ in the radius and the test that they hand to it. Routes give the nodes
 * that are compared, and blockers tell who already waits for whom. Nothing is kept between calls.
 */
#include "viewer/games/puzzles/isomap/Neighbours.h"

#include "viewer/games/puzzles/isomap/GIsoMap.h"
#include "viewer/games/puzzles/isomap/GIsoMover.h"

namespace tessarine::viewer::isomap {
namespace {

using State = GIsoMover::State;

// The test runs last, on visible movers other than the asking one, so it may be costly and need
// not look at the distance again.
template <typename Accepts>
GIsoMover* findWithin(const GIsoMover& mover, float radius, Accepts accepts) {
    const GIsoMap* map = mover.map();
    if (!map)
        return nullptr;
    const GVec2f centre = mover.position();
    for (GObject* child : map->children()) {
        // Every mover asks this of every other in each frame, so the cheapest test comes first.
        if ((child->position() - centre).lengthSquared() > radius * radius || child == &mover || !child->visible ||
            child->alpha() == 0 || child->getType() != GIsoMover::kClass.type)
            continue;
        if (auto* other = static_cast<GIsoMover*>(child); accepts(*other))
            return other;
    }
    return nullptr;
}

/// Directly, or for one that does.
bool waitsFor(const GIsoMover& waiting, const GIsoMover& mover) {
    // Follows the chain of blockers. A ring in it that left `mover` out would never end this loop.
    const GIsoMover* next = waiting.blocker();
    while (next && next != &mover)
        next = next->blocker();
    return next;
}

bool isApproachable(const GIsoMover& other) {
    return !other.is(State::BeingActed) && !other.is(State::Fail) && (!other.isInAct() || other.traits().alwaysTarget);
}

} // namespace

// Whoever stands still for another does it only as long as that one has to get by. So there is always one that goes on.
GIsoMover* findBlockingMover(const GIsoMover& mover) {
    if (mover.traits().stopRadius <= 0)
        return nullptr;
    const int from = mover.route().getPathNode();
    const int to = mover.route().getNextPathNode();
    // Going from node 3 to 5, it stops for one that enters 5, leaves 5 or comes to 3, but not for
    // one that goes from 3 to 4. One that already waits for it is passed over, or both would stand
    // still.
    return findWithin(mover, mover.traits().stopRadius, [&](const GIsoMover& other) {
        const int otherFrom = other.route().getPathNode();
        const int otherTo = other.route().getNextPathNode();
        return other.isOnItsWay() && (to == otherTo || to == otherFrom || from == otherTo) && !waitsFor(other, mover);
    });
}

int findChaseTarget(const GIsoMover& mover) {
    const int kind = mover.traits().chasedKind;
    if (kind < 0)
        return IsoGraph::kNoNode;
    const int here = mover.route().getNextPathNode();
    const GIsoMover* prey = findWithin(mover, mover.traits().chaseRadius, [&](const GIsoMover& other) {
        // The path search comes last because it costs most. Without a road the next candidate gets
        // its turn.
        return other.traits().kind == kind && isApproachable(other) &&
               mover.map()->graph().findPath(here, other.route().getNextPathNode(), mover.traits().roads);
    });
    return prey ? prey->route().getNextPathNode() : IsoGraph::kNoNode;
}

bool isInReach(const GIsoMover& mover, const GIsoMover& other) {
    return findWithin(mover, mover.traits().meetRadius, [&](const GIsoMover& each) { return &each == &other; });
}

std::vector<GIsoMover*> collectNearMovers(const GIsoMover& mover) {
    std::vector<GIsoMover*> near;
    findWithin(mover, mover.traits().meetRadius, [&](GIsoMover& other) {
        if (isApproachable(other) && !other.is(State::Disappear) && !other.is(State::Pause))
            near.push_back(&other);
        // Refusing each one keeps the search going to the last child.
        return false;
    });
    return near;
}

} // namespace tessarine::viewer::isomap
