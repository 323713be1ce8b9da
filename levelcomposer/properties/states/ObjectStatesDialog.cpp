/*
 * Edits the states of an object side by side, one column per state, with a tool bar and a comment
 * field that act on the current column. Each tool bar command first commits pending input, then
 * checks what it needs, and only then runs. Changes of the model come back through statesChanged,
 * upon which the columns are matched to the states again and those still valid are reused. The
 * dialog can also show a read-only snapshot, which it then owns together with single states added
 * to it.
 */
#include "levelcomposer/properties/states/ObjectStatesDialog.h"

#include "common/ui/Icons.h"
#include "common/ui/TextRoom.h"
#include "levelcomposer/properties/states/StateColumn.h"
#include "project/model/Messages.h"
#include "project/model/ModelEdit.h"

#include <QAction>
#include <QBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QMenu>
#include <QPlainTextEdit>
#include <QScrollArea>
#include <QToolBar>

namespace tessarine::level {

namespace {

constexpr QSize kFirstSize(900, 600);
constexpr int kCommentLines = 3;
constexpr int kSpacing = 4;

} // namespace

ObjectStatesDialog::ObjectStatesDialog(const PanelContext& context, StateClipboard& clipboard, QWidget* parent)
    : ObjectEditorDialog(context, parent), m_clipboard(clipboard), m_toolBar(new QToolBar),
      m_scrollArea(new QScrollArea), m_emptyHint(new QLabel), m_comment(new QPlainTextEdit) {
    resize(kFirstSize);
    buildToolBar();

    auto* sheet = new QWidget;
    m_columnsLayout = new QHBoxLayout(sheet);
    m_columnsLayout->setContentsMargins({});
    m_columnsLayout->setSpacing(kSpacing);
    // The hint fills the width while there are no columns. Otherwise the stretch behind it keeps
    // them to the left. Both stay at the end, since columns are inserted before them.
    m_columnsLayout->addWidget(m_emptyHint, 1);
    m_columnsLayout->addStretch();
    m_emptyHint->setText(tr("This object has no states yet. Add the first one with the tool bar."));
    m_emptyHint->setAlignment(Qt::AlignCenter);
    m_scrollArea->setWidget(sheet);
    m_scrollArea->setWidgetResizable(true);
    m_scrollArea->setFrameShape(QFrame::NoFrame);
    m_comment->setPlaceholderText(tr("Comment on the state"));
    setVisibleLines(*m_comment, kCommentLines);
    m_comment->setTabChangesFocus(true);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(kSpacing, 0, kSpacing, kSpacing);
    layout->setSpacing(kSpacing);
    layout->addWidget(m_toolBar);
    layout->addWidget(m_scrollArea);
    layout->addWidget(m_comment);

    connect(m_comment, &QPlainTextEdit::textChanged, this, &ObjectStatesDialog::storeComment);
    // The signal belongs to the whole document, so the handler filters for the bound object. In
    // return the connection outlasts a change of object.
    connect(&context.document.context(), &ModelContext::statesChanged, this, [this](const PropertyOwner* item) {
        if (item == object())
            syncColumns();
    });
}

ObjectStatesDialog::~ObjectStatesDialog() {
    // The snapshot goes before the widgets do, and must not call back into a half-destroyed dialog.
    setObject(nullptr);
}

// The functions given here use object() and m_current unchecked. That holds because addCommand
// runs them only when their need is met, so a command that touches either must name a need that
// covers it.
void ObjectStatesDialog::buildToolBar() {
    PanelHost& host = context().host;
    // Looks up the current column when a command runs, not when the tool bar is built.
    const auto browser = [this]() -> StateMachinePropertyBrowser& { return m_current->browser(); };
    using Code = PropertyTypeCode;

    addCommand("addState", "add", tr("Add state"), Needs::Editing, [this] { showNewState(object()->addState()); },
               {"Ctrl+N"});
    addCommand("insertState", "state-insert", tr("Insert a state before this one"), Needs::EditableState,
               [this] { showNewState(object()->insertState(currentIndex())); });
    addCommand("deleteState", "delete", tr("Delete state"), Needs::EditableState, [this] { deleteCurrentState(); });
    addCommand("renameState", "edit", tr("Rename state"), Needs::EditableState,
               [browser] { browser().startRenaming(); });
    addCommand("moveStateLeft", "left", tr("Move state left"), Needs::EditableState, [this] { moveCurrentState(-1); });
    addCommand("moveStateRight", "right", tr("Move state right"), Needs::EditableState,
               [this] { moveCurrentState(1); });
    // Needs no editing, so a state can also be copied from a read-only snapshot.
    addCommand("copyState", "copy", tr("Copy state"), Needs::State, [this] { m_clipboard = currentState()->clone(); },
               {"Ctrl+Shift+C"});
    // Goes behind the current state. Inserting a clone keeps the clipboard filled for pasting
    // again.
    addCommand("pasteState", "paste", tr("Paste state"), Needs::CopiedState,
               [this] { showNewState(object()->insertState(currentIndex() + 1, m_clipboard->clone())); },
               {"Ctrl+Shift+V"});
    m_toolBar->addSeparator();
    addCommand(
        "addCommand", "command-add", tr("Add command"), Needs::EditableState, [this] { showCommandMenu(); },
        Qt::Key_Insert);
    addCommand("enableProperties", "checklist", tr("Parameters of the command"), Needs::Command,
               [browser] { browser().enableProperties(); });
    addCommand("deleteCommand", "remove", tr("Delete command"), Needs::Command,
               [browser] { browser().deleteCurrentBlock(); });
    addCommand("buildSpline", "spline", tr("Draw the path in the scene view"), Needs::Path,
               [this] { requestSpline(); });
    m_toolBar->addSeparator();
    addCommand("historyUndoSM", "undo", tr("Undo"), Needs::Editing, [this, &host] { host.undo(*object()); },
               {"Ctrl+Z"});
    addCommand("historyRedoSM", "redo", tr("Redo"), Needs::Editing, [this, &host] { host.redo(*object()); },
               {"Ctrl+Y"});
    m_toolBar->addSeparator();
    addCommand("saveProject", "save", tr("Save project"), Needs::Editing, [&host] { host.saveProject(); }, {"Ctrl+S"});
    addCommand(
        "runViewer", "play", tr("Run the Viewer"), Needs::Nothing, [&host] { host.runViewer(); }, Qt::Key_F5);
    // Passes the id in the current row if that row refers to a resource of one of these types,
    // else kNoId.
    addCommand(
        "runAssetComposer", "asset-composer", tr("Asset Composer"), Needs::Nothing,
        [this, &host] {
            host.runAssetComposer(currentReference({Code::ResId, Code::SndId, Code::VideoId}));
        },
        Qt::Key_F6);
    addCommand(
        "runTextComposer", "text-composer", tr("Text Composer"), Needs::Nothing,
        [this, &host] { host.runTextComposer(currentReference({Code::StrId})); }, Qt::Key_F7);
}

void ObjectStatesDialog::addCommand(const char* name, const char* iconName, const QString& text, Needs needs,
                                    const std::function<void()>& run, const QKeySequence& shortcut) {
    QAction* action = m_toolBar->addAction(icon(iconName), text, this, [this, needs, run] {
        // Has to come before the check and the command, so that both see the state with what was
        // typed.
        commitPendingEdit();
        // It may have been scrolled away.
        if (m_current && needs != Needs::Nothing)
            m_scrollArea->ensureWidgetVisible(m_current, 0, 0);
        // Checked anew, since the commit may have changed what is current and since paste stays
        // enabled with an empty clipboard.
        if (isMet(needs))
            run();
        updateActions();
    });
    action->setObjectName(name);
    action->setShortcut(shortcut);
    if (!shortcut.isEmpty())
        action->setToolTip(QString("%1 (%2)").arg(text, shortcut.toString(QKeySequence::NativeText)));
    m_actions.emplace_back(action, needs);
}

bool ObjectStatesDialog::isMet(Needs needs) const {
    const bool editing = object() && isEditable();
    // Null without a current state or row, which rules out the needs that concern a row.
    const PropertyRow* row = currentState() ? m_current->browser().currentRow() : nullptr;
    switch (needs) {
    case Needs::Nothing:
        return true;
    case Needs::Editing:
        return editing;
    case Needs::CopiedState:
        return editing && m_clipboard;
    case Needs::State:
        return currentState() != nullptr;
    case Needs::EditableState:
        return editing && currentState();
    case Needs::Command:
        return editing && row && row->block != PropertyRow::kNoBlock;
    case Needs::Path:
        return editing && row && row->def.code == PropertyTypeCode::SplineEditor;
    }
    return false;
}

void ObjectStatesDialog::updateActions() {
    // Pasting is offered also with an empty clipboard, since another dialog may fill that at any time.
    for (const auto& [action, needs] : m_actions)
        action->setEnabled(isMet(needs == Needs::CopiedState ? Needs::Editing : needs));
}

QString ObjectStatesDialog::caption() const {
    return message(Message::ListOfStates);
}

// Runs when the new object is already bound but the columns are still those of the former binding.
// They are all rebuilt, because they took over the edit mode when they were created. If the same
// object is bound again, as after a change of language, its current state is restored at the end.
void ObjectStatesDialog::objectChanged() {
    const QPointer<ObjectState> current = currentState();
    for (StateColumn* column : std::exchange(m_columns, {}))
        retire(*column);
    // Without a current column, syncColumns makes the first state the current one.
    m_current = nullptr;
    syncColumns();
    if (current && object() && object()->indexOfState(current) >= 0)
        setCurrentState(current);
}

void ObjectStatesDialog::updateAllStates() {
    syncColumns();
    for (StateColumn* column : qAsConst(m_columns)) {
        column->browser().updatePropertyBrowser();
        column->updateHeader();
    }
    // Setting the text resets the cursor and the undo history of the field, so it is left alone
    // while it already matches.
    if (currentState() && currentState()->getComment() != m_comment->toPlainText())
        showComment();
}

// Brings the columns in line with the states, in number and order. It can be called at any time,
// also without an object, which leaves no columns.
void ObjectStatesDialog::syncColumns() {
    QList<ObjectState*> states;
    if (object()) {
        // The states added to a snapshot stand before those of the object itself.
        for (const auto* list : {&std::as_const(m_snapshotStates), &object()->states()}) {
            for (const auto& state : *list)
                states << state.get();
        }
    }

    // Taken before the columns change, as it decides which state follows a deleted current one.
    const int formerPlace = m_columns.indexOf(m_current);
    QList<StateColumn*> former = std::exchange(m_columns, {});
    for (ObjectState* state : states) {
        // A state that is still there keeps its column, and with it what the column's browser
        // shows. What remains in former afterwards belongs to states that are gone.
        const auto kept = std::ranges::find(former, state, &StateColumn::state);
        m_columns << (kept == former.end() ? createColumn(*state)
                                           : former.takeAt(static_cast<int>(kept - former.begin())));
        // Taking each column out and inserting it at its index gives the layout the order of the
        // states, also after a move.
        m_columnsLayout->removeWidget(m_columns.last());
        m_columnsLayout->insertWidget(m_columns.size() - 1, m_columns.last());
        m_columns.last()->show();
    }
    for (StateColumn* column : former)
        retire(*column);

    m_emptyHint->setVisible(m_columns.isEmpty());
    // The neighbour takes over. With A, B, C and B deleted, place 1 now holds C; with C deleted,
    // place 2 is capped to 1, which is B. With no states the index is -1, and value() then gives
    // null.
    if (!m_columns.contains(m_current))
        setCurrentState(states.value(std::min(std::max(formerPlace, 0), states.size() - 1)));
    updateActions();
}

StateColumn* ObjectStatesDialog::createColumn(ObjectState& state) {
    auto* column = new StateColumn(context(), state, isEditable(), m_scrollArea->widget());
    connect(column, &StateColumn::entered, this, [this, column] {
        // Ignores a column that is no longer listed, as well as the current one, which would only
        // be set again.
        if (column == m_current || !m_columns.contains(column))
            return;
        setCurrentState(column->state());
        // At once, since what the click opens gets its place beside the row.
        m_scrollArea->ensureWidgetVisible(column, 0, 0);
    });
    // Whether the commands for a block or a path are enabled depends on the current row.
    connect(&column->browser(), &QTreeWidget::currentItemChanged, this, &ObjectStatesDialog::updateActions);
    connect(&column->browser(), &StateMachinePropertyBrowser::splineRequested, this,
            &ObjectStatesDialog::requestSpline);
    return column;
}

void ObjectStatesDialog::retire(StateColumn& column) {
    // A retired column lives on until the event loop deletes it, and must not reach the dialog in
    // that time.
    column.disconnect(this);
    column.browser().disconnect(this);
    m_columnsLayout->removeWidget(&column);
    column.hide();
    // Later, since one of its own handlers may have led here.
    column.deleteLater();
}

// Every change of the current column goes through here, apart from the reset in objectChanged. A
// state without a column, or null, leaves none current, which empties the comment field and makes
// it read-only.
void ObjectStatesDialog::setCurrentState(const ObjectState* state) {
    const auto found = std::ranges::find(m_columns, state, &StateColumn::state);
    const StateColumn* former = std::exchange(m_current, found == m_columns.end() ? nullptr : *found);
    // Else the former column, to which the keys still go, would soon be the current one again.
    if (m_current && former && former != m_current && former->isAncestorOf(focusWidget()))
        m_current->browser().setFocus();
    for (StateColumn* column : qAsConst(m_columns))
        column->setCurrent(column == m_current);

    showComment();
    m_comment->setReadOnly(!isMet(Needs::EditableState));
    updateActions();
    // Later, when a new column has been given its place.
    QMetaObject::invokeMethod(
        this,
        [this] {
            if (m_current)
                m_scrollArea->ensureWidgetVisible(m_current, 0, 0);
        },
        Qt::QueuedConnection);
}

StateColumn* ObjectStatesDialog::currentColumn() const {
    return m_current;
}

ObjectState* ObjectStatesDialog::currentState() const {
    return m_current ? m_current->state() : nullptr;
}

int ObjectStatesDialog::currentIndex() const {
    return object()->indexOfState(currentState());
}

int ObjectStatesDialog::currentReference(const QList<PropertyTypeCode>& codes) const {
    // A row of another type or without a value gives kNoId.
    const PropertyRow* row = m_current ? m_current->browser().currentRow() : nullptr;
    return row && codes.contains(row->def.code) && !row->value.isEmpty() ? row->value.toInt() : kNoId;
}

void ObjectStatesDialog::selectStateColumn(const QString& name) {
    for (const StateColumn* column : qAsConst(m_columns)) {
        // Takes the first state of that name. An unknown or empty name changes nothing.
        if (!name.isEmpty() && column->state() && column->state()->getName() == name) {
            setCurrentState(column->state());
            return;
        }
    }
}

void ObjectStatesDialog::showSnapshot(std::unique_ptr<SceneObject> object) {
    // The edit mode must be set before binding, as the columns read it when they are created. The
    // new object is bound before the former snapshot is freed by the assignment; the other way
    // round, its destruction would close the dialog.
    setEditMode(false);
    setObject(object.get());
    m_snapshot = std::move(object);
}

void ObjectStatesDialog::showState(std::unique_ptr<ObjectState> state) {
    if (!state)
        return;
    // States are told apart by their "st" value. A second one with the same value takes the place
    // of the first, whose column syncColumns then replaces; one with a new value goes to the end.
    const auto earlier =
        std::ranges::find(m_snapshotStates, state->value("st"), [](const auto& shown) { return shown->value("st"); });
    if (earlier == m_snapshotStates.end())
        m_snapshotStates.push_back(std::move(state));
    else
        *earlier = std::move(state);
    syncColumns();
}

void ObjectStatesDialog::showNewState(const ObjectState& state) {
    // Expects that the new state already has its column, which syncColumns creates upon
    // statesChanged.
    setCurrentState(&state);
    m_current->browser().startRenaming();
}

void ObjectStatesDialog::deleteCurrentState() {
    const QString question = message(Message::ConfirmDeleteState) + '\n' + currentState()->getName();
    // The question can let other events through, so the object is checked again before the
    // deletion.
    if (context().prompts().confirm(message(Message::Deletion), question) && object())
        object()->deleteState(currentState());
}

void ObjectStatesDialog::moveCurrentState(int step) {
    object()->moveState(currentIndex(), currentIndex() + step);
    // The column stays current through the move, so nothing would scroll to its new place without
    // this.
    setCurrentState(currentState());
}

void ObjectStatesDialog::showCommandMenu() {
    QMenu menu;
    m_current->browser().fillCommandMenu(menu, m_current->browser().insertionBlock());
    // Found by the name given in buildToolBar; the two must stay the same.
    const QWidget* button = m_toolBar->widgetForAction(findChild<QAction*>("addCommand"));
    menu.exec(button->mapToGlobal(button->rect().bottomLeft()));
}

void ObjectStatesDialog::showComment() {
    // Otherwise setting the text would emit textChanged, and storeComment would write it back to
    // the state as if the user had typed it.
    const QSignalBlocker quiet(m_comment);
    m_comment->setPlainText(currentState() ? currentState()->getComment() : QString());
}

void ObjectStatesDialog::storeComment() {
    if (isMet(Needs::EditableState)) {
        m_scrollArea->ensureWidgetVisible(m_current, 0, 0);
        changeComment(*currentState(), m_comment->toPlainText());
        m_current->updateHeader();
    }
}

void ObjectStatesDialog::requestSpline() {
    // Checked here too, since a column's browser can ask for this without going through the tool
    // bar.
    if (!isMet(Needs::Path))
        return;
    const PropertyRow& row = *m_current->browser().currentRow();
    // Two entries make one point: 6 give three points, while 5 leave half a point and are refused.
    if (row.entries().size() % 2 != 0) {
        showError(context().prompts(), message(Message::SplinePointsInvalid));
        return;
    }
    // The path comes back later, when another row may be current. So the column, the value and the
    // way to write it are kept from this moment.
    m_splineColumn = m_current;
    m_splineKnots = row.value;
    m_writeSpline = row.write;
    emit wantsToBuildSpline();
}

QString ObjectStatesDialog::getSplineKnots() const {
    return m_splineColumn ? m_splineKnots : QString();
}

void ObjectStatesDialog::setSplineKnots(const QString& knotsXY) {
    // "*" leaves the stored value as it is. Nothing is written either when the column or its state
    // is gone.
    if (knotsXY != "*" && m_splineColumn && m_splineColumn->state())
        m_writeSpline(knotsXY);
}

void ObjectStatesDialog::commitPendingEdit() {
    if (m_current)
        m_current->browser().commitPendingEdit();
}

void ObjectStatesDialog::keyPressEvent(QKeyEvent* event) {
    // Escape ends the edit of a value; one press too many should not take the whole editor away.
    if (event->key() != Qt::Key_Escape)
        ObjectEditorDialog::keyPressEvent(event);
}

} // namespace tessarine::level
