/*
 * Exercises the task editor, whose tree files tasks under folders and whose browsers share out the
 * attributes and parts of the selected task. The fixture opens one organizer with four tasks;
 * tests then edit, drag, copy, export and import, and compare the tree's outline or the stored
 * XML. A second organizer serves as the target of imports. Much of this concerns ids: a task that
 * comes from another project may keep only those that mean the same here, and the dropped ones are
 * named in a message.
 */
#include "tests/support/editors/EditorsRig.h"

#include "levelcomposer/editors/tasks/ObjectTaskorganizerPageWidget.h"
#include "project/model/scans/ReferenceScans.h"
#include "tests/support/panels/PanelRig.h"

#include <QApplication>
#include <QClipboard>
#include <QDialogButtonBox>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTest>
#include <QTimer>

namespace tessarine::level {
namespace {

const QString kOrganizer = "taskorganizer";

struct TaskEditor : testing::Test, test::EditorsRig {
    TaskEditor() {
        createSample({kOrganizer});
        // The tree shows this as 70[a c] b ../80[d]: a folder stands where its first task is, so c
        // moves up past b. The name ../80 has a path in it, which matters for the export.
        setXml(kOrganizer, R"(<task _nm_="a" id="1" folder="70"><subt1 id="5"/></task><task _nm_="b" id="2"/>
                              <task _nm_="c" id="3" folder="70"/><task _nm_="d" id="4" folder="../80"/>)");
        openEditor(kOrganizer);
    }

    [[nodiscard]] ObjectTaskorganizerPageWidget& page() const { return widget<ObjectTaskorganizerPageWidget>(); }
    [[nodiscard]] QString shown() const { return test::outline(list(1), list(1).model()->index(0, 0)); }
    void select(const QString& row) const { test::selectRow(list(1), row); }
    // The answer for the file dialog is queued before the menu entry can ask for it.
    bool menu(const QString& row, const QString& entry, const QString& answer = {}) {
        files.answers = QStringList{answer};
        select(row);
        return test::chooseFromMenu(page(), entry);
    }
};

TEST_F(TaskEditor, ATaskIsSpreadOverItsBrowsers) {
    EXPECT_EQ(shown(), "70[a c] b ../80[d]");
    select("70");
    // A folder is not a task: it takes no parts, and this button does not delete it.
    EXPECT_FALSE(press("addLevel2PushButton") || press("deleteLevel1PushButton"));
    add(1);
    test::typeInCell(list(1), list(1).currentIndex(), " new ");
    // The main browser leaves out the folder, which the tree shows, and lvl, which has its place
    // in another browser.
    EXPECT_FALSE(browser(1).findRow("folder") || browser(1).findRow("lvl"));
    setValue(browser("activationFixedPropertyBrowser"), "lvl", "3");
    add(2, "beforeact");
    setValue(browser("activationActionPropertyBrowser"), "valEx", "go");
    add(2, "subt2");
    EXPECT_EQ(shown(), "70[a c new] b ../80[d]");

    select("b");
    press("deleteLevel1PushButton");
    EXPECT_EQ(shown(), "70[a c new] b ../80[d]") << "until the user has said yes";
    prompts.answers = {Answer::Yes};
    press("deleteLevel1PushButton");
    reopen();
    // [^>]* keeps the match within one start tag while allowing attributes that are not checked
    // here.
    EXPECT_THAT(
        xmlOf(kOrganizer).toStdString(),
        testing::ContainsRegex(
            R"(<task _nm_="new" folder="70"[^>]* lvl="3" skill="0"><beforeact nm="Action" valEx="go"/><subt2 nm="Goal 2")"));
    EXPECT_FALSE(xmlOf(kOrganizer).contains(R"(_nm_="b")"));
}

TEST_F(TaskEditor, ADropFilesAndOrdersATask) {
    // Each drop starts from the outcome of the one before. The upper half of a task means before
    // it and the lower half after it; the root and a folder take the task as their last. Folder
    // ../80 vanishes with its only task, and a drop of a on itself changes nothing.
    const std::tuple<const char*, const char*, bool, const char*> drops[] = {
        {"d", "b", false, "70[a c] d b"},  {"b", "a", true, "70[a b c] d"},  {"a", "root", false, "70[b c] d a"},
        {"d", "70", false, "70[b c d] a"}, {"a", "b", false, "70[a b c d]"}, {"a", "a", true, "70[a b c d]"}};
    for (const auto& [task, target, lowerHalf, expected] : drops) {
        select(task);
        EXPECT_TRUE(test::dragCurrentRow(list(1), target, lowerHalf));
        EXPECT_EQ(shown(), expected);
        EXPECT_EQ(list(1).currentIndex().data(), task);
    }
}

TEST_F(TaskEditor, AFolderIsNamedByADraggedText) {
    select("root");
    // The menu call below waits for the naming dialog, so the work inside the dialog is posted
    // first.
    QTimer::singleShot(0, dialog, [this] {
        auto& naming = widget<QDialog>("CreateTaskDialog");
        QPushButton& ok = *naming.findChild<QDialogButtonBox*>()->button(QDialogButtonBox::Ok);
        EXPECT_FALSE(test::dropOn(naming, {5, 5}, *imageDrag(imageId)));
        test::dropOn(naming, {5, 5}, *textDrag(999));
        EXPECT_TRUE(prompts.said("Text resource (id=999) not found!") && !ok.isEnabled());
        test::dropOn(naming, {5, 5}, *textDrag(textId));
        ok.click();
    });
    test::chooseFromMenu(page(), "addFolder");
    const QString name = QString("text%1").arg(textId);
    select("b");
    // A folder is stored only through the tasks in it, so b has to move in before the project is
    // reopened.
    test::dragCurrentRow(list(1), name);
    reopen();
    openEditor(kOrganizer);
    EXPECT_EQ(shown(), "70[a c] ../80[d] " + name + "[b]");
}

TEST_F(TaskEditor, OnlyAWholeTaskIsPasted) {
    select("a");
    page().copyToClipboard();
    const QByteArray whole = QApplication::clipboard()->mimeData()->data(kTaskMimeType);
    select("b");
    page().pasteFromClipboard();
    // The copy is stored right behind b, at index 2, but keeps folder 70. In the tree it is
    // therefore row 1 of that folder, between a and c.
    EXPECT_EQ(dataOf(kOrganizer).blocks()[2], dataOf(kOrganizer).blocks()[0]);
    EXPECT_EQ(list(1).currentIndex().row(), 1);

    const QString before = xmlOf(kOrganizer);
    const Property begin{"task", "b"};
    const Property end{"task", "e"};
    // In order: cut-off bytes, a task left open, a part left open, a part closed but never opened,
    // a task inside an unclosed task, two tasks, an attribute name with a space, and a block that
    // is no task.
    for (const QByteArray& bytes :
         {whole.chopped(1), serializeProperties({begin}), serializeProperties({begin, {"subt1", "b"}, end}),
          serializeProperties({begin, {"subt1", "e"}, end}), serializeProperties({begin, begin, end}),
          serializeProperties({begin, end, begin, end}), serializeProperties({begin, {"no name", "1"}, end}),
          serializeProperties({Property{"nst_new", "b"}, Property{"nst_new", "e"}})}) {
        // The clipboard takes ownership of the object, so each round needs a new one.
        auto* copied = new QMimeData;
        copied->setData(kTaskMimeType, bytes);
        QApplication::clipboard()->setMimeData(copied);
        page().pasteFromClipboard();
        EXPECT_EQ(xmlOf(kOrganizer), before) << bytes.toHex().toStdString();
    }
}

TEST_F(TaskEditor, ATaskOfAnotherProjectComesWithoutItsIds) {
    select("a");
    page().copyToClipboard();
    auto* copied = new QMimeData;
    copied->setData(kTaskMimeType, QApplication::clipboard()->mimeData()->data(kTaskMimeType));
    copied->setData("levelcomposer/projectfolder", "/elsewhere");
    QApplication::clipboard()->setMimeData(copied);
    select("b");
    page().pasteFromClipboard();
    // Folder 70 has its meaning in the project it came from, so the pasted task stands outside the
    // folders, behind b.
    EXPECT_EQ(shown(), "70[a c] b a ../80[d]");
    EXPECT_TRUE(prompts.said("(id=70)"));
}

TEST_F(TaskEditor, AnExportedFolderIsImportedOnce) {
    const test::QtTemporaryFolder out;
    // The name of an export folder is made from the rig's clock, so it can be predicted, and
    // repeating the export of 70 meets a folder that already exists.
    const QString stamp = clock.now().toString("_yyyy-MM-dd__hh-mm-ss");
    EXPECT_TRUE(menu("70", "export task", out.path()) && menu("../80", "export task", out.path()));
    EXPECT_THAT(out.files(), testing::UnorderedElementsAre(("70" + stamp + "/item.expobj").toStdString(),
                                                           ("_._80" + stamp + "/item.expobj").toStdString()));
    menu("70", "export task", out.path());
    EXPECT_TRUE(prompts.said("folder creation is failed"));

    // own has the id 3 that c has in the file, so c is left out. a, with id 1, comes in during the
    // first round and is itself a duplicate in the second. It goes to the selected folder 90, not
    // to 70.
    setXml("taskorganizer2", R"(<task _nm_="own" id="3" folder="90"/>)");
    openEditor("taskorganizer2");
    for (int round = 0; round < 2; ++round) {
        menu("90", "import tasks", out / "70" + stamp + "/item.expobj");
        EXPECT_EQ(shown(), "90[own a]");
    }

    prompts.shown.clear();
    // The first file breaks off after one complete task, which must not be imported either. The
    // second is well-formed but has no tasks and gets another message.
    for (const char* text : {R"(<exp_object><task id="8"/><task id=)", R"(<exp_object><objects/></exp_object>)"})
        menu("root", "import tasks", out.write("bad.expobj", text));
    EXPECT_TRUE(prompts.texts().value(0).startsWith("XML file bad.expobj is invalid!"));
    EXPECT_EQ(prompts.texts().mid(1), QStringList("Import screens from the file failed!"));
    EXPECT_EQ(shown(), "90[own a]");
}

TEST_F(TaskEditor, TasksOfAnotherProjectAreImportedWithoutTheirIds) {
    const test::QtTemporaryFolder out;
    menu("70", "export task", out.path());
    const QString file = out / QString::fromStdString(out.files().front());
    const QByteArray text = *readFile(file);
    openEditor("taskorganizer2");
    for (const bool isOurs : {true, false}) {
        QByteArray moved = text;
        moved.replace(".ridova\"", "_2.ridova\"");
        // A changed project file name alone leaves the tasks ours, and folder 70 is kept. With
        // birthmark and bases changed as well, they lose their ids and land outside the folders.
        if (!isOurs)
            moved.replace("birthmark=\"", "birthmark=\"a").replace("bases=\"", "bases=\"a");
        ASSERT_TRUE(writeFile(file, moved));
        prompts.shown.clear();
        menu("root", "import tasks", file);
        EXPECT_EQ(prompts.said("(id=70)"), !isOurs);
    }
    EXPECT_EQ(shown(), "70[a c] a c");
    // The file still holds the foreign version. Its tasks came in without ids, so nothing clashes
    // and both are added again.
    menu("root", "import tasks", file);
    EXPECT_EQ(shown(), "70[a c] a c a c") << "-1 is no id that could be taken";

    // The original text brings the ids back into play, and a task with the id of a is already
    // here.
    ASSERT_TRUE(writeFile(file, text));
    menu("root", "import tasks", file);
    EXPECT_TRUE(prompts.said("These were left out:\na (id="));
}

TEST_F(TaskEditor, AnImportedTaskKeepsTheIdsThatMeanTheSameHere) {
    const QString objectId = QString::number(object(kOrganizer).id());
    const QString link = QString(R"(objEx="%1")").arg(objectId);
    const QString otherLink = QString(R"(objEx="%1")").arg(object("taskorganizer2").id());
    setXml(kOrganizer, QString(R"(<task _nm_="a" id="%1"><beforeact %2/><beforeact %3/></task>)")
                           .arg(QString::number(textId), link, otherLink)
                           .toUtf8());
    openEditor(kOrganizer);
    const test::QtTemporaryFolder out;
    menu("a", "export task", out.path());
    const QString file = out / QString::fromStdString(out.files().front());
    const QByteArray text = readFile(file)->replace(storage.getProjectFilePath().toUtf8(), "/first/First.ridova");
    // Each difference names an attribute whose value gets an "a" in front and no longer matches.
    // In these cases objects are kept where birthmark agrees; texts are kept where bases agrees,
    // or else where birthmark and names both do. The longer pattern in the third case hits the
    // entry of taskorganizer2 alone, so just the link to that object is lost.
    const std::tuple<const char*, QByteArrayList, bool, bool, bool> sources[] = {
        {"this project under another name", {}, true, true, true},
        {"a colleague's copy of it", {"bases"}, true, true, true},
        {"a copy that lacks the other object", {"bases", R"(nm="taskorganizer2" birthmark)"}, true, false, true},
        {"a copy whose texts have gone their own way", {"bases", "names"}, true, true, false},
        {"another game with the same texts and art", {"birthmark"}, false, false, true},
        {"another game", {"birthmark", "bases"}, false, false, false},
    };
    for (const auto& [source, differences, hasObject, hasOther, hasTexts] : sources) {
        QByteArray moved = text;
        for (const QByteArray& difference : differences)
            moved.replace(difference + "=\"", difference + "=\"a");
        ASSERT_TRUE(writeFile(file, moved));
        // The target is emptied for each case, or the task imported in the last round could
        // already occupy the id.
        setXml("taskorganizer2", "");
        openEditor("taskorganizer2");
        prompts.shown.clear();
        menu("root", "import tasks", file);
        EXPECT_EQ(xmlOf("taskorganizer2").contains(link), hasObject) << source;
        EXPECT_EQ(xmlOf("taskorganizer2").contains(otherLink), hasOther) << source;
        EXPECT_EQ(!prompts.said(QString("(id=%1)").arg(objectId)), hasObject) << source;
        EXPECT_EQ(xmlOf("taskorganizer2").contains(QString(R"( id="%1")").arg(textId)), hasTexts) << source;
        EXPECT_EQ(!prompts.said(QString("(id=%1)").arg(textId)), hasTexts) << source;
    }
}

TEST_F(TaskEditor, APictureThatATaskGivesToAnObjectCountsAsUsed) {
    const int id = object("ball").id();
    // 77 sits in a general value attribute and is a picture only because the attribute beside it
    // names res. The scan has to see this in both forms.
    for (const char* task :
         {R"(<beforeact objEx="%1" parEx="res" valEx="77"/>)", R"(<hint obj="%1" par="res" val="77"/>)"}) {
        setXml(kOrganizer, QString("<task id=\"1\">" + QString(task).arg(id) + "</task>").toUtf8());
        ResIds found;
        getResIds(object(kOrganizer), found);
        EXPECT_THAT(found.images.list(), testing::Contains(77)) << task;
    }
}

TEST_F(TaskEditor, TheCommentIsStoredAsItIsTypedAndShownEverywhere) {
    // Nothing is pressed to confirm the comment: it is stored with the keystrokes.
    QTest::keyClicks(&widget<QPlainTextEdit>("commentEdit"), "note");
    for (const QPlainTextEdit* field : window.findChildren<QPlainTextEdit*>("commentEdit"))
        EXPECT_EQ(field->toPlainText(), "note");
    openEditor("taskorganizer2");
    add(1);
    EXPECT_EQ(shown(), "Task");
    // The second organizer has a comment of its own, still empty, hence nothing after the slash.
    EXPECT_EQ(object(kOrganizer).getComment() + '/' + object("taskorganizer2").getComment(), "note/");
}

} // namespace
} // namespace tessarine::level
