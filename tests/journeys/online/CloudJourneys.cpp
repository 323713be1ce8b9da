#include "tests/journeys/online/OnlineJourney.h"

#include <QBuffer>
#include <QDir>

namespace tessarine::test {
namespace {

using namespace testing;

// The cloud hooks each raise an option of their own name, so a test can wait for the second firing
// by awaiting "2". The level stands for the player's progress: a click on Play enters the counting
// state of object 1, which raises it by one. The last screen has no content and exists as the
// target of Leave.
class CloudSaves : public OnlineJourney {
protected:
    CloudSaves() {
        addCloud({}, counted("cloudnost") + counted("cloudst") + counted("cloudaskst") + counted("cloudparseresolve"));
        project.addGlobalObjects(GameProject::tally(1, "level"));
        // The buttons are joined statement by statement because each call of button() takes the
        // next place of the bar. Play has to come first, as start() waits for the first label.
        QString buttons = button("Play", enter(1, "count"));
        buttons += button("Load", enter(kCloudId, "parse_load"));
        // auto_apply is switched off ahead of the load in the same list of actions, so that the
        // load finds it at 0 and asks before it takes the saved progress over.
        buttons += button("Load, ask", change(kCloudId, "auto_apply", "0") + enter(kCloudId, "parse_load"));
        buttons += button("Agree", enter(kCloudId, "parse_apply") + enter(kCloudId, "parse_idle"));
        buttons += button("Save now", enter(kCloudId, "parse_forced_save"));
        project.addScreen(buttons + button("Leave", {}, toScreen(1)));
        project.addScreen({});
    }
    // Ends with a device at level 1, behind the level 3 that the server holds by then. A game that
    // took nothing from the server would therefore be told apart from one that did. It returns
    // void because the ASSERT macros need that.
    void moveToAnotherDevice() {
        ASSERT_TRUE(game.quit()) << game.output();
        // The game has ended before its folder goes, so it cannot write its options back into it.
        ASSERT_TRUE(QDir(userFolder()).removeRecursively());
        ASSERT_TRUE(start());
        click("Play");
        ASSERT_TRUE(game.awaitOption("level", "1"));
    }
};

// Goes through one player's save on three devices: the first uploads level 3, the second takes it
// over at once, and the third asks first. On the third the question is left open over a restart
// and answered afterwards.
TEST_F(CloudSaves, ProgressFollowsThePlayerToAnotherDevice) {
    ASSERT_TRUE(start());
    click("Load");
    // No record has been put into the backend yet, so the first load ends in the hook for a
    // missing save.
    ASSERT_TRUE(game.awaitOption("cloudnost", "1"));
    for (const char* level : {"1", "2", "3"}) {
        click("Play");
        ASSERT_TRUE(game.awaitOption("level", level));
    }
    click("Leave");
    // No save was asked for by a button here: changing the screen is enough to send one. The
    // record may be read once the call has arrived.
    ASSERT_TRUE(backend.awaitCalls("save", 1));
    EXPECT_TRUE(backend.players["id-ann"].options.contains(R"(level="3")"));

    moveToAnotherDevice();
    click("Load");
    ASSERT_TRUE(game.awaitOption("cloudst", "1"));
    // The new device had level 1 and the record holds 3, so the load has replaced the local value
    // without a question.
    EXPECT_EQ(game.option("level"), "3");

    moveToAnotherDevice();
    click("Load, ask");
    ASSERT_TRUE(game.awaitOption("cloudaskst", "1"));
    // The question has been raised but not answered, so the device keeps its own 1 although the
    // server has 3.
    EXPECT_EQ(game.option("level"), "1");
    // Minimizing closes the Viewer's window, which is another moment at which a game may save.
    // Neither this nor the quit below may put level 1 over the record while the question is open.
    game.display.xdotool({"windowminimize", game.window()});
    ASSERT_TRUE(game.display.awaitClosed(kViewerWindow));
    ASSERT_TRUE(game.quit()) << game.output();
    EXPECT_TRUE(backend.players["id-ann"].options.contains(R"(level="3")"));
    ASSERT_TRUE(start());
    click("Load, ask");
    // The user folder is kept this time, so the count of 1 from the run before is still there and
    // the second question makes it 2.
    ASSERT_TRUE(game.awaitOption("cloudaskst", "2"));
    click("Agree");
    EXPECT_TRUE(game.awaitOption("level", "3"));
}

// The save itself has to notice the conflict. The device holds 1, the record has meanwhile become
// 10, and the outcome is 10 on both sides instead of 1 on the server.
TEST_F(CloudSaves, ADeviceThatHasMissedTheProgressOfAnotherTakesItOver) {
    ASSERT_TRUE(start());
    click("Load");
    ASSERT_TRUE(game.awaitOption("cloudnost", "1"));
    click("Play");
    ASSERT_TRUE(game.awaitOption("level", "1"));
    // Written straight into the backend after the load, so the game has not seen this progress
    // when it tries to save.
    backend.players["id-ann"].options = R"(<o level="10"/>)";
    click("Save now");
    EXPECT_TRUE(game.awaitOption("level", "10"));
    ASSERT_TRUE(game.awaitOption("cloudparseresolve", "1"));
    EXPECT_EQ(StandInBackend::standingOf(backend.players["id-ann"].options).level, 10);
    // Resolving the conflict keeps to the existing record and does not create a second one for the
    // same player.
    EXPECT_THAT(backend.players, SizeIs(1));
}

TEST_F(OnlineJourney, EachPlayerOfADeviceHasARecordThatIsSeenBeforeItIsSavedOver) {
    backend.players = {{"a", {"ann", R"(<o><p0 name="ann" level="8" ParseUserID="a"/></o>)"}},
                       {"b", {"bob", R"(<o><p0 name="bob" level="7" ParseUserID="b"/></o>)"}}};
    // The number goes up in the last use of each pass, so a name and its value share one number:
    // param1 holds p0.name and ann, param2 holds p1.name and bob.
    for (int number = 1;
         const auto& [option, value] : {std::pair{"p0.name", "ann"}, {"p1.name", "bob"}, {"max_player", "2"}}) {
        project.configure("Parameters", QString("param%1_name").arg(number), option);
        project.configure("Parameters", QString("param%1_value").arg(number++), value);
    }
    // Progress is measured by p.level, which follows the current player, and not by the plain
    // level of the other tests.
    addCloud({}, counted("cloudst"), "p.level");
    // Bob's button selects player 1 before it sets p.level, so the 1 lands in p1.level and leaves
    // p0.level alone. Bob's record has not been loaded at that point, which makes the save below
    // the first contact with it.
    project.addScreen(button("Load", enter(kCloudId, "parse_load")) +
                      button("Bob", change(kOptionsId, "cur_player", "1") + change(kCloudId, "username", "bob") +
                                        change(kOptionsId, "p.level", "1")) +
                      button("Save now", enter(kCloudId, "parse_forced_save")));
    ASSERT_TRUE(start());
    click("Load");
    ASSERT_TRUE(game.awaitOption("p0.level", "8"));
    click("Bob");
    click("Save now");
    // The record's 7 beats the local 1: the game reads the record first and takes it over instead
    // of saving 1 on top.
    EXPECT_TRUE(game.awaitOption("p1.level", "7"));
    ASSERT_TRUE(backend.awaitCalls("save", 1));
    // The three values are joined as text: 8, ann and bob give "8annbob". This shows that Ann's
    // progress and both names came through the switch unchanged.
    EXPECT_EQ(game.option("p0.level") + game.option("p0.name") + game.option("p1.name"), "8annbob");
    EXPECT_EQ(StandInBackend::standingOf(backend.players["a"].options).level, 8);
    EXPECT_EQ(StandInBackend::standingOf(backend.players["b"].options).level, 7);
}

// Both records carry the username ann under different keys. The one with the higher level
// survives, here b with 9 over a with 4, and the game has to go on under its key.
TEST_F(CloudSaves, TwoRecordsBecomeOneAndAPatchIsAppliedOnce) {
    backend.players = {{"a", {"ann", R"(<o level="4"/>)"}}, {"b", {"ann", R"(<o level="9"/>)"}}};
    backend.patch = R"(<p><redeemPatch><field key="gold" value="100"/></redeemPatch></p>)";
    ASSERT_TRUE(start());
    click("Load");
    ASSERT_TRUE(game.awaitOption("cloudparseresolve", "1"));
    EXPECT_THAT(backend.players.keys(), ElementsAre("b"));
    // Level and key joined as text, 9 and b.
    EXPECT_EQ(game.option("level") + game.option("p0.ParseUserID"), "9b");

    // Waiting for each call before the next click ties call number save - 1 to its click. The
    // second call alone may carry the patched mark: it is missing from the first, and a third one
    // with it would mean that the patch was taken again.
    for (int save = 1; save <= 3; ++save) {
        click("Save now");
        ASSERT_TRUE(backend.awaitCalls("save", save));
        EXPECT_EQ(backend.calls("save").at(save - 1)["user"].toObject().contains("patched"), save == 2);
    }
    ASSERT_TRUE(game.quit());
    // Three saves went out while the backend kept offering the same patch, yet it is counted once.
    EXPECT_EQ(game.option("p0.redeem_patch.num"), "1");
}

TEST_F(CloudSaves, AServerThatNeverAnswersHoldsUpNeitherTheGameNorItsEnd) {
    // Set before the start, so that the very first answer is already delayed.
    server.fault = StandInServer::Fault::Late;
    ASSERT_TRUE(start());
    click("Load");
    // The request has reached the server before the test goes on, so both the play and the quit
    // happen while the game is still owed an answer.
    ASSERT_TRUE(backend.awaitCalls("load", 1));
    click("Play");
    EXPECT_TRUE(game.awaitOption("level", "1"));
    EXPECT_TRUE(game.quit());
}

TEST_F(CloudSaves, AGameThatNamesNoServerDoesNotEvenLoadTheNetworkLibrary) {
    // Replaces the url that addCloud() set in the constructor. This works because the project is
    // not written until start().
    project.configure("Cloud", "url", "");
    ASSERT_TRUE(start());
    click("Load");
    click("Play");
    // Load was clicked before Play, so once the level has risen the game has had its chance to
    // bring in the library.
    ASSERT_TRUE(game.awaitOption("level", "1"));
    // On Linux this file lists the libraries mapped into the process. holds() also returns false
    // for a file that it cannot read, so finding libSDL2 first proves that the missing libcurl is
    // a real result.
    const QString maps = QString("/proc/%1/maps").arg(game.installation.processesOf(Program::Viewer).first());
    EXPECT_TRUE(holds(maps, "libSDL2"));
    EXPECT_FALSE(holds(maps, "libcurl"));
    EXPECT_THAT(QDir(userFolder()).entryList({"*.db"}), IsEmpty());
}

// The game submits 50 for Ann, whose stored score is 0. With Bob at 90 and Cy at 20 the order
// becomes Bob, Ann, Cy, that is green, red, magenta, so a list made from the old scores would fail
// at the second row.
TEST_F(OnlineJourney, ALeaderboardShowsRowsAndPicturesThatAreFetchedOnce) {
    for (const auto& [name, score, colour] :
         {std::tuple{"ann", 0, Qt::red}, {"bob", 90, Qt::green}, {"cy", 20, Qt::magenta}}) {
        QBuffer png;
        GameProject::box({60, 60}, colour).save(&png, "PNG");
        const QString path = QString("/pictures/") + name;
        server.serve(path.toUtf8(), {png.data()});
        backend.players[name] = {name, {}, QString(R"(<public motto="%1 rules"/>)").arg(name), server.url(path), score};
    }
    // Apart from level and score, these numbers are the ids of objects on the screen below: the
    // table, the row template, and the place, score and picture of the player outside the table.
    addCloud(R"(level="world" score="50" table="1" lbtemplate="2" lbplace="7" lbscore="8" lbico="9")");
    // The score is submitted before the list is asked for. A tap on a row first fetches the public
    // data of that row's player and then lets machine 10 copy the motto into an option. The 500
    // inside the raw string is kCloudId written out, so the two have to change together.
    project.addScreen(button("Open", enter(kCloudId, "parse_load") + enter(kCloudId, "parse_submit") +
                                         enter(kCloudId, "parse_leaderboards")) +
                      rowsTable(1, enter(kCloudId, "parse_get_public_lb", "tapst") + enter(10, "copy", "tapst")) +
                      R"(<obj id="2" type="leaderboardsitem" nm="row" place="3" ico="4" name="5" score="6">)" +
                      counter(3, -200, 0) + image(4, -120, 0) + text(5, 20, 0) + counter(6, 200, 0) + "</obj>" +
                      counter(7, 600, 100) + counter(8, 760, 100) + image(9, 660, 100) +
                      R"(<obj id="10" type="machine" nm="m"><st id="idle"/><st id="copy">
           <set obj="9900" par="motto" op="=" obj2="500" par2="selected_public.motto" st="save"/></st></obj>)");
    for (const char* run : {"leaderboard", "leaderboard-again"}) {
        ASSERT_TRUE(start());
        click("Open");
        // The picture sits 120 left of the row's middle, so the first one is looked for at (130,
        // 100) and the next at (130, 200).
        for (int row = 0; const QColor colour : {Qt::green, Qt::red, Qt::magenta})
            EXPECT_TRUE(game.awaitColour(rowMiddle(row++) - QPoint(120, 0), colour)) << row;
        EXPECT_TRUE(game.awaitColour({660, 100}, Qt::red));
        game.keepPicture(run);
        // Row 0 belongs to Bob, so his motto has to arrive and not that of Ann, who is playing.
        game.click(rowMiddle(0));
        EXPECT_TRUE(game.awaitOption("motto", "bob rules"));
        ASSERT_TRUE(game.quit()) << game.output();
        // The server counts over both runs. Three requests after the second run, and not six, mean
        // that the pictures were kept on the device.
        EXPECT_THAT(server.requests("/pictures"), SizeIs(3));
    }
    EXPECT_EQ(backend.players["ann"].score, 50);
}

// The list is requested by the same click that opens its screen, both for the online leaderboard
// and for the local achievements. The second round catches a list that is filled on the first
// visit and stays empty later.
TEST_F(OnlineJourney, AButtonThatOpensAScreenFillsItsListOnEveryVisit) {
    constexpr int kGameCenterId = 700;
    backend.players["ann"] = {"ann", {}, "<public/>", {}, 50};
    addCloud(R"(level="world" table="1" lbtemplate="2")", counted("cloudnost"));
    project.addGlobalObjects(
        QString(R"(<obj id="%1" type="gamecenter" nm="g" achievement="first" loctable="11" loctemplate="12">
                                            <ach achID="first" achText="1"/></obj>)")
            .arg(kGameCenterId));
    project.addText(1, {"First", "The first one"});
    project.addImage(1, GameProject::box({60, 60}, Qt::green));
    // A template row with a fixed green picture under the next id, so 2 goes with 3 and 12 with
    // 13. Green at a row's middle therefore shows that a row was made, whatever data it holds.
    const auto row = [](int id, const char* type) {
        return QString(
                   R"(<obj id="%1" type="%2" nm="row"><obj id="%3" type="image" nm="i" res="1" passClk="1"/></obj>)")
            .arg(id)
            .arg(type)
            .arg(id + 1);
    };
    project.addScreen(
        button("Load", enter(kCloudId, "parse_load")) +
        button("Board", enter(kCloudId, "parse_leaderboards"), toScreen(1)) +
        button("Earned", enter(kGameCenterId, "achievement") + enter(kGameCenterId, "local"), toScreen(2)));
    project.addScreen(rowsTable(1) + row(2, "leaderboardsitem") + button("Close", {}, toScreen(0)));
    project.addScreen(rowsTable(11) + row(12, "achievementitem") + button("Back", {}, toScreen(0)));
    ASSERT_TRUE(start());
    click("Load");
    ASSERT_TRUE(game.awaitOption("cloudnost", "1"));
    for (int visit = 1; visit <= 2; ++visit) {
        for (const auto& [open, close] : {std::pair{"Board", "Close"}, {"Earned", "Back"}}) {
            click(open);
            // Each button has its own place in the bar, so seeing the closing button proves that
            // the new screen is up before a row is looked for.
            ASSERT_TRUE(awaitButton(close));
            EXPECT_TRUE(game.awaitColour(rowMiddle(0), Qt::green)) << open << visit;
            game.keepPicture(QString("%1-%2").arg(open).arg(visit));
            click(close);
        }
    }
}

// With the highest first the order is Bob 80, Cy 60, Ann 50, so 3 is the place of Ann, who is p0.
// The place is shown in text object 3, from which the machine copies it into an option that the
// test can read.
TEST_F(OnlineJourney, ThreeLocalPlayersAreRanked) {
    for (int n = 0; const auto& [name, best] : {std::pair{"Ann", "50"}, {"Bob", "80"}, {"Cy", "60"}}) {
        // Each player takes two parameters: n = 0 fills 1 and 2, n = 2 fills 5 and 6. That leaves
        // 7 for max_player below, a number that has to move if a player is added.
        for (const auto& [number, key, value] : {std::tuple{2 * n + 1, "name", name}, {2 * n + 2, "best", best}}) {
            project.configure("Parameters", QString("param%1_name").arg(number), QString("p%1.%2").arg(n).arg(key));
            project.configure("Parameters", QString("param%1_value").arg(number), value);
        }
        ++n;
    }
    project.configure("Parameters", "param7_name", "max_player");
    project.configure("Parameters", "param7_value", "3");
    project.addScreen(button("Note place", enter(4, "copy")) + text(3, 650, 100) + R"(
        <obj id="1" type="table" nm="t" y="50" w="500" h="300" cols="3" rows="3" cShw="3" rShw="3" fs="24" fc1="ffffffff"/>
        <obj id="2" type="localtoplist" nm="top" table="1" key="best" sort="1" player_place="3"/>
        <obj id="4" type="machine" nm="m"><st id="idle"/><st id="copy"><set obj="9900" par="place" op="=" obj2="3" par2="txt" st="save"/></st></obj>)");
    ASSERT_TRUE(start());
    click("Note place");
    EXPECT_TRUE(game.awaitOption("place", "3"));
    game.keepPicture("local-players");
}

// Two votes fail while the server is down. After a restart nothing is clicked, and one call has to
// bring both: 2 votes for Pirates become 4.
TEST_F(OnlineJourney, VotesCastWhileTheServerIsDownGoOutTogetherAfterARestart) {
    backend.poll = {{"Dragons", 3, 0}, {"Pirates", 2, 0}};
    project.addImage(1, GameProject::box({60, 50}, Qt::yellow, "Yes"));
    project.addFrames(2, {GameProject::disc(40, Qt::green), GameProject::disc(40, Qt::red)});
    addCloud(R"(polltable="1" polltemplate="2" pollname="7" param="1")", counted("clouderrst"));
    project.addScreen(button("Open", enter(kCloudId, "parse_poll")) + rowsTable(1) +
                      R"(<obj id="2" type="pollitem" nm="row" text="3" votes="4" arrow="5" arrowres="2" btn_yes="6">)" +
                      text(3, -80, 0) + counter(4, 80, 0) + image(5, -200, 0) +
                      R"(<obj id="6" type="button" nm="yes" res="1" x="180">)" + enter(kCloudId, "parse_vote") +
                      "</obj></obj>" + text(7, 250, 25, 400));
    ASSERT_TRUE(start());
    click("Open");
    // The button's middle is 180 right of the row's middle. This point is 20 further left and 18
    // higher, still inside the 60 by 50 box but clear of the letters of its label, so it shows
    // plain yellow.
    const QPoint yes = rowMiddle(1) + QPoint(160, -18);
    ASSERT_TRUE(game.awaitColour(yes, Qt::yellow));
    // The poll is on the screen by now, so the fault hits the votes and not the loading.
    server.fault = StandInServer::Fault::Down;
    for (const char* failures : {"1", "2"}) {
        game.click(yes);
        // Waiting for each failure makes sure that both clicks counted as votes of their own.
        ASSERT_TRUE(game.awaitOption("clouderrst", failures));
    }
    EXPECT_TRUE(game.awaitColour(rowMiddle(0) - QPoint(200, 0), Qt::green));
    EXPECT_TRUE(game.awaitColour(rowMiddle(1) - QPoint(200, 0), Qt::red));
    game.keepPicture("poll");
    ASSERT_TRUE(game.quit()) << game.output();

    server.fault = StandInServer::Fault::None;
    ASSERT_TRUE(start());
    ASSERT_TRUE(backend.awaitCalls("vote", 1));
    // Read after the first vote call, so both votes have to be in that one.
    EXPECT_EQ(backend.poll[1].yes, 4);
}

TEST_F(OnlineJourney, RemindersAreRegisteredOnLeavingAndTakenBackOnReturning) {
    project.configure("Push", "app", StandInBackend::kApp);
    project.configure("Push", "key", StandInBackend::kKey);
    project.configure("Parameters", "param1_name", "p0.facebook_user_id");
    project.configure("Parameters", "param1_value", "42");
    project.addText(1, {"Energy", "Your energy is full"});
    project.addText(2, {"Harvest", "Your corn is ripe"});
    addCloud({}, counted("cloudparseok"));
    project.addGlobalObjects(R"(<obj id="1" type="notification" nm="n" delay="600" message_sense="1"/>)");
    // The tally hangs on the same click as the plan and tells the test when the click has been
    // handled.
    project.addScreen(button("Plan", enter(2, "plan") + counted("nst")) +
                      R"(<obj id="2" type="machine" nm="m"><st id="idle"/><st id="plan">
        <set obj="1" par="name" op="=" val="2"/><set obj="1" par="message" op="=" val="2" st="set"/>
        <set obj="1" par="name" op="=" val="1"/><set obj="1" par="message" op="=" val="1" st="set"/><set obj="1" st="erase"/></st></obj>)");
    ASSERT_TRUE(start());
    ASSERT_TRUE(game.awaitOption("cloudparseok", "1"));
    // The plan sets a reminder with message 2, then one with message 1, and then erases the
    // latter. One is left, the harvest.
    click("Plan");
    ASSERT_TRUE(game.awaitOption("nst", "1"));
    game.display.xdotool({"windowminimize", game.window()});
    ASSERT_TRUE(game.display.awaitClosed(kViewerWindow));
    ASSERT_TRUE(backend.awaitCalls("register", 1));
    const QJsonArray pushes = backend.calls("register").first()["push"].toArray();
    ASSERT_EQ(pushes.size(), 1);
    // Message and recipient joined as text. The 42 comes from the configured p0.facebook_user_id.
    EXPECT_EQ(pushes[0]["message"].toString() + pushes[0]["to"].toString(), "Your corn is ripe42");

    game.display.xdotool({"windowactivate", game.window()});
    ASSERT_TRUE(game.awaitOption("cloudparseok", "2"));
    // One call from the first start and one from the return: reminders are taken back each time
    // the game comes to the front.
    EXPECT_THAT(backend.calls("unregister"), SizeIs(2));
    click("Plan");
    ASSERT_TRUE(game.awaitOption("nst", "2"));
    ASSERT_TRUE(game.quit());
    // Quitting registers the reminder just as minimizing did.
    EXPECT_TRUE(backend.awaitCalls("register", 2));
}

} // namespace
} // namespace tessarine::test
