#pragma once

#include "levelcomposer/properties/PanelContext.h"

#include <QDialog>
#include <QPointer>

namespace tessarine::level {

/// The base of the dialogs that edit one scene object. It remembers its place and size and
/// closes when its object is destroyed or gets another type.
class ObjectEditorDialog : public QDialog {
    Q_OBJECT

public:
    /// The result with which the editor of an isometric map asks for its graph to be built in the scene view.
    static constexpr int kBuildGraph = QDialog::Accepted;

    ObjectEditorDialog(const PanelContext& context, QWidget* parent);

    /// Takes effect with the next `setObject`.
    void setEditMode(bool editable) { m_editable = editable; }
    [[nodiscard]] bool isEditable() const { return m_editable; }
    /// Null unbinds the dialog.
    void setObject(SceneObject* object);
    [[nodiscard]] SceneObject* object() const { return m_object; }

    /// Unbinds the dialog and closes it.
    void dropObject();

    /// Takes over what is being typed. It is asked for before a save, an undo, another binding and closing.
    virtual void commitPendingEdit() {}
    /// Whether that took over everything. Asked before a save; one that holds back what is wrong shows it and says why.
    [[nodiscard]] virtual bool hasCommittedEdits() { return true; }
    /// Asked before the user closes the dialog or turns it to another object. One that refuses says why.
    [[nodiscard]] virtual bool mayLeaveObject() { return true; }

    /// Shows the dialog where it was last.
    void showDialog();
    void done(int result) override;

protected:
    /// Builds the content anew for `object()`, which may be null.
    virtual void objectChanged() = 0;
    /// The window title without the object's name, in the language of the moment.
    [[nodiscard]] virtual QString caption() const = 0;
    [[nodiscard]] virtual QString titleFor(const SceneObject& object) const;
    /// Under which the place and size are remembered; empty for not at all.
    [[nodiscard]] virtual QString settingsName() const;

    [[nodiscard]] const PanelContext& context() const { return m_context; }
    /// Drops an object whose content is gone, so that there is nothing to commit to.
    void abandonObject();
    void changeEvent(QEvent* event) override;

private:
    void bind(SceneObject* object);
    void updateWindowTitle();

    PanelContext m_context;
    QPointer<SceneObject> m_object;
    std::unique_ptr<QObject> m_link;
    bool m_editable = true;
};

} // namespace tessarine::level
