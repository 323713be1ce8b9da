/*
 * Builds one JSON document from two lists: the levels are fixed at construction, and addPack
 * appends one download entry per call. The document is put together anew whenever text() or
 * stored() is called, so both show just the packs added so far. The log gets compact text, while
 * the stored form is indented, compressed and then scrambled.
 */
#include "export/pipeline/packs/DownloadableConfig.h"

#include "common/formats/ConfigScrambling.h"

#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>

namespace tessarine::exporting {

DownloadableConfig::DownloadableConfig(const QList<level::LevelEntry>& levels) {
    for (const level::LevelEntry& level : levels)
        m_levels.append(QJsonObject{{"file", QFileInfo(level.file).fileName()}, {"pack", level.pack}});
}

void DownloadableConfig::addPack(const Pack& pack) {
    m_packs.append(QJsonObject{{"p", pack.number},
                               {"url", pack.url},
                               {"fsize", QString::number(pack.archiveSize)},
                               {"md5", pack.md5},
                               {"fName", pack.datName},
                               {"datsize", QString::number(pack.datSize)}});
}

QJsonDocument DownloadableConfig::document() const {
    const QJsonObject levels{{"name", "GHiddenList"}, {"levels", m_levels}};
    const QJsonObject packs{
        {"name", "GRes"}, {"priority", 0}, {"downloadables", QJsonArray{QJsonObject{{"pack", m_packs}}}}};
    const QJsonObject result{{"version", "0"}, {"configs", QJsonArray{levels, packs}}};
    return QJsonDocument(QJsonObject{{"result", result}});
}

QString DownloadableConfig::levelsText() const {
    // Cuts the brackets off the compact array, so two levels read as {...},{...} and an empty list
    // gives an empty text.
    return QString::fromUtf8(QJsonDocument(m_levels).toJson(QJsonDocument::Compact).mid(1).chopped(1));
}

QString DownloadableConfig::text() const {
    return QString::fromUtf8(document().toJson(QJsonDocument::Compact));
}

QByteArray DownloadableConfig::stored() const {
    constexpr int kLengthPrefixSize = 4;
    // qCompress puts a four-byte length of the input before the zlib stream. Cutting it off leaves
    // a plain stream, and the scrambling works on the length after the cut.
    const QByteArray stream = qCompress(document().toJson(QJsonDocument::Indented)).mid(kLengthPrefixSize);
    return QByteArray::fromStdString(scrambledByLength(stream.toStdString()));
}

} // namespace tessarine::exporting
