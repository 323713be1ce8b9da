/*
 * Checks how text in reading order is turned into the left-to-right order in which it is drawn,
 * with Arabic letters replaced by their joined forms. One line can be converted alone or by the
 * direction of a longer text, and a whole text can be turned into a display form and back.
 */
#include "common/bidi/WritingOrder.h"

#include <gmock/gmock.h>

namespace tessarine {
namespace {

struct Case {
    std::u32string_view written;
    std::u32string_view drawn;
};

TEST(WritingOrder, DrawsLinesFromLeftToRight) {
    const Case cases[] = {
        {U"", U""},
        {U"Level 3 (new)", U"Level 3 (new)"},
        // Letters join, also across the signs above them, and lam takes alef in.
        {U"\u0628\u064A\u062A", U"\uFE96\uFEF4\uFE91"},
        {U"\u0628\u064E\u062A", U"\uFE96\uFE91\u064E"},
        {U"\u0628\u0644\u0627", U"\uFEFC\uFE91"},
        {U"\u0644\u064E\u0627", U"\uFEFB\u064E"},
        // Numbers keep their places in the sentence and their digits their order.
        {U"\u0645\u0646 10 \u0625\u0644\u0649 20", U"20 \uFEF0\uFEDF\uFE87 10 \uFEE6\uFEE3"},
        {U"(\u0645\u0646) \"\u0645\u0646\" [5]", U"[5] \"\uFEE6\uFEE3\" (\uFEE6\uFEE3)"},
        // A foreign name may stand first, and a longer one may follow.
        {U"VIP \u0628\u064A\u062A\u0628", U"\uFE90\uFE98\uFEF4\uFE91 VIP"},
        {U"\u0645\u0646 Game Center!", U"!Game Center \uFEE6\uFEE3"},
        {U"Music: \u0645\u0646", U"Music: \uFEE6\uFEE3"},
        {U"\u05D0\u05D1 (\u05D2)", U"(\u05D2) \u05D1\u05D0"},
    };
    for (const auto& [written, drawn] : cases)
        EXPECT_EQ(drawnLine(written).text, drawn);
}

TEST(WritingOrder, ALineThatBeginsWithAForeignNameFollowsItsText) {
    constexpr std::u32string_view kLine = U"Jane \u0645\u0646\u0645\u0646\u0645\u0646";
    EXPECT_TRUE(drawnLine(kLine).text.ends_with(U"Jane"));
    // Alone, the line has six Arabic letters to four Latin ones and runs from the right. The whole
    // text has eleven Latin letters, and its direction decides for the line.
    EXPECT_TRUE(drawnLine(kLine, U"Credits|" + std::u32string(kLine)).text.starts_with(U"Jane"));
}

TEST(WritingOrder, FindsWhereACharacterIsDrawn) {
    const DrawnLine line = drawnLine(U"\u0628\u0644\u0627 12");
    EXPECT_EQ(line.text, U"12 \uFEFC\uFE91");
    // Lam and alef share one drawn sign, which names the alef at index 2, so index 1 does not
    // appear. The digits are drawn from left to right even here.
    EXPECT_THAT(line.sources, testing::ElementsAre(4, 5, 3, 2, 0));
    EXPECT_THAT(line.fromRight, testing::ElementsAre(false, false, true, true, true));
}

TEST(WritingOrder, ADisplayFormHasItsLastLineFirstAndCanBeReadBack) {
    const std::u32string_view written = U"\u0628\u064A\u062A 5 (a b)|Jane Roe||\u0645\u0646 10#end";
    const std::u32string displayed = displayForm(written);
    EXPECT_EQ(displayed, U"end#10 \uFEE6\uFEE3||Jane Roe|(a b) 5 \uFE96\uFEF4\uFE91");
    EXPECT_TRUE(isDisplayForm(displayed));
    EXPECT_FALSE(isDisplayForm(written));
    // The order is restored but the letters keep their joined forms, so this differs from the
    // first text; converting it again must still give the same display.
    EXPECT_EQ(writtenForm(displayed), U"\uFE91\uFEF4\uFE96 5 (a b)|Jane Roe||\uFEE3\uFEE6 10#end");
    EXPECT_EQ(displayForm(writtenForm(displayed)), displayed);
}

} // namespace
} // namespace tessarine
