/*
 * Tests the lists that a cloud object fills, leaderboards and polls, together with reminders and
 * the ranking of local players. A fixture loads a scene in which object 1 is usually the one under
 * test. A test then sets a state or taps a row, answer replies to the waiting request, and the
 * results are read from the drawn words, counters, hooks and stored options. Requests are counted
 * from the start of a test, so a size check also shows that nothing further was sent.
 */
#include "tests/support/media/TestFiles.h"
#include "tests/viewer/social/SocialTesting.h"
#include "viewer/social/cloud/GCloud.h"
#include "viewer/social/local/GNotification.h"
#include "viewer/widgets/basic/displays/GTimer.h"

namespace tessarine::viewer::social {
namespace {

using namespace test;
using namespace testing;

class CloudLists : public Test, public OnlineRig {
protected:
    void ask(std::string_view state) { object(1).state(state); }
    GCloud& cloud() { return object<GCloud>(1); }
};

class Leaderboard : public CloudLists {
protected:
    void SetUp() override {
        // The cloud fills table 2 with copies of template 3, whose parts are 4, 5 and 6. Objects
        // 10, 11 and 12 show the player's own place, score and picture.
        load(
            R"(<obj type="cloud" id="1" app="A" key="secret" level="world" table="2" lbtemplate="3" lbplace="10" lbscore="11" lbico="12">)" +
            hooks({"clouderrst"}) + "</obj>" + table(2, 0, "", R"(<tapst obj="1" st="parse_get_public_lb"/>)") +
            R"(<obj type="leaderboardsitem" id="3" name="4" ico="5" tblW="6">)" + text(4) + plain("image", 5) +
            "</obj>" + table(6, 300) + plain("counter", 10) + plain("counter", 11) + plain("image", 12));
        options().setPlayerStr("ParseUserID", "me");
    }
    void openBoard() {
        ask("parse_leaderboards");
        // Three of the six entries become rows. Dataless, the bare 5 and the entry whose user is a
        // list are dropped, while b stays in spite of its broken data and missing name.
        answer("leader", R"({"result":[
            {"score":50,"place":2,"user":{"objectId":"me","name":"Me","data":"<x/>","picture":"https://pictures/me?https=1"}},
            {"score":70,"place":1,"user":{"objectId":"a","name":"Ann","numfr":4,"data":"<other rank='9' colWishList='7, 8'/>"}},
            {"score":50,"place":3,"user":{"objectId":"b","data":"<broken"}},
            {"score":99,"user":{"name":"Dataless"}}, 5, {"user":[]}]})");
    }
};

TEST_F(Leaderboard, ShowsSortedRowsAndTheOwnPlaceAndPicture) {
    openBoard();
    EXPECT_THAT(network.bodies("leader"),
                ElementsAre(R"({"user":{"objectId":"me"},"table":{"id":"world","limit":10}})"));
    EXPECT_EQ(words(), "Ann new user Me");
    EXPECT_EQ(counterValue(*this, 10), 2);
    step();
    answer("https://pictures/me?https=1", encodePng(filledBitmap(20, 30, kWhite)));
    run();
    EXPECT_EQ(object(12).clip.h(), 30);
    // The row and the separate image share one picture, so it is loaded once.
    EXPECT_EQ(object(5).clip.res(), object(12).clip.res());

    // The board is already there, so this sends nothing. With "always" set, the next request does
    // go out, but the picture isn't fetched a second time.
    ask("parse_leaderboards");
    EXPECT_THAT(network.bodies("leader"), SizeIs(1));
    object(1).setParam("always", "1");
    openBoard();
    run();
    EXPECT_EQ(object(12).clip.h(), 30);
    EXPECT_THAT(network.bodies("pictures"), SizeIs(1));
}

TEST_F(Leaderboard, IsAskedForAgainOnceAfterTheFirstScoreOfWhoIsNotOnIt) {
    options().setPlayerStr("ParseUserID", "new");
    openBoard();
    set(1, {{"score", "80"}}, "parse_submit");
    answer("submit", R"({"result":{"success":true}})");
    // openBoard needs a waiting request to answer, so the submitted score must have caused one.
    // The ask after it adds none.
    openBoard();
    ask("parse_leaderboards");
    EXPECT_THAT(network.bodies("leader"), SizeIs(2));
}

TEST_F(Leaderboard, IsAskedForOnceByEachPlayerWhoIsNotOnIt) {
    // Having asked is remembered for each player: "newer" causes a request although "new" already
    // had an answer.
    for (const char* id : {"new", "newer"}) {
        options().setPlayerStr("ParseUserID", id);
        openBoard();
        ask("parse_leaderboards");
    }
    EXPECT_THAT(network.bodies("leader"), SizeIs(2));
}

TEST_F(Leaderboard, ShowsNamesAsTheyAreWritten) {
    ask("parse_leaderboards");
    answer("leader", R"({"result":[{"score":4,"user":{"name":"#1_Dad","data":"<x/>"}},
        {"score":3,"user":{"name":"cut \ud83d","data":"<x/>"}},{"score":2,"user":{"name":"\ud83d\ude00 \\ud83d","data":"<x/>"}}]})");
    // Half of a surrogate pair becomes the replacement character U+FFFD, a whole pair becomes one
    // character, and an escaped backslash stays plain text.
    EXPECT_EQ(words(), "#1_Dad cut \xEF\xBF\xBD \xF0\x9F\x98\x80 \\ud83d");
}

TEST_F(Leaderboard, ATouchedRowGivesItsPublicDataWhateverItsRootIsCalled) {
    openBoard();
    tapRow(*this, 2, 0);
    // The rank comes from the attributes in the player's data and the cloud_ values from the entry
    // around it. Ann has no picture, so cloud_pic is -1.
    for (const auto& [key, value] :
         {std::pair{"rank", "9"}, {"cloud_name", "Ann"}, {"cloud_numfr", "4"}, {"cloud_pic", "-1"}})
        EXPECT_EQ(object(1).getParam(std::string("selected_public.") + key), value) << key;
    // The wish list "7, 8" fills the small table with two rows, and the selected row ends up with
    // the last number.
    EXPECT_EQ(rowCount(*this, 6), 2);
    EXPECT_EQ(cloud().leaderboards().getSelectedRow()->wishId, 8);
}

TEST_F(Leaderboard, ASubmittedScoreIsANumberAndShowsAtOnce) {
    openBoard();
    engine().debugMode = true;
    for (const char* score : {"", "0", "-3", "x"})
        set(1, {{"score", score}}, "parse_submit");
    set(1, {{"score", R"(80,"admin":true)"}}, "parse_submit");
    // One request in all: the four scores before it aren't positive numbers and aren't sent. Of
    // the fifth only the leading 80 goes out, so text in a score can't add members to the request.
    EXPECT_THAT(network.bodies("submit"), ElementsAre(EndsWith(R"("table":{"id":"world","score":80}})")));
    // The refusal fires the error hook, but the row that moved up on submitting stays where it is.
    answer("submit", R"({"result":{"success":false}})");
    EXPECT_EQ(fired("clouderrst"), 1);
    EXPECT_THAT(words(), StartsWith("Me Ann"));
    EXPECT_EQ(counterValue(*this, 10), 1);
    EXPECT_EQ(counterValue(*this, 11), 80);
    // The file keeps the player's score but must not hold the key from the cloud's attributes.
    EXPECT_THAT(workingFolder.read("GCloud.xml"), AllOf(HasSubstr("my_score"), Not(HasSubstr("secret"))));

    // The counter follows the current player: a has the 70 from the board, and me still has the
    // submitted 80.
    for (const auto& [player, score] : {std::pair{"a", 70}, {"me", 80}}) {
        options().setPlayerStr("ParseUserID", player);
        ask("parse_leaderboards");
        EXPECT_EQ(counterValue(*this, 11), score);
    }
}

TEST_F(Leaderboard, KeepsTheBestScoreAndThePlaceBehindThoseWhoAreNotListed) {
    ask("parse_leaderboards");
    answer("leader", R"({"result":[{"score":70,"place":1,"user":{"objectId":"a","data":"<x/>"}},
        {"score":65,"place":2,"user":{"objectId":"b","data":"<x/>"}},
        {"score":20,"place":57,"user":{"objectId":"me","data":"<x/>"}}]})");
    // 21 beats the old 20 but passes nobody listed, so place 57 stays. 66 passes the 65 at place 2
    // and takes that place. 5 is worse and changes nothing.
    for (const auto& [score, place, best] : {std::tuple{"21", 57, 21}, {"66", 2, 66}, {"5", 2, 66}}) {
        set(1, {{"score", score}}, "parse_submit");
        answer("submit", R"({"result":{"success":true}})");
        EXPECT_THAT((std::array{counterValue(*this, 10), counterValue(*this, 11)}), ElementsAre(place, best)) << score;
    }
}

TEST_F(Leaderboard, AScoreThatWaitsKeepsItsBoardAndItsPlayer) {
    for (const char* name : {"Ann", "Bob"}) {
        options().addPlayer(name);
        options().setPlayerStr("ParseUserID", name);
    }
    // The scores are cast without an answer in between, so the later two have to wait.
    for (const auto& [player, level, score] : {std::tuple{0, "hill", "10"}, {0, "lake", "20"}, {1, "sea", "30"}}) {
        options().selectPlayer(player);
        set(1, {{"level", level}, {"score", score}}, "parse_submit");
    }
    for (const char* sent : {R"("objectId":"Ann"},"table":{"id":"hill","score":10}})",
                             R"("objectId":"Ann"},"table":{"id":"lake","score":20}})",
                             R"("objectId":"Bob"},"table":{"id":"sea","score":30}})"}) {
        // Bob is the current player by now, yet Ann's second score still goes out under her name
        // and to the lake. Each answer lets the next score go.
        EXPECT_THAT(network.bodies("submit").back(), EndsWith(sent));
        answer("submit", R"({"result":{"success":true}})");
    }
}

TEST_F(Leaderboard, IsFilledAlsoWhenTheScreenIsVisitedOnlyAfterwards) {
    openBoard();
    // The first pass leaves the screen after asking. The second asks from the other screen and
    // returns, where the rows must be filled.
    for (const int screen : {kOtherScreenId, kScreenId}) {
        ask("parse_leaderboards");
        engine().navigation.nextScreenId = screen;
        run();
        ASSERT_TRUE(settle());
        run();
    }
    EXPECT_EQ(words(), "Ann new user Me");
}

class Poll : public CloudLists {
protected:
    void SetUp() override {
        // The current poll goes to table 2 and the earlier one to table 9, both with template 3.
        // The button in a row asks object 1 for parse_vote.
        load(
            R"(<obj type="cloud" id="1" app="A" key="K" polltable="2" polltemplate="3" pollname="8" polltable2="9" polltemplate2="3" polltime="7">)" +
            hooks({"clouderrst", "cloudvoted", "cloudpoll"}) + "</obj>" + table(2, 0) +
            R"(<obj type="pollitem" id="3" text="4" arrow="5" arrowres="20" btn_yes="6">)" + text(4) +
            plain("image", 5) + rowButton(6, R"(<nst obj="1" st="parse_vote"/>)") + "</obj>" + text(8) + table(9, 300) +
            R"(<obj type="timer" id="7" state="run"/>)");
        openPoll("p1");
    }
    void openPoll(const std::string& id) {
        ask("parse_poll");
        // Answers are numbered from 1 in this order, so B is 2 and C is 3 wherever their rows
        // stand. The time left comes in seconds and is kept in milliseconds.
        answer("poll", R"({"result":{"objectId":")" + id + R"(","header":"Next?","remaining":3600,"answers":[
            {"text":"A","votes_yes":5},{"text":"B","votes_yes":9,"votes_no":2},{"text":"C","votes_yes":5}]}})");
    }
    void vote(int row, int sign) {
        // The tapped button carries no sign of its own, so it is set beforehand: 1 is for, -1
        // against. The row is the place on the screen, where B with its nine votes is row 0.
        object(1).setParamInt("param", sign);
        tapRow(*this, 2, row);
    }
    /// The last request, as "poll answer x count", which is then answered.
    std::string answerVote(std::optional<std::string> served) {
        // The body is read before the answer is given, because the answer may send the next vote,
        // which would then be the last one.
        const JsonView body = lastBody(*this, "vote");
        answer("vote", served);
        return body["poll"]["objectId"].text() + ' ' + body["answer"].text() + 'x' + body["votes"].text();
    }

    const std::string counted = R"({"result":{"success":true}})";
};

TEST_F(Poll, AVoteMovesItsAnswerAtOnceAndIsReported) {
    EXPECT_EQ(words(), "B A C Next?");
    EXPECT_EQ(object(1).getParam("poll.remaining"), "3600000");
    openPoll("p1");
    // A sign of 0 is no vote, so the hook below fires once for two taps.
    vote(2, 0);
    vote(2, 1);
    step();
    // C now has 6 votes and passes A with 5.
    EXPECT_EQ(words(), "B C A Next?");
    std::vector<int> arrows;
    for (const DrawnQuad& quad : media.drawnImages()) {
        if (quad.clip == 20)
            arrows.push_back(quad.frame);
    }
    // Just the two rows that changed places have an arrow: C, which rose, shows frame 0 and A
    // shows frame 1.
    EXPECT_THAT(arrows, ElementsAre(0, 1));
    EXPECT_EQ(fired("cloudvoted"), 1);
    EXPECT_EQ(events.back(), "vote_yes xp_level=0 coins_left_log=0 diams_left=0 poll_id=p1 answer_id=3 votes_count=1 "
                             "this_poll_votes_count=1");
    EXPECT_EQ(answerVote(counted), "p1 3x1");
}

TEST_F(Poll, ItsTimeLeftRunsDown) {
    step(10'000);
    EXPECT_EQ(object<GTimer>(7).value(), 3'590'000);
}

TEST_F(Poll, ThePreviousPollHasItsOwnTable) {
    ask("parse_poll_prev");
    answer("poll", R"({"result":{"answers":[{"text":"Old"}]}})");
    EXPECT_EQ(network.bodies("poll").back(), R"({"game":{"market":"ios"},"poll":{"objectId":"prev"},"locale":"en"})");
    EXPECT_EQ(words(), "B A C Next? Old");
    // One is from the poll opened in SetUp, the other from this answer.
    EXPECT_EQ(fired("cloudpoll"), 2);
}

TEST_F(Poll, FailedVotesWaitForTheNextRequestOrStartAndOnlyEqualOnesMerge) {
    vote(0, 1);
    vote(0, 1);
    vote(2, -1);
    EXPECT_EQ(answerVote(std::nullopt), "p1 2x1");
    // The failed vote joins the equal one that was waiting, which makes a count of 2. An answer
    // without success fails as well, and no third request follows by itself.
    EXPECT_EQ(answerVote(R"({"result":{}})"), "p1 2x2");
    run();
    EXPECT_THAT(network.bodies("vote"), SizeIs(2));
    EXPECT_EQ(stateOf(1), "parse_idle");

    openPoll("p1");
    // The server still says 9, and the two votes it hasn't accepted are added on top. Poll p2
    // below has no such votes and shows the plain 9.
    EXPECT_EQ(cloud().polls().answers(Polls::Which::Current).front().yes, 11);
    answerVote(std::nullopt);
    openPoll("p2");
    EXPECT_EQ(cloud().polls().answers(Polls::Which::Current).front().yes, 9);
    vote(0, 1);
    restart();
    // The restart sends what was stored. The votes for answer 2 of p1 and of p2 stay apart,
    // because the polls differ.
    EXPECT_EQ(answerVote(counted), "p1 2x2");
    // A vote against is sent as the negative number of its answer. This error settles the vote:
    // the next request is for p2, and nothing is left in the options.
    EXPECT_EQ(answerVote(R"({"error":"{\"errorCode\":-6}"})"), "p1 -3x1");
    EXPECT_EQ(answerVote(counted), "p2 2x1");
    EXPECT_EQ(options().getPlayerInt("parsecloud1.votes", -1), 0);
    EXPECT_FALSE(options().findPlayerValue("parsecloud1.vote0"));
}

TEST_F(Poll, EachPlayerHasVotesOfTheirOwn) {
    vote(0, 1);
    // The player changes while the first vote is under way, so its answer has to clear the store
    // of player 0, not that of the current one. The restart at the end shows that nothing was left
    // there.
    options().setInt("cur_player", 1);
    vote(2, 1);
    EXPECT_EQ(answerVote(counted), "p1 2x1");
    EXPECT_EQ(answerVote(counted), "p1 3x1");
    options().setInt("cur_player", 0);
    restart();
    EXPECT_THAT(network.bodies("vote"), SizeIs(2));
}

TEST_F(Poll, AVoteCastWhileItsEqualIsUnderWayIsSentToo) {
    vote(0, 1);
    vote(0, 1);
    // The second vote must not join the request that is already out, or the first answer would
    // clear both and one would be lost.
    EXPECT_EQ(answerVote(counted), "p1 2x1");
    EXPECT_EQ(answerVote(counted), "p1 2x1");
    // A stored count far above the votes that exist must not make the restart send anything or run
    // through the whole number.
    options().setPlayerInt("parsecloud1.votes", 2'000'000'000);
    restart();
    EXPECT_THAT(network.bodies("vote"), SizeIs(2));
}

// Stands in for the platform's notifications and keeps the planned ones in the order they came.
// erase goes by the title alone.
struct RecordingNotifications final : IGService, ILocalNotifications {
    void schedule(const Notification& notification) override { planned.push_back(notification); }
    void erase(const std::string&, const std::string& title) override {
        std::erase_if(planned, [&](const Notification& each) { return each.title == title; });
    }
    void clearAll() override { planned.clear(); }

    std::vector<Notification> planned;
};

class Reminders : public CloudLists {
protected:
    void SetUp() override {
        media.config.set("Push", "app", "P");
        media.config.set("Push", "key", "Q");
        load(
            R"(<obj type="cloud" id="1"/><obj type="notification" id="2" name="3" message="4" message_sense="1" delay="60"/>)");
    }
    static std::int64_t localMoment(int day, int hour, int minute) {
        // A moment in June 2021, as months count from 0 and years from 1900. With tm_isdst at -1,
        // mktime finds out about daylight saving itself. The seven seconds match the clock that
        // the tests start from.
        std::tm date{.tm_sec = 7,
                     .tm_min = minute,
                     .tm_hour = hour,
                     .tm_mday = day,
                     .tm_mon = 5,
                     .tm_year = 121,
                     .tm_isdst = -1};
        return std::mktime(&date);
    }

    // Initialised with the fixture, so the service is there before SetUp loads the scene.
    RecordingNotifications& platform = add<RecordingNotifications>();
};

TEST_F(Reminders, NeverComeAtNight) {
    // The delay is 60 seconds. 21:59 is still allowed, 22:10 moves to 8:00 the next day, and 7:10
    // moves to 8:00 the same day. 8:00 itself is day again.
    for (const auto& [hour, minute, due] : {std::tuple{21, 58, localMoment(15, 21, 59)},
                                            {22, 9, localMoment(16, 8, 0)},
                                            {7, 9, localMoment(15, 8, 0)},
                                            {7, 59, localMoment(15, 8, 0)}}) {
        clock.start = localMoment(15, hour, minute);
        object(2).state("set");
        EXPECT_EQ(platform.planned.back().dueTime, due) << hour;
    }
    set(2, {{"delay", "-1"}, {"year", "2021"}, {"month", "5"}, {"day", "20"}, {"hour", "9"}, {"sec", "7"}}, "set");
    // A delay of -1 takes the date instead. Its month counts from 0, so 5 is June, and the minute
    // that isn't given is 0.
    EXPECT_EQ(platform.planned.back().dueTime, localMoment(20, 9, 0));
}

TEST_F(Reminders, AreNumberedAndCanBeSwitchedOff) {
    object(2).state("set");
    set(2, {{"notifnum", "7"}, {"name_add", "5"}}, "set");
    object(2).state("set");
    set(2, {{"send", "2"}}, "set");
    options().setPlayerInt("notification.disabled", 1);
    set(2, {{"send", "0"}}, "set");
    EXPECT_EQ(stateOf(2), "clear");
    // The plan with a number of its own still counts, so the one after 1 and 7 gets 3. Neither
    // send="2" nor a set while notifications are disabled adds an entry.
    EXPECT_THAT(platform.planned, ElementsAre(FieldsAre(1, "text3", "part4", _, "-1"), FieldsAre(7, "text35", _, _, _),
                                              FieldsAre(3, "text3", _, _, _)));
    object(2).state("clear");
    EXPECT_EQ(options().getInt("notifNum", -1), 0);
}

TEST_F(Reminders, OfOneTextAreAllPushedOnceHoweverOftenTheyArePlannedAndNoneOnceCancelled) {
    options().setPlayerStr("facebook_user_id", "42");
    for (int visit = 0; visit < 2; ++visit) {
        // One, three and seven days: three reminders of one text that must all be kept.
        for (const char* delay : {"86400", "259200", "604800"})
            set(2, {{"delay", delay}}, "set");
        game().onPause();
        EXPECT_THAT(lastBody(*this, "/register")["push"].items(), SizeIs(3));
        game().onResume(false);
        // The clock moves on, so the second visit plans the same reminders for later moments. They
        // have to replace the first ones, or six would be pushed.
        clock.elapsedMs += 60'000;
    }
    object(1).state("parse_clear_notifications");
    run();
    game().onPause();
    EXPECT_THAT(network.bodies("/register"), SizeIs(2));
}

TEST_F(Reminders, OfTheEconomyLeaveTheDesignersAsItIs) {
    clock.start = localMoment(15, 12, 0);
    object(2).setParam("eventdata", "promo");
    object<INotification>(2).plan({.delaySeconds = 600, .titleRow = 6, .messageRow = 7, .eventData = 5});
    object(2).state("set");
    // The plan uses its own rows and its ten minutes, yet "promo" from the object replaces its
    // event data. The set after it has text3 and one minute again, so the plan left the attributes
    // alone.
    EXPECT_THAT(platform.planned, ElementsAre(FieldsAre(1, "text6", "text7", localMoment(15, 12, 10), "promo"),
                                              FieldsAre(2, "text3", "part4", localMoment(15, 12, 1), "promo")));
}

TEST_F(Reminders, AreRegisteredOnLeavingAndTakenBackOnReturningFromAnyScreen) {
    clock.start = localMoment(15, 12, 0);
    set(2, {{"name", "5"}}, "set");
    // Erasing the reminder with name 5 must leave this one, the only one registered further down.
    object<INotification>(2).plan({.delaySeconds = 60, .titleRow = 6, .messageRow = 7});
    set(2, {{"name", "5"}}, "erase");
    engine().navigation.nextScreenId = kOtherScreenId;
    run();
    game().onPause();
    game().onResume(false);
    // Without a Facebook user there is nobody to push to, so leaving and returning sends nothing.
    EXPECT_THAT(network.requests, IsEmpty());

    options().setPlayerStr("facebook_user_id", "42");
    game().onPause();
    EXPECT_THAT(
        network.bodies("/register"),
        ElementsAre(
            R"({"api":{"version":1.2},"game":{"market":"ios"},"user":{"usid":["fb_42"]},"push":[{"from":"app","to":"42",)"
            R"("message":"text7","data":"","time":)" +
            std::to_string(localMoment(15, 12, 1)) + R"(,"appId":""}]})"));
    EXPECT_THAT(network.requests.back().headers, Contains(Pair("X-Parse-REST-API-Key", "Q")));
    game().onResume(false);
    EXPECT_THAT(
        network.bodies("unregister"),
        ElementsAre(
            R"({"game":{"market":"ios"},"user":{"usid":["fb_42"]},"push":{"from":"app","to":"42","appId":""}})"));
    set(2, {{"notif_permanent", "1"}}, "set");
    // Both the planned and the permanent reminder have to outlast the reload.
    game().reloadProject();
    ASSERT_TRUE(settle());
    game().onPause();
    EXPECT_EQ(lastBody(*this, "/register")["push"].at(0)["message"].text(), "text7");
    EXPECT_EQ(lastBody(*this, "/register")["push"].at(1)["type"].text(), "permanent");
    game().onResume(false);
    object(2).state("clear");
    game().close();
    // Nothing is left to push after the clear, so closing adds no third request.
    EXPECT_THAT(network.bodies("/register"), SizeIs(2));
}

TEST_F(CloudLists, LocalPlayersAreRankedAndCountedBeyondTheTable) {
    load(R"(<obj type="table" id="2" w="600" h="300" cols="3" rows="2" cShw="3" rShw="2" bystr="1"/>
            <obj type="localtoplist" id="1" table="2" key="best" sort="1" player_place="3"/>)" +
         text(3));
    for (const auto& [name, best] : {std::pair{"Ann", 50}, {"Bob", 80}, {"Cy", 50}}) {
        options().addPlayer(name);
        options().setPlayerInt("best", best);
    }
    // Ann exists already, so this makes her the current player again and adds nobody.
    options().addPlayer("Ann");
    object(1).start();
    step();
    // The table has two rows. Ann ties with Cy at 50 and comes third, so just her place shows, in
    // text 3.
    EXPECT_EQ(words(), "1 Bob 80 2 Cy 50 3");
}

} // namespace
} // namespace tessarine::viewer::social
