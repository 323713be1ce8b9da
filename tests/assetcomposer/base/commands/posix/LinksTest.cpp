#include "tests/support/assets/AssetProject.h"

namespace tessarine::assets {
namespace {

struct Links : testing::Test, test::AssetProject {};

TEST_F(Links, AStrangersFolderBringsNoPictureFromElsewhere) {
    picture("../private/passport.png");
    picture("../private/me.png");
    picture("gift/own.png");
    QFile::link("../../private", folder / "art/gift/pictures");
    QFile::link("../../private/me.png", folder / "art/gift/logo.png");
    QFile::link("own.png", folder / "art/gift/same.png");
    adder.addImagesFromFolder(base(), folder / "art/gift");
    EXPECT_THAT(baseFiles(), testing::ElementsAre("gift/own.png", "gift/same.png"));
    EXPECT_TRUE(prompts.said("not followed: 2"));

    EXPECT_EQ(adder
                  .importTilesConfig(base(), artFile("gift/map.json",
                                                     R"({"tilesets": [{"image": "logo.png"}, {"image": "own.png"}]})"))
                  ->resIds()
                  .section(',', 0, 0),
              "-1");
}

} // namespace
} // namespace tessarine::assets
