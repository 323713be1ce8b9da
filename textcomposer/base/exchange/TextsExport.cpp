/*
 * Writes the texts of chosen languages either as a texts file or as a tab-separated table. Both
 * ways turn the language codes into a set that filters the texts, then hand their writing step to
 * one shared function, which checks the target before running it and reports failure. The table is
 * built whole in memory first.
 */
#include "textcomposer/base/exchange/TextsExport.h"

#include "common/files/qt/QtFiles.h"
#include "textcomposer/base/Errors.h"
#include "textcomposer/base/exchange/CsvFields.h"
#include "textcomposer/base/storage/TextsWriter.h"

#include <QFileInfo>

#include <functional>

namespace tessarine::texts {

namespace {

/// Runs `write` and tells of a failure. An export holds less than the base, so it may not take the place of its file.
bool writeExport(const TTextsFile& base, const QString& path, const std::function<Status()>& write, Prompts& prompts) {
    // Comparing QFileInfo objects instead of strings also catches another spelling of the same
    // path.
    if (QFileInfo::exists(path) && QFileInfo(path) == QFileInfo(base.fileName()))
        warnError(prompts, QObject::tr("%1 is the texts base itself. Please choose another file.").arg(path));
    else if (!write())
        warnError(prompts, QObject::tr("Export file has not been created.\n%1").arg(path));
    else
        return true;
    return false;
}

LanguageSet setOf(const std::vector<int>& languages) {
    LanguageSet set;
    for (const int language : languages)
        set.set(language);
    return set;
}

/// The line of a tab-separated export.
QByteArray lineFor(const TTextRecord& record, int language, const LanguageTexts& texts) {
    QStringList values{QString::number(record.id), record.path(), record.name(), languageCodes()[language], texts.date};
    for (const int field : kWrittenFields)
        values << texts.fields[field].text();
    // Each value is made a field before joining, so the tabs and line end added below stay
    // separators.
    for (QString& value : values)
        value = toCsvField(value);
    return values.join('\t').toUtf8() + '\n';
}

} // namespace

bool exportXml(const TTextsFile& base, const QString& path, const QStringList& codes, Prompts& prompts) {
    const auto write = [&] { return writeTexts(path, base, base.header(), setOf(languagesOf(codes))); };
    // Without codes nothing is written and no warning appears.
    return !codes.isEmpty() && writeExport(base, path, write, prompts);
}

bool exportTxt(const TTextsFile& base, const QString& path, const QStringList& codes, bool emptyLines,
               Prompts& prompts) {
    if (codes.isEmpty())
        return false;
    const std::vector<int> languages = languagesOf(codes);
    const LanguageSet chosen = setOf(languages);
    // Carries the time of the export. An import empties a stored text only when the dates match,
    // so a blank line does not wipe a text written here later.
    const LanguageTexts blank{.date = base.now()};
    // The columns must keep the order in which lineFor adds its values.
    QByteArray table = "id\tpath\tname\tlang\tdate\tword\tsentence1\tsentence2\tsentence3\n";
    for (const TRecord* item : base.recordsInFileOrder()) {
        const auto* record = dynamic_cast<const TTextRecord*>(item);
        if (!record)
            continue;
        for (const auto& [language, texts] : record->languages) {
            if (chosen[language] && (emptyLines || texts.hasWrittenText()))
                table += lineFor(*record, language, texts);
        }
        // Covers only languages the record has no entry for, so none gets two lines. With 1 stored
        // and 1 and 2 chosen, the blank line is for 2.
        for (const int language : languages) {
            if (emptyLines && !record->languages.contains(language))
                table += lineFor(*record, language, blank);
        }
    }
    return writeExport(
        base, path, [&] { return writeFile(path, table); }, prompts);
}

} // namespace tessarine::texts
