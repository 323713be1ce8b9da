/*
 * Starts the hub as a program of its own, asks it for a project's port and connects a sender and a
 * receiver there over TCP. Each round sends 100,000 numbered messages and ends when the receiver
 * has seen them all in order.
 */
#include "tests/support/programs/Installation.h"
#include "tests/support/programs/ScriptedPeer.h"

#include <QTcpSocket>
#include <benchmark/benchmark.h>

namespace tessarine::test {
namespace {

/// Messages from one peer to all others through the real hub; with the argument 1 a third peer never reads.
void hubRouting(benchmark::State& state) {
    constexpr int kMessages = 100'000;
    Installation installation;
    installation.start(Program::EditorHub);
    const int port = ScriptedPeer("LC").askPort(installation.hubPort(), "/games/Farm");
    QTcpSocket sender;
    QTcpSocket stalled;
    EditorClient receiver;
    sender.connectToHost("127.0.0.1", port);
    // What the hub sends to this peer is read and thrown away, so the sender does not become a
    // stalled peer itself.
    QObject::connect(&sender, &QTcpSocket::readyRead, [&] { sender.readAll(); });
    if (state.range(0) != 0) {
        // With room for a single byte that nobody takes out, the socket stops reading and the
        // hub's data for it piles up.
        stalled.setReadBufferSize(1);
        stalled.connectToHost("127.0.0.1", port);
    }
    receiver.connectToHost("127.0.0.1", port);
    if (!waitUntil([&] { return receiver.isConnected(); }))
        return state.SkipWithError("no hub");

    int inOrder = 0;
    // Only the expected number raises the count. If 6 arrives before 5, the count goes to 6 at
    // best and stays there, and the wait below fails.
    QObject::connect(&receiver, &EditorClient::messageReceived,
                     [&](const LinkMessage& message) { inOrder += message.params == inOrder; });
    for (auto _ : state) {
        inOrder = 0;
        for (int i = 0; i < kMessages; ++i)
            sender.write(LinkMessage{"LC", "All", Command::Debugger, i}.toText() + '\0');
        if (!waitUntil([&] { return inOrder == kMessages; }))
            return state.SkipWithError("messages were lost or out of order");
    }
    state.SetItemsProcessed(state.iterations() * kMessages);
}
BENCHMARK(hubRouting)
    ->ArgName("stalledPeer")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(2)
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tessarine::test
