/*
 * Keeps one texts base open and takes it through opening, reading again, saving and closing.
 * Opening locates the project and loads the file before it gives up the former base; showLoaded
 * then swaps the new one in and reads the resource and categories files that it names. saveFile
 * writes the texts and then the game's database under one lock. These steps share the unsaved and
 * read-only flags and the current index, and report changes by signals. Where typed text matters,
 * editsWanted goes out first, so that its handlers can store that text before a flag is tested or
 * the item changes.
 */
#include "textcomposer/app/session/TextsSession.h"

#include "common/environment/Folders.h"
#include "common/environment/Questions.h"
#include "common/environment/SharedBackupPolicy.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/Stamps.h"
#include "common/files/qt/VanishedFolder.h"
#include "common/formats/xml/BaseLocation.h"
#include "textcomposer/app/Settings.h"
#include "textcomposer/app/session/FileQuestions.h"
#include "textcomposer/base/Errors.h"
#include "textcomposer/base/exchange/RecordCopy.h"
#include "textcomposer/base/storage/TTextsDB.h"

#include <QDebug>
#include <QDir>

#include <algorithm>

namespace tessarine::texts {

namespace {

void logStep(const char* step) {
    qDebug() << step << stampOf(QTime::currentTime(), "hhmmss");
}

} // namespace

QString TextsSession::title() const {
    const QString lock = m_readOnly ? tr("(read-only)") : QString();
    if (!m_base)
        return tr("TTextComposer") + lock;
    const QString name = m_base->fileName().isEmpty() ? tr("Untitled") : m_base->fileName();
    return tr("Text Composer - ") + name + (m_unsaved ? " *" : "") + lock;
}

void TextsSession::setUnsaved(bool unsaved) {
    m_unsaved = unsaved;
    emit stateChanged();
}

void TextsSession::setReadOnly(bool readOnly) {
    // The hub tells it again and again, and each time would end what the user is typing.
    if (readOnly == m_readOnly)
        return;
    // Comes before the flag changes, so that pending input is stored while the base still counts
    // as editable.
    emit editsWanted();
    m_readOnly = readOnly;
    emit stateChanged();
    emit currentChanged();
}

void TextsSession::setCurrentIndex(const QModelIndex& index) {
    // The pending input belongs to the former item, so it has to be stored before the index moves
    // on.
    emit editsWanted();
    m_current = index;
    emit currentChanged();
}

TTreeItem* TextsSession::currentItem() const {
    // An invalid index also covers the case without a base, since replaceBase resets the index
    // whenever it swaps. The base is therefore not touched here while it is null.
    return m_current.isValid() ? m_base->model().itemFromIndex(m_current) : nullptr;
}

TTextDirectory* TextsSession::currentFolder() const {
    const TRecord* record = currentRecord();
    // An item that is not a record is taken for a folder, which the static cast relies on. Null
    // stays null.
    return record ? record->parentItem() : static_cast<TTextDirectory*>(currentItem());
}

TTextDirectory& TextsSession::currentOrTopFolder() const {
    return currentFolder() ? *currentFolder() : m_base->rootFolder();
}

// Save is not offered while the base is read-only, since saveFile would refuse it. After a save
// the flag is tested as well: saveFile returns true once the texts are on disk, even if finishSave
// has left the base marked as unsaved.
bool TextsSession::maybeSave() {
    emit editsWanted();
    if (!m_unsaved)
        return true;
    const Answers leave = Answer::Discard | Answer::Cancel;
    const Answer answer = m_services.prompts.ask({.text = tr("The document has been modified."),
                                                  .answers = m_readOnly ? leave : leave | Answer::Save,
                                                  .preferred = m_readOnly ? Answer::Cancel : Answer::Save,
                                                  .informativeText = tr("Do you want to save your changes?")});
    // The game's database may have failed alone.
    return answer == Answer::Save ? saveFile() && !m_unsaved : answer == Answer::Discard;
}

void TextsSession::replaceBase(std::unique_ptr<TTextsFile> base) {
    // The index and the frames belong to the former base, so they go before the swap. Pointers
    // that findFrame returned are invalid from here on.
    m_current = QModelIndex();
    m_frames.clear();
    m_categories.clear();
    // After the swap the parameter owns the former base and destroys it only when this method
    // returns, so handlers of the signals below can still let go of its model.
    m_base.swap(base);
    if (m_base) {
        connect(&m_base->model(), &TTreeModel::edited, this, [this] {
            setUnsaved();
            emit currentChanged();
        });
        // The persistent index turns invalid when its row, or a folder above it, is removed.
        // Without this signal the views would not learn that the current item is gone.
        connect(&m_base->model(), &TTreeModel::rowsRemoved, this, [this] {
            if (!m_current.isValid())
                emit currentChanged();
        });
    }
    emit baseReplaced();
    emit currentChanged();
    // Comes last, so that an edit which a handler makes while it takes over the new base does not
    // leave it marked as unsaved. Callers that want the mark set it afterwards, as newFile does.
    setUnsaved(false);
}

void TextsSession::newFile() {
    if (!maybeSave())
        return;
    replaceBase(TTextsFile::newFile(m_services.prompts, m_services.clock));
    setCurrentIndex(m_base->model().indexForItem(&m_base->rootFolder()));
    setUnsaved();
}

void TextsSession::openFile() {
    if (maybeSave())
        openTextsOrProject(
            m_services.files.openFile(openTextsTitle(), {}, tr("Project file (*.ridova);;") + textsFilter()));
}

// The steps that can fail come first: locating, the export check and loading each return before a
// member has changed.
void TextsSession::openTextsOrProject(const QString& path) {
    if (!isStored(path))
        return;
    const Result<ProjectLocation> project = locateProject(path);
    if (!project)
        return warnError(m_services.prompts, reasonOf(project));
    if (project->isBeingExported())
        return m_services.prompts.warn(tr("Oops!"), tr("This project export is now in progress. You'd better not "
                                                       "change its text base.\n(I would not allow you anyway)"));

    logStep("before open");
    auto base = TTextsFile::load(project->textsFile, m_services.prompts, m_services.clock);
    logStep("efter open");
    if (!base)
        return warnError(m_services.prompts, reasonOf(base));

    m_linkedFile = (*base)->fileName();
    // A question may wait below, and a request for the former project must not be carried out on this one after it.
    m_services.link.disconnectFromProject();
    adoptProject(*project);
    // Forgets which files were already asked about, so that opening a base asks about its missing
    // files afresh, while readAgain keeps the list and stays silent.
    m_missingFiles.clear();
    showLoaded(*std::move(base));
    m_services.link.connectToNewProject(project->folder, project->name);
}

void TextsSession::adoptProject(const ProjectLocation& project) {
    // The lock was that of the former project; the hub says so when this one has one.
    m_readOnly = false;
    m_projectFile = project.projectFile;
    m_projectFolder = project.folder;
    confineLinks(toPath(m_projectFolder));
    m_canStartAssetComposer = !project.name.isEmpty();
}

// After New or Save As the base has another file name than the linked one, so the answer is empty
// although the link still stands.
QString TextsSession::openedProject() const {
    return m_canStartAssetComposer && m_base->fileName() == m_linkedFile ? m_projectFile : QString();
}

// The comparison is with the linked file, not with the name of the open base, which may differ
// after Save As. The texts are not loaded again; only the project, its folder and the link change.
void TextsSession::followProject(const QString& projectFile) {
    const Result<ProjectLocation> project = locateProject(projectFile);
    if (!m_base || !project || QFileInfo(project->textsFile) != QFileInfo(m_linkedFile))
        return;
    adoptProject(*project);
    m_services.link.connectToNewProject(project->folder, project->name);
    emit stateChanged();
}

// The base has to be in place first, since the later steps read file names from it. They may also
// mark it as unsaved or save it, which replaceBase would undo if it came after them.
void TextsSession::showLoaded(std::unique_ptr<TTextsFile> base) {
    logStep("before render");
    replaceBase(std::move(base));
    logStep("after render");
    openResourceFile();
    openCategoriesFile();
    refreshSystemTexts();
}

bool TextsSession::readOutsideChanges() {
    if (!isEditable() || !m_base->hasChangedOnDisk())
        return false;
    // Storing the pending input may set the unsaved flag, so the flag is tested only afterwards.
    // With anything unsaved the outside changes are left unread.
    emit editsWanted();
    return !m_unsaved && readAgain();
}

bool TextsSession::readAgain() {
    auto base = TTextsFile::load(m_base->fileName(), m_services.prompts, m_services.clock);
    if (base)
        showLoaded(*std::move(base));
    return base.ok();
}

void TextsSession::openResourceFile() {
    const QString path = m_base->resourceFile();
    if (path.isEmpty())
        return;
    if (isStored(path)) {
        // If the file disappears again later, the user is asked once more.
        m_missingFiles.removeAll(path);
        return loadResourcesFile();
    }
    const QString title = tr("Resource file");
    const bool wanted = wantsAnother(title, path, tr("File %1 not found.\nDo you want to choose a resource file?"));
    // Now it can also be chosen by command.
    emit stateChanged();
    if (const QString chosen = wanted ? resourceFileToOpen(m_services.files, title) : QString(); !chosen.isEmpty()) {
        m_base->setResourceFile(chosen);
        setUnsaved();
        loadResourcesFile();
    }
}

void TextsSession::openCategoriesFile() {
    const QString path = m_base->categoriesFile();
    if (isStored(path))
        loadCategoriesFile();
    else if (!path.isEmpty() && wantsAnother(tr("Categories file"), path,
                                             tr("File %1 not found.\nDo you want to choose a categories file?")))
        chooseCategoriesFile();
}

bool TextsSession::wantsAnother(const QString& title, const QString& missing, const QString& question) {
    if (m_missingFiles.contains(missing))
        return false;
    // Noted before the question, so a refusal counts too: the first call for a missing path asks,
    // and the next one for the same path returns false at once.
    m_missingFiles << missing;
    return m_services.prompts.confirm(title, question.arg(missing));
}

bool TextsSession::lacksResourceFile() const {
    return m_base && (m_base->resourceFile().isEmpty() || m_missingFiles.contains(m_base->resourceFile()));
}

void TextsSession::chooseResourceFile() {
    if (!lacksResourceFile())
        return;
    const QString chosen = resourceFileToOpen(m_services.files);
    // A base that has no file yet must be saved first. If that is cancelled or fails, the chosen
    // resource file is not taken over.
    if (chosen.isEmpty() || (m_base->fileName().isEmpty() && !saveFile()))
        return;
    m_base->setResourceFile(chosen);
    setUnsaved();
    loadResourcesFile();
}

void TextsSession::chooseCategoriesFile() {
    const QString chosen = m_base ? textsFileToOpen(m_services.files) : QString();
    if (chosen.isEmpty())
        return;
    m_base->setCategoriesFile(chosen);
    setUnsaved();
    loadCategoriesFile();
}

void TextsSession::loadResourcesFile() {
    // Emptied so that refreshFrames does not take the file for the one it has already read, even
    // when its stamp is the same as before.
    m_framesStamp = {};
    refreshFrames();
    emit currentChanged();
}

void TextsSession::refreshFrames() {
    const QString path = m_base ? m_base->resourceFile() : QString();
    const FileStamp stamp = fileStampOf(path);
    // The exchange stores the new stamp and returns the old one. With A stored and B on disk, A
    // differs from B and the file is read; the next call finds B twice and returns. A missing file
    // leaves both frames and stamp as they were. The stamp is taken before reading, so a write
    // during the reading shows up at the next call.
    if (!QFileInfo::exists(path) || std::exchange(m_framesStamp, stamp) == stamp)
        return;
    // A file that cannot be read leaves no frames, and it is not tried again until its stamp
    // changes or loadResourcesFile empties the stored one.
    m_frames = readFrames(path, m_services.prompts).value_or(std::vector<TFrame>());
}

void TextsSession::loadCategoriesFile() {
    const std::unique_ptr<XmlElement> root = readXmlOrWarn(m_base->categoriesFile(), m_services.prompts);
    if (!root)
        return;
    // Each "c" element becomes one category, made of the "n" attributes of its children in their
    // order. Two children with n set to A and B give the list A, B.
    for (const XmlElement* category : root->children("c")) {
        TCategory names;
        for (const auto& child : category->children())
            names << child->attribute("n");
        m_categories << names;
    }
}

// Opening a base can therefore write it at once: when the update reports a change, saveChanges
// goes through saveFile with its backup, lock and questions. The system texts themselves are left
// out.
void TextsSession::refreshSystemTexts() {
    if (m_base->isSystemTexts())
        return;
    const auto source = readTextsSource(systemDir() + "sysmessages/systemMessages.xml", m_services.prompts);
    if (source && updateSystemTexts(*m_base, *source, "SystemTexts"))
        saveChanges();
}

void TextsSession::closeTextsBase() {
    if (!maybeSave())
        return;
    // Reset before the swap, so that handlers of its signals no longer see a lock.
    m_readOnly = false;
    m_linkedFile.clear();
    replaceBase(nullptr);
    m_services.link.disconnectFromProject();
}

bool TextsSession::reportSave(const QString& path, const Status& saved) {
    if (!saved)
        warnError(m_services.prompts, tr("%1 has not been saved.\n%2").arg(path, reasonOf(saved)));
    return saved.ok();
}

void TextsSession::finishSave(const Status& databaseSaved) {
    // While the game still has the old texts, closing must ask again. Where another file lies, no game has any; one
    // that cannot be read may be the game's.
    const QString path = TTextsDB::databasePath(m_base->fileName());
    // A failed database leaves the base unsaved in two cases: the file at that path may be
    // replaced, or it cannot be read. If a readable file of another kind lies there, the base
    // counts as saved and the failure is only reported.
    setUnsaved(!databaseSaved && (TTextsDB::checkReplaceable(path) || !readFile(path)));
    if (!databaseSaved)
        warnError(m_services.prompts, reasonOf(databaseSaved));
}

void TextsSession::backupFile(const QString& path) {
    // One that fails does not stop the save.
    const BackupPolicy policy = sharedBackupPolicy("textComposer");
    // The outcome is only collected here; saveFile shows it once the texts are written.
    m_backupNotices.note(path, policy, Backups().createBakFile(path, policy, m_services.clock.now()));
}

bool TextsSession::saveFile() {
    if (!isEditable())
        return false;
    const QString path = m_base->fileName();
    if (path.isEmpty())
        return saveFileAs();
    emit editsWanted();
    const QString folder = QFileInfo(path).path();
    // The question is asked only when the folder exists and the check still objects. When the
    // folder itself is missing, the save goes on without this question.
    if (const Status found = checkNotVanished(folder);
        !found && QFileInfo::exists(folder) && !askToContinue(m_services.prompts, reasonOf(found), Answer::Cancel))
        return false;
    const QString question =
        tr("%1 has been changed by another program since it was opened here. Saving loses those changes.").arg(path);
    // The callback lets the user decide about changes made by others. Without a lock nothing has
    // been backed up or written yet, so returning here leaves the files as they were.
    std::unique_ptr<SaveLock> lock =
        m_base->lock([&] { return askToContinue(m_services.prompts, question, Answer::Cancel); });
    if (!lock)
        return false;
    backupFile(path);
    const Status saved = m_base->save(path, lock.get());
    // Handed to the database's save, which calls it for leave to replace the file. It backs up the
    // old database and then checks that the lock still holds, since time has passed since it was
    // taken.
    const auto mayReplaceDatabase = [&] {
        backupFile(TTextsDB::databasePath(path));
        return m_base->checkLock(*lock);
    };
    // If the texts could not be written, the database is not touched, so the game does not get
    // texts that the file lacks. The failure is passed on but reported once, by reportSave.
    const Status databaseSaved = saved ? TTextsDB::save(*m_base, mayReplaceDatabase) : saved;
    // Released before any message is shown, so that a dialog left open does not keep others from
    // the file.
    lock.reset();
    if (!reportSave(path, saved))
        return false;
    finishSave(databaseSaved);
    if (const QString notice = m_backupNotices.take(); !notice.isEmpty())
        warnError(m_services.prompts, tr("%1 has been saved.\n%2").arg(path, notice));
    return true;
}

bool TextsSession::saveFileAs() {
    emit editsWanted();
    const QString path = isEditable() ? textsFileToSave(m_services.files, m_base->fileName()) : QString();
    // Whoever agrees to replace his own file does not mean what a colleague has saved there since.
    if (!path.isEmpty() && !m_base->fileName().isEmpty() && QFileInfo(path) == QFileInfo(m_base->fileName()))
        return saveFile();
    if (path.isEmpty() || !reportSave(path, m_base->save(path)))
        return false;
    // The game would go on showing the texts of the base that was here.
    finishSave(isStored(TTextsDB::databasePath(path)) ? TTextsDB::save(*m_base) : Status());
    return true;
}

bool TextsSession::saveChanges() {
    // Marked before saving, so that a save which is refused, cancelled or fails leaves the base
    // unsaved.
    setUnsaved();
    emit currentChanged();
    return saveFile();
}

void TextsSession::autosaveFile() {
    emit editsWanted();
    if (!isEditable() || !m_unsaved)
        return;
    // When the setting is off, the block is skipped and the save goes ahead without a question.
    if (bool keepAsking = settings::kAutosaveWarning.get()) {
        const Answer answer = m_services.prompts.ask(
            {.text = tr("Autosave was called"),
             .answers = Answer::Ok | Answer::Cancel,
             .informativeText = tr("Do you want to continue and save your project?"),
             .checkBoxText = tr("Show this query every time?(If not autosave will be called without confirmation!)"),
             .checked = &keepAsking});
        // The tick is kept even when the user cancels this save.
        settings::kAutosaveWarning.set(keepAsking);
        if (answer == Answer::Cancel)
            return;
    }
    saveFile();
}

void TextsSession::createTextsFile(const QString& resourceFile, const ResourceFolder& images) {
    const QString path = textsFileToSave(m_services.files);
    if (path.isEmpty())
        return;
    const std::unique_ptr<TTextsFile> base = TTextsFile::newFile(m_services.prompts, m_services.clock);
    base->setResourceFile(resourceFile);
    fillFromResources(*base, images);
    // The new base is written and then opened from disk, so it passes through the same project
    // search and export check as an existing file. If writing fails, the open base stays.
    if (reportSave(path, base->save(path)))
        openTextsOrProject(path);
}

// The pointer leads into the list of frames and holds only until the frames are read again or the
// base is replaced.
const TFrame* TextsSession::findFrame(int id) const {
    const auto found = std::ranges::find(m_frames, id, &TFrame::id);
    return found == m_frames.end() ? nullptr : &*found;
}

bool TextsSession::usesResourceBase(const QString& projectFolder, const QString& baseName) const {
    const QString folder = QDir::cleanPath(projectFolder + '/' + baseName);
    const QString& file = m_base->resourceFile();
    // The resource file named by the texts decides; only without one does the project that names
    // the texts. For folder /p and base name res/main the other side of the comparison is
    // /p/res/main.
    const QString own = file.isEmpty() ? projectResourceFolder(m_base->fileName()) : QFileInfo(file).absolutePath();
    // Texts that stand alone may take their ids from anywhere.
    if (own.isEmpty() || QDir(own) == QDir(folder))
        return true;
    warnError(m_services.prompts,
              tr("This resource belongs to\n%1\nThese texts use the resources of\n%2").arg(folder, own));
    return false;
}

void TextsSession::startAssetComposer() {
    // A copy of a project uses the resources of the original, which only its own file leads to.
    const Result<BaseLocation> resources = findBase(m_projectFile, Base::Resources);
    const bool areElsewhere = resources && !isWithinFolder(m_projectFolder, resources->folder);
    const QString file = areElsewhere ? m_projectFile : QDir::cleanPath(m_projectFolder + "/project.resproj");
    const QStringList project{file, "-1", "0", "id=-1"};
    // The arguments are copied into the callback, since it may run after this method has returned.
    // Without an open base a single empty argument takes the place of the project.
    m_services.link.whenRegistered([this, arguments = m_base ? project : QStringList{QString()}](bool registered) {
        if (!registered || !m_services.link.startEditor(peer::kAssetComposer, programFolder(), arguments))
            reportNoHub();
    });
}

void TextsSession::reportNoHub() {
    warnError(m_services.prompts, tr("The project is not connected to EditorHub."));
}

} // namespace tessarine::texts
