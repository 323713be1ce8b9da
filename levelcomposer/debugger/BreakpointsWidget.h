#pragma once

#include "levelcomposer/debugger/DebugServer.h"

#include <QWidget>

class QCheckBox;
class QTableWidget;

namespace tessarine::level {

/// The debugger's panel: breakpoints, which the Viewer knows while they are ticked, Continue, and the traffic's log.
class BreakpointsWidget : public QWidget {
    Q_OBJECT

public:
    explicit BreakpointsWidget(DebugServer& server, QWidget* parent = nullptr);

    /// Adds a row that is not yet ticked.
    void addBreakpoint(const Breakpoint& breakpoint);
    /// For a new Viewer, which knows none of them: nothing is sent.
    void disableAllBreakpoints();

private:
    [[nodiscard]] QCheckBox& checkBoxAt(int row) const;
    [[nodiscard]] Breakpoint breakpointAt(int row) const;
    void sendTicked();
    void switchOff(int row);
    void removeSelected();
    void selectRowOf(int objectId);

    DebugServer& m_server;
    QTableWidget* m_table;
};

} // namespace tessarine::level
