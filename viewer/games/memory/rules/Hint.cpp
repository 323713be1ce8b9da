#include "viewer/games/memory/rules/Hint.h"

#include "viewer/games/common/RandomPicks.h"

#include <algorithm>

namespace tessarine::viewer::memo {

Hint::Hint(HintKind kind, std::vector<Card>& cards, CardList opened, CardAnimator& animator, Random& random)
    : m_animator(animator), m_shown(std::move(opened)) {
    CardList closed = cardsWhere(cards, std::mem_fn(&Card::isClosed));
    if (kind == HintKind::ShowAll) {
        for (Card* card : closed)
            show(*card);
        return;
    }
    std::erase_if(closed, [](const Card* card) { return card->fake; });
    if (m_shown.empty() && !closed.empty()) {
        show(*pickRandom(closed, random));
        m_phase = Phase::FirstCard;
    }
    const auto partner = std::ranges::find_if(
        closed, [this](const Card* card) { return m_shown.back()->hasPartner() && card->pairsWith(*m_shown.back()); });
    m_partner = partner != closed.end() ? *partner : nullptr;
    m_solves = m_partner && kind == HintKind::SolvePair;
    if (m_partner && m_phase == Phase::Opening)
        show(*m_partner);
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
    const bool allOpen = m_animator.advanceOpening(dt, settings.hintTimes);
    if (m_phase == Phase::FirstCard && m_phaseTime >= settings.hintDelay) {
        if (m_partner)
            show(*m_partner);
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
