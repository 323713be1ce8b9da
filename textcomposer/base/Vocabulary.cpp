/*
 * Holds the fixed name tables and translates between the codes in files and the positions used in
 * memory. The language functions all rest on `kLanguages`, while the other lists stand alone. Each
 * list is built on its first use and then shared by reference.
 */
#include "textcomposer/base/Vocabulary.h"

namespace tessarine::texts {

namespace {

struct Language {
    const char* code;
    const char* name;
};

// The order is binding: `kEnglish`, `kRussian` and `kArabic` are the positions 0, 5 and 12, so an
// entry put in before them would make them point at other languages. Names are not unique, as "cz"
// and "cs-CZ" are both "Czech"; only codes identify a language.
constexpr std::array<Language, kLanguageCount> kLanguages{{
    {"en", "English"},
    {"de", "German"},
    {"fr", "French"},
    {"es", "Spanish"},
    {"cn", "Chinese"},
    {"ru", "Russian"},
    {"pt", "Portuguese"},
    {"uk", "Ukrainian"},
    {"it", "Italian"},
    {"ja", "Japanese"},
    {"tr", "Turkish"},
    {"cz", "Czech"},
    {"ar", "Arabic"},
    {"af", "Afrikaans"},
    {"am", "Amharic"},
    {"hy-AM", "Armenian"},
    {"az-AZ", "Azerbaijani"},
    {"be", "Belarusian"},
    {"bn-BD", "Bengali"},
    {"bg", "Bulgarian"},
    {"my-MM", "Burmese"},
    {"ca", "Catalan"},
    {"zh-CN", "Chinese (Simplified)"},
    {"hr", "Croatian"},
    {"cs-CZ", "Czech"},
    {"da-DK", "Danish"},
    {"nl-NL", "Dutch"},
    {"et", "Estonian"},
    {"fi-FI", "Finnish"},
    {"fr-CA", "French (Canada)"},
    {"ka-GE", "Georgian"},
    {"el-GR", "Greek"},
    {"iw-IL", "Hebrew"},
    {"hi-IN", "Hindi"},
    {"hu-HU", "Hungarian"},
    {"is-IS", "Icelandic"},
    {"id", "Indonesian"},
    {"kn-IN", "Kannada"},
    {"km-KH", "Khmer"},
    {"ko-KR", "Korean (South Korea)"},
    {"lo-LA", "Lao"},
    {"lv", "Latvian"},
    {"lt", "Lithuanian"},
    {"mk-MK", "Macedonian"},
    {"ms", "Malay"},
    {"ml-IN", "Malayalam"},
    {"mr-IN", "Marathi"},
    {"mn-MN", "Mongolian"},
    {"no-NO", "Norwegian"},
    {"pl-PL", "Polish"},
    {"ro", "Romanian"},
    {"sr", "Serbian"},
    {"si-LK", "Sinhala"},
    {"sk", "Slovak"},
    {"sl", "Slovenian"},
    {"sw", "Swahili"},
    {"sv-SE", "Swedish"},
    {"ta-IN", "Tamil"},
    {"te-IN", "Telugu"},
    {"th", "Thai"},
    {"vi", "Vietnamese"},
    {"zu", "Zulu"},
}};

} // namespace

const QStringList& languageCodes() {
    static const QStringList codes = [] {
        QStringList all;
        for (const Language& language : kLanguages)
            all << language.code;
        return all;
    }();
    return codes;
}

// Throws `std::out_of_range` for a position outside the table.
QString languageName(int language) {
    return kLanguages.at(language).name;
}

// The match is exact and minds the case: "ru" gives 5, "RU" gives nothing.
std::optional<int> languageOf(const QString& code) {
    const int language = languageCodes().indexOf(code);
    return language < 0 ? std::nullopt : std::optional(language);
}

// Keeps the order and any repeats of the input: "ar", "xx", "en" becomes 12, 0.
std::vector<int> languagesOf(const QStringList& codes) {
    std::vector<int> languages;
    for (const QString& code : codes) {
        if (const std::optional<int> language = languageOf(code))
            languages.push_back(*language);
    }
    return languages;
}

// Has to keep `kPlatformCount` names with "default" at `kDefaultPlatform`; the compiler does not
// check the length of a list.
const QStringList& platformNames() {
    static const QStringList names{"default", "amazon", "android", "blackberry",  "fortumo", "google",
                                   "ios",     "mac",    "samsung", "wildtangent", "windows", "wp8",
                                   "webok",   "webfb",  "webya",   "webvk",       "w81"};
    return names;
}

// Follows the values of `TextField`, which is why "voice" stands at 3 and "sentence3" at 4.
const QStringList& textFieldNames() {
    static const QStringList names{"word", "sentence1", "sentence2", "voice", "sentence3"};
    return names;
}

// Its length has to match `kImageSlotCount`.
const QStringList& imageSlotNames() {
    static const QStringList names{"Main Pic", "Icon 1", "Icon 2", "Icon 3"};
    return names;
}

} // namespace tessarine::texts
