#pragma once

// The boxes that several commands show, and what brings them up.

#include "common/environment/Prompts.h"
#include "common/environment/Translation.h"

#include <algorithm>

namespace tessarine::assets {

inline constexpr char kAddingFilesTitle[] = "Добавление файлов";
inline constexpr char kWarningTitle[] = "Предупреждение";

/// Names with other characters do not travel well to every platform.
[[nodiscard]] inline bool isAscii(const QString& text) {
    constexpr char16_t kLastAscii = 127;
    return std::ranges::all_of(text, [](QChar character) { return character.unicode() <= kLastAscii; });
}

/// Yes replaces the file, Ignore skips it, Cancel ends the command. Where more files may follow, `replacesAll` offers
/// "Yes to all", and then answers for them.
[[nodiscard]] inline Answer askToReplace(Prompts& prompts, const QString& path, bool* replacesAll = nullptr) {
    if (replacesAll && *replacesAll)
        return Answer::Yes;
    const Answers answers = Answer::Yes | Answer::Ignore | Answer::Cancel;
    const Answer answer = prompts.ask(
        {Severity::Question, kAddingFilesTitle,
         localised("Файл уже добавлен в проект!\nЗаменить его, пропустить и продолжить или прервать добавление "
                   "файлов?\n") +
             path,
         replacesAll ? answers | Answer::YesToAll : answers, Answer::Ignore});
    if (answer != Answer::YesToAll)
        return answer;
    *replacesAll = true;
    return Answer::Yes;
}

} // namespace tessarine::assets
