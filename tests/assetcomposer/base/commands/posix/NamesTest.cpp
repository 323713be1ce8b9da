#include "tests/support/assets/AssetProject.h"

namespace tessarine::assets {
namespace {

struct Names : testing::Test, test::AssetProject {};

TEST_F(Names, ThatCannotBeStoredAsTheyAreAreRefusedAloud) {
    picture("all/bell\a.png");
    picture("all/good.png");
    std::filesystem::copy_file(toPath(folder / "art/all/good.png"), toPath(folder / "art/all") / "caf\xE9.png");
    adder.addImagesFromFolder(base(), folder / "art/all");
    EXPECT_THAT(baseFiles(), testing::ElementsAre("all/good.png"));
    for (const char* name : {"bell", "caf"})
        EXPECT_TRUE(prompts.said(name)) << name;
}

} // namespace
} // namespace tessarine::assets
