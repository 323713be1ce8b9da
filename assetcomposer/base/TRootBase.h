#pragma once

#include "assetcomposer/base/BaseFiles.h"
#include "assetcomposer/base/Change.h"
#include "assetcomposer/base/DoomedFiles.h"
#include "assetcomposer/base/FileList.h"
#include "assetcomposer/base/TResourcesDir.h"
#include "assetcomposer/base/XmlDocument.h"

#include <QDateTime>

#include <optional>

namespace tessarine::assets {

/// One resource base: a directory of the project and the ".vova" document that lists what is in it.
class TRootBase : public TResourcesDir {
public:
    TRootBase(const QString& name, TProject& project);

    /// Builds the tree from the base file, which is created when missing. One that is broken, or missing beside its
    /// pictures, is reported, and the base is then empty and read-only.
    void load();
    /// Shows the atlases of an export's base. It is read-only.
    void loadExported();
    /// Puts a node for each atlas of an export beside the images and animations that it holds.
    void linkLastExport(const QString& exportProjectFile);
    /// Removes those nodes.
    void unlinkLastExport();

    /// Writes the base file now, as the user or another program asks. `notify` tells LevelComposer.
    /// False, after telling the user, when the file could not be written. A newer file of somebody else stays, unless
    /// there are edits to save and the user prefers them.
    bool save(bool notify = true) { return write(true, notify, Report::Always); }
    /// Makes up for a save that the program owes, if its time has come. The user has been told of a failure before.
    bool saveOwed() { return !isSaveDue() || write(true, true, Report::Once); }
    /// Remembers a change for the next `autoSave`. `stamp` and the functions of "BaseFiles.h" call this themselves.
    void note(Change change) { m_unsaved = std::max(m_unsaved.value_or(change), change); }
    /// False also when that is not known.
    [[nodiscard]] bool isOnCaseSensitiveDisk() const;
    /// Has the next successful save remove a file, unless somebody puts another in its place.
    void removeLater(const QString& path);
    [[nodiscard]] bool isRemovedLater(const QString& path) const { return m_undeleted.contains(path); }
    /// Has the next successful save remove a directory that is empty by then.
    void removeEmptiedLater(const QString& directory) { m_emptied << directory; }
    /// Has the next successful save remove a deleted model from the project's database.
    void removeModelLater(int id) { m_deletedModels << id; }
    /// Remembers a file or a folder that has another place now, until the base is saved.
    void noteMove(const FileMove& move) {
        m_unsavedMoves.push_back(move);
        // It may have come back to where it was.
        m_undeleted.keep(move.to);
    }
    /// Puts back what was moved since the last save. For a base that will not be saved any more.
    void undoUnsavedMoves();
    /// Ends every edit: writes the base file when the most urgent of the changes asks for it. While that fails, the
    /// user is told once and can work on.
    void autoSave(Change change = Change::Values);
    /// To be asked before a picture's file is replaced. False once the user has chosen to keep somebody else's version
    /// of the base file: that one knows the picture as it is.
    [[nodiscard]] bool mayReplacePictures();
    /// Whether the base file lacks a change.
    [[nodiscard]] bool owesSave() const { return m_unsaved.has_value(); }
    /// Whether the program should make up for that by itself. A save that has failed is tried again only now and then.
    [[nodiscard]] bool isSaveDue() const;
    /// Whether somebody else has stored a newer version of the base file.
    [[nodiscard]] bool isOutdated() const { return m_document.hasSuccessor(); }
    /// Saves, then deletes those of the files, named as `visitUnlistedFiles` does, that no resource uses. False when it
    /// did not.
    bool removeNotAddedResources(const QStringList& files);

    [[nodiscard]] int nextId();
    [[nodiscard]] int maxIntId() const { return m_maxIntId; }
    /// Whether nothing has changed since the last export.
    [[nodiscard]] bool validExport() const { return m_validExport; }
    void setValidExport(bool valid);
    [[nodiscard]] bool readOnly() const { return m_readOnly; }
    [[nodiscard]] QString baseFilePath() const;
    /// False when the base file has gone. Then its disk may be away, and so are the other files, though they seem to be
    /// missing.
    [[nodiscard]] bool isWithinReach() const;
    [[nodiscard]] QList<int> fontIds();

    /// The "resources" element.
    [[nodiscard]] XmlElement& document() const { return *m_document.root; }
    /// Notes on an element that it was changed just now, which outdates the last export.
    void stamp(XmlElement& element);

    [[nodiscard]] QString iconName() const override { return "database"; }
    bool setName(const QString&) override { return false; }
    [[nodiscard]] bool canDrag() const override { return false; }
    [[nodiscard]] bool canEdit() const override { return false; }
    [[nodiscard]] bool canDelete() const override { return false; }

private:
    [[nodiscard]] bool readDocument();
    /// Which of several failures in a row the user is told of.
    enum class Report { Always, Once };
    bool write(bool applyContainers, bool notify, Report report);
    void removeUndeletedFiles();
    void removeDeletedModels();
    void storeFrameIds(const std::vector<ModelTexture>& textures);
    [[nodiscard]] bool confirmReplacing();
    void backUp();

    XmlDocument m_document;
    QDateTime m_lastSave;
    QDateTime m_lastBackup;
    qint64 m_saveIntervalSeconds;
    int m_maxIntId = 0;
    /// In which the user has chosen to keep somebody else's version. He is asked once for all of its pictures.
    int m_declinedBatch = 0;
    bool m_validExport = false;
    bool m_readOnly = false;
    bool m_saveFailed = false;
    std::optional<Change> m_unsaved;
    DoomedFiles m_undeleted;
    QStringList m_emptied;
    QList<int> m_deletedModels;
    std::vector<FileMove> m_unsavedMoves;
};

} // namespace tessarine::assets
