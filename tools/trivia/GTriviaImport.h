#pragma once

#include "common/formats/sqlite/Database.h"
#include "tools/trivia/Quiz.h"

#include <iosfwd>
#include <unordered_map>

namespace tessarine::trivia {

/// Writes one quiz into the trivia tables, in one transaction.
///
/// A statement that fails by itself is reported and the work goes on. When the file fails, that report is the last
/// output and the old tables stay.
class GTriviaImport {
public:
    GTriviaImport(sql::Database& database, std::ostream& output) : m_database(database), m_output(output) {}

    /// False when the file has failed.
    [[nodiscard]] bool run(const Quiz& quiz);

private:
    void createTables(const std::vector<std::string>& locales);
    void recreateTable(const std::string& name, const std::string& columns);
    bool insertQuestion(const Question& question);
    /// Adds a name that is new. Nothing when that fails.
    std::optional<std::int64_t> categoryId(const std::string& name);

    /// `start` is the statement up to its list of values.
    template <typename... Values>
    bool insert(const std::string& start, const Values&... values);
    bool execSql(const std::string& statement);
    Result<sql::Statement*> prepared(const std::string& statement);
    void report(const Status& failure, const std::string& statement);

    sql::Database& m_database;
    std::ostream& m_output;
    std::unordered_map<std::string, sql::Statement> m_statements;
    std::unordered_map<std::string, std::int64_t> m_categories;
    bool m_fileFailed = false;
};

} // namespace tessarine::trivia
