/*
 * Plays the user in the editor's dialogs and checks what they say, create and keep. A test first
 * queues a callback with onNextDialog and the answers in files.answers or prompts.answers, then
 * triggers an action; the callback fills in the dialog while the action waits for it. Results are
 * read from prompts, storage and link, or from the files under folder. The first two suites open
 * the dialogs on a small screen and look for layout faults, and the others go through one dialog's
 * rules at a time.
 */
#include "common/environment/Folders.h"
#include "levelcomposer/dialogs/exchange/EndExportDialog.h"
#include "levelcomposer/dialogs/exchange/ImportHiddenDialog.h"
#include "levelcomposer/dialogs/exchange/ImportResourceDialog.h"
#include "levelcomposer/dialogs/items/CreateItemDialog.h"
#include "levelcomposer/dialogs/project/EditorPrompts.h"
#include "levelcomposer/dialogs/project/MessageDialog.h"
#include "levelcomposer/dialogs/project/ProjectWorningDialog.h"
#include "levelcomposer/dialogs/project/StartViewerWithDiffTime.h"
#include "levelcomposer/properties/dialogs/ChooseObjectDialog.h"
#include "levelcomposer/properties/states/SwitchCaseDialog.h"
#include "tests/levelcomposer/mainwindow/WindowTest.h"
#include "tests/support/smallscreen/SmallScreen.h"

#include <QLineEdit>
#include <QPlainTextEdit>
#include <QRadioButton>
#include <QTabWidget>
#include <QTableWidget>
#include <QTest>

namespace tessarine::level {

namespace {

// Adds to the window fixture what the dialogs read from the settings: the layout sets that fill
// the wizard's lists and a default parent folder for new projects. The folder is the test's own,
// so whatever a dialog writes stays inside it.
struct Dialogs : WindowTest {
    Dialogs() {
        settings.layouts = LayoutSets::load(systemDir(), prompts);
        settings.editor.defaultProjectDir = folder.path();
        // Where the script that starts the Viewer is written.
        setToolsDir(folder.path());
    }

    // Rows are only ticked, never cleared, so ticks from earlier calls on the same list add up. A
    // row past the end would give a null item and crash.
    static void tick(QDialog& dialog, const char* list, std::initializer_list<int> rows) {
        for (const int row : rows)
            child<QListWidget>(dialog, list).item(row)->setCheckState(Qt::Checked);
    }
    /// Gives what the user is told on pressing Next.
    QStringList next(QDialog& dialog) {
        // Cleared first, so that the result holds the messages of this press alone. An empty list
        // means that the page raised no objection.
        prompts.shown.clear();
        // The cast is unchecked: pass only dialogs that really are a Wizard.
        static_cast<Wizard&>(dialog).doNext();
        return prompts.texts();
    }
};

// Bases are constructed in the order they are listed, so the small screen is in force before
// WindowTest builds its window. Keep SmallScreen ahead of Dialogs.
struct SmallDialogs : testing::WithParamInterface<std::pair<const char*, int>>, test::SmallScreen, Dialogs {
    SmallDialogs() : SmallScreen(GetParam().first, GetParam().second) {}
};

TEST_P(SmallDialogs, FitTheScreenAndShowTheirTextsWhole) {
    // Actions that need a selected object would otherwise have nothing to work on.
    project.selectById(objectId);
    // The loop runs by number, so it covers the whole enum only while DebuggerHighlightObject is
    // its last value. An action added after it would go untested.
    for (int action = 0; action <= static_cast<int>(Action::DebuggerHighlightObject); ++action) {
        using enum Action;
        // These would take away what the others need.
        if (const auto each = static_cast<Action>(action);
            each != Exit && each != CloseProject && each != SaveProjectSplit) {
            EXPECT_EQ(faultsDuring([&] { trigger(each); }), QStringList());
        }
    }
    // Guards the loop itself: if the actions stopped opening dialogs, no faults would be found and
    // the test would pass for nothing.
    EXPECT_GE(seen().size(), 12) << seen().join(", ");
}

INSTANTIATE_TEST_SUITE_P(With, SmallDialogs,
                         testing::Values(std::pair("", 14), std::pair("LevelComposer", 14),
                                         std::pair("LevelComposer", 10)));

// Takes SmallScreen's default for the second argument. As above, the screen has to be set up
// before the window.
struct SmallQuestions : test::SmallScreen, Dialogs {
    SmallQuestions() : SmallScreen("LevelComposer") {}
};

TEST_F(SmallQuestions, FitTheScreenAndShowTheirTextsWhole) {
    // The 23 characters are repeated to 138 without a single space, so a label cannot rely on word
    // wrap to fit them.
    const QString path = QString("/home/somebody/projects").repeated(6);
    CreateItemDialog scene(ItemKind::Scene, &window);
    ImportHiddenDialog hidden({}, &window);
    ImportResourceDialog resources({.task = "AssetComposer imports the images, sounds and other resources."}, &window);
    MessageDialog told(path, path, &window);
    EndExportDialog ended(path, path, path, &window);
    ProjectWorningDialog name(&window);
    SwitchCaseDialog cases(&window);
    cases.load("1:opened_by_the_second_key", {"opened_by_the_second_key"});
    ChooseObjectDialog object(&window);
    object.load({layout().getScreens().last()}, objectId);
    // These dialogs are built directly with awkward contents, because running the actions would
    // not bring up such long texts.
    for (QDialog* each :
         std::initializer_list<QDialog*>{&scene, &hidden, &resources, &told, &ended, &name, &cases, &object}) {
        // A dialog gets its final geometry when it is shown, so it can't be measured before.
        each->show();
        EXPECT_EQ(faultsOf(*each), QStringList()) << each->metaObject()->className();
        each->hide();
    }
    files.answers << folder / "Copy";
    EXPECT_EQ(faultsDuring([&] { trigger(Action::SaveProjectAs); }), QStringList());
    // Only the dialog opened by the action is counted here; the eight shown by hand above do not
    // appear in seen().
    EXPECT_EQ(seen().join(','), "Save project");
}

TEST_F(Dialogs, TheWizardChecksEachPageAndCreatesEveryCombination) {
    onNextDialog([&](QDialog& wizard) {
        // This answer is bait: a missing name has to be reported before the wizard asks for a base
        // file, so the answer must still be queued afterwards.
        files.answers << "Other/project.resproj";
        EXPECT_EQ(next(wizard), QStringList("Project name is missed."));
        // The exchange also empties the queue, so the next press finds no base file and reports
        // that instead.
        EXPECT_EQ(std::exchange(files.answers, {}).size(), 1) << "asked for a base to copy too early";
        child<QLineEdit>(wizard, "projectNameLineEdit").setText("Fresh");
        EXPECT_EQ(next(wizard), QStringList("Project base is missed."));
        // The fixture's own project already occupies the folder Game, which makes this name a
        // duplicate.
        child<QLineEdit>(wizard, "projectNameLineEdit").setText("Game");
        child<QLineEdit>(wizard, "projectBaseLineEdit").setText("res");
        EXPECT_EQ(next(wizard), QStringList("Such project folder already exists.\n" + folder / "Game"));
        // The spaces have to be trimmed: the closing message and the folder both say Fresh without
        // them.
        child<QLineEdit>(wizard, "projectNameLineEdit").setText(" Fresh ");
        auto& parentFolder = child<QLineEdit>(wizard, "projectParentFolderLineEdit");
        parentFolder.clear();
        // Typed key by key because setText does not emit textEdited, as real typing does. A
        // relative path such as "games" counts as missing.
        QTest::keyClicks(&parentFolder, "games");
        EXPECT_EQ(next(wizard), QStringList("Project parent folder is missed.")) << "it does not say where it starts";
        parentFolder.clear();
        // The trailing slash must not end up doubled: the project is expected in games/Fresh.
        QTest::keyClicks(&parentFolder, folder / "games/");
        // This press leaves the first page. The following one is made with nothing ticked, to get
        // the complaint of the layout page.
        next(wizard);
        EXPECT_EQ(next(wizard), QStringList(message(Message::NoOrientationSelected)));
        tick(wizard, "layoutTypeListWidget", {0, 2});
        next(wizard);
        // Both empty lists are reported by one press, not one after the other.
        EXPECT_EQ(next(wizard),
                  (QStringList{message(Message::NoStoreSelected), message(Message::NoDistributionSelected)}));
        // Two layout types times two markets times one distribution make the four layouts checked
        // below, ordered by type first and market second.
        tick(wizard, "marketTypeListWidget", {0, 1});
        tick(wizard, "distributionTypeListWidget", {0});
        EXPECT_EQ(next(wizard), QStringList("Project \"Fresh\" was created."));
    });
    trigger(Action::NewProject);
    EXPECT_EQ(storage.getLayoutNames().join(' '),
              "Tablet_Global_Free Tablet_AppStore_Free Wide_Global_Free Wide_AppStore_Free");
    EXPECT_EQ(link.folder, folder / "games/Fresh");
}

TEST_F(Dialogs, ALayoutIsAddedOnceSwitchedToAndDeleted) {
    // Both runs choose the same combination. The second is accepted without a message but must not
    // add a duplicate, so the box ends with two entries: the original layout and one new.
    for (int run = 0; run < 2; ++run) {
        onNextDialog([&](QDialog& wizard) {
            EXPECT_EQ(next(wizard), QStringList(message(Message::NoOrientationSelected)));
            tick(wizard, "layoutTypeListWidget", {2});
            next(wizard);
            tick(wizard, "marketTypeListWidget", {0});
            EXPECT_EQ(next(wizard), QStringList(message(Message::NoDistributionSelected)));
            // A refused page leaves the wizard open; only the successful press below closes it.
            EXPECT_TRUE(wizard.isVisible());
            tick(wizard, "distributionTypeListWidget", {0});
            EXPECT_EQ(next(wizard), QStringList());
            EXPECT_FALSE(wizard.isVisible());
        });
        trigger(Action::AddNewLayout);
    }
    auto& box = child<QComboBox>(window, "layoutComboBox");
    ASSERT_EQ(box.count(), 2);
    box.setCurrentIndex(1);
    // object() now resolves in the layout chosen in the box, so the width of its screen shows that
    // the switch reached the document and not just the box.
    EXPECT_EQ(object().holdingScene()->getParentScreens().first()->getWidth(), 1280);

    // Cancel keeps both layouts, Yes leaves one. The order matters, since the second round needs
    // the layout that the first one spared.
    for (const auto& [answer, left] : {std::pair(Answer::Cancel, 2), {Answer::Yes, 1}}) {
        prompts.answers = {answer};
        onNextDialog([](QDialog& dialog) {
            tick(dialog, "layoutsListWidget", {1});
            dialog.accept();
        });
        trigger(Action::DeleteLayout);
        EXPECT_EQ(box.count(), left);
    }
    // The layout in use may have been the one deleted, so the box and the document must agree on
    // what is current now.
    EXPECT_EQ(box.currentText(), layout().getName());
}

TEST_F(Dialogs, TheViewersCopyOpensOnlyWithANameAndTheProjectItselfByItsOwn) {
    // Writes the Game/project.ridova that is opened below.
    ASSERT_TRUE(storage.saveViewerFiles({}));
    // Any other name opens the viewer's copy under that name, while the project's own name leads
    // to Game/Game.ridova instead.
    for (const auto& [name, file] : {std::pair("Named", "Game/project.ridova"), {"Game", "Game/Game.ridova"}}) {
        onNextDialog([name = name](QDialog& dialog) {
            // Accepting before a name is set must leave the dialog open.
            dialog.accept();
            EXPECT_TRUE(dialog.isVisible());
            child<QLineEdit>(dialog, "projectNameLE").setText(name);
            dialog.accept();
        });
        EXPECT_TRUE(session.openProject(folder / "Game/project.ridova"));
        EXPECT_EQ(storage.getProjectName(), name);
        EXPECT_EQ(storage.getProjectFilePath(), folder / file);
    }
}

TEST_F(Dialogs, ViewerOptionsGiveASizeOnlyWhenOneIsChosen) {
    // Each row is a button, a preset and the expected width and height joined by an x. A lone "x"
    // means that both are empty: with the default parameters, and with the preset "wide", which
    // holds no size. The custom button ignores the preset and gives 800x600.
    const char* const cases[][3] = {{"defaultParamsCB", "960x640 Landscape", "x"},
                                    {"selectRB", "960x640 Landscape", "960x640"},
                                    {"selectRB", "wide", "x"},
                                    {"customRB", "960x640", "800x600"}};
    for (const auto& [button, preset, size] : cases) {
        const StartViewerWithDiffTime dialog({preset}, nullptr);
        child<QRadioButton>(dialog, button).click();
        EXPECT_EQ(dialog.options().width + 'x' + dialog.options().height, size) << button;
        EXPECT_EQ(dialog.options().time, "");
    }
}

TEST_F(Dialogs, ProjectOptionsCreateAMissingViewerXmlButKeepADamagedOne) {
    const auto lookAtOptions = [this] {
        // Rejecting shows that merely opening the options creates the file, without the user
        // confirming anything.
        onNextDialog([](QDialog& dialog) { dialog.reject(); });
        trigger(Action::ProjectOptions);
    };
    QFile::remove(folder / "Game/viewer.xml");
    lookAtOptions();
    EXPECT_TRUE(folder.read("Game/viewer.xml").contains("<viewer"));

    // Cut off in the middle of a tag, so it cannot be parsed. It must stay byte for byte, as the
    // user may still want to repair it.
    folder.write("Game/viewer.xml", "<viewer><dev");
    lookAtOptions();
    EXPECT_EQ(folder.read("Game/viewer.xml"), "<viewer><dev");
}

TEST_F(Dialogs, PackagesThatALockedBaseRefusedAreNotListedAsIfItHeldThem) {
    // The locked round comes first on purpose: the second round then expects an empty table, which
    // fails if the refused package was remembered.
    for (const bool locked : {true, false}) {
        // The two calls return different types, so both are cast to void to fit one conditional
        // expression.
        locked ? static_cast<void>(folder.write("Game/locked", ""))
               : static_cast<void>(QFile::remove(folder / "Game/locked"));
        onNextDialog([](QDialog& dialog) {
            auto& table = child<QTableWidget>(dialog, "downloadablePackagesTableWidget");
            EXPECT_EQ(table.rowCount(), 0);
            child<QAbstractButton>(dialog, "addBtn").click();
            table.item(0, 0)->setText("2");
            table.item(0, 1)->setText("http://packs/2");
            dialog.accept();
        });
        trigger(Action::ProjectOptions);
        EXPECT_EQ(readFile(storage.resources().resourceBaseFile())->contains("http://packs/2"), !locked);
    }
}

TEST_F(Dialogs, TheEditorsSettingsOpenWhereTheyWereLeft) {
    // The first opening starts on tab 0 and is left on tab 3, where the second has to begin. The
    // tab is kept even though the dialog is rejected.
    for (const int expected : {0, 3}) {
        onNextDialog([&](QDialog& dialog) {
            EXPECT_EQ(dialog.findChild<QTabWidget*>()->currentIndex(), expected);
            dialog.findChild<QTabWidget*>()->setCurrentIndex(3);
            dialog.reject();
        });
        trigger(Action::SetupEditor);
    }
}

TEST_F(Dialogs, TheAboutBoxNamesTheOpenProject) {
    QStringList lines;
    onNextDialog([&](QDialog& dialog) {
        // The texts are copied while the dialog is open, since its fields may be gone once the
        // action returns.
        for (const QLineEdit* line : dialog.findChildren<QLineEdit*>())
            lines << line->text();
        dialog.accept();
    });
    trigger(Action::About);
    EXPECT_TRUE(lines.contains(storage.getProjectFilePath()));
}

TEST_F(Dialogs, OnlyALongReportIsAListToScroll) {
    // One line has to come as a plain message and forty as a text field that scrolls. Where
    // between them the change happens is not fixed here.
    for (const int count : {1, 40}) {
        bool isList = false;
        onNextDialog([&](QDialog& dialog) {
            isList = dialog.findChild<QPlainTextEdit*>("mainText") != nullptr;
            dialog.accept();
        });
        // Uses EditorPrompts itself, because the fixture's prompts only record messages and open
        // no dialog.
        EditorPrompts().warn("Duplicate IDs list", QString("id\n").repeated(count));
        EXPECT_EQ(isList, count > 1);
    }
}

TEST_F(Dialogs, EveryActionHasAnIcon) {
    // Only direct children whose names start with "action" are looked at, which leaves out actions
    // that belong to nested widgets.
    for (const QAction* action :
         window.findChildren<QAction*>(QRegularExpression("^action"), Qt::FindDirectChildrenOnly))
        EXPECT_FALSE(action->icon().isNull()) << action->objectName();
}

} // namespace

} // namespace tessarine::level
