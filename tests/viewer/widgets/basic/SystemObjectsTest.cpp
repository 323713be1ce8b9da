/*
 * Drives text fields, the system object, the game object and content buttons through small scenes
 * and checks what a script or a service gets to see. The tests load markup into a SceneRig, send
 * clicks, typed text or states, and read back parameters, options, logs or recorded calls. Where
 * rows of cases share one rig, they build on each other, so their order counts.
 */
#include "tests/support/viewer/SceneRig.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/widgets/basic/controls/GEdit.h"
#include "viewer/widgets/basic/system/GCustomPackageDownloaderHandler.h"
#include "viewer/widgets/basic/system/GGame.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

// The limit of 5 counts letters, not bytes: of the six letters in the last case the sixth is
// dropped, then the backspace removes the fifth, and four stay.
TEST(GEdit, KeepsOnlyWhatANameMayHold) {
    const std::pair<const char*, const char*> cases[] = {
        {"ab cdefg", "ab cd"}, {"   ", ""}, {"a-b.c", "abc"}, {"Жёлтый\b", "Жёлт"}};
    for (const auto& [typed, kept] : cases) {
        SceneRig rig(R"(<obj id="1" type="edit" txt="Name" maxCh="5" w="100" h="30"/>)");
        rig.game().onText(typed);
        EXPECT_EQ(rig.object(1).getParam("text"), kept);
    }
}

// The click empties the field of its first text. The carriage return is not kept as text but runs
// enter_st, which has object 2 add the name from the field that its edit attribute points to.
TEST(GEdit, EnterAddsThePlayerAndAHiddenFieldTakesNothing) {
    SceneRig rig(
        R"(<obj id="1" type="edit" txt="Name" w="100" h="30"><enter_st obj="2" st="add"/></obj><obj id="2" type="options" edit="1"/>)");
    rig.click(10, 10);
    EXPECT_EQ(rig.object(1).getParam("text"), "");
    rig.game().onText("Ann\r");
    EXPECT_TRUE(rig.engine().options()->findPlayer("Ann", GOptions::NameMatch::Exact));
    rig.object(1).state("hide");
    rig.game().onText("x");
    EXPECT_EQ(rig.object(1).getParam("text"), "Ann");
}

TEST(GEdit, GetsANameOfHisOwnForEachNewPlayer) {
    const std::pair<const char*, const char*> cases[] = {{"", "11"},
                                                         {R"(txt="Player" maxCh="8")", "Playe 1"},
                                                         {R"(txt="What's your name?")", "Whats your name 11"},
                                                         {R"(txt="ANN")", "ANN 12"}};
    // Twelve rounds give the bare name and then numbers, so the third case ends at 11. ANN ends at
    // 12 because Ann 3 is taken, whatever the case of its letters. With 8 characters Player 9 is
    // the last that fits, so the stem loses a letter and the numbering starts again.
    for (const auto& [field, last] : cases) {
        SceneRig rig(R"(<obj id="1" type="options" edit="2"/><obj id="2" type="edit" )" + std::string(field) + "/>");
        rig.engine().options()->addPlayer("Ann 3");
        for (int player = 0; player < 12; ++player) {
            rig.object(1).state("generate");
            rig.object(1).state("add");
        }
        // Twelve added to Ann 3 make 13 only if no round repeats a name.
        EXPECT_EQ(rig.engine().options()->countPlayers(), 13) << field;
        EXPECT_EQ(rig.object(2).getParam("text"), last);
    }
}

TEST(GEdit, KeepsWhatIsTypedUntilAScriptGivesAnotherText) {
    SceneRig rig(R"(<obj id="1" type="edit" txt="Name" w="100" h="30"/>)");
    const std::tuple<const char*, const char*, const char*> changes[] = {
        {"passClk", "1", "Ann"}, {"fs", "30", "Ann"}, {"txt", "Bob", "Bob"}, {"txt", "Bob", "Bob"}};
    // The last row gives Bob a second time, which must replace the typed Ann although txt itself
    // has not changed.
    for (const auto& [key, value, text] : changes) {
        rig.object<GEdit>(1).setText("Ann", GEdit::Origin::Stored);
        rig.object(1).giveParam(key, value);
        rig.object(1).init();
        rig.click(10, 10);
        EXPECT_EQ(rig.object(1).getParam("text"), text) << key;
    }
}

TEST(GEdit, TheKeyboardGoesToAFieldThatCanBeSeen) {
    for (const char* way : {"vis", "al"}) {
        SceneRig rig(R"(<obj id="1" type="edit" w="100" h="30"/>
            <obj id="2" type="image"><obj id="3" type="edit" w="100" h="30"/></obj>)");
        // Field 3 sits inside object 2 and loses the keyboard when its parent is hidden, without
        // any click. Letters pile up in a field, a and then ac, hence the check of the ending
        // only.
        for (const auto& [letter, dialogShown, field] :
             {std::tuple{"a", "0", 1}, {"b", "1", 3}, {"c", "0", 1}, {"d", "1", 3}}) {
            rig.object(2).giveParam(way, dialogShown);
            rig.step(20);
            rig.game().onText(letter);
            EXPECT_THAT(rig.object(field).getParam("text"), EndsWith(letter)) << way;
        }
    }
}

TEST(GSysObject, SwitchesTheWheelAndKnowsNoOtherStates) {
    SceneRig rig(R"(<obj id="1" type="sys"/>)");
    rig.object(1).state("wheel_page");
    EXPECT_FALSE(rig.engine().wheelEnabled);
    EXPECT_EQ(rig.stateOf(1), "idle");
    EXPECT_EQ(rig.object(1).state("wheel"), -1);
    EXPECT_THAT(rig.log.text, HasSubstr("IGSysObject::state: no state: wheel"));
}

struct RecordingGameService : IGService, IGameService {
    std::vector<std::string> results;

    void addServiceListener(IGameServiceListener&) override {}
    void removeServiceListener(IGameServiceListener&) override {}
    void sessionBegin() override {}
    void sessionEnd() override {}
    void gameBegin() override {}
    void gameEnd(const GData& result) override {
        results.push_back(result.getStr("score") + "/" + result.getStr("level"));
    }
    void pause() override {}
    void resume() override {}
    void levelStart() override {}
    bool levelEnd(const GData&) override { return false; }
    void levelReset() override {}
    void scoreBroadcast(const GData&) override {}
};

TEST(GGame, ReportsAResultOnce) {
    SceneRig rig;
    const auto& service = rig.engine().services.registerService<RecordingGameService>();
    rig.load(R"(<obj id="1" type="game" param_score="120" param_level="3"/>)");
    rig.object(1).state("game_end");
    // The second end still reaches the service, but score and level have gone with the first
    // report and read as empty strings, so only the slash is recorded.
    rig.object(1).state("game_end");
    EXPECT_THAT(service.results, ElementsAre("120/3", "/"));
}

TEST(ContentPacks, AScriptHearsHowItsDownloadGoes) {
    SceneRig rig(SceneRig::tally(2) + R"(<obj id="3" type="counter"/><obj id="4" type="options"/>
        <obj id="1" type="button" w="50" h="50"><content content="sea" objErr="2" stErr="count" objPrg="3"/></obj>)");
    auto& handler = *rig.engine().services.find<GCustomPackageDownloaderHandler>();
    rig.click(10, 10);
    handler.onProgress("sea", 0.5F);
    EXPECT_EQ(rig.object<GCounter>(3).value, 50);
    // The error for land does not concern this button, and the second one for sea comes when its
    // download has already ended, so just one is counted.
    for (const char* pack : {"land", "sea", "sea"})
        handler.onError(pack, 10);
    EXPECT_EQ(rig.object(2).x, 1);
    EXPECT_EQ(rig.engine().options()->getInt("downloadErrCode"), 3);
}

} // namespace
} // namespace tessarine::viewer
