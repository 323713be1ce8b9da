/*
 * Drives the text editor's window with synthetic keys, drops, window changes and messages, and
 * checks the records, saved files and prompts that result. The shared fixture shows the window
 * with record 0 selected, whose English text is row 0 of the table and whose German text is row 1.
 * What is typed stays in an open cell or tree name until Return, Tab, a save or another event
 * commits it, and many tests are about that moment. The last tests do without the fixture and
 * cover spell checking and the command line.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/formats/drag/DragPayload.h"
#include "common/ui/WindowRules.h"
#include "tests/support/smallscreen/SmallScreen.h"
#include "tests/textcomposer/app/WindowTest.h"
#include "textcomposer/app/CommandLine.h"
#include "textcomposer/app/TImageViewer.h"
#include "textcomposer/app/dialogs/TImageAcceptDialog.h"
#include "textcomposer/app/dialogs/TOptionsDialog.h"
#include "textcomposer/app/table/SpellCheckItem.h"
#include "textcomposer/app/table/TTableWidget.h"
#include "textcomposer/app/table/TextEdit.h"

#include <QApplication>
#include <QClipboard>
#include <QDropEvent>
#include <QHeaderView>
#include <QMenu>
#include <QPainter>
#include <QScrollBar>
#include <QTest>

namespace tessarine::texts {
namespace {

using namespace test;
using testing::ElementsAre;
using testing::IsEmpty;

std::unique_ptr<QMimeData> dragOf(const QString& project, const QList<DraggedResource>& resources) {
    return dragMimeData(encodeDrag(ResourceDrag{project, resources}));
}

// True when the widget takes both the drag and the drop. As with a real drag, a widget that
// refuses the entering drag gets no drop.
bool dropOn(QWidget& widget, const QMimeData& data) {
    QDragEnterEvent enter({}, Qt::CopyAction, &data, Qt::LeftButton, {});
    QDropEvent drop({}, Qt::CopyAction, &data, Qt::LeftButton, {});
    QApplication::sendEvent(&widget, &enter);
    return enter.isAccepted() && QApplication::sendEvent(&widget, &drop) && drop.isAccepted();
}

struct Editing : WindowTest {
    TTableWidget& table = *window.findChild<TTableWidget*>();
    TTreeView& tree = *window.findChild<TTreeView*>();

    Editing() {
        window.show();
        window.records().findText(0);
    }
};

// `SmallScreen` stands before `Editing` among the bases, so it is set up by the time the window is
// constructed.
struct SmallWindows : testing::WithParamInterface<int>, SmallScreen, Editing {
    SmallWindows() : SmallScreen("TextComposer", GetParam()) {}
};

TEST_P(SmallWindows, FitTheScreenAndShowTheirTextsWhole) {
    for (const int record : {2, 0}) {
        window.records().findText(record);
        EXPECT_EQ(faultsOf(window), QStringList()) << record;
    }
    session.base()->setResourceFile(folder.write("project.resproj", "<project/>"));
    // The pattern leaves out the actions whose names go on with New, Close_project or Exit; all
    // others are triggered in turn.
    for (QAction* each : window.findChildren<QAction*>(QRegularExpression("^action(?!New|Close_project|Exit)")))
        EXPECT_EQ(faultsDuring([&] { each->trigger(); }), QStringList());
    EXPECT_EQ(faultsDuring([&] { TImageAcceptDialog(session, &window).exec(); }), QStringList());
    // Without this count, an action that no longer opens its dialog would pass, since nothing
    // shown means no faults.
    EXPECT_EQ(seen().size(), 15) << seen().join(", ");
}

INSTANTIATE_TEST_SUITE_P(WithPoints, SmallWindows, testing::Values(10, 14));

// Neither editor is closed before its save, so the action itself has to commit first the open cell
// and then the open name.
TEST_F(Editing, SaveTakesWhatIsStillBeingTyped) {
    table.setCurrentCell(1, Sentence1);
    table.editItem(table.currentItem());
    // `QTextEdit::toPlainText` turns a no-break space into a plain one, so this text shows whether
    // the cell reads its document in a way that keeps it.
    table.findChild<TextEdit*>()->insertPlainText("Ja\u00A0!");
    action("actionSave").trigger();
    EXPECT_TRUE(folder.read("texts.xml").contains("<c n=\"1\" v=\"Ja\u00A0!\"/>"));
    EXPECT_EQ(text(0).voiceIds(kGerman), "9");

    tree.edit(tree.currentIndex());
    tree.findChild<QLineEdit*>()->setText("Start");
    action("actionSave").trigger();
    EXPECT_TRUE(folder.read("texts.xml").contains(R"(n="Start")"));
    EXPECT_FALSE(session.isUnsaved());
}

TEST_F(Editing, TabGoesToTheNextCellAndShiftTabBack) {
    const auto type = [&](const char* text, Qt::Key key) {
        // Looked up for each call, because Tab and Shift+Tab have moved on to another cell with an
        // editor of its own.
        auto& cell = *qobject_cast<TextEdit*>(table.indexWidget(table.currentIndex()));
        QTest::keyClicks(&cell, text);
        QTest::keyClick(&cell, key);
    };
    table.setCurrentCell(0, Sentence3);
    table.editItem(table.currentItem());
    type("Yes", Qt::Key_Tab);
    type("Ja", Qt::Key_Backtab);
    // Shift+Tab has reopened the cell that holds "Yes", and the new text replaces it: the result
    // is "No", not "YesNo".
    type("No", Qt::Key_Return);
    EXPECT_EQ(text(0).text(kEnglish, Sentence3) + ' ' + text(0).text(kGerman, Word), "No Ja");
    table.setCurrentCell(0, Sentence3);
    table.editItem(table.currentItem());
    type("", Qt::Key_Tab);
    // Tab opens the German cell with "Ja" ready to be replaced. F2 inside the open cell gives that
    // up, so "wohl" is added behind it.
    type("", Qt::Key_F2);
    type("wohl", Qt::Key_Return);
    EXPECT_EQ(text(0).text(kGerman, Word), "Jawohl");
}

TEST_F(Editing, TypingOverACellReplacesItsTextAndF2GoesOnInIt) {
    const QString former = text(0).text(kGerman, Word);
    ASSERT_FALSE(former.isEmpty());
    // Opens the German word with `key`, types on and commits with Return. A letter key also
    // supplies the first letter, in lower case: `Key_S` with "t" types "st".
    const auto editWith = [&](Qt::Key key, const QString& typed) {
        table.setCurrentCell(1, Word);
        QTest::keyClick(&table, key);
        auto& cell = *qobject_cast<TextEdit*>(table.indexWidget(table.currentIndex()));
        QTest::keyClicks(&cell, typed);
        QTest::keyClick(&cell, Qt::Key_Return);
        return text(0).text(kGerman, Word);
    };
    // From here the text grows with each call, because the cell stays the one last written: behind
    // the former text come "er", "erst" and "erster", then Backspace takes one letter off and
    // leaves "erste".
    EXPECT_EQ(editWith(Qt::Key_F2, "er"), former + "er");
    EXPECT_EQ(editWith(Qt::Key_S, "t"), former + "erst") << "typed on after Return";
    // The point lies near the lower left corner of the viewport, below the rows, so the click hits
    // no cell and must not end the typing on.
    QTest::mouseClick(table.viewport(), Qt::LeftButton, {}, table.viewport()->rect().bottomLeft() + QPoint(5, -5));
    EXPECT_EQ(editWith(Qt::Key_E, "r"), former + "erster") << "a click beside the cells";
    EXPECT_EQ(editWith(Qt::Key_Backspace, ""), former + "erste");
    EXPECT_EQ(editWith(Qt::Key_Delete, ""), "");
    table.setCurrentCell(0, Word);
    QTest::keyClick(&table, Qt::Key_J);
    QTest::keyClick(table.indexWidget(table.currentIndex()), Qt::Key_Escape);
    EXPECT_EQ(editWith(Qt::Key_J, "a"), "ja");

    QApplication::clipboard()->setText("nein");
    // The second paste tells replacing from adding: unlike typed letters, it does not go on behind
    // the text just committed, which would give "neinnein".
    for (int paste = 0; paste < 2; ++paste) {
        QTest::keyClick(&table, Qt::Key_V, Qt::ControlModifier);
        QTest::keyClick(table.indexWidget(table.currentIndex()), Qt::Key_Return);
    }
    EXPECT_EQ(text(0).text(kGerman, Word), "nein");
    // A click on the cell itself starts afresh, so the letters replace "nein" instead of following
    // it.
    QTest::mouseClick(table.viewport(), Qt::LeftButton, {}, table.visualItemRect(table.item(1, Word)).center());
    EXPECT_EQ(editWith(Qt::Key_D, "och"), "doch");

    // An input method sends no keys.
    table.setCurrentCell(0, Word);
    // Coming back from the other row makes the next input replace "doch".
    table.setCurrentCell(1, Word);
    QInputMethodEvent composed;
    composed.setCommitString("\u00E9t\u00E9");
    // Sent to the table, as no cell is open yet; the table has to open one and hand the composed
    // text on to it.
    QApplication::sendEvent(&table, &composed);
    QTest::keyClick(table.indexWidget(table.currentIndex()), Qt::Key_Return);
    EXPECT_EQ(text(0).text(kGerman, Word), "\u00E9t\u00E9");
}

TEST_F(Editing, ALookIntoAnotherWindowLeavesTheCellOpen) {
    setWindowRules(*qApp);
    QWidget other;
    other.show();
    QApplication::setActiveWindow(&window);
    table.setCurrentCell(1, Sentence1);
    table.editItem(table.currentItem());
    QTest::keyClicks(QApplication::focusWidget(), "Hallo");
    // Goes to the other window and back. Events are processed after each change, so that whatever
    // a change of focus would close has been closed before typing goes on.
    for (QWidget* next : {&other, static_cast<QWidget*>(&window)}) {
        QApplication::setActiveWindow(next);
        QCoreApplication::processEvents();
    }
    // Typed to whatever has the focus: the text is whole only if the cell is still open, has the
    // keys again and keeps its cursor at the end.
    QTest::keyClicks(QApplication::focusWidget(), " Welt");
    action("actionSave").trigger();
    EXPECT_EQ(text(0).text(kGerman, Sentence1), "Hallo Welt");
}

TEST_F(Editing, ACellStaysOpenWhenAColleaguesTextsAreRead) {
    QApplication::setActiveWindow(&window);
    table.setCurrentCell(1, Sentence1);
    table.editItem(table.currentItem());
    QTest::keyClicks(QApplication::focusWidget(), "Hallo");
    // Saving first puts "Hallo" into the file, so the colleague's version made from it differs in
    // the other text alone. The cell stays open through the save.
    action("actionSave").trigger();
    const QString file = session.base()->fileName();
    folder.write("texts.xml", readFile(file)->replace("Stop", "Halt"));
    // Stands for the user's return to the program, which is when the changed file is read.
    emit qApp->applicationStateChanged(Qt::ApplicationActive);
    QTest::keyClicks(QApplication::focusWidget(), " Welt");
    action("actionSave").trigger();
    EXPECT_EQ(text(0).text(kGerman, Sentence1), "Hallo Welt");
    EXPECT_EQ(text(1).text(kEnglish, Word), "Halt");

    // A name in the tree, too.
    tree.setFocus();
    tree.edit(tree.currentIndex());
    // Written while the name is open, and turned back to "Stop" so that the file differs from what
    // is loaded.
    folder.write("texts.xml", readFile(file)->replace("Halt", "Stop"));
    emit qApp->applicationStateChanged(Qt::ApplicationActive);
    QTest::keyClicks(QApplication::focusWidget(), "greeting");
    action("actionSave").trigger();
    EXPECT_EQ(text(0).name(), "greeting");
    EXPECT_EQ(text(0).text(kGerman, Sentence1), "Hallo Welt");
}

TEST_F(Editing, GoesOnInTheSameCellWhenARecordIsShownAnew) {
    QApplication::setActiveWindow(&window);
    // Switching to read-only and back has the record shown anew without any change to its texts.
    const auto exported = [&] {
        session.setReadOnly(true);
        session.setReadOnly(false);
    };
    // The replacement lengthens the text each time, "Stop!" and then "Stop!!", so every round
    // finds a file that has really changed.
    const auto colleagueSaved = [&] {
        action("actionSave").trigger();
        folder.write("texts.xml", readFile(session.base()->fileName())->replace("Stop", "Stop!"));
        emit qApp->applicationStateChanged(Qt::ApplicationActive);
    };
    table.setFocus();
    table.setCurrentCell(1, Sentence1);
    QTest::keyClicks(&table, "J");
    // Each round interrupts twice, once with the cell open and once after Return, and types one
    // "a" after each. With the "J" from above, two rounds make "Jaaaa"; a cell that was lost or
    // replaced on the way would come out shorter.
    for (const auto& happens : {std::function<void()>(exported), std::function<void()>(colleagueSaved)}) {
        happens();
        QTest::keyClicks(QApplication::focusWidget(), "a");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        happens();
        QTest::keyClicks(QApplication::focusWidget(), "a");
    }
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    EXPECT_EQ(text(0).text(kGerman, Sentence1), "Jaaaa");

    // The row and column stay current when another record is shown, so the letter lands in the
    // German first sentence of record 1.
    window.records().findText(1);
    table.setFocus();
    QTest::keyClicks(&table, "N");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    EXPECT_EQ(text(1).text(kGerman, Sentence1), "N") << "the next translation goes to the same place";
}

TEST_F(Editing, AClickOnTheCurrentRecordOpensNoNameOnceTheTableHasTheKeys) {
    const int interval = QApplication::doubleClickInterval();
    // A click on the current item opens its name after the double-click interval. With 20 ms, the
    // wait of 60 ms below is long enough to tell.
    QApplication::setDoubleClickInterval(20);
    QApplication::setActiveWindow(&window);
    const auto opensName = [&](bool goesOn) {
        QTest::mouseClick(tree.viewport(), Qt::LeftButton, {}, tree.visualRect(tree.currentIndex()).center());
        if (goesOn)
            table.setFocus();
        QTest::qWait(60);
        return tree.indexWidget(tree.currentIndex()) != nullptr;
    };
    tree.setFocus();
    EXPECT_FALSE(opensName(true));
    tree.setFocus();
    // Comes second because it leaves the name open in the tree.
    EXPECT_TRUE(opensName(false));
    // The interval belongs to the whole application and would otherwise stay short for later
    // tests.
    QApplication::setDoubleClickInterval(interval);
}

TEST_F(Editing, PastedLineBreaksOfOfficeProgramsStay) {
    // Holds three kinds of break: a vertical tab, the Unicode line separator and a carriage return
    // with line feed. The first two become plain line breaks, and the one at the end is dropped.
    QApplication::clipboard()->setText("Auf\vund\u2028ab\r\n");
    TextEdit cell(nullptr);
    cell.paste();
    EXPECT_EQ(cell.text(), "Auf\nund\nab");
}

TEST_F(Editing, TheHubsAnswerEndsNoTyping) {
    table.setCurrentCell(1, Sentence1);
    table.editItem(table.currentItem());
    table.findChild<TextEdit*>()->insertPlainText("Ja");
    // Nothing in this message concerns the texts, so the open cell must not be committed on its
    // account.
    link.receive("SR", Command::Register, "");
    EXPECT_FALSE(session.isUnsaved()) << "Half a text was taken for the whole";
}

TEST_F(Editing, ARequestOfLevelComposerKeepsWhatIsBeingTyped) {
    table.setCurrentCell(1, Sentence1);
    table.editItem(table.currentItem());
    table.findChild<TextEdit*>()->insertPlainText("Ja");
    // Unlike the hub's answer, this request touches the text base, so what is typed has to be in
    // its record by the time the request is done.
    link.receive("LC", Command::DeleteText, "1");
    EXPECT_EQ(text(0).text(kGerman, Sentence1), "Ja");
}

TEST_F(Editing, AnAddressEditedAfterASaveGoesToItsPlatform) {
    window.records().findText(2);
    session.saveFile();
    // The row is looked up by the platform's name. The edit falls between two saves, and the
    // second has to change the address of amazon and leave that of ios alone.
    table.item(platformNames().indexOf("amazon"), 0)->setText("amzn://b");
    session.saveFile();
    EXPECT_THAT(rowsOf(folder / "texts.db",
                       "SELECT PlatformName, URL FROM Text_Platform NATURAL JOIN Text_PlatformLocalization"),
                ElementsAre("amazon|amzn://b", "ios|itms://a"));
}

TEST_F(Editing, ASentenceIsReadFromTheSideOfItsOwnLanguage) {
    // The letter is Hebrew and the underscores have no direction of their own. Read from right to
    // left they stand to the left of the letter, read from left to right they would stand to its
    // right, although the row is the German one.
    table.item(1, Word)->setText("\u05E9________");
    QImage cell(400, 40, QImage::Format_RGB32);
    cell.fill(Qt::white);
    QStyleOptionViewItem option;
    option.initFrom(&table);
    option.widget = &table;
    option.rect = cell.rect();
    option.displayAlignment = Qt::AlignLeft | Qt::AlignVCenter;
    QPainter painter(&cell);
    table.itemDelegate()->paint(&painter, option, table.model()->index(1, Word));
    painter.end();

    // Gives the mean x of the dark pixels in the top `height` rows. The index runs row by row: at
    // a width of 400, 805 is x 5 in row 2.
    const auto middleOfInk = [&](int height) {
        int count = 0;
        int sum = 0;
        for (int i = 0; i < height * cell.width(); ++i) {
            if (qGray(cell.pixel(i % cell.width(), i / cell.width())) < 128) {
                sum += i % cell.width();
                ++count;
            }
        }
        // A cell without ink gives 0 twice, and as 0 is not greater than 0, the test fails instead
        // of passing on an empty picture.
        return count > 0 ? sum / count : 0;
    };
    // The upper half shows the letter without the underscores. They pull the mean of the whole
    // cell to their side, so a smaller value there means that they lie to the left.
    EXPECT_GT(middleOfInk(cell.height() / 2), middleOfInk(cell.height())) << "what lies low comes after the letter";
}

TEST_F(Editing, AnOpenTextKeepsClicksBeyondItsColumnAndMakesRoomForASound) {
    session.base()->setResourceFile(folder / "main/main.vova");
    table.setCurrentCell(1, Word);
    table.editItem(table.currentItem());
    auto& cell = *table.findChild<TextEdit*>();
    QTest::keyClicks(&cell, "A rather long sentence for a column");
    // A point 9 pixels to the right of the column, which is still inside the cell because it has
    // grown with its text. The click goes to the native window, so Qt itself finds the widget
    // below it.
    const QPoint beyond = cell.viewport()->mapTo(&window, QPoint(table.columnWidth(Word) + 9, 8));
    QTest::mouseClick(window.windowHandle(), Qt::MiddleButton, {}, beyond);
    EXPECT_TRUE(table.indexWidget(table.model()->index(1, Word)));

    // Leaves room for one row, so that there is something to scroll.
    table.setFixedHeight(table.horizontalHeader()->height() + table.rowHeight(0));
    for (int turn = 0; turn < 2; ++turn) {
        // An angle of -120 is one notch of the wheel towards the user. It is sent to the open
        // cell, which has to pass it on.
        QWheelEvent wheel({5, 5}, cell.mapToGlobal({5, 5}), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
        QApplication::sendEvent(cell.viewport(), &wheel);
    }
    EXPECT_GT(table.verticalScrollBar()->value(), 0) << "the wheel moves the table";

    const auto sound = dragOf(folder.path(), {{"main", "", "ja.ogg", 12, DraggedType::Sound}});
    // The drop into the voice cell closes the open one beside it, and its long text has to be
    // committed, not lost.
    EXPECT_TRUE(table.dropMimeData(1, Voice, sound.get(), Qt::CopyAction));
    EXPECT_FALSE(table.indexWidget(table.model()->index(1, Word)));
    EXPECT_TRUE(text(0).text(kGerman, Word).contains("rather"));
    EXPECT_TRUE(text(0).text(kGerman, Voice).contains("ja.ogg"));
}

TEST_F(Editing, AShortTextLeavesTheNextCellToAClick) {
    table.setColumnWidth(Word, 200);
    table.setCurrentCell(1, Word);
    table.editItem(table.currentItem());
    const QPoint next = table.visualItemRect(table.item(1, Sentence1)).center();
    // The open cell is a child of the viewport. No child at this point means that it has not
    // spread over its neighbour, and a click there reaches the table.
    EXPECT_EQ(table.viewport()->childAt(next), nullptr);
}

TEST_F(Editing, ALongTextIsWrittenInView) {
    table.item(1, Word)->setText(QString("Der alte W\u00E4rter sah auf. ").repeated(20));
    table.setColumnWidth(Word, 4000);
    table.setCurrentCell(1, Word);
    table.editItem(table.currentItem());
    auto& cell = *table.findChild<TextEdit*>();
    // The cursor is behind the last word after opening. Its place is mapped to the viewport, since
    // a position inside the cell would say nothing about what the table shows.
    EXPECT_LT(cell.mapTo(table.viewport(), cell.cursorRect().center()).x(), table.viewport()->width());
}

TEST_F(Editing, TheLastColumnFillsTheTable) {
    // The length of a header is the sum of its sections, so equality means neither a gap at the
    // right nor a need to scroll sideways.
    EXPECT_EQ(table.horizontalHeader()->length(), table.viewport()->width());
}

TEST_F(Editing, SoundsJoinTheVoiceCellOnceAndOutliveOtherEdits) {
    const auto sound = dragOf(folder.path(), {{"main", "", "ja.ogg", 12, DraggedType::Sound}});
    EXPECT_FALSE(table.dropMimeData(1, Word, sound.get(), Qt::CopyAction));
    EXPECT_FALSE(table.dropMimeData(1, Voice, dragOf("", {{"main", "", "a.png", 13}}).get(), Qt::CopyAction));
    const auto foreign = dragOf("/other", {{"main", "", "no.ogg", 14, DraggedType::Sound}});
    // The wrong column and the wrong kind of resource are refused silently. A sound of another
    // project, dropped below, is refused with a prompt that names its base.
    EXPECT_TRUE(prompts.shown.empty());
    session.base()->setResourceFile(folder / "main/main.vova");
    EXPECT_FALSE(table.dropMimeData(1, Voice, foreign.get(), Qt::CopyAction));
    EXPECT_TRUE(prompts.said("/other/main"));
    // The second drop is accepted but adds nothing, so sound 12 appears once behind the 9 that was
    // there.
    for (int repeat = 0; repeat < 2; ++repeat)
        EXPECT_TRUE(table.dropMimeData(1, Voice, sound.get(), Qt::CopyAction));
    table.item(1, Word)->setText("Auf");
    EXPECT_EQ(text(0).text(kGerman, Voice) + ' ' + text(0).voiceIds(kGerman), "los.ogg,ja.ogg 9,12");
    // Editing the names takes their ids along: with "ja.ogg" left alone, 9 goes and 12 stays, and
    // an empty cell leaves no id.
    for (const auto& [names, ids] : {std::pair{"ja.ogg", "12"}, {"", ""}}) {
        table.item(1, Voice)->setText(names);
        EXPECT_EQ(text(0).voiceIds(kGerman), ids) << names;
    }
}

TEST_F(Editing, WithoutAResourceFileTheProjectTellsWhoseSoundsFit) {
    const auto sound = [](const QString& project) {
        return dragOf(project, {{"main", "", "ja.ogg", 12, DraggedType::Sound}});
    };
    // The project names `texts` as its string resource and `main` as its resource base, which
    // links this text base to the folder whose sounds fit.
    folder.write("game.ridova", R"(<project><settings><resource base_name="main" path="main"/>
                                   <string_resource base_name="texts" path=""/></settings></project>)");
    EXPECT_FALSE(table.dropMimeData(1, Voice, sound("/other").get(), Qt::CopyAction));
    EXPECT_TRUE(table.dropMimeData(1, Voice, sound(folder.path()).get(), Qt::CopyAction));
    EXPECT_EQ(text(0).voiceIds(kGerman), "9,12");
}

TEST_F(Editing, ImagesOfTheOwnResourceBaseAreAttachedAndMoved) {
    session.base()->setResourceFile(
        folder.write("main/main.vova", R"(<r><images><img id="7" dir="" src="a.png"/></images></r>)"));
    auto& viewer = *window.findChild<TImageViewer*>();
    EXPECT_FALSE(dropOn(viewer, *dragOf(folder.path(), {{"other", "", "a", 7}})));
    EXPECT_TRUE(prompts.said("/other"));
    EXPECT_FALSE(dropOn(viewer, *dragOf(folder.path(), {{"main", "", "a", 7, DraggedType::Font}})));
    EXPECT_TRUE(dropOn(viewer, *dragOf(folder.path(), {{"main", "", "a", 7}, {"main", "", "b", 9}})));
    EXPECT_TRUE(session.findFrame(7)) << "AssetComposer has added it just now";
    QTest::mousePress(&viewer, Qt::RightButton, {}, {50, 50});
    // The third entry of the menu moves the image under the pointer. The two were attached as 7,
    // 9; afterwards 9 comes first, and the numbers beside the ids run 1, 2 in the new order.
    viewer.findChild<QMenu*>()->actions()[2]->trigger();
    EXPECT_THAT(text(0).resources, ElementsAre(AttachedImage{9, 1}, AttachedImage{7, 2}));
    EXPECT_TRUE(session.isUnsaved());
}

TEST_F(Editing, AnAttachedDrawingIsNotShown) {
    // It could show any other file of this machine.
    folder.write("main/a.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="99" height="99">
        <rect width="99" height="99" fill="red"/></svg>)");
    session.base()->setResourceFile(
        folder.write("main/main.vova", R"(<r><images><img id="7" dir="" src="a.svg"/></images></r>)"));
    text(0).addResource(7);
    // The image was added to the record directly, past the session, so the viewer has to be told
    // to show the record again.
    emit session.currentChanged();
    auto& viewer = *window.findChild<TImageViewer*>();
    viewer.resize(viewer.minimumSize());
    EXPECT_NE(viewer.grab().toImage().pixelColor(40, 76), QColor(Qt::red));
}

TEST_F(Editing, TabEndsANameAndOpensNoOther) {
    QApplication::setActiveWindow(&window);
    tree.setFocus();
    tree.edit(tree.currentIndex());
    QTest::keyClicks(QApplication::focusWidget(), "start");
    // An item view answers Tab in an editor by opening the next item, as a table wants it; the
    // tree must commit the name and stop there.
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    QCoreApplication::processEvents();
    EXPECT_EQ(text(0).name(), "start");
    EXPECT_FALSE(tree.indexWidget(tree.currentIndex()));
}

TEST_F(Editing, ANewRecordHasTheKeysInItsText) {
    setWindowRules(*qApp);
    QApplication::setActiveWindow(&window);
    table.setCurrentCell(1, Voice);
    // Queued before the action is triggered, because the dialog blocks there: the timer fires
    // inside the dialog's own event loop and fills it in.
    QTimer::singleShot(0, [] {
        auto& dialog = *qobject_cast<QDialog*>(QApplication::activeModalWidget());
        dialog.findChild<QLineEdit*>()->setText("bye");
        dialog.accept();
    });
    action("actionAdd_Record").trigger();
    QApplication::setActiveWindow(&window);
    // The focus is asked for anew for each part, since the first letter opens a cell that then
    // takes the keys.
    for (const char* words : {"S", "ee you"})
        QTest::keyClicks(QApplication::focusWidget(), words);
    action("actionSave").trigger();
    EXPECT_EQ(static_cast<TTextRecord*>(session.currentRecord())->text(kEnglish, Word), "See you");
}

TEST_F(Editing, DeleteRemovesExactlyTheSelection) {
    TTextsFile& base = *session.base();
    const TRecord& inner = base.addTextRecord("a", *base.rootFolder().folder("menu"));
    tree.reveal(base.model().indexForItem(&inner));
    // The selection overlaps on purpose: the folder "menu" is chosen along with the record "a"
    // inside it, and the root folder along with its own records. "Quit" is not chosen itself and
    // has to survive the selected root.
    for (const TTreeItem* item : std::initializer_list<const TTreeItem*>{base.recordsById()[2], inner.parentItem(),
                                                                         &text(0), &base.rootFolder()})
        tree.selectionModel()->select(base.model().indexForItem(item), QItemSelectionModel::Select);
    prompts.answers = {Answer::Ok};
    action("actionDelete_Record").trigger();
    EXPECT_THAT(outlineOf(base), ElementsAre("1 texts.xml/Quit"));
    const QString& named = prompts.shown.back().informativeText;
    EXPECT_TRUE(named.contains("menu") && named.contains("\na\n") && !named.contains("Quit")) << named;
    EXPECT_EQ(table.isEnabled(), session.currentRecord() != nullptr);

    base.addTextRecord("b", base.rootFolder());
    // Two answers for two deletions. The second is triggered without a new selection, so it can
    // empty the base only if "b" was selected after "Quit" had gone.
    prompts.answers = {Answer::Ok, Answer::Ok};
    window.records().findText(1);
    action("actionDelete_Record").trigger();
    action("actionDelete_Record").trigger();
    EXPECT_THAT(outlineOf(base), IsEmpty()) << "the next one was selected";
    EXPECT_EQ(session.currentFolder(), &base.rootFolder()) << "where the next new record comes";

    tree.setCurrentIndex(base.model().indexForItem(base.rootFolder().folder("Untranslatable")));
    action("actionDelete_Record").trigger();
    EXPECT_TRUE(prompts.said("every text base and stays") && base.rootFolder().folder("Untranslatable"));
}

TEST_F(Editing, TheExportDialogWantsAFileAndALanguage) {
    TImportExportFileDialog dialog(TImportExportFileDialog::Mode::ImportCsv, {"en"}, session.services(), nullptr);
    // Reports both faults at once, the missing file and the missing language; the second attempt,
    // with both filled in, adds the third message.
    dialog.accept();
    dialog.findChild<QLineEdit*>()->setText(" missing.csv ");
    dialog.findChild<QListWidget*>()->item(kGerman)->setCheckState(Qt::Checked);
    dialog.accept();
    EXPECT_THAT(prompts.texts(),
                ElementsAre("Text file not chosen.", "No one language is chosen.", "Text file not found."));
    EXPECT_NE(dialog.result(), QDialog::Accepted);
}

TEST_F(Editing, AnExportReplacesATypedFileOnlyWhenToldTo) {
    using Mode = TImportExportFileDialog::Mode;
    const QString path = folder.write("out.csv", "translated");
    for (const Mode mode : {Mode::ExportXml, Mode::ExportCsv}) {
        TImportExportFileDialog dialog(mode, {"en"}, session.services(), nullptr);
        dialog.findChild<QListWidget*>()->item(kGerman)->setCheckState(Qt::Checked);
        dialog.findChild<QLineEdit*>()->setText(path);
        // One answer for each attempt: No keeps the dialog open without a result, and Yes on the
        // next attempt accepts it.
        prompts.answers = {Answer::No, Answer::Yes};
        dialog.accept();
        EXPECT_TRUE(prompts.said("out.csv already exists."));
        EXPECT_NE(dialog.result(), QDialog::Accepted);
        dialog.accept();
        EXPECT_EQ(dialog.result(), QDialog::Accepted);
    }
}

TEST_F(Editing, PlaceholdersBecomeCodesOrVanish) {
    const QString typed = "$c0xFF[color input]a $c0xFF[id input]";
    session.base()->setResourceFile(folder / "main/main.vova");
    TImageAcceptDialog dialog(session, nullptr);
    // Both refused drops must leave the dialog without an id, which the empty result of the first
    // replacement below relies on.
    EXPECT_FALSE(dropOn(dialog, *dragOf(folder.path(), {{"main", "", "s", 5, DraggedType::Sound}})));
    EXPECT_FALSE(dropOn(dialog, *dragOf("/other", {{"main", "", "i", 1234}})));
    // An invalid colour and an empty id count as nothing chosen. The placeholder then vanishes
    // together with the `$c0xFF` before it, and "a " is left; a fallback text, as in the next
    // check, takes the place of the id.
    EXPECT_EQ(resolveMarkup(
                  typed, [] { return QColor(); }, [&] { return dialog.resourceId(); }),
              "a ");
    EXPECT_EQ(resolveMarkup(
                  typed, [] { return QColor(); }, [] { return QString(); }, "old"),
              "a old");
    EXPECT_TRUE(dropOn(dialog, *dragOf(folder.path(), {{"main", "", "i", 1234}})));
    // The colour is written as hex digits behind the prefix: 128, 0, 171 is 80, 00, AB. The id
    // drops its colour prefix and becomes `$id1234`.
    EXPECT_EQ(resolveMarkup(
                  typed, [] { return QColor(128, 0, 171); }, [&] { return dialog.resourceId(); }),
              "$c0xFF8000ABa $id1234");
}

// Collects, in the order of the text, the pieces that the item's verdicts mark as wrong.
QStringList wrongWords(const QString& text, const QString& code, SpellCheckDictionaries& dictionaries) {
    QStringList wrong;
    for (const auto& [word, correct] :
         SpellCheckItem(text, code, dictionaries).data(kVerdictsRole).value<WordAndFlagList>()) {
        if (!correct)
            wrong << word;
    }
    return wrong;
}

TEST(SpellChecking, TheShippedDictionaryJudgesEnglishOnly) {
    SpellCheckDictionaries dictionaries(dictionaryConfigPath());
    // Punctuation, markup codes and the signs that join words must not make a correct word wrong.
    // Joined words are judged one by one but reported as a whole, so "bleu" brings up "red|bleu"
    // with its ellipsis.
    const QString text =
        "(Hello),  wrold -- e-mail red|blue red|bleu\u2026 one\ntwo#red_blue stop\u00A0! $c0xFF8000ABred$id12";
    EXPECT_THAT(wrongWords(text, "en", dictionaries), ElementsAre("wrold", "red|bleu\u2026"));
    // The same text has no faults as German, because without a dictionary for the language nothing
    // is judged.
    EXPECT_THAT(wrongWords(text, "de", dictionaries), ElementsAre());
}

TEST(SpellChecking, TheShippedDictionaryIsFoundAgainWhereTheProgramsAreMovedTo) {
    TOptionsDialog dialog({}, nullptr);
    EXPECT_TRUE(dialog.findChild<PathField*>()->path().endsWith("dicts/config.ini"));
    dialog.accept();
    // Accepting the shipped path stores an empty setting, not the path itself, so the setting does
    // not tie the user to the folder of today.
    EXPECT_EQ(settings::kDictionaryPath.get(), "");
    Settings().clear();
}

TEST(SpellChecking, WordsAreAskedInTheEncodingOfTheAffixFile) {
    const QtTemporaryFolder folder;
    folder.write("words/ru.aff", "# Russian\nSET KOI8-R");
    // The two bytes are "да" in KOI8-R, and the first line is the number of entries. Asked in
    // UTF-8, the word would not match and would be reported along with "ад".
    folder.write("words/ru.dic", "1\n\xC4\xC1\n");
    SpellCheckDictionaries dictionaries(folder.write("config.ini", "[dict]\npath=words/\n[ru]\npath=ru\n"));
    EXPECT_THAT(wrongWords("да ад", "ru", dictionaries), ElementsAre("ад"));
}

TEST(CommandLine, TheRecordIdFollowsAnyThreeCharacters) {
    // The first three characters are skipped unread, so "xx=12" gives 12 just as "id=7" gives 7.
    // Nothing behind them, or no number, gives -1.
    const std::pair<QString, int> cases[] = {{"id=7", 7}, {"xx=12", 12}, {"id=", -1}, {"id=abc", -1}};
    for (const auto& [argument, id] : cases)
        EXPECT_EQ(CommandLine::parse({"a.xml", "5322", "1", argument}).recordId, id) << argument;
}

} // namespace
} // namespace tessarine::texts
