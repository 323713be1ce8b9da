/*
 * Checks shaping Arabic for display and turning it back into typed letters.
 */
#include "tests/support/qt/QtTesting.h"

#include "textcomposer/base/ArabicShaping.h"

namespace tessarine::texts {
namespace {

TEST(ArabicShaping, KeepsATextForPlayersThatCannotOrderIt) {
    const std::tuple<QString, QString, QString> cases[] = {
        {"", "", ""},
        {"\u0628\u064A\u062A", "\uFE96\uFEF4\uFE91", "\u0628\u064A\u062A"},
        // Typed with letters in their joined forms.
        {"\uFE8F\uFEF1\uFE95", "\uFE96\uFEF4\uFE91", "\u0628\u064A\u062A"},
        {"\u0644\u0627 (2)|one", "one|(2) \uFEFB", "\u0644\u0627 (2)|one"},
    };
    // Reading back starts from the shown form, not from the typed one, so joined letters such as
    // FE8F return as plain ones, here 0628.
    for (const auto& [typed, shown, readBack] : cases) {
        EXPECT_EQ(shapeArabic(typed), shown) << typed;
        EXPECT_EQ(typedArabic(shown), readBack) << typed;
    }
}

} // namespace
} // namespace tessarine::texts
