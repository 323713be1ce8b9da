/*
 * Covers the element tree that is read from XML or JSON, the parsing of numbers, colours and
 * encodings, and the matrix and spline that motion uses. The tree tests take their input through
 * parsed(), which reports any load error itself, and then read values by attribute name or by a
 * dotted path through child elements. Two rules matter for any change: a load that fails keeps the
 * old tree, and look-ups by name agree with the tree after every kind of edit tried here.
 */
#include "viewer/base/GData.h"
#include "tests/support/viewer/EngineFakes.h"
#include "viewer/core/motion/GSpline.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

GData parsed(std::string_view text) {
    GData data;
    EXPECT_EQ(data.loadFromString(text).error, "") << text;
    return data;
}

TEST(GData, ReadsWhatTheEditorsWrite) {
    const GData data =
        parsed("\xEF\xBB\xBF<?xml version=\"1.0\"?><!-- a --><a 1st='x<y & z' e=\"&lt;&#65;&#x42;\" none=\"\">"
               "<com>if a < b</com><b n=\"1\"/><c/><b n=\"2\"/></a>");
    EXPECT_EQ(data.getStr("1st"), "x<y & z");
    EXPECT_EQ(data.getStr("e"), "<AB");
    EXPECT_EQ(data.getInt("none", 7), 7);
    EXPECT_EQ(data.findGroup("b").size(), 2U);
    EXPECT_EQ(data.getValueInt("b.n"), 1);
    EXPECT_EQ(parsed("<?xml version=\"1.0\" encoding=\"windows-1251\"?><a v=\"\xC4\xE0\xB8\"/>").getStr("v"), "Даё");
}

TEST(GData, ABrokenDocumentLeavesTheTreeAsItWas) {
    const std::string whole = R"(<a v="2"><b w="1"></b></a>)";
    std::vector<std::string> broken{"", "<a></b>", "<a v=1/>", "{", "{}", "{\"_a\":" + std::string(5000, '[')};
    for (std::size_t length = 0; length < whole.size(); ++length)
        broken.push_back(whole.substr(0, length));
    // The first entry grows into 100,000 unclosed elements, so nesting this deep must end in an
    // error and not in a stack overflow. The empty text is still tried, as the prefix of length 0.
    for (int depth = 0; depth < 100'000; ++depth)
        broken.front() += "<a>";
    for (const std::string& text : broken) {
        GData data = parsed(R"(<kept v="1"/>)");
        EXPECT_FALSE(data.loadFromString(text)) << text.substr(0, 40);
        EXPECT_EQ(data.toXml(), "<kept v=\"1\"/>\n");
    }
}

TEST(GData, AnyNameAndValueSurvivesSavingPlainOrScrambled) {
    const TemporaryFolder folder;
    GData data("options");
    data.setValue("p0.odd <key>.it's", "\"a\" & <b>\n&amp; Я");
    data.setValue("com.studio.game.coins", "1");
    for (const bool scramble : {false, true}) {
        ASSERT_TRUE(data.save(folder / "o.xml", scramble));
        EXPECT_EQ(folder.read("o.xml").starts_with('<'), !scramble);
        GData read;
        ASSERT_TRUE(read.load(folder / "o.xml", true));
        EXPECT_EQ(read.getValue("p0.odd <key>.it's"), "\"a\" & <b>\n&amp; Я");
        EXPECT_EQ(read.getValue("com.studio.game.coins"), "1") << "it is no comment";
    }
}

TEST(GData, TheJsonMirrorKeepsTheOrderOfCommands) {
    const GData data =
        parsed(R"({"_st":[{"al":0.10000000149011612,"id":"a","_wait":[{"ord":0}],"_set":[{"ord":1}],"_com":[null]}]})");
    // The literal is raw, so the backslashes are part of the expected text. The number shrinks to
    // 0.1, its shortest form as a float, and the null command becomes an empty element that
    // precedes the wait and the set.
    EXPECT_EQ(data.toString(), R"(<st al=\"0.1\" id=\"a\"><com/><wait ord=\"0\"/><set ord=\"1\"/></st>)");
}

TEST(Text, FindsNumbersAmongOtherCharacters) {
    EXPECT_THAT(parseIntList("3, -2,x7 99999999999"), ElementsAre(3, -2, 7, 2147483647));
    EXPECT_THAT(parseFloatList("1.5;-2e1,3"), ElementsAre(1.5F, -20, 3));
    EXPECT_EQ(toFloat("nan"), 0);
}

TEST(Text, ReadsColoursWithAPrefixOrASign) {
    // The last one is read as a signed number, and -1 has all 32 bits set.
    for (const char* white : {"ffffffff", " 0xFFFFFFFF;", "-1"})
        EXPECT_EQ(parseHex(white), 0xFFFFFFFF) << white;
    EXPECT_EQ(parseHex("-"), std::nullopt);
}

TEST(Text, TellsUtf8FromWhatOnlyResemblesIt) {
    EXPECT_EQ(encodeUtf8(decodeUtf8("aЯ€😀")), "aЯ€😀");
    // In order: overlong forms of two and three bytes, half of a surrogate pair, a code point
    // above U+10FFFF, and a lead byte with nothing after it.
    for (const char* bytes : {"\xC0\xAF", "\xE0\x85\xBB", "\xED\xB8\xBB", "\xF4\xB8\x85\xBB", "\xD0"})
        EXPECT_FALSE(isValidUtf8(bytes)) << fromWindows1251(bytes);
    EXPECT_EQ(toLogCodePage("АяЁё€"), "\xC0\xFF\xA8\xB8€");
}

TEST(IGMatrix, AProductTurnsLocallyAboutEachAxis) {
    const IGMatrix shift{{1, 0, 0, 0, 1, 0, 0, 0, 1, 10, 20, 30}};
    const float quarter = 90 * kRadiansPerDegree;
    const std::pair<IGMatrix, IGVector3> cases[] = {{IGMatrix::rotationX(quarter), {11, 23, 28}},
                                                    {IGMatrix::rotationY(quarter), {7, 22, 31}},
                                                    {IGMatrix::rotationZ(quarter), {12, 19, 33}}};
    for (const auto& [turn, expected] : cases) {
        // The left factor applies first: about X, {1, 2, 3} turns into {1, 3, -2}, and the shift
        // then gives {11, 23, 28}. Swapping the factors would turn the shift as well.
        const IGVector3 miss = (turn * shift).map({1, 2, 3}) - expected;
        EXPECT_NEAR(std::hypot(miss.x, miss.y, miss.z), 0, 1e-4) << expected.x;
    }
}

TEST(GBreakedSpline, IsWalkedByKnotAndByDistance) {
    GBreakedSpline path;
    path.fromString("0,0,100,0,100,100");
    EXPECT_EQ(path.length(), 200);
    // The curve swings out past x = 100 between the last two knots, as (9 * 100 + 9 * 100 - 0 -
    // 100) / 16 = 106.25 with the end knot taken twice.
    EXPECT_EQ(path.pointAt(1.5F), (GVec2f{106.25F, 50}));
    EXPECT_EQ(path.pointAt(3), GVec2f());
    EXPECT_EQ(path.pointAtDistance(250).pos, (GVec2f{100, 100}));
    EXPECT_EQ(path.pointAtDistance(250).remaining, 50);

    GBreakedSpline copy;
    EXPECT_FALSE(copy.load(path.save().substr(0, 51)));
    ASSERT_TRUE(copy.load(path.save()));
    EXPECT_EQ(copy.save(), path.save());
    copy.fitBetween({10, 10}, {10, 50});
    EXPECT_NEAR((copy.knots().back().pos - GVec2f{10, 50}).length(), 0, 1e-3);
}

TEST(GData, ALargeElementStillFindsEveryNameAfterEachKindOfChange) {
    GData element("big");
    const auto name = [](int number) { return "n" + std::to_string(number); };
    for (int i = 0; i < 500; ++i) {
        element.setValueInt(name(i), i);
        element.setValueInt(name(i) + ".v", i);
    }
    const auto expectAllBut = [&](std::set<int> attributes, std::set<int> children) {
        for (int i = 0; i < 500; ++i) {
            ASSERT_EQ(element.getInt(name(i), -1), attributes.contains(i) ? -1 : i);
            ASSERT_EQ(element.getValueInt(name(i) + ".v", -1), children.contains(i) ? -1 : i);
        }
    };
    expectAllBut({}, {});
    element.removeAttr("n3");
    element.removeChildren("n4");
    expectAllBut({3}, {4});
    element.findChild("n400")->setTag("n450");
    EXPECT_EQ(element.findGroup("n450").size(), 2U);
    // The first n450 is the renamed n400. Loading into it replaces its tag too, so the removed n4
    // is found again, n400 stays missing, and n450 means the original child once more.
    ASSERT_TRUE(element.findChild("n450")->loadFromString(R"(<n4 v="4"/>)"));
    expectAllBut({3}, {400});
    element.addChild("n7");
    EXPECT_EQ(element.findGroup("n7").size(), 2U);
}

} // namespace
} // namespace tessarine::viewer
