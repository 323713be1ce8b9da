#pragma once

#include "common/environment/Clock.h"
#include "export/assets/state/ExportHost.h"

#include <QFile>

namespace tessarine::exporting {

enum class ReportLevel {
    Critical,
    Warning,
    /// A warning of what no player misses, so nobody has to hear of it after the run.
    Trifle,
    Information
};

/// A text file that is complete after each line. Lines are dropped while it is not open.
class ExportLog {
public:
    /// Starts the file empty.
    void open(const QString& path);
    void close() { m_file.close(); }
    void writeLine(const QString& line);

private:
    QFile m_file;
};

/// The voice of one export: its reports, its two logs and its progress. As a `Progress` it keeps the export's title
/// on the first line of the host's label and puts a step's words below.
class ExportReporter : public Progress {
public:
    ExportReporter(ExportHost& host, const Clock& clock) : m_host(host), m_clock(clock) {}

    [[nodiscard]] ExportHost& host() const { return m_host; }

    /// Opens "exportLog.txt" and "pack_textures_Log.txt" in the folder, which ends with "/".
    void openLogs(const QString& exportFolder);
    void closeLogs();
    /// The text behind the time of day.
    void logStep(const QString& text);
    void logLine(const QString& text) { m_runLog.writeLine(text); }
    /// The line of a report, without its box.
    void logReport(ReportLevel level, const QString& text);
    void logTexturePacking(const QString& line) { m_texturesLog.writeLine(line); }

    /// Shows and logs the text. True when the export may go on. Where no box is shown, a warning goes to standard
    /// error: nobody reads the log of a run that has succeeded.
    bool report(ReportLevel level, const QString& text);
    /// A warning that asks nothing.
    void warn(const QString& text);
    /// What the game will lack or show wrong although no box has said so.
    [[nodiscard]] const QStringList& skippedWarnings() const { return m_skippedWarnings; }
    /// A critical report; always false.
    bool fail(const QString& text) { return report(ReportLevel::Critical, text); }

    void appendProgressText(const QString& text);
    /// Advances by one. False when the user has cancelled.
    [[nodiscard]] bool proceed();

    void start(const QString& label, int total) override;
    void advance(int steps = 1) override { m_host.progress().advance(steps); }
    void setLabel(const QString& label) override { appendProgressText(label); }
    /// Back to the busy indicator: the host's progress ends only with the export.
    void finish() override { start({}, 0); }
    [[nodiscard]] bool cancelled() const override { return m_host.progress().cancelled(); }

private:
    ExportHost& m_host;
    const Clock& m_clock;
    ExportLog m_runLog;
    ExportLog m_texturesLog;
    QStringList m_skippedWarnings;
};

} // namespace tessarine::exporting
