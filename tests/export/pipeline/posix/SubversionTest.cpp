/*
 * Exports a project from a real Subversion working copy and expects the layout's revision in the
 * output; `svn` and `svnadmin` must be installed.
 */
#include "tests/export/pipeline/RunFixture.h"

#include <QProcess>

namespace tessarine::exporting {
namespace {

using SubversionTest = RunFixture;

TEST_F(SubversionTest, NotesTheLayoutsRevision) {
    const QString repository = editor.folder / "repository";
    const QString project = editor.folder / "Game";
    // Subversion takes what follows an "@" in a path for a revision, so this name fails unless it
    // is escaped.
    editor.layout().setFileName("Phone@2x.xml");
    ASSERT_TRUE(editor.storage.saveProject());
    ASSERT_EQ(QProcess::execute("svnadmin", {"create", repository}), 0);
    for (const QStringList& arguments : {QStringList{"checkout", "file://" + repository, project},
                                         {"add", "--force", project},
                                         {"commit", "-m", "First", project}})
        ASSERT_EQ(QProcess::execute("svn", arguments + QStringList{"-q"}), 0);
    ASSERT_TRUE(run()) << log();
    EXPECT_EQ(read(layoutFile("revision.svn")), "1");
}

} // namespace
} // namespace tessarine::exporting
