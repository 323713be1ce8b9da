/*
 * Gets AssetComposer or TextComposer onto the screen with the right base and entry. The two call
 * methods build the argument list, and start offers it to the hub once the question of
 * registration is settled. If the link is not registered or the hub declines, startDirectly raises
 * a running editor or starts a new one. An AssetComposer for an export folder bypasses this path
 * and has its own process object.
 */
#include "levelcomposer/mainwindow/workbench/EditorLauncher.h"

#include "common/files/qt/QtFiles.h"
#include "common/link/SignOfLife.h"
#include "common/ui/ForeignWindows.h"
#include "project/model/Messages.h"

#include <QDir>

#include <algorithm>

namespace tessarine::level {

namespace {

ProcessCall callOf(Program program, const QStringList& arguments) {
    return {programFolder() + '/' + programFileName(program, getAppNameSuffix()), arguments, programFolder()};
}

// The order is fixed: path, kNoId, then the mode as a number, so UpdateHitMasks is passed as "2".
// Cleaning the path also matters to startDirectly, which uses this first argument as part of its
// key.
QStringList baseArguments(const QString& path, EditorLauncher::StartMode mode) {
    return {QDir::cleanPath(path), QString::number(kNoId), QString::number(static_cast<int>(mode))};
}

} // namespace

EditorLauncher::EditorLauncher(ProjectDataManager& storage, EditorDataTransfer& link, ProcessStarter& starter,
                               std::function<CurrentProperty()> currentProperty)
    : m_storage(storage), m_link(link), m_starter(starter), m_currentProperty(std::move(currentProperty)) {}

// An id given by the caller wins. Otherwise the current property counts if its type is listed and
// its value is not empty: with StrId and "12", callTextComposer gets 12, while callAssetComposer
// gets kNoId.
int EditorLauncher::idOrCurrent(int id, std::initializer_list<PropertyTypeCode> types) const {
    const CurrentProperty current = m_currentProperty();
    const bool refers = std::ranges::count(types, current.type) > 0 && !current.value.isEmpty();
    return id == kNoId && refers ? current.value.toInt() : id;
}

void EditorLauncher::callAssetComposer(int resourceId, const QString& exportPath, StartMode mode) {
    using enum PropertyTypeCode;
    // The list needs at least one entry even when no base is set, because startDirectly reads
    // arguments.first().
    QStringList arguments{QString()};
    if (m_storage.resources().resourceLocation.isSet()) {
        arguments = baseArguments(exportPath.isEmpty() ? m_storage.getProjectFilePath() : exportPath, mode);
        arguments << QString("id=%1").arg(idOrCurrent(resourceId, {ResId, SndId, VideoId}));
        if (!exportPath.isEmpty())
            arguments << "1";
    }
    if (exportPath.isEmpty()) {
        start(Program::AssetComposer, arguments);
    } else if (!m_assetComposerProcess.startOrActivate(callOf(Program::AssetComposer, arguments))) {
        showError(m_storage.context().prompts, message(Message::AssetComposerNotStarted));
    }
}

void EditorLauncher::callTextComposer(int textId) {
    QStringList arguments{QString()};
    if (m_storage.resources().textLocation.isSet()) {
        const QString texts = m_storage.resources().textBaseFile();
        // Texts elsewhere may be another project's too, so TextComposer has to be told which one to work with.
        const bool areOwn = isWithinFolder(m_storage.getProjectDir(), texts);
        arguments = baseArguments(areOwn ? texts : m_storage.getProjectFilePath(), StartMode::Edit);
        if (const int id = idOrCurrent(textId, {PropertyTypeCode::StrId}); id != kNoId)
            arguments << QString("id=%1").arg(id);
    }
    start(Program::TextComposer, arguments);
}

// The answer about registration may come after this method has returned, so program and arguments
// are captured by value. The launcher itself is captured by pointer and must still exist then.
void EditorLauncher::start(Program program, const QStringList& arguments) {
    m_link.connection().whenRegistered([this, program, arguments](bool registered) {
        const auto askHub = program == Program::AssetComposer ? &EditorDataTransfer::startAssetComposer
                                                              : &EditorDataTransfer::startTextComposer;
        if (!registered || !(m_link.*askHub)(arguments))
            startDirectly(program, arguments);
    });
}

// Tries the process started here for the same key, then one that shows a sign of life in the
// project folder, and starts a new one last. The arguments go to a new process alone; a running
// one is just raised. When a remembered process has ended, the new process id replaces it under
// the same key.
void EditorLauncher::startDirectly(Program program, const QStringList& arguments) {
    const std::pair key(program, arguments.first());
    const QString peerId = program == Program::AssetComposer ? peer::kAssetComposer : peer::kTextComposer;
    if (const auto running = m_started.find(key); running != m_started.end() && m_starter.isRunning(running->second))
        raiseWindowOfProcess(running->second);
    else if (const auto other = SignOfLife::processWith(peerId, m_storage.getProjectDir()))
        raiseWindowOfProcess(*other);
    else if (const Result<qint64> started = m_starter.startDetached(callOf(program, arguments)))
        m_started[key] = *started;
    else
        showError(m_storage.context().prompts,
                  message(program == Program::AssetComposer ? Message::AssetComposerNotStarted
                                                            : Message::TextComposerNotStarted));
}

} // namespace tessarine::level
