#pragma once

#include "common/files/Result.h"

#include <QString>
#include <QStringList>

namespace tessarine {

/// A program with its arguments. No shell ever reads them.
struct ProcessCall {
    QString program;
    QStringList arguments;
    /// Empty for the caller's own.
    QString workingFolder;

    bool operator==(const ProcessCall&) const = default;
};

/// Starts programs that live on by themselves.
class ProcessStarter {
public:
    virtual ~ProcessStarter() = default;

    /// Gives the id of the new process.
    virtual Result<qint64> startDetached(const ProcessCall& call) = 0;
    [[nodiscard]] virtual bool isRunning(qint64 processId) const = 0;
};

/// Starts real processes.
class SystemProcessStarter : public ProcessStarter {
public:
    Result<qint64> startDetached(const ProcessCall& call) override;
    [[nodiscard]] bool isRunning(qint64 processId) const override;
};

} // namespace tessarine
