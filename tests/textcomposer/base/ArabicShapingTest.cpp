#include "tests/support/qt/QtTesting.h"

#include "textcomposer/base/ArabicShaping.h"

namespace tessarine::texts {
namespace {

TEST(ArabicShaping, JoinsLettersAndOrdersWords) {
    const std::pair<QString, QString> cases[] = {
        {"", ""},
        {"\u0628\u064A\u062A", "\uFE96\uFEF4\uFE91"},
        {"\uFE8F\uFEF1\uFE95", "\uFE96\uFEF4\uFE91"},
        {"\u0644\u0627", "\uFEFB"},
        {"\u0628\u0644\u0627", "\uFEFC\uFE91"},
        {"\u0627\u0644\u0644\u0647", "\uFDF2"},
        {"\u0628\u064E\u062A", "\u062A\u064E\u0628"},
        {"\u062F\u0631 one \u0648 two", "\u0648 one two \u0631\u062F"},
        {" one  two ", "one two"},
        {"a||b", "b|a"},
        {":ab", "ba:"},
        {"\u0648\U0001F600", "\U0001F600\u0648"},
    };
    for (const auto& [typed, shown] : cases)
        EXPECT_EQ(shapeArabic(typed), shown) << typed;
}

} // namespace
} // namespace tessarine::texts
