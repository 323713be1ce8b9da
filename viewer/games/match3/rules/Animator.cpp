/*
 * Moves a board's tokens through their animations by changing them in place. A step returns true
 * as long as it has to be called again. Spinning takes the time since its start, whereas the other
 * steps take the length of the tick and add it to the token's own clock.
 */
#include "viewer/games/match3/rules/Animator.h"

#include "viewer/base/GData.h"

#include <algorithm>

namespace tessarine::viewer::match3 {
namespace {

constexpr float kSmallestScale = 0.2F;
constexpr float kLeastShrinking = 0.001F;
constexpr float kSpeedGainPerRow = 0.1F;

// Lands exactly on the target instead of passing it: from 0 to 10 by steps of 4 gives 4, 8, 10.
float stepToward(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

/// How far an animation has come; 1 for one that takes no time.
float share(float elapsed, float length) {
    return length > 0 ? elapsed / length : 1;
}

} // namespace

Timings Timings::read(const GData& params) {
    const Timings usual;
    return {.begin = params.getFloat("tmBeg"),
            .slide = params.getFloat("tmMov", usual.slide),
            .spin = params.getFloat("tmRot", usual.spin),
            .shrink = params.getFloat("tmDel", usual.shrink),
            .births = params.getFloat("tmBorn", 1) > 0};
}

// The share applies to the angle still to go, not to the full turn: at 100 of 1000 ms a tenth of
// the rest is added. The end sets 0, which looks the same as a full turn.
bool Animator::spin(const Chain& chain, float elapsed) {
    const float done = share(elapsed, timings.spin);
    bool running = false;
    for (const int cell : chain) {
        float& angle = m_board.token(cell).angle;
        const float turn = done * (kFullTurn - angle);
        const bool turns = std::abs(turn) > 1 && done < 1;
        angle = turns ? angle + turn : 0;
        running |= turns;
    }
    return running;
}

// A token that has fallen 3 cells moves 4 times as fast in the one mode. In the other, a home 5
// cell heights down gives 1.5.
float Animator::fallFactor(const Cell& cell) const {
    if (m_board.variant.speedByFallCount)
        return static_cast<float>(cell.token.fallCount + 1);
    return 1 + kSpeedGainPerRow * cell.home.y / m_board.grid.cellSize().y;
}

bool Animator::slide(Cell& cell, float dt) {
    Token& token = cell.token;
    const float cells = share(dt, timings.slide);
    const GVec2f way = cell.home - token.position;
    const float factor = way.y > 0 ? fallFactor(cell) : 1;
    const GVec2f step{m_board.grid.cellSize().x * cells, m_board.grid.cellSize().y * cells * factor};
    const float tolerance = m_board.variant.tolerance;
    token.clock += dt;
    // A tick of 20 ms with a slide time of 200 covers a tenth of a cell. Once both axes are within
    // a step or the tolerance, or the tick lasts a whole slide, the token snaps home.
    if (token.exists() && cells < 1 &&
        (std::abs(way.x) > std::max(step.x, tolerance) || std::abs(way.y) > std::max(step.y, tolerance))) {
        token.position = {stepToward(token.position.x, cell.home.x, step.x),
                          stepToward(token.position.y, cell.home.y, step.y)};
        return true;
    }
    token.position = cell.home;
    // The board counts as unsettled until falling is cleared. As born goes too, the birth step
    // passes over a token that has landed here.
    token.falling = token.born = false;
    return false;
}

bool Animator::slide(float dt) {
    bool running = false;
    for (Cell& cell : m_board.grid)
        running |= slide(cell, dt);
    return running;
}

bool Animator::shrink(float dt) {
    bool running = false;
    for (Cell& cell : m_board.grid) {
        Token& token = cell.token;
        // Taken back for every cell, so that a flip does not outlast the token that was shrinking
        // there.
        const bool flips = std::exchange(cell.flip, kNoFlip) >= 0 && m_board.rules.wearsLayers;
        if (!token.removing)
            continue;
        token.clock += dt;
        const float done = share(token.clock, timings.shrink);
        // At scale 1 and 50 of 500 ms the change is -0.8 * 0.1, which leaves 0.92 and a flip of
        // 0.08.
        const float change = (kSmallestScale - token.scale) * done;
        if (std::abs(change) > kLeastShrinking && done < 1) {
            token.scale += change;
            cell.flip = flips ? 1 - token.scale : kNoFlip;
            running = true;
        } else {
            token.vanish();
        }
    }
    return running;
}

bool Animator::bear(float dt) {
    const float top = m_board.grid.spawnLine();
    bool running = false;
    for (Cell& cell : m_board.grid) {
        Token& token = cell.token;
        if (!token.born)
            continue;
        token.clock += dt;
        // Without births the length is 0, so the share is 1 and the token is home on the first
        // tick.
        const float done = share(token.clock, timings.births ? timings.shrink : 0);
        if (done < 1) {
            token.position.y = top + done * (cell.home.y - top);
            running = true;
        } else {
            token.position.y = cell.home.y;
            token.born = token.falling = false;
            token.clock = 0;
        }
    }
    return running;
}

} // namespace tessarine::viewer::match3
