#pragma once

#include <filesystem>
#include <iosfwd>

namespace tessarine::trivia {

/// All that TriviaImport does: a quiz file into the "viewer.db" of a folder. False when the quiz was refused or the
/// database failed, which is then as it was.
[[nodiscard]] bool importQuizFile(const std::filesystem::path& quizFile, const std::filesystem::path& folder,
                                  std::ostream& output);

} // namespace tessarine::trivia
