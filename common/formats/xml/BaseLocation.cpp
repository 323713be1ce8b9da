/*
 * Works out in which folder a project's base lies and what its file is called, from an entry of
 * the project file. Finding a base reads the whole project file, picks the entry under its
 * settings and hands it on to the part that resolves the path against the project's folder.
 */
#include "common/formats/xml/BaseLocation.h"

#include "common/files/OtherComputers.h"
#include "common/files/qt/Places.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"

#include <QDir>

namespace tessarine {

namespace {

constexpr char kTextsTag[] = "string_resource";

} // namespace

Result<BaseLocation> readBaseLocation(const XmlElement& entry, const QString& projectFolder) {
    // A path of "data\main\" becomes "data/main", which gives the name "main" and, for a texts
    // entry, the file "main.xml".
    const QString path = QDir::cleanPath(entry.attribute("path").replace('\\', '/'));
    // Without a name of its own, the base is called like its folder. The name leads nowhere else.
    const QString name = entry.attribute("base_name", path).replace('\\', '/').section('/', -1);
    const QString file = name + (entry.name() == kTextsTag ? ".xml" : ".vova");
    // Resolved together with the file's name, which is then cut off again.
    const QString folder = QFileInfo(fileAt(projectFolder, QDir(path).filePath(file))).path();
    if (const Status allowed = checkComputer(toPath(projectFolder), toPath(folder)); !allowed)
        return allowed.failure();
    return BaseLocation{folder, name};
}

Result<BaseLocation> findBase(const QString& projectFile, Base base) {
    const auto root = readXmlFile(projectFile);
    if (!root)
        return root.failure();
    const bool isTexts = base == Base::Texts;
    const XmlElement* settings = (*root)->child("settings");
    const XmlElement* entry = settings ? settings->child(isTexts ? kTextsTag : "resource") : nullptr;
    if (!entry)
        return failure(
            QObject::tr(isTexts ? "%1 names no texts base." : "%1 names no resource base.").arg(projectFile));
    return readBaseLocation(*entry, QFileInfo(projectFile).absolutePath());
}

} // namespace tessarine
