#pragma once

#include "common/environment/ProcessStarter.h"

#include <QProcess>
#include <QTimer>

namespace tessarine {

/// Runs an outside program at most once: asked again, it raises the copy that is running, or replaces one that is
/// ending.
class SingleInstanceProcess : public QProcess {
    Q_OBJECT

public:
    explicit SingleInstanceProcess(QObject* parent = nullptr);
    /// Asks the program to close, so that it can save, before it would be killed.
    ~SingleInstanceProcess() override;

    /// Fails when the program cannot be started.
    Status startOrActivate(const ProcessCall& call);
    /// Asks the program to close.
    void stop();
    [[nodiscard]] bool isRunning() const { return state() != NotRunning; }

private:
    /// What was asked for while the running copy had no window.
    ProcessCall m_waiting;
    QTimer m_retry;
};

} // namespace tessarine
