/*
 * Checks the plugin's parts from within: server bytes become events through the line reader, the
 * event ring holds them, and the cabinet fills that ring with a server or alone. Events are
 * compared as text, a type number followed by its values. Events from a cabinet can arrive a
 * little later, so those checks poll for them. The offline cabinet gets a pause function that
 * shakes hands with the test, so a countdown needs no real seconds and halts at known points.
 */
#include "tests/support/cabinet/CabinetServer.h"

#include "plugin/cabinet/Cabinet.h"
#include "plugin/cabinet/ServerMessages.h"

#include <condition_variable>

namespace tessarine::plugin {
namespace {

using namespace test;
using namespace testing;

QStringList takeAll(EventRing& events) {
    QStringList all;
    while (!events.isEmpty())
        all << describe(events.takeNext());
    return all;
}

QString awaitEvent(Cabinet& cabinet) {
    return waitUntil([&] { return !cabinet.events().isEmpty(); }) ? describe(cabinet.events().takeNext()) : "nothing";
}

// GoogleTest allows one capture of stdout at a time, so an action must not call this again.
std::string printedBy(const std::function<void()>& action) {
    internal::CaptureStdout();
    action();
    return internal::GetCapturedStdout();
}

TEST(ServerMessages, BecomeTheSameEventsHoweverTheyAreCut) {
    // The zero byte needs the explicit length of 52, as the literal alone would end there; both
    // GameStart and GameStop around it give an event, so it ends a line. Numbers beyond int are
    // held at its limits, a name keeps 19 characters (a to s), 7y reads as 7 and 01 as 0. The
    // overlong last line is dropped with its tail, so GameStop gives nothing and the next line is
    // read as usual.
    const std::pair<std::string, QStringList> cases[] = {
        {"LoadMap 3 250 1 forest 500 a b c d e f g\n", {"4 3 250 1 forest 500 a b c d e f later"}},
        {"FirstPlay True\r\nLoadMap 3\n", {"4 3 0 0         first"}},
        {"FirstPlay True\nFirstPlay true\nLoadMap  x 7y 01 abcdefghijklmnopqrstuvwxyz\n",
         {"4 0 7 0 abcdefghijklmnopqrs        later"}},
        {std::string("GameStart 5\0GameStop\n  \nHardReset\rgamestart\nCashout\n", 52), {"5 0", "6 0", "7 0", "0 0"}},
        {"TimeRemaining 99999999999\nDesiredVolume -99999999999\nSelectedCharacter +4\n",
         {"1 2147483647", "2 -2147483648", "3 4"}},
        {"GameStart" + std::string(LineReader::kLongestLine, ' ') + "GameStop\nCashout\n", {"0 0"}}};
    for (const auto& [bytes, events] : cases) {
        // One pass adds the bytes whole, the other one at a time, which cuts the text at every
        // possible place.
        for (const std::size_t piece : {bytes.size(), std::size_t{1}}) {
            Round round;
            LineReader reader([&](std::string_view line) { onServerMessage(round, line); });
            for (std::size_t at = 0; at < bytes.size(); at += piece)
                reader.add(bytes.substr(at, piece));
            EXPECT_EQ(takeAll(round.events).join('|'), events.join('|'));
        }
    }
}

TEST(EventRing, KeepsTheFirstNineteenAndStaysEmptyWhenReadTooOften) {
    EventRing ring;
    const auto pushMany = [&] {
        // Values 1 to 19 fit, and the six from 20 to 25 are refused without displacing a stored
        // one.
        for (int value = 1; value <= 25; ++value)
            EXPECT_EQ(ring.pushEvent({.value = value}), value <= 19);
    };
    EXPECT_THAT(printedBy(pushMany), StartsWith("Event queue is full.Event"));
    // The reference has to outlast the next push: 26 must not land in the slot that was just read.
    const RVPEvent& first = ring.takeNext();
    EXPECT_TRUE(ring.pushEvent({.value = 26}));
    EXPECT_EQ(first.value, 1);
    // Left are 2 to 19 and then 26, so skipping seventeen shows the last two.
    EXPECT_THAT(takeAll(ring).mid(17), ElementsAre("0 19", "0 26"));
    ring.takeNext();
    EXPECT_TRUE(ring.isEmpty());
}

TEST(OnlineCabinet, GoesOnWithoutAServerAndConnectsAfreshAtTheNextStart) {
    auto server = std::make_unique<CabinetServer>();
    Cabinet cabinet(server->port());
    cabinet.initialize(false, nullptr);
    ASSERT_TRUE(server->accept());
    server->say("GameStart");
    EXPECT_EQ(awaitEvent(cabinet), "5 0") << "a line without an end";
    server->say("HardReset\n");
    // HardReset must be queued before the hang-up and is left unread, so that the empty ring after
    // the next initialize proves that old events are dropped.
    ASSERT_TRUE(waitUntil([&] { return !cabinet.events().isEmpty(); }));
    server->hangUp();
    // A send can still succeed just after the other end has closed, so the message is repeated
    // until one fails.
    EXPECT_TRUE(
        waitUntil([&] { return printedBy([&] { cabinet.endGame(); }).find("WSASend failed: ") != std::string::npos; }));

    cabinet.initialize(false, nullptr);
    EXPECT_TRUE(cabinet.events().isEmpty());
    ASSERT_TRUE(server->accept());
    cabinet.endGame();
    EXPECT_TRUE(cabinet.shutdown());
    EXPECT_EQ(server->hearAll(), "EndGame\n");

    server.reset();
    const auto playAlone = [&] {
        cabinet.initialize(false, nullptr);
        cabinet.endGame();
        EXPECT_FALSE(cabinet.shutdown());
    };
    EXPECT_THAT(printedBy(playAlone),
                MatchesRegex("Unable to connect to server.\nWSASend failed: .+\nshutdown failed: .+\n"));
}

TEST(TCPClient, KeepsWhatASlowServerHasNotReadAndGivesUpOnOneThatNeverReads) {
    CabinetServer server;
    TCPClient client(server.port(), [](std::string_view) {});
    ASSERT_TRUE(client.connect());
    // No event loop runs here, so the server reads nothing.
    const std::string block(100'000, 'x');
    int accepted = 0;
    // Ends at the first refusal. The bound of 1000 blocks, 100 MB, keeps a client that never
    // refuses from looping forever.
    while (client.send(block))
        ASSERT_LT(++accepted, 1000);
    EXPECT_GE(accepted, 10);
    EXPECT_FALSE(client.send("more"));
    EXPECT_FALSE(client.close());
}

/// A cabinet without a server, whose seconds pass when the test says so.
struct OfflineCabinet : Test {
    // Releases the countdown from its pause once for each second and collects the one event that
    // follows. A countdown must be running, or the wait for its pause never ends.
    QStringList nextSeconds(int count) {
        QStringList events;
        for (int second = 0; second < count; ++second) {
            {
                std::unique_lock lock(mutex);
                changed.wait(lock, [&] { return waiting; });
                waiting = false;
            }
            changed.notify_all();
            events << awaitEvent(cabinet);
        }
        return events;
    }
    /// The countdown has then done its step, and waits.
    void awaitPause() {
        std::unique_lock lock(mutex);
        changed.wait(lock, [&] { return waiting; });
    }

    // The cabinet's pause function uses these three members, so they stand before it: they are
    // built earlier and destroyed later than the cabinet.
    std::mutex mutex;
    std::condition_variable_any changed;
    bool waiting = false;
    Cabinet cabinet{0, [this](std::stop_token stop) {
                        std::unique_lock lock(mutex);
                        waiting = true;
                        changed.notify_all();
                        // Returns when the test lets a second pass or when the countdown is told
                        // to stop. Clearing the flag afterwards covers the stop, which would
                        // otherwise leave the next countdown looking paused before it is.
                        changed.wait(lock, stop, [&] { return !waiting; });
                        waiting = false;
                    }};
};

TEST_F(OfflineCabinet, PlaysThreeRoundsToACashout) {
    const QtTemporaryFolder folder;
    cabinet.initialize(true, qPrintable(folder.write("picks", " 4 th\r\n-77\r\n9\r\nforest\r\n500\r\n")));
    for (const int state : {RVP_STATE_WAITING, RVP_STATE_INFO, RVP_STATE_READY_TO_PLAY, RVP_STATE_PLAYING})
        cabinet.setState(state);
    cabinet.endGame();
    EXPECT_THAT(takeAll(cabinet.events()), ElementsAre("4 4 -77 1 forest 500 20 100 500 1000 2000 5000 first", "5 0"));

    cabinet.setState(RVP_STATE_PLAYING);
    EXPECT_EQ(awaitEvent(cabinet), "1 60");
    // Only at the pause is it certain that the following calls fall between two seconds.
    awaitPause();
    cabinet.setState(RVP_STATE_PLAYING);
    cabinet.addTime(10);
    cabinet.stopTime(2);
    // Ten more seconds make the next value 69 instead of 59, and the stop of two repeats it twice
    // before 68 follows. The extra Playing has not begun the count anew.
    EXPECT_THAT(nextSeconds(4), ElementsAre("1 69", "1 69", "1 69", "1 68"));
    cabinet.endGame();

    cabinet.setState(RVP_STATE_PLAYING);
    EXPECT_EQ(awaitEvent(cabinet), "1 60") << "at once, and with no end of the round before";
    // After 60 come the sixty values 59 to 0 and then the end of the round, 61 events; skipping 58
    // leaves the last three.
    EXPECT_THAT(nextSeconds(61).mid(58), ElementsAre("1 1", "1 0", "6 0"));
    cabinet.endGame();
    cabinet.setState(RVP_STATE_PLAYING);
    EXPECT_TRUE(cabinet.shutdown());
    EXPECT_THAT(takeAll(cabinet.events()), ElementsAre("0 0"));
}

TEST_F(OfflineCabinet, ItsSecondsDoNotOverflow) {
    cabinet.initialize(true, nullptr);
    cabinet.setState(RVP_STATE_PLAYING);
    cabinet.setState(RVP_STATE_PLAYING);
    EXPECT_EQ(awaitEvent(cabinet), "1 60");
    awaitPause();
    cabinet.addTime(INT_MAX);
    EXPECT_THAT(nextSeconds(1), ElementsAre("1 2147483647"));
}

TEST_F(OfflineCabinet, ABadPickValuesFileGivesAnEmptyMap) {
    const QtTemporaryFolder folder;
    for (const QString& path : {folder / "missing", folder.path(), folder.write("empty", ""),
                                folder.write("binary", QByteArray("\xFF\0\n\x01", 4))}) {
        // Good values are loaded first, so that any left over from them would show in the map.
        cabinet.initialize(true, qPrintable(folder.write("good", "1\n2\n3\na\nb\n")));
        cabinet.initialize(true, qPrintable(path));
        cabinet.setState(RVP_STATE_WAITING);
        EXPECT_EQ(awaitEvent(cabinet), "4 0 0 0   20 100 500 1000 2000 5000 first") << path;
    }
}

} // namespace
} // namespace tessarine::plugin
