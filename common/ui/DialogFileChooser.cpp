#include "common/ui/DialogFileChooser.h"

#include "common/environment/Questions.h"
#include "common/environment/Translation.h"
#include "common/files/Entries.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/NameOnDisk.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/Windows.h"

#include <QDir>
#include <QFileDialog>
#include <QFileInfo>
#include <QMessageBox>
#include <QRegularExpression>

namespace tessarine {

namespace {

/// Of a folder that does not exist, the dialog would take the name for that of the file to open.
QString whatExistsOf(const QString& start) {
    QString path = start;
    while (!QFileInfo::exists(path) && path != QFileInfo(path).path())
        path = QFileInfo(path).path();
    return path;
}

/// What a save that was cut short has taken away would not be listed, and would be replaced without a question. Other
/// programs may use that ending for files of other kinds.
void putFilesBack(const QString& folder, const QString& filter) {
    static const QRegularExpression pattern(R"(\*[^\s)]*)");
    const QString ending = kReplacedEnding;
    for (auto kinds = pattern.globalMatch(filter); kinds.hasNext();) {
        for (const QString& name : QDir(folder).entryList({kinds.next().captured() + ending}, QDir::Files))
            static_cast<void>(isStored(folder + '/' + name.chopped(ending.size())));
    }
}

/// The folder in which a dialog starts.
QString folderOf(const QString& start) {
    return QFileInfo(start).isDir() ? start : QFileInfo(start).path();
}

void keepFilesPutBack(QFileDialog& dialog, const QString& start, const QString& filter) {
    putFilesBack(folderOf(start), filter);
    QObject::connect(&dialog, &QFileDialog::directoryEntered,
                     [filter](const QString& folder) { putFilesBack(folder, filter); });
}

QStringList choose(QFileDialog::FileMode mode, const QString& caption, const QString& start, const QString& filter) {
    QFileDialog dialog(windowInUse(nullptr), localised(caption), whatExistsOf(start), filter);
    dialog.setFileMode(mode);
    keepFilesPutBack(dialog, start, filter);
    return dialog.exec() == QDialog::Accepted ? dialog.selectedFiles() : QStringList();
}

bool mayReplace(const QString& path, QFileDialog& dialog) {
    const QString text =
        QObject::tr("%1 is there already. On Windows both names would mean one file.\nDo you want to replace it?");
    return QMessageBox::question(&dialog, dialog.windowTitle(), text.arg(QFileInfo(path).fileName()),
                                 QMessageBox::Yes | QMessageBox::No, QMessageBox::No) == QMessageBox::Yes;
}

/// A colleague's system has to know the file too. A name that is there already may stay.
bool checkName(const QString& path, QFileDialog& dialog) {
    const bool fits = QFileInfo::exists(path) || isPortableName(QFileInfo(path).fileName());
    if (!fits)
        QMessageBox::warning(&dialog, dialog.windowTitle(), localised(kNameRule));
    return fits;
}

} // namespace

QString DialogFileChooser::openFile(const QString& caption, const QString& start, const QString& filter) {
    return choose(QFileDialog::ExistingFile, caption, start, filter).value(0);
}

QStringList DialogFileChooser::openFiles(const QString& caption, const QString& start, const QString& filter) {
    return choose(QFileDialog::ExistingFiles, caption, start, filter);
}

QString DialogFileChooser::saveFile(const QString& caption, const QString& start, const QString& filter) {
    static const QRegularExpression firstSuffix(R"(\*\.(\w+))");
    QFileDialog dialog(windowInUse(nullptr), localised(caption), start, filter);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setDefaultSuffix(firstSuffix.match(filter).captured(1));
    keepFilesPutBack(dialog, start, filter);
    while (dialog.exec() == QDialog::Accepted) {
        const QString path = dialog.selectedFiles().value(0);
        if (!checkName(path, dialog))
            continue;
        const QString present = asNamedOnDisk(path);
        // The dialog has asked by itself about a file with the very name.
        if (present == path || QFileInfo::exists(path) || mayReplace(present, dialog))
            return present;
    }
    return {};
}

QString DialogFileChooser::folder(const QString& caption, const QString& start) {
    return QFileDialog::getExistingDirectory(windowInUse(nullptr), localised(caption), start,
                                             QFileDialog::ShowDirsOnly | QFileDialog::DontResolveSymlinks);
}

} // namespace tessarine
