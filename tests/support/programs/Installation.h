#pragma once

#include "common/environment/Programs.h"
#include "tests/support/programs/Display.h"
#include "tests/support/programs/ReservedPorts.h"
#include "tests/support/programs/Wine.h"
#include "tests/support/qt/QtTesting.h"

#include <QProcess>

#include <list>

namespace tessarine::test {

/// A program that a test has started.
class RunningProgram {
public:
    RunningProgram(const QString& path, const QStringList& arguments, const QString& workingFolder,
                   const QProcessEnvironment& environment);
    ~RunningProgram();

    /// As the system does when its user leaves.
    void requestEnd();
    [[nodiscard]] bool isRunning() const { return m_process.state() != QProcess::NotRunning; }
    /// Waits for the end and gives the exit code; -1 after a crash or when it does not end.
    [[nodiscard]] int awaitExit(int deadlineMs = kDeadlineMs);
    /// What it has printed so far, on both channels.
    [[nodiscard]] QString output();
    [[nodiscard]] QProcess& process() { return m_process; }

private:
    QProcess m_process;
    QByteArray m_output;
};

/// A private copy of the portable folder with its own home, settings and hub port. No process of it outlives it.
/// `Wine` tells how its programs are those for Windows.
class Installation {
public:
    /// Programs show their windows on `display`, which must outlive this. Without one they have no screen.
    explicit Installation(const Display* display = nullptr);
    ~Installation();

    RunningProgram& start(Program program, const QStringList& arguments = {}, const QString& workingFolder = {});
    /// A program of the portable folder that no editor starts.
    RunningProgram& start(const QString& fileName, const QStringList& arguments, const QString& workingFolder);

    [[nodiscard]] QString binFolder() const { return m_root / "bin"; }
    [[nodiscard]] QString homeFolder() const { return m_root / "home"; }
    [[nodiscard]] int hubPort() const { return m_ports.first(); }
    /// The settings store that the programs of this installation know by this name.
    [[nodiscard]] std::unique_ptr<QSettings> settings(const QString& application) const;
    /// What programs are started with.
    [[nodiscard]] QProcessEnvironment& environment() { return m_environment; }

    /// The processes that run a program of this installation, whoever started them.
    [[nodiscard]] QList<qint64> processesOf(Program program) const;

private:
    [[nodiscard]] QList<qint64> processesBelow(const QString& pathStart) const;
    [[nodiscard]] QString settingsFolder() const;

    QtTemporaryFolder m_root;
    ReservedPorts m_ports;
    QProcessEnvironment m_environment = QProcessEnvironment::systemEnvironment();
    std::optional<Wine> m_wine;
    std::list<RunningProgram> m_programs;
};

} // namespace tessarine::test
