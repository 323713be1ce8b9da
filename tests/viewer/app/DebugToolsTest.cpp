/*
 * Exercises the viewer's debugging aids: the panel with its save slots, the states panel, the
 * on-screen log, the HTML page, the press log and the breakpoint debugger. Input goes through a
 * scene rig as keys and clicks, and the effects are read from drawn texts, written files, the log
 * or sent messages. Panel clicks use fixed coordinates and depend on the window size set by the
 * fixture. The debugger is tested at two levels: its logic with scripted replies, and the real
 * transport over a scripted channel.
 */
#include "common/files/Paths.h"
#include "tests/support/viewer/SceneRig.h"
#include "tests/support/viewer/ScriptedChannel.h"
#include "viewer/app/debug/ODebugger.h"
#include "viewer/core/options/GOptions.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

/// A game in debug mode in a window that shows the panel at its own size.
struct DebugTools : Test {
    // Button 3 covers x 370 to 470 and y 0 to 100, under the panel's button at (400, 20), and
    // would exit the game if a click fell through. The name a<b of object 2 needs escaping in
    // HTML.
    DebugTools() {
        rig.load(
            R"(<obj id="1" type="options"/><obj id="2" type="machine" nm="a&lt;b"><st id="idle"/><st id="run"/></obj>
            <obj id="3" type="button" x="370" w="100" h="100" exit="1"/><obj id="7" type="counter" val="0" max="99" level="coins"/>)");
        rig.debugMode = true;
        rig.start();
        rig.game().resize(1024, 768);
    }
    // A step after each input lets the viewer handle and draw it before the next check.
    void key(Key pressed) { rig.game().onKeyDown(pressed), rig.step(); }
    void click(float x, float y) { rig.click(x, y), rig.step(); }

    SceneRig rig;
};

TEST_F(DebugTools, ASaveSlotBringsItsValuesBack) {
    key(Key::F2);
    // Two saves: slot 0 holds 10 coins, slot 1 holds 20.
    for (const int coins : {10, 20}) {
        rig.engine().options()->setInt("coins", coins);
        click(400, 20);
    }
    EXPECT_THAT(rig.drawnTexts(), HasSubstr("save 1@"));
    click(600, 365);
    ASSERT_TRUE(rig.settle());
    // Restoring slot 0 brings back 10 coins, but save_index stays at 2, so the next save does not
    // overwrite a slot.
    EXPECT_EQ(rig.engine().options()->getInt("coins"), 10);
    EXPECT_EQ(rig.engine().options()->getInt("save_index"), 2);
    EXPECT_FALSE(rig.host.exitCode) << "the game's button under the panel";

    rig.step();
    // The panel has not been opened again, so it must have stayed usable through the restore.
    click(920, 35);
    EXPECT_EQ(rig.engine().options()->getStr("lang"), "en");
    click(100, 35);
    rig.settle();
    EXPECT_EQ(rig.screenId(), SceneRig::kOtherScreenId);
}

TEST_F(DebugTools, ANewGameLeavesTheSaveSlots) {
    key(Key::F2);
    click(400, 20);
    const std::string slot = rig.host.folder.read("save_00000.xml");
    // If the reset also restarted the slot index, the second save would write 5 coins over
    // save_00000.xml.
    rig.object(1).state("reset");
    rig.engine().options()->setInt("coins", 5);
    click(400, 20);
    EXPECT_EQ(rig.host.folder.read("save_00000.xml"), slot);
    EXPECT_THAT(rig.drawnTexts(), AllOf(HasSubstr("save 0@"), HasSubstr("save 1@")));
}

TEST(StatesPanel, LeavesEveryQuickClickToTheGame) {
    SceneRig rig(R"(<obj id="1" type="button" x="300" y="200" w="100" h="100"><nst obj="2" st="count"/></obj>)" +
                 SceneRig::tally(2));
    rig.debugMode = true;
    rig.start();
    // Letter keys follow one another from Key::A, so the distance of S from A gives its key.
    rig.game().onKeyDown(Key::A + ('S' - 'A'));
    rig.step();
    // Taken from the object's own centre, so the click hits the button however the scene is
    // scaled.
    const GVec2f button = rig.object(1).localToScreen({50, 50});
    for (int i = 0; i < 2; ++i) {
        rig.click(button.x, button.y);
        rig.step();
    }
    // Object 2 counts in its x position, so 2 means that both clicks reached the game with the
    // panel open.
    EXPECT_EQ(rig.object(2).x, 2);
}

TEST_F(DebugTools, TheStatesPanelTracesAnObjectAndOutlivesAReload) {
    key(Key::A + ('S' - 'A'));
    click(60, 20);
    // Types the id of the object to trace; the next click confirms it.
    rig.game().onText("2");
    click(170, 20);
    EXPECT_THAT(rig.drawnTexts(), AllOf(HasSubstr("OK@"), HasSubstr(" idle@")));
    key(Key::A + ('R' - 'A'));
    rig.settle();
    rig.step();
    // Nothing has reopened the panel since the reload, so an answer to this click shows that it is
    // still there.
    click(170, 20);
    EXPECT_THAT(rig.drawnTexts(), HasSubstr("ERR@"));
}

TEST_F(DebugTools, TheLogShowsLongLinesInPiecesWithTheNewestOnTop) {
    key(Key::F2);
    click(385, 535);
    key(Key::F2);
    logMessage("\nolder");
    // The line is cut after 64 characters, so the rest is drawn as a piece of its own. The pieces
    // keep their reading order, while the older message comes below them.
    logMessage("\n%sthe_end", std::string(64, 'x').c_str());
    rig.step();
    EXPECT_THAT(rig.drawnTexts(), MatchesRegex(".*x{64}@[^ ]* the_end@[^ ]* older@.*"));
}

TEST_F(DebugTools, ThePageDescribesTheScreen) {
    key(Key::F2);
    click(400, 155);
    EXPECT_THAT(rig.host.folder.read("viewer_info.html"),
                AllOf(HasSubstr("<LI><B>a&lt;b</B> [machine]"), HasSubstr("st=run</span>")));
    // The click opened the page once and the key opens it again, which makes two equal URLs.
    key(Key::A + ('V' - 'A'));
    ASSERT_THAT(rig.host.openedUrls, SizeIs(2));
    EXPECT_EQ(rig.host.openedUrls[0], rig.host.openedUrls[1]);
    EXPECT_TRUE(containedPath(rig.host.folder.path(), rig.host.openedUrls[0])) << "a host opens no other page";
}

TEST(PressLog, TellsWhoTookOrRefusedAPress) {
    SceneRig rig;
    rig.debugMode = true;
    // The objects overlap at (10, 10). The press passes the refusing ones until play takes it, so
    // floor below is not asked.
    rig.load(R"(<obj id="1" type="machine" w="100" h="100" nm="floor"><st id="idle"/>
                    <obj id="2" type="button" w="100" h="100" nm="play"/>
                    <obj id="3" type="image" w="100" h="100" nm="veil" passClk="1"/>
                    <obj id="4" type="button" w="100" h="100" nm="off"/>
                    <obj id="5" type="machine" nm="shut" passClk="1"><st id="idle"/>
                        <obj id="6" type="button" w="100" h="100"/></obj></obj>)");
    rig.start();
    rig.object(4).state("pause");
    rig.click(10, 10);
    EXPECT_THAT(rig.log.text,
                AllOf(HasSubstr("nm=off[GButton]> press refused in state \"pause\""),
                      HasSubstr("nm=veil[GImage]> press refused: it takes no clicks"),
                      HasSubstr("nm=shut[GMachine]> press refused: it takes no clicks"),
                      HasSubstr("nm=play[GButton]> press taken"), Not(HasSubstr("nm=floor[GMachine]> press"))));
}

/// Answers from a list.
struct ScriptedDebugger : IDebugger {
    using IDebugger::IDebugger;

    void connect(const std::string&, int) override { m_connected = true; }
    bool send(const std::string& text) override { return sent.push_back(text), true; }
    // at() throws once the replies run out, so a poll that the test did not plan for fails it. An
    // empty optional is a poll without a message.
    std::optional<std::string> receive() override { return replies.at(next++); }
    // Returns at once, so a held machine does not slow the test.
    bool sleep(int) override { return true; }

    std::vector<std::optional<std::string>> replies;
    std::size_t next = 0;
    std::vector<std::string> sent;
};

TEST_F(DebugTools, TheDebuggerHoldsAMachineUntilItMayGoOn) {
    ScriptedDebugger debugger(rig.game().player());
    rig.media.config.read("[Game]\nDebuggerIP=localhost\nDebuggerPort=7");
    ASSERT_TRUE(debugger.connectFromConfig());
    const std::string add = R"({"bp":{"id":2,"st":"idle"}})";
    // The breakpoint sent twice counts once; an unknown state and broken JSON are logged and add
    // nothing.
    debugger.replies = {add, add, R"({"bp":{"id":2,"st":"fly"}})", "{oops", R"({"bp":[1]})"};
    // 999 falls just short of the polling interval, while each update by 1000 below reads a reply.
    debugger.update(999);
    EXPECT_THAT(debugger.sent, IsEmpty());
    for (int poll = 0; poll < 5; ++poll)
        debugger.update(1000);
    EXPECT_THAT(debugger.breakpoints(), SizeIs(1));
    EXPECT_THAT(rig.log.text, AllOf(HasSubstr("object 2 have no state (fly)"), HasSubstr("from debugger ({oops)")));

    // act 1 lets the machine go on and keeps the breakpoint, act 2 removes it.
    for (const char* release : {R"({"bp":{"act":1}})", R"({"bp":{"id":2,"st":"idle","act":2}})"}) {
        debugger.sent.clear();
        // onBreakPoint returns only on a release, so the replies must be queued first. Neither
        // silence nor an unrelated "wait" ends the hold.
        debugger.replies.insert(debugger.replies.end(), {std::nullopt, "wait", release});
        debugger.onBreakPoint(rig.object(2));
        EXPECT_EQ(debugger.sent.at(0), R"({bp:{"id":2,"st":"idle"}})");
        // With the breakpoint kept, the last message is a plain poll; once it is removed, the
        // debugger announces that the machine goes on.
        EXPECT_EQ(debugger.sent.back(), debugger.breakpoints().empty() ? R"({bp:{"cont":1}})" : "p");
    }
    EXPECT_THAT(debugger.breakpoints(), IsEmpty());
}

TEST_F(DebugTools, ABreakpointsParameterIsACondition) {
    rig.object(2).setParam("val", "3");
    // An empty parameter sets no condition, a bare name asks whether the parameter exists, and
    // name=value compares. With val set to 3, val=4 fails; vis=1 holds though the test never sets
    // it.
    const std::pair<const char*, bool> cases[] = {{"", true},       {"val", true},   {"val=3", true},
                                                  {"val=4", false}, {"vis=1", true}, {"missing", false}};
    for (const auto& [parameter, holds] : cases)
        EXPECT_EQ((IDebugger::GBreakPoint{2, "*", parameter}.covers(rig.object(2))), holds) << parameter;
}

TEST_F(DebugTools, TheDebuggerDescribesAndFramesAnObject) {
    ScriptedDebugger debugger(rig.game().player());
    debugger.connect({}, 0);
    rig.object(2).setParam("x", "12");
    rig.object(7).setParam("val", "15");
    debugger.replies = {R"({"object":{"id":2}})", R"({"object":{"id":7}})", R"({"object":{"id":77}})",
                        R"({"object":{"id":3,"hl":1}})"};
    for (int poll = 0; poll < 4; ++poll)
        debugger.update(1000);
    ASSERT_THAT(debugger.sent, SizeIs(6)) << "four polls, and an answer for each object that exists";
    EXPECT_THAT(debugger.sent[3], HasSubstr(R"("val":"15")")) << "as scripts read it";
    EXPECT_THAT(debugger.sent[1], AllOf(StartsWith("{object:{"), HasSubstr(R"("st":"idle")"), HasSubstr(R"("x":"12")"),
                                        HasSubstr(R"(<st id=\"idle\")")));

    // Counts what one frame draws for the highlight: four lines, one for each side of the box.
    const auto drawnLines = [&] {
        rig.media.render.startFrame();
        debugger.drawHighlight(rig.media.render);
        rig.media.render.endFrame();
        return rig.media.device.primitives.size();
    };
    EXPECT_EQ(drawnLines(), 4);
    // Appends an empty reply for the coming poll, which would otherwise run past the list. After
    // 10,000 the frame has expired.
    debugger.replies.resize(5);
    debugger.update(10'000);
    EXPECT_EQ(drawnLines(), 0);
}

TEST_F(DebugTools, TheTransportTranslatesTheLinkAndLetsGoWhenTheHubOrTheProgramEnds) {
    auto channel = std::make_unique<ScriptedChannel>();
    // The reference stays valid after the move, since only ownership of the channel passes to the
    // debugger.
    ScriptedChannel& hub = *channel;
    auto& debugger = rig.engine().services.registerService<ODebugger>(rig.game().player(), std::move(channel));
    rig.media.config.read("[Game]\nDebuggerIP=localhost\nDebuggerPort=7");
    // The address alone does not open the link; F6 does.
    rig.step(2000);
    EXPECT_FALSE(hub.opened);
    rig.game().onKeyDown(Key::F6);
    rig.step(2000);
    // exchange empties the buffer, so later checks see new messages only. A zero byte ends each
    // message.
    EXPECT_EQ(std::exchange(hub.written, {}), std::string(R"({"from":"VE","to":"SR","command":2})") + '\0')
        << "a Viewer that the hub does not answer asks for nothing";

    // The message arrives in two parts with a step between them and must be kept until its zero
    // byte comes. The list and the broken JSON after it are skipped.
    hub.arrived = R"({"from":"SR","to":"VE",)";
    rig.step();
    hub.arrived = std::string(R"("command":2})") + '\0' + "[1]" + '\0' + R"({"command":29,"params":7)" + '\0';
    hub.deliver(R"({"id":2,"st":"idle"})");
    // The number is ignored, and the breakpoint repeated in the next message counts once.
    hub.deliver(R"(5,{"id":2,"st":"*"},{"act":1})");
    hub.deliver(R"({"id":2,"st":"*"})");
    rig.step(100);
    EXPECT_THAT(debugger.breakpoints(), ElementsAre(IDebugger::GBreakPoint{2, "*"})) << "the first answer is stale";
    EXPECT_THAT(hub.written, HasSubstr(R"("params":{"ready":1}})")) << "the editor sends what is ticked already";

    rig.object(2).log("hello %d", 7);
    rig.step(400);
    EXPECT_THAT(hub.written,
                AllOf(HasSubstr(R"("channel":"id=2 nm=a<b[GMachine]")"), HasSubstr(" viewer log hello 7")));
    EXPECT_THAT(rig.log.text, HasSubstr("hello 7"));

    // A hold ends when the editor releases it, the program stops or the hub closes. Only the
    // stopping program reports that the machine goes on.
    const std::pair<std::function<bool()>, bool> endings[] = {
        {[&] { return hub.deliver(R"({"act":1})"), true; }, false},
        {[] { return false; }, true},
        {[&] { return hub.opened = false, true; }, false}};
    for (const auto& [ending, isReported] : endings) {
        hub.written.clear();
        // The first 29 looks keep waiting and the ending takes effect from the 30th, so at least
        // 30 messages must have been sent.
        hub.whileStopped = [&, looks = 0]() mutable { return ++looks < 30 || ending(); };
        // Entering the state hits the breakpoint, and the call returns only when the hold is over.
        rig.object(2).state("idle");
        EXPECT_THAT(hub.written,
                    StartsWith(R"({"from":"VE","to":"DEBUGGER","command":29,"params":{"bp":{"id":2,"st":"idle"}}})"));
        EXPECT_GE(std::ranges::count(hub.written, '\0'), 30) << "it keeps asking";
        EXPECT_EQ(hub.written.find(R"("params":{"bp":{"cont":1}})") != std::string::npos, isReported);
    }
    // The third ending still needed the breakpoint, so it is the loss of the hub that clears the
    // list.
    EXPECT_THAT(debugger.breakpoints(), IsEmpty());
}

} // namespace
} // namespace tessarine::viewer
