#pragma once

#include "viewer/core/services/ObjectInterfaces.h"
#include "viewer/widgets/table/cells/TableContents.h"
#include "viewer/widgets/table/input/TableInput.h"

namespace tessarine::viewer {

/// A window onto a grid of texts, images and objects, which scripts, arrow buttons and the pointer can scroll.
/// `TableContents` fills it, and `layout()` tells where its cells lie.
class GTable : public GObject, public TableContents, public ITextList {
public:
    static constexpr ClassInfo kClass{"GTable", "table", TypeCode{10}};
    enum class State {
        Idle,
        Beg,
        Open,
        Show,
        Drag,
        Fly,
        First,
        Prev,
        Next,
        Up,
        Down,
        Last,
        Refresh,
        Reload,
        FlyTo,
        Press,
        Play,
        Stop,
        Close,
        End,
        SelectAll,
        DeselectAll,
        Clear
    };

    GTable(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onScreenVisit() override { m_isNewVisit = true; }
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    CutBox cutBox() const override { return {m_layout.style.cut, box()}; }
    bool mouseDn(const PointerEvent& event) override { return listens() && m_input.press(event) && keepsInput(); }
    bool mouseMv(const PointerEvent& event) override { return listens() && m_input.move(event) && keepsInput(); }
    bool mouseUp(const PointerEvent& event) override { return listens() && m_input.release(event) && keepsInput(); }
    bool tap(const PointerEvent& event) override {
        return (listens() && m_input.passTap(event) && keepsInput()) || GObject::tap(event);
    }
    /// Also when it has been hidden during the drag.
    bool capturedRelease(GVec2f screenPoint) override {
        return m_input.scroller()->isDragged() && endPress(screenPoint);
    }
    /// For who has taken the release of a press that began in the table.
    bool endPress(GVec2f screenPoint) { return m_input.release({screenToParent(screenPoint)}) && keepsInput(); }
    void onPressLost() override { m_input.letGo(); }
    bool mouseWheelUp(const PointerEvent& event) override { return turnWheel(event, State::Down); }
    bool mouseWheelDn(const PointerEvent& event) override { return turnWheel(event, State::Up); }
    int say(GObject* from, Message message, int value) override;

    /// Empties it for a list. While that is kept between visits, so is what it puts here.
    void clearFor(const GObject& list);
    void setRows(const std::vector<std::string>& rows, int selected) override;
    int selectedRow() const override;

    /// These fire the groups of a page change. `updateTargets` and `fly` then take the window there.
    void setFirstCol(int column);
    void setFirstRow(int row);
    void updateTargets();
    /// `followUp` is entered on arrival.
    void fly(State followUp = State::Idle);
    /// Aims at the nearest column and row.
    void snap() { snapTo(TableAxis::Step::Nearest); }

    /// Selects the cell there, or with `toggle` flips it. False without a cursor image or outside the grid.
    bool moveCursor(int column, int row, bool toggle);
    void clearCursor() { m_cursorColumn = m_cursorRow = -1; }
    void goToCell(int index);
    /// Numbers in the order of filling; -1 for none. The current cell is the one that is being drawn.
    [[nodiscard]] int currentCellIndex() const { return indexOf(m_drawingCell); }
    [[nodiscard]] int touchedCellIndex() const { return indexOf(m_input.touchedCell()); }
    [[nodiscard]] int cursorCellIndex() const;
    [[nodiscard]] std::vector<int> selectedIndices() const;

    /// While an event is inside a cell's content. Deleting a cell then ends the program, but building the table anew
    /// does not.
    [[nodiscard]] bool isBusy() const override { return m_input.isBusy(); }
    /// Lets the content that is handling an event delete cells, as one must that takes itself out of the table.
    void liftCellProtection() { m_input.liftProtection(); }

protected:
    void readParams() override;
    void reset() override;
    void goOn() override;
    /// A game may have filled it since, and the player has scrolled it.
    bool needsReset() const override { return designedCells() != m_builtCells; }
    void enterState(int code) override;

private:
    void onRefresh() override { updateArrowButtons(); }
    void onCellsRemoved() override;

    [[nodiscard]] bool listens() const;
    [[nodiscard]] int indexOf(const Cell* cell) const { return cell ? m_grid.indexOf(cell->row, cell->column) : -1; }
    [[nodiscard]] bool hasCursor() const { return getParamInt("cursor", kNoId) >= 0; }
    bool turnWheel(const PointerEvent& event, State action);
    void readAxes();
    /// All that `build` goes by.
    [[nodiscard]] std::string designedCells() const;
    void reloadParams();
    void restart();
    void snapTo(TableAxis::Step step);
    void jumpToTargets();
    /// A list may have become shorter since it was scrolled, as on a later visit, and would show an empty window.
    void returnToCells();
    void scrollBy(std::optional<TableAxis::Step> column, std::optional<TableAxis::Step> row,
                  State followUp = State::Idle);
    void setFirstLine(TableAxis& axis, int line, std::string_view key, std::string_view groupSuffixes);
    void selectAll(bool selected);
    void bindArrowButtons();
    void updateArrowButtons();
    void drawCells(IGRender& render);

    TableInput m_input{*this};
    Handle<const GObject> m_list;
    State m_followUp = State::Idle;
    std::string m_builtCells;
    float m_builtHeight = 0;
    const Cell* m_drawingCell = nullptr;
    /// Filled by `setRows`, with one of them marked. It stays so at a tap, as the first of a double click, and a visit.
    bool m_listsNames = false;
    bool m_isNewVisit = true;
    int m_cursorColumn = -1;
    int m_cursorRow = -1;
};

} // namespace tessarine::viewer
