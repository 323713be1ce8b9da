/*
 * Brings the texts that JSON configurations refer to by placeholders into the base, and puts the
 * ids of their records in place of the placeholders. `importLevelList` indexes the records of
 * earlier imports, then treats the list file itself and the file of the same name in each level
 * folder. The changed configurations wait in `m_configs` until `writeConfigs` stores them, so the
 * import alone writes none of them.
 */
#include "textcomposer/base/exchange/ConfigTextsImport.h"

#include "common/files/qt/QtFiles.h"
#include "textcomposer/base/Errors.h"
#include "textcomposer/base/exchange/RecordCopy.h"

#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QRegularExpression>

namespace tessarine::texts {

namespace {

// The voice has no key here, so an import leaves it alone.
constexpr std::pair<const char*, TextField> kFieldKeys[] = {
    {"w", Word}, {"s1", Sentence1}, {"s2", Sentence2}, {"s3", Sentence3}};

/// Nothing when the configuration is no JSON object.
std::optional<QByteArray> withTextsListed(const QByteArray& config, const std::vector<int>& ids) {
    const QJsonDocument document = QJsonDocument::fromJson(config);
    if (!document.isObject())
        return std::nullopt;
    QJsonObject root = document.object();
    // A missing object or array reads as an empty one and is thereby created.
    QJsonObject resources = root.value("resources").toObject();
    QJsonArray texts = resources.value("texts").toArray();
    for (const int id : ids)
        texts << id;
    // Qt hands out JSON values as copies, so each changed level has to be stored back into the one
    // around it.
    resources["texts"] = texts;
    root["resources"] = resources;
    return QJsonDocument(root).toJson();
}

} // namespace

bool ConfigTextsImport::importLevelList(const QString& path) {
    const QFileInfo file(path);
    // A missing file ends the import without a warning.
    const std::optional<QByteArray> bytes = file.exists() ? readOrWarn(path, m_prompts) : std::nullopt;
    if (!bytes)
        return false;
    const QJsonObject list = QJsonDocument::fromJson(*bytes).object();
    // Set before the records are gathered, because source ids are compared only within one
    // namespace.
    m_namespace = list["name"].toString();
    m_records.clear();
    for (TRecord* record : m_base.records()) {
        auto* text = dynamic_cast<TTextRecord*>(record);
        // Finding these records again lets a repeated import update them instead of adding new
        // ones. If several share a source id, the first one met is kept.
        if (text && text->sourceId >= 0 && text->sourceNamespace == m_namespace)
            m_records.insert(text->sourceId, m_records.value(text->sourceId, text));
    }

    TTextDirectory& folder = findOrCreateFolder(m_base, m_base.rootFolder(), "cfg_texts");
    importConfigTexts(path, folder);
    for (const QJsonValue& level : list["levels"].toArray()) {
        // For a list /game/levels.json, the level folder "forest" leads to
        // /game/forest/levels.json. A path that leaves the folder of the list is reported and
        // skipped, and the other levels go on.
        const QString dir = level["dir"].toString();
        if (const std::optional<QString> config =
                containedPath(file.absolutePath(), "./" + dir + '/' + file.fileName()))
            importConfigTexts(*config, folder);
        else
            warnError(m_prompts, QObject::tr("The level folder %1 lies outside the folder of %2").arg(dir, path));
    }
    return true;
}

void ConfigTextsImport::importConfigTexts(const QString& configPath, TTextDirectory& folder) {
    const Result<QByteArray> config = readFile(configPath);
    // A configuration that cannot be read, or that has no texts beside it, is passed over silently
    // and never reaches `m_configs`, so its file stays untouched.
    if (!config)
        return;
    const TextTable table = readTextTable(QFileInfo(configPath).path() + "/resources/resources.json");
    if (table.isEmpty())
        return;

    std::vector<int> newIds;
    QByteArray output = replacePlaceholders(*config, table, folder, newIds);
    // Listing the ids parses the output as JSON, so it has to follow the replacement. If that
    // fails, the replaced text is still kept.
    if (!newIds.empty()) {
        if (const std::optional<QByteArray> listed = withTextsListed(output, newIds))
            output = *listed;
        else
            warnError(m_prompts,
                      QObject::tr("%1 is no JSON object, so its texts are not listed in it.").arg(configPath));
    }
    m_configs[configPath] = output;
}

void ConfigTextsImport::writeConfigs() {
    for (auto config = m_configs.cbegin(); config != m_configs.cend(); ++config) {
        // A failure is reported, and the remaining files are still written.
        if (const Status written = writeFile(config.key(), config.value()); !written)
            warnError(m_prompts, reasonOf(written));
    }
}

ConfigTextsImport::TextTable ConfigTextsImport::readTextTable(const QString& indexPath) {
    TextTable table;
    // An unreadable index or one without "texts" gives an empty table. Of entries that share an
    // id, the first counts.
    for (const QJsonValue& text : QJsonDocument::fromJson(readFile(indexPath).valueOr({}))["texts"].toArray()) {
        const int id = text["id"].toInt();
        if (table.contains(id))
            warnError(m_prompts, QObject::tr("There are more then one text id : %1\nin resource file %2")
                                     .arg(QString::number(id), indexPath));
        else
            table[id] = text.toObject();
    }
    return table;
}

QByteArray ConfigTextsImport::replacePlaceholders(const QByteArray& config, const TextTable& table,
                                                  TTextDirectory& folder, std::vector<int>& newIds) {
    // A placeholder goes with its quotes, since the id is a number.
    static const QRegularExpression placeholder(R"re(("?)\{txt:([^}\n]*)\}\1)re");
    const TTreeModel::Batch batch(m_base.model());
    // Latin 1 keeps every byte as it is, whatever the encoding.
    const QString text = QString::fromLatin1(config);
    QString output;
    int copied = 0;
    // Copies the stretch before each match, then the new id, and lets `copied` mark where the
    // untouched text resumes. If source text 7 has record 42, "{txt:7}" with its quotes becomes
    // the bare number 42, while inside a longer string only the braces and their content are
    // replaced.
    for (auto matches = placeholder.globalMatch(text); matches.hasNext();) {
        const QRegularExpressionMatch match = matches.next();
        const auto source = table.constFind(match.capturedRef(2).toInt());
        // `copied` stays put, so an unknown placeholder is carried over unchanged with the next
        // stretch.
        if (source == table.cend())
            continue;
        newIds.push_back(findOrCreateConfigText(*source, folder));
        output += text.midRef(copied, match.capturedStart() - copied) + QString::number(newIds.back());
        copied = match.capturedEnd();
    }
    return (output + text.midRef(copied)).toLatin1() + '\n';
}

int ConfigTextsImport::findOrCreateConfigText(const QJsonObject& text, TTextDirectory& folder) {
    const int sourceId = text["id"].toInt();
    // A reference into the map: a missing key yields null, and the record made below is stored
    // through it, so the next placeholder with this id finds the same record.
    TTextRecord*& record = m_records[sourceId];
    if (!record) {
        record = &m_base.addTextRecord(QString::number(sourceId), folder);
        record->sourceId = sourceId;
        record->sourceNamespace = m_namespace;
    }
    const QString date = m_base.now();
    for (const QJsonValue& texts : text["lang"].toArray()) {
        const std::optional<int> language = languageOf(texts["name"].toString());
        for (const auto& [key, field] : kFieldKeys) {
            // Only keys that are present overwrite a field; a missing one keeps what the base has.
            // Languages unknown to the vocabulary are ignored.
            if (language && !texts[key].isUndefined())
                record->setText(*language, field, texts[key].toString(), date);
        }
    }
    // The id within the base, not the source id, is what goes into the configuration.
    return record->id;
}

} // namespace tessarine::texts
