/*
 * Lists a project that holds a link to a folder outside it, and expects neither the link nor
 * home/letter behind it among the results.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/files/qt/FilesWithin.h"
#include "tests/support/files/FolderLink.h"

namespace tessarine {
namespace {

TEST(FilesWithin, FollowsNoLinkToAFolder) {
    const test::QtTemporaryFolder folder;
    folder.write("home/letter", "");
    folder.write("project/ui/button.png", "");
    const test::FolderLink link(toPath(folder / "home"), toPath(folder / "project/art"));
    EXPECT_EQ(filesWithin(folder / "project"), QStringList{folder / "project/ui/button.png"});
}

} // namespace
} // namespace tessarine
