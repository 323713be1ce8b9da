#pragma once

#include "common/environment/FileChooser.h"
#include "common/files/qt/BackupNotices.h"
#include "common/files/qt/FileStamp.h"
#include "common/link/ProjectLink.h"
#include "textcomposer/app/session/ProjectLocation.h"
#include "textcomposer/base/exchange/ResourceBase.h"

namespace tessarine::texts {

/// The world outside the program.
struct Services {
    Prompts& prompts;
    FileChooser& files;
    const Clock& clock;
    ProjectLink& link;
};

/// The names of one category of the categories file.
using TCategory = QStringList;

/// The open base from opening to closing: its files, whether it is saved or locked, and the item being worked on.
class TextsSession : public QObject {
    Q_OBJECT

public:
    explicit TextsSession(const Services& services) : m_services(services) {}

    [[nodiscard]] const Services& services() const { return m_services; }
    /// Null while none is open.
    [[nodiscard]] TTextsFile* base() const { return m_base.get(); }
    [[nodiscard]] QString title() const;

    [[nodiscard]] bool isUnsaved() const { return m_unsaved; }
    void setUnsaved(bool unsaved = true);
    /// An export is reading the project.
    [[nodiscard]] bool isReadOnly() const { return m_readOnly; }
    void setReadOnly(bool readOnly);
    [[nodiscard]] bool isEditable() const { return m_base && !m_readOnly; }

    /// The texts file of the project that the link was joined for. New and Save As leave the link where it is.
    [[nodiscard]] const QString& linkedFile() const { return m_linkedFile; }

    /// The project file that was opened for these texts. Empty when they were opened by themselves.
    [[nodiscard]] QString openedProject() const;

    /// The folder of that project.
    [[nodiscard]] const QString& projectFolder() const { return m_projectFolder; }

    void setCurrentIndex(const QModelIndex& index);
    /// Null when the current item is none or a folder.
    [[nodiscard]] TRecord* currentRecord() const { return dynamic_cast<TRecord*>(currentItem()); }
    /// The current item or the folder that holds it; null when there is no current item.
    [[nodiscard]] TTextDirectory* currentFolder() const;
    [[nodiscard]] TTextDirectory& currentOrTopFolder() const;

    /// Asks about unsaved changes. False when the base must stay open.
    [[nodiscard]] bool maybeSave();
    void newFile();
    void openFile();
    /// Asks nothing about unsaved changes. Whatever goes wrong, the base that is open stays open.
    void openTextsOrProject(const QString& path);
    /// Reads the base again when another program has changed it and nothing, not even what is still being typed, is
    /// unsaved here. True when it did.
    bool readOutsideChanges();
    /// Puts the base back to what its file holds. False when that cannot be read, as with a conflict in it after an
    /// update; the texts then stay as they are.
    bool readAgain();
    void closeTextsBase();
    /// Goes on with the same texts in another project that names them too. Otherwise, stays with the present one.
    void followProject(const QString& projectFile);
    /// Backs up and writes the texts and their database. True when the texts are on disk.
    bool saveFile();
    bool saveFileAs();
    void autosaveFile();
    /// Marks the base as changed and saves it. True when it is on disk.
    bool saveChanges();

    /// Asks for a file, writes a base with records for the ticked images to it, and opens it.
    void createTextsFile(const QString& resourceFile, const ResourceFolder& images);
    /// Whether the texts name no resource base, or one that this computer does not have.
    [[nodiscard]] bool lacksResourceFile() const;
    void chooseResourceFile();
    void chooseCategoriesFile();
    /// Reads the resource base again when AssetComposer has written it since.
    void refreshFrames();
    /// The first image of the resource base with that id, or null.
    [[nodiscard]] const TFrame* findFrame(int id) const;
    /// Whether the texts take their resources from that base. Tells the user if not: its ids would mean others here.
    [[nodiscard]] bool usesResourceBase(const QString& projectFolder, const QString& baseName) const;
    [[nodiscard]] const QList<TCategory>& categories() const { return m_categories; }

    [[nodiscard]] bool canStartAssetComposer() const { return m_canStartAssetComposer; }
    void startAssetComposer();
    /// Tells the user why nothing comes of a command that needs other programs.
    void reportNoHub();

signals:
    /// The former base lives until this has been handled.
    void baseReplaced();
    /// What `title` and the state queries answer may have changed.
    void stateChanged();
    /// The current item is another, or has been changed from outside its views.
    void currentChanged();
    /// The moment to store what is still being typed.
    void editsWanted();

private:
    [[nodiscard]] TTreeItem* currentItem() const;
    void replaceBase(std::unique_ptr<TTextsFile> base);
    void showLoaded(std::unique_ptr<TTextsFile> base);
    void backupFile(const QString& path);
    /// Tells the user of a failure. True when there is none.
    bool reportSave(const QString& path, const Status& saved);
    void finishSave(const Status& databaseSaved);
    void adoptProject(const ProjectLocation& project);
    void openResourceFile();
    void openCategoriesFile();
    /// Asks whether to choose a file in place of a missing one that the texts name. The link to that one stays: others
    /// may have it. Asks once, not each time that a colleague saves.
    [[nodiscard]] bool wantsAnother(const QString& title, const QString& missing, const QString& question);
    void loadResourcesFile();
    void loadCategoriesFile();
    void refreshSystemTexts();

    Services m_services;
    std::unique_ptr<TTextsFile> m_base;
    QPersistentModelIndex m_current;
    std::vector<TFrame> m_frames;
    FileStamp m_framesStamp;
    BackupNotices m_backupNotices;
    QList<TCategory> m_categories;
    QStringList m_missingFiles;
    QString m_projectFile;
    QString m_projectFolder;
    QString m_linkedFile;
    bool m_unsaved = false;
    bool m_readOnly = false;
    bool m_canStartAssetComposer = true;
};

} // namespace tessarine::texts
