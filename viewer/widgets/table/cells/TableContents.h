#pragma once

#include "viewer/widgets/table/cells/TableGrid.h"
#include "viewer/widgets/table/layout/TableLayout.h"

#include <functional>

namespace tessarine::viewer {

/// Makes a table's grid and puts things into its cells, and takes them out again. All that give a cell give null when
/// there is no place for it. An overlay is an image id above 0.
class TableContents {
public:
    using Cell = TableCell;

    /// A visible count that is not above 0 stays as it is. Gives the number of positions, or 0 for a bad size.
    int createTable(int columns, int rows, int visibleColumns = 0, int visibleRows = 0);
    /// Keeps the cells. Columns cannot be taken away.
    void resize(int columns, int rows);
    /// A full table grows by a line, so that each cell keeps its place.
    void makeRoom();
    void clear();
    /// Drops the grid as well.
    void clearAll();

    Cell* addTextCell(std::string_view text, Marks marks = Marks::All) {
        return fillText(m_grid.takeFree(), text, kNoId, marks);
    }
    Cell* addImageCell(int image, int overlay = kNoId) { return fillImage(m_grid.takeFree(), image, overlay); }
    /// By reference the object stays where it is and is only drawn into the cell, so one can serve many.
    Cell* addObjectCell(GObject& object, bool byReference = false) {
        return fillObject(m_grid.takeFree(), object, byReference);
    }
    /// What stands at the position moves on by one place.
    Cell* setTextCell(int row, int column, std::string_view text, int overlay = kNoId, Marks marks = Marks::All) {
        return fillText(m_grid.takeAt(row, column), text, overlay, marks);
    }
    /// Into the first column.
    Cell* setImageCellInRow(int row, int image, int overlay = kNoId) {
        return fillImage(m_grid.takeAt(row, 0), image, overlay);
    }
    Cell* setObjectCell(int row, int column, GObject& object) {
        return fillObject(m_grid.takeAt(row, column), object, false);
    }
    /// Null leaves the cell without content.
    bool replaceCellObject(int row, int column, GObject* object);
    /// Both also reach into the copy of a template.
    void setCellText(Cell& cell, std::string_view text);
    bool setCellImage(Cell* cell, int image);
    void setCellColor(int row, int column, std::optional<IGColor> color);
    /// Transparent black where there is no cell.
    [[nodiscard]] IGColor getCellColor(int row, int column) const;

    /// By its place in the list of cells. The copy of a template is told to "hide" and goes when it is in "finish".
    void delCell(int index) { delCellOf(cellOfIndex(index)); }
    void delCellOf(Cell* cell);
    void delCellAt(int column, int row) { delCellOf(getCell(row, column)); }
    void swapCells(int row1, int column1, int row2, int column2);
    void moveCell(Cell& cell, int row, int column);

    [[nodiscard]] Cell* getCell(int row, int column) const { return m_grid.at(row, column); }
    [[nodiscard]] Cell* cellOfIndex(int index) const;
    [[nodiscard]] Cell* findObjectCell(const GObject& object) const;
    [[nodiscard]] const TableGrid& grid() const { return m_grid; }
    /// With its sizes up to date.
    [[nodiscard]] TableLayout& layout() {
        m_layout.measure();
        return m_layout;
    }
    /// To be called after any change of a cell that was not made through this class.
    void refresh();

protected:
    explicit TableContents(GObject& table) : m_grid(table), m_layout(table, m_grid), m_table(table) {}
    virtual ~TableContents() = default;

    [[nodiscard]] virtual bool isBusy() const = 0;
    virtual void onRefresh() = 0;
    virtual void onCellsRemoved() = 0;

    /// Makes the grid and the cells that the parameters ask for.
    void build();
    /// Removes the cells whose templates have finished hiding.
    void updateHiding();

    TableGrid m_grid;
    TableLayout m_layout;

private:
    bool initByText();
    void readCustomSizes(TableAxis& axis, std::string_view group, std::string_view key) const;
    void readCells();
    Cell* fillText(Cell* cell, std::string_view text, int overlay, Marks marks);
    Cell* fillImage(Cell* cell, int image, int overlay);
    Cell* fillObject(Cell* cell, GObject& object, bool byReference);
    /// The parameter names the template. The result is null when the scripts of the copy have removed the cell.
    Cell* fillTemplate(Cell& cell, std::string_view key, const std::function<void(GObject&)>& fill);
    Cell* finishFilling(Cell* cell, int overlay);
    /// Ends the program when the cells are in use.
    [[nodiscard]] bool mayDelete() const;
    /// Also while one of them handles a click, as a button does that has the table filled anew.
    void dropCells(int columns, int rows);
    void replaceHidden(Cell& cell);

    GObject& m_table;
    std::vector<std::weak_ptr<Cell>> m_hiding;
};

} // namespace tessarine::viewer
