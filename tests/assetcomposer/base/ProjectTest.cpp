/*
 * Opens, edits and saves a scratch project and checks what is on disk afterwards, with failures
 * such as a full or missing disk, a broken file, a second editor or a version that somebody else
 * has saved. The fixture holds one open project with the base "main", and reopen saves it and
 * reads it back, so pointers to resources from before are void. Time comes from the fixture's
 * clock and moves when a test calls sleep. Answers to questions are taken from prompts.answers in
 * order. A project keeps its folder until releaseLock or its destruction, so a test frees it
 * before opening it again.
 */
#include "assetcomposer/base/resources/AtlasNodes.h"
#include "common/files/ProcessMark.h"
#include "common/files/qt/QtFiles.h"
#include "tests/support/assets/AssetProject.h"
#include "tests/support/files/FullDisk.h"

namespace tessarine::assets {
namespace {

using test::attributesOf;
using testing::ElementsAre;

struct Project : testing::Test, test::AssetProject {};

TEST_F(Project, IsHeldByOneEditorAtATime) {
    {
        // This project ends with the block, and the marker checked below must outlive it: one that
        // was refused must not remove the marker of the holder.
        TProject second(context);
        EXPECT_FALSE(second.open(folder / "project"));
        EXPECT_FALSE(second.createProject(folder / "project"));
    }
    EXPECT_TRUE(prompts.said("заблокирована"));
    EXPECT_TRUE(prompts.shown.back().informativeText.contains(folder / "project/locked"));
    EXPECT_TRUE(folder.exists("project/locked"));

    // The old object gives the folder up but lives on. When it is destroyed after the new one has
    // opened, it must not take away a marker that is no longer its own.
    project->releaseLock();
    auto reopened = std::make_unique<TProject>(context);
    ASSERT_TRUE(reopened->open(folder / "project"));
    project.reset();
    EXPECT_TRUE(folder.exists("project/locked"));
    reopened.reset();
    EXPECT_FALSE(folder.exists("project/locked"));
}

TEST_F(Project, IsFreeOnceItsProgramWasKilledOnAFullDisk) {
    project->releaseLock();
    {
        // With no room for the contents of a marker, the holder has to be told by a file name,
        // which is why the process mark is part of it.
        const test::FullDisk full;
        project->claimFolder();
    }
    EXPECT_FALSE(TProject(context).open(folder / "project"));
    const QString marker = folder / "project/locked." + QString::fromStdString(processMark());
    // The changed name stands for a process that does not run. The claim lapses with it, so a
    // killed program does not block the folder for good.
    ASSERT_TRUE(QFile::rename(marker, marker + "99"));
    EXPECT_TRUE(TProject(context).open(folder / "project"));
}

TEST_F(Project, IsFreeAsACopyButNotWhenItsFolderWasMoved) {
    // The copy is tried while the original is in place. After the rename the folder that the
    // running project holds exists just under its new name and has to stay closed.
    ASSERT_TRUE(copyFolder(folder / "project", folder / "copy"));
    EXPECT_TRUE(TProject(context).open(folder / "copy"));
    ASSERT_TRUE(QDir().rename(folder / "project", folder / "moved"));
    EXPECT_FALSE(TProject(context).open(folder / "moved"));
}

TEST_F(Project, RefusesABrokenProjectFileAndLeavesItAlone) {
    // The elements are not closed, so parsing fails. The file must stay byte for byte, and the
    // failed attempt may not leave a marker.
    folder.write("broken/project.resproj", "<project><bases>");
    EXPECT_FALSE(TProject(context).open(folder / "broken"));
    EXPECT_TRUE(prompts.said("cannot be opened"));
    EXPECT_EQ(folder.read("broken/project.resproj"), "<project><bases>");
    EXPECT_FALSE(folder.exists("broken/locked"));
}

TEST_F(Project, CompletesLevelComposersProjectFile) {
    // Three entries give one base: ".." would lead out of the project folder, and the third
    // repeats the first.
    folder.write("game/project.resproj", R"(<?xml version="1.0" encoding="UTF-8"?>
        <project><options h_pivot="1" v_pivot="0"/><bases><base nm="база"/><base nm=".."/><base nm="база"/></bases></project>)");
    TProject game(context);
    ASSERT_TRUE(game.open(folder / "game"));
    EXPECT_EQ(game.childCount(), 1);
    // The entry had no folder or base file yet; opening the project makes both.
    EXPECT_TRUE(folder.exists("game/база/база.vova"));
    EXPECT_EQ(game.addBase("база"), nullptr);
    ASSERT_TRUE(game.saveProjectFile());

    const QByteArray text = folder.read("game/project.resproj");
    EXPECT_TRUE(text.startsWith("<?xml"));
    // The two options from the file keep their values and the missing ones are filled in with
    // defaults.
    EXPECT_TRUE(text.contains(R"(h_pivot="1" v_pivot="0" v_border="0" cont_dyn_save="1" show_font_alert="1")"));
    EXPECT_TRUE(text.contains("база"));
}

TEST_F(Project, NeverTouchesABaseThatItCouldNotRead) {
    base().addImage(picture("a.png"));
    // Frees the folder first, so that the broken file is met by a fresh open.
    project.reset();
    folder.write("project/main/main.vova", "<resources><images>");
    project = std::make_unique<TProject>(context);
    ASSERT_TRUE(project->open(folder / "project"));

    EXPECT_EQ(base().addImage(picture("b.png")), nullptr);
    // The unread base seems to hold no resources, so a.png would look like a file that nobody
    // added and would be deleted.
    EXPECT_FALSE(base().removeNotAddedResources({"a.png"}));
    project->saveBases();
    EXPECT_EQ(folder.read("project/main/main.vova"), "<resources><images>");
    EXPECT_THAT(baseFiles(), ElementsAre("a.png"));
}

TEST_F(Project, ABaseFileIsMadeAnewOnlyWhereNoneCanHaveBeenLost) {
    // A README says nothing about a lost base. A picture, even in a subfolder and with its ending
    // in capitals, or another base file suggests that one existed, and an empty new file would
    // hide the loss.
    for (const auto& [left, isLost] : {std::pair("README", false), {"ui/a.PNG", true}, {"old.vova", true}}) {
        prompts.shown.clear();
        folder.write("game/project.resproj", R"(<project><bases><base nm="art"/></bases></project>)");
        folder.write(QString("game/art/") + left, "");
        TProject game(context);
        ASSERT_TRUE(game.open(folder / "game"));
        game.saveBases();
        EXPECT_EQ(folder.exists("game/art/art.vova"), !isLost) << left;
        EXPECT_EQ(prompts.said("art cannot be read"), isLost) << left;
        // Stands for the file's return from outside while the project is open.
        folder.write("game/art/art.vova", "<resources/>");
        EXPECT_TRUE(game.isOutdated()) << "so it is read once it is back";
        ASSERT_TRUE(removeFolder(folder / "game"));
    }
}

TEST_F(Project, ABaseThatASaveHasTakenAwayAndNotYetReplacedComesBack) {
    base().addImage(picture("a.png"));
    ASSERT_TRUE(project->saveBases());
    project.reset();
    const QString file = folder / "project/main/main.vova";
    // This is the state after a crash between two steps of a save: the old file has been set aside
    // and the new one is not in place yet.
    ASSERT_TRUE(QFile::rename(file, file + ".replaced"));
    project = std::make_unique<TProject>(context);
    ASSERT_TRUE(project->open(folder / "project"));
    EXPECT_EQ(base().all<TImageResource>().size(), 1);
}

TEST_F(Project, RebuildsTheSortedTreeAndKeepsWhatItDoesNotKnow) {
    base().addContainer("ui")->addFolder("menu")->addImage(picture("ok.png"))->node().setAttribute("foreign", "kept");
    base().addImage(picture("a.png"));
    base().addSound(artFile("B.ogg"));
    base().addFolder("empty");
    // The tree is built again from the base file, which is why the empty folder is missing below:
    // the file names folders just through the resources in them.
    reopen();

    QStringList tree;
    for (const TTreeItem* item : base().all<TTreeItem>())
        tree << QString("%1 %2 %3").arg(static_cast<int>(item->type())).arg(item->name(), item->dir());
    EXPECT_THAT(tree, ElementsAre("2 main ", "10 ui ui/", "2 menu ui/menu/", "3 ok ui/menu/", "5 B ", "3 a "));
    EXPECT_EQ(find<TImageResource>("ok")->node().attribute("foreign"), "kept");
    // The file begins with the UTF-8 byte-order mark.
    EXPECT_TRUE(folder.read("project/main/main.vova").startsWith("\xEF\xBB\xBF<resources"));
}

TEST_F(Project, ThrottlesSavesAndBacksUpNowAndThen) {
    std::vector<bool> notices;
    context.sendSavingState = [&](bool saving) { notices.push_back(saving); };
    // One millisecond short of the ten seconds between automatic saves, so adding the image does
    // not write the file yet.
    clock.sleep(9'999);
    base().addImage(picture("a.png"));
    EXPECT_EQ(storedBase()->attribute("max_int_id"), "0");
    clock.sleep(1);
    base().autoSave();
    EXPECT_EQ(storedBase()->attribute("max_int_id"), "1");
    // With false the save sends no notice, so the two below come from autoSave.
    base().save(false);
    EXPECT_THAT(notices, ElementsAre(true, false));
    EXPECT_FALSE(folder.exists("project/main/main.vova.bak"));

    const QByteArray before = folder.read("project/main/main.vova");
    // This brings the clock to 180,000 ms since the start. The save that the next edit sets off
    // now keeps the previous file as a backup.
    clock.sleep(170'000);
    base().addImage(picture("b.png"));
    EXPECT_EQ(folder.read("project/main/main.vova.bak"), before);
}

TEST_F(Project, SavesLessOftenWhenSavingIsSlow) {
    int saves = 0;
    // The clock moves during the first save, which makes that save appear to take 25.9 seconds.
    context.sendSavingState = [&](bool saving) {
        if (saving && ++saves == 1)
            clock.sleep(25'900);
    };
    base().save();
    // After such a slow save 24 seconds are still too short and 24.1 are enough, where ten did in
    // the test above.
    clock.sleep(24'000);
    base().autoSave();
    EXPECT_EQ(saves, 1);
    clock.sleep(100);
    base().autoSave();
    EXPECT_EQ(saves, 2);
}

TEST_F(Project, ReportsAFullDiskAndKeepsTheOldFiles) {
    TImageResource* image = base().addImage(picture("a.png"));
    TSoundResource* sound = base().addSound(artFile("s.ogg", "old"));
    project->saveBases();
    // The new sources have to be written before the disk is full, or the test would fail on its
    // own files.
    const QString larger = picture("new/a.png", {9, 9});
    const QString louder = artFile("new/s.ogg", "new");
    const QByteArray stored = folder.read("project/main/main.vova");
    {
        const test::FullDisk full;
        EXPECT_FALSE(image->replaceImage(larger));
        EXPECT_FALSE(sound->replaceFile(louder));
        EXPECT_FALSE(project->saveBases());
        EXPECT_FALSE(project->saveProjectFile());
    }
    // One message for each of the four failed calls.
    EXPECT_EQ(prompts.shown.size(), 4);
    // File and node must agree: the frame may not take the size of a picture that was never
    // stored.
    EXPECT_EQ(QImage(image->filePath()).width(), image->frame().cw);
    EXPECT_EQ(folder.read("project/main/s.ogg"), "old");
    EXPECT_EQ(folder.read("project/main/main.vova"), stored);
    EXPECT_THAT(baseFiles(), ElementsAre("a.png", "s.ogg"));
}

TEST_F(Project, WhatCouldNotBeSavedIsStillOwed) {
    TImageResource* image = base().addImage(picture("a.png"));
    base().save();
    {
        const test::FullDisk full;
        // This change and the new base exist in memory alone until a later save gets through.
        image->setUse(5);
        EXPECT_FALSE(base().save());
        project->addBase("second");
        EXPECT_FALSE(project->saveProjectFile());
    }
    // A failed save also starts the wait, so the user is not told of the full disk again at once.
    EXPECT_FALSE(base().isSaveDue());
    clock.sleep(60'000);
    ASSERT_TRUE(base().isSaveDue());
    base().autoSave();
    EXPECT_TRUE(folder.read("project/main/main.vova").contains("use=\"5\""));
    // The project file is still owed from the failed attempt, and saving the bases writes it as
    // well.
    project->saveBases();
    EXPECT_TRUE(folder.read("project/project.resproj").contains("second"));
}

TEST_F(Project, IsNotMadeAnewWhereItsDiskWasConnected) {
    project->saveBases();
    // An empty folder where the project was looks like a mount point without its disk. Saving
    // there would start a second, nearly empty project.
    ASSERT_TRUE(QDir().rename(folder / "project", folder / "onTheDisk") && makeFolder(folder / "project"));
    EXPECT_FALSE(base().save());
    EXPECT_FALSE(project->saveProjectFile());
    EXPECT_TRUE(QDir(folder / "project").isEmpty());
}

TEST_F(Project, KeepsAllFilesInPlaceWhileItsDiskIsAway) {
    TResourcesDir& lamp = *base().addFolder("lamp");
    TResourcesDir& room = *base().addFolder("room");
    TImageResource& bulb = *lamp.addImage(picture("bulb.png"));
    TAnimationResource& glow = *lamp.addAnimation("glow", {picture("1.png"), picture("2.png")});
    project->saveBases();
    const QStringList files = baseFiles();
    // Renaming, moving and adding each touch files. A refused command has to leave both the files
    // and the tree as they were, because the same objects go through the next round.
    const std::function<bool()> commands[] = {
        [&] { return lamp.setName("dock"); },
        [&] { return glow.setName("shine"); },
        [&] { return room.moveHere(bulb); },
        [&] { return room.moveHere(lamp); },
        [&] { return room.addImage(picture("cog.png")) != nullptr; },
        [&] { return base().addContainer("ui") != nullptr; },
    };
    // A disk that is away may leave no folder at all or an empty one in its place.
    for (const bool leavesFolder : {false, true}) {
        ASSERT_TRUE(QDir().rename(folder / "project", folder / "onTheDisk"));
        ASSERT_TRUE(!leavesFolder || makeFolder(folder / "project"));
        for (const auto& command : commands) {
            prompts.shown.clear();
            EXPECT_FALSE(command()) << &command - commands;
            EXPECT_EQ(prompts.shown.size(), 1) << &command - commands;
        }
        // No command may have created something at the empty place; the files could not be put
        // back there.
        EXPECT_TRUE(QDir(folder / "project").isEmpty());
        (void)removeFolder(folder / "project");
        ASSERT_TRUE(QDir().rename(folder / "onTheDisk", folder / "project"));
        EXPECT_EQ(baseFiles(), files);
    }
    // The same rename works once the disk is back, so the refusals left nothing behind that blocks
    // it.
    EXPECT_TRUE(lamp.setName("dock"));
}

TEST_F(Project, NumbersEveryFileInTheFileList) {
    base().addConfig(artFile("c.json"));
    base().addSound(artFile("s.ogg"));
    base().addImage(picture("a.png"));
    TImageResource* masked = base().addImage(picture("b.1.png"));
    masked->setHasMask(true);
    TResourcesContainer* container = base().addContainer("ui");
    container->setDynamic(true);
    project->options().vBorder = 2;
    // With a border of 2 on both sides, 100 by 50 becomes 104 by 54 in the list below.
    const TAnimationResource* walk = container->addAnimation("walk", {picture("w.png", {100, 50})});
    walk->node().children().front()->setAttribute("dir", "ui/walk/"); // As a file made by hand may have it.
    project->saveBases();

    const std::unique_ptr<XmlElement> stored = storedBase();
    QStringList entries;
    // The list of files is the last child of the stored base, grouped by kind: pictures, masks,
    // sounds, configs. Numbers run on through the groups and not in the order of adding; a dash
    // marks a missing attribute.
    for (const auto& list : stored->children().back()->children()) {
        for (const auto& entry : list->children())
            entries << entry->name() + ' ' + attributesOf(*entry, "fid dir nm id vw rh");
    }
    EXPECT_THAT(entries,
                ElementsAre("atl fid=1 dir= nm=a.png id=- vw=- rh=-", "atl fid=2 dir= nm=b.1.png id=- vw=- rh=-",
                            "atl fid=3 dir=ui/walk/ nm=w.png id=- vw=104 rh=54",
                            "msk fid=4 dir= nm=b.1.msk id=- vw=- rh=-", "snd fid=5 dir= nm=s.ogg id=2 vw=- rh=-",
                            "cfg fid=6 dir= nm=c.json id=1 vw=- rh=-"));
    // A masked picture refers to two entries, its own as fid and that of its mask as hid.
    EXPECT_EQ(attributesOf(masked->node(), "fid hid"), "fid=2 hid=4");
    // This is the next free number, one past the last file, while max_int_id holds the last id
    // given.
    EXPECT_EQ(stored->attribute("max_int_fid"), "7");
}

TEST_F(Project, AsksBeforeItReplacesSomebodyElsesVersion) {
    TImageResource* image = base().addImage(picture("a.png"));
    base().save();
    const QByteArray theirs = folder.read("project/main/main.vova").replace("nm=\"a\"", "nm=\"theirs\"");
    folder.write("project/main/main.vova", theirs);
    // Nothing was edited here, so the other version can stay without a question, and the save
    // counts as done.
    EXPECT_TRUE(base().save());
    EXPECT_FALSE(base().removeNotAddedResources({"a.png"}));
    EXPECT_FALSE(prompts.said("Replace that version"));

    for (const Answer answer : {Answer::No, Answer::Yes}) {
        prompts.answers = {answer};
        // The edit gives the save something to write, which is what raises the question.
        image->setUse(image->use() + 1);
        // Declining is a decision and not a failure, so the result is true for both answers. For
        // the project file below, No gives false.
        EXPECT_TRUE(base().save());
        EXPECT_TRUE(prompts.said("Replace that version"));
        EXPECT_EQ(folder.read("project/main/main.vova") == theirs, answer == Answer::No);
    }
    // The version that was replaced is kept as the backup.
    EXPECT_EQ(folder.read("project/main/main.vova.bak"), theirs);
    EXPECT_FALSE(project->isOutdated());

    folder.write("project/project.resproj", "<project><bases><base nm='theirs'/></bases></project>");
    prompts.answers = {Answer::No, Answer::Yes};
    EXPECT_FALSE(project->saveProjectFile());
    EXPECT_TRUE(folder.read("project/project.resproj").contains("theirs"));
    EXPECT_TRUE(project->saveProjectFile());
}

TEST_F(Project, ReplacesNoPictureWhenSomebodyElsesVersionIsToStay) {
    const QString source = picture("a.png", {20, 20}, {5, 5, 9, 9});
    // Added without a border and uncropped, so that the first two edits have something to change
    // in the stored picture.
    TImageResource* image = base().addImage(source, {.border = 0, .crop = false});
    TAnimationResource* animation = base().addAnimation("walk", {source});
    // All sources are called a.png and differ in the opaque part, so the edits replace a file
    // under the same name.
    const QString wider = picture("wider/a.png", {20, 20}, {5, 5, 12, 9});
    const QString higher = picture("higher/a.png", {20, 20}, {5, 5, 9, 12});
    const std::function<void()> edits[] = {
        [&] { image->updateCurrentImg(); },
        [&] { image->setBorderSize(2); },
        [&] { image->replaceImage(wider); },
        [&] { animation->replaceFrameFile(0, wider); },
        [&] {
            // Whether to replace the frame of that name.
            prompts.answers.push_front(Answer::Yes);
            // The new frame has the name of the present one, so two questions follow. The answer
            // for the frame goes in front of the one about the other version.
            animation->addFrames({higher});
        },
    };
    const auto pictures = [&] { return folder.read("project/main/a.png") + folder.read("project/main/walk/a.png"); };
    const auto isTheirs = [&] { return folder.read("project/main/main.vova").contains("theirs"); };
    for (const auto& edit : edits) {
        SCOPED_TRACE(&edit - edits);
        // Starts each round from a file that the project knows; the comment added next makes it
        // foreign again without breaking the XML.
        ASSERT_TRUE(base().save());
        folder.write("project/main/main.vova", folder.read("project/main/main.vova") + "<!-- theirs -->");
        const QByteArray before = pictures();
        for (const Answer answer : {Answer::No, Answer::Yes}) {
            prompts.answers = {answer};
            edit();
            // Pictures and base file go together: with No neither changes, with Yes both do. A new
            // picture beside the other base file would not match its sizes.
            EXPECT_EQ(pictures() == before, answer == Answer::No);
            EXPECT_EQ(isTheirs(), answer == Answer::No);
        }
    }
}

TEST_F(Project, GivesNoIdTwiceAfterAMerge) {
    project.reset();
    // The counter says 3 but a sound already has 7, as after a merge that took the counter from
    // one side. The next id is one past the highest found.
    folder.write("project/main/main.vova", R"(<resources max_int_id="3"><sounds><snd id="7"/></sounds></resources>)");
    project = std::make_unique<TProject>(context);
    ASSERT_TRUE(project->open(folder / "project"));
    EXPECT_EQ(base().addImage(picture("a.png"))->id(), 8);
}

TEST_F(Project, AContainerLiesWhereTheBaseFileCanNameIt) {
    EXPECT_EQ(base().addFolder("ui")->addContainer("box"), nullptr);
    EXPECT_TRUE(prompts.said("directly in a resource base"));
}

TEST_F(Project, AnyEditOutdatesTheExport) {
    TImageResource* image = base().addImage(picture("a.png"));
    base().setValidExport(true);
    reopen();
    ASSERT_TRUE(base().validExport());
    // The pointer from before reopen leads to a destroyed tree, so the image is looked up again.
    image = find<TImageResource>("a");
    base().removeChild(*image);
    EXPECT_EQ(base().document().attribute("valid_export"), "0");
}

TEST_F(Project, KeepsAPlatformsValuesApart) {
    base().addContainer("ui");
    base().addImage(picture("a.png"));
    base().addSound(artFile("s.ogg"))->setDynamic(true);
    base().addVideo(artFile("v.ogv"))->setPriority(0.5);
    base().addAnimation("walk", {picture("1.png")});
    // From here on, values are set for the platform "flash" and kept beside the common ones.
    reopen("flash");
    find<TAnimationResource>("walk")->setRotationMode(true);
    find<TResourcesContainer>("ui")->setQuality(2);
    find<TImageResource>("a")->setRotationMode(true);
    find<TVideoResource>("v")->setPriority(0);
    reopen("flash");

    const XmlElement& container = *base().document().child("containers")->child("container");
    // The common quality stays 0. The platform's element holds the one value that differs, and
    // flash=1 marks that it is there.
    EXPECT_EQ(attributesOf(container, "ts ut q o dyn flash"), "ts=1024 ut=1 q=0 o=1 dyn=- flash=1");
    EXPECT_EQ(attributesOf(*container.child("flash"), "ts ut q o dyn"), "ts=- ut=- q=2 o=- dyn=-");
    EXPECT_TRUE(find<TResourcesContainer>("ui")->quality().overridden());
    EXPECT_TRUE(find<TImageResource>("a")->frame().rm.value());
    // The sound is dynamic in the common values, but this does not carry over to the platform.
    EXPECT_FALSE(find<TSoundResource>("s")->dynamic().value());
    // Zero is a value of its own here and must not be taken for "not set", which would give 0.5.
    EXPECT_EQ(find<TVideoResource>("v")->priority().value(), 0);

    reopen();
    EXPECT_FALSE(find<TImageResource>("a")->frame().rm.value());
    EXPECT_TRUE(find<TSoundResource>("s")->dynamic().value());
    EXPECT_EQ(find<TVideoResource>("v")->priority().value(), 0.5);
    // The rotation mode of an animation was set under "flash" too but shows in the common values,
    // unlike that of a single image.
    EXPECT_TRUE(find<TAnimationResource>("walk")->frame(0)->rm.value());
}

TEST_F(Project, AValueThatAPlatformTakesBackFollowsTheCommonOneAgain) {
    base().addImage(picture("a.png"));
    reopen("flash");
    // Turning the value on and off again must remove the platform's own entry. A stored false
    // would hide the common true that is set next.
    for (bool own : {true, false})
        find<TImageResource>("a")->setDynamic(own);
    reopen();
    find<TImageResource>("a")->setDynamic(true);
    reopen("flash");
    EXPECT_TRUE(find<TImageResource>("a")->frame().dyn.value());
}

TEST_F(Project, ShowsTheAtlasesOfAnExport) {
    folder.write("export/project.resproj", R"(<project><bases><base nm="main"/></bases></project>)");
    // Image 9 names file 77, which no atlas has, so it does not appear. Animation 2 has two frames
    // on atlas 3 and one on atlas 4, and its frames are named 2_0 to 2_2.
    const QByteArray exported = R"(<resources>
        <images><img id="1" fid="3"/><img id="9" fid="77"/></images>
        <animations><animation id="2"><img fid="3"/><img fid="3"/><img fid="4"/></animation></animations>
        <files><atlases><atl fid="3" dir="ui/" nm="a0.png"/><atl fid="4" nm="a1.jpg" dyn="1"/></atlases></files>
        </resources>)";
    folder.write("export/main/main.vova", exported);
    TProject shown(context);
    ASSERT_TRUE(shown.open(folder / "export", TProject::kFileName, true));
    QStringList tree;
    for (const TTreeItem* item : shown.firstBase()->all<TTreeItem>())
        tree << item->name() + ' ' + item->iconName();
    EXPECT_THAT(tree, ElementsAre("main database", "a1 atlas-dynamic", "2_2 image-jpg", "ui folder", "a0 atlas",
                                  "1 image-png", "2_0 image-png", "2_1 image-png"));
    shown.saveBases();
    // A base opened to show an export is not written back, even by an explicit save.
    EXPECT_EQ(folder.read("export/main/main.vova"), exported);

    base().addImage(picture("a.png"));
    base().addAnimation("walk", {picture("w.png")});
    base().linkLastExport(folder / "export/project.resproj");
    EXPECT_EQ(base().all<TResourcesAtlassImg>().size(), 3);
    // The doubled slash comes from the stored folder, which already ends in one, and does no harm
    // in a path.
    EXPECT_EQ(find<TResourcesAtlassImg>("a0")->previewFrame()->filePath(), folder / "export/main/ui//a0.png");
    base().unlinkLastExport();
    // The image and the animation are left; unlinking takes away just what the export had added.
    EXPECT_EQ(base().childCount(), 2);
}

TEST_F(Project, ANewBaseDoesNotTakeOverAFolderOfOtherFiles) {
    // The file lies one level down, so looking at the top of the folder alone would not find it.
    // The folder "old" may be used because it holds a base file of its own name.
    folder.write("project/docs/plans/story.txt", "x");
    folder.write("project/old/old.vova", "<resources/>");
    EXPECT_EQ(project->addBase("docs"), nullptr);
    EXPECT_TRUE(prompts.said("already holds files"));
    EXPECT_NE(project->addBase("old"), nullptr);
}

TEST_F(Project, AContainerThatIsNoLongerDynamicLeavesNoPictureSo) {
    TResourcesContainer* box = base().addContainer("box");
    box->addAnimation("walk", {picture("1.png")});
    box->addFolder("sub")->addImage(picture("a.png"));
    // The first round proves that the marks are written, and the second that they go from the
    // container, the animation and the picture in the subfolder.
    for (const bool dynamic : {true, false}) {
        box->setDynamic(dynamic);
        box->setContainerImagesDynCont(dynamic);
        base().save();
        // The leading blank restricts the search to attributes whose names begin with dyn.
        EXPECT_EQ(folder.read("project/main/main.vova").contains(" dyn"), dynamic);
    }
}

TEST_F(Project, ADoctypeSurvivesSaving) {
    for (const QByteArray head :
         {"<!DOCTYPE vova>\n", "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<!DOCTYPE vova>\n"}) {
        project->releaseLock();
        folder.write("project/main/main.vova", head + "<resources/>");
        project = std::make_unique<TProject>(context);
        ASSERT_TRUE(project->open(folder / "project"));
        base().save();
        // The head is looked for and not expected at the very start, since a saved base may begin
        // with a byte-order mark. The root element must follow it directly.
        EXPECT_TRUE(folder.read("project/main/main.vova").contains(head + "<resources"));
    }
}

} // namespace
} // namespace tessarine::assets
