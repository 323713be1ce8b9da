/*
 * Asks for file names with Qt's file dialogs and answers with an empty string when the user
 * cancels.
 */
#include "textcomposer/app/dialogs/DialogFileChooser.h"

#include <QApplication>
#include <QFileDialog>

namespace tessarine::texts {

QString DialogFileChooser::fileToOpen(const QString& title, const QString& filter) {
    return QFileDialog::getOpenFileName(QApplication::activeWindow(), title, {}, filter);
}

QString DialogFileChooser::fileToSave(const QString& title, const QString& filter) {
    QFileDialog dialog(QApplication::activeWindow(), title, {}, filter);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    // The last pattern counts: "Texts (*.csv *.xml)" gives "xml" once the bracket is removed.
    dialog.setDefaultSuffix(filter.section("*.", -1).remove(')'));
    return dialog.exec() == QDialog::Accepted ? dialog.selectedFiles().value(0) : QString();
}

} // namespace tessarine::texts
