/*
 * Opens a copy of the gallery sample in a test editor and expects no prompt and no lost scenes.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/files/Files.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/project/TestEditor.h"

namespace tessarine::level {
namespace {

TEST(SampleProjects, TheGalleryOpensWithoutAComplaint) {
    test::TestEditor editor;
    ASSERT_TRUE(copyFolder(test::sourceFolder() / "samples/gallery", toPath(editor.folder / "gallery")));
    EXPECT_TRUE(editor.storage.openProject(editor.folder / "gallery/Gallery.ridova"));
    // Joining the prompts puts their words into the failure message, should there be some.
    EXPECT_EQ(editor.prompts.texts().join('\n').toStdString(), "");
    EXPECT_TRUE(editor.storage.getLostScenes(editor.layout().getName()).empty());
}

} // namespace
} // namespace tessarine::level
