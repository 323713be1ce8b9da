/*
 * Links a jigsaw to the timer, counters, flyers, battle and options that its parameters name, and
 * carries the state of a game between them and a save file. connect() has to run before the timer
 * and counters can be used, and joinBattle() before a file is read or written in a battle, since
 * the fight's number is part of the file name. Saving takes the current values from the displays,
 * and load() puts them back once readSave() has accepted the file. A win goes through
 * reportSolved() for the results and saveSolved() for the board.
 */
#include "viewer/games/jigsaw/PuzzlePartners.h"

#include "common/files/Entries.h"
#include "viewer/base/Log.h"
#include "viewer/base/SaveFile.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveObstacle.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/games/common/GameWiring.h"
#include "viewer/media/services/IGRating.h"
#include "viewer/widgets/basic/displays/CounterValue.h"

namespace tessarine::viewer::jigsaw {
namespace {

/// The counter itself may show only in the next frame what a script has just given.
int valueOf(const GCounter* counter) {
    return counter ? toInt(counter->getParam("val")) : 0;
}

int timeOf(const GTimer* timer) {
    return timer ? static_cast<int>(timer->value()) : 0;
}

void setValue(GCounter* counter, int value) {
    if (counter)
        counter->showCount(value);
}

/// What is stored by itself may have been added to since, as in a shop.
void restoreHelp(GCounter* counter, int value) {
    if (counter && counter->place().empty())
        setValue(counter, value);
}

} // namespace

void PuzzlePartners::connect() {
    const auto getCounter = [this](std::string_view key) {
        return findPartner<GCounter>(m_puzzle, key, "GPuzzle::getCounter() wrong counter");
    };
    m_timer = findPartner<GTimer>(m_puzzle, "timer", "GPuzzle::init() wrong timer");
    m_moves = getCounter("count");
    m_hints = getCounter("cntShw");
    m_placements = getCounter("cntSwp");
    const auto* flyer = m_puzzle.getParamObject<GFlyer>("fly");
    // Without a flyer the copy stays empty, and showPlaced() then shows nothing for the second
    // piece.
    secondFlyer = flyer ? PrivateCopy<GFlyer>(*flyer) : PrivateCopy<GFlyer>();
    if (secondFlyer)
        secondFlyer->start();
}

void PuzzlePartners::joinBattle(const PuzzleLevel& level) {
    GObject* opponent = findBattle(m_puzzle, "battle");
    // Set before the early return, because saveFile() puts this number into the name with or
    // without an opponent.
    m_fight = fightOf(m_puzzle, "battle");
    if (!opponent)
        return;
    // The battle starts after the puzzle, so only its parameters know its mode yet.
    const auto mode = static_cast<IBattle::Mode>(opponent->getParamInt("mode"));
    // Only the limit of the battle's own mode is passed on: a level of 90000 milliseconds gives 0
    // turns and 90 seconds in Time mode.
    limitBattle(opponent, mode == IBattle::Mode::Turns ? level.turns : 0,
                mode == IBattle::Mode::Time ? level.time / kMillisecondsPerSecond : 0);
}

void PuzzlePartners::setTimer(GTimer::State state) const {
    if (m_timer) {
        m_timer->state(state);
        m_timer->restWith(m_puzzle);
    }
}

void PuzzlePartners::pauseTimer() {
    // A timer that is already paused is left alone, or a second pause would remember Pause as the
    // state to go back to.
    if (!m_timer ||
        !(m_timer->is(GTimer::State::Run) || m_timer->is(GTimer::State::Alarm) || m_timer->is(GTimer::State::Fast)))
        return;
    m_timerPausedIn = m_timer->getState<GTimer::State>();
    setTimer(GTimer::State::Pause);
}

void PuzzlePartners::resumeTimer() {
    // The remembered state is dropped even if the timer has left Pause by other means, so it
    // cannot be applied at some later pause.
    const auto former = std::exchange(m_timerPausedIn, std::nullopt);
    if (former && m_timer && m_timer->is(GTimer::State::Pause))
        setTimer(*former);
}

// Pauses a running timer and then forgets its former state, which makes a later resumeTimer() do
// nothing.
void PuzzlePartners::stopTimer() {
    pauseTimer();
    m_timerPausedIn.reset();
}

void PuzzlePartners::awaitPlay() const {
    if (m_timer)
        m_timer->awaitPlay();
}

void PuzzlePartners::beginTimerAnew(const PuzzleLevel& level) const {
    if (m_timer)
        m_timer->beginAnew();
    applyLimits(level);
}

void PuzzlePartners::refill(const PuzzleLevel& level) const {
    beginTimerAnew(level);
    // With a maximum of 3, a stored 2 is filled up and a stored 7 is left as it is. A counter that
    // is not stored by itself goes to its maximum from either.
    for (GCounter* counter : {m_hints.get(), m_placements.get()}) {
        // Of stored help the player may have more, since he has bought or won it.
        if (counter && (counter->place().empty() || valueOf(counter) <= counter->getParamInt("max")))
            counter->state(GCounter::State::Max);
    }
    showScore(0);
}

void PuzzlePartners::applyLimits(const PuzzleLevel& level) const {
    if (m_timer && level.time > 0)
        m_timer->countDownFrom(level.time);
    // A limit of 20 starts the counter at 20, and countMove() takes from it. Without a limit, such
    // as -1, it starts at 0 and countMove() adds to it.
    setValue(m_moves, std::max(level.turns, 0));
}

void PuzzlePartners::countMove(const PuzzleLevel& level) const {
    if (m_moves)
        m_moves->state(level.turns > 0 ? GCounter::State::Dec : GCounter::State::Inc);
}

void PuzzlePartners::tellOfMove() const {
    reportMove(findBattle(m_puzzle, "battle"), m_puzzle);
}

bool PuzzlePartners::takeOne(GCounter* counter) {
    if (counter)
        counter->state(GCounter::State::Dec);
    // The limit is asked for after the step down, as it tells whether that step found anything to
    // take. Without a counter the help is unlimited.
    return !counter || !counter->metLimit();
}

void PuzzlePartners::showScore(int placedPieces) const {
    // Multiplied as double, since a large "sc" could overflow an int. At the default of 10, 12
    // placed pieces give 120.
    const int score = truncateToInt(static_cast<double>(placedPieces) * m_puzzle.getParamInt("sc", 10));
    setScoreValue(m_puzzle.getParamObject("scCnt"), score);
}

void PuzzlePartners::showPlaced(GVec2f point, bool second) const {
    GFlyer* flyer = second ? secondFlyer.get() : m_puzzle.getParamObject<GFlyer>("fly");
    // Without a flyer the sound is left out too.
    if (!flyer)
        return;
    flyer->setPosition(point);
    flyer->state(GFlyer::State::Begin);
    m_puzzle.engine().playSound(m_puzzle.getParamInt("sOk", kNoId));
}

bool PuzzlePartners::countsDown(const PuzzleLevel& level) const {
    // The timer may also count down by its own parameters, where the level sets no time.
    return m_timer && (level.time > 0 || (m_timer->getParamBool("reverse") && m_timer->getParamInt("val") > 0));
}

bool PuzzlePartners::hasUsedUpLimits(const PuzzleLevel& level) const {
    // countsDown() is false without a timer, which guards the access after it. metLimit() does not
    // tell which end of the counter was met, so the value is compared as well, here with 0 and in
    // hasMetMaximum() with the maximum.
    return (countsDown(level) && m_timer->value() <= 0) ||
           (level.turns > 0 && m_moves && m_moves->value <= 0 && m_moves->metLimit());
}

bool PuzzlePartners::hasMetMaximum() const {
    return m_moves && m_moves->metLimit() && m_moves->value >= m_moves->getParamInt("max");
}

void PuzzlePartners::reportSolved(const PuzzleLevel& level) const {
    // Comes first because it reads the timer and the moves counter, which the state change and the
    // stop below may alter.
    storeResults(level);
    if (IGRating* rating = m_puzzle.engine().rating; rating && m_puzzle.getParamBool("raiting"))
        rating->request();
    m_puzzle.setStateObjects("chg,nst");
    setTimer(GTimer::State::Stop);
    if (GObject* opponent = findBattle(m_puzzle, "battle"))
        opponent->say(&m_puzzle, battle::kWon, 0);
}

void PuzzlePartners::storeResults(const PuzzleLevel& level) const {
    GOptions* options = m_puzzle.engine().options();
    // Both parameters form the key. Game "jig" and level "3" put the mark under "jig.3", the best
    // time under "jig.3tm" and the fewest moves under "jig.3ct", in the player's own part of the
    // options if "prof" is set.
    if (!options || !m_puzzle.params().has("game") || !m_puzzle.params().has("level"))
        return;
    const auto path = [&](const std::string& key) {
        return m_puzzle.getParamBool("prof") ? options->playerPath(key) : key;
    };
    const auto keepLowest = [&](const std::string& key, std::int64_t value) {
        // A 0 stands for no result yet, so the first one is always taken and later ones only if
        // they are lower.
        if (const std::int64_t best = options->getInt64(path(key), 0); best == 0 || best > value)
            options->setInt64(path(key), value);
    };
    const std::int64_t time = m_timer ? m_timer->timeUsed() : 0;
    // Under a limit the counter shows what is left of it.
    const int moves = level.turns > 0 ? level.turns - valueOf(m_moves) : valueOf(m_moves);
    constexpr std::string_view kBestMark = "2";
    // Either record is enough. Each test asks for its display first, since the 0 used for a
    // missing one would pass as a record.
    const bool isBest =
        (m_timer && time <= m_puzzle.getParamInt("tmBest")) || (m_moves && moves <= m_puzzle.getParamInt("ctBest"));
    const std::string_view mark = isBest ? kBestMark : "1";
    const std::string key = m_puzzle.getParamStr("game") + "." + m_puzzle.getParamStr("level");

    options->setStr(path("last_game.star0"), mark);
    // A best mark once earned is not replaced by a later plain one.
    if (options->getStr(path(key)) != kBestMark)
        options->setStr(path(key), mark);
    if (m_timer)
        keepLowest(key + "tm", time);
    if (m_moves) {
        options->setInt(path("last_game.counter"), m_moves->value);
        keepLowest(key + "ct", moves);
    }
}

void PuzzlePartners::saveSolved(const PuzzleBoard& board, const PuzzleLevel& level) const {
    const bool isFought = findBattle(m_puzzle, "battle");
    // First the win, or a kill would leave a whole picture that has never told of it.
    if (GOptions* options = m_puzzle.engine().options()) {
        // The start time marks the run in which the puzzle was solved. load() compares it with
        // that of the current run, so after a restart the whole board is no longer brought back.
        if (!isFought)
            options->setPlayerInt64(solvedKey(board, level), m_puzzle.engine().programStartTime);
        // A failure is logged there, and the next save tries again.
        (void)options->save(&m_puzzle, CloudSave::No, "state final");
    }
    isFought ? forget(board, level) : save(board);
    saveSoon(m_puzzle.engine());
}

std::string PuzzlePartners::solvedKey(const PuzzleBoard& board, const PuzzleLevel& level) const {
    // The file's stem brings picture, shape, player and fight into the key. Puzzle 7 at level 3
    // with the file "p12_3_4_4_0.puz" gives "solved_puzzles.p7_3_p12_3_4_4_0".
    return formatText("solved_puzzles.p%d_%d_%s", m_puzzle.id(), level.number, saveFile(board).stem().string().c_str());
}

std::filesystem::path PuzzlePartners::saveFile(const PuzzleBoard& board) const {
    const GOptions* options = m_puzzle.engine().options();
    return m_puzzle.engine().host.userFolder() /
           PuzzleSave::fileName(m_puzzle.clip.res(), board, options ? options->currentPlayer() : 0, m_fight);
}

void PuzzlePartners::save(const PuzzleBoard& board) const {
    // The values go by position into the fields of PuzzleSave. Four of them are plain ints, so a
    // changed order there would still compile and mix them up here.
    write({board, timeOf(m_timer), valueOf(m_moves), valueOf(m_hints), valueOf(m_placements),
           limitOf(findBattle(m_puzzle, "battle"))});
}

void PuzzlePartners::saveUse(const PuzzleBoard& board, bool betweenMoves) const {
    // The stored board is kept and only the numbers beside it are renewed. The argument just gives
    // the shape and the file name.
    std::optional<PuzzleSave> saved = readSave(board);
    if (!saved || saved->board.isSolved())
        return;
    saved->time = timeOf(m_timer);
    saved->hints = valueOf(m_hints);
    saved->limit = limitOf(findBattle(m_puzzle, "battle"));
    // During a move these counters may be ahead of the stored board: with 5 moves saved and 6 on
    // the counter, the file keeps 5.
    if (betweenMoves) {
        saved->moves = valueOf(m_moves);
        saved->placements = valueOf(m_placements);
    }
    write(*saved);
}

void PuzzlePartners::write(const PuzzleSave& save) const {
    const std::filesystem::path file = saveFile(save.board);
    if (SaveObstacle::keeps(m_puzzle.engine(), file))
        return;
    if (const Status written = writeSave(file, save.encode()); !written) {
        logMessage("\nGPuzzle::save()> can't open file");
        logError("The puzzle cannot be saved: %s", written.reason().c_str());
    }
}

void PuzzlePartners::forget(const PuzzleBoard& board, const PuzzleLevel& level) const {
    // Never looked at, so a board that has no file is no failure here.
    std::error_code missing;
    if (!SaveObstacle::keeps(m_puzzle.engine(), saveFile(board)))
        removeEntry(saveFile(board), missing);
    // The stamp has to go with the file, because load() returns true for a matching stamp even
    // when there is no save.
    if (GOptions* options = m_puzzle.engine().options();
        options && !options->getPlayerStr(solvedKey(board, level)).empty())
        options->setPlayerStr(solvedKey(board, level), "");
}

std::optional<PuzzleSave> PuzzlePartners::readSave(const PuzzleBoard& shape) const {
    std::error_code missing;
    // For a missing file file_size() returns the largest possible number, so this one test turns
    // away missing and oversized files before anything is read.
    if (std::filesystem::file_size(saveFile(shape), missing) > PuzzleSave::largestFile(shape))
        return std::nullopt;
    // A failed read becomes empty bytes, which decode() refuses by their length.
    return PuzzleSave::decode(SaveObstacle::read(m_puzzle.engine(), saveFile(shape)).valueOr({}), shape);
}

bool PuzzlePartners::load(PuzzleBoard& board, const PuzzleLevel& level) const {
    const Engine& engine = m_puzzle.engine();
    const bool isSolved =
        !findBattle(m_puzzle, "battle") && engine.options() &&
        engine.options()->getPlayerStr(solvedKey(board, level)) == std::to_string(engine.programStartTime);
    // Each refusal below leaves the board untouched and returns whether it was solved in this run.
    // A solved board is accepted with no time left, as it needs none, but a battle limit of 0 is
    // refused in both cases.
    const std::optional<PuzzleSave> saved = readSave(board);
    // From an earlier run, a solved one would lock the game, and one without time would be lost at once.
    if (!saved || saved->board.isSolved() != isSolved || saved->limit.left == 0 ||
        (!isSolved && countsDown(level) && saved->time <= 0))
        return isSolved;
    board = saved->board;
    // Sets the full limits first, which the saved values then replace: a countdown from 60000 with
    // 25000 saved goes on from 25000.
    applyLimits(level);
    if (m_timer)
        m_timer->setTime(saved->time);
    setValue(m_moves, saved->moves);
    restoreHelp(m_hints, saved->hints);
    restoreHelp(m_placements, saved->placements);
    restoreLimit(findBattle(m_puzzle, "battle"), saved->limit);
    return true;
}

} // namespace tessarine::viewer::jigsaw
