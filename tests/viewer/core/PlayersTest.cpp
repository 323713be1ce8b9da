/*
 * Plays small games with several named players and checks that what scripts change belongs to the
 * player for whom they changed it. begin() writes the layout, choose() and go() change the player
 * and the screen, and object 2 alters the thing, object 1, whose count and visibility thing()
 * turns into a short text. Much depends on whether a step lies between a change and the choice of
 * a player, so choose() and go() step after their work while some tests call addPlayer() directly.
 * The later tests also close and reopen the game, to tell what is kept in files from what lasts
 * for a session.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/core/options/GOptions.h"

#include <gtest/gtest.h>

namespace tessarine::viewer {
namespace {

using namespace test;

constexpr int kOptions = 5;
constexpr int kThing = 1;
constexpr int kMenu = 101;
constexpr int kRoom = 102;
constexpr int kLevel = 103;

/// A menu, a room and a global screen. "take" hides a thing and counts it in a value that the script has invented.
class Players : public SceneRig, public testing::Test {
protected:
    /// The thing lies in the room, or else on the global screen. A button asks whether the room's flyer was seen: a
    /// class whose start is all its own.
    void begin(const char* kept = "", bool isInRoom = false) {
        const std::string thing = R"(<obj id="1" type="rectangle" w="50" h="50" )" + std::string(kept) + R"(/>
            <obj id="2" type="machine"><st id="idle"/><st id="take"><set obj="1" par="vis" val="0"/>
                <set obj="1" par="n" op="+" val="1"/></st></obj>)";
        // Without further attributes the thing lies in the room. With some, it goes to the global
        // screen 104 unless isInRoom is set, and its machine goes along, so "take" can then be
        // given without a visit to the room.
        const bool isGlobal = *kept != 0 && !isInRoom;
        project.write("layout.xml",
                      R"(<layout><stages><stg id="11"><obj id="5" type="options"/>
                <obj id="6" type="button" w="100" h="50" back="1"/>
                <obj id="7" type="button" y="100" w="100" h="50" scr="102"><wscr was="8" scr="103"/></obj></stg>
            <stg id="12"><obj id="8" type="flyer"/>)" +
                          (isGlobal ? "" : thing) + R"(</stg><stg id="13"/><stg id="14">)" + (isGlobal ? thing : "") +
                          R"(</stg></stages><screens><scr id="101" w="800" h="600"><stg id="11"/></scr>
            <scr id="102"><stg id="12"/></scr><scr id="103"><stg id="13"/></scr>
            <scr id="104" gl="1"><stg id="14"/></scr></screens></layout>)");
        ASSERT_TRUE(settle());
        step(100);
    }
    GOptions& options() { return *engine().options(); }
    void choose(const char* player) {
        options().addPlayer(player);
        step(100);
    }
    void beginNewGame() {
        // The player stays the current one after this call; the tests go on with him and expect
        // him to find the design.
        options().deletePlayer(options().currentPlayer(), true);
        step(100);
    }
    void go(int screen) {
        ASSERT_TRUE(visit(*this, screen));
        step(100);
    }
    /// To which screen a button of the menu leads.
    int leadsTo(float y) {
        click(50, y);
        step(300);
        EXPECT_TRUE(settle());
        return screenId();
    }
    /// How often the thing was taken, and whether it is there.
    std::string thing() { return object(kThing).getParam("n") + (object(kThing).visible ? " there" : " gone"); }
};

TEST_F(Players, EachHasWhatScriptsHaveSetForHim) {
    begin();
    choose("Ann");
    go(kRoom);
    object(2).state("take");
    object(kThing).giveParam("quest_start", "1");
    step(100);
    // In the very room.
    choose("Bob");
    EXPECT_EQ(thing(), "1 gone") << "scripts that run there go on";
    // Bob comes first because he is the current player: what he saw a moment ago in Ann's room
    // must not follow him out of it. The second visit of Bob shows that Ann's return has left
    // nothing for him.
    for (const auto& [player, found] : {std::pair{"Bob", " there"}, {"Ann", "1 gone"}, {"Bob", " there"}}) {
        go(kMenu);
        choose(player);
        go(kRoom);
        EXPECT_EQ(thing(), found) << player;
        EXPECT_EQ(object(kThing).getParam("quest_start"), *player == 'A' ? "1" : "") << player;
    }
    // What the same step sets is for the next one.
    object(2).state("take");
    // No step lies between "take" and the new player, so the count goes to Cid. Bob, who was
    // current when the state was set, still finds the thing there.
    options().addPlayer("Cid");
    go(kMenu);
    go(kRoom);
    EXPECT_EQ(thing(), "1 gone") << "Cid";
    go(kMenu);
    choose("Bob");
    go(kRoom);
    EXPECT_EQ(thing(), " there") << "Bob";
}

TEST_F(Players, ANewGameBeginsAsDesigned) {
    // The empty text stands for deletePlayer() and "reset" for the state of the options object.
    // The second round goes on in the game of the first, so the thing has to be back for "take" to
    // count again.
    for (const char* state : {"", "reset"}) {
        if (*state == 0)
            begin();
        choose("Ann");
        go(kRoom);
        object(2).state("take");
        step(100);
        *state == 0 ? beginNewGame() : void(object(kOptions).state(state));
        step(100);
        go(kMenu);
        go(kRoom);
        EXPECT_EQ(thing(), " there") << state;
    }
}

// Runs four cases: the room as a plain or a global screen, and seen or not seen by Ann before she
// tells its door something from the menu. A door that was never visited has to keep her order just
// as well.
TEST_F(Players, WhatIsKeptBetweenVisitsBelongsToWhoHadItDoSomethingLast) {
    for (const char* screen : {"", R"( gl="1")"}) {
        for (const bool wasSeen : {false, true}) {
            SCOPED_TRACE(formatText("%s, seen: %d", screen, wasSeen));
            project.write("layout.xml", formatText(R"(<layout><stages><stg id="11"><obj id="5" type="options" edit="6"/>
                <obj id="6" type="edit"/></stg>
                <stg id="12"><obj id="1" type="machine" memo="1"><st id="shut"/><st id="open"><init x="70"/></st></obj>
                <obj id="2" type="machine" memo="1"><st id="idle"/><st id="new"><set obj="5" st="clear_player"/>
                    <set obj="-2" par="n" val="1"/><set obj="1" st="open"/></st></obj>
                </stg></stages><screens><scr id="101" w="800" h="600"><stg id="11"/></scr>
                <scr id="102"%s><stg id="12"/></scr></screens></layout>)",
                                                   screen));
            ASSERT_TRUE(start());
            choose("Ann");
            if (wasSeen)
                go(kRoom);
            go(kMenu);
            // The first letter decides which x to expect: "open" has an init that moves the door
            // to 70, while "shut" leaves it at 0. State and position are checked together because
            // the init has to be there again on a return.
            const auto expectDoor = [this](const char* state) {
                go(kRoom);
                EXPECT_EQ(stateOf(kThing), state);
                EXPECT_EQ(object(kThing).x, *state == 'o' ? 70 : 0);
                go(kMenu);
            };
            object(kThing).state("open");
            object(kThing).giveParam("vis", "0");
            step(100);
            choose("Bob");
            expectDoor("shut");
            choose("Ann");
            object(kThing).state("open");
            expectDoor("open");
            // Told from the menu, and kept itself.
            object(2).state("new");
            EXPECT_TRUE(object(kThing).visible) << "what Ann has set is hers";
            // The state "new" clears the player first and opens the door last. The door must
            // therefore stay open: the order after the clearing belongs to the new game, although
            // the same script gave both.
            step(100);
            expectDoor("open");
        }
    }
}

TEST_F(Players, WhatHeUsesWhereHeWasChosenIsHis) {
    // The machine in the room gets to "armed" only if the box is on and object 7 is sold, so one
    // missing memory is enough to stop it at "ask" or "hard".
    for (const char* screen : {"", R"( gl="1")"}) {
        project.write("layout.xml", formatText(R"(<layout><stages><stg id="11"><obj id="5" type="options"/>
                <obj id="6" type="checkbox" w="32" h="32" memo="1"/>
                <obj id="7" type="machine" memo="1"><st id="shop"/><st id="sold"/></obj>
                <obj id="10" type="machine" memo="1"><st id="designed"/><st id="changed"/>
                    <obj id="8" type="button" y="100" w="50" h="50"><nst obj="7" st="sold"/></obj></obj></stg>
                <stg id="12"><obj id="9" type="machine"><st id="ask"><if obj="6" st="on" go="hard"/></st>
                    <st id="hard"><if obj="7" st="sold" go="armed"/></st><st id="armed"/></obj></stg></stages>
                <screens><scr id="101" w="800" h="600"%s><stg id="11"/></scr>
                <scr id="102"><stg id="12"/></scr></screens></layout>)",
                                               screen));
        ASSERT_TRUE(start());
        // The box is clicked at least once for each player. If Bob finds it on from Ann's turn,
        // the first click takes the tick away and the next sets it again, now by his own hand.
        for (const char* player : {"Ann", "Bob"}) {
            choose(player);
            // There he still sees what the last one has ticked.
            do
                click(10, 10);
            while (stateOf(6) != "on");
            click(10, 110);
            step(100);
            go(kRoom);
            EXPECT_EQ(stateOf(9), "armed") << player << screen;
            go(kMenu);
            // Button 8 lies in object 10, but a click on it must not count as a change of object
            // 10 itself. For Bob this also shows that the "changed" which Ann has left does not
            // reach him.
            EXPECT_EQ(stateOf(10), "designed") << player << " has only clicked what lies in it";
            object(10).state("changed");
            step(1000);
        }
    }
}

TEST_F(Players, WhoIsToldFromAnotherScreenGoesOnWhileWhatHoldsHimIsTakenOver) {
    project.write("layout.xml", R"(<layout><stages><stg id="11"><obj id="5" type="options"/></stg>
        <stg id="12"><obj id="1" type="mwindow" memo="1"><st id="closed"/><st id="open"/>
            <obj id="2" type="machine"><st id="idle"/><st id="pay"><set obj="1" st="open"/>
                <set obj="5" par="p.coins" op="+" val="100"/></st></obj></obj></stg></stages>
        <screens><scr id="101"><stg id="11"/></scr><scr id="102"><stg id="12"/></scr></screens></layout>)");
    ASSERT_TRUE(start());
    for (const char* player : {"Ann", "Bob"}) {
        choose(player);
        // "pay" first opens the window that holds the machine and then adds the coins. Exactly 100
        // for Bob as well means that the script went on to its second order, ran it once and did
        // not add to Ann's coins.
        object(2).state("pay");
        EXPECT_EQ(options().getPlayerStr("coins"), "100") << player;
        go(kRoom);
        go(kMenu);
    }
}

TEST_F(Players, EachHasWhatIsKeptForHimWhenTheGameIsClosed) {
    begin(R"(persist="1")");
    choose("Ann");
    object(2).state("take");
    step(100);
    const auto restart = [this] {
        ASSERT_TRUE(start());
        step(100);
    };
    restart();
    EXPECT_EQ(thing(), "1 gone") << "Ann";
    choose("Bob");
    restart();
    EXPECT_EQ(thing(), " there") << "Bob";
    // Two takes give Bob a count of 2, so that his state cannot be mistaken for Ann's "1 gone"
    // below.
    object(2).state("take");
    object(2).state("take");
    step(100);
    for (const auto& [player, found] : {std::pair{"Ann", "1 gone"}, {"Bob", "2 gone"}}) {
        choose(player);
        go(kRoom);
        EXPECT_EQ(thing(), found) << player << " is chosen amid the game";
        restart();
        EXPECT_EQ(thing(), found) << player;
    }
    beginNewGame();
    restart();
    EXPECT_EQ(thing(), " there") << "Bob has begun anew";
}

TEST_F(Players, WhatIsKeptIsHisAtOnceOnTheScreenWhereHeWasChosen) {
    begin(R"(persist="1")", true);
    const auto restart = [this] {
        ASSERT_TRUE(start());
        step(100);
    };
    choose("Ann");
    go(kRoom);
    object(2).state("take");
    step(100);
    choose("Bob");
    EXPECT_EQ(thing(), " there");
    object(2).state("take");
    object(2).state("take");
    step(100);
    restart();
    EXPECT_EQ(thing(), "2 gone") << "Bob";
    choose("Ann");
    EXPECT_EQ(thing(), "1 gone") << "Ann";
    // She leaves, and he comes.
    go(kMenu);
    choose("Bob");
    go(kRoom);
    restart();
    // In the first test a player finds "1 gone" when she comes back to the room. Here a restart
    // lies between Ann's leaving and her return, and since she had left the room, nothing of it
    // was kept for her: she gets the design.
    go(kMenu);
    choose("Ann");
    go(kRoom);
    EXPECT_EQ(thing(), " there") << "a screen is kept until it is left";
}

TEST_F(Players, WhatAnotherScreenSetsGoesOverWhatWasKept) {
    begin(R"(persist="1")", true);
    // With 0 here start() opens the menu, although the game was closed in the room. The thing is
    // then set from another screen, before the room has been shown again.
    launch.screen = 0;
    for (const char* player : {"Ann", "Bob"}) {
        choose(player);
        go(kRoom);
        object(2).state("take");
        object(kThing).giveParam("level", "1");
        step(100);
        // The game is closed in the room, and begins in the menu.
        ASSERT_TRUE(start());
        step(100);
    }
    for (const char* player : {"Ann", "Bob"}) {
        choose(player);
        // The order from the menu replaces the kept level 1 by 2 and nothing else: the count and
        // the hidden state, which it does not name, come from what was kept in the room.
        object(kThing).giveParam("level", "2");
        go(kRoom);
        EXPECT_EQ(object(kThing).getParam("level"), "2") << player;
        EXPECT_EQ(thing(), "1 gone") << player;
        go(kMenu);
    }
}

TEST_F(Players, WhatIsSetAsAPlayerIsChosenGoesOverWhatHeHasHad) {
    begin(R"(persist="1")");
    choose("Ann");
    object(2).state("take");
    step(100);
    choose("Bob");
    ASSERT_TRUE(start());
    step(100);
    // Ann is added without a step, so that the visibility is set in the same step in which she
    // takes over. It wins over her kept "gone", while her count of 1 comes back: "1 there".
    options().addPlayer("Ann");
    object(kThing).giveParam("vis", "1");
    step(100);
    EXPECT_EQ(thing(), "1 there");
}

TEST_F(Players, ANewGameThatSetsUpAnotherScreenBeginsAsDesigned) {
    begin(R"(persist="1")", true);
    launch.screen = 0;
    choose("Ann");
    go(kRoom);
    object(2).state("take");
    step(100);
    // The game is closed in the room, and begins in the menu.
    ASSERT_TRUE(start());
    step(100);
    // The level is set in the step in which the new game begins. This order for another screen
    // must not bring back the count or the hiding that was kept in the room.
    object(kThing).giveParam("level", "1");
    beginNewGame();
    go(kRoom);
    EXPECT_EQ(thing(), " there");
}

TEST_F(Players, EachGetsWhatAnOlderGameHasKeptForAll) {
    begin(R"(persist="1")");
    choose("Ann");
    choose("Bob");
    game().close();
    // The file names no player and is written after close() and before openProject(), so that the
    // new game reads it. Bob and Ann exist by then and both get its count of 1; Cid is added later
    // and begins with the design.
    host.folder.write("obj_1.xml", R"(<obj id="1" type="rectangle" w="50" h="50" persist="1" vis="0" n="1"/>)");
    openProject();
    ASSERT_TRUE(settle());
    for (const auto& [player, found] : {std::pair{"Bob", "1 gone"}, {"Ann", "1 gone"}, {"Cid", " there"}}) {
        choose(player);
        EXPECT_EQ(thing(), found) << player;
    }
    beginNewGame();
    EXPECT_EQ(thing(), " there");
}

TEST_F(Players, EachGetsWhatAnUpdateDesignsAnewThoughTheFormerHadChangedIt) {
    begin(R"(persist="1" price="20")");
    choose("Ann");
    object(kThing).giveParam("price", "1");
    step(12000);
    choose("Bob");
    step(12000);
    game().close();
    std::string layout = project.read("layout.xml");
    // The four replaced characters are the number with its quotes, so the whole value of price
    // changes from 20 to 30. Bob has never touched it and gets the new 30; Ann has set 1 herself
    // and keeps that.
    project.write("layout.xml", layout.replace(layout.find(R"("20")"), 4, R"("30")"));
    openProject();
    ASSERT_TRUE(settle());
    for (const auto& [player, price] : {std::pair{"Bob", "30"}, {"Ann", "1"}}) {
        choose(player);
        EXPECT_EQ(object(kThing).getParam("price"), price) << player;
    }
}

TEST_F(Players, NobodyGoesBackToWhereAnotherOneWasOrHasSeenWhatHeSaw) {
    begin();
    // The heights hit the middle of two buttons of the menu: 25 the one that leads back, 125 the
    // one that leads to the room until flyer 8 has been seen and to screen 103 afterwards.
    constexpr float kBack = 25;
    constexpr float kPlay = 125;
    choose("Ann");
    EXPECT_EQ(leadsTo(kPlay), kRoom);
    go(kMenu);
    EXPECT_EQ(leadsTo(kPlay), kLevel);
    go(kMenu);
    choose("Bob");
    EXPECT_EQ(leadsTo(kBack), kMenu);
    EXPECT_EQ(leadsTo(kPlay), kRoom);
    go(kMenu);
    choose("Ann");
    EXPECT_EQ(leadsTo(kPlay), kLevel);
    go(kMenu);
    choose("Bob");
    // Bob's way back is the room, his own last screen, although Ann has been on screen 103 since.
    // After a new game he has no way back and stays in the menu.
    EXPECT_EQ(leadsTo(kBack), kRoom);
    go(kMenu);
    beginNewGame();
    EXPECT_EQ(leadsTo(kBack), kMenu);
}

TEST_F(Players, AScriptFindsTheLanguageThatIsShownBeforeTheGameHasChosenOne) {
    host.language = "de";
    project.write("project.ridova", R"(<project><settings uid="1000003"><resource path="" base_name="imgs"/>
        <string_resource path="" base_name="text"/></settings>
        <layouts><layout nm="main" file="layout.xml" w="800" h="600"/></layouts></project>)");
    // The host asks for German, whose only text here is empty, so Russian is the language left
    // with a text. The "ios" entry belongs to a text of the type url and is not taken for a
    // language.
    project.write("text.xml", R"(<p iid="2"><ts><t iid="0"><l n="de"><c v=""/></l><l n="ru"><c v="Да"/></l></t>
        <t iid="1" t="url"><l n="ios"><c v="a.example"/></l></t></ts></p>)");
    openProject();
    begin();
    EXPECT_EQ(object(kOptions).getParam("lang"), "ru") << "the game has no German";
    object(kOptions).setParam("lang", "fr");
    EXPECT_EQ(object(kOptions).getParam("lang"), "fr");
}

} // namespace
} // namespace tessarine::viewer
