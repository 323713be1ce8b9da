/*
 * Joins the rules of the word grid to the machines that show its letters; a letter's id is the
 * index for both. Pressing two letters or hinting at one stores a task. `beginExchange` then
 * starts the flights and `finishExchange` changes the grid, so the caller has to wait between them
 * until the field is no longer busy. A drop changes the grid at once, without a flight.
 */
#include "viewer/games/words/WordField.h"

#include <algorithm>

namespace tessarine::viewer::words {

// The cell side is the largest whole number that fits both ways: an area of 500 by 300 with 6
// columns and 4 rows gives min(83.3, 75) = 75. It is computed from `m_rules`, which must be
// initialised first, as it takes over the level's grid.
WordField::WordField(WordLevel level, const GMachine& letterMachine, GVec2f area)
    : m_rules(std::move(level.grid), level.scores, level.moves), m_swapPath(letterMachine.params()),
      m_cellSide(std::trunc(std::min(area.x / static_cast<float>(m_rules.grid().cols),
                                     area.y / static_cast<float>(m_rules.grid().rows)))) {
    for (LetterId letter = 0; letter < m_rules.grid().letters.size(); ++letter) {
        m_machines.emplace_back(letterMachine)->setScale(1, 1);
        putBack(letter);
    }
}

GVec2f WordField::size() const {
    return GVec2f{static_cast<float>(m_rules.grid().cols), static_cast<float>(m_rules.grid().rows)} * m_cellSide;
}

GVec2f WordField::centreOf(LetterId letter) const {
    const GridPos cell = m_rules.grid().letters[letter].cell;
    const float half = std::trunc(m_cellSide / 2);
    return {static_cast<float>(cell.col) * m_cellSide + half, static_cast<float>(cell.row) * m_cellSide + half};
}

/// The first letter in play that passes a test.
template <typename Test>
std::optional<LetterId> WordField::findLetter(Test test) const {
    for (LetterId letter = 0; letter < m_machines.size(); ++letter) {
        if (m_rules.grid().isInPlay(letter) && test(letter))
            return letter;
    }
    return std::nullopt;
}

std::optional<LetterId> WordField::findSelected() const {
    return findLetter([this](LetterId letter) { return machine(letter).isChosen(); });
}

void WordField::unselect() {
    if (const std::optional<LetterId> selected = findSelected())
        m_machines[*selected]->setMode(Mode::Unselected);
    release();
}

// With a side of 75 the first two centres lie at 37 and 112, so their cells meet at 74.5. A point
// exactly there belongs to neither.
std::optional<LetterId> WordField::letterAt(GVec2f point) const {
    const GRectf cell{-m_cellSide / 2, -m_cellSide / 2, m_cellSide, m_cellSide};
    return findLetter([&](LetterId letter) { return cell.strictlyContains(point - centreOf(letter)); });
}

bool WordField::press(GVec2f point) {
    const std::optional<LetterId> pressed = letterAt(point);
    if (!pressed || m_rules.isOutOfMoves())
        return false;
    // Asked before the pressed letter changes its mode, or that letter could be taken for the
    // earlier choice.
    const std::optional<LetterId> selected = findSelected();
    m_machines[*pressed]->setMode(selected == pressed ? Mode::Unselected : Mode::Selected);
    if (selected && selected != pressed) {
        m_task = {*selected, *pressed, true};
        release();
        return true;
    }
    m_held = pressed;
    m_pressPoint = point;
    return false;
}

// A drag starts beyond 15 in either direction: 10 across and 16 down is enough, 15 is not. Once
// begun, it goes on even if the pointer returns.
bool WordField::drag(GVec2f point) {
    constexpr float kDragDistance = 15;
    const GVec2f way = point - m_pressPoint;
    // Also while its script for the press still runs: a quick drag would be lost.
    if (m_held && std::max(std::abs(way.x), std::abs(way.y)) > kDragDistance)
        m_dragged = m_held;
    if (!m_dragged)
        return false;
    const LetterId dragged = *m_dragged;
    m_machines[dragged]->setMode(Mode::Dragged);
    m_machines[dragged]->setPosition(centreOf(dragged) + way);
    m_dropTarget = findDropTarget(dragged);
    return true;
}

// Finds the letter whose place is nearest, if it is nearer than the dragged letter's own place and
// less than a cell side away. With a side of 75, a drag of 40 to the right leaves 40 to its own
// centre and 35 to the neighbour's, which wins; after 30 none does. Equal characters are passed
// over, since exchanging them changes nothing.
std::optional<LetterId> WordField::findDropTarget(LetterId dragged) const {
    const WordGrid& grid = m_rules.grid();
    std::optional<LetterId> nearest;
    // Over its own place it goes back there.
    float best = std::min(m_cellSide, (centreOf(dragged) - machine(dragged).position()).length());
    for (LetterId letter = 0; letter < grid.letters.size(); ++letter) {
        const float distance = (centreOf(letter) - machine(dragged).position()).length();
        if (distance < best && grid.isInPlay(letter) &&
            grid.letters[letter].character != grid.letters[dragged].character) {
            best = distance;
            nearest = letter;
        }
    }
    return nearest;
}

bool WordField::drop(bool exchanges) {
    const std::optional<LetterId> dragged = std::exchange(m_dragged, std::nullopt);
    const std::optional<LetterId> target = std::exchange(m_dropTarget, std::nullopt);
    if (!dragged)
        return false;
    putBack(*dragged);
    if (target && exchanges)
        return exchange({*dragged, *target, true});
    m_machines[*dragged]->setMode(Mode::Unselected);
    return false;
}

// The letters are put back after the rules have swapped them, so that they land in their new
// cells. The answer is true only for an exchange that was done and counts as a move.
bool WordField::exchange(TaskSwap task) {
    const bool done = m_rules.swapLetters(task.one, task.other, task.counts);
    for (const LetterId letter : {task.one, task.other}) {
        putBack(letter);
        m_machines[letter]->setMode(done ? Mode::Unselected : Mode::Idle);
    }
    return done && task.counts;
}

// The grid still has the old places here, so each letter flies to the other's centre. A pair that
// is not allowed is only unselected. The task stays for `finishExchange`.
void WordField::beginExchange() {
    if (!m_task)
        return;
    const auto [one, other, counts] = *m_task;
    const bool allowed = m_rules.grid().canExchange(one, other);
    for (const auto& [from, to] : {std::pair(one, other), std::pair(other, one)}) {
        if (allowed)
            m_machines[from]->fly(m_swapPath.between(centreOf(from), centreOf(to)));
        else
            m_machines[from]->setMode(Mode::Unselected);
    }
}

bool WordField::finishExchange() {
    // A script need not end its flight exactly on the cell.
    for (LetterId letter = 0; letter < m_machines.size(); ++letter) {
        if (machine(letter).mode() == Mode::Flying)
            putBack(letter);
    }
    // A word hint leaves no task, so it gets false here and is not counted as a move.
    return m_task && exchange(*std::exchange(m_task, std::nullopt));
}

bool WordField::hintLetter() {
    const std::optional<WordRules::Exchange> pair = m_rules.hintLetter();
    if (!pair)
        return false;
    // The player's choice is undone before the hinted letters are selected, or `findSelected`
    // could find one of those instead.
    unselect();
    m_task = {pair->first, pair->second, false};
    for (const LetterId letter : {pair->first, pair->second}) {
        m_machines[letter]->isHint = true;
        m_machines[letter]->setMode(Mode::Selected);
    }
    return true;
}

bool WordField::hintWord() {
    const std::vector<WordRules::Exchange> changes = m_rules.hintWord();
    if (changes.empty())
        return false;
    unselect();
    // The grid already holds the new places. Each letter is set on the cell it came from, which
    // `origin` now holds, and flies to its own.
    for (const auto& [letter, origin] : changes) {
        m_machines[letter]->setPosition(centreOf(origin));
        m_machines[letter]->fly(m_swapPath.between(centreOf(origin), centreOf(letter)));
    }
    return true;
}

bool WordField::checkWords() {
    const bool allSolved = m_rules.checkWords();
    const WordGrid& grid = m_rules.grid();
    for (LetterId id = 0; id < grid.letters.size(); ++id) {
        const Letter& letter = grid.letters[id];
        // Letters are marked one by one while `m_showsCorrect` is set, and otherwise only as part
        // of a solved word.
        const bool marked = m_showsCorrect ? letter.isCorrect() : grid.words[letter.word].solved;
        m_machines[id]->setMode(marked ? Mode::Correct : Mode::Idle);
    }
    return allSolved;
}

void WordField::advance(float dt) {
    for (const PrivateCopy<LetterMachine>& letter : m_machines)
        letter->timer(dt);
}

bool WordField::isBusy() const {
    return std::ranges::any_of(m_machines, [](const auto& letter) { return letter->isBusy(); });
}

} // namespace tessarine::viewer::words
