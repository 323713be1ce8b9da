#pragma once

#include <QHash>
#include <QSize>
#include <QString>

#include <array>
#include <vector>

namespace tessarine::exporting {

/// In the order of their file numbers.
enum class FileKind { Texture, Mask, Alpha, Sound, Video, Font, ParticleConfig, ParticleImage, Config, Asset };

/// One file of a build.
struct ExportFile {
    /// Relative to the folder of its pack; for an asset, the full path.
    QString name;
    int pack = 0;
    bool dynamic = false;
    /// The MD5 of a dynamic file.
    QString hash;
    /// Left in place by the previous export, under the name that it keeps.
    bool carriedOver = false;

    // Of a texture.
    QSize size;
    /// -1 for the export's own.
    int quality = -1;
    int optimization = -1;
    /// Stays outside "res.dat".
    bool external = false;
    /// Its converted files came from the cache of incremental exports.
    bool reused = false;

    /// Of a mask: the image that it belongs to.
    int imageId = 0;
};

/// The files of a build. A file's number is its "fid" in the resource base and its slot in "res.dat".
class FileTable {
public:
    /// A name that the kind has already keeps its row, which is returned.
    ExportFile& add(FileKind kind, ExportFile file);
    void rename(FileKind kind, int row, const QString& name);

    [[nodiscard]] const std::vector<ExportFile>& rows(FileKind kind) const { return section(kind).rows; }
    /// Names are changed with `rename` alone.
    [[nodiscard]] ExportFile& at(FileKind kind, int row) { return section(kind).rows[row]; }
    /// -1 for a name that is not listed.
    [[nodiscard]] int rowOf(FileKind kind, const QString& name) const {
        return section(kind).rowOfName.value(name, -1);
    }
    [[nodiscard]] const ExportFile* find(FileKind kind, const QString& name) const;

    [[nodiscard]] int count(FileKind kind) const { return static_cast<int>(rows(kind).size()); }
    /// Also the highest file number.
    [[nodiscard]] int totalCount() const { return fileId(FileKind::Asset, count(FileKind::Asset)) - 1; }
    /// From 1 on.
    [[nodiscard]] int fileId(FileKind kind, int row) const;
    /// 0 for a name that is not listed.
    [[nodiscard]] int fileId(FileKind kind, const QString& name) const;

private:
    struct Section {
        std::vector<ExportFile> rows;
        QHash<QString, int> rowOfName;
    };

    [[nodiscard]] Section& section(FileKind kind) { return m_sections[static_cast<std::size_t>(kind)]; }
    [[nodiscard]] const Section& section(FileKind kind) const { return m_sections[static_cast<std::size_t>(kind)]; }

    std::array<Section, static_cast<std::size_t>(FileKind::Asset) + 1> m_sections;
};

} // namespace tessarine::exporting
