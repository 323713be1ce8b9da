#pragma once

#include "project/storage/project/LevelConfigs.h"

#include <QJsonArray>

namespace tessarine::exporting {

/// "dynamic_conf.sj", which tells a game the pack of each level and where to download each pack.
class DownloadableConfig {
public:
    explicit DownloadableConfig(const QList<level::LevelEntry>& levels);

    /// `url` is that of the archive, which holds the one file `datName` with this digest.
    struct Pack {
        int number;
        QString url;
        qint64 archiveSize;
        QString md5;
        QString datName;
        qint64 datSize;
    };
    void addPack(const Pack& pack);

    /// For the log, each on one line.
    [[nodiscard]] QString levelsText() const;
    [[nodiscard]] QString text() const;
    /// The file: a zlib stream of the JSON text, scrambled with the digits of its own length.
    [[nodiscard]] QByteArray stored() const;

private:
    [[nodiscard]] QJsonDocument document() const;

    QJsonArray m_levels;
    QJsonArray m_packs;
};

} // namespace tessarine::exporting
