/*
 * Checks that a project whose resource or text base lies on a network share is refused when saved
 * to a new place, and that such a text file is refused when chosen, both with advice about a drive
 * letter.
 */
#include "tests/support/project/TestEditor.h"

namespace tessarine::level {
namespace {

TEST(ProjectInANetworkFolder, IsNotSavedWhereItCouldNotReadItsBases) {
    test::TestEditor editor(test::TestEditor::Types::Sample);
    editor.createProject();
    ProjectResources& resources = editor.storage.resources();
    for (ResourceLocation* location : {&resources.resourceLocation, &resources.textLocation}) {
        const ResourceLocation former = std::exchange(*location, {"//server/share/game", "base"});
        // Otherwise the message of the first round would satisfy the check of the second.
        editor.prompts.shown.clear();
        EXPECT_FALSE(editor.storage.saveProject(editor.folder / "Copy/Game.ridova", SaveMode::OneFile));
        EXPECT_TRUE(editor.prompts.said("give one of its folders a drive letter"));
        EXPECT_FALSE(editor.folder.exists("Copy"));
        // Where it is, work can be saved though the drive letter has gone meanwhile.
        EXPECT_TRUE(editor.storage.saveProject());
        *location = former;
    }
    // With both locations restored the same save succeeds, so the share path alone caused the
    // refusals.
    EXPECT_TRUE(editor.storage.saveProject(editor.folder / "Copy/Game.ridova", SaveMode::OneFile));
}

TEST(TextsInANetworkFolder, AreNotChosenForAProjectThatCouldNotReadThem) {
    test::RecordingPrompts prompts;
    EXPECT_FALSE(ProjectResources().setTextBaseFile("//server/share/text.xml", "C:/game", prompts));
    EXPECT_TRUE(prompts.said("give one of its folders a drive letter"));
}

} // namespace
} // namespace tessarine::level
