#pragma once

#include "common/environment/LockedSaves.h"
#include "common/files/qt/TextWriter.h"
#include "project/model/Messages.h"
#include "project/storage/StorageContext.h"
#include "project/storage/project/ProjectFile.h"

#include <functional>

namespace tessarine::level {

/// What the user is told when a file of one kind cannot be backed up, written or put back.
struct FileMessages {
    Message noBackup;
    Message notCreated;
    Message notRestored;
};

inline constexpr FileMessages kProjectFileMessages{Message::ProjectBackupNotCreated, Message::ProjectFileNotCreated,
                                                   Message::ProjectFileNotRestored};
inline constexpr FileMessages kLayoutFileMessages{Message::LayoutBackupNotCreated, Message::LayoutFileNotCreated,
                                                  Message::LayoutFileNotRestored};
inline constexpr FileMessages kScreenFileMessages{Message::ScreenBackupNotCreated, Message::ScreenFileNotCreated,
                                                  Message::LayoutFileNotRestored};
inline constexpr FileMessages kSceneFileMessages{Message::SceneBackupNotCreated, Message::SceneFileNotCreated,
                                                 Message::LayoutFileNotRestored};

constexpr const FileMessages& splitFileMessages(SplitKind kind) {
    return kind == SplitKind::Scene ? kSceneFileMessages : kScreenFileMessages;
}

/// The files of one save. Each is backed up and then replaced whole; a save that fails puts them all back.
class FileBatch {
public:
    /// `prompts` hear of failures.
    FileBatch(StorageContext& context, BackupPolicy policy, Prompts& prompts)
        : m_context(context), m_policy(std::move(policy)), m_prompts(prompts) {}
    explicit FileBatch(StorageContext& context) : FileBatch(context, context.backupPolicy(), context.prompts) {}

    /// For `files` that are written under a lock. From now on, a write fails once others have broken that and saved
    /// too.
    void keepTo(SaveLock& lock, const std::vector<KnownFile>& files) {
        m_lock = &lock;
        m_lockedFiles = files;
    }

    /// Reports its failure. The file's time is always later than the one before, so that other editors notice.
    [[nodiscard]] bool write(const QString& path, const TextWriter& write, const FileMessages& messages);
    [[nodiscard]] bool write(const QString& path, const QByteArray& bytes, const FileMessages& messages);
    /// For a file that another place has too.
    [[nodiscard]] bool copy(const QString& source, const QString& path, const FileMessages& messages);
    /// For the first file of an item in a new layout, made without its locks. One that a colleague puts there first
    /// stays.
    [[nodiscard]] bool writeCopy(const QString& path, const QByteArray& bytes, const FileMessages& messages);
    /// What this has put into the file, whoever may have written it since. None for one that this has not written.
    [[nodiscard]] FileVersion writtenVersion(const QString& path) const;
    /// Gives each written file its former content and time, and removes the new ones, unless a colleague has written
    /// them since. One that cannot be put back still counts as written by this.
    void restore();

private:
    [[nodiscard]] Status checkLock() const;
    [[nodiscard]] bool replace(const QString& path, const std::function<Status()>& writeFile,
                               const FileMessages& messages, const QByteArray* content = nullptr);

    struct Written {
        QString path;
        /// Invalid for a file that was not there.
        QDateTime formerTime;
        FileVersion version;
        Message notRestored;
    };

    StorageContext& m_context;
    BackupPolicy m_policy;
    Prompts& m_prompts;
    std::vector<Written> m_written;
    SaveLock* m_lock = nullptr;
    std::vector<KnownFile> m_lockedFiles;
};

} // namespace tessarine::level
