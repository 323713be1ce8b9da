/*
 * Commands from the link arrive in receive, which answers a few at once and queues the rest in
 * m_held until no dialog or drag is in the way; carryOut then does them. Whatever changes
 * resources goes through changeableProject, which first takes in what has changed on disk. A usage
 * check runs in two rounds, TextComposer and then LevelComposer, with m_usageQuestion holding the
 * state between the answers. idsInUse asks both programs through m_inquiry instead and waits for
 * the result. Readers of the project, reported by m_access, decide whether the session is
 * read-only.
 */
#include "assetcomposer/app/session/EditorDataTransfer.h"

#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/commands/ResourceChecks.h"
#include "assetcomposer/base/commands/ResourceImport.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "common/environment/Log.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"
#include "common/link/ImportAnswer.h"
#include "common/link/MessageChecks.h"

#include <QDir>
#include <QJsonObject>

namespace tessarine::assets {

namespace {

/// Those who share a game stay away from the hub, so none of their LevelComposers could be asked about it.
/// A project that was opened by itself has its game, if any, in its folder.
bool isGameShared(const ProjectSession& session) {
    if (!session.project())
        return false;
    // The known game is an absolute path, which QDir::filePath returns unchanged, so the loop
    // below serves both it and the bare names found in the folder.
    const QString& known = session.levelComposerProjectFile();
    const QDir folder(session.project()->folder());
    const QStringList games = known.isEmpty() ? storedNames(folder.path(), "*.ridova") : QStringList{known};
    return std::ranges::any_of(games, [&](const QString& name) {
        constexpr int kSplitOnScreensAndScenes = 3;
        const auto game = readXmlFile(folder.filePath(name));
        return game && (*game)->ensureChild("settings").intAttribute("type") == kSplitOnScreensAndScenes;
    });
}

QString sharedGameNotice() {
    return EditorDataTransfer::tr("Several users share this game, and what they use cannot be counted meanwhile.");
}

} // namespace

EditorDataTransfer::EditorDataTransfer(ProjectLink& link, ProjectSession& session, std::function<bool()> busy)
    : m_link(link), m_session(session), m_held(std::move(busy)), m_inquiry(link) {
    connect(&link, &ProjectLink::messageReceived, this, &EditorDataTransfer::receive);
    connect(&link, &ProjectLink::stopRequest, this, &EditorDataTransfer::stopWhenIdle);
    // With the hub gone, no EndExport can arrive, so a running export is ended here and the
    // readers are forgotten. This waits for idle like a command, because endExport may save a base
    // and changes the mode.
    connect(&link, &ProjectLink::unavailable, this, [this] {
        m_held.runWhenIdle([this] {
            if (m_access.isExporting())
                m_session.endExport();
            m_access.forgetReaders();
        });
    });
    connect(&m_access, &ProjectAccess::readersTold, this, &EditorDataTransfer::followReaders);
    // What was meant for one project must never be done to the next.
    connect(&session, &ProjectSession::projectChanged, this, [this] {
        // Opening another project closes the old one first, and that passes through here with no
        // project. A mere reopening swaps the two directly, so the queue and a pending question
        // survive when changeableProject reads the project anew in the middle of a command.
        if (m_session.project())
            return;
        m_held.clear();
        m_usageQuestion.reset();
    });
}

// Starts the first round of the check. TextComposer's ids, or the notice that it is absent, lead
// carryOut to askLevelComposer, and LevelComposer's answer ends in checkedResourceUsage. A new
// request replaces a question that is still pending.
void EditorDataTransfer::requestResourceUsage(bool deleteUnused) {
    if (isGameShared(m_session))
        return m_session.context().prompts.warn("Asset Composer",
                                                sharedGameNotice() + ' ' + tr("Save it as one project file first."));
    const TRootBase* base = m_session.project() ? m_session.project()->gameBase() : nullptr;
    // The newest id is noted now, not when the answer comes. If it is 120 here and the user then
    // adds 121, applyResourceUsage still gets 120 and can tell the late one apart.
    m_usageQuestion = UsageQuestion{deleteUnused, base ? base->maxIntId() : 0, {}};
    m_link.whenRegistered([this](bool registered) {
        // LevelComposer knows only the texts that are saved.
        if (!registered || !m_link.request(peer::kTextComposer, Command::CheckUsage))
            m_session.reportNoHub();
    });
}

void EditorDataTransfer::askLevelComposer(const QList<int>& usedByTexts) {
    m_usageQuestion->usedByTexts = usedByTexts;
    m_link.request(peer::kLevelComposer, Command::CheckUsage);
}

// LevelComposer's answer is required, while TextComposer's may be missing: looking up an absent
// key in the const map gives an empty list. When another game may share the resources, the ids are
// returned together with a failure, so a caller must look at both.
UsedIds EditorDataTransfer::idsInUse() {
    TRootBase* base = m_session.project() ? m_session.project()->gameBase() : nullptr;
    if (isGameShared(m_session))
        return {{}, failure(sharedGameNotice())};
    const QMap<QString, QList<int>> used = m_inquiry.ask({peer::kLevelComposer, peer::kTextComposer});
    if (!base || !used.contains(peer::kLevelComposer))
        return {{}, failure(tr("LevelComposer has not told what the game uses by now."))};
    const QSet<int> ids = neededIds(*base, used[peer::kLevelComposer] + used[peer::kTextComposer]);
    if (mayServeOtherGames(gameFolder(), base->directory()))
        return {ids, failure(tr("Another game may use the same resources."))};
    return {ids};
}

// Without a known game file this dereferences the project, so callers make sure first that one is
// open.
QString EditorDataTransfer::gameFolder() const {
    const QString& game = m_session.levelComposerProjectFile();
    return game.isEmpty() ? m_session.project()->folder() : QFileInfo(game).path();
}

void EditorDataTransfer::receive(const LinkMessage& message) {
    if (!comesFromItsSender(message))
        return;
    // This comes before any queueing: idsInUse is waiting for the answer right now, and one held
    // back until idle could come too late for it.
    if (m_inquiry.take(message))
        return;
    if (message.command == Command::EditorOnTop)
        emit editorOnTop();
    else if (message.command == Command::StopEditor)
        stopWhenIdle();
    else if (message.command == Command::UnsavedWork && !message.params.toBool())
        // An open dialog need not hold up this answer.
        answerUnsavedWork();
    else
        m_held.runWhenIdle([this, message] { carryOut(message); });
}

void EditorDataTransfer::stopWhenIdle() {
    // The dialog that is open may be the shape editor, with an hour's work in it.
    m_held.runWhenIdle([this] {
        // Asked only when the turn comes, so edits made while the request waited are saved too. If
        // the user would rather stay, the request lapses.
        if (m_session.mayLeaveProject())
            emit stopEditor();
    });
}

void EditorDataTransfer::carryOut(const LinkMessage& message) {
    // True only in the first round, while TextComposer's answer is awaited. It tells an answer or
    // error of that round from one that belongs to LevelComposer's.
    const bool asksTexts = m_usageQuestion && !m_usageQuestion->usedByTexts;
    // endExport leaves the mode at Normal, so it runs before accept. If accept then emits
    // readersTold, followReaders has the last word and can lock the project again for a reader
    // that remains.
    if (message.command == Command::EndExport)
        m_session.endExport();
    const bool isOfReaders = m_access.accept(message);
    // Sent ahead of the return below, since m_access may claim Register as its own and
    // LevelComposer would then not hear that AssetComposer has started.
    if (message.command == Command::Register)
        m_link.send(peer::kLevelComposer, Command::AssetComposerStarted);
    if (isOfReaders)
        return;
    switch (message.command) {
    case Command::RegisterFailed:
        if (message.hasParams())
            closeRefusedProject(message.params.toString());
        break;
    case Command::ShowError:
        // A missing TextComposer counts as using nothing, and the check goes on. The same notice
        // in the second round finds asksTexts false, so it drops the question and is shown to the
        // user.
        if (asksTexts && message.params.toString().endsWith(kAbsenceNotice)) {
            askLevelComposer({});
            break;
        }
        // A later answer would be to another question.
        m_usageQuestion.reset();
        if (message.hasParams())
            m_session.context().prompts.warn("Warrning", message.params.toString());
        break;
    case Command::CheckResourceUsage:
        if (message.from == peer::kTextComposer) {
            // Ids that cannot be read, or that come when no first round is open, are ignored and
            // leave any question as it is.
            if (const std::optional<QList<int>> ids = usedIdsOf(message.params); ids && asksTexts)
                askLevelComposer(*ids);
            return;
        }
        return checkedResourceUsage(message.params);
    case Command::DeleteResources:
        return deleteResource(message.params.toString());
    case Command::ImportResource:
        return importResource(message.params.toObject());
    case Command::UpdateAlwaysOneFlag:
        if (message.hasParams())
            updateAlwaysOneFlag(message.params.toString());
        break;
    case Command::FollowProject:
        return m_session.followGame(message.params.toString());
    // Only a request whose parameter is true gets this far, as receive answers the others at once.
    // It wants a save first, so the answer tells what is still unsaved after it. save needs an
    // open project.
    case Command::UnsavedWork:
        if (m_session.project())
            m_session.save();
        return answerUnsavedWork();
    default:
        m_link.answerUndefined(message);
    }
}

void EditorDataTransfer::answerUnsavedWork() {
    m_link.send(peer::kLevelComposer, Command::UnsavedWork, m_session.hasUnsavedWork());
}

void EditorDataTransfer::followReaders() {
    // A Limited mode is left alone when nobody reads; setting Normal there would unlink the
    // textures of the last export.
    if (m_access.isExporting() || m_access.isPlaying())
        m_session.setMode(EditMode::ReadOnly);
    else if (m_session.mode() == EditMode::ReadOnly)
        m_session.setMode(EditMode::Normal);
}

void EditorDataTransfer::closeRefusedProject(const QString& reason) {
    ProjectAccess::explainRefusal(m_session.context().prompts, reason, {});
    m_session.closeProject();
}

void EditorDataTransfer::checkedResourceUsage(const QJsonValue& ids) {
    const std::optional<QList<int>> used = usedIdsOf(ids);
    if (!used || !m_usageQuestion || !m_usageQuestion->usedByTexts)
        return;
    // Taking the question out lets one answer count once: a second finds none and returns above.
    // It is used up even when the project cannot be changed.
    const UsageQuestion question = *std::exchange(m_usageQuestion, std::nullopt);
    if (TProject* project = changeableProject()) {
        applyResourceUsage(*project, *used + *question.usedByTexts, question.deleteUnused, question.newestId,
                           gameFolder());
        emit resourcesChanged();
    }
}

void EditorDataTransfer::deleteResource(const QString& ids) {
    if (TProject* project = changeableProject())
        deleteResourcesById(*project, idsOfList(ids));
    // Sent even when no project could be changed, so LevelComposer hears the end of each request.
    m_link.send(peer::kLevelComposer, Command::AssetComposerEndDelete);
}

void EditorDataTransfer::importResource(const QJsonObject& params) {
    ImportResult result;
    // With this key nothing is imported, and the answer reports completion with no new ids.
    // Without it, and with no changeable project, the answer carries the untouched default result.
    if (params.contains("hidcfg")) {
        result.complete = true;
        writeLog("importResource END");
    } else if (TProject* project = changeableProject()) {
        result = importResources(*project, params["path"].toString());
        emit resourcesChanged();
    }
    QJsonObject answer = importAnswer(result.newIds, result.complete);
    answer["cfgID"] = "-1";
    m_link.request(peer::kLevelComposer, Command::ResourceImported, answer);
}

void EditorDataTransfer::updateAlwaysOneFlag(const QString& id) {
    TProject* project = changeableProject();
    if (!project || !project->gameBase())
        return;
    const std::vector<TBaseResource*> resources = project->gameBase()->all<TBaseResource>();
    if (const auto found = std::ranges::find(resources, id.toInt(), &TBaseResource::id); found != resources.end()) {
        // Only an animation has the flag; for a resource of another type nothing is saved or
        // announced.
        auto* animation = dynamic_cast<TAnimationResource*>(*found);
        if (!animation)
            return;
        animation->setAlwaysOne(true);
    }
    project->saveBases();
    emit resourcesChanged();
}

TProject* EditorDataTransfer::changeableProject() const {
    // LevelComposer may have written to the base just before.
    m_session.readOutsideChanges();
    // Fetched only after the call above, which may have replaced the project object. Pointers to
    // the project, its bases or resources taken before changeableProject may dangle afterwards.
    TProject* project = m_session.project();
    return project && !project->isExported() ? project : nullptr;
}

} // namespace tessarine::assets
