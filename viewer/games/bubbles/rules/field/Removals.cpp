/*
 * Chooses the bubbles that a shot, a bomb or a row removal takes, and mostly gives them a state
 * and a countdown instead of erasing them. The operations share the bubble's `delay` as scratch
 * space: it is first a mark, with 0 for untouched and 1, 2, 3 for the order, and then becomes a
 * waiting time. Old marks are therefore cleared before a new numbering starts. Matches, mines and
 * colour bombs also wake snowflakes and can pop what is left alone, while bubbles that have lost
 * their hold stay until `dropUnattached` is called.
 */
#include "viewer/games/bubbles/rules/field/Removals.h"

#include "viewer/base/Log.h"

namespace tessarine::viewer::bubbles {
namespace {

using State = GBSBubble::State;

/// The steps between a removal's last pop and the first of the bubbles that it leaves alone.
constexpr int kIsolatedPause = 10;
/// The steps between two marks of a bomb.
constexpr int kBlastPace = 2;
constexpr int kPaintedGroups = 4;

bool isSnowflake(const GBSBubble& bubble) {
    return bubble.kind == BSFunc::Snowflake;
}

} // namespace

void Removals::mark(std::span<const Cell> cells) {
    m_field.clearMarks();
    int next = 0;
    for (const Cell cell : cells)
        m_field.at(cell).delay = ++next;
}

template <typename Test>
std::vector<Cell> Removals::wake(std::span<const Cell> cells, Test&& test) {
    std::vector<Cell> woken;
    for (const Cell from : cells) {
        // Neighbours count on from the cell's own mark: around a cell marked 3 they get 3, 4, 5.
        // An unmarked cell counts as 1, since a mark of 0 would leave the woken bubble looking
        // untouched.
        int next = std::max(m_field.at(from).delay, 1);
        for (const Cell cell : m_field.geometry().spreadFrom(from)) {
            if (GBSBubble& bubble = m_field.at(cell); bubble.delay == 0 && test(bubble)) {
                bubble.delay = next++;
                woken.push_back(cell);
            }
        }
    }
    return woken;
}

std::vector<Cell> Removals::wakeSleepers(std::span<const Cell> group) {
    // The first cell of the group spreads last here, so a snowflake that also touches another
    // member takes its mark from that one. The group must not be empty.
    if (!m_field.isSecond()) {
        std::vector<Cell> woken = wake(group.subspan(1), isSnowflake);
        std::ranges::copy(wake(group.first(1), isSnowflake), std::back_inserter(woken));
        return woken;
    }
    std::vector<Cell> woken = wake(group, isSnowflake);
    // Must run before `popOrBump`, which may raise the colour that the ghosts copy from the first
    // cell.
    for (const Cell ghost : wake(group, std::mem_fn(&GBSBubble::isGhost))) {
        m_field.at(ghost).color = m_field.at(group.front()).color;
        woken.push_back(ghost);
    }
    return woken;
}

void Removals::popOrBump(GBSBubble& bubble, int delay) const {
    const FieldRules& rules = m_field.rules;
    // With a top number set, a 3 becomes a 4 and stays; a bubble pops only if it already has the
    // top number or the highest colour. A top number of 0 turns counting off.
    if (rules.topNumber == 0 || bubble.color == rules.topNumber || bubble.color == kHighestColor) {
        bubble.pop(delay);
        return;
    }
    bubble.wait(State::Bumping, rules.bump.immediate ? 0 : delay);
    bubble.previousNumber = bubble.color++;
    bubble.elapsed = 0;
}

int Removals::removeMatch(Cell landed) {
    const int color = m_field.at(landed).color;
    if (color <= 0 || m_field.at(landed).state == State::WaitToPop)
        return 0;
    const std::span<const Cell> group = m_finder.find(landed, color);
    const bool pops = m_finder.pops(group);
    // The empty span still clears the marks of an earlier operation when nothing pops.
    mark(pops ? group : group.first(0));
    if (!pops)
        return 0;

    // A directional bubble goes with any shot, but does not make a pair a group.
    const auto isDirectional = [this](Cell cell) { return m_field.at(cell).kind == BSFunc::Directional; };
    const int size = static_cast<int>(group.size());
    // Three bubbles with one directional give 3 - 1 = 2, which is not full: only the landed and
    // the directional one are popped or bumped, and the third goes back to mark 0.
    const bool full = size - std::ranges::count_if(group, isDirectional) > 2;
    const FieldRules& rules = m_field.rules;
    const auto paced = [&](int mark) { return rules.pace.first + rules.pace.between * (mark - 1); };
    // The sleepers are woken while the group still has its plain marks, because `wake` counts on
    // from them. With `first` 4 and `between` 3, marks 1, 2, 3 become 4, 7, 10 steps.
    for (const Cell cell : wakeSleepers(group))
        m_field.at(cell).delay = full ? paced(m_field.at(cell).delay) : 0;
    for (const Cell cell : group) {
        GBSBubble& bubble = m_field.at(cell);
        if (full || cell == landed || isDirectional(cell))
            popOrBump(bubble, paced(bubble.delay));
        else
            bubble.delay = 0;
    }
    if (rules.popIsolated)
        popIsolated(size + kIsolatedPause);
    m_field.removed[color] += size;
    return size;
}

int Removals::bestColor(Cell landed) {
    int best = 0;
    std::size_t most = 0;
    for (int color = 1; color <= ColorSet::kHighest; ++color) {
        // Tries each colour as if the cell held it. The strict comparison keeps the lowest colour
        // on a tie.
        if (const auto group = m_finder.find(landed, color); m_finder.pops(group) && group.size() > most) {
            most = group.size();
            best = color;
        }
    }
    return best;
}

// The cells must be marked already, as the marks set the pace: mark 1 waits 2 steps, mark 5 waits
// 10. The bomb goes at once, but still counts in `removed` and in the result.
int Removals::blast(Cell bomb, std::span<const Cell> cells) {
    for (const Cell cell : cells) {
        GBSBubble& bubble = m_field.at(cell);
        ++m_field.removed[bubble.color];
        if (cell == bomb)
            m_field.clear(cell);
        else
            bubble.pop(kBlastPace * bubble.delay);
    }
    const int count = static_cast<int>(cells.size());
    if (m_field.rules.popIsolated)
        popIsolated(count + kIsolatedPause);
    // Comes last because a woken snowflake has a mark, and `popIsolated` would no longer accept it
    // as support for its neighbours.
    wake(cells, isSnowflake);
    return count;
}

int Removals::explode(Cell landed, int radius) {
    m_field.clearMarks();
    std::vector<Cell> hit;
    for (int down = -radius; down <= radius; ++down) {
        const int row = landed.row + down;
        const int width = 2 * radius + 1 - std::abs(down);
        // The rows form a hexagon, with widths 2, 3, 2 for radius 1. Odd distances lie half a cell
        // aside: around column 4 the outer rows cover columns 3 and 4, or 4 and 5 if the landed
        // cell is shifted.
        const int first = landed.column - width / 2 + (down % 2 != 0 && landed.isShifted() ? 1 : 0);
        for (Cell cell{row, first}; cell.column < first + width; ++cell.column) {
            if (!m_field.geometry().contains(cell) || m_field.at(cell).isEmpty() || m_field.at(cell).isFixed())
                continue;
            const int across = cell.column - landed.column;
            // Squared distance plus 1 makes the pops run outwards: 1 at the centre, 2 beside it, 5
            // two columns away. Cells at the same distance share a mark.
            m_field.at(cell).delay = down * down + across * across + 1;
            hit.push_back(cell);
        }
    }
    return blast(landed, hit);
}

int Removals::commonestAround(Cell cell, int nextColor) const {
    const int highest = highestColor(m_field.generation());
    ColorCounts counts{};
    for (const GBSBubble& bubble : m_field.cells())
        ++counts[bubble.color];
    ++counts[nextColor];
    if (logEnabled()) {
        logMessage("\n%s::ColorsCount(cols): %s", m_field.isSecond() ? "GBS2Field" : "GBSField",
                   joinInts(std::span(counts).first(highest + 1), " ").c_str());
    }
    // The counts cover the whole field, but a colour can win only if a plain neighbour has it. On
    // a tie the neighbour visited first stays.
    int chosen = 0;
    for (const Cell each : m_field.geometry().around(cell)) {
        const GBSBubble& bubble = m_field.at(each);
        if (bubble.kind == BSFunc::Plain && bubble.color >= 1 && bubble.color <= highest &&
            (chosen == 0 || counts[bubble.color] > counts[chosen]))
            chosen = bubble.color;
    }
    return chosen;
}

int Removals::removeColorAround(Cell landed, int nextColor) {
    const int color = commonestAround(landed, nextColor);
    if (color == 0) {
        m_field.clearMarks();
        ++m_field.removed[m_field.at(landed).color];
        m_field.clear(landed);
        return 0;
    }
    std::vector<Cell> hit =
        m_field.collect([&](const GBSBubble& bubble) { return bubble.color == color && m_field.isMatchable(bubble); });
    // The bomb may have the chosen colour itself. This puts it in the list exactly once, at the
    // front, where it gets mark 1.
    std::erase(hit, landed);
    hit.insert(hit.begin(), landed);
    mark(hit);
    return blast(landed, hit);
}

int Removals::removeDiagonals(Cell landed) {
    if (m_field.at(landed).state == State::WaitToPop)
        return 0;
    mark({&landed, 1});
    int next = 2;
    int found = 0;
    for (const bool leftward : {true, false}) {
        // Both lines start one row up in the same column, so the second passes over the cell that
        // the first has marked. If that cell is empty the line ends there; otherwise later gaps
        // are crossed.
        for (Cell cell{landed.row - 1, landed.column}; m_field.geometry().contains(cell); --cell.row) {
            if (GBSBubble& bubble = m_field.at(cell); bubble.color > 0 && bubble.delay == 0) {
                bubble.delay = next++;
                ++found;
            }
            if (found == 0)
                break;
            // Rows are offset by half a cell, so a slanted line changes column on every other row.
            if (cell.isShifted() != leftward)
                cell.column += leftward ? -1 : 1;
        }
        --next;
    }
    // The landed cell goes as well, through its mark 1, but is not in the returned count.
    for (GBSBubble& bubble : m_field.cells()) {
        if (bubble.delay > 0)
            bubble.wait(State::WaitToPop, kBlastPace * bubble.delay);
    }
    return found;
}

int Removals::paintGroup(Cell landed) {
    mark({&landed, 1});
    std::vector<Cell> painted{landed};
    // Each pass takes one colour beside the landed bubble and what is connected to it in that
    // colour. Neighbours of the landed bubble's own colour use up a pass too.
    for (int pass = 0; pass < kPaintedGroups; ++pass) {
        int adopted = 0;
        const auto spread = [&](Cell from) {
            for (const Cell cell : m_field.geometry().spreadFrom(from)) {
                GBSBubble& bubble = m_field.at(cell);
                if (bubble.delay != 0 || bubble.color == 0 || (adopted != 0 && bubble.color != adopted))
                    continue;
                adopted = bubble.color;
                painted.push_back(cell);
                bubble.delay = static_cast<int>(painted.size());
            }
        };
        // `next` is taken before `spread(landed)` adds cells, so the flood does not continue from
        // the groups of earlier passes.
        std::size_t next = painted.size();
        for (spread(landed); next < painted.size(); ++next)
            spread(painted[next]);
    }
    for (const Cell cell : painted) {
        GBSBubble& bubble = m_field.at(cell);
        bubble.init(m_field.geometry(), m_field.at(landed).color);
        bubble.wait(State::Recolored, kBlastPace * bubble.delay);
    }
    return static_cast<int>(painted.size());
}

int Removals::removeBottomRows(int count) {
    constexpr int kPace = 3;
    constexpr int kFirstDelay = 2;
    m_field.clearMarks();
    // A negative count starts below the used rows, and too large a count starts at row 0. The
    // delays then run 2, 5, 8.
    const int firstRow = std::max(m_field.usedRows() - std::max(count, 0), 0);
    int popped = 0;
    for (GBSBubble& bubble : m_field.cells().subspan(m_field.geometry().indexOf({firstRow, 0}))) {
        if (bubble.color > 0)
            bubble.pop(kPace * popped++ + kFirstDelay);
    }
    return popped;
}

bool Removals::supports(const GBSBubble& bubble) const {
    return bubble.color > 0 && bubble.delay == 0 && !bubble.isPopping() && (bubble.pin == 0 || !m_field.isSecond());
}

int Removals::popIsolated(int firstDelay) {
    int popped = 0;
    for (const Cell cell : m_field.occupiedCells()) {
        GBSBubble& bubble = m_field.at(cell);
        // Two bubbles that support each other both stay, even if nothing else touches them.
        if (bubble.delay == 0 && bubble.isPlaying() && !bubble.isPopping() && bubble.state != State::Bumping &&
            std::ranges::none_of(m_field.geometry().around(cell),
                                 [&](Cell each) { return supports(m_field.at(each)); }))
            bubble.pop(firstDelay + popped++);
    }
    return popped;
}

std::vector<bool> Removals::findAttached() const {
    const Geometry& geometry = m_field.geometry();
    std::vector<bool> isAttached(m_field.cells().size());
    std::vector<Cell> attached;
    const auto attach = [&](Cell cell) {
        isAttached[geometry.indexOf(cell)] = true;
        attached.push_back(cell);
    };
    for (const Cell cell : m_field.occupiedCells()) {
        if (m_field.at(cell).isFixed() || (cell.row <= m_field.rules.anchorRow && m_field.at(cell).color > 0))
            attach(cell);
    }
    // An index is used because `attach` grows the vector during the walk. Flagging a cell as it is
    // queued keeps it from being queued twice, so the loop ends.
    for (std::size_t next = 0; next < attached.size(); ++next) {
        for (const Cell cell : geometry.spreadFrom(attached[next])) {
            if (m_field.at(cell).color > 0 && !isAttached[geometry.indexOf(cell)])
                attach(cell);
        }
    }
    return isAttached;
}

bool Removals::hasUnattached() const {
    const std::vector<bool> isAttached = findAttached();
    for (int index = 0; index < std::ssize(isAttached); ++index) {
        if (!isAttached[index] && m_field.cells()[index].color > 0)
            return true;
    }
    return false;
}

int Removals::dropUnattached(bool splash) {
    constexpr int kDropSpread = 5;
    const Geometry& geometry = m_field.geometry();
    const std::vector<bool> isAttached = findAttached();
    m_field.clearMarks();
    int dropped = 0;
    // Lower rows go first: the first bubble waits 1 to 5 steps, the second 2 to 6. Each takes one
    // draw from the logic dice, so the scan order decides who gets which delay.
    for (int row = geometry.rows - 1; row >= 0; --row) {
        for (Cell cell{row, 0}; cell.column < geometry.columns; ++cell.column) {
            GBSBubble& bubble = m_field.at(cell);
            if (isAttached[geometry.indexOf(cell)] || bubble.color <= 0)
                continue;
            ++m_field.removed[bubble.color];
            bubble.wait(splash ? State::WaitToSplash : State::WaitToFade,
                        ++dropped + m_field.dice().logic.below(kDropSpread));
        }
    }
    return dropped;
}

} // namespace tessarine::viewer::bubbles
