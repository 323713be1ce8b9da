#include "textcomposer/app/session/EditorDataTransfer.h"

#include "textcomposer/base/Errors.h"
#include "textcomposer/base/exchange/ConfigTextsImport.h"
#include "textcomposer/base/exchange/RecordCopy.h"
#include "textcomposer/base/exchange/RecordRemoval.h"

#include <QDebug>
#include <QJsonArray>

namespace tessarine::texts {

namespace {

constexpr int kRetryMs = 100;

/// Commands that stop, lock or unlock the program count only from the one peer that may give them.
bool hasRightSender(const LinkMessage& message) {
    switch (message.command) {
    case Command::StopEditor:
    case Command::Register:
    case Command::RegisterFailed:
    case Command::ReadMode:
        return message.from == peer::kHub;
    case Command::EndExport:
        return message.from == peer::kExport || message.from == peer::kHub;
    default:
        return true;
    }
}

} // namespace

EditorDataTransfer::EditorDataTransfer(TextsSession& session, std::function<bool()> isBusy)
    : m_session(session), m_link(session.services().link), m_prompts(session.services().prompts),
      m_isBusy(std::move(isBusy)) {
    m_retryTimer.setSingleShot(true);
    m_retryTimer.callOnTimeout(this, &EditorDataTransfer::runHeldRequests);
    connect(&m_link, &ProjectLink::messageReceived, this, &EditorDataTransfer::acceptProjectDataObject);
    connect(&m_link, &ProjectLink::stopRequest, this, [this] { whenIdle([this] { stop(); }); });
}

void EditorDataTransfer::acceptProjectDataObject(const LinkMessage& message) {
    qDebug() << "acceptDataObject command" << static_cast<int>(message.command);
    if (!hasRightSender(message))
        return;
    const QJsonValue& params = message.params;
    switch (message.command) {
    case Command::Register:
        if (params == kReadOnlyNotice)
            m_session.setReadOnly(true);
        m_link.send(peer::kLevelComposer, Command::TextComposerStarted);
        break;
    case Command::RegisterFailed:
        if (message.hasParams())
            whenIdle([this, params] { closeRefusedProject(params.toString()); });
        break;
    case Command::ShowError:
        if (message.hasParams())
            m_prompts.warn(tr("Warrning"), params.toString());
        break;
    case Command::StopEditor:
        return whenIdle([this] { stop(); });
    case Command::ImportResource:
        return whenIdle([this, params] { importResource(params.toObject()); });
    case Command::DeleteText:
        return whenIdle([this, params] { deleteResource(params.toString()); });
    case Command::CheckResourceUsage:
        return whenIdle([this, params] { checkedResourceUsage(params.toArray()); });
    case Command::EditorOnTop:
        return emit editorOnTop();
    case Command::ReadMode:
    case Command::EndExport:
        return m_session.setReadOnly(message.command == Command::ReadMode);
    case Command::AssetComposerStarted:
        break;
    default:
        m_link.answerUndefined(message);
    }
}

void EditorDataTransfer::whenIdle(std::function<void()> request) {
    m_held.push_back(std::move(request));
    runHeldRequests();
}

void EditorDataTransfer::runHeldRequests() {
    while (!m_held.empty()) {
        if (m_isBusy())
            return m_retryTimer.start(kRetryMs);
        const std::function<void()> request = std::move(m_held.front());
        m_held.pop_front();
        emit m_session.editsWanted();
        request();
    }
}

void EditorDataTransfer::stop() {
    if (m_session.maybeSave())
        emit stopEditor();
}

void EditorDataTransfer::closeRefusedProject(const QString& reason) {
    m_session.setUnsaved(false);
    m_prompts.warn(tr("Project not registred on server"), reason);
    m_session.closeTextsBase();
}

bool EditorDataTransfer::mayChangeBase() {
    if (m_session.base() && m_session.isReadOnly())
        warnError(m_prompts, tr("The texts cannot be changed while the project is being exported."));
    return m_session.isEditable();
}

void EditorDataTransfer::importResource(const QJsonObject& params) {
    const QMap<int, int> newIds = mayChangeBase() ? importTexts(params) : QMap<int, int>();
    m_link.request(peer::kLevelComposer, Command::ResourceImported, idMapToParams(newIds));
}

QMap<int, int> EditorDataTransfer::importTexts(const QJsonObject& params) {
    const QString path = params["path"].toString();
    QMap<int, int> newIds;
    bool changed = false;
    if (params.contains("hidcfg")) {
        changed = ConfigTextsImport(*m_session.base(), m_prompts).importLevelList(path);
    } else if (const std::optional<TextsSource> source = readTextsSource(path, m_prompts)) {
        newIds = importItemTexts(*m_session.base(), *source, idMapFromParams(params));
        changed = !newIds.isEmpty();
    }
    if (changed)
        m_session.saveChanges();
    return newIds;
}

void EditorDataTransfer::deleteResource(const QString& idList) {
    if (!m_session.base())
        return;
    if (mayChangeBase()) {
        QSet<int> ids;
        for (const QString& part : idList.split(',')) {
            bool isNumber = false;
            if (const int id = part.toInt(&isNumber); isNumber)
                ids << id;
        }
        deleteTexts(*m_session.base(), ids);
        m_session.saveChanges();
    }
    m_link.send(peer::kLevelComposer, Command::TextComposerEndDelete);
}

void EditorDataTransfer::deleteUnusedTexts() {
    if (m_prompts.ask({.text = tr("Delete all unused text resources."),
                       .answers = Answer::Ok | Answer::Cancel,
                       .preferred = Answer::Cancel,
                       .informativeText = tr("Do you want to continue?")}) != Answer::Ok)
        return;
    m_usageCheckPending = true;
    m_link.request(peer::kLevelComposer, Command::CheckUsage);
}

void EditorDataTransfer::checkedResourceUsage(const QJsonArray& usedIds) {
    if (!std::exchange(m_usageCheckPending, false) || !mayChangeBase())
        return;
    QSet<int> ids;
    for (const QJsonValue& id : usedIds)
        ids << id.toInt();
    if (deleteUnusedSystemTexts(*m_session.base(), ids))
        m_session.setUnsaved();
}

} // namespace tessarine::texts
