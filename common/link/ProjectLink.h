#pragma once

#include "common/link/LinkMessage.h"

#include <QObject>
#include <QStringList>

#include <functional>

namespace tessarine {

/// A program's line to the other programs that work on its project. Each program adds its own commands on top.
class ProjectLink : public QObject {
    Q_OBJECT

public:
    explicit ProjectLink(QString peerId, QObject* parent = nullptr) : QObject(parent), m_peerId(std::move(peerId)) {}

    [[nodiscard]] const QString& peerId() const { return m_peerId; }

    /// Registers for the project in this folder, as soon as the hub is there. The name may be empty.
    virtual void connectToNewProject(const QString& folder, const QString& name) = 0;
    virtual void disconnectFromProject() = 0;
    /// Whether the hub has accepted this program for the project.
    [[nodiscard]] virtual bool isRegistered() const = 0;
    /// Calls back once the hub has accepted this program, and starts a hub that has ended. False stands for no project,
    /// or no hub. Nothing follows when the project is closed meanwhile.
    virtual void whenRegistered(std::function<void(bool registered)> then) { then(isRegistered()); }
    /// The project's port on the hub; 0 while it is not known.
    [[nodiscard]] virtual int projectPort() const = 0;
    /// False when there is no connection to the project: the message is then lost.
    virtual bool sendMessage(const LinkMessage& message) = 0;

    /// Sends a command in this program's name.
    bool send(const QString& to, Command command, const QJsonValue& params = QJsonValue::Undefined);
    /// As `send`, and the hub answers with `Command::ShowError` when the addressee is not running.
    bool request(const QString& to, Command command, const QJsonValue& params = QJsonValue::Undefined);
    /// Has the hub start a program from `folder`, or raise it when it already works on the project.
    bool startEditor(const QString& peerId, const QString& folder, const QStringList& arguments);
    /// Tells the hub that this program does not know the message's command.
    void answerUndefined(const LinkMessage& message);

signals:
    /// A message of the project for this program, the answer to the registration included. It comes from the event
    /// loop, so a handler may open a dialog; later messages then arrive while it waits.
    void messageReceived(const tessarine::LinkMessage& message);
    /// The hub is quitting and asks every editor to do the same.
    void stopRequest();
    /// The hub could not be started or reached, or has gone. Should one turn up later, the project is registered there.
    void unavailable();
    /// A hub that has taken the connection does not answer yet; with false, the waiting is over.
    void hubIsBusy(bool busy);

private:
    QString m_peerId;
};

} // namespace tessarine
