/*
 * Drives the real file dialogs with a timer that plays the user: it ticks inside their modal loops
 * and deals with whatever window is open. The tests cover names with forbidden characters,
 * questions before replacing, and files of which only a ".replaced" copy is left.
 */
#include "common/ui/DialogFileChooser.h"
#include "tests/support/qt/QtTesting.h"

#include <QAbstractButton>
#include <QApplication>
#include <QFileDialog>
#include <QLineEdit>
#include <QMessageBox>
#include <QTimer>

namespace tessarine {
namespace {

TEST(DialogFileChooser, AsksBeforeAFileIsReplacedAndForNamesThatWindowsCanHave) {
    const test::QtTemporaryFolder folder;
    folder.write("old?.txt", "");
    // As a save that was cut short leaves it.
    folder.write("gone.txt.replaced", "");
    // The first save uses up two names: "new?.txt" is refused, while "old?.txt" is allowed because
    // it exists already, and brings the first question. "new" gets its ending without a question,
    // and "gone.txt" is asked about although only its ".replaced" copy exists.
    QStringList names{"new?.txt", "old?.txt", "new", "gone.txt"};
    int complaints = 0;
    int questions = 0;
    QTimer user;
    user.callOnTimeout([&] {
        QWidget* shown = QApplication::activeModalWidget();
        if (auto* box = qobject_cast<QMessageBox*>(shown)) {
            complaints += box->text().startsWith("A name cannot");
            // The dialog asks by itself before it replaces a file.
            QAbstractButton* yes = box->button(QMessageBox::Yes);
            questions += yes != nullptr;
            (yes ? yes : box->button(QMessageBox::Ok))->click();
        } else if (auto* dialog = qobject_cast<QFileDialog*>(shown)) {
            dialog->findChild<QLineEdit*>()->setText(names.takeFirst());
            // Accepting can open a question and wait in it, so it runs after this callback, which
            // leaves the timer free to answer.
            QTimer::singleShot(0, dialog, &QDialog::accept);
        }
    });
    user.start(10);
    DialogFileChooser chooser;
    EXPECT_EQ(chooser.saveFile("Save", folder.path(), "Texts (*.txt)"), folder / "old?.txt");
    EXPECT_EQ(complaints, 1);
    EXPECT_EQ(chooser.saveFile("Save", folder.path(), "Texts (*.txt)"), folder / "new.txt");
    EXPECT_EQ(questions, 1);
    EXPECT_EQ(chooser.saveFile("Save", folder.path(), "Texts (*.txt)"), folder / "gone.txt");
    EXPECT_EQ(questions, 2);
}

TEST(DialogFileChooser, OffersWhatASaveThatWasCutShortHasTakenAwayInEveryFolder) {
    const test::QtTemporaryFolder folder;
    folder.write("games/Game.ridova.replaced", "");
    folder.write("games/thesis.doc.replaced", "of another program");
    QTimer user;
    user.callOnTimeout([&] {
        auto* dialog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
        if (!dialog)
            return;
        dialog->setDirectory(folder / "games");
        // Changing the folder from code does not count as the user entering it, so the signal is
        // sent by hand.
        emit dialog->directoryEntered(folder / "games");
        dialog->findChild<QLineEdit*>()->setText("Game.ridova");
        QTimer::singleShot(0, dialog, &QDialog::accept);
        user.stop();
    });
    user.start(10);
    EXPECT_EQ(DialogFileChooser().openFile("Open", folder.path(), "Projects (*.ridova)"), folder / "games/Game.ridova");
    EXPECT_TRUE(folder.exists("games/thesis.doc.replaced"));
}

} // namespace
} // namespace tessarine
