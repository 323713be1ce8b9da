/*
 * Runs a picture puzzle, whose pieces are turned or change places, as a state machine. A request
 * for a state goes through enterState(), which may refuse it, put it off or record it and run its
 * entry work; timer() then drives advanceState(), which enters the next state when the time is up.
 * A move takes its source and target from m_play, and finishMove() changes the board before Check
 * saves it and leads to AwaitSource or Final. start() has to load the level and build the board
 * before play begins. Timer, counters and saved games are reached through m_partners.
 */
#include "viewer/games/jigsaw/GPuzzle.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/GScreenLoader.h"

namespace tessarine::viewer {

using namespace jigsaw;
using enum PuzzleState;

StateNames GPuzzle::stateNames() const {
    static constexpr StateName kStates[] = {
        {Beg, "beg", "Plays the intro, then mixes the pieces"},
        {Open, "open"},
        {Start, "start"},
        {Init, "init", "Starts anew with the full time"},
        {Mix, "mix", "Mixes the pieces anew"},
        {Scale, "scale", "Zooms in or out"},
        {AwaitSource, "wait1"},
        {Drag, "drag"},
        {AwaitTarget, "wait2"},
        {Turn, "rot"},
        {FadeTurn, "rotA"},
        {Return, "move1"},
        {Move, "move"},
        {FadeMove, "moveA"},
        {Check, "check"},
        {AutoPlace, "swap", "Puts a piece into its place"},
        {HintIn, "hint", "Shows the whole picture for a moment"},
        {HintHold, "hintP"},
        {HintOut, "hintC"},
        {Final, "final", "Ends it as solved"},
        {Close, "close", "Fades it out"},
        {End, "end", "Hides it at once"},
        {Pause, "pause", "Stops the game"},
        {Resume, "resume", "Goes on after a pause"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GPuzzle::readParams() {
    logMessage("\nGPuzzle::init() res=%d", clip.res());
    flushLog();
    readSettings();
    m_images = PuzzleImages(params(), engine().images);
    m_savedAlpha = designedAlpha();
    m_partners.connect();
    // A puzzle in play keeps its picture.
    if (m_level.picture >= 0)
        clip.setRes(m_level.picture);
}

void GPuzzle::reset() {
    // A kept one still has the size and the place that the zoom has given it.
    if (m_zoom.isOn() && isFrozen())
        m_zoom.toggle(*this);
    // Made after the toggle above, so that it starts from the size and place without zoom.
    m_zoom = PuzzleZoom(*this);
    m_input.letGo();
    if (m_settings.openTime > 0 && is(Beg))
        setAlpha(0);
}

void GPuzzle::readSettings() {
    // Built anew on each call, so a swaps that was forced on for one level doesn't carry over to
    // the next.
    m_settings = PuzzleSettings(params());
    // Without turns the pieces have to be moved.
    m_settings.swaps |= m_level.rots < 2;
}

void GPuzzle::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"msk", "fr", "fra", "frn"});
    std::ranges::copy(params().getIntArray("level_images"), std::back_inserter(lists.video));
    const auto found = params().has("lvlfile") ? findPuzzleLevel(params(), engine().rootDir) : std::nullopt;
    // An empty optional compares as less than 0, so a missing level, a missing "res" and a
    // negative number are all left out.
    if (const std::optional<int> picture = found ? found->findInt("res") : std::nullopt; picture >= 0)
        lists.video.push_back(*picture);
}

void GPuzzle::loadLevel() {
    // A script of this screen may have set another picture.
    GScreenLoader::addImagesOf(*this);
    // From here on hasChanged() means a change made after this load, which is what followLevel()
    // asks for.
    m_knownLevel.follow();
    m_level.number = getParamInt("lvlnum");
    if (!params().has("lvlfile")) {
        m_level.readBoardParams(params());
    } else if (const auto found = findPuzzleLevel(params(), engine().rootDir)) {
        m_level.read(*found);
        found->copyUserData(params());
    }
    // Pieces that slide or change places with a neighbour cannot be turned.
    if (m_settings.slides || m_settings.neighboursOnly)
        m_level.rots = 0;
    // The settings depend on rots, which the level and the lines above may just have changed.
    readSettings();
    // Another one that is set meanwhile is for the next game.
    if (m_level.picture < 0)
        m_level.picture = getParamInt("res", kNoId);
    clip.setRes(m_level.picture);
    m_partners.joinBattle(m_level);
}

void GPuzzle::followLevel() {
    if (!m_knownLevel.hasChanged())
        return;
    // The order matters: createCells() takes its counts from the level and its size from the
    // picture that loadLevel() sets.
    loadLevel();
    createCells();
}

void GPuzzle::createCells() {
    // A new board may be solved and reported again.
    m_isSolutionTold = false;
    const GVec2f largest{static_cast<float>(getParamInt("vW")), static_cast<float>(getParamInt("vH"))};
    // The whole play is replaced, so a selected piece and the progress of a move are gone as well.
    m_play = {PuzzleBoard(m_level.cols, m_level.rows, m_level.rots, m_settings.slides),
              PuzzleGeometry({clip.w(), clip.h()}, largest, m_level.cols, m_level.rows)};
}

void GPuzzle::onScreenVisit() {
    // A pause lasts into this visit only if the screen doesn't begin anew and the one who asked
    // for the pause is still there.
    m_paused = m_paused && !begins() && !m_pauseAsker.isGone();
    // Until start() runs, enterState() puts the states that begin a game aside. One left from an
    // earlier visit is dropped.
    m_hasStarted = false;
    m_firstState.reset();
}

void GPuzzle::start() {
    // Set before any state is entered, or enterState() would only put the Beg or Mix asked for
    // below aside again.
    m_hasStarted = true;
    // What was asked for in a saved game may have been paid for, and is still given there.
    if (m_partners.player.follow(engine()))
        m_early.clear();
    m_battle.beginGame();
    m_isLost = false;
    loadLevel();
    createCells();
    m_partners.awaitPlay();
    // A state that was asked for before the start goes ahead of a saved game. The exchange empties
    // it, so that a later start(), as for another player, doesn't repeat it.
    if (const std::optional<State> first = std::exchange(m_firstState, std::nullopt))
        return state(*first);
    // Loading is tried last, only for an existing level and unless "load" forbids it. If it fails,
    // a newly mixed game begins.
    if (!m_level.exists() || !getParamBool("load", true) || !m_partners.load(m_play.board, m_level))
        return state(Mix);
    setAlpha(m_savedAlpha);
    m_partners.showScore(m_play.board.placedCount());
    if (!m_play.board.isSolved())
        m_partners.setTimer(GTimer::State::Run);
    // The pause comes after Run, which would otherwise set the clock going in a paused game.
    if (m_paused)
        m_partners.pauseTimer();
    state(AwaitSource);
}

int GPuzzle::enterNamedState(std::string_view name, GObject* sender) {
    if (findStateName(name))
        return GObject::enterNamedState(name, sender);
    // An unknown name is logged and leaves the state as it is.
    log("GPuzzle::state: no state: |%s|\n", nameOrNull(name).c_str());
    return -1;
}

/// Scripts may ask for any state at any time, but some need pieces that only the player selects.
bool GPuzzle::accepts(State next) const {
    switch (next) {
    // Help is given only while the player has yet to choose a piece. In a sliding puzzle no piece
    // is placed for the player at all.
    case AutoPlace:
    case HintIn:
        // One that was solved before this visit stays whole.
        return (is(AwaitSource) || is(AwaitTarget)) && !m_play.board.isSolved() && !m_battle.endsGame() &&
               !(next == AutoPlace && m_settings.slides);
    case Drag:
    case AwaitTarget:
    case Turn:
    case FadeTurn:
    case Return:
        // Without a source a move would never end, because advanceMove() passes it by.
        return m_play.source.has_value();
    case Move:
    case FadeMove:
        return m_play.source && m_play.target;
    case Check:
    case Final:
        return m_level.exists();
    default:
        return true;
    }
}

bool GPuzzle::keepsHelp(State help) {
    if (help != AutoPlace && help != HintIn)
        return false;
    // The first function repeats the request and the second tells how long it has to wait: before
    // the start, in a pause, while mixing, and for AutoPlace also while the picture is shown. The
    // repeated request comes through enterState() again, so accepts() judges it by the state of
    // that moment.
    return m_early.keepsCommand([this, help] { state(help); },
                                [this, help] {
                                    // The picture is not shown twice for a double click.
                                    const bool isPictureShown = is(HintIn) || is(HintHold) || is(HintOut);
                                    return !m_hasStarted || m_paused || is(Mix) ||
                                           (isPictureShown && help == AutoPlace);
                                });
}

/// The intro, the mixing and the end, which lead on to another state in their own time.
bool GPuzzle::runsByItself() const {
    // During these states timer() doesn't start over for another player, and they run on to their
    // end even after a lost battle.
    return is(Beg) || is(Open) || is(Start) || is(Mix) || is(Final) || is(Close) || is(End);
}

void GPuzzle::enterState(int code) {
    const auto next = static_cast<State>(code);
    const bool beginsGame = next == Beg || next == Open || next == Start || next == Init || next == Mix;
    const bool endsGame = next == Final || next == Close || next == End;
    // Beginning or ending a game lifts a pause. Other states leave it on.
    m_paused = m_paused && !beginsGame && !endsGame;
    // The move is ended at once, or Scale would take the place of its state and the swap would
    // never reach the board.
    if (next == Scale && isMoving())
        finishMove();
    // Init isn't put aside, since restart() calls start() itself.
    if (beginsGame && next != Init && !m_hasStarted) {
        m_firstState = next;
    } else if (next == Pause || next == Resume) {
        // Pause and Resume are never recorded, so the game goes on in the state it was stopped in.
        m_paused = next == Pause;
        m_pauseAsker.follow();
        m_paused ? m_partners.pauseTimer() : m_partners.resumeTimer();
    } else if (next == Scale && runsByItself()) {
        // Here Scale isn't recorded either, so the intro, the mixing or the end goes on while the
        // size changes.
        m_zoom.toggle(*this);
    } else if (!keepsHelp(next) && accepts(next)) {
        // Read before the new state is recorded, because zoom() has to know whether it broke off a
        // hint.
        const auto previous = getState<State>();
        recordState(next);
        m_play.progress = 0;
        // The entry work may enter a further state by itself, so nothing that relies on next may
        // follow it.
        runEntry(previous);
    }
}

void GPuzzle::runEntry(State previous) {
    switch (getState<State>()) {
    case Beg:
    case Open:
    case Start:
        followLevel();
        m_play.deselect();
        // Stages without length are passed at once. With beginTime, openTime and startTime all 0,
        // Beg leads to Mix within this call.
        return advanceState();
    case Init:
        return restart();
    case Mix:
        return mix();
    case Scale:
        return zoom(previous);
    case AwaitSource:
        return m_play.deselect();
    case Turn:
    case FadeTurn:
        return beginMove(m_level.rots > 1);
    case Move:
    case FadeMove:
        return beginMove(true);
    case Check:
        return check();
    case AutoPlace:
        return autoPlace();
    case HintIn:
        return beginHint();
    case Final:
        setAlpha(m_savedAlpha);
        m_early.clear();
        // A win is reported once for each board; createCells() clears the flag.
        if (std::exchange(m_isSolutionTold, true))
            return;
        // What the win leads on to may be another board, and this one would be found just before its end.
        m_partners.forget(m_play.board, m_level);
        // This may begin another game, whose createCells() clears m_isSolutionTold. The test below
        // relies on that to keep the old win from being saved over the new game.
        m_partners.reportSolved(m_level);
        // What follows a win may have begun another game, or chosen a player who hasn't solved anything.
        if (m_isSolutionTold && !m_partners.player.hasChanged(engine()))
            m_partners.saveSolved(m_play.board, m_level);
        return;
    case Close:
    case End:
        return m_partners.stopTimer();
    default:
        break;
    }
}

void GPuzzle::restart() {
    renew();
    start();
    m_partners.beginTimerAnew(m_level);
    // This is the case of a loaded game. After mixing, advanceState() starts the clock.
    if (is(AwaitSource) && !m_play.board.isSolved())
        m_partners.setTimer(GTimer::State::Run);
}

void GPuzzle::mix() {
    setAlpha(1);
    // Help and presses that are still waiting were meant for the old board.
    m_early.clear();
    followLevel();
    // followLevel() builds the board only after a change of level. Mixing needs a fresh one in any
    // case.
    createCells();
    m_partners.forget(m_play.board, m_level);
    m_battle.beginGame();
    m_isLost = false;
    // Where pieces can only be turned, one that was moved could never get home. readSettings()
    // sees to it that a puzzle without turns has swaps.
    if (m_settings.swaps)
        m_play.board.shuffle(engine().random);
    m_play.board.shuffleRotations(engine().random);
    m_partners.refill(m_level);
}

void GPuzzle::zoom(State previous) {
    m_zoom.toggle(*this);
    // The hint was broken off before HintOut could bring the clock back from Fast to its normal
    // pace.
    if (previous == HintIn || previous == HintHold || previous == HintOut)
        m_partners.setTimer(GTimer::State::Run);
    if (!m_play.board.isSolved())
        state(AwaitSource);
}

void GPuzzle::beginMove(bool counts) {
    engine().playSound(getParamInt("sSh", kNoId));
    // Remembered until check(), so that others hear of the move when the board already shows its
    // result.
    m_isMoveUntold = counts;
    if (counts)
        m_partners.countMove(m_level);
}

void GPuzzle::check() {
    m_play.deselect();
    m_partners.showScore(m_play.board.placedCount());
    if (std::exchange(m_isMoveUntold, false))
        m_partners.tellOfMove();
    // With what the battle has left now.
    if (!m_isLost && !m_play.board.isSolved())
        m_partners.save(m_play.board);
    // tellOfMove() may have led to another state, which then stands.
    if (is(Check))
        state(m_play.board.isSolved() ? Final : AwaitSource);
}

void GPuzzle::autoPlace() {
    // The neighbour game also selects pieces that are home.
    const bool isChosen = m_play.source && !m_play.target && !m_play.board.isPlaced(m_play.source->slot);
    // A piece that the player has selected goes first if it isn't home yet. Otherwise a misplaced
    // one is picked at random.
    const std::optional<GridPos> slot = isChosen ? m_play.source->slot : m_play.board.pickMisplaced(engine().random);
    // The placement is taken only once there is a piece for it, so none is used up for nothing.
    const bool granted = slot && m_partners.takePlacement();
    // The counter's groups may have moved the puzzle on.
    if (!is(AutoPlace))
        return;
    if (!granted)
        return state(AwaitSource);
    Piece& piece = m_play.board.pieces[*slot];
    // The piece is set upright at once, and only its way home is shown. If it was merely turned
    // wrong, source and target are the same slot, and finishMove() tells of it once.
    piece.step = 0;
    m_play.source = m_play.lift(*slot);
    m_play.target = m_play.lift(piece.home);
    state(m_settings.fadesSwaps ? FadeMove : Move);
}

void GPuzzle::beginHint() {
    m_play.deselect();
    // While the picture is shown the clock runs fast, until HintOut sets it back. If no hint is
    // granted, play goes on, unless taking it has already led to another state.
    if (m_partners.takeHint())
        m_partners.setTimer(GTimer::State::Fast);
    else if (is(HintIn))
        state(AwaitSource);
}

void GPuzzle::timer(float dt) {
    if (!visible || m_paused)
        return;
    GObject::timer(dt);
    if (m_hasStarted && !runsByItself() && m_partners.player.hasChanged(engine()))
        return start();
    // Comes before the test for a lost battle below, so that a loss is noticed even where the rest
    // of the tick is left out.
    followLoss();
    if (m_use.isDue(dt))
        m_partners.saveUse(m_play.board, !isMoving());
    // A piece in the air still goes home, and a solved picture closes.
    if (m_battle.endsGame() && !is(Return) && !runsByItself())
        return;
    advanceState();
    if (m_partners.secondFlyer)
        m_partners.secondFlyer->timer(dt);
    // Waiting input comes last and meets the state that this tick has led to.
    m_early.advance();
}

void GPuzzle::followLoss() {
    m_battle.follow();
    // Past a counter's maximum the game may go on. It is lost there if that has stopped it amid the move.
    const bool isStopped = m_paused && isMoving() && m_partners.hasMetMaximum();
    const bool isLost =
        (m_battle.endsGame() || m_partners.hasUsedUpLimits(m_level) || isStopped) && !m_play.board.isSolved();
    // Only a change counts. A loss forgets the saved game once, and if the game can go on after
    // all, the board is saved again.
    if (std::exchange(m_isLost, isLost) == isLost)
        return;
    if (isLost)
        m_partners.forget(m_play.board, m_level);
    else
        m_partners.save(m_play.board);
}

void GPuzzle::sayToAll(Broadcast message) {
    // The clock of another player is not that of the one who has taken over.
    if (UseWatch::isDue(message) && m_hasStarted && !m_partners.player.hasChanged(engine())) {
        followLoss();
        // The last argument is false while a piece is in the air, when the board doesn't have the
        // result of the move yet.
        m_partners.saveUse(m_play.board, !isMoving());
    }
    GObject::sayToAll(message);
}

bool GPuzzle::hasLasted(float duration) {
    // Held at 1 from the end on, which also avoids dividing by a duration of 0. With a duration of
    // 2, a stateTime of 0.5 gives 0.25 and one of 3 gives 1.
    m_play.progress = stateTime < duration ? stateTime / duration : 1;
    return stateTime >= duration;
}

void GPuzzle::advanceState() {
    const auto after = [this](float duration, State next) {
        if (hasLasted(duration))
            state(next);
    };
    switch (getState<State>()) {
    case Beg:
        return after(m_settings.beginTime, Open);
    case Open:
        // Called for the progress alone, which the fade needs before the state may change. With a
        // designed alpha of 0.5, half of the time gives 0.25.
        hasLasted(m_settings.openTime);
        setAlpha(m_savedAlpha * m_play.progress);
        return after(m_settings.openTime, Start);
    case Start:
        return after(m_settings.startTime, Mix);
    case Mix:
        // The clock starts and the limits apply only when the pieces are mixed, just before the
        // player may move.
        if (hasLasted(m_settings.mixTime)) {
            m_partners.setTimer(GTimer::State::Start);
            m_partners.applyLimits(m_level);
        }
        // Nothing could be moved in a puzzle of a single piece.
        return after(m_settings.mixTime, m_level.exists() && m_play.board.isSolved() ? Check : AwaitSource);
    case HintIn:
        return after(m_settings.hintInTime, HintHold);
    case HintHold:
        return after(m_settings.hintTime, HintOut);
    case HintOut:
        if (hasLasted(m_settings.hintOutTime))
            m_partners.setTimer(GTimer::State::Run);
        return after(m_settings.hintOutTime, AwaitSource);
    case Final:
        // A negative time leaves the solved picture standing.
        if (m_settings.finalTime >= 0)
            after(m_settings.finalTime, Close);
        return;
    case Close:
        if (m_settings.closeTime < 0)
            return;
        hasLasted(m_settings.closeTime);
        // With a designed alpha of 0.8, a quarter of the time leaves 0.6.
        setAlpha(m_savedAlpha * (1 - m_play.progress));
        return after(m_settings.closeTime, End);
    default:
        advanceMove();
    }
}

bool GPuzzle::isMoving() const {
    // Return is left out: its piece goes back to the slot it came from, so the board has nothing
    // to take over.
    return m_play.source && (is(Turn) || is(FadeTurn) || is(Move) || is(FadeMove));
}

void GPuzzle::advanceMove() {
    const bool turns = is(Turn) || is(FadeTurn);
    if (!isMoving() && !(m_play.source && is(Return)))
        return;
    if (hasLasted(turns ? m_settings.turnTime : m_settings.swapTime))
        return finishMove();
    const auto ease = [this](Lifted& piece, GridPos goal) {
        // Each tick covers the square of the progress as a share of the way still left. At a
        // progress of 0.5 and 100 to go, the piece moves by 25. The exact place comes from the
        // board after finishMove().
        piece.centre =
            piece.centre + (m_play.geometry.centreOf(goal) - piece.centre) * (m_play.progress * m_play.progress);
    };
    if (is(Return)) {
        ease(*m_play.source, m_play.source->slot);
    } else if (is(Move) && m_play.target) {
        ease(*m_play.source, m_play.target->slot);
        ease(*m_play.target, m_play.source->slot);
    }
}

// Needs a selected source. It ends turns, moves and returns alike, and enterState() also calls it
// to cut a move short.
void GPuzzle::finishMove() {
    const GridPos source = m_play.source->slot;
    // A turn or a return may have no target and then stays in its own slot.
    const GridPos target = m_play.target ? m_play.target->slot : source;
    if (is(Move) || is(FadeMove))
        m_play.board.swapCells(source, target);
    if (is(Turn) || is(FadeTurn))
        cellPlaced(source, false);
    // After the swap the moved piece lies in the target slot and the one it displaced in the
    // source slot. Either may have come home.
    if (is(Move))
        cellPlaced(target, false);
    if (is(Move) && source != target)
        cellPlaced(source, true);
    state(m_level.exists() ? Check : AwaitSource);
}

void GPuzzle::cellPlaced(GridPos slot, bool second) {
    if (!m_play.board.isPlaced(slot) || m_play.board.isHole(m_play.board.pieces[slot]))
        return;
    // The geometry counts from the corner of the picture, and toPicture({}) is where the local
    // origin lies in it. Taking that off gives local coordinates.
    const GVec2f local = m_play.geometry.centreOf(slot) - toPicture({});
    m_partners.showPlaced(screenToParent(localToScreen(local)), second);
}

void GPuzzle::draw(IGRender& render) {
    if (!visible || is(Beg) || is(End))
        return;
    {
        const DrawScope scope(render, *this);
        PuzzlePainter(render, clip, m_images, m_play, m_settings).draw(getState<State>(), m_savedAlpha);
        GObject::draw(render);
    }
    // Drawn after the scope has ended, so it lies in the parent's coordinates, the ones
    // cellPlaced() gives to showPlaced().
    if (m_partners.secondFlyer)
        m_partners.secondFlyer->draw(render);
}

bool GPuzzle::isShowingMove() const {
    return is(Turn) || is(FadeTurn) || is(Return) || is(Move) || is(FadeMove) || is(Check);
}

std::optional<EarlyInput::Target> GPuzzle::pieceAt(GVec2f point) {
    const GVec2f local = globalToLocal(point);
    if (!hitTest(local))
        return std::nullopt;
    const GridPos slot = m_play.geometry.slotAt(toPicture(local));
    const CellGrid<Piece>& pieces = m_play.board.pieces;
    // The slot tells where the press was and the home which piece lay there. A piece in slot 3
    // that belongs in slot 7 gives 3 and 7.
    return EarlyInput::Target{pieces.indexOf(slot), pieces.indexOf(pieces[slot].home)};
}

bool GPuzzle::isOpenToInput() const {
    return takesInput() && !is(Beg) && !is(End) && !m_paused && !m_battle.endsGame();
}

void GPuzzle::react(const PuzzleInput::Reaction& reaction) {
    if (reaction.selects)
        engine().playSound(getParamInt("sDn", kNoId));
    if (reaction.next)
        state(*reaction.next);
}

bool GPuzzle::mouseDn(const PointerEvent& event) {
    if (isOpenToInput() && m_early.keepsPress(event))
        return keepsInput();
    // Noted for presses beside the picture too, since mouseUp() asks how far the view was panned.
    m_zoom.press(event.pos);
    return routePointer(&GObject::mouseDn, event, isOpenToInput(), [&](GVec2f point) {
        if (!hitTest(point))
            return false;
        // mouseMv() pans only if the press began on this puzzle, and this is how it knows.
        engine().press.follower = this;
        react(m_input.press(getState<State>(), toPicture(point), !m_zoom.isOn()));
        return keepsInput();
    });
}

bool GPuzzle::mouseUp(const PointerEvent& event) {
    if (m_early.keepsRelease(event))
        return keepsInput();
    // Let go before anything is decided, so that no press is left over when a child or a pause
    // takes the release.
    const bool wasPressed = m_input.letGo();
    const PointerEvent local = toLocal(event);
    const bool isOpen = isOpenToInput();
    const bool childTookIt = isOpen && pointerRoute().offerToChildren(&GObject::mouseUp, local);
    if (!isOpen || childTookIt || !wasPressed || !hitTest(local.pos)) {
        // A piece that is let go beside the picture, or during a pause, goes back.
        if (is(Drag))
            state(Return);
        return childTookIt;
    }
    // A release that ends a pan is not a click on a piece.
    if (!m_zoom.hasPannedBeyond(PuzzleInput::kDragDistance))
        react(m_input.release(getState<State>(), toPicture(local.pos)));
    return keepsInput();
}

/// Also over another object, which would keep the release to itself.
bool GPuzzle::capturedRelease(GVec2f screenPoint) {
    return (is(Drag) || m_early.isHeld()) && mouseUp({screenToParent(screenPoint)});
}

bool GPuzzle::mouseMv(const PointerEvent& event) {
    if (m_early.keepsMove(event))
        return keepsInput();
    if (!takesInput() || m_paused || !event.pressed || m_battle.endsGame())
        return false;
    if (m_zoom.isOn()) {
        // A drag that began beside the picture is meant for what lies there.
        if (engine().press.follower.get() != this)
            return false;
        m_zoom.pan(*this, event.pos);
        return keepsInput();
    }
    const auto reaction = m_input.drag(getState<State>(), toPicture(globalToLocal(event.pos)));
    // Without a reaction the move was of no use here and is left to others.
    if (reaction)
        react(*reaction);
    return reaction && keepsInput();
}

} // namespace tessarine::viewer
