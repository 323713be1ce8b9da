#pragma once

// The fixed tables of a texts base. In memory an entry goes by its position; files hold its code or name.

#include <QString>
#include <QStringList>

#include <array>
#include <optional>
#include <vector>

namespace tessarine::texts {

inline constexpr int kLanguageCount = 62;
inline constexpr int kEnglish = 0;
inline constexpr int kRussian = 5;
inline constexpr int kArabic = 12;

inline constexpr int kPlatformCount = 17;
inline constexpr int kDefaultPlatform = 0;

/// The fields of a language. The voice stands before the third sentence.
enum TextField { Word = 0, Sentence1 = 1, Sentence2 = 2, Voice = 3, Sentence3 = 4 };
inline constexpr int kFieldCount = 5;
/// The fields that translators see.
inline constexpr std::array kWrittenFields{Word, Sentence1, Sentence2, Sentence3};

inline constexpr int kImageSlotCount = 4;

inline constexpr char kTextDateFormat[] = "dd.MM.yy hh:mm:ss";
inline constexpr char kBaseStampFormat[] = "yyyy-MM-dd_hh-mm-ss";

[[nodiscard]] const QStringList& languageCodes();
[[nodiscard]] QString languageName(int language);
[[nodiscard]] std::optional<int> languageOf(const QString& code);
/// Unknown codes are left out.
[[nodiscard]] std::vector<int> languagesOf(const QStringList& codes);

[[nodiscard]] const QStringList& platformNames();
[[nodiscard]] const QStringList& textFieldNames();
[[nodiscard]] const QStringList& imageSlotNames();

} // namespace tessarine::texts
