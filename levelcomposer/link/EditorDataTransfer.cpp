/*
 * Sends LevelComposer's requests over the project link and sorts what comes back. Most requests
 * are one call on `m_link`; an answer, where there is one, arrives later as a message of its own.
 * Messages enter through `acceptProjectDataObject`, which checks the sender, lets `m_access` see
 * them, and then tries the table of plain notices and the switch. `CheckUsage` causes the most
 * work: `answerUsage` gathers ids from the open project, its stored state, level configurations,
 * fonts and texts, and the asker may delete whatever the answer leaves out.
 */
#include "levelcomposer/link/EditorDataTransfer.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/environment/Programs.h"
#include "common/link/ImportAnswer.h"
#include "common/link/MessageChecks.h"
#include "common/link/SignOfLife.h"
#include "project/model/Messages.h"
#include "project/model/items/Scene.h"
#include "project/storage/ProjectDataManager.h"
#include "project/storage/project/LevelConfigs.h"
#include "project/storage/project/ProjectReader.h"
#include "project/storage/project/ShownResources.h"

#include <QJsonArray>
#include <QJsonDocument>

#include <map>

namespace tessarine::level {

namespace {

/// The commands that say nothing but that something has happened.
const std::map<Command, void (EditorDataTransfer::*)()> kPlainNotices = {
    {Command::UpdateGraphResources, &EditorDataTransfer::updateGraphRes},
    {Command::AssetComposerStarted, &EditorDataTransfer::assetComposerStarted},
    {Command::TextComposerStarted, &EditorDataTransfer::textComposerStarted},
    {Command::AssetComposerEndDelete, &EditorDataTransfer::assetComposerEndDelete},
    {Command::TextComposerEndDelete, &EditorDataTransfer::textComposerEndDelete},
    {Command::StopEditor, &EditorDataTransfer::stopRequest},
    {Command::TextComposerStopped, &EditorDataTransfer::textComposerStopped},
    {Command::AssetComposerStopped, &EditorDataTransfer::assetComposerStopped},
};

void addAll(IdList& list, const QList<int>& ids) {
    for (const int id : ids)
        list.add(id);
}

// `params` may already hold the id map of `importTexts`; the path is put beside it. The flag is
// either the text "1" or absent, so a receiver has to test for the key.
QJsonObject importParams(QJsonObject params, const QString& path, bool hiddenConfig) {
    params["path"] = path;
    if (hiddenConfig)
        params["hidcfg"] = "1";
    return params;
}

// The lists follow one another without a mark between them: 3, 5 and 8 may come from two lists,
// and the receiver cannot tell. An id that stands in two lists appears twice.
QJsonArray joined(std::initializer_list<const IdList*> lists) {
    QJsonArray all;
    for (const IdList* list : lists) {
        for (const int id : *list)
            all.append(id);
    }
    return all;
}

/// The layouts as the project's files have them; none if the editor has changed nothing.
ProjectDocument::Layouts storedLayouts(StorageContext& context) {
    // Without changes the open layouts equal the stored ones, and the caller reads those anyway,
    // so loading the project again would add nothing.
    if (!context.document.isModified())
        return {};
    NoPrompts prompts;
    SilentProgress progress;
    const ModelContext::ImageReport report(context.document.context(), ModelContext::ImageReport::Tell::Nothing);
    const std::optional<ProjectFile> file = ProjectFile::read(context.stored.paths.projectFile(), prompts);
    std::optional<LoadedProject> project;
    if (file) {
        project = ProjectReader(context.document.context(), progress, prompts)
                      .read(*file, context.settings.editor.languageCode());
    }
    return project ? std::move(project->layouts) : ProjectDocument::Layouts();
}

} // namespace

EditorDataTransfer::EditorDataTransfer(ProjectLink& link, ProjectDataManager& storage)
    : m_link(link), m_storage(storage) {
    connect(&link, &ProjectLink::messageReceived, this, &EditorDataTransfer::acceptProjectDataObject);
    // A `StopEditor` message ends in the same signal, so listeners need not know which way the
    // request came.
    connect(&link, &ProjectLink::stopRequest, this, &EditorDataTransfer::stopRequest);
    // Qt serves connections in the order they were made, so direct listeners of `hubLost` run
    // before `m_access` forgets its readers.
    connect(&link, &ProjectLink::unavailable, this, &EditorDataTransfer::hubLost);
    connect(&link, &ProjectLink::unavailable, &m_access, &ProjectAccess::forgetReaders);
}

bool EditorDataTransfer::startExport(const QStringList& arguments) {
    return m_link.startEditor(peer::kExport, programFolder(), arguments);
}

bool EditorDataTransfer::startAssetComposer(const QStringList& arguments) {
    return m_link.startEditor(peer::kAssetComposer, programFolder(), arguments);
}

bool EditorDataTransfer::startTextComposer(const QStringList& arguments) {
    return m_link.startEditor(peer::kTextComposer, programFolder(), arguments);
}

bool EditorDataTransfer::stopAssetComposer() {
    // This goes to the hub, with the editor's name as the parameter. That the editor has stopped
    // is told by a separate message, which becomes `assetComposerStopped`.
    return m_link.send(peer::kHub, Command::StopEditor, peer::kAssetComposer);
}

bool EditorDataTransfer::stopTextComposer() {
    return m_link.send(peer::kHub, Command::StopEditor, peer::kTextComposer);
}

bool EditorDataTransfer::deleteResources(const QString& ids) {
    return m_link.request(peer::kAssetComposer, Command::DeleteResources, ids);
}

bool EditorDataTransfer::deleteTexts(const QString& ids) {
    return m_link.request(peer::kTextComposer, Command::DeleteText, ids);
}

bool EditorDataTransfer::importResources(const QString& path, bool hiddenConfig) {
    return m_link.request(peer::kAssetComposer, Command::ImportResource, importParams({}, path, hiddenConfig));
}

bool EditorDataTransfer::importTexts(const QString& path, const QMap<int, int>& resourceIds, bool hiddenConfig) {
    // The resources have to be imported first, because `resourceIds` is the map that
    // `assetComposerEndImport` brings. If resource 12 became 40 there, the pair lets a text that
    // refers to 12 refer to 40.
    return m_link.request(peer::kTextComposer, Command::ImportResource,
                          importParams(idMapToParams(resourceIds), path, hiddenConfig));
}

bool EditorDataTransfer::updateAlwaysOneFlag(const QString& animationId) {
    return m_link.request(peer::kAssetComposer, Command::UpdateAlwaysOneFlag, animationId);
}

bool EditorDataTransfer::sendDebuggerMessage(const QJsonObject& message) {
    // Built whole instead of through `request`, as both ends are named here.
    return m_link.sendMessage({peer::kDebugger, peer::kViewer, Command::Debugger, message});
}

bool EditorDataTransfer::askForUnsavedWork(const QString& editor) {
    // The parameter tells this from `saveWorkOf`: false only asks, true has the editor save first.
    // Either answer comes as `UnsavedWork`, or as an absence notice that `acceptError` turns into
    // `workTold`.
    return m_link.request(editor, Command::UnsavedWork, false);
}

bool EditorDataTransfer::saveWorkOf(const QString& editor) {
    return m_link.request(editor, Command::UnsavedWork, true);
}

// An editor of the new project is looked for by the folder of its file, so `work/maze/maze.prj` is
// looked up as `work/maze`. Results of `send` are dropped, so the caller does not learn who was
// asked.
void EditorDataTransfer::takeEditorsAlong(const QString& projectFile) {
    for (const QString& editor : {peer::kTextComposer, peer::kAssetComposer}) {
        // The hub would turn away a second one, which then closes its base.
        if (!SignOfLife::processWith(editor, QFileInfo(projectFile).path()))
            m_link.send(editor, Command::FollowProject, projectFile);
    }
}

void EditorDataTransfer::acceptProjectDataObject(const LinkMessage& message) {
    // Stands before the check of the sender, so the detailed log also shows messages that are then
    // dropped. The level is tested here to spare the conversion to text otherwise.
    if (logLevel() == kDetailLogLevel)
        writeLog(QString::fromUtf8(QJsonDocument(message.toObject()).toJson(QJsonDocument::Compact)));
    if (!comesFromItsSender(message))
        return;
    // The result is kept instead of returning at once, because `Register` and `EndExport` have to
    // reach the listeners even when `m_access` claims them. Neither has a case in the switch
    // below.
    const bool isOfReaders = m_access.accept(message);
    if (message.command == Command::Register)
        emit registered();
    else if (message.command == Command::EndExport)
        emit endExport(message.params.toString());
    if (isOfReaders)
        return;
    // The table holds pointers to signals, and `emit` is an empty macro, so this is a plain call
    // through the pointer. Parameters of such a message are ignored; a new notice without
    // parameters needs only a row in the table.
    if (const auto notice = kPlainNotices.find(message.command); notice != kPlainNotices.end())
        return emit(this->*notice->second)();

    switch (message.command) {
    case Command::CheckUsage:
        return answerUsage(message.from);
    case Command::ResourceImported:
        return acceptImportResult(message);
    case Command::Debugger:
        if (message.hasParams())
            emit jsonMessage(message.params.toObject());
        return;
    case Command::RegisterFailed:
        if (message.hasParams())
            emit registerFailed(message.params.toString());
        return;
    case Command::AssetComposerSave:
        if (message.hasParams())
            emit assetComposerSaveOngoing(message.params.toBool());
        return;
    case Command::UnsavedWork:
        return emit workTold(message.from, message.params.toBool());
    // The sender decides the meaning: from Export the text is a warning about the build, from
    // others it tells of a failed start or an absent editor.
    case Command::ShowError:
        if (message.from == peer::kExport)
            return emit buildWarned(message.params.toString());
        return acceptError(message.params.toString());
    // Listed though nothing is done, since `default` would answer it as an undefined command.
    case Command::UpdateTextResources:
        return;
    default:
        m_link.answerUndefined(message);
    }
}

// The notice that an editor is absent counts as its answer about unsaved work, even if another
// request, such as `deleteTexts`, met with it. The whole text is compared, so a change of wording
// on the sending side would break this. Absence notices about other programs match neither name
// and are dropped by the last condition, as is an empty reason.
void EditorDataTransfer::acceptError(const QString& reason) {
    if (reason == programName(Program::TextComposer) + kAbsenceNotice)
        emit workTold(peer::kTextComposer, false);
    else if (reason == programName(Program::AssetComposer) + kAbsenceNotice)
        emit workTold(peer::kAssetComposer, false);
    // Whoever sends a request to another editor sees by itself that nobody is there.
    else if (!reason.isEmpty() && !reason.endsWith(kAbsenceNotice))
        emit startFailed(reason);
}

void EditorDataTransfer::answerUsage(const QString& asker) {
    // Emitted before anything is read, so what direct listeners change in the project still counts
    // in the answer.
    emit usageAsked();
    // The asker may delete what is not in the answer, as the art that a checkout has just brought with its scenes.
    const std::vector<KnownFile>& files = m_storage.context().stored.files;
    // One outdated file is enough to withhold the list, since ids that only its new content uses
    // would be missing. The asker gets an error with the path of the first such file instead.
    if (const auto unread = std::ranges::find_if(files, &KnownFile::isOutdated); unread != files.end()) {
        m_link.send(asker, Command::ShowError, message(Message::UnworkedChanges) + '\n' + unread->path);
        return;
    }
    // From here on ids are only added. One too many merely keeps a resource, while a missing one
    // may cost it, so any new place that can refer to resources has to be added here.
    ShownResources ids = shownResources(m_storage.context());
    const IdMap fontIdMap = m_storage.resources().base.getFontIdMap();
    // What was deleted here is shown again if the user does not save.
    const ProjectDocument::Layouts stored = storedLayouts(m_storage.context());
    for (const auto& layout : stored) {
        for (const PropertyOwner* item : layout->scenesAndScreens()) {
            getResIds(*item, ids);
            getFontIdsMapped(*item, ids.fonts, fontIdMap);
        }
        addAll(ids.images, imagesOfTileMaps(m_storage.getProjectDir(), layout->getScreens()));
    }
    // Both states are searched, as a screen may use one level in the files and another in the open
    // project. When nothing was modified, `stored` is empty and only the open layouts count.
    for (const auto* layouts : {&stored, &m_storage.context().document.layouts()}) {
        for (const auto& layout : *layouts) {
            const LevelResources levels = resourcesOfLevels(m_storage.getProjectDir(), layout->getScreens());
            addAll(ids.images, levels.images);
            addAll(ids.sounds, levels.sounds);
            addAll(ids.texts, levels.texts);
        }
    }
    // Texts without a font of their own are written with these.
    const QMap<int, QString> fontFiles = m_storage.context().settings.icf.fontFiles();
    // The settings name fonts by keys that `fontIdMap` turns into ids of the base. If key 2 maps
    // to 31, then 31 is added; a key without an entry is skipped.
    for (auto font = fontFiles.cbegin(); font != fontFiles.cend(); ++font) {
        if (fontIdMap.contains(font.key()))
            ids.fonts.add(fontIdMap[font.key()]);
    }
    // The game may show a text that no object names, with its pictures and voices.
    if (asker == peer::kAssetComposer && m_storage.resources().loadTextBase(m_storage.context().prompts)) {
        for (const TextInfo& text : m_storage.resources().texts.texts) {
            addAll(ids.images, text.imageIds);
            addAll(ids.sounds, text.soundIds);
        }
    }
    // Text ids and the other ids go to different editors, because the flat array does not tell
    // their kinds apart. For any other asker the array is empty.
    if (asker == peer::kAssetComposer)
        m_link.send(asker, Command::CheckResourceUsage,
                    joined({&ids.images, &ids.sounds, &ids.videos, &ids.particles, &ids.fonts, &ids.configs}));
    else if (asker == peer::kTextComposer)
        m_link.send(asker, Command::CheckResourceUsage, joined({&ids.texts}));
    else
        m_link.sendMessage({{}, {}, Command::CheckResourceUsage, QJsonArray()});
}

void EditorDataTransfer::acceptImportResult(const LinkMessage& message) {
    // The configuration's id travels as text: "17" gives 17, and a missing key gives -1. A JSON
    // number would not do, as `toString` makes it an empty string and the id 0. Results from other
    // senders are ignored.
    const QJsonObject params = message.params.toObject();
    if (message.from == peer::kTextComposer)
        emit textComposerEndImport(importedIds(params));
    else if (message.from == peer::kAssetComposer)
        emit assetComposerEndImport(importedIds(params),
                                    params.contains("cfgID") ? params["cfgID"].toString().toInt() : -1);
}

} // namespace tessarine::level
