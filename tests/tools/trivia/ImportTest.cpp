/*
 * Feeds JSON quizzes to the importer in a temporary folder and checks its return value, its
 * printed report and the rows of viewer.db. The helpers write quiz.json, run the import and keep
 * the report of the latest run. The database stays in the folder between the imports of one test,
 * which lets a test observe what a repeated import replaces, adds or leaves alone.
 */
#include "tests/support/texts/TextsSamples.h"

#include "tools/trivia/ImportCommand.h"

#include <sstream>

namespace tessarine::trivia {
namespace {

using namespace test;
using namespace testing;

struct TriviaImport : Test {
    bool import(const std::string& json) {
        std::ostringstream printed;
        const QString file = folder.write("quiz.json", QByteArray::fromStdString(json));
        const bool imported = importQuizFile(toPath(file), toPath(folder.path()), printed);
        output = printed.str();
        return imported;
    }
    // Both arguments are spliced in as raw JSON, so a test can pass wrong types or a comment as
    // well as proper lists.
    bool importQuiz(const std::string& locales, const std::string& data) {
        return import(R"({"type": "Quiz", "localeList": )" + locales + R"(, "data": )" + data + '}');
    }
    QStringList rows(const char* query) const { return rowsOf(folder / "viewer.db", query); }

    QtTemporaryFolder folder;
    std::string output;
};

TEST_F(TriviaImport, GivesTheSameRowsEveryTime) {
    const std::string longQuestion(10'000, 'q');
    // The second run meets the tables of the first and must still give the same ids and the same
    // report.
    for (int run = 0; run < 2; ++run) {
        // The second locale holds both kinds of quotes, because a locale becomes part of a table
        // name as well as a stored value.
        ASSERT_TRUE(importQuiz(R"(["en", "d\"e'"] /* two */)", R"([
            {"objectId": "a", "group": "g", "question": "It's?", "answers": ["", "o'k", "", "b"], "rank": 7.0,
             "difficulty": 2, "category": ["Sea", "Rock 'n' roll"]},
            {"objectId": 17, "question": 5, "answers": "x", "rank": "7", "difficulty": true, "category": "Sea"},
            {"objectId": null, "answers": [1]},
            {"objectId": "f", "locale": "fr", "question": "L'eau", "category": ["Unused"]},
            {"objectId": "", "locale": "d\"e'", "rank": 3.5, "category": ["Sea"], "question": ")" +
                                                                   longQuestion + "\"}]"));
        // Of five entries three are inserted, one fails for want of a French table, and one
        // appears in neither count. A failed statement is reported but does not stop the import or
        // make it return false.
        EXPECT_EQ(
            output,
            "SQL error: no such table: GTrivia_Question_fr with query: INSERT INTO \"GTrivia_Question_fr\" "
            "(ExternalID, QGroup, Question, Answers, Difficulty, Rank) VALUES ('f', '', 'L''eau', '', '0', '100')\n"
            "Questions inserted:3\nQuestions is not inserted:1\nImport complete.");
        // A rank of 7.0 is stored as 7, while a missing one, or the 3.5 below, becomes 100. The
        // leading empty answer adds no separator.
        EXPECT_THAT(rows("SELECT * FROM GTrivia_Question_en"), ElementsAre("1|a|g|It's?|o'k;;b|2|7", "2|||||0|100"));
        EXPECT_THAT(rows(R"(SELECT length(Question), Rank FROM "GTrivia_Question_d""e'")"), ElementsAre("10000|100"));
        // Sea is stored once though two locales use it, and the category of the failed French
        // question is absent.
        EXPECT_THAT(rows("SELECT * FROM GTrivia_Category"), ElementsAre("1|Sea", "2|Rock 'n' roll"));
        EXPECT_THAT(rows("SELECT * FROM GTrivia_QuestionCategory_en"), ElementsAre("1|1", "1|2"));
        EXPECT_THAT(rows(R"(SELECT * FROM "GTrivia_QuestionCategory_d""e'")"), ElementsAre("1|1"));
        EXPECT_THAT(rows("SELECT * FROM GTrivia_Localization"), UnorderedElementsAre("en", "d\"e'"));
    }
}

TEST_F(TriviaImport, ItsLocaleListDecidesWhichTablesAreMadeAnew) {
    const std::string question = R"([{"objectId": "a", "category": ["Sea"]}])";
    // Naming a locale twice breaks a unique constraint, yet the import goes on and returns true.
    ASSERT_TRUE(importQuiz(R"(["en", "en"])", question));
    EXPECT_THAT(output, StartsWith("SQL error: UNIQUE constraint failed"));

    ASSERT_TRUE(importQuiz(R"("no list")", question));
    ASSERT_TRUE(importQuiz("[]", question));
    EXPECT_EQ(output, "Import complete.");
    EXPECT_THAT(rows("SELECT * FROM GTrivia_QuestionCategory_en"), ElementsAre("1|1", "2|1"));

    // The new list replaces the stored locales, but the English question table, no longer listed,
    // keeps its two rows.
    ASSERT_TRUE(importQuiz(R"(["de"])", "{}"));
    EXPECT_EQ(output, "Import complete.");
    EXPECT_THAT(rows("SELECT * FROM GTrivia_Localization"), ElementsAre("de"));
    EXPECT_THAT(rows("SELECT count(*) FROM GTrivia_Question_en"), ElementsAre("2"));
}

TEST_F(TriviaImport, TouchesNoDatabaseForWhatIsNoQuiz) {
    const std::string quiz = R"({"type": "Quiz", "localeList": ["en"], "data": )";
    // The last input nests 100,000 arrays, which would exhaust the stack of a parser that recurses
    // without a limit.
    for (const std::string& refused :
         std::vector<std::string>{"", "{", "[1]", R"({"type": 5})", R"({"type": "Quiz", "localeList": [1]})",
                                  quiz + "[7]}", quiz + R"([{"objectId": "a", "answers": [[]]}]})",
                                  quiz + R"([{"objectId": "a", "category": [null]}]})", std::string(100'000, '[')}) {
        EXPECT_FALSE(import(refused)) << refused;
        EXPECT_THAT(output, AllOf(StartsWith("Cannot import "), Not(HasSubstr("complete"))));
    }
    // Neither a missing type nor a lower-case one is an error: the import returns true without
    // making a database.
    EXPECT_TRUE(import(R"({"localeList": ["en"]})"));
    EXPECT_EQ(output, "");
    EXPECT_TRUE(import(R"({"type": "quiz", "localeList": ["en"]})"));
    EXPECT_EQ(output, "Import complete.");
    EXPECT_FALSE(folder.exists("viewer.db"));
}

TEST_F(TriviaImport, LeavesADatabaseThatItCannotWriteAsItWas) {
    folder.write("viewer.db", "This is no database, though it is long enough for one.");
    EXPECT_FALSE(importQuiz(R"(["en"])", "[]"));
    EXPECT_THAT(output, AllOf(StartsWith("Cannot open "), Not(HasSubstr("complete"))));
    EXPECT_TRUE(folder.read("viewer.db").startsWith("This is"));

    // SQLite takes an empty file for a new database, so this import can fill it.
    folder.write("viewer.db", "");
    ASSERT_TRUE(importQuiz(R"(["en"])", R"([{"objectId": "old"}])"));
    auto other = sql::Database::open(toPath(folder / "viewer.db"), sql::Database::Mode::ReadWrite);
    // BEGIN IMMEDIATE holds the write lock from a second connection while reading stays possible.
    // The import must stop at its first failed statement: the pattern allows a single line of
    // output.
    ASSERT_TRUE(other->execute("BEGIN IMMEDIATE"));
    EXPECT_FALSE(importQuiz(R"(["en"])", R"([{"objectId": "new"}])"));
    EXPECT_THAT(output, MatchesRegex("SQL error: database is locked with query: [^\n]*\n"));
    EXPECT_THAT(rows("SELECT ExternalID FROM GTrivia_Question_en"), ElementsAre("old"));
}

} // namespace
} // namespace tessarine::trivia
