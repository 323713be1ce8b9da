/*
 * Runs SQLite files through Database, first in ordinary use and then as files that came from a
 * stranger. For the latter a test writes the file with Mode::Create and opens it anew, since what
 * a file already holds is judged on opening. A planted journal, costly expressions and views that
 * unfold too far must be refused there or never be run. Failures come back as results, some of
 * which are checked for the reason they give.
 */
#include "common/formats/sqlite/Database.h"
#include "tests/support/files/StrangersJournal.h"
#include "tests/support/files/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace tessarine::sql {
namespace {

TEST(Database, AFailedTransactionLeavesOnlyWhatWasThereBefore) {
    const test::TemporaryFolder folder;
    auto database = Database::open(folder / "a.db", Database::Mode::Create);
    ASSERT_TRUE(database);
    ASSERT_TRUE(database->execute("CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT, size REAL)"));
    // Bound to a placeholder, this stays a name; pasted into the statement, it would end the
    // statement and drop the table.
    const std::string name = "'); DROP TABLE t; --";
    const char* insert = "INSERT INTO t VALUES (?, ?, ?)";
    ASSERT_TRUE(database->run(insert, 1, name, std::optional<double>()));

    EXPECT_FALSE(database->transaction([&] {
        EXPECT_TRUE(database->run(insert, 2, "second", 0.5));
        // The id 1 is taken, so this insert fails, the transaction fails with it, and row 2,
        // written just before, is undone.
        return database->run(insert, 1, "same id", nullptr);
    }));

    auto rows = database->prepare("SELECT name, size FROM t");
    ASSERT_TRUE(rows && rows->next());
    EXPECT_EQ(rows->text(0), name);
    EXPECT_TRUE(rows->isNull(1));
    EXPECT_FALSE(rows->next());
}

TEST(Database, NobodyWritesWhileItsFileIsCopied) {
    const test::TemporaryFolder folder;
    auto writer = Database::open(folder / "a.db", Database::Mode::Create);
    // With no time to wait, the locked database refuses the insert at once.
    ASSERT_TRUE(writer && writer->execute("CREATE TABLE t (id INTEGER); PRAGMA busy_timeout = 0"));
    {
        // Held until the end of this block, after which the same insert succeeds.
        const auto held = holdForCopy(folder / "a.db");
        EXPECT_TRUE(held);
        EXPECT_FALSE(writer->run("INSERT INTO t VALUES (1)"));
    }
    EXPECT_TRUE(writer->run("INSERT INTO t VALUES (1)"));
}

TEST(Database, AStrangersJournalDeletesAndWritesNoOtherFile) {
    const test::TemporaryFolder folder;
    ASSERT_TRUE(Database::open(folder / "a.db", Database::Mode::Create)->execute("CREATE TABLE t (id INTEGER)"));
    const std::filesystem::path precious = folder.write("precious", "mine");
    // Opened before the journal is there, so the refusal has to come from execute(). SQLite looks
    // for a journal when it begins to read, and a journal may name another file that SQLite then
    // deletes.
    Result<Database> open = Database::open(folder / "a.db", Database::Mode::ReadWrite);
    folder.write("a.db-journal", test::journalNaming(precious.string()));
    EXPECT_FALSE(open->execute("SELECT * FROM t"));
    EXPECT_EQ(folder.read("precious"), "mine");

    // Written again, as the first one need not have outlived the attempt above.
    folder.write("a.db-journal", test::journalNaming(precious.string()));
    for (const auto mode : {Database::Mode::ReadOnly, Database::Mode::ReadWrite, Database::Mode::Create})
        EXPECT_THAT(Database::open(folder / "a.db", mode).reason(), testing::HasSubstr("journal"));
    EXPECT_EQ(folder.read("precious"), "mine");
}

TEST(Database, RunsNothingOfAStrangersThatNeverEnds) {
    const test::TemporaryFolder folder;
    // The recursion has no last row, so max(i) would never be known.
    const std::string endless = "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT max(i) FROM n";
    ASSERT_TRUE(Database::open(folder / "a.db", Database::Mode::Create)
                    ->execute("CREATE TABLE t (id INTEGER); CREATE VIEW v AS " + endless +
                              "; CREATE TRIGGER e AFTER INSERT ON t BEGIN INSERT INTO t SELECT id FROM t; END"));
    Result<Database> database = Database::open(folder / "a.db", Database::Mode::ReadWrite);
    ASSERT_TRUE(database);
    EXPECT_FALSE(database->execute("SELECT * FROM v"));
    // The trigger would have copied the new row and made the count 2, so a count of 1 shows that
    // it did not run.
    ASSERT_TRUE(database->execute("INSERT INTO t VALUES (1)"));
    Result<Statement> rows = database->prepare("SELECT count(*) FROM t");
    EXPECT_TRUE(rows->next());
    EXPECT_EQ(rows->integer(0), 1);
}

TEST(Database, ComputesNothingForAStrangersTables) {
    const test::TemporaryFolder folder;
    // 400,000,000 zero bytes become 800,000,000 hex digits each time this is computed.
    const std::string costly = "(length(hex(zeroblob(400000000))) > id)";
    constexpr Database::Mode kModes[] = {Database::Mode::ReadOnly, Database::Mode::ReadWrite, Database::Mode::Create};
    const struct {
        const char* name;
        std::string script;
        // How many of kModes open the file, counted from the first. The computed column is worked
        // out on reading, so no mode opens it. Index entries and defaults are worked out on
        // writing, so ReadOnly still opens those.
        int modesThatOpen;
    } cases[] = {
        {"a column", "CREATE TABLE t (id INTEGER, name TEXT AS " + costly + ")", 0},
        {"an index", "CREATE TABLE t (id INTEGER); CREATE INDEX i ON t " + costly, 1},
        {"a partial index", "CREATE TABLE t (id INTEGER); CREATE INDEX i ON t (id) WHERE " + costly, 1},
        {"a default", "CREATE TABLE t (id INTEGER, name TEXT DEFAULT ('a'LIKE'%a%b'))", 1},
        {"a check", "CREATE TABLE t (id INTEGER, name TEXT DEFAULT 'it''s (x)', CHECK ('a' > 'b'))", 3},
    };
    for (const auto& [name, script, modesThatOpen] : cases) {
        ASSERT_TRUE(Database::open(folder / name, Database::Mode::Create)->execute(script)) << name;
        // Relies on ReadOnly, ReadWrite and Create being numbered 0, 1 and 2: where modesThatOpen
        // is 1, only ReadOnly may succeed.
        for (const Database::Mode mode : kModes)
            EXPECT_EQ(Database::open(folder / name, mode).ok(), static_cast<int>(mode) < modesThatOpen) << name;
    }
    // 'a' > 'b' is false, so this insert can succeed only if the check is not applied.
    EXPECT_TRUE(Database::open(folder / "a check", Database::Mode::Create)->execute("INSERT INTO t (id) VALUES (1)"));
}

TEST(Database, LosesItselfInNoViewsOfAStrangers) {
    const test::TemporaryFolder folder;
    std::string unfolding = "CREATE VIEW v AS WITH a0 AS (SELECT 1)";
    std::string nested = "BEGIN; CREATE TABLE v0 (id INTEGER);";
    // Each step uses the former one twice, so a49 unfolds into 2 to the power of 49 uses of a0.
    for (int i = 1; i < 50; ++i) {
        const std::string former = 'a' + std::to_string(i - 1);
        unfolding += ", a" + std::to_string(i) + " AS (SELECT 1 FROM " + former + " AS x, " + former + " AS y)";
    }
    // 499 views, each on the one before it. The single transaction around them spares a commit for
    // each.
    for (int i = 1; i < 500; ++i)
        nested += "CREATE VIEW v" + std::to_string(i) + " AS SELECT 1 FROM v" + std::to_string(i - 1) + ';';
    for (const std::string& script : {unfolding + " SELECT 1 FROM a49", nested + "COMMIT"}) {
        // The scripts differ in length, so each gets a file of its own.
        const std::filesystem::path path = folder / std::to_string(script.size());
        ASSERT_TRUE(Database::open(path, Database::Mode::Create)->execute(script));
        EXPECT_FALSE(Database::open(path, Database::Mode::ReadOnly));
    }
}

TEST(Database, OpeningNamesAFileThatIsMissingOrNoDatabase) {
    const test::TemporaryFolder folder;
    // SQLite notices that a file is no database only when it reads it, so open() has to read
    // before it can report this one.
    folder.write("junk.db", std::string(500, 'x'));
    for (const char* name : {"junk.db", "missing.db"})
        EXPECT_THAT(Database::open(folder / name, Database::Mode::ReadWrite).reason(), testing::HasSubstr(name));
}

} // namespace
} // namespace tessarine::sql
