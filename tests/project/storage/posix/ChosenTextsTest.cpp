/*
 * Checks that after a text file is chosen for a project, a database beside it that is a symbolic
 * link can no longer be read there.
 */
#include "project/storage/resources/ProjectResources.h"
#include "tests/support/qt/Fakes.h"
#include "tests/support/qt/QtTesting.h"

#include <QFile>

namespace tessarine::level {
namespace {

TEST(ChosenTexts, BringNoPrivateFileThatTheirDatabaseIsALinkTo) {
    const test::QtTemporaryFolder folder;
    test::RecordingPrompts prompts;
    const QString texts = folder.write("texts/text.xml", "<p/>");
    ASSERT_TRUE(QFile::link(folder.write("private", "mine"), folder / "texts/text.db"));
    // The link resolves beforehand, so the last check cannot pass on a dangling link.
    EXPECT_TRUE(readFile(folder / "texts/text.db"));
    ASSERT_TRUE(ProjectResources().setTextBaseFile(texts, folder.path(), prompts));
    EXPECT_FALSE(readFile(folder / "texts/text.db"));
}

} // namespace
} // namespace tessarine::level
