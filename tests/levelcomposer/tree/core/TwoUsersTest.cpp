/*
 * Lets two users work on one project whose parts are stored in split files, and checks that locks,
 * refreshes and questions keep either from losing the other's work. Each user is a rig with a
 * tree, a storage and prompts of their own; the files under the common path are what they share. A
 * test lets Ann write or lock something, then has Bob act, often before he has refreshed, so that
 * his tree is out of date. The result is read from his rows, from his prompts and from the files
 * as a newcomer opens them.
 */
#include "tests/support/tree/TreeRig.h"

#include "project/storage/multiuser/UnfinishedMoves.h"

#include <QAbstractItemModelTester>
#include <QRegularExpression>

namespace tessarine::level {
namespace {

using enum TreeCommand;

// Ann creates the sample and Bob opens the same path, so both start from equal rows. After that, a
// change by one reaches the other's tree through a refresh or through a command that reads the
// files.
class TwoUsers : public testing::Test {
protected:
    void SetUp() override {
        path = ann.createSample(SaveMode::Split, 2);
        ASSERT_TRUE(bob.storage.openProject(path));
    }

    // Edit mode is a switch: on a row that is being edited already, the same key ends the editing
    // and writes the work.
    static void pressSpace(test::TreeRig& user, const QString& row) {
        user.select({row});
        user.project.changeTreeItemEditMode();
    }
    /// The rows that somebody who opens the project now gets.
    QString stored() const {
        // A new rig has no rows from before, so the outline can come from nothing but the files.
        test::TreeRig newcomer("Cid");
        EXPECT_TRUE(newcomer.storage.openProject(path)) << newcomer.prompts.texts().join('\n');
        return newcomer.outline();
    }

    test::TreeRig ann{"Ann"};
    test::TreeRig bob{"Bob"};
    // Watches Bob's model because his rows are the ones replaced by refreshes. It is declared
    // after `bob` and so destroyed before the model it points to.
    QAbstractItemModelTester tester{&bob.model, QAbstractItemModelTester::FailureReportingMode::Fatal};
    QString path;
};

TEST_F(TwoUsers, OneEditsASceneAtATimeAndTheOtherThenSeesTheChange) {
    ann.select({"menu/back"});
    // With split files a selected row is not open for changes until edit mode has locked its
    // scene.
    EXPECT_EQ(ann.project.panelAccess(), PanelAccess::Disabled);
    pressSpace(ann, "menu/back");
    // Another row than Ann's, but in the same scene. The lock covers the scene as a whole.
    pressSpace(bob, "menu/back/sky");
    EXPECT_TRUE(bob.prompts.said("File has been locked by user ("));
    EXPECT_FALSE(bob.project.isEditing());
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    EXPECT_EQ(bob.project.currentItem()->lockState(), LockState::OtherUser);

    // Moving to an object of the scene being edited does not end the edit, so the panel is open at
    // once.
    ann.select({"menu/back/sky"});
    ASSERT_EQ(ann.project.panelAccess(), PanelAccess::Editable);
    ann.objectAt("menu/back/sky").setX(77);
    EXPECT_TRUE(ann.project.canUndo());
    // Ending the edit writes the scene and gives up the lock. The steps go too, as an undo now
    // would change a scene that is no longer held.
    ann.project.changeTreeItemEditMode();
    EXPECT_FALSE(ann.project.canUndo());
    EXPECT_THAT(ann.lockFiles(), testing::IsEmpty());

    ASSERT_TRUE(bob.storage.refresher().updateProject());
    // The refresh may rebuild the scene, but the selection has to point to the object that the row
    // shows now, with Ann's 77 in it.
    ASSERT_EQ(bob.project.selectedObject(), &bob.objectAt("menu/back/sky"));
    EXPECT_EQ(bob.project.selectedObject()->getX(), 77);
}

TEST_F(TwoUsers, ASelectedObjectThatIsGoneIsNotMistakenForANewOneLikeIt) {
    ann.addObjectRow("menu/back", "image", "star");
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    bob.select({"menu/back/star"});
    // A second object with the same type and name appears before Bob's is deleted. Were his
    // selection found again by its name, he would edit the wrong one.
    ann.addObjectRow("menu/back", "image", "star");
    ann.remove({"menu/back/star"});
    bob.project.changeTreeItemEditMode();
    EXPECT_FALSE(bob.project.isEditing());
}

TEST_F(TwoUsers, NothingIsSelectedOnceTheOtherHasDeletedIt) {
    // First the selected object itself is deleted, then the scene around the selected one. In both
    // cases Bob stays on the screen "menu" with no row selected, rather than on a neighbour he did
    // not choose.
    for (const auto& [selected, deleted] :
         {std::pair("menu/back/sun", "menu/back/sun"), {"menu/back/sky", "menu/back"}}) {
        bob.select({selected});
        ann.remove({deleted});
        ASSERT_TRUE(bob.storage.refresher().updateProject());
        EXPECT_FALSE(bob.project.currentIndex().isValid() || bob.commands.isEnabled(Delete)) << deleted;
        EXPECT_EQ(bob.document.currentScreen()->getName(), "menu") << deleted;
    }
}

TEST_F(TwoUsers, ASceneHeldInAUsersOtherWindowCannotBeChangedInThisOne) {
    // The same user name in a second window. The lock counts as this user's own, yet only the
    // window that took it may change the scene, or the two would overwrite each other.
    test::TreeRig otherWindow("Ann");
    ASSERT_TRUE(otherWindow.storage.openProject(path));
    pressSpace(otherWindow, "menu/back");
    ASSERT_TRUE(ann.storage.refresher().updateProject());
    EXPECT_EQ(TreeRows::itemOf(ann.at("menu/back"))->lockState(), LockState::ThisUser);
    EXPECT_FALSE(ann.model.setData(ann.at("menu/back/sky"), 0, Qt::CheckStateRole));
    EXPECT_TRUE(otherWindow.model.setData(otherWindow.at("menu/back/sky"), 0, Qt::CheckStateRole));
}

TEST_F(TwoUsers, BothModesShowTheNewestFileAndEndWithTheSelection) {
    pressSpace(ann, "menu/back/sun");
    ann.objectAt("menu/back/sun").setX(1);
    // Leaving the scene by a selection ends the edit and saves it, which is why Bob can read the 1
    // below.
    ann.select({"menu"});
    EXPECT_FALSE(ann.project.isEditing());

    bob.select({"menu/back/sun"});
    // Bob has not refreshed. View mode itself reads the newest file, shows it without taking
    // changes, and ends with the next selection.
    bob.project.changeTreeItemViewMode();
    EXPECT_EQ(bob.project.panelAccess(), PanelAccess::ReadOnly);
    EXPECT_EQ(bob.project.selectedObject()->getX(), 1);
    bob.select({"menu/back/sky"});
    EXPECT_FALSE(bob.project.isInViewMode());

    pressSpace(ann, "extras");
    // The new name is not saved yet. Ann's next command selects a row elsewhere, which ends this
    // edit and has to write the name, although Bob's new scene has changed the project meanwhile.
    TreeRows::ownerOf(ann.at("extras"))->setName("bonus");
    bob.create(NewSceneInItem, "menu", "front");
    ASSERT_TRUE(ann.storage.refresher().updateProject());
    ann.run(NewSceneObjectInItem, "menu/back");
    // Bob gets Ann's new object by starting to edit, without a refresh: a scene is read anew
    // before it can be changed.
    pressSpace(bob, "menu/back/sun/ray");
    EXPECT_EQ(bob.project.panelAccess(), PanelAccess::Editable);
    EXPECT_EQ(bob.outline("menu"), "back(sky sun(ray) new_object) front");
    EXPECT_THAT(stored().toStdString(), testing::HasSubstr("bonus("));
}

TEST_F(TwoUsers, ACommandInEditModeLeavesItsLockInPlace) {
    pressSpace(ann, "menu/back");
    const QStringList locks = ann.lockFiles();
    // Taken to see that the rig's time does not move during the two commands, just as the lock
    // files do not change.
    const QDateTime start = ann.clock.now();
    ann.run(NewSceneObjectAfterItem, "menu/back/sky");
    ann.remove({"menu/back/sun"});
    EXPECT_EQ(ann.clock.now(), start);
    EXPECT_EQ(ann.lockFiles(), locks);
    EXPECT_EQ(ann.project.panelAccess(), PanelAccess::Editable);

    // Asked for before the deletion, as the row that gives the id is gone afterwards.
    const QString file =
        ann.storage.paths().splitFile(SplitKind::Scene, ann.layout().getName(), ann.objectAt("menu/back").id());
    ann.remove({"menu/back"});
    // With its scene deleted, the edit has nothing left to hold, so it ends and takes its lock
    // files along.
    EXPECT_FALSE(ann.project.isEditing());
    EXPECT_FALSE(QFileInfo::exists(file));
    EXPECT_THAT(ann.lockFiles(), testing::IsEmpty());
}

TEST_F(TwoUsers, NoUndoReachesPastACommandToAnOlderEdit) {
    // The four run one after another on the same rows. "sky sun(ray)" becomes "sky ray sun(ray)",
    // then "sky ray sun"; hiding "sun" changes no row; the drop makes it "ray sun(sky)".
    const std::function<void()> commands[] = {
        [&] { ann.paste("menu/back/sun/ray", PasteAfter, "menu/back/sky"); },
        [&] { ann.remove({"menu/back/sun/ray"}); },
        [&] { ann.remove({"menu/back/sun"}, Answer::No); },
        [&] { ann.drop({ann.at("menu/back/sky")}, ann.at("menu/back/sun")); },
    };
    pressSpace(ann, "menu/back");
    // Used in each round, so no command may replace the object while the scene is being edited.
    SceneObject& sky = ann.objectAt("menu/back/sky");
    for (const auto& command : commands) {
        // Gives the history a step, without which the refused undo below would prove nothing. The
        // command writes the scene, and an undo beyond it would bring back a state from before
        // that.
        sky.setX(sky.getX() + 1);
        ASSERT_TRUE(ann.project.canUndo());
        command();
        ASSERT_TRUE(ann.project.isInEditMode());
        EXPECT_FALSE(ann.project.undo());
    }
    EXPECT_EQ(ann.outline("menu/back"), "ray sun(sky)");
}

TEST_F(TwoUsers, ARefusedLockChangesNothing) {
    bob.paste("menu/back", PasteLinkInto, "extras/level");
    // Taken after the link, so that the scene Ann holds is also on a second screen of Bob's.
    const QString before = bob.outline();
    pressSpace(ann, "menu/back");
    bob.run(NewSceneObjectInItem, "menu/back");
    bob.remove({"menu/back/sky"});
    bob.paste("extras/level/field/tree", PasteInto, "menu/back");
    bob.run(MakeSceneUnshared, "extras/level/back");
    // This drop touches two scenes, one held by Ann and one free. It must not leave a lock on the
    // free one.
    bob.drop({bob.at("menu/back/sky")}, bob.at("extras/level/field"));
    // One message for each of the five attempts.
    EXPECT_EQ(bob.prompts.texts().filter("locked by user").size(), 5);
    EXPECT_EQ(bob.outline(), before);
    EXPECT_EQ(stored(), before);
    EXPECT_EQ(bob.lockFiles().size(), 2) << "Ann's, in each layout";
}

TEST_F(TwoUsers, AFolderIsNotDeletedWhileSomebodyEditsASceneThatOnlyItsScreensShow) {
    ann.create(NewScreenInItem, "extras", "boss");
    // "field" is on two screens now, both of them in "extras", so deleting the folder would delete
    // the scene as well. Ann holds it by way of "boss".
    ann.paste("extras/level/field", PasteLinkInto, "extras/boss");
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    pressSpace(ann, "extras/boss/field");
    const QString before = bob.outline();
    bob.remove({"extras"});
    EXPECT_TRUE(bob.prompts.said("File has been locked by user ("));
    EXPECT_EQ(bob.outline(), before);
    EXPECT_EQ(stored(), before);
}

TEST_F(TwoUsers, ADeletionTakesNothingThatTheUserWasNotAskedAbout) {
    // What Bob deletes, what his second question has to name, and what Ann does just before. The
    // news is a path that begins with the deleted row's own name: "level/field/bush" when
    // "extras/level" goes.
    const struct {
        QString deleted, news;
        std::function<void()> save;
    } cases[] = {
        {"extras", "extras/menu", [&] { ann.drop({ann.at("menu")}, ann.at("extras")); }},
        {"extras", "extras/level/front", [&] { ann.create(NewSceneInItem, "extras/level", "front"); }},
        {"extras/level", "level/field/bush", [&] { ann.addObjectRow("extras/level/field", "image", "bush"); }},
        {"extras/level/field", "field/tree",
         [&] {
             // A changed object counts as news like an added one, even though no row is new.
             pressSpace(ann, "extras/level/field/tree");
             ann.objectAt("extras/level/field/tree").setX(77);
             ann.project.switchOffEditMode();
         }},
    };
    for (const auto& c : cases) {
        c.save();
        bob.remove({c.deleted});
        // Bob agrees to the first question, about the rows he knew. Ann's change then brings a
        // second one, which he does not accept, so nothing is deleted, and his tree has caught up
        // with hers.
        ASSERT_EQ(bob.prompts.shown.size(), 2U) << c.news.toStdString();
        EXPECT_TRUE(bob.prompts.shown.back().informativeText.endsWith('\n' + c.news))
            << bob.prompts.shown.back().informativeText;
        EXPECT_EQ(stored(), ann.outline());
        EXPECT_EQ(bob.outline(), ann.outline());
        bob.prompts.shown.clear();
    }
    bob.select({"extras"});
    // One answer is enough this time, as Bob's tree is up to date. The question lists folders,
    // screens and scenes, but no objects.
    bob.prompts.answers = {Answer::Yes};
    bob.commands.run(Delete);
    EXPECT_EQ(bob.prompts.shown.back().informativeText,
              "extras\n    level\n        field\n        front\n    menu\n        back");
    EXPECT_EQ(stored(), "");
}

TEST_F(TwoUsers, AScreenGoesWithTheSceneThatTheOtherHasJustMovedThere) {
    ann.drop({ann.at("menu/back")}, ann.at("extras/level"));
    bob.select({"extras/level"});
    // Agrees to both questions: first to the screen as Bob knows it, then to "back", which Ann has
    // moved there.
    bob.prompts.answers = {Answer::Yes, Answer::Yes};
    bob.commands.run(Delete);
    EXPECT_TRUE(bob.prompts.shown.back().informativeText.endsWith("\nlevel/back"));
    ASSERT_TRUE(ann.storage.openProject(path));
    EXPECT_EQ(ann.outline(), "menu extras");
    // A deletion that went by Bob's old rows would leave the file of "back" behind with no screen
    // to show it.
    for (const QString& layout : ann.storage.getLayoutNames())
        EXPECT_THAT(ann.storage.getLostScenes(layout), testing::IsEmpty());
}

TEST_F(TwoUsers, ADeletionAsksAgainAboutWhatTheOtherHasPutIntoItInAnotherLayout) {
    pressSpace(ann, "menu/back/sun/ray");
    // Lets "ray" differ between the layouts, so that what Ann puts into it in the second one does
    // not appear in the first, which is the one Bob sees.
    ann.objectAt("menu/back/sun/ray").changeProperty("sync", "0");
    ann.project.changeLayout(ann.document.layoutAt(1));
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    ann.addObjectRow("menu/back/sun/ray", "image", "spot");
    bob.remove({"menu/back/sun"});
    // Bob's layout shows nothing new, but deleting "sun" would take "spot" away in the other one.
    // The second question is not accepted, so "sun" stays.
    EXPECT_EQ(bob.prompts.shown.size(), 2U);
    EXPECT_THAT(stored().toStdString(), testing::HasSubstr("sun"));
}

TEST_F(TwoUsers, WhatOneHasLockedStaysAsItIsEvenForOneWhoHasNotRefreshed) {
    const std::function<void()> steps[] = {
        [&] { bob.remove({"menu"}); },
        [&] { bob.remove({"menu/back"}); },
        [&] { bob.remove({"menu/back/sky"}, Answer::No); },
        [&] { bob.run(NewSceneObjectInItem, "menu/back"); },
        [&] { bob.create(NewSceneInItem, "menu", "front"); },
        [&] { bob.drop({bob.at("menu/back")}, bob.at("extras/level")); },
        [&] { bob.drop({bob.at("menu/back/sky")}, bob.at("extras/level/field")); },
        [&] { pressSpace(bob, "menu/back/sky"); },
    };
    for (const auto& step : steps) {
        // The command is a switch: it locks the screen here and unlocks it at the end of the
        // round. Bob refreshes after the unlocking, so he starts each round without knowing of a
        // lock.
        ann.run(LockScreen, "menu");
        const QString before = stored();
        step();
        EXPECT_EQ(stored(), before);
        EXPECT_FALSE(bob.project.isInEditMode());
        EXPECT_FALSE(bob.objectAt("menu/back/sky").isHiddenInGame());
        ann.run(LockScreen, "menu");
        ASSERT_TRUE(bob.storage.refresher().updateProject());
    }
    // Each of the eight steps has to say once why it was refused.
    EXPECT_EQ(bob.prompts.texts().filter("Another user has locked \"").size(), std::ssize(steps));
}

TEST_F(TwoUsers, ADropLandsBetweenItsNeighboursWhateverAColleagueHasTakenAway) {
    ann.remove({"menu/back/sky"});
    // Bob drops between "sky" and "sun", which is row 1 in his tree. With "sky" gone, row 1 would
    // be behind "sun", so the place has to be found by the neighbours that are left.
    ASSERT_TRUE(bob.drop({bob.at("extras/level/field/tree")}, bob.at("menu/back"), 1));
    EXPECT_EQ(bob.outline("menu"), "back(tree sun(ray))");
}

TEST_F(TwoUsers, WhatIsLockedDoesNotGoWithWhatHoldsIt) {
    ann.run(LockScene, "extras/level/field");
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    const QString before = stored();
    // The locked scene lies two levels below the folder, and the message gives its whole path so
    // that the user can find it.
    bob.remove({"extras"});
    EXPECT_EQ(stored(), before);
    EXPECT_TRUE(bob.prompts.said("\"extras/level/field\" is locked."));
}

TEST_F(TwoUsers, ACommandKeepsWhatTheOtherWroteSinceTheLastRefresh) {
    ann.remove({"menu/back/sun"});
    ann.create(NewSceneInItem, "menu", "front");
    ann.create(NewScreenInItem, "extras", "boss");
    // "sun" no longer exists in the files, so this adds nothing and must not bring it back.
    bob.run(NewSceneObjectInItem, "menu/back/sun");
    bob.run(NewSceneObjectInItem, "menu/back");
    // Bob moves the screen, but has to keep Ann's "front" in it and her "boss" beside it, and
    // "menu" comes last behind both.
    ASSERT_TRUE(bob.drop({bob.at("menu")}, bob.at("extras")));
    const QString expected = "extras(level(field(tree)) boss menu(back(sky new_object) front))";
    EXPECT_EQ(stored(), expected);
    ASSERT_TRUE(ann.storage.refresher().updateProject());
    EXPECT_EQ(ann.outline(), expected);
}

TEST_F(TwoUsers, AFolderThatTheOtherHasDeletedCannotBeEdited) {
    ann.remove({"extras"});
    pressSpace(bob, "extras");
    EXPECT_FALSE(bob.project.isInEditMode());
    // The attempt has also brought Bob's tree up to date: the row of the folder is gone without a
    // refresh.
    EXPECT_EQ(bob.outline(), "menu(back(sky sun(ray)))");
}

TEST_F(TwoUsers, MovingWhatTheOtherHasDeletedDoesNotBringItsRowBack) {
    ann.remove({"extras"});
    // Writing the order of the rows as Bob knows them would restore the folder, so the drop has to
    // fail.
    EXPECT_FALSE(bob.drop({bob.at("extras")}, bob.at(""), 0));
    EXPECT_EQ(stored(), "menu(back(sky sun(ray)))");
}

TEST_F(TwoUsers, ALinkDoesNotBringBackASceneThatTheOtherHasDeleted) {
    // "tree" lives on in "back", while Bob's old "field" still holds it. A link that revived the
    // scene would store the same object in two places.
    ann.drop({ann.at("extras/level/field/tree")}, ann.at("menu/back"));
    ann.remove({"extras"});
    const QString before = stored();
    bob.paste("extras/level/field", PasteLinkInto, "menu");
    EXPECT_TRUE(bob.prompts.said("Another user has deleted \"field\"."));
    EXPECT_EQ(stored(), before);
}

TEST_F(TwoUsers, ASceneThatTheOtherHasTakenOffItsSecondScreenKeepsItsIds) {
    ann.paste("menu/back", PasteLinkInto, "extras/level");
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    const int id = bob.objectAt("menu/back").id();
    ann.remove({"extras/level/back"});
    // Bob still sees the scene on two screens, but in the files it is on one. There is nothing
    // left to separate, and a copy with new ids would break what refers to the old ones.
    bob.run(MakeSceneUnshared, "menu/back");
    EXPECT_EQ(bob.objectAt("menu/back").id(), id);
}

TEST_F(TwoUsers, AMoveThatWasNotedAndNeverWrittenTakesNothingAway) {
    const auto idOf = [&](const QString& row) { return TreeRows::ownerOf(ann.at(row))->id(); };
    const UnfinishedMoves moves(ann.storage.paths(), idOf("menu"));
    const int back = idOf("menu/back");
    // By a colleague at another computer.
    const QString note = ann.storage.paths().file(".saving-move-" + QString::number(idOf("menu")));
    // Plants a note that "back" is on its way from "menu" to "level", though neither screen was
    // ever written. The scene is still on "menu".
    ASSERT_TRUE(writeFile(note, QString("%1 %2 1-2-3\n").arg(back).arg(idOf("extras/level")).toUtf8()));
    ann.create(NewSceneInItem, "menu", "front");
    ASSERT_TRUE(ann.drop({ann.at("menu/front")}, ann.at("extras/level")));
    // Ann's own move is finished and leaves no entry, and it does not clear away the note about
    // "back" either.
    EXPECT_THAT(moves.read().keys(), testing::ElementsAre(back));

    ann.paste("menu/back", PasteLinkInto, "extras/level");
    // Now "back" really is on "level", by a link. The note has to go, or it would look like a move
    // half done and cost "menu" its scene.
    EXPECT_THAT(moves.read().keys(), testing::IsEmpty());
    EXPECT_EQ(stored(), "menu(back(sky sun(ray))) extras(level(field(tree) front back(sky sun(ray))))");
}

TEST_F(TwoUsers, EveryCommandIsInTheFilesAtOnce) {
    // Each step works on the rows that the ones before have left, so their order cannot be changed
    // freely.
    const std::function<void()> steps[] = {
        [&] { ann.paste("extras", PasteAfter, "menu"); },
        [&] { ann.remove({"extras"}); },
        [&] { ann.paste("menu", PasteInto, "extras"); },
        [&] { ann.paste("menu/back", PasteLinkAfter, "extras/level/field"); },
        [&] { ann.paste("menu/back/sun", PasteAfter, "extras/level/field/tree"); },
        [&] { ann.drop({ann.at("menu/back/sky")}, ann.at("extras/level/field/tree")); },
        [&] { ann.drop({ann.at("extras/level/field")}, ann.at("menu")); },
        [&] {
            // "back" has been linked to a second screen above. Separated first, it can lose "sun"
            // without changing the other.
            ann.run(MakeSceneUnshared, "menu/back");
            ann.remove({"menu/back/sun"});
        },
        [&] { ann.drop({ann.at("extras")}, ann.at(""), 0); },
        [&] { ann.remove({"extras/level"}); },
    };
    for (const auto& step : steps) {
        const QString before = ann.outline();
        step();
        EXPECT_NE(ann.outline(), before);
        EXPECT_EQ(stored(), ann.outline());
        ASSERT_TRUE(bob.storage.refresher().updateProject());
        EXPECT_EQ(bob.outline(), ann.outline());
    }
    // The pattern keeps the texts that do not begin with "Delete", so nothing but the questions
    // about deletions may have been shown.
    EXPECT_THAT(ann.prompts.texts().filter(QRegularExpression("^(?!Delete)")), testing::IsEmpty());
    EXPECT_THAT(ann.lockFiles(), testing::IsEmpty());
    EXPECT_FALSE(ann.project.canUndo());
}

TEST_F(TwoUsers, ALockedFlagThatTheOtherHasSetMeanwhileStays) {
    ann.run(LockScene, "menu/back");
    // For Bob the scene is still unlocked. His command means to lock it, and must not switch off
    // the lock that Ann has set in the meantime.
    bob.run(LockScene, "menu/back");
    EXPECT_TRUE(bob.objectAt("menu/back").isLocked());
    pressSpace(bob, "menu/back/sky");
    EXPECT_FALSE(bob.project.isInEditMode());
    EXPECT_THAT(bob.prompts.texts(), testing::IsEmpty());
}

TEST_F(TwoUsers, ASceneThatCannotBeBroughtUpToDateIsNotEdited) {
    ann.run(NewSceneObjectInItem, "menu/back");
    const QString base = bob.storage.resources().resourceBaseFile();
    // Takes away a file that Bob needs for reading the scene anew, so that his copy stays without
    // Ann's object. The lock he took for the edit has to be given back.
    ASSERT_TRUE(QFile::rename(base, base + ".away"));
    pressSpace(bob, "menu/back");
    EXPECT_FALSE(bob.project.isInEditMode());
    EXPECT_THAT(bob.lockFiles(), testing::IsEmpty());

    ASSERT_TRUE(QFile::rename(base + ".away", base));
    // Must write nothing, or Bob's old copy would replace the scene and lose Ann's object.
    bob.project.switchOffEditMode();
    EXPECT_THAT(stored().toStdString(), testing::HasSubstr("new_object"));
}

TEST_F(TwoUsers, ACheckoutAndUnsavedWorkReplaceEachOtherOnlyWhenTheUserSaysSo) {
    // It asks for no lock.
    const auto checkOut = [this](const QString& sunX) {
        for (const auto& layout : ann.document.layouts()) {
            const QString path =
                ann.storage.paths().splitFile(SplitKind::Scene, layout->getName(), ann.objectAt("menu/back").id());
            const QDateTime former = fileTimeOf(path);
            QString text = readFile(path).valueOr({});
            // Fits an x of two digits that starts with 1. That is the one of "sun", 10 at first
            // and then 11 to 13; the 1.50 of "ray" and the 77 of "sky" do not match.
            text.replace(QRegularExpression("x=\"1\\d\""), "x=\"" + sunX + '"');
            QFile file(path);
            ASSERT_TRUE(writeFile(path, text.toUtf8()) && file.open(QIODevice::ReadWrite) &&
                        file.setFileTime(former.addSecs(1), QFile::FileModificationTime));
        }
    };
    const auto storedPlaces = [this] {
        EXPECT_TRUE(bob.storage.refresher().updateProject());
        return bob.objectAt("menu/back/sky").value("x") + ' ' + bob.objectAt("menu/back/sun").value("x");
    };
    pressSpace(ann, "menu/back/sky");
    checkOut("11");
    // Ann has changed nothing, so the file from outside is taken without a question.
    ann.project.switchOffEditMode();
    EXPECT_EQ(storedPlaces(), "0 11");
    EXPECT_THAT(ann.prompts.texts(), testing::IsEmpty());

    struct Case {
        Answer readsNewVersion;
        QString skyX, checkedOutSunX, stored;
    };
    // With No, Ann's work wins: her 77 is stored with the 11 she had read, and the 12 is lost.
    // With Yes it is given up: the 78 is dropped, and the file brings the 77 stored before and its
    // own 13.
    for (const Case& c : {Case{Answer::No, "77", "12", "77 11"}, {Answer::Yes, "78", "13", "77 13"}}) {
        pressSpace(ann, "menu/back/sky");
        ann.objectAt("menu/back/sky").changeProperty("x", c.skyX);
        checkOut(c.checkedOutSunX);
        ann.prompts.answers = {c.readsNewVersion};
        ann.addObjectRow("menu/back/sun", "image", "spot");
        ann.project.switchOffEditMode();
        EXPECT_EQ(storedPlaces(), c.stored);
        // The new object and the end of the edit both meet the changed file, but the question
        // comes once. Exchanging the list also empties it for the next case.
        EXPECT_EQ(std::exchange(ann.prompts.shown, {}).size(), 1U);
    }
}

TEST_F(TwoUsers, AnEditReachesEveryLayoutWhereverAColleagueHasMovedItsScene) {
    ann.drop({ann.at("menu/back")}, ann.at("extras/level"));
    // Bob has not refreshed. His command reads the project anew, which is why "back" can be found
    // under "level" below.
    bob.create(NewSceneInItem, "menu", "front");
    pressSpace(bob, "extras/level/field");
    pressSpace(bob, "extras/level/back/sky");
    bob.objectAt("extras/level/back/sky").setX(77);
    bob.project.switchOffEditMode();
    ASSERT_TRUE(ann.storage.openProject(path));
    for (const auto& layout : ann.document.layouts())
        EXPECT_EQ(layout->findObject(ann.objectAt("extras/level/back/sky").id())->getX(), 77) << layout->getName();
}

TEST_F(TwoUsers, AnObjectIsSharedAgainOnlyWhereNobodyIsEditingIt) {
    const auto switchSync = [&](const QString& value) {
        pressSpace(ann, "menu/back/sky");
        ann.objectAt("menu/back/sky").changeProperty("sync", value);
        ann.project.switchOffEditMode();
    };
    // Out of step, "sky" can lie in different scenes. Bob's drop then moves it in the second
    // layout alone.
    switchSync("0");
    bob.project.changeLayout(bob.document.layoutAt(1));
    ASSERT_TRUE(bob.drop({bob.at("menu/back/sky")}, bob.at("extras/level/field")));
    pressSpace(bob, "extras/level/field");
    // Sharing "sky" again would take it out of "field" in the second layout, which Bob is editing.
    // It is left as it was and Ann is told its name.
    switchSync("1");
    EXPECT_TRUE(ann.prompts.said("They stay unsynchronised:\nsky"));
    EXPECT_FALSE(ann.objectAt("menu/back/sky").isSync());
    bob.project.switchOffEditMode();
    EXPECT_EQ(bob.outline(), "menu(back(sun(ray))) extras(level(field(tree sky)))");

    switchSync("1");
    ASSERT_TRUE(bob.storage.refresher().updateProject());
    // With the lock gone, Ann's layout decides, and "sky" returns to "back" in front of "sun".
    EXPECT_EQ(bob.outline(), "menu(back(sky sun(ray))) extras(level(field(tree)))");
}

TEST_F(TwoUsers, WhatWasMadeInOneLayoutCanBeEditedInTheOther) {
    pressSpace(ann, "menu");
    // Changing the layout ends the edit of "menu" and gives up its locks, so the command after it
    // starts with none held.
    ann.project.changeLayout(ann.document.layoutAt(1));
    EXPECT_THAT(ann.lockFiles(), testing::IsEmpty());
    ann.run(NewSceneObjectInItem, "menu/back");
    EXPECT_EQ(ann.outline("menu"), "back(sky sun(ray) new_object)");
    EXPECT_THAT(ann.prompts.texts(), testing::IsEmpty());
}

} // namespace
} // namespace tessarine::level
