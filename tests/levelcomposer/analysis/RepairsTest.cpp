/*
 * Damages a project, saves it and opens it again to check the repairs the editor then offers or
 * makes: scenes that belong to no screen, ids used twice and text colours in an old form. The
 * fixture causes the damage and queues the answers to the prompts before the project is reopened.
 * The tests then read the table of the window, the document and, in split mode, the files on disk.
 */
#include "levelcomposer/analysis/ProjectRepairs.h"
#include "tests/levelcomposer/analysis/AnalysedProject.h"

#include <QLineEdit>
#include <QTableWidget>

namespace tessarine::level {
namespace {

using testing::ElementsAre;

class Repairs : public AnalysedProject {
protected:
    using AnalysedProject::AnalysedProject;

    // The scenes go straight into the layout without a screen, and that is what makes them lost.
    // The window has to be shown, since a widget in a hidden window never counts as visible.
    void loseTwoScenes() {
        for (const char* name : {"first", "second"})
            layout().addScene(std::make_unique<Scene>(document.context(), document.context().createID(), name));
        window.show();
        saveAndOpen();
    }
    void reopen(std::deque<Answer> answers) {
        prompts.answers = std::move(answers);
        ASSERT_TRUE(bench().session.reopenProject());
    }
    QTableWidget& table(const char* name = "lostSceneIDsTableWidget") const {
        return *window.findChild<QTableWidget*>(name);
    }
    // The cell must hold a button, as the cast is unchecked. Pending events are run so that the
    // table is up to date when the caller counts its rows.
    void press(int row, int column) const {
        static_cast<QAbstractButton*>(table().cellWidget(row, column))->click();
        QCoreApplication::processEvents();
    }
    QStringList screensOf(const QString& scene) const {
        QStringList names;
        for (const Screen* screen : object(scene).holdingScene()->getParentScreens())
            names << screen->getName();
        return names;
    }

    static constexpr int kSave = 3;
    static constexpr int kDelete = 4;
};

TEST_F(Repairs, LostScenesAreOfferedOnOpeningAndTouchedOnlyAfterTwoAnswers) {
    loseTwoScenes();
    EXPECT_TRUE(prompts.said("There are number of lost scenes in the project."));
    reopen({Answer::Discard, Answer::Cancel});
    EXPECT_TRUE(table().isVisible());
    EXPECT_EQ(table().rowCount(), 2);

    // Cancel as the second answer above left both scenes lost. Save and Ok put them on an error
    // screen, modified but with nothing to undo.
    reopen({Answer::Save, Answer::Ok});
    EXPECT_THAT(screensOf("first") + screensOf("second"), ElementsAre("ERROR_SCREEN", "ERROR_SCREEN"));
    EXPECT_TRUE(document.isModified());
    EXPECT_FALSE(project().canUndo());
    EXPECT_FALSE(table().isVisible());

    // The leading No answers for the changes the last repair left unsaved, so the scenes are lost
    // again and can now be deleted.
    reopen({Answer::No, Answer::Discard, Answer::Ok});
    EXPECT_EQ(layout().getScenes().size(), 2);
    EXPECT_TRUE(document.isModified());
}

struct SharedRepairs : Repairs {
    SharedRepairs() : Repairs(SaveMode::Split) {}
};

TEST_F(SharedRepairs, ASceneWhoseLockIsRefusedStaysLost) {
    // The rescue uses this existing screen, so a lock on it is enough to refuse the save.
    const int errorScreen = addScreen("ERROR_SCREEN 2").id();
    loseTwoScenes();
    // The path is worked out now because the scene can no longer be looked up by name once it is
    // deleted.
    const QString first = storage.paths().splitFile(SplitKind::Scene, layout().getName(), object("first").id());
    {
        TestEditor bob(Types::Sample, "Bob");
        bob.settings.editor.workMode = WorkMode::MultiUser;
        ASSERT_TRUE(bob.storage.openProject(storage.getProjectFilePath()));
        const HeldLock lock = bob.storage.locks().lockItem(SplitKind::Screen, bob.layout(), errorScreen);
        press(1, kSave);
        EXPECT_TRUE(prompts.said("locked by user"));
        EXPECT_EQ(table().rowCount(), 2);
    }
    // Bob's lock ended with the block, so the same press now succeeds. Row 1 was "second", which
    // leaves "first" in row 0.
    press(1, kSave);
    ASSERT_EQ(table().rowCount(), 1);
    EXPECT_TRUE(QFileInfo::exists(first));
    press(0, kDelete);
    EXPECT_TRUE(QFileInfo::exists(first)) << "while the user has not agreed";
    prompts.answers = {Answer::Yes};
    press(0, kDelete);
    EXPECT_FALSE(QFileInfo::exists(first));
    reopen({});
    EXPECT_THAT(screensOf("second"), ElementsAre("ERROR_SCREEN 2"));
    EXPECT_FALSE(table().isVisible());
}

TEST_F(SharedRepairs, ALostSceneIsDeletedThoughAMergeHasLeftAFileOfItsScreen) {
    loseTwoScenes();
    const QString scene = storage.paths().splitFile(SplitKind::Scene, layout().getName(), object("first").id());
    // Written after opening, so the table still lists the scene although a screen file now names
    // its id.
    folder.write("Game/screens_" + layout().getName() + "/999.screen",
                 QString("<screen id=\"999\"><stg id=\"%1\"/></screen>").arg(object("first").id()).toUtf8());
    prompts.answers = {Answer::Yes};
    press(0, kDelete);
    EXPECT_FALSE(QFileInfo::exists(scene));
    EXPECT_TRUE(QFileInfo::exists(scene + ".bak"));
}

TEST_F(SharedRepairs, ASceneThatAColleagueIsAddingIsNotTakenForLost) {
    const QString screens = "Game/screens_" + layout().getName();
    loseTwoScenes();
    ASSERT_TRUE(prompts.said("lost scenes"));
    // Without this the prompt from the first opening would still be found by the last check.
    prompts.shown.clear();
    folder.write(screens + "/1.lock", "Bob=1");
    folder.write(screens + "/1.lock.another-machine", "");
    reopen({});
    EXPECT_FALSE(prompts.said("lost scenes"));
}

TEST_F(Repairs, DuplicatedIdsLeadToTheirObjects) {
    // The new child takes the id of "sky", so two objects share it and the table gets two rows.
    object("hud").addChild(std::make_unique<SceneObject>(document.context(), object("sky").id(), "image", "twin"));
    window.show();
    saveAndOpen();
    QTableWidget& duplicates = table("doubleIDTableWidget");
    ASSERT_TRUE(duplicates.isVisible());
    ASSERT_EQ(duplicates.rowCount(), 2);
    emit duplicates.itemDoubleClicked(duplicates.item(0, 0));
    EXPECT_EQ(currentName(), "sky");
    emit duplicates.itemDoubleClicked(duplicates.item(0, 2));
    EXPECT_EQ(shown<QLineEdit>("editFindStr").text(), duplicates.item(0, 2)->text());
    // The id of its own that one of them has got is not saved yet.
    prompts.answers = {Answer::No};
    trigger(Action::CloseProject);
    EXPECT_FALSE(duplicates.isVisible());
}

TEST_F(Repairs, OldTextColoursBecomeOpaqueAndAreSaved) {
    EXPECT_FALSE(restoreTextColours(project()));
    object("Btn2").setPropertyValueSilently("fc1", "123456");
    onNextDialog([](QDialog& saveMode) { saveMode.accept(); });
    saveAndOpen();
    // "123456" gains FF in front, while the "00FF00" of "logic" keeps its six digits.
    EXPECT_EQ(object("Btn2").value("fc1") + object("logic").value("fc1"), "FF12345600FF00");
    EXPECT_FALSE(document.isModified());
}

} // namespace
} // namespace tessarine::level
