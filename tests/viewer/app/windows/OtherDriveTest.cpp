/*
 * Checks where a project's bases are looked for when they don't lie beside it: a path with a drive
 * letter is used as it is, while a share on another computer makes the load fail with a reason.
 */
#include "common/files/Paths.h"
#include "tests/support/files/TemporaryFolder.h"
#include "viewer/app/loading/ProjectFile.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

TEST(ProjectFile, FindsTheBasesOnAnotherDrive) {
    const test::TemporaryFolder folder;
    // One path lacks its closing slash and the other has backslashes; both come out with forward
    // slashes and a single separator before what follows.
    const auto file = folder.write("game/project.ridova", R"(<project><settings><resource path="Q:/art" base_name="a"/>
        <string_resource path="Q:\words\" base_name="game"/></settings>
        <layouts><layout file="a" nm="b"/></layouts></project>)");
    std::vector<std::string> errors;
    const Result<ProjectFile> project = ProjectFile::load(pathToUtf8(file), errors);
    ASSERT_TRUE(project) << project.reason();
    EXPECT_EQ(project->imagesDir, "Q:/art/");
    EXPECT_EQ(project->textsFile, "Q:/words/game.xml");
}

TEST(ProjectFile, NamesAShareThatTheUserHasNotConnected) {
    const test::TemporaryFolder folder;
    const auto file = folder.write("game/project.ridova", R"(<project><settings>
        <resource path="//server/art" base_name="a"/></settings><layouts><layout file="a" nm="b"/></layouts></project>)");
    std::vector<std::string> errors;
    EXPECT_THAT(ProjectFile::load(pathToUtf8(file), errors).reason(),
                testing::StartsWith("Cannot open //server/art: it lies on another computer"));
}

} // namespace
} // namespace tessarine::viewer
