/*
 * Gives a build its texts in one of two ways, chosen by textsExportType. Below 2, the project's
 * XML and SQLite files are copied whole into the target folder. From 2 on, readSelectedTexts
 * builds a reduced XML tree, which is written to a subfolder and then turned into JSON files by
 * TTextsJson. A failure there ends the work and leaves the files written before it in place.
 */
#include "export/pipeline/texts/BuildTexts.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/environment/XmlDocuments.h"
#include "common/files/qt/QtFiles.h"
#include "export/pipeline/layouts/ProjectFiles.h"
#include "export/pipeline/run/Steps.h"
#include "export/pipeline/texts/TTextsJson.h"
#include "project/model/Messages.h"

namespace tessarine::exporting {

namespace {

constexpr int kFirstJsonType = 2;

QString textsFile(const QString& folder, const QString& suffix) {
    return folder + '/' + kTextBaseName + '.' + suffix;
}

bool copyTextsFile(ExportContext& context, const QString& suffix, const QString& targetFolder, ReportLevel ifMissing) {
    const QString source = context.resources.textLocation.filePath(suffix);
    const QString target = textsFile(targetFolder, suffix);
    const Status copied = copyFile(source, target, IfExists::Replace, Durability::Derived);
    if (copied)
        return true;
    writeLog(kFailureLogLevel, QString("ProjectDataManager can't copy file %1 to %2").arg(source, target));
    // A file that exists but cannot be copied is critical whatever the caller says; the caller's
    // level counts only when the source is missing.
    return context.reporter.report(QFileInfo::exists(source) ? ReportLevel::Critical : ifMissing,
                                   level::message(level::Message::TextFileNotCopied).arg(source, target) + '\n' +
                                       reasonOf(copied));
}

void copyAttributes(const XmlElement& source, XmlElement& target) {
    for (const auto& [name, value] : source.attributes())
        target.setAttribute(name, value);
}

} // namespace

QString textsFolderName(const ExportSettings& settings) {
    return settings.textsExportType < kFirstJsonType ? "" : "texts";
}

bool copyTexts(ExportContext& context, const QString& targetFolder) {
    if (context.settings.textsExportType < kFirstJsonType)
        return copyTextsFile(context, "xml", targetFolder, ReportLevel::Critical) &&
               copyTextsDatabase(context, targetFolder);

    const std::unique_ptr<XmlElement> texts = readSelectedTexts(context, SystemTexts::Included);
    const QString folder = targetFolder + '/' + textsFolderName(context.settings);
    if (!texts || !writeBuildFile(context, textsFile(folder, "xml"), toXml(*texts)))
        return false;
    // Without selected texts only the XML is written, even when it holds system texts.
    if (context.state.selection.texts.isEmpty())
        return true;
    const QMap<QString, QByteArray> files = TTextsJson(*texts).files(kTextBaseName);
    for (auto file = files.cbegin(); file != files.cend(); ++file) {
        // The name may contain a language code taken from the document, so it has to be a plain
        // file name before it is joined to the folder.
        if (!isPlainName(file.key()))
            return context.reporter.fail(level::message(level::Message::TextFileNotCreated).arg(file.key()));
        if (!writeBuildFile(context, folder + '/' + file.key(), *file))
            return false;
    }
    return true;
}

bool copyTextsDatabase(ExportContext& context, const QString& targetFolder) {
    const QFileInfo source(context.resources.textLocation.filePath("db"));
    // The check is for a database that is there; a missing one is left to the report of the copy.
    if (source.exists())
        warnOfUnusable(context.reporter, source.path(), {source.fileName()});
    return copyTextsFile(context, "db", targetFolder, ReportLevel::Trifle);
}

std::unique_ptr<XmlElement> readSelectedTexts(ExportContext& context, SystemTexts systemTexts) {
    const auto source = openXmlDocument(context.resources.textBaseFile(), context.reporter.host().prompts());
    if (!source)
        return nullptr;
    auto selected = std::make_unique<XmlElement>(source->name());
    copyAttributes(*source, *selected);
    // Both lists are cloned whole, whatever is selected; one that is absent is left out.
    for (const char* tag : {"ds", "ls"}) {
        if (const XmlElement* list = source->child(tag))
            selected->append(list->clone());
    }
    // A document without records gets an empty list here, so the result has a "ts" element in
    // either case.
    const XmlElement& allRecords = source->ensureChild("ts");
    XmlElement& records = selected->append("ts");
    copyAttributes(allRecords, records);
    for (const XmlElement* record : allRecords.children("t")) {
        // The presence of "systid" is enough here, even with an empty value, while TTextsJson
        // writes a system ID only for a value that is not empty.
        if (context.state.selection.texts.contains(record->intAttribute("iid")) ||
            (systemTexts == SystemTexts::Included && record->hasAttribute("systid")))
            records.append(record->clone());
    }
    return selected;
}

} // namespace tessarine::exporting
