#include "common/formats/sqlite/Database.h"

#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/Paths.h"
#include "common/files/ResolvedPath.h"

#include <sqlite3.h>

namespace tessarine::sql {

namespace fs = std::filesystem;

namespace {

constexpr int kBusyTimeoutMs = 2000;
/// For one statement; some seconds. A stranger's tables may have each row fit every other one.
constexpr int kMostSteps = 500'000'000;
/// For all databases of a program. SQLite unfolds a view to look for its columns, and a few lines may become any size.
constexpr int kMostMemory = 256 << 20;

int giveUp(void*) {
    return 1;
}

int openFlags(Database::Mode mode) {
    if (mode == Database::Mode::ReadOnly)
        return SQLITE_OPEN_READONLY;
    return SQLITE_OPEN_READWRITE | (mode == Database::Mode::Create ? SQLITE_OPEN_CREATE : 0);
}

std::string enclosed(std::string_view text, char quote) {
    std::string result(1, quote);
    for (const char character : text)
        result.append(character == quote ? 2 : 1, character);
    return result + quote;
}

fs::path besideDatabase(fs::path path, const char* suffix) {
    return path += suffix;
}

/// The journal of a transaction over several databases ends in this mark and the name of a file, which SQLite deletes
/// when it undoes the transaction. No program makes such transactions here, but a stranger's journal may name any file.
bool namesFileToDelete(const fs::path& journal) {
    constexpr std::string_view kMark("\xD9\xD5\x05\xF9\x20\xA1\x63\xD7", 8);
    std::error_code missing;
    const OpenFile file = openResolved(journal, missing);
    const std::uint64_t size = file ? sizeOfOpen(file.get()) : 0;
    std::string end(kMark.size(), '\0');
    return size >= end.size() && seekFile(file.get(), size - end.size()) &&
           std::fread(end.data(), 1, end.size(), file.get()) == end.size() && end == kMark;
}

/// Somebody who shares the folder may put such a journal there later. SQLite opens the file before it deletes it.
int openNoNamedFile(sqlite3_vfs* system, const char* path, sqlite3_file* file, int flags, int* openedAs) {
    file->pMethods = nullptr;
    if ((flags & SQLITE_OPEN_SUPER_JOURNAL) != 0)
        return SQLITE_CANTOPEN;
    return sqlite3_vfs_find(nullptr)->xOpen(system, path, file, flags, openedAs);
}

const char* guardedFileSystem() {
    static sqlite3_vfs guarded = *sqlite3_vfs_find(nullptr);
    static const int registered = [] {
        guarded.zName = "guarded";
        guarded.xOpen = openNoNamedFile;
        return sqlite3_vfs_register(&guarded, 0);
    }();
    return registered == SQLITE_OK ? guarded.zName : nullptr;
}

/// An archive can also give a second name to a file of the folder in which it is unpacked.
bool hasSecondName(const fs::path& file) {
    std::error_code error;
    const std::uintmax_t names = fs::hard_link_count(file, error);
    return !error && names > 1;
}

/// SQLite writes and deletes the files beside the real place of a database unasked. What they hold it puts into the
/// database, which may be any file if `isLink` tells that a link has led to it.
Status checkCompanions(const fs::path& path, bool isLink) {
    for (const char* suffix : {"-journal", "-wal", "-shm"}) {
        const fs::path companion = besideDatabase(path, suffix);
        const EntryKind kind = entryKind(companion);
        if (kind != EntryKind::None && (kind != EntryKind::File || isLink))
            return Failure{"Cannot open " + pathToUtf8(path) + ": " + pathToUtf8(companion.filename()) +
                           (isLink ? " would change what a link leads to" : " is no ordinary file")};
    }
    if (namesFileToDelete(besideDatabase(path, "-journal")))
        return Failure{"Cannot open " + pathToUtf8(path) + ": its journal would have another file deleted"};
    return {};
}

/// SQLite looks into all views when it is asked for the tables, and a stranger's may lie in each other without end.
bool hasShortViews(Database& database) {
    constexpr std::int64_t kLongest = 16'000;
    Result<Statement> length = database.prepare("SELECT total(length(sql)) FROM sqlite_master "
                                                "WHERE sql LIKE '%view%' AND sql NOT LIKE 'create table%'");
    return length && length->next() && length->integer(0) <= kLongest;
}

/// Whether a column's default value is a number, a name or a quoted text.
bool isLiteral(std::string_view value) {
    constexpr std::string_view kPlain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_.+-";
    if (!value.starts_with('\'') && !value.starts_with('"'))
        return value.find_first_not_of(kPlain) == std::string_view::npos;
    const char quote = value.front();
    std::size_t end = value.find(quote, 1);
    while (end != std::string_view::npos && end + 1 < value.size() && value[end + 1] == quote)
        end = value.find(quote, end + 2);
    return end == value.size() - 1;
}

/// What a table has computed may take a gigabyte and a second for each row, which counts as a single step. No program
/// makes such a column or index here. Indexes and default values matter only to those who write.
bool hasOnlyStoredValues(Database& database, Database::Mode mode) {
    constexpr const char* kComputedColumns = "SELECT 1 FROM pragma_table_list AS item, pragma_table_xinfo(item.name) "
                                             "AS field WHERE item.type IN ('table', 'shadow') AND field.hidden > 1";
    constexpr const char* kComputedIndexes =
        "SELECT 1 FROM pragma_table_list AS item, pragma_index_list(item.name) AS list, pragma_index_xinfo(list.name) "
        "AS field WHERE item.type IN ('table', 'shadow') AND (list.partial OR field.cid = -2)";
    constexpr const char* kDefaults = "SELECT field.dflt_value FROM pragma_table_list AS item, "
                                      "pragma_table_xinfo(item.name) AS field WHERE item.type IN ('table', 'shadow')";
    const auto findsNothing = [&](const char* question) {
        Result<Statement> found = database.prepare(question);
        return found && !found->next() && found->status();
    };
    if (!findsNothing(kComputedColumns))
        return false;
    if (mode == Database::Mode::ReadOnly)
        return true;
    Result<Statement> defaults = database.prepare(kDefaults);
    while (defaults && defaults->next()) {
        if (!isLiteral(defaults->text(0)))
            return false;
    }
    return defaults && defaults->status() && findsNothing(kComputedIndexes);
}

/// A program killed inside a transaction leaves a file that is whole only with the journal beside it. Opening for
/// writing makes it whole by itself. SQLite leaves the journal of a writer that is still at work alone.
void undoInterruptedWrite(const fs::path& path) {
    if (fs::exists(statusAt(besideDatabase(path, "-journal"))))
        static_cast<void>(Database::open(path, Database::Mode::ReadWrite));
}

} // namespace

void Statement::Finalizer::operator()(sqlite3_stmt* statement) const {
    sqlite3_finalize(statement);
}

void Statement::reset() {
    sqlite3_reset(m_statement.get());
    // The steps are counted from here on.
    sqlite3_stmt_status(m_statement.get(), SQLITE_STMTSTATUS_VM_STEP, 1);
    m_status = {};
}

void Statement::check(int code) {
    // Whoever has asked too much of it once has no patience left for the next question.
    if (code == SQLITE_INTERRUPT)
        sqlite3_progress_handler(sqlite3_db_handle(m_statement.get()), 1, giveUp, nullptr);
    if (code != SQLITE_OK && code != SQLITE_ROW && code != SQLITE_DONE)
        m_status = Failure{sqlite3_errmsg(sqlite3_db_handle(m_statement.get()))};
}

void Statement::bindInteger(int position, std::int64_t value) {
    check(sqlite3_bind_int64(m_statement.get(), position, value));
}

void Statement::bindReal(int position, double value) {
    check(sqlite3_bind_double(m_statement.get(), position, value));
}

void Statement::bindAt(int position, std::nullptr_t) {
    check(sqlite3_bind_null(m_statement.get(), position));
}

void Statement::bindAt(int position, std::string_view text) {
    // A null pointer would bind NULL in place of the empty text.
    const char* data = text.empty() ? "" : text.data();
    check(sqlite3_bind_text64(m_statement.get(), position, data, text.size(), SQLITE_TRANSIENT, SQLITE_UTF8));
}

bool Statement::next() {
    if (!m_status)
        return false;
    const int code = sqlite3_step(m_statement.get());
    check(code);
    return code == SQLITE_ROW;
}

bool Statement::isNull(int column) const {
    return sqlite3_column_type(m_statement.get(), column) == SQLITE_NULL;
}

std::int64_t Statement::integer(int column) const {
    return sqlite3_column_int64(m_statement.get(), column);
}

double Statement::real(int column) const {
    return sqlite3_column_double(m_statement.get(), column);
}

std::string Statement::text(int column) const {
    const unsigned char* bytes = sqlite3_column_text(m_statement.get(), column);
    return bytes ? std::string(bytes, bytes + sqlite3_column_bytes(m_statement.get(), column)) : std::string();
}

int Statement::columnCount() const {
    return sqlite3_column_count(m_statement.get());
}

void Database::Closer::operator()(sqlite3* connection) const {
    sqlite3_close_v2(connection);
}

Result<Database> Database::open(const fs::path& path, Mode mode) {
    const Result<fs::path> real = pathToOpen("open", path);
    if (!real)
        return real.failure();
    if (const Status checked = checkCompanions(*real, entryKind(path) == EntryKind::Link || hasSecondName(*real));
        !checked)
        return checked.failure();
    if (mode == Mode::ReadOnly)
        undoInterruptedWrite(*real);
    sqlite3_hard_heap_limit64(kMostMemory);
    sqlite3* connection = nullptr;
    // An absolute path is never taken for an address, which could name another file. It has no link by now.
    const int code = sqlite3_open_v2(pathToUtf8(*real).c_str(), &connection, openFlags(mode) | SQLITE_OPEN_NOFOLLOW,
                                     guardedFileSystem());
    Database database(connection);
    if (code == SQLITE_OK) {
        sqlite3_busy_timeout(connection, kBusyTimeoutMs);
        sqlite3_db_config(connection, SQLITE_DBCONFIG_ENABLE_VIEW, 0, nullptr);
        sqlite3_db_config(connection, SQLITE_DBCONFIG_ENABLE_TRIGGER, 0, nullptr);
        sqlite3_drop_modules(connection, nullptr);
        sqlite3_progress_handler(connection, kMostSteps, giveUp, nullptr);
    }
    // SQLite looks at the file only when it is first asked something. What a table checks may never end either.
    if (code != SQLITE_OK ||
        !database.execute("PRAGMA ignore_check_constraints = ON; SELECT count(*) FROM sqlite_master"))
        return Failure{"Cannot open " + pathToUtf8(path) + ": " + database.lastFailure().reason};
    if (!hasShortViews(database))
        return Failure{"Cannot open " + pathToUtf8(path) + ": its views are too long"};
    if (!hasOnlyStoredValues(database, mode))
        return Failure{"Cannot open " + pathToUtf8(path) + ": its tables compute values, which may never end"};
    return database;
}

Status Database::execute(const std::string& script) {
    if (sqlite3_exec(m_connection.get(), script.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        return lastFailure();
    return {};
}

Result<Statement> Database::prepare(std::string_view sql) {
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(m_connection.get(), sql.data(), static_cast<int>(sql.size()), &statement, nullptr) !=
        SQLITE_OK)
        return lastFailure();
    return Statement(statement);
}

std::int64_t Database::lastInsertId() const {
    return sqlite3_last_insert_rowid(m_connection.get());
}

bool Database::hasFileFailed() const {
    const int code = sqlite3_errcode(m_connection.get());
    return code != SQLITE_OK && code != SQLITE_ERROR && code != SQLITE_CONSTRAINT && code != SQLITE_MISMATCH &&
           code != SQLITE_TOOBIG;
}

Status Database::endTransaction(Status outcome) {
    if (outcome)
        outcome = execute("RELEASE work");
    // After some errors SQLite has rolled back by itself, so this may find nothing to undo.
    if (!outcome)
        static_cast<void>(execute("ROLLBACK TO work; RELEASE work"));
    return outcome;
}

Failure Database::lastFailure() const {
    return {sqlite3_errmsg(m_connection.get())};
}

std::string quotedName(std::string_view name) {
    return enclosed(name, '"');
}

std::string quotedText(std::string_view text) {
    return enclosed(text, '\'');
}

Result<Database> holdForCopy(const fs::path& path) {
    Result<Database> database = Database::open(path, Database::Mode::ReadOnly);
    // A read inside a transaction keeps its lock to the end of that.
    if (Status held = database ? database->execute("BEGIN; SELECT count(*) FROM sqlite_master") : Status(); !held)
        return held.failure();
    return database;
}

} // namespace tessarine::sql
