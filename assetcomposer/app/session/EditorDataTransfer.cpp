#include "assetcomposer/app/session/EditorDataTransfer.h"

#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/commands/ResourceChecks.h"
#include "assetcomposer/base/commands/ResourceImport.h"
#include "assetcomposer/base/commands/TreeCommands.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "common/environment/Log.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QScopedValueRollback>

namespace tessarine::assets {

namespace {

constexpr int kRetryMs = 50;

} // namespace

EditorDataTransfer::EditorDataTransfer(ProjectLink& link, ProjectSession& session, std::function<bool()> busy)
    : m_link(link), m_session(session), m_busy(std::move(busy)) {
    m_retry.setSingleShot(true);
    m_retry.setInterval(kRetryMs);
    connect(&m_retry, &QTimer::timeout, this, &EditorDataTransfer::workOffQueue);
    connect(&link, &ProjectLink::messageReceived, this, &EditorDataTransfer::receive);
    connect(&link, &ProjectLink::stopRequest, this, &EditorDataTransfer::stopEditor);
    // What was meant for one project must never be done to the next.
    connect(&session, &ProjectSession::projectChanged, this, [this] {
        if (m_session.project())
            return;
        m_queue.clear();
        m_deleteUnusedAfterCheck.reset();
    });
}

void EditorDataTransfer::requestResourceUsage(bool deleteUnused) {
    m_deleteUnusedAfterCheck = deleteUnused;
    m_link.request(peer::kLevelComposer, Command::CheckUsage);
}

void EditorDataTransfer::receive(const LinkMessage& message) {
    if (message.command == Command::EditorOnTop) {
        emit editorOnTop();
    } else if (message.command == Command::StopEditor) {
        if (message.from == peer::kHub)
            emit stopEditor();
    } else {
        m_queue.push_back(message);
        workOffQueue();
    }
}

void EditorDataTransfer::workOffQueue() {
    if (m_working)
        return;
    const QScopedValueRollback working(m_working, true);
    while (!m_queue.empty() && !m_busy()) {
        const LinkMessage message = m_queue.front();
        m_queue.pop_front();
        carryOut(message);
    }
    if (!m_queue.empty())
        m_retry.start();
}

void EditorDataTransfer::carryOut(const LinkMessage& message) {
    switch (message.command) {
    case Command::Register:
    case Command::RegisterFailed:
    case Command::ReadMode:
        if (message.from == peer::kHub)
            obeyHub(message);
        break;
    case Command::ShowError:
        if (message.hasParams())
            m_session.context().prompts.warn("Warrning", message.params.toString());
        break;
    case Command::CheckResourceUsage:
        return checkedResourceUsage(message.params);
    case Command::DeleteResources:
        return deleteResource(message.params.toString());
    case Command::ImportResource:
        return importResource(message.params.toObject());
    case Command::EndExport:
        if (message.from == peer::kExport)
            m_session.endExport();
        break;
    case Command::ViewerStarted:
        return m_session.setMode(EditMode::ReadOnly);
    case Command::ViewerStopped:
        return m_session.setMode(EditMode::Normal);
    case Command::UpdateAlwaysOneFlag:
        if (message.hasParams())
            updateALwaysOneFlag(message.params.toString());
        break;
    default:
        m_link.answerUndefined(message);
    }
}

void EditorDataTransfer::obeyHub(const LinkMessage& message) {
    const QString text = message.params.toString();
    if (message.command == Command::ReadMode) {
        m_session.setMode(EditMode::ReadOnly);
    } else if (message.command == Command::Register) {
        if (text == kReadOnlyNotice || text == kViewerStartedNotice)
            m_session.setMode(EditMode::ReadOnly);
        m_link.send(peer::kLevelComposer, Command::AssetComposerStarted);
    } else if (message.hasParams()) {
        m_session.context().prompts.warn("Project not registred on server", text);
        m_session.closeProject();
    }
}

void EditorDataTransfer::checkedResourceUsage(const QJsonValue& ids) {
    // Taken for an empty list, anything but an array would delete every resource.
    if (!ids.isArray() || !m_deleteUnusedAfterCheck)
        return;
    const bool deleteUnused = *std::exchange(m_deleteUnusedAfterCheck, std::nullopt);
    QList<int> used;
    for (const QVariant& id : ids.toArray().toVariantList())
        used << id.toInt();
    if (TProject* project = changeableProject()) {
        applyResourceUsage(*project, used, deleteUnused);
        emit resourcesChanged();
    }
}

void EditorDataTransfer::deleteResource(const QString& ids) {
    QList<int> doomed;
    for (const QString& piece : ids.split(',')) {
        bool isNumber = false;
        if (const int id = piece.toInt(&isNumber); isNumber)
            doomed << id;
    }
    if (TProject* project = changeableProject())
        deleteResourcesById(*project, doomed);
    m_link.send(peer::kLevelComposer, Command::AssetComposerEndDelete);
}

void EditorDataTransfer::importResource(const QJsonObject& params) {
    QMap<int, int> oldToNew;
    if (params.contains("hidcfg")) {
        writeLog("importResource END");
    } else if (TProject* project = changeableProject()) {
        oldToNew = importResources(*project, params["path"].toString());
        emit resourcesChanged();
    }
    QJsonObject answer = idMapToParams(oldToNew);
    answer["cfgID"] = "-1";
    m_link.request(peer::kLevelComposer, Command::ResourceImported, answer);
}

void EditorDataTransfer::updateALwaysOneFlag(const QString& id) {
    TProject* project = changeableProject();
    if (!project)
        return;
    TBaseResource* resource = project->resourceById(id.toInt());
    if (auto* animation = dynamic_cast<TAnimationResource*>(resource))
        animation->setAlwaysOne(true);
    else if (resource)
        return;
    project->saveBases();
    emit resourcesChanged();
}

TProject* EditorDataTransfer::changeableProject() const {
    TProject* project = m_session.project();
    return project && !project->isExported() ? project : nullptr;
}

} // namespace tessarine::assets
