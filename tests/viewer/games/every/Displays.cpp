/*
 * Turns a plain level into one whose game reports score, time and progress to other objects. A
 * table says, for each game, which attributes to insert and behind which piece of the level's
 * text. The builder inserts them first and then scans the result for the ids they mention, so just
 * the displays that are referred to get created. Both work on text, so the places in the table
 * must match the level's wording exactly.
 */
#include "tests/viewer/games/every/Displays.h"

#include "tests/support/viewer/SceneRig.h"

namespace tessarine::test {

using viewer::formatText;

// Built at the first call and kept until the program ends, so references to its entries stay
// valid.
const std::vector<Beside>& gamesWithDisplays() {
    // Ends with the quote that closes the id, so it doesn't match id="10", and what is inserted
    // behind it still stands inside the tag. That is why each link begins with a space.
    static const char* const kGame = R"(<obj id="1")";
    static const char* const kBattle = R"(<obj id="2")";
    // The line breaks in this raw string end up in the level, where XML takes them for space
    // between attributes.
    static const char* const kFight =
        R"( objscore="60" objpshields="80" objpshieldsc1="61" objpshieldsc2="62" objphp="81"
        objphpc1="63" objphpc2="64" objeshields="82" objeshieldsc1="65" objeshieldsc2="66" objehp="83" objehpc1="67"
        objehpc2="68")";
    // The third part of an entry lists the states that begin another round; entries without it get
    // an empty list.
    static const std::vector<Beside> kGames{
        {"jewels", {{kGame, R"( score="60" timer="70")"}}},
        {"collapse", {{kGame, R"( timer="70" time="60000" override="1" numStatic="3" cntStatic="60" prgStatic="80")"}}},
        {"match", {{kGame, R"( timer="70")"}}},
        {"match10", {{kGame, R"( timer="70" time="60000" cntscore="60")"}}},
        {"battle", {{kBattle, kFight}}},
        {"turns", {{kBattle, kFight}}},
        {"firstshooter", {{kGame, R"( stv="60" lsv="61" lsa="90")"}}},
        {"secondshooter", {{kGame, R"( stv="60" lsv="61" lsa="90")"}}},
        {"tapthebubble", {{kGame, R"( counter_time="60" counter_score="61" fever_progr="80")"}}, {"restart"}},
        {"2048", {{kGame, R"( score_counter="60")"}}},
        {"gemslider", {{kGame, R"( score_counter="60" futile_turns_progress="80" top_border_progress="81")"}}},
        {"memo",
         {{kGame, R"( modvis="80")"},
          {"<memoClassicPars", R"( scCnt="60")"},
          {R"(<player key="a")", R"( counter="61" indicator="90")"},
          {R"(<player key="b")", R"( counter="62" indicator="91")"}},
         {"beg"}},
        {"memoown",
         {{R"(<player key="a")", R"( counter="61" indicator="90")"},
          {R"(<player key="b")", R"( counter="62" indicator="91")"}},
         {"beg"}},
        {"jigsaw", {{kGame, R"( timer="70" count="60" cntShw="61" cntSwp="62" scCnt="63")"}}, {"mix", "init"}},
        {"slidepuzzle", {{kGame, R"( timer="70" count="60" cntShw="61" cntSwp="62" scCnt="63")"}}, {"mix", "init"}},
        {"words", {{kGame, R"( counter_moves="60" counter_score="61")"}}, {"restart"}},
        {"dragbox", {{kGame, R"( count="60" score="61")"}}, {"init"}},
        {"patchwork", {{kGame, R"( timer="70" count="60")"}}, {"mix", "mix_and_fly"}},
        {"digitz",
         {{kGame, R"( score_counter="60" aSel="90" aMov="91" aMat="92" aNewBest="93" aStep="94")"}},
         {"restart", "init"}},
        {"hiddenlist",
         {{kGame, R"( timer="70" score_counter="60" score_counter_test="61" objScCnt="62" hdncnt="63" cmbScCnt="64"
            cmbRwCnt="65" cmb2Pr="80" scoreAnim="90")"}},
         {"init"}},
    };
    return kGames;
}

std::string withDisplays(const Level& level, const Beside& beside, const char* timers) {
    std::string game = level.objects;
    // Each search runs over the text as the links before it have left it, and takes the first
    // match.
    for (const auto& [place, link] : beside.links) {
        const std::size_t found = game.find(place);
        // An entry that no longer fits its level stops the test here instead of leaving the game
        // without displays unnoticed.
        if (found == std::string::npos)
            throw std::logic_error(place);
        // The place `<obj id="1"` is 11 characters long, so if found at 0 the link goes in at 11,
        // between the id and the next attribute.
        game.insert(found + std::string_view(place).size(), link);
    }
    // Object 52 shows and hides object 1 by its states on and off. The tallies count how often the
    // game is won and lost.
    std::string displays =
        R"(<obj id="52" type="machine"><st id="idle"/><st id="on"><set obj="1" par="vis" val="1"/>
        </st><st id="off"><set obj="1" par="vis" val="0"/></st></obj>)" +
        SceneRig::tally(Level::kWon) + SceneRig::tally(Level::kLost);
    // Looks for the id as the value of any attribute, whatever its name, and only in the game's
    // text, not in the displays added so far. The element must take the id and then the y, both as
    // %d; the ids run down the screen in steps of 20, so 63 stands at 60 and 90 at 600.
    const auto add = [&](int id, const char* element) {
        if (game.find(formatText(R"(="%d")", id)) != std::string::npos)
            displays += formatText(element, id, 20 * (id - 60));
    };
    for (int id = 60; id < 70; ++id)
        add(id, R"(<obj id="%d" type="counter" x="700" y="%d" fn="0" max="99999"/>)");
    // The text in timers becomes part of the format, so a percent sign in it would have to be
    // doubled. The temporary string lives until add returns.
    for (int id = 70; id < 72; ++id)
        add(id, (R"(<obj id="%d" type="timer" x="700" y="%d" fn="0" )" + std::string(timers) + "/>").c_str());
    for (int id = 80; id < 90; ++id)
        add(id, R"(<obj id="%d" type="progress" x="700" y="%d" w="80" h="10" tp="1" plain="1" vel="1000"/>)");
    // The states idle and inactive set al to 0, beg and active set it to 1; show does nothing by
    // itself, but is there to be set.
    for (int id = 90; id < 95; ++id)
        add(id,
            R"(<obj id="%d" type="machine" res="30" x="700" y="%d" z="9" al="0"><st id="idle"><set obj="-2" par="al" val="0"/></st>
            <st id="beg"><set obj="-2" par="al" val="1"/></st><st id="active"><set obj="-2" par="al" val="1"/></st>
            <st id="inactive"><set obj="-2" par="al" val="0"/></st><st id="show"/></obj>)");
    return displays + game;
}

} // namespace tessarine::test
