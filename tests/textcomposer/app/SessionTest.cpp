/*
 * Drives the text editor's window and session from outside: a test puts files into a scratch
 * folder, triggers an action or hands a message to the link, then checks titles, prompts, files
 * and answers. The folder, window, session, prompts, file choices and link come from one fixture,
 * which serves both suites under two names. Answers to questions and file dialogs are queued
 * before the call that asks and are used up in order; with an empty queue a question counts as
 * refused. The first suite covers opening, saving and following files, the second covers requests
 * from other programs, many of which wait until an open dialog is gone.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/link/ImportAnswer.h"
#include "tests/support/files/FullDisk.h"
#include "tests/textcomposer/app/WindowTest.h"
#include "textcomposer/app/TTreeView.h"
#include "textcomposer/app/table/TTableWidget.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QSignalSpy>

namespace tessarine::texts {
namespace {

using namespace test;
using testing::ElementsAre;
using Session = WindowTest;

// The path is relative to the project file, so game/game.ridova leads to game/lang/texts.xml.
// Tests replace "lang" to point a project at texts elsewhere.
const QByteArray kProject =
    R"(<project><settings><string_resource base_name="texts" path="lang"/></settings></project>)";

// The old database's content has to mention Text_Language to be taken for one of ours; a file
// without it is left alone, as a later test shows. The journal must go with the old database,
// because SQLite could otherwise roll its pages back into the new one.
TEST_F(Session, SaveBacksUpAndWritesTheDatabase) {
    const QByteArray original = folder.read("texts.xml");
    folder.write("texts.db", "old Text_Language");
    folder.write("texts.db-journal", "of the old one");
    session.setUnsaved();
    EXPECT_EQ(window.windowTitle(), "Text Composer - " + folder / "texts.xml" + " *");
    action("actionSave").trigger();
    EXPECT_EQ(window.windowTitle(), "Text Composer - " + folder / "texts.xml");
    EXPECT_EQ(folder.read("texts.xml.bak"), original);
    EXPECT_EQ(folder.read("texts.db.bak"), "old Text_Language");
    EXPECT_FALSE(folder.exists("texts.db-journal"));
    // One row per translated word: text 0 gives "Go" and "Los", text 1 gives "Stop", and text 2
    // has no words and so no row.
    EXPECT_THAT(rowsOf(folder / "texts.db", "SELECT Word FROM Text_LangLocalization"),
                ElementsAre("Go", "Los", "Stop"));
}

TEST_F(Session, ASaveWithoutABackupGoesOnAndSaysSoOnce) {
    // Writing a file inside it makes texts.xml.bak a folder, so no backup can be put under that
    // name. Both saves succeed all the same, and the two together show one message.
    folder.write("texts.xml.bak/somebody's", "");
    for (int save = 0; save < 2; ++save) {
        session.setUnsaved();
        EXPECT_TRUE(session.saveFile());
    }
    EXPECT_EQ(prompts.shown.size(), 1);
    EXPECT_TRUE(prompts.said("has been saved.\nThere is no backup"));
}

TEST_F(Session, ABaseWhoseSaveDidNotHappenStaysOpenAndUnsaved) {
    session.setUnsaved();
    // Used up in order: Save for closeTextsBase(), which fails on the full disk, Discard for
    // newFile(), and Save for window.close().
    prompts.answers = {Answer::Save, Answer::Discard, Answer::Save};
    {
        const FullDisk disk(100);
        session.closeTextsBase();
    }
    EXPECT_TRUE(prompts.said(folder / "texts.xml" + " has not been saved"));
    EXPECT_TRUE(session.base() && session.isUnsaved());

    session.newFile();
    // A new base has no file name, so Save leads to Save As. No file name is queued, which counts
    // as cancelling, and the window has to stay open.
    EXPECT_FALSE(window.close()) << "Save As was cancelled";
    EXPECT_EQ(window.windowTitle(), "Text Composer - Untitled *");
}

// Neither content mentions Text_Language, so a save may neither overwrite nor move these files.
// The base still counts as saved, unlike when a folder blocks the database.
TEST_F(Session, AFileThatOnlyHasTheDatabasesNameStays) {
    const QMap<QString, QByteArray> theirs{{"texts.db", "Ann's addresses"}, {"texts.db.bak", "older ones"}};
    for (auto file = theirs.cbegin(); file != theirs.cend(); ++file)
        folder.write(file.key(), *file);
    for (int save = 1; save <= 2; ++save) {
        session.setUnsaved();
        EXPECT_TRUE(session.saveFile());
        // Emptying the list here makes the count apply to one pass: the message comes with both
        // saves, not just with the first.
        EXPECT_EQ(std::exchange(prompts.shown, {}).size(), 1);
        EXPECT_FALSE(session.isUnsaved());
    }
    for (auto file = theirs.cbegin(); file != theirs.cend(); ++file)
        EXPECT_EQ(folder.read(file.key()), *file);
}

TEST_F(Session, TextsThatTheGameDidNotGetCountAsUnsaved) {
    // This makes texts.db a folder, which a save cannot replace with a database. Writing texts.xml
    // alone is not enough for the base to count as saved.
    const QString inTheWay = folder.write("texts.db/file", "");
    action("actionSave").trigger();
    EXPECT_TRUE(session.isUnsaved());
    prompts.answers = {Answer::Save};
    // Answering Save runs into the same folder, so closing is refused until the folder has been
    // removed below.
    EXPECT_FALSE(window.close());
    ASSERT_TRUE(removeFolder(QFileInfo(inTheWay).path()));
    action("actionSave").trigger();
    EXPECT_FALSE(session.isUnsaved());
}

// A database left under the new name would belong to other texts. It is replaced if that is
// possible; if not, as with the folder third.db, the base stays unsaved.
TEST_F(Session, SaveAsLeavesNoDatabaseOfAnotherBase) {
    folder.write("other.db", "Text_Language of another base");
    files.answers << folder / "other.xml";
    action("actionSave_As").trigger();
    EXPECT_THAT(rowsOf(folder / "other.db", "SELECT Word FROM Text_LangLocalization"),
                ElementsAre("Go", "Los", "Stop"));

    folder.write("third.db/file", "in the way");
    files.answers << folder / "third.xml";
    action("actionSave_As").trigger();
    EXPECT_TRUE(session.isUnsaved());
}

TEST_F(Session, WhatAnotherProgramWroteIsReplacedOnlyWhenToldTo) {
    const QByteArray theirs = textsFileWith(R"(<t n="Theirs" d="texts.xml/" iid="0"/>)");
    folder.write("texts.xml", theirs);
    settings::kAutosaveWarning.set(false);
    // Nothing is unsaved yet, so autosave has no reason to write and does not even ask about the
    // changed file.
    session.autosaveFile();
    EXPECT_TRUE(prompts.shown.empty());
    session.setUnsaved();
    EXPECT_FALSE(session.saveFile());
    EXPECT_EQ(folder.read("texts.xml"), theirs);

    // Choosing the session's own file in Save As must not get round the question about the foreign
    // change.
    files.answers << folder / "texts.xml";
    EXPECT_FALSE(session.saveFileAs());
    EXPECT_EQ(folder.read("texts.xml"), theirs);

    prompts.answers = {Answer::Ok};
    // The accepted save makes the file ours again, so the second one does not ask. That gives
    // three prompts: the refused save, the refused Save As and the accepted save.
    EXPECT_TRUE(session.saveFile() && session.saveFile());
    EXPECT_EQ(prompts.shown.size(), 3U);
}

TEST_F(Session, FollowsItsFileWhileNothingIsUnsaved) {
    window.records().findText(1);
    // Stands for the user switching back to the program, the moment at which the session looks for
    // changes to its file.
    const auto comeBack = [] { emit qApp->applicationStateChanged(Qt::ApplicationActive); };
    folder.write("texts.xml", textsFileWith(QByteArray(kSampleRecords).replace("Stop", "Halt")));
    comeBack();
    EXPECT_EQ(static_cast<TTextRecord*>(session.currentRecord())->text(kEnglish, Word), "Halt");

    {
        QDialog dialog(&window);
        dialog.setModal(true);
        dialog.show();
        folder.write("texts.xml", textsFileWith(kSampleRecords));
        comeBack();
        // The file already says "Stop" again, but nothing may be reread under a modal dialog,
        // which could be working with the present records.
        EXPECT_EQ(text(1).text(kEnglish, Word), "Halt");
    }
    // Once the dialog is gone, activating the window makes up for the reread. It happens through
    // the event loop, hence the wait.
    QEvent back(QEvent::WindowActivate);
    QApplication::sendEvent(&window, &back);
    EXPECT_TRUE(waitUntil([&] { return text(1).text(kEnglish, Word) == "Stop"; })) << "what a dialog has held up";

    // A file with merge conflict markers or an empty one may be a passing state of somebody else's
    // work, so the texts stay as they are and no prompt appears.
    for (const char* unreadable : {"<<<<<<< .mine", ""}) {
        folder.write("texts.xml", unreadable);
        comeBack();
    }
    // With unsaved edits a reread would lose them. The file says "Halt" from here on, while the
    // session must keep "Stop".
    session.setUnsaved();
    folder.write("texts.xml", textsFileWith(QByteArray(kSampleRecords).replace("Stop", "Halt")));
    comeBack();
    EXPECT_EQ(text(1).text(kEnglish, Word), "Stop");
    EXPECT_TRUE(prompts.shown.empty());
}

TEST_F(Session, ShowsAChangedFileWhereItsWriterLeftIt) {
    // Moves text 1 into a folder "menu", so that the tree has something to expand and select.
    const QByteArray records = QByteArray(kSampleRecords).replace("texts.xml/\" iid=\"1", "texts.xml/menu/\" iid=\"1");
    session.openTextsOrProject(folder.write("texts.xml", textsFileWith(records)));
    auto& tree = *window.findChild<TTreeView*>();
    auto& table = *window.findChild<TTableWidget*>();
    // Looked up anew at each use, since a QModelIndex must not be kept across changes of the
    // model, and change() makes the session reread its file.
    const auto menu = [&] { return session.base()->model().indexForItem(session.base()->rootFolder().folder("menu")); };
    tree.expand(menu());
    window.records().findText(0);
    const int width = table.columnWidth(Word);

    const auto change = [&](const char* text) {
        // Starts from the unchanged records each time, so one change does not build on the one
        // before.
        folder.write("texts.xml", textsFileWith(QByteArray(records).replace("Go", text)));
        emit qApp->applicationStateChanged(Qt::ApplicationActive);
    };
    change("Go on, as far as the road leads, and then some more");
    EXPECT_EQ(table.columnWidth(Word), width) << "the next click comes to the cell under it";
    EXPECT_TRUE(tree.isExpanded(menu()));
    tree.setCurrentIndex(menu());
    change("Go");
    EXPECT_EQ(tree.currentIndex(), menu());
}

TEST_F(Session, WhatCannotBeOpenedLeavesTheOpenBase) {
    const TTextsFile* open = session.base();
    // The lock lies beside the project file, not beside the texts. The third case opens
    // locked/lang/texts.xml directly and must still find the lock through the project that names
    // it.
    folder.write("locked/export.lock", "");
    folder.write("locked/game.ridova", kProject);
    const std::pair<QString, QString> cases[] = {
        {folder.write("cut.xml", "<p><ts>"), "cut.xml, line 1"},
        {folder.write("bare.ridova", "<project/>"), "names no texts base"},
        {folder.write("locked/lang/texts.xml", "<p/>"), "export is now in progress"},
    };
    for (const auto& [path, complaint] : cases) {
        session.openTextsOrProject(path);
        EXPECT_TRUE(prompts.said(complaint)) << complaint;
        // Comparing the pointer shows that the base was never closed and opened again, which equal
        // contents would not reveal.
        EXPECT_EQ(session.base(), open);
    }
}

TEST_F(Session, JoinsTheProjectThatNamesItsTexts) {
    const QString texts = folder.write("game/lang/texts.xml", "<p/>");
    session.openTextsOrProject(folder.write("game/game.ridova", kProject));
    EXPECT_EQ(session.base()->fileName(), texts);
    // The link is given the project's folder and the project file's name without its suffix.
    EXPECT_EQ(link.folder + ' ' + link.name, folder / "game game");
    action("actionStartAssetComposer").trigger();
    EXPECT_EQ(link.sent.back().params["args"], (QJsonArray{folder / "game/project.resproj", "-1", "0", "id=-1"}));
    link.disconnectFromProject();
    action("actionStartAssetComposer").trigger();
    EXPECT_TRUE(prompts.said("not connected to EditorHub"));

    // Opened directly, the texts still lead to the folder of the project that names them, but the
    // link gets no project name, and the Asset Composer cannot be started.
    session.openTextsOrProject(texts);
    EXPECT_EQ(link.folder + link.name, folder / "game");
    EXPECT_FALSE(action("actionStartAssetComposer").isEnabled());
    // The project names texts.xml and not other.xml, so this base belongs to no project and the
    // link gets the file's own folder.
    session.openTextsOrProject(folder.write("game/lang/other.xml", "<p/>"));
    EXPECT_EQ(link.folder, folder / "game/lang");
}

TEST_F(Session, GoesOnWithACopyOfTheProjectThatNamesTheSameTexts) {
    folder.write("game/lang/texts.xml", "<p/>");
    session.openTextsOrProject(folder.write("game/game.ridova", kProject));
    session.setUnsaved();
    // Seen from copy/, "../other/lang" leads to different texts and the request is not followed.
    // "../game/lang" leads to the open file, so the link moves to the copy while the base, with
    // its unsaved edits, stays.
    for (const auto& [path, place] : {std::pair{"../other/lang", "game game"}, {"../game/lang", "copy copy"}}) {
        link.receive("LC", Command::FollowProject,
                     folder.write("copy/copy.ridova", QByteArray(kProject).replace("lang", path)));
        EXPECT_EQ(link.folder + ' ' + link.name, folder / place);
    }
    EXPECT_TRUE(session.isUnsaved());
}

TEST_F(Session, AMissingResourceFileCanBeReplaced) {
    // Image sources are resolved from the resource file's folder and "dir": image 7 becomes
    // res/ui/ok.png. Image 8 would climb out of res/ and gets an empty path instead.
    files.answers << folder.write("res/main.vova", R"(<r><images><img id="7" dir="ui/" src="ok.png"/>
        <img id="8" dir="ui/" src="../../private.png"/></images></r>)");
    prompts.answers = {Answer::Yes};
    session.openTextsOrProject(folder.write("b.xml", R"(<p rfile="gone.vova"/>)"));
    ASSERT_TRUE(session.findFrame(7) && session.isUnsaved());
    EXPECT_EQ(session.findFrame(7)->filePath(), folder / "res/ui/ok.png");
    EXPECT_EQ(session.findFrame(8)->filePath(), "");
    session.saveFile();
    // The link is stored relative to the texts file, so that the folder can be moved as a whole.
    EXPECT_TRUE(folder.read("b.xml").contains(R"(rfile="res/main.vova")"));
}

TEST_F(Session, AMissingResourceFileStaysLinkedForThoseWhoHaveIt) {
    // The first No answers the question on opening. The second would be used only if readAgain()
    // asked once more, which the count of one rules out.
    prompts.answers = {Answer::No, Answer::No};
    session.openTextsOrProject(folder.write("b.xml", R"(<p rfile="gone.vova"/>)"));
    EXPECT_TRUE(action("actionSet_Resource_File").isEnabled());
    session.saveFile();
    EXPECT_TRUE(folder.read("b.xml").contains(R"(rfile="gone.vova")"));
    EXPECT_TRUE(session.readAgain());
    EXPECT_EQ(prompts.shown.size(), 1U) << "once, not whenever a colleague saves";
}

TEST_F(Session, TheNextStartLeadsToTheWholeProject) {
    folder.write("game/lang/texts.xml", "<p/>");
    const QString game = folder.write("game/game.v2.ridova", kProject);
    session.openTextsOrProject(game);
    window.close();
    // Opening without arguments returns to what was open when the window was last closed.
    const auto startAgain = [&] {
        session.closeTextsBase();
        window.openAtStart({});
        return link.folder + ' ' + link.name;
    };
    // Just the last suffix is cut off: game.v2.ridova gives the name "game.v2".
    EXPECT_EQ(startAgain(), folder / "game game.v2");
    ASSERT_TRUE(QFile::rename(game, folder / "game/star.ridova"));
    // The remembered project file is gone, so the start falls back to its texts. Their folder is
    // still found through star.ridova, but the name stays empty.
    EXPECT_EQ(startAgain(), folder / "game ");
    EXPECT_EQ(session.base()->fileName(), folder / "game/lang/texts.xml");

    session.openTextsOrProject(folder / "texts.xml");
    window.close();
    EXPECT_EQ(startAgain(), folder.path() + ' ');
}

// A save moves the old file to "*.replaced" before the new one takes its place. Opening at that
// moment must treat both the project and the resource file as present, or it would ask for a
// replacement and lose the project.
TEST_F(Session, FilesThatASaveHasTakenAwayAndNotYetReplacedAreNotMissing) {
    folder.write("game/game.ridova.replaced", kProject);
    folder.write("game/lang/main.vova.replaced", "<r/>");
    session.openTextsOrProject(folder.write("game/lang/texts.xml", R"(<p rfile="main.vova"/>)"));
    EXPECT_EQ(session.base()->resourceFile(), folder / "game/lang/main.vova");
    EXPECT_EQ(link.folder, folder / "game");
    EXPECT_THAT(prompts.texts(), testing::IsEmpty());
}

TEST_F(Session, NamesAResourceFileThatCannotBeRead) {
    // Written just to make "res" a folder, which exists but cannot be read as a resource file.
    folder.write("res/main.vova", "");
    session.openTextsOrProject(folder.write("b.xml", R"(<p rfile="res"/>)"));
    EXPECT_TRUE(prompts.texts().last().contains(folder / "res"));
}

TEST_F(Session, AutosaveAsksUnlessToldNotToOrNothingIsUnsaved) {
    session.autosaveFile();
    EXPECT_TRUE(prompts.shown.empty());
    session.setUnsaved();
    // This call asks, and with no answer queued it saves nothing. It accounts for the single
    // prompt counted at the end, as the call after the setting is off saves without asking.
    session.autosaveFile();
    EXPECT_FALSE(folder.exists("texts.db"));
    settings::kAutosaveWarning.set(false);
    session.autosaveFile();
    EXPECT_TRUE(folder.exists("texts.db"));
    EXPECT_EQ(prompts.shown.size(), 1U);
}

using EditorLink = WindowTest;

TEST_F(EditorLink, ImportsAndDeletesOnRequestAndAnswersOnceSaved) {
    const QString item = folder.write("item.xml", textsFileWith(R"(<t n="Sword" d="x/" iid="50" rid="5" tps="0"/>)"));
    // The two arrays are pairs: resource 5 in the item becomes 105 here. The text's own id changes
    // from 50 to 3, the next one after 0 to 2, and the answer reports that pair.
    link.receive("LC", Command::ImportResource, QJsonObject{{"path", item}, {"idArray", "5"}, {"valueArray", "105"}});
    EXPECT_EQ(link.sent.back(),
              (LinkMessage{"TC", "LC", Command::ResourceImported, importAnswer({{50, 3}}, true), true}));
    EXPECT_TRUE(folder.read("texts.xml").contains(R"(iid="3" rid="105")"));

    window.records().findText(1);
    // Somebody else changes the file before the request comes. The deletion has to work on the
    // changed texts, or its save would undo "Started".
    folder.write("texts.xml", folder.read("texts.xml").replace("Go", "Started"));
    // The empty entry and the "x" are passed over, and texts 1 and 3 go. Text 2 stays but has no
    // words, so the database lists text 0 alone.
    link.receive("LC", Command::DeleteText, "1,,x,3");
    EXPECT_TRUE(prompts.shown.empty() && folder.read("texts.xml").contains("Started"));
    EXPECT_EQ(link.sent.back().command, Command::TextComposerEndDelete);
    EXPECT_THAT(rowsOf(folder / "texts.db", "SELECT DISTINCT TextID FROM Text_LangLocalization"), ElementsAre("0"));
}

TEST_F(EditorLink, AnExportLocksTheBaseButLosesNoEdits) {
    session.setUnsaved();
    link.receive("SR", Command::Register, "read_only");
    EXPECT_TRUE(link.hasSent(Command::TextComposerStarted));
    EXPECT_TRUE(window.windowTitle().endsWith(" *(read-only)"));
    EXPECT_FALSE(action("actionSave").isEnabled());

    // The sender gets its answer so that it does not wait for ever, but a locked base deletes
    // nothing.
    link.receive("LC", Command::DeleteText, "0");
    EXPECT_TRUE(link.hasSent(Command::TextComposerEndDelete));
    EXPECT_EQ(session.base()->records().size(), 3U);
    EXPECT_FALSE(session.maybeSave());
    // Save is not offered, because a read-only base could not carry it out.
    EXPECT_EQ(prompts.shown.back().answers, Answer::Discard | Answer::Cancel);

    // The end of an export counts when "EX" reports it; the same message from "LC" leaves the lock
    // in place.
    link.receive("LC", Command::EndExport);
    EXPECT_TRUE(session.isReadOnly());
    link.receive("EX", Command::EndExport);
    EXPECT_TRUE(action("actionSave").isEnabled());

    link.receive("SR", Command::ReadMode);
    // Without a link nobody could report the end of the export, so losing it has to lift the lock.
    emit link.unavailable();
    EXPECT_TRUE(action("actionSave").isEnabled());
}

TEST_F(EditorLink, AnImportThatDoesNotReachTheProjectsFileIsAnsweredAsFailed) {
    const QJsonObject request{{"path", folder.write("item.xml", textsFileWith(R"(<t n="Sword" d="x/" iid="50"/>)"))}};
    const LinkMessage failure{"TC", "LC", Command::ResourceImported, importAnswer({}, false), true};
    {
        const FullDisk disk(100);
        link.receive("LC", Command::ImportResource, request);
    }
    EXPECT_THAT(std::exchange(link.sent, {}), ElementsAre(failure));
    // The failed import is taken back completely: text 3 is gone and nothing counts as unsaved, so
    // a later save cannot bring in what was reported as failed.
    EXPECT_FALSE(session.isUnsaved() || session.base()->recordsById().contains(3));

    QDialog dialog(&window);
    dialog.open();
    link.receive("LC", Command::ImportResource, request);
    link.receive("LC", Command::DeleteText, "0");
    prompts.answers = {Answer::Discard};
    // Both requests are still waiting for the dialog when their base is replaced. They are
    // answered in the order they came, the import as failed.
    session.newFile();
    dialog.reject();
    ASSERT_TRUE(waitUntil([&] { return link.hasSent(Command::TextComposerEndDelete); }));
    EXPECT_EQ(std::exchange(link.sent, {}).front(), failure);

    // A file name is ready for Save As, yet an import into an untitled base fails: the project
    // would know nothing of that file.
    files.answers << folder / "elsewhere.xml";
    link.receive("LC", Command::ImportResource, request);
    EXPECT_THAT(link.sent, ElementsAre(failure));
    EXPECT_TRUE(session.base()->records().empty());
}

TEST_F(EditorLink, ConfigurationsKeepTheirPlaceholdersUntilTheTextsAreSaved) {
    const QByteArray config = R"({"title": "{txt:12}"})";
    const QString path = folder.write("levels/l.json", config);
    folder.write("levels/resources/resources.json", R"({"texts": [{"id": 12, "lang": [{"name": "en", "w": "Hi"}]}]})");
    const QJsonObject request{{"path", path}, {"hidcfg", "1"}};
    {
        const FullDisk disk(100);
        link.receive("LC", Command::ImportResource, request);
    }
    // The configuration may change only after the texts are saved. Otherwise it would name text 3,
    // which no file contains, and the placeholder needed for another try would be lost.
    EXPECT_EQ(folder.read("levels/l.json"), config);
    link.receive("LC", Command::ImportResource, request);
    EXPECT_TRUE(folder.read("levels/l.json").contains(R"("title": 3)"));
    EXPECT_TRUE(folder.read("texts.xml").contains(R"(iid="3" srcid="12")"));
}

TEST_F(EditorLink, StopAsksAboutUnsavedEdits) {
    const QSignalSpy stopped(&window, &TTextComposer::stopped);
    session.setUnsaved();
    // Cancel refuses the first stop and Save allows the second, whose database shows that the
    // edits were written before stopping.
    prompts.answers = {Answer::Cancel, Answer::Save};
    link.receive("SR", Command::StopEditor);
    EXPECT_EQ(stopped.size(), 0);
    link.receive("SR", Command::StopEditor);
    EXPECT_EQ(stopped.size(), 1);
    EXPECT_TRUE(folder.exists("texts.db"));
}

TEST_F(EditorLink, TellsOfUnsavedTextsAtOnceAndSavesThemAfterAnOpenDialog) {
    const auto answered = [&](bool unsaved) {
        return link.sent.back() == LinkMessage{"TC", "LC", Command::UnsavedWork, unsaved};
    };
    link.receive("LC", Command::UnsavedWork, false);
    EXPECT_TRUE(answered(false));
    session.setUnsaved();
    QDialog dialog(&window);
    dialog.open();
    link.receive("LC", Command::UnsavedWork, false);
    EXPECT_TRUE(answered(true));
    // The value false merely asks, true also wants the texts saved. Under a dialog the save has to
    // wait, so the answer is true at once, and a second one, false, follows after the save.
    link.receive("LC", Command::UnsavedWork, true);
    EXPECT_TRUE(answered(true) && session.isUnsaved());
    dialog.reject();
    EXPECT_TRUE(waitUntil([&] { return answered(false); }));
    EXPECT_FALSE(session.isUnsaved());
}

TEST_F(EditorLink, ADeletionThatHadToWaitSparesTheNextProject) {
    const QSignalSpy stopped(&window, &TTextComposer::stopped);
    QDialog dialog(&window);
    dialog.open();
    link.receive("LC", Command::DeleteText, "0");
    link.receive("SR", Command::StopEditor);
    // The waiting deletion was meant for the former base. This one has a text 0 as well, so
    // carrying it out here would delete the wrong text. The waiting stop still takes effect.
    session.openTextsOrProject(folder.write("other/texts.xml", textsFileWith(kSampleRecords)));
    dialog.reject();
    ASSERT_TRUE(waitUntil([&] { return !stopped.isEmpty(); }));
    EXPECT_TRUE(session.base()->recordsById().contains(0));
}

TEST_F(EditorLink, TheFormerProjectIsLeftBeforeTheNextOneIsShown) {
    // Starts as true so that the test also fails if baseReplaced is never emitted.
    bool linked = true;
    QObject::connect(&session, &TextsSession::baseReplaced, [&] { linked = link.isRegistered(); });
    session.openTextsOrProject(folder.write("other/texts.xml", textsFileWith(kSampleRecords)));
    EXPECT_FALSE(linked) << "A request that arrives under a question of the new base would change that one";
    EXPECT_TRUE(link.isRegistered());
}

TEST_F(EditorLink, WhatHadToWaitIsDoneInTheUpdatedTexts) {
    QDialog dialog(&window);
    dialog.open();
    for (const char* id : {"0", "1"})
        link.receive("LC", Command::DeleteText, id);
    // The file changes while both deletions wait. They must be applied to the reread texts, so
    // that "Theirs" survives their save.
    folder.write("texts.xml", textsFileWith(kSampleRecords + R"(<t n="Theirs" d="texts.xml/" iid="3"/>)"));
    dialog.reject();
    ASSERT_TRUE(waitUntil([&] { return link.sent.size() == 2; }));
    EXPECT_THAT(outlineOf(*session.base()), ElementsAre("2 texts.xml/Site", "3 texts.xml/Theirs"));
}

TEST_F(EditorLink, NamesWhatTheGameUsesBeforeItGoes) {
    settings::kDeleteRecordWarning.set(false);
    auto& tree = *window.findChild<TTreeView*>();
    const auto deleteText = [&](int id, const std::optional<QJsonArray>& used) {
        tree.setCurrentIndex(session.base()->model().indexForItem(&text(id)));
        // The action waits for the answer about usage before it returns, so the answer is
        // scheduled first and delivered by the event loop inside trigger().
        QTimer::singleShot(0, &window, [&] {
            if (used)
                link.receive("LC", Command::CheckResourceUsage, *used);
            else
                link.receive(peer::kHub, Command::ShowError, "LevelComposer is not started");
        });
        action("actionDelete_Record").trigger();
    };
    // The list names the texts in use. Text 0 is on it, so there is a question even with the
    // warning switched off, and without an answer the text stays.
    deleteText(0, QJsonArray{0});
    EXPECT_TRUE(prompts.said("Play (the game uses it)") && session.base()->recordsById().contains(0));
    prompts.shown.clear();
    deleteText(0, QJsonArray{1});
    EXPECT_THAT(prompts.texts(), testing::IsEmpty()) << "the user wants no question about a single text";
    // Without an answer from the Level Composer nobody knows whether the text is used, so this is
    // treated with the same care as a used text.
    deleteText(1, std::nullopt);
    EXPECT_TRUE(prompts.said("LevelComposer has not told"));
    EXPECT_THAT(outlineOf(*session.base()), ElementsAre("1 texts.xml/Quit", "2 texts.xml/Site"));

    // The project in copy/ uses texts that lie in another project's folder. Its own list cannot
    // speak for that other game, so even text 0, which is not on the list, brings up a question.
    folder.write("game/lang/texts.xml", textsFileWith(kSampleRecords));
    session.openTextsOrProject(
        folder.write("copy/game.ridova", QByteArray(kProject).replace("\"lang\"", "\"../game/lang\"")));
    deleteText(0, QJsonArray{1});
    EXPECT_TRUE(prompts.said("Another game may use the same texts.\nYou are deleting current entry.\nPlay"));
    deleteText(1, QJsonArray{1});
    EXPECT_TRUE(prompts.said("Quit (the game uses it)"));
    EXPECT_EQ(session.base()->recordsById().size(), 3);
}

TEST_F(EditorLink, OnlyAListOfUsedIdsDeletesSystemTexts) {
    TTextsFile& base = *session.base();
    const int id = base.addTextRecord("m", base.addDirectory("System", base.rootFolder(), ItemKind::SystemFolder)).id;
    prompts.answers = {Answer::Ok};
    action("actionDelete_unused_resources").trigger();
    // Something that is not a list must not be read as an empty list, which would make every
    // system text look unused.
    link.receive("LC", Command::CheckResourceUsage, "broken");
    EXPECT_TRUE(base.recordsById().contains(id));
    // The error ends the request. A list that comes afterwards deletes nothing, although the new
    // text is missing from it.
    link.receive("LC", Command::ShowError, "There are unworked changes");
    link.receive("LC", Command::CheckResourceUsage, QJsonArray{0});
    EXPECT_TRUE(base.recordsById().contains(id));
    action("actionDelete_unused_resources").trigger();
    // The list leaves out texts 1 and 2 as well, but they lie outside the System folder and stay.
    // The next round therefore finds no unused text.
    link.receive("LC", Command::CheckResourceUsage, QJsonArray{0});
    EXPECT_FALSE(base.recordsById().contains(id));
    EXPECT_TRUE(prompts.shown.back().informativeText.endsWith("System/m"));
    action("actionDelete_unused_resources").trigger();
    link.receive("LC", Command::CheckResourceUsage, QJsonArray{0});
    EXPECT_TRUE(prompts.said("No unused text"));
}

TEST_F(EditorLink, NeitherACopyOfAGameNorTheFirstDeletesTextsThatBothHave) {
    folder.write("game/lang/texts.xml", textsFileWith(kSampleRecords));
    const QString copy = folder.write("copy/game.ridova", QByteArray(kProject).replace("\"lang\"", "\"../game/lang\""));
    // The copy is opened first, then the game in whose folder the texts lie. In both, the list
    // speaks for one game only, so the unused system text is reported and kept.
    for (const QString& game : {copy, folder.write("game/game.ridova", kProject)}) {
        session.openTextsOrProject(game);
        TTextsFile& base = *session.base();
        const int id =
            base.addTextRecord("m", base.addDirectory("System", base.rootFolder(), ItemKind::SystemFolder)).id;
        prompts.shown.clear();
        prompts.answers = {Answer::Ok};
        action("actionDelete_unused_resources").trigger();
        link.receive("LC", Command::CheckResourceUsage, QJsonArray{0});
        EXPECT_TRUE(base.recordsById().contains(id)) << game;
        EXPECT_TRUE(prompts.said("They stay, since another game may use them")) << game;
    }
}

TEST_F(EditorLink, ARefusalClosesTheBaseButNotUnderAnOpenDialog) {
    QDialog dialog(&window);
    dialog.open();
    link.receive("SR", Command::RegisterFailed, "Project is already opened!");
    // A command that the editor does not handle is answered at once, even while the refusal waits
    // for the dialog.
    link.receive("SR", Command::Pong);
    EXPECT_EQ(link.sent.back(), (LinkMessage{"TC", "SR", Command::UndefinedCommand, 28}));
    EXPECT_TRUE(session.base());
    // The base is read-only when the refusal takes effect, so the edits can be rescued only under
    // another name, here mine.xml, before the base closes.
    link.receive("SR", Command::ReadMode);
    session.setUnsaved();
    files.answers << folder / "mine.xml";
    prompts.answers = {Answer::Yes};
    dialog.reject();
    EXPECT_TRUE(waitUntil([&] { return !session.base(); }));
    EXPECT_TRUE(prompts.said("Project is already opened!") && folder.exists("mine.xml"));
}

} // namespace
} // namespace tessarine::texts
