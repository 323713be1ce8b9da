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
    std::filesystem::create_symlink(folder / "new", folder / "a.db-journal");
    EXPECT_FALSE(Database::open(folder / "a.db", Database::Mode::ReadWrite));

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

} // namespace
} // namespace tessarine::sql
