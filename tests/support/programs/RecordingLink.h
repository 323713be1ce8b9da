/*
 * Stands in for a project link in tests: outgoing messages are stored in `sent`, and `receive`
 * emits incoming ones as if they came from a peer. Being registered means no more than having a
 * folder. Questions about unsaved work are answered from `workOf`, which a test fills beforehand.
 */
#pragma once

#include "common/environment/Programs.h"
#include "common/link/ProjectLink.h"

#include <QTimer>

#include <algorithm>
#include <map>
#include <vector>

namespace tessarine::test {

/// A link without a hub: it keeps what is sent, and the test says what arrives.
struct RecordingLink : ProjectLink {
    using ProjectLink::ProjectLink;

    std::vector<LinkMessage> sent;
    QString folder;
    QString name;
    /// Whether an editor that is there has unsaved work, which it saves when told to. Nothing stands for no answer.
    std::map<QString, std::optional<bool>> workOf;

    void connectToNewProject(const QString& newFolder, const QString& newName) override {
        folder = newFolder;
        name = newName;
    }
    void disconnectFromProject() override { folder.clear(); }
    [[nodiscard]] bool isRegistered() const override { return !folder.isEmpty(); }
    [[nodiscard]] int projectPort() const override { return isRegistered() ? 49153 : 0; }
    bool sendMessage(const LinkMessage& message) override {
        sent.push_back(message);
        // The answer waits for the event loop, so it arrives after `sendMessage` has returned and
        // a test has to let events run.
        if (message.command == Command::UnsavedWork && message.answer)
            QTimer::singleShot(0, this, [this, message] { answerForEditor(message); });
        return true;
    }

    void receive(const QString& from, Command command, const QJsonValue& params = QJsonValue::Undefined) {
        emit messageReceived({from, peerId(), command, params});
    }
    [[nodiscard]] bool hasSent(Command command) const {
        return std::ranges::count(sent, command, &LinkMessage::command) > 0;
    }

private:
    void answerForEditor(const LinkMessage& message) {
        const auto editor = workOf.find(message.to);
        // An editor missing from the map counts as not running, and the hub's error notice is sent
        // in its place.
        if (editor == workOf.end()) {
            const Program program = message.to == peer::kTextComposer ? Program::TextComposer : Program::AssetComposer;
            return receive(peer::kHub, Command::ShowError, programName(program) + kAbsenceNotice);
        }
        std::optional<bool>& unsaved = editor->second;
        // True in the message tells the editor to save, so unsaved work becomes false before the
        // answer goes out. An entry without a value stays silent.
        if (message.params.toBool() && unsaved)
            unsaved = false;
        if (unsaved)
            receive(message.to, Command::UnsavedWork, *unsaved);
    }
};

} // namespace tessarine::test
