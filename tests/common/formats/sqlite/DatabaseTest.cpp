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

TEST(Database, OpeningNamesAFileThatIsMissingOrNoDatabase) {
    const test::TemporaryFolder folder;
    folder.write("junk.db", std::string(500, 'x'));
    for (const char* name : {"junk.db", "missing.db"})
        EXPECT_THAT(Database::open(folder / name, Database::Mode::ReadWrite).reason(), testing::HasSubstr(name));
}

} // namespace
} // namespace tessarine::sql
