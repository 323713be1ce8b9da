/*
 * Checks that adding pictures to an asset base refuses names it cannot store and says so, and
 * rewrites names that Windows cannot have.
 */
#include "tests/support/assets/AssetProject.h"

namespace tessarine::assets {
namespace {

struct Names : testing::Test, test::AssetProject {};

TEST_F(Names, ThatCannotBeStoredAsTheyAreAreRefusedAloud) {
    picture("all/bell\a.png");
    picture("all/good.png");
    // A lone byte E9 is not valid UTF-8, so this name is built from bytes.
    std::filesystem::copy_file(toPath(folder / "art/all/good.png"), toPath(folder / "art/all") / "caf\xE9.png");
    adder.addImagesFromFolder(base(), folder / "art/all");
    EXPECT_THAT(baseFiles(), testing::ElementsAre("all/good.png"));
    ASSERT_THAT(prompts.shown, testing::SizeIs(1));
    for (const char* name : {"bell", "caf"})
        EXPECT_TRUE(prompts.shown.front().informativeText.contains(name)) << name;
}

TEST_F(Names, OfFoldersComeInAFormThatWindowsCanHave) {
    const QString frame = picture("run: left/1.png");
    adder.addImagesFromFolder(base(), folder / "art/run: left");
    // The colon must turn into an underscore here too, where the frame comes in through an
    // animation.
    adder.addAnimation(*base().addFolder("hero"), {frame});
    EXPECT_THAT(baseFiles(), testing::ElementsAre("hero/run_ left/1.png", "run_ left/1.png"));
}

} // namespace
} // namespace tessarine::assets
