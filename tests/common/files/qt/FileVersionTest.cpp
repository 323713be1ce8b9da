/*
 * Sets a quick check of a file, which goes by what the disk shows of it, against a thorough one,
 * which goes by its content.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/files/qt/KnownFile.h"

namespace tessarine {
namespace {

/// What a disk that keeps whole seconds, or a network folder that repeats old times, shows of a quick change.
void writeWithinTheTick(const test::QtTemporaryFolder& folder, const QString& name, const QByteArray& content) {
    // Taken before the write, which would replace it. ReadWrite then opens the file without
    // emptying it.
    const QDateTime time = QFileInfo(folder / name).lastModified();
    QFile file(folder.write(name, content));
    ASSERT_TRUE(file.open(QIODevice::ReadWrite) && file.setFileTime(time, QFile::FileModificationTime));
}

TEST(FileVersion, ChangesWithTheContentWhateverTheTimeSays) {
    const test::QtTemporaryFolder folder;
    // The file must be there already, so that the next write has a time to repeat.
    folder.write("a.xml", "");
    writeWithinTheTick(folder, "a.xml", "one");
    const KnownFile known = KnownFile::of(folder / "a.xml");
    EXPECT_FALSE(known.isOutdated());
    // Same length and same time: "two" differs from "one" in content alone, so only isOutdated()
    // notices.
    writeWithinTheTick(folder, "a.xml", "two");
    EXPECT_FALSE(known.version.seemsOutdated(known.path));
    EXPECT_TRUE(known.isOutdated());

    QFile file(folder.write("a.xml", "one"));
    ASSERT_TRUE(file.open(QIODevice::ReadWrite) &&
                file.setFileTime(QDateTime::currentDateTime().addDays(1), QFile::FileModificationTime));
    EXPECT_TRUE(known.version.seemsOutdated(known.path));
    EXPECT_FALSE(known.isOutdated());
    // A missing file is where the two part: KnownFile does not count it as outdated, its version
    // does.
    ASSERT_TRUE(file.remove());
    EXPECT_FALSE(known.isOutdated());
    EXPECT_TRUE(known.version.isOutdated(known.path));
}

TEST(FileVersion, IsTheSameFromAFileAndFromWhatWasReadOrWritten) {
    const test::QtTemporaryFolder folder;
    for (const int size : {0, 5, 64 * 1024, 200'001}) {
        const QByteArray content(size, 'x');
        const QString path = folder.write("a.xml", content);
        FileVersion read;
        // "?" stands for a failed read; an empty fallback would pass for the content of size 0.
        EXPECT_EQ(readFile(path, read).valueOr("?"), content);
        EXPECT_TRUE(read.hasContentOf(FileVersion::of(path))) << size;
        EXPECT_TRUE(FileVersion::ofWritten(path, content).hasContentOf(read)) << size;
    }
}

} // namespace
} // namespace tessarine
