/*
 * Keeps the time, score, chain and fever of a round and turns ticks and taps into changes of the
 * field. advance() and tap() gather what happens in m_outcome, to which the methods they call add,
 * and hand it over emptied for the next call. A pop can start a fever, which adds bubbles in the
 * middle of a tap. So until the erase near its end, a tap just marks or appends bubbles, and
 * indexes stay valid.
 */
#include "viewer/games/tapthebubble/BubbleRules.h"

#include <algorithm>

namespace tessarine::viewer::tapbubble {

using enum Outcome::Event;

void BubbleRules::restartGame() {
    m_round = {.timeLeft = static_cast<double>(m_settings.gameTime),
               .meterWait = static_cast<float>(m_settings.feverWait)};
    field.reset();
    fill(BubbleField::Place::Inside);
}

void BubbleRules::clearGame() {
    m_round.timeLeft = 0;
    m_round.score = 0;
    m_round.feverLeft.reset();
    field.bubbles.clear();
}

std::size_t BubbleRules::wantedBubbles() const {
    return static_cast<std::size_t>(m_round.feverLeft ? m_settings.feverAmount : m_settings.amount);
}

void BubbleRules::fill(BubbleField::Place place) {
    // A fever that starts during a tap still counts the bubble being popped, since addScore() runs
    // before it is marked. Its replacement comes later, from tap() or from the refill after a
    // blast.
    while (field.bubbles.size() - m_popped < wantedBubbles())
        field.spawnBubble(place);
}

Outcome BubbleRules::advance(float dt) {
    m_round.timeLeft = std::max(m_round.timeLeft - dt, 0.0);
    // A running fever holds off the end, and a bonus popped in it can still add time to a clock at
    // 0. The fever is advanced after this test, so TimeOver follows one tick after FeverEnded at
    // the earliest.
    if (m_round.timeLeft == 0 && !m_round.feverLeft)
        m_outcome.events.push_back(TimeOver);
    field.advance(dt);
    if (m_round.refillWait && (*m_round.refillWait -= dt) <= 0) {
        m_round.refillWait.reset();
        fill(BubbleField::Place::Inside);
    }
    if (m_settings.hasFever)
        advanceFever(dt);
    return std::exchange(m_outcome, {});
}

void BubbleRules::advanceFever(float dt) {
    if (m_round.feverLeft) {
        if ((*m_round.feverLeft -= dt) <= 0)
            endFever();
        return;
    }
    m_round.meterWait = std::max(m_round.meterWait - dt, 0.0F);
    if (m_round.meterWait == 0)
        m_round.meter =
            std::max(m_round.meter - static_cast<double>(dt) * m_settings.feverDrain / kMillisecondsPerSecond, 0.0);
}

void BubbleRules::startFever() {
    m_round.feverLeft = static_cast<float>(m_settings.feverTime);
    fill(BubbleField::Place::AtEdge);
    m_outcome.events.push_back(FeverStarted);
}

void BubbleRules::endFever() {
    m_round.feverLeft.reset();
    m_round.meter = 0;
    // Drops the newest bubbles, which lie on top. The minimum keeps resize() from growing the list
    // with bubbles that have no type. feverLeft has to be gone before wantedBubbles() is asked.
    field.bubbles.resize(std::min(field.bubbles.size(), wantedBubbles()));
    m_outcome.events.push_back(FeverEnded);
}

Outcome BubbleRules::tap(GVec2f point) {
    const std::optional<std::size_t> index = field.bubbleAt(point);
    if (!index) {
        miss();
        return {};
    }
    const Bubble tapped = field.bubbles[*index];
    m_round.meterWait = static_cast<float>(m_settings.feverWait);
    // Before the pop, so that this tap is scored with its own multiplier.
    extendChain(tapped.type);
    popBubble(*index, 1);
    std::erase_if(field.bubbles, [](const Bubble& bubble) { return bubble.popped; });
    m_popped = 0;

    if (!tapped.isBomb() && field.bubbles.size() < wantedBubbles())
        field.spawnBubble();
    // The bonus comes on top of the amount: with 10 wanted the field holds 11, and a hit that
    // leaves 10 is not replaced.
    if (++m_round.popsSinceBonus >= m_settings.bonusFrequency) {
        m_round.popsSinceBonus = 0;
        if (!field.spawnBonus())
            m_outcome.events.push_back(SizeTagMissing);
    }
    return std::exchange(m_outcome, {});
}

void BubbleRules::miss() {
    m_round.lastTapped = nullptr;
    m_round.multiplier = 0;
    m_round.score = std::max(m_round.score - m_settings.penaltyScore, 0);
    m_round.timeLeft = std::max(m_round.timeLeft - m_settings.penaltyTime, 0.0);
}

void BubbleRules::extendChain(const BubbleType* type) {
    // With a chainStart of 3 and a chainStep of 2, equal types in a row give 1, 2, 3, 5, 7.
    const double step = m_round.multiplier < m_settings.chainStart ? 1 : m_settings.chainStep;
    m_round.multiplier = std::exchange(m_round.lastTapped, type) == type ? truncateToInt(m_round.multiplier + step) : 1;
}

void BubbleRules::popBubble(std::size_t index, float factor) {
    // A copy, since a fever that starts meanwhile adds bubbles.
    const Bubble bubble = field.bubbles[index];
    if (bubble.isBomb())
        blast(bubble);
    if (bubble.bonus)
        m_round.timeLeft += bubble.bonus->timeChange;
    addScore(bubble, factor);
    field.bubbles[index].popped = true;
    ++m_popped;
}

void BubbleRules::blast(const Bubble& bomb) {
    m_outcome.blast = bomb.position;
    int blasted = 0;
    // The size is read anew each time, because a fever started by one of these pops appends
    // bubbles, which can then be hit too. Bombs are passed over, so a blast sets off no other and
    // leaves its own bomb to popBubble().
    for (std::size_t i = 0; i < field.bubbles.size() && blasted <= bomb.bonus->blastCount; ++i) {
        const float distance = (field.bubbles[i].position - bomb.position).length();
        if (!field.bubbles[i].isBomb() && distance < static_cast<float>(bomb.bonus->blastRadius)) {
            popBubble(i, bomb.bonus->blastFactor);
            ++blasted;
        }
    }
    m_round.refillWait = static_cast<float>(bomb.bonus->refillWait);
}

void BubbleRules::addScore(const Bubble& bubble, float factor) {
    // 15 points at a multiplier of 3 and a factor of 1.5 make 67.5, cut to 67; a feverFactor of 2
    // then gives 134.
    float points = std::trunc(static_cast<float>(bubble.size->score) * static_cast<float>(m_round.multiplier) * factor);
    if (m_round.feverLeft)
        points *= m_settings.feverFactor;
    m_round.score = truncateToInt(static_cast<double>(points) + m_round.score);
    if (m_settings.hasFever && !m_round.feverLeft) {
        m_round.meter = std::min<double>(m_round.meter + points, m_settings.feverScore);
        // Equality is exact, as the minimum has just cut the meter to this value. The pop that
        // fills it is scored without the fever factor.
        if (m_round.meter == m_settings.feverScore)
            startFever();
    }
    if (m_settings.targetScore > 0 && m_round.score >= m_settings.targetScore &&
        !std::exchange(m_round.targetReached, true))
        m_outcome.events.push_back(TargetReached);
    m_outcome.pops.push_back({bubble.position, bubble.size->score, m_round.multiplier});
}

} // namespace tessarine::viewer::tapbubble
