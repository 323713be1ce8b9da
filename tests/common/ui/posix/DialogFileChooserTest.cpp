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

TEST(DialogFileChooser, AsksForAnotherNameWhereWindowsCannotHaveIt) {
    const test::QtTemporaryFolder folder;
    folder.write("old?.txt", "");
    QStringList names{"new?.txt", "old?.txt", "new"};
    int complaints = 0;
    QTimer user;
    user.callOnTimeout([&] {
        QWidget* shown = QApplication::activeModalWidget();
        if (auto* box = qobject_cast<QMessageBox*>(shown)) {
            complaints += box->text().startsWith("A name cannot");
            // The dialog asks by itself before it replaces a file.
            QAbstractButton* yes = box->button(QMessageBox::Yes);
            (yes ? yes : box->button(QMessageBox::Ok))->click();
        } else if (auto* dialog = qobject_cast<QFileDialog*>(shown)) {
            dialog->findChild<QLineEdit*>()->setText(names.takeFirst());
            QTimer::singleShot(0, dialog, &QDialog::accept);
        }
    });
    user.start(10);
    DialogFileChooser chooser;
    EXPECT_EQ(chooser.saveFile("Save", folder.path(), "Texts (*.txt)"), folder / "old?.txt");
    EXPECT_EQ(complaints, 1);
    EXPECT_EQ(chooser.saveFile("Save", folder.path(), "Texts (*.txt)"), folder / "new.txt");
}

} // namespace
} // namespace tessarine
