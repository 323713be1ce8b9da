/*
 * Exercises symbolic links and parent-relative paths in an asset project: which pictures may be
 * brought in through them, and which files must survive when resources or folders are removed.
 * Each test lays out pictures and links on disk, then drives the importer or the project and
 * checks both the disk and the prompt text. Tests that write main.vova by hand must do so before
 * opening the project, and prompt answers are set before the action that asks for them.
 */
#include "assetcomposer/base/commands/TreeCommands.h"
#include "tests/support/assets/AssetProject.h"

namespace tessarine::assets {
namespace {

struct Links : testing::Test, test::AssetProject {};

TEST_F(Links, AStrangersFolderBringsNoPictureFromElsewhere) {
    picture("../private/passport.png");
    picture("../private/me.png");
    picture("gift/own.png");
    // A relative link target resolves from the directory holding the link, so from art/gift the
    // two steps up lead to private beside art.
    QFile::link("../../private", folder / "art/gift/pictures");
    QFile::link("../../private/me.png", folder / "art/gift/logo.png");
    // This link stays inside the imported folder, so it is taken in like an ordinary picture.
    QFile::link("own.png", folder / "art/gift/same.png");
    adder.addImagesFromFolder(base(), folder / "art/gift");
    EXPECT_THAT(baseFiles(), testing::ElementsAre("gift/own.png", "gift/same.png"));
    // The count is per link, not per picture behind it: the pictures directory and logo.png make
    // 2, though the directory holds two files.
    EXPECT_TRUE(prompts.said("not followed: 2"));

    // Tiles follow the same rule as folders. The first id belongs to logo.png, and -1 shows that
    // it got no resource.
    EXPECT_EQ(adder
                  .importTilesConfig(base(), artFile("gift/map.json",
                                                     R"({"tilesets": [{"image": "logo.png"}, {"image": "own.png"}]})"))
                  ->resIds()
                  .section(',', 0, 0),
              "-1");
}

TEST_F(Links, APictureWhoseNameLeadsOutOfItsFolderIsNotRead) {
    picture("../private/me.png");
    // From project/main/ui, three steps up reach the folder holding private, where me.png was just
    // written; the expected false therefore can't be put down to an absent picture.
    folder.write("project/main/main.vova", R"(<resources><images>
        <img id="1" nm="a" dir="ui/" src="../../../private/me.png"/></images></resources>)");
    project = std::make_unique<TProject>(context);
    ASSERT_TRUE(project->open(folder / "project", TProject::kFileName, false));
    EXPECT_FALSE(find<TImageResource>("a")->fileExists());
}

TEST_F(Links, AFileWithTwoNamesStaysWhileOneOfThemIsListed) {
    for (const char* name : {"a.png", "b.png"})
        picture(QString("../project/main/art/") + name);
    // Four resources now share two files: ui/a.png is art/a.png through a linked directory, and
    // b.png is art/b.png through a linked file.
    QFile::link("art", folder / "project/main/ui");
    QFile::link("art/b.png", folder / "project/main/b.png");
    folder.write("project/main/main.vova", R"(<resources max_int_id="4"><images>
        <img id="1" nm="a" dir="art/" src="a.png"/><img id="2" nm="a" dir="ui/" src="a.png"/>
        <img id="3" nm="b" dir="art/" src="b.png"/><img id="4" nm="b" src="b.png"/></images></resources>)");
    project = std::make_unique<TProject>(context);
    ASSERT_TRUE(project->open(folder / "project", TProject::kFileName, false));
    // Ids 2 and 4 remain, so each file is still listed under its other name and must outlast the
    // removal of its art/ path.
    deleteResourcesById(*project, {1, 3});
    EXPECT_TRUE(base().removeNotAddedResources({"art/a.png", "art/b.png"}));
    EXPECT_TRUE(folder.exists("project/main/ui/a.png") && folder.exists("project/main/b.png"));
    EXPECT_TRUE(folder.exists("project/main/art/a.png") && folder.exists("project/main/art/b.png"));
}

TEST_F(Links, AFolderIsCountedWithTheLinksThatGoWithIt) {
    TResourcesDir* art = base().addFolder("art");
    art->addImage(picture("b.png"));
    QFile::link(picture("../shared/a.png"), folder / "project/main/art/a.png");
    prompts.answers = {Answer::Yes};
    EXPECT_TRUE(deleteItems({art}));
    // Only b.png was added as a resource; the unlisted link a.png makes the second item. Its
    // target in shared must remain.
    EXPECT_TRUE(prompts.said("for good: 2"));
    EXPECT_TRUE(folder.exists("shared/a.png"));
}

TEST_F(Links, ArtBehindALinkIsSharedAndStaysWhateverBecomesOfItsResources) {
    for (const char* name : {"shared/a.png", "shared/b.png", "shared/icons/c.png", "shared/icons/d.png"})
        picture(QString("../project/") + name);
    QFile::link("../shared", folder / "project/main/ui");
    folder.write("project/main/main.vova", R"(<resources><images>
        <img id="1" nm="a" dir="ui/" src="a.png"/><img id="2" nm="b" dir="ui/" src="b.png"/>
        <img id="3" nm="c" dir="ui/icons/" src="c.png"/><img id="4" nm="d" dir="ui/icons/" src="d.png"/>
        </images></resources>)");
    project = std::make_unique<TProject>(context);
    ASSERT_TRUE(project->open(folder / "project", TProject::kFileName, false));
    // Created after the project is opened, so e.jpg is on disk but not among the resources when
    // e.png is added to the same linked folder.
    picture("../project/shared/e.jpg");
    prompts.answers = {Answer::Yes};
    EXPECT_TRUE(adder.addImages(*find<TResourcesDir>("ui"), {picture("e.png")}));

    prompts.answers.assign(8, Answer::Yes);
    EXPECT_TRUE(moveItems({find<TImageResource>("a")}, *base().addFolder("own")));
    EXPECT_TRUE(deleteItems({find<TImageResource>("b")}));
    // Nothing counts as lost, because b.png lives behind the link and stays in shared.
    EXPECT_TRUE(prompts.said("for good: 0"));
    EXPECT_TRUE(find<TResourcesDir>("icons")->setName("signs"));
    EXPECT_TRUE(find<TResourcesDir>("ui")->setName("menu"));
    EXPECT_TRUE(project->saveBases());
    // Both pictures must be reachable at their new places, while the final loop still expects them
    // under their old names in shared.
    EXPECT_TRUE(folder.exists("project/main/own/a.png") && folder.exists("project/main/menu/signs/c.png"));
    EXPECT_TRUE(deleteItems({find<TResourcesDir>("menu")}));
    EXPECT_FALSE(folder.exists("project/main/menu"));
    for (const char* name :
         {"shared/a.png", "shared/b.png", "shared/e.jpg", "shared/icons/c.png", "shared/icons/d.png"})
        EXPECT_TRUE(folder.exists(QString("project/") + name)) << name;
}

} // namespace
} // namespace tessarine::assets
