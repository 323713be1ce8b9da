#include "tests/support/qt/QtTesting.h"

#include "common/environment/LockedSaves.h"

#include <QDir>

namespace tessarine {
namespace {

TEST(LockedSaves, LetOthersSaveWhileTheUserIsAskedAndThenAskAgain) {
    const test::QtTemporaryFolder folder;
    std::vector<KnownFile> files{KnownFile::of(folder.write("a", "ours"))};
    const auto isLocked = [&] { return QDir(folder.path()).entryList(QDir::Files | QDir::Hidden).size() > 1; };
    folder.write("a", "Ann's");
    int questions = 0;
    auto lock = lockForSaving(files, [&] {
        EXPECT_FALSE(isLocked());
        if (++questions == 1)
            folder.write("a", "Bob's");
        return true;
    });
    EXPECT_TRUE(lock && isLocked());
    EXPECT_EQ(questions, 2);

    lock.reset();
    folder.write("a", "Ann's");
    EXPECT_FALSE(lockForSaving(files, [] { return false; }));
    EXPECT_TRUE(files.front().isOutdated());
}

} // namespace
} // namespace tessarine
