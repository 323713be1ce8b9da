/*
 * Runs an export as a list of steps in the order given, and stops at the first that fails or once
 * the user has cancelled. The other functions make actions for such lists, or turn the status of a
 * file operation into a report and a result that an action can return directly.
 */
#include "export/pipeline/run/Steps.h"

#include "common/files/qt/QtFiles.h"
#include "export/assets/atlases/AtlasBuilder.h"
#include "project/model/Messages.h"

namespace tessarine::exporting {

bool runSteps(ExportContext& context, std::initializer_list<Step> steps) {
    for (const Step& step : steps) {
        if (!step.wanted)
            continue;
        context.reporter.finish();
        // A cancel is noticed only between steps. The test comes before the log line, so a step
        // that does not start is not named.
        if (context.reporter.cancelled())
            return false;
        if (step.logLine)
            context.reporter.logStep(step.logLine);
        if (!step.action(context))
            return false;
    }
    return true;
}

Step::Action stepOn(bool (*step)(ExportContext&, const QString&), const QString& path) {
    // The path is captured by value because the action runs later, when the caller's string may be
    // gone.
    return [step, path](ExportContext& context) { return step(context, path); };
}

Step::Action atlasStep(bool colorCorrosion) {
    return [colorCorrosion](ExportContext& context) { return createTextureAtlasses(context, colorCorrosion); };
}

bool succeeded(ExportContext& context, const Status& status, const QString& text) {
    return status || context.reporter.fail(text + '\n' + reasonOf(status));
}

bool writeBuildFile(ExportContext& context, const QString& path, const QByteArray& bytes) {
    Status written = makeFolder(QFileInfo(path).path());
    // No write is tried when the folder could not be made, so the report gives the first reason.
    if (written)
        written = writeFile(path, bytes, Durability::Derived);
    return succeeded(context, written, level::message(level::Message::NamedFileNotOpen).arg(path));
}

} // namespace tessarine::exporting
