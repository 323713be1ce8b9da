/*
 * Builds a table's grid from its parameters, fills the cells with texts, images, objects or copies
 * of templates, and empties them again. Filling takes a place from the grid, sets the content by
 * kind and ends in refresh(), which invalidates the layout and publishes the last used column and
 * row. Removal may take two steps: a template's copy that can hide is first told to, and
 * updateHiding() finishes the job later. Creating copies and changing their states can run scripts
 * that alter the grid, so cells are held by shared pointers meanwhile.
 */
#include "viewer/widgets/table/cells/TableContents.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/media/fonts/IGFontManager.h"
#include "viewer/widgets/table/cells/TemplateItem.h"

#include <algorithm>
#include <cstdlib>

namespace tessarine::viewer {

// Custom sizes are read after the grid is made, because createTable() clears them. The cells from
// the parameters then join any lines that a text has already filled in.
void TableContents::build() {
    if (!initByText())
        createTable(std::max(m_table.getParamInt("cols"), 1), std::max(m_table.getParamInt("rows"), 1));
    readCustomSizes(m_layout.columns, "addcW", "custW");
    readCustomSizes(m_layout.rows, "addcH", "custH");
    readCells();
    refresh();
}

bool TableContents::initByText() {
    const int textId = m_table.getParamInt("tTxtID", kNoId);
    std::string text = textId >= 0 ? m_table.engine().getText(textId) : "";
    if (text.empty())
        text = m_table.getParamStr("tTxt");
    if (text.empty())
        return false;
    for (char& character : text) {
        if (character == '#') {
            logMessage("\nGTable::initByText() - something very strange");
            character = ' ';
        }
    }
    IGFontManager& fonts = m_layout.selectFont();
    const TableStyle& style = m_layout.style;
    // With a line height of 1 a word's y is the number of its line, counted from 1.
    const TextLayout wrapped(text,
                             {.size = {m_table.w - 2 * (style.margin.x + style.cellMargin.x), 0},
                              .lineHeight = 1,
                              .marks = Marks::Lines,
                              .asWritten = true},
                             fonts);
    std::vector<std::string> lines(static_cast<std::size_t>(wrapped.lineCount()));
    for (const TextLayout::Word& word : wrapped.words())
        lines[static_cast<std::size_t>(word.pos.y) - 1] += word.text + ' ';
    if (lines.back().empty())
        lines.pop_back();

    const float pitch = 2 * style.cellMargin.y + fonts.getSize();
    // The height that an earlier build has rounded down would lose another row.
    const float height = m_table.getParamFloat("h", m_table.h);
    // With a height of 100, a margin of 5 and a pitch of 24, 90 / 24 = 3.75 shows 3 rows, and the
    // table shrinks to 72. Starting from 72 the next time would give 62 / 24, only 2 rows.
    const int visibleRows = std::max(truncateToInt((height - 2 * style.margin.y) / pitch), 1);
    m_table.h = static_cast<float>(visibleRows) * pitch;
    // Whoever reads the display parameters again must find the same window.
    m_table.setParamInt("cShw", 1);
    m_table.setParamInt("rShw", visibleRows);
    createTable(1, static_cast<int>(lines.size()), 1, visibleRows);
    for (int row = 0; const std::string& line : lines)
        setTextCell(row++, 0, line);
    return true;
}

void TableContents::readCustomSizes(TableAxis& axis, std::string_view group, std::string_view key) const {
    if (const GData* element = m_table.params().findChild(group))
        axis.customSizes = parseFloatList(element->getStr(key));
}

void TableContents::readCells() {
    // Copied before any cell is filled, since filling can change the table's children. The loop
    // over them skips those destroyed in between.
    const std::vector<GObject*> children = m_table.children();
    for (const GDataPtr& element : m_table.params().findGroup("cell")) {
        // The first attribute found decides: res before txtID before txt. An element with none of
        // them adds no cell.
        if (element->findAttr("res"))
            addImageCell(element->getInt("res", kNoId));
        else if (element->findAttr("txtID"))
            addTextCell(m_table.engine().getText(element->getInt("txtID", kNoId)));
        else if (element->findAttr("txt"))
            addTextCell(element->getStr("txt"));
    }
    for (GObject* child : children) {
        // With addSel only the children marked addCell become cells.
        if (!child->isDestroyed() && (!m_table.getParamBool("addSel") || child->getParamBool("addCell")))
            addObjectCell(*child);
    }
}

int TableContents::createTable(int columns, int rows, int visibleColumns, int visibleRows) {
    if (!TableGrid::isValidSize(columns, rows)) {
        // A bad size leaves no grid at all, not the former one.
        clearAll();
        m_table.log("GTable::createTable: %d x %d", columns, rows);
        return 0;
    }
    dropCells(columns, rows);
    for (const auto& [axis, visible] : {std::pair{&m_layout.columns, visibleColumns}, {&m_layout.rows, visibleRows}}) {
        axis->customSizes.clear();
        if (visible > 0)
            axis->visible = axis->initialVisible = std::min(visible, TableGrid::kMostCells);
    }
    refresh();
    return columns * rows;
}

void TableContents::resize(int columns, int rows) {
    // Fewer rows are accepted, fewer columns are not, and an unchanged size does nothing.
    if (!TableGrid::isValidSize(columns, rows) || columns < m_grid.columns() ||
        (columns == m_grid.columns() && rows == m_grid.rows()))
        return;
    logMessage("GTable::resize: from %d x %d to %d x %d", m_grid.columns(), m_grid.rows(), columns, rows);
    // Only for those that there were.
    if (columns != m_grid.columns())
        m_layout.columns.customSizes.clear();
    if (rows != m_grid.rows())
        m_layout.rows.customSizes.clear();
    m_grid.resize(columns, rows);
    refresh();
}

void TableContents::makeRoom() {
    if (!m_grid.isFull())
        return;
    // Counted as columns x rows, a full 3 x 4 table becomes 3 x 5 when filled by rows, otherwise 4
    // x 4. A single row grows sideways, so 1 x 1 becomes 2 x 1, and a single column of several
    // rows grows downwards.
    const bool addsRow = m_grid.rows() > 1 && (m_grid.byRows || m_grid.columns() == 1);
    resize(m_grid.columns() + !addsRow, m_grid.rows() + addsRow);
}

bool TableContents::mayDelete() const {
    if (!isBusy())
        return true;
    logMessage(
        "\nGTable::delCell ERROR!!! Cell protection, someone try to delete busy cell tableID=%d, so close app.\n",
        m_table.id());
    flushLog();
    m_table.engine().host.quit(EXIT_FAILURE);
    // Should quit() return, the caller still leaves the cells alone.
    return false;
}

void TableContents::dropCells(int columns, int rows) {
    // The copied list keeps the old cells alive until they are released, which comes last so that
    // any code it runs already finds the new grid.
    const TableGrid::Cells dropped = m_grid.cells();
    m_grid.create(columns, rows);
    m_hiding.clear();
    m_layout.invalidate();
    for (const auto& cell : dropped)
        cell->release();
}

void TableContents::clear() {
    if (!m_grid.cells().empty() && !mayDelete())
        return;
    const bool hadCells = m_grid.lastRow() >= 0;
    dropCells(m_grid.columns(), m_grid.rows());
    refresh();
    if (hadCells)
        onCellsRemoved();
}

// Unlike clear(), this neither checks for busy cells nor reports the removal.
void TableContents::clearAll() {
    dropCells(0, 0);
    refresh();
}

void TableContents::refresh() {
    // Comes first, so that onRefresh() gets new measurements when it asks for the layout.
    m_layout.invalidate();
    m_table.params().setValueInt("maxCol", m_grid.lastColumn());
    m_table.params().setValueInt("maxRow", m_grid.lastRow());
    onRefresh();
}

TableCell* TableContents::fillText(Cell* cell, std::string_view text, int overlay, Marks marks) {
    // A template id of 0 or more makes the cell show a copy of that template; otherwise it holds
    // the text itself.
    if (cell && m_table.getParamInt("tCellT", kNoId) >= 0) {
        cell = fillTemplate(*cell, "tCellT", [&](GObject& item) { setTemplateText(item, text, marks); });
    } else if (cell) {
        cell->kind = Cell::Kind::Text;
        cell->text.setText(std::string(text), m_layout.selectFont(), marks);
    }
    return finishFilling(cell, overlay);
}

TableCell* TableContents::fillImage(Cell* cell, int image, int overlay) {
    if (cell && m_table.getParamInt("tCellR", kNoId) >= 0) {
        cell = fillTemplate(*cell, "tCellR", [&](GObject& item) { setTemplateImage(item, image); });
    } else if (cell) {
        cell->kind = Cell::Kind::Image;
        cell->image.setRes(image);
    }
    return finishFilling(cell, overlay);
}

TableCell* TableContents::fillObject(Cell* cell, GObject& object, bool byReference) {
    if (cell && byReference) {
        cell->kind = Cell::Kind::Reference;
        cell->object = &object;
    } else if (cell) {
        cell->adopt(object);
    }
    return finishFilling(cell, kNoId);
}

TableCell* TableContents::fillTemplate(Cell& cell, std::string_view key, const std::function<void(GObject&)>& fill) {
    const std::shared_ptr<Cell> held = cell.shared_from_this();
    GObject* item = createFromTemplate(m_table, m_table.getParamInt(key));
    if (item)
        fill(*item);
    cell.kind = Cell::Kind::Template;
    cell.object = item;
    // Scripts of the copy may have removed the cell by now. Its copy would then be left over, so
    // it is released here and the caller gets null.
    if (getCell(cell.row, cell.column) == &cell)
        return &cell;
    cell.release();
    return nullptr;
}

TableCell* TableContents::finishFilling(Cell* cell, int overlay) {
    if (!cell)
        return nullptr;
    if (overlay > 0)
        cell->overlay.setRes(overlay);
    refresh();
    return cell;
}

bool TableContents::replaceCellObject(int row, int column, GObject* object) {
    Cell* cell = getCell(row, column);
    if (!cell)
        return false;
    // Goes first, since release() needs the old object, kind and former parent that adopt()
    // overwrites.
    if (cell->kind != Cell::Kind::Placeholder)
        cell->release();
    m_grid.use(*cell);
    if (object)
        cell->adopt(*object);
    refresh();
    return true;
}

void TableContents::setCellText(Cell& cell, std::string_view text) {
    if (cell.kind == Cell::Kind::Template && cell.object)
        setTemplateText(*cell.object, text);
    else if (cell.kind == Cell::Kind::Text)
        cell.text.setText(std::string(text), m_layout.selectFont());
    refresh();
}

bool TableContents::setCellImage(Cell* cell, int image) {
    if (!cell)
        return false;
    if (cell->kind == Cell::Kind::Template && cell->object)
        setTemplateImage(*cell->object, image);
    cell->image.setRes(image);
    refresh();
    return true;
}

// Without a color the cell goes back to the one of the table's style.
void TableContents::setCellColor(int row, int column, std::optional<IGColor> color) {
    if (Cell* cell = getCell(row, column))
        cell->color = color;
}

IGColor TableContents::getCellColor(int row, int column) const {
    const Cell* cell = getCell(row, column);
    return cell ? cell->color.value_or(m_layout.style.color) : IGColor::fromArgb(0);
}

// Runs twice for a copy that can hide: the first call starts the hiding and returns, the second,
// from updateHiding(), finds the cell no longer at Hiding::No and removes it. Another request
// while the hiding runs therefore removes it at once.
void TableContents::delCellOf(Cell* cell) {
    if (!cell || !mayDelete() || cell->kind == Cell::Kind::Placeholder)
        return;
    const std::shared_ptr<Cell> held = cell->shared_from_this();
    // A template that cannot hide would never be done with it.
    if (cell->kind == Cell::Kind::Template && cell->hiding == Cell::Hiding::No && cell->object &&
        cell->object->findStateName("hide")) {
        cell->hiding = Cell::Hiding::Running;
        m_hiding.push_back(held);
        cell->object->state("hide", &m_table);
        return;
    }
    m_grid.remove(*cell);
    cell->release();
    refresh();
    onCellsRemoved();
}

void TableContents::updateHiding() {
    // The list is emptied before the loop, so that cells still hiding, and those that start to
    // hide meanwhile, collect in a new one. Cells that are gone or no longer templates drop out.
    for (const std::weak_ptr<Cell>& entry : std::exchange(m_hiding, {})) {
        const std::shared_ptr<Cell> cell = entry.lock();
        if (!cell || cell->kind != Cell::Kind::Template)
            continue;
        if (cell->object && cell->object->getStateName() != "finish") {
            m_hiding.push_back(entry);
            continue;
        }
        cell->hiding = Cell::Hiding::Finished;
        // By default the cell is removed; with shCells off its place goes to a cell from outside
        // the window.
        m_table.getParamBool("shCells", true) ? delCellOf(cell.get()) : replaceHidden(*cell);
    }
}

// If cells 0 to 3 of six are in view and cell 1 has hidden, it swaps places with cell 4 and is
// deleted there, out of view. With no cell waiting outside, it stays as an empty place.
void TableContents::replaceHidden(Cell& cell) {
    const auto waiting = std::ranges::find_if(m_grid.cells(), [this](const auto& each) {
        return each->kind != Cell::Kind::Placeholder && !layout().isInView(*each);
    });
    if (waiting == m_grid.cells().end()) {
        cell.release();
        refresh();
        return;
    }
    const std::shared_ptr<Cell> successor = *waiting;
    m_grid.swap(cell, *successor);
    delCellOf(&cell);
    if (successor->kind == Cell::Kind::Template && successor->object)
        successor->object->state("show", &m_table);
}

void TableContents::swapCells(int row1, int column1, int row2, int column2) {
    if (getCell(row1, column1) && getCell(row2, column2)) {
        m_grid.swap(*getCell(row1, column1), *getCell(row2, column2));
        refresh();
    }
}

void TableContents::moveCell(Cell& cell, int row, int column) {
    // A cell that has left the grid is not put back.
    if (m_grid.contains(cell.row, cell.column) && m_grid.contains(row, column)) {
        m_grid.move(cell, row, column);
        refresh();
    }
}

TableCell* TableContents::cellOfIndex(int index) const {
    return index >= 0 && index < std::ssize(m_grid.cells()) ? m_grid.cells()[static_cast<std::size_t>(index)].get()
                                                            : nullptr;
}

TableCell* TableContents::findObjectCell(const GObject& object) const {
    // An object shown by reference may stand in several cells; the first one is given. Copies of
    // templates are not found.
    const auto found = std::ranges::find_if(
        m_grid.cells(), [&](const auto& cell) { return cell->showsObject() && cell->object.get() == &object; });
    return found != m_grid.cells().end() ? found->get() : nullptr;
}

} // namespace tessarine::viewer
