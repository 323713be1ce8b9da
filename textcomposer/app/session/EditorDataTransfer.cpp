/*
 * Carries out what other programs ask of the open text base through the project link, and sends
 * the answers back. Messages enter at acceptProjectDataObject(); requests that touch the base
 * mostly go through whenIdle(), which holds them until the editor is free and drops them if
 * another base has been opened meanwhile. Changes asked for from outside must pass
 * mayChangeBase(). The search for unused texts runs the other way: it sends a question, and the
 * answer comes back later as an ordinary message, matched by m_usageCheckPending.
 */
#include "textcomposer/app/session/EditorDataTransfer.h"

#include "common/environment/Questions.h"
#include "common/link/ImportAnswer.h"
#include "common/link/MessageChecks.h"
#include "textcomposer/base/Errors.h"
#include "textcomposer/base/exchange/ConfigTextsImport.h"
#include "textcomposer/base/exchange/RecordCopy.h"
#include "textcomposer/base/exchange/RecordRemoval.h"

#include <QDebug>
#include <QJsonArray>
#include <QJsonObject>

namespace tessarine::texts {

EditorDataTransfer::EditorDataTransfer(TextsSession& session, std::function<bool()> isBusy)
    : m_session(session), m_link(session.services().link), m_prompts(session.services().prompts),
      m_held(std::move(isBusy)), m_inquiry(m_link) {
    connect(&m_link, &ProjectLink::messageReceived, this, &EditorDataTransfer::acceptProjectDataObject);
    connect(&m_link, &ProjectLink::stopRequest, this, &EditorDataTransfer::stopWhenIdle);
    connect(&m_link, &ProjectLink::unavailable, &m_access, &ProjectAccess::forgetReaders);
    connect(&m_access, &ProjectAccess::readersTold, this, [this] { m_session.setReadOnly(m_access.isExporting()); });
    connect(&session, &TextsSession::baseReplaced, this, [this] {
        const QString file = m_session.base() ? m_session.base()->fileName() : QString();
        // Reading the same file again keeps the number, so held requests stay valid. Going from
        // a.xml to b.xml raises it, say from 3 to 4, and requests held under 3 are dropped. A base
        // without a file name always counts as a new one, since two such bases can't be told
        // apart.
        if (std::exchange(m_openFile, file) == file && !file.isEmpty())
            return;
        ++m_baseNumber;
        m_usageCheckPending = false;
    });
}

void EditorDataTransfer::acceptProjectDataObject(const LinkMessage& message) {
    qDebug() << "acceptDataObject command" << static_cast<int>(message.command);
    // Answers that m_inquiry is waiting for end here and don't reach the switch below.
    if (!comesFromItsSender(message) || m_inquiry.take(message))
        return;
    const bool isOfReaders = m_access.accept(message);
    // Stands before the return below, so a registration is answered even when m_access has claimed
    // the message.
    if (message.command == Command::Register)
        m_link.send(peer::kLevelComposer, Command::TextComposerStarted);
    if (isOfReaders)
        return;
    const QJsonValue& params = message.params;
    switch (message.command) {
    case Command::RegisterFailed:
        if (message.hasParams())
            whenIdle([this, params] { closeRefusedProject(params.toString()); });
        break;
    case Command::ShowError:
        // A later answer would be to another question.
        m_usageCheckPending = false;
        if (message.hasParams())
            m_prompts.warn(tr("Warrning"), params.toString());
        break;
    case Command::StopEditor:
        return stopWhenIdle();
    case Command::ImportResource:
        // The second callback answers for a dropped request; its empty value reports a failed
        // import.
        return whenIdle([this, params] { importResource(params.toObject()); }, [this] { answerImport({}); });
    case Command::DeleteText:
        return whenIdle([this, params] { deleteResource(params.toString()); }, [this] { answerDelete(); });
    case Command::CheckResourceUsage:
        return whenIdle([this, params] { checkedResourceUsage(params); });
    case Command::CheckUsage:
        return answerUsage(message.from);
    case Command::UnsavedWork:
        // True asks for the work to be saved first, which has to wait for an idle editor.
        // Otherwise only the present state is wanted.
        if (params.toBool())
            return whenIdle([this] { saveWork(); }, [this] { answerUnsavedWork(); });
        // An open dialog need not hold up this answer.
        emit m_session.editsWanted();
        return answerUnsavedWork();
    case Command::FollowProject:
        return whenIdle([this, params] { m_session.followProject(params.toString()); });
    case Command::EditorOnTop:
        return emit editorOnTop();
    case Command::AssetComposerStarted:
        break;
    default:
        m_link.answerUndefined(message);
    }
}

// Base number and linked file are taken when the request arrives and compared when it runs. With
// the same number the request runs, after editsWanted() and readOutsideChanges(), so that it works
// on the base as those two leave it. With another number it is dropped, and answerIfDropped, if
// given, replies as long as the link still names the same file.
void EditorDataTransfer::whenIdle(std::function<void()> request, std::function<void()> answerIfDropped) {
    m_held.runWhenIdle([this, request = std::move(request), answerIfDropped = std::move(answerIfDropped),
                        meantFor = m_baseNumber, linkedFile = m_session.linkedFile()] {
        if (meantFor == m_baseNumber) {
            emit m_session.editsWanted();
            m_session.readOutsideChanges();
            request();
        } else if (answerIfDropped && linkedFile == m_session.linkedFile()) {
            // When the link has moved to another project, the hub has told the one who asked.
            answerIfDropped();
        }
    });
}

// Doesn't use whenIdle(), because a stop applies to whichever base is open by then. If maybeSave()
// returns false, the editor goes on running.
void EditorDataTransfer::stopWhenIdle() {
    m_held.runWhenIdle([this] {
        if (m_session.maybeSave())
            emit stopEditor();
    });
}

void EditorDataTransfer::closeRefusedProject(const QString& reason) {
    m_access.forgetReaders();
    ProjectAccess::explainRefusal(m_prompts, reason,
                                  {[this] { return m_session.isUnsaved(); }, [this] { m_session.saveFileAs(); }});
    // The user has had the chance to save under another name through the callbacks above, so what
    // is still unsaved is given up before the base closes.
    m_session.setUnsaved(false);
    m_session.closeTextsBase();
}

// Gathers the ids of attached images and voice sounds over all text records. The set removes
// repeats: images 7 and 9 with sound 7 give just 7 and 9, in no fixed order. The reply carries the
// same command that checkedResourceUsage() handles when this program is the one asking.
void EditorDataTransfer::answerUsage(const QString& asker) {
    QSet<int> ids;
    if (hasProjectsTexts()) {
        for (const TRecord* record : m_session.base()->recordsInFileOrder()) {
            const auto* text = dynamic_cast<const TTextRecord*>(record);
            if (!text)
                continue;
            for (const AttachedImage& image : text->resources)
                ids << image.resourceId;
            for (const auto& [language, texts] : text->languages) {
                for (const int sound : idsOfList(texts.voiceIds))
                    ids << sound;
            }
        }
    }
    QJsonArray used;
    for (const int id : ids)
        used << id;
    m_link.send(asker, Command::CheckResourceUsage, used);
}

// The test for an empty link matters: without it, an unnamed base would match a link that names no
// file.
bool EditorDataTransfer::hasProjectsTexts() const {
    return m_session.base() && !m_session.linkedFile().isEmpty() &&
           m_session.base()->fileName() == m_session.linkedFile();
}

// The answer is worked out after the save, so if saving fails it still reports unsaved work.
void EditorDataTransfer::saveWork() {
    if (hasProjectsTexts() && m_session.isUnsaved())
        m_session.saveFile();
    answerUnsavedWork();
}

void EditorDataTransfer::answerUnsavedWork() {
    // Unsaved changes in a base outside the project are reported as false, since they don't
    // concern the asker.
    m_link.send(peer::kLevelComposer, Command::UnsavedWork, hasProjectsTexts() && m_session.isUnsaved());
}

// Says no silently when no base is open, and with a message in the other cases.
bool EditorDataTransfer::mayChangeBase() {
    if (!m_session.base())
        return false;
    if (m_session.isReadOnly())
        warnError(m_prompts, tr("The texts cannot be changed while the project is being exported."));
    else if (!hasProjectsTexts())
        warnError(m_prompts, tr("The open texts are not those of LevelComposer's project, and stay as they are."));
    else
        return true;
    return false;
}

void EditorDataTransfer::importResource(const QJsonObject& params) {
    if (!mayChangeBase())
        return answerImport(std::nullopt);
    // Must be read before the import, which may itself mark the base unsaved. If the user already
    // had unsaved edits, the base is not read again, since that would throw them away as well.
    const bool wasSaved = !m_session.isUnsaved();
    const std::optional<QMap<int, int>> newIds = importTexts(params);
    // Half an import would only raise the question whether to save it.
    if (!newIds && wasSaved && m_session.isUnsaved())
        m_session.readAgain();
    answerImport(newIds);
}

// An empty map has two meanings, told apart by the flag: with true the import worked but has no
// new ids to report, with false it failed.
void EditorDataTransfer::answerImport(const std::optional<QMap<int, int>>& newIds) {
    m_link.request(peer::kLevelComposer, Command::ResourceImported,
                   importAnswer(newIds.value_or(QMap<int, int>()), newIds.has_value()));
}

std::optional<QMap<int, int>> EditorDataTransfer::importTexts(const QJsonObject& params) {
    const QString path = params["path"].toString();
    // The mere presence of this key selects the import of a level list. The configs are written
    // only after the base has been saved, so a failed save leaves them as they were.
    if (params.contains("hidcfg")) {
        ConfigTextsImport configs(*m_session.base(), m_prompts);
        if (!configs.importLevelList(path) || !m_session.saveChanges())
            return std::nullopt;
        configs.writeConfigs();
        return QMap<int, int>();
    }
    std::optional<TextsSource> source = readTextsSource(path, m_prompts);
    if (!source)
        return std::nullopt;
    const QMap<int, int> newIds = importItemTexts(*m_session.base(), *std::move(source), idMapFromParams(params));
    // A text that was already here may not be saved yet.
    const bool isStored = newIds.isEmpty() && !m_session.isUnsaved();
    // Groups as (isStored || saveChanges()), so nothing is saved when isStored holds, and a failed
    // save makes the whole import fail.
    return isStored || m_session.saveChanges() ? std::optional(newIds) : std::nullopt;
}

void EditorDataTransfer::deleteResource(const QString& idList) {
    if (!m_session.base())
        return;
    if (mayChangeBase()) {
        const QList<int> ids = idsOfList(idList);
        deleteTexts(*m_session.base(), {ids.begin(), ids.end()});
        m_session.saveChanges();
    }
    // Goes out after a refusal too: it tells that the request is finished, not that the texts are
    // gone.
    answerDelete();
}

void EditorDataTransfer::answerDelete() {
    m_link.send(peer::kLevelComposer, Command::TextComposerEndDelete);
}

// Returns the ids with an optional failure. Without an answer, or with texts that aren't the
// project's, the set is empty and a failure is given. If another game may share the texts, the ids
// are filled in but still come with a failure. The base is tested after ask(), so the test
// concerns the one open when the answers are in.
UsedIds EditorDataTransfer::idsInUse() {
    const QMap<QString, QList<int>> answers = m_inquiry.ask({peer::kLevelComposer});
    if (!hasProjectsTexts() || answers.isEmpty())
        return {{}, failure(tr("LevelComposer has not told what the game uses by now."))};
    const QList<int>& used = answers.first();
    const QSet<int> ids(used.begin(), used.end());
    if (mayServeOtherGames(m_session.projectFolder(), m_session.linkedFile()))
        return {ids, failure(tr("Another game may use the same texts."))};
    return {ids};
}

// Only sends the question. The flag remembers that an answer is due, and checkedResourceUsage()
// carries on when it comes. If registration or the request fails, the flag stays false and the
// user is told.
void EditorDataTransfer::deleteUnusedTexts() {
    m_link.whenRegistered([this](bool registered) {
        m_usageCheckPending = registered && m_link.request(peer::kLevelComposer, Command::CheckUsage);
        if (!m_usageCheckPending)
            m_session.reportNoHub();
    });
}

void EditorDataTransfer::checkedResourceUsage(const QJsonValue& params) {
    const std::optional<QList<int>> used = usedIdsOf(params);
    // The flag is cleared by the first readable list, even if mayChangeBase() then refuses, so a
    // second answer does nothing. An unreadable one leaves the flag set, as the test stops before
    // the exchange.
    if (!used || !std::exchange(m_usageCheckPending, false) || !mayChangeBase())
        return;
    const QSet<int> usedIds(used->begin(), used->end());
    const QStringList unused = unusedSystemTexts(*m_session.base(), usedIds);
    if (unused.isEmpty())
        return m_prompts.inform({}, tr("No unused text was found in the system folders."));
    // A copy of a game goes on with the texts of the first.
    if (mayServeOtherGames(m_session.projectFolder(), m_session.linkedFile())) {
        Prompt notice{.severity = Severity::Information,
                      .text = tr("Unused texts: %1\nThey stay, since another game may use them:\n%2")
                                  .arg(unused.size())
                                  .arg(m_session.linkedFile())};
        listNames(notice, unused);
        m_prompts.ask(notice);
        return;
    }
    Prompt question = continueQuestion(tr("Delete all unused text resources."), Answer::Cancel);
    question.informativeText += "\n\n";
    listNames(question, unused);
    // Unlike deleteResource(), this doesn't save: the base is only marked unsaved, and only if
    // something was deleted.
    if (m_prompts.ask(question) == Answer::Ok && deleteUnusedSystemTexts(*m_session.base(), usedIds))
        m_session.setUnsaved();
}

} // namespace tessarine::texts
