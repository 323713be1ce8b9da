/*
 * Runs the classic game as a chain of phases. A touch during Phase::Play opens a card, and judge()
 * lets the attempt go on or ends it with a match or a mismatch. advancePhase() waits until the
 * cards have turned, and endAttempt() then wins the game or starts another attempt through
 * beginPlay(). The computer's touches take the same path as a person's. Bonuses, hints and skips
 * join the chain at points of their own, and share m_opened, the cards of the current attempt.
 */
#include "viewer/games/memory/rules/GMemoClassicAction.h"

#include "viewer/base/Log.h"
#include "viewer/games/common/RandomPicks.h"

#include <algorithm>

namespace tessarine::viewer::memo {

GMemoClassicAction::GMemoClassicAction(std::vector<Card> cards, const MemoSettings& settings, Terms terms,
                                       Random& random, MemoListener& listener)
    : TurnGame(std::move(cards), settings, listener), m_terms(terms), m_random(random), m_computer(random) {}

void GMemoClassicAction::start() {
    setPhase(Phase::Waiting);
    m_hint.reset();
    m_openBonus = nullptr;
    m_isTurnUntold = false;
    m_score = 0;
    m_timeLeft = m_terms.time;
    m_turnsUsed.assign(m_settings.players.size(), 0);
    if (hasPlayers())
        m_listener.onTurnsUsed(0);
    showTerms();
    TurnGame::start();
}

void GMemoClassicAction::showTerms() {
    if (m_settings.limit == Limit::Time)
        m_listener.onLimit(m_terms.time, m_terms.time);
    if (hasPlayers() && m_settings.limit == Limit::Turns)
        m_listener.onLimit(m_terms.turns, m_terms.turns);
    m_listener.onScoreReset();
}

void GMemoClassicAction::setPhase(Phase phase) {
    // The phase is set before the listener hears of it, because isComputersTurn() reads it.
    m_phase = phase;
    m_listener.onHintPossible(phase == Phase::Play && !isComputersTurn());
}

void GMemoClassicAction::beginPlay() {
    // Has to come first: outside Phase::Play, isComputersTurn() is false and no turn would be
    // planned.
    setPhase(Phase::Play);
    if (isComputersTurn())
        m_computer.planTurn(m_settings.players[m_player], m_cards);
    if (m_skipPending)
        runSkip();
}

void GMemoClassicAction::finish(bool won) {
    setPhase(Phase::Over);
    m_listener.onOver(won);
}

bool GMemoClassicAction::isComputersTurn() const {
    // It is false while the computer's cards turn after its last touch, since the phase has then
    // moved on.
    return m_phase == Phase::Play && hasPlayers() && m_settings.players[m_player].isComputer;
}

CardList GMemoClassicAction::raisedCards() const {
    CardList raised;
    for (const CardAnimator::Turning& each : m_animator.opening())
        raised.push_back(each.card);
    return raised;
}

bool GMemoClassicAction::anyPlainCardLeft() const {
    // With only a fake left unfound this is still true, while isBoardDone() is true as well. The
    // unfound bonuses are then not revealed at the end.
    return std::ranges::any_of(m_cards, [](const Card& card) { return !card.bonus && !card.found; });
}

bool GMemoClassicAction::isBoardDone() const {
    return std::ranges::none_of(m_cards, [](const Card& card) { return card.hasPartner() && !card.found; });
}

CardList GMemoClassicAction::unfoundBonuses() {
    return cardsWhere(m_cards, [](const Card& card) { return card.bonus && !card.found; });
}

void GMemoClassicAction::advancePlay(float dt) {
    // The clock also runs while cards turn and during a hint or a skip. If it ends the game here,
    // advancePhase() finds Phase::Over and does nothing.
    if (m_phase != Phase::Waiting && m_phase != Phase::Over && m_settings.limit == Limit::Time)
        countDown(dt);
    advancePhase(dt);
}

void GMemoClassicAction::countDown(float dt) {
    m_timeLeft -= dt;
    m_listener.onLimit(std::max(truncateToInt(m_timeLeft), 0), m_terms.time);
    // The limit is below 1 and not 0, so the game ends when the number shown drops to 0: at 0.9
    // left, the listener hears 0.
    if (m_timeLeft < 1)
        finish(false);
}

void GMemoClassicAction::advancePhase(float dt) {
    if (m_phase == Phase::Hinting)
        return advanceHint(dt);
    if (m_phase == Phase::Play)
        return advanceAttempt(dt);
    // In the phases below, closing cards stand still until the last opening one is done, as
    // advanceClosing() is called only after this test. runSkip() relies on it.
    if (m_phase == Phase::Over || !m_animator.advanceOpening(dt, m_settings.turnTimes))
        return;
    if (m_phase == Phase::BonusOpens) {
        // The bonus does not end the attempt: m_opened is kept, and the next card is judged
        // against it.
        beginPlay();
    } else if (m_phase == Phase::MatchOpens) {
        showMatch();
    } else if (m_phase == Phase::MismatchOpens) {
        m_listener.onSound(Sound::Mismatch);
        closeAttempt();
    } else if (m_phase != Phase::Waiting && m_animator.advanceClosing(dt, m_settings.turnTimes)) {
        endAttempt();
    }
}

void GMemoClassicAction::advanceAttempt(float dt) {
    // Both lists advance without being waited for, so a player can touch the next card while the
    // last one still turns.
    m_animator.advanceOpening(dt, m_settings.turnTimes);
    m_animator.advanceClosing(dt, m_settings.turnTimes);
    if (m_skipPending)
        runSkip();
    else if (Card* card = isComputersTurn() ? m_computer.advance(dt, m_settings.players[m_player], m_cards) : nullptr)
        onTouchCell(*card);
}

void GMemoClassicAction::onTouchCell(Card& card) {
    if (m_phase != Phase::Play && m_phase != Phase::Skipping)
        return;
    logMessage("\nGMemoClassicAction::onTouchCell(%.2f, %.2f)", card.position.x, card.position.y);
    const bool isUp = card.openness > 0 || card.motion == Card::Motion::Opening;
    // A found card that has vanished ignores the touch in silence. While it is still turned up, it
    // gives the sound of a wrong click like any other open card.
    if (card.found && !isUp && m_settings.foundCards == FoundCards::Vanish)
        return;
    if (card.found || isUp || m_phase == Phase::Skipping)
        return m_listener.onSound(Sound::MissClick);
    m_animator.open(card);
    if (!card.bonus || !openBonus(card))
        judge(card);
    m_listener.onSound(Sound::Click);
}

void GMemoClassicAction::judge(Card& card) {
    if (!card.bonus)
        m_computer.remember(card);
    // Comparing with the last card is enough, as a mismatch ends the attempt at once. In groups of
    // three, the second equal card leaves the phase at Play and the third one calls match().
    const Card* previous = m_opened.empty() ? nullptr : m_opened.back();
    m_opened.push_back(&card);
    if (previous && !card.pairsWith(*previous))
        setPhase(Phase::MismatchOpens);
    else if (std::ssize(m_opened) == m_settings.groupSize)
        match();
}

/// False for a type that is no bonus.
bool GMemoClassicAction::openBonus(Card& card) {
    if (card.bonus < BonusType::OpenGroup || card.bonus > BonusType::LastPlain)
        return false;
    if (card.bonus == BonusType::OpenGroup) {
        completeGroup();
        // The bonus joins the group after completeGroup(), which looks for partners of the last
        // opened card and would find none for a bonus. match() then marks it as found with the
        // others.
        m_opened.push_back(&card);
        match();
        return true;
    }
    if (card.bonus == BonusType::ExtraMove && hasPlayers())
        ++m_moves;
    // It counts as found at once but stays open; closeAttempt() closes it when the player has no
    // moves left or no plain card remains.
    card.found = true;
    m_openBonus = &card;
    setPhase(Phase::BonusOpens);
    return true;
}

/// Help finds a group of its own when the open card has no partner. That card closes afterwards.
void GMemoClassicAction::dropLoneCard() {
    if (m_opened.empty() || m_opened.back()->hasPartner())
        return;
    // m_opened is emptied first, so the group that follows starts without this card.
    for (Card* card : std::exchange(m_opened, {}))
        m_animator.close(*card, card->motion);
}

/// Opens what the attempt lacks of a group, or a whole group when it has no card yet.
void GMemoClassicAction::completeGroup() {
    dropLoneCard();
    while (std::ssize(m_opened) < m_settings.groupSize) {
        const CardList candidates = cardsWhere(m_cards, [this](const Card& card) {
            return card.isClosed() && !card.fake && (m_opened.empty() || card.pairsWith(*m_opened.back()));
        });
        if (candidates.empty())
            return;
        // open() sets the motion, so the card no longer passes isClosed() and is not picked a
        // second time.
        m_animator.open(*m_opened.emplace_back(pickRandom(candidates, m_random)));
    }
}

void GMemoClassicAction::match() {
    // Comes before the test below, so that the group just completed no longer counts as left.
    markOpenedFound();
    if (!anyPlainCardLeft()) {
        for (Card* bonus : unfoundBonuses())
            m_animator.open(*bonus);
    }
    // The sum is formed as a double, so adding the points cannot overflow an int.
    m_score = truncateToInt(static_cast<double>(m_score) + m_terms.pointsPerGroup);
    m_listener.onScore(m_score);
    setPhase(Phase::MatchOpens);
}

void GMemoClassicAction::showMatch() {
    reportFound();
    if (hasPlayers())
        m_listener.onGroupWon(m_player);
    m_listener.onSound(isBoardDone() ? Sound::Win : Sound::Match);
    // Cards that stay open need no closing phase, so the move is counted and the attempt ended
    // right here, unless the turn limit has just ended the game.
    if (m_settings.foundCards != FoundCards::StayOpen)
        return closeAttempt();
    useMove();
    if (m_phase != Phase::Over)
        endAttempt();
}

void GMemoClassicAction::closeAttempt() {
    closeOpened();
    // Comes before useMove(), which may set Phase::Over; the other way round, a lost game would go
    // on.
    setPhase(Phase::Closing);
    useMove();
    CardList bonuses = anyPlainCardLeft() ? CardList() : unfoundBonuses();
    // useMove() has already taken off the current move, so fewer than one means that this was the
    // last.
    if (m_openBonus && (m_moves < 1 || !anyPlainCardLeft()))
        bonuses.push_back(std::exchange(m_openBonus, nullptr));
    for (Card* bonus : bonuses) {
        bonus->found = true;
        m_animator.close(*bonus);
    }
}

void GMemoClassicAction::useMove() {
    --m_moves;
    if (!hasPlayers())
        return;
    const int used = ++m_turnsUsed[m_player];
    m_listener.onTurnsUsed(used);
    // The last pair may still be closing, and the battle would take its last turn for a loss.
    m_isTurnUntold = isBoardDone();
    if (!m_isTurnUntold)
        m_listener.onTurnEnded();
    if (m_settings.limit != Limit::Turns)
        return;
    // With 10 turns, the fourth leaves 6. The maximum keeps the number from falling below zero.
    m_listener.onLimit(std::max(m_terms.turns, used) - used, m_terms.turns);
    if (used >= m_terms.turns && !isBoardDone())
        finish(false);
}

void GMemoClassicAction::endAttempt() {
    if (isBoardDone()) {
        // The delayed end of the turn is told before the cleared board and the victory.
        if (std::exchange(m_isTurnUntold, false))
            m_listener.onTurnEnded();
        m_listener.onBoardCleared();
        return finish(true);
    }
    // Comes before beginPlay(), which plans for the player that m_player names by then.
    nextAttempt();
    beginPlay();
}

bool GMemoClassicAction::delaysHint(HintKind kind) const {
    // Cards are not shown twice for a double click.
    if (m_phase == Phase::Hinting)
        return kind == HintKind::SolvePair;
    // Asked for while cards turn after a move, a hint has to wait; during a skip or after the end
    // there is nothing to wait for.
    return m_phase == Phase::Play ? isComputersTurn() : m_phase != Phase::Skipping && m_phase != Phase::Over;
}

void GMemoClassicAction::hint(HintKind kind) {
    // What it found would count for the computer.
    if (m_phase == Phase::Play && !isComputersTurn()) {
        dropLoneCard();
        // The hint takes over the open cards of the attempt, and m_opened stays empty until
        // advanceHint() puts the solved group there.
        m_hint.emplace(kind, m_cards, std::exchange(m_opened, {}), m_settings.groupSize, m_animator, m_random);
        setPhase(Phase::Hinting);
    } else if (m_phase != Phase::Hinting && m_phase != Phase::Skipping) {
        // A hint that cannot start is reported as over at once. During a running hint or a skip
        // the request is dropped without a word.
        m_listener.onHintOver();
    }
}

void GMemoClassicAction::advanceHint(float dt) {
    const Hint::Outcome outcome = m_hint->advance(dt, m_settings);
    if (outcome == Hint::Outcome::Solved) {
        // This goes around match(), so a solved group brings no points, but showMatch() still
        // counts it as a move.
        m_opened = m_hint->shown();
        markOpenedFound();
        showMatch();
    } else if (outcome == Hint::Outcome::Closed) {
        beginPlay();
        m_listener.onHintOver();
    }
}

void GMemoClassicAction::skip() {
    // A board without cards must not be won.
    m_skipPending = !m_cards.empty() && m_phase != Phase::Over;
    // In other phases the request waits until beginPlay() picks it up.
    if (m_skipPending && m_phase == Phase::Play)
        runSkip();
}

/// Does nothing yet while a card is opening.
void GMemoClassicAction::runSkip() {
    // The request stays pending, and advanceAttempt() tries again with each step.
    if (!m_animator.opening().empty())
        return;
    m_skipPending = false;
    for (Card* card : cardsWhere(m_cards, std::mem_fn(&Card::isClosed))) {
        // Cards already open in this attempt remain in the list, so they are marked as found along
        // with the rest.
        m_opened.push_back(card);
        m_animator.open(*card);
    }
    markOpenedFound();
    if (m_settings.foundCards != FoundCards::StayOpen) {
        // Both turns are queued together; the closing one starts when all cards are open.
        for (Card* card : m_opened)
            m_animator.close(*card, card->motion);
    }
    setPhase(Phase::Skipping);
}

} // namespace tessarine::viewer::memo
