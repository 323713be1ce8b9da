/*
 * Turns the messages of Export's link into signals, and the end of an export into messages.
 * Registration by the hub and the lack of a hub both lead to startExport, so the signal can come
 * more than once and its receiver has to cope with that.
 */
#include "export/app/EditorDataTransfer.h"

#include "common/environment/Log.h"

namespace tessarine::exporting {

EditorDataTransfer::EditorDataTransfer(ProjectLink& link) : m_link(link) {
    connect(&link, &ProjectLink::messageReceived, this, &EditorDataTransfer::acceptProjectDataObject);
    // Queued, so that the export begins from the event loop and not inside the call that found the
    // hub unavailable.
    connect(&link, &ProjectLink::unavailable, this, &EditorDataTransfer::startExport, Qt::QueuedConnection);
}

void EditorDataTransfer::sendEndExport(const QString& path, const QStringList& warnings) {
    m_link.send(peer::kAll, Command::EndExport, path);
    if (!path.isEmpty() && !warnings.isEmpty())
        m_link.request(peer::kLevelComposer, Command::ShowError, warnings.join("\n\n"));
}

void EditorDataTransfer::acceptProjectDataObject(const LinkMessage& message) {
    writeLog("acceptDataObject " + QString::fromUtf8(message.toText()));
    const bool fromHub = message.from == peer::kHub;
    switch (message.command) {
    case Command::Register:
        if (fromHub)
            emit startExport();
        break;
    case Command::RegisterFailed:
        if (fromHub && message.hasParams())
            emit registrationRefused(message.params.toString());
        break;
    case Command::UpdateGraphResources:
        emit updateGraphRes();
        break;
    // Known commands that ask nothing of Export. Without these cases they would reach the default
    // and be answered as undefined.
    case Command::AssetComposerStarted:
    case Command::AssetComposerStopped:
    case Command::AssetComposerEndDelete:
    case Command::TextComposerStarted:
    case Command::TextComposerStopped:
    case Command::TextComposerEndDelete:
    case Command::UpdateTextResources:
    case Command::StopEditor:
    case Command::ShowError:
    case Command::Debugger:
        break;
    default:
        m_link.answerUndefined(message);
    }
}

} // namespace tessarine::exporting
