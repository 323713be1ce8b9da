#pragma once

#include "project/storage/project/FileBatch.h"

#include <filesystem>
#include <set>

namespace tessarine::level {

/// What "Save Project As" does beside writing the project: a game in another folder gets its settings, scripts and
/// levels along, and nothing stays of a project that was there under this name. Its bases stay where they are: other
/// copies may use them too.
class SaveElsewhere {
public:
    /// Before anything is written. Asks whether to replace files that may be another project's.
    SaveElsewhere(StorageContext& context, const ProjectPaths& target);

    [[nodiscard]] bool copyGameFiles(FileBatch& files) const;
    /// Once all is saved. Keeps a backup of each file, and names those that are left.
    void removeReplaced();
    /// Shows what the game will miss.
    void reportMissing() const;

private:
    void findReplaced(bool ownsFolder);
    void noteReplaced(const QString& name);
    void noteReplacedLayout(const QString& layoutName, bool ownsFolder);
    [[nodiscard]] std::set<std::filesystem::path> filesOfNewProject() const;

    StorageContext& m_context;
    const ProjectPaths m_source;
    const ProjectPaths m_target;
    /// The names of the game's files, in both folders.
    QStringList m_gameFiles;
    QStringList m_copied;
    QStringList m_missing;
    /// The names of the files that only belong to the replaced project, until the new one has some of them too.
    QStringList m_replaced;
};

} // namespace tessarine::level
