#include "tests/support/viewer/SceneRig.h"
#include "viewer/app/debug/IDebugger.h"
#include "viewer/core/options/GOptions.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

/// A game in debug mode in a window that shows the panel at its own size.
struct DebugTools : Test {
    DebugTools() {
        rig.load(
            R"(<obj id="1" type="options"/><obj id="2" type="machine" nm="a&lt;b"><st id="idle"/><st id="run"/></obj>
            <obj id="3" type="button" x="370" w="100" h="100" exit="1"/>)");
        rig.debugMode = true;
        rig.start();
        rig.game().resize(1024, 768);
    }
    void key(Key pressed) { rig.game().onKeyDown(pressed), rig.step(); }
    void click(float x, float y) { rig.click(x, y), rig.step(); }

    SceneRig rig;
};

TEST_F(DebugTools, ASaveSlotBringsItsValuesBack) {
    key(Key::F2);
    for (const int coins : {10, 20}) {
        rig.engine().options()->setInt("coins", coins);
        click(400, 20);
    }
    EXPECT_THAT(rig.drawnTexts(), HasSubstr("save 1@"));
    click(600, 365);
    ASSERT_TRUE(rig.settle());
    EXPECT_EQ(rig.engine().options()->getInt("coins"), 10);
    EXPECT_EQ(rig.engine().options()->getInt("save_index"), 2);
    EXPECT_FALSE(rig.host.exitCode) << "the game's button under the panel";

    rig.step();
    click(920, 35);
    EXPECT_EQ(rig.engine().options()->getStr("lang"), "en");
    click(100, 35);
    rig.settle();
    EXPECT_EQ(rig.screenId(), SceneRig::kOtherScreenId);
}

TEST_F(DebugTools, TheStatesPanelTracesAnObjectAndOutlivesAReload) {
    key(Key::A + ('S' - 'A'));
    click(60, 20);
    rig.game().onText("2");
    click(170, 20);
    EXPECT_THAT(rig.drawnTexts(), AllOf(HasSubstr("OK@"), HasSubstr(" idle@")));
    key(Key::A + ('R' - 'A'));
    rig.settle();
    rig.step();
    click(170, 20);
    EXPECT_THAT(rig.drawnTexts(), HasSubstr("ERR@"));
}

TEST_F(DebugTools, TheLogShowsLongLinesInPiecesWithTheNewestOnTop) {
    key(Key::F2);
    click(385, 535);
    key(Key::F2);
    logMessage("\nolder");
    logMessage("\n%sthe_end", std::string(64, 'x').c_str());
    rig.step();
    EXPECT_THAT(rig.drawnTexts(), MatchesRegex(".*x{64}@[^ ]* the_end@[^ ]* older@.*"));
}

TEST_F(DebugTools, ThePageDescribesTheScreen) {
    key(Key::F2);
    click(400, 155);
    EXPECT_THAT(rig.host.folder.read("viewer_info.html"),
                AllOf(HasSubstr("<LI><B>a&lt;b</B> [machine]"), HasSubstr("st=run</span>")));
    EXPECT_THAT(rig.host.openedUrls, SizeIs(1));
}

/// Answers from a list.
struct ScriptedDebugger : IDebugger {
    using IDebugger::IDebugger;

    void connect(const std::string&, int) override { m_connected = true; }
    bool send(const std::string& text) override { return sent.push_back(text), true; }
    std::optional<std::string> receive() override { return replies.at(next++); }
    void sleep(int) override {}

    std::vector<std::optional<std::string>> replies;
    std::size_t next = 0;
    std::vector<std::string> sent;
};

TEST_F(DebugTools, TheDebuggerHoldsAMachineUntilItMayGoOn) {
    ScriptedDebugger debugger(rig.game().player());
    rig.media.config.read("[Game]\nDebuggerIP=localhost\nDebuggerPort=7");
    ASSERT_TRUE(debugger.connectFromConfig());
    const std::string add = R"({"bp":{"id":2,"st":"idle"}})";
    debugger.replies = {add, add, R"({"bp":{"id":2,"st":"fly"}})", "{oops", R"({"bp":[1]})"};
    debugger.update(999);
    EXPECT_THAT(debugger.sent, IsEmpty());
    for (int poll = 0; poll < 5; ++poll)
        debugger.update(1000);
    EXPECT_THAT(debugger.breakpoints(), SizeIs(1));
    EXPECT_THAT(rig.log.text, AllOf(HasSubstr("object 2 have no state (fly)"), HasSubstr("from debugger ({oops)")));

    for (const char* release : {R"({"bp":{"act":1}})", R"({"bp":{"id":2,"st":"idle","act":2}})"}) {
        debugger.sent.clear();
        debugger.replies.insert(debugger.replies.end(), {std::nullopt, "wait", release});
        debugger.onBreakPoint(rig.object(2));
        EXPECT_THAT(debugger.sent, ElementsAre(R"({bp:{"id":2,"st":"idle"}})", "p"));
    }
    EXPECT_THAT(debugger.breakpoints(), IsEmpty());
}

} // namespace
} // namespace tessarine::viewer
