/*
 * Builds messages in this program's name and hands them to the virtual sendMessage(), which a
 * subclass supplies.
 */
#include "common/link/ProjectLink.h"

#include "common/link/Foreground.h"

#include <QJsonArray>
#include <QJsonObject>

namespace tessarine {

bool ProjectLink::send(const QString& to, Command command, const QJsonValue& params) {
    return sendMessage({m_peerId, to, command, params});
}

bool ProjectLink::request(const QString& to, Command command, const QJsonValue& params) {
    // The closing true sets `answer`, the only difference from send().
    return sendMessage({m_peerId, to, command, params, true});
}

bool ProjectLink::startEditor(const QString& peerId, const QString& folder, const QStringList& arguments) {
    // Comes before the message, since the other program may start as soon as the hub has read it.
    letOthersComeToFront();
    return send(peer::kHub, Command::StartEditor,
                QJsonObject{{"name", peerId}, {"path", folder}, {"args", QJsonArray::fromStringList(arguments)}});
}

void ProjectLink::answerUndefined(const LinkMessage& message) {
    // The number goes back as received, even one that the enumeration does not name.
    send(peer::kHub, Command::UndefinedCommand, static_cast<int>(message.command));
}

} // namespace tessarine
