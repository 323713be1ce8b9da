/*
 * Shows one state as rows: its settings, then the commands of its script, then a button that adds
 * a command. The script is a flat list of properties in which a command is a block, running from a
 * begin marker to its end and addressed by the index of its first entry. Inserting or deleting
 * shifts the blocks behind it, so paste and moveCommand first commit an open field and work out
 * positions afterwards. Copying uses two clipboard formats, one for a single object id and one for
 * a whole command, and the current row decides which applies.
 */
#include "levelcomposer/properties/states/StateMachinePropertyBrowser.h"

#include "common/ui/Icons.h"
#include "common/ui/PlainTexts.h"
#include "levelcomposer/properties/ProjectClipboard.h"
#include "levelcomposer/properties/states/SwitchCaseDialog.h"
#include "project/model/Messages.h"
#include "project/model/ModelEdit.h"
#include "project/model/scans/StateReferences.h"

#include <QApplication>
#include <QClipboard>
#include <QKeyEvent>
#include <QMenu>
#include <QMimeData>
#include <QShortcut>

namespace tessarine::level {

namespace {

constexpr auto kFunctionMimeType = "levelcomposer/statemachinefunction";
constexpr auto kObjectValueMimeType = "levelcomposer/statemachineobjvalue";
constexpr auto kStateNameId = "id";

// Gives an empty array both when the clipboard has no data at all and when it lacks this format,
// so callers need just one test.
QByteArray clipboardData(const char* mimeType) {
    const QMimeData* data = QApplication::clipboard()->mimeData();
    return data ? data->data(mimeType) : QByteArray();
}

// Walks the catalogue recursively: a group becomes a separator followed by its own commands, in
// the same flat menu. Definitions of other kinds are passed over.
void addCommands(QMenu& menu, const PropertyDefList& definitions, const std::function<void(const QString&)>& add) {
    menu.setToolTipsVisible(true);
    for (const PropertyDef& def : definitions) {
        if (def.code == PropertyTypeCode::Add) {
            // The id is copied into the action, which therefore does not depend on the definition
            // when it is triggered.
            menu.addAction(def.name.isEmpty() ? def.id : def.name, [add, id = def.id] { add(id); })
                ->setToolTip(wrappedToolTip(def.hint));
        } else if (def.code == PropertyTypeCode::Group) {
            menu.addSeparator();
            addCommands(menu, def.children, add);
        }
    }
}

} // namespace

StateMachinePropertyBrowser::StateMachinePropertyBrowser(const PanelContext& context, ObjectState& state, bool editable,
                                                         QWidget* parent)
    : OwnerPropertyBrowser(context, parent) {
    setHeaderHidden(true);
    values().setSpecialIdNames({{message(Message::No), QString::number(kNoId)},
                                {"this", QString::number(kThisObject)},
                                {"guest", QString::number(kGuestObject)}});
    // fillProperties asks isEditable whether to add the button row, so the mode is set before a
    // state is bound.
    setEditable(editable);
    bindOwners({&state});
    // Also from an open field, which would keep these keys.
    for (const auto& [keys, step] : {std::pair("Ctrl+Up", -1), {"Ctrl+Down", 1}}) {
        // The context takes in child widgets, so the shortcut also works while an editor inside
        // the browser has the focus.
        connect(new QShortcut(QKeySequence(keys), this, nullptr, nullptr, Qt::WidgetWithChildrenShortcut),
                &QShortcut::activated, this, [this, step = step] { moveCommand(step); });
    }
}

void StateMachinePropertyBrowser::fillProperties() {
    // Once the state is gone there is no owner, and the browser stays without rows.
    if (!owner())
        return;
    createMainProperties(owner()->definitions(), nullptr);
    createUndefinedProperties();
    for (const int start : blockStarts())
        createBlock(start, nullptr);
    if (!isEditable())
        return;

    // The last block is noted when the rows are filled, so the button adds at the end of the
    // script whichever row is current.
    const auto add = [this, last = lastBlock()] {
        QMenu menu;
        fillCommandMenu(menu, last);
        execBelowCurrentRow(menu);
    };
    PropertyDef newCommand;
    newCommand.name = tr("Command");
    createButtonProperty(newCommand, tr("Add..."), icon("add"), add, nullptr);
}

void StateMachinePropertyBrowser::createMainProperty(const PropertyDef& def, PropertyRow* parent) {
    // Most states have none.
    if (def.id != kFormerNames || !owner()->value(kFormerNames).isEmpty())
        OwnerPropertyBrowser::createMainProperty(def, parent);
}

// Writes most settings directly. The name is different, because other places refer to a state by
// it: renaming must keep names unique within the object and carry the references along.
void StateMachinePropertyBrowser::writeMainValue(PropertyOwner& item, const PropertyDef& def, const QString& value) {
    if (def.id != kStateNameId)
        return item.changeProperty(def.id, value);
    PropertyOwner* object = subject();
    // A free name comes back unchanged, so a different result means that the name is taken.
    if (object && object->createUniqueStateName(value) != value)
        return showError(context().prompts(), tr("There is already a state named \"%1\".").arg(value));
    if (!object || value.isEmpty())
        return;
    // Noted before the rename, since the message below needs the old name after the item has taken
    // the new one.
    const QString former = item.getName();
    QStringList left;
    // The new name and the changed references form one undo step; undoing them singly would leave
    // references to a name that no state has.
    ModelEdit::asOneStep(context().document.context(), [&] {
        const auto mayChange = [this](const SceneObject& user) { return context().host.mayChange(user); };
        left = renameState(static_cast<SceneObject&>(*object), item, value, mayChange);
    });
    // References that could not be changed do not stop the rename; the user is told where they
    // are.
    if (!left.isEmpty())
        showError(
            context().prompts(),
            tr("These still name the state \"%1\", which is called \"%2\" now:\n%3").arg(former, value, listed(left)));
}

// Gives a button to two kinds of rows: a path, which is handed on by signal, and the cases of a
// switch, which are edited here.
void StateMachinePropertyBrowser::equipRow(PropertyRow& row) {
    if (row.def.code == PropertyTypeCode::SplineEditor) {
        row.press = [this] { emit splineRequested(); };
        row.pressIcon = "spline";
    } else if (row.parentRow() && isCases(row.parentRow()->def.id, row.def.id)) {
        row.press = [this] { editCases(); };
        row.pressIcon = "edit";
    }
}

void StateMachinePropertyBrowser::editCases() {
    // The dialog runs its own event loop, in which the rows may change or the browser may be
    // destroyed. Hence the id is noted first, and the guard is checked before anything is
    // committed.
    const QString propertyId = currentRow()->def.id;
    SwitchCaseDialog dialog(window());
    dialog.load(currentRow()->value, values().stateNames());
    const QPointer<StateMachinePropertyBrowser> alive(this);
    if (dialog.exec() == QDialog::Accepted && alive)
        commitToCurrentRow(propertyId, dialog.cases());
}

void StateMachinePropertyBrowser::startRenaming() {
    startEditing(kStateNameId);
}

void StateMachinePropertyBrowser::fillCommandMenu(QMenu& menu, int after) {
    if (owner()) {
        // The action may be triggered after the browser is gone, so it holds a guarded pointer.
        // The insertion point stays the one given when the menu was filled.
        addCommands(menu, owner()->definitions(), [browser = QPointer(this), after](const QString& id) {
            if (browser)
                browser->addBlock(id, after);
        });
    }
}

int StateMachinePropertyBrowser::insertionBlock() const {
    return owner() && currentBlock() == PropertyRow::kNoBlock ? lastBlock() : currentBlock();
}

// The index just behind a block, where the next one can be inserted: a block of 5 entries that
// starts at 3 ends at 8. Without a block it is 0, the front of the list.
int StateMachinePropertyBrowser::endOfBlock(int start) const {
    return start == PropertyRow::kNoBlock ? 0 : start + owner()->addedProperties().getPropertyBlock(start).size();
}

bool StateMachinePropertyBrowser::isOnObjectId() const {
    return currentRow() && currentRow()->def.code == PropertyTypeCode::ObjId;
}

void StateMachinePropertyBrowser::copy() {
    if (currentBlock() == PropertyRow::kNoBlock)
        return;
    if (isOnObjectId())
        putOnClipboard(context(), *owner(), kObjectValueMimeType, currentRow()->value.toUtf8());
    else
        putOnClipboard(context(), *owner(), kFunctionMimeType,
                       serializeProperties(owner()->addedProperties().getPropertyBlock(currentBlock())));
}

// Accepts exactly one whole block: it must open with a begin marker whose matching end is the last
// entry. The size is tested before first() is used, as that needs a list that is not empty. The
// command must also be in this object's catalogue, which can differ from that of the object it was
// copied from.
PropertyList StateMachinePropertyBrowser::copiedCommand() const {
    const PropertyList block = deserializeProperties(clipboardData(kFunctionMimeType));
    if (!owner() || block.size() < 2 || block.first().value != kBlockBegin || block.findBlockEnd(0) != block.size() - 1)
        return {};
    const PropertyDef* def = owner()->definitions().find(block.first().id);
    return def && def->code == PropertyTypeCode::Add ? block : PropertyList();
}

void StateMachinePropertyBrowser::paste() {
    if (!isEditable())
        return;
    // An empty or non-numeric clipboard text leaves isId false, and the command format is tried
    // instead. An id is pasted only onto a row that holds an object id.
    bool isId = false;
    const int objectId = clipboardData(kObjectValueMimeType).toInt(&isId);
    if (isId && isOnObjectId()) {
        if (isForeignObject(context(), *owner(), objectId))
            reportForeignIds(context(), {QString("id=%1").arg(objectId)});
        else
            commitValue(*currentRow(), QString::number(objectId));
    } else if (PropertyList command = copiedCommand(); !command.isEmpty()) {
        // The key may come from a field that is open.
        commitPendingEdit();
        // Ids that do not belong here are removed from the command before it is inserted, and
        // reported once it is in place.
        const QStringList cleared = clearForeignIds(context(), *owner(), command);
        const int position = endOfBlock(insertionBlock());
        owner()->insertProperties(position, command);
        selectBlock(position);
        reportForeignIds(context(), cleared);
    }
}

// Moves a command by deleting its block and inserting it again. At either end of the script
// nothing happens.
void StateMachinePropertyBrowser::moveCommand(int step) {
    if (!isEditable() || currentBlock() == PropertyRow::kNoBlock)
        return;
    commitPendingEdit();
    // Read after the commit, which may have changed the list.
    const int start = currentBlock();
    const int place = blockStarts().indexOf(start) + step;
    if (place < 0 || place >= blockStarts().size())
        return;
    const PropertyList command = owner()->addedProperties().getPropertyBlock(start);
    ModelEdit::asOneStep(context().document.context(), [&] {
        owner()->deleteAddedProperty(start);
        // The starts are read again, now without the moved block. With blocks at 0, 3 and 8 in a
        // list of 10, moving the first down leaves starts 0 and 5, so it goes in at 5. Moving the
        // second down leaves 0 and 3 and asks for a third start; the fallback is then the list's
        // size, 5, which is the end.
        const int position = blockStarts().value(place, owner()->addedProperties().size());
        owner()->insertProperties(position, command);
        selectBlock(position);
    });
}

void StateMachinePropertyBrowser::fillContextMenu(QMenu& menu) {
    const bool inBlock = currentBlock() != PropertyRow::kNoBlock;
    if (isEditable())
        fillCommandMenu(*menu.addMenu(icon("add"), tr("Add command")), insertionBlock());
    if (inBlock) {
        menu.addAction(icon("copy"), isOnObjectId() ? tr("Copy object\tCtrl+C") : tr("Copy command\tCtrl+C"), this,
                       &StateMachinePropertyBrowser::copy);
    }
    // Follows the order of choice in paste, so that the entry names what would be pasted.
    const bool pastesObject = isOnObjectId() && !clipboardData(kObjectValueMimeType).isEmpty();
    if (isEditable() && (pastesObject || !copiedCommand().isEmpty())) {
        menu.addAction(icon("paste"), pastesObject ? tr("Paste object\tCtrl+V") : tr("Paste command\tCtrl+V"), this,
                       &StateMachinePropertyBrowser::paste);
    }
    if (isEditable() && inBlock) {
        // The text behind the tab is only displayed as a key; the shortcuts made in the
        // constructor do the work.
        menu.addAction(icon("up"), tr("Move up\tCtrl+Up"), this, [this] { moveCommand(-1); });
        menu.addAction(icon("down"), tr("Move down\tCtrl+Down"), this, [this] { moveCommand(1); });
    }
    menu.addSeparator();
    OwnerPropertyBrowser::fillContextMenu(menu);
}

bool StateMachinePropertyBrowser::event(QEvent* event) {
    // The main window's copy and paste are about tree items.
    if (event->type() == QEvent::ShortcutOverride) {
        const auto* key = static_cast<QKeyEvent*>(event);
        if (key->matches(QKeySequence::Copy) || key->matches(QKeySequence::Paste)) {
            // Accepting the override makes Qt deliver the keys as an ordinary key press, which
            // then reaches keyPressEvent below.
            event->accept();
            return true;
        }
    }
    return OwnerPropertyBrowser::event(event);
}

void StateMachinePropertyBrowser::keyPressEvent(QKeyEvent* event) {
    if (event->matches(QKeySequence::Copy))
        copy();
    else if (event->matches(QKeySequence::Paste))
        paste();
    else
        OwnerPropertyBrowser::keyPressEvent(event);
}

} // namespace tessarine::level
