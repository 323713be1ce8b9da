#pragma once

#include "common/environment/ProcessStarter.h"
#include "common/environment/Programs.h"
#include "editorhub/server/LinkServer.h"

#include <QDeadlineTimer>
#include <QTimer>

#include <map>

namespace tessarine::hub {

/// The server of one project: registers one program of each kind, routes their messages and starts editors.
class ProjectServer : public LinkServer {
    Q_OBJECT

public:
    ProjectServer(int port, QString projectKey, ProcessStarter& starter);

    /// The folder, or the token, by which the project was first asked for.
    [[nodiscard]] const QString& projectKey() const { return m_projectKey; }
    void setProjectName(const QString& name);
    /// Whether a program of that kind works on the project.
    [[nodiscard]] bool isRegistered(Program program) const { return connectionOf(program) != nullptr; }
    /// Locks the project for an export that another hub has lost.
    void recallExport();

signals:
    void projectNameChanged(const QString& name);
    void peerStateChanged(tessarine::Program program, bool running, const QString& buildSuffix);

private:
    struct Registration {
        EditorClient* connection = nullptr;
        QString buildSuffix;
    };
    struct Start {
        qint64 process = 0;
        /// A program that takes longer is not coming: it may be showing an error, or another project.
        QDeadlineTimer patience;
    };
    struct Missed {
        qint64 process = 0;
        QByteArrayList texts;
    };
    struct PendingMessage {
        QByteArray text;
        QString senderId;
    };

    void handleMessage(EditorClient* sender, const LinkMessage& message, const QByteArray& text);
    void forward(const EditorClient* sender, const LinkMessage& message, const QByteArray& text);
    void forwardToViewer(const LinkMessage& message, const QByteArray& text);
    bool deliverPendingViewerMessage();

    void registerPeer(EditorClient& sender, const LinkMessage& message);
    void unregister(Program program);
    void startEditor(EditorClient& sender, const LinkMessage& message);
    /// Waits for an editor that another hub has lost, which may have unsaved work and be too busy to come back at once.
    void awaitReturn(EditorClient& sender, const LinkMessage& message, Program program);
    /// Reports an editor that ends before it registers, as where the hub has no display to give it.
    void watchStart(const LinkMessage& request, Program program);
    void reportNotStarted(const LinkMessage& request, Program program, const QString& reason);
    void stopEditor(const LinkMessage& message);
    /// Whether the program runs, but has yet to register.
    [[nodiscard]] bool isStarting(Program program) const;
    /// Ends it for the editors when the Export program has ended without a word.
    void watchExport();
    void endAbandonedExport();
    /// Tells the one who asked for it, or else the first who is there.
    void reportLostExport();

    [[nodiscard]] EditorClient* connectionOf(Program program) const;
    /// The process of a program that works on the project, registered or not.
    [[nodiscard]] std::optional<qint64> processOf(Program program) const;
    /// Keeps the text for a program that is on its way back from another hub; false when it is not.
    bool keepFor(Program program, const QByteArray& text);
    /// With `reportMissing`, the sender is told when no such program is registered.
    void sendTo(Program program, const QByteArray& text, const QString& senderId, bool reportMissing);
    void sendTo(Program program, const LinkMessage& message);
    /// Writes to every connection but the Viewer's and Export's.
    void announceToEditors(Command command);

    QString m_projectKey;
    ProcessStarter& m_starter;
    std::map<Program, Registration> m_peers;
    std::map<Program, Start> m_starts;
    std::map<Program, Missed> m_missed;

    /// The Viewer polls: after its first message it gets only the newest one, when it next speaks.
    std::optional<PendingMessage> m_pendingViewerMessage;
    bool m_viewerMayReceive = true;

    /// Whether the editors are waiting, read-only, for the end of an export.
    bool m_exportUnderWay = false;
    std::optional<Program> m_exportAsker;
    QTimer m_exportWatch;
};

} // namespace tessarine::hub
