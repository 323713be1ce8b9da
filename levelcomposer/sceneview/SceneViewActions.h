#pragma once

#include "levelcomposer/sceneview/SceneViewState.h"

class QAction;

namespace tessarine::level {

/// The commands of the scene view. They carry themselves out and keep their own enabled and checked states; the window
/// only puts them into its menus and tool bars.
class SceneViewActions : public QObject {
    Q_OBJECT

public:
    explicit SceneViewActions(SceneViewState& state);

    void update();
    void retranslate();
    /// Shows the handles of a mode on the selected object, or with None takes them away and keeps the result.
    void switchTransformMode(TransformMode mode);

    QAction* toggleObjectScale;
    QAction* toggleObjectRotation;
    QAction* toggleObjectVertex;
    QAction* editObjectApply;
    QAction* editObjectCancel;
    QAction* toggleGrid;
    QAction* disableObjectMovements;
    QAction* toggleGuides;
    QAction* toggleRulers;
    QAction* deleteAllGuides;
    QAction* zoom100;
    QAction* turboRender;
    QAction* moveSceneByMouse;
    QAction* setSourcePosition;

signals:
    /// A view option was switched.
    void optionsChanged();

private:
    QAction* create(const char* name, const char* iconName);
    QAction* createSwitch(const char* name, const char* iconName, bool EditorOptions::*option);
    QAction* createTransform(const char* name, const char* iconName, TransformMode mode, const QKeySequence& shortcut);
    [[nodiscard]] bool allows(TransformMode mode) const;
    void placeAtSourcePosition();

    SceneViewState& m_state;
    QList<std::pair<QAction*, bool EditorOptions::*>> m_switches;
};

} // namespace tessarine::level
