/*
 * Checks how settings and translated texts are read from files, and which source wins when several
 * hold a value. GameConfig merges app.icf and platform.icf; GResTxt looks for a text in the chosen
 * language first and then in English and Russian. The tests write small files into a temporary
 * folder, load them and ask for single entries.
 */
#include "common/files/Paths.h"
#include "tests/support/files/TemporaryFolder.h"
#include "viewer/base/Random.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/resources/GResTxt.h"

#include <gtest/gtest.h>

namespace tessarine::viewer {
namespace {

TEST(GameConfig, ReadsEntriesAsTheyStand) {
    const test::TemporaryFolder folder;
    folder.write("app.icf", "early=1\r\n[game]\r\nTitle=A b\r\ntitle=second\n#hidden=1\nspaced = 1\nempty=\n"
                            "quoted=\"text\"\nopen=\"text\n[broken\nnumber=12abc\nold=\xC8\xE3\xF0\xE0\n");
    folder.write("platform.icf", "[Game]\ntitle=loses\nempty=filled");
    const GameConfig config = GameConfig::load(folder.path());
    // Names ignore case, and the first value wins over "second" and "loses", but an empty one
    // gives way to "filled". Spaces stay part of key and value. An opening quote costs the value
    // its first and last characters, so the unclosed one ends as "tex". The bytes of "old" are
    // read as Windows-1251.
    for (const auto& [key, value] : {std::pair{"TITLE", "A b"},
                                     {"#hidden", ""},
                                     {"spaced", ""},
                                     {"spaced ", " 1"},
                                     {"empty", "filled"},
                                     {"quoted", "text"},
                                     {"open", "tex"},
                                     {"old", "Игра"}})
        EXPECT_EQ(config.getIcfValue("Game", key), value) << key;
    // An entry above the first header is found under "none".
    EXPECT_EQ(config.getIcfInt("none", "early"), 1);
    EXPECT_EQ(config.getIcfInt("Game", "number"), 12);
    EXPECT_EQ(config.getIcfInt("Game", "quoted"), 0);
    EXPECT_FALSE(config.getIcfInt("Game", "absent"));

    const test::TemporaryFolder played;
    played.write("app.icf", "[Game]\nempty=old");
    played.write("platform.icf", "[Game]\nempty=its own");
    EXPECT_EQ(GameConfig::load(folder.path(), played.path()).getIcfValue("Game", "empty"), "its own");
}

TEST(Texts, FallBackOnEnglishAndThenRussian) {
    const test::TemporaryFolder folder;
    GameConfig config;
    Random random;
    GResTxt texts(config, random);
    ASSERT_TRUE(texts.load(pathToUtf8(folder.write("text.xml", R"(<p iid="2"><ts>
        <t iid="0" rid="7 8" tps="1 2">
            <l n="en" r="5,-1"><c v="Hello"/><c n="1" v=""/><c n="2" v=""/><c n="-1" v="no"/></l>
            <l n="ru" r="3,4"><c n="1" v="Один"/><c n="2" v="Два"/></l></t>
        <t iid="1" t="url"><l n="ios"><c v="a.example"/></l><l n="play"><c v="b.example"/></l></t>
        <t iid="2"><l n="en"><c v="beyond"/></l></t></ts></p>)"))));
    // A language's own file may be older than the texts to which it adds.
    folder.write("text_de.xml", R"(<p iid="1"><ts><t iid="0">
        <l n="de"><c v="Hallo" o="Moin"/><c n="1" v=""/></l></t></ts></p>)");
    EXPECT_EQ(texts.setLanguage("xx", true), -1);
    EXPECT_EQ(texts.setLanguage("de", true), 2);
    EXPECT_FALSE(texts.load(pathToUtf8(folder.write("bad.xml", "<p iid='0'/>"))));

    EXPECT_EQ(texts.language(), "de");
    EXPECT_EQ(texts.getText(0), "Hallo");
    EXPECT_EQ(texts.getText(0, 0, true), "Moin");
    // Part 1 is empty in German and in English, so the Russian one answers.
    EXPECT_EQ(texts.getText(0, 1), "Один");
    EXPECT_EQ(texts.getText(0, 2), "") << "a part that German lacks is the English one, even when that is empty";
    // The root's iid of 2 admits the ids 0 and 1, so text 2 is left out although the file holds
    // it.
    EXPECT_EQ(texts.getText(2), "");
    EXPECT_EQ(texts.getFirstText(0), "Hello");
    EXPECT_EQ(texts.textIndex(0, 0), 5);
    // English has -1 in second place, so the Russian 4 is taken.
    EXPECT_EQ(texts.textIndex(0, 1), 4);
    // Type 2 stands second in tps, and the second rid is 8.
    EXPECT_EQ(texts.getVariantId(0, 2), 8);
    EXPECT_EQ(texts.getText(1), "a.example");
    config.set("Game", "Market", "play");
    // The market is looked up when the text is asked for, so a change after loading counts.
    EXPECT_EQ(texts.getText(1), "b.example");
}

} // namespace
} // namespace tessarine::viewer
