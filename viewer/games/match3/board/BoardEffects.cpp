/*
 * Chooses the scene object whose copy is played for an effect on a cell, and spawns that copy. The
 * ids come from the board's parameters, but the look of a token overrides them. The last object
 * that was found is kept and stands in when a later id finds none.
 */
#include "viewer/games/match3/board/BoardEffects.h"

#include "viewer/games/match3/rules/Goals.h"

namespace tessarine::viewer::match3 {

void BoardEffects::read(const GData& params) {
    m_removals = IdList(params, "effect", "obj");
    m_cellChange = IdList(params, "effect_token", "obj").at(0);
    m_failure = IdList(params, "effect_token_fail", "obj").at(0);
    m_crossCentre = params.getValueInt("effectcross.center", kNoId);
    m_lineEnd = params.getValueInt("effectcross.edge", kNoId);
    m_lineMiddle = params.getValueInt("effectcross.obj", kNoId);
}

std::optional<int> BoardEffects::templateOf(const Effect& effect, const TokenLook* look) const {
    switch (effect.kind) {
    case Effect::Kind::Removal:
        return look ? look->removal : m_removals.at(effect.number);
    case Effect::Kind::CrossCentre:
        // The ids for crosses and lines are plain integers, so even kNoId makes a filled optional
        // here. Such an effect still reaches `spawn`, which falls back to the last template.
        return look ? look->crossCentre : m_crossCentre;
    case Effect::Kind::LineEnd:
        return look ? look->lineEnd : m_lineEnd;
    case Effect::Kind::LineMiddle:
        return look ? look->lineMiddle : m_lineMiddle;
    case Effect::Kind::Burst:
        // A burst without a look of its own is shown as the removal of a bomb.
        return look ? look->burst : m_removals.at(m_board.rules.bomb);
    case Effect::Kind::CellChange:
        break;
    }
    return m_cellChange;
}

void BoardEffects::show(const Effect& effect, const TokenLook* look) {
    if (const std::optional<int> id = templateOf(effect, look))
        spawn(*id, effect.cell, effect.angle);
}

void BoardEffects::showFailures() {
    // Without a failure id the loop ends before its first cell.
    for (int cell = 0; cell < m_board.grid.size() && m_failure; ++cell) {
        if (needsClearing(m_board.grid[cell], m_board.rules))
            spawn(*m_failure, cell, 0);
    }
}

void BoardEffects::spawn(int id, int cell, float angle) {
    if (GObject* found = m_owner.getObject(id))
        m_lastTemplate = found;
    // The place is the home of the cell, not the position of its token, which may still be moving.
    m_copies.spawnEffect(m_lastTemplate, m_owner, m_space.anchor(m_board.grid[cell].home), angle);
}

} // namespace tessarine::viewer::match3
