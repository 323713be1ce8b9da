#pragma once

#include "common/environment/ProcessStarter.h"
#include "common/environment/Progress.h"

#include <chrono>

namespace tessarine::exporting {

/// How the run of an outside program ended.
struct ToolOutcome {
    enum class End { Succeeded, NotStarted, Failed, TimedOut, Cancelled };

    End end = End::Succeeded;
    QString standardOutput;
    QString standardError;
    std::chrono::milliseconds elapsed{};
};

/// Runs outside programs to their end.
class ToolRunner {
public:
    virtual ~ToolRunner() = default;

    /// The file of the program that belongs at `path`; empty when it is not installed.
    [[nodiscard]] virtual QString locate(const QString& path) const = 0;
    virtual ToolOutcome run(const ProcessCall& call, std::chrono::milliseconds timeLimit) = 0;
};

/// Runs real programs. It keeps telling `progress` that it is waiting, and ends the program when that is cancelled.
class SystemToolRunner : public ToolRunner {
public:
    explicit SystemToolRunner(Progress& progress) : m_progress(progress) {}

    /// Tries the path with ".exe", then as it is, then the program's name on PATH.
    [[nodiscard]] QString locate(const QString& path) const override;
    ToolOutcome run(const ProcessCall& call, std::chrono::milliseconds timeLimit) override;

private:
    Progress& m_progress;
};

} // namespace tessarine::exporting
