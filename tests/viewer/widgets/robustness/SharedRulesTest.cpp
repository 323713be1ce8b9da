/*
 * Holds rules that are shared by many widget types, each test running one rule over a table of
 * types. Scenes are written as XML, with the object under test usually made by element() as id 1,
 * and are then driven by states, parameters, pointer events and time steps. Results are read from
 * state names, alpha and position, from the texts and quads drawn, and from counters such as a
 * button's runCount() or the x of a tally. Rigs are built inside the loops over the cases, so one
 * type can't disturb the next, but the steps within a case build on one another.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/widgets/basic/GButton.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;

/// What holds for every class. A new one needs a line in each table.
using Act = void (*)(SceneRig& rig);

// The start tag is left open, so rest has to close it: it holds the attributes, then ">" and
// perhaps children, while the end tag is added here. For "button" and w="50"> the result is an obj
// with id 1, type button, fn 0 and w 50.
std::string element(const char* type, const char* rest) {
    return formatText(R"(<obj id="1" type="%s" fn="0" %s</obj>)", type, rest);
}

/// All that the player sees.
std::string picture(SceneRig& rig) {
    // The state's name is part of the string, so two pictures differ when the states do, even if
    // the same things are drawn.
    std::string all = rig.stateOf(1) + ' ' + rig.drawnTexts();
    // Images come first and rectangles after them, so the string does not tell how the two kinds
    // overlap. Of a quad's colours the top left corner alone is compared.
    for (const bool textured : {true, false}) {
        for (const DrawnQuad& quad : textured ? rig.media.drawnImages() : rig.media.drawnRects())
            all += formatText(" %d.%d@%g,%g,%g,%g:%x", quad.clip, quad.frame, quad.bounds.x, quad.bounds.y,
                              quad.bounds.w, quad.bounds.h, quad.colors.topLeft.argb());
    }
    return all;
}

TEST(EveryClass, StaysAsItWasLeftWhenAParameterIsSetOrItIsKeptBetweenVisits) {
    // Type, the rest of its element, the state to set, and an act. Where there is an act it runs
    // instead of the state, and the empty state name then just appears in failure messages.
    const std::tuple<const char*, const char*, const char*, Act> cases[] = {
        {"button", R"(w="50" h="50">)", "close", nullptr},
        {"button", R"(w="50" h="50" dis_al="0.5">)", "disable", nullptr},
        {"checkbox", R"(w="50" h="50">)", "on", nullptr},
        {"checkbox", R"(w="50" h="50"><onIf obj="1" par="nm" val="x"/>)", "on", nullptr},
        {"machine", R"(res="1"><st id="shut"/><st id="open"><move tx="90" tm="500"/></st>)", "open", nullptr},
        {"machine", R"(res="1"><st id="lies"/><st id="taken"><move al="0" tm="500"/></st>)", "taken", nullptr},
        {"flyer", R"(res="1" num="9">)", "end", nullptr},
        {"counter", R"(max="9">)", "inc", nullptr},
        {"counter", R"(max="9">)", "close", nullptr},
        {"timer", R"(val="60000">)", "close", nullptr},
        {"progress", R"(plain="1" tp="1" w="100" h="10" vel="99">)", "next", nullptr},
        {"slider", R"(plain="1" w="100" h="10">)", "increase", nullptr},
        {"text", R"(w="200" h="50" txt="one#two">)", "next", nullptr},
        {"text", R"(w="200" h="50" txt="one#two">)", "close", nullptr},
        {"edit", R"(w="200" h="40" txt="Player">)", "",
         [](SceneRig& rig) {
             rig.click(100, 20);
             rig.game().onText("Ann");
         }},
        {"table", R"(w="204" h="54" cols="2" cShw="2" cursor="1"><cell txt="a"/><cell txt="b"/>)", "",
         [](SceneRig& rig) { rig.click(150, 27); }},
        {"eraser", R"(res="1" x="200" y="200" per="2">)", "", [](SceneRig& rig) { rig.click(200, 200); }}};
    // The order matters: the two kept ways come first, because way <= Way::SetAndKept is how the
    // code below asks whether the object is kept between visits.
    enum class Way { Kept, SetAndKept, Set, SetLive };
    const auto goesOn = [](const char* type, const char* rest, const char* state, Act act, Way way) {
        const bool isKept = way <= Way::SetAndKept;
        SceneRig rig;
        rig.media.addImage(1, 100, 100, {.px = 50, .py = 50});
        rig.load(element(type, (std::string(isKept ? R"(memo="1" )" : "") + rest).c_str()));
        rig.step(500);
        const std::string first = picture(rig);
        if (act)
            act(rig);
        else
            rig.object(1).state(state);
        // Long enough for the changes to come to rest, such as the machines' moves with tm="500";
        // otherwise the picture below would show something still on its way.
        rig.step(1500);
        const std::string left = picture(rig);
        // Without this, a state that changes nothing would pass the comparison at the end and
        // prove nothing.
        EXPECT_NE(left, first) << type;
        // Nothing reads it, but then the object reads all of its parameters again.
        if (way != Way::Kept)
            rig.object(1).giveParam(way == Way::SetLive ? "z" : "note", "1");
        // A failed ASSERT returns from this lambda alone, so the remaining types and ways still
        // run. The lambda has to return nothing for that macro to compile.
        if (isKept)
            ASSERT_TRUE(revisit(rig));
        else
            rig.object(1).init();
        // A whole number of times that a cursor blinks, which a visit begins anew.
        rig.step(isKept ? 1500 : 2000);
        EXPECT_EQ(picture(rig), left) << type << ' ' << state << ' ' << static_cast<int>(way);
    };
    for (const auto& [type, rest, state, act] : cases) {
        for (const Way way : {Way::Kept, Way::SetAndKept, Way::Set, Way::SetLive}) {
            // A box with conditions asks them each time, unless it is kept.
            if (way <= Way::SetAndKept || std::string_view(rest).find("<onIf") == std::string_view::npos)
                goesOn(type, rest, state, act, way);
        }
    }
}

TEST(EveryClass, TakesWhatTheWayToItSetsAtEachVisit) {
    const std::tuple<const char*, const char*, const char*, const char*> cases[] = {
        {"button", R"(w="50" h="50" state="up">)", "state", "disable"},
        {"checkbox", R"(w="50" h="50" state="off">)", "state", "on"},
        {"text", R"(w="200" h="50" txt="one#two">)", "txt", "next"},
        {"counter", R"(max="9" val="3">)", "val", "inc"},
        {"progress", R"(plain="1" tp="1" w="100" h="10" vel="99" val="3">)", "val", "next"},
        {"timer", R"(val="60000" reverse="1" state="start">)", "val", "start"}};
    for (const auto& [type, rest, key, state] : cases) {
        SceneRig rig(element(type, (std::string(R"(memo="1" )") + rest).c_str()));
        // The value from the element itself, such as "up" for the button or "3" for the counter,
        // is what is given back before each return.
        const std::string value = rig.object(1).params().getStr(key);
        rig.step(500);
        const std::string first = picture(rig);
        // Several rounds, since a reset that works once could still leave something behind that
        // spoils the next visit.
        for (int visits = 0; visits < 3; ++visits) {
            rig.object(1).state(state);
            rig.step(2000);
            EXPECT_NE(picture(rig), first) << type;
            ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
            // The parameter is given and read by init() while the other screen is shown. The
            // return must then show the object as it first was, not as the state above has left
            // it.
            rig.object(1).giveParam(key, value);
            rig.object(1).init();
            ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
            // The same 500 ms that passed before the first picture, so that a timer counting down
            // from 60000 has come equally far in both.
            rig.step(500);
            EXPECT_EQ(picture(rig), first) << type;
        }
    }
}

TEST(EveryClass, IsSeenAgainWhenAButtonShowsWhatAScriptHasFadedOut) {
    for (const char* type : {"image", "machine", "rectangle", "button"}) {
        // Object 1 begins at the left and is 50 wide, and button 2 begins at x 200, so the click
        // at 210 reaches the button alone.
        SceneRig rig(element(type, R"(w="50" h="50">)") +
                     R"(<obj id="2" type="button" x="200" w="50" h="50"><chg obj="1" par="vis" val="1"/></obj>)");
        rig.step(500);
        // Once the object is merely transparent, and once it is also switched invisible. Setting
        // vis to 1 has to undo both, though a transparent object already has visible set.
        for (const bool isHidden : {false, true}) {
            rig.object(1).setAlpha(0);
            rig.object(1).visible = !isHidden;
            // What nobody has read yet makes no difference.
            rig.object(1).giveParam("note", "1");
            rig.click(210, 10);
            EXPECT_TRUE(rig.object(1).visible && rig.object(1).alpha() == 1) << type << ' ' << isHidden;
        }
    }
}

TEST(EveryClass, BeginsAnewWhenAButtonShowsItOnlyIfItWasGoneOrIsGoing) {
    constexpr const char* kShow =
        R"(<obj id="2" type="button" x="200" w="50" h="50"><chg obj="1" par="vis" val="1"/></obj>)";
    for (const char* type : {"image", "machine", "rectangle", "button", "counter", "text", "flyer"}) {
        SceneRig rig(element(type, R"(w="50" h="50" tmCls="500" txt="one">)") + kShow);
        rig.step(500);
        // These two values serve as traces of a script. If showing an object that is already there
        // began it anew, x and alpha would go back to what the element says.
        rig.object(1).x = 90;
        rig.object(1).setAlpha(0.5F);
        rig.click(210, 10);
        EXPECT_EQ(rig.object(1).x, 90) << type;
        EXPECT_EQ(rig.object(1).alpha(), 0.5F) << type;
        for (const char* leaves : {"close", "end"}) {
            // A negative result means that the type doesn't know the state, so there is no leaving
            // to test.
            if (rig.object(1).state(leaves) < 0)
                continue;
            // With tmCls="500" the object is still closing after 300 ms when "close" was set,
            // which covers one that is going; "end" covers one that is gone.
            rig.step(300);
            rig.click(210, 10);
            rig.step(1000);
            EXPECT_EQ(rig.object(1).alpha(), 1) << type;
            EXPECT_NE(rig.stateOf(1), leaves) << type;
        }
    }
}

TEST(EveryClass, IsClickedThoughAScriptHasItShowAnotherLabelMeanwhile) {
    // The second part is the name of the element that lists what a click does, which differs
    // between the two types. The list holds a count for the tally and an "init" for the object
    // itself.
    for (const auto& [type, group] : {std::pair{"button", "nst"}, {"checkbox", "nstOn"}}) {
        // Once released where it was pressed and once 5 to the side, which must still count as a
        // click.
        for (const float way : {0.0F, 5.0F}) {
            SceneRig rig(element(type, formatText(R"(w="50" h="50"><%s obj="2" st="count"/><%s obj="1" st="init"/>)",
                                                  group, group)
                                           .c_str()) +
                         SceneRig::tally(2));
            rig.press(10, 10);
            rig.dragTo(10 + way, 10);
            // The label and the "init" come between press and release. Starting anew must not drop
            // the press, or the tally would stay at 0, nor leave the object in its pressed state
            // afterwards.
            rig.object(1).giveParam("txt", "8");
            rig.object(1).state("init");
            rig.step();
            rig.release(10 + way, 10);
            EXPECT_EQ(rig.object(2).x, 1) << type << ' ' << way;
            EXPECT_FALSE(rig.object(1).isState("dn")) << "nobody holds it any more";
        }
    }
}

TEST(EveryClass, StaysAsItIsWhenAScriptHasItShowAnotherLabelOrColour) {
    for (const auto& [type, rest, state] : {std::tuple{"button", ">", "disable"},
                                            {"checkbox", ">", "end"},
                                            {"timer", R"(val="9000" reverse="1">)", "run"}}) {
        for (const char* param : {"txt", "fc"}) {
            // Machine 9 plays the script. "pale" sets alpha and a state, "shows" sets the
            // parameter and "init" in one set, and "anew" does it in two. The three placeholders
            // take the state and then the parameter twice.
            SceneRig rig(element(type, rest) +
                         formatText(R"(<obj id="9" type="machine"><st id="idle"/><st id="pale"><set obj="1" par="al"
                             val="0.5" st="%s"/></st><st id="shows"><set obj="1" par="%s" val="ffff0000" st="init"/></st>
                             <st id="anew"><set obj="1" par="%s" val="a"/><set obj="1" st="init"/></st></obj>)",
                                    state, param, param));
            const std::string first = rig.stateOf(1);
            rig.object(9).state("pale");
            rig.step(3000);
            rig.object(9).state("shows");
            rig.step(0);
            // An "init" in the same set as a label or a colour makes the object read that
            // parameter, but must not take it out of its state or undo the alpha of 0.5.
            EXPECT_EQ(rig.stateOf(1), state) << type << ' ' << param;
            EXPECT_EQ(rig.object(1).alpha(), 0.5F) << type << ' ' << param;
            rig.object(9).state("anew");
            // Here "init" stands in a set of its own, which does begin the object anew, so the
            // state is the one it had after loading.
            EXPECT_EQ(rig.stateOf(1), first) << type << ' ' << param << ": \"init\" by itself";
        }
    }
}

TEST(EveryClass, StaysWhereThePlayerHasComeWhenAScriptHasItShowAnotherColour) {
    const std::tuple<const char*, const char*, std::vector<const char*>> cases[] = {
        {"text", R"(w="200" h="50" txt="one#two"><effBorder/>)", {"fc1", "fc2", "effBorder.bCol", "effBorder.tCol"}},
        {"table", R"(w="200" h="50" cols="2" vel="900"><cell txt="a"/><cell txt="b"/>)", {"fc1", "fc2", "str_c1"}},
        {"edit", R"(w="200" h="50" txt="Player">)", {"fc_n", "bc_n"}}};
    for (const auto& [type, rest, colours] : cases) {
        for (const char* colour : colours) {
            SceneRig rig(element(type, rest) +
                         formatText(R"(<obj id="9" type="machine"><st id="idle"/><st id="shows"><set obj="1" par="%s"
                             val="ffff0000" st="init"/></st></obj>)",
                                    colour));
            // All three types get the same click, text and "next", and move on by whichever of
            // them they heed: another page, another row or a typed name.
            rig.click(100, 25);
            rig.game().onText("Ann");
            rig.object(1).state("next");
            rig.step(1000);
            const std::string left = rig.drawnTexts();
            rig.object(9).state("shows");
            rig.step(1000);
            // drawnTexts() gives texts and their places but no colours, so the new colour does not
            // upset the comparison while a jump back to the beginning would.
            EXPECT_EQ(rig.drawnTexts(), left) << type << ' ' << colour;
        }
    }
}

TEST(Flyer, FliesAnewWhateverAScriptSetsWithIt) {
    // For a flyer the rule is the opposite of that for buttons and timers: a colour or size set
    // together with "init" must still start it again.
    for (const char* param : {"fc", "fs", "fc1"}) {
        SceneRig rig(element("flyer", R"(fltype="1" txt="+10" tot="3" tmLife="500">)") +
                     formatText(R"(<obj id="9" type="machine"><st id="idle"/><st id="flies"><set obj="1" par="%s"
                         val="2" st="init"/></st></obj>)",
                                param));
        // By now the flyers have lived out their 500 ms, so a "+10" seen later comes from the
        // second flight.
        rig.step(3000);
        EXPECT_EQ(rig.drawnTexts(), "");
        rig.object(9).state("flies");
        rig.step(100);
        EXPECT_THAT(rig.drawnTexts(), testing::HasSubstr("+10")) << param;
    }
}

TEST(Button, StaysSwitchedOffByItsOwnClickAfterThePause) {
    for (const char* state : {"disable", "close", "end"}) {
        SceneRig rig(element(
            "button", formatText(R"(w="50" h="50" tmPause="300" tmCls="200"><nst obj="1" st="%s"/>)", state).c_str()));
        rig.step(500);
        // The first click runs the button and thereby sets its own state. The step of 1000
        // outlasts the pause of 300, whose end must not switch the button on again, so the two
        // later clicks leave the count at 1.
        for (int clicks = 0; clicks < 3; ++clicks) {
            rig.click(10, 10);
            rig.step(1000);
        }
        EXPECT_EQ(rig.object<GButton>(1).runCount(), 1) << state;
    }
}

TEST(EveryClass, ShowsWhatAScriptHasSetAlsoWhenItIsKeptBetweenVisits) {
    for (const bool kept : {false, true}) {
        const std::string memo = kept ? R"(memo="1" )" : "";
        SceneRig rig;
        rig.media.addImage(1, 50, 50);
        rig.media.addImage(2, 50, 50);
        rig.load(R"(<obj id="1" type="text" txt="old" w="300" h="30" )" + memo + R"(/>
            <obj id="2" type="image" res="1" )" +
                 memo + R"(/><obj id="9" type="machine">
            <chg obj="1" par="txt" val="new"/><chg obj="2" par="res" val="2"/><st id="idle"/>
            <st id="set"><set obj="1" par="txt" val="newer"/><set obj="2" par="res" val="1"/></st></obj>)");
        // Set on the living object and absent from its element, so it shows whether a new picture
        // is put in place without starting the object over.
        rig.object(2).x = 70;
        // Carries out the machine's chg entries, which turn the text from "old" to "new" and the
        // image from 1 to 2.
        rig.object(9).setParamObjects("chg");
        rig.step(500);
        EXPECT_THAT(rig.drawnTexts(), testing::StartsWith("new@")) << kept;
        EXPECT_EQ(rig.media.drawnImages().front().clip, 2) << kept;
        EXPECT_EQ(rig.object(2).x, 70) << kept;
        // No step lies between the new values and the leaving, so they must be in force after the
        // return although they were not drawn before it.
        rig.object(9).state("set");
        ASSERT_TRUE(revisit(rig));
        rig.step(500);
        EXPECT_THAT(rig.drawnTexts(), testing::StartsWith("newer@")) << kept;
        EXPECT_EQ(rig.media.drawnImages().front().clip, 1) << kept;
    }
}

TEST(EveryClass, PutsWhatThePlayerHasWonOnTheDiskSoon) {
    // The last column is the path in the saved file. Those with "p0." lie in the branch of the
    // first player, the others at the top.
    const std::tuple<const char*, const char*, const char*, const char*> cases[] = {
        {"counter", R"(max="9" level="v">)", "inc", "v"},
        {"progress", R"(level="v">)", "next", "v"},
        {"timer", R"(level="v" val="60000" reverse="1">)", "save", "p0.v"},
        {"timer", R"(level="v" val="60000" reverse="1" deactsave="1">)", "start", "p0.v"},
        {"edit", R"(w="200" h="40" txt="Ann" tkey="v">)", "", "p0.v"},
        {"globaltimer", R"(obj="9" st="init" time="500">)", "add", "p0.gltimer1.timer.time"}};
    for (const auto& [type, rest, state, path] : cases) {
        SceneRig rig(element(type, rest) + R"(<obj id="8" type="options"/><obj id="9" type="image"/>)");
        // The start saves by itself.
        rig.step(12'000);
        rig.object(1).state(state);
        // Enter, for the edit field, whose case names no state.
        rig.game().onText("\r");
        rig.step(12'000);
        // The file is read after the rig has been killed, so what counts is what had reached the
        // disk and not what is in memory.
        rig.kill();
        GData saved;
        ASSERT_TRUE(saved.load(rig.host.folder / GOptions::kFile, true));
        EXPECT_NE(saved.getValue(path), "") << type << ' ' << state;
    }
}

TEST(EveryClass, LeavesThePressToWhatIsSeenWhereItsChildrenAreCutOff) {
    const std::pair<const char*, const char*> cases[] = {
        {"rectangle", R"(cut="1"><obj id="2" type="button" w="100" h="200"/>)"},
        {"table", R"(cols="1" rows="2" bystr="1" rShw="1.5"><cell res="1"/><cell res="1"/>)"},
        {"table", R"(cols="1" rows="2" bystr="1" rShw="1.5"><obj id="2" type="button" w="80" h="60"/>
                     <obj id="4" type="button" w="80" h="60"/>)"}};
    for (const auto& [type, rest] : cases) {
        SceneRig rig;
        rig.media.addImage(1, 80, 60, {.px = 40, .py = 30});
        // Button 3 fills y 100 to 200, and object 1 ends at 100 but holds more than that. In the
        // tables with 1.5 rows shown, a row is about 67 high, so the second would reach to about
        // 133 if it were not cut off.
        rig.load(R"(<obj id="3" type="button" y="100" w="100" h="100"/>)" +
                 element(type, (std::string(R"(w="100" h="100" )") + rest).c_str()));
        rig.step(500);
        // Nine clicks, at 105 to 185 in steps of 10. The counter starts at 1 and grows with y, so
        // it equals the runs that button 3 should have by then.
        for (int y = 105, clicks = 1; y < 195; y += 10, ++clicks) {
            rig.click(50, static_cast<float>(y));
            EXPECT_EQ(rig.object<GButton>(3).runCount(), clicks) << type << " at " << y;
        }
    }
}

TEST(EveryClass, IsNotWorkedByThePressThatHasBroughtItToLight) {
    const std::pair<const char*, const char*> types[] = {{"button", R"(><nst obj="50" st="count"/>)"},
                                                         {"button", R"( tpR="1"><nst obj="50" st="count"/>)"},
                                                         {"checkbox", R"(><nstOn obj="50" st="count"/>)"},
                                                         {"progress", R"( passClk="0"><nst_up obj="50" st="count"/>)"}};
    // What lies there first, what is pressed, and what that does.
    const std::tuple<const char*, bool, const char*> ways[] = {
        {"", true, R"(<set obj="-2" par="vis" val="0"/>)"},
        {R"(vis="0")", false, R"(<set obj="1" par="vis" val="1"/>)"},
        {R"(x="300")", false, R"(<set obj="1" par="x" val="0"/>)"}};
    for (const auto& [type, rest] : types) {
        for (const auto& [first, isAbove, act] : ways) {
            SceneRig rig;
            rig.media.addImage(1, 100, 100);
            const std::string object =
                formatText(R"(<obj id="1" type="%s" w="100" h="100" %s %s</obj>)", type, first, rest);
            const std::string picture = formatText(
                R"(<obj id="2" type="machine" res="1"><st id="waits"><click go="acts"/></st><st id="acts">%s</st></obj>)",
                act);
            // What comes later in the scene lies on top. In the first way the picture covers
            // object 1; in the others object 1 would be on top but is hidden, or stands at x 300,
            // clear of the press at 50.
            rig.load(SceneRig::tally(50) + (isAbove ? object + picture : picture + object));
            const auto clicks = [&rig] {
                // The step after the press lets the act happen while the pointer is still down.
                // The small drag and the release then meet the object that has just appeared,
                // which must not take them for a click of its own.
                rig.press(50, 50);
                rig.step();
                rig.dragTo(51, 50);
                rig.release(51, 50);
                // A tap waits for a second one.
                rig.step(1000);
                return rig.object(50).x;
            };
            // The same gesture twice: the first brings the object to light and counts nothing, the
            // second finds it there and counts once.
            EXPECT_EQ(clicks(), 0) << type << rest << act;
            EXPECT_EQ(clicks(), 1) << type << rest << act;
        }
    }
}

TEST(EveryClass, IsGoneForThePointerOnceItHasFadedOut) {
    for (const char* type : {"image", "rectangle", "machine", "button", "checkbox", "text", "edit", "counter", "timer",
                             "progress", "slider", "table", "eraser", "effect", "graphprogress"}) {
        SceneRig rig(R"(<obj id="3" type="button" w="100" h="100"/>)" +
                     element(type, R"(w="100" h="100" passClk="0"><obj id="2" type="button" w="50" h="50"/>)"));
        rig.step(500);
        // Alpha is taken away after loading, as a fade would do it. The click at 25 lies over the
        // inner button and the one at 75 beside it, and both must fall through to button 3 below,
        // hence 0 and 2 runs.
        rig.object(1).setParam("al", "0");
        rig.click(25, 25);
        rig.click(75, 75);
        EXPECT_EQ(rig.object<GButton>(2).runCount(), 0) << type;
        EXPECT_EQ(rig.object<GButton>(3).runCount(), 2) << type;
    }
}

TEST(EveryClass, PassesNoPressOnThatSomethingInItHasTaken) {
    for (const char* type :
         {"image", "rectangle", "machine", "button", "checkbox", "text", "eraser", "effect", "isomap"}) {
        // Button 2 has the press, so object 1 must not hand it on to button 3 beneath, even though
        // its own passClk is "2".
        SceneRig rig(R"(<obj id="3" type="button" w="100" h="100"/>)" +
                     element(type, R"(w="100" h="100" passClk="2"><obj id="2" type="button" w="50" h="50"/>)"));
        rig.step(500);
        rig.click(25, 25);
        EXPECT_EQ(rig.object<GButton>(2).runCount(), 1) << type;
        EXPECT_EQ(rig.object<GButton>(3).runCount(), 0) << type;
    }
}

TEST(EveryClass, IsAnAreaToClickWhenItWasDesignedUnseen) {
    for (const char* type : {"image", "rectangle", "machine", "button", "checkbox", "text", "counter", "timer",
                             "progress", "slider", "eraser", "graphprogress"}) {
        std::vector<int> runs[2];
        // The element itself says al="0" here, unlike a later fade. Such an object must treat
        // clicks just as a visible one does, so the run with alpha 1 provides the expected counts.
        for (const char* alpha : {"1", "0"}) {
            SceneRig rig(
                R"(<obj id="3" type="button" w="100" h="100"/>)" +
                element(type,
                        formatText(R"(al="%s" w="100" h="100" passClk="0"><obj id="2" type="button" w="50" h="50"/>)",
                                   alpha)
                            .c_str()));
            rig.step(500);
            rig.click(25, 25);
            rig.click(75, 75);
            // The digit is the index: "1" fills runs[1] and "0" fills runs[0], each with the runs
            // of the inner button and of the one beneath.
            runs[*alpha - '0'] = {rig.object<GButton>(2).runCount(), rig.object<GButton>(3).runCount()};
        }
        EXPECT_EQ(runs[0], runs[1]) << type;
    }
}

TEST(EveryClass, IsDraggedItselfInAWindowThatCanBeDraggedTooAndWorksNothingThere) {
    const std::tuple<const char*, const char*, bool> cases[] = {
        {"button", R"(w="100" h="50"><nst obj="50" st="count"/>)", true},
        {"checkbox", R"(w="100" h="50"><nstOn obj="50" st="count"/>)", true},
        {"table", R"(w="100" h="50"><cell txt="a"/><tapst obj="50" st="count"/>)", true},
        {"table", R"(w="100" h="50" bystr="1" rows="3" rShw="1"><cell txt="a"/><cell txt="b"/><cell txt="c"/>)", false},
        {"slider", R"(plain="1" w="100" h="50">)", false},
        {"machine", R"(w="100" h="50"><st id="a"><drag piv="0" go="a"/></st>)", false}};
    for (const auto& [type, rest, isWindowDragged] : cases) {
        // element() closes its own object, so the end tag that follows it belongs to window 9,
        // which thus holds object 1.
        SceneRig rig(R"(<obj id="9" type="machine" w="300" h="200"><st id="a"><drag piv="0" go="a"/></st>)" +
                     element(type, rest) + "</obj>" + SceneRig::tally(50));
        rig.step(500);
        rig.press(10, 20);
        // The pointer goes from 10 to 20, 30 and 40, so a window that follows it ends at x 30.
        // Sliders, scrolling tables and draggable machines use the movement themselves, and the
        // window stays at 0.
        for (const float way : {10.0F, 20.0F, 30.0F})
            rig.dragTo(10 + way, 20);
        rig.release(40, 20);
        rig.step(500);
        EXPECT_EQ(rig.object(9).x, isWindowDragged ? 30 : 0) << type;
        // A press that has become a drag is no click, whichever of the two was moved.
        EXPECT_EQ(rig.object(50).x, 0) << type;
    }
}

TEST(EveryClass, GivesThePressToTheUpperOfTheTwoThatItHolds) {
    for (const char* type : {"image", "rectangle", "machine", "button", "checkbox", "text", "counter", "timer",
                             "progress", "slider", "eraser", "effect", "graphprogress"}) {
        SceneRig rig(element(type, R"(w="300" h="200" passClk="0"><obj id="2" type="button" w="100" h="100"/>
            <obj id="3" type="button" w="50" h="50"/>)"));
        rig.step(500);
        // Asked of the button, since a type may place its children elsewhere than at its own
        // corner. The point is the middle of button 3, which lies over button 2 because it comes
        // later.
        const GVec2f place = rig.object(3).localToScreen({25, 25});
        rig.click(place.x, place.y);
        EXPECT_EQ(rig.object<GButton>(2).runCount(), 0) << type;
        EXPECT_EQ(rig.object<GButton>(3).runCount(), 1) << type;
    }
}

TEST(EveryClass, HasNothingPressedAfterTheReleaseWhateverBecameOfIt) {
    const std::pair<const char*, const char*> changes[] = {{"vis", "1"}, {"al", "1"}, {"passClk", "0"}, {"x", "0"}};
    for (const auto& [key, usual] : changes) {
        SceneRig rig(R"(<obj id="3" type="rectangle" w="800" h="600"/>
                        <obj id="1" type="table" w="100" h="100" cols="1" rows="1">
                            <obj id="2" type="button" w="80" h="80" rept="200"/></obj>
                        <obj id="4" type="button" x="200" w="80" h="80" rept="200"/>)");
        for (const int id : {2, 4}) {
            const GVec2f place = rig.object(id).localToScreen({10, 10});
            // A usual value can be put back for most keys, but x differs between the buttons and
            // has to be read before it is changed.
            const std::string former = std::string(key) == "x" ? rig.object(id).getParam(key) : usual;
            rig.press(place.x, place.y);
            rig.step(300);
            // The button is hidden, made transparent, made to pass clicks or moved to 500 while
            // held, so the release at the old place may no longer meet it.
            rig.object(id).setParam(key, std::string(key) == "x" ? "500" : std::string(key) == "passClk" ? "1" : "0");
            rig.release(place.x, place.y);
            rig.object(id).setParam(key, former);
            const int runs = rig.object<GButton>(id).runCount();
            // With rept="200" the held button has run by itself. If the release were lost, the
            // step of 1000 below would add further runs.
            EXPECT_GT(runs, 0);
            rig.step(1000);
            EXPECT_EQ(rig.object<GButton>(id).runCount(), runs) << id << ' ' << key;
        }
    }
}

TEST(EveryClass, IsHeldNoLongerWhateverHasEndedThePress) {
    const std::pair<const char*, Act> ends[] = {
        {"a release while the game takes no input",
         [](SceneRig& rig) {
             rig.game().player().paused = true;
             rig.release(10, 10);
             rig.game().player().paused = false;
         }},
        {"a lost window", [](SceneRig& rig) { rig.game().onPause(), rig.game().onResume(false); }},
        {"another player",
         [](SceneRig& rig) {
             rig.engine().options()->addPlayer("Ben");
             rig.step(1);
         }},
        {"another screen", [](SceneRig& rig) { ASSERT_TRUE(revisit(rig)); }}};
    for (const auto& [name, end] : ends) {
        // rept lets the button run while it is held, so a press that is wrongly kept shows itself
        // as a growing count.
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="1" type="button" w="50" h="50" rept="200" memo="1"/>)");
        rig.engine().options()->addPlayer("Ann");
        rig.step(1);
        rig.press(10, 10);
        end(rig);
        const int runs = rig.object<GButton>(1).runCount();
        EXPECT_GT(runs, 0) << name;
        // Late events of the same gesture, after the press has already been ended, must not run
        // the button either.
        rig.dragTo(12, 10);
        rig.release(12, 10);
        rig.step(1000);
        EXPECT_EQ(rig.object<GButton>(1).runCount(), runs) << name;
    }
}

TEST(EveryClass, IsNotLeftPaleByAFadeThatIsCutShort) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"button", "up", "pause"},  {"counter", "inc", "save"}, {"timer", "pause", "stop"},
        {"timer", "alarm", "fast"}, {"timer", "save", "run"},   {"text", "run", "wait"}};
    for (const auto& [type, one, other] : cases) {
        for (const char* fade : {"beg", "close"}) {
            for (const char* next : {one, other}) {
                // Opening, showing and closing take 1000 each. The step of 1500 gets past the
                // opening, and 500 into the next fade the object is half way, where it is cut
                // short.
                SceneRig rig(element(type, R"(w="50" h="20" txt="ab" val="60000" max="99999" tmOpn="1000" tmShw="1000"
                                              tmCls="1000">)"));
                rig.step(1500);
                rig.object(1).state(fade);
                rig.step(500);
                ASSERT_LT(rig.object(1).alpha(), 1) << type;
                rig.object(1).state(next);
                rig.step(100);
                EXPECT_EQ(rig.object(1).alpha(), 1) << type << ' ' << fade << ' ' << next;
            }
        }
    }
    SceneRig rig(R"(<obj id="1" type="timer" val="60000" tmCls="1000"/>)");
    rig.object(1).state("close");
    rig.step(500);
    // "end" is the exception: it also cuts the fade short, but leaves the object fully
    // transparent.
    rig.object(1).state("end");
    EXPECT_EQ(rig.object(1).alpha(), 0);
}

} // namespace
} // namespace tessarine::viewer
