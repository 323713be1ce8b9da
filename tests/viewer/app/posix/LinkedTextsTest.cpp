/*
 * Loads a project whose texts path leads through a symbolic link to a file outside the game's
 * folder, and expects the link to be found but the file behind it to stay unread.
 */
#include "common/files/Files.h"
#include "common/files/Paths.h"
#include "tests/support/files/TemporaryFolder.h"
#include "viewer/app/loading/ProjectFile.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

TEST(ProjectFile, LeadsToNoPrivateFileThroughTextsBesideTheGame) {
    const test::TemporaryFolder folder;
    folder.write("private", "mine");
    std::filesystem::create_directory(folder / "words");
    std::filesystem::create_symlink("../private", folder / "words/game.xml");
    // Their path may end in the beginning of the file's name.
    const auto file = folder.write("game/project.ridova", R"(<project><settings><resource path="" base_name="a"/>
        <string_resource path="../words/ga" base_name="me"/></settings>
        <layouts><layout file="a" nm="b"/></layouts></project>)");
    std::vector<std::string> errors;
    const Result<ProjectFile> project = ProjectFile::load(pathToUtf8(file), errors);
    ASSERT_TRUE(project) << project.reason();
    // The path really does reach the linked file, so the failed read below cannot be put down to a
    // missing one.
    ASSERT_TRUE(std::filesystem::equivalent(project->textsFile, folder / "private"));
    EXPECT_FALSE(readFile(project->textsFile));
}

} // namespace
} // namespace tessarine::viewer
