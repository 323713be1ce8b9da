/*
 * Tests the dialogs for project options and editor settings by filling in widgets found by name
 * and calling accept() or reject() without running the dialog. The results are then read back from
 * the files in a temporary project folder, from the layout and from the stored settings. Several
 * tests change the project between opening the dialog and OK, to see that only the user's own
 * changes are written over the work of others.
 */
#include "tests/support/model/ModelRig.h"

#include "common/environment/Folders.h"
#include "common/formats/xml/XmlText.h"
#include "levelcomposer/dialogs/options/ProjectOptionsDialog.h"
#include "levelcomposer/dialogs/options/editor/SetupEditorDialog.h"
#include "project/settings/LoadingPictures.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/project/TestEditor.h"

#include <QApplication>
#include <QListWidget>
#include <QPushButton>
#include <QRadioButton>
#include <QTableWidget>

namespace tessarine::level {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The attributes and elements that the dialog does not show, such as banners, are there to prove
// that saving keeps them.
const QByteArray kViewerXml = R"(<viewer><dev nm="tablet" w="1024" h="768" auto="1"/><dev nm="any" autoScX="0" sy="2"/>
<banners x="1"/><default prj="project.ridova" scr="3"/></viewer>)";

// Stops the whole run with the widget's name when it is missing, instead of dereferencing a null
// pointer.
template <typename Widget>
Widget& find(const QWidget& parent, const char* name) {
    Widget* widget = parent.findChild<Widget*>(name);
    if (!widget)
        qFatal("There is no widget %s", name);
    return *widget;
}

// Searching for the common base class makes this work for push buttons, check boxes and radio
// buttons alike.
void click(const QWidget& parent, const char* name) {
    find<QAbstractButton>(parent, name).click();
}

// The members depend on their order: prompts refers into rig, and context is built from rig,
// settings and prompts.
struct Options : testing::Test {
    Options() {
        // The tests get their own copy of the system folder, because one of them writes a style
        // sheet into it.
        EXPECT_TRUE(copyFolder(test::binFolder() / "system", toPath(folder / "system")));
        settings.editor.customSysPath = folder / "system";
        settings.editor.projectOptionsDir = folder.path();
        // The options are written first so that load() reads back the two folders set above.
        // Likewise app.icf has to be on the disk before it is read below.
        settings.editor.writeEditorOptions();
        EXPECT_TRUE(settings.load(prompts));
        folder.write("viewer.xml", kViewerXml);
        folder.write("app.icf",
                     "[S3E]\nWinWidth=800\nWinHeight=600\n[Game]\nalignType=7\n[GameMemory]\nMB_GRAFICS=90000000\n");
        settings.readProjectOptions(folder / "P.ridova");
        settings.icf.readEditorOptions(folder.path(), "P");
        context.projectFolder = folder.path();
        context.packLinks = [] { return QMap<int, QString>{{2, "http://a/2"}}; };
        // savedPacks stays empty until the dialog saves packages, so a test can tell "not saved"
        // from "saved an empty list".
        context.saveDownloadables = [this](const QMap<int, QString>& links) { savedPacks = links; };
    }
    ~Options() override {
        // The stored settings and the system folder outlive the fixture, so both are put back for
        // the next test.
        openSettings(Program::LevelComposer)->clear();
        setSystemDir(fromPath(test::binFolder() / "system"));
    }

    test::QtTemporaryFolder folder;
    test::ModelRig rig;
    test::RecordingPrompts& prompts = rig.prompts;
    EditorSettings settings;
    ProjectOptionsContext context{rig.document, settings, prompts};
    std::optional<QMap<int, QString>> savedPacks;
};

TEST_F(Options, OkWithoutAChangeLosesNothing) {
    rig.addScreen(5);
    rig.addObject(*rig.scene, 9, "refs", {{"scr", "5"}});
    rig.screen->setPreloadIds({5});
    rig.layout->setPackProfiles({{"first", {{1, 2}}}});
    rig.document.setCurrentScreen(rig.screen);
    // Building the model has marked the document as modified, which would hide whether the dialog
    // does so.
    rig.document.resetModified();

    ProjectOptionsDialog(context, nullptr).accept();

    // The file is compared byte for byte, including the attributes the dialog does not know.
    EXPECT_EQ(folder.read("viewer.xml"), kViewerXml);
    // The last two lines are not in the fixture's app.icf, so OK adds them while it keeps the
    // others.
    for (const char* line : {"WinWidth=800", "alignType=7", "MB_GRAFICS=90000000", "save=1", "cut=1"})
        EXPECT_THAT(folder.read("app.icf").toStdString(), HasSubstr(line));
    EXPECT_THAT(rig.screen->preloadIds(), ElementsAre(5));
    EXPECT_THAT(rig.layout->getPackProfileNames(), ElementsAre("first"));
    EXPECT_FALSE(rig.document.isModified() || savedPacks);
    EXPECT_THAT(prompts.texts(), ElementsAre());
}

TEST_F(Options, TheChosenScreenSettingAndSwitchesReachTheGamesFile) {
    ProjectOptionsDialog dialog(context, nullptr);
    auto& sizes = find<QListWidget>(dialog, "screenSettings");
    EXPECT_EQ(sizes.currentItem()->text(), "800x600 Landscape ratio:1.33333");
    sizes.setCurrentItem(sizes.findItems("960x640 Landscape ratio:1.5", Qt::MatchExactly).at(0));
    find<QLineEdit>(dialog, "mbEdit").setText("50000000");
    click(dialog, "debugCheckBox");

    dialog.accept();

    // A new object is read from the file, so values that merely stayed in memory would not pass.
    AppIcfOptions stored;
    stored.readEditorOptions(folder.path(), "P");
    EXPECT_EQ(QSize(stored.winWidth, stored.winHeight), QSize(960, 640));
    // The typed 50000000 does not arrive as it is: 40000000 is stored.
    EXPECT_EQ(stored.mbGrafics, "40000000");
    EXPECT_TRUE(stored.debugEnabled);
}

// Deleting an entry brings back the one that was current before it was chosen. A user can thus
// pick an entry in order to delete it without changing the size in use.
TEST_F(Options, AnotherScreenSettingIsDeletedWithoutBeingUsed) {
    ProjectOptionsDialog dialog(context, nullptr);
    auto& sizes = find<QListWidget>(dialog, "screenSettings");
    sizes.setCurrentItem(sizes.findItems("960x640 Landscape ratio:1.5", Qt::MatchExactly).at(0));
    click(dialog, "deleteSettings");
    EXPECT_EQ(sizes.currentItem()->text(), "800x600 Landscape ratio:1.33333");
    // Now the size in use is deleted itself. The entry chosen before it is already gone, so
    // nothing is selected.
    click(dialog, "deleteSettings");
    EXPECT_FALSE(sizes.currentItem()) << "neither is the next entry";
    sizes.setCurrentRow(1);
    const QString wanted = sizes.currentItem()->text();
    sizes.setCurrentRow(2);
    click(dialog, "deleteSettings");
    EXPECT_EQ(sizes.currentItem()->text(), wanted);

    click(dialog, "addSettingsButton");
    const QString added = sizes.currentItem()->text();
    sizes.setCurrentRow(0);
    click(dialog, "deleteSettings");
    EXPECT_EQ(sizes.currentItem()->text(), added);
}

TEST_F(Options, AScreenSettingIsUsedAlsoInThePlaceOfADeletedOne) {
    // A width of 1282 is set before the dialog is built, so the dialog starts from a size other
    // than the fixture's 800.
    settings.icf.winWidth = 1282;
    ProjectOptionsDialog dialog(context, nullptr);
    auto& sizes = find<QListWidget>(dialog, "screenSettings");
    const int row = sizes.currentRow();
    click(dialog, "deleteSettings");
    sizes.addItem("960x640 Landscape ratio:1.5");
    // The row number is the same as at the start but the entry is another one, so comparing row
    // numbers would miss the change.
    sizes.setCurrentRow(row);
    dialog.accept();
    EXPECT_EQ(settings.icf.winWidth, 960);
}

TEST_F(Options, ThePicturesOfTheLoadingScreenReachTheGamesFile) {
    folder.write("app.icf", "[Progress]\nusualBar=9\nactivity=4\n");
    context.imageNames = {{4, "ring"}, {7, "bar"}};
    ProjectOptionsDialog dialog(context, nullptr);
    EXPECT_EQ(find<QComboBox>(dialog, "activity").currentText(), "ring (4)");
    // Index 2 is "bar" with id 7, behind "ring" at index 1.
    find<QComboBox>(dialog, "firstBar").setCurrentIndex(2);
    dialog.accept();
    // The value -1 stands for a picture that is not set. Id 9 is not among imageNames, yet OK must
    // not drop it.
    EXPECT_THAT(LoadingPictures::read(folder.path()).ids, ElementsAre(4, -1, 7, -1, 9))
        << "9 is no image of the project";
    folder.write("platform.icf", "[Progress]\nfirstBg=12\n");
    // Collects the ids of both files in ascending order and leaves out the unset ones.
    EXPECT_THAT(LoadingPictures::allIn(folder.path()), ElementsAre(4, 7, 9, 12));
}

TEST_F(Options, EditingDeviceRulesKeepsTheRestOfTheFile) {
    ProjectOptionsDialog dialog(context, nullptr);
    auto& rules = find<QListWidget>(dialog, "ListBox_settings");
    EXPECT_EQ(rules.item(0)->text(), "tablet: w=1024 h=768: ");
    // No aspect ratio has been entered yet, so the rule is refused with a message and the list
    // stays as it was.
    click(dialog, "Button_add_item");
    EXPECT_THAT(prompts.texts(), ElementsAre("Aspect ratio must be greater than 0!"));
    rules.setCurrentRow(0);
    // The name needs escaping in XML and holds letters outside ASCII; it has to come back
    // unchanged when the file is parsed. The ratio is typed with a decimal comma and stored as
    // 1.5.
    find<QLineEdit>(dialog, "Edit_Rule_Name").setText("<wide & \"мир\">");
    find<QLineEdit>(dialog, "Edit_opt_screen2").setText("1,5");
    click(dialog, "Button_add_item");
    // The new rule was appended as the third, and one step up makes it the second, which is why it
    // is looked for at index 1 below.
    click(dialog, "button_up");
    click(dialog, "CheckBoxProgressBar");

    dialog.accept();

    const QByteArray file = folder.read("viewer.xml");
    for (const char* kept : {R"(h="768" auto="1")", R"(<banners x="1"/>)", R"(scr="3" progressbar="0")"})
        EXPECT_TRUE(file.contains(kept)) << kept;
    EXPECT_EQ(find<QListWidget>(ProjectOptionsDialog(context, nullptr), "ListBox_settings").count(), 3);
    const auto root = parseXml(file);
    EXPECT_EQ(root->children()[1]->attribute("nm"), "<wide & \"мир\">");
    EXPECT_EQ(root->children()[1]->attribute("aspE"), "1.5");
}

TEST_F(Options, AChangedRuleKeepsWhatWasNotChanged) {
    // Each case works on the file that the one before has saved. In the last one a ratio is added
    // to a rule of 1024 by 768, and the start of the range comes from that size: 1024 / 768 =
    // 1.33333.
    const std::tuple<int, const char*, const char*, const char*> changes[] = {
        {0, "Edit_Rule_Name", "pad", R"(w="1024" h="768" auto="1")"},
        {1, "Edit_Rule_Name", "all", R"(<dev nm="all" sy="2")"},
        {0, "Edit_opt_screen2", "1.5", R"(auto="1" aspB="1.33333" aspE="1.5")"},
    };
    for (const auto& [row, field, text, expected] : changes) {
        ProjectOptionsDialog dialog(context, nullptr);
        auto& rules = find<QListWidget>(dialog, "ListBox_settings");
        // Choosing the other row first makes the next line a real change of row, which loads the
        // rule into the edit fields.
        rules.setCurrentRow(1 - row);
        rules.setCurrentRow(row);
        find<QLineEdit>(dialog, field).setText(text);
        click(dialog, "Button_change_item");
        dialog.accept();
        EXPECT_TRUE(folder.read("viewer.xml").contains(expected)) << folder.read("viewer.xml").toStdString();
    }
    EXPECT_THAT(prompts.texts(), ElementsAre());

    ProjectOptionsDialog dialog(context, nullptr);
    find<QListWidget>(dialog, "ListBox_settings").setCurrentRow(0);
    for (auto* mode : dialog.findChildren<QComboBox*>()) {
        // Combo boxes without this entry give -1 and are left alone.
        if (const int fixed = mode->findText("Scale X"); fixed >= 0)
            mode->setCurrentIndex(fixed);
    }
    click(dialog, "Button_change_item");
    dialog.accept();
    EXPECT_FALSE(folder.read("viewer.xml").contains("auto=")) << "which would overrule the new scale";
}

TEST_F(Options, WhatWasTypedButNotAppliedIsOffered) {
    // No comes first, because Yes changes the files that the other round expects to find
    // untouched.
    for (const Answer answer : {Answer::No, Answer::Yes}) {
        ProjectOptionsDialog dialog(context, nullptr);
        find<QSpinBox>(dialog, "widthEdit").setValue(1280);
        find<QListWidget>(dialog, "ListBox_settings").setCurrentRow(0);
        find<QLineEdit>(dialog, "Edit_Rule_Name").setText("wide");
        // Two questions are expected: one for the rule when the row changes, the other for the
        // screen size on OK.
        prompts.answers = {answer, answer};
        find<QListWidget>(dialog, "ListBox_settings").setCurrentRow(1);
        dialog.accept();
        AppIcfOptions stored;
        stored.readEditorOptions(folder.path(), "P");
        EXPECT_EQ(stored.winWidth, answer == Answer::Yes ? 1280 : 800);
        EXPECT_EQ(folder.read("viewer.xml").contains(R"(nm="wide")"), answer == Answer::Yes);
    }
}

TEST_F(Options, WhatWasTypedForARuleIsOfferedBeforeItMoves) {
    ProjectOptionsDialog dialog(context, nullptr);
    auto& rules = find<QListWidget>(dialog, "ListBox_settings");
    rules.setCurrentRow(0);
    find<QLineEdit>(dialog, "Edit_Rule_Name").setText("wide");
    prompts.answers = {Answer::Yes};
    // The edit has to be applied to row 0 before the move. Otherwise the typed name could end up
    // with the rule that takes its place.
    click(dialog, "button_down");
    EXPECT_EQ(rules.currentRow(), 1);
    EXPECT_TRUE(rules.item(1)->text().startsWith("wide")) << rules.item(1)->text();
}

TEST_F(Options, AViewerXmlThatCannotBeReadOrWrittenIsReportedAndKept) {
    ProjectOptionsDialog dialog(context, nullptr);
    // Without a change OK would have no reason to write the file, and the missing permission would
    // go unnoticed.
    click(dialog, "CheckBoxProgressBar");
    QFile::setPermissions(folder / "viewer.xml", QFile::ReadOwner);
    dialog.accept();
    EXPECT_TRUE(prompts.said("viewer.xml not open!"));

    QFile::setPermissions(folder / "viewer.xml", QFile::ReadOwner | QFile::WriteOwner);
    folder.write("viewer.xml", "<viewer><dev");
    ProjectOptionsDialog(context, nullptr).accept();
    EXPECT_TRUE(prompts.said("Viewer.xml not found at"));
    // The truncated file stays as it is, so the user can still repair it by hand.
    EXPECT_EQ(folder.read("viewer.xml"), "<viewer><dev");
}

TEST_F(Options, ProfilesOfBothSectionsReachTheLayout) {
    rig.addScreen(5);
    ProjectOptionsDialog dialog(context, nullptr);
    for (const char* name : {"packing", "preloading"}) {
        // Both sections contain widgets of the same names, so the search is limited to one section
        // at a time.
        const auto& section = find<QWidget>(dialog, name);
        EXPECT_FALSE(find<QWidget>(section, "moveAllRight").isEnabled());
        for (const char* button : {"addProfileButton", "addProfileButton", "removeProfileButton"})
            click(section, button);
        // Two profiles were added and one removed. The remaining one is in row 1, because row 0 is
        // not a profile.
        find<QListWidget>(section, "profilesList").item(1)->setText(name);
        // The button is looked for without find(), which would stop the run in a section that does
        // not have it.
        if (auto* addPack = section.findChild<QAbstractButton*>("addPack"))
            addPack->click();
        click(section, "moveAllRight");
    }

    dialog.accept();

    // Both screens end up in pack 1. In the preloading profile screen 1 loads 5, while screen 5
    // loads nothing.
    EXPECT_THAT(rig.layout->getPackProfiles(), ElementsAre(PackProfile{"packing", {{1, 1}, {5, 1}}}));
    EXPECT_THAT(rig.layout->getPreloadProfiles(), ElementsAre(PreloadProfile{"preloading", {{1, {5}}, {5, {}}}}));
    EXPECT_TRUE(rig.document.isModified());
}

TEST_F(Options, AWrongPackageIsCorrectedInTheOpenDialog) {
    struct Case {
        const char *id, *link, *warning;
        bool saved;
    };
    // The table already holds package 2, so "02" is a second link for the same number. A missing
    // link is just a warning and is saved all the same. That case has to be last, because
    // savedPacks is not reset between the rounds.
    for (const Case& c : {Case{"packID", "http://b", "equal to or greater than 1", false},
                          {"02", "http://b", "more than one link", false},
                          {"3", "http://[", "is invalid for package 3", false},
                          {"3", " ", "is missed for package 3", true}}) {
        ProjectOptionsDialog dialog(context, nullptr);
        click(dialog, "addBtn");
        auto& table = find<QTableWidget>(dialog, "downloadablePackagesTableWidget");
        table.item(1, 0)->setText(c.id);
        table.item(1, 1)->setText(c.link);
        // The title belongs to another page and is used as a marker: it reaches the settings only
        // if the pages are saved.
        find<QLineEdit>(dialog, "lineEditWinTitle").setText(c.warning);
        dialog.accept();
        EXPECT_TRUE(prompts.said(c.warning)) << c.warning;
        EXPECT_EQ(dialog.result() == QDialog::Accepted, c.saved) << c.warning;
        EXPECT_EQ(savedPacks.has_value(), c.saved) << c.warning;
        EXPECT_EQ(settings.icf.winTitle == c.warning, c.saved) << "no page is saved before all are right";
        // After a refusal the dialog turns to page 1, the one with the packages.
        EXPECT_EQ(find<QListWidget>(dialog, "listWidget").currentRow(), c.saved ? 0 : 1);
    }
}

// A merge of three states: what the dialog was opened with, what a colleague has made of it
// meanwhile, and what the user changed in the dialog. Only the difference between the first and
// the last is applied to the colleague's state.
TEST_F(Options, OkChangesOnlyWhatTheUserHasChangedInAList) {
    for (const int id : {5, 6}) {
        rig.addScreen(id);
        rig.addObject(*rig.scene, id + 10, "refs", {{"scr", QString::number(id)}});
    }
    rig.document.setCurrentScreen(rig.screen);
    rig.layout->setPackProfiles({{"old", {}}, {"web", {{5, 1}}}, {"gone", {}}, {"tv", {{6, 1}}}});
    rig.layout->setPreloadProfiles({{"web", {{1, {5}}, {5, {}}, {6, {}}}}});
    QMap<int, QString> links{{2, "http://a/2"}, {3, "http://a/3"}};
    // Returns the variable by its current value, so a second call during OK delivers the links
    // that the colleague has changed.
    context.packLinks = [&] { return links; };
    context.takeInOthersWork = [&] {
        rig.layout->setPackProfiles(
            {{"web", {{5, 1}, {6, 3}}}, {"gone", {}}, {"tv", {{6, 1}}}, {"New profile", {{5, 7}}}});
        rig.layout->setPreloadProfiles(
            {{"web", {{1, {5}}, {5, {6}}, {6, {}}}}, {"theirs", {{1, {}}, {5, {}}, {6, {}}}}});
        rig.screen->setPreloadIds({5});
        rig.screen->setPreloadIdsOff({6});
        links = {{2, "http://theirs/2"}, {3, "http://a/3"}, {4, "http://theirs/4"}};
        return true;
    };
    ProjectOptionsDialog dialog(context, nullptr);
    const auto& packing = find<QWidget>(dialog, "packing");
    auto& profiles = find<QListWidget>(packing, "profilesList");
    // Row 0 is not a profile, so the rows are: 1 old, 2 web, 3 gone, 4 tv.
    profiles.setCurrentRow(2);
    find<QListWidget>(packing, "screensList").item(0)->setSelected(true);
    click(packing, "moveRight");
    // Renamed before row 3 is removed, since the removal moves the later rows up.
    profiles.item(4)->setText("telly");
    profiles.setCurrentRow(3);
    click(packing, "removeProfileButton");
    click(packing, "addProfileButton");
    find<QListWidget>(find<QWidget>(dialog, "preloading"), "profilesList").item(1)->setText("eager");
    find<QListWidget>(dialog, "preloadScreensListWidget").item(1)->setCheckState(Qt::Checked);
    find<QTableWidget>(dialog, "downloadablePackagesTableWidget").removeRow(1);

    dialog.accept();

    // In "web" the 0 for screen 1 is the user's and the 3 for screen 6 the colleague's. "old"
    // stays deleted by the colleague and "gone" by the user. Two profiles called "New profile"
    // were added independently, so both are kept.
    EXPECT_THAT(rig.layout->getPackProfiles(),
                ElementsAre(PackProfile{"web", {{1, 0}, {5, 1}, {6, 3}}}, PackProfile{"telly", {{6, 1}}},
                            PackProfile{"New profile", {{5, 7}}}, PackProfile{"New profile", {}}));
    EXPECT_THAT(rig.layout->getPreloadProfiles(), ElementsAre(PreloadProfile{"eager", {{1, {5}}, {5, {6}}, {6, {}}}},
                                                              PreloadProfile{"theirs", {{1, {}}, {5, {}}, {6, {}}}}));
    // The colleague had switched 6 off, but the user ticked it, and the user's own change wins.
    EXPECT_THAT(rig.screen->preloadIds(), ElementsAre(5, 6));
    // The user removed package 3. Package 2 was not touched in the dialog, so it gets the
    // colleague's link.
    EXPECT_EQ(savedPacks, (QMap<int, QString>{{2, "http://theirs/2"}, {4, "http://theirs/4"}}));
}

TEST(SharedOptions, OkKeepsWhatAColleagueHasChangedMeanwhile) {
    test::TestEditor ann(test::TestEditor::Types::Sample, "Ann");
    test::TestEditor bob(test::TestEditor::Types::Sample, "Bob");
    const QString path = ann.createProject("Game", SaveMode::Split);
    ASSERT_TRUE(bob.storage.openProject(path));
    ann.folder.write("Game/viewer.xml", kViewerXml);
    const auto readIcf = [&] { ann.settings.icf.readEditorOptions(ann.storage.getProjectDir(), "Game"); };
    ProjectOptionsContext context{ann.document, ann.settings, ann.prompts};
    context.projectFolder = ann.storage.getProjectDir();
    // Stands for the refresh on OK: the options file is read again and then the project, before
    // Ann's own changes go in.
    context.takeInOthersWork = [&] {
        readIcf();
        return ann.storage.refresher().updateProject();
    };
    // The dialog is built before Bob's changes, so its widgets show the old title and width when
    // Ann presses OK.
    ProjectOptionsDialog dialog(context, nullptr);

    bob.settings.icf.winTitle = "Theirs";
    bob.settings.icf.winWidth = 960;
    ASSERT_TRUE(bob.settings.icf.writeEditorOptions(bob.prompts));
    bob.addScreen("Theirs");
    ASSERT_TRUE(bob.storage.saveProject());
    click(find<QWidget>(dialog, "packing"), "addProfileButton");
    click(dialog, "mouseOverCheck");
    dialog.accept();

    EXPECT_TRUE(ann.storage.saveProject());
    EXPECT_THAT(ann.prompts.texts(), ElementsAre());
    EXPECT_EQ(ann.layout().getScreens().size(), 1);
    EXPECT_THAT(ann.layout().getPackProfileNames(), ElementsAre("New profile"));
    // Reads the file again, so the expectations test what was written and not what Ann has in
    // memory.
    readIcf();
    EXPECT_EQ(ann.settings.icf.winTitle, "Theirs");
    EXPECT_EQ(ann.settings.icf.winWidth, 960);
    EXPECT_FALSE(ann.settings.icf.mouseOver) << "the template has it on";
}

TEST_F(Options, TheWorkModeChangesOnlyWhenTheProjectAllowsIt) {
    bool saved = false;
    // The second function captures the flag by reference, so setting it below changes the answer
    // of the same guard.
    context.guard = {[] { return 1; }, [&] { return saved; }};
    const auto choose = [&](const char* button) {
        SetupEditorDialog dialog(settings.editor, context.guard, prompts, nullptr);
        click(dialog, button);
        dialog.accept();
        return settings.editor.workMode;
    };

    EXPECT_EQ(choose("multiUserRadioButton"), WorkMode::SingleUser);
    saved = true;
    EXPECT_EQ(choose("multiUserRadioButton"), WorkMode::MultiUser);
    // Leaving the multi-user mode is refused, and this is the one attempt that brings up a prompt.
    EXPECT_EQ(choose("singleUserRadioButton"), WorkMode::MultiUser);
    EXPECT_THAT(prompts.texts(), ElementsAre("Other users work with this project."));
}

TEST_F(Options, OkKeepsAChoiceThatIsNotOnOffer) {
    settings.editor.currentLang = "LevelComposer_ru_RU";
    SetupEditorDialog dialog(settings.editor, {}, prompts, nullptr);
    // The list is empty, so the language in the settings cannot be selected. OK must not replace
    // it by the empty choice.
    ASSERT_EQ(find<QComboBox>(dialog, "langCB").count(), 0);
    dialog.accept();
    EXPECT_EQ(settings.editor.currentLang, "LevelComposer_ru_RU");
}

TEST_F(Options, EditorSettingsAreStoredOnOkAndAPreviewIsUndoneOnCancel) {
    folder.write("system/qss/Dark.qss", "QLabel{}");
    SetupEditorDialog cancelled(settings.editor, {}, prompts, nullptr);
    find<QComboBox>(cancelled, "stylesheetComboBox").setCurrentText("Dark");
    // The choice takes effect on the whole application at once, so cancelling has to restore the
    // earlier style sheet.
    EXPECT_EQ(qApp->styleSheet(), "QLabel{}");
    cancelled.reject();
    EXPECT_NE(qApp->styleSheet(), "QLabel{}");

    SetupEditorDialog dialog(settings.editor, {}, prompts, nullptr);
    find<QSpinBox>(dialog, "mainIntervalSpinBox").setValue(20);
    // The minimum of 50 exceeds the main interval of 20, so it is stored as 20.
    find<QSpinBox>(dialog, "minIntervalSpinBox").setValue(50);
    click(dialog, "saveAsBefore");
    click(dialog, "addUtilityButton");
    find<QTableWidget>(dialog, "utilitiesTable").item(0, 1)->setText("/opt/tool.sh");
    dialog.accept();

    EditorOptions stored;
    stored.readEditorOptions();
    EXPECT_EQ(stored.updateTimerMinInterval, 20);
    EXPECT_EQ(stored.bakSaveMode, BackupMode::BesideFile);
    EXPECT_EQ(stored.utilities.at(0).path, "/opt/tool.sh");
    EXPECT_EQ(stored.customToolsPath, "");
}

} // namespace
} // namespace tessarine::level
