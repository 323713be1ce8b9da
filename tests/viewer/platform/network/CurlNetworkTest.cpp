/*
 * Checks CurlNetwork against a small local server: what it sends, which answers count, which
 * redirects it follows and which certificates it accepts. Requests run in the background, and
 * their outcome reaches a handler only inside deliver(). Caller is such a handler and keeps a list
 * of outcomes; its await() calls deliver() until a new one arrives. The server's own record tells
 * whether a request went out at all.
 */
#include "viewer/platform/network/CurlNetwork.h"
#include "tests/support/server/StandInServer.h"

#include <QProcess>

namespace tessarine::viewer {
namespace {

using namespace test;
using Fault = StandInServer::Fault;

/// A client that writes down what it hears: "<status> <body>" or "error".
struct Caller final : IGHTTPHandler {
    explicit Caller(CurlNetwork& network) : network(network) { client->setHandler(this); }

    void OnError() override { hear("error"); }
    void OnComplete(IGHTTP& answered) override {
        hear(std::to_string(answered.status()) + ' ' + std::string(answered.getData()));
    }
    void hear(std::string outcome) {
        heard.push_back(std::move(outcome));
        // Emptied before the call, so that the function can set a new one for the next outcome and
        // does not run twice.
        if (const auto next = std::exchange(then, nullptr))
            next();
    }

    void start(const QString& url, std::optional<std::string> body = {}, float timeout = IGHTTP::kTimeoutSeconds) {
        client->open(url.toStdString(), timeout);
        body ? client->post(*body, {{"X-Key", "secret"}}) : client->send();
    }
    std::string await() {
        const std::size_t before = heard.size();
        // Delivers first and then looks; if no outcome comes before the deadline, the result is
        // "nothing".
        return waitUntil([&] { return network.deliver(), heard.size() > before; }) ? heard.back() : "nothing";
    }
    std::string fetch(const QString& url, std::optional<std::string> body = {}) { return start(url, body), await(); }

    // Declared before client, whose initializer uses it.
    CurlNetwork& network;
    std::unique_ptr<IGHTTP> client = network.createHttp();
    std::vector<std::string> heard;
    std::function<void()> then;
};

class Network : public testing::Test {
protected:
    Network() {
        // Keeps libcurl from sending these requests through a proxy named in the environment.
        qputenv("no_proxy", "*");
        server.serve("/hello", {"hi"});
    }

    // The order matters at the end: the caller goes first, then the network, then the server.
    StandInServer server;
    CurlNetwork network;
    Caller caller{network};
};

TEST_F(Network, APostCarriesItsBytesAndHeadersAndIsHeardOnlyOnDelivery) {
    // A C string would end at the first zero byte, so the length has to travel with the body.
    const std::string body = std::string(2'000'000, '\0') + "end";
    caller.start(server.url("/hello"), body);
    ASSERT_TRUE(server.awaitRequests("/hello", 1));
    // The server has the request, but without deliver() nothing may be heard.
    EXPECT_THAT(caller.heard, testing::IsEmpty());
    EXPECT_EQ(caller.await(), "200 hi");
    const HttpRequest request = server.requests().first();
    EXPECT_EQ(request.method, "POST");
    EXPECT_TRUE(request.body.toStdString() == body);
    EXPECT_EQ(request.headers["x-key"], "secret");
}

TEST_F(Network, EveryWholeAnswerCompletesAndAnyOtherFails) {
    for (const auto& [fault, outcome] : {std::pair{Fault::Error500, "500 Internal error"},
                                         {Fault::CutShort, "error"},
                                         {Fault::TooLong, "error"},
                                         {Fault::Down, "error"},
                                         {Fault::None, "200 hi"}}) {
        // One client meets these in turn, and the last, None, shows that it still works after the
        // failures.
        server.fault = fault;
        EXPECT_EQ(caller.fetch(server.url("/hello")), outcome) << static_cast<int>(fault);
    }
    server.fault = Fault::Late;
    caller.start(server.url("/hello"), {}, 0.05F);
    EXPECT_EQ(caller.await(), "error");
}

TEST_F(Network, OnlyWebAddressesAreFetched) {
    const QtTemporaryFolder folder;
    const QString file = "file://" + folder.write("secret.txt", "secret");
    server.serve("/leak", {{}, 302, file.toUtf8()});
    for (const QString& url :
         {file, server.url("/hello").mid(7), QString("/hello"), server.url("/hello\r\nX: y"), QString()})
        EXPECT_EQ(caller.fetch(url), "error") << url;
    EXPECT_EQ(server.connections(), 0);
    EXPECT_EQ(caller.fetch(server.url("/leak")), "error");
}

TEST_F(Network, AGetFollowsFiveRedirectsAndAPostNone) {
    server.serve("/hop", [](const HttpRequest& request) {
        // The number follows the four characters of "/hop": /hop5 leads through 4, 3, 2 and 1 to
        // /hello, which is five redirects, and /hop6 would need six.
        const int left = request.path.mid(4).toInt() - 1;
        return HttpAnswer{"moved", 307, left > 0 ? "/hop" + QByteArray::number(left) : QByteArray("/hello")};
    });
    EXPECT_EQ(caller.fetch(server.url("/hop1"), "key"), "307 moved");
    EXPECT_EQ(caller.fetch(server.url("/hop6")), "error");
    EXPECT_THAT(server.requests("/hello"), testing::IsEmpty());
    EXPECT_EQ(caller.fetch(server.url("/hop5")), "200 hi");
}

TEST_F(Network, OpeningAbandonsARequestAlsoFromInsideAHandler) {
    server.serve("/second", {"two"});
    server.fault = Fault::Late;
    caller.start(server.url("/hello"));
    ASSERT_TRUE(server.awaitRequests("/hello", 1));
    server.fault = Fault::None;
    // The answer to the first request is released now, but opening /second drops it.
    server.answerLate();
    caller.then = [&] {
        caller.start(server.url("/missing"));
        caller.start(server.url("/hello"));
        // At the next outcome the handler deletes the very client that is calling it.
        caller.then = [&] { caller.client.reset(); };
    };
    EXPECT_EQ(caller.fetch(server.url("/second")), "200 two");
    EXPECT_EQ(caller.await(), "200 hi");
    EXPECT_THAT(caller.heard, testing::SizeIs(2));
}

TEST_F(Network, ThePostOfADeletedClientGoesOutAndIsNotHeard) {
    Caller deleted(network);
    deleted.start(server.url("/hello"), "bye");
    deleted.client.reset();
    ASSERT_TRUE(server.awaitRequests("/hello", 1));
    // This fetch calls deliver(), which would also bring an answer for the deleted client.
    EXPECT_EQ(caller.fetch(server.url("/hello")), "200 hi");
    EXPECT_THAT(deleted.heard, testing::IsEmpty());
}

TEST_F(Network, APostGoesOutAtExitWhichDoesNotWaitForTheAnswerForEver) {
    // Loading the library is no part of what this waits for.
    ASSERT_EQ(caller.fetch(server.url("/hello")), "200 hi");
    {
        CurlNetwork ending;
        // The temporary Caller is gone at the end of this statement and the network at the end of
        // the block, yet the request has to arrive.
        Caller(ending).start(server.url("/last"), "bye");
    }
    ASSERT_TRUE(server.awaitRequests("/last", 1));
    EXPECT_EQ(server.requests("/last").first().body, "bye");
}

TEST_F(Network, BackgroundWorkRunsOnAnotherThread) {
    std::thread::id worker;
    bool done = false;
    network.runInBackground([&] { worker = std::this_thread::get_id(); }, [&] { done = true; });
    // Waits until there is something to deliver but does not deliver it: the second function runs
    // inside deliver().
    EXPECT_TRUE(network.await(std::chrono::steady_clock::now() + std::chrono::milliseconds(kDeadlineMs)));
    EXPECT_FALSE(done);
    network.deliver();
    EXPECT_TRUE(done);
    EXPECT_FALSE(network.await(std::chrono::steady_clock::now()));
    EXPECT_NE(worker, std::this_thread::get_id());
}

TEST_F(Network, ACertificateNeedsItsAuthorityAndItsHostAndNeverLeadsToHttp) {
    const QtTemporaryFolder folder;
    QProcess openssl;
    openssl.start("openssl",
                  {"req", "-x509", "-newkey", "rsa:2048", "-nodes", "-days", "2", "-subj", "/CN=stand-in", "-addext",
                   "subjectAltName=IP:127.0.0.1", "-keyout", folder / "key.pem", "-out", folder / "certificate.pem"});
    ASSERT_TRUE(openssl.waitForFinished(kDeadlineMs) && openssl.exitCode() == 0);
    StandInServer secure;
    secure.useTls(folder / "certificate.pem", folder / "key.pem");
    secure.serve("/hello", {"safe"});
    secure.serve("/down", {{}, 302, server.url("/hello").toUtf8()});
    server.serve("/up", {{}, 302, secure.url("/down").toUtf8()});
    EXPECT_EQ(caller.fetch(secure.url("/hello")), "error");

    CurlNetwork trusting((folder / "certificate.pem").toStdString());
    Caller trustful(trusting);
    EXPECT_EQ(trustful.fetch(secure.url("/hello").replace("127.0.0.1", "localhost")), "error");
    EXPECT_THAT(secure.requests(), testing::IsEmpty());
    EXPECT_EQ(trustful.fetch(secure.url("/hello")), "200 safe");
    // Plain http may lead up to /down on https, but not from there back to http: /down is asked
    // for once and /hello not at all.
    EXPECT_EQ(trustful.fetch(server.url("/up")), "error");
    EXPECT_THAT(secure.requests("/down"), testing::SizeIs(1));
    EXPECT_THAT(server.requests("/hello"), testing::IsEmpty());
}

} // namespace
} // namespace tessarine::viewer
