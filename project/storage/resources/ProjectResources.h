#pragma once

#include "common/environment/Prompts.h"
#include "common/files/qt/Backups.h"
#include "common/files/qt/FileVersion.h"
#include "project/model/ResourceLookup.h"
#include "project/storage/resources/ResourceBase.h"
#include "project/storage/resources/ResourceLocation.h"
#include "project/storage/resources/TextBase.h"

#include <functional>

namespace tessarine::level {

/// A project's resource base and texts base: where they lie and what they hold.
/// A file that cannot be read is reported and leaves what was read before.
class ProjectResources : public ResourceLookup {
public:
    enum class Reload { IfChanged, Always };

    /// With a platform's tag, that platform's settings of images and containers are read in place of the common ones.
    bool loadResourceBase(Prompts& prompts, Reload reload = Reload::IfChanged, const QString& platformTag = {});
    /// A project without a texts base has nothing to load.
    bool loadTextBase(Prompts& prompts);
    /// Makes this file the texts base of the project in that folder.
    bool setTextBaseFile(const QString& path, const QString& projectFolder, Prompts& prompts);

    /// Replaces the packs in the base's file by `base.packs`, unless AssetComposer has the base locked.
    bool saveDownloadables(Prompts& prompts, Backups& backups, const BackupPolicy& policy) const;

    [[nodiscard]] QString resourceBaseFile() const { return resourceLocation.filePath(kResourceBaseSuffix); }
    [[nodiscard]] QString textBaseFile() const { return textLocation.filePath(kTextBaseSuffix); }
    /// The path of a record's `fileName()`; empty for one that would leave the base's folder.
    [[nodiscard]] QString filePath(const QString& fileName) const;

    /// The image with this id, else the animation's first frame, else the model's texture; or null.
    [[nodiscard]] const ImageResourceInfo* shownImage(int id) const;
    /// The file of `shownImage`; empty when there is none.
    [[nodiscard]] QString shownImagePath(int id) const;

    [[nodiscard]] std::optional<ImageGeometry> imageGeometry(int id) const override;
    [[nodiscard]] std::optional<QList<QSize>> textureSizes(int id) const override;
    [[nodiscard]] TextAttachments textAttachments(int textId) const override;

    ResourceLocation resourceLocation;
    ResourceBase base;
    ResourceLocation textLocation;
    TextBase texts;
    /// The code of the language in which texts are shown.
    QString shownLanguage = "en";
    /// Called whenever `base` has been read anew, whoever asked for it.
    std::function<void()> onBaseRead;

private:
    FileVersion m_baseVersion;
    QString m_platformTag;
};

/// Lower-case hexadecimal; empty when the file cannot be read.
[[nodiscard]] QString getFileMd5(const QString& path);

} // namespace tessarine::level
