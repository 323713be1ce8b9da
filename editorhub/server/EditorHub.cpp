/*
 * Turns a port number into a running hub and hands out further ports to projects. A probe first
 * finds out who holds the main port; only when nobody answers is the main server created, and a
 * failed attempt leads to another probe or another port. Editors then ask on the main port for
 * their project and are told the port of its own server, which is created at the first request.
 * Moving the main port drops the project servers, so editors have to ask again after reconnecting.
 */
#include "editorhub/server/EditorHub.h"

#include "common/link/Place.h"
#include "common/link/ServerOptions.h"

#include <QJsonObject>

namespace tessarine::hub {

EditorHub::EditorHub(ProcessStarter& starter) : m_starter(starter) {
    connect(&m_probe, &PortProbe::finished, this, &EditorHub::onProbed);
}

void EditorHub::start(int port) {
    m_port = port;
    m_probe.start(port);
}

void EditorHub::onProbed(PortProbe::Occupant occupant) {
    // A hub that stands still answers no more than a program that is none.
    if (occupant == PortProbe::Occupant::AnotherProgram && SignOfLife::processWith(peer::kHub, QString::number(m_port)))
        occupant = PortProbe::Occupant::AnotherHub;
    switch (occupant) {
    case PortProbe::Occupant::Nobody:
        // Listening can fail although nobody answered the probe. `tryAgain` then starts another
        // round and `started` waits for it; with no port left to try, `started` is emitted all the
        // same, with a main server that does not listen.
        createMainServer();
        if (m_mainServer->isListening() || !tryAgain())
            emit started();
        break;
    case PortProbe::Occupant::AnotherHub:
        emit stopServer(tr("The server is already running on this port, stopping this copy!"));
        break;
    case PortProbe::Occupant::AnotherProgram:
        emit changePortMessage(
            tr("There is some program already running on this port, please change port and restart the server!"));
        break;
    }
}

bool EditorHub::tryAgain() {
    // The flag flips at each failure: the first one probes the same port again, the second moves
    // to another and leaves the flag false, so the new port gets two attempts as well.
    std::optional<int> port = m_port;
    // Two editors that start together each start a hub, and the slower one finds the port taken only now. Where still
    // nobody answers, it is not to be had: Windows keeps many to itself, a hundred in a row.
    if (std::exchange(m_probedTwice, !m_probedTwice))
        port = otherPort();
    if (!port)
        return false;
    // Until the next probe has answered, `isServing` is false again and requests to restart, stop
    // or log do nothing.
    m_mainServer.reset();
    // The editors read it before each of their tries.
    if (*port != m_port)
        ServerOptions{*port}.writeServerOptions();
    start(*port);
    return true;
}

std::optional<int> EditorHub::otherPort() const {
    // Another hub may have moved on already.
    if (const int chosen = ServerOptions::readServerOptions().port; chosen != m_port)
        return chosen;
    // The search stops below the highest port, so that a number is left above the main port for a
    // project.
    for (ServerOptions next = ServerOptions{m_port}.fallback(); next.port < ServerOptions::kHighestPort;
         next = next.fallback()) {
        if (isAvailable(next.port))
            return next.port;
    }
    return std::nullopt;
}

void EditorHub::createMainServer() {
    m_mainServer = std::make_unique<LinkServer>(m_port);
    m_nextProjectPort = m_port + 1;
    // The sign for the old port must go even when the new server fails to listen; otherwise it
    // would go on naming a hub there.
    m_serving.reset();
    if (m_mainServer->isListening())
        m_serving.emplace(peer::kHub, QString::number(m_port));
    connect(m_mainServer.get(), &LinkServer::messageReceived, this, &EditorHub::acceptDataObject);
    adopt(*m_mainServer);
}

// Later servers take over the current logging state here. The status line is emitted directly and
// so appears even while logging is off.
void EditorHub::adopt(LinkServer& server) {
    server.setLogging(m_logging);
    connect(&server, &LinkServer::sendLogs, this, &EditorHub::logMessage);
    emit logMessage(server.statusText(), LogChannel::General);
}

// A port held by one of our own projects counts as free, since a restart closes those servers
// before it opens the main one. Any other port is tested by listening on it for a moment.
bool EditorHub::isAvailable(int port) const {
    return std::ranges::count(m_projectServers, port, [](const auto& project) { return project->port(); }) > 0 ||
           LinkServer(port).isListening();
}

bool EditorHub::restartMainServer(int port) {
    if (!isServing() || port == m_port)
        return true;
    if (!isAvailable(port))
        return false;
    // The old server lives to the end of this method, because its connections still have to
    // receive the order to reconnect.
    const std::unique_ptr<LinkServer> oldServer = std::move(m_mainServer);
    // `acceptDataObject` works on `m_mainServer`, which is soon the new server, so messages to the
    // old one must no longer get there.
    disconnect(oldServer.get(), &LinkServer::messageReceived, this, nullptr);
    // This releases the project ports, one of which may be the new main port: with the main server
    // on 5000 and a project on 5001, a move to 5001 works only after this. The servers are gone
    // when `projectsRemoved` is emitted, so receivers must not use their old pointers.
    m_projectServers.clear();
    emit projectsRemoved();

    // The new port is open before anybody is sent there; an editor that found it closed would start a second hub.
    m_port = port;
    createMainServer();
    oldServer->sendToAll({peer::kHub, peer::kAll, Command::Reconnect});
    oldServer->waitUntilSent();
    return true;
}

void EditorHub::stopAllEditors() {
    if (!isServing())
        return;
    m_mainServer->sendToAll({peer::kHub, peer::kAll, Command::StopEditor});
    m_mainServer->waitUntilSent();
}

// Counts connections to the main port only, not those to the project servers.
bool EditorHub::hasClients() const {
    return isServing() && !m_mainServer->connections().empty();
}

void EditorHub::acceptDataObject(EditorClient* sender, const LinkMessage& message, const QByteArray& text) {
    m_mainServer->logReceived(text);
    // A message for anybody else is logged but not passed on; forwarding is the work of the
    // project servers.
    if (message.to != peer::kHub)
        return;
    if (message.command == Command::GetPort && message.hasParams())
        answerPortRequest(*sender, message);
    else if (message.command == Command::IsServerUp)
        m_mainServer->sendToAll({peer::kHub, peer::kHub, Command::ServerUp});
    else if (message.command == Command::IsConnectedServer)
        sender->send({peer::kHub, message.from, Command::IsConnectedServer});
}

void EditorHub::answerPortRequest(EditorClient& sender, const LinkMessage& request) {
    const QJsonObject params = request.params.toObject();
    // A token takes precedence over a path. Whichever was used returns as "path" in the answer.
    const QString key = params[params.contains("token") ? "token" : "path"].toString();
    ProjectServer* project = projectServerFor(key);
    // With no port left for a new project, the request stays unanswered.
    if (!project)
        return;
    project->setProjectName(params["name"].toString());
    sender.send({peer::kHub, request.from, Command::GetPort, QJsonObject{{"port", project->port()}, {"path", key}}});
}

ProjectServer* EditorHub::projectServerFor(const QString& key) {
    const QString wanted = comparablePlace(key);
    for (const auto& project : m_projectServers) {
        if (comparablePlace(project->projectKey()) == wanted)
            return project.get();
    }
    // Ports held by other programs are skipped. If the search starts at 5001 and that is taken,
    // the project gets 5002 and the next search starts at 5003; skipped ports are not tried again
    // until the main server is created anew.
    for (int port = m_nextProjectPort; port <= ServerOptions::kHighestPort; ++port) {
        auto project = std::make_unique<ProjectServer>(port, key, m_starter);
        if (!project->isListening())
            continue;
        m_nextProjectPort = port + 1;
        project->recallExport();
        adopt(*project);
        // The pointer stays valid when the owner moves into the vector and when the vector grows,
        // but only until a restart clears it.
        emit projectAdded(project.get());
        return m_projectServers.emplace_back(std::move(project)).get();
    }
    return nullptr;
}

void EditorHub::startLog() {
    setLogging(true);
}

void EditorHub::stopLog() {
    setLogging(false);
}

void EditorHub::setLogging(bool logging) {
    if (!isServing())
        return;
    constexpr int kMarks = 34;
    emit logMessage((logging ? "Log started" : "Log stopped") + QString(kMarks, '!'), LogChannel::General);
    // Remembered for project servers that are created later; `adopt` passes it on.
    m_logging = logging;
    m_mainServer->setLogging(logging);
    for (const auto& project : m_projectServers)
        project->setLogging(logging);
}

} // namespace tessarine::hub
