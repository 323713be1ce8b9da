/*
 * Binds a dialog to one scene object and follows that object's life. A normal change of object
 * commits what is being typed before the new one is bound, while an object that is destroyed or
 * has its content replaced is unbound without that. Each binding ends by having the derived class
 * rebuild its content. Closing goes through done, which can refuse and which stores the place that
 * showDialog restores.
 */
#include "levelcomposer/properties/dialogs/ObjectEditorDialog.h"

#include "common/ui/Windows.h"
#include "levelcomposer/properties/ObjectIcons.h"

#include <QEvent>

namespace tessarine::level {

ObjectEditorDialog::ObjectEditorDialog(const PanelContext& context, QWidget* parent)
    : QDialog(parent), m_context(context) {
    setWindowFlags((windowFlags() | Qt::WindowMaximizeButtonHint) & ~Qt::WindowContextHelpButtonHint);
}

void ObjectEditorDialog::setObject(SceneObject* object) {
    if (m_object)
        commitPendingEdit();
    bind(object);
}

void ObjectEditorDialog::bind(SceneObject* object) {
    m_object = object;
    // Replacing the link object cuts the connections to the former object, since they all have it
    // as their context.
    m_link = std::make_unique<QObject>();
    if (object) {
        const ModelContext& model = object->context();
        connect(object, &QObject::destroyed, m_link.get(), [this] { abandonObject(); });
        connect(&model, &ModelContext::nameChanged, m_link.get(), [this] { updateWindowTitle(); });
        connect(&model, &ModelContext::contentReplaced, m_link.get(), [this](const PropertyOwner* item) {
            if (item == m_object)
                abandonObject();
        });
    }
    updateWindowTitle();
    objectChanged();
}

void ObjectEditorDialog::dropObject() {
    setObject(nullptr);
    reject();
}

void ObjectEditorDialog::abandonObject() {
    bind(nullptr);
    reject();
}

QString ObjectEditorDialog::titleFor(const SceneObject& object) const {
    return caption() + " - " + nameWithId(object.getName(), object.id());
}

void ObjectEditorDialog::updateWindowTitle() {
    setWindowTitle(m_object ? titleFor(*m_object) : caption());
}

QString ObjectEditorDialog::settingsName() const {
    // The class name without its namespaces, so tessarine::level::ObjectStatesDialog becomes
    // ObjectStatesDialog. Each derived class with its own meta-object thus has its own entry.
    return QString(metaObject()->className()).section("::", -1);
}

void ObjectEditorDialog::showDialog() {
    const EditorOptions& options = m_context.options;
    // A dialog that is already visible stays where the user put it.
    if (!isVisible() && options.hasDialogSize(settingsName()))
        resize(options.dialogSize(settingsName()));
    if (!isVisible() && options.hasDialogPos(settingsName()))
        moveToRemembered(*this, options.dialogPos(settingsName()));
    show();
    raise();
    activateWindow();
}

void ObjectEditorDialog::done(int result) {
    // Committing comes first, so that mayLeaveObject judges the final input. If it refuses, the
    // dialog stays open, also for a reject.
    commitPendingEdit();
    if (!mayLeaveObject())
        return;
    // Must run before QDialog::done hides the dialog.
    if (isVisible() && !settingsName().isEmpty()) {
        m_context.options.setDialogPos(settingsName(), pos());
        m_context.options.setDialogSize(settingsName(), size());
        m_context.options.writeEditorOptions();
    }
    QDialog::done(result);
}

void ObjectEditorDialog::changeEvent(QEvent* event) {
    // Binding the same object again rebuilds the texts in the new language.
    if (event->type() == QEvent::LanguageChange)
        setObject(m_object);
    QDialog::changeEvent(event);
}

} // namespace tessarine::level
