/*
 * Runs a memory game as a state machine around a MemoTable, which holds the rules, the settings,
 * the painter and the reporter. Beg deals a new table and leaves the game open; timer moves it on
 * to Run, which starts the rules. Ticks, touches and hints reach the rules through play, which
 * lets the reporter tell the results afterwards. Input that comes too soon waits in m_early. The
 * reporter's end reaction leads to Close, which stores the results, sets the groups for a win or a
 * loss and passes to End.
 */
#include "viewer/games/memory/GMemory.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/scene/GScreenLoader.h"
#include "viewer/games/common/GameWiring.h"
#include "viewer/games/memory/MemoTable.h"
#include "viewer/widgets/basic/displays/CounterValue.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

namespace tessarine::viewer {

using namespace memo;

StateNames GMemory::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Beg, "beg", "Starts a new game"},
        {State::Open, "open"},
        {State::Run, "run"},
        {State::Pause, "pause", "Stops the game"},
        {State::Resume, "resume", "Goes on after a pause"},
        {State::Hint, "hint", "Gives the hint that \"hntt\" names"},
        {State::HintShowField, "hint_show_field", "Shows all cards for a moment"},
        {State::MatchPair, "match_pair", "Finds a pair"},
        {State::Skip, "skip", "Solves the game"},
        {State::Close, "close", "Ends the game as won and sets what follows"},
        {State::End, "end"},
        {State::FlyFinal, "fly_final"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GMemory::readParams() {
    // There is no table before the first deal or after a release.
    if (m_table)
        m_table->readLimit(*this);
}

void GMemory::onScreenVisit() {
    // A pause lasts over the visit only if no new game begins and whoever asked for it is still
    // there.
    m_paused = m_paused && !begins() && !m_pauseAsker.isGone();
}

bool GMemory::isPlayedOut() const {
    return !m_table || m_level.hasChanged() || m_leftLimit.hasChanged() || (!isRunning() && !is(State::Open));
}

void GMemory::start() {
    m_leftLimit.forget();
    // A game that goes on keeps its table, and only its reporter shows its values again.
    if (begins())
        deal();
    else
        m_table->reporter.showAgain();
}

void GMemory::deal() {
    // The former game's waiting input and its reporter go first, so neither can act on the new
    // table.
    release();
    m_lost = false;
    m_battle.beginGame();
    m_level.follow();
    // Not by entering the state, which would begin the game again.
    const auto backToRun = [this] {
        if (is(State::Hint))
            recordState(State::Run);
    };
    const auto end = [this](bool won) {
        // Set before the state changes, because close reads it to choose between the groups.
        m_lost = !won;
        state(State::Close);
    };
    m_table = std::make_shared<MemoTable>(*this, MemoReporter::Reactions{backToRun, end});
    if (m_table->rules)
        limitBattle(getParamObject("battle"), m_table->level.turns, m_table->level.time / kMillisecondsPerSecond);
    const bool isLimited = m_table->settings.limit != Limit::None;
    // Reset only when the former game had a limit and this one has none.
    if (std::exchange(m_showsLimit, isLimited) && !isLimited)
        resetValue(getParamObject("modvis"));
    recordState(State::Open);
    m_table->reporter.flush();
}

void GMemory::release() {
    m_early.clear();
    // m_table is empty before drop runs, so whatever that sets off finds no table; the old one
    // lives until the statement ends.
    if (m_table)
        std::exchange(m_table, nullptr)->reporter.drop();
}

void GMemory::sayToAll(Broadcast message) {
    GObject::sayToAll(message);
    if (message != Broadcast::Leave)
        return;
    m_leftLimit.follow();
    if (!staysOnLeave())
        release();
}

void GMemory::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    // Read from the parameters and not from the table, so the list does not depend on a deal.
    const MemoLevel level = readLevel(*this);
    for (const int image : {level.backs, level.pictures, level.keys, level.pictureBackground}) {
        if (image >= 0)
            lists.video.push_back(image);
    }
    for (const GDataPtr& group : params().children()) {
        for (const std::string_view key : {"bonusImgs", "bg", "pict", "pictNeutral", "imgs0", "imgs1", "imgs2", "bgs"})
            lists.addImage(*group, key);
        // A script may choose another set before it deals anew.
        for (int set = 0; set < MemoLevel::kPictureSets; ++set)
            lists.addImage(*group, formatText("pict%d", set));
    }
    std::ranges::copy(params().getIntArray("level_images"), std::back_inserter(lists.video));
}

std::span<const Card> GMemory::cards() const {
    return m_table && m_table->rules ? m_table->rules->cards() : std::span<const Card>();
}

template <typename Work>
void GMemory::play(Work work) {
    // Its own hold on the table: the work may end this game or deal another, and the rules and the
    // reporter must outlast that until the flush is done.
    const std::shared_ptr<MemoTable> table = m_table;
    if (!table || !table->rules)
        return;
    work(*table->rules);
    table->reporter.flush();
}

void GMemory::enterState(int code) {
    const auto entered = static_cast<State>(code);
    switch (entered) {
    case State::Pause:
    case State::Resume:
        // A pause is a flag and not a recorded state, so the state beneath it is still there on
        // resuming.
        m_paused = entered == State::Pause;
        m_pauseAsker.follow();
        break;
    case State::Beg:
        m_paused = false;
        // The old table ends its turn before init and deal replace it, and the local pointer keeps
        // it alive meanwhile.
        if (const std::shared_ptr<MemoTable> table = m_table)
            table->reporter.endTurn();
        init();
        GScreenLoader::addImagesOf(*this);
        return deal();
    case State::Run:
        return run();
    case State::Hint:
        return hint(getParamInt("hntt"));
    case State::HintShowField:
        return hint(static_cast<int>(HintKind::ShowAll));
    case State::MatchPair:
        return hint(static_cast<int>(HintKind::SolvePair));
    case State::Skip:
        m_paused = false;
        // Before the game runs, the request waits for it.
        if (isRunning())
            recordState(entered);
        return play(std::mem_fn(&GMemoAction::skip));
    case State::Close:
        // The outcome has been told, or whoever is just told of it closes the game in turn.
        return is(State::Close) || is(State::End) ? void() : close();
    default:
        recordState(entered);
    }
}

void GMemory::run() {
    // Asked before the state is overwritten. Coming back from a hint must not start the rules a
    // second time.
    const bool comesFromHint = is(State::Hint);
    m_paused = false;
    recordState(State::Run);
    if (!comesFromHint)
        play(std::mem_fn(&GMemoAction::start));
}

void GMemory::hint(int kind) {
    const auto mustWait = [this, kind] {
        return is(State::Open) ||
               (m_table && m_table->rules && m_table->rules->delaysHint(static_cast<HintKind>(kind)));
    };
    // It may have been paid for, so it waits until the player could turn a card.
    if ((is(State::Open) || isRunning()) && m_early.keepsCommand([this, kind] { hint(kind); }, mustWait))
        return;
    if (!isRunning())
        return;
    // Recorded before the rules act, because the reaction that leads back to Run works only from
    // this state.
    recordState(State::Hint);
    play([kind](GMemoAction& rules) { rules.hint(static_cast<HintKind>(kind)); });
}

void GMemory::close() {
    // Recorded first, so that a further request to close, made while the results are told, is
    // ignored by enterState.
    recordState(State::Close);
    saveSoon(engine());
    if (m_table)
        m_table->reporter.storeResults();
    if (m_lost)
        setStateObjects("loseChgSt,loseChgPar");
    else if (m_table && m_table->level.cardCount() > 0)
        setStateObjects("winChgSt,winChgPar");
    // The groups may have begun the next game.
    if (is(State::Close))
        recordState(State::End);
}

GFlyer* GMemory::ownFlyer() const {
    return m_table && m_table->reporter.ownsFlyer ? getParamObject<GFlyer>("flyer") : nullptr;
}

void GMemory::timer(float dt) {
    // A question that hides it may have it solve itself.
    if ((!isInSight() && !is(State::Skip)) || m_paused)
        return;
    GObject::timer(dt);
    m_battle.follow();
    // The open state lasts for tmOpen, or 1000 where that is not given.
    if (is(State::Open) && stateTime >= getParamFloat("tmOpen", 1000)) {
        state(State::Run);
    } else if (isRunning()) {
        play([dt](GMemoAction& rules) { rules.timer(dt); });
        // As a child it has had its tick.
        if (GFlyer* flyer = ownFlyer(); flyer && flyer->parent() != this)
            flyer->timer(dt);
        // Comes after the rules' tick, so waiting input meets the state that they have just
        // reached.
        m_early.advance();
    }
}

void GMemory::draw(IGRender& render) {
    if (!visible || !m_table || !m_table->rules)
        return;
    const DrawScope scope(render, *this);
    const GMemoAction& rules = *m_table->rules;
    m_table->painter.draw(render, engine().images, m_table->settings, rules.cards(), rules.raisedCards());
    // Drawn last and in the same scope, so it lies over the cards and moves with the game.
    if (GFlyer* flyer = ownFlyer(); flyer && m_table->reporter.flyerPlace)
        flyer->draw(render);
}

// Gives null unless the game takes input, is running and has rules, so a caller that gets a card
// may use m_table and its rules unchecked.
Card* GMemory::cardUnder(const PointerEvent& event) const {
    if (!takesInput() || !isRunning() || !m_table || !m_table->rules)
        return nullptr;
    return m_table->rules->cardAt(globalToLocal(event.pos), m_table->cardSize);
}

bool GMemory::isShowingMove() const {
    return isRunning() && m_table && m_table->rules && m_table->rules->isShowingMove();
}

std::optional<EarlyInput::Target> GMemory::cardToTurn(GVec2f point) const {
    const Card* card = cardUnder({point});
    // The target is the card's index in the rules' list, found from its address: the third card
    // gives 2.
    return card && card->isUnturned() ? std::optional(EarlyInput::Target{static_cast<int>(card - cards().data())})
                                      : std::nullopt;
}

bool GMemory::mouseDn(const PointerEvent& event) {
    // Early input is asked before any card is looked up, because cardUnder finds none until the
    // game runs. A paused game keeps no press for later.
    if (!m_paused && m_early.keepsPress(event))
        return keepsInput();
    Card* card = cardUnder(event);
    if (!card || m_table->rules->isComputersTurn())
        return false;
    // In a paused Classic game the press on a card turns nothing, yet it is answered like one that
    // does; the other types pass it to their rules.
    if (!m_paused || m_table->type != MemoType::Classic)
        play([card](GMemoAction& rules) { rules.onTouchCell(*card); });
    return keepsInput();
}

} // namespace tessarine::viewer
