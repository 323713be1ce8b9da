/*
 * Loads XML files into element trees, and words the warnings for those that cannot be read or
 * parsed. `openXmlDocument` picks the file by build suffix, reads it and passes the text to
 * `parseXmlOrWarn`. Both return null on failure.
 */
#include "common/environment/XmlDocuments.h"

#include "common/files/LinkGuard.h"
#include "common/files/qt/QtFiles.h"

#include <QFileInfo>

namespace tessarine {

QString preferSuffixedFile(const QString& path, const QString& buildSuffix) {
    const int dot = path.lastIndexOf('.');
    // A dot before the last "/" belongs to a folder, as in "a.b/file". Without any dot both
    // searches may give -1, which also ends here.
    if (buildSuffix.isEmpty() || dot <= path.lastIndexOf('/'))
        return path;
    // "Platform.sets" with "_beta" becomes "Platform_beta.sets".
    const QString suffixed = QString(path).insert(dot, buildSuffix);
    return isStored(suffixed) ? suffixed : path;
}

bool checkFileExists(const QString& path, Prompts& prompts) {
    if (isStored(path))
        return true;
    prompts.warn(QObject::tr("Error"), QObject::tr("File not found!") + '\n' + path);
    return false;
}

std::unique_ptr<XmlElement> openXmlDocument(const QString& path, Prompts& prompts, IfMissing ifMissing,
                                            const QString& buildSuffix) {
    const QString preferred = preferSuffixedFile(path, buildSuffix);
    Result<QByteArray> text = readFile(preferred);
    // The suffixed file can exist and still not be readable; then the plain one gets its chance.
    if (!text && preferred != path)
        text = readFile(path);
    if (!text) {
        // `ifMissing` governs only this warning: text that was read but is not valid XML is
        // reported regardless.
        if (ifMissing == IfMissing::Warn)
            warnFileNotOpen(path, prompts);
        return nullptr;
    }
    return parseXmlOrWarn(path, *text, prompts);
}

std::unique_ptr<XmlElement> parseXmlOrWarn(const QString& path, const QByteArray& text, Prompts& prompts) {
    XmlError error;
    std::unique_ptr<XmlElement> root = parseXml(text, &error);
    if (!root)
        warnInvalidXml(path, error, prompts);
    return root;
}

void warnFileNotOpen(const QString& path, Prompts& prompts) {
    const QString text = QObject::tr("File %1 not open!").arg(QFileInfo(path).fileName());
    // Asked for its error alone: when the path itself is refused, the reason is added to the
    // message.
    const Result<std::filesystem::path> real = pathToOpen("read", toPath(path));
    prompts.warn(QObject::tr("Error"), real ? text : text + '\n' + reasonOf(real));
}

void warnInvalidXml(const QString& path, const XmlError& error, Prompts& prompts) {
    const QString opening =
        QObject::tr("XML file %1 is invalid! XML parser returned error:").arg(QFileInfo(path).fileName());
    // One `arg` call fills all places at once, so a "%2" within the file name or the parser's
    // message stays as it is.
    prompts.warn(QObject::tr("Error"),
                 QString("%1\n%2\nLine: %3, Column: %4")
                     .arg(opening, error.message, QString::number(error.line), QString::number(error.column)));
}

} // namespace tessarine
