#pragma once

// Single files of a project, as they are on disk at the moment.

#include "project/model/items/Layout.h"
#include "project/storage/ProjectPaths.h"

#include <QDateTime>
#include <QSet>

#include <optional>

namespace tessarine::level {

/// A project file with the elements that every project has.
struct ProjectFile {
    ProjectPaths paths;
    QByteArray text;
    std::unique_ptr<XmlElement> root;
    FileVersion version;
    SaveMode saveMode = SaveMode::OneFile;

    [[nodiscard]] XmlElement& settings() const { return *root->child("settings"); }
    [[nodiscard]] XmlElement& layouts() const { return *root->child("layouts"); }
    [[nodiscard]] XmlElement& folders() const { return *root->child("folders"); }

    /// Tells the user what is wrong with the file.
    [[nodiscard]] static std::optional<ProjectFile> read(const QString& path, Prompts& prompts);
};

/// One screen's or scene's file of a split project.
struct SplitFile {
    std::unique_ptr<XmlElement> root;
    FileVersion version;

    /// Without a root when the file is missing, malformed or another item's; the user has then been told.
    [[nodiscard]] static SplitFile read(const ProjectPaths& paths, SplitKind kind, const QString& layoutName, int id,
                                        Prompts& prompts);
};

/// Invalid when there is no such file.
[[nodiscard]] QDateTime fileTimeOf(const QString& path);

/// The scenes that a layout's screen files show at the moment, whoever has written them.
class ScenesOnDisk {
public:
    /// With `screenIds`, no other screen's file counts.
    ScenesOnDisk(const ProjectPaths& paths, const QString& layoutName,
                 const std::optional<QList<int>>& screenIds = std::nullopt);

    /// Whether the scene's file must stay. Nothing is known of what an unreadable screen file shows.
    [[nodiscard]] bool areShown(int sceneId) const { return m_unreadable || m_ids.contains(sceneId); }

private:
    QSet<int> m_ids;
    bool m_unreadable = false;
};

} // namespace tessarine::level
