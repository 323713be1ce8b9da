#pragma once

#include "export/assets/conversion/ConversionChains.h"
#include "export/assets/conversion/Encoders.h"
#include "export/assets/packing/PageImages.h"

#include <QHash>

namespace tessarine::exporting {

/// One picture file of a build, as conversion sees and changes it.
struct ExportTexture {
    /// Relative to the images folder of its pack. Conversion changes its suffix.
    QString name;
    /// Pack 0 lies in the images folder, pack n in the folder whose path has n appended.
    int pack = 0;
    /// -1 for the export's own; a converter that handles the texture puts in the values that it used.
    int quality = -1;
    int optimization = -1;
    /// Its converted files were taken over from an earlier export, so no encoder is started.
    bool reused = false;
    /// The separate alpha file that conversion has made, if any.
    QString alphaName;
};

struct ConversionSettings {
    QString imagesFolder;
    int platformTypeId = 0;
    int quality = 0;
    int optimization = 0;
    bool convertToPvr = false;
    /// -1 for the usual.
    int jpegQuality = -1;
    /// What the colour file holds where the texture is transparent.
    ColorCorrosion colorCorrosion = ColorCorrosion::Off;
};

/// Brings the textures of a build into the formats of its platform.
class TextureConverter {
public:
    /// Takes a message for the user that does not stop the export.
    using Notice = std::function<void(const QString& text)>;

    TextureConverter(ConversionSettings settings, Encoders& encoders, Progress& progress, Notice notice)
        : m_settings(std::move(settings)), m_encoders(encoders), m_progress(progress), m_notice(std::move(notice)) {}

    /// Stops at the first failure, and when cancelled. The textures always name the files that are on disk.
    Status transformTextures(std::vector<ExportTexture>& textures);

private:
    using Encode = std::function<Status(const QString& source, const QString& target)>;
    /// Whether the converter had something to do for this texture.
    using Handled = Result<bool>;

    Status transform(ExportTexture& texture, const ConversionChain& chain);
    Handled apply(Converter converter, ExportTexture& texture, int jxrQuality);
    Handled splitAlpha(ExportTexture& texture, const QString& colourSuffix);
    Handled applyPvrTool(Converter converter, ExportTexture& texture);
    Handled applyJxrMobile(ExportTexture& texture);
    Handled replaceFile(const ExportTexture& texture, QString& name, const QString& suffix, const char* operation,
                        const Encode& encode);

    [[nodiscard]] std::pair<int, int> qualityAndOptimization(const ExportTexture& texture) const;
    [[nodiscard]] QString pathOf(const ExportTexture& texture, const QString& name) const;

    ConversionSettings m_settings;
    Encoders& m_encoders;
    Progress& m_progress;
    Notice m_notice;
    /// By path. Pictures whose names differ only in the suffix would end up in one file.
    QHash<QString, QString> m_sourceOfConverted;
};

} // namespace tessarine::exporting
