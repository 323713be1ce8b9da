/*
 * Drives an object of type "cloud" against a fake network and checks what it sends, which hooks it
 * fires and what becomes of the player's options. Almost every case follows one path: build a
 * scene, put object 1 into a state such as parse_load or parse_forced_save, then hand over the
 * server's answer to the pending "load", "save" or "resolve" call. The order matters, because an
 * answer needs a request that waits for it. Results are read from three places that can differ:
 * the options in memory, the options file on disk and the bodies of the requests. The simulated
 * clock moves only when a case advances it, so intervals between saves are exact.
 */
#include "tests/support/files/FullDisk.h"
#include "tests/viewer/social/SocialTesting.h"
#include "viewer/social/cloud/GCloud.h"

namespace tessarine::viewer::social {
namespace {

using namespace test;
using namespace testing;

// Whether this patch was applied, and how often, is read back as the player's redeem_patch.num,
// which must be 1 after it was given, even if it was served twice.
const std::string kGift = R"(<p><redeemPatch><field key="res1" value="5"/></redeemPatch></p>)";

// Options and patch travel as XML inside JSON strings, hence jsonText around each. Without a patch
// the field is still there but empty, as in {"data":"<o/>","user":{"objectId":"me","patch":""}}.
std::string record(const std::string& id, const std::string& options, const std::string& patch = {}) {
    return R"({"data":)" + jsonText(options) + R"(,"user":{"objectId":)" + jsonText(id) + R"(,"patch":)" +
           jsonText(patch) + "}}";
}

// Takes records already joined by commas. An empty string gives {"result":[]}, which the cases use
// as the plain success of a save that met no conflict.
std::string result(const std::string& records) {
    return R"({"result":[)" + records + "]}";
}

// The cloud object under test has the id 1 in each scene, which ask() relies on.
class CloudSave : public Test, public OnlineRig {
protected:
    // The attributes are pasted into the tag as they are, so they must be well-formed XML. The
    // options start at level 10 with the versions 1, 2 and 3; served records are judged against
    // these, and cloud_major names the value that tells who has come further. The hooks must be
    // listed here for fired() to count them.
    void begin(const std::string& attributes = {}) {
        load(R"(<obj type="cloud" id="1" app="A" key="secret" gamename="G" cloud_major="level" )" + attributes + ">" +
                 hooks({"cloudst", "cloudaskst", "cloudaskst2", "cloudnost", "clouderrst", "cloudparseresolve",
                        "cloudparseerrorver"}) +
                 "</obj>",
             R"(level="10" sound="0.5" VersionMain="1" VersionGraphic="2" VersionLogic="3")");
    }
    // Does a whole load in one go. The records get wrapped by result(), so a case that needs a
    // malformed answer has to call ask() and answer() itself.
    void loadWith(const std::string& records) {
        ask("parse_load");
        answer("load", result(records));
    }
    void ask(std::string_view state) { object(1).state(state); }
    /// Saves, with an answer unless it gets lost, and gives what went up.
    JsonView save(const std::optional<std::string>& served) {
        // The body is read after the answer was handled. If that answer set off another save at
        // once, the later body would be returned.
        ask("parse_forced_save");
        answer("save", served);
        return lastBody(*this, "save");
    }
    // Reads the file and not the options in memory, so it shows what would survive a restart. The
    // -1 tells a file that cannot be loaded from one with a low level.
    int storedLevel() {
        GData stored;
        return stored.load(host.folder / GOptions::kFile, true) ? stored.getInt("level") : -1;
    }
};

TEST_F(CloudSave, ALoadNamesTheGameAndThePlayerWithEverythingEscaped) {
    // The scene's own key attribute loses against this one: the header expected below carries the
    // configured value.
    media.config.set("Cloud", "key", "configured");
    media.config.set("Game", "Market", "webok");
    begin(R"(username="a&quot;\&#10;")");
    options().setPlayerStr("facebook_user_id", "42");
    ask("parse_load");
    // An ASSERT, since front() on an empty list would be undefined behaviour.
    ASSERT_THAT(network.requests, SizeIs(1));
    const FakeNetwork::Request& request = network.requests.front();
    EXPECT_EQ(request.url, "https://cloud/1/functions/load");
    EXPECT_EQ(
        request.body,
        R"({"api":{"version":1.2},"game":{"name":"G","version":{"main":1,"graphic":2,"logic":3},"market":"webok"},)"
        R"("user":{"name":"a\"\\\u000a","udid":"NOT_DEFINED_ID","usid":["ok_42"]}})");
    EXPECT_THAT(request.headers,
                ElementsAre(Pair("X-Parse-Application-Id", "A"), Pair("X-Parse-REST-API-Key", "configured"),
                            Pair("X-HTTP-Method-Override", "POST"), Pair("Content-Type", "application/json")));
}

TEST_F(CloudSave, OnlyARecordThatCameFurtherInNoNewerGameReplacesTheOptions) {
    begin();
    // Four ways to be refused: level 10 is no further than the local 10; level 12 comes with
    // VersionLogic 4 against the local 3, so from a newer game; the third is cut off before its
    // closing bracket; the last is no XML at all.
    for (const char* options :
         {R"(<o level="10"/>)", R"(<o level="12" VersionMain="1" VersionGraphic="2" VersionLogic="4"/>)",
          R"(<o level="12")", "nonsense"}) {
        loadWith(record("me", options));
        EXPECT_EQ(storedLevel(), 10) << options;
    }
    EXPECT_EQ(fired("cloudst"), 0);

    // Level 12 beats 10 although it sits under p0. The table below shows what an accepted record
    // may change: progress and patch come in, and the old top-level level goes because the record
    // has none. The device's own sound stays at 0.5, fullScreen and lang are not taken over, and
    // VersionLogic remains that of the running game.
    loadWith(record("me",
                    R"(<o sound="1" fullScreen="1" lang="de" was_parse_patch="1" VersionMain="1"><p0 level="12"/></o>)",
                    R"(<p><field key="gift" value="1"/></p>)"));
    EXPECT_EQ(fired("cloudst"), 1);
    for (const auto& [path, value] : {std::pair{"p0.level", "12"},
                                      {"level", ""},
                                      {"sound", "0.5"},
                                      {"fullScreen", ""},
                                      {"lang", ""},
                                      {"VersionLogic", "3"},
                                      {"gift", "1"},
                                      {"p0.ParseUserID", "me"}})
        EXPECT_EQ(options().getStr(path), value) << path;
}

TEST_F(CloudSave, WithoutAutoApplyThePlayerIsAskedAndNothingUnparsedIsApplied) {
    begin(R"(auto_apply="0")");
    // Nothing has been loaded yet, so agreeing has nothing to apply. The object just stays in the
    // state and the file keeps level 10.
    ask("parse_apply");
    EXPECT_EQ(storedLevel(), 10);
    EXPECT_EQ(stateOf(1), "parse_apply");
    ask("parse_idle");
    // Level 12 would win against 10, but with auto_apply off this only fires the asking hook. The
    // file must not change before parse_apply.
    loadWith(record("me", R"(<o level="12"/>)"));
    EXPECT_EQ(fired("cloudaskst"), 1);
    EXPECT_EQ(storedLevel(), 10);
    ask("parse_apply");
    EXPECT_EQ(storedLevel(), 12);
    EXPECT_EQ(fired("cloudst"), 1);
}

TEST_F(CloudSave, ARecordThatCannotBeWrittenLeavesTheOptionsAndIsNotOverwrittenInTheCloud) {
    begin();
    {
        // The full disk lasts for this block only. The save asked for afterwards therefore runs
        // with a working disk, and its absence from the requests has another cause than the disk.
        const FullDisk full(0);
        loadWith(record("me", R"(<o level="12"/>)"));
    }
    EXPECT_EQ(storedLevel(), 10);
    EXPECT_EQ(options().getInt("level"), 10);
    EXPECT_EQ(fired("clouderrst"), 1);
    EXPECT_EQ(fired("cloudst"), 0);
    // Sending now would put level 10 over the level 12 that the server still holds and that could
    // not be stored here.
    ask("parse_forced_save");
    EXPECT_THAT(network.bodies("save"), IsEmpty());
}

TEST_F(CloudSave, OfTwoRecordsTheBetterIsKeptAndAnEmptyOneNeverWins) {
    begin();
    const std::string better = R"(<o level="30" VersionMain="1"/>)";
    // Each row gives two records and the id to be kept. Equal levels keep the first; 9 beats 5; a
    // broken record still beats an empty one; 6 beats 5 even though only the loser names a
    // version; and an empty record loses whatever its position.
    for (const auto& [first, second, kept] :
         {std::tuple<std::string, std::string, std::string>{"<o level='5'/>", "<o level='5'/>", "a"},
          {"<o level='5'/>", "<o level='9' VersionMain='1'/>", "b"},
          {"<o", "", "a"},
          {"<o level='5' VersionMain='1'/>", "<o level='6'/>", "b"},
          {"", better, "b"}}) {
        // The levels 5, 9 and 6 of the earlier rows are all behind the local 10, so the file must
        // be unchanged at the start of each pass.
        EXPECT_EQ(storedLevel(), 10);
        loadWith(record("a", first) + ',' + record("b", second));
        const JsonView body = lastBody(*this, "resolve");
        EXPECT_EQ(body["master"]["user"]["objectId"].text(), kept) << first << second;
        EXPECT_EQ(body["useless"]["user"]["objectId"].text(), kept == "a" ? "b" : "a");
        // The id in this answer becomes the player's ParseUserID, under which later saves go up.
        answer("resolve", R"({"result":{"objectId":")" + kept + "\"}}");
        EXPECT_EQ(options().getPlayerStr("ParseUserID"), kept);
    }
    // The last row's winner must go back to the server exactly as it came, and its level 30 is
    // also taken over locally.
    EXPECT_EQ(lastBody(*this, "resolve")["master"]["data"]["content"].text(), better);
    EXPECT_EQ(storedLevel(), 30);
    EXPECT_EQ(fired("cloudparseresolve"), 5);
}

TEST_F(CloudSave, OnlyANewerGameSettlesOrReplacesItsOwnRecord) {
    begin();
    const std::string newer = R"(<o level="50" VersionMain="2"/>)";
    // VersionMain 2 against the local 1: this game may neither apply the record nor write over it,
    // although level 50 is further than 10.
    loadWith(record("me", newer));
    ask("parse_forced_save");
    EXPECT_THAT(network.bodies("save"), IsEmpty());
    EXPECT_EQ(storedLevel(), 10);

    // With one record from a newer game in the pair, the conflict is left open and no resolve is
    // sent. The other record is usable, and as 12 beats 10 it is applied and later saves go to its
    // id.
    loadWith(record("me", newer) + ',' + record("old", "<o level='12'/>"));
    EXPECT_THAT(network.bodies("resolve"), IsEmpty());
    EXPECT_EQ(storedLevel(), 12);
    ask("parse_forced_save");
    EXPECT_EQ(lastBody(*this, "save")["user"]["objectId"].text(), "old");
}

TEST_F(CloudSave, NothingIsSavedWhileThePlayerIsAskedAndWhatHeChoosesStays) {
    begin(R"(auto_apply="0")");
    loadWith(record("me", "<o level='12'/>"));
    // While the question is open, neither kind of save nor a pause of the game may send anything,
    // or the local level 10 would replace the record the player is still deciding about.
    for (const char* state : {"parse_forced_save", "parse_save"})
        ask(state);
    game().onPause();
    EXPECT_THAT(network.bodies("save"), IsEmpty());
    // Going idle without parse_apply declines the offer, so the next save carries the local level
    // 10.
    ask("parse_idle");
    ask("parse_forced_save");
    const std::string sent = lastBody(*this, "save")["data"]["content"].text();
    // The server now reports both the declined record and the one just sent. By level alone 12
    // would win over 10, but the choice already made counts, so "me" is the useless one.
    answer("save", result(record("me", "<o level='12'/>") + ',' + record("second", sent)));
    EXPECT_EQ(lastBody(*this, "resolve")["useless"]["user"]["objectId"].text(), "me");
    EXPECT_EQ(storedLevel(), 10);
}

TEST_F(CloudSave, AnAnswerCountsForThePlayerWhoHasAskedAndLeavesTheOthersAsTheyAre) {
    // With "p.level" the progress is looked up in the player's own values, so the two players are
    // compared separately.
    load(R"(<obj type="cloud" id="1" app="A" key="K" cloud_major="p.level"/>)");
    for (const char* name : {"Ann", "Bob"}) {
        options().addPlayer(name);
        options().setPlayerInt("level", 3);
    }
    options().selectPlayer(0);
    ask("parse_load");
    options().selectPlayer(1);
    // Ann, player 0, has asked, but Bob is selected when the answer comes. It also numbers its
    // player 2, so neither the selection nor that number may decide where the id goes.
    answer("load", result(record("ann", "<o cur_player='2'><p2 level='9' ParseUserID='ann'/></o>")));
    // The joined text stands for an empty id for Bob and "ann" for player 0.
    EXPECT_EQ(options().getPlayerStr("ParseUserID") + options().getPlayerStrOf("ParseUserID", 0), "ann");
    EXPECT_EQ(options().getPlayerInt("level"), 3);

    // Bob's own record is looked up before his first save, and brings nobody else's values along.
    ask("parse_forced_save");
    // The record's p0 must land on Bob, who is player 1 here, and its p1 must not come along. So
    // Bob gets 7, while Ann keeps her 3: the level 9 that came for her while Bob was selected was
    // not applied.
    answer("load", result(record("bob", "<o max_player='1'><p0 level='7' ParseUserID='bob'/><p1 level='1'/></o>")));
    EXPECT_EQ(lastBody(*this, "save")["user"]["objectId"].text(), "bob");
    EXPECT_EQ(options().getPlayerStrOf("level", 0) + options().getPlayerStrOf("level", 1), "37");
    EXPECT_EQ(options().playerName(0) + options().playerName(1), "AnnBob");
    answer("save", result(""));

    // He has not seen what came while another was playing.
    ask("parse_load");
    // Bob's level 9 arrives while Ann is selected, so it is not shown to him. His later save must
    // not put his 7 over it, and the count stays at the one save made before.
    options().selectPlayer(0);
    answer("load", result(record("bob", "<o VersionLogic='1'><p0 level='9'/></o>")));
    options().selectPlayer(1);
    ask("parse_forced_save");
    EXPECT_THAT(network.bodies("save"), SizeIs(1));
}

TEST_F(CloudSave, NoPlayerIsLookedUpByTheNameOfAnotherOrOfNobody) {
    load(R"(<obj type="cloud" id="1" app="A" key="K" username="user" cloud_major="p.level">)" + hooks({"cloudnost"}) +
         "</obj>");
    // The 20 seconds exceed the interval between saves, so a screen change is free to start one.
    // The ASSERT leaves only this lambda when it fails, and the case goes on behind the call.
    const auto visit = [this](int screen) {
        clock.elapsedMs += 20'000;
        engine().navigation.nextScreenId = screen;
        run();
        ASSERT_TRUE(settle());
        run();
    };
    // As a script does before there is a player.
    set(1, {{"username", ""}}, "parse_load");
    EXPECT_EQ(fired("cloudnost"), 1);
    options().addPlayer("Ann");
    set(1, {{"username", "Ann"}}, "parse_load");
    answer("load", result(record("ann", "")));

    // Bob is the current player now, but the object's username still says "Ann", and after the
    // reload it is "user" from the scene. Neither is his name, so the two visits and the reload
    // must not add a lookup to Ann's single one.
    options().addPlayer("Bob");
    for (const int screen : {kOtherScreenId, kScreenId})
        visit(screen);
    game().reloadProject();
    ASSERT_TRUE(settle());
    visit(kOtherScreenId);
    EXPECT_THAT(network.bodies("load"), SizeIs(1));
    // In the first pass the script sets Bob's name and the screen change starts the lookup. In the
    // second the player is deleted with true as for a new game, no name is set again, and the
    // lookup must still go out under "Bob".
    for (const bool isNewGame : {false, true}) {
        if (isNewGame)
            options().deletePlayer(options().currentPlayer(), true);
        else
            object(1).setParam("username", "Bob");
        visit(isNewGame ? kOtherScreenId : kScreenId);
        EXPECT_EQ(lastBody(*this, "load")["user"]["name"].text(), "Bob");
        answer("load", result(record("bob", "")));
        // The save had only been waiting for the lookup, so it follows the load's answer without
        // being asked for again.
        answer("save", result(""));
        EXPECT_EQ(options().getPlayerStr("ParseUserID"), "bob");
    }
}

TEST_F(CloudSave, ANewGameIsUndoneByNoRecordThatItsPlayerHasSeen) {
    const auto play = [this](int level) {
        options().addPlayer("Ann");
        options().setPlayerInt("level", level);
    };
    const auto save = [this] {
        ask("parse_forced_save");
        // Keeps what went up, so that a case can later serve it as the state of the cloud.
        const std::string saved = lastBody(*this, "save")["data"]["content"].text();
        answer("save", result(""));
        return saved;
    };
    load(R"(<obj type="cloud" id="1" app="A" key="K" cloud_major="p.level"/>)");
    play(10);
    loadWith(record("ann", ""));
    const std::string old = save();
    options().deletePlayer(options().currentPlayer(), true);
    play(1);
    // Closed before its first save.
    restart();
    // The cloud still holds level 10 from before the new game. It is further than 1, but this
    // player has already had it, so it must not bring the old game back.
    loadWith(record("ann", old));
    EXPECT_EQ(options().getPlayerInt("level"), 1);
    const std::string anew = save();

    // On her other device, where something may have changed before the record comes.
    for (const auto& [what, value, level] : {std::tuple{"level", 11, 11}, {"gift", 1, 1}, {"gift", 0, 1}}) {
        GData former;
        ASSERT_TRUE(former.loadFromString(old));
        kill();
        // The old state is written between kill() and restart(), so the next start reads it from
        // disk. The ASSERT on level 10 makes sure of that.
        ASSERT_TRUE(former.save(host.folder / GOptions::kFile));
        restart();
        ASSERT_EQ(options().getPlayerInt("level"), 10);
        options().setPlayerInt(what, value);
        loadWith(record("ann", anew));
        EXPECT_EQ(options().getPlayerInt("level"), level) << what << value;
    }

    // Who has come further elsewhere meanwhile keeps that.
    options().deletePlayer(options().currentPlayer(), true);
    play(2);
    // Unlike the old record above, this one was not saved by the game here. Its level 12 is
    // progress made elsewhere and beats the 2 of the new game.
    loadWith(record("ann", R"(<o><p0 level="12"><cloud changes="other:1" counted="a/b"/></p0></o>)"));
    EXPECT_EQ(options().getPlayerInt("level"), 12);
}

TEST_F(CloudSave, WhatIsKeptBesideTheOptionsStaysWithTheGameThatWasPlayedHere) {
    load(R"(<obj type="cloud" id="1" app="A" key="K" cloud_major="p.level"/><obj type="image" id="2" persist="1"/>)");
    // The levels rise from 5 to 7, so each record is further than the one before and gets applied.
    // What differs is whose game it is: the second names another game and the third another
    // current player, so the image's stored x must go.
    for (const auto& [served, isKept] : {std::pair{"<o><p0 level='5'/></o>", true},
                                         {"<o><p0 level='6'><cloud game='1'/></p0></o>", false},
                                         {"<o cur_player='1'><p0 level='1'/><p1 level='7'/></o>", false}}) {
        object(2).setParam("x", "7");
        run();
        loadWith(record("ann", served));
        restart();
        // The third record arrives with cur_player 1, so player 0 is selected again before x is
        // read; 0 there means that the stored 7 was dropped.
        options().selectPlayer(0);
        run();
        EXPECT_EQ(object(2).x, isKept ? 7 : 0) << served;
    }
}

TEST_F(CloudSave, AnAgreementCountsAlsoWhileAnotherRequestRuns) {
    begin(R"(auto_apply="0")");
    loadWith(record("me", "<o level='12'/>"));
    // The load in this list never gets its answer. The agreement still has to take effect, so
    // level 12 is in the options and in the one save that goes out.
    for (const char* state : {"parse_load", "parse_forced_save", "parse_apply", "parse_idle"})
        ask(state);
    EXPECT_EQ(options().getInt("level"), 12);
    // The options are XML inside a JSON string, so the quotes in the body are preceded by
    // backslashes.
    EXPECT_THAT(network.bodies("save"), ElementsAre(HasSubstr(R"(level=\"12\")")));
    answer("save", result(""));

    // A window that still offers what was replaced since comes too late.
    options().setInt("level", 15);
    ask("parse_forced_save");
    answer("save", result(""));
    // The offer of level 12 was settled before and level 15 has gone up since. Agreeing to it
    // again must not bring 12 back.
    ask("parse_apply");
    EXPECT_EQ(options().getInt("level"), 15);
}

TEST_F(CloudSave, SavesGoOnAfterAReloadAndWhenAStartWithoutANetworkIsOver) {
    begin();
    ask("parse_load");
    answer("load", std::nullopt);
    clock.elapsedMs += 20'000;
    // As the first load failed, the save has to look up the record before it may send. Level 12 is
    // taken over first, and then the one save goes out.
    ask("parse_save");
    answer("load", result(record("me", "<o level='12'/>")));
    EXPECT_THAT(network.bodies("save"), SizeIs(1));
    game().reloadProject();
    ASSERT_TRUE(settle());
    options().setInt("level", 13);
    ask("parse_forced_save");
    EXPECT_THAT(network.bodies("save").back(), HasSubstr(R"(level=\"13\")"));
}

TEST_F(CloudSave, AConflictWaitsForThePlayerAndAnAnswerWithoutAnIdKeepsTheStoredOne) {
    begin(R"(auto_apply="0")");
    loadWith(record("me", ""));
    // A record without any id counts as no record, so cloudnost fires a second time and the "me"
    // of the first answer stays.
    loadWith("{}");
    EXPECT_EQ(fired("cloudnost"), 2);
    ask("parse_save");
    answer("save", result(record("me", "<o level='1'/>") + ',' + record("other", "<o level='2'/>")));
    EXPECT_EQ(fired("cloudaskst2"), 1);
    EXPECT_THAT(network.bodies("resolve"), IsEmpty());
    // Only the player's choice sends the resolve. Its answer names no id, which must not empty the
    // stored one.
    ask("parse_apply_server");
    answer("resolve", R"({"result":{}})");
    EXPECT_EQ(options().getPlayerStr("ParseUserID"), "me");
    EXPECT_EQ(stateOf(1), "parse_idle");
}

TEST_F(CloudSave, SavesWaitForTheLoadTheirTurnAndTheirInterval) {
    begin();
    ask("parse_forced_save");
    ask("parse_load");
    for (const char* state : {"parse_save", "parse_save", "parse_forced_save"})
        ask(state);
    EXPECT_THAT(network.bodies("save"), IsEmpty());
    answer("load", result(record("me", "")));
    EXPECT_EQ(stateOf(1), "parse_forced_save");
    // The interval runs from the sending, not from the answer: the answer comes after 14 seconds
    // and nothing follows yet, but one second later, at 15, the screen change sends the second
    // save.
    clock.elapsedMs += 14'000;
    answer("save", result(""));
    EXPECT_THAT(network.bodies("save"), SizeIs(1));

    clock.elapsedMs += 1000;
    // Values under "public." go into the record's user data without that prefix. The quotes check
    // the escaping through both XML and JSON.
    options().setPlayerStr("public.title", "Sir \"X\"");
    engine().navigation.nextScreenId = kOtherScreenId;
    run();
    ASSERT_THAT(network.bodies("save"), SizeIs(2));
    EXPECT_EQ(parseRecord(lastBody(*this, "save")["data"]["content"].text())->getInt("level"), 10);
    EXPECT_EQ(parseRecord(lastBody(*this, "save")["user"]["data"].text())->getStr("title"), "Sir \"X\"");
}

TEST_F(CloudSave, ASaveAsksAServerThatDoesNotAnswerOnlyOnce) {
    begin();
    ask("parse_load");
    answer("load", std::nullopt);
    std::size_t asked = 1;
    // Each save starts one new lookup, so the count goes from 1 to 2 and then 3. Neither a lost
    // answer nor a "{}" without a result allows the save itself.
    for (const std::optional<std::string>& late : {std::optional<std::string>(), std::optional<std::string>("{}")}) {
        clock.elapsedMs += 20'000;
        ask("parse_save");
        clock.elapsedMs += 60'000;
        answer("load", late);
        EXPECT_EQ(stateOf(1), "parse_idle");
        EXPECT_THAT(network.bodies("load"), SizeIs(++asked));
    }
    EXPECT_THAT(network.bodies("save"), IsEmpty());
}

TEST_F(CloudSave, WhatWasPlayedUntilTheGameIsClosedGoesUp) {
    begin();
    loadWith(record("me", ""));
    options().setPlayerInt("level", 11);
    // No state is asked for after the level changed to 11, so the close itself has to send the
    // save.
    game().close();
    EXPECT_THAT(network.bodies("save"), ElementsAre(HasSubstr(R"(level=\"11\")")));
}

TEST_F(CloudSave, WhatWasPlayedDuringASaveGoesUpAtTheCloseOnceThatIsAnswered) {
    for (const bool isInTime : {true, false}) {
        SCOPED_TRACE(isInTime);
        if (isInTime)
            begin();
        else
            restart();
        // The second pass counts its saves anew.
        network.requests.clear();
        loadWith(record("me", ""));
        options().setPlayerInt("level", 11);
        ask("parse_forced_save");
        options().setPlayerInt("level", 12);
        // Called while the close waits for the save that is under way. Answered in time, a second
        // save with level 12 can follow; otherwise the close gives up and the save with level 11
        // remains the last.
        network.whileAwaited = [&] {
            if (isInTime)
                (void)network.answer("save", result(""));
        };
        game().close();
        const std::vector<std::string> saves = network.bodies("save");
        ASSERT_THAT(saves, SizeIs(isInTime ? 2 : 1));
        EXPECT_THAT(saves.back(), HasSubstr(isInTime ? R"(level=\"12\")" : R"(level=\"11\")"));
    }
}

TEST_F(CloudSave, EventsAndThePatchFlagStayUntilASaveThatCarriedThemIsAnswered) {
    begin();
    loadWith(record("me", ""));
    const auto save = [&](std::optional<std::string> served, const char* buyMeanwhile = nullptr) {
        ask("parse_forced_save");
        // The purchase happens after the body has gone out, so it can appear only in a later save.
        if (buyMeanwhile)
            object<GCloud>(1).addPurchaseEvent({{"product_id", buyMeanwhile}});
        answer("save", served);
        const JsonView user = lastBody(*this, "save")["user"];
        std::string carried = user["patched"].isTrue() ? "patched" : "";
        for (const JsonView& event : user["stats"].items())
            carried += ' ' + event["params"].at(0)["value"].text();
        return carried;
    };
    // The answer brings a patch while "coins" is bought, and the next save reports both. That
    // answer is lost, so the third save reports them again, this time with success. "gems", bought
    // during the third, follows alone in the fourth, with the leading space that the joining
    // leaves.
    EXPECT_EQ(save(result(record("me", "", R"(<p><field key="lives" value="7"/></p>)")), "coins"), "");
    EXPECT_EQ(options().getInt("lives"), 7);
    EXPECT_EQ(save(std::nullopt), "patched coins");
    EXPECT_EQ(save(result(""), "gems"), "patched coins");
    EXPECT_EQ(save(result("")), " gems");
    EXPECT_EQ(save(result("")), "");
}

TEST_F(CloudSave, EachPlayerTellsOfHisOwnPatches) {
    begin();
    for (const char* name : {"ann", "bob"}) {
        options().addPlayer(name);
        options().setPlayerStr("ParseUserID", name);
    }
    // In the first round each player receives the gift in the answer, so his own save cannot
    // mention it yet; Bob's must not mention Ann's either. In the second round each save reports
    // it, and the count stays at 1.
    for (const bool isTold : {false, true}) {
        for (const int player : options().players()) {
            options().selectPlayer(player);
            const std::string id = options().playerName(player);
            loadWith(record(id, ""));
            EXPECT_EQ(save(result(record(id, "", isTold ? "" : kGift)))["user"]["patched"].isTrue(), isTold) << id;
            EXPECT_EQ(options().getPlayerInt("redeem_patch.num"), 1) << id;
        }
    }
}

TEST_F(CloudSave, ThePatchOfTheLastRunIsToldUnlessItsSaveGotThrough) {
    begin();
    for (const bool isOldGame : {false, true}) {
        for (const bool gotThrough : {false, true}) {
            SCOPED_TRACE(formatText("old game %d, got through %d", isOldGame, gotThrough));
            loadWith(record("me", ""));
            // This content left before the gift arrived, so it is what the server holds if the
            // next save never reaches it.
            const std::string before = save(result(record("me", "", kGift)))["data"]["content"].text();
            // Imitates options in which the pending report is kept as the global was_parse_patch
            // instead of with the player.
            if (isOldGame) {
                options().setPlayerStr("cloud.patched", "");
                options().setInt("was_parse_patch", 1);
            }
            const JsonView last = save(std::nullopt);
            EXPECT_TRUE(last["user"]["patched"].isTrue());
            // The answer to the last save was lost either way. Only the record served after the
            // restart shows whether that save arrived: with its content the report is done, with
            // the earlier one it has to be repeated.
            GData stored;
            ASSERT_TRUE(stored.loadFromString(gotThrough ? last["data"]["content"].text() : before));
            // Another device has saved the game since, and has nothing to tell.
            if (!isOldGame)
                stored.setValue("p0.cloud.patched", "0");
            restart();
            loadWith(record("me", stored.toXml()));
            EXPECT_EQ(save(result(""))["user"]["patched"].isTrue(), !gotThrough);
            clock.elapsedMs += 60'000;
        }
    }
}

TEST_F(CloudSave, APatchGoesOnlyWithTheRecordThatItCameWith) {
    begin();
    loadWith(record("me", "<o level='5'/>", kGift));
    (void)save(result(record("me", "", kGift)));
    EXPECT_EQ(options().getPlayerInt("redeem_patch.num"), 1);
    // This record already contains the redeemed gift, so taking over level 30 leaves the count at
    // 1 instead of raising it.
    loadWith(R"({"data":"<o level='30'><p0><redeem_patch num='1'/></p0></o>","user":{"objectId":"me"}})");
    EXPECT_EQ(storedLevel(), 30);
    EXPECT_EQ(options().getPlayerInt("redeem_patch.num"), 1);

    // The gift belongs to a record at level 5, behind the local 30. The record of "other" at level
    // 40 then replaces the options without a gift of its own, so the count drops to 0.
    loadWith(record("me", "<o level='5'/>", kGift));
    loadWith(record("me", "<o level='5'/>") + ',' + record("other", "<o level='40'/>"));
    EXPECT_EQ(storedLevel(), 40);
    EXPECT_EQ(options().getPlayerInt("redeem_patch.num"), 0);
}

TEST_F(CloudSave, EveryBadAnswerEndsInTheErrorHookWithTheObjectIdle) {
    begin();
    int errors = 0;
    // Covers a lost and an empty answer, JSON of the wrong shape, cut-off JSON, errors as an
    // object and as JSON inside a string, and 100,000 open brackets, which could exhaust the stack
    // of a parser that recurses without a limit.
    for (const std::optional<std::string>& served : std::initializer_list<std::optional<std::string>>{
             std::nullopt, "", "[1]", "7", R"({"result":[{"data")", R"({"result":"x"})", R"({"error":{}})",
             R"({"error":"{\"errorCode\":-7}"})", std::string(100'000, '[')}) {
        ask("parse_load");
        answer("load", served, 400);
        EXPECT_EQ(fired("clouderrst"), ++errors) << served.value_or("none");
        EXPECT_EQ(stateOf(1), "parse_idle");
    }
    // Of the nine answers, just the one with an errorCode fires this hook, in addition to the
    // general one.
    EXPECT_EQ(fired("cloudparseerrorver"), 1);
    // Even with a known id a save stays back as long as no load has succeeded, since what the
    // server holds is unknown.
    options().setPlayerStr("ParseUserID", "me");
    ask("parse_forced_save");
    EXPECT_THAT(network.bodies("save"), IsEmpty());
}

TEST_F(CloudSave, WithoutAServerOrKeysNothingIsSentAndAScriptThatRetriesDoesNotHang) {
    media.config.set("Cloud", "url", "");
    // The error hook of object 1 starts the same load again, so an error reported at once could
    // loop for ever. Object 2 has a key but no app.
    load(
        R"(<obj type="cloud" id="1" app="A" key="secret" cloud_major="level"><clouderrst obj="1" st="parse_load"/></obj>
            <obj type="cloud" id="2" key="secret" cloud_major="level"/>)");
    engine().debugMode = true;
    ask("parse_load");
    object(2).state("parse_load");
    EXPECT_THAT(network.requests, IsEmpty());
    // In debug mode the request is written to a file although it is not sent, while the log shows
    // the key only as asterisks.
    EXPECT_THAT(workingFolder.read("parse_req.log"), StartsWith(R"({"api")"));
    EXPECT_EQ(stateOf(2), "parse_idle");
    EXPECT_THAT(log.text, AllOf(HasSubstr("GCloud::Post app=  , key= ***"), Not(HasSubstr("secret"))));
}

TEST_F(CloudSave, TheOptionsTalkOnlyToAHostThatIsNamedAndTakeARefusalAsAnError) {
    load("", R"(surl="3")");
    options().state("send_options");
    EXPECT_THAT(network.requests, IsEmpty());
    options().state("check_server");
    // The body would set lives to 7 if it were applied. Status 500 has to keep it out, so lives
    // stays 0.
    answer("text3?r=", R"(<p><field key="lives" value="7"/></p>)", 500);
    EXPECT_EQ(options().getInt("lives"), 0);
}

} // namespace
} // namespace tessarine::viewer::social
