#pragma once

#include "levelcomposer/properties/dialogs/ObjectEditorDialog.h"
#include "project/model/items/ObjectState.h"

class QBoxLayout;
class QLabel;
class QPlainTextEdit;
class QScrollArea;
class QToolBar;

namespace tessarine::level {

class StateColumn;

/// Where a copied state waits. The states editors share one, so that a state can go from one object to another.
using StateClipboard = std::unique_ptr<ObjectState>;

/// The editor of an object's states: one column for each, side by side.
class ObjectStatesDialog : public ObjectEditorDialog {
    Q_OBJECT

public:
    ObjectStatesDialog(const PanelContext& context, StateClipboard& clipboard, QWidget* parent);
    ~ObjectStatesDialog() override;

    /// Shows, read-only, an object as the running game reported it. The dialog keeps it.
    void showSnapshot(std::unique_ptr<SceneObject> object);
    /// Adds a state of the running game as a column, in place of an earlier one with the same "st" value.
    void showState(std::unique_ptr<ObjectState> state);
    /// Does nothing when no state has that name.
    void selectStateColumn(const QString& name);
    /// Builds every column again.
    void updateAllStates();
    void commitPendingEdit() override;

    [[nodiscard]] const QList<StateColumn*>& columns() const { return m_columns; }
    [[nodiscard]] StateColumn* currentColumn() const;

    /// The path for which `wantsToBuildSpline` was emitted; empty when there is none.
    [[nodiscard]] QString getSplineKnots() const;
    /// The text "*" is ignored.
    void setSplineKnots(const QString& knotsXY);

signals:
    void wantsToBuildSpline();

protected:
    void objectChanged() override;
    [[nodiscard]] QString caption() const override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    /// What an action needs in order to be enabled.
    enum class Needs { Nothing, Editing, State, EditableState, CopiedState, Command, Path };

    void buildToolBar();
    void addCommand(const char* name, const char* iconName, const QString& text, Needs needs,
                    const std::function<void()>& run, const QKeySequence& shortcut = {});
    [[nodiscard]] bool isMet(Needs needs) const;
    void updateActions();

    /// Gives each state its column, and keeps the columns of the states that have one.
    void syncColumns();
    [[nodiscard]] StateColumn* createColumn(ObjectState& state);
    void retire(StateColumn& column);
    void setCurrentState(const ObjectState* state);
    [[nodiscard]] ObjectState* currentState() const;
    [[nodiscard]] int currentIndex() const;
    /// The id in the current row if that refers to one of these kinds; else -1.
    [[nodiscard]] int currentReference(const QList<PropertyTypeCode>& codes) const;

    void showNewState(const ObjectState& state);
    void deleteCurrentState();
    void moveCurrentState(int step);
    void showCommandMenu();
    void requestSpline();
    void showComment();
    void storeComment();

    StateClipboard& m_clipboard;
    std::unique_ptr<SceneObject> m_snapshot;
    std::vector<std::unique_ptr<ObjectState>> m_snapshotStates;

    QToolBar* m_toolBar;
    QScrollArea* m_scrollArea;
    QBoxLayout* m_columnsLayout = nullptr;
    QLabel* m_emptyHint;
    QPlainTextEdit* m_comment;
    QList<StateColumn*> m_columns;
    QPointer<StateColumn> m_current;
    std::vector<std::pair<QAction*, Needs>> m_actions;

    QPointer<StateColumn> m_splineColumn;
    QString m_splineKnots;
    std::function<void(const QString&)> m_writeSpline;
};

} // namespace tessarine::level
