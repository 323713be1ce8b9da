/*
 * Tells whether the files of a folder came through an interrupted write. A test takes `contentOf`
 * before the work and hands it to `damagedFiles` afterwards, which reads the folder anew. A file
 * passes when its bytes are unchanged or when it can be read as its kind, so a finished newer
 * version is no damage.
 */
#include "tests/journeys/losses/WholeFiles.h"

#include "common/formats/Scrambling.h"
#include "common/formats/xml/XmlText.h"
#include "tests/journeys/losses/JigsawWork.h"
#include "tests/support/texts/TextsSamples.h"

#include <QDirIterator>
#include <QImage>
#include <QJsonDocument>
#include <QRegularExpression>

namespace tessarine::test {

namespace {

QStringList filesIn(const QString& folder) {
    QStringList names;
    for (QDirIterator it(folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); it.hasNext();)
        names << QDir(folder).relativeFilePath(it.next());
    return names;
}

const QRegularExpression kLeftover(R"(\.saving-|-journal$)");
// `a.lock` and `a.user.xml` match, but `a.locked` does not. Names are paths below the folder, so
// `locked` counts at its top and not deeper down.
const QRegularExpression kMarker(R"(\.(lock|user)($|\.)|^locked$)");
constexpr char kIdFile[] = "projectID";

bool isWhole(const QString& path, const QByteArray& bytes) {
    // A backup is judged like its original: `a.json.bak` has to be JSON.
    const QString suffix = QFileInfo(QString(path).remove(".bak")).suffix();
    if (path.endsWith(kIdFile))
        return bytes.size() == sizeof(qint32);
    // SQLite takes an empty file for a sound database, so emptiness is ruled out first.
    if (suffix == "db")
        return !bytes.isEmpty() && rowsOf(path, "PRAGMA integrity_check") == QStringList{"ok"};
    if (suffix == "json")
        return !QJsonDocument::fromJson(bytes).isNull();
    if (suffix == "png")
        return !QImage::fromData(bytes).isNull();
    if (suffix == "puz")
        return jigsawIn(bytes).has_value();
    // Any other name has to hold XML once unscrambled, so a new kind of file needs a branch above.
    return parseXml(QByteArray::fromStdString(unscrambled(bytes.toStdString()))) != nullptr;
}

} // namespace

FolderContent contentOf(const QString& folder) {
    FolderContent content;
    for (const QString& name : filesIn(folder)) {
        if (!name.contains(kLeftover) && !name.contains(kMarker))
            content[name] = readFile(folder + '/' + name).valueOr({});
    }
    return content;
}

QStringList damagedFiles(const QString& folder, const FolderContent& before) {
    const FolderContent after = contentOf(folder);
    QStringList damaged;
    for (const QString& name : before.keys()) {
        // The last user to leave a project takes the id file along.
        if (!after.contains(name) && name != kIdFile)
            damaged << name;
    }
    for (const QString& name : after.keys()) {
        // Without `contains`, a new file without bytes would equal the empty default of
        // `before[name]` and pass as old.
        const bool isOld = before.contains(name) && before[name] == after[name];
        if (!isOld && !isWhole(folder + '/' + name, after[name]))
            damaged << name;
    }
    return damaged;
}

QStringList leftoversIn(const QString& folder) {
    return filesIn(folder).filter(kLeftover);
}

} // namespace tessarine::test
