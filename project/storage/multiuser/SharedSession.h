#pragma once

#include "project/storage/multiuser/SharedProjectFile.h"

#include <deque>
#include <optional>

namespace tessarine::level {

inline constexpr char kIdFileName[] = "projectID";

/// This user's part in a project that several users have open: the info file that tells the others, and the ids,
/// which all of them take from the one counter in "projectID".
/// A user may have several programs there, or one that was killed. So each puts its marker beside the info file, as
/// beside a lock. Older versions know the info file alone.
class SharedSession : public IdSource {
public:
    SharedSession(StorageContext& context, ProjectLocks& locks, SharedProjectFile& projectFile)
        : m_context(context), m_locks(locks), m_projectFile(projectFile) {}

    /// Writes this user's info file into a project's folder, and the id file when nobody has yet. Reports a failure.
    [[nodiscard]] bool join(const ProjectPaths& paths, int nextId);
    /// Joins the open project again when this user has left it in another window.
    bool keepJoined();
    /// Leaves the open project. The last user moves the counter into the project file and removes the id file.
    void leave();

    [[nodiscard]] int createID() override;
    /// Takes the ids of the next `count` calls of `createID` in one visit to the id file, as before a large paste.
    bool reserveIds(int count);
    /// What is left of them may be in use by the time of the next command.
    void forgetReservedIds() { m_reserved.clear(); }
    /// The counter in the id file; nothing when there is none to read.
    [[nodiscard]] std::optional<int> sharedNextId() const;

    /// Whether any program of this user has the project in this folder open.
    [[nodiscard]] bool isUserIn(const QString& folder) const;
    /// The names of the info files of the other users who have the project in this folder open.
    [[nodiscard]] QStringList getUsersInfoFiles(const QString& folder) const;
    [[nodiscard]] QStringList getUsersInfoFiles() const { return getUsersInfoFiles(m_context.stored.paths.folder()); }
    [[nodiscard]] int countOtherUsers() const { return getUsersInfoFiles().size(); }

private:
    bool createProjectIDFile(const ProjectPaths& paths, int nextId);
    void releaseProjectIdFile();
    bool reportIdFailure(const QString& text);

    StorageContext& m_context;
    ProjectLocks& m_locks;
    SharedProjectFile& m_projectFile;
    std::deque<int> m_reserved;
};

} // namespace tessarine::level
