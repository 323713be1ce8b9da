/*
 * Decides what a landed shot does to the field. `resolve` tries the outcomes in a fixed order:
 * traps first, then the blast of a mine or colour bomb, or, for other bubbles, machines and at
 * last the search for a group. It changes the field, starts animations and adds to the shared
 * `ShotResult`, from which the game later tells hits from misses.
 */
#include "viewer/games/bubbles/scene/LandingResolver.h"

#include "viewer/games/bubbles/rules/TimedLog.h"
#include "viewer/games/bubbles/scene/Scenery.h"
#include "viewer/games/bubbles/scene/SpecialBubbles.h"

namespace tessarine::viewer::bubbles {

// Mines and colour bombs pass predators by; other shots meet them in the second generation.
void LandingResolver::resolve(const Landing& landing, EBomb bomb, int mineRadius) {
    const Cell cell = landing.cell;
    if (bomb == EBomb::Mine || bomb == EBomb::Color) {
        m_scenery.play(bomb == EBomb::Mine ? "sndbmbmineex" : "sndbmbcolorex");
        if (meetTraps(cell, false))
            m_result.intercepted = true;
        else
            detonate(landing, bomb, mineRadius);
    } else if (meetTraps(cell, m_field.isSecond())) {
        m_result.intercepted = m_result.swallowed = true;
    } else {
        // Cleared before matching, so what stays in the cell is a plain bubble.
        m_field.at(cell).bomb = EBomb::None;
        if (m_field.isSecond() && meetMachines(cell))
            m_result.intercepted = true;
        else
            match(landing, bomb == EBomb::Rainbow);
    }
}

bool LandingResolver::meetTraps(Cell cell, bool withPredators) {
    // The order is a priority: the first kind found takes the shot and the rest are not asked.
    for (const BSFunc kind : {BSFunc::Predator, BSFunc::Hole, BSFunc::Thorn}) {
        const Neighbours found = m_field.neighboursOfKind(cell, kind);
        if (found.size() == 0 || (kind == BSFunc::Predator && !withPredators))
            continue;
        if (kind == BSFunc::Thorn)
            m_animations.start<GBSAnimThorn>(cell);
        else
            m_animations.start<GBSAnimHole>(cell, *found.begin());
        return true;
    }
    return false;
}

bool LandingResolver::meetMachines(Cell cell) {
    const Neighbours gears = m_field.neighboursOfKind(cell, BSFunc::Gear);
    // Each neighbouring gear turns, but of several lightnings just the first strikes.
    for (const Cell gear : gears)
        m_animations.start<GBS2AnimGear>(cell, gear);
    if (gears.size() > 0)
        return m_result.movedGears = true;
    const Neighbours lightnings = m_field.neighboursOfKind(cell, BSFunc::Lightning);
    if (lightnings.size() > 0)
        m_animations.start<GBS2AnimLightning>(*lightnings.begin());
    return lightnings.size() > 0;
}

// Five removed bubbles add 5 and one group; an empty removal adds neither.
void LandingResolver::count(int removed) {
    m_result.removed += removed;
    m_result.groups += removed > 0;
}

// At most one animation starts, and snowflakes go before ghosts.
bool LandingResolver::freeWoken() {
    for (const BSFunc kind : {BSFunc::Snowflake, BSFunc::Ghost}) {
        if ((kind == BSFunc::Snowflake || m_field.isSecond()) && !GBSAnimSnowflake::woken(m_field, kind).empty()) {
            m_animations.start<GBSAnimSnowflake>(kind);
            return true;
        }
    }
    return false;
}

void LandingResolver::detonate(const Landing& landing, EBomb bomb, int mineRadius) {
    const GVec2f centre = m_field.mesh().node(landing.cell).rest;
    if (bomb == EBomb::Mine) {
        m_scenery.playAt("bomb1effect", centre);
        count(m_board.removals.explode(landing.cell, mineRadius));
    } else {
        // The colour is that of the gun's next bubble.
        count(m_board.removals.removeColorAround(landing.cell, m_board.gun.next.color));
    }
    if (!GBSAnimSnowflake::woken(m_field, BSFunc::Snowflake).empty())
        m_animations.start<GBSAnimSnowflake>(BSFunc::Snowflake);
    else if (landing.hitNail)
        m_scenery.playAt("efbombnail", centre);
}

void LandingResolver::match(const Landing& landing, bool rainbow) {
    const TimedLog timed(m_field.isSecond() ? "GBS2Field::RemoveCalc" : nullptr);
    const Cell cell = landing.cell;
    // The colour must be set before the search, which starts from this cell.
    if (rainbow)
        m_field.at(cell).color = m_board.removals.bestColor(cell);
    int removed = m_board.removals.removeMatch(cell);
    m_result.matched |= removed > 0;
    if (removed == 0) {
        if (rainbow)
            settleRainbow(cell);
        m_field.clearMarks();
        // Snowflakes beside a shot without a group count as removed, so two of them give 2 and one
        // group and the shot is no miss. `matched` stays false.
        for (const Cell snowflake : m_field.neighboursOfKind(cell, BSFunc::Snowflake)) {
            m_field.at(snowflake).delay = 1;
            ++removed;
        }
    }
    count(removed);
    m_result.missed |= removed == 0;
    if (!freeWoken() && landing.hitNail)
        m_scenery.playAt("effbubnail", m_field.mesh().node(cell).rest);
}

// The first playable neighbour gives its colour. With none, the cell is emptied and the bomb
// offered to the gun again.
void LandingResolver::settleRainbow(Cell cell) {
    for (const Cell each : m_field.geometry().around(cell)) {
        if (isPlayable(m_field.at(each))) {
            m_field.at(cell).color = m_field.at(each).color;
            return;
        }
    }
    m_field.clear(cell);
    m_scenery.fire(m_board.gun.give(EBomb::Rainbow) ? "bombrainbowsucst" : "bombrainbowfailst");
}

} // namespace tessarine::viewer::bubbles
