#pragma once

#include "common/files/Result.h"

#include <concepts>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace tessarine::sql {

/// A prepared SQL statement. Values reach it only by binding, so no text can change what it does.
class Statement {
public:
    /// Starts the statement afresh with these values for its "?" marks: numbers, UTF-8 texts, optionals or nullptr.
    template <typename... Values>
    Statement& bind(const Values&... values) {
        reset();
        [[maybe_unused]] int position = 0;
        (bindAt(++position, values), ...);
        return *this;
    }

    /// Binds the values and runs the statement to its end.
    template <typename... Values>
    Status run(const Values&... values) {
        bind(values...);
        while (next()) {
        }
        return m_status;
    }

    /// Moves to the next row. False at the end and on an error; `status` tells which.
    [[nodiscard]] bool next();
    Status status() const { return m_status; }

    // The current row, columns counted from 0.
    [[nodiscard]] bool isNull(int column) const;
    [[nodiscard]] std::int64_t integer(int column) const;
    [[nodiscard]] double real(int column) const;
    [[nodiscard]] std::string text(int column) const;
    [[nodiscard]] int columnCount() const;

private:
    friend class Database;
    struct Finalizer {
        void operator()(sqlite3_stmt* statement) const;
    };

    explicit Statement(sqlite3_stmt* statement) : m_statement(statement) {}

    void reset();
    void check(int code);
    void bindInteger(int position, std::int64_t value);
    void bindReal(int position, double value);
    void bindAt(int position, std::nullptr_t);
    void bindAt(int position, std::string_view text);
    void bindAt(int position, std::integral auto value) { bindInteger(position, static_cast<std::int64_t>(value)); }
    void bindAt(int position, std::floating_point auto value) { bindReal(position, value); }
    template <typename T>
    void bindAt(int position, const std::optional<T>& value) {
        value ? bindAt(position, *value) : bindAt(position, nullptr);
    }

    std::unique_ptr<sqlite3_stmt, Finalizer> m_statement;
    Status m_status;
};

/// An open SQLite file. Closing it rolls back a transaction that was not committed.
class Database {
public:
    enum class Mode { ReadOnly, ReadWrite, Create };

    /// Fails also when the file is no database. A stranger's may never end, so its views, triggers and checks count for
    /// nothing, no column of it is computed, and a statement that goes on for long fails.
    static Result<Database> open(const std::filesystem::path& path, Mode mode);

    /// Runs one or more statements that take no values.
    Status execute(const std::string& script);
    Result<Statement> prepare(std::string_view sql);

    /// Prepares and runs one statement.
    template <typename... Values>
    Status run(std::string_view sql, const Values&... values) {
        Result<Statement> statement = prepare(sql);
        return statement ? statement->run(values...) : Status(statement.failure());
    }

    /// Runs `work`, which returns a `Status`, and keeps its changes only when it succeeds. Transactions may nest.
    template <typename Work>
    Status transaction(Work work) {
        if (Status begun = execute("SAVEPOINT work"); !begun)
            return begun;
        return endTransaction(work());
    }

    [[nodiscard]] std::int64_t lastInsertId() const;
    /// Whether the last failure was one of the file (full, locked, protected, damaged) and not of its statement.
    /// SQLite may then have rolled the transaction back, so that later statements would each be stored by themselves.
    [[nodiscard]] bool hasFileFailed() const;

private:
    struct Closer {
        void operator()(sqlite3* connection) const;
    };

    explicit Database(sqlite3* connection) : m_connection(connection) {}

    Status endTransaction(Status outcome);
    [[nodiscard]] Failure lastFailure() const;

    std::unique_ptr<sqlite3, Closer> m_connection;
};

/// The name of a table or a column, fit to stand in a statement whatever it holds.
[[nodiscard]] std::string quotedName(std::string_view name);
/// A text as a statement would show it. For messages: values are bound.
[[nodiscard]] std::string quotedText(std::string_view text);

/// Makes the file of a database fit to be copied: what a killed program has left half done is undone, and others wait
/// with their writing while the result lives.
[[nodiscard]] Result<Database> holdForCopy(const std::filesystem::path& path);

} // namespace tessarine::sql
