/*
 * Moves a volley of shots from the gun into their cells. Each shot goes from Queued to Flying,
 * mostly on to Homing, and ends as Done; `begin` fills the slots, and `step` launches, moves and
 * checks for meetings. Paths are planned ahead by the query, and a shot is aimed again when
 * another has finished or two have bounced apart. Because shots reserve their cells by slot order,
 * earlier slots have to be aimed before later ones. `landings` grows as shots settle and is
 * emptied by the next `begin`.
 */
#include "viewer/games/bubbles/rules/shots/Flight.h"

#include "viewer/games/bubbles/rules/TimedLog.h"
#include "viewer/games/bubbles/rules/field/Particles.h"

namespace tessarine::viewer::bubbles {
namespace {

using State = GBSBubble::State;

/// In radii: so near to its cell a shot slows down and steers.
constexpr int kHomingRange = 3;
constexpr float kBraking = 0.8F;
constexpr float kLeastSpeed = 2;
constexpr int kMostHomingSteps = 8;
/// Each further shot is slower by this part.
constexpr float kSpareLag = 0.01F;

// Both parts are rounded down first, so an offset of {-2.5, 1.9} counts as {-3, 1} and gives 10.
float wholeDistanceSquared(GVec2f from, GVec2f to) {
    return GVec2f{std::floor(to.x - from.x), std::floor(to.y - from.y)}.lengthSquared();
}

} // namespace

float Flight::speed(bool slow) {
    constexpr float kPartOfRange = 3.0F / 7;
    return slow ? std::lerp(16.0F, 28.0F, kPartOfRange) : std::lerp(24.0F, 40.0F, kPartOfRange);
}

void Flight::begin(std::span<const GVec2f> targets, float speed, int spareColor) {
    // Targets beyond the fifth are dropped.
    m_count = std::min(targets.size(), kMostShots);
    m_landings.clear();
    m_landings.reserve(kMostShots);
    for (GBSBubble& spare : m_spares) {
        spare = {.position = m_gunBubble.position};
        spare.init(m_field.geometry(), spareColor);
    }
    // Slot 0 borrows the gun's bubble and the others point into `m_spares`, which must stay in
    // place during the flight. At a speed of 20 the fifth shot flies at 19.2. Writing a whole new
    // `Shot` also resets its `apart` flags.
    for (std::size_t slot = 0; slot < m_count; ++slot) {
        m_shots[slot] = {.bubble = slot == 0 ? &m_gunBubble : &m_spares[slot - 1],
                         .stage = Stage::Queued,
                         .target = targets[slot],
                         .speed = speed * (1 - kSpareLag * static_cast<float>(slot))};
    }
    launchNext();
}

void Flight::launchNext() {
    const auto next = std::ranges::find(shots(), Stage::Queued, &Shot::stage);
    const auto slot = static_cast<std::size_t>(next - shots().begin());
    // A shot waits until each earlier one in the air is more than a cell's width away. `collide`
    // keeps these flags for queued shots too, so at most one shot starts with each call.
    if (slot == m_count || std::ranges::any_of(shots().first(slot), [&](const Shot& shot) {
            return shot.isAirborne() && !shot.apart[slot];
        }))
        return;
    const GVec2f direction = next->target - next->bubble->position;
    next->stage = Stage::Flying;
    next->bubble->setState(State::Shown);
    if (direction.y < 0)
        aim(*next, GBSPathQuery::launchDirection(direction));
    // A target that is not above the gun, or a path without a landing, ends this shot and all
    // behind it. Shots already in the air fly on.
    if (direction.y >= 0 || next->stage == Stage::Done)
        std::ranges::for_each(shots().subspan(slot), stop);
}

void Flight::aim(Shot& shot, GVec2f direction) {
    const TimedLog timed(m_field.isSecond() ? "GBS2Game::FBubMoveCalcHelp" : nullptr);
    std::vector<Cell> planned;
    // Cells that other shots are bound for count as taken: those of earlier slots, and those of
    // later ones that are already homing and will not be aimed again. An airborne shot has a
    // landing, since one without it is stopped below.
    for (const Shot& other : shots()) {
        if (&other != &shot && other.isAirborne() && (&other < &shot || other.stage == Stage::Homing))
            planned.push_back(*other.path.landing);
    }
    shot.path = m_query.walk(shot.bubble->position, direction, planned);
    shot.nextTurn = 0;
    shot.bubble->velocity = scaledTo(direction, shot.speed);
    if (!shot.path.landing)
        stop(shot);
}

void Flight::stop(Shot& shot) {
    shot.stage = Stage::Done;
    shot.bubble->setState(State::Hidden);
}

void Flight::cancel() {
    for (Shot& shot : shots()) {
        if (shot.stage != Stage::Done)
            stop(shot);
    }
}

bool Flight::step() {
    launchNext();
    bool changed = false;
    for (Shot& shot : shots()) {
        if (!shot.isAirborne())
            continue;
        m_field.wobble(shot.bubble, shot.speed);
        move(shot);
        changed |= shot.stage == Stage::Done;
    }
    // `collide` comes first so that it runs in each step and keeps the `apart` flags current. A
    // shot that is done may have changed the field under the other paths, so those still flying
    // are planned anew from where they are.
    if (collide() || changed) {
        for (Shot& shot : shots()) {
            if (shot.stage == Stage::Flying)
                aim(shot, shot.bubble->velocity);
        }
    }
    // Queued shots count as well, so a volley goes on while one is waiting.
    return std::ranges::any_of(shots(), [](const Shot& shot) { return shot.stage != Stage::Done; });
}

bool Flight::flyToward(Shot& shot, GVec2f point) {
    GBSBubble& bubble = *shot.bubble;
    const GVec2f way = point - bubble.position;
    // Placing the bubble exactly on the point keeps it from overshooting; the rest of the step is
    // dropped.
    if (majorLength(way) <= shot.speed) {
        bubble.position = point;
        return true;
    }
    bubble.velocity = scaledTo(way, shot.speed);
    bubble.position = bubble.position + bubble.velocity;
    return false;
}

void Flight::move(Shot& shot) {
    const ShotPath& path = shot.path;
    const GVec2f cell = m_field.at(*path.landing).position;
    const auto range = static_cast<float>(kHomingRange * m_field.geometry().radius);
    // Homing waits until all turns are behind, even if the path passes close to the cell before
    // that.
    if (shot.nextTurn < path.turns.size()) {
        if (!flyToward(shot, path.turns[shot.nextTurn].point))
            return;
        const GVec2f next = ++shot.nextTurn < path.turns.size() ? path.turns[shot.nextTurn].point : path.end;
        shot.bubble->velocity = scaledTo(next - shot.bubble->position, shot.speed);
    } else if (path.fallsOut) {
        // A shot that falls out bursts at the lower of the path's end and the cell's centre, and
        // leaves no landing.
        if (flyToward(shot, {path.end.x, std::max(path.end.y, cell.y)})) {
            m_particles.burst(*shot.bubble);
            stop(shot);
        }
    } else if (shot.stage == Stage::Homing || wholeDistanceSquared(shot.bubble->position, cell) < range * range) {
        home(shot);
    } else if (flyToward(shot, path.end)) {
        // Small bubbles have a range that one step may jump over.
        shot.stage = Stage::Homing;
    }
}

void Flight::home(Shot& shot) {
    GBSBubble& bubble = *shot.bubble;
    const Cell cell = *shot.path.landing;
    const GVec2f centre = m_field.at(cell).position;
    const float distanceSquared = wholeDistanceSquared(bubble.position, centre);
    shot.stage = Stage::Homing;
    shot.speed = std::max(shot.speed * kBraking, kLeastSpeed);
    // Adding the old velocity to the way to the centre bends the flight gradually instead of
    // turning it at once.
    bubble.velocity = scaledTo(centre - bubble.position + bubble.velocity, shot.speed);
    bubble.position = bubble.position + bubble.velocity;
    // The distance is the one before this move. A speed of 20 brakes to 16, and 3 * 16 * 16 = 768,
    // so a shot that was within about 27 pixels settles now. The eighth step settles it at any
    // distance, so it cannot circle forever.
    if (++shot.homingSteps < kMostHomingSteps && distanceSquared > 3 * shot.speed * shot.speed)
        return;
    m_landings.push_back({cell, shot.path.touched && m_field.at(*shot.path.touched).isNail()});
    m_field.settle(cell, bubble);
    stop(shot);
}

bool Flight::collide() {
    const auto width = static_cast<float>(m_field.geometry().cellWidth);
    bool bounced = false;
    for (std::size_t first = 0; first < m_count; ++first) {
        for (std::size_t second = first + 1; second < m_count; ++second) {
            Shot& a = m_shots[first];
            Shot& b = m_shots[second];
            const bool apart = (a.bubble->position - b.bubble->position).lengthSquared() > width * width;
            // The exchange stores the new flag before anything is skipped. Only a pair that was
            // apart and no longer is bounces, so two shots that stay close do not flip back and
            // forth in each step.
            if (!std::exchange(a.apart[second], apart) || apart || !a.isAirborne() || !b.isAirborne())
                continue;
            for (Shot* shot : {&a, &b}) {
                // A homing shot keeps its course. For a flying one, `step` aims along the mirrored
                // velocity.
                if (shot->stage == Stage::Flying) {
                    shot->bubble->velocity.x = -shot->bubble->velocity.x;
                    bounced = true;
                }
            }
        }
    }
    return bounced;
}

} // namespace tessarine::viewer::bubbles
