/*
 * Shows a grid of cells through a window that scrolls by columns and rows. reset() reads the
 * design and builds the grid, start() readies it for display, and enterState() turns scroll
 * commands into new first lines. setFirstLine() stores such a line in its axis and in the
 * parameters, updateTargets() derives where the window should go, and fly() has timer() move the
 * scroller until it arrives and the follow-up state is entered. snapTo() followed by
 * jumpToTargets() gets there without a flight. Drawing goes from cells to child objects to
 * cursors.
 */
#include "viewer/widgets/table/GTable.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/basic/ScrollMessages.h"
#include "viewer/widgets/table/cells/TemplateItem.h"
#include "viewer/widgets/table/layout/TablePainter.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

using Step = TableAxis::Step;

// Links a parameter that names a button with the state that a press sends to the table, and with
// the axis and direction that decide whether the button is enabled.
struct Arrow {
    std::string_view key;
    std::string_view action;
    TableAxis TableLayout::*axis;
    bool forward;
};
// The actions must match names in stateNames(). The column arrows turn pages, while the row arrows
// move by a single row.
constexpr Arrow kArrows[] = {{"iLBtn", "prev", &TableLayout::columns, false},
                             {"iRBtn", "next", &TableLayout::columns, true},
                             {"iUpBtn", "up", &TableLayout::rows, false},
                             {"iDnBtn", "down", &TableLayout::rows, true}};

// Fills one axis from the parameters. Both axes share `scrLoop`, so they loop together or not at
// all.
void readAxis(TableAxis& axis, const GObject& table, std::string_view visibleKey, std::string_view fixedKey,
              std::string_view firstKey) {
    // 2.5 visible lines give visible 2 and fraction 0.5; 0 is raised to 1, so at least one whole
    // line shows.
    const float visible = std::clamp<float>(table.getParamFloat(visibleKey), 1, TableGrid::kMostCells);
    axis.visible = axis.initialVisible = static_cast<int>(visible);
    axis.fraction = visible - std::trunc(visible);
    axis.fixed = table.getParamBool(fixedKey, true);
    axis.loop = table.getParamBool("scrLoop");
    const int first = std::clamp(table.getParamInt(firstKey), 0, TableGrid::kMostCells);
    // A loop may be on its way there from behind.
    if (axis.inLap(axis.first) != first)
        axis.first = first;
}

} // namespace

GTable::GTable(Engine& engine, GDataPtr params)
    : GObject(engine, std::move(params)), TableContents(static_cast<GObject&>(*this)) {}

StateNames GTable::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Beg, "beg"},
        {State::Open, "open"},
        {State::Show, "show"},
        {State::Drag, "drag"},
        {State::Fly, "fly"},
        {State::First, "first", "Scrolls to the first cells"},
        {State::Prev, "prev", "Scrolls a page of columns back"},
        {State::Next, "next", "Scrolls a page of columns on"},
        {State::Up, "up", "Scrolls a row up"},
        {State::Down, "down", "Scrolls a row down"},
        {State::Last, "last", "Scrolls to the last cells"},
        {State::Refresh, "refresh", "Reads its parameters anew and starts over"},
        {State::Reload, "reload", "Fills the table anew"},
        {State::FlyTo, "flyto", "Scrolls to the first row and column in its parameters"},
        {State::Press, "press"},
        {State::Play, "play", "Scrolls on through the pages of columns"},
        {State::Stop, "stop", "Ends a scroll"},
        {State::Close, "close"},
        {State::End, "end"},
        {State::SelectAll, "select_all", "Marks every cell"},
        {State::DeselectAll, "deselect_all", "Unmarks every cell"},
        {State::Clear, "clear", "Removes every cell"},
    };
    // The build stops here when a state is added out of order.
    static_assert(inOrder(kStates));
    return kStates;
}

void GTable::readParams() {
    m_layout.style = TableStyle(*this);
    m_input.readParams();
}

// Builds the table from its design, or leaves it as it is when the list that fills it is frozen
// and nothing asks for a reset.
void GTable::reset() {
    if (m_list && m_list->isFrozen() && !needsReset())
        return goOn();
    m_builtCells = designedCells();
    // Empties both axes, so that readAxes() below starts from no earlier scroll position.
    m_layout.columns = m_layout.rows = {};
    m_grid.byRows = getParamBool("bystr");
    m_grid.fillEmpty = getParamBool("fillEmpty");
    // A later visit goes on where the player has scrolled to. What he sees change is read from its beginning.
    for (const char* key : {"curCol", "curRow"}) {
        if (!m_isNewVisit && !isGiven(key))
            setParamInt(key, 0);
    }
    // Must follow the loop above, which may have set the first column and row to 0.
    readAxes();
    build();
    // goOn() puts this height back, as it does not build.
    m_builtHeight = h;
    if (!m_isNewVisit) {
        snapTo(Step::Current);
        jumpToTargets();
    }
    state(State::Show);
}

// Takes up changed axis settings without building the cells again, so their marks and contents
// stay.
void GTable::goOn() {
    h = m_builtHeight;
    readAxes();
    refresh();
    updateTargets();
    // What plays goes on, unless it is sent elsewhere.
    if (!is(State::Fly) || isGiven("curCol") || isGiven("curRow"))
        fly();
}

// Joins the cell parameters and elements into one text, which reset() keeps in m_builtCells as a
// record of the design it built from.
std::string GTable::designedCells() const {
    std::string all;
    constexpr std::array kKeys{"w",      "h",      "cols",   "rows", "bystr", "fillEmpty",
                               "tCellT", "tCellR", "addSel", "tTxt", "tTxtID"};
    for (const char* key : kKeys)
        all += getParamStr(key) + '\n';
    for (const char* group : {"cell", "addcW", "addcH"}) {
        for (const GDataPtr& element : params().findGroup(group))
            all += element->toString();
    }
    return all;
}

void GTable::readAxes() {
    readAxis(m_layout.columns, *this, "cShw", "fixX", "curCol");
    readAxis(m_layout.rows, *this, "rShw", "fixY", "curRow");
}

void GTable::start() {
    // From here on a reset() counts as a change that the player sees, and so begins at column and
    // row 0 unless these are given.
    m_isNewVisit = false;
    if (clip.hasImage()) {
        px = clip.getDx();
        py = clip.getDy();
    }
    // A template that was initialised after the table has become visible again.
    for (const auto& cell : layout().childCells()) {
        if (cell->kind == Cell::Kind::Template)
            hideTemplateOf(cell->object);
    }
    GObject::start();
    refresh();
    updateTargets();
    // A player who comes back finds the list as it was left.
    jumpToTargets();
    // Objects are placed after the jump, so that they stand where the window has ended up.
    layout().placeObjects();
    // What plays goes on.
    if (!is(State::Fly))
        fly();
    // The cells of one that goes on may still have been made anew.
    if ((begins() && !m_listsNames) || selectedIndices().empty())
        moveCursor(0, 0, false);
    bindArrowButtons();
}

// Adds the images that the cells show. Negative numbers mean no image, and dynamic images are left
// out of the list.
void GTable::getResources(ResourceLists& lists) {
    addImageParams(lists, {"cursor", "resCBg", "crRes", "resVSplit", "resHSplit", "indResOn", "indResOff"});
    for (const auto& cell : m_grid.cells()) {
        for (const int image : {cell->image.res(), cell->overlay.res()}) {
            if (image >= 0 && !engine().images.dynamic(image))
                lists.video.push_back(image);
        }
        if (cell->kind == Cell::Kind::Reference && cell->object)
            cell->object->getResources(lists);
    }
    GObject::getResources(lists);
}

// The scroll commands do not stay recorded as states: scrollBy() records Fly in their place, and
// timer() enters the follow-up state on arrival. Refresh and Reload end in Show.
void GTable::enterState(int code) {
    if (initCount() == 0)
        logWithConsole("GTable::state ERROR table is not initialised!!!");
    switch (static_cast<State>(code)) {
    case State::First:
        return scrollBy(Step::First, Step::First);
    case State::Prev:
        return scrollBy(Step::PageBack, {});
    case State::Next:
        return scrollBy(Step::PageForward, {});
    case State::Up:
        return scrollBy({}, Step::Back);
    case State::Down:
        return scrollBy({}, Step::Forward);
    case State::Last:
        return scrollBy(Step::Last, Step::Last);
    case State::Play:
        m_input.scroller()->fastFinish = false;
        // Play is its own follow-up: each arrival enters this case again and turns another page,
        // until another command replaces the follow-up or the state.
        return scrollBy(Step::PageForward, {}, State::Play);
    case State::Stop:
        m_input.scroller()->fastFinish = true;
        return recordState(State::Idle);
    case State::Refresh:
        reloadParams();
        return restart();
    case State::Reload:
        reloadParams();
        // The only difference from Refresh: the cells are made anew, after the parameters have
        // been read and before the cursor is set.
        build();
        return restart();
    case State::FlyTo:
        reloadParams();
        updateTargets();
        return recordState(State::Fly);
    case State::SelectAll:
        return selectAll(true);
    case State::DeselectAll:
        return selectAll(false);
    case State::Clear:
        return clear();
    default:
        recordState(code);
    }
}

// Reads display settings and axes again, then writes the resulting first lines back to the
// parameters.
void GTable::reloadParams() {
    m_layout.style.readDisplay(*this);
    readAxes();
    const GObject* wanted = getParamObject("curCellObj");
    // The cell of this object takes precedence over `curCol` and `curRow`, which readAxes() has
    // just read.
    if (const Cell* cell = wanted ? findObjectCell(*wanted) : nullptr) {
        m_layout.columns.first = cell->column;
        m_layout.rows.first = cell->row;
    }
    m_layout.invalidate();
    // Not idle even though the line is unchanged: it stores the line in the parameters and updates
    // the arrow buttons.
    setFirstCol(m_layout.columns.first);
    setFirstRow(m_layout.rows.first);
}

void GTable::restart() {
    // What plays ends.
    fly();
    start();
    moveCursor(0, 0, false);
    jumpToTargets();
    // Comes last, since it overwrites the Fly recorded above; the window already stands at its
    // target.
    recordState(State::Show);
}

void GTable::jumpToTargets() {
    m_layout.columns.jump();
    m_layout.rows.jump();
}

// Brings the window back when an axis without a loop starts behind its last allowed line, as with
// first 7 and last 4. It jumps, so the player sees no scroll over empty space.
void GTable::returnToCells() {
    const auto isPastEnd = [](const TableAxis& axis) { return !axis.loop && axis.last >= 0 && axis.first > axis.last; };
    if (isPastEnd(layout().columns) || isPastEnd(layout().rows)) {
        snapTo(Step::Current);
        jumpToTargets();
    }
}

// An axis without a step stays where it is. Both first lines are set before the targets are
// updated, so a move along both axes is a single flight.
void GTable::scrollBy(std::optional<Step> column, std::optional<Step> row, State followUp) {
    if (row)
        setFirstRow(layout().rows.step(*row));
    if (column)
        setFirstCol(layout().columns.step(*column));
    updateTargets();
    fly(followUp);
}

void GTable::setFirstCol(int column) {
    setFirstLine(layout().columns, column, "curCol", "rl");
}

void GTable::setFirstRow(int row) {
    setFirstLine(layout().rows, row, "curRow", "ud");
}

void GTable::setFirstLine(TableAxis& axis, int line, std::string_view key, std::string_view groupSuffixes) {
    // The range reaches one table length beyond each end, because a looping axis may run past its
    // cells.
    line = std::clamp(line, -TableGrid::kMostCells, 2 * TableGrid::kMostCells);
    // The next visit begins there.
    setParamInt(key, axis.inLap(line));
    if (const int former = std::exchange(axis.first, line); former != line) {
        const char suffix = groupSuffixes[line > former ? 0 : 1];
        // Fires only on a change: going from column 2 to 3 addresses `chpgprr` and `chpgstr`, and
        // going back uses the suffix l.
        setStateObjects(std::string("chpgpr") + suffix + ",chpgst" + suffix);
    }
    updateArrowButtons();
}

void GTable::updateTargets() {
    layout().columns.updateTarget();
    layout().rows.updateTarget();
    updateArrowButtons();
}

void GTable::fly(State followUp) {
    recordState(State::Fly);
    // Each flight replaces the follow-up of the one before, so a plain fly() also ends playing.
    m_followUp = followUp;
}

// Sets both axes by the same step. The window itself moves only with a flight or with
// jumpToTargets().
void GTable::snapTo(Step step) {
    setFirstCol(layout().columns.step(step));
    setFirstRow(layout().rows.step(step));
    updateTargets();
}

void GTable::onCellsRemoved() {
    snap();
    // timer() calls returnToCells() only in the Fly state, so this has it check whether the window
    // has been left behind the last cells.
    fly();
}

// Answers a scroll bar. Positions run from 0 to scroll::kEnd across the range of the axis: with a
// range of 200 pixels, half of kEnd means an offset of 100.
int GTable::say(GObject*, Message message, int value) {
    TableAxis& axis = message == scroll::kSetX || message == scroll::kGetX ? layout().columns : layout().rows;
    // Cells that all fit could give a negative range; as 0 it holds the offset at 0, and the
    // question for a position is answered with 0 instead of a division.
    const double range = std::max(axis.range(), 0.0F);
    if (message == scroll::kReleased) {
        snap();
    } else if (message == scroll::kSetX || message == scroll::kSetY) {
        // A flight in progress would pull the window away from under the slider.
        axis.offset = axis.target = static_cast<float>(range * value / scroll::kEnd);
        // The next scroll, and the next visit, begin there.
        const int line = axis.step(Step::Nearest);
        message == scroll::kSetX ? setFirstCol(line) : setFirstRow(line);
    } else if ((message == scroll::kGetX || message == scroll::kGetY) && range > 0) {
        return truncateToInt(std::round(axis.offset / range * scroll::kEnd));
    }
    return 0;
}

// Puts the cursor on a position and marks its cell. With `toggle` a marked cell loses its mark,
// except in a list of names, where the chosen row stays marked. True means that the cursor has
// moved, even if there is no cell at that position.
bool GTable::moveCursor(int column, int row, bool toggle) {
    if (!hasCursor() || column > m_grid.columns() || row < 0 || row > m_grid.rows())
        return false;
    m_cursorColumn = column;
    m_cursorRow = row;
    Cell* cell = getCell(row, column);
    // Read before selectAll() wipes the marks; otherwise toggling a marked cell without `msel`
    // would mark it again.
    const bool wasSelected = cell && cell->selected;
    if (!getParamBool("msel"))
        selectAll(false);
    if (!cell)
        return true;
    cell->selected = !toggle || !wasSelected || m_listsNames;
    // Objects hear only of a change to this cell, not of the marks that selectAll() took from
    // others.
    if (cell->selected != wasSelected)
        setStateObjects(wasSelected ? "deselst" : "selst");
    return true;
}

void GTable::selectAll(bool selected) {
    // Marking everything needs `msel`; unmarking always works.
    if (selected && !getParamBool("msel"))
        return;
    for (const auto& cell : m_grid.cells())
        cell->selected = selected;
}

// The first lines are set before Refresh, which reads them back from the parameters.
void GTable::goToCell(int index) {
    const auto [row, column] = m_grid.positionOf(index);
    setFirstCol(layout().columns.clamp(column));
    setFirstRow(layout().rows.clamp(row));
    state(State::Refresh);
    // Refresh puts the cursor on the first cell, so it can move to the wanted one only afterwards.
    if (column >= 0)
        moveCursor(column, row, false);
}

// Gives -1 when the cursor's cell is missing or has lost its mark.
int GTable::selectedRow() const {
    const Cell* cell = getCell(m_cursorRow, m_cursorColumn);
    return cell && cell->selected ? m_cursorRow : -1;
}

int GTable::cursorCellIndex() const {
    return m_cursorColumn >= 0 && m_cursorRow >= 0 ? m_grid.indexOf(m_cursorRow, m_cursorColumn) : -1;
}

std::vector<int> GTable::selectedIndices() const {
    std::vector<int> indices;
    for (const auto& cell : m_grid.cells()) {
        if (cell->selected)
            indices.push_back(indexOf(cell.get()));
    }
    return indices;
}

// Remembers the list that fills the table; reset() asks it whether it is frozen.
void GTable::clearFor(const GObject& list) {
    m_list = &list;
    clear();
}

void GTable::setRows(const std::vector<std::string>& rows, int selected) {
    ensureInit();
    // Set before the cursor moves, because moveCursor() keeps a chosen name marked and start()
    // leaves the choice alone.
    m_listsNames = true;
    clear();
    for (const std::string& row : rows)
        addTextCell(row, Marks::None);
    moveCursor(0, selected, false);
}

void GTable::bindArrowButtons() {
    for (const Arrow& arrow : kArrows) {
        if (auto* button = getParamObject<GButton>(arrow.key)) {
            // A press then sends the action to this table by its id.
            button->setParamInt("nst.obj", id());
            button->setParam("nst.st", arrow.action);
        }
    }
    updateArrowButtons();
}

void GTable::updateArrowButtons() {
    using ButtonState = GButton::State;
    for (const Arrow& arrow : kArrows) {
        auto* button = params().has(arrow.key) ? getParamObject<GButton>(arrow.key) : nullptr;
        if (!button)
            continue;
        TableAxis& axis = m_layout.*arrow.axis;
        // Where the last page begins depends on their sizes only for uneven lines.
        if (!axis.fixed)
            m_layout.measure();
        const bool enabled = axis.loop || (arrow.forward ? axis.step(Step::Forward) > axis.first : axis.first != 0);
        // Opening a button that is in use would cut its press short.
        const auto present = button->getState<ButtonState>();
        // A button that is to be disabled is told so each time; an enabled one is opened only if
        // it is outside the states from Open to Over.
        if (!enabled || present < ButtonState::Open || present > ButtonState::Over)
            button->state(enabled ? ButtonState::Open : ButtonState::Disable);
    }
}

bool GTable::listens() const {
    return takesInput() && !is(State::Beg) && !is(State::End);
}

// Ignores the wheel unless the pointer is over the table. Whether the event counts as used depends
// on keepsInput() after the action has run.
bool GTable::turnWheel(const PointerEvent& event, State action) {
    if (!listens() || !hitTest(globalToLocal(event.pos)))
        return false;
    state(action);
    return keepsInput();
}

void GTable::timer(float dt) {
    // A hidden table stands still: its flight resumes when it is shown again.
    if (!visible)
        return;
    GObject::timer(dt);
    updateHiding();
    // Cells may have gone during the flight, so this comes before the scroller moves on.
    if (is(State::Fly))
        returnToCells();
    for (const auto& cell : layout().cellsInView()) {
        cell->image.timer(dt);
        cell->overlay.timer(dt);
    }
    // The copied pointer keeps the scroller alive through both calls, even if m_input changes to
    // another.
    const std::shared_ptr<Scrollig> scroller = m_input.scroller();
    scroller->timer(dt);
    // The state is checked again because the calls above may have changed it. A finished step
    // enters the follow-up, which for Play starts the next page.
    if (is(State::Fly) && scroller->step(dt))
        state(m_followUp);
}

void GTable::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    clip.draw(render);
    drawCells(render);
    m_input.indicator().draw(render);
}

void GTable::drawCells(IGRender& render) {
    const CutScope cut(render, cutBox());
    const TablePainter painter(render, layout(), m_grid);
    if (engine().showFrames)
        painter.drawOutlines();
    const TableGrid::Cells cells = m_layout.cellsInView();
    for (const auto& cell : cells) {
        // Names the cell that is being painted, and is null outside this loop.
        m_drawingCell = cell.get();
        painter.drawCell(*cell);
    }
    m_drawingCell = nullptr;
    // Child objects are moved to their cells before GObject::draw() paints them, so they keep up
    // with the scroll in the same frame.
    m_layout.placeObjects();
    GObject::draw(render);
    // Cursors come in a second pass, so they lie above the child objects. With several cells
    // marked, each of them gets one.
    for (const auto& cell : cells) {
        if (cell->selected && cursorCellIndex() >= 0)
            painter.drawCursor(*cell);
    }
    constexpr IGColor kCyan = IGColor::fromRgb(0x00FFFF);
    if (engine().showFrames)
        TablePainter::drawOutline(render, box(), kCyan);
}

} // namespace tessarine::viewer
