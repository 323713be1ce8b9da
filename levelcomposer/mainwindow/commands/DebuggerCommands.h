#pragma once

#include "levelcomposer/debugger/BreakpointsWidget.h"
#include "levelcomposer/debugger/DebugServer.h"
#include "levelcomposer/debugger/LogWidget.h"
#include "levelcomposer/mainwindow/workbench/Workbench.h"

#include <QDockWidget>

namespace tessarine::level {

/// The debugger's two docks, its commands on the current object, and its line to the Viewer.
class DebuggerCommands : public QObject {
    Q_OBJECT

public:
    explicit DebuggerCommands(const Workbench& bench);

    [[nodiscard]] bool isShown() const { return !m_debugDock.isHidden(); }
    /// A new Viewer knows none of the breakpoints.
    void viewerLaunched() { m_breakpoints->disableAllBreakpoints(); }

private:
    void showDocks(bool shown);
    [[nodiscard]] int currentObjectId() const;
    void debuggerStatemachineReceived(const XmlElement& element, const QVariantMap& actualValues,
                                      const QString& timestamp);

    const Workbench& m_bench;
    DebugServer m_server;
    QDockWidget m_debugDock{"Debug dock"};
    QDockWidget m_logDock{"Logging"};
    BreakpointsWidget* m_breakpoints = new BreakpointsWidget(m_server);
};

} // namespace tessarine::level
