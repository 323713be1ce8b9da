/*
 * Tests the shared widgets and the rules that setWindowRules lays over the whole application, by
 * sending the events that a user or a window system would cause. Settings such as the style sheet,
 * the system folder and the default locale are global, so tests that change them put them back.
 * Calling setWindowRules again in each test lets every one run alone. Modal boxes block their
 * caller, so a timer set beforehand reads and closes them from inside their own event loop.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/environment/Folders.h"
#include "common/ui/Controls.h"
#include "common/ui/FloatingPanels.h"
#include "common/ui/Icons.h"
#include "common/ui/MessageBoxPrompts.h"
#include "common/ui/StyleSheets.h"
#include "common/ui/WindowRules.h"
#include "common/ui/Windows.h"

#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QContextMenuEvent>
#include <QDateEdit>
#include <QDialogButtonBox>
#include <QDir>
#include <QDockWidget>
#include <QDragEnterEvent>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QMainWindow>
#include <QMessageBox>
#include <QMimeData>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QSettings>
#include <QSlider>
#include <QSpinBox>
#include <QTableWidget>
#include <QTest>
#include <QTimer>
#include <QTreeWidget>
#include <QVBoxLayout>
#include <QWheelEvent>

namespace tessarine {
namespace {

TEST(Icons, EveryOneDrawsSomething) {
    const QFileInfoList files = QFileInfo(iconPath("save")).dir().entryInfoList({"*.svg"});
    // With an empty folder the loop would check nothing and the test would still pass.
    ASSERT_FALSE(files.isEmpty());
    for (const QFileInfo& file : files) {
        const QImage picture = icon(file.completeBaseName()).pixmap(24).toImage();
        // A copy has the same size and format, so the two can differ only in what the icon has
        // drawn.
        QImage blank = picture;
        blank.fill(Qt::transparent);
        EXPECT_NE(picture, blank) << file.fileName();
    }
}

TEST(StyleSheets, AreListedAndAppliedWithTheirPicturesResolved) {
    const QString shipped = systemDir();
    const test::QtTemporaryFolder folder;
    // What follows the zero byte must not reach the style sheet. A picture under "system/" is
    // taken from the system folder, any other from the program's folder.
    folder.write("qss/Dark.qss", QByteArrayLiteral("A{image:url(system/a.png)} B{image:url(b.png)}\0junk"));
    folder.write("qss/blue.qss", "");
    setSystemDir(folder.path());

    // "none" leads the list, and the rest is sorted without regard to case; otherwise "Dark" would
    // come before "blue".
    EXPECT_THAT(styleSheetNames(), testing::ElementsAre("none", "blue", "Dark"));
    applyStyleSheet("Dark");
    EXPECT_EQ(qApp->styleSheet(),
              "A{image:url(" + systemDir() + "/a.png)} B{image:url(" + programFolder() + "/b.png)}");
    // An unknown name clears the style instead of keeping the former one, which also leaves the
    // application plain for later tests.
    applyStyleSheet("missing");
    EXPECT_EQ(qApp->styleSheet(), "");
    setSystemDir(shipped.chopped(1));
}

TEST(WindowPlace, IsRestoredOnlyWhereThereIsAScreen) {
    const test::QtTemporaryFolder folder;
    QSettings store(folder / "places.ini", QSettings::IniFormat);
    QWidget window;
    // Windows lets a window on the next screen reach into this one.
    const int edge = window.screen()->geometry().right() - 6;
    // The order matters: the first round puts the window at 30, 40, and the two unusable places
    // after it must leave it there.
    for (const auto& [stored, expected] :
         {std::pair(QPoint(30, 40), QPoint(30, 40)), {{90'000, 40}, {30, 40}}, {{edge, 40}, {30, 40}}}) {
        store.setValue("pos", stored);
        restorePlace(window, store, {});
        EXPECT_EQ(window.pos(), expected);
    }
}

TEST(FloatingPanels, KeepTheirPlaceWhileTheWindowManagerFramesThem) {
    QMainWindow window;
    QDockWidget panel("Panel", &window);
    window.addDockWidget(Qt::RightDockWidgetArea, &panel);
    keepPanelsInFront(window);
    window.show();
    QTest::qWait(1);
    // Plays the window manager's report that the panel has moved from the former place to the
    // origin. The event by itself moves nothing, so the panel stands at the former place only if
    // the code under test has put it there.
    const auto reportCorner = [&panel](QPoint former) {
        QMoveEvent report({}, former);
        QSpontaneKeyEvent::setSpontaneous(&report); // "sendEvent" would take that back.
        qApp->notify(&panel, &report);
        QTest::qWait(1);
        return panel.pos();
    };
    panel.setFloating(true);
    EXPECT_EQ(reportCorner({120, 80}), QPoint(120, 80));
    // The place is corrected once after the panel starts to float. A later report is taken as the
    // user's own move, so 50, 60 is not restored.
    EXPECT_EQ(reportCorner({50, 60}), QPoint(120, 80)) << "the user may have put it there";
}

TEST(WindowRules, AGroupShowsItsTitleWhole) {
    setWindowRules(*qApp);
    const QString title = "Factor of packing graphs";
    for (int pixels = 10; pixels < 24; ++pixels) {
        // Both pictures are cropped to the width of the plain title, which leaves the added dot
        // outside. The longer text gives the title more room than it needs, so any letter cut off
        // in the plain one makes the pictures differ.
        const auto drawn = [&](const QString& text) {
            QFont font("Noto Sans");
            font.setPixelSize(pixels);
            QGroupBox group(text);
            group.setFont(font);
            group.resize(600, 60);
            return group.grab({0, 0, QFontMetrics(font).horizontalAdvance(title), 30}).toImage();
        };
        EXPECT_EQ(drawn(title), drawn(title + "     .")) << pixels;
    }
}

TEST(WindowRules, AListTakesWhatAnotherProgramForWindowsDrags) {
    // Denies every format until the list of formats has been asked for once. A view that only
    // calls hasFormat would refuse this drag, so the rules have to ask for the list before the
    // view decides.
    struct FromElsewhere : QMimeData {
        QStringList formats() const override { return wasAsked = true, QMimeData::formats(); }
        bool hasFormat(const QString& type) const override { return wasAsked && QMimeData::hasFormat(type); }
        mutable bool wasAsked = false;
    };
    setWindowRules(*qApp);
    QListWidget list;
    list.setDragDropMode(QAbstractItemView::DropOnly);
    FromElsewhere dragged;
    dragged.setData("application/x-qabstractitemmodeldatalist", "a row");
    QDragEnterEvent enter({5, 5}, Qt::CopyAction, &dragged, Qt::LeftButton, Qt::NoModifier);
    QApplication::sendEvent(list.viewport(), &enter);
    EXPECT_TRUE(enter.isAccepted());
}

TEST(WindowRules, AWindowFromALargerScreenOpensNoLargerThanThisOne) {
    setWindowRules(*qApp);
    QMainWindow window;
    window.resize(3000, 400);
    window.show();
    EXPECT_TRUE(window.screen()->availableGeometry().contains(window.geometry()));
    // Only the side that is too long may shrink.
    EXPECT_EQ(window.height(), 400);
    EXPECT_GT(window.geometry().top(), 20) << "no room for its title bar";
}

TEST(WindowRules, ADialogLargerThanItsScreenKeepsItsButtonsThere) {
    setWindowRules(*qApp);
    QDialog dialog;
    auto* content = new QLabel("tall");
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok);
    auto* column = new QVBoxLayout(&dialog);
    column->addWidget(content);
    column->addWidget(buttons);
    content->setMinimumSize(200, 300);
    dialog.show();
    // While everything fits, the layout stays as it was built. Once the content outgrows the
    // screen, it gets another parent, and the buttons stay in reach.
    EXPECT_EQ(content->parentWidget(), &dialog);

    // It may also grow while it is open.
    content->setMinimumSize(3000, 3000);
    const QRect screen = dialog.screen()->availableGeometry();
    // The new minimum size takes effect through the event loop, so the change has to be awaited.
    EXPECT_TRUE(test::waitUntil([&] { return content->parentWidget() != &dialog; }));
    EXPECT_TRUE(screen.contains(dialog.geometry()));
    EXPECT_TRUE(test::waitUntil([&] { return buttons->isVisible() && dialog.rect().contains(buttons->geometry()); }));
    EXPECT_TRUE(content->isVisible());
}

TEST(WindowRules, ANumberIsReplacedWholeAndTakesItsOwnRedo) {
    setWindowRules(*qApp);
    QSpinBox number;
    number.setMinimum(-99);
    number.setValue(-27);
    number.show();
    QApplication::setActiveWindow(&number);
    // A double click on a word would select just the digits and leave the minus sign, so typing 42
    // would give -42, which the minimum of -99 allows. The rule selects the sign as well.
    QTest::mouseDClick(number.findChild<QLineEdit*>(), Qt::LeftButton, {}, {14, 5});
    QTest::keyClicks(&number, "42");
    EXPECT_EQ(number.text(), "42");
    QTest::keyClick(&number, Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(number.text(), "-27");
    QTest::keyClick(&number, Qt::Key_Y, Qt::ControlModifier);
    EXPECT_EQ(number.text(), "42");
    number.selectAll();
    QApplication::clipboard()->setText("25\r\n");
    QTest::keyClick(&number, Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(number.value(), 25) << "a cell of a spreadsheet";

    QDateEdit date(QDate(2027, 1, 3));
    date.setDisplayFormat("dd.MM.yyyy");
    date.show();
    QApplication::setActiveWindow(&date);
    // The counterpart to the number: here the double click may take only the day, so 03 becomes 10
    // while month and year stay.
    QTest::mouseDClick(date.findChild<QLineEdit*>(), Qt::LeftButton, {}, {10, 5});
    QTest::keyClicks(&date, "10");
    EXPECT_EQ(date.date(), QDate(2027, 1, 10)) << "one part of a date";
}

TEST(WindowRules, AMenuIsAboutTheRowOnWhichItOpens) {
    setWindowRules(*qApp);
    QTreeWidget tree;
    // Each row needs a child, since a row without one shows no arrow. The tree owns the rows and
    // they own their children.
    for (const char* name : {"art", "sounds"})
        new QTreeWidgetItem(new QTreeWidgetItem(&tree, {name}), {"inner"});
    tree.show();
    tree.setCurrentItem(tree.topLevelItem(0));
    // On the arrow, where a press selects nothing.
    const QPoint arrow(3, tree.visualItemRect(tree.topLevelItem(1)).center().y());
    QContextMenuEvent menu(QContextMenuEvent::Mouse, arrow);
    QApplication::sendEvent(tree.viewport(), &menu);
    EXPECT_EQ(tree.currentItem(), tree.topLevelItem(1));
}

TEST(WindowRules, AFieldLeavesUndoToItsWindowUntilSomethingIsTypedThere) {
    setWindowRules(*qApp);
    QMainWindow window;
    auto* field = new QLineEdit("12");
    window.setCentralWidget(field);
    auto* undo = new QAction(&window);
    undo->setShortcut(QKeySequence::Undo);
    window.addAction(undo);
    int runs = 0;
    QObject::connect(undo, &QAction::triggered, [&] { ++runs; });
    window.show();
    QApplication::setActiveWindow(&window);
    field->setFocus();
    // Nothing has been typed yet, so the key has to reach the window's action.
    QTest::keyClick(field, Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(runs, 1);
    QTest::keyClicks(field, "3");
    // The first press takes the typed 3 back. The second finds nothing left to undo, but the field
    // must still keep it from the window.
    for (int press = 0; press < 2; ++press)
        QTest::keyClick(field, Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(runs, 1) << "one press too many must not undo something else";
    EXPECT_EQ(field->text(), "12");
}

TEST(WindowRules, TypingInACellGoesOnAfterALookIntoAnotherWindow) {
    setWindowRules(*qApp);
    QTableWidget table(1, 1);
    QWidget other;
    table.setItem(0, 0, new QTableWidgetItem("west"));
    // The table comes first and is left in the middle of an edit when the other window becomes
    // active. The editor has to survive that with its text and cursor: if it were opened afresh
    // with everything selected, "te" would replace "ga".
    for (QWidget* window : {static_cast<QWidget*>(&table), &other}) {
        window->show();
        QApplication::setActiveWindow(window);
        QCoreApplication::processEvents();
        if (window == &table) {
            table.editItem(table.item(0, 0));
            QTest::keyClicks(QApplication::focusWidget(), "ga");
        }
    }
    QApplication::setActiveWindow(&table);
    QTest::keyClicks(QApplication::focusWidget(), "te");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    QCoreApplication::processEvents();
    EXPECT_EQ(table.item(0, 0)->text(), "gate");
}

TEST(WindowRules, TheWheelScrollsPastAllValues) {
    setWindowRules(*qApp);
    QScrollArea area;
    auto* content = new QWidget;
    auto* rows = new QVBoxLayout(content);
    auto* choice = new QComboBox;
    choice->addItems({"Linux", "Windows"});
    auto* amount = new QSlider;
    auto* number = new QSpinBox;
    const QList<QWidget*> fields{choice, amount, number};
    for (QWidget* field : fields)
        rows->addWidget(field);
    content->setFixedHeight(3000);
    area.setWidget(content);
    area.show();
    area.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&area));

    const auto turnWheel = [&](QWidget* field, int delta) {
        const int before = area.verticalScrollBar()->value();
        QWheelEvent wheel({5, 5}, field->mapToGlobal({5, 5}), {}, {0, delta}, {}, {}, Qt::NoScrollPhase, false);
        QSpontaneKeyEvent::setSpontaneous(&wheel); // "sendEvent" would take that back.
        qApp->notify(field, &wheel);
        return area.verticalScrollBar()->value() != before;
    };
    for (QWidget* edited : fields) {
        edited->setFocus();
        // Down comes first, because the area starts at its top and could not scroll up. Three
        // turns down and three up bring it back for the next focused field.
        for (const int delta : {-120, 120}) {
            for (QWidget* field : fields) {
                EXPECT_TRUE(turnWheel(field, delta)) << field->metaObject()->className();
                // None of the three values can fall below 0 by the wheel, so a sum of 0 means that
                // each is still 0.
                EXPECT_EQ(choice->currentIndex() + amount->value() + number->value(), 0);
                EXPECT_TRUE(edited->hasFocus()) << field->metaObject()->className();
            }
        }
    }
}

TEST(Controls, ANumberHasAPointOrACommaInEveryLanguage) {
    const QLocale before;
    for (const QLocale& locale : {QLocale(QLocale::German), QLocale(QLocale::Arabic, QLocale::Egypt)}) {
        QLocale::setDefault(locale);
        for (const char* typed : {"1.5", "1,5"}) {
            // Made after the default locale is set, since a widget takes its locale over when it
            // is created. In German the point groups thousands, so "1.5" needs special care to
            // become 1.5.
            const std::unique_ptr<QDoubleSpinBox> box(doubleSpinBox("", 0, 100, 2));
            box->selectAll();
            QTest::keyClicks(box.get(), typed);
            EXPECT_EQ(box->value(), 1.5) << locale.name().toStdString() << typed;
        }
    }
    QLocale::setDefault(before);
}

TEST(MessageBoxes, ShowTheQuestionOfALongTextAndTheRestOnRequest) {
    const QString names =
        "These texts have been changed or imported here since the file was written, and would be replaced:\n" +
        QString("a name\n").repeated(100);
    // The long list stands in the text, in the informative text, and in both together. Each time
    // the question itself has to stay visible.
    const Prompt prompts[] = {{.text = names + "Delete these?"},
                              {.text = "Delete these?", .informativeText = names + "They are gone for good."},
                              {.text = names + "Delete these?", .informativeText = names + "They are gone for good."}};
    for (const Prompt& prompt : prompts) {
        QString shown;
        QString details;
        QTimer::singleShot(0, [&] {
            auto* box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget());
            shown = box->text() + '\n' + box->informativeText();
            details = box->detailedText();
            box->reject();
        });
        MessageBoxPrompts().ask(prompt);
        EXPECT_TRUE(shown.contains("Delete these?"));
        EXPECT_TRUE(shown.contains("would be replaced:"));
        EXPECT_EQ(shown.contains("gone for good"), !prompt.informativeText.isEmpty());
        // The list alone has 101 line breaks, so this holds only if it has been shortened. The
        // details have to carry it in full.
        EXPECT_LE(shown.count('\n'), 18);
        EXPECT_TRUE(details.contains(names));
    }
}

TEST(MessageBoxes, BelongToTheWindowInWhichTheUserWorks) {
    setWindowRules(*qApp);
    QMainWindow main;
    QDialog editor(&main);
    main.show();
    editor.show();
    editor.activateWindow();
    ASSERT_TRUE(test::waitUntil([&] { return editor.isActiveWindow(); }));
    MessageBoxPrompts prompts(&main);
    // The second round shows that the box closed in the first one is not taken for the window in
    // which the user works.
    for (int question = 0; question < 2; ++question) {
        QTimer::singleShot(0, [&] {
            QWidget* box = QApplication::activeModalWidget();
            EXPECT_EQ(box->parentWidget(), &editor) << question;
            static_cast<QDialog*>(box)->reject();
        });
        static_cast<void>(prompts.confirm({}, "Delete this?"));
    }
}

} // namespace
} // namespace tessarine
