#pragma once

#include <QFileInfo>
#include <QString>

namespace tessarine::level {

inline constexpr char kProjectSuffix[] = "ridova";
/// The name under which the Viewer looks for a project.
inline constexpr char kViewerProjectFileName[] = "project.ridova";

/// How a project's layouts are stored. The numbers are those of the project file.
enum class SaveMode { OneFile = 0, Split = 3 };

/// The two kinds of item that have a file of their own in a split project.
enum class SplitKind { Screen, Scene };

/// The names of a project's files.
class ProjectPaths {
public:
    ProjectPaths() = default;
    explicit ProjectPaths(const QString& projectFile) : m_file(QFileInfo(projectFile).absoluteFilePath()) {}

    /// All of these are empty while no project is open.
    [[nodiscard]] const QString& projectFile() const { return m_file; }
    [[nodiscard]] QString folder() const { return m_file.isEmpty() ? QString() : QFileInfo(m_file).path(); }
    [[nodiscard]] QString baseName() const { return QFileInfo(m_file).completeBaseName(); }

    [[nodiscard]] QString file(const QString& name) const { return folder() + '/' + name; }
    [[nodiscard]] QString layoutFileName(const QString& layoutName, const QString& suffix = "xml") const {
        return baseName() + '_' + layoutName + '.' + suffix;
    }

    /// "screen" or "scene": the suffix of such a file, and its root element.
    [[nodiscard]] static QString wordFor(SplitKind kind) { return kind == SplitKind::Screen ? "screen" : "scene"; }
    [[nodiscard]] QString splitFolder(SplitKind kind, const QString& layoutName) const {
        return file(wordFor(kind) + "s_" + layoutName);
    }
    [[nodiscard]] QString splitFile(SplitKind kind, const QString& layoutName, int id) const {
        return splitFolder(kind, layoutName) + '/' + QString::number(id) + '.' + wordFor(kind);
    }

    bool operator==(const ProjectPaths&) const = default;

private:
    QString m_file;
};

} // namespace tessarine::level
