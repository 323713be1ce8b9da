/*
 * Runs a memory game in which a turn is one touched card, scored by who owns it. A touch opens the
 * card during Play; ticks then carry it through Opening to showTouched and, unless found cards
 * stay open, through Closing, until endTouch ends the game or goes on to the next attempt. m_phase
 * picks the animation that a tick advances and keeps out touches meanwhile.
 */
#include "viewer/games/memory/rules/GMemoFindOwnAction.h"

#include <algorithm>

namespace tessarine::viewer::memo {

GMemoFindOwnAction::GMemoFindOwnAction(std::vector<Card> cards, const MemoSettings& settings, Points points,
                                       MemoListener& listener)
    : TurnGame(std::move(cards), settings, listener), m_points(points), m_standings(settings.players.size()) {}

bool GMemoFindOwnAction::allFound() const {
    return std::ranges::all_of(m_cards, &Card::found);
}

void GMemoFindOwnAction::onTouchCell(Card& card) {
    if (m_phase != Phase::Play || isInPreview())
        return;
    if (card.found)
        return m_listener.onSound(Sound::MissClick);
    m_animator.open(card);
    m_opened.push_back(&card);
    // The card counts as found before its animation runs, so allFound in showTouched already
    // includes it.
    markOpenedFound();
    m_phase = Phase::Opening;
    m_listener.onSound(Sound::Click);
}

void GMemoFindOwnAction::advancePlay(float dt) {
    if (m_phase == Phase::Opening && m_animator.advanceOpening(dt, m_settings.turnTimes))
        showTouched();
    else if (m_phase == Phase::Closing && m_animator.advanceClosing(dt, m_settings.turnTimes))
        endTouch();
}

void GMemoFindOwnAction::showTouched() {
    reportFound();
    if (hasPlayers())
        score(*m_opened.front());
    m_listener.onSound(allFound() ? Sound::Win : Sound::Match);
    // This must come before endTouch, where nextAttempt passes the turn on once no moves are left.
    --m_moves;
    if (m_settings.foundCards == FoundCards::StayOpen)
        return endTouch();
    closeOpened();
    closeNeutralCardsAtEnd();
    m_phase = Phase::Closing;
}

void GMemoFindOwnAction::score(const Card& card) {
    Standing& standing = m_standings[m_player];
    // With own at 10 and runs multiplied, the third own card in a row brings 30; a card of another
    // owner or of none resets the run to 0.
    standing.run = card.owner == m_player ? standing.run + 1 : 0;
    double points = card.owner ? m_points.other : m_points.neutral;
    if (standing.run > 0)
        points = static_cast<double>(m_points.own) * (m_points.multipliesRuns ? standing.run : 1);
    standing.total = std::max(truncateToInt(standing.total + points), 0);
    m_listener.onPlayerTotal(m_player, standing.total);
}

void GMemoFindOwnAction::closeNeutralCardsAtEnd() {
    if (!hasPlayers() || std::ranges::any_of(m_cards, [](const Card& card) { return card.owner && !card.found; }))
        return;
    // Marking these cards as found is what lets endTouch end the game without the player opening
    // them.
    for (Card* card : cardsWhere(m_cards, [](const Card& each) { return !each.owner; })) {
        card->found = true;
        m_animator.close(*card);
    }
}

void GMemoFindOwnAction::endTouch() {
    if (allFound()) {
        m_phase = Phase::Waiting;
        return m_listener.onOver(true);
    }
    nextAttempt();
    beginPlay();
}

} // namespace tessarine::viewer::memo
