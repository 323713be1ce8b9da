#pragma once

#include "export/assets/conversion/ToolRunner.h"

#include <functional>

namespace tessarine::exporting {

/// Calls the outside encoders. A call succeeds only when the encoder ends well and has written its file; otherwise
/// the source stays, no half-written result does, and the failure's reason is the message for the user.
class Encoders {
public:
    /// Takes one line of the texture-packing log for each run of a texture encoder.
    using PackingLog = std::function<void(const QString& line)>;

    Encoders(ToolRunner& runner, std::chrono::minutes textureTimeLimit, PackingLog log = {})
        : m_runner(runner), m_textureTimeLimit(textureTimeLimit), m_log(std::move(log)) {}

    /// Replaces the content of an ".ogg" file by MP3, under the same name. Other files are left alone.
    Status convertToMP3Implicitly(const QString& path);
    Status convertUsingPVRTool(const QString& input, const QString& output, const QStringList& formatArguments);
    /// JPEG XR of a picture; a quality of -1 leaves the choice to the encoder.
    Status convertToJXR(const QString& input, const QString& output, int quality);
    /// JPEG XR of an uncompressed PVR file.
    Status convertToJXRMobile(const QString& input, const QString& output);

private:
    struct Job {
        QString toolPath;
        QStringList arguments;
        QString input;
        QString output;
        std::chrono::milliseconds timeLimit;
    };
    using DescribeFailure = std::function<QString(const ToolOutcome&)>;

    Status run(const Job& job, const DescribeFailure& describe, const PackingLog& log);
    Status runJxrEncoder(const Job& job);

    ToolRunner& m_runner;
    std::chrono::minutes m_textureTimeLimit;
    PackingLog m_log;
};

} // namespace tessarine::exporting
