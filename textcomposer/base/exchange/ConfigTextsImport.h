#pragma once

#include "textcomposer/base/TTextsFile.h"

#include <QJsonObject>

namespace tessarine::texts {

/// Turns the "{txt:N}" placeholders of level configurations into records, and writes their ids into the files. These
/// come last, when the base with the records is safe: a file without its placeholders cannot be imported again.
class ConfigTextsImport {
public:
    ConfigTextsImport(TTextsFile& base, Prompts& prompts) : m_base(base), m_prompts(prompts) {}

    /// Imports the level list and the file of the same name in each of its levels. False when it cannot be read.
    bool importLevelList(const QString& path);
    void writeConfigs();

private:
    using TextTable = QHash<int, QJsonObject>;

    void importConfigTexts(const QString& configPath, TTextDirectory& folder);
    [[nodiscard]] TextTable readTextTable(const QString& indexPath);
    QByteArray replacePlaceholders(const QByteArray& config, const TextTable& table, TTextDirectory& folder,
                                   std::vector<int>& newIds);
    int findOrCreateConfigText(const QJsonObject& text, TTextDirectory& folder);

    TTextsFile& m_base;
    Prompts& m_prompts;
    QString m_namespace;
    /// The new texts of the configurations, by path.
    QMap<QString, QByteArray> m_configs;
    /// The records of `m_namespace` by their source id.
    QHash<int, TTextRecord*> m_records;
};

} // namespace tessarine::texts
