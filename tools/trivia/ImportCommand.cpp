/*
 * Reads a quiz file and, if its type is Quiz, imports it into the viewer's database in the given
 * folder. Problems are written to `output` and make the result false.
 */
#include "tools/trivia/ImportCommand.h"

#include "common/files/Files.h"
#include "common/files/Paths.h"
#include "common/formats/models/ModelTables.h"
#include "tools/trivia/GTriviaImport.h"

#include <ostream>

namespace tessarine::trivia {

bool importQuizFile(const std::filesystem::path& quizFile, const std::filesystem::path& folder, std::ostream& output) {
    const Result<std::string> json = readFile(quizFile);
    // A file that cannot be read and one that cannot be parsed end in the same message below.
    const Result<Quiz> quiz = json ? readQuiz(*json) : json.failure();
    if (!quiz) {
        output << "Cannot import " << pathToUtf8(quizFile) << ": " << quiz.reason() << '\n';
        return false;
    }
    // A missing type counts as success, without any output.
    if (quiz->type == Quiz::Type::Missing)
        return true;
    if (quiz->type == Quiz::Type::Quiz) {
        auto database = sql::Database::open(folder / kViewerDatabaseName, sql::Database::Mode::Create);
        if (!database)
            output << database.reason() << '\n';
        if (!database || !GTriviaImport(*database, output).run(*quiz))
            return false;
    }
    output << "Import complete.";
    return true;
}

} // namespace tessarine::trivia
