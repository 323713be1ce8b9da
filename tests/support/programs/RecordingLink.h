#pragma once

#include "common/link/ProjectLink.h"

#include <algorithm>
#include <vector>

namespace tessarine::test {

/// A link without a hub: it keeps what is sent, and the test says what arrives.
struct RecordingLink : ProjectLink {
    using ProjectLink::ProjectLink;

    std::vector<LinkMessage> sent;
    QString folder;
    QString name;

    void connectToNewProject(const QString& newFolder, const QString& newName) override {
        folder = newFolder;
        name = newName;
    }
    void disconnectFromProject() override { folder.clear(); }
    [[nodiscard]] bool isRegistered() const override { return !folder.isEmpty(); }
    [[nodiscard]] int projectPort() const override { return isRegistered() ? 49153 : 0; }
    bool sendMessage(const LinkMessage& message) override {
        sent.push_back(message);
        return true;
    }

    void receive(const QString& from, Command command, const QJsonValue& params = QJsonValue::Undefined) {
        emit messageReceived({from, peerId(), command, params});
    }
    [[nodiscard]] bool hasSent(Command command) const {
        return std::ranges::count(sent, command, &LinkMessage::command) > 0;
    }
};

} // namespace tessarine::test
