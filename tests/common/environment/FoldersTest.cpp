/*
 * Checks where the viewer and the system folder are looked for, and when and under which name a
 * log is written. Both tests change settings of the whole process, which the fixture puts back.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/environment/Folders.h"
#include "common/environment/Log.h"
#include "common/environment/Programs.h"

#include <QDir>
#include <QRegularExpression>

namespace tessarine {
namespace {

/// Gives the other tests of this process their system folder back.
struct Folders : testing::Test {
    // The last character is taken off, as systemDir() returns the path with a closing separator.
    ~Folders() override { setSystemDir(shipped.chopped(1)); }

    const QString shipped = systemDir();
    const test::QtTemporaryFolder folder;
};

TEST_F(Folders, AreFoundInOrderOfPreference) {
    const QString bin = folder / "bin";
    ASSERT_TRUE(makeFolder(bin));
    EXPECT_FALSE(findViewerDir("", "_b", bin));
    // The places go from least to most preferred and the earlier ones remain, so each new one has
    // to win over those before it.
    for (const QString place : {".", "Viewer/last", "Viewer_b/last", "bin", "custom"}) {
        folder.write(place + '/' + programFileName(Program::Viewer), "");
        ASSERT_TRUE(findViewerDir(folder / "custom", "_b", bin));
        EXPECT_EQ(QDir::cleanPath(viewerDir()), QDir::cleanPath(folder / place));
    }
    for (const QString place : {"system", "bin/system", "mine"}) {
        ASSERT_TRUE(makeFolder(folder / place));
        setSystemDir(folder / "mine", bin);
        EXPECT_EQ(QDir::cleanPath(systemDir()), folder / place);
    }
}

TEST_F(Folders, TheLogIsNamedAfterTheRunAndWrittenOnlyWhenOn) {
    setSystemDir(folder.path());
    initLogFile("/opt/LevelComposer.exe", QDateTime({2018, 3, 5}, {14, 3, 9}));
    setLogEnabled(false);
    writeLog("hidden");
    EXPECT_TRUE(folder.files().empty());

    setLogEnabled(true);
    writeLog("one");
    // One level above the current one is too detailed and must leave no line.
    writeLog(logLevel() + 1, "too fine");
    writeLog("два");

    const QString log = folder.read("logs/log_LevelComposer_20180305140309.txt");
    // The anchors span the whole file, so it holds two lines and nothing of the hidden ones.
    EXPECT_TRUE(log.contains(QRegularExpression(R"(^[\d:]{8} one\r?\n[\d:]{8} два\r?\n$)"))) << log;
}

} // namespace
} // namespace tessarine
