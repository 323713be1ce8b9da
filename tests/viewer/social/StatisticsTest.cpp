/*
 * Checks how statistics become bytes, what is stored between runs and when it is sent. The codec
 * test compares packets byte by byte. The others log events in a running game, read the stored
 * packets back from tvmstat.db and answer the posts by hand, since acceptance decides whether
 * packets leave the store or are sent again. Calling begin sets the server address and the
 * version; the test without a server skips it on purpose.
 */
#include "tests/viewer/social/SocialTesting.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/social/statistics/GStatistics.h"

namespace tessarine::viewer::social {
namespace {

using namespace test;
using namespace testing;
using namespace std::string_literals;

// A failed parse is reported but does not stop the test, which goes on with the element as it is.
GData parsed(std::string_view xml) {
    GData element;
    EXPECT_TRUE(element.loadFromString(xml));
    return element;
}

/// A number of one byte in a wider field.
std::string field(char value, std::size_t width) {
    // The low byte comes first and the sign fills the rest: field(3, 4) is 03 00 00 00, and
    // field(-2, 8) is FE followed by seven FF. The width must be at least 1.
    return value + std::string(width - 1, value < 0 ? '\xFF' : '\0');
}

TEST(PacketCodec, WritesEachTypeAndTheBody) {
    const GData store = parsed(R"(<s trackID="9" devOS="os" devPlatform="pc" devStore="st"/>)");
    // The same attributes serve the five types, with a different number in each, so that a swapped
    // field shows up in the bytes.
    const auto encode = [&](int type) {
        return encodePacket(
            parsed(R"(<pt tp=")" + std::to_string(type) + R"(" insUpID="1" sesID="2" id="3" dtimeUTC="4" dtimeLocal="5"
            longTime="6" longTimeApp="7" name="n" flInstUpd="257" appVersion="8" devLocale="en"><pr name="k" value="-2"/></pt>)"),
            store);
    };
    const std::string ids = field(1, 8) + field(2, 8) + field(3, 4);
    const std::string times = field(4, 8) + field(5, 8);
    // The flInstUpd of 257 leaves a single byte 1. The suffix s keeps the zero bytes inside the
    // literals; without it they would end at the first one.
    EXPECT_EQ(encode(0), field(0, 3) + field(1, 8) + field(9, 8) + field(3, 4) + '\1' + times + '\0' + field(8, 4) +
                             "os\0\0pc\0en\0st\0"s);
    EXPECT_EQ(encode(1), field(1, 3) + ids + times);
    EXPECT_EQ(encode(2), field(2, 3) + ids + times + field(6, 4));
    EXPECT_EQ(encode(3), field(3, 3) + field(9, 8) + field(3, 4) + "n\0"s);
    // The value -2 fills eight bytes with its sign. In the body below, the sum counts bytes as
    // unsigned, 255 for FF, and is written low byte first; the empty third part is replaced by
    // NOTSPECIFIED before it is summed.
    EXPECT_EQ(encode(4), field(4, 3) + ids + "n\0"s + times + field(7, 4) + field(1, 4) + "k\0"s + field(-2, 8));
    // 7 + 65 + 2 + 893 + 1 + 255 = 0x04C7
    EXPECT_EQ(encodeBody({"A", 2, ""}, "\xFF", 1), "\xC7\x04\0\0\7\0A\0\2\0\0\0NOTSPECIFIED\0\1\0\xFF"s);
}

class Statistics : public Test, public OnlineRig {
protected:
    void begin(const std::string& objects = {}) {
        media.config.set("Statistics", "Url", "https://stats/");
        // The two numbers make the reported version: 1 * 1000000 + 5 = 1000005.
        load(objects, R"(VersionMain="1" VersionLogic="5")");
    }
    GStatistics& statistics() { return *engine().services.find<GStatistics>(); }
    /// The stored packets, as "name key=value ...".
    std::vector<std::string> stored() {
        // The step lets pending packets reach the file before it is read.
        step();
        std::vector<std::string> packets;
        for (const GDataPtr& packet : parsed(host.folder.read("tvmstat.db")).getGroupAt("packets.pt")) {
            // Packets without a name are listed by their tpN. Pairs that start with t_log are left
            // out, so that the expected lines do not depend on them.
            std::string& line = packets.emplace_back(packet->getStr("name", packet->getStr("tpN")));
            for (const GDataPtr& pair : packet->children())
                line += pair->getStr("name").starts_with("t_log")
                            ? ""
                            : ' ' + pair->getStr("name") + '=' + pair->getStr("value");
        }
        return packets;
    }
    std::vector<std::string> posts() { return network.bodies("stats"); }
};

TEST_F(Statistics, WithoutAServerNothingIsKeptOrSent) {
    // Loads without begin, so no address is configured. Pausing and closing are included because
    // they too would store or send something.
    load("");
    engine().logEvent("won");
    statistics().addSplitter("a");
    game().onPause();
    game().close();
    EXPECT_FALSE(host.folder.exists("tvmstat.db"));
    EXPECT_THAT(network.requests, IsEmpty());
}

TEST_F(Statistics, ReportsTheInstallationSessionsAndAnUpdate) {
    begin();
    EXPECT_THAT(stored(), ElementsAre("PT_START_SESSION", "install version=1000005", "startSession first=1",
                                      StartsWith("1st_run_loadlayout_fix"), "1st_run_splashscreen_fix"));
    // Accepted packets leave the store, which is why the installation is gone in the later check.
    answer("stats", "ok");
    answer("stats", "ok");
    step();
    game().onPause();
    game().onResume(false);
    EXPECT_THAT(stored(), IsSupersetOf({"closeSession", "PT_CLOSE_SESSION", "startSession first=0"}));
    EXPECT_THAT(stored(), Not(Contains(StartsWith("install"))));
    // A higher version at the next start is recorded as an update, 1000006, and not as a new
    // installation.
    options().setInt("VersionLogic", 6);
    restart();
    EXPECT_THAT(stored(), Contains("update version=1000006"));
}

TEST_F(Statistics, ValuesBecomeNumbersAndASplitIsRecordedOnce) {
    begin();
    // Fractions are cut, so 1.5 becomes 1, and an empty value becomes 0. Other text turns into a
    // fixed 64-bit number.
    engine().logEvent("won", {{"a", "1.5"}, {"b", "-12"}, {"c", ""}, {"d", "abc"}});
    engine().logEvent("elsewhere", {}, EventTargets::Service);
    statistics().addSplitter("blue");
    // The second addSplitter comes after a restart, so the record of it has to outlast the run.
    restart();
    statistics().addSplitter("blue");
    EXPECT_THAT(stored(), AllOf(Contains("won a=1 b=-12 c=0 d=-5742139842178842224"), Contains("blue").Times(1),
                                Not(Contains("elsewhere"))));
}

TEST_F(Statistics, ABodyThatIsNotAcceptedIsSentAgainAfterTheRetryInterval) {
    begin();
    // Three ways to be refused: the wrong text with a good status, the right text with a bad
    // status, and no answer at all.
    for (const auto& [body, status] :
         {std::pair<std::optional<std::string>, int>{"okay", 200}, {"ok", 500}, {std::nullopt, 0}}) {
        const std::size_t before = posts().size();
        answer("stats", body, status);
        step();
        // Stops 100 ms short of the interval, where nothing may be sent yet. The 200 ms after it
        // cross the limit and must bring exactly one post, with the same bytes as the first.
        frame(GStatistics::kRetryIntervalMs - 100);
        EXPECT_EQ(posts().size(), before);
        frame(200);
        ASSERT_EQ(posts().size(), before + 1);
        EXPECT_EQ(posts().back(), posts().front());
    }
}

TEST_F(Statistics, AFloodGoesOutInBoundedBodiesPastARecordThatFitsNone) {
    begin();
    // A single record too large for a body. It must not hold up the 2000 that follow it.
    engine().logEvent(std::string(5000, 'x'));
    for (int i = 0; i < 2000; ++i)
        engine().logEvent("flood");
    for (int round = 0; round < 10; ++round) {
        while (network.answer("stats", "ok"))
            step();
        step();
        frame(GStatistics::kSendIntervalMs + 100);
    }
    std::size_t sent = 0;
    for (const std::string& body : posts()) {
        EXPECT_LE(body.size(), GroupBinaryPacketQueue::kBodySize);
        // Replacing flood by loud shortens the body by one character for each event in it, so the
        // difference counts the events. The sum of 2000 rules out losses and repeats.
        sent += body.size() - strReplaceAll(body, "flood", "loud").size();
    }
    EXPECT_EQ(sent, 2000);
    // A change of screen must not add a packet, so the store stays empty.
    statistics().onChangeScreen(1);
    EXPECT_THAT(stored(), IsEmpty());
}

TEST_F(Statistics, ABrokenStoreStartsAfresh) {
    // The file ends in the middle of a tag and cannot be read. The start must survive that and
    // record an installation as on a new device.
    host.folder.write("tvmstat.db", "<stat><packets");
    begin();
    EXPECT_THAT(stored(), Contains(StartsWith("install")));
}

TEST_F(Statistics, AScriptCollectsPairsAndSendsThemToTheObjectsTargets) {
    begin(
        R"(<obj type="flurryobject" id="1"/><obj type="flurryobject" id="2"><sender msk="2"/><sender msk="0"/></obj>)");
    // Drops the events of the start, so that the list holds just those of the script.
    events.clear();
    engine().debugMode = true;
    clock.elapsedMs += 3'600'000;
    set(1, {{"param_name", "a"}, {"param_value", "1"}}, "init");
    set(1, {{"event", "won"}, {"param_name", "b"}, {"param_value", "2"}}, "event");
    set(1, {{"param_name", "lost"}, {"param_value", "0"}}, "event");
    set(1, {{"event", "level"}, {"param_name", "lonely"}}, "event_begin");
    set(1, {{"event", "level"}}, "event_end");
    set(2, {{"event", "quiet"}}, "event");
    // The pair from init waits for the next event and goes out with it. The third call names no
    // event and sends nothing, and neither lost nor lonely turns up in a later one. The event
    // quiet is missing because the targets of the second object lead to the store alone.
    EXPECT_THAT(events, ElementsAre("won a=1 b=2", "begin level", "end level"));
    EXPECT_THAT(
        workingFolder.read("flurry.log"),
        StartsWith("\n                 won :          a = 1         ,          b = 2         ,  t_log_cal = 196  "));
    engine().debugMode = false;
    EXPECT_THAT(stored(), Contains("quiet"));
}

TEST_F(Statistics, ANamedActionReachesTheAttributionTracker) {
    struct Tracker final : IGService, IAttributionTracker {
        void trackAction(const std::string& action, double, const std::string&, const std::string&) override {
            actions.push_back(action);
        }
        std::vector<std::string> actions;
    };
    // The tracker is added before the object that looks for it is loaded.
    const Tracker& tracker = add<Tracker>();
    load(R"(<obj type="mobileapptracker" id="1"/>)");
    // Without an aid there is nothing to report, so the list below holds one action and not two.
    object(1).state("track_action");
    set(1, {{"aid", "tutorial"}}, "track_action");
    EXPECT_THAT(tracker.actions, ElementsAre("tutorial"));
    EXPECT_EQ(stateOf(1), "idle");
}

} // namespace
} // namespace tessarine::viewer::social
