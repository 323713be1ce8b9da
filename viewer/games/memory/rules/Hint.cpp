/*
 * Plays one hint. The constructor chooses the cards, and advance then moves through the phases by
 * at most one step a call, until it reports that the shown cards have closed or that they solve
 * the group.
 */
#include "viewer/games/memory/rules/Hint.h"

#include "viewer/games/common/RandomPicks.h"

#include <algorithm>

namespace tessarine::viewer::memo {

Hint::Hint(HintKind kind, std::vector<Card>& cards, CardList opened, int groupSize, CardAnimator& animator,
           Random& random)
    : m_animator(animator), m_shown(std::move(opened)) {
    CardList closed = cardsWhere(cards, std::mem_fn(&Card::isClosed));
    if (kind == HintKind::ShowAll) {
        for (Card* card : closed)
            show(*card);
        return;
    }
    // Fake cards are shown by ShowAll but are no candidates for a group.
    std::erase_if(closed, [](const Card* card) { return card->fake; });
    if (m_shown.empty() && !closed.empty()) {
        show(*pickRandom(closed, random));
        m_phase = Phase::FirstCard;
    }
    // The difference is signed and held at 0, so more opened cards than the group needs cannot
    // wrap around. A group of 3 with one card open lacks 2.
    const auto missing = static_cast<std::size_t>(std::max<std::ptrdiff_t>(groupSize - std::ssize(m_shown), 0));
    // If no card is shown, `closed` is empty too, so back() is not reached on an empty list.
    std::erase_if(closed, [this](const Card* card) { return !card->pairsWith(*m_shown.back()); });
    // This is judged before the resize below; with too few partners the hint shows what there is
    // and closes again.
    m_solves = kind == HintKind::SolvePair && closed.size() >= missing;
    closed.resize(std::min(closed.size(), missing));
    m_partners = std::move(closed);
    if (m_phase == Phase::Opening)
        showPartners();
}

void Hint::showPartners() {
    for (Card* card : std::exchange(m_partners, {}))
        show(*card);
}

void Hint::show(Card& card) {
    m_animator.open(card, Card::Motion::Rest);
    m_shown.push_back(&card);
}

void Hint::enter(Phase phase) {
    m_phase = phase;
    m_phaseTime = 0;
}

Hint::Outcome Hint::advance(float dt, const MemoSettings& settings) {
    m_phaseTime += dt;
    // This is read before partners are shown below, so a new Opening phase is judged on the next
    // call, with them included.
    const bool allOpen = m_animator.advanceOpening(dt, settings.hintTimes);
    if (m_phase == Phase::FirstCard && m_phaseTime >= settings.hintDelay) {
        showPartners();
        enter(Phase::Opening);
    } else if (m_phase == Phase::Opening && allOpen) {
        enter(Phase::Shown);
    } else if (m_phase == Phase::Shown && m_phaseTime >= settings.hintShowTime) {
        if (m_solves)
            return Outcome::Solved;
        for (Card* card : m_shown)
            m_animator.close(*card, Card::Motion::Rest);
        enter(Phase::Closing);
    } else if (m_phase == Phase::Closing && m_animator.advanceClosing(dt, settings.hintTimes)) {
        return Outcome::Closed;
    }
    return Outcome::Running;
}

} // namespace tessarine::viewer::memo
