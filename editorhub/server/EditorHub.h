#pragma once

#include "common/link/SignOfLife.h"
#include "editorhub/server/PortProbe.h"
#include "editorhub/server/ProjectServer.h"

#include <memory>
#include <optional>
#include <vector>

namespace tessarine::hub {

/// The hub itself: serves the main port, where editors find it, and gives each project a server of its own.
class EditorHub : public QObject {
    Q_OBJECT

public:
    explicit EditorHub(ProcessStarter& starter);

    /// Serves the port, unless the probe finds it taken.
    void start(int port);
    /// Moves to another port and tells the editors to follow. False when another program has that port: the hub then
    /// stays where it is. Does nothing while it is not serving.
    bool restartMainServer(int port);
    void stopAllEditors();

    void startLog();
    void stopLog();

    [[nodiscard]] bool isServing() const { return m_mainServer != nullptr; }
    [[nodiscard]] bool hasClients() const;

signals:
    void started();
    /// Another hub serves the port, so this one should end.
    void stopServer(const QString& message);
    /// Something that is no hub holds the port.
    void changePortMessage(const QString& message);
    void logMessage(const QString& message, tessarine::hub::LogChannel channel);
    void projectAdded(tessarine::hub::ProjectServer* project);
    void projectsRemoved();

private:
    void onProbed(PortProbe::Occupant occupant);
    /// Looks at the port once more, or moves to another one. False when there is none.
    bool tryAgain();
    [[nodiscard]] std::optional<int> otherPort() const;
    void createMainServer();
    [[nodiscard]] bool isAvailable(int port) const;
    void adopt(LinkServer& server);
    void acceptDataObject(EditorClient* sender, const LinkMessage& message, const QByteArray& text);
    void answerPortRequest(EditorClient& sender, const LinkMessage& request);
    ProjectServer* projectServerFor(const QString& key);
    void setLogging(bool logging);

    ProcessStarter& m_starter;
    PortProbe m_probe;
    bool m_probedTwice = false;
    int m_port = 0;
    std::optional<SignOfLife> m_serving;
    int m_nextProjectPort = 0;
    bool m_logging = false;
    std::unique_ptr<LinkServer> m_mainServer;
    std::vector<std::unique_ptr<ProjectServer>> m_projectServers;
};

} // namespace tessarine::hub
