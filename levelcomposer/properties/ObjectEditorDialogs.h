#pragma once

#include "levelcomposer/properties/states/ObjectStatesDialog.h"

#include <QTimer>

#include <map>

namespace tessarine::level {

/// Opens, keeps and closes the dialogs in which states and special data are edited. A table says for each kind of
/// editor whether there is one dialog or one for each object, and whether it is modal. The states editor is built in;
/// the others are registered.
class ObjectEditorDialogs : public QObject {
    Q_OBJECT

public:
    using Factory = std::function<ObjectEditorDialog*(QWidget* parent)>;
    using SplineReceiver = std::function<void(const QString& knotsXY)>;

    /// The dialogs become children of `window`.
    ObjectEditorDialogs(const PanelContext& context, QWidget* window);
    ~ObjectEditorDialogs() override;

    /// Says how to make the dialog for the properties of an editor type.
    void registerEditor(PropertyTypeCode code, Factory factory);

    /// Opens the first editor that the object's properties call for. False when they call for none.
    bool openObjectEditor(SceneObject& object);
    /// The button of an editor property: marks the object as changed, unless nothing may be edited, and shows it.
    void editorButtonClicked(SceneObject& object, PropertyTypeCode code);
    /// Null when no dialog is registered for that type.
    ObjectEditorDialog* showEditor(SceneObject& object, PropertyTypeCode code);
    void showObjectStatesDialog(SceneObject& object, const QString& stateName = {});
    /// Shows what the running game reported of a state machine, apart from the dialog that edits the same object.
    void showDebuggerState(std::unique_ptr<SceneObject> object, const QString& stateName,
                           std::unique_ptr<ObjectState> state);

    /// Asks for one refresh of the open states editors, however often it is called before that.
    void updateObjectStatesDialog();
    /// Takes over what is being typed in any of the dialogs.
    void commitPendingEdits();
    /// Whether that took over everything. The first dialog that held something back has then told the user.
    [[nodiscard]] bool haveCommittedEdits();
    /// Binds each open dialog anew whose object may be edited now and could not before, or the other way round.
    void followRights(const std::function<bool(const SceneObject&)>& mayEdit);
    /// Closes the dialogs of the objects that are no longer in the current layout, such as deleted ones.
    void closeDetached();
    /// Closes and unbinds every dialog. Happens by itself when the project is unloaded or the layout changes.
    void closeAll();

    /// Asks the scene view for a path in the coordinates of `frame`.
    void splineEditor(SceneObject& frame, const QString& knotsXY, const SplineReceiver& save);
    /// The states editors step aside while a path is drawn.
    void setStatesDialogsVisible(bool visible);

signals:
    void splineBuildingRequested(tessarine::level::SceneObject* frame, const QString& knotsXY,
                                 const tessarine::level::ObjectEditorDialogs::SplineReceiver& save);
    /// The editor of this isometric map was closed in order to build its graph.
    void graphBuildingRequested(tessarine::level::SceneObject* isomap);

private:
    /// The editor type, and the object's id where each object has its own dialog.
    using Key = std::pair<PropertyTypeCode, int>;

    ObjectEditorDialog* dialogFor(const Key& key);
    void dialogFinished(const Key& key, int result);
    [[nodiscard]] QList<ObjectStatesDialog*> statesDialogs() const;

    PanelContext m_context;
    std::map<PropertyTypeCode, Factory> m_factories;
    std::map<Key, QPointer<ObjectEditorDialog>> m_dialogs;
    QPointer<QWidget> m_window;
    QPointer<ObjectStatesDialog> m_splineStatesDialog;
    StateClipboard m_stateClipboard;
    QTimer m_statesDialogTimer;
};

} // namespace tessarine::level
