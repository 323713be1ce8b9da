/*
 * Tests the commands that change or examine the resource tree: drags, moves, conversions,
 * deletions, clean-ups, mask and picture checks, searches and the analyser. Each test builds a
 * small project through AssetProject, runs commands and compares the records in memory, the stored
 * base, the files on disk and the prompts shown. Answers to questions must be set before the
 * command that asks. The deletion tests rely on a question without an answer counting as a
 * refusal.
 */
#include "assetcomposer/base/commands/TreeCommands.h"
#include "assetcomposer/base/commands/AnalyserReport.h"
#include "assetcomposer/base/commands/ItemFinder.h"
#include "assetcomposer/base/commands/ResourceChecks.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/drag/DragPayload.h"
#include "tests/support/assets/AssetProject.h"
#include "tests/support/files/FullDisk.h"

namespace tessarine::assets {
namespace {

using test::attributesOf;
using testing::ElementsAre;
using testing::IsEmpty;

struct Commands : testing::Test, test::AssetProject {};

TEST_F(Commands, ADragCarriesEveryResourceAndCountsAsAUse) {
    TResourcesDir* ui = base().addFolder("ui");
    const TImageResource* image = ui->addImage(picture("a.png"));
    // The drag must carry this number for the font. The image beside it is carried with its
    // resource id, 1.
    ui->addFont(artFile("f.ttf"))->setFontId(7);
    const std::optional<ResourceDrag> drag = readResourceDrag(dragMimeData(beginDrag(*project, {ui})).get());
    EXPECT_EQ(drag, (ResourceDrag{
                        folder / "project",
                        {{"main", "ui/", "a", 1, DraggedType::Image}, {"main", "ui/", "f", 7, DraggedType::Font}}}));
    EXPECT_EQ(image->node().attribute("use"), "1");
    // Takes back the use that beginDrag counted.
    revokeDrag({ui});
    EXPECT_EQ(image->use(), 0);
}

TEST_F(Commands, AMoveTakesTheFilesAlongAndAConversionKeepsThem) {
    TResourcesDir* icons = base().addFolder("Icons");
    TResourcesDir* sub = base().addFolder("Sub");
    TImageResource* image = sub->addImage(picture("a.png"));
    image->setHasMask(true);
    TMPResource* effect = base().addMagicParticles(artFile("fire.ptc"), QString());
    // The image lies in the folder that is moved as well, so it travels with it and stays inside:
    // its directory becomes icons/sub/ and not icons/.
    EXPECT_EQ(moveItems({sub, image, base().addContainer("box"), effect}, *icons), effect);

    TResourcesContainer* container = convertDirToContainer(*icons);
    // Wine changes no capitals in the name of a folder.
    EXPECT_THAT(baseFiles().join(' ').toLower().split(' '),
                testing::UnorderedElementsAre("icons/fire.ptc", "icons/sub/a.msk", "icons/sub/a.png"));
    EXPECT_TRUE(image->fileExists());
    EXPECT_EQ(image->node().attribute("dir"), "icons/sub/");
    // The converted folder and the box that was moved into it. The conversion back leaves the box
    // alone.
    EXPECT_EQ(storedBase()->child("containers")->children().size(), 2);
    const TResourcesDir* plain = convertContainerToDir(*container);
    EXPECT_EQ(effect->parent(), plain);
    EXPECT_EQ(storedBase()->child("containers")->children().size(), 1);
}

TEST_F(Commands, WhatLeavesADynamicContainerIsPackedAgain) {
    TResourcesContainer* box = base().addContainer("box");
    TImageResource* image = box->addImage(picture("a.png"));
    TAnimationResource* animation = box->addAnimation("walk", {picture("1.png")});
    box->setDynamic(true);
    base().save();
    moveItems({image}, *base().addFolder("plain"));
    // The image has left the container, while the animation still lies in it and keeps the mark on
    // its frames.
    EXPECT_FALSE(image->node().hasAttribute("dynCont"));
    EXPECT_TRUE(animation->node().child("img")->hasAttribute("dynCont"));
    convertContainerToDir(*box);
    // The conversion has to clear the marks of the container and of its contents. The leading
    // space limits the search to the start of a word.
    EXPECT_FALSE(folder.read("project/main/main.vova").contains(" dyn"));
}

TEST_F(Commands, ARefusedMoveMovesNothing) {
    TResourcesDir* outer = base().addFolder("Outer");
    TResourcesDir* inner = outer->addFolder("inner");
    TResourcesDir* target = base().addFolder("target");
    TImageResource* free = outer->addImage(picture("free.png"));
    TImageResource* twin = outer->addImage(picture("a.png"));
    target->addImage(picture("a.png"));
    target->addFolder("outer");
    TRootBase* otherBase = project->addBase("other");
    const std::vector<std::string> before = folder.files();

    // The first image would fit, but the second meets an image of its name. Neither may move.
    EXPECT_EQ(moveItems({free, twin}, *target), nullptr);
    // A folder cannot go into one that lies inside it.
    EXPECT_EQ(moveItems({outer}, *inner), nullptr);
    EXPECT_EQ(moveItems({free}, *otherBase), nullptr);
    EXPECT_EQ(prompts.shown.front().informativeText, "a");
    EXPECT_TRUE(prompts.said("\"other\" cannot take these"));
    // The target has a folder "outer", which clashes although its capitals differ.
    EXPECT_EQ(moveItems({outer}, *target), nullptr);
    EXPECT_EQ(folder.files(), before);

    // The second file meets one that no resource uses, so the first comes back.
    folder.write("project/main/box/Outer/free.png", "stray");
    EXPECT_EQ(moveItems({outer}, *base().addFolder("box")), nullptr);
    EXPECT_TRUE(prompts.said("File not moved!"));
    EXPECT_TRUE(twin->fileExists());
}

TEST_F(Commands, NothingLeavesTheDiskUnaskedAndTheQuestionNamesWhatTheGameUses) {
    TResourcesDir* ui = base().addFolder("ui");
    TImageResource* used = ui->addImage(picture("a.png"));
    const TImageResource* unused = base().addImage(picture("b.png"));
    TAnimationResource* walk = base().addAnimation("walk", {picture("1.png"), picture("2.png")});
    folder.write("project/main/ui/stray.txt", "x");
    const QStringList files = baseFiles();
    // Condenses the last question to the number of files, which ends its first line, and the last
    // name listed.
    const auto question = [&] {
        const Prompt& asked = prompts.shown.back();
        return asked.text.section('\n', 0, 0).section(' ', -1) + ' ' + asked.informativeText.section('\n', -1);
    };

    EXPECT_FALSE(deleteItems({used, ui}));
    // The image was given by itself and through its folder but is counted once. The other file is
    // the stray one, which goes with the folder.
    EXPECT_EQ(question(), "2 ui");
    // The stored counts know nothing of art that was chosen a moment ago.
    EXPECT_FALSE(deleteItems({ui}, {{used->id()}}));
    EXPECT_EQ(question(), "2 ui/a");
    used->setUse(1);
    EXPECT_FALSE(deleteItems({ui}));
    EXPECT_EQ(question(), "2 ui/a");
    EXPECT_FALSE(deleteFrames(*walk, {0}, {{unused->id()}}));
    EXPECT_EQ(question(), "1 1.png");
    EXPECT_EQ(baseFiles(), files);

    // One answer for each of the three deletions that follow.
    prompts.answers = {Answer::Yes, Answer::Yes, Answer::Yes};
    EXPECT_TRUE(deleteItems({walk}));
    EXPECT_TRUE(deleteItems({used, ui}));
    EXPECT_THAT(baseFiles(), ElementsAre("b.png"));
    EXPECT_EQ(storedBase()->child("images")->children().size(), 1);

    EXPECT_TRUE(deleteItems({&base()}));
    EXPECT_EQ(question(), "2 main") << "the picture and the base's own file";
    EXPECT_FALSE(folder.exists("project/main"));
    EXPECT_FALSE(folder.read("project/project.resproj").contains("main"));
}

TEST_F(Commands, WhatLacksItsFileGoesUnaskedOnlyWhenItIsKnownToBeUnused) {
    TImageResource* image = base().addImage(picture("a.png"));
    ASSERT_TRUE(QFile::remove(folder / "project/main/a.png"));
    // Without a list of what is used, the user is asked even though no file would go.
    EXPECT_FALSE(deleteItems({image}));
    EXPECT_TRUE(prompts.said("for good: 0"));
    // An empty list states that nothing uses it, so no question is needed.
    EXPECT_TRUE(deleteItems({image}, {}));
}

TEST_F(Commands, AFolderSparesTheAnimationOrFileOfItsName) {
    base().addAnimation("walk", {picture("1.png")});
    // This folder shares its place on disk with the animation of that name.
    TResourcesDir& twin = base().getFolderByPath("walk");
    twin.addImage(picture("a.png"));
    TResourcesDir* renamed = base().addFolder("b.png");
    TResourcesDir* deleted = base().addFolder("c.png");
    // The folders already bear the names that these two files get.
    adder.addImages(base(), {picture("b.png"), picture("c.png")});
    // Renaming the directory would take the animation's frames along, so it is refused.
    EXPECT_FALSE(twin.setName("run"));
    // Here the name belongs to an image's file, and only the record of the folder may change.
    EXPECT_TRUE(renamed->setName("other"));
    prompts.answers = {Answer::Yes};
    deleteItems({&twin, deleted});
    // The deleted folder's own image has gone, but the frame beside it and the file c.png are
    // still there.
    EXPECT_THAT(baseFiles(), ElementsAre("b.png", "c.png", "walk/1.png"));
}

TEST_F(Commands, AFolderOfImagesBecomesAnAnimation) {
    TResourcesDir* walk = base().addFolder("walk");
    walk->addImage(picture("b.png"))->setHasMask(true);
    walk->addImage(picture("a.png", {4, 4}), {.border = 2});
    prompts.answers = {Answer::No, Answer::No, Answer::Yes};
    EXPECT_FALSE(convertDirToAnimation(*walk)) << "nobody knows whether a scene shows the images";
    // The list names one of the images as used, so the question comes again and is answered with
    // No.
    EXPECT_FALSE(convertDirToAnimation(*walk, {{walk->all<TImageResource>().front()->id()}}));
    const TAnimationResource* animation = convertDirToAnimation(*walk);
    // The frames are in the order of their names, although b.png was added first. Its mask is not
    // taken over.
    EXPECT_THAT(animation->ownedFiles(), ElementsAre("walk/a.png", "walk/b.png"));
    EXPECT_TRUE(animation->fileExists());
    // The border of the image does not count as part of the picture.
    EXPECT_EQ(animation->frame(0)->cw, 4);
    EXPECT_EQ(base().childCount(), 1);
    EXPECT_THAT(storedBase()->child("images")->children(), IsEmpty());
}

TEST_F(Commands, AnAnimationOfCroppedImagesStandsStillAndCounts) {
    TResourcesDir* walk = base().addFolder("walk");
    walk->addImage(picture("9.png", {20, 20}, {4, 6, 10, 10}));
    const QString second = walk->addImage(picture("10.png", {20, 20}, {8, 6, 4, 10}))->filePath();
    // One lies on its canvas again.
    ASSERT_TRUE(copyFile(folder / "art/10.png", second, IfExists::Replace));
    // Makes the record of the second image follow the file that was just copied, before the
    // conversion reads it.
    noteRepaintedPictures(*project, QDateTime::fromSecsSinceEpoch(1));
    const TAnimationResource* animation = convertDirToAnimation(*walk, {});
    EXPECT_THAT(prompts.shown, IsEmpty()) << "all fit";
    // The middle of the first picture on the canvas: 4 + 5 and 6 + 5. The second starts at (8, 6),
    // so the same point is (1, 5) in it.
    EXPECT_EQ(animation->commonPivot(), QPoint(9, 11));
    EXPECT_EQ(animation->sourceSize(), QSize(20, 20));
    // The second frame is 10.png, since names are sorted by their number and not letter by letter.
    EXPECT_EQ(test::attributesOf(*animation->node().children()[1], "cx cy px py"), "cx=8 cy=6 px=1 py=5");
}

TEST_F(Commands, TheCleanUpKeepsEveryFileOfAResource) {
    base().addImage(picture("a.1.png"))->setHasMask(true);
    base().addMagicParticles(artFile("fire.ptc"), picture("spark.png"));
    base().add3DModel(objModel("m.obj"));
    base().addAnimation("walk", {picture("1.png")});
    folder.write("project/main/.svn/entries", "history");
    folder.write("project/main/main.vova.bak", "yesterday");
    folder.write("project/main/1.png.replaced", "of a save that was cut short");
    // Taken before the two strays are written, so the comparison below shows that exactly those
    // went.
    const QStringList owned = baseFiles();
    folder.write("project/main/old/.hidden", "x");
    // It lies in an animation's folder, but no frame uses it.
    folder.write("project/main/walk/2.png", "x");
    prompts.answers = {Answer::Ok};
    removeNotAddedResources(*project);
    EXPECT_EQ(baseFiles(), owned);
    // The folder goes too once its last file was removed.
    EXPECT_FALSE(folder.exists("project/main/old"));
    EXPECT_TRUE(folder.exists("project/main/main.vova.bak"));
    EXPECT_TRUE(prompts.said("Resources removed!"));
    EXPECT_TRUE(prompts.shown.front().informativeText.endsWith("old/.hidden\nwalk/2.png"));
    folder.write("project/main/new.png", "while the user was being asked");
    // Removes what the list names and nothing else, so a file that came later survives. That the
    // listed one has already gone is no failure.
    EXPECT_TRUE(base().removeNotAddedResources({"walk/2.png"}));
    EXPECT_TRUE(folder.exists("project/main/new.png"));
    ASSERT_TRUE(removeFile(folder / "project/main/new.png"));
    removeNotAddedResources(*project);
    EXPECT_TRUE(prompts.said("nothing to remove"));
}

TEST_F(Commands, LevelComposersAnswersDecideWhatStays) {
    for (const char* name : {"a.png", "b.png", "c.png"})
        base().addImage(picture(name))->setUse(name[0] == 'a' ? 0 : 5);
    // The ids are 1 to 3 in the order of adding. A listed resource without uses gets 1, a listed
    // one keeps its count of 5, and one that is not listed drops to 0.
    applyResourceUsage(*project, {1, 2}, false);
    std::vector<int> uses;
    std::ranges::transform(base().all<TBaseResource>(), std::back_inserter(uses), &TBaseResource::use);
    EXPECT_THAT(uses, ElementsAre(1, 5, 0));
    base().setValidExport(true);
    applyResourceUsage(*project, {1, 2}, false);
    // The counts were the same the second time, so the export stays valid.
    EXPECT_TRUE(base().validExport());
    // With true, what is unused is offered for deletion. No answer is set yet, so all files stay.
    applyResourceUsage(*project, {1, 2}, true);
    EXPECT_TRUE(prompts.said("for good: 1"));
    EXPECT_EQ(prompts.shown.back().informativeText, "c");
    EXPECT_THAT(baseFiles(), ElementsAre("a.png", "b.png", "c.png"));
    prompts.answers = {Answer::Yes};
    applyResourceUsage(*project, {1, 2}, true);
    // The list holds an id twice and one that does not exist. Neither may disturb the deletion of
    // the first image.
    deleteResourcesById(*project, {1, 1, 40});
    EXPECT_THAT(baseFiles(), ElementsAre("b.png"));
}

TEST_F(Commands, ADeletedFileGoesWithALaterSaveUnlessAPersonHasPutAnotherInItsPlace) {
    for (const char* name : {"a.png", "b.png", "c.png", "d.png"})
        base().addImage(picture(name));
    {
        const test::FullDisk disk;
        // The base cannot be stored, so its last version still names these files and they must
        // stay for now.
        deleteResourcesById(*project, {1, 2});
        // So soon after a failure, no save is tried.
        deleteResourcesById(*project, {3});
    }
    // Two of the files awaiting deletion are replaced with other contents.
    for (const char* name : {"a.png", "c.png"})
        folder.write(QString("project/main/") + name, "by hand");
    // The disk has room again, so this save succeeds and the pending deletions follow it. Only
    // b.png is still the file that was meant.
    base().save();
    EXPECT_THAT(baseFiles(), ElementsAre("a.png", "c.png", "d.png"));

    // Rights would not keep an administrator from deleting it.
    ASSERT_TRUE(removeFile(folder / "project/main/d.png"));
    // A folder that is not empty takes the file's place, so the attempt to delete a file there
    // fails.
    folder.write("project/main/d.png/in the way", "");
    deleteResourcesById(*project, {4});
    EXPECT_TRUE(prompts.said("could not be deleted:\n" + folder / "project/main/d.png"));
}

TEST_F(Commands, WhatGetsItsPlaceBackBeforeTheBaseIsSavedKeepsAllFiles) {
    TResourcesDir* ui = base().addFolder("ui");
    TResourcesDir* menu = base().addFolder("menu");
    TImageResource* image = ui->addImage(picture("a.png"));
    TAnimationResource* walk = ui->addAnimation("walk", {picture("1.png")});
    folder.write("project/main/ui/notes.txt", "mine");
    base().save();
    {
        const test::FullDisk disk;
        // Each rename leaves files behind that a later save is to delete. On the way back the same
        // paths are in use again and must be struck from that list.
        EXPECT_TRUE(ui->setName("bar") && ui->setName("ui"));
        // The same with a move there and back, for an image and for an animation with its folder.
        EXPECT_TRUE(moveItems({image, walk}, *menu) && moveItems({image, walk}, *ui));
    }
    EXPECT_TRUE(base().save());
    // The notes belong to no resource, but they travel with the folder and must return too.
    EXPECT_THAT(baseFiles(), ElementsAre("ui/a.png", "ui/notes.txt", "ui/walk/1.png"));
}

TEST_F(Commands, OtherProgramsIdsMeanTheGamesBaseOnly) {
    base().addImage(picture("a.png"));
    TRootBase* game = project->addBase("game");
    game->addImage(picture("b.png"));
    game->addImage(picture("c.png"));
    project->setGameBaseName("game");
    // Both bases have a resource with the id 1. The one in the game's base goes, and a.png stays.
    deleteResourcesById(*project, {1});
    prompts.answers = {Answer::Yes};
    // Nothing is listed as used, which empties the game's base and leaves the other one alone.
    applyResourceUsage(*project, {}, true);
    EXPECT_THAT(baseFiles(), ElementsAre("a.png"));
    EXPECT_EQ(game->childCount(), 0);
}

TEST_F(Commands, AnEditInOneBaseLeavesTheOthersToTheirAuthors) {
    base().addImage(picture("a.png"));
    project->addBase("second");
    project->saveBases();
    const QByteArray theirs = "<resources max_int_id=\"9\"/>";
    // Another author has stored this base since it was loaded. Saving it from memory would
    // overwrite that work.
    folder.write("project/second/second.vova", theirs);
    prompts.answers = {Answer::Yes};
    EXPECT_TRUE(deleteItems({find<TImageResource>("a")}));
    EXPECT_THAT(storedBase()->child("images")->children(), IsEmpty());
    EXPECT_EQ(prompts.shown.size(), 1U);
    // The deletion may store the base it concerns and no other.
    EXPECT_EQ(folder.read("project/second/second.vova"), theirs);
}

TEST_F(Commands, WhatTheGameNeedsWithoutNamingItIsNotUnused) {
    ensureSystemImage(*project, picture("systemImg.png"));
    TConfigResource* used = base().addConfig(artFile("used.json"));
    // The list also holds -1, which must not keep the real id after it from being read.
    used->setResIds(QString("-1,%1").arg(base().addImage(picture("grass.png"))->id()));
    base().addConfig(artFile("old.json"))->setResIds(QString::number(base().addImage(picture("sand.png"))->id()));
    prompts.answers = {Answer::Yes};
    applyResourceUsage(*project, {used->id()}, true);
    // The grass stays because a used configuration lists it. The sand is listed by an unused one,
    // so both go. The system image stays although no id names it.
    EXPECT_THAT(baseFiles(), ElementsAre("System/systemImg.png", "grass.png", "used.json"));
}

TEST_F(Commands, TheStoredBaseNeverNamesAFileThatHasGone) {
    TResourcesDir* ui = base().addFolder("ui");
    TImageResource* image = ui->addImage(picture("a.png"));
    TImageResource* second = ui->addImage(picture("b.png"));
    TAnimationResource* walk = base().addAnimation("walk", {picture("1.png"), picture("2.png")});
    image->setHasMask(true);
    // The edits build on each other, so their order matters: each one finds the names and files
    // that those before it have left.
    const std::function<void()> edits[] = {
        [&] { renameItem(*ui, "menu"); },
        [&] { renameItem(*walk, "run"); },
        [&] {
            moveItems({image, second}, base());
        },
        [&] { image->setHasMask(false); },
        [&] { walk->replaceFrameFile(0, picture("3.png")); },
        [&] { walk->deleteFrames({1}); },
    };
    // Stores everything first, so that the count below holds the saves of the edits alone.
    base().save();
    int saves = 0;
    // Called with true when a save starts and with false when it ends, so the sum counts saves.
    context.sendSavingState = [&](bool saving) { saves += saving; };
    for (const auto& edit : edits) {
        edit();
        // One save for each edit. The exchange also resets the count for the next one.
        EXPECT_EQ(std::exchange(saves, 0), 1) << &edit - edits;
        const std::unique_ptr<XmlElement> stored = storedBase();
        for (const auto& list : stored->child("files")->children()) {
            for (const auto& file : list->children())
                EXPECT_THAT(baseFiles(), testing::Contains(QString(file->attribute("dir") + file->attribute("nm"))));
        }
    }
    // The name of an image is not part of a file's path, so nothing has to be stored at once.
    renameItem(*image, "only a value");
    EXPECT_EQ(saves, 0);
}

TEST_F(Commands, TheChecksFindMissingFilesAndMendMasks) {
    TImageResource* masked = base().addImage(picture("a.png", {10, 10}), {.border = 2});
    masked->setHasMask(true);
    folder.write("project/main/a.msk", "short");
    checkAndUpdateMasks(*project);
    // 100 pixels need 12.5 bytes, rounded up for the whole mask and not for each row. The border
    // does not count.
    EXPECT_EQ(folder.read("project/main/a.msk").size(), 13);
    EXPECT_EQ(folder.read("project/main/a.msk.bak"), "short");
    // The mask is right now, so a second run must change nothing.
    checkAndUpdateMasks(*project);
    EXPECT_THAT(prompts.texts(), ElementsAre("Img information and msk updated ", "No mask was updated."));

    const TSoundResource* sound = base().addSound(artFile("s.ogg"));
    QFile::remove(sound->filePath());
    QFile::remove(base().addFont(artFile("f.ttf"))->filePath());
    QFile::remove(base().addConfig(artFile("c.json"))->filePath());
    checkResourcesExist(*project);
    // One entry each for the sound, the font and the configuration.
    EXPECT_EQ(prompts.texts().back().count(" with id: "), 3);
    EXPECT_TRUE(sound->marked() && !masked->marked());
}

TEST_F(Commands, APictureThatWasRepaintedElsewhereGetsItsNewSize) {
    TImageResource* image = base().addImage(picture("a.png", {10, 10}), {.border = 2});
    TAnimationResource* walk = base().addAnimation("walk", {picture("1.png", {10, 10}), picture("2.png", {10, 10})});
    adder.add3DModels(base(), {objModel("wall.obj", {}, {16, 16})});
    const TFrame& texture = *find<T3DModelResource>("wall")->previewFrame();
    const QString larger = picture("larger.png", {24, 44});
    // All files are replaced before the one call below, so that both frames of the animation have
    // changed when it looks at them.
    for (const QString& file :
         {image->filePath(), walk->frame(0)->filePath(), walk->frame(1)->filePath(), texture.filePath()})
        ASSERT_TRUE(copyFile(larger, file, IfExists::Replace));
    noteRepaintedPictures(*project, QDateTime::fromSecsSinceEpoch(1));
    project->saveBases();

    const std::unique_ptr<XmlElement> stored = storedBase();
    // The file is 24x44 with a border of 2 on each side, which leaves 20x40, and the pivot stays
    // in the middle.
    EXPECT_EQ(attributesOf(*stored->child("images")->child("img"), "cw ch px py"), "cw=20 ch=40 px=10 py=20");
    const XmlElement& animation = *stored->child("animations")->child("animation");
    const int border = walk->frame(0)->bs;
    EXPECT_EQ(animation.children().back()->intAttribute("cw"), 24 - 2 * border);
    EXPECT_EQ(animation.children().back()->intAttribute("px"), (24 - 2 * border) / 2);
    EXPECT_EQ(walk->pivot().y(), (44 - 2 * border) / 2);
    // The texture has no border, so all of the file counts.
    EXPECT_EQ(QSize(texture.cw, texture.ch), QSize(24, 44));
}

TEST_F(Commands, ArtThatIsSavedOnItsFirstCanvasAgainStaysInItsPlace) {
    const QSize canvas(40, 30);
    const QRect former(20, 10, 8, 6);
    const QRect repainted(17, 9, 12, 10);
    // Every call saves a new picture on the first canvas and puts it in the place of the given
    // file.
    const auto repaint = [&](const QString& file, QRect opaque) {
        ASSERT_TRUE(copyFile(picture("new.png", canvas, opaque), file, IfExists::Replace));
    };
    TImageResource* tree = base().addImage(picture("tree.png", canvas, former), {.pivot = QPoint(3, 5), .border = 2});
    tree->setHasMask(true);
    TImageResource* sky = base().addImage(picture("sky.png", canvas), {.border = 2});
    TAnimationResource* walk =
        base().addAnimation("walk", {picture("1.png", canvas, former), picture("2.png", canvas, {0, 0, 9, 9})});
    const QPoint pivot = walk->pivot();
    repaint(sky->filePath(), {});
    // First with the project closed, then with it open.
    for (const QDateTime& since : {QDateTime(), QDateTime::fromSecsSinceEpoch(1)}) {
        repaint(tree->filePath(), repainted);
        repaint(walk->frame(1)->filePath(), repainted);
        noteRepaintedPictures(*project, since);
        // The pivot lies at (20 + 3, 10 + 5) on the canvas. The new drawing starts at (17, 9), so
        // the pivot is (6, 6) in it. The second round has to arrive at the same values.
        EXPECT_EQ(attributesOf(tree->node(), "cx cy cw ch tx ty px py"), "cx=17 cy=9 cw=12 ch=10 tx=17 ty=9 px=6 py=6");
        // The file filled its canvas and was saved without the border, so the picture starts at
        // its corner.
        EXPECT_EQ(attributesOf(sky->node(), "cx cy cw ch tx ty px py"), "cx=0 cy=0 cw=40 ch=30 tx=0 ty=0 px=20 py=15");
        // Only the 120 pixels shown have a bit in the mask, which makes 15 bytes.
        EXPECT_EQ(folder.read("project/main/tree.msk").size(), 12 * 10 / 8);
        EXPECT_EQ(walk->pivot(), pivot);
        EXPECT_EQ(walk->frame(1)->cx + walk->frame(1)->px, pivot.x());
        EXPECT_EQ(walk->frame(1)->tx, 17);
        recreateMasks(*project);
        EXPECT_TRUE(tree->hasValidMask());
    }
    EXPECT_EQ(folder.read("project/main/tree.png"), folder.read("art/new.png")) << "the artist's file stays";

    // Then cut out as before.
    ASSERT_TRUE(copyFile(picture("cut.png", {12, 10}), tree->filePath(), IfExists::Replace));
    // The new file is as large as the part that was shown. It starts at its own corner now, while
    // its place on the canvas stays.
    noteRepaintedPictures(*project, QDateTime::fromSecsSinceEpoch(1));
    EXPECT_EQ(attributesOf(tree->node(), "cx cy cw ch tx ty px py"), "cx=17 cy=9 cw=12 ch=10 tx=0 ty=0 px=6 py=6");
    picture("larger.png", {80, 60});

    // The first bytes of a PNG file already tell the size, 80x60 here, but the pixels are missing.
    // The record must not follow such a file.
    folder.write("project/main/tree.png", folder.read("art/larger.png").left(60));
    noteRepaintedPictures(*project, QDateTime::fromSecsSinceEpoch(1));
    EXPECT_EQ(attributesOf(tree->node(), "cw px"), "cw=12 px=6") << "it is still being written";
    repaint(tree->filePath(), repainted);

    EXPECT_TRUE(tree->setBorderSize(1));
    // Setting a border does cut the file: 12x10 and one pixel on each side.
    EXPECT_EQ(QImage(tree->filePath()).size(), QSize(14, 12));
    EXPECT_EQ(attributesOf(tree->node(), "cx cw tx px"), "cx=17 cw=12 tx=1 px=6");
}

TEST_F(Commands, APictureThatAPaintProgramSavedInAnotherFormatIsConverted) {
    const QString image = base().addImage(picture("a.png"), {.border = 0})->filePath();
    const QString frame = base().addAnimation("walk", {picture("1.png")})->frame(0)->filePath();
    for (const QDateTime& since : {QDateTime(), QDateTime::fromSecsSinceEpoch(1)}) {
        // The files keep their png names but hold another format.
        for (const QString& file : {image, frame})
            ASSERT_TRUE(QImage(4, 4, QImage::Format_RGB32).save(file, "bmp"));
        noteRepaintedPictures(*project, since);
        // Checks the signature in the file, since the name says nothing about what is inside.
        for (const QString& file : {image, frame})
            EXPECT_TRUE(readFile(file).valueOr({}).startsWith("\x89PNG")) << file;
    }
    // Without its end the file still looks like a PNG file but cannot be read in full.
    ASSERT_TRUE(writeFile(image, readFile(image).valueOr({}).chopped(20)));
    EXPECT_THAT(unreadablePictures(*project, QDateTime::fromSecsSinceEpoch(1)), ElementsAre(image));
}

TEST_F(Commands, AnEnlargedPictureWithMarginsOfItsOwnKeepsItsPivotWhereItWas) {
    TImageResource* pin = base().addImage(picture("pin.png", {40, 40}, {10, 10, 20, 20}), {.border = 0, .crop = false});
    ASSERT_TRUE(copyFile(picture("twice.png", {80, 80}, {20, 20, 40, 40}), pin->filePath(), IfExists::Replace));
    noteRepaintedPictures(*project, QDateTime::fromSecsSinceEpoch(1));
    // The margins belong to this picture, so it is taken as doubled with them. Cutting it to its
    // opaque part would give 40x40.
    EXPECT_EQ(attributesOf(pin->node(), "cx cy cw ch px py"), "cx=0 cy=0 cw=80 ch=80 px=40 py=40");
}

TEST_F(Commands, ArtThatWasCutOutKeepsItsPlaceWhateverComesBetween) {
    const QSize canvas(400, 300);
    const QRect tree(200, 100, 80, 60);
    struct Version {
        const char* what;
        QSize file;
        /// None for one that is wholly transparent.
        std::optional<QRect> opaque;
        /// Where the pivot is then, from the top left of the file.
        std::optional<QPoint> pivot;
    };
    // Each version replaces the one before, so an error made at one step shows at the next that
    // has a pivot. On the canvas it lies at (200 + 10, 100 + 4), and scaled versions multiply
    // that. The smoothly scaled one has soft edges 4 pixels wide, which must not move it.
    const Version versions[] = {
        {"scaled with its canvas", 2 * canvas, QRect(400, 200, 160, 120), QPoint(420, 208)},
        {"back", canvas, tree, QPoint(210, 104)},
        {"scaled down with its canvas", canvas / 2, QRect(100, 50, 40, 30), QPoint(105, 52)},
        {"back", canvas, tree, QPoint(210, 104)},
        {"cut out, and taller", {80, 70}, QRect(0, 0, 80, 70), {}},
        {"on its canvas", canvas, tree, QPoint(210, 104)},
        {"hidden", canvas, std::nullopt, {}},
        {"shown", canvas, tree, QPoint(210, 104)},
        {"scaled smoothly", 2 * canvas, QRect(396, 196, 168, 128), QPoint(420, 208)},
        {"back", canvas, tree, QPoint(210, 104)},
    };
    TImageResource* image = base().addImage(picture("tree.png", canvas, tree), {.pivot = QPoint(10, 4), .border = 0});
    int count = 0;
    for (const Version& version : versions) {
        const QString name = QString("v%1.png").arg(++count);
        if (version.opaque) {
            picture(name, version.file, *version.opaque);
        } else {
            // Filled with transparent pixels, as a new QImage has undefined contents.
            QImage empty(version.file, QImage::Format_ARGB32);
            empty.fill(Qt::transparent);
            ASSERT_TRUE(empty.save(folder / ("art/" + name)));
        }
        ASSERT_TRUE(copyFile(folder / ("art/" + name), image->filePath(), IfExists::Replace));
        noteRepaintedPictures(*project, QDateTime::fromSecsSinceEpoch(1));
        const TFrame& frame = image->frame();
        if (version.pivot) {
            // Adding the two gives the pivot's place in the file, which can be compared however
            // much of the file is shown.
            EXPECT_EQ(QPoint(frame.tx + frame.px, frame.ty + frame.py), *version.pivot) << version.what << ' ' << count;
        }
    }

    // The program finds art that was saved without it when it opens the project.
    const QDateTime later = QDateTime::currentDateTime().addSecs(60);
    ASSERT_TRUE(copyFile(picture("moved.png", canvas, {10, 10, 80, 60}), image->filePath(), IfExists::Replace));
    QFile file(image->filePath());
    // The later time makes the file newer than the stored base, which the check after reopening
    // has to notice. The file must be open for this.
    ASSERT_TRUE(file.open(QIODevice::ReadWrite) && file.setFileTime(later, QFile::FileModificationTime));
    file.close();
    reopen();
    noteRepaintedPictures(*project);
    // The pivot is still (210, 104) on the canvas, and the drawing now starts at (10, 10).
    EXPECT_EQ(attributesOf(find<TImageResource>("tree")->node(), "cx cy tx ty px py"),
              "cx=10 cy=10 tx=10 ty=10 px=200 py=94");
}

TEST_F(Commands, ArtThatIsScaledSmoothlyWithItsCanvasKeepsItsPlace) {
    const QSize canvas(400, 300);
    // Small, and near the corner
    for (const QRect place : {QRect(300, 200, 8, 8), QRect(200, 150, 30, 20), QRect(2, 2, 80, 60)}) {
        const QString source = picture(QString("a%1.png").arg(place.x()), canvas, place);
        // The pivot is the top left corner of the drawing, so its right place in a scaled file is
        // simply that corner times the scale.
        TImageResource* image = base().addImage(source, {.pivot = QPoint(), .border = 0});
        for (const double scale : {2.0, 0.5, 1.5}) {
            const QImage scaled =
                QImage(source).scaled(canvas * scale, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
            ASSERT_TRUE(scaled.save(image->filePath()));
            noteRepaintedPictures(*project, QDateTime::fromSecsSinceEpoch(1));
            const TFrame& frame = image->frame();
            const QPoint pivot(frame.tx + frame.px, frame.ty + frame.py);
            // Smooth scaling blurs the edges, so the bounds of the drawing are uncertain and a few
            // pixels are allowed.
            EXPECT_LE((pivot - place.topLeft() * scale).manhattanLength(), 3) << place.x() << " at " << scale;
            ASSERT_TRUE(copyFile(source, image->filePath(), IfExists::Replace));
            noteRepaintedPictures(*project, QDateTime::fromSecsSinceEpoch(1));
            // The same record is read again after the source has come back. The limit of 4 holds
            // for all three scales, so the errors of one round must not pile up in the next.
            const QPoint back(frame.tx + frame.px, frame.ty + frame.py);
            EXPECT_LE((back - place.topLeft()).manhattanLength(), 4) << place.x() << " after " << scale;
        }
    }
}

TEST_F(Commands, ARecordThatShowsAPartOfItsFileStaysWhenTheProjectIsOpened) {
    TImageResource* image = base().addImage(picture("a.png", {40, 30}, {0, 0, 30, 20}), {.border = 0, .crop = false});
    for (const QRect part : {QRect(0, 0, 10, 10), QRect(5, 5, 30, 20)}) {
        TFrame& frame = image->frame();
        // Writes the rectangle straight into the four fields of the record, which are then copied
        // to its node.
        part.getRect(&frame.tx, &frame.ty, &frame.cw, &frame.ch);
        image->writeImageXml();
        // Without these, the record holds no sizes to compare with the file.
        for (const char* size : {"sw", "sh", "fw", "fh"})
            image->node().removeAttribute(size);
        const QString before = attributesOf(image->node(), "tx ty cw ch px py");
        reopen();
        noteRepaintedPictures(*project);
        // Reopening replaces the objects, and the next round changes this one.
        image = find<TImageResource>("a");
        // The drawing is 30x20 from the corner, so neither part matches it. The record must not be
        // widened or moved to fit.
        EXPECT_EQ(attributesOf(image->node(), "tx ty cw ch px py"), before);
    }
}

TEST_F(Commands, ASheetThatSeveralImagesShareIsNeverCut) {
    const QSize size(40, 20);
    const QRect drawn(0, 0, 30, 20);
    const auto addParts = [&](const QString& sheet) {
        for (int x : {0, 20}) {
            TImageResource* part = base().addImage(picture(QString("part%1.png").arg(base().childCount())));
            // The first image brings the sheet into the base. The second is pointed at the same
            // file below and shows its right half.
            if (x == 0)
                part->replaceImage(picture(sheet, size, drawn), {.border = 0, .crop = false});
            part->frame().src = sheet;
            QRect(x, 0, 20, 20).getRect(&part->frame().tx, &part->frame().ty, &part->frame().cw, &part->frame().ch);
            part->writeImageXml();
        }
    };
    addParts("sheet.png");
    TAnimationResource* walk = base().addAnimation("walk", {picture("1.png", size, {0, 0, 40, 20}), picture("2.png")});
    // Two frames of one animation share a file as well.
    walk->frame(1)->src = "1.png";
    for (int index : {0, 1})
        QRect(20 * index, 0, 20, 20)
            .getRect(&walk->frame(index)->tx, &walk->frame(index)->ty, &walk->frame(index)->cw,
                     &walk->frame(index)->ch);

    // The drawing on the sheet is 30 pixels wide, so cutting it to that would take half of the
    // second image's part, which runs from 20 to 40.
    project->cropOldProjectImages();
    // A border would move all parts of the sheet, so this is refused, and the message names the
    // file.
    EXPECT_FALSE(base().all<TImageResource>().front()->setBorderSize(2));
    EXPECT_TRUE(prompts.said("sheet.png"));
    for (const char* shared : {"sheet.png", "walk/1.png"})
        EXPECT_EQ(QImage(base().directory() + '/' + shared).size(), size) << shared;
}

TEST_F(Commands, TheSystemImageIsAddedOnce) {
    // The source does not exist yet, so nothing is added and the user is told.
    ensureSystemImage(*project, folder / "art/systemImg.png");
    EXPECT_TRUE(prompts.said("Please, update System directory."));
    // Further runs must find the image of the first and add no second one.
    for (int run = 0; run < 3; ++run)
        ensureSystemImage(*project, picture("systemImg.png"));
    ASSERT_EQ(base().all<TImageResource>().size(), 1);
    EXPECT_EQ(project->resourceById(0)->filePath(), folder / "project/main/System/systemImg.png");
}

TEST_F(Commands, ASearchWalksEveryBaseInBothDirections) {
    TTreeItem* first = base().addFolder("ui")->addImage(picture("btn_ok.png"));
    project->addBase("none");
    TTreeItem* second = project->addBase("other")->addAnimation("BTN", {picture("frame.png")});
    using enum TFindParams::Mode;
    // A search that starts at an item goes on after it, passes the empty base and ends at the last
    // one without beginning again. That is why the case-sensitive search from the first finds
    // nothing. A frame's file leads to its animation. Where two bases have the same id, the first
    // one counts, and a text that is no number matches no id.
    const std::pair<TFindParams, TTreeItem*> cases[] = {
        {{.text = "btn"}, first},
        {{.text = "btn", .start = first}, second},
        {{.caseSensitive = true, .text = "btn", .start = first}, nullptr},
        {{.down = false, .text = "btn"}, second},
        {{.down = false, .text = "btn", .start = second}, first},
        {{.match = TFindParams::Match::EndsWith, .text = "btn"}, second},
        {{.mode = FileName, .text = "frame.png"}, second},
        {{.mode = Id, .text = "1"}, first},
        {{.mode = Id, .text = "x"}, nullptr},
    };
    for (const auto& [params, expected] : cases)
        EXPECT_EQ(findItem(*project, params), expected) << params.text;
}

TEST_F(Commands, TheAnalyserReportsCountsAndFaults) {
    TResourcesContainer* ui = base().addContainer("ui");
    // The border adds 2 on each side, so this one is 1024 wide and just fits. The next is 1026
    // wide and is reported.
    ui->addImage(picture("fits.png", {1020, 2}), {.border = 2});
    const TImageResource* wide = ui->addImage(picture("wide.png", {1022, 2}), {.border = 2});
    base().addSound(artFile("é.ogg"));
    const QStringList lines = runAnalysis(*project, {});
    const QString fault = "Path " + wide->filePath() + " name wide objid = 2";
    // The three resources and the container make four objects.
    EXPECT_THAT(lines, testing::IsSupersetOf(
                           {"Max id = 3", "Total number of objects = 4", "    IMAGE = 2", ">    png = 2", ">ogg = 1",
                            "Object with path /main and name é has symbols that is not latin. objid = 3", "none"}));
    EXPECT_THAT(lines.mid(lines.size() - 2), ElementsAre("ui Size: 1024", fault));
    EXPECT_EQ(resourceOfLine(*project, fault), wide);
    // A line that names no resource leads to none, even though it ends in a number that is also an
    // id.
    EXPECT_EQ(resourceOfLine(*project, "Max id = 3"), nullptr);

    TTreeItem* other = project->addBase("more")->addSound(artFile("ö.ogg"));
    const QString line = runAnalysis(*project, {.objects = false}).at(2);
    EXPECT_EQ(resourceOfLine(*project, line), other);
    // The first base has a resource with the same id, so a lookup by id alone would find the wrong
    // one.
    other->parent()->removeChild(*other);
    EXPECT_EQ(resourceOfLine(*project, line), nullptr) << "not another base's resource of that id";
}

} // namespace
} // namespace tessarine::assets
