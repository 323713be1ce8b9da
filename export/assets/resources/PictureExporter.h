#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Crops, scales and borders the pictures of one resource into the export's resource folder, and gives the build's
/// record of it. There "tx" and "ty" say where the content lies in the file that was written.
/// It only reads the context, so several threads may use it. The reason of a failure is the message for the user.
class PictureExporter {
public:
    explicit PictureExporter(const ExportContext& context) : m_context(context), m_settings(context.settings) {}

    Result<level::ImageResourceInfo> exportImage(int id, const level::ImageResourceInfo& image) const;
    /// Leaves out the frames that are never shown.
    Result<level::AnimationResourceInfo> exportAnimation(int id, const level::AnimationResourceInfo& animation) const;
    Result<level::ModelResourceInfo> exportModel(int id, const level::ModelResourceInfo& model) const;

private:
    struct Source {
        /// Below the resource folder.
        QString fileName;
        /// With the id filled in and the path still to come.
        QString missingText;
        bool mayCrop = true;
    };

    Result<level::ImageResourceInfo> exportPicture(const level::ImageResourceInfo& picture, const Source& source) const;
    Status writePicture(level::ImageResourceInfo& record, const QString& from, const QString& to, bool mayCrop) const;
    [[nodiscard]] Status copyMask(const level::ImageResourceInfo& image) const;
    void scaleGeometry(level::ImageResourceInfo& record) const;
    [[nodiscard]] QSize scaled(QSize size) const;

    const ExportContext& m_context;
    const ExportSettings& m_settings;
};

/// The positions of the frames that the animation shows, rising; all of them when it names no order.
[[nodiscard]] QList<int> shownFrames(const level::AnimationResourceInfo& animation);

} // namespace tessarine::exporting
