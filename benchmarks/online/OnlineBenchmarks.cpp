/*
 * Measures how long the online widgets hold up a frame: filling tables from large answers, logging
 * events, applying a stored record, and waiting on a real network. Most benchmarks bring the rig
 * into the asking state with the clock stopped and time only the handling of the answer. Where a
 * table or a record is to be filled, the result is checked after the loop, so that a run that did
 * nothing fails and does not look fast.
 */
#include "tests/support/online/FakeFacebook.h"
#include "tests/support/online/OnlineRig.h"
#include "viewer/platform/network/CurlNetwork.h"
#include "viewer/social/common/JsonWriter.h"
#include "viewer/widgets/table/GTable.h"

#include <benchmark/benchmark.h>

#include <arpa/inet.h>
#include <unistd.h>

namespace tessarine::test {
namespace {

using viewer::formatText;
using viewer::social::JsonWriter;

// The leaderboard of object 1 and the friends of object 2 both end up in table 4, so expectRows
// can serve both. The appID 77 has to match the application id in the scores that friendRows
// writes.
constexpr const char* kScene = R"(
    <obj type="cloud" id="1" app="A" key="K" cloud_major="level" level="world" always="1" table="4" lbtemplate="5"/>
    <obj type="esocial" id="2" facebook="3" friends="4" esocialfrienditem="6"/>
    <obj type="facebook" id="3" appID="77"><user_permissions user_friends="granted"/></obj>
    <obj type="table" id="4" w="800" h="600" rows="10000" rShw="10"/>
    <obj type="leaderboardsitem" id="5"/><obj type="esocialfrienditem" id="6" esocial="2"/>)";

void start(OnlineRig& rig) {
    rig.log.on = false;
    rig.load(kScene);
    rig.options().setPlayerStr("ParseUserID", "me");
}

void expectRows(benchmark::State& state, OnlineRig& rig) {
    if (std::ssize(rig.object<viewer::GTable>(4).grid().cells()) != state.range(0))
        state.SkipWithError("the table is not filled");
}

/// From the answer to the frame that shows it. The goal is 300 ms.
void leaderboardRows(benchmark::State& state) {
    JsonWriter answer;
    answer.array("result");
    for (int row = 0; row < state.range(0); ++row) {
        const std::string id = std::to_string(row);
        // The factor scatters the scores, so the rows do not arrive sorted: rows 0, 1 and 2 score
        // 0, 2919 and 838. With 10,000 rows each score occurs twice, so there are ties as well.
        answer.object().number("score", row * 7919 % 5000).number("place", row).object("user").text("objectId", id);
        answer.text("name", "Player " + id)
            .text("picture", "https://pictures/" + id)
            .text("data", R"(<public colWishList="1, 2"/>)");
        answer.array("usid").item("fb_" + id).end().end().end();
    }
    OnlineRig rig;
    start(rig);
    for (auto _ : state) {
        state.PauseTiming();
        // Each round has to ask again, as an answer needs a request that is waiting for it.
        rig.object(1).state("parse_leaderboards");
        state.ResumeTiming();
        rig.answer("leader", answer.str());
    }
    expectRows(state, rig);
}
BENCHMARK(leaderboardRows)->Arg(10'000)->Unit(benchmark::kMillisecond);

/// With 1,000 invitation records, none of which is due. The goal is 200 ms.
void friendRows(benchmark::State& state) {
    JsonWriter answer;
    answer.array("data");
    for (int row = 0; row < state.range(0); ++row) {
        const std::string id = std::to_string(row);
        answer.object().text("id", id).text("name", "Friend " + id).literal("installed", "true");
        answer.object("picture").object("data").text("url", "https://pictures/" + id).end().end();
        answer.object("scores").array("data").object().number("score", row).object("application").text("id", "77");
        // Closes, from the inside out, the application, the score entry, the data array, the
        // scores and the friend.
        answer.end().end().end().end().end();
    }
    OnlineRig rig;
    auto& facebook = rig.add<FakeFacebook>();
    facebook.loggedIn = true;
    facebook.answers["GET me/friends"] = answer.str();
    start(rig);
    constexpr int kRecords = 1000;
    rig.options().setPlayerInt("esocial2.max_invite", kRecords);
    // The ids other0 to other999 match none of the friends, whose ids are plain numbers.
    for (int record = 0; record < kRecords; ++record)
        rig.options().setPlayerStr(formatText("esocial2.invite%d.id", record), formatText("other%d", record));
    for (auto _ : state) {
        state.PauseTiming();
        // The logout makes the next request start afresh. Login and permission are set again after
        // it and before the friends are asked for; the timed step then handles the answer.
        rig.object(2).state("logout");
        facebook.loggedIn = true;
        rig.object(3).setParam("user_permissions.user_friends", "granted");
        rig.object(3).state("get_friends");
        state.ResumeTiming();
        rig.step();
    }
    expectRows(state, rig);
}
BENCHMARK(friendRows)->Arg(5000)->Unit(benchmark::kMillisecond);

/// With the one write of the store that follows. The goal is 100 ms.
void statisticsEvents(benchmark::State& state) {
    std::optional<OnlineRig> rig;
    for (auto _ : state) {
        state.PauseTiming();
        // A new rig for each round, so that no events of the previous round are left in it.
        // Building it is not timed.
        rig.emplace().media.config.set("Statistics", "Url", "https://stats/");
        start(*rig);
        state.ResumeTiming();
        for (int event = 0; event < state.range(0); ++event)
            rig->engine().logEvent("hint_used", {{"level", "12"}}, viewer::EventTargets::Statistics);
        rig->step();
    }
}
BENCHMARK(statisticsEvents)->Arg(10'000)->Unit(benchmark::kMillisecond);

/// A record of 2 MiB, with so many attributes on each element. The goal is 200 ms.
void cloudRecord(benchmark::State& state) {
    constexpr int kAttributes = 100'000;
    std::string record = R"(<options level="9">)";
    // An attribute with its leading space takes 21 bytes, so 100,000 make about 2 MiB. The
    // argument 10 gives 10,000 elements of ten attributes, and 100,000 gives a single element with
    // all of them. The argument has to divide 100,000, or the last element would stay open. The
    // names are all different, since XML forbids repeating one within an element.
    for (int i = 0; i < kAttributes; ++i) {
        const std::int64_t place = i % state.range(0);
        record += formatText(R"(%s value%06d="%06d"%s)", place == 0 ? "<e" : "", i, i,
                             place + 1 == state.range(0) ? "/>" : "");
    }
    const std::string answer = JsonWriter().array("result").object().text("data", record + "</options>").str();
    std::optional<OnlineRig> rig;
    for (auto _ : state) {
        state.PauseTiming();
        start(rig.emplace());
        rig->object(1).state("parse_load");
        state.ResumeTiming();
        rig->answer("load", answer);
    }
    if (rig->options().getInt("level") != 9)
        state.SkipWithError("the record was not applied");
}
BENCHMARK(cloudRecord)->Arg(10)->Arg(100'000)->Unit(benchmark::kMillisecond);

/// Takes connections on loopback and never reads them.
class DeafServer {
public:
    // The port is left at zero, so the system picks a free one and getsockname reads it back. No
    // connection is ever accepted by the program: the kernel completes the handshake for those in
    // the queue, so a client connects and then waits. If a call fails, the url stays empty.
    DeafServer() {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        auto* general = reinterpret_cast<sockaddr*>(&address);
        if (bind(m_socket, general, size) == 0 && listen(m_socket, SOMAXCONN) == 0 &&
            getsockname(m_socket, general, &size) == 0)
            url = formatText("http://127.0.0.1:%d/1/", ntohs(address.sin_port));
    }
    ~DeafServer() { close(m_socket); }

    std::string url;

private:
    // Initialised before the constructor's body runs, which already binds it.
    int m_socket = socket(AF_INET, SOCK_STREAM, 0);
};

// Counts the calling thread alone, so work on other threads does not show here.
double threadMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/// Frames on the real network, of which every hundredth posts anew: to no server (0), to one that never answers (1) and
/// to a name that cannot be resolved (2). The longest is to be within 2 ms of the longest without a server.
void framesWhileWaiting(benchmark::State& state) {
    using namespace std::chrono;
    // Makes curl ignore any proxy set in the environment, which would otherwise stand between it
    // and the loopback server.
    setenv("no_proxy", "*", 1);
    const DeafServer server;
    // A label of this length is refused before any name server is asked.
    const std::string urls[] = {"", server.url, "http://" + std::string(70, 'x') + ".invalid/1/"};
    // Declared before the rig, whose engine keeps a lambda that refers to it, so it is destroyed
    // after the rig.
    viewer::CurlNetwork network;
    OnlineRig rig;
    rig.engine().createHttp = [&] { return network.createHttp(); };
    rig.media.config.set("Cloud", "url", urls[state.range(0)]);
    start(rig);
    double longestCpu = 0;
    duration<double, std::milli> longest{};
    for (int frame = 0; [[maybe_unused]] auto _ : state) {
        const double cpu = threadMilliseconds();
        const auto begun = steady_clock::now();
        // Frames 0, 100, 200, 300 and 400 post, five times in 500 frames. Going idle first leaves
        // the previous request behind, so that the load posts a new one.
        if (frame++ % 100 == 0) {
            rig.object(1).state("parse_idle");
            rig.object(1).state("parse_load");
        }
        network.deliver();
        rig.step();
        // The real time includes any blocking and the CPU time does not, so a large gap between
        // the two maxima points to a frame that waited.
        longest = std::max<decltype(longest)>(longest, steady_clock::now() - begun);
        longestCpu = std::max(longestCpu, threadMilliseconds() - cpu);
        // Gives the network time to make progress between frames. It lies outside both maxima, but
        // it does count in the time that the library itself reports.
        std::this_thread::sleep_for(1ms);
    }
    state.counters["longest_ms"] = longest.count();
    state.counters["longest_cpu_ms"] = longestCpu;
}
BENCHMARK(framesWhileWaiting)->DenseRange(0, 2)->Iterations(500)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace tessarine::test
