/*
 * Holds the cells of the field, row by row, beside a mesh with one node for each cell. The mesh
 * computes the swinging, and its positions are then copied into the bubbles, so a change of place
 * must reach both. Each step, update() advances the bubbles, passes bursting and falling ones to
 * the particles and empties their cells. The remaining methods fill the field or answer questions
 * about it, such as whether it is cleared or has overflowed.
 */
#include "viewer/games/bubbles/rules/field/GBSField.h"

#include "viewer/base/Log.h"
#include "viewer/games/bubbles/rules/field/Particles.h"

#include <chrono>

namespace tessarine::viewer::bubbles {
namespace {

using State = GBSBubble::State;

// Every pass draws from the logic dice, so another number would change the field that a seed
// gives.
constexpr int kShuffles = 3;

bool isColored(const GBSBubble& bubble) {
    return bubble.color > 0;
}

} // namespace

void GBSField::layout(const Geometry& geometry, const Physics& physics) {
    m_geometry = geometry;
    // Must come before the rows are added, since addRow() reads the heights of the nodes.
    m_mesh.build(physics);
    m_cells = {};
    for (int row = 0; row < m_geometry.rows; ++row)
        addRow(row);
    removed = jokersRemoved = {};
    shifting = false;
}

void GBSField::addRow(int row) {
    // Odd rows stand half a cell to the right, which makes the hexagonal pattern.
    const float left = m_geometry.leftWall() + static_cast<float>(row % 2 * m_geometry.radius);
    for (int column = 0; column < m_geometry.columns; ++column) {
        m_cells.push_back({.position = {left + static_cast<float>(column * m_geometry.cellWidth),
                                        m_mesh.node({row, column}).rest.y}});
    }
}

void GBSField::appendRow() {
    // Both the geometry and the mesh must have the new row before addRow() asks for its nodes.
    ++m_geometry.rows;
    m_mesh.appendRow();
    addRow(m_geometry.rows - 1);
}

void GBSField::shiftY(float distance) {
    m_mesh.shiftY(distance);
    // The bubbles move along at once, without waiting for the next copy from the mesh.
    for (GBSBubble& bubble : m_cells)
        bubble.position.y += distance;
}

void GBSField::fillRandom(int lines, int colorCount) {
    const int count = lines * m_geometry.columns;
    // Colours are dealt as evenly as possible: 10 cells and 3 colours give a share of 3, and the
    // tenth cell gets colour 1. `colorCount` must not be 0.
    const int share = count / colorCount;
    std::vector<GBSBubbleInfo> pool(count);
    for (int i = 0; i < count; ++i)
        pool[i].color = 1 + (i < share * colorCount ? i / share : i - share * colorCount);
    for (int pass = 0; pass < kShuffles; ++pass)
        m_dice.logic.shuffle(pool);
    fill(pool, colorCount);
}

void GBSField::fill(std::span<const GBSBubbleInfo> cells, int colorCount) {
    // A random cell never starts with the number that pops.
    const int choices = std::max(rules.topNumber > 0 ? colorCount - 1 : colorCount, 1);
    for (int index = 0; index < std::ssize(m_cells); ++index) {
        // Cells beyond the end of the list become empty, and surplus entries are ignored.
        const GBSBubbleInfo info = index < std::ssize(cells) ? cells[index] : GBSBubbleInfo{};
        GBSBubble& bubble = m_cells[index];
        // Everything but the position is reset, so no state, label or bomb survives from an
        // earlier bubble.
        bubble = {.position = bubble.position, .pin = info.pin, .kind = info.kind, .direction = info.direction};
        bubble.init(m_geometry,
                    info.color == GBSBubbleInfo::kRandomColor ? 1 + m_dice.visual.below(choices) : info.color);
        // An empty cell stays Hidden, which isIdle() and allHidden() depend on.
        if (!bubble.isEmpty())
            bubble.setState(State::Shown);
    }
}

void GBSField::clear(Cell cell) {
    // Brings the node back first, because the new bubble takes its place from there.
    m_mesh.reset(cell);
    at(cell) = {.position = m_mesh.node(cell).rest};
}

void GBSField::remove(Cell cell) {
    // Has to precede clear(), which wipes the kind and colour that are counted.
    countJoker(at(cell));
    clear(cell);
}

void GBSField::clearMarks() {
    for (GBSBubble& bubble : m_cells)
        bubble.delay = 0;
}

void GBSField::copyBubble(GBSBubble& target, const GBSBubble& source) {
    // Unused, but a seed gives its game only with this draw.
    m_dice.visual.next();
    target.init(m_geometry, source.color);
    // init() has set the size to 0. The state and position are left to the caller.
    target.size = target.fullSize;
    target.pin = source.pin;
    target.kind = source.kind;
    target.direction = source.direction;
    target.bomb = source.bomb;
    target.label = source.label;
}

void GBSField::settle(Cell cell, const GBSBubble& shot) {
    GBSBubble& bubble = at(cell);
    copyBubble(bubble, shot);
    bubble.setState(State::Shown);
    // The node starts where the shot arrived and keeps its speed, so the bubble swings into place
    // instead of jumping there.
    bubble.position = m_mesh.node(cell).position = shot.position;
    m_mesh.node(cell).velocity = shot.velocity;
}

void GBSField::setStateShuffled(State state, int pace, std::vector<Cell> chosen) {
    m_dice.visual.shuffle(chosen);
    // The pace is a percentage of steps per bubble: at 50, with kPercent at 100, the first four
    // wait 0, 0, 1 and 1 steps.
    for (int place = 0; place < std::ssize(chosen); ++place)
        at(chosen[place]).wait(state, place * pace / kPercent);
}

int GBSField::update(Particles& particles) {
    int heard = 0;
    for (int index = 0; index < std::ssize(m_cells); ++index) {
        GBSBubble& bubble = m_cells[index];
        // Resting bubbles, the usual case, need no animation step.
        if (bubble.state != State::Shown && bubble.state != State::Hidden)
            bubble.update(rules.bump);
        // Undoes any swing of what is fixed in place. A thorn is let go while the field is
        // shifting.
        if (bubble.pin != 0 || bubble.kind == BSFunc::Hole || (bubble.kind == BSFunc::Thorn && !shifting)) {
            GBSPNode& node = m_mesh.node(m_geometry.cellOf(index));
            node.position = node.rest;
        }
        if (bubble.state != State::Bursting && bubble.state != State::Splashing && bubble.state != State::Fading)
            continue;
        // Clears the flag as it is read, so a burst that has to stay for several steps is heard
        // once.
        heard += bubble.state == State::Bursting && std::exchange(bubble.notify, false);
        const Cell cell = m_geometry.cellOf(index);
        // A refused bubble keeps its state and is tried again at the next step.
        if (!release(cell, particles))
            continue;
        remove(cell);
    }
    return heard;
}

bool GBSField::release(Cell cell, Particles& particles) {
    if (at(cell).state != State::Bursting)
        return particles.fall(at(cell));
    // In the first generation a burst that the particles turn down keeps its cell; in the second
    // the cell is emptied regardless.
    if (!particles.burst(at(cell)) && !isSecond())
        return false;
    m_mesh.kick(cell);
    return true;
}

void GBSField::wobble(const GBSBubble* shot, float speed) {
    // Steps the mesh before copying, so that the bubbles show this step's positions and not the
    // last one's.
    m_mesh.step(m_cells, shot, speed);
    syncPositions();
}

void GBSField::syncPositions() {
    for (int row = 0; row < m_geometry.rows; ++row) {
        for (int column = 0; column < m_geometry.columns; ++column)
            at({row, column}).position = m_mesh.node({row, column}).position;
    }
}

std::vector<Cell> GBSField::occupiedCells() const {
    return collect([](const GBSBubble& bubble) { return !bubble.isEmpty(); });
}

Neighbours GBSField::neighboursOfKind(Cell cell, BSFunc kind) const {
    Neighbours found;
    for (const Cell each : m_geometry.around(cell)) {
        if (at(each).kind == kind)
            found.add(each);
    }
    return found;
}

bool GBSField::holds(BSFunc kind) const {
    return std::ranges::find(m_cells, kind, &GBSBubble::kind) != m_cells.end();
}

bool GBSField::isMatchable(const GBSBubble& bubble) const {
    // Jokers match by colour in the second generation, while in the first they never do.
    return bubble.color > 0 && (bubble.kind == BSFunc::Plain || (bubble.kind == BSFunc::Joker && isSecond()));
}

ColorSet GBSField::colors() const {
    const BSFunc alsoCounted = isSecond() ? BSFunc::Joker : BSFunc::Snowflake;
    ColorSet found;
    for (const GBSBubble& bubble : m_cells) {
        // Empty cells are plain too, but their colour 0 is dropped by the set.
        if (bubble.kind == BSFunc::Plain || bubble.kind == alsoCounted)
            found.add(bubble.color);
    }
    // Cuts off colours above what this generation deals.
    found.keepBelow(highestColor(m_generation) + 1);
    return found;
}

bool GBSField::isIdle() const {
    return std::ranges::all_of(
        m_cells, [](const GBSBubble& bubble) { return bubble.state == State::Hidden || bubble.state == State::Shown; });
}

bool GBSField::anyInState(std::initializer_list<State> states) const {
    return std::ranges::find_first_of(m_cells, states, {}, &GBSBubble::state) != m_cells.end();
}

bool GBSField::anyPopping() const {
    return anyInState({State::WaitToPop, State::Bursting});
}

bool GBSField::allHidden() const {
    return std::ranges::all_of(m_cells, [](const GBSBubble& bubble) { return bubble.state == State::Hidden; });
}

bool GBSField::isCleared() const {
    // Popping bubbles no longer count, but falling ones still do, unlike in status().
    return std::ranges::none_of(m_cells,
                                [](const GBSBubble& bubble) { return bubble.isPlaying() && !bubble.isPopping(); });
}

GBSField::Status GBSField::status() const {
    // What still pops or falls is as good as gone.
    const auto stays = [](const GBSBubble& bubble) {
        return bubble.isPlaying() && !bubble.isPopping() && !bubble.isFalling();
    };
    // Tested first, so a bubble left in the last row means Overflowed whatever the rest of the
    // field holds.
    if (std::ranges::any_of(cells().last(m_geometry.columns), stays))
        return Status::Overflowed;
    return std::ranges::any_of(m_cells, stays) ? Status::Playing : Status::Cleared;
}

std::optional<int> GBSField::firstSettledRow() const {
    // Goes by colour, so a hole or thorn without one does not count as the first row.
    const auto first = std::ranges::find_if(m_cells, isColored);
    if (first == m_cells.end())
        return std::nullopt;
    return static_cast<int>(first - m_cells.begin()) / m_geometry.columns;
}

int GBSField::usedRows() const {
    const auto last = std::find_if(m_cells.rbegin(), m_cells.rend(), isColored);
    // Turns the reverse iterator into a forward index: with 10 columns, index 23 lies in row 2,
    // which makes 3 used rows.
    return last == m_cells.rend() ? 0 : static_cast<int>(m_cells.rend() - last - 1) / m_geometry.columns + 1;
}

int GBSField::visibleRows() const {
    int hidden = 0;
    // Uses the resting height of the first column, as swinging must not change the count. With 5
    // used rows and 2 at or above the top, 3 are visible.
    while (hidden < m_geometry.rows && truncateToInt(m_mesh.node({hidden, 0}).rest.y) <= m_geometry.top)
        ++hidden;
    return usedRows() - hidden;
}

int GBSField::massHeight() const {
    // An empty field gives 0 - 0, so no separate case is needed.
    return usedRows() - firstSettledRow().value_or(0);
}

void GBSField::printCalcBubbles() const {
    if (!logEnabled())
        return;
    std::string line;
    for (int color = 0; color <= kHighestColor; ++color) {
        // Lists just the colours of which something was removed.
        if (removed[color] > 0)
            line += formatText(" (%d, %d)", color, removed[color]);
    }
    logMessage("\nGBSField::PrintCalcBubbles()\n%s", line.c_str());
    flushLog();
}

void GBSField::printPosVel() const {
    if (!logEnabled())
        return;
    // The time covers the formatting and the logging of the rows, not the flush at the end.
    const auto start = std::chrono::steady_clock::now();
    logMessage("\nGBSField::PrintPosVel()\n");
    for (int row = 0; row < m_geometry.rows; ++row) {
        std::string line;
        for (int column = 0; column < m_geometry.columns; ++column) {
            // Binds the node's members by position, so their order in GBSPNode matters here.
            const auto& [rest, position, velocity, force] = m_mesh.node({row, column});
            line += formatText(" (%d, %.1f, %.1f, %.1f, %.1f, %.1f, %.1f)", at({row, column}).color, position.x,
                               position.y, rest.x, rest.y, velocity.x, velocity.y);
        }
        logMessage("%s\n", line.c_str());
    }
    const auto taken = std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start);
    logMessage("\nGBSField::PrintPosVel() dt = %lld", static_cast<long long>(taken.count()));
    flushLog();
}

} // namespace tessarine::viewer::bubbles
