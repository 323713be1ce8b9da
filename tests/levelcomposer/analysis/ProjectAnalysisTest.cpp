/*
 * Checks the project analysis both directly, through its lines of text, and through the analyser
 * window, where results are saved, compared with logs and followed to objects. The direct tests
 * change the sample project, call run(), reportUsage() or findInvalidIds(), and compare the lines
 * with the project's heading cut off. The window tests queue the answers of the file and message
 * dialogs before the clicks that ask for them. The expected sizes, counts and columns follow from
 * the sample's two images and from the scene that both screens share.
 */
#include "levelcomposer/analysis/ProjectAnalysis.h"

#include "levelcomposer/analysis/AnalyserLog.h"
#include "project/model/items/ObjectState.h"
#include "tests/levelcomposer/analysis/AnalysedProject.h"

#include <QComboBox>
#include <QLineEdit>
#include <QListView>
#include <QStringListModel>

namespace tessarine::level {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const QString kRule(40, '=');
// Results begin with this many lines about the project, which body() cuts off; a change to that
// heading has to be matched here.
constexpr int kProjectLines = 4;

class Analysis : public AnalysedProject {
protected:
    // Differs from the project name "Game" in case alone, so the title warning stays out of the
    // other tests.
    Analysis() { settings.icf.appTitle = "GAME"; }

    QStringList body() const { return analysis.infoLines().mid(kProjectLines); }
    // Also drops the title line of the check, which fits a single check at a time. The run has to
    // succeed, or the expectation here fails.
    QStringList linesOf(const AnalysisChecks& checks) {
        EXPECT_TRUE(analysis.run(checks));
        return body().mid(1);
    }
    // The cast holds only while the analyser's views show a QStringListModel.
    QStringList listed(const char* view = "analyserInfoListView") const {
        return static_cast<QStringListModel*>(shown<QListView>(view).model())->stringList();
    }

    test::RecordingProgress progress;
    // Declared after progress, which it is built with.
    ProjectAnalysis analysis{project(), progress};
};

TEST_F(Analysis, WarnsOfATitleThatDiffersInMoreThanCase) {
    // With no check chosen there is nothing to do, so run() returns false, yet the heading is
    // still written.
    EXPECT_FALSE(analysis.run({}));
    EXPECT_EQ(analysis.infoLines(), analysis.headerLines());
    EXPECT_EQ(analysis.infoLines().value(1), "project: " + QDir::toNativeSeparators(storage.getProjectFilePath()));
    // A blank makes no difference either: "My Game" and "MyGame" count as equal.
    storage.context().stored.name = "My Game";
    settings.icf.appTitle = "MyGame";
    analysis.run({});
    EXPECT_THAT(body(), IsEmpty());
    storage.context().stored.name = "Game";
    settings.icf.appTitle = "Other";
    analysis.run({});
    EXPECT_THAT(body(), ElementsAre(kRule + " Warning: " + kRule,
                                    "Name of Project Game is not match with the app.icf AppTitle param Other ."));
}

TEST_F(Analysis, CountsTheObjectsOfTheLayoutOrOfTheSelection) {
    // hud stands on both screens, but its text and its machine are counted once, which makes four
    // objects in all.
    EXPECT_THAT(linesOf({.objects = true, .allObjects = true}),
                ElementsAre("Max id = " + number(document.nextId()), "Total number of objects = 4", "ErrorObject = 0",
                            "      image = 2", "    machine = 1", "      table = 0", "       text = 1"));
    // back holds two images. For a selection the types that do not occur are left out, while for
    // the layout table is listed with 0.
    project().select(&object("back"));
    EXPECT_THAT(linesOf({.objects = true, .selectedObjectsInfo = true}).mid(1),
                ElementsAre("Total number of objects = 2", "      image = 2"));
}

TEST_F(Analysis, ListsOnlyImagesThatScreensShareFromTheStart) {
    // Gives Btn2 a second image inside a chr group, opened by "b" and closed by "e". As hud is on
    // both screens, sky.png would now be shared as well, but added properties do not count, and
    // only the coin is listed.
    object("Btn2").setAddedProperties({{"chr", "b"}, {"img", number(skyImage)}, {"chr", "e"}});
    EXPECT_THAT(linesOf({.shared = true}),
                ElementsAre("FileName                             Id Count Resolution           ScreenName",
                            "coin.png                              2     2  512 x 512                 menu",
                            QString("level").rightJustified(77)));
}

TEST_F(Analysis, FindsTheGapsInStateMachines) {
    // A machine in a shared scene is reported once for each screen.
    EXPECT_THAT(linesOf({.machines = true}), ElementsAre("menu->hud->machine logic - There are no states.",
                                                         "level->hud->machine logic - There are no states."));
    SceneObject& logic = object("logic");
    for (const char* name : {"first", "second", "third"})
        logic.addState().setName(name);
    // An id of -1 counts as given, in set and in if alike; only the empty obj of the second set is
    // reported.
    logic.states()[2]->setAddedProperties({{"set", "b"},
                                           {"obj", "-1"},
                                           {"set", "e"},
                                           {"set", "b"},
                                           {"obj", ""},
                                           {"obj2", "-1"},
                                           {"set", "e"},
                                           {"if", "b"},
                                           {"obj", "-1"},
                                           {"if", "e"}});
    EXPECT_THAT(linesOf({.machines = true}).mid(0, 3),
                ElementsAre("menu->hud->machine logic state second - There are no properties.",
                            "menu->hud->machine logic state third obj - There is no object id.",
                            "menu->hud->logic; id = " + idOf("logic") + "; 3; 3"));
    // The first state is empty too, but that is told only when firstState asks for it.
    EXPECT_EQ(linesOf({.machines = true, .firstState = true}).first(),
              "menu->hud->machine logic state first - There are no properties.");
}

TEST_F(Analysis, SumsTheImagesOfEachScreenAndStopsOnCancel) {
    // Leaves sky pointing to an image that is no longer there, which gives the row of question
    // marks that adds nothing to the sum.
    storage.resources().base.images.remove(skyImage);
    AnimationResourceInfo& spin = storage.resources().base.animations[77];
    spin.name = "spin";
    // A 512 by 512 frame takes 512 x 512 x 4 = 1048576 bytes, so two frames make the 2097152 of
    // spin, and the coin of Btn2 brings menu to 3145728.
    spin.frames = {storage.resources().base.images[coinImage], storage.resources().base.images[coinImage]};
    object("btnPlay").setPropertyValueSilently("res", "77");

    const QStringList lines = linesOf({.screens = true});
    const QString indent(59, ' ');
    EXPECT_THAT(lines.mid(1, 10),
                ElementsAre("\nmenu:", "     size frames     id res_name                       file_name",
                            "????????? ??????      1 ??????????                     ??????????",
                            indent + "back->image sky->res  objid = " + idOf("sky"),
                            "  2097152      2     77 spin                           spin",
                            indent + "back->image btnPlay->res  objid = " + idOf("btnPlay"),
                            "  1048576      1      2 coin                           coin.png",
                            indent + "hud->text Btn2->res  objid = " + idOf("Btn2"), "---------", "  3145728"));
    EXPECT_THAT(lines.mid(lines.size() - 2), ElementsAre("  3145728         3 menu", "  1048576         1 level"));

    // Counts on from the steps already taken, so the cancel falls into the new run. No part of a
    // cancelled report may remain.
    progress.cancelAfter = progress.steps + 1;
    EXPECT_FALSE(analysis.run({.screens = true}));
    EXPECT_FALSE(analysis.infoLines().contains("Screens sizes:"));
}

TEST_F(Analysis, ReportsASharedSceneOnceOrUnderEachScreen) {
    ASSERT_TRUE(analysis.reportUsage(UsageKind::Text, number(greeting), SharedScenes::FirstScreen));
    const QString subject = "Text with id=" + number(greeting);
    EXPECT_THAT(body(), ElementsAre("Found 1 " + subject, kRule, subject + " is found in:",
                                    QString("screen:menu(id=%1), scene:hud(id=%2), object:text Btn2->tid objid = %3")
                                        .arg(number(layout().getScreenIds().first()), idOf("hud"), idOf("Btn2")),
                                    kRule));
    // The only user of the text sits in hud, so counting under every screen doubles the one find.
    ASSERT_TRUE(analysis.reportUsage(UsageKind::Text, number(greeting), SharedScenes::EveryScreen));
    EXPECT_THAT(analysis.headerLines().mid(kProjectLines), ElementsAre("Found 2 " + subject, kRule));
    EXPECT_FALSE(analysis.reportUsage(UsageKind::Text, "", SharedScenes::EveryScreen));
}

TEST_F(Analysis, KnowsTheUserOfACursor) {
    Screen& menu = *layout().getScreens().first();
    // The cursor belongs to the screen itself, so the report names no scene, and the object's id
    // is the screen's own.
    menu.setPropertyValueSilently("curs", number(skyImage));
    const QString id = number(menu.id());
    ASSERT_TRUE(analysis.reportUsage(UsageKind::Resource, number(skyImage), SharedScenes::FirstScreen));
    EXPECT_TRUE(body().contains("screen:menu(id=" + id + "), object:scr menu->curs  objid = " + id));
    EXPECT_TRUE(linesOf({.screens = true}).contains(QString(59, ' ') + "menu->scr menu->curs  objid = " + id));
    // No resource has id 70, so the check for invalid ids has to look at screens as well as at
    // objects.
    menu.setPropertyValueSilently("curs", "70");
    EXPECT_TRUE(analysis.findInvalidIds(UsageKind::Resource));
}

TEST_F(Analysis, FindsEachKindOfInvalidIdInEveryLayout) {
    // Exists in the second layout alone and refers to itself. The id is valid there, although the
    // first layout does not know it, so each layout has to be checked against its own objects.
    SceneObject& onlyThere = addObject(*document.layoutAt(1)->findObject(object("back").id()), "image", "only there");
    onlyThere.setPropertyValueSilently("objs", number(onlyThere.id()));
    for (UsageKind kind : {UsageKind::Resource, UsageKind::Text, UsageKind::Object})
        EXPECT_FALSE(analysis.findInvalidIds(kind));
    // The repeated 900 is reported once, while -1 and the id of a scene are accepted.
    object("sky").setPropertyValueSilently("objs", "900,-1,900," + idOf("hud"));
    // An image where a sound belongs is invalid although the id exists. The count of 3 is sky's
    // own use plus this one under each of the two screens.
    object("Btn2").setPropertyValueSilently("snd", number(skyImage));
    // Set in the second layout only: the id is noticed, but the report for the current layout
    // finds no user, hence "Found 0".
    document.layoutAt(1)->findObject(object("Btn2").id())->setPropertyValueSilently("tid", "55");

    const std::pair<UsageKind, QString> cases[] = {
        {UsageKind::Object, "Found 1 Objects with id=900"},
        {UsageKind::Resource, "Found 3 Resource with id=" + number(skyImage)},
        {UsageKind::Text, "Found 0 Text with id=55"}};
    for (const auto& [kind, found] : cases) {
        EXPECT_TRUE(analysis.findInvalidIds(kind));
        EXPECT_THAT(analysis.headerLines().mid(kProjectLines), ElementsAre(found, kRule));
    }
}

TEST(AnalyserLogs, AlignEqualLinesAndLetTheRestFaceBlanks) {
    // Each letter plays the part of a line. Splitting at the empty string also yields empty ends,
    // which are skipped.
    const auto letters = [](const char* text) { return QString(text).split("", Qt::SkipEmptyParts); };
    // Current and log go in, the two padded sides come out. Lines that differ never share a row:
    // from aqa and apa come "aq a" and "a pa", where q and p each face a blank.
    const std::array<const char*, 4> cases[] = {{"abc", "axbc", "a bc", "axbc"}, {"azb", "ab", "azb", "a b"},
                                                {"a", "ay", "a ", "ay"},         {"zab", "bxa", "z  ab", " bxa "},
                                                {"aqa", "apa", "aq a", "a pa"},  {"", "a", " ", "a"}};
    for (const auto& [current, log, left, right] : cases) {
        const AlignedLines aligned = alignWithLog(letters(current), letters(log));
        EXPECT_EQ(aligned.current.join(""), left);
        EXPECT_EQ(aligned.log.join(""), right);
    }
}

TEST_F(Analysis, ComparesWithItsOwnLogAndShowsOnlyWhatChanged) {
    trigger(Action::AnalyseResources);
    click("OKButton");
    // One answer for saving and one for each of the two comparisons.
    files.answers = QStringList{folder / "log.txt", folder / "log.txt", folder / "log.txt"};
    click("SaveButton");
    EXPECT_TRUE(folder.read("log.txt").startsWith(
        "Flags: checkBoxMachines=1;checkBoxObjects=1;checkBoxShared=1;checkBoxScreens=1;"
        "checkBoxAllObjects=1;checkBoxFirstState=1;checkBoxSelectedObjectsInfo=0\n"));
    click("comparePushButton");
    EXPECT_EQ(listed(), listed("lastLogsListView"));

    addObject(object("back"), "table", "new");
    click("OKButton");
    click("comparePushButton");
    QStringList added;
    const QStringList log = listed("lastLogsListView");
    for (int row = 0; row < log.size(); ++row) {
        // A blank on the log's side facing text on the other marks a line that is new since the
        // log was saved.
        if (log[row] == " " && listed()[row] != " ")
            added << listed()[row];
    }
    EXPECT_THAT(added,
                ElementsAre("Max id = " + number(document.nextId()), "Total number of objects = 5", "      table = 1"));
    EXPECT_THAT(prompts.texts(), testing::IsEmpty());
}

TEST_F(Analysis, TakesALogsFlagsAndBringsBackTheResultsAfterViewingLogs) {
    // The Windows line ends and the flags line have to vanish when the log is shown.
    const QString log = folder.write("log.txt", "Flags: checkBoxMachines=1\r\nold line\r\n");
    trigger(Action::AnalyzeObjects);
    EXPECT_FALSE(shown("checkBoxFirstState").isEnabled());
    const QStringList results = listed();
    trigger(Action::AnalyzeStateMachines);
    EXPECT_TRUE(prompts.said("All previous  analysed info will be cleared."));
    EXPECT_TRUE(shown("checkBoxObjects").isChecked());

    // The last path runs through a file as if it were a folder, so it cannot be opened and saving
    // has to report that.
    files.answers = QStringList{log, log, log, folder / "log.txt/inside"};
    click("openPushButton");
    // Opening the log a second time must not add its lines again.
    click("openPushButton");
    EXPECT_THAT(listed(), ElementsAre("old line"));
    click("currentPushButton");
    EXPECT_EQ(listed(), results);

    prompts.answers = {Answer::Ok};
    // Comparing takes over the flags of the log: the object check goes off, and the results are
    // made anew with the machine check.
    click("comparePushButton");
    EXPECT_FALSE(shown("checkBoxObjects").isChecked());
    EXPECT_TRUE(listed().contains(kRule + " Machines info " + kRule));
    click("SaveButton");
    EXPECT_TRUE(prompts.said("File not open!"));
    click("checkBoxAll");
    click("checkBoxAllObjects");
    click("checkBoxFirstState");
    click("OKButton");
    // Reads the settings the window has stored, which shows that the boxes ticked above outlast
    // it.
    EXPECT_EQ(AnalysisChecks::readAnalyserOptions(*openSettings(Program::LevelComposer, settings.editor.buildSuffix())),
              AnalysisChecks::all());
}

TEST_F(Analysis, LeadsFromALookUpToTheObjectOrToTheFindWindow) {
    project().select(&object("btnPlay"));
    trigger(Action::FindResIDLinks);
    EXPECT_EQ(shown<QComboBox>("idComboBox").currentText(), number(coinImage));
    QListView& view = shown<QListView>("analyserInfoListView");
    // Acts on the first line that contains the words.
    const auto doubleClick = [&](const QString& words) {
        emit view.doubleClicked(view.model()->index(listed().indexOf(listed().filter(words).value(0)), 0));
    };
    doubleClick("Btn2");
    EXPECT_EQ(currentName(), "Btn2");
    // A heading names no object, so it leads to the find window with the id filled in.
    doubleClick("is found in");
    EXPECT_EQ(shown<QLineEdit>("editFindStr").text(), number(coinImage));
}

TEST_F(Analysis, TellsTheTextureMemoryOfTheCurrentScreen) {
    project().select(&object("sky"));
    // A value that is still being typed counts too.
    object("sky").setPropertyValueSilently("res", "");
    // Puts the image back only when the project asks for pending edits. If the dialog did not ask
    // first, the sizes would lack sky.
    QObject::connect(&project(), &Project::pendingEditsNeeded, &window,
                     [this] { object("sky").setPropertyValueSilently("res", number(skyImage)); });
    QStringList values;
    // Has to be set before the action that opens the dialog.
    onNextDialog([&](QDialog& dialog) {
        values << shown<QLineEdit>("scrMemSize").text() << shown<QLineEdit>("scrMemSizePow2").text();
        dialog.accept();
    });
    trigger(Action::ObjectInfo);
    // The coin counts once despite its two users: (100 x 50 + 512 x 512) x 4 = 1068576. With sides
    // raised to powers of two, sky takes 128 x 64, which gives 1081344.
    EXPECT_THAT(values, ElementsAre("1068576 (1.01907 mB)", "1081344 (1.03125 mB)"));
}

} // namespace
} // namespace tessarine::level
