#include "common/formats/xml/BaseLocation.h"

#include "common/files/OtherComputers.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"

#include <QDir>

namespace tessarine {

Result<BaseLocation> readBaseLocation(const XmlElement& entry, const QString& projectFolder) {
    const QString path = QDir::cleanPath(entry.attribute("path").replace('\\', '/'));
    const QString folder = QDir::cleanPath(QDir(projectFolder).absoluteFilePath(path));
    if (const Status allowed = checkComputer(toPath(projectFolder), toPath(folder)); !allowed)
        return allowed.failure();
    // Without a name of its own, the base is called like its folder. The name leads nowhere else.
    return BaseLocation{folder, entry.attribute("base_name", path).replace('\\', '/').section('/', -1)};
}

Result<BaseLocation> findBase(const QString& projectFile, Base base) {
    const auto root = readXmlFile(projectFile);
    if (!root)
        return root.failure();
    const bool isTexts = base == Base::Texts;
    const XmlElement* settings = (*root)->child("settings");
    const XmlElement* entry = settings ? settings->child(isTexts ? "string_resource" : "resource") : nullptr;
    if (!entry)
        return failure(
            QObject::tr(isTexts ? "%1 names no texts base." : "%1 names no resource base.").arg(projectFile));
    return readBaseLocation(*entry, QFileInfo(projectFile).absolutePath());
}

} // namespace tessarine
