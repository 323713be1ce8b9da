/*
 * Turns hits, combos and the remains of a battle into points. Each award raises a running total
 * and the play's score together, so the two stay in step. Bubble and combo totals live in the game
 * record, while the battle's two live here until save() writes all four.
 */
#include "viewer/games/bubbles/first/Scoring.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer::bubbles {

void Scoring::reset() {
    m_moves = m_time = 0;
}

bool Scoring::multipliesByNumber() const {
    return m_play.board.field.rules.topNumber > 0 && m_game.getParamBool("multColor");
}

void Scoring::award(int& total, std::int64_t points) {
    // A score that counts shots must not be mixed with points, so this one test covers every
    // award.
    if (m_play.board.record.countsShots() || points == 0)
        return;
    addTo(total, points);
    m_play.addScore(points);
}

void Scoring::addBubbles(int count) {
    if (m_play.board.record.countsShots())
        return;
    // Where numbers multiply, the count is already points, so "sckbub" must not multiply it again.
    const std::int64_t points = std::int64_t{count} * (multipliesByNumber() ? 1 : m_game.getParamInt("sckbub", 1));
    award(m_play.shotPoints, points);
    if (!multipliesByNumber())
        addTo(m_play.board.record.bubblePoints, points);
}

void Scoring::countCombo(bool hit) {
    GameRecord& record = m_play.board.record;
    // The first hit pays nothing. With "sckcmb" at 10, the second gives 20 and the third 30.
    record.combo = hit ? record.combo + 1 : 0;
    if (record.combo > 1)
        award(record.comboPoints, std::int64_t{record.combo} * m_game.getParamInt("sckcmb"));
}

void Scoring::addBattleBonus() {
    GObject* listener = m_play.battle.listener();
    const IBattle* battle = listener ? listener->as<IBattle>() : nullptr;
    if (!battle)
        return;
    // The winning shot has not been taken off the turns yet.
    const std::int64_t turns = std::max(battle->turnsLeft(), 1) - 1;
    // Part seconds are lost, and a negative time counts as 0.
    const std::int64_t seconds = std::max(battle->timeLeftMs(), 0) / kMillisecondsPerSecond;
    award(m_moves, turns * m_game.getParamInt("sckmov"));
    award(m_time, seconds * m_game.getParamInt("scktim"));
}

void Scoring::save() const {
    GOptions* options = m_game.engine().options();
    if (!options)
        return;
    const GameRecord& record = m_play.board.record;
    for (const auto& [key, total] : {std::pair{"scbub", record.bubblePoints},
                                     {"sccmb", record.comboPoints},
                                     {"scmov", m_moves},
                                     {"sctim", m_time}})
        options->setPlayerInt(formatText("bs%d.%s", m_game.id(), key), total);
}

} // namespace tessarine::viewer::bubbles
