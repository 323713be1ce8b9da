#pragma once

#include "common/environment/ProcessStarter.h"

#include <QProcess>

namespace tessarine {

/// Runs an outside program at most once: asked again, it raises the copy that is running.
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
};

} // namespace tessarine
