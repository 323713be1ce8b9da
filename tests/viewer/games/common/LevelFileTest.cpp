/*
 * Checks the reading of level documents: finding a level and its values, refusing bad text, and
 * loading from disk. Parsing and loading give a result that is empty on failure, while a level
 * that isn't found still answers questions, with empty text.
 */
#include "viewer/games/common/LevelFile.h"

#include "tests/support/files/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

std::string repeated(std::string_view text, int times) {
    std::string all;
    while (times-- > 0)
        all += text;
    return all;
}

TEST(LevelFile, FindsALevelByItsIdAndTellsNumbersFromOtherText) {
    // The level 2 inside the comment must not be found, and the bare one at the end must not
    // replace the first.
    const auto file = LevelFile::parse(R"(<?xml version="1.0"?><!-- <level id="2"/> --><any>
        <level id="x"/><level id="2" rows=" 7px" cols="many" huge="99999999999" speed="1.5" bad="nan" nm="a>&#1071;">
            <field> 1 2
                3 </field></level><level id="2"/></any>)");
    ASSERT_TRUE(file) << file.reason();
    const LevelElement level = file->findLevel(2);

    // A number may have a blank before it and text behind it. Text without a number gives the
    // default, and one too large is held at the largest int.
    EXPECT_EQ(level.findInt("rows"), 7);
    EXPECT_EQ(level.getInt("cols", 5), 5);
    EXPECT_EQ(level.findInt("huge"), std::numeric_limits<int>::max());
    EXPECT_EQ(level.findFloat("speed"), 1.5F);
    EXPECT_EQ(level.findFloat("bad"), std::nullopt);
    EXPECT_EQ(level.getStr("nm"), "a>Я");
    EXPECT_EQ(level.child("field").text(), "1 2 3");
    // The id "x" is no number and must not pass for 0.
    EXPECT_FALSE(file->findLevel(0));
    EXPECT_EQ(file->findLevel(0).child("field").text(), "");
}

TEST(LevelFile, RefusesWhatIsBrokenOrNestedTooDeeply) {
    // The long texts nest 100,000 deep, which would exhaust the stack of a reader that recursed
    // without a limit. The quoted "/>" and the commented "</a>" only look like ends, so counting
    // them would hide the depth.
    for (const std::string& text : {std::string(), std::string("text"), std::string("<a><b></a>"),
                                    std::string("<a b=\"1"), std::string("<?xml version=\"1.0"), std::string("<a>\xF0"),
                                    repeated("<a>", 100'000), repeated("<a b='/>'>", 100'000),
                                    repeated("<a><!-- </a> -->", 100'000), repeated("<a>&#</a>&#1;", 100'000) + "<"})
        EXPECT_FALSE(LevelFile::parse(text)) << text.substr(0, 40);
}

TEST(LevelFile, IsLoadedOnlyFromInsideTheProjectAndUpToItsLargestSize) {
    const test::TemporaryFolder folder;
    folder.write("outside.xml", "<a/>");
    folder.write("game/levels/one.xml", "<a/>");
    // Well-formed but four characters over the limit, so only its size can be the reason for
    // refusal.
    folder.write("game/huge.xml", "<a/>" + std::string(LevelFile::kLargestSize, ' '));
    const std::string project = (folder.path() / "game/").string();

    EXPECT_TRUE(LevelFile::load(project, "levels\\one.xml"));
    for (const char* name : {"../outside.xml", "huge.xml", "missing.xml", "levels", ""})
        EXPECT_FALSE(LevelFile::load(project, name)) << name;
}

} // namespace
} // namespace tessarine::viewer
