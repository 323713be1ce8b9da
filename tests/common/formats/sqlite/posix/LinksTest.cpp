/*
 * Puts links and a pipe where SQLite would look for a database or its journal, and expects
 * Database::open() to refuse them and leave the files behind them unchanged. SQLite names a
 * journal after the file that a symbolic link leads to, but a hard link is a name in its own
 * right, so journals are planted beside both. A link to an ordinary database with no journal still
 * opens.
 */
#include "common/formats/sqlite/Database.h"
#include "tests/support/files/StrangersJournal.h"
#include "tests/support/files/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

namespace tessarine::sql {
namespace {

TEST(Database, WritesIntoNoLinkOrPipeInThePlaceOfItsJournal) {
    const test::TemporaryFolder folder;
    ASSERT_TRUE(Database::open(folder / "a.db", Database::Mode::Create)->execute("CREATE TABLE t (id INTEGER)"));
    // The target does not exist: a journal written through this link would create it.
    std::filesystem::create_symlink(folder / "new", folder / "a.db-journal");
    EXPECT_FALSE(Database::open(folder / "a.db", Database::Mode::ReadWrite));

    // Nobody would ever write into this one.
    std::filesystem::remove(folder / "a.db-journal");
    // Opening must fail without reading the pipe, as that would hang the test.
    ASSERT_EQ(mkfifo((folder / "a.db-journal").c_str(), 0600), 0);
    EXPECT_FALSE(Database::open(folder / "a.db", Database::Mode::ReadWrite));
}

TEST(Database, PutsNothingIntoAFileThatALinkLeadsTo) {
    const test::TemporaryFolder folder;
    // Has to stay open until its log is read below: SQLite deletes the log when the last
    // connection closes.
    Result<Database> strangers = Database::open(folder / "strangers.db", Database::Mode::Create);
    ASSERT_TRUE(strangers && strangers->execute("PRAGMA journal_mode = WAL; CREATE TABLE t (id INTEGER)"));
    const std::string text(5000, 'x');
    folder.write("thesis.txt", text);
    std::filesystem::create_symlink("thesis.txt", folder / "viewer.db");
    for (const auto& [companion, content] : {std::pair("thesis.txt-journal", test::journalRestoring("a stranger's")),
                                             {"thesis.txt-wal", folder.read("strangers.db-wal")}}) {
        const std::filesystem::path planted = folder.write(companion, content);
        for (const auto mode : {Database::Mode::ReadOnly, Database::Mode::ReadWrite, Database::Mode::Create})
            EXPECT_FALSE(Database::open(folder / "viewer.db", mode));
        // The text is no database, so a refusal alone proves little; what counts is that nothing
        // was restored into it first.
        EXPECT_EQ(folder.read("thesis.txt"), text) << companion;
        // Leaves the next companion to be tried alone.
        std::filesystem::remove(planted);
    }
    // A second name for the same file: restoring from text.db-journal would overwrite thesis.txt.
    std::filesystem::create_hard_link(folder / "thesis.txt", folder / "text.db");
    folder.write("text.db-journal", test::journalRestoring("a stranger's"));
    EXPECT_FALSE(Database::open(folder / "text.db", Database::Mode::ReadOnly));
    EXPECT_EQ(folder.read("thesis.txt"), text);

    // One that is shared, as by git-annex.
    std::filesystem::remove(folder / "viewer.db");
    ASSERT_TRUE(Database::open(folder / "real.db", Database::Mode::Create)->execute("CREATE TABLE t (id INTEGER)"));
    std::filesystem::create_symlink("real.db", folder / "viewer.db");
    EXPECT_TRUE(Database::open(folder / "viewer.db", Database::Mode::ReadWrite));
}

TEST(Database, OpensTheVeryFileThatWasChecked) {
    const test::TemporaryFolder folder;
    std::filesystem::create_directories(folder / "real");
    ASSERT_TRUE(Database::open(folder / "real/a.db", Database::Mode::Create)->execute("CREATE TABLE t (id INTEGER)"));
    const std::filesystem::path precious = folder.write("precious", "mine");
    // Lies beside the real file and not beside the link, so looking next to the given path would
    // miss it.
    folder.write("real/a.db-journal", test::journalNaming(precious.string()));
    std::filesystem::create_symlink("real/a.db", folder / "a.db");
    // Leads to nothing; creating a database through it would make a file called nowhere.
    std::filesystem::create_symlink("nowhere", folder / "new.db");
    for (const auto mode : {Database::Mode::ReadOnly, Database::Mode::ReadWrite, Database::Mode::Create}) {
        EXPECT_FALSE(Database::open(folder / "a.db", mode));
        EXPECT_FALSE(Database::open(folder / "new.db", mode));
    }

    // As an address, this would name the database above.
    std::filesystem::create_directories(folder / "file:real");
    // Only a relative path can begin with "file:", hence the change of folder. The check in
    // between is an EXPECT, so the former folder is set again even when it fails.
    const std::filesystem::path before = std::filesystem::current_path();
    std::filesystem::current_path(folder.path());
    EXPECT_TRUE(Database::open("file:real/a.db", Database::Mode::Create));
    std::filesystem::current_path(before);
    EXPECT_TRUE(folder.exists("file:real/a.db"));
    EXPECT_FALSE(folder.exists("nowhere"));
    EXPECT_EQ(folder.read("precious"), "mine");
}

} // namespace
} // namespace tessarine::sql
