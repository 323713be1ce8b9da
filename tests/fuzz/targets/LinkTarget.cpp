/*
 * Checks the link protocol from raw bytes up to the project server. The bytes are framed in one go
 * and in small pieces, which must give the same frames; each frame that parses is written out,
 * parsed again and then sent to the hub as if a client had delivered it. At the end the clients
 * are reported as closed.
 */
#include "common/link/MessageFramer.h"
#include "editorhub/server/ProjectServer.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/qt/Fakes.h"
#include "tests/support/qt/QtTesting.h"

#include <QJsonObject>

#include <map>

namespace tessarine::fuzz {
namespace {

QByteArrayList framesOf(const QByteArray& bytes, int pieceSize) {
    MessageFramer framer;
    QByteArrayList frames;
    // An empty input gives a piece size of 0 in the first call, but then the loop is not entered,
    // so the zero step does no harm. Otherwise the size must be positive.
    for (int start = 0; start < bytes.size(); start += pieceSize) {
        framer.append(bytes.mid(start, pieceSize));
        // One piece can complete several frames or none, so the framer is emptied before more is
        // added.
        while (const std::optional<QByteArray> frame = framer.next())
            frames << *frame;
    }
    return frames;
}

} // namespace

void link(std::string_view input) {
    constexpr int kSmallPiece = 7;
    constexpr int kAnyFreePort = 0;
    const QByteArray bytes(input.data(), static_cast<int>(input.size()));
    const QByteArrayList frames = framesOf(bytes, bytes.size());
    EXPECT_EQ(framesOf(bytes, kSmallPiece), frames);

    // Without sockets, of which a fuzzer would use up the machine's ports.
    std::map<QString, EditorClient> senders;
    test::RecordingStarter starter;
    // Declared after the clients and the starter, so it is destroyed before them and they outlast
    // it.
    hub::ProjectServer hub(kAnyFreePort, "/games/Farm", starter);
    hub.setLogging(true);
    for (const QByteArray& frame : frames) {
        const std::optional<LinkMessage> message = LinkMessage::fromText(frame);
        if (!message)
            continue;
        const std::optional<LinkMessage> again = LinkMessage::fromText(message->toText());
        EXPECT_TRUE(again && again->command == message->command && again->answer == message->answer);
        std::ignore = idMapFromParams(message->params.toObject());
        // A sender's first message creates its client. The hub gets the address, which stays valid
        // as a std::map does not move its entries when others are added.
        emit hub.messageReceived(&senders[message->from], *message, frame);
    }
    for (auto& [name, sender] : senders)
        emit hub.connectionClosed(&sender);
}

} // namespace tessarine::fuzz
