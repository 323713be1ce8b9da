/*
 * Imports a quiz with statements that carry the table names in their text and the values as bound
 * parameters. run() opens a transaction, recreates the tables if the quiz lists locales, inserts
 * the questions with their category links and commits. Errors reach report(), which notes in
 * m_fileFailed whether the database file itself has failed; from then on execSql() and insert()
 * refuse to work. Prepared statements and category ids are kept for the life of the object.
 */
#include "tools/trivia/GTriviaImport.h"

#include <algorithm>
#include <ostream>

namespace tessarine::trivia {

namespace {

// SQL cannot bind a table's name, so the locale goes into the text as a quoted identifier.
std::string questionTable(const std::string& locale) {
    return sql::quotedName("GTrivia_Question_" + locale);
}

std::string linkTable(const std::string& locale) {
    return sql::quotedName("GTrivia_QuestionCategory_" + locale);
}

// How a value is shown in a report. Statements get theirs by binding.
std::string shown(const std::string& text) {
    return sql::quotedText(text);
}

std::string shown(std::int64_t number) {
    return shown(std::to_string(number));
}

// Two marks give " VALUES (?, ?)". The list must not be empty, as the opening bracket comes with
// the first value.
std::string valueList(std::initializer_list<std::string> values) {
    std::string list;
    for (const std::string& value : values)
        list += (list.empty() ? " VALUES (" : ", ") + value;
    return list + ')';
}

} // namespace

template <typename... Values>
bool GTriviaImport::insert(const std::string& start, const Values&... values) {
    if (m_fileFailed)
        return false;
    // Each combination of argument types has its own copy of this template and so its own marks.
    // They depend on the number of values alone, so building them once is enough.
    static const std::string kMarks = valueList({(static_cast<void>(values), "?")...});
    const Result<sql::Statement*> statement = prepared(start + kMarks);
    const Status status = statement ? (*statement)->run(values...) : statement.failure();
    // The report shows the real values where the prepared statement has question marks.
    if (!status)
        report(status, start + valueList({shown(values)...}));
    return status.ok();
}

bool GTriviaImport::run(const Quiz& quiz) {
    if (!quiz.hasLocaleList)
        return true;
    if (!execSql("BEGIN TRANSACTION"))
        return false;
    if (quiz.locales)
        createTables(*quiz.locales);
    const auto insertOne = [this](const Question& question) { return insertQuestion(question); };
    // count_if calls insertOne exactly once for each question, so counting the successes is also
    // what inserts them.
    const std::ptrdiff_t inserted = quiz.questions ? std::ranges::count_if(*quiz.questions, insertOne) : 0;
    // After a file failure execSql() returns false without running the statement, so this branch
    // handles an earlier failure as well as a failed commit. The rollback goes straight to the
    // database because execSql() would refuse it.
    if (!execSql("END TRANSACTION")) {
        // SQLite may have rolled back by itself already.
        static_cast<void>(m_database.execute("ROLLBACK"));
        return false;
    }
    if (quiz.questions) {
        m_output << "Questions inserted:" << inserted << '\n'
                 << "Questions is not inserted:" << std::ssize(*quiz.questions) - inserted << '\n';
    }
    return true;
}

// Categories are shared by all locales, while each locale has its own questions and links. A
// locale listed twice has its tables made twice, still empty, and its second insert is reported
// because the column is unique.
void GTriviaImport::createTables(const std::vector<std::string>& locales) {
    recreateTable("GTrivia_Category", "ID INTEGER PRIMARY KEY AUTOINCREMENT, Category TEXT NOT NULL UNIQUE");
    recreateTable("GTrivia_Localization", "Localization TEXT UNIQUE");
    for (const std::string& locale : locales) {
        recreateTable(linkTable(locale), "QuestionID INT NOT NULL, CategoryID INT NOT NULL");
        recreateTable(questionTable(locale),
                      "ID INTEGER PRIMARY KEY AUTOINCREMENT, ExternalID TEXT NOT NULL, QGroup TEXT NOT NULL, "
                      "Question TEXT NOT NULL, Answers TEXT NOT NULL, Difficulty INT NOT NULL, Rank INT NOT NULL");
        insert("INSERT INTO GTrivia_Localization (Localization)", locale);
    }
}

void GTriviaImport::recreateTable(const std::string& name, const std::string& columns) {
    execSql("DROP TABLE IF EXISTS " + name);
    execSql("CREATE TABLE " + name + " (" + columns + ')');
}

bool GTriviaImport::insertQuestion(const Question& question) {
    if (!insert("INSERT INTO " + questionTable(question.locale) +
                    " (ExternalID, QGroup, Question, Answers, Difficulty, Rank)",
                question.externalId, question.group, question.text, question.answers, question.difficulty,
                question.rank))
        return false;
    // Must be read before categoryId(), which may insert a category and so change the last id.
    const std::int64_t questionId = m_database.lastInsertId();
    for (const std::string& name : question.categories) {
        if (const std::optional<std::int64_t> id = categoryId(name))
            insert("INSERT INTO " + linkTable(question.locale) + " (QuestionID, CategoryID)", questionId, *id);
    }
    // The question counts as inserted even if a category or link failed; those failures have their
    // own reports.
    return true;
}

// Looks in the map, then in the table, and at last inserts the name. The table matters when the
// quiz lists no locales: it is not recreated then and may hold categories from an earlier import.
std::optional<std::int64_t> GTriviaImport::categoryId(const std::string& name) {
    if (const auto known = m_categories.find(name); known != m_categories.end())
        return known->second;
    const std::string query = "SELECT ID FROM GTrivia_Category WHERE Category = ?";
    if (const Result<sql::Statement*> rows = prepared(query); rows && !m_fileFailed) {
        sql::Statement& row = (*rows)->bind(name);
        while (row.next())
            m_categories[name] = row.integer(0);
        if (!row.status())
            report(row.status(), query);
    }
    if (!m_categories.contains(name)) {
        if (!insert("INSERT INTO GTrivia_Category (Category)", name))
            return std::nullopt;
        m_categories[name] = m_database.lastInsertId();
    }
    return m_categories[name];
}

bool GTriviaImport::execSql(const std::string& statement) {
    if (m_fileFailed)
        return false;
    const Status status = m_database.execute(statement);
    if (!status)
        report(status, statement);
    return status.ok();
}

Result<sql::Statement*> GTriviaImport::prepared(const std::string& statement) {
    auto known = m_statements.find(statement);
    if (known == m_statements.end()) {
        Result<sql::Statement> fresh = m_database.prepare(statement);
        if (!fresh)
            return fresh.failure();
        known = m_statements.emplace(statement, *std::move(fresh)).first;
    }
    // The pointer stays valid as more statements are added, since an unordered_map does not move
    // its elements when it grows.
    return &known->second;
}

// An error confined to one statement leaves the flag false, and the import goes on.
void GTriviaImport::report(const Status& failure, const std::string& statement) {
    m_fileFailed = m_database.hasFileFailed();
    m_output << "SQL error: " << failure.reason() << " with query: " << statement << '\n';
}

} // namespace tessarine::trivia
