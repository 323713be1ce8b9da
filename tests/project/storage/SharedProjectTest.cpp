/*
 * Lets several editors work on one split project and checks what each of them sees, may lock, may
 * save and leaves behind. Ann and Bob are two editors inside this process, both on the folder that
 * Ann's editor made; where a program has to die or truly run alongside, a Part is started as an
 * OtherProcess. SetUp uses up the ids 1 to 6: screen, scene and picture for "menu", then the same
 * for "level". File names such as 2.lock and 5.scene, and next ids such as 7, rest on that order,
 * so a change to SetUp shifts them.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/files/ProcessMark.h"
#include "project/storage/Warnings.h"
#include "project/storage/multiuser/PatientReading.h"
#include "project/storage/multiuser/UnfinishedMoves.h"
#include "project/storage/project/ProjectFile.h"
#include "tests/support/files/FolderLink.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/project/TestEditor.h"
#include "tests/support/qt/OtherProcess.h"

#include <QDir>
#include <QPointer>

namespace tessarine::level {
namespace {

using test::OtherProcess;
using test::TestEditor;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// The index is the place in the layout and not the id: in the fixture's project screen(user, 1)
// has the id 4, and scene(user, 1) has the id 5.
Screen& screen(const TestEditor& user, int index) {
    return *user.layout().getScreens()[index];
}

Scene& scene(const TestEditor& user, int index) {
    return *user.layout().getScenes()[index];
}

/// Writes a new screen, then its row in the project file.
bool publish(TestEditor& user, Screen& added, int folderId = kNoId) {
    // The order matters: whoever finds the row in the project file must also find the screen's
    // file. If the screen cannot be saved, && keeps the row from being written.
    return user.storage.splitFiles().execSaveScreen(added) &&
           user.storage.projectFile().placeScreen(added.id(), folderId, {});
}

/// Another program of Ann's.
const OtherProcess::Part holdLock("hold a lock", [](const QStringList& arguments) {
    // The locker keeps a pointer to this clock and outlives the lambda, so a local clock would
    // dangle.
    static test::ManualClock clock;
    const auto locker = std::make_shared<FileLocker>(arguments[0], arguments[1], "Ann=1", LockWait{&clock});
    // The lock is held as long as the returned pointer lives, which is why it still stands after
    // await() has reported Done. A refused lock gives nullptr, so that the part counts as failed.
    return std::shared_ptr<void>(locker->lock() ? locker : nullptr);
});

/// Somebody who opens a project and stays there.
const OtherProcess::Part stay("stay in a project", [](const QStringList& arguments) {
    const auto user = std::make_shared<TestEditor>(TestEditor::Types::Sample, arguments[1]);
    // The mode has to be set before the project is opened, since opening is when the editor joins
    // the other users.
    user->settings.editor.workMode = WorkMode::MultiUser;
    return std::shared_ptr<void>(user->storage.openProject(arguments[0]) ? user : nullptr);
});

// What two users do at the same time.

constexpr int kIdsEach = 150;
// One round adds one object and one screen for each user, so two users end up with 40 more of
// both.
constexpr int kRounds = 20;
/// The test clock makes the wait a matter of polls, and the other process may be slow to let go.
constexpr int kPatience = 1'000'000;

// The ".." leads out of the project's folder into ann.folder, where the tests look for "ready" and
// "Ann=1.ids". So these files never lie among those of the project.
QString besideProject(const QString& projectFile, const QString& name) {
    return QFileInfo(projectFile).path() + "/../" + name;
}

bool takeIds(TestEditor& user) {
    QByteArrayList ids;
    for (int i = 0; i < kIdsEach; ++i)
        ids << QByteArray::number(user.document.context().createID());
    // The user string is part of the name, as in "Bob=1.ids", so the two processes do not write
    // over each other's list.
    const QString file = besideProject(user.storage.getProjectFilePath(), user.settings.user.getUserString() + ".ids");
    return writeFile(file, ids.join(',')).ok();
}

bool addToScene(TestEditor& user) {
    Scene& shared = scene(user, 0);
    // The lock comes first and is held until the function returns. Were the scene reread before
    // locking, the other user could save between the reading and the saving here, and his object
    // would be lost. The save below takes the same lock once more, which its holder may do.
    const HeldLock lock = user.storage.locks().lockItem(SplitKind::Scene, user.layout(), shared.id());
    if (!lock || !user.storage.refresher().updateScene(user.layout(), shared))
        return false;
    user.addObject(shared, "image", "added");
    return user.storage.splitFiles().execSaveScene(user.layout(), shared);
}

bool editAndAddScreens(TestEditor& user) {
    for (int round = 0; round < kRounds; ++round) {
        // The refresh at the end of each round brings in the screens that the other user has
        // published meanwhile, so both keep reading the project file while it is being written.
        if (!addToScene(user) || !publish(user, user.addScreen("added")) || !user.storage.refresher().updateProject())
            return false;
    }
    return true;
}

// The work is a template argument so that each instance is a plain function of the arguments, just
// what a Part is built from. "ready" is written after Bob has opened the project and before he
// starts, as workTogether waits for it. Bob's editor is gone when this returns; the shared bool is
// merely a pointer that is not null.
template <bool work(TestEditor&)>
std::shared_ptr<void> workAsBob(const QStringList& arguments) {
    TestEditor bob(TestEditor::Types::Sample, "Bob");
    bob.settings.editor.workMode = WorkMode::MultiUser;
    bob.settings.editor.lockWaitTime = kPatience;
    const bool done =
        bob.storage.openProject(arguments[0]) && writeFile(besideProject(arguments[0], "ready"), "") && work(bob);
    // The prompts live in this process only, so they have to be printed here if anybody is to
    // learn why Bob failed.
    if (!done)
        qWarning() << bob.prompts.texts();
    return done ? std::make_shared<bool>() : nullptr;
}

const OtherProcess::Part bobTakesIds("Bob takes ids", workAsBob<takeIds>);
const OtherProcess::Part bobEdits("Bob edits", workAsBob<editAndAddScreens>);

/// Two users with one split project open: the screens "menu" and "level", each with one scene.
class SharedProject : public testing::Test {
protected:
    // Ann publishes both screens before Bob opens the project, so he starts with everything on the
    // disk and nothing to catch up on. Each object is added before publish, because that is when
    // the screen is written.
    void SetUp() override {
        path = ann.createProject("Game", SaveMode::Split);
        for (const char* name : {"menu", "level"}) {
            Screen& screen = ann.addScreen(name);
            ann.addObject(ann.addScene(screen, name), "image", "picture");
            ASSERT_TRUE(publish(ann, screen));
        }
        ASSERT_TRUE(bob.storage.openProject(path));
    }

    /// Has Bob do his part in a process of his own while Ann does hers here.
    void workTogether(const OtherProcess::Part& bobsPart, bool (*annsPart)(TestEditor&)) {
        ann.settings.editor.lockWaitTime = kPatience;
        OtherProcess other(bobsPart, {path});
        // Without this wait Ann could be through with her part before Bob has even opened the
        // project, and nothing would happen at the same time.
        EXPECT_TRUE(test::waitUntil([&] { return ann.folder.exists("ready"); }));
        EXPECT_TRUE(annsPart(ann)) << ann.prompts.texts().join('\n');
        // Bob is awaited last, so that a test reads the files only when both have finished.
        EXPECT_EQ(other.await(), OtherProcess::Outcome::Done);
    }

    /// A program of Ann's is killed while it holds a lock.
    void crashWith(const QString& lock) const {
        // The OtherProcess is a temporary: it ends with this statement, after await() has told
        // that the lock was taken. The file that is still there in the next line is what the dead
        // program left.
        EXPECT_EQ(OtherProcess(holdLock, {ann.folder / "Game", lock}).await(), OtherProcess::Outcome::Done);
        ASSERT_TRUE(ann.folder.exists("Game/" + lock));
    }

    /// What programs of this machine have put beside a lock file.
    [[nodiscard]] QStringList markersOf(const QString& lock) const {
        const QFileInfo file(ann.folder / "Game/" + lock);
        QStringList markers;
        // The pattern needs a dot after the full name, so "2.lock.*" finds the markers but not
        // 2.lock itself.
        for (const QFileInfo& marker : file.dir().entryInfoList({file.fileName() + ".*"}, QDir::Files))
            markers << marker.filePath();
        return markers;
    }

    // Ann and Bob share this process and therefore its mark, so this is the marker for a lock that
    // either of them takes here, but not for one of an OtherProcess.
    [[nodiscard]] QString ownMarkerOf(const QString& lock) const {
        return ann.folder / "Game/" + lock + '.' + QString::fromStdString(processMark());
    }

    // Members are destroyed in reverse order: Bob goes first, while Ann's editor, whose folder
    // holds the project, is still there.
    TestEditor ann{TestEditor::Types::Sample, "Ann"};
    TestEditor bob{TestEditor::Types::Sample, "Bob"};
    QString path;
};

// Ann holds the scene's lock twice: once through editMode and once more inside the save. The end
// of the save must give back its own hold only, or Bob's save below would go through.
TEST_F(SharedProject, ALockShutsOthersOutUntilItsLastHolderLetsGo) {
    const int id = scene(ann, 0).id();
    HeldLock editMode = ann.storage.locks().lockItem(SplitKind::Scene, ann.layout(), id);
    ASSERT_TRUE(ann.storage.splitFiles().execSaveScene(ann.layout(), scene(ann, 0)));

    const QDateTime start = bob.clock.now();
    EXPECT_FALSE(bob.storage.splitFiles().execSaveScene(bob.layout(), scene(bob, 0)));
    // Bob's clock moves only as his waiting moves it, so the 8 seconds are the time he polled
    // before giving up, and the test itself does not take that long.
    EXPECT_EQ(start.secsTo(bob.clock.now()), 8);
    EXPECT_TRUE(
        bob.prompts.said("File has been locked by user (Ann=1)\n" + ann.folder / "Game/scenes_L1_Global_Free/2.lock"));
    // Bob learns of the lock by a refresh, and the state reaches down to the children of the
    // locked scene. The second scene shows that other scenes stay free.
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    EXPECT_EQ(scene(bob, 0).child(0)->getLockState(), LockState::OtherUser);
    EXPECT_EQ(scene(bob, 1).getLockState(), LockState::None);

    editMode.reset();
    EXPECT_TRUE(bob.storage.locks().lockItem(SplitKind::Scene, bob.layout(), id));
}

// These lock files are written by hand and have no marker beside them, so the name inside is all
// there is to go by.
TEST_F(SharedProject, ALockLeftByACrashIsTakenOverByItsOwnerOnly) {
    ann.folder.write("Game/project.lock", "Ann=1");
    EXPECT_FALSE(bob.storage.locks().lockProject());
    // The lock is a temporary that is given back at the end of the statement, and the file of the
    // crash goes with it.
    EXPECT_TRUE(ann.storage.locks().lockProject());
    EXPECT_FALSE(ann.folder.exists("Game/project.lock"));
    // Unless the crash came before there was a name in it.
    ann.folder.write("Game/project.lock", "");
    EXPECT_TRUE(bob.storage.locks().lockProject());

    // Neither the takeover of one's own lock nor a lock in a folder that does not exist may wait:
    // the first succeeds at once, the second fails at once, and Ann's clock has not moved.
    const QDateTime start = ann.clock.now();
    ann.folder.write("Game/scenes_L1_Global_Free/2.lock", "Ann=1");
    EXPECT_TRUE(ann.storage.locks().lockItem(SplitKind::Scene, ann.layout(), 2, ProjectLocks::OwnStale::TakeOver));
    EXPECT_FALSE(ann.storage.locks().lock(ann.folder / "missing", "a.lock"));
    EXPECT_EQ(ann.clock.now(), start);
}

TEST_F(SharedProject, AnExportThatWasKilledKeepsNobodyOut) {
    crashWith("export.lock");
    const QStringList markers = markersOf("export.lock");
    // The dead process has left one marker beside the lock. It names a process that no longer
    // runs, which lets Bob pass.
    ASSERT_EQ(markers.size(), 1);
    EXPECT_TRUE(bob.storage.openProject(path));
    // Bob's opening clears away both files; a marker left alone could be taken for that of a later
    // lock.
    EXPECT_FALSE(ann.folder.exists("Game/export.lock") || QFileInfo::exists(markers[0]));

    // Its marker says nothing of a lock that an older version has made since.
    ASSERT_TRUE(writeFile(markers[0], ""));
    QFile newer(ann.folder.write("Game/export.lock", "Ann=1"));
    // The time is set 9 seconds ahead so that the lock is newer than the marker even on a disk
    // with coarse times. A marker older than its lock does not count, so the name in the file
    // decides and Bob is kept out.
    ASSERT_TRUE(newer.open(QIODevice::ReadWrite) &&
                newer.setFileTime(QDateTime::currentDateTime().addSecs(9), QFile::FileModificationTime));
    EXPECT_FALSE(bob.storage.openProject(path));
}

TEST_F(SharedProject, ASceneWhoseEditorWasKilledIsShownAsFree) {
    crashWith("scenes_L1_Global_Free/2.lock");
    // The lock file is still on the disk at this point, so the refresh has to look at who made it
    // and not just at whether it exists.
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    EXPECT_EQ(scene(bob, 0).getLockState(), LockState::None);
}

TEST_F(SharedProject, OpeningFreesWhatAKilledProgramOfThisMachineHadLocked) {
    crashWith("project.lock");
    crashWith("screens_L1_Global_Free/1.lock");
    // This marker has no lock file beside it and bears a mark that differs from that of this
    // process. Opening must clear such leftovers as well, not only complete pairs.
    const QString marker = "Game/screens_L1_Global_Free/2.lock." + QString::fromStdString(processMark()) + "99";
    ann.folder.write(marker, "");
    ASSERT_TRUE(bob.storage.openProject(path));
    for (const QString& left : {QString("Game/project.lock"), QString("Game/screens_L1_Global_Free/1.lock"), marker})
        EXPECT_FALSE(ann.folder.exists(left)) << left;
}

// The other window is a live process under the name Ann=1. Even with TakeOver its lock is not
// stale, so the user is asked, and without a Yes the answer counts as no.
TEST_F(SharedProject, AnotherWindowOfTheSameUserLosesItsLockOnlyWhenTheUserSaysSo) {
    const auto lockScene = [&] {
        return ann.storage.locks().lockItem(SplitKind::Scene, ann.layout(), 2, ProjectLocks::OwnStale::TakeOver);
    };
    const QString file = "scenes_L1_Global_Free/2.lock";
    OtherProcess other(holdLock, {ann.folder / "Game", file});
    ASSERT_EQ(other.await(), OtherProcess::Outcome::Done);
    EXPECT_FALSE(lockScene());
    EXPECT_TRUE(ann.prompts.said("That is your name."));
    ann.prompts.answers = {Answer::Yes};
    HeldLock lock = lockScene();
    ASSERT_TRUE(lock);
    // The takeover removes the marker of the other window and puts the own one in its place, so
    // exactly one marker tells whose lock it is.
    EXPECT_THAT(markersOf(file), ElementsAre(ownMarkerOf(file)));

    // The other window then takes it back.
    ASSERT_TRUE(QFile::remove(ownMarkerOf(file)));
    lock.reset();
    EXPECT_TRUE(ann.folder.exists("Game/" + file));
}

// Both windows of Ann are in this process and use the same user file and mark, so closing one
// takes the files away from under the other. keepJoined() has to put them back: the user file
// returns, and the counter starts behind the ids in use, 1 to 6, and gives 7.
TEST_F(SharedProject, ClosingOneWindowOfAUserLeavesTheOtherInTheProject) {
    TestEditor other(TestEditor::Types::Sample, "Ann");
    ASSERT_TRUE(other.storage.openProject(path));
    bob.storage.closeProject();
    ann.storage.closeProject();
    EXPECT_FALSE(ann.folder.exists("Game/projectID"));
    ASSERT_TRUE(other.storage.session().keepJoined());
    EXPECT_EQ(other.document.context().createID(), 7);
    EXPECT_TRUE(ann.folder.exists("Game/Ann_1.user"));
}

TEST_F(SharedProject, OpenedAgainByAnotherNameOfItsFolderItIsNotLeft) {
    const test::FolderLink link(toPath(ann.folder / "Game"), toPath(ann.folder / "Link"));
    // With Bob gone Ann is the only user, so leaving would delete the counter too. Both paths lead
    // to one folder: if the editor joined by the new path and then left by the old one, it would
    // delete the files it had just joined with.
    bob.storage.closeProject();
    ASSERT_TRUE(ann.storage.openProject(ann.folder / "Link/Game.ridova"));
    EXPECT_TRUE(ann.folder.exists("Game/Ann_1.user"));
    EXPECT_TRUE(ann.folder.exists("Game/projectID"));
    ann.storage.closeProject();
    EXPECT_FALSE(ann.folder.exists("Game/projectID"));
}

// Unlike a second window in the same process, this one has a marker with its own mark. Ann's
// closing therefore sees that somebody is still in the project and leaves the counter.
TEST_F(SharedProject, AUsersOtherWindowKeepsTheCounterOfIds) {
    OtherProcess other(stay, {path, "Ann"});
    ASSERT_EQ(other.await(), OtherProcess::Outcome::Done);
    bob.storage.closeProject();
    ann.storage.closeProject();
    EXPECT_TRUE(ann.folder.exists("Game/projectID"));
}

TEST_F(SharedProject, AKilledProgramOfThisMachineLeavesNobodyInTheProject) {
    // The list leaves out the asking user's own file, so Ann never appears in what her session
    // returns.
    const auto others = [this] { return ann.storage.session().getUsersInfoFiles(); };
    OtherProcess bobsOtherWindow(stay, {path, "Bob"});
    OtherProcess carls(stay, {path, "Carl"});
    ASSERT_EQ(bobsOtherWindow.await(), OtherProcess::Outcome::Done);
    ASSERT_EQ(carls.await(), OtherProcess::Outcome::Done);
    EXPECT_THAT(others(), UnorderedElementsAre("Bob_1.user", "Carl_1.user"));

    bobsOtherWindow.kill();
    carls.kill();
    // Bob stays in the list because the fixture's Bob is still in the project from this process;
    // only Carl had no other window. Once that Bob closes as well, nothing but Ann's user file and
    // her marker may remain.
    EXPECT_THAT(others(), ElementsAre("Bob_1.user"));
    bob.storage.closeProject();
    EXPECT_THAT(QDir(ann.folder / "Game").entryList({"*.user*"}),
                ElementsAre("Ann_1.user", "Ann_1.user." + QString::fromStdString(processMark())));

    // Of other machines, and of older versions, nothing is known.
    ann.folder.write("Game/Dora_1.user", "12-34\n/elsewhere/Dora_1.user");
    // Three forms of presence follow one another: a user file that tells of another place, a
    // marker without its user file, and a user file without a marker. Each of them counts as a
    // user, since taking a present colleague for gone would cost him his work.
    ann.folder.write("Game/Eve_1.user.12-34", "");
    ann.folder.write("Game/Fay_1.user", "Fay=1");
    EXPECT_THAT(others(), UnorderedElementsAre("Dora_1.user", "Eve_1.user", "Fay_1.user"));
    EXPECT_FALSE(ann.storage.saveProject(path, SaveMode::OneFile));
}

TEST_F(SharedProject, AnExportJoinsUnlessItsUsersEditorIsAtWork) {
    // The exporting editor lives only inside this lambda, so it has left again before the next
    // call. The opening itself has to succeed both times; only whether it joins differs.
    const auto joins = [this] {
        TestEditor exporting(TestEditor::Types::Sample, "Carl");
        EXPECT_TRUE(exporting.storage.openProject(path, {.forExportProgram = true}));
        return exporting.storage.isShared();
    };
    OtherProcess editor(stay, {path, "Carl"});
    ASSERT_EQ(editor.await(), OtherProcess::Outcome::Done);
    EXPECT_FALSE(joins());
    editor.kill();
    EXPECT_TRUE(joins());
}

TEST_F(SharedProject, NoFileThatSomebodyIsEditingGoesIntoTheOneFile) {
    // Bob leaves first, so that the lock alone can be the reason for the refusal. It even bears
    // Ann's own name: a live process holds it, and that is enough.
    bob.storage.closeProject();
    const QString file = "scenes_L1_Global_Free/2.lock";
    OtherProcess other(holdLock, {ann.folder / "Game", file});
    ASSERT_EQ(other.await(), OtherProcess::Outcome::Done);
    EXPECT_FALSE(ann.storage.saveProject(path, SaveMode::OneFile));
    EXPECT_TRUE(ann.prompts.said("Other users work with this project."));
    other.kill();
    EXPECT_TRUE(ann.storage.saveProject(path, SaveMode::OneFile));
}

// A folder can hold several projects, and their split files lie in the same subfolders. While Bob
// works in Game.ridova, a split save of any project here could write over his files, whatever the
// name of the target.
TEST_F(SharedProject, NobodySavesAnotherProjectOfTheFolderOverFilesThatOthersShare) {
    const QString own = ann.folder / "Game/Own.ridova";
    const QString third = ann.folder / "Game/Third.ridova";
    ASSERT_TRUE(ann.storage.saveProject(own, SaveMode::OneFile));
    const std::pair<QString, SaveMode> targets[] = {
        {path, SaveMode::OneFile}, {path, SaveMode::Split}, {third, SaveMode::Split}, {own, SaveMode::Split}};
    for (const auto& [target, mode] : targets) {
        EXPECT_FALSE(ann.storage.saveProject(target, mode)) << target;
        // Exchanging the list for an empty one counts the prompts of this round alone: one
        // refusal, one message.
        EXPECT_EQ(std::exchange(ann.prompts.shown, {}).size(), 1U);
    }
    // What nobody can share does not wait for them.
    ASSERT_TRUE(ann.storage.saveProject(third, SaveMode::OneFile) && ann.storage.saveProject(own, SaveMode::OneFile));
    bob.storage.closeProject();
    EXPECT_TRUE(ann.storage.saveProject(path, SaveMode::OneFile));
}

// The second window turns the project into one file while the first still has it open as split. A
// scene saved now would belong to no project, so the first window has to notice the change before
// it writes.
TEST_F(SharedProject, NothingIsWrittenBesideAProjectThatHasBecomeOneFile) {
    TestEditor other(TestEditor::Types::Sample, "Ann");
    ASSERT_TRUE(other.storage.openProject(path));
    bob.storage.closeProject();
    ASSERT_TRUE(other.storage.saveProject(path, SaveMode::OneFile, {.removeOld = true}));
    EXPECT_FALSE(ann.storage.splitFiles().execSaveScene(ann.layout(), scene(ann, 0)));
    EXPECT_TRUE(ann.prompts.said("Please reopen it."));
}

TEST_F(SharedProject, NothingIsWrittenWhereADiskWasConnected) {
    const QString folder = ann.folder / "Game";
    // Renaming the folder makes its path vanish as when a disk is pulled out. The save must not
    // create the folder anew, or the work would land in a place that the returning disk hides.
    ASSERT_TRUE(QDir().rename(folder, folder + "OnTheDisk"));
    EXPECT_FALSE(ann.storage.splitFiles().execSaveScene(ann.layout(), scene(ann, 0)));
    EXPECT_TRUE(ann.prompts.said(path));
    EXPECT_FALSE(QFileInfo::exists(folder));
    ASSERT_TRUE(QDir().rename(folder + "OnTheDisk", folder));
    EXPECT_TRUE(ann.storage.splitFiles().execSaveScene(ann.layout(), scene(ann, 0)));
}

TEST_F(SharedProject, AKeptLockFileStaysAndOnlyItsMakerUnlocksIt) {
    const QString folder = ann.folder / "Game";
    // The locker is a temporary and is gone after this line, yet the file stays: that is what
    // lock(true) asks for.
    ASSERT_TRUE(FileLocker(folder, "kept.lock", "Ann=1", {&ann.clock}).lock(true));
    FileLocker bobs(folder, "kept.lock", "Bob=2", {&bob.clock});
    // Bob has not locked anything, so unlock() does nothing to Ann's file. removeLockFile() does
    // not ask whose it is, and after it Bob can lock. His lock was taken without the argument, so
    // unlocking deletes the file.
    bobs.unlock();
    EXPECT_EQ(bobs.lockState(), LockState::OtherUser);
    bobs.removeLockFile();
    EXPECT_TRUE(bobs.lock());
    bobs.unlock();
    EXPECT_FALSE(bobs.lockFileExists());
}

TEST_F(SharedProject, WhatItsUsersWriteUnaskedReplacesAStrangersLink) {
    // Both leave first, so that their own files do not stand where the links are to go.
    bob.storage.closeProject();
    ann.storage.closeProject();
    const QByteArray letter = "1 2 3\nDear Bob";
    ann.folder.write("Game/letter", letter);
    // The target is relative to the link, so "letter" means the file in the same folder. The last
    // check is needed because a link may come about as something other than a symbolic link.
    const auto link = [&](const QString& name, const char* target) {
        QFile::remove(ann.folder / "Game/" + name);
        return QFile::link(target, ann.folder / "Game/" + name) && QFileInfo(ann.folder / "Game/" + name).isSymLink();
    };
    for (const char* name : {"Ann_1.user", "projectID", "project.lock", "project.ridova", "viewer.xml",
                             "viewer.xml.bak", ".saving-move-3"}) {
        if (!link(name, "letter"))
            GTEST_SKIP() << "Few accounts may link files here, and Qt makes a shortcut.";
    }
    ASSERT_TRUE(ann.storage.openProject(path));
    EXPECT_GT(ann.document.context().createID(), 0);
    // Adding and removing one move makes the editor write the list with the number 3, which is the
    // last of the linked names.
    UnfinishedMoves(ann.storage.paths(), 3).add(1, 2);
    UnfinishedMoves(ann.storage.paths(), 3).remove(1);
    EXPECT_TRUE(ann.storage.saveProject());
    EXPECT_TRUE(ann.storage.saveViewerFiles({}));
    // Any write that followed one of the links would have ended up in this file, so its unchanged
    // content covers all the writes above.
    EXPECT_EQ(ann.folder.read("Game/letter"), letter);
    // The lock must succeed for a target that does not exist, for one with foreign content and for
    // one outside the folder. What the link leads to is not read as the name of a holder.
    for (const char* target : {"nowhere", "letter", "../text"}) {
        ASSERT_TRUE(link("a.lock", target));
        EXPECT_TRUE(ann.storage.locks().lock(ann.folder / "Game", "a.lock")) << target;
    }
}

TEST_F(SharedProject, ALockThatAFullDiskRefusesLeavesNoFile) {
    const test::FullDisk disk(2);
    EXPECT_FALSE(ann.storage.locks().lockProject());
    // The attempt may get as far as creating the file before the disk refuses the name. A file
    // left over would look like a lock that nobody gives back.
    EXPECT_FALSE(ann.folder.exists("Game/project.lock"));
}

TEST_F(SharedProject, ALockThatCannotBeRemovedForAMomentIsGivenBackAfterwards) {
    const QString file = "scenes_L1_Global_Free/2.lock";
    const QString marker = ownMarkerOf(file);
    // The two rounds differ in what comes after the failed return: in the first Ann locks again
    // while the old file is still there, in the second she does not.
    for (const bool locksAgain : {true, false}) {
        HeldLock lock = ann.storage.locks().lockItem(SplitKind::Scene, ann.layout(), 2);
        ASSERT_TRUE(lock && QFile::remove(marker));
        // As little to be removed as any file of a folder that is read-only.
        const QString obstacle = marker + "/obstacle";
        // A folder with a file in it takes the marker's place. Removing a file fails on it, so the
        // lock cannot be given back until the folder is gone.
        ASSERT_TRUE(makeFolder(marker) && writeFile(obstacle, ""));
        lock.reset();
        EXPECT_TRUE(ann.folder.exists("Game/" + file));
        if (locksAgain)
            lock = ann.storage.locks().lockItem(SplitKind::Scene, ann.layout(), 2);
        EXPECT_EQ(lock != nullptr, locksAgain);
        // The obstacle goes and the marker returns before the round ends. In the first round the
        // lock is then given back normally as the variable goes out of scope.
        ASSERT_TRUE(removeFolder(marker) && writeFile(marker, ""));
    }
    // In the second round nobody holds the lock any more, so only a later attempt by the editor
    // itself can remove both files. The user hears nothing of this.
    EXPECT_TRUE(test::waitUntil([&] { return !ann.folder.exists("Game/" + file) && !QFileInfo::exists(marker); }));
    EXPECT_TRUE(ann.prompts.shown.empty());
}

TEST_F(SharedProject, ALockIsGivenBackOnceItsDiskIsThereAgain) {
    const QString scenes = ann.folder / "Game/scenes_L1_Global_Free";
    HeldLock lock = ann.storage.locks().lockItem(SplitKind::Scene, ann.layout(), 2);
    ASSERT_TRUE(lock && QDir().rename(scenes, scenes + "OnTheDisk"));
    // The lock is let go while its folder is away, so the file cannot be deleted now. It has to be
    // remembered and removed once the folder is back, or others would stay shut out.
    lock.reset();
    ASSERT_TRUE(QDir().rename(scenes + "OnTheDisk", scenes));
    EXPECT_TRUE(test::waitUntil([&] { return !QFileInfo::exists(scenes + "/2.lock"); }));
}

TEST_F(SharedProject, WhatACopyInItsFolderDeletesStaysForTheOriginal) {
    const QString copy = ann.folder / "Game/Copy.ridova";
    bob.storage.closeProject();
    ann.prompts.answers = {Answer::Yes};
    // The copy lies in the folder of the original, so both projects use the same scene and screen
    // files from here on.
    ASSERT_TRUE(ann.storage.saveProject(copy, SaveMode::Split));
    const int levelSceneId = scene(ann, 1).id();
    screen(ann, 1).removeScene(scene(ann, 1));
    ASSERT_TRUE(ann.storage.splitFiles().execDeleteScene(ann.layout(), {screen(ann, 1).id()}, levelSceneId));
    EXPECT_TRUE(ann.folder.exists(QString("Game/scenes_L1_Global_Free/%1.scene").arg(levelSceneId)));
    // The ids are read before the removal, since the screen can no longer be asked for them
    // afterwards.
    const int screenId = screen(ann, 0).id();
    const QList<int> sceneIds = screen(ann, 0).getSceneIds();
    ann.layout().removeScreen(screen(ann, 0));
    ASSERT_TRUE(ann.storage.splitFiles().execDeleteScreen(screenId, sceneIds));
    // After the first removal the second screen has moved to index 0. It is dropped without
    // execDeleteScreen, so here it is the full save that has to spare its files.
    ann.layout().removeScreen(screen(ann, 0));
    ASSERT_TRUE(ann.storage.saveProject());
    // The original still lists both screens, so it opens without a missing file only if none of
    // the three deletions touched the disk.
    EXPECT_TRUE(bob.storage.openProject(path)) << bob.prompts.texts().join('\n');
    EXPECT_EQ(bob.layout().getScreens().size(), 2);
    ann.storage.closeProject();
    ASSERT_TRUE(ann.storage.openProject(copy));
    EXPECT_TRUE(ann.storage.getLostScenes(ann.layout().getName()).isEmpty()) << "since the original shows them";
}

TEST_F(SharedProject, FilesThatASaveHasTakenAwayAndNotYetReplacedAreNotMissing) {
    ASSERT_TRUE(addToScene(bob));
    const QString sceneFile = QString("scenes_L1_Global_Free/%1.scene").arg(scene(ann, 0).id());
    // This is the state in the middle of a save: the old file has been moved to its ".replaced"
    // name, and the new one is not there yet. Readers have to look under that name before they
    // call the file missing.
    for (const QString& name : {sceneFile, QString("projectID")})
        ASSERT_TRUE(moveFile(ann.folder / "Game/" + name, ann.folder / "Game/" + name + ".replaced")) << name;
    EXPECT_GE(bob.document.context().createID(), 0);
    ASSERT_TRUE(ann.storage.saveProject());
    ASSERT_TRUE(ann.storage.refresher().updateProject());
    // Ann had only the first object when she saved. The count of 2 shows that her save did not
    // write her older scene over Bob's, and that the refresh found his.
    EXPECT_EQ(scene(ann, 0).childCount(), 2) << "Bob's work";
    EXPECT_THAT(ann.prompts.texts(), IsEmpty());
}

TEST_F(SharedProject, TwoProcessesNeverTakeTheSameId) {
    workTogether(bobTakesIds, takeIds);
    // Each process has written its own list; together they must hold 2 * 150 = 300 different ids.
    // A set drops duplicates, so a single id taken twice would make it smaller.
    const QByteArrayList ids = (ann.folder.read("Ann=1.ids") + ',' + ann.folder.read("Bob=1.ids")).split(',');
    EXPECT_EQ(QSet<QByteArray>(ids.begin(), ids.end()).size(), 2 * kIdsEach);
    EXPECT_FALSE(ids.contains("-1"));
}

TEST_F(SharedProject, TwoProcessesEditingOneSceneAndAddingScreensLoseNothing) {
    workTogether(bobEdits, editAndAddScreens);
    ASSERT_TRUE(ann.storage.refresher().updateProject());
    // The scene starts with one picture and gets 20 objects from each user: 1 + 2 * 20 = 41. The
    // screens go from 2 to 42 in the same way.
    EXPECT_EQ(scene(ann, 0).childCount(), 1 + 2 * kRounds);
    EXPECT_EQ(ann.layout().getScreens().size(), 2 + 2 * kRounds);
    EXPECT_THAT(ann.prompts.texts(), IsEmpty());
}

TEST_F(SharedProject, TheCounterSkipsIdsInUseAndOutlivesTheLastUser) {
    // The file holds the next id as four bytes, lowest first, so it says 5 here. The ids 5 and 6
    // are in use, hence Bob gets 7.
    ann.folder.write("Game/projectID", QByteArray("\5\0\0\0", 4));
    EXPECT_EQ(bob.document.context().createID(), 7);
    ASSERT_TRUE(ann.storage.session().reserveIds(10));
    EXPECT_EQ(ann.document.context().createID(), 8);
    // Ann has reserved ten ids, 8 to 17, and has used the first. The counter stands behind the
    // whole block at 18, which is 22 in octal.
    EXPECT_EQ(ann.folder.read("Game/projectID"), QByteArray("\22\0\0\0", 4));

    EXPECT_THAT(bob.storage.session().getUsersInfoFiles(), ElementsAre("Ann_1.user"));
    ann.storage.closeProject();
    EXPECT_TRUE(ann.folder.exists("Game/projectID"));
    bob.storage.closeProject();
    EXPECT_FALSE(ann.folder.exists("Game/projectID") || ann.folder.exists("Game/Bob_1.user"));
    // The last user to leave deletes the counter and writes its value into the project file, so
    // the next one to join does not give out old ids again.
    EXPECT_TRUE(ann.folder.read("Game/Game.ridova").contains(R"(uid="18")"));

    ASSERT_TRUE(bob.storage.openProject(path));
    QFile::remove(ann.folder / "Game/projectID");
    // While somebody is in the project the counter must exist. If it is gone, no id is made up,
    // because another user could be given the same one.
    EXPECT_EQ(bob.document.context().createID(), kNoId);
    EXPECT_TRUE(bob.prompts.said("File not found!"));
}

TEST_F(SharedProject, ARefreshBringsInEditsNewItemsMovesAndDeletions) {
    // A refresh with nothing new must not reread anything; the counter would show a reread even if
    // its result looked the same.
    int rereads = 0;
    QObject::connect(&bob.storage.context(), &StorageContext::structureReread, [&] { ++rereads; });
    QObject::connect(&bob.storage.context(), &StorageContext::sceneReread, [&] { ++rereads; });
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    EXPECT_EQ(rereads, 0);

    SplitFiles& files = ann.storage.splitFiles();
    ann.addObject(scene(ann, 0), "image", "new", {{"res", QString::number(ann.addImage("hero", {40, 20}))}});
    ASSERT_TRUE(files.execSaveScene(ann.layout(), scene(ann, 0)));
    // The folder needs its row before the screen that is put into it by its id.
    ProjectFolder& folder = ann.addFolder("extras");
    ASSERT_TRUE(ann.storage.projectFile().placeFolder(folder, {.first = true}));
    Screen& bonus = ann.addScreen("bonus", &folder);
    ann.addScene(bonus, "prize");
    ASSERT_TRUE(publish(ann, bonus, folder.id()));
    const int levelId = screen(ann, 1).id();
    const QList<int> levelScenes = screen(ann, 1).getSceneIds();
    ann.layout().removeScreen(screen(ann, 1));
    ann.document.folderTree().removeScreen(levelId);
    ASSERT_TRUE(files.execDeleteScreen(levelId, levelScenes));

    // The pointer turns null if the scene is destroyed, so it proves that the refresh updates the
    // object in place. Being hidden is a state of Bob's editor, and it must survive too.
    const QPointer<Scene> kept = &scene(bob, 0);
    kept->child(0)->setHiddenInEditor(true);
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    ASSERT_TRUE(kept);
    EXPECT_EQ(kept->child(1)->getW(), 40);
    EXPECT_TRUE(kept->child(0)->isHiddenInEditor());
    EXPECT_EQ(bob.layout().getSceneIds(), ann.layout().getSceneIds());
    // The folder "extras" was placed first, so its screen comes before "menu".
    EXPECT_THAT(bob.document.folderTree().getScreenIDs(), ElementsAre(bonus.id(), screen(ann, 0).id()));
    for (const char* deleted : {"Game/screens_L1_Global_Free/4.screen", "Game/scenes_L1_Global_Free/5.scene"}) {
        EXPECT_FALSE(ann.folder.exists(deleted));
        EXPECT_TRUE(ann.folder.exists(QString(deleted) + ".bak"));
    }
    EXPECT_FALSE(bob.document.isModified());

    // The same holds for folders: a new name must reach the object that Bob already has, and its
    // screens must stay in it.
    const QPointer<ProjectFolder> known = bob.document.folderTree().folderById(folder.id());
    folder.setNameWithoutCheck("renamed");
    ASSERT_TRUE(ann.storage.projectFile().execChangeFolderName(folder));
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    ASSERT_TRUE(known);
    EXPECT_EQ(known->getName(), "renamed");
    EXPECT_THAT(known->screenIds(), ElementsAre(bonus.id()));
    EXPECT_THAT(ann.prompts.texts() + bob.prompts.texts(), IsEmpty());
}

TEST_F(SharedProject, NobodyWritesOverOrDeletesWhatTheyHaveNotSeen) {
    // Bob adds a screen that shows the first scene, and edits the second.
    Screen& extra = bob.addScreen("extra");
    // The first scene is now shown by two screens, but Ann has not refreshed and knows of one
    // only.
    extra.addScene(scene(bob, 0));
    ASSERT_TRUE(publish(bob, extra));
    scene(bob, 1).setX(1);
    ASSERT_TRUE(bob.storage.splitFiles().execSaveScene(bob.layout(), scene(bob, 1)));

    EXPECT_FALSE(ann.storage.saveProject());
    EXPECT_TRUE(ann.prompts.said("There are unworked changes made by other users."));
    EXPECT_FALSE(ann.storage.saveProject(path, SaveMode::OneFile));
    EXPECT_TRUE(ann.prompts.said("Other users work with this project."));

    const int sharedId = scene(ann, 0).id();
    screen(ann, 0).removeScene(scene(ann, 0));
    // Ann deletes the scene from the only screen on which she knows it. The file must stay all the
    // same, since Bob's new screen shows it.
    ASSERT_TRUE(ann.storage.splitFiles().execDeleteScene(ann.layout(), {screen(ann, 0).id()}, sharedId));
    ASSERT_TRUE(ann.storage.projectFile().placeScreen(screen(ann, 0).id(), kNoId, {.afterId = screen(ann, 1).id()}));
    ASSERT_TRUE(ann.storage.refresher().updateProject());
    ASSERT_TRUE(ann.storage.saveProject());

    ASSERT_TRUE(bob.storage.openProject(path));
    // Ann moved screen 1 behind screen 4, and Bob's new screen got the id 7, hence 4, 1, 7. Her
    // later save has kept both the move and his screen.
    EXPECT_THAT(bob.document.folderTree().getScreenIDs(), ElementsAre(4, 1, 7));
    EXPECT_THAT(screen(bob, 2).getSceneIds(), ElementsAre(sharedId));
    EXPECT_EQ(scene(bob, 1).getX(), 1);

    scene(bob, 1).setX(2);
    ASSERT_TRUE(bob.storage.saveProject());
    scene(ann, 1).setX(3);
    // Ann writes to the project file herself before saving. That must not make her count as up to
    // date, for she has still not seen Bob's x of 2.
    ASSERT_TRUE(ann.storage.projectFile().updateProjectUid(20));
    EXPECT_FALSE(ann.storage.saveProject());
    EXPECT_TRUE(ann.folder.read("Game/scenes_L1_Global_Free/5.scene").contains(R"(x="2")"));
}

TEST_F(SharedProject, ASaveKeepsTheTextsBaseThatAColleagueHasChosen) {
    // Bob has opened the project before it had one.
    bob.storage.resources().textLocation = {};
    ASSERT_TRUE(bob.storage.saveProject());
    // Opening again replaces what Bob has in memory, so the comparison is with what his save left
    // on the disk.
    ASSERT_TRUE(bob.storage.openProject(path));
    EXPECT_EQ(bob.storage.resources().textLocation, ann.storage.resources().textLocation);
}

TEST_F(SharedProject, AColleaguesWorkCountsThoughTheTimeOfItsFileStandsStill) {
    const QString path = ann.storage.paths().splitFile(SplitKind::Scene, ann.layout().getName(), scene(ann, 0).id());
    const QDateTime time = fileTimeOf(path);
    ann.addObject(scene(ann, 0), "image", "moon");
    ASSERT_TRUE(ann.storage.splitFiles().execSaveScene(ann.layout(), scene(ann, 0)));
    // So do disks that keep whole seconds, and network folders that repeat old times.
    QFile file(path);
    // The file gets back the time it had before Ann's save, so by its time alone it looks
    // untouched to Bob.
    ASSERT_TRUE(file.open(QIODevice::ReadWrite) && file.setFileTime(time, QFile::FileModificationTime));
    file.close();

    scene(bob, 0).setX(9);
    EXPECT_FALSE(bob.storage.saveProject());
    EXPECT_TRUE(readFile(path).valueOr({}).contains("moon"));
    // Bob gives up his own change so that the scene can be reread. He then catches up while he
    // holds the lock, which is why his star is added to Ann's moon and does not replace it.
    scene(bob, 0).setChanged(false);
    const HeldLock lock = bob.storage.splitFiles().lock(SplitKind::Scene, scene(bob, 0).id());
    ASSERT_TRUE(lock && bob.storage.splitFiles().catchUp(bob.layout(), scene(bob, 0)));
    bob.addObject(scene(bob, 0), "image", "star");
    ASSERT_TRUE(bob.storage.splitFiles().execSaveScene(bob.layout(), scene(bob, 0)));
    const QByteArray saved = readFile(path).valueOr({});
    EXPECT_TRUE(saved.contains("moon") && saved.contains("star"));
}

TEST_F(SharedProject, WhoHasSplitAProjectWithoutJoiningDoesNotSaveOverThoseWhoDid) {
    path = ann.createProject("Alone");
    ann.addScene(ann.addScreen("menu"), "menu");
    // Ann created this project without the split mode and splits it only now, so she has not
    // joined as a user, while Bob does so on opening.
    ASSERT_TRUE(ann.storage.saveProject(path, SaveMode::Split));
    ASSERT_TRUE(bob.storage.openProject(path));
    scene(bob, 0).setX(7);
    ASSERT_TRUE(bob.storage.splitFiles().execSaveScene(bob.layout(), scene(bob, 0)));

    EXPECT_FALSE(ann.storage.saveProject(path, SaveMode::OneFile));
    EXPECT_TRUE(ann.prompts.said("Other users work with this project."));
    bob.storage.closeProject();
    // With Bob gone nobody is in the project any more, but his saved x of 7 is still unknown to
    // Ann. The refusal now has a different reason, as the message shows.
    EXPECT_FALSE(ann.storage.saveProject(path, SaveMode::OneFile));
    EXPECT_TRUE(ann.prompts.said("There are unworked changes made by other users."));
    ASSERT_TRUE(bob.storage.openProject(path));
    EXPECT_EQ(scene(bob, 0).getX(), 7);
}

TEST_F(SharedProject, AScreenAddedInOneLayoutOutlivesASaveFromAnother) {
    path = ann.createProject("Variants", SaveMode::Split, 2);
    ASSERT_TRUE(bob.storage.openProject(path));
    // The screen is added in the second layout only, while Ann stays in the first and has never
    // opened the other.
    bob.document.changeLayout(*bob.document.layoutAt(1));
    Screen& added = bob.addScreen("added");
    bob.addObject(bob.addScene(added, "scene"), "image", "picture");
    ASSERT_TRUE(publish(bob, added));

    for (const bool reopens : {true, false}) {
        // The screen must arrive complete in both ways: for Bob by opening the project anew, for
        // Ann by a refresh.
        ASSERT_TRUE(reopens ? bob.storage.openProject(path) : ann.storage.refresher().updateProject());
        TestEditor& user = reopens ? bob : ann;
        ASSERT_EQ(user.layout().allObjects().size(), 2);
        EXPECT_TRUE(user.storage.refresher().updateScene(user.layout(), scene(user, 0)));
    }
    ASSERT_TRUE(ann.storage.saveProject());
    // The scene has a file in each layout's folder. Ann's save from the first layout must leave
    // the picture in both.
    for (const char* file : {"Variants/scenes_L1_Global_Free/2.scene", "Variants/scenes_L2_Global_Free/2.scene"})
        EXPECT_TRUE(ann.folder.read(file).contains("picture")) << file;
}

TEST_F(SharedProject, ABrokenFileFailsTheRefreshAndKeepsItsItem) {
    // The text breaks off inside a tag, so it cannot be parsed. Setting the time makes the file
    // look changed whatever the precision of the disk.
    const QString file = ann.folder.write("Game/scenes_L1_Global_Free/2.scene", "<scene id=");
    QFile changed(file);
    ASSERT_TRUE(changed.open(QIODevice::ReadWrite) &&
                changed.setFileTime(bob.clock.now(), QFile::FileModificationTime));
    EXPECT_FALSE(bob.storage.refresher().updateProject());
    EXPECT_TRUE(bob.prompts.said("2.scene"));
    // Bob still has the picture he had read before; a failed reading must not empty the scene.
    EXPECT_EQ(scene(bob, 0).childCount(), 1);
}

TEST_F(SharedProject, ATestRunUpdatesTheListsOfUnlockedScreensOnly) {
    const QString image = QString::number(ann.addImage("hero", {4, 4}));
    for (const int index : {0, 1})
        scene(ann, index).child(0)->changeProperty("res", image);
    const HeldLock lock = bob.storage.locks().lockItem(SplitKind::Screen, bob.layout(), 4);
    // The call succeeds although Bob holds screen 4: a locked screen is passed over without
    // failing the others. Both scenes use the image, but only screen 1 gets it into its list.
    ASSERT_TRUE(ann.storage.splitFiles().saveUnlockedScreens());
    EXPECT_TRUE(ann.folder.read("Game/screens_L1_Global_Free/1.screen").contains(R"(<images ids="1"/>)"));
    EXPECT_TRUE(ann.folder.read("Game/screens_L1_Global_Free/4.screen").contains(R"(<images ids=""/>)"));
}

TEST_F(SharedProject, WhatFailsWhileOthersWriteIsReadAgainBeforeTheUserHearsOfIt) {
    for (const int failures : {3, 100}) {
        int attempts = 0;
        bob.prompts.shown.clear();
        // With 3 failures the fourth attempt succeeds, and the three errors before it stay hidden.
        // With 100 the reading gives up earlier, and only then does one error reach Bob.
        const bool done = readPatiently(bob.prompts, bob.clock, [&](Prompts& prompts) {
            return ++attempts > failures || reportError(prompts, "File not found!");
        });
        EXPECT_EQ(done, failures == 3);
        EXPECT_EQ(bob.prompts.shown.size(), done ? 0U : 1U);
    }
}

TEST_F(SharedProject, NobodyJoinsDuringAnExport) {
    bob.storage.closeProject();
    // The lock has to be kept in a variable; as a temporary it would be given back before Bob
    // tries to open the project.
    const HeldLock exporting = ann.storage.locks().lockExport();
    EXPECT_FALSE(bob.storage.openProject(path));
    EXPECT_TRUE(bob.prompts.said("Other user exports this project."));
}

} // namespace
} // namespace tessarine::level
