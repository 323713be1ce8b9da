/*
 * Links a program to its project over two connections, one to the hub and one to the port that the
 * hub names for the project. Control runs from startConnectToServer through a test message that
 * the hub must answer, a request for the project's port and a connection to it, to a Register
 * message whose answer releases the callers held in m_waiting. m_state tells how far the hub
 * connection has come, and decides whether a failure starts a hub, leads to another try or moves
 * on to another port.
 */
#include "common/link/HubConnection.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/environment/Programs.h"
#include "common/link/LinkLog.h"
#include "common/link/MessageChecks.h"

#include <QCoreApplication>
#include <QJsonObject>

namespace tessarine {

namespace {

constexpr int kReconnectMs = 1000;
constexpr int kConnectionTestMs = 1500;

} // namespace

HubConnection::HubConnection(const QString& peerId, ProcessStarter& starter, QString host, QObject* parent)
    : ProjectLink(peerId, parent), m_starter(starter), m_host(std::move(host)),
      m_trustsOnlyThisAccount(isLoopback(configuredHubHost())) {
    writeLog("EditorDataTransfer::EditorDataTransfer create");

    m_reconnectTimer.setSingleShot(true);
    m_reconnectTimer.callOnTimeout(this, [this] {
        // Another program may have moved everybody to a new port meanwhile.
        m_options = chosenOptions();
        // m_state stays as it is, so that onHubUnreachable judges a failure by what led to this
        // try: only Connecting starts a hub.
        m_hub.connectToHost(m_host, m_options.port);
    });
    m_connectionTestTimer.setSingleShot(true);
    m_connectionTestTimer.callOnTimeout(this, &HubConnection::onConnectionTestOver);

    connect(&m_hub, &EditorClient::connected, this, &HubConnection::onHubConnected);
    connect(&m_hub, &EditorClient::connectionFailed, this, &HubConnection::onHubUnreachable);
    connect(&m_hub, &EditorClient::messageReceived, this, &HubConnection::acceptHubMessage);
    connect(&m_hub, &EditorClient::disconnected, this, &HubConnection::onHubLost);

    connect(&m_project, &EditorClient::connected, this,
            [this] { send(peer::kHub, Command::Register, getAppNameSuffix()); });
    connect(&m_project, &EditorClient::connectionFailed, this, [this] {
        emit unavailable();
        answerWaiting(false);
    });
    // Nothing reconnects here; the next whenRegistered finds the socket closed and asks the hub
    // for a port again.
    connect(&m_project, &EditorClient::disconnected, this, [this] { m_registered = false; });
    connect(&m_project, &EditorClient::messageReceived, this, [this](const LinkMessage& message) {
        // A socket reads nothing while its own signal is being handled, and handlers may take minutes.
        const auto deliver = [this, message, generation = m_generation] {
            // closeProjectConnection raises m_generation, so a message still queued from an
            // earlier connection is dropped instead of being taken for one of the next.
            if (generation == m_generation)
                acceptProjectMessage(message);
        };
        QMetaObject::invokeMethod(this, deliver, Qt::QueuedConnection);
    });

    connect(this, &ProjectLink::unavailable, &m_access, &ProjectAccess::forgetReaders);

    QTimer::singleShot(0, this, &HubConnection::startConnectToServer);
}

HubConnection::~HubConnection() {
    // waitUntilSent may still read from the socket; with the signals cut, nothing reaches this
    // object during its destruction.
    m_hub.disconnect(this);
    m_project.disconnect(this);
    m_project.waitUntilSent();
}

// Leaves m_wasTurnedAway alone, because onHubLost relies on it to recognise a second loss on the
// same port.
void HubConnection::startConnectToServer() {
    closeProjectConnection();
    m_reconnectTimer.stop();
    m_connectionTestTimer.stop();
    m_options = chosenOptions();
    qCDebug(linkLog) << "ConnectToServer" << m_options.port;
    writeLog(QString("EditorDataTransfer::StartConnectToServer port %1").arg(m_options.port));
    m_state = State::Connecting;
    m_hub.connectToHost(m_host, m_options.port);
}

void HubConnection::onHubConnected() {
    if (m_state == State::Connecting)
        writeLog("EditorDataTransfer::StartConnectToServer connected");
    m_state = State::Testing;
    testConnection();
}

void HubConnection::testConnection() {
    // The counter serves both failed connects and unanswered tests. From zero, the first miss
    // makes it 1, which is when onConnectionTestOver reports the hub as busy.
    m_failedTries = 0;
    m_hub.send({peerId(), peer::kHub, Command::IsConnectedServer});
    m_connectionTestTimer.start(kConnectionTestMs);
}

void HubConnection::onHubUnreachable() {
    if (m_state == State::Connecting) {
        writeLog("EditorDataTransfer::StartConnectToServer not connected try to start server!");
        if (!startServer())
            return giveUp();
        // With an m_patience of 3, for example, the third, sixth and ninth failures answer the
        // waiting callers, so those that whenRegistered queues in between get an answer too.
        m_failedTries = 0;
        m_state = State::Retrying;
    } else if (m_state == State::Retrying && ++m_failedTries % m_patience == 0) {
        // The hub may have died as it started. The search goes on, but nobody should wait for it any longer.
        emit unavailable();
        answerWaiting(false);
    }
    // In WithoutLink neither branch applies: the tries go on quietly and start no hub.
    m_reconnectTimer.start(kReconnectMs);
}

bool HubConnection::startServer() {
    // It would read the stored port, which somebody else has.
    if (hasUnstoredPort())
        return false;
    writeLog("EditorDataTransfer::StartServer");
    ProcessCall call{
        programFolder() + '/' + programFileName(Program::EditorHub), {kHubInBackgroundOption}, programFolder()};
    // A child process does not inherit the -platform argument, so it is passed on.
    if (QCoreApplication::instance()->property("platformName") == "offscreen")
        call.arguments << QStringList{"-platform", "offscreen"};
    const bool started = m_starter.startDetached(call).ok();
    writeLog(started ? "EditorDataTransfer::StartServer started" : "EditorDataTransfer::StartServer not started");
    return started;
}

void HubConnection::onConnectionTestOver() {
    // Started before the read, because receivePending handles an answer on the spot and that stops
    // the timer. If it is inactive afterwards, this test is over; if not, the next round is
    // already running.
    m_connectionTestTimer.start(kConnectionTestMs);
    // The answer may be lying unread because this program was busy; that must not move everybody's port.
    m_hub.receivePending();
    if (!m_connectionTestTimer.isActive())
        return;
    // The question is not sent again; each expiry only counts a longer wait. With an m_patience of
    // 4, the hub is judged after 4 x 1500 ms = 6 s. A Confirmed hub that falls silent is only
    // reported as busy, and keeps its port.
    if (++m_failedTries % m_patience == 0 && m_state == State::Testing) {
        // Another hub beside one that is only busy would part the editors, and some could save during an export.
        if (!SignOfLife::processWith(peer::kHub, QString::number(m_options.port)))
            return tryNextPort();
        emit unavailable();
        answerWaiting(false);
    }
    if (m_failedTries == 1) {
        writeLog("EditorDataTransfer::ConnectionTest the server is busy");
        emit hubIsBusy(true);
    }
}

// During the test, a first loss tries the same port again and a second one moves on. A confirmed
// hub or a change of port clears m_wasTurnedAway.
void HubConnection::onHubLost() {
    m_connectionTestTimer.stop();
    emit hubIsBusy(false);
    // A hub that was just ending leaves its port free. One of another account turns everybody else away.
    if (m_state == State::Testing)
        return std::exchange(m_wasTurnedAway, true) ? tryNextPort() : startConnectToServer();
    if (m_state != State::Confirmed)
        return;
    closeProjectConnection();
    // This path does not emit `unavailable`, which would make m_access forget its readers. Callers
    // in m_waiting stay queued.
    if (m_access.isExporting()) {
        // The project stays locked, and only a hub can tell the end. One that was quit ends this program first.
        m_state = State::Connecting;
        return m_reconnectTimer.start(kReconnectMs);
    }
    // Waiting callers are worth a new hub: startConnectToServer sets Connecting, the state in
    // which a failed try starts one.
    const bool wanted = !m_waiting.empty();
    m_state = State::WithoutLink;
    emit unavailable();
    if (wanted)
        startConnectToServer();
    else
        m_reconnectTimer.start(kReconnectMs);
}

// Several editors may be turned away together. Only one that still reads the port it has just
// tried takes the fallback; the others follow the port now stored.
void HubConnection::tryNextPort() {
    emit hubIsBusy(false);
    m_wasTurnedAway = false;
    // Another program may have moved everybody already.
    if (chosenOptions().port == m_options.port) {
        const ServerOptions next = m_options.fallback();
        // This program may now read either port.
        if (!next.writeServerOptions())
            m_unstored.emplace(ServerOptions::readServerOptions().port, next);
    }
    startConnectToServer();
}

// An unstored choice holds only while the stored port is the one it was made against. With 5000
// stored and a fallback of 5001 that could not be written, chosenOptions gives 5001 until
// something other than 5000 is stored.
bool HubConnection::hasUnstoredPort() const {
    return m_unstored && m_unstored->first == ServerOptions::readServerOptions().port;
}

ServerOptions HubConnection::chosenOptions() const {
    return hasUnstoredPort() ? m_unstored->second : ServerOptions::readServerOptions();
}

void HubConnection::giveUp() {
    m_state = State::WithoutLink;
    closeProjectConnection();
    // State and timer are set before anyone is told, since a callback may call whenRegistered
    // again. That runs startConnectToServer, whose new state and stopped timer must not be undone
    // afterwards.
    m_reconnectTimer.start(kReconnectMs);
    emit unavailable();
    answerWaiting(false);
}

void HubConnection::whenRegistered(std::function<void(bool)> then) {
    // The hub's end may have gone unnoticed so far, and so may that it stands still.
    m_project.receivePending();
    if (m_connectionTestTimer.isActive() && m_failedTries > 0)
        emit hubIsBusy(true);
    else if (m_state == State::Confirmed)
        testConnection();
    // EditorClient reports a loss through the event loop, so m_registered can outlive the
    // connection and the socket is asked as well. `then` may run before this method returns;
    // without a project it gets false, as no port could be requested.
    const bool registered = m_registered && m_project.isConnected();
    if (registered || m_projectFolder.isEmpty())
        return then(registered);
    m_waiting.push_back(std::move(then));
    // In the other states a search or test is already under way and leads to requestProjectPort.
    if (m_state == State::WithoutLink) {
        startConnectToServer();
    } else if (m_state == State::Confirmed && !m_project.isConnected()) {
        // Sets m_projectPort back to 0, without which acceptHubMessage would ignore the new port.
        closeProjectConnection();
        requestProjectPort();
    }
}

void HubConnection::answerWaiting(bool registered) {
    // The list is emptied first, so a callback that queues itself again waits for the next answer
    // and does not change the list being walked.
    for (const auto& then : std::exchange(m_waiting, {}))
        then(registered);
}

bool HubConnection::isAddressee(const LinkMessage& message) const {
    return message.to == peerId() || message.to == peer::kAll ||
           (message.to == peer::kDebugger && peerId() == peer::kLevelComposer);
}

void HubConnection::acceptHubMessage(const LinkMessage& message) {
    // Whoever has the port may stop editors, or have them delete files.
    if (m_state == State::Testing && m_trustsOnlyThisAccount && !m_hub.isOfThisAccount())
        return tryNextPort();
    if (!isAddressee(message) || message.from != peer::kHub)
        return;
    switch (message.command) {
    case Command::GetPort:
        // The path rules out a late answer for an earlier project, and the zero port a second
        // answer that would cut the connection just begun.
        if (!m_projectFolder.isEmpty() && message.params["path"] == m_projectFolder && m_projectPort == 0) {
            m_projectPort = message.params["port"].toInt();
            m_project.connectToHost(m_host, m_projectPort);
        }
        break;
    case Command::StopEditor:
        QMetaObject::invokeMethod(this, &ProjectLink::stopRequest, Qt::QueuedConnection);
        break;
    case Command::Reconnect:
        startConnectToServer();
        break;
    case Command::IsConnectedServer:
        m_connectionTestTimer.stop();
        emit hubIsBusy(false);
        // In Confirmed the answer only ends a repeated test; the project connection is left as it
        // is.
        if (m_state == State::Testing) {
            m_state = State::Confirmed;
            m_wasTurnedAway = false;
            requestProjectPort();
        }
        break;
    default:
        break;
    }
}

void HubConnection::acceptProjectMessage(const LinkMessage& message) {
    if (!isAddressee(message))
        return;
    const bool fromHub = message.from == peer::kHub;
    if (fromHub && message.command == Command::Reconnect)
        return startConnectToServer();
    if (fromHub && message.command == Command::Register)
        m_registered = true;
    if (comesFromItsSender(message))
        m_access.accept(message);
    emit messageReceived(message);
    // Read after the signal, because a slot may have closed the project connection meanwhile.
    if (m_registered)
        answerWaiting(true);
}

void HubConnection::connectToNewProject(const QString& folder, const QString& name) {
    // Callers waiting for the previous project are dropped without an answer.
    m_waiting.clear();
    m_projectFolder = folder;
    m_projectName = name;
    m_atWork.emplace(peerId(), folder);
    m_access.forgetReaders();
    if (m_state == State::WithoutLink)
        return startConnectToServer();
    closeProjectConnection();
    requestProjectPort();
}

void HubConnection::requestProjectPort() {
    // A call that comes too early is not lost: the folder is kept, and the answer to the
    // connection test leads here again.
    if (m_state != State::Confirmed || m_projectFolder.isEmpty())
        return;
    writeLog(
        kFailureLogLevel,
        QString("EditorDataTransfer::connectToNewProject prPath %1 prName %2").arg(m_projectFolder, m_projectName));
    QJsonObject params{{"path", m_projectFolder}};
    if (!m_projectName.isEmpty())
        params.insert("name", m_projectName);
    m_hub.send({peerId(), peer::kHub, Command::GetPort, params});
}

void HubConnection::disconnectFromProject() {
    m_waiting.clear();
    // With no folder, a port that still arrives is ignored and whenRegistered answers false at
    // once.
    m_projectFolder.clear();
    m_atWork.reset();
    m_access.forgetReaders();
    closeProjectConnection();
}

void HubConnection::closeProjectConnection() {
    ++m_generation;
    // disconnectFromHost gives no signal, so the slot that clears this on a loss does not run.
    m_registered = false;
    m_projectPort = 0;
    m_project.disconnectFromHost();
}

bool HubConnection::sendMessage(const LinkMessage& message) {
    return m_project.send(message);
}

} // namespace tessarine
