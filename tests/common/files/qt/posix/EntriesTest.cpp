/*
 * Confines a project's links, then tries to remove and move files through one that leads out of
 * it; each attempt must fail and leave the file outside as it was.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/files/LinkGuard.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "tests/support/qt/Fakes.h"

namespace tessarine {
namespace {

TEST(Entries, NoFileGoesWhereAStrangersLinkLeads) {
    const test::QtTemporaryFolder folder;
    folder.write("home/letter", "mine");
    folder.write("project/a", "theirs");
    // Counted from the link's own folder, so project/art leads to home.
    std::filesystem::create_directory_symlink("../home", toPath(folder / "project/art"));
    confineLinks(toPath(folder / "project"));

    EXPECT_FALSE(removeFile(folder / "project/art/letter"));
    EXPECT_FALSE(moveFile(folder / "project/art/letter", folder / "project/letter"));
    EXPECT_FALSE(moveFile(folder / "project/a", folder / "project/art/a"));
    EXPECT_EQ(folder.read("home/letter"), "mine");
    // Plain files can still be moved and removed; b is there to remove only once the move has
    // succeeded.
    EXPECT_TRUE(moveFile(folder / "project/a", folder / "project/b") && removeFile(folder / "project/b"));
    // The link itself is the project's.
    EXPECT_TRUE(removeFile(folder / "project/art"));
}

} // namespace
} // namespace tessarine
