/*
 * Drives the frame around a turn-based card game: start lays the cards out, the preview shows the
 * unfound ones for a while, and endPreview hands over to the derived rules through beginPlay.
 * Whether m_previewTime holds a value decides if a tick goes to the preview or to advancePlay.
 */
#include "viewer/games/memory/rules/TurnGame.h"

namespace tessarine::viewer::memo {

TurnGame::TurnGame(std::vector<Card> cards, const MemoSettings& settings, MemoListener& listener)
    : GMemoAction(listener), m_settings(settings) {
    m_cards = std::move(cards);
}

void TurnGame::start() {
    m_animator.clear();
    m_opened.clear();
    for (Card& card : m_cards) {
        card.openness = card.found && m_settings.foundCards == FoundCards::StayOpen ? 1 : 0;
        card.motion = Card::Motion::Rest;
    }
    // A value here means that the preview runs; without one, endPreview removes it at once.
    m_previewTime = 0;
    if (!m_settings.hasPreview)
        endPreview();
}

void TurnGame::timer(float dt) {
    if (isInPreview())
        advancePreview(dt);
    else
        advancePlay(dt);
}

void TurnGame::advancePreview(float dt) {
    const float time = *m_previewTime += dt;
    // Negative until the closing begins. With 500 for opening, 2000 for showing and 500 for
    // closing, a time of 2600 gives 100 and an openness of 0.8. A phase of length 0 is skipped, so
    // its length is not divided by.
    const float closedFor = time - m_settings.previewOpening - m_settings.previewTime;
    if (time < m_settings.previewOpening)
        showUnfound(time / m_settings.previewOpening, Card::Motion::Opening);
    else if (closedFor < 0)
        showUnfound(1, Card::Motion::Rest);
    else if (closedFor < m_settings.previewClosing)
        showUnfound(1 - closedFor / m_settings.previewClosing, Card::Motion::Closing);
    else
        endPreview();
}

void TurnGame::showUnfound(float openness, Card::Motion motion) {
    for (Card& card : m_cards) {
        if (!card.found) {
            card.openness = openness;
            card.motion = motion;
        }
    }
}

void TurnGame::endPreview() {
    m_previewTime.reset();
    showUnfound(0, Card::Motion::Rest);
    // This comes before beginPlay, which may rely on an active player.
    activatePlayer(0);
    beginPlay();
}

void TurnGame::activatePlayer(std::size_t player) {
    m_moves = 1;
    if (!hasPlayers())
        return;
    // The turn wraps around: with 3 players, 3 becomes 0. The return above keeps an empty list
    // from being the divisor.
    m_player = player % m_settings.players.size();
    m_listener.onActivePlayer(m_player);
}

void TurnGame::nextAttempt() {
    m_opened.clear();
    if (m_moves < 1)
        activatePlayer(m_player + 1);
}

void TurnGame::markOpenedFound() {
    for (Card* card : m_opened)
        card->found = true;
}

void TurnGame::closeOpened() {
    for (Card* card : m_opened)
        m_animator.close(*card);
}

void TurnGame::reportFound() {
    std::vector<GVec2f> places;
    for (const Card* card : m_opened)
        places.push_back(card->position);
    m_listener.onFound(std::move(places));
}

} // namespace tessarine::viewer::memo
