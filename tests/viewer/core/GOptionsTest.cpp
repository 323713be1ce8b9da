/*
 * Checks how options keep players and values, when and how they reach the disk, and what happens
 * when the files there are broken, blocked or outdated. Scenes run in a SceneRig whose folder
 * stands for the player's disk, so a test can prepare options.xml or options.bak before the load
 * and read them after a kill or a close. Paths that begin with "p." lead to the current player,
 * who is stored under p0, p1 and so on. Two tests leave the scene out and drive the counting of
 * launches and play time on a bare OptionsStore.
 */
#include "viewer/core/options/GOptions.h"
#include "tests/support/viewer/SceneRig.h"
#include "viewer/core/options/SaveObstacle.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

/// Stands for both the name field and the list of players.
struct Form : GObject, ITextField, ITextList {
    static constexpr ClassInfo kClass{"Form", "form", TypeCode{1001}};
    using GObject::GObject;
    std::string getText() const override { return text; }
    std::string getDefaultText() const override { return getParamStr("default"); }
    void setText(const std::string& value, Origin) override { text = value; }
    // Keeps what the options last handed to the list, so that a test can look at both the names
    // and the chosen row.
    void setRows(const std::vector<std::string>& names, int row) override { rows = names, selected = row; }
    int selectedRow() const override { return selected; }

    std::string text;
    std::vector<std::string> rows;
    int selected = -1;
};

// The 3 lives are the design's value, so a different number shows that a file, a patch or a script
// has had its say.
constexpr const char* kOptions = R"(<obj id="1" type="options" lives="3"/>)";

TEST(GOptions, ManagesPlayersThroughAFieldAndAList) {
    SceneRig rig;
    rig.engine().factory.Register<Form>();
    rig.load(R"(<obj id="1" type="options" edit="2" table="2"><dupl_st obj="3" st="taken"/></obj>
        <obj id="2" type="form" default="Очень длинное имя нового игрока"/><obj id="3" type="machine"><st id="a"/><st id="taken"/></obj>)");
    auto& options = rig.object<GOptions>(1);
    auto& form = rig.object<Form>(2);
    // The third name differs from the first in case alone. It adds no row, but chooses Ann's row 0
    // and sends the state "taken".
    for (const char* name : {"Ann", "Bob", "ANN"}) {
        form.text = name;
        options.state("add");
    }
    EXPECT_THAT(form.rows, ElementsAre("Ann", "Bob"));
    EXPECT_EQ(form.selected, 0);
    EXPECT_EQ(rig.stateOf(3), "taken");

    options.state("delete");
    // With one player left, a further delete changes nothing, so Bob stays.
    options.state("delete");
    EXPECT_THAT(form.rows, ElementsAre("Bob"));
    options.setParam("p.score", "5");
    // Bob is still p1 after p0 is gone: deleting a player does not renumber the others.
    EXPECT_EQ(options.getStr("p1.score"), "5");
    options.state("clear_player");
    // Clearing empties the score and leaves the name, so the joined text is just "Bob".
    EXPECT_EQ(options.getPlayerStr("name") + options.getPlayerStr("score"), "Bob");

    // The first generated name ends in 0 and is added, so the second must go on to 1.
    for (const char* state : {"generate", "add", "generate"})
        options.state(state);
    // The last two letters of the default give way to the blank and the number, which keeps the
    // name at 31 letters. The cut has to count letters, since each Cyrillic one takes two bytes in
    // UTF-8.
    EXPECT_EQ(form.text, "Очень длинное имя нового игро 1");

    rig.kill();
    GData saved;
    ASSERT_TRUE(saved.load(rig.host.folder / "options.xml", true));
    // No save was asked for before the kill, so adding the player must have written the file by
    // itself.
    EXPECT_EQ(saved.getValue("p2.name"), "Очень длинное имя нового игро 0") << "a player is there at once";
}

TEST(GOptions, KnowAPlayerByHisNameHoweverItsLettersAreWritten) {
    SceneRig rig;
    rig.host.folder.write("options.xml",
                          R"(<obj cur_player="0" max_player="2"><p0 name="Anna"/><p1 name="anna"/></obj>)");
    rig.load(kOptions);
    auto& options = rig.object<GOptions>(1);
    // An exact match comes before one that ignores case, or the second of the two could no longer
    // be reached. "ANNA" matches neither exactly and gets the first.
    EXPECT_EQ(options.addPlayer("anna"), 1) << "an old save has both";
    EXPECT_EQ(options.addPlayer("ANNA"), 0);
    EXPECT_EQ(options.addPlayer("Anna "), 0) << "nobody sees the blank";
    // Whichever side is evaluated first adds the player and the other has to find him, so each of
    // the five pairs adds one to the two from the file.
    for (const auto& [name, same] :
         {std::pair("Ольга", "ольга"), {"özil", "Özil"}, {"Νίκος", "ΝΊΚΟΣ"}, {"łucja", "Łucja"}, {"Đức", "đứC"}})
        EXPECT_EQ(options.addPlayer(name), options.addPlayer(same)) << name;
    EXPECT_EQ(options.countPlayers(), 7);
}

// The script notes the current player in "me" before each add. When "ann" turns out to be taken,
// the options have moved to Ann, and the state "taken" sets the noted player again, which is Bob.
TEST(GOptions, LetAScriptStayWithThePlayerWhoHasTypedATakenName) {
    SceneRig rig;
    rig.engine().factory.Register<Form>();
    rig.load(R"(<obj id="1" type="options" edit="2"><dupl_st obj="3" st="taken"/></obj><obj id="2" type="form"/>
        <obj id="3" type="machine"><st id="idle"/><st id="taken"><set obj="1" par="cur_player" obj2="3" par2="me"/></st>
            <st id="add"><set obj="3" par="me" obj2="1" par2="cur_player"/><set obj="1" st="add"/></st></obj>)");
    for (const char* name : {"Ann", "Bob", "ann"}) {
        rig.object<Form>(2).text = name;
        rig.object(3).state("add");
    }
    EXPECT_EQ(rig.object<GOptions>(1).getPlayerStr("name"), "Bob");
}

TEST(GOptions, ABrokenFileGivesWayToTheBackupAndAFailedLoadLosesNothing) {
    SceneRig rig;
    rig.host.folder.write("options.xml", "<obj lives=");
    rig.host.folder.write("options.bak", R"(<obj lives="2"/>)");
    rig.load(kOptions);
    auto& options = rig.object<GOptions>(1);
    EXPECT_THAT(rig.log.errors, HasSubstr("options.xml"));
    // There is no such file. The load has to report that and leave the present values alone, so
    // lives is still the 2 of the backup.
    EXPECT_FALSE(options.load("save_00007.xml", false));
    EXPECT_EQ(options.getInt("lives"), 2);
    // The broken text began with this character, so any other beginning shows that it no longer
    // stands in the file.
    EXPECT_FALSE(rig.host.folder.read("options.xml").starts_with('<'));
}

TEST(GOptions, WhatAScriptSetsOutlivesAKillThoughItIsNotWrittenInEveryFrame) {
    SceneRig rig(R"(<obj id="1" type="options"/><obj id="2" type="machine"><st id="idle"/>
        <st id="dress"><set obj="1" par="p.hat" val="7"/></st>
        <st id="count"><set obj="1" par="n" op="+" val="1"/><wait tm="10" go="count"/></st></obj>
        <obj id="3" type="counter" max="9" level="coins"/>)");
    // Reads the file from the disk on each call, so it sees what a kill would leave behind and not
    // what the game holds in memory.
    const auto saved = [&](const char* path) {
        GData options;
        EXPECT_TRUE(options.load(rig.host.folder / "options.xml", true));
        return options.getValueInt(path);
    };
    rig.object(2).state("dress");
    rig.step(3100);
    EXPECT_EQ(saved("p0.hat"), 7);
    rig.object(3).state("inc");
    rig.step(5000);
    // The counter stores its level among the options under "coins", and that change has to reach
    // the disk without a save too.
    EXPECT_EQ(saved("coins"), 1);
    rig.object(1).setParam("p.shop.keys", "2");
    rig.step(5000);
    EXPECT_EQ(saved("p0.shop.keys"), 2);
    rig.object(1).setParam("param", "shop");
    rig.object(1).state("delete_node");
    rig.object(1).setParam("param", "hat");
    rig.object(1).state("delete_node");
    rig.step(5000);
    // A deleted node reads as 0. Both the nested node and the plain value have to vanish from the
    // file, not just from memory.
    EXPECT_EQ(saved("p0.shop.keys"), 0);
    EXPECT_EQ(saved("p0.hat"), 0);

    rig.object(2).state("count");
    int writes = 0;
    for (int last = 0, second = 0; second < 60; ++second) {
        rig.step(1000);
        writes += std::exchange(last, saved("n")) != last ? 1 : 0;
    }
    EXPECT_GT(saved("n"), 2000);
    // The script changes n more than 2000 times in this minute. Twelve writes make one in five
    // seconds on average.
    EXPECT_LE(writes, 12);
}

TEST(GOptions, AFileThatCannotBeReadIsNeverWrittenOver) {
    for (const char* blocked : {"options.xml", "options.bak"}) {
        for (const bool triesAgain : {true, false}) {
            SCOPED_TRACE(std::string(blocked) + (triesAgain ? " for a while" : ""));
            SceneRig rig;
            const std::filesystem::path folder = rig.host.folder.path();
            rig.host.folder.write("options.bak", R"(<obj lives="2"/>)");
            // If the backup is the blocked file, this replaces the text written above, so the
            // blocked one holds 9 lives in either case.
            rig.host.folder.write(blocked, R"(<obj lives="9"/>)");
            // A folder of that name cannot be read either.
            std::filesystem::rename(folder / blocked, folder / "held");
            std::filesystem::create_directory(folder / blocked);
            const auto letGo = [&] {
                std::filesystem::remove(folder / blocked);
                std::filesystem::rename(folder / "held", folder / blocked);
            };
            if (triesAgain) {
                // The service is asked when a file cannot be read. It clears the way and returns
                // true, upon which the load tries again and finds the 9 lives.
                rig.engine().services.registerService<SaveObstacle>([&](const std::string&) {
                    letGo();
                    return true;
                });
                rig.load(kOptions);
                EXPECT_EQ(rig.object<GOptions>(1).getInt("lives"), 9);
                continue;
            }
            // Nobody is there to clear the way, so the load gives up with an error rather than
            // begin with fresh options that would later replace the player's.
            EXPECT_THROW(rig.load(kOptions), std::runtime_error);
            EXPECT_EQ(rig.host.exitCode, EXIT_FAILURE);
            letGo();
            // The file is readable again by now. Closing must still not write, because what the
            // game holds was never read from it.
            rig.game().close();
            EXPECT_EQ(rig.host.folder.read(blocked), R"(<obj lives="9"/>)");
            // A new options.xml would be as bad as an overwritten backup, since it would be read
            // in the backup's place at the next start.
            EXPECT_FALSE(std::filesystem::exists(folder / "options.xml") && blocked == std::string_view("options.bak"));
        }
    }
}

TEST(GOptions, AnObjectThatIsKeptWhenClosedIsNotWrittenOverUnreadEither) {
    SceneRig rig;
    constexpr const char* kObject = R"(<obj id="2" type="image" persist="1" x="5"/>)";
    rig.load(kOptions + std::string(kObject));
    rig.object(2).setParam("x", "70");
    rig.game().close();
    rig.kill();
    const std::filesystem::path file = rig.host.folder.path() / "obj_2.xml";
    std::filesystem::rename(file, rig.host.folder.path() / "held");
    std::filesystem::create_directory(file);
    ASSERT_TRUE(rig.start());
    // The start itself succeeds, and the exit code alone tells that the object's file could not be
    // read.
    EXPECT_EQ(rig.host.exitCode, EXIT_FAILURE);
    std::filesystem::remove(file);
    std::filesystem::rename(rig.host.folder.path() / "held", file);
    ASSERT_TRUE(rig.start());
    // Had the blocked run stored its own x, the designed 5 would have taken the place of the 70.
    EXPECT_EQ(rig.object(2).x, 70);
}

TEST(GOptions, WhatIsSetOnEitherOfTwoObjectsStays) {
    SceneRig rig(R"(<obj id="1" type="options"/><obj id="2" type="options"/>)");
    for (const auto& [id, path] : {std::pair{1, "p.door"}, {2, "p.key"}}) {
        rig.object(id).setParam(path, "1");
        // 3 - id is the other of the two objects, so a value set on one is saved through its
        // neighbour.
        rig.object(3 - id).state("save");
        rig.kill();
        ASSERT_TRUE(rig.start());
        EXPECT_EQ(rig.object(1).getParam(path) + rig.object(2).getParam(path), "11") << path;
    }
    EXPECT_EQ(rig.object(1).getParam("p.door"), "1");

    // The game's time passes once, however often either begins anew.
    for (int minute = 0; minute < 10; ++minute) {
        rig.step(60'000);
        for (const int id : {1, 2})
            rig.object(id).state("init");
    }
    // Ten steps of a minute give 10. If each object counted for itself it would be 20, and a count
    // that began anew with "init" would fall short.
    EXPECT_EQ(rig.object(1).getParam("r_playtime"), "10");
}

TEST(GOptions, ResetReturnsToTheSceneParameters) {
    SceneRig rig(kOptions);
    // The second round shows that neither the change nor the reset has altered the scene's own
    // parameters.
    for (int round = 0; round < 2; ++round) {
        rig.object<GOptions>(1).setInt("lives", 0);
        rig.object(1).state("reset");
        EXPECT_EQ(rig.object(1).getParam("lives"), "3");
    }
}

TEST(GOptions, CountsDaysInARowAcrossTheNewYear) {
    constexpr std::int64_t kDay = 86'400;
    constexpr std::int64_t kLastNoonOf2021 = 1'640'952'000;
    OptionsStore options;
    // The days are counted from the last of December. A second launch on day 0 leaves the row at
    // 2, the first of January makes it 3, and after the gap on day 2 it begins again at 1.
    for (const auto& [day, inARow] : {std::pair{-1, 1}, {0, 2}, {0, 2}, {1, 3}, {3, 1}}) {
        PlayTime::countLaunch(options, kLastNoonOf2021 + day * kDay);
        EXPECT_EQ(options.getInt("r_days"), inARow) << day;
    }
    EXPECT_EQ(options.getInt("r_launches"), 5);
}

TEST(GOptions, AClockThatIsSetBackTakesNoPlayTime) {
    constexpr std::int64_t kStart = 1'640'952'000;
    constexpr std::int64_t kHour = 3600;
    OptionsStore options;
    options.setInt("r_playtime", -400);
    PlayTime time;
    // The hour from 0 to 1 counts 60 minutes, the jump back to -8 counts nothing, and the hour to
    // -7 adds 60 more. The sum is 120, so the negative number from the store was taken as 0.
    for (const std::int64_t hour : {0, 1, -8, -7})
        time.update(options, kStart, kStart + hour * kHour);
    EXPECT_EQ(options.getInt("r_playtime"), 120);
    EXPECT_EQ(options.getInt("r_hours"), 0);
}

TEST(GOptions, ASaveThatWasCopiedFromADiscIsWrittenAgain) {
    SceneRig rig;
    const std::filesystem::path file = rig.host.folder.path() / "options.xml";
    rig.host.folder.write("options.xml", R"(<obj lives="2"/>)");
    // Files copied from a disc may be marked read-only. The options have to replace such a file
    // when the game closes, or the 7 lives would be lost.
    std::filesystem::permissions(file, std::filesystem::perms::owner_read);
    rig.load(kOptions);
    rig.object<GOptions>(1).setInt("lives", 7);
    rig.game().close();
    GData saved;
    ASSERT_TRUE(saved.load(file, true));
    EXPECT_EQ(saved.getInt("lives"), 7);
}

TEST(GOptions, AppliesOnlyNewPatchesOfItsDevice) {
    // Answers from memory: post() reports completion at once, so setHandler() has to come before
    // it, and the whole exchange is over when the state "send_options" returns.
    struct Server final : IGHTTP {
        void setHandler(IGHTTPHandler* listener) override { handler = listener; }
        void open(const std::string&, float) override {}
        void post(std::string_view, const Headers&) override { handler->OnComplete(*this); }
        void send() override {}
        std::string_view getData() const override {
            // The first device patch, number 2, is meant for this device and sets 7 lives. Number
            // 1 has the same device but is older, and number 5 is newer but for another device, so
            // a 0 in lives would betray either.
            return R"(<r><field key="a.b" value="1"/><field key="p.coins" value="5"/>
                <redeemPatch><field key="gold" value="9"/></redeemPatch>
                <devPatch id="2" devID="NOT_DEFINED_ID"><field key="lives" value="7"/></devPatch>
                <devPatch id="1" devID="NOT_DEFINED_ID"><field key="lives" value="0"/></devPatch>
                <devPatch id="5" devID="other"><field key="lives" value="0"/></devPatch></r>)";
        }
        IGHTTPHandler* handler = nullptr;
    };
    SceneRig rig(kOptions);
    rig.media.config.set("Statistics", "Host", "https://example.org");
    rig.engine().createHttp = [] { return std::make_unique<Server>(); };
    rig.object(1).state("send_options");
    // "p.coins" has gone to the current player p0, "devPatch" remembers the highest number
    // applied, and the redeemed field is kept in a list of its own under the player.
    for (const auto& [path, value] : {std::pair{"a.b", "1"},
                                      {"p0.coins", "5"},
                                      {"lives", "7"},
                                      {"devPatch", "2"},
                                      {"p.redeem_patch.patch0.key", "gold"}})
        EXPECT_EQ(rig.object(1).getParam(path), value) << path;
}

} // namespace
} // namespace tessarine::viewer
