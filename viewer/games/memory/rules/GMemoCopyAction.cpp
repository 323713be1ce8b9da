/*
 * Plays rounds in which a pattern is shown and its cards must then be touched from memory.
 * beginIteration() deals a new board, advancePattern() plays the showing where the terms ask for
 * one, and onTouchCell() judges touches in Phase::Play. A pause follows, after which timer()
 * starts another round or ends the game. An owner marks a target, and found marks a card that has
 * been touched, right or wrong.
 */
#include "viewer/games/memory/rules/GMemoCopyAction.h"

#include "viewer/games/memory/rules/Deal.h"

#include <algorithm>

namespace tessarine::viewer::memo {
namespace {

/// The cards of the pattern are those of the one player.
bool isTarget(const Card& card) {
    return card.owner.has_value();
}

void show(Card& card, GMemoCopyAction::Face face) {
    card.image = face.image;
    card.frame = face.frame;
}

} // namespace

void GMemoCopyAction::start() {
    m_iteration = 0;
    beginIteration();
}

void GMemoCopyAction::enter(Phase phase) {
    m_phase = phase;
    m_phaseTime = 0;
    // Giving both kinds the same face hides which cards are targets.
    if (phase == Phase::Play)
        showAll(m_terms.picture, m_terms.picture);
}

void GMemoCopyAction::showAll(Face targets, Face others) {
    for (Card& card : m_cards)
        show(card, isTarget(card) ? targets : others);
}

void GMemoCopyAction::beginIteration() {
    const std::vector<int>& counts = m_terms.targets;
    // Rounds beyond the list repeat its last entry: with 3, 4 and 5 targets, the fifth round has
    // 5.
    const int targets = counts.empty() ? 1 : counts[std::min<std::size_t>(m_iteration, counts.size() - 1)];
    m_cards.assign(m_places.size(), {.openness = 1});
    for (int i = 0; i < std::min<std::ptrdiff_t>(targets, std::ssize(m_cards)); ++i)
        m_cards[i].owner = 0;
    shuffleOnto(m_cards, m_places, m_random);
    enter(m_terms.showsPattern ? Phase::Pattern : Phase::Play);
}

void GMemoCopyAction::timer(float dt) {
    m_phaseTime += dt;
    if (m_phase == Phase::Pattern)
        return advancePattern();
    if (m_phase != Phase::Pause || m_phaseTime < m_terms.pause)
        return;
    // With three iterations, the first two pauses lead to another round and the third ends the
    // game.
    if (++m_iteration < m_terms.iterations)
        return beginIteration();
    enter(Phase::Waiting);
    m_listener.onOver(true);
}

void GMemoCopyAction::advancePattern() {
    struct Step {
        /// As a part of the whole time.
        float end;
        Face targets;
        Face others;
    };
    const Step steps[] = {
        {0.1F, {}, {}}, {0.4F, m_terms.background, m_terms.picture},    {0.7F, m_terms.picture, m_terms.picture},
        {0.8F, {}, {}}, {0.9F, m_terms.background, m_terms.background}, {1, {}, {}}};
    for (const Step& step : steps) {
        // With a pattern time of 2000, targets differ from the others only from 200 to 800.
        if (m_phaseTime < step.end * m_terms.patternTime)
            return showAll(step.targets, step.others);
    }
    enter(Phase::Play);
}

void GMemoCopyAction::onTouchCell(Card& card) {
    // Marks the card in the same step, so a second touch on it has no effect.
    if (m_phase != Phase::Play || std::exchange(card.found, true))
        return;
    show(card, isTarget(card) ? m_terms.correct : m_terms.wrong);
    // One wrong card ends the round, as does the last target. Either way it counts as played, and
    // the game still ends with onOver(true).
    if (!isTarget(card) ||
        std::ranges::none_of(m_cards, [](const Card& each) { return isTarget(each) && !each.found; }))
        enter(Phase::Pause);
}

} // namespace tessarine::viewer::memo
