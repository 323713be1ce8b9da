/*
 * Keeps the editing dialogs in one map, keyed by editor type and either an object's id or one
 * shared marker. The rule table decides the order in which property types are tried, which key is
 * used, whether the dialog is modal and whether an open one may turn to another object. A dialog
 * is made by its registered factory when it is first asked for. Shared dialogs stay in the map
 * after closing, while those with an object's id leave it and are deleted. A change of layout,
 * unloading and a short timer make the dialogs let go of objects that are gone.
 */
#include "levelcomposer/properties/ObjectEditorDialogs.h"

#include "project/model/Messages.h"

namespace tessarine::level {

namespace {

using Code = PropertyTypeCode;

enum class Showing {
    /// Each object has its own dialog, which is deleted when it is closed.
    PerObject,
    /// One dialog; while it is open it stays with its object.
    FocusOnly,
    /// One dialog, which turns to the object that is asked for.
    Rebound,
    Modal,
};

// A type without a row here is turned down by showEditor(), even when a factory is registered for
// it.
struct EditorRule {
    Code code;
    Showing showing;
};

/// In the order in which an object's properties are tried.
constexpr EditorRule kRules[] = {
    {Code::StatesEditor, Showing::PerObject},     {Code::EconomicsEditor, Showing::FocusOnly},
    {Code::ActiveZoneEditor, Showing::PerObject}, {Code::EffectEditor, Showing::Modal},
    {Code::BuilderEditor, Showing::Modal},        {Code::SalesmanagerEditor, Showing::Rebound},
    {Code::PetEditor, Showing::FocusOnly},        {Code::AnimationsEditor, Showing::FocusOnly},
    {Code::EventsEditor, Showing::FocusOnly},     {Code::TaskOrganizerEditor, Showing::Rebound},
    {Code::IsomapEditor, Showing::Rebound},       {Code::SplitEditor, Showing::Modal},
};

/// The debugger's dialogs are kept under a type that no editor has.
constexpr Code kDebuggerCode = Code::None;
// Stands in a key where an object's id would be, so no object may have the smallest int as its id.
constexpr int kSharedDialog = std::numeric_limits<int>::min();

} // namespace

ObjectEditorDialogs::ObjectEditorDialogs(const PanelContext& context, QWidget* window)
    : m_context(context), m_window(window) {
    const Factory createStatesDialog = [this](QWidget* parent) {
        auto* dialog = new ObjectStatesDialog(m_context, m_stateClipboard, parent);
        connect(dialog, &ObjectStatesDialog::wantsToBuildSpline, this, [this, dialog] {
            SceneObject* parent = dialog->object()->parentObject();
            // The knots are in the parent's coordinates, so an object without a parent gets no
            // path.
            if (!parent)
                return;
            m_splineStatesDialog = dialog;
            // The game moves an object along it.
            splineEditor(*parent, dialog->getSplineKnots(), [asker = QPointer(dialog)](const QString& knots) {
                // The dialog may be deleted before the path is finished; the knots are then
                // dropped.
                if (asker)
                    asker->setSplineKnots(knots);
            });
        });
        return dialog;
    };
    registerEditor(Code::StatesEditor, createStatesDialog);
    // This type has a factory but no rule, so showDebuggerState() can reach it and showEditor()
    // cannot.
    registerEditor(kDebuggerCode, createStatesDialog);

    m_statesDialogTimer.setSingleShot(true);
    m_statesDialogTimer.setInterval(1);
    connect(&m_statesDialogTimer, &QTimer::timeout, this, [this] {
        // Objects that have left the layout are let go first, before the remaining dialogs bring
        // their states up to date.
        closeDetached();
        for (ObjectStatesDialog* dialog : statesDialogs())
            dialog->updateAllStates();
    });
    connect(&context.document, &ProjectDocument::currentLayoutChanged, this, &ObjectEditorDialogs::closeAll);
    connect(&context.document, &ProjectDocument::aboutToUnload, this, [this] {
        closeAll();
        // Copied states survive a change of layout, but not the unloading of the project.
        m_stateClipboard.reset();
    });
}

ObjectEditorDialogs::~ObjectEditorDialogs() {
    // The map is emptied first, so a call that comes back during deletion finds no entry. A dialog
    // that the window has already deleted is null here, which delete accepts.
    for (const auto& [key, dialog] : std::exchange(m_dialogs, {}))
        delete dialog;
}

void ObjectEditorDialogs::registerEditor(PropertyTypeCode code, Factory factory) {
    m_factories[code] = std::move(factory);
}

bool ObjectEditorDialogs::openObjectEditor(SceneObject& object) {
    for (const EditorRule& rule : kRules) {
        // The first match wins: an object with both a states and a pet property opens the states
        // editor. The result is true even if that type has no factory and the user only gets the
        // message.
        if (object.hasPropertyOfType(rule.code)) {
            editorButtonClicked(object, rule.code);
            return true;
        }
    }
    return false;
}

void ObjectEditorDialogs::editorButtonClicked(SceneObject& object, PropertyTypeCode code) {
    if (!m_factories.contains(code)) {
        m_context.prompts().inform(message(Message::Information),
                                   tr("This version has no editor for \"%1\".").arg(getTypeKeyword(code)));
        return;
    }
    showEditor(object, code);
}

ObjectEditorDialog* ObjectEditorDialogs::showEditor(SceneObject& object, PropertyTypeCode code) {
    const auto* rule = std::ranges::find(kRules, code, &EditorRule::code);
    if (rule == std::end(kRules) || !m_factories.contains(code))
        return nullptr;

    // For object 12 the states editor has the key {StatesEditor, 12}, but the pet editor has
    // {PetEditor, kSharedDialog} whatever the object.
    ObjectEditorDialog* dialog = dialogFor({code, rule->showing == Showing::PerObject ? object.id() : kSharedDialog});
    // A hidden dialog is bound anew each time. A visible one turns to the object only if its rule
    // allows it and mayLeaveObject() agrees; otherwise it is shown again with the object it has.
    if (!dialog->isVisible() || (rule->showing != Showing::FocusOnly && dialog->mayLeaveObject())) {
        const Scene* scene = object.holdingScene();
        dialog->setEditMode(!m_context.host.isReadOnly() && !(scene && scene->isLockedForEditing()));
        dialog->setObject(&object);
    }
    dialog->setModal(rule->showing == Showing::Modal);
    dialog->showDialog();
    return dialog;
}

void ObjectEditorDialogs::showObjectStatesDialog(SceneObject& object, const QString& stateName) {
    // The constructor registers this type and the table lists it, so the result is not null. The
    // cast needs the factory to make an ObjectStatesDialog.
    static_cast<ObjectStatesDialog*>(showEditor(object, Code::StatesEditor))->selectStateColumn(stateName);
}

void ObjectEditorDialogs::showDebuggerState(std::unique_ptr<SceneObject> object, const QString& stateName,
                                            std::unique_ptr<ObjectState> state) {
    auto* dialog = static_cast<ObjectStatesDialog*>(dialogFor({kDebuggerCode, object->id()}));
    dialog->showSnapshot(std::move(object));
    dialog->showState(std::move(state));
    dialog->selectStateColumn(stateName);
    dialog->showDialog();
}

ObjectEditorDialog* ObjectEditorDialogs::dialogFor(const Key& key) {
    // A new key gets a null entry, which is filled in the same way as one whose dialog was
    // deleted.
    QPointer<ObjectEditorDialog>& dialog = m_dialogs[key];
    if (!dialog) {
        dialog = m_factories.at(key.first)(m_window);
        connect(dialog, &QDialog::finished, this, [this, key](int result) { dialogFinished(key, result); });
    }
    return dialog;
}

void ObjectEditorDialogs::dialogFinished(const Key& key, int result) {
    const auto entry = m_dialogs.find(key);
    if (entry == m_dialogs.end() || !entry->second)
        return;
    ObjectEditorDialog& dialog = *entry->second;
    if (key.second != kSharedDialog) {
        m_dialogs.erase(entry);
        // Taken out of the map and disconnected, it cannot come back here, and a new request makes
        // a new dialog. Deletion waits, because the dialog is still emitting its own signal.
        dialog.disconnect(this);
        dialog.setObject(nullptr);
        dialog.deleteLater();
    } else if (key.first == Code::IsomapEditor && result == ObjectEditorDialog::kBuildGraph && dialog.object()) {
        emit graphBuildingRequested(dialog.object());
    }
}

QList<ObjectStatesDialog*> ObjectEditorDialogs::statesDialogs() const {
    QList<ObjectStatesDialog*> dialogs;
    for (const auto& [key, dialog] : m_dialogs) {
        if (auto* states = qobject_cast<ObjectStatesDialog*>(dialog))
            dialogs << states;
    }
    return dialogs;
}

void ObjectEditorDialogs::updateObjectStatesDialog() {
    if (!m_statesDialogTimer.isActive())
        m_statesDialogTimer.start();
}

void ObjectEditorDialogs::commitPendingEdits() {
    // The loop runs over a copy, because dialogFinished() may erase entries on the way.
    for (const auto& [key, dialog] : std::map(m_dialogs)) {
        if (dialog)
            dialog->commitPendingEdit();
    }
}

bool ObjectEditorDialogs::haveCommittedEdits() {
    const std::map dialogs(m_dialogs);
    return std::ranges::all_of(dialogs, [](const auto& entry) {
        return !entry.second || !entry.second->object() || entry.second->hasCommittedEdits();
    });
}

void ObjectEditorDialogs::followRights(const std::function<bool(const SceneObject&)>& mayEdit) {
    for (const auto& [key, dialog] : std::map(m_dialogs)) {
        if (!dialog || !dialog->object() || key.first == kDebuggerCode)
            continue;
        // A shared dialog keeps its object when it is closed; the others are only hidden while a path is drawn.
        const bool isOpen = dialog->isVisible() || key.second != kSharedDialog;
        if (const bool editable = mayEdit(*dialog->object()); isOpen && editable != dialog->isEditable()) {
            dialog->setEditMode(editable);
            dialog->setObject(dialog->object());
        }
    }
}

void ObjectEditorDialogs::closeDetached() {
    const Layout* layout = m_context.document.currentLayout();
    for (const auto& [key, dialog] : std::map(m_dialogs)) {
        // A debugger snapshot belongs to no layout, so its absence there says nothing.
        if (!dialog || !dialog->object() || key.first == kDebuggerCode)
            continue;
        const Scene* scene = dialog->object()->holdingScene();
        // The scene is found by id but compared by address: scene 3 of another layout must not
        // pass for this one.
        if (!scene || !layout || layout->getSceneById(scene->id()) != scene)
            dialog->dropObject();
    }
}

void ObjectEditorDialogs::closeAll() {
    for (const auto& [key, dialog] : std::map(m_dialogs)) {
        if (dialog)
            dialog->dropObject();
    }
}

void ObjectEditorDialogs::splineEditor(SceneObject& frame, const QString& knotsXY, const SplineReceiver& save) {
    emit splineBuildingRequested(&frame, knotsXY, save);
}

void ObjectEditorDialogs::setStatesDialogsVisible(bool visible) {
    // Hiding does not emit finished(), so the dialogs keep their entries and objects.
    for (ObjectStatesDialog* dialog : statesDialogs())
        dialog->setVisible(visible);
    if (visible && m_splineStatesDialog)
        std::exchange(m_splineStatesDialog, nullptr)->showDialog();
}

} // namespace tessarine::level
