/*
 * Lists the file's folder and compares names without regard to case.
 */
#include "common/files/qt/NameOnDisk.h"

#include <QDir>
#include <QFileInfo>

#include <algorithm>

namespace tessarine {

QString asNamedOnDisk(const QString& path) {
    const QFileInfo file(path);
    const QStringList names = file.dir().entryList(QDir::Files | QDir::Hidden);
    const auto isSame = [&file](const QString& name) {
        return name.compare(file.fileName(), Qt::CaseInsensitive) == 0;
    };
    const auto found = std::ranges::find_if(names, isSame);
    // The exact name goes first: with "Pic.png" and "pic.png" both there, "pic.png" must not turn
    // into the other.
    return names.contains(file.fileName()) || found == names.end() ? path : file.dir().filePath(*found);
}

} // namespace tessarine
