#pragma once

#include "common/environment/ProcessStarter.h"
#include "common/link/EditorClient.h"
#include "common/link/ProjectAccess.h"
#include "common/link/ProjectLink.h"
#include "common/link/ServerOptions.h"
#include "common/link/SignOfLife.h"

#include <QTimer>

#include <vector>

namespace tessarine {

/// For a hub that the user did not start: it keeps its window out of the way, and when it has no screen to be quit
/// from, it ends with its last client.
inline constexpr char kHubInBackgroundOption[] = "--background";

/// The real link: finds or starts the hub, proves that it is one, asks for the project's port and registers there.
class HubConnection : public ProjectLink {
    Q_OBJECT

public:
    /// Begins to look for the hub once the event loop runs.
    HubConnection(const QString& peerId, ProcessStarter& starter, QString host = configuredHubHost(),
                  QObject* parent = nullptr);
    /// Lets the last messages leave.
    ~HubConnection() override;

    void connectToNewProject(const QString& folder, const QString& name) override;
    void disconnectFromProject() override;
    [[nodiscard]] bool isRegistered() const override { return m_registered; }
    void whenRegistered(std::function<void(bool registered)> then) override;
    [[nodiscard]] int projectPort() const override { return m_projectPort; }
    bool sendMessage(const LinkMessage& message) override;

    /// After so many tries, about one a second, a hub that does not come up, or does not answer, counts as
    /// `unavailable`, and a silent program that is no hub is left its port.
    void setPatience(int tries) { m_patience = tries; }

private:
    /// Without a link it joins a hub that somebody else starts. It starts one only for the next project or when another
    /// program is wanted, since the user may have closed the last one; and for the end of an export.
    enum class State { Connecting, Retrying, Testing, Confirmed, WithoutLink };

    void startConnectToServer();
    void onHubConnected();
    void onHubUnreachable();
    bool startServer();
    void onHubLost();
    /// Asks the hub for a sign of life.
    void testConnection();
    void onConnectionTestOver();
    /// Leaves the port to whoever has it.
    void tryNextPort();
    /// Whether `m_unstored` still holds: nobody has stored another port since.
    [[nodiscard]] bool hasUnstoredPort() const;
    [[nodiscard]] ServerOptions chosenOptions() const;
    void giveUp();
    void answerWaiting(bool registered);

    void acceptHubMessage(const LinkMessage& message);
    void acceptProjectMessage(const LinkMessage& message);
    void requestProjectPort();
    void closeProjectConnection();
    [[nodiscard]] bool isAddressee(const LinkMessage& message) const;

    ProcessStarter& m_starter;
    QString m_host;
    ServerOptions m_options;
    /// The port that was read when another could not be stored, and that other one, which this program uses.
    std::optional<std::pair<int, ServerOptions>> m_unstored;
    State m_state = State::Connecting;
    /// Not while the studio has opened its hub to others.
    bool m_trustsOnlyThisAccount;
    int m_patience = 30;
    int m_failedTries = 0;
    bool m_wasTurnedAway = false;
    EditorClient m_hub;
    EditorClient m_project;
    QTimer m_reconnectTimer;
    QTimer m_connectionTestTimer;

    QString m_projectFolder;
    QString m_projectName;
    std::optional<SignOfLife> m_atWork;
    ProjectAccess m_access;
    int m_projectPort = 0;
    bool m_registered = false;
    std::vector<std::function<void(bool)>> m_waiting;
    /// Counts project connections, so that a message of an earlier one is not delivered late.
    int m_generation = 0;
};

} // namespace tessarine
