#include "common/formats/ConfigScrambling.h"
#include "common/formats/LittleEndian.h"
#include "project/model/items/Scene.h"
#include "tests/journeys/online/OnlineJourney.h"
#include "tests/support/project/TestEditor.h"

#include <numeric>

namespace tessarine::test {
namespace {

using namespace testing;

// The first four bytes hold, lowest byte first, the sum of all bytes after them, modulo 2^32. The
// bytes 1, 2, 3 would thus follow 06 00 00 00. Taking each byte as unsigned matters, since 0xFF
// has to add 255 and not -1. The body must have at least four bytes.
bool hasRightChecksum(const QByteArray& body) {
    const auto add = [](std::uint32_t sum, unsigned char byte) { return sum + byte; };
    return readLittleEndian32(body.toStdString(), 0) == std::accumulate(body.begin() + 4, body.end(), 0U, add);
}

TEST_F(OnlineJourney, AnEventThatTheServerRefusedArrivesAfterARestart) {
    enableDebugMode();
    project.configure("Statistics", "Url", server.url("/stats"));
    server.serve("/stats", {"ok"});
    project.addScreen(button("Win", enter(1, "event")) + R"(<obj id="1" type="flurryobject" nm="f"/>)" +
                      button("Name it", change(1, "event", "dragon_slain")));
    // Counts requests that the server refused as well, so a repeated event raises it from 1 to 2.
    const auto arrivals = [&] {
        return std::ranges::count_if(server.requests("/stats"),
                                     [](const HttpRequest& each) { return each.body.contains("dragon_slain"); });
    };
    ASSERT_TRUE(start());
    ASSERT_TRUE(waitUntil([&] { return holds(userFolder() + "/tvmstat.db", R"(st="3")"); }));
    // The event gets its name before Win sends it, and that name is what arrivals looks for.
    click("Name it");
    click("Win");
    // The log proves that the event was recorded, so the quit below has something to deliver.
    ASSERT_TRUE(waitUntil([&] { return holds(project.folder() + "/flurry.log", "dragon_slain :  t_log_cal"); }));
    // In place before the quit, so the delivery at the end of the run is answered with an error
    // and the game has to keep the event.
    server.fault = StandInServer::Fault::Error500;
    ASSERT_TRUE(game.quit()) << game.output();
    ASSERT_TRUE(waitUntil([&] { return arrivals() == 1; }));

    server.fault = StandInServer::Fault::None;
    ASSERT_TRUE(start());
    // Win was not clicked in this run, so the second arrival is the kept event.
    ASSERT_TRUE(waitUntil([&] { return arrivals() == 2; }));
    for (const HttpRequest& request : server.requests("/stats")) {
        EXPECT_TRUE(hasRightChecksum(request.body));
        // The length 5 takes in the zero that ends the literal: bytes 6 to 9 hold the name and
        // byte 10 closes it.
        EXPECT_EQ(request.body.mid(6, 5), QByteArray("Game", 5));
    }
}

TEST_F(OnlineJourney, TheOptionsTakeAPatchAndAreUploadedAlsoWhenBroken) {
    project.configure("Statistics", "Host", server.url(""));
    project.configure("Parameters", "param1_name", "surl");
    // The value is the id of the text added below, whose content is the address of the patch.
    project.configure("Parameters", "param1_value", "1");
    project.addText(1, {server.url("/patch")});
    server.serve("/patch", {R"(<p><field key="lives" value="7"/></p>)"});
    server.serve("/ev/", {"ok"});
    // Made first, so that start() waits for it. The order in which the operands of + are evaluated
    // is open in C++, and the places follow the order of the calls.
    const QString check = button("Check", enter(kOptionsId, "check_server"));
    project.addScreen(check + button("Send", enter(kOptionsId, "send_options")));
    ASSERT_TRUE(start());
    click("Check");
    ASSERT_TRUE(game.awaitOption("lives", "7"));
    click("Send");
    ASSERT_TRUE(server.awaitRequests("/ev/getData/dt.php?id=NOT_DEFINED_ID", 1));
    // The uploaded options already contain the patched value, so the patch was applied to the
    // options themselves and not just shown.
    EXPECT_TRUE(server.requests("/ev/").first().body.contains(R"(lives="7")"));
    ASSERT_TRUE(game.quit());

    // The game has quit, so it cannot replace the broken file with a sound one before the next
    // start reads it.
    ASSERT_TRUE(writeFile(game.optionsFile(), QByteArray("<obj lives=")));
    ASSERT_TRUE(start());
    ASSERT_TRUE(server.awaitRequests("/ev/getData/dt.v2.php?folder=badOptions", 1));
    // The broken content arrives byte for byte, without a click, as part of starting.
    EXPECT_EQ(server.requests("/ev/").last().body, "<obj lives=");
}

TEST_F(OnlineJourney, AServedConfigurationShowsAnAdOnEverySecondVisit) {
    enableDebugMode();
    project.configure("Advertisement", "ConfigUrl", server.url("/ads"));
    // qCompress() puts four bytes with the length in front of the zlib stream, and mid(4) takes
    // them off to leave the plain stream.
    const QByteArray stream = qCompress(R"({"game":"served","placements":{"shop":{"showSkip":2}}})").mid(4);
    server.serve("/ads", {QByteArray::fromStdString(scrambledByLength(stream.toStdString()))});
    project.addGlobalObjects(
        R"(<obj id="1" type="flurryobject" nm="f"/><obj id="2" type="mobileapptracker" nm="t" aid="tutorial"/>
        <obj id="3" type="googleplus" nm="g"/><obj id="4" type="odnoklassniki" nm="o"/><obj id="5" type="twitter" nm="w"/>)");
    const QString track = button("Track", change(1, "event", "flush") + enter(2, "track_action") + enter(1, "event"));
    project.addScreen(track + button("Shop", {}, toScreen(1)));
    project.addScreen(
        button("Back", {}, toScreen(0)) +
        R"(<obj id="6" type="ad" nm="ad" scrType="1" adname="shop" days="999" timeout="50"><prov obj="1"/>)" +
        counted("chgsttest") + counted("chgstfailed") + "</obj>");
    ASSERT_TRUE(start());
    // Every analytics event writes the log out.
    const QString log = project.folder() + "/viewer.log";
    // The comma runs a click on Track before each look at the log, so every round of waiting also
    // causes the log to be written out.
    ASSERT_TRUE(
        waitUntil([&] { return click("Track"), holds(log, "game[served]") && holds(log, "actionID[tutorial]"); }));
    // With the log written out, a global object whose type the Viewer could not create would have
    // left this message.
    EXPECT_FALSE(holds(log, "creator for class"));

    // showSkip is 2, so an ad comes on visits one and three: the counts after four visits are 1,
    // 1, 2, 2.
    for (const char* shows : {"1", "1", "2", "2"}) {
        click("Shop");
        ASSERT_TRUE(awaitButton("Back"));
        ASSERT_TRUE(game.awaitOption("chgstfailed", shows));
        click("Back");
        ASSERT_TRUE(awaitButton("Shop"));
        // Read after the way back. On visits two and four the awaited count is there from the
        // start, and the detour gives a surplus ad time to be counted.
        EXPECT_EQ(game.option("chgsttest"), shows);
    }
}

/// With the editor's own model and catalogue, so that only what a designer can set reaches the build.
void buildAchievementsScreen(const QString& projectFile, int tableId, int buttonId) {
    TestEditor editor;
    ASSERT_TRUE(editor.storage.openProject(projectFile));
    // The row and the centre are put beside this button, under the same parent.
    level::SceneObject& earn = *editor.layout().findObject(buttonId);
    level::SceneObject& scene = *earn.parentObject();
    const auto idOf = [](const level::SceneObject& object) { return QString::number(object.id()); };
    level::SceneObject& row = editor.addObject(scene, "achievementitem", "row", {{"x", "0"}, {"y", "0"}});
    // Parts of the row are tied to it by id, so each is added first and its id then entered under
    // the key that the row expects.
    row.setPropertyValueSilently("ico", idOf(editor.addObject(row, "image", "icon", {{"x", "-180"}, {"y", "0"}})));
    for (const auto& [key, y] : {std::pair{"name", "-35"}, {"desc", "0"}})
        row.setPropertyValueSilently(
            key, idOf(editor.addObject(
                     row, "text", key,
                     {{"x", "-120"}, {"y", y}, {"w", "300"}, {"h", "35"}, {"fs", "20"}, {"fc1", "ffffffff"}})));

    // The achievement that the centre awards is second, the one in row 1 of the list. That lets
    // the test tell it from the untouched row 0.
    level::SceneObject& center = editor.addObject(
        scene, "gamecenter", "center",
        {{"loctable", QString::number(tableId)}, {"loctemplate", idOf(row)}, {"achievement", "second"}});
    // A flat list in which b opens and e closes each entry, so the order carries the meaning and
    // keys may repeat.
    center.setAddedProperties({{"ach", "b"},
                               {"achID", "first"},
                               {"achText", "1"},
                               {"ach", "e"},
                               {"ach", "b"},
                               {"achID", "second"},
                               {"achText", "2"},
                               {"ach", "e"}});
    const auto switchTo = [&](const char* state) {
        return level::PropertyList{{"nst", "b"}, {"obj", idOf(center)}, {"st", state}, {"nst", "e"}};
    };
    // Earning comes before the list is filled, so the list already shows the new state. The other
    // button, which must have the next id, just fills the list.
    earn.setAddedProperties(switchTo("achievement") + switchTo("local"));
    editor.layout().findObject(buttonId + 1)->setAddedProperties(switchTo("local"));
    ASSERT_TRUE(editor.storage.saveProject());
}

TEST_F(OnlineJourney, AnEarnedAchievementTurnsOpaqueInTheBuildAndStaysSo) {
    const QColor earned(255, 200, 0);
    const QColor pale(166, 136, 22);
    project.addImage(1, GameProject::disc(64, earned));
    project.addText(1, {"First steps", "Finish a level"}, {1}, {1});
    project.addText(2, {"Dragon slayer", "Beat the dragon"}, {1}, {1});
    // A statement of its own gives Earn the id 100 and List 101, as buildAchievementsScreen()
    // expects.
    const QString earn = button("Earn", {});
    project.addScreen(earn + button("List", {}) + rowsTable(1));
    // The editor opens the project from disk, so it has to be written here and not by start().
    project.write();
    buildAchievementsScreen(project.projectFile(), 1, 100);
    const QString build = game.exportBuild(project.projectFile());
    // The offset repeats the x of -180 that the icon has in the row.
    const auto icon = [](int row) { return rowMiddle(row) - QPoint(180, 0); };

    // Starts the exported build directly. The fixture's start() would play the project folder and
    // write over what the editor saved.
    ASSERT_TRUE(game.start(build));
    click("List");
    // Seen pale before the click, so the full colour afterwards is the effect of earning.
    ASSERT_TRUE(game.awaitColour(icon(1), pale));
    click("Earn");
    EXPECT_TRUE(game.awaitColour(icon(1), earned));
    ASSERT_TRUE(game.quit()) << game.output();

    ASSERT_TRUE(game.start(build));
    click("List");
    EXPECT_TRUE(game.awaitColour(icon(1), earned));
    // The other achievement is still pale after the restart, so the kept state belongs to the
    // earned one and not to the whole list.
    EXPECT_TRUE(game.awaitColour(icon(0), pale));
    game.keepPicture("achievements");
}

} // namespace
} // namespace tessarine::test
