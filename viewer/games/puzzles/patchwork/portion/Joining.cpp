/*
 * Decides where a portion goes once it has been put down, and joins it to its neighbours. The
 * table comes first, then a loose neighbour, then its own place, and what fits none of these
 * counts as an error. Nothing is moved here: the targets and the flight state are set for whole
 * groups, and the timers of the portions carry them there.
 */
#include "viewer/games/puzzles/patchwork/portion/Joining.h"

#include "viewer/games/puzzles/patchwork/GPatchwork.h"

namespace tessarine::viewer::patchwork {
namespace {

using State = Portion::State;

constexpr float kSnapAngle = 7;

bool snaps(Pose difference) {
    // The remainder folds the angle into -180 to 180, so a difference of 358 counts as -2 and
    // snaps.
    return std::abs(difference.position.x) < kSnapDistance && std::abs(difference.position.y) < kSnapDistance &&
           std::abs(std::remainder(difference.angle, float{kFullTurn})) < kSnapAngle;
}

Pose offsetOf(const Portion& portion) {
    return portion.pose() - portion.home();
}

void setGroupTargets(Portion& portion, State flight, Pose offset) {
    // A placed portion is already home, so only the group that comes to it flies.
    if (portion.is(State::Placed))
        return;
    for (Portion* member : portion.group())
        member->flyBeside(offset, flight);
}

// Covers one direction only, so each join needs a second call with the two swapped.
void link(Portion& one, Portion& other) {
    std::erase_if(one.neighbours, [&](const Portion* each) { return each == &other; });
    one.joined.emplace_back(&other);
}

/// Joins the portion's group to each neighbour in the state `wanted` that lies as it does. Tells whether there was any.
bool joinNeighbours(Portion& portion, State wanted, State flight) {
    if (portion.nearTable)
        return false;
    const Pose own = offsetOf(portion);
    std::optional<Pose> common;
    for (Portion* member : portion.group()) {
        // The loop runs over a copy, because link() erases from the list itself.
        for (Portion* neighbour : std::vector(member->neighbours)) {
            if (!neighbour || neighbour == &portion || !neighbour->is(wanted) || neighbour->nearTable ||
                neighbour->side != member->side || !snaps(offsetOf(*neighbour) - own))
                continue;
            // The first match sends the portion's own group to that neighbour's offset, and later
            // matches bring their groups to the same one. With neighbours at offsets (10, 4) and
            // (14, 0), all of them end at (10, 4).
            Portion& flying = common ? *neighbour : *member;
            common = common.value_or(offsetOf(*neighbour));
            setGroupTargets(flying, flight, *common);
            link(*member, *neighbour);
            link(*neighbour, *member);
            member->z = neighbour->z;
        }
    }
    return common.has_value();
}

} // namespace

float wrappedAngle(float degrees) {
    const float rest = std::fmod(degrees, float{kFullTurn});
    // -90 becomes 270. A tiny negative rest can round up to 360 when the full turn is added, and
    // the second fmod makes that 0.
    return rest < 0 ? std::fmod(rest + kFullTurn, float{kFullTurn}) : rest;
}

void settle(GPatchwork& game, Portion& portion, std::optional<float> angleIfWrong) {
    if (game.tray().claims(portion)) {
        game.playSound("sTbl");
        return game.tray().putIn(portion);
    }
    game.countMove();
    if (!portion.is(State::Free) || joinNeighbours(portion, State::Free, State::FlyingToNeighbour))
        return;
    if (portion.side == Side::Front && snaps(offsetOf(portion))) {
        setGroupTargets(portion, State::FlyingToPlace, {});
        // The portions have not moved yet, so the offsets still compare as they did above. This
        // links the group to the placed neighbours that it will lie beside.
        joinNeighbours(portion, State::Placed, State::FlyingToPlace);
        return;
    }
    portion.angle = angleIfWrong.value_or(portion.angle);
    game.playSound("sEr");
    game.fire("ErorPl", portion.source);
    game.checkPortions();
}

} // namespace tessarine::viewer::patchwork
