/*
 * Takes the messages of an export to its log, then to a box or standard error, and turns the
 * answer into going on or stopping. `formOf` gives each level its wording and buttons. Progress is
 * passed on to the host, which also holds the cancelled state, so no copy of it is kept here.
 */
#include "export/assets/state/ExportReporter.h"

#include "common/files/LinkGuard.h"
#include "common/files/ResolvedPath.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/Stamps.h"
#include "project/model/Messages.h"

#include <iostream>

namespace tessarine::exporting {

using level::Message;
using level::message;

namespace {

struct ReportForm {
    const char* name;
    Severity severity;
    Message title;
    Answers answers;
    Answer preferred;
};

ReportForm formOf(ReportLevel level) {
    if (level == ReportLevel::Critical)
        return {"CRITICAL", Severity::Critical, Message::Error, Answer::Ok, Answer::Ok};
    if (level == ReportLevel::Information)
        return {"INFO", Severity::Information, Message::Information, Answer::Ok, Answer::Ok};
    // Both `Warning` and `Trifle` end up here; only these two offer a way to cancel.
    return {"WARNING", Severity::Warning, Message::Warning, Answer::Ignore | Answer::Cancel, Answer::Ignore};
}

QString labelFor(const QString& stepText) {
    return message(Message::Exporting) + '\n' + stepText;
}

} // namespace

void ExportLog::open(const QString& path) {
    // A `QFile` that is still open cannot be opened again, so a second run has to close the first
    // log.
    m_file.close();
    removeLink(toPath(path));
    std::error_code ignored;
    OpenFile file = openToWrite(toPath(path), OpenFor::Writing, ignored);
    // The log then stays closed and drops its lines; a log that cannot be written does not stop
    // the export.
    if (!file)
        return;
    // Buffering is off here and in the `QFile`, so a line is handed to the system at once and
    // outlives a crash. This has to come before the first write to the stream.
    std::setvbuf(file.get(), nullptr, _IONBF, 0);
    // Ownership passes from `file` to `m_file`, whose `close` then closes the handle.
    m_file.open(file.release(), QIODevice::WriteOnly | QIODevice::Unbuffered, QFileDevice::AutoCloseHandle);
}

void ExportLog::writeLine(const QString& line) {
    if (m_file.isOpen())
        m_file.write(line.toUtf8().append('\n'));
}

void ExportReporter::openLogs(const QString& exportFolder) {
    m_runLog.open(exportFolder + "exportLog.txt");
    m_texturesLog.open(exportFolder + "pack_textures_Log.txt");
}

void ExportReporter::closeLogs() {
    m_runLog.close();
    m_texturesLog.close();
}

void ExportReporter::logStep(const QString& text) {
    logLine(stampOf(m_clock.now(), "[hh-mm-ss]") + text);
}

void ExportReporter::logReport(ReportLevel level, const QString& text) {
    logLine(QString("error: %1 Error message: %2").arg(formOf(level).name, text));
}

bool ExportReporter::report(ReportLevel level, const QString& text) {
    logReport(level, text);
    const ReportForm form = formOf(level);
    // The level is tested as well as the answer, because a critical box offers only Ok, which is
    // not a cancel.
    if (!m_host.skipsErrors())
        return m_host.prompts().ask({form.severity, message(form.title), text, form.answers, form.preferred}) !=
                   Answer::Cancel &&
               level != ReportLevel::Critical;
    // A trifle has the severity of a warning and reaches standard error too, but the test by level
    // below keeps it out of `m_skippedWarnings`.
    if (form.severity == Severity::Warning)
        std::cerr << (message(form.title) + ": " + text).toStdString() << '\n';
    if (level == ReportLevel::Warning)
        m_skippedWarnings << text;
    return level != ReportLevel::Critical;
}

void ExportReporter::warn(const QString& text) {
    // `report` writes the log line itself, so this path returns before the one below would write
    // it again.
    if (m_host.skipsErrors()) {
        report(ReportLevel::Warning, text);
        return;
    }
    logReport(ReportLevel::Warning, text);
    m_host.prompts().warn(message(Message::Warning), text);
}

void ExportReporter::appendProgressText(const QString& text) {
    m_host.progress().setLabel(labelFor(text));
}

bool ExportReporter::proceed() {
    // The step is counted before the check, so a cancelled step still advances the bar.
    advance();
    return !cancelled();
}

// `finish` comes through here as well, with a total of 0, so after a cancel it leaves the host's
// progress untouched.
void ExportReporter::start(const QString& label, int total) {
    // A new stretch would make the host forget a cancel that no step has seen yet.
    if (!cancelled())
        m_host.progress().start(labelFor(label), total);
}

} // namespace tessarine::exporting
