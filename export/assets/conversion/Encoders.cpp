/*
 * Turns sounds and textures into other formats by running ffmpeg, PVRTexToolCL and two JPEG XR
 * programs. Each conversion describes its call as a job; `run` locates the program, starts it
 * through the tool runner and judges the outcome together with the written file. The MP3 and PVR
 * conversions encode to an intermediate name and then move that file over the real target, while
 * the JPEG XR ones write the target directly. Sound runs stay out of the packing log because they
 * hand `run` an empty one.
 */
#include "export/assets/conversion/Encoders.h"

#include "common/environment/Folders.h"
#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/Entries.h"
#include "common/files/ResolvedPath.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/Stamps.h"
#include "project/model/Messages.h"

#include <QFileInfo>

namespace tessarine::exporting {

using level::Message;
using level::message;
using namespace std::chrono_literals;

namespace {

constexpr auto kSoundTimeLimit = 3min;
constexpr auto kJxrTimeLimit = 30min;

QString textureTool(const char* name) {
    return toolsDir() + "imgCompress/tools/" + name;
}

/// Encoders run in their own folder, and must not take a file's name for an option.
QString absolute(const QString& path) {
    return QFileInfo(path).absoluteFilePath();
}

// `held` lives until the function returns, so the replacement happens while the target's folder is
// held. `replaceEntry` gives a value that tests true on an error, hence the negation.
bool moveOver(const QString& source, const QString& target) {
    const Result<HeldFolder> held = HeldFolder::of("write", toPath(target));
    return held && !replaceEntry(toPath(source), held->entry());
}

} // namespace

Status Encoders::run(const Job& job, const DescribeFailure& describe, const PackingLog& log) {
    const QString program = m_runner.locate(job.toolPath);
    if (program.isEmpty())
        return failure(message(Message::FileNotFound) + '\n' + job.toolPath);

    const ToolOutcome outcome = m_runner.run({program, job.arguments, QFileInfo(program).path()}, job.timeLimit);
    // Runs that failed, timed out or were cancelled are logged too. A run of 90,500 ms is stamped
    // as 1 minute and 30 seconds.
    if (log && outcome.end != ToolOutcome::End::NotStarted) {
        const QTime elapsed = QTime(0, 0).addMSecs(static_cast<int>(outcome.elapsed.count()));
        log(stampOf(elapsed, "[hh-mm-ss]") + program + job.arguments.join(' '));
    }
    // Exit code 0 is not enough: QFileInfo gives size 0 for an absent file, so a tool that wrote
    // nothing counts as failed.
    if (outcome.end == ToolOutcome::End::Succeeded && QFileInfo(job.output).size() > 0)
        return {};
    // When a job converts a file in place, removing the output would delete the source. The paths
    // are compared as text, so a job must spell both the same way.
    if (job.output != job.input)
        removeFile(job.output);
    return failure(describe(outcome));
}

// The test is by name and case-sensitive, so "a.OGG" is left alone. As the name stays ".ogg"
// afterwards, a second call would encode the MP3 again.
Status Encoders::convertToMP3Implicitly(const QString& path) {
    if (!path.endsWith(".ogg"))
        return {};
    // The folder may hold an MP3 of the same name, which is another sound.
    QString target = replaceSuffix(absolute(path), "mp3");
    // With "a.mp3" taken, "a.ogg" is first encoded to "a.tmp.mp3".
    while (QFileInfo::exists(target))
        target = replaceSuffix(target, "tmp.mp3");

    // A play list would have other files of this machine put into the build.
    const Job job{systemDir() + "ffmpeg/bin/ffmpeg",
                  {"-protocol_whitelist", "file", "-format_whitelist", "ogg,mp3,wav,flac,aac,mov", "-i", absolute(path),
                   "-b:a", "128k", target},
                  path,
                  target,
                  kSoundTimeLimit};
    const auto describe = [&](const ToolOutcome& outcome) {
        // ffmpeg prints its banner and stream details first, so the last line is the one shown.
        return "Cannot convert " + path + " to MP3\n" + outcome.standardError.trimmed().section('\n', -1);
    };
    if (Status converted = run(job, describe, {}); !converted)
        return converted;
    if (moveOver(target, path))
        return {};
    writeLog(kFailureLogLevel,
             QString("ProjectDataManager::convertToMP3Implicitly can't rename file %1 to %2").arg(target, path));
    return failure("Cannot replace " + path);
}

Status Encoders::convertUsingPVRTool(const QString& input, const QString& output, const QStringList& formatArguments) {
    // The tool is given a ".pvr" name whatever the caller wants: for "a.etc1" it writes "a.pvr",
    // which is then moved to "a.etc1".
    const QString toolOutput = replaceSuffix(absolute(output), "pvr");
    const Job job{textureTool("pvr/PVRTexToolCL"),
                  QStringList{"-i", absolute(input)} + formatArguments + QStringList{"-o", toolOutput}, absolute(input),
                  toolOutput, m_textureTimeLimit};
    const auto describe = [&](const ToolOutcome& outcome) {
        if (outcome.end == ToolOutcome::End::NotStarted)
            return message(Message::PvrNotStarted).arg(input);
        // Dividing the duration by 1s drops the fraction, so 2,500 ms is shown as 2.
        return message(Message::PvrFailed).arg(input) +
               QString("\ntime for pvr compress: %1sec\n").arg(outcome.elapsed / 1s) + outcome.standardError;
    };
    if (Status converted = run(job, describe, m_log); !converted)
        return converted;
    if (moveOver(toolOutput, output))
        return {};
    writeLog(kFailureLogLevel,
             QString("ProjectDataManager::convertUsingPVRTool can't rename file %1 to %2").arg(toolOutput, output));
    return failure(message(Message::PvrRenameFailed).arg(toolOutput, output));
}

Status Encoders::convertToJXR(const QString& input, const QString& output, int quality) {
    QStringList arguments{absolute(input), "-o", absolute(output)};
    if (quality != -1)
        arguments << "-q" << QString::number(quality);
    return runJxrEncoder({textureTool("jpegxr/jpegxr"), arguments, input, output, kJxrTimeLimit});
}

Status Encoders::convertToJXRMobile(const QString& input, const QString& output) {
    const QStringList arguments{"-i", absolute(input), "-o", absolute(output), "-q", "39", "-l", "0", "-d", "1"};
    return runJxrEncoder({textureTool("jpegxr_for_mobile/JXREncApp"), arguments, input, output, kJxrTimeLimit});
}

Status Encoders::runJxrEncoder(const Job& job) {
    const auto describe = [&](const ToolOutcome& outcome) {
        return message(Message::PvrFailed).arg(job.input) + '\n' + outcome.standardOutput + outcome.standardError;
    };
    return run(job, describe, m_log);
}

} // namespace tessarine::exporting
