/*
 * Joins the debug server to the link with the Viewer and puts its breakpoints and log into two
 * docks at the bottom of the window. Messages from the link go to the server, and its answers go
 * back the same way. A state machine that the server has received is parsed against the open
 * document and shown by the object editors.
 */
#include "levelcomposer/mainwindow/commands/DebuggerCommands.h"

#include "levelcomposer/properties/ObjectEditorDialogs.h"
#include "project/storage/elements/DebuggerDump.h"

#include <QMainWindow>

namespace tessarine::level {

DebuggerCommands::DebuggerCommands(const Workbench& bench) : m_bench(bench), m_server(bench.prompts) {
    // QMainWindow saves and restores docks by object name, so these names must not change.
    m_debugDock.setObjectName("debugDock");
    m_logDock.setObjectName("logDock");
    m_debugDock.setWidget(m_breakpoints);
    m_logDock.setWidget(new LogWidget(m_server));
    for (QDockWidget* dock : {&m_debugDock, &m_logDock}) {
        // Without the closable flag the docks have no close button; showDocks() is what shows and
        // hides them.
        dock->setFeatures(QDockWidget::DockWidgetMovable | QDockWidget::DockWidgetFloatable);
        bench.window.addDockWidget(Qt::BottomDockWidgetArea, dock);
        dock->hide();
    }
    bench.window.tabifyDockWidget(&m_debugDock, &m_logDock);

    connect(&bench.link, &EditorDataTransfer::jsonMessage, &m_server, &DebugServer::handleMessage);
    connect(&m_server, &DebugServer::messageForViewer, &bench.link, &EditorDataTransfer::sendDebuggerMessage);
    connect(&m_server, &DebugServer::statemachineReceived, this, &DebuggerCommands::debuggerStatemachineReceived);

    bench.actions.on(Action::OpenDebug, this, &DebuggerCommands::showDocks);
    bench.actions.on(Action::ToggleEveryStateBreakpoint, this, [this] {
        m_breakpoints->addBreakpoint({currentObjectId(), "*"});
    });
    bench.actions.on(Action::RequestDebugData, this, [this] { m_server.requestObjectData(currentObjectId()); });
    bench.actions.on(Action::DebuggerHighlightObject, this, [this] { m_server.highlightObject(currentObjectId()); });
}

// The docks share one place as tabs, so raise() puts the debug dock in front of the log. The empty
// object is sent on hiding as well as on showing.
void DebuggerCommands::showDocks(bool shown) {
    m_logDock.setVisible(shown);
    m_debugDock.setVisible(shown);
    m_debugDock.raise();
    m_server.sendEmptyObject();
}

// Answers kNoId when the tree has no current object, so the result is never a null to be checked.
int DebuggerCommands::currentObjectId() const {
    const SceneObject* object = m_bench.panelContext.host.currentTreeObject();
    return object ? object->id() : kNoId;
}

void DebuggerCommands::debuggerStatemachineReceived(const XmlElement& element, const QVariantMap& actualValues,
                                                    const QString& timestamp) {
    // A message can still arrive after the project has been closed; it is dropped, since parsing
    // needs the document's context.
    if (!m_bench.storage.isOpen())
        return;
    ModelContext& context = m_bench.document.context();
    // If "st" is missing from the values, the state passed on is an empty string.
    m_bench.objectEditors.showDebuggerState(parseDebuggerObject(context, element), actualValues.value("st").toString(),
                                            parseDebuggerStates(context, element, actualValues, timestamp));
}

} // namespace tessarine::level
