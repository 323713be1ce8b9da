/*
 * Keeps one base's XML document and its file on disk in step while the tree is edited. Loading
 * reads the document, builds the nodes and raises the id counter. Later edits leave a mark in
 * `m_unsaved`, and `autoSave` decides when it is due for `write`, where `save` and `saveOwed`
 * arrive too. Files, folders and models to delete are only queued until a write succeeds, so that
 * deletions follow the stored document instead of running ahead of it.
 */
#include "assetcomposer/base/TRootBase.h"

#include "assetcomposer/base/BaseLoader.h"
#include "assetcomposer/base/FileList.h"
#include "assetcomposer/base/FilesInUse.h"
#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/UnlistedFiles.h"
#include "assetcomposer/base/models/ModelDatabase.h"
#include "assetcomposer/base/resources/AtlasNodes.h"
#include "common/environment/LockedSaves.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/Stamps.h"
#include "common/files/qt/VanishedFolder.h"

#include <QDirIterator>

#include <algorithm>

namespace tessarine::assets {

namespace {

constexpr qint64 kFirstSaveIntervalSeconds = 10;
constexpr qint64 kRetryIntervalSeconds = 60;
constexpr qint64 kBackupIntervalSeconds = 180;
/// Leaves room for new ids, whatever a damaged file says.
constexpr int kHighestStoredId = 1 << 30;

// Division cuts towards zero: 59999 ms give 59, so a 60 second wait is not over yet, and a clock
// set back by under a second gives 0.
qint64 wholeSeconds(const QDateTime& from, const QDateTime& to) {
    constexpr qint64 kMillisecondsPerSecond = 1000;
    return from.msecsTo(to) / kMillisecondsPerSecond;
}

/// A clock that was set back holds nothing up.
bool havePassed(qint64 seconds, const QDateTime& from, const QDateTime& to) {
    const qint64 passed = wholeSeconds(from, to);
    return passed < 0 || passed >= seconds;
}

std::unique_ptr<XmlElement> emptyBase() {
    auto resources = std::make_unique<XmlElement>("resources");
    for (const char* section :
         {"containers", "images", "animations", "sounds", "videos", "fonts", "models", "magicparticles", "configs"})
        resources->append(section);
    resources->setAttribute("max_int_id", 0);
    return resources;
}

/// Whether a base has lost its file. One from Windows may only be spelt with other capitals.
bool holdsLostBase(const QString& directory) {
    // Qt matches these filters without regard to case. A directory that does not exist yields
    // nothing, which lets `load` create a new base.
    const QStringList signs{"*.vova", "*.png", "*.jpg", "*.jpeg"};
    return QDirIterator(directory, signs, QDir::Files, QDirIterator::Subdirectories).hasNext();
}

} // namespace

TRootBase::TRootBase(const QString& name, TProject& project)
    : TResourcesDir(name, &project), m_document{emptyBase()}, m_lastSave(context().clock.now()),
      m_lastBackup(m_lastSave), m_saveIntervalSeconds(kFirstSaveIntervalSeconds) {}

QString TRootBase::baseFilePath() const {
    return directory() + '/' + name() + ".vova";
}

bool TRootBase::isWithinReach() const {
    return !m_document.file.version.exists() || isStored(baseFilePath());
}

bool TRootBase::isOnCaseSensitiveDisk() const {
    // Looks for the same name in capitals: if MAIN.VOVA is found for main.vova, the disk ignores
    // case. The lower-case suffix makes the two spellings differ for every name.
    const QFileInfo file(baseFilePath());
    return file.exists() && !QFileInfo::exists(file.path() + '/' + file.fileName().toUpper());
}

bool TRootBase::readDocument() {
    Result<XmlDocument> stored = XmlDocument::read(baseFilePath(), "resources");
    if (!stored) {
        m_readOnly = true;
        m_document.file.path = baseFilePath();
        reportError(*this, QString("The resource base %1 cannot be read. It is shown empty and will not be saved.\n%2")
                               .arg(name(), reasonOf(stored)));
        return false;
    }
    m_document = *std::move(stored);
    // A stored 2000000000 becomes 1073741824. The clamp in `load` needs this, as its lower bound
    // must not exceed its upper one.
    m_maxIntId = std::min(document().intAttribute("max_int_id"), kHighestStoredId);
    m_validExport = document().intAttribute("valid_export") == 1;
    return true;
}

void TRootBase::load() {
    // Only a place with neither a base file nor pictures gets a new file. A base that has lost its
    // file must not be replaced by an empty one, so it takes the other branch.
    if (!isStored(baseFilePath()) && !holdsLostBase(directory())) {
        m_document.file.path = baseFilePath();
        // The next save tries again, and reports.
        if (makeFolder(directory()))
            (void)m_document.write(baseFilePath(), false);
    } else if (readDocument()) {
        // The tree has to exist before its ids can be compared. The clamp below works as a capped
        // maximum: with a counter of 40, the ids 38 and 57 leave it at 57.
        loadResources(*this);
        // After a merge the counter may lag behind the resources, whose ids must not be given again.
        for (const TBaseResource* resource : all<TBaseResource>())
            m_maxIntId = std::clamp(resource->id(), m_maxIntId, kHighestStoredId);
    }
}

void TRootBase::loadExported() {
    m_readOnly = true;
    if (isStored(baseFilePath()) && readDocument())
        loadAtlases(*this);
}

void TRootBase::linkLastExport(const QString& exportProjectFile) {
    loadAtlasLinks(*this, exportProjectFile);
}

void TRootBase::unlinkLastExport() {
    const std::vector<TResourcesAtlassImg*> links = all<TResourcesAtlassImg>();
    // `all` lists a parent before what lies below it, so going backwards removes inner links
    // before the outer ones that own them.
    for (auto link = links.rbegin(); link != links.rend(); ++link)
        (*link)->parent()->removeChild(**link);
}

void TRootBase::autoSave(Change change) {
    note(change);
    if (!isSaveDue())
        return;
    // Outside a batch, a change other than `Values` is written at once. `Values`, and any change
    // during a batch, wait for the interval, so a run of small edits shares one write.
    if (*m_unsaved != Change::Values && !project().isInBatch())
        write(true, *m_unsaved != Change::Import, Report::Once);
    else if (havePassed(m_saveIntervalSeconds, m_lastSave, context().clock.now()))
        write(*m_unsaved != Change::Values, true, Report::Once);
}

bool TRootBase::mayReplacePictures() {
    const KnownFile& file = m_document.file;
    if (m_readOnly || !file.version.seemsOutdated(file.path) || !file.isOutdated())
        return true;
    if (project().isInBatch() && m_declinedBatch == project().batchNumber())
        return false;
    // `write` asks the user only when there are edits. Without this mark it would keep the other
    // version and ask nothing.
    note(Change::Files);
    // `save` also returns true when the other version was kept, hence the second look at the file.
    if (save() && !file.isOutdated())
        return true;
    m_declinedBatch = project().batchNumber();
    return false;
}

bool TRootBase::isSaveDue() const {
    return owesSave() && (!m_saveFailed || havePassed(kRetryIntervalSeconds, m_lastSave, context().clock.now()));
}

bool TRootBase::write(bool applyContainers, bool notify, Report report) {
    // Taken out before the lock is requested: if the other version stays, these edits are dropped.
    // A failed write puts them back further down.
    const std::optional<Change> edits = std::exchange(m_unsaved, {});
    bool replacesOthers = false;
    // The answer is kept for later, because a version that is about to be overwritten gets a
    // backup however recent the last one is.
    const auto mayReplace = [&] { return replacesOthers = edits && confirmReplacing(); };
    std::unique_ptr<SaveLock> lock = m_readOnly ? nullptr : lockForSaving({&m_document.file, 1}, mayReplace);
    if (!lock) {
        m_undeleted.remember();
        return true;
    }
    const QDateTime start = context().clock.now();
    m_lastSave = start;

    if (notify)
        context().sendSavingState(true);
    const std::vector<ModelTexture> textures = buildFileList(document(), applyContainers);
    if (replacesOthers || havePassed(kBackupIntervalSeconds, m_lastBackup, start))
        backUp();
    // Each step runs only if the one before succeeded, so the first failure is the one reported.
    // The check comes before `makeFolder`, which could otherwise recreate folders of a project
    // that has vanished.
    const Status found = m_document.file.version.exists() ? checkNotVanished(project().folder()) : Status();
    const Status prepared = found ? makeFolder(directory()) : found;
    const Status written = prepared ? m_document.write(baseFilePath(), true) : prepared;
    lock.reset();
    // With an interval of 10, a save of 25 seconds raises it to 50, and a later one of 40 leaves
    // it there. It never shrinks.
    if (const qint64 took = wholeSeconds(start, context().clock.now()); took > m_saveIntervalSeconds)
        m_saveIntervalSeconds = 2 * took;
    // Every save numbers the files anew, and the models find their textures by those numbers.
    if (written && !m_validExport)
        storeFrameIds(textures);
    if (notify)
        context().sendSavingState(false);

    // The first failure finds the flag unset and is reported. The next ones find it set and stay
    // silent under `Report::Once`, until a success clears it.
    const bool isKnown = std::exchange(m_saveFailed, !written) && report == Report::Once;
    if (!written) {
        m_unsaved = edits;
        m_undeleted.remember();
    }
    if (!written && !isKnown)
        reportError(*this, QString("The resource base %1 was not saved.\n%2").arg(name(), reasonOf(written)));
    if (written)
        m_unsavedMoves.clear();
    // Until the write has succeeded, the file on disk may still list what is to be deleted.
    if (written && !(m_undeleted.isEmpty() && m_emptied.isEmpty()))
        removeUndeletedFiles();
    if (written)
        removeDeletedModels();
    if (const QString notice = written ? context().backupNotices.take() : QString(); !notice.isEmpty())
        context().prompts.warn("Asset Composer", QString("The resource base %1 was saved.\n%2").arg(name(), notice));
    return written.ok();
}

void TRootBase::removeLater(const QString& path) {
    m_undeleted.add(path);
    // Otherwise the save follows at once.
    if (m_saveFailed)
        m_undeleted.remember();
}

void TRootBase::undoUnsavedMoves() {
    // Newest first: after a move from a to b and one from b to c, c must return to b before b can
    // return to a.
    while (!m_unsavedMoves.empty()) {
        undoMove(m_unsavedMoves.back());
        m_unsavedMoves.pop_back();
    }
}

void TRootBase::removeUndeletedFiles() {
    // Where the disk ignores case, Ui.png and ui.png are one file, so a resource that uses either
    // spelling must protect it.
    FilesInUse used(project(), isOnCaseSensitiveDisk() ? Qt::CaseSensitive : Qt::CaseInsensitive);
    QStringList left;
    for (const QString& path : m_undeleted.take()) {
        if (isInsideBase(*this, path) && !used.contains(path) && !removeFile(path) && QFileInfo::exists(path))
            left << path;
    }
    // Comes after the files, since a folder may have become empty only through their removal.
    for (const QString& directory : std::exchange(m_emptied, {})) {
        if (isInsideBase(*this, directory))
            (void)removeEmptyFolders(directory);
    }
    if (!left.isEmpty())
        reportError(*this, "These files are not used any more, but could not be deleted:\n" + left.join('\n'));
}

void TRootBase::removeDeletedModels() {
    if (m_deletedModels.isEmpty())
        return;
    if (std::optional<ModelDatabase> database = ModelDatabase::open(project().folder(), context().prompts))
        std::ranges::for_each(m_deletedModels, [&](int id) { database->deleteModel(id); });
    m_deletedModels.clear();
}

void TRootBase::storeFrameIds(const std::vector<ModelTexture>& textures) {
    if (textures.empty())
        return;
    if (std::optional<ModelDatabase> database = ModelDatabase::open(project().folder(), context().prompts))
        database->setFrameIds(textures);
}

bool TRootBase::confirmReplacing() {
    const QString question = QString("The resource base %1 has been changed by another program.\nReplace that version "
                                     "by yours? Otherwise your last edits are dropped.")
                                 .arg(name());
    return context().prompts.confirm("Asset Composer", question, Answer::No);
}

void TRootBase::backUp() {
    // Set even if the backup then fails, so the next routine try waits for the full interval.
    m_lastBackup = m_lastSave;
    BackupPolicy policy = context().backupPolicy();
    policy.subFolder = "assetComposer";
    // One that fails is no reason not to save.
    context().backupNotices.note(baseFilePath(), policy, Backups().createBakFile(baseFilePath(), policy, m_lastSave));
}

bool TRootBase::removeNotAddedResources(const QStringList& files) {
    // Of a base that could not be read, nobody knows which files it uses.
    if (m_readOnly || !save())
        return false;
    // A true result from `save` may mean that the user kept the other version. This tree does not
    // show which files that one uses, so nothing may be deleted by it.
    if (m_document.file.isOutdated()) {
        reportError(
            *this,
            QString("The resource base %1 has been changed by another program. Nothing was removed.").arg(name()));
        return false;
    }
    visitUnlistedFiles(*this, files);
    return true;
}

int TRootBase::nextId() {
    // The document holds the last id given, not the next one: from 40, this stores and returns 41.
    document().setAttribute("max_int_id", ++m_maxIntId);
    return m_maxIntId;
}

void TRootBase::setValidExport(bool valid) {
    if (std::exchange(m_validExport, valid) != valid)
        document().setAttribute("valid_export", valid);
}

void TRootBase::stamp(XmlElement& element) {
    note(Change::Values);
    setValidExport(false);
    element.setAttribute(QStringLiteral("timestamp"), stampOf(context().clock.now(), "yyyy-MM-dd_hh-mm-ss"));
}

QList<int> TRootBase::fontIds() {
    QList<int> ids;
    for (const auto& font : elementsOf(document(), "fonts"))
        ids << font->intAttribute("fntid");
    return ids;
}

} // namespace tessarine::assets
