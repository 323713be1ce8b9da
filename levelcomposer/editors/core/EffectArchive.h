#pragma once

#include "common/files/Result.h"
#include "common/formats/xml/XmlElement.h"

#include <QHash>
#include <QStringList>
#include <QTemporaryDir>

namespace tessarine::level {

/// An archive of the effect tool, unpacked into a temporary folder of its own: a zip file of PNG images, one
/// description of several effects, and ".tpa" files.
class EffectArchive {
public:
    /// The two files that `importEffect` reads.
    struct Package {
        QString itemPath;
        QString imagesBasePath;
    };

    /// An entry that is damaged, too large or no image is left out; only a description is needed.
    [[nodiscard]] static Result<std::unique_ptr<EffectArchive>> open(const QString& path);

    /// First those in the description's folders, then those beside them.
    [[nodiscard]] QStringList effectNames() const;
    /// Writes the package of one effect, in place of the one before. It lasts as long as the archive.
    [[nodiscard]] Result<Package> buildExportRes(int effect) const;

private:
    EffectArchive() = default;

    /// Gives the description.
    [[nodiscard]] Result<QByteArray> unzipArch(const QString& path);
    /// One that is no picture is left out.
    Status unpackImage(const QString& name, const QByteArray& bytes);
    [[nodiscard]] Status readDescription(const QByteArray& text);
    void packImage(const QString& shapeIndex, const QString& imagesFolder, const QString& dir, XmlElement& entry) const;

    QTemporaryDir m_folder;
    /// By file name in lower case, since the tool's system does not tell cases apart.
    QHash<QString, QString> m_imagePaths;
    /// By shape index.
    QHash<QString, QString> m_imageFiles;
    /// Each particle names its shape index in "res".
    XmlElement::Children m_effects;
};

} // namespace tessarine::level
