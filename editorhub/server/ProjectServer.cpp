/*
 * Connects the programs that work on one project: it registers them, passes their messages on,
 * starts and stops them. `m_peers` holds who is registered, `m_starts` who was started and is
 * awaited, and `m_missed` what waits for a running program that has no connection at the moment.
 * Registering moves a program from awaited to present and hands over what it missed; a closed
 * connection takes it out again. An export makes the project read-only for the others, so its
 * process is watched and its end announced even when it dies without a word.
 */
#include "editorhub/server/ProjectServer.h"

#include "common/files/qt/QtFiles.h"
#include "common/link/SignOfLife.h"
#include "editorhub/server/Peers.h"
#include "editorhub/server/Trust.h"

namespace tessarine::hub {

namespace {

constexpr int kExportWatchMs = 250;
// How long an editor may run without registering and still count as starting. An export is not
// bound by it.
constexpr int kLongestStartMs = 10'000;
constexpr int kReturnWatchMs = 100;

LogChannel channelOf(const QString& senderId) {
    return senderId == peer::kViewer || senderId == peer::kDebugger ? LogChannel::Debugger : LogChannel::General;
}

/// What tells LevelComposer that another editor is not running.
std::optional<Command> stoppedCommandOf(Program program) {
    if (program == Program::AssetComposer)
        return Command::AssetComposerStopped;
    if (program == Program::TextComposer)
        return Command::TextComposerStopped;
    return std::nullopt;
}

// Nothing counts as no editor, so callers can pass the result of `programOfPeer` unchecked.
bool isEditor(std::optional<Program> program) {
    return program && program != Program::Viewer && program != Program::Export;
}

QByteArray undefinedCommandReport(const LinkMessage& message) {
    const QByteArray report = "Got undefined command.\n";
    return message.hasParams() ? report + "command number is :" + QByteArray::number(message.params.toInt()) : report;
}

} // namespace

ProjectServer::ProjectServer(int port, QString projectKey, ProcessStarter& starter)
    : LinkServer(port), m_projectKey(std::move(projectKey)), m_starter(starter) {
    connect(this, &LinkServer::messageReceived, this, &ProjectServer::handleMessage);
    connect(this, &LinkServer::connectionClosed, this, [this](const EditorClient* connection) {
        // Goes through a copy, because `unregister` erases from `m_peers`. A connection that never
        // registered matches nothing.
        for (const auto& [program, registration] : std::map(m_peers)) {
            if (registration.connection == connection)
                unregister(program);
        }
    });
    m_exportWatch.setInterval(kExportWatchMs);
    m_exportWatch.callOnTimeout(this, &ProjectServer::watchExport);
}

void ProjectServer::recallExport() {
    // Of one that was killed meanwhile, the editors have yet to hear.
    m_exportUnderWay =
        processOf(Program::Export) || SignOfLife::removeAbandoned(peerIdOf(Program::Export), m_projectKey);
    // A running export is watched until it registers or ends. For an abandoned one the watch waits
    // until somebody has registered who can be told.
    if (m_exportUnderWay)
        m_exportWatch.start();
}

void ProjectServer::setProjectName(const QString& name) {
    if (!name.isEmpty())
        emit projectNameChanged(name);
}

void ProjectServer::handleMessage(EditorClient* sender, const LinkMessage& message, const QByteArray& text) {
    logReceived(text, channelOf(message.from));
    if (message.to != peer::kHub)
        return forward(sender, message, text);

    switch (message.command) {
    case Command::Register:
        return registerPeer(*sender, message);
    case Command::StartEditor:
        return startEditor(*sender, message);
    case Command::StopEditor:
        return stopEditor(message);
    case Command::Ping:
        // A waiting message takes the place of the `Pong`, so the Viewer gets one or the other.
        if (message.from == peer::kViewer && !deliverPendingViewerMessage())
            sendTo(Program::Viewer, {peer::kHub, message.from, Command::Pong});
        return;
    case Command::UndefinedCommand:
        return log("from editor: \n %1 \n", undefinedCommandReport(message), LogChannel::General);
    default:
        return;
    }
}

void ProjectServer::forward(const EditorClient* sender, const LinkMessage& message, const QByteArray& text) {
    // Whether the sender is the export is judged by its connection, not by the id in the message,
    // which any sender can write.
    if (!trust::mayForward(message, sender == connectionOf(Program::Export)))
        return;

    if (message.to == peer::kAll) {
        if (message.from == peer::kExport && message.command == Command::EndExport) {
            // From here on, newcomers are no longer told to be read-only, and the export's closing
            // connection is not taken for a failure. Editors that run but are not connected get
            // the text when they register.
            m_exportUnderWay = false;
            for (const Program editor : {Program::LevelComposer, Program::AssetComposer, Program::TextComposer}) {
                if (!connectionOf(editor))
                    keepFor(editor, text);
            }
        }
        logSent(text);
        for (EditorClient* connection : connections())
            connection->writeData(text);
        return;
    }

    // The debugger has no connection of its own; its messages go to LevelComposer.
    const std::optional<Program> addressee =
        message.to == peer::kDebugger ? Program::LevelComposer : programOfPeer(message.to);
    if (addressee == Program::Viewer)
        return forwardToViewer(message, text);
    // What waits for the Viewer goes out before LevelComposer gets its message.
    if (addressee == Program::LevelComposer)
        deliverPendingViewerMessage();
    // An answer for a program that runs but is not connected is kept and no error is sent. If its
    // process is gone too, `sendTo` reports it missing; a message that is no answer is dropped
    // silently, unless it was for the export.
    const bool kept = addressee && message.answer && !connectionOf(*addressee) && keepFor(*addressee, text);
    if (addressee && !kept)
        sendTo(*addressee, text, message.from, message.answer || addressee == Program::Export);
}

// Only the newest message waits for the Viewer: a later one replaces it. The first after the
// Viewer has registered goes out at once.
void ProjectServer::forwardToViewer(const LinkMessage& message, const QByteArray& text) {
    if (connectionOf(Program::Viewer))
        m_pendingViewerMessage = {text, message.from};
    if (std::exchange(m_viewerMayReceive, false))
        sendTo(Program::Viewer, text, message.from, true);
}

bool ProjectServer::deliverPendingViewerMessage() {
    // Emptied as it is taken, so that the same message is not delivered by a second call.
    const std::optional<PendingMessage> pending = std::exchange(m_pendingViewerMessage, std::nullopt);
    if (pending)
        sendTo(Program::Viewer, pending->text, pending->senderId, true);
    return pending.has_value();
}

void ProjectServer::registerPeer(EditorClient& sender, const LinkMessage& message) {
    const std::optional<Program> program = programOfPeer(message.from);
    if (!program)
        return;
    const bool isViewer = program == Program::Viewer;
    // A program that reopens its project may be back before the end of its old connection has been noticed.
    if (EditorClient* old = connectionOf(*program); old && !old->isConnected())
        unregister(*program);
    // A live connection keeps its place. A second Viewer is ignored without an answer, any other
    // program is told that it failed.
    if (connectionOf(*program)) {
        if (!isViewer)
            sender.send({peer::kHub, message.from, Command::RegisterFailed, "Project is already opened!"});
        return;
    }

    // The read-only notice comes before the one about the Viewer, since the reply has room for
    // only one.
    LinkMessage reply{peer::kHub, message.from, Command::Register};
    if (m_exportUnderWay && program != Program::Export)
        reply.params = kReadOnlyNotice;
    else if (connectionOf(Program::Viewer))
        reply.params = kViewerStartedNotice;

    // Kept with the registration, so that programs started at this editor's request get the same
    // suffix.
    const QString buildSuffix = isViewer ? QString() : message.params.toString();
    // `sendTo` finds the connection through `m_peers`, so the entry must exist before the reply.
    // Removing the start ends `watchStart`.
    m_peers[*program] = {&sender, buildSuffix};
    m_starts.erase(*program);
    sendTo(*program, reply);
    // The entry is removed in any case, but its texts are delivered only while the process they
    // were kept for still runs. They follow the reply to the registration.
    if (const auto missed = m_missed.extract(*program); missed && m_starter.isRunning(missed.mapped().process)) {
        for (const QByteArray& text : missed.mapped().texts)
            sendTo(*program, text, peer::kHub, false);
    }
    if (isViewer) {
        m_viewerMayReceive = true;
        announceToEditors(Command::ViewerStarted);
    } else if (program == Program::Export) {
        // While the export is connected, its closing connection tells of its end, and no watch is
        // needed.
        m_exportWatch.stop();
        // Somebody may have started it by hand, or it has followed the hub to another port.
        if (!std::exchange(m_exportUnderWay, true))
            announceToEditors(Command::ReadMode);
    }
    emit peerStateChanged(*program, true, buildSuffix);
}

void ProjectServer::unregister(Program program) {
    // Erased first, so that the messages below treat the program as absent.
    m_peers.erase(program);
    if (const std::optional<Command> stopped = stoppedCommandOf(program)) {
        sendTo(Program::LevelComposer, {peer::kHub, peer::kAll, *stopped});
    } else if (program == Program::Viewer) {
        // The next message for the Viewer gets through to `sendTo`, which reports the absence.
        // That clears the flag, so further messages cause no more errors.
        m_viewerMayReceive = true;
        announceToEditors(Command::ViewerStopped);
    } else if (program == Program::Export && m_exportUnderWay) {
        // The connection closed without an `EndExport`. The process may still be running, for
        // example to reconnect, so the watch goes on; if it has ended, the direct call announces
        // that without waiting for the first tick.
        m_exportWatch.start();
        watchExport();
    }
    emit peerStateChanged(program, false, {});
}

void ProjectServer::startEditor(EditorClient& sender, const LinkMessage& message) {
    const std::optional<Program> program = programOfPeer(message.params["name"].toString());
    if (!program || program == Program::Viewer)
        return;
    if (connectionOf(*program)) {
        if (isEditor(program))
            sendTo(*program, {peer::kHub, peerIdOf(*program), Command::EditorOnTop});
        return;
    }
    // A repeated request must not start a second copy while the first is on its way.
    if (isStarting(*program))
        return;
    // The program has the project open but is not connected, as after a restart of the hub. It is
    // given time to register before anything is reported or started.
    if (const std::optional<qint64> process = processOf(*program)) {
        m_starts[*program] = {*process, QDeadlineTimer(kLongestStartMs)};
        return awaitReturn(sender, message, *program);
    }

    const std::optional<Program> asker = programOfPeer(message.from);
    const QString buildSuffix = isEditor(asker) && connectionOf(*asker) ? m_peers[*asker].buildSuffix : QString();
    const Result<ProcessCall> call =
        trust::permittedCall({*program, message.params, buildSuffix, sender.isOfThisAccount()});
    if (!call)
        return reportNotStarted(message, *program, reasonOf(call));
    if (program == Program::Export) {
        // The editors are told before the process exists, so that they are read-only by the time
        // it works. If the start fails, `endAbandonedExport` takes it back.
        m_exportUnderWay = true;
        m_exportAsker = asker;
        sendToAll({peer::kHub, peer::kAll, Command::ReadMode});
    }
    // A failed start of the export is not reported here: `watchExport` finds nothing starting and
    // announces both the end and the failure.
    if (const Result<qint64> process = m_starter.startDetached(*call))
        m_starts[*program] = {*process, QDeadlineTimer(kLongestStartMs)};
    else if (program != Program::Export)
        return reportNotStarted(message, *program, reasonOf(process));
    if (program == Program::Export) {
        m_exportWatch.start();
        watchExport();
    } else if (!call->arguments.value(0).isEmpty()) {
        // One that is given no project never registers here, and its user may close it at once.
        watchStart(message, *program);
    }
}

void ProjectServer::watchStart(const LinkMessage& request, Program program) {
    // It has registered, or takes too long to be awaited.
    const auto start = m_starts.find(program);
    // The entry is looked up anew at each turn, because registering removes it between two calls.
    if (start == m_starts.end() || start->second.patience.hasExpired())
        return;
    if (m_starter.isRunning(start->second.process)) {
        // The request is copied, as the original is gone by then. With the server as context, the
        // timer dies with it.
        QTimer::singleShot(kReturnWatchMs, this, [=, this] { watchStart(request, program); });
        return;
    }
    m_starts.erase(start);
    reportNotStarted(request, program, "it has ended before it had the project open");
}

void ProjectServer::awaitReturn(EditorClient& sender, const LinkMessage& message, Program program) {
    // The sender is the context of the timer, so the polling stops when its connection is deleted
    // and the reference is not used afterwards.
    if (isStarting(program))
        QTimer::singleShot(kReturnWatchMs, &sender, [=, this, &sender] { awaitReturn(sender, message, program); });
    else if (!connectionOf(program) && processOf(program))
        reportNotStarted(message, program, "it has this project open already, but does not answer");
    else
        startEditor(sender, message);
}

void ProjectServer::reportNotStarted(const LinkMessage& request, Program program, const QString& reason) {
    const QString report = QString("%1 is not started: %2.").arg(programName(program), reason);
    // Goes to all connections, addressed to whoever asked.
    sendToAll({peer::kHub, request.from, Command::ShowError, report});
}

bool ProjectServer::isStarting(Program program) const {
    // A running export counts even without an entry in `m_starts`, as when it was started by hand
    // or by an earlier hub.
    if (program == Program::Export && processOf(program))
        return true;
    const auto start = m_starts.find(program);
    // An editor started at 0 s that still has not registered at 10 s no longer counts, though it
    // runs; an export counts for as long as its process does.
    return start != m_starts.end() && m_starter.isRunning(start->second.process) &&
           (program == Program::Export || !start->second.patience.hasExpired());
}

void ProjectServer::watchExport() {
    // Somebody has to hear of it.
    if (isStarting(Program::Export) || m_peers.empty())
        return;
    m_exportWatch.stop();
    endAbandonedExport();
}

void ProjectServer::endAbandonedExport() {
    // Taking the flag makes this happen once for each export, however often the watch calls.
    if (!std::exchange(m_exportUnderWay, false))
        return;
    SignOfLife::removeAbandoned(peerIdOf(Program::Export), m_projectKey);
    // Sent in the export's name, so that the editors receive the same command as after a regular
    // end.
    sendToAll({peer::kExport, peer::kAll, Command::EndExport, ""});
    reportLostExport();
}

void ProjectServer::reportLostExport() {
    std::vector<Program> listeners{Program::LevelComposer, Program::AssetComposer, Program::TextComposer};
    // Whoever asked for the export comes first. Only the first connected program in the list is
    // told, so the user sees one message.
    if (const std::optional<Program> asker = std::exchange(m_exportAsker, std::nullopt))
        listeners.insert(listeners.begin(), *asker);
    const auto listener = std::ranges::find_if(listeners, [this](Program program) { return connectionOf(program); });
    if (listener != listeners.end())
        sendTo(*listener, {peer::kHub, peerIdOf(*listener), Command::ShowError,
                           "The export has failed: the Export program has ended before its work was done."});
}

void ProjectServer::stopEditor(const LinkMessage& message) {
    const std::optional<Program> program = programOfPeer(message.params.toString());
    if (!isEditor(program))
        return;
    // An editor that is not connected cannot be told to stop; LevelComposer hears instead that it
    // is stopped. For LevelComposer itself there is no such command, and nothing is sent.
    if (connectionOf(*program))
        sendTo(*program, {peer::kHub, peerIdOf(*program), Command::StopEditor});
    else if (const std::optional<Command> stopped = stoppedCommandOf(*program))
        sendTo(Program::LevelComposer, {peer::kHub, message.from, *stopped});
}

EditorClient* ProjectServer::connectionOf(Program program) const {
    const auto found = m_peers.find(program);
    return found == m_peers.end() ? nullptr : found->second.connection;
}

std::optional<qint64> ProjectServer::processOf(Program program) const {
    return SignOfLife::processWith(peerIdOf(program), m_projectKey);
}

bool ProjectServer::keepFor(Program program, const QByteArray& text) {
    const std::optional<qint64> process = processOf(program);
    if (!process)
        return false;
    Missed& missed = m_missed[program];
    // Texts belong to one process. If some were kept for process 100 and the program now runs as
    // 200, the old ones are dropped and only the new text stays.
    if (std::exchange(missed.process, *process) != *process)
        missed.texts.clear();
    missed.texts << text;
    return true;
}

void ProjectServer::sendTo(Program program, const QByteArray& text, const QString& senderId, bool reportMissing) {
    // Logged before the connection is looked up, so the log also shows messages that reached
    // nobody.
    logSent(text, program == Program::Viewer ? LogChannel::Debugger : channelOf(senderId));
    if (EditorClient* connection = connectionOf(program)) {
        connection->writeData(text);
    } else if (reportMissing) {
        const QString name = program == Program::Viewer ? "Viewer" : programName(program);
        // The error is addressed to the sender of the undelivered message but written to every
        // connection.
        sendToAll({peer::kHub, senderId, Command::ShowError, name + kAbsenceNotice});
    }
}

void ProjectServer::sendTo(Program program, const LinkMessage& message) {
    sendTo(program, message.toText(), peer::kHub, true);
}

void ProjectServer::announceToEditors(Command command) {
    const QByteArray text = LinkMessage{peer::kHub, peer::kAll, command}.toText();
    logSent(text);
    for (EditorClient* connection : connections()) {
        // Leaves out only the Viewer and the export, so connections that have not registered yet
        // are told as well.
        if (connection != connectionOf(Program::Viewer) && connection != connectionOf(Program::Export))
            connection->writeData(text);
    }
}

} // namespace tessarine::hub
