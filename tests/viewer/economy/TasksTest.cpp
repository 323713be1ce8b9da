/*
 * Builds small games from markup, drives their task organizer by commands and checks what the
 * player ends up with: task statuses, table rows, window states and payments. A test usually
 * starts from a TaskRig, which has already told the organizer to generate, then plays with the
 * economy or the items, tells it to check, and reads the result. Progress lives in the player's
 * options under tasks3, so tests restart, kill or plant fields there to prove that nothing is lost
 * or paid twice. The last test fills those options with extreme values and sends states in random
 * order.
 */
#include "tests/support/economy/EconomyRig.h"
#include "tests/support/random/Seeds.h"
#include "viewer/widgets/basic/displays/GTimer.h"
#include "viewer/widgets/table/GTable.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;
using Rig = EconomyRig;

constexpr int kTable = 10;

/// An organizer with its table, timer and states manager, the windows 13 to 16, two locations and the items 5 to 10.
class TaskRig : public Rig {
public:
    // The attributes go inside the organizer's own tag and the tasks between its tags, so the
    // attributes must not close the tag themselves. The others are appended as objects beside it.
    // The economy is the same for each TaskRig; a test that needs other economy attributes has to
    // use a plain Rig.
    TaskRig(const std::string& attributes, const std::string& tasks, const std::string& others = {},
            const std::map<int, std::string>& texts = {})
        : Rig({{R"(dExp="0,9999" begRes2="10")",
                R"(<item nm="5"/><item nm="6" begnum="1"/><item nm="7" begnum="9"/><item nm="9" uni="2"/><item nm="10" hidden="2"/><collection name="50" items="8"/><anomaly/>
                   <monster><slevel/></monster><loc_hid ico="16"><level litems="8" lp1="0" lp2="0" lp3="0"/></loc_hid><loc_hid genico="60"><level/></loc_hid>)"},
               {},
               R"(<obj id="3" type="taskorganizer" economics="1" items="2" table="10" gltimer="11" stman="12" )" +
                   attributes + '>' + tasks + "</obj>" + table(kTable, 0, R"(<tapst obj="3" st="show"/>)") +
                   many("globaltimer", {11}) + many("statesmanager", {12}) + windows({13, 14, 15, 16}) + others,
               texts}) {
        // Tasks arrive here, before the test's first command, so a first check can already
        // complete one that has no goals.
        tell("generate");
    }

    void tell(std::string_view state, std::optional<int> param = {}) { command(kTasks, state, param); }
    void win(int location) { run("completed", location); }
    // Adds a frame of zero length after the touch, so that opening a row costs no time on tasks
    // that run out.
    void open(int row) {
        touch(kTable, row);
        frame(0);
    }
    [[nodiscard]] std::string rows() { return cells(kTable); }
    // Reads what is saved for the task: 0 for not arrived, 1 for new, 2 for opened, 3 for done, 4
    // for waiting on its timer, 5 for completed but not yet paid.
    [[nodiscard]] int status(int id) { return options().getPlayerInt(formatText("tasks3.t%d.s", id)); }
};

TEST(Tasks, ArriveOnlyWhenTheirConditionsHold) {
    // Each string finishes the opening tag of task 31, so it carries its own closing bracket; what
    // follows that bracket becomes a child. Item 7 starts with nine pieces and item 6 with one,
    // which makes the conditions on them hold, while item 5 starts with none. A parameter that is
    // missing counts as 0: it fails against 1 and passes against 0.
    const std::pair<std::string, bool> cases[] = {
        {">", true},
        {R"(lvl="2">)", false},
        {R"(lvl_up="0">)", false},
        {R"(reusable="2">)", false},
        {R"(anomaly="0">)", false},
        {R"(location="0" skill="1">)", false},
        {R"(objBefore="13" stBefore="open">)", false},
        {R"(not_scr_before="1000001">)", false},
        {R"(before="30">)", false},
        {R"(got="30" not="30" before="77" inv_before="6" en_max="0">)", true},
        {R"(inv_before="5">)", false},
        {R"(col_before="8">)", false},
        {R"(><beforeex objEx="4" parEx="eitems2.i7" valEx="9"/><beforeex objEx="13" stEx="open" notEx="1"/>)", true},
        {R"(><beforeex objEx="4" parEx="missing" valEx="1"/>)", false},
        {R"(><beforeex objEx="13" parEx="missing" valEx="0"/>)", true}};
    for (const auto& [conditions, arrives] : cases) {
        // Task 30 has no conditions and arrives in the same generate, but it is not completed, so
        // a 31 that must come after it stays away.
        TaskRig rig("", R"(<task id="30"/><task id="31" )" + conditions + "</task>");
        EXPECT_EQ(rig.status(31), arrives ? 1 : 0) << conditions;
    }
}

// Before each deed the task must still be open, and a restart follows each deed, so partial
// progress has to survive in the saved game. The second round shows that progress from the first
// is not counted again.
TEST(Tasks, EachKindOfGoalIsReachedByItsOwnDeedAlsoInASecondRound) {
    using Deed = void (*)(TaskRig&);
    // The anomaly is set on the locations first and location 1 is won after that, which suits both
    // the goal without a place and the one that names location 1.
    const Deed overcomeAnomaly = [](TaskRig& rig) { rig.run("anomaly_set_everywhere", 0), rig.win(1); };
    // The number is how many deeds the goal takes. For 7 stars at 3 a win, two wins make 6 and
    // leave the task open, and the third makes 9. The player already owns one item 6, so that goal
    // asks for a new one rather than for possession. The option goal can be open in round two only
    // if the 2 written in round one no longer counts.
    const std::tuple<std::string, Deed, int> cases[] = {
        {R"(item="6")", [](TaskRig& rig) { rig.command(Rig::kItems, "add_param", 6); }, 1},
        {R"(useitem="7")", [](TaskRig& rig) { rig.command(Rig::kItems, "use_param", 7); }, 1},
        {R"(loc="1")", [](TaskRig& rig) { rig.win(1); }, 1},
        {R"(monster="3,0")", [](TaskRig& rig) { rig.run("monster_completed", 0); }, 1},
        {R"(anomaly="-1" num="2")", overcomeAnomaly, 2},
        {R"(anomaly="0" location="1")", overcomeAnomaly, 1},
        // The player owns nine of the item 7.
        {R"(stars="7")", [](TaskRig& rig) { rig.options().setPlayerInt("last_game.last_star_time0", 3), rig.win(0); },
         3},
        {R"(opt_field="n" opt_value="2" opt_zero="1")", [](TaskRig& rig) { rig.options().setPlayerInt("n", 2); }, 1}};
    for (const auto& [goal, deed, times] : cases) {
        TaskRig rig("", R"(<task id="30" reusable="1" tres1="5"><subt2 )" + goal + "/></task>");
        for (const int round : {1, 2}) {
            for (int done = 0; done < times; ++done) {
                rig.tell("check");
                EXPECT_EQ(rig.status(30), 1) << goal << " round " << round;
                deed(rig);
                rig.restart();
                rig.tell("refresh");
            }
            rig.tell("check");
            // The sum grows by 5 a round, so a missing payment and a double one both show.
            EXPECT_EQ(rig.value("res1"), 5 * round) << goal;
            // The task is reusable and is back by the second generate, as the next test also
            // finds.
            rig.tell("generate");
            rig.tell("generate");
        }
    }
}

// Task 31 waits for 30. The completion of 30 has to let 31 in before 30 itself returns and is open
// once more.
TEST(Tasks, OneThatComesAgainLeadsToWhatWaitsForIt) {
    TaskRig rig(
        "", R"(<task id="30" reusable="1"><subt1 loc="0"/></task><task id="31" before="30"><subt1 loc="1"/></task>)");
    rig.win(0);
    for (const char* command : {"check", "generate"})
        rig.tell(command);
    EXPECT_EQ(rig.status(31), 1);
    rig.tell("generate");
    EXPECT_EQ(rig.status(30), 1) << "it is there again";
}

// Item 9 can be had once, so a goal that counted from the task's arrival could not be met any
// more. It is added and used while task 30 still waits for 31; the first check completes 31,
// generate brings 30, and the second check finds it done.
TEST(Tasks, WhatCanBeHadOnlyOnceCountsWheneverItWas) {
    for (const char* goal : {R"(item="9")", R"(useitem="9")"}) {
        TaskRig rig("", R"(<task id="31"/><task id="30" before="31"><subt1 )" + std::string(goal) + "/></task>");
        rig.command(Rig::kItems, "add_param", 9);
        rig.command(Rig::kItems, "use_param", 9);
        for (const char* command : {"check", "generate", "check"})
            rig.tell(command);
        EXPECT_EQ(rig.status(30), 3) << goal;
    }
}

// Task 31 still waits for 30 but wants item 8, which location 0 can give. While the open task 30
// has nothing to do with item 8, the win leaves it unfound. If 30 asks for the item or for its
// collection, the win finds it, unless the chance p is tiny.
TEST(Tasks, WhatALaterOneAsksForIsKeptUnlessAnOpenOneDependsOnIt) {
    // An empty string means that nothing was found; 0 is the place of item 8 in collection 50.
    const std::pair<const char*, const char*> cases[] = {{R"(><subt1 loc="9"/>)", ""},
                                                         {R"(><subt1 item="8"/>)", "0"},
                                                         {R"(><subt1 col="50"/>)", "0"},
                                                         {R"(p="0.000001"><subt1 item="8"/>)", ""}};
    for (const auto& [open, found] : cases) {
        // A plain Rig, because findbeforetask belongs to the economy's attributes, which TaskRig
        // fixes.
        Rig rig(
            {{R"(findbeforetask="1")", R"(<collection name="50" items="8"/><loc_hid><level litems="8"/></loc_hid>)"},
             {},
             R"(<obj id="3" type="taskorganizer" economics="1" items="2" table="10"><task id="30" )" +
                 std::string(open) + R"(</task><task id="31" before="30"><subt1 item="8"/></task></obj>)" +
                 Rig::table(kTable)});
        rig.command(Rig::kTasks, "generate");
        rig.command(Rig::kTasks, "show_id", 30);
        rig.run("completed", 0);
        rig.restart();
        EXPECT_EQ(rig.saved("ecomics1col50"), found) << open;
    }
}

// The goal needs two wins over anomaly 0: after the first the status stays 1 and generate has to
// place the anomaly again, after the second it is 3.
TEST(Tasks, ATaskBringsItsAnomalyToAnOpenPlaceUntilItIsOvercome) {
    TaskRig rig("", R"(<task id="30"><subt1 anomaly="0" generate="1" num="2"/></task>)");
    for (const int status : {1, 3}) {
        // Either of the two locations may be chosen, so the place is read from the economy; the
        // next line fails if neither has the anomaly.
        const int place = rig.value("loc0.an") == 0 ? 0 : 1;
        EXPECT_EQ(rig.value(formatText("loc%d.an", place)), 0);
        rig.win(place);
        rig.tell("check");
        rig.tell("generate");
        EXPECT_EQ(rig.status(30), status);
    }
}

// Each string is the expected table for the next value of chrono, counted from 0. With 2, for
// instance, the rows follow the saved arrival order 33, 32, 31, 30; with 1, the unpaid 30 comes
// first, then the new 32, then the opened 33 and 31 by arrival.
TEST(Tasks, TheTableHasTheChosenOrder) {
    // 30 is completed and unpaid, 31 and 33 are opened, 32 is new; they arrived from last to first.
    for (int order = 0; const char* rows :
                        {"32 30 31 33", "30 32 33 31", "33 32 31 30", "30 31 32 33", "30 31 32 33", "30 32 33 31"}) {
        // The increment happens here, so the message further down has to print order - 1.
        TaskRig rig(formatText(R"(chrono="%d")", order++),
                    R"(<task id="30"/><task id="31"/><task id="32"/><task id="33"/><task id="34" hidden="1"/>)");
        rig.restart(0, {{"tasks3.acttskn", "33, 32, 31, 30"},
                        {"tasks3.t30.s", "5"},
                        {"tasks3.t31.s", "2"},
                        {"tasks3.t33.s", "2"}});
        rig.tell("refresh");
        EXPECT_EQ(rig.rows(), rows) << order - 1;
        // The hidden task 34 has no row but is counted.
        EXPECT_EQ(rig.object(Rig::kTasks).getParamInt("tasks_total"), 5);
    }
}

TEST(Tasks, ARewardIsPaidOnceHoweverTheTaskEnds) {
    // The columns are the organizer's attributes, the task's attributes, the state that ends the
    // task, its param and the expected reward. A skip for 4 leaves 6 of the 10 in res2 and still
    // pays; a skip for 11 is beyond the player's means, so nothing is taken or paid. Cancelling
    // pays nothing, and neither does 7, which is none of the four answers.
    const std::tuple<const char*, const char*, const char*, int, int> cases[] = {
        {"", "", "check", 0, 5},
        {R"(autocompl="1")", R"(reusable="1")", "check", 0, 5},
        {"", R"(skipres2="4" scr_after="9")", "skip", 0, 5},
        {"", R"(skipres2="11" scr_after="9")", "skip", 0, 0},
        {"", "", "cancel", 30, 0},
        {"", R"(log="2")", "answer", 7, 0}};
    for (const auto& [organizer, task, state, param, paid] : cases) {
        TaskRig rig(organizer, R"(<task id="30" tres1="5" )" + std::string(task) + "/>");
        rig.open(0);
        // The ending state is sent twice and followed by a check, and the row is touched twice
        // more below, each time a chance to pay again.
        for (const char* each : {state, state, "check"})
            rig.tell(each, param);
        // Gives the reusable task a chance to come back before the touches, which must not pay for
        // the finished round a second time.
        if (*organizer)
            rig.tell("generate");
        rig.open(0);
        rig.open(0);
        EXPECT_EQ(rig.value("res1"), paid) << organizer << task << state;
        EXPECT_EQ(rig.value("res2"), std::string_view(state) == "skip" && paid ? 6 : 10);
    }
}

// The 2 of the hidden task is joined to the 1 of task 30, and the sum is still there to be claimed
// after a revisit. The second task_reward finds nothing left to pay.
TEST(Tasks, TheExperienceOfSeveralWaitsTogether) {
    TaskRig rig("", R"(<task id="30" texp="1"/><task id="31" texp="2" hidden="1"/>)");
    rig.tell("check_multiple");
    rig.revisit();
    rig.tell("task_reward");
    rig.tell("task_reward");
    EXPECT_EQ(rig.value("exp"), 3);
}

// No task_reward is sent here: the restart alone has to settle what the open window still owes.
TEST(Tasks, OnAGlobalScreenAnOpenWindowIsPaidToo) {
    Rig rig({.economy = {R"(dExp="0,9999")", R"(<obj id="3" type="taskorganizer" economics="1" items="2" table="10">
                                                <task id="30" texp="4"/></obj>)"},
             .others = Rig::table(kTable),
             .isGlobal = true});
    rig.command(Rig::kTasks, "generate");
    rig.command(Rig::kTasks, "check_multiple");
    EXPECT_EQ(rig.value("exp"), 0) << "the window is still open";
    rig.restart();
    EXPECT_EQ(rig.value("exp"), 4);
}

// The expected 24 is 4 for the task and 20 for the guess, whose right answer is 2 because item 5
// has the owner 2. After the game has ended and paid, the late reward commands and another end
// must add nothing.
TEST(Tasks, AnOpenWindowIsPaidOnceHoweverTheGameEnds) {
    using End = void (*)(TaskRig&);
    // An orderly end and a kill: after a kill the debt can be known only from what was saved
    // earlier.
    const End ends[] = {[](TaskRig& rig) { rig.restart(); }, [](TaskRig& rig) { rig.restartAfterKill(); }};
    for (const End end : ends) {
        TaskRig rig(R"(texp="20" freq="1")",
                    R"(<task id="30" texp="4"><subt1 item="5" owner="2"/></task><task id="31"/>)");
        rig.command(Rig::kItems, "add_param", 5);
        rig.tell("check_multiple");
        rig.tell("generate");
        rig.tell("guess", 2);
        rig.revisit();
        EXPECT_EQ(rig.value("exp"), 0) << "the windows are still open";
        end(rig);
        EXPECT_EQ(rig.value("exp"), 24);
        rig.tell("task_reward");
        rig.tell("guess_who_reward");
        end(rig);
        EXPECT_EQ(rig.value("exp"), 24);
    }
}

// The window's own script saves the options when the window shows the result, and the game is
// killed right after the check. What is saved at that moment has to hold either the payment or the
// debt; with both the player would get 10, with neither 0.
TEST(Tasks, ARewardIsPaidOnceAlsoWhenItsWindowWritesTheOptionsAndTheGameIsKilled) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"", R"(<task id="30" tres1="5" who_2="17"/>)", "show"}, {R"(gen_loc="0" tres12="5" who2="17")", "", "win"}};
    for (const auto& [organizer, task, state] : cases) {
        TaskRig rig(organizer, task,
                    formatText(R"(<obj id="17" type="window"><on_%s obj="4" st="save"/></obj>)", state));
        // The win fulfils the generated goal of the second case; the task of the first case has no
        // goals and needs just the check.
        rig.win(0);
        rig.tell("check");
        rig.kill();
        rig.restart();
        rig.tell("refresh");
        rig.tell("check");
        EXPECT_EQ(rig.value("res1"), 5) << state;
    }
}

// Both tasks end for Ann away from the map, 30 by the check and 31 by a wrong answer, so their
// windows are due when she comes to the map. The joined states prove that 13 shows, 14 opens and
// 15 reports the loss; the count of 14 proves that it happened once.
TEST(Tasks, AnEndOnAnotherScreenIsShownOnceOnTheMapWhateverComesBetween) {
    enum class Between { Restart, OtherPlayer, OtherPlayerOnMap };
    for (const Between between : {Between::Restart, Between::OtherPlayer, Between::OtherPlayerOnMap}) {
        TaskRig rig("", R"(<task id="30" who_2="13" obj="14" st="open"/><task id="31" log="2" who_2="15"/>)");
        // Called again with a known name it has to return to that player's own progress, which
        // Ann's later visits rely on.
        const auto play = [&rig](const char* player, int screen) {
            rig.options().addPlayer(player);
            rig.engine().navigation.nextScreenId = screen;
            rig.arrive();
            rig.tell("generate");
        };
        play("Ann", Rig::kOtherScreenId);
        rig.tell("check");
        rig.tell("show_id", 31);
        // Picks a wrong answer whatever the right one is: it takes the next of the four, and after
        // 3 comes 0.
        rig.tell("answer", (rig.object(Rig::kTasks).getParamInt("cur_guess_answer") + 1) % 4);
        if (between == Between::Restart)
            rig.restart();
        else
            play("Bob", between == Between::OtherPlayer ? Rig::kOtherScreenId : Rig::kScreenId);
        // One more visit away from the map must not use up the windows that are still due.
        play("Ann", Rig::kOtherScreenId);
        play("Ann", Rig::kScreenId);
        EXPECT_EQ(rig.stateOf(13) + rig.stateOf(14) + rig.stateOf(15), "showopenlose") << static_cast<int>(between);
        EXPECT_EQ(rig.object(14).getParamInt("times"), 1) << static_cast<int>(between);
    }
}

// Task 31 arrives 5 seconds after 30 is done, so at the restart it has used about 1 of its 60
// seconds. It runs out after 59 of the 1058 seconds that the game is closed, and the other 999
// count towards the 1000 that task 32 waits. Hence the table is empty at first, and 32 appears in
// the 3 seconds that follow.
TEST(Tasks, TheNextArrivesByTimerAndTimesOutWhileTheGameIsClosed) {
    TaskRig rig(
        "",
        R"(<task id="30" next="31"/><task id="31" reusable="2" tmGen="5" tm="60" tres1="5" tmUseBG="1" who_2="13" next="32">
        <subt1 loc="0"/></task><task id="32" reusable="2" tmGen="1000"/>)");
    rig.tell("check");
    EXPECT_EQ(rig.status(31), 4);
    for (const int shared : {11, 12})
        EXPECT_EQ(rig.object(shared).getParamStr("obj"), "") << "scripts may use it too";
    rig.step(6000);
    EXPECT_EQ(rig.rows(), "31");
    rig.restart(1058);
    rig.step();
    EXPECT_EQ(rig.stateOf(13) + rig.rows(), "lose");
    // Task 31 timed out instead of being completed, so its reward of 5 stays unpaid.
    EXPECT_EQ(rig.value("res1"), 0);
    rig.step(3000);
    EXPECT_EQ(rig.rows(), "32");
}

// The 3600 seconds less the 10 that have passed make 3,590,000, as the timer counts in
// milliseconds. The task stays open because the player does not get the item 10 that it asks for.
TEST(Tasks, TheWindowCountsDownTheTimeThatIsLeft) {
    TaskRig rig("", R"(<task id="30" tm="3600" who="13" tmTimer="20"><subt1 item="10"/></task>)",
                R"(<obj id="20" type="timer" state="run"/>)");
    rig.tell("show_id", 30);
    rig.step(10'000);
    EXPECT_EQ(rig.object<GTimer>(20).value(), 3'590'000);
}

// Status 4 is planted without a running timer, so generate has to bring the task at once. The
// goals for location 7 and item 77, which this economy lacks, must not add rows.
TEST(Tasks, NothingWaitsForWhatAnUpdateHasDeleted) {
    TaskRig rig("", R"(<task id="30" reusable="2"/>)");
    // A task whose timer is gone, and goals at a location and for an item that are.
    rig.restart(0, {{"tasks3.t30.s", "4"},
                    {"tasks3.generated", "1"},
                    {"tasks3.gt0.l", "7"},
                    {"tasks3.gplttskn", "1"},
                    {"tasks3.gplt0.i", "77"}});
    rig.tell("generate");
    EXPECT_EQ(rig.rows(), "30");
}

TEST(Tasks, WhatWasDoneCountsWhenAnUpdateAsksForFewer) {
    // What the former version asked for, what was still left of it, and what must be left now that
    // the task asks for 6.
    struct Saved {
        int asked, left, leftNow;
    };
    for (const auto& [goal, name] : {std::pair{R"(stars="6")", "6 -1:"}, {R"(anomaly="-1" num="6")", "3 -1:"}}) {
        // With 11 of 20 left, 9 were done, which is enough for 6. With 18 left, 2 were done and 4
        // remain. An equal count keeps its 2, and so does a goal that had asked for 4: the
        // remainder is not raised when more is asked for.
        for (const Saved& saved : {Saved{20, 11, 0}, {20, 18, 4}, {6, 2, 2}, {4, 2, 2}}) {
            TaskRig rig("", formatText(R"(<task id="30"><subt1 %s/></task>)", goal));
            // Pins the form in which a goal is saved, since the planted strings below are built
            // from the same beginning and differ just in the count at the end.
            ASSERT_EQ(rig.saved("tasks3.t30.g0"), name + std::to_string(6));
            rig.restart(0, {{"tasks3.t30.g0", name + std::to_string(saved.asked)},
                            {"tasks3.t30.s0", std::to_string(saved.left)}});
            rig.tell("refresh");
            rig.tell("check");
            EXPECT_EQ(rig.status(30), saved.leftNow > 0 ? 1 : 3) << goal << saved.asked;
            // One pass both overcomes an anomaly and earns one star, so the same loop serves
            // either goal.
            for (int done = 0; done < saved.leftNow; ++done) {
                rig.run("anomaly_set_everywhere", 0);
                rig.options().setPlayerInt("last_game.last_star_time0", 1);
                rig.win(0);
            }
            rig.tell("check");
            EXPECT_EQ(rig.status(30), 3) << goal << saved.asked;
        }
    }
}

// The rows of table 20 are the goals in their order. Two touches buy one item 5 for 6, and three
// touches buy two of item 9 for 1 each, so 2 of the 10 remain. Item 8 has no price, and its row
// highlights object 16 instead, the icon of the location that can give it.
TEST(Tasks, TheWindowGivesHintsAndItsRowsBuyAndFindTheGoals) {
    TaskRig rig(R"(etaskitem="22")",
                R"(<task id="30" who="13" table="20" tblHints="21" hints="40" p="1"><hint txt="41" obj="14" st="glow"/>
                   <subt1 item="5" pres2="6"/><subt1 item="8"/><subt1 item="10"/>
                   <subt1 item="9" num="2" pres2="1"/></task>)",
                Rig::table(20, 200) + Rig::table(21, 400) +
                    R"(<obj id="22" type="etaskitem" taskorganizer="3" buy="23" find="24" price="25">
                   <obj id="24" type="button" res="71" state="up"><nst obj="1" st="search_task"/></obj>
                   <obj id="23" type="button" res="70" state="up"><nst obj="22" st="buy"/></obj><obj id="25" type="counter"/></obj>)");
    rig.open(0);
    EXPECT_EQ(rig.stateOf(13), "show");
    // There is one hint for three requests; the extra ones must not add rows.
    for (int hint = 0; hint < 3; ++hint)
        rig.tell("add_hint");
    EXPECT_EQ(rig.cells(21) + rig.stateOf(14), "name40 name41glow");
    rig.touch(20, 0);
    rig.touch(20, 0);
    rig.touch(20, 1);
    EXPECT_EQ(rig.stateOf(16), "highlight");
    rig.touch(20, 2);
    for (int press = 0; press < 3; ++press)
        rig.touch(20, 3);
    rig.restart();
    // Item 10 was not obtained; max turns a negative count into 0, so either value passes as none.
    EXPECT_THAT((std::array{rig.owned(5), std::max(rig.owned(10), 0), rig.owned(9), rig.value("res2")}),
                ElementsAre(1, 0, 2, 10 - 6 - 2))
        << "and no more than the task asks for of what can be had only once";
    // The level's own chances lp1 to lp3 are 0, so item 8 is found here because task 30 asks for
    // it with a chance of 1.
    rig.win(0);
    EXPECT_EQ(rig.saved("ecomics1col50"), "0") << "only the task's chance finds it";
}

// Window 13 belongs to task 30 and stays open while the check ends task 31 and shows window 14.
// The skip must still go to 30: it costs 9 and leaves 1.
TEST(Tasks, AnOpenWindowActsOnItsTaskThoughAnotherHasEndedMeanwhile) {
    TaskRig rig("", R"(<task id="30" who="13" skipres2="9"><subt1 item="10"/></task>
                       <task id="31" who_2="14"><subt1 item="5"/></task>)");
    rig.tell("show_id", 30);
    rig.command(Rig::kItems, "add_param", 5);
    rig.tell("check");
    EXPECT_EQ(rig.stateOf(14), "show");
    rig.tell("skip");
    EXPECT_THAT((std::array{rig.status(30), rig.value("res2")}), ElementsAre(3, 1));
}

// The rest of res2 tells which task was acted on: buying for 30 costs 1 and leaves 9, skipping 30
// costs 2 and leaves 7, skipping 31 costs 4 and leaves 3.
TEST(Tasks, EachOfTwoOpenWindowsActsOnItsTaskUnlessAScriptSelectsAnother) {
    for (const std::string tap : {"", R"(tpR="1")"}) {
        TaskRig rig(
            R"(etaskitem="22")",
            R"(<task id="30" who="17" table="20" skipres2="2"><subt1 item="10"/><subt1 item="5" pres2="1"/></task>
                   <task id="31" who="13" table="21" skipres2="4"><subt1 item="10"/></task>)",
            Rig::table(20, 200) + Rig::table(21, 400) +
                R"(<obj id="22" type="etaskitem" taskorganizer="3" buy="23">
                   <obj id="23" type="button" res="70" state="up" )" +
                tap + R"(><nst obj="22" st="buy"/></obj></obj>
                   <obj id="17" type="window"><obj id="18" type="button" res="70" x="600"><nst obj="3" st="skip"/></obj>
                   <obj id="19" type="button" res="70" x="600" y="100"><chg obj="3" par="param" val="31"/>
                   <nst obj="3" st="show_id"/><nst obj="3" st="skip"/></obj></obj>)");
        // Task 31 is shown last, so acting on the latest task instead of the one that the window
        // belongs to would fail the test.
        for (const int id : {30, 31}) {
            rig.tell("show_id", id);
            rig.step();
        }
        const auto now = [&] { return std::array{rig.owned(5), rig.status(30), rig.status(31), rig.value("res2")}; };
        rig.touch(20, 1);
        rig.step(300);
        EXPECT_THAT(now(), ElementsAre(1, 2, 2, 9));
        rig.tell("show_id", 31);
        rig.step();
        rig.click(600, 0);
        EXPECT_THAT(now(), ElementsAre(1, 3, 2, 7));
        rig.step();
        // This button sets the param to 31 and sends show_id before skip, so the script's choice
        // has to win over the window that the button sits in.
        rig.click(600, 100);
        EXPECT_THAT(now(), ElementsAre(1, 3, 3, 3));
    }
}

// Three rounds with two questions mean that at least one is asked a second time. In each round one
// question is in the table, and the right answer pays 1 and takes its row away.
TEST(Tasks, QuestionsAreAskedAgainWithoutOpeningThemAll) {
    TaskRig rig(R"(guessstand="0" guessqueue1="30,31")",
                R"(<task id="30" log="2" tres1="1"/><task id="31" log="2" tres1="1"/>)");
    for (int round = 0; round < 3; ++round) {
        rig.tell("generate_guess");
        rig.restart();
        rig.tell("refresh");
        EXPECT_THAT(rig.rows(), AnyOf("30", "31"));
        rig.open(0);
        rig.tell("answer", rig.object(Rig::kTasks).getParamInt("cur_guess_answer"));
        EXPECT_EQ(rig.rows(), "");
    }
    EXPECT_EQ(rig.value("res1"), 3);
}

// One find before the task is generated does not complete it: after a restart and a check its row
// is still there. One more find does, and with autocompl the 7 are paid without another touch.
TEST(Tasks, APlotTaskKeepsItsCountAndIsPaidOnce) {
    TaskRig rig(R"(autocompl="1" tres1_min="7" who_g="13" gen_face="2")", "");
    rig.run("col_item_param", 8);
    rig.tell("generate_plot", 5);
    rig.restart();
    rig.tell("refresh");
    rig.tell("check");
    rig.open(0);
    EXPECT_EQ(rig.rows() + rig.stateOf(13), "8char_3");
    rig.run("col_item_param", 8);
    // The second round must find nothing left to pay.
    for (int round = 0; round < 2; ++round) {
        rig.tell("check");
        rig.restart();
        rig.tell("refresh");
    }
    EXPECT_EQ(rig.value("res1"), 7);
    EXPECT_EQ(rig.rows(), "");
}

// The rewards are powers of ten, so the sum names its parts: 1 for guessing the owner, 10 for the
// year and 100 for the won location make 111 if each is paid once. Of the two items 5 at the end,
// one was added at the start and the other is the prize of the eraser game.
TEST(Tasks, MiniGamesAndAGeneratedGoalGetRowsAndPay) {
    TaskRig rig(
        R"(freq="1" freq3="1" freqRoul="1" freqErase="1" tblico="61" tblico3="62" tblicoRoul="63" tblicoErase="64" bonusesErase="5"
                   tres1="1" tres13="10" tres12="100" taska13="20" taska23="21" taska33="22" taska43="23" who2="13")",
        R"(<task id="30"><subt1 item="5" owner="2"/></task><task id="31"/>)", Rig::many("text", {20, 21, 22, 23}),
        {{31, "1812"}});
    rig.command(Rig::kItems, "add_param", 5);
    rig.tell("check_multiple");
    // Makes location 1 the generated goal; its genico 60 is the first of the rows expected below.
    rig.object(Rig::kTasks).setParamInt("gen_loc", 1);
    rig.tell("generate");
    rig.restart();
    rig.tell("refresh");
    ASSERT_EQ(rig.rows(), "60 64 63 62 61");
    for (int row = 0; row < 5; ++row)
        rig.open(row);
    // The right answer is a number from 0, which is added to 20, the id of the first of the four
    // answer texts.
    const int right = rig.object(Rig::kTasks).getParamInt("year_answer");
    EXPECT_EQ(rig.object(20 + right).getParamStr("txt"), "1812");
    rig.tell("guess_year", right);
    rig.tell("guess", 2);
    rig.win(1);
    // One reward is claimed twice on purpose: paying it again would make the sum 112.
    for (const char* state : {"guess_year_reward", "guess_who_reward", "guess_who_reward", "roulette_complete",
                              "eraser_complete", "check", "generate"})
        rig.tell(state, 0);
    EXPECT_THAT((std::array{rig.value("res1"), rig.owned(5)}), ElementsAre(111, 2));
    EXPECT_EQ(rig.stateOf(13) + rig.rows(), "win");
}

// The same objects serve both players, so anything the organizer still held for Ann would show up
// for Bob. Ann has finished both tasks and has just the eraser row left; Bob has done nothing, so
// a check must leave him both tasks.
TEST(Tasks, TheNextPlayerGetsNothingForWhatTheLastOneHasDone) {
    TaskRig rig(R"(freqErase="1" tblicoErase="64" bonusErase="5")",
                R"(<task id="30" anomaly_c="0" check_new="1"/><task id="31"><subt1 loc="0"/></task>)");
    rig.options().addPlayer("Ann");
    rig.tell("generate");
    rig.run("anomaly_set_everywhere", 0);
    rig.win(0);
    rig.tell("check_multiple");
    rig.tell("generate");
    EXPECT_EQ(rig.rows(), "64");

    rig.options().addPlayer("Bob");
    rig.tell("generate");
    rig.tell("check_multiple");
    EXPECT_EQ(rig.rows(), "31 30");
}

// The texts of tasks 30 and 31 begin with the years 1811 and 1812. Both fall into one decade,
// which table 21 marks and table 22 lists.
TEST(Tasks, BothLogbooksListWhatIsCompleted) {
    TaskRig rig(R"(logbook="20" newlog="13")",
                R"(<task id="30"/><task id="31" lvl="9"/><task id="32" log="1" before="30"/><task id="33" log="1"/>)",
                Rig::table(20, 200) + Rig::table(22, 300) +
                    R"(<obj id="21" type="table" x="400" w="330" h="600" cShw="11" rShw="20" dx="0" dy="0">
                   <tapst obj="23" st="decade"/></obj>
                   <obj id="23" type="lncustomlogbook" tasks="3" table="21" dectable="22" roman="70" hysto="71" dectext="40" decwndroot="14"/>)",
                {{30, "1811|war"}, {31, "1812"}});
    for (const char* state : {"log_check", "check", "log_check", "log_show"})
        rig.tell(state);
    EXPECT_EQ(rig.cells(20) + rig.stateOf(13), "about33 about32show");
    rig.command(23, "refresh");
    // Row 18 with column 2 is the decade from 1810, as the click below confirms. Column 3 holds
    // neither of the years and keeps frame 0.
    EXPECT_EQ(rig.object<GTable>(21).getCell(18, 2)->image.frame(), 1);
    EXPECT_EQ(rig.object<GTable>(21).getCell(18, 3)->image.frame(), 0);
    rig.step();
    // The table shows 11 columns in 330 and 20 rows in 600, so a cell is 30 by 30: 75 falls into
    // column 2, and 18 * 30 + 15 is the middle of row 18.
    rig.click(400 + 75, 18 * 30 + 15);
    EXPECT_EQ(rig.cells(22) + rig.stateOf(14), "1810x name40 30 war 31x name40open");
}

// Task 30 has no text and is passed over. The reminder is the fifth part of the text, after the
// fourth bar, and 86400 seconds are one day.
TEST(Tasks, TheFirstOpenTaskWithAReminderTextIsRemindedOf) {
    TaskRig rig("", R"(<task id="30"/><task id="31"/>)", Rig::many("reminders", {20}), {{31, "a|b|c|d|Come back"}});
    rig.run("update");
    rig.run("update");
    EXPECT_THAT(rig.online, IsSupersetOf({"remind 31 in 86400", "erase Come back"}));
}

// Visits the element's attributes and then those of its children, at any depth. The attributes are
// copied first, because visit may change them; the children are walked directly, so visit must not
// add or remove children.
void forEachValue(GData& element, const std::function<void(GData&, const std::string&)>& visit) {
    for (const GData::Attribute& attribute : std::vector(element.attrs()))
        visit(element, attribute.name);
    for (const GDataPtr& child : element.children())
        forEachValue(*child, visit);
}

class RandomSavedGame : public testing::TestWithParam<unsigned> {};

/// It passes by neither crashing nor hanging.
TEST_P(RandomSavedGame, MayHoldAnythingAndStatesMayComeInAnyOrder) {
    std::string goals;
    for (int goal = 0; goal < 40; ++goal)
        goals += R"(<subt1 anomaly="0" generate="1"/><subt2 stars="2"/>)";
    // Task 30 names itself as the next one, so its end leads back to its own start, and it carries
    // the 80 goals built above.
    TaskRig rig(R"(freq="-1" freq3="0" max="0" gen_loc="0" gen_face="1" bonusErase="5" guessqueue1="31")",
                R"(<task id="30" tm="5" hints="1" tblHints="20" next="30">)" + goals +
                    R"(</task><task id="31" log="2"/><task id="32" log="1"/>)",
                Rig::table(20, 200));
    rig.log.on = false;
    rig.tell("generate_plot");
    Random random(GetParam());
    // The last two do not fit a 32-bit int. They can get into saved fields, which draw from all
    // ten; the param below draws from the first eight, where the limits of int are the extremes.
    const std::vector<std::string> values{
        "", "-1", "0", "1", "2", "40", "2147483647", "-2147483648", "9223372036854775807", "7, 9223372036854775807"};
    for (int round = 0; round < 60; ++round) {
        // About a third of the saved values are replaced in each round, on top of what the play
        // has written since.
        forEachValue(rig.options().getPlayerGroup(), [&](GData& element, const std::string& name) {
            if (random.below(3) == 0)
                element.setAttr(name, values[static_cast<std::size_t>(random.below(10))]);
        });
        rig.revisit();
        for (int step = 0; step < 150; ++step) {
            // Objects 1 to 3 are the economy, the items and the organizer. The state is picked by
            // its index, so whatever state an object has may come at any moment.
            GObject& object = rig.object(1 + random.below(3));
            object.setParam("param", values[static_cast<std::size_t>(random.below(8))]);
            object.state(random.below(static_cast<int>(object.stateNames().size())));
        }
        // A random state may have asked for another screen; dropping the request keeps the next
        // round on this one.
        rig.engine().navigation.nextScreenId = kNoId;
        rig.frame(1000);
    }
    EXPECT_FALSE(rig.host.exitCode);
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomSavedGame, testing::ValuesIn(test::seedsOr({1})),
                         testing::PrintToStringParamName());

} // namespace

} // namespace tessarine::viewer
