#pragma once

#include "common/environment/HeldPrompts.h"
#include "common/environment/LockedSaves.h"
#include "project/storage/elements/ElementWriter.h"
#include "project/storage/multiuser/ProjectLocks.h"
#include "project/storage/project/FileBatch.h"

#include <functional>

namespace tessarine::level {

struct SaveOptions {
    /// Deletes the files of deleted layouts, and those that the other save mode has left behind.
    bool removeOld = true;
    /// Export's save: no question about free space, the versions stay as the file had them, and a new "viewer.xml"
    /// names the project file in full.
    bool forExportProgram = false;
};

/// One save of the whole project. It tells the user what stops it, and then leaves every file as it was.
class ProjectWriter {
public:
    ProjectWriter(StorageContext& context, ProjectLocks& locks, const QString& path, SaveMode mode,
                  SaveOptions options);

    /// Calls `syncLayouts` once a shared project file is locked, before anything is written, and `writeOtherFiles`
    /// before the project file itself.
    [[nodiscard]] bool execSaveProject(const std::function<bool()>& syncLayouts,
                                       const std::function<bool(FileBatch&)>& writeOtherFiles = {});

private:
    bool checkBases();
    bool checkFreeSpace();
    bool checkCorruptObjects();
    bool checkLayoutNames();
    bool lockProjectFile();
    bool lockUnsharedFiles();
    void removeLeftOverLayouts();
    bool giveFoldersIds();
    bool saveLayouts();
    bool saveLayoutType0(const Layout& layout);
    bool saveLayoutSplit(const Layout& layout);
    template <typename Item>
    bool saveSplitFile(SplitKind kind, const Layout& layout, Item& item, bool listsOutdated);
    [[nodiscard]] std::unique_ptr<XmlElement> projectElement() const;
    void finish(const XmlElement& root, const QByteArray& text);
    [[nodiscard]] std::vector<KnownFile> writtenUnsharedFiles() const;
    void removeLeftOverScenes(const Layout& layout);
    void removeFilesOfRemovedItems(const Layout& layout);
    void removeSplitFile(SplitKind kind, const Layout& layout, int id);
    void backUpLayout(const QString& name);
    void removeLayoutFiles(const QString& layoutName, SaveMode mode);
    [[nodiscard]] QString layoutFileName(const Layout& layout) const;

    StorageContext& m_context;
    ProjectLocks& m_locks;
    ProjectPaths m_paths;
    SaveMode m_mode;
    SaveOptions m_options;
    /// The split files are there already, and may be other users' too.
    bool m_updatesSplitFiles;
    const WriteOptions m_writeOptions;
    /// What there is to say about the writing, until the locks are gone.
    HeldPrompts m_messages;
    FileBatch m_files;
    std::unique_ptr<SaveLock> m_saveLock;
    std::vector<HeldLock> m_heldLocks;
    /// What is done only once every file is written.
    std::vector<std::function<void()>> m_onSuccess;
    std::vector<std::function<void()>> m_onFailure;
};

} // namespace tessarine::level
