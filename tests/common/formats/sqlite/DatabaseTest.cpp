#include "common/formats/sqlite/Database.h"
#include "tests/support/files/StrangersJournal.h"
#include "tests/support/files/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

namespace tessarine::sql {
namespace {

TEST(Database, AFailedTransactionLeavesOnlyWhatWasThereBefore) {
    const test::TemporaryFolder folder;
    auto database = Database::open(folder / "a.db", Database::Mode::Create);
    ASSERT_TRUE(database);
    ASSERT_TRUE(database->execute("CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT, size REAL)"));
    const std::string name = "'); DROP TABLE t; --";
    const char* insert = "INSERT INTO t VALUES (?, ?, ?)";
    ASSERT_TRUE(database->run(insert, 1, name, std::optional<double>()));

    EXPECT_FALSE(database->transaction([&] {
        EXPECT_TRUE(database->run(insert, 2, "second", 0.5));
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
    ASSERT_TRUE(writer && writer->execute("CREATE TABLE t (id INTEGER); PRAGMA busy_timeout = 0"));
    {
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
    folder.write("a.db-journal", test::journalNaming(precious.string()));
    for (const auto mode : {Database::Mode::ReadOnly, Database::Mode::ReadWrite, Database::Mode::Create})
        EXPECT_THAT(Database::open(folder / "a.db", mode).reason(), testing::HasSubstr("journal"));

    std::filesystem::remove(folder / "a.db-journal");
    std::filesystem::create_symlink(folder / "new", folder / "a.db-journal");
    EXPECT_FALSE(Database::open(folder / "a.db", Database::Mode::ReadWrite));
    EXPECT_EQ(folder.read("precious"), "mine");

    // Nobody would ever write into this one.
    std::filesystem::remove(folder / "a.db-journal");
    ASSERT_EQ(mkfifo((folder / "a.db-journal").c_str(), 0600), 0);
    EXPECT_FALSE(Database::open(folder / "a.db", Database::Mode::ReadWrite));
}

TEST(Database, OpensTheVeryFileThatWasChecked) {
    const test::TemporaryFolder folder;
    std::filesystem::create_directories(folder / "real");
    ASSERT_TRUE(Database::open(folder / "real/a.db", Database::Mode::Create)->execute("CREATE TABLE t (id INTEGER)"));
    const std::filesystem::path precious = folder.write("precious", "mine");
    folder.write("real/a.db-journal", test::journalNaming(precious.string()));
    std::filesystem::create_symlink("real/a.db", folder / "a.db");
    std::filesystem::create_symlink("nowhere", folder / "new.db");
    for (const auto mode : {Database::Mode::ReadOnly, Database::Mode::ReadWrite, Database::Mode::Create}) {
        EXPECT_FALSE(Database::open(folder / "a.db", mode));
        EXPECT_FALSE(Database::open(folder / "new.db", mode));
    }

    // As an address, this would name the database above.
    std::filesystem::create_directories(folder / "file:real");
    const std::filesystem::path before = std::filesystem::current_path();
    std::filesystem::current_path(folder.path());
    EXPECT_TRUE(Database::open("file:real/a.db", Database::Mode::Create));
    std::filesystem::current_path(before);
    EXPECT_TRUE(folder.exists("file:real/a.db"));
    EXPECT_FALSE(folder.exists("nowhere"));
    EXPECT_EQ(folder.read("precious"), "mine");
}

TEST(Database, RunsNothingOfAStrangersThatNeverEnds) {
    const test::TemporaryFolder folder;
    const std::string endless = "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT max(i) FROM n";
    ASSERT_TRUE(Database::open(folder / "a.db", Database::Mode::Create)
                    ->execute("CREATE TABLE t (id INTEGER); CREATE VIEW v AS " + endless +
                              "; CREATE TRIGGER e AFTER INSERT ON t BEGIN INSERT INTO t SELECT id FROM t; END"));
    Result<Database> database = Database::open(folder / "a.db", Database::Mode::ReadWrite);
    ASSERT_TRUE(database);
    EXPECT_FALSE(database->execute("SELECT * FROM v"));
    ASSERT_TRUE(database->execute("INSERT INTO t VALUES (1)"));
    Result<Statement> rows = database->prepare("SELECT count(*) FROM t");
    EXPECT_TRUE(rows->next());
    EXPECT_EQ(rows->integer(0), 1);
}

TEST(Database, OpeningNamesAFileThatIsMissingOrNoDatabase) {
    const test::TemporaryFolder folder;
    folder.write("junk.db", std::string(500, 'x'));
    for (const char* name : {"junk.db", "missing.db"})
        EXPECT_THAT(Database::open(folder / name, Database::Mode::ReadWrite).reason(), testing::HasSubstr(name));
}

} // namespace
} // namespace tessarine::sql
