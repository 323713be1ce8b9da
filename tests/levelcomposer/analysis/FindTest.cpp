/*
 * Drives the find window and the find-and-replace window as a user would, through their fields,
 * buttons and the Return key. Results are judged by which object becomes current, by the collected
 * prompts and by the property values afterwards. Each search goes on from the current object, so
 * the order of the calls within a test matters.
 */
#include "levelcomposer/sceneview/ToolButtonAcceptingDrop.h"
#include "tests/levelcomposer/analysis/AnalysedProject.h"

#include <QComboBox>
#include <QLineEdit>
#include <QTest>

namespace tessarine::level {
namespace {

using testing::ElementsAre;

class Find : public AnalysedProject {
protected:
    using AnalysedProject::AnalysedProject;

    /// The name of what is current afterwards.
    QString find(const QString& typed) {
        // Typing key by key passes through whatever the field does with its input, unlike
        // setText(). When nothing is found the selection stays, so the returned name is then the
        // earlier one.
        QLineEdit& field = shown<QLineEdit>("editFindStr");
        field.clear();
        QTest::keyClicks(&field, typed);
        QTest::keyClick(&field, Qt::Key_Return);
        return currentName();
    }
};

TEST_F(Find, SelectsRowsByNameIdAndState) {
    trigger(Action::FindObject);
    EXPECT_EQ(find("btn"), "btnPlay");
    // The same words again move on to the next match, and without the case box btn also matches
    // Btn2.
    EXPECT_EQ(find("btn"), "Btn2");
    EXPECT_EQ(find("sky"), "sky");
    settings.editor.findDialogAutoSwitch = true;
    EXPECT_EQ(find("btn"), "btnPlay");
    EXPECT_EQ(find("btn"), "Btn2");
    click("rbGlobal");
    click("caseCheckBox");
    EXPECT_EQ(find("zzz"), "Btn2");
    find("LOGIC");

    click("byIDRadioButton");
    // A sign and leading zeros do not keep the id from being found.
    EXPECT_EQ(find("-00" + idOf("sky")), "sky");
    // Too large for a 32-bit int, so it is refused as a format error, not reported as missing.
    find("99999999999");
    click("byStateRadioButton");
    // No object is hidden yet, so this first click yields the last of the prompts below.
    click("findButton");
    object("logic").setHiddenInGame(true);
    click("findButton");
    EXPECT_EQ(currentName(), "logic");
    EXPECT_THAT(prompts.texts(),
                ElementsAre("Object with name \"zzz\" not found!", "Object with name \"LOGIC\" not found!",
                            "Object id (99999999999) has invalid format.", "Inactive object not found!"));
}

TEST_F(Find, SelectsTheUsersOfAResourceOrAText) {
    trigger(Action::FindResIDInfo);
    EXPECT_EQ(find(number(coinImage)), "btnPlay");
    click("rbUp");
    EXPECT_EQ(find(number(coinImage)), "Btn2");
    // An empty field is passed over without a prompt, as the list below shows.
    find("");
    project().select(&object("sky"));
    emit bench().findTextButton.textDropped(greeting);
    click("findButton");
    EXPECT_EQ(currentName(), "Btn2");
    find("-3");
    find(" 44 ");
    EXPECT_THAT(prompts.texts(), ElementsAre("Object id (-3) must be equal to or greater than 0.",
                                             "Text resource with id 44 not found!"));
}

TEST_F(Find, ReplacesValuesAndMarksTheProject) {
    trigger(Action::FindAndReplaceObject);
    shown<QComboBox>("cbVlaue").setCurrentIndex(1);
    click("replaceAllButton");
    EXPECT_FALSE(document.isModified());
    click("findButton");
    EXPECT_EQ(currentName(), "sky");
    // A single find and replace touches only the object it stops at: sky has 1, btnPlay still 0.
    EXPECT_EQ(object("sky").value("trace") + object("btnPlay").value("trace"), "10");
    EXPECT_TRUE(document.isModified() && object("back").isChanged());

    project().select(&object("logic"));
    Scene& scene = *object("btnPlay").holdingScene();
    // The locked round has to come first, since after the other one trace would be 1 already and a
    // refusal could not be seen.
    for (const bool locked : {true, false}) {
        scene.setLocked(locked);
        prompts.answers = {Answer::Ok};
        click("replaceAllButton");
        EXPECT_EQ(object("btnPlay").value("trace"), locked ? "0" : "1");
    }
    ASSERT_TRUE(project().undo());
    EXPECT_EQ(object("btnPlay").value("trace"), "0");
    EXPECT_TRUE(prompts.said("locked:\n" + scene.getName()));

    shown<QComboBox>("cbPropertie").setCurrentText("txt");
    EXPECT_FALSE(shown("replaceAllButton").isEnabled());
    // This search heeds case but accepts a part of the value: "Day" misses the default "Good day",
    // which "day" finds.
    shown<QLineEdit>("findText").setText("Day");
    click("rbGlobal");
    click("findnNextButton");
    EXPECT_TRUE(prompts.said("Object with attribute txt value Day not found!"));
    shown<QLineEdit>("findText").setText("day");
    click("findnNextButton");
    EXPECT_EQ(currentName(), "Btn2");
}

struct FindInSharedProject : Find {
    FindInSharedProject() : Find(SaveMode::Split) {}
};

TEST_F(FindInSharedProject, ReplacesOnlyWhatIsInEditMode) {
    trigger(Action::FindAndReplaceObject);
    shown<QComboBox>("cbVlaue").setCurrentIndex(1);
    click("findButton");
    EXPECT_TRUE(prompts.said("edit mode"));
    // sky belongs to back. Replacing while hud is in edit mode leaves its trace at 0, and only the
    // round for back sets it to 1.
    for (const auto& [scene, trace] : {std::pair{"hud", "0"}, {"back", "1"}}) {
        project().select(&object(scene));
        project().changeTreeItemEditMode();
        prompts.answers = {Answer::Ok};
        click("replaceAllButton");
        project().switchOffEditMode();
        EXPECT_EQ(object("sky").value("trace"), trace);
    }
}

} // namespace
} // namespace tessarine::level
