#pragma once

#include "common/files/Result.h"

#include <string_view>
#include <vector>

namespace tessarine::trivia {

struct Question {
    std::string externalId;
    std::string locale;
    std::string group;
    std::string text;
    /// Joined with ";".
    std::string answers;
    int difficulty = 0;
    int rank = 0;
    std::vector<std::string> categories;
};

/// What a quiz file asks for.
struct Quiz {
    enum class Type { Missing, Other, Quiz };

    Type type = Type::Missing;
    /// Without any "localeList" nothing is imported.
    bool hasLocaleList = false;
    /// Nothing when "localeList" is no array: the tables then stay as they are.
    std::optional<std::vector<std::string>> locales;
    /// Nothing when "data" is no array. Entries without an id are left out.
    std::optional<std::vector<Question>> questions;
};

/// Fails for a text that is no JSON, and for a value of a type that leaves its meaning open.
[[nodiscard]] Result<Quiz> readQuiz(std::string_view json);

} // namespace tessarine::trivia
