/*
 * Lists the sheets found in a folder, and turns the addresses in a chosen one into full paths
 * before the application gets it.
 */
#include "common/ui/StyleSheets.h"

#include "common/environment/Folders.h"
#include "common/files/qt/QtFiles.h"

#include <QApplication>
#include <QDir>
#include <QRegularExpression>

namespace tessarine {

namespace {

constexpr char kBuiltInSheet[] = R"( QPushButton[styleSheet="button_active"] {background-color: #080080; )"
                                 R"(color: white; border: 2px solid #080000;} )";

QString sheetFolder() {
    return systemDir() + "qss/";
}

QString readSheet(const QString& name) {
    const std::optional<QString> path = containedPath(sheetFolder(), name + ".qss");
    const QByteArray bytes = path ? readFile(*path).valueOr({}) : QByteArray();
    QString sheet = QString::fromUtf8(bytes.constData());

    // Resources, absolute and quoted addresses are left alone: url(a.png) gets the program's
    // folder, url(:/a.png) stays. System addresses come second, as a full path such as C:/x put in
    // first would match this pattern too.
    static const QRegularExpression relativeAddress(R"(url\((?!system/|[:/"']))");
    sheet = sheet.split(relativeAddress).join("url(" + programFolder() + '/');
    return sheet.replace("url(system/", "url(" + systemDir() + '/');
}

} // namespace

QStringList styleSheetNames() {
    QStringList names{kNoStyleSheet};
    for (const QFileInfo& file : QDir(sheetFolder()).entryInfoList({"*.qss"}))
        names << file.completeBaseName();
    return names;
}

void applyStyleSheet(const QString& name) {
    qApp->setStyleSheet(name == kNoStyleSheet ? kBuiltInSheet : readSheet(name));
}

} // namespace tessarine
