#pragma once

#include "project/storage/resources/ResourceInfo.h"

#include <QStringList>

namespace tessarine::level {

/// The record with that id, or null. It lives until its map changes.
template <typename Record>
[[nodiscard]] const Record* findRecord(const QMap<int, Record>& records, int id) {
    const auto found = records.constFind(id);
    return found != records.cend() ? &*found : nullptr;
}

/// The records of one resource base by id. A cheap value: the project holds one, and an export works on copies.
struct ResourceBase {
    /// The highest id handed out.
    int maxIntId = 0;
    /// Nothing has changed since AssetComposer exported its atlases.
    bool validExport = false;
    QMap<int, PackInfo> packs;
    QList<ContainerInfo> containers;
    QMap<int, ImageResourceInfo> images;
    QMap<int, AnimationResourceInfo> animations;
    QMap<int, SoundResourceInfo> sounds;
    QMap<int, VideoResourceInfo> videos;
    QMap<int, ConfigResourceInfo> configs;
    QMap<int, MagicPaticlesResourceInfo> particles;
    QMap<int, FontResourceInfo> fonts;
    QMap<int, ModelResourceInfo> models;

    /// Adds the records below the root element of a base's file. The first record of an id stays.
    /// Gives one message for each id that was there already.
    [[nodiscard]] QStringList read(const XmlElement& root, const QString& platformTag = {});

    /// What font properties offer: "None=-1", then "<name>=<font id>" for each font.
    [[nodiscard]] QStringList getFontsList() const;
    /// From font id to resource id.
    [[nodiscard]] QMap<int, int> getFontIdMap() const;

    /// Gives the target the same pivot within the untrimmed picture as the source has.
    void alignImagePivot(int sourceImageId, int targetImageId);
    /// Replaces the packs; of an id that stands twice the first link counts.
    void setDownloadables(const QStringList& packIds, const QStringList& links);
};

} // namespace tessarine::level
