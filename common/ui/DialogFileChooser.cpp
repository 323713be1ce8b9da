#include "common/ui/DialogFileChooser.h"

#include <QApplication>
#include <QFileDialog>

namespace tessarine {

QString DialogFileChooser::openFile(const QString& caption, const QString& start, const QString& filter) {
    return QFileDialog::getOpenFileName(QApplication::activeWindow(), caption, start, filter);
}

QStringList DialogFileChooser::openFiles(const QString& caption, const QString& start, const QString& filter) {
    return QFileDialog::getOpenFileNames(QApplication::activeWindow(), caption, start, filter);
}

QString DialogFileChooser::saveFile(const QString& caption, const QString& start, const QString& filter) {
    return QFileDialog::getSaveFileName(QApplication::activeWindow(), caption, start, filter);
}

QString DialogFileChooser::folder(const QString& caption, const QString& start) {
    return QFileDialog::getExistingDirectory(QApplication::activeWindow(), caption, start,
                                             QFileDialog::ShowDirsOnly | QFileDialog::DontResolveSymlinks);
}

} // namespace tessarine
