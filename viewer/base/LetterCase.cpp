/*
 * Compares two UTF-8 texts without regard to case. Both are decoded to whole characters, and each
 * character is mapped to its capital through two parallel tables before the comparison.
 */
#include "viewer/base/LetterCase.h"

#include "viewer/base/Text.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// Of the languages with Latin, Greek or Cyrillic script.
constexpr std::u32string_view kSmallLetters = U"abcdefghijklmnopqrstuvwxyzàáâãäåæçèéêëìíîïðñòóôõöøùúûüýþÿ"
                                              U"āăąćĉċčďđēĕėęěĝğġģĥħĩīĭįĳĵķĺļľŀłńņňŋōŏőœŕŗřśŝşšţťŧũūŭůűųŵŷźżžșț"
                                              U"ơưạảấầẩẫậắằẳẵặẹẻẽếềểễệỉịọỏốồổỗộớờởỡợụủứừửữựỳỵỷỹ"
                                              U"άέήίαβγδεζηθικλμνξοπρςστυφχψωϊϋόύώ"
                                              U"абвгдежзийклмнопрстуфхцчшщъыьэюяѐёђѓєѕіїјљњћќѝўџ"
                                              U"ґғҕҗҙқҝҟҡңҥҧҩҫҭүұҳҵҷҹһҽҿӂӄӆӈӊӌӎӑӓӕӗәӛӝӟӡӣӥӧөӫӭӯӱӳӵӷӹ";
// Each capital stands at the index of its small letter, so additions must go to the same place in
// both tables. "Σ" stands twice because "ς" and "σ" share it.
constexpr std::u32string_view kCapitals = U"ABCDEFGHIJKLMNOPQRSTUVWXYZÀÁÂÃÄÅÆÇÈÉÊËÌÍÎÏÐÑÒÓÔÕÖØÙÚÛÜÝÞŸ"
                                          U"ĀĂĄĆĈĊČĎĐĒĔĖĘĚĜĞĠĢĤĦĨĪĬĮĲĴĶĹĻĽĿŁŃŅŇŊŌŎŐŒŔŖŘŚŜŞŠŢŤŦŨŪŬŮŰŲŴŶŹŻŽȘȚ"
                                          U"ƠƯẠẢẤẦẨẪẬẮẰẲẴẶẸẺẼẾỀỂỄỆỈỊỌỎỐỒỔỖỘỚỜỞỠỢỤỦỨỪỬỮỰỲỴỶỸ"
                                          U"ΆΈΉΊΑΒΓΔΕΖΗΘΙΚΛΜΝΞΟΠΡΣΣΤΥΦΧΨΩΪΫΌΎΏ"
                                          U"АБВГДЕЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯЀЁЂЃЄЅІЇЈЉЊЋЌЍЎЏ"
                                          U"ҐҒҔҖҘҚҜҞҠҢҤҦҨҪҬҮҰҲҴҶҸҺҼҾӁӃӅӇӉӋӍӐӒӔӖӘӚӜӞӠӢӤӦӨӪӬӮӰӲӴӶӸ";
// Catches a letter missing from one table, but not two that are swapped.
static_assert(kSmallLetters.size() == kCapitals.size());

// Capitals, digits and letters outside the table come back unchanged.
char32_t capitalOf(char32_t letter) {
    const auto at = kSmallLetters.find(letter);
    return at == kSmallLetters.npos ? letter : kCapitals[at];
}

} // namespace

// Characters are compared one to one, so "ß" does not equal "SS".
bool equalsButForCase(std::string_view text, std::string_view other) {
    return std::ranges::equal(decodeUtf8(text), decodeUtf8(other), {}, capitalOf, capitalOf);
}

} // namespace tessarine::viewer
