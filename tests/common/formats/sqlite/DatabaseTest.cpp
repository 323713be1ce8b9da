#include "common/formats/sqlite/Database.h"
#include "tests/support/files/TemporaryFolder.h"

#include <gmock/gmock.h>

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

/// What SQLite finds after a transaction over several databases was cut short.
std::string journalNaming(const std::string& file) {
    const std::string mark = "\xD9\xD5\x05\xF9\x20\xA1\x63\xD7";
    const auto bigEndian = [](std::uint32_t number) {
        std::string bytes;
        for (int shift = 24; shift >= 0; shift -= 8)
            bytes += static_cast<char>(number >> shift);
        return bytes;
    };
    std::string journal = mark + bigEndian(0) + bigEndian(1) + bigEndian(2) + bigEndian(512) + bigEndian(4096);
    journal.resize(512);
    std::uint32_t sum = 0;
    for (const char letter : file)
        sum += static_cast<std::uint32_t>(letter);
    return journal + bigEndian((1 << 30) / 4096 + 1) + file + bigEndian(static_cast<std::uint32_t>(file.size())) +
           bigEndian(sum) + mark;
}

TEST(Database, AStrangersJournalDeletesAndWritesNoOtherFile) {
    const test::TemporaryFolder folder;
    ASSERT_TRUE(Database::open(folder / "a.db", Database::Mode::Create)->execute("CREATE TABLE t (id INTEGER)"));
    const std::filesystem::path precious = folder.write("precious", "mine");
    folder.write("a.db-journal", journalNaming(precious.string()));
    for (const auto mode : {Database::Mode::ReadOnly, Database::Mode::ReadWrite, Database::Mode::Create})
        EXPECT_THAT(Database::open(folder / "a.db", mode).reason(), testing::HasSubstr("journal"));

    std::filesystem::remove(folder / "a.db-journal");
    std::filesystem::create_symlink(folder / "new", folder / "a.db-journal");
    EXPECT_FALSE(Database::open(folder / "a.db", Database::Mode::ReadWrite));
    EXPECT_EQ(folder.read("precious"), "mine");
}

TEST(Database, OpeningNamesAFileThatIsMissingOrNoDatabase) {
    const test::TemporaryFolder folder;
    folder.write("junk.db", std::string(500, 'x'));
    for (const char* name : {"junk.db", "missing.db"})
        EXPECT_THAT(Database::open(folder / name, Database::Mode::ReadWrite).reason(), testing::HasSubstr(name));
}

} // namespace
} // namespace tessarine::sql
