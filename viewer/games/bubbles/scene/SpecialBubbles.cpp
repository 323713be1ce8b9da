/*
 * Runs the moves of the special bubbles, from a hole that swallows a shot to lightning that clears
 * a row. Each animation picks its cells, and often starts its sounds and effects, when it is
 * built. Those that take time are then stepped through `advance`, which gives false once they are
 * done. They change bubbles in the field by state or kind and leave the removal of the burst ones
 * to others.
 */
#include "viewer/games/bubbles/scene/SpecialBubbles.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/games/bubbles/scene/Scenery.h"
#include "viewer/games/bubbles/scene/ShooterSettings.h"

namespace tessarine::viewer::bubbles {
namespace {

using State = GBSBubble::State;

void burstAtOnce(GBSBubble& bubble) {
    bubble.setState(State::Bursting);
    bubble.notify = true;
}

} // namespace

bool isPlayable(const GBSBubble& bubble) {
    // The bound on the colour matters as well as the kind, since some special bubbles are told by
    // a colour outside the set.
    return bubble.color >= 1 && bubble.color <= ColorSet::kHighest &&
           (bubble.kind == BSFunc::Plain || bubble.kind == BSFunc::Joker);
}

bool isBurnable(const GBSBubble& bubble) {
    return isPlayable(bubble) || bubble.kind == BSFunc::Predator || bubble.isGhost();
}

// The shot is lifted out of the field and moved as the animation's own bubble. `m_from` copies its
// starting point, so it must be declared after `m_bubble`.
GBSAnimHole::GBSAnimHole(Stage stage, Cell shot, Cell eater)
    : GBSAnim(stage, stage.field.at(eater).kind == BSFunc::Hole ? "fparhole" : "fparpredator"), m_eater(eater),
      m_kind(m_field.at(eater).kind), m_bubble(lift(shot)), m_from(m_bubble.position), m_jaws(clipOf("cl")) {
    playSound(m_kind);
}

const GClip* GBSAnimHole::pictureOf(const GBSBubble& bubble) const {
    // The eater's bubble is recognised by its address, so only the one in that cell gets the jaws,
    // and not another of its kind.
    return &bubble == &m_field.at(m_eater) && m_jaws.hasImage() ? &m_jaws : nullptr;
}

float GBSAnimHole::progress(const char* key) const {
    // A duration of 0 counts as finished, which also avoids a division by zero. At 100 of 400 ms
    // the result is 0.25.
    return m_time >= duration(key) ? 1 : static_cast<float>(m_time) / static_cast<float>(duration(key));
}

// Runs in two stages, travel and sinking, and `m_sinking` tells which. The bubble shrinks from 1
// to 0 in the second, and reaching 0 ends the animation.
bool GBSAnimHole::advance() {
    m_jaws.timer(kStepMs);
    if (m_sinking) {
        m_bubble.zoom = 1 - progress("tda");
        return m_bubble.zoom > 0;
    }
    // Aims at where the eater is now, so the shot still arrives if that bubble moves meanwhile.
    m_bubble.position = m_from + (m_field.at(m_eater).position - m_from) * progress("tmv");
    if (progress("tmv") < 1) {
        logMessage("\nHOLE BUB %.2f, %2f, color = %d, state = %d", m_bubble.position.x, m_bubble.position.y,
                   m_bubble.color, static_cast<int>(m_bubble.state));
        return true;
    }
    flushLog();
    // An effect that outlasts the sinking is given its whole time again, and that of the sinking too.
    const int life = duration("tlf");
    // With `tda` at 300, a `tlf` of 200 stays 200, while one of 500 becomes 500 + 2 * 300 = 1100.
    startEffect(m_kind, m_eater, life <= duration("tda") ? life : life + 2 * duration("tda"));
    m_sinking = true;
    // The sinking is timed from here. Without this, the time of the travel would count towards it
    // and the bubble would jump in size.
    m_time = 0;
    return true;
}

GBSAnimThorn::GBSAnimThorn(Stage stage, Cell shot) : GBSAnim(stage, "fparthorn") {
    m_field.at(shot).wait(State::WaitToPop, 1);
    playSound(BSFunc::Thorn);
    startEffect(BSFunc::Thorn, shot);
}

GBSAnimSnowflake::GBSAnimSnowflake(Stage stage, BSFunc kind)
    : GBSAnim(stage, kind == BSFunc::Snowflake ? "fparsnowflake" : "fparghost"), m_kind(kind),
      m_cells(woken(m_field, kind)) {}

std::vector<Cell> GBSAnimSnowflake::woken(const GBSField& field, BSFunc kind) {
    return field.collect([kind](const GBSBubble& bubble) {
        // A ghost is looked for in all its forms, so that one over a joker wakes too. The list is
        // taken once, and a bubble whose delay begins later is not in it.
        return bubble.delay > 0 && (kind == BSFunc::Ghost ? bubble.isGhost() : bubble.kind == kind);
    });
}

bool GBSAnimSnowflake::advance() {
    std::erase_if(m_cells, [this](Cell cell) {
        GBSBubble& bubble = m_field.at(cell);
        // A delay of 3 ends on the third step. The cell then leaves the list, and the animation
        // lasts until the longest delay has run out.
        if (--bubble.delay > 0)
            return false;
        bubble.delay = 0;
        bubble.kind = bubble.kind == BSFunc::JokerGhost ? BSFunc::Joker : BSFunc::Plain;
        playSound(m_kind);
        startEffect(m_kind, cell);
        return true;
    });
    return !m_cells.empty();
}

// All victims are chosen before any is changed, so the result of one pest cannot open or close the
// way for another. Two pests may choose the same one.
GBSAnimPest::GBSAnimPest(Stage stage) : GBSAnim(stage, "fparpest"), m_searched(m_field.cells().size()) {
    for (const Cell pest : pests(m_field)) {
        if (const std::optional<Cell> victim = findVictim(pest))
            m_victims.push_back(*victim);
        if (!m_field.isSecond())
            m_scenery.spawn(number("ef", kNoId), m_field.mesh().node(pest).rest, duration("tlf"));
    }
    for (const Cell victim : m_victims)
        startEffect(BSFunc::Pest, victim);
}

std::vector<Cell> GBSAnimPest::pests(const GBSField& field) {
    return field.collect([](const GBSBubble& bubble) { return bubble.color != 0 && bubble.kind == BSFunc::Pest; });
}

std::optional<Cell> GBSAnimPest::findVictim(Cell pest) {
    std::vector<Cell> reached{pest};
    // A breadth-first search that uses `reached` as its queue, so the nearest plain bubble is
    // found first. Snowflakes are the only bubbles it passes through. The loop goes by index
    // because the vector grows as it runs.
    for (std::size_t next = 0; next < reached.size(); ++next) {
        for (const Cell cell : m_field.geometry().spreadFrom(reached[next])) {
            const GBSBubble& bubble = m_field.at(cell);
            if (bubble.color > 0 && bubble.kind == BSFunc::Plain)
                return cell;
            if (const int index = m_field.geometry().indexOf(cell);
                bubble.kind == BSFunc::Snowflake && !m_searched[index]) {
                // The marks are shared by all pests, so a snowflake that one has passed through is
                // closed to those after it.
                m_searched[index] = true;
                reached.push_back(cell);
            }
        }
    }
    return std::nullopt;
}

bool GBSAnimPest::advance() {
    if (m_time < duration("tsk"))
        return true;
    for (const Cell victim : m_victims) {
        // The victim may have left the field during the wait, and an empty cell must not become a
        // snowflake.
        if (m_field.at(victim).color > 0)
            m_field.at(victim).kind = BSFunc::Snowflake;
    }
    return false;
}

// The gear rolls away from the shot. In another row, a gear at column 5 of an unshifted row
// touches columns 4 and 5, so a shot at 5 is on its right and sends it left. In a shifted row it
// touches 5 and 6, and there 6 sends it left.
GBS2AnimGear::GBS2AnimGear(Stage stage, Cell shot, Cell gear)
    : GBSAnim(stage, "fpargear"), m_cell(gear),
      m_rollsLeft(shot.row == gear.row || gear.isShifted() ? shot.column > gear.column : shot.column == gear.column),
      m_bubble(lift(gear)), m_rolling(clipOf(m_rollsLeft ? "clpl" : "clpr")) {
    m_field.clearMarks();
    playSound(BSFunc::Gear);
}

const GClip* GBS2AnimGear::pictureOf(const GBSBubble& bubble) const {
    return &bubble == &m_bubble && m_rolling.hasImage() ? &m_rolling : nullptr;
}

bool GBS2AnimGear::advance() {
    constexpr float kSlowest = 1;
    const float speed = readFloat(blockOf(m_scenery.game().params(), "fpargear"), "vel", 0, 0, kFurthest);
    // Without a usable speed the gear would never reach a wall, so the animation ends here.
    if (speed < kSlowest)
        return false;
    m_rolling.timer(kStepMs);
    const Geometry& geometry = m_field.geometry();
    const int direction = m_rollsLeft ? -1 : 1;
    float& x = m_bubble.position.x;
    x += static_cast<float>(direction * kStepMs) * speed / kMillisecondsPerSecond;
    // A fast gear passes several cells in a step.
    while ((geometry.cellAt(m_cell.row, x).column - m_cell.column) * direction > 0) {
        // Goes column by column, so none is skipped: from 5 to 8 it visits 6, 7 and 8. Multiplying
        // by the direction lets one test serve both ways.
        m_cell.column += direction;
        if (GBSBubble& bubble = m_field.at(m_cell); !bubble.isEmpty() && bubble.delay == 0)
            burstAtOnce(bubble);
    }
    return m_rollsLeft ? x > geometry.leftWall() : x < geometry.rightWall();
}

GBS2AnimLightning::GBS2AnimLightning(Stage stage, Cell lightning) : GBSAnim(stage, "fparlightning") {
    const int columns = m_field.geometry().columns;
    for (Cell cell{lightning.row, 0}; cell.column < columns; ++cell.column) {
        const bool atEnd = cell.column == 0 || cell.column == columns - 1;
        // The lightning's own cell takes precedence over the ends. In a row of ten with the
        // lightning at column 0, that cell gets `effc`, column 9 `effb` and the rest `effi`.
        m_scenery.spawn(number(cell == lightning ? "effc" : (atEnd ? "effb" : "effi"), kNoId),
                        m_field.mesh().node(cell).rest, static_cast<int>(TempObjects::kUsualLifeMs));
        GBSBubble& bubble = m_field.at(cell);
        if (isBurnable(bubble) || bubble.color == kColorY || bubble.kind == BSFunc::Lightning)
            burstAtOnce(bubble);
    }
    m_scenery.game().engine().playSound(number("snd", kNoId));
}

} // namespace tessarine::viewer::bubbles
