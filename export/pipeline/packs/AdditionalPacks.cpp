/*
 * Exports the chosen additional packs one after another, each into an archive of its own.
 * exportPack selects what the levels of a pack use, runs the resource steps on it and finishes in
 * one of two ways: for the editor, or as a download that is entered in m_config. A pack has an
 * export side and a converted side, and its archive is made from the converted one. The paths of
 * both sides follow the current pack number in the context's state, which therefore has to be set
 * before they are asked for.
 */
#include "export/pipeline/packs/AdditionalPacks.h"

#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "export/assets/output/ResDatWriter.h"
#include "export/assets/output/ResourceIndexWriter.h"
#include "export/assets/output/TextureConversion.h"
#include "export/assets/output/ZipArchive.h"
#include "export/assets/placement/FilePlacer.h"
#include "export/assets/placement/ScreenPacks.h"
#include "export/assets/resources/ResourceSteps.h"
#include "export/assets/selection/ResourceSelection.h"
#include "export/assets/state/ExportPaths.h"
#include "export/assets/state/FileWork.h"
#include "export/pipeline/layouts/ProjectFiles.h"
#include "export/pipeline/run/ConvertedCopy.h"
#include "export/pipeline/run/Steps.h"
#include "export/pipeline/texts/BuildTexts.h"
#include "project/model/Messages.h"
#include "textcomposer/base/Errors.h"
#include "textcomposer/base/storage/TTextsDB.h"

#include <QDir>

namespace tessarine::exporting {

using level::message;
using level::Message;

namespace {

constexpr char kPackPrefix[] = "pack_";
constexpr char kPacksFolder[] = "common/additional_packs";

/// Any name without the prefix and without a number stands for pack 0.
std::optional<int> packNumber(const QString& name) {
    // "pack_12" gives 12. "pack_x" has the prefix but no number and gives nothing. "intro" has
    // neither, and gives the 0 that toInt returns when it fails.
    bool isNumber = false;
    const int number = QString(name).remove(kPackPrefix).toInt(&isNumber);
    return isNumber || !name.contains(kPackPrefix) ? std::optional(number) : std::nullopt;
}

bool renameFile(ExportContext& context, const QString& from, const QString& to) {
    // Without this, the removal below would delete the very file that is to be kept.
    if (from == to)
        return true;
    removeFile(to);
    return moveFile(from, to) || context.reporter.fail(message(Message::FileNotCopied).arg(from, to));
}

} // namespace

QString packName(int number) {
    return kPackPrefix + QString::number(number);
}

QStringList collectPackNames(const level::ProjectDocument& document, const QString& projectFolder) {
    QStringList names;
    if (const level::Layout* layout = document.currentLayout()) {
        for (const level::LevelEntry& entry :
             level::readLevelConfigs(projectFolder, document.screensInTreeOrder(*layout)))
            names << packName(entry.pack);
    }
    // Levels in the packs 2, 0 and 2 give "pack_2" and "pack_0". Without a current layout the list
    // is empty.
    names.removeDuplicates();
    return names;
}

bool hasChosenPacks(ExportContext& context) {
    // The known packs come from these configurations, so the warning of a missing one goes ahead
    // of a complaint about an unknown pack that it may have caused.
    warnOfUnusable(context.reporter, context.projectFolder(), level::levelConfigsOf(currentScreens(context)));
    const QStringList packs = collectPackNames(context.document, context.projectFolder());
    // This can be meant: the packs may be exported on their own.
    if (context.settings.checkedPackNames.isEmpty())
        context.reporter.warn(QObject::tr("No additional packs were chosen, so the build has none of their levels."));
    for (const QString& name : context.settings.checkedPackNames) {
        const std::optional<int> number = packNumber(name);
        // Compared by number, so a name such as "intro" is accepted when the project has a pack 0.
        if (!name.isEmpty() && !(number && packs.contains(packName(*number))))
            return context.reporter.fail(QObject::tr("The project has no pack %1.").arg(name));
    }
    return true;
}

// The packing folder is built from m_pvrFolder, as the parameter has been moved from by then; that
// member must stay declared before m_packingFolder.
AdditionalPacks::AdditionalPacks(ExportContext& context, QString pvrFolder)
    : m_context(context), m_pvrFolder(std::move(pvrFolder)),
      m_packingFolder(m_pvrFolder + '/' + kPacksFolder + '/' + kResourceBaseName),
      m_levels(level::readLevelConfigs(context.projectFolder(), currentScreens(context))) {
    // No slash is added here, so exportFolder has to end with one, unlike m_pvrFolder.
    context.exportResourceDir = context.exportFolder + kPacksFolder + '/' + kResourceBaseName;
    // A reference into the shared context: these values replace the user's choices for whatever
    // runs with this context afterwards.
    ExportSettings& settings = context.settings;
    settings.releaseMode = true;
    settings.packResources = true;
    settings.packDynamicResources = true;
    settings.makeTextures = true;
    settings.convertToPvr = true;
    settings.dontUseForIncrementalExport = true;
    settings.incrementalExport = false;
}

QString AdditionalPacks::exportSide() const {
    return packFolder(m_context.exportResourceDir, m_context.state.currentPackNumber);
}

QString AdditionalPacks::convertedSide() const {
    return packFolder(m_packingFolder, m_context.state.currentPackNumber);
}

QString AdditionalPacks::archiveFolder() const {
    // The number follows the base name directly, and zipDownloadable makes this folder's name part
    // of the download's address.
    return m_packingFolder + QString::number(m_context.state.currentPackNumber);
}

bool AdditionalPacks::exportPacks() {
    ExportReporter& reporter = m_context.reporter;
    if (!inEditor())
        reporter.logLine(m_config.levelsText());
    bool allExported = true;
    for (const QString& name : m_context.settings.checkedPackNames) {
        // Does not short-circuit, so a pack that fails does not keep the next ones from being
        // exported.
        allExported &= exportPack(packNumber(name).value_or(0));
        tidyFolder(m_context.exportFolder + "common");
        tidyFolder(m_pvrFolder + "/common");
        // saveVova and saveTexts set m_abandoned for failures that end the whole run. It then
        // stops before the configuration is written.
        if (m_abandoned || reporter.cancelled())
            return false;
    }
    if (inEditor())
        return allExported;

    reporter.logLine(m_config.text());
    // The configuration is written even if a pack failed, but the packs are moved beside the main
    // part only when every one succeeded.
    return writeBuildFile(m_context, m_pvrFolder + "/common/dynamic_conf.sj", m_config.stored()) && allExported &&
           (!hasMainPart(m_context.settings) || movePacksIntoCommon());
}

bool AdditionalPacks::exportPack(int number) {
    // Replaces the whole state, so that nothing selected or exported for the previous pack gets
    // into this one. It must come first, as the selection and all folder names below depend on the
    // number.
    m_context.state = {.screenPacksUsed = true, .currentPackNumber = number};
    selectResources();
    // An express export has taken over this pack as it was.
    for (const QString& folder : {exportSide(), convertedSide(), archiveFolder()}) {
        if (!succeeded(m_context, removeFolder(folder), message(Message::ExportFolderNotCreated).arg(folder)))
            return false;
    }
    // Just the export side is made here. The converted side is filled by the copy in saveVova.
    for (const QString& folder : {m_context.exportResourceDir, exportSide()}) {
        if (!succeeded(m_context, makeFolder(folder), message(Message::ExportFolderNotCreated).arg(folder)))
            return false;
    }
    return exportResources() && (inEditor() ? finishArchive() : finishDownloadable());
}

void AdditionalPacks::selectResources() {
    const int pack = m_context.state.currentPackNumber;
    m_levelFiles.clear();
    for (const level::LevelEntry& entry : m_levels) {
        // m_levels holds the levels of all packs, read once in the constructor.
        if (entry.pack == pack)
            m_levelFiles << entry.file;
    }
    m_levelFiles.removeDuplicates();

    ExportSelection& selection = m_context.state.selection;
    // Ties an image or sound to this pack when the list reports it as newly added.
    const auto select = [&](level::IdList& list, const QList<int>& ids) {
        for (const int id : ids) {
            if (list.add(id))
                selection.resourcePackMap.insert(id, pack);
        }
    };
    for (const QString& file : m_levelFiles) {
        const level::LevelResources used = level::readLevelResources(m_context.projectFolder(), file);
        select(selection.images, used.images);
        select(selection.sounds, used.sounds);
        // A text brings its own images and sounds: a level that names just text 5, which shows
        // image 8, selects image 8 too.
        for (const int id : used.texts) {
            selection.texts.add(id);
            const level::TextInfo text = m_context.resources.texts.texts.value(id);
            select(selection.images, text.imageIds);
            select(selection.sounds, text.soundIds);
        }
    }
}

bool AdditionalPacks::exportResources() {
    // The order matters: saveVova copies the export side, so the atlases must be made and moved
    // before it, and the textures are transformed in the converted copy, which does not exist
    // earlier.
    return runSteps(m_context, {{nullptr, checkTexts},
                                {"init resources for export packs", initResourcesForExport},
                                {"export graphic packs", exportImages},
                                {"export hitmasks packs", exportHitMasks},
                                {"export sound packs", exportSounds},
                                {"export config packs", exportConfigs, !inEditor()},
                                {"create texture atlasses packs", atlasStep(false)},
                                {"pack screens packs", packScreens},
                                {"move resources to export root packs", moveAtlasses},
                                {"save vova packs", [this](ExportContext&) { return saveVova(); }},
                                {"pack resources", stepOn(transformTextures, m_packingFolder)}});
}

bool AdditionalPacks::saveVova() {
    // Without a main part, the first pack makes the converted copy.
    m_abandoned = !(QFileInfo::exists(m_pvrFolder) ? copyExportFolder(m_context, exportSide(), convertedSide())
                                                   : copyExportedResources(m_context, m_pvrFolder));
    // Saved after the copy, so this resource base belongs to the export side alone, into which it
    // is moved. The converted side gets its own from saveResourceBaseTo in the finishing steps.
    return !m_abandoned && saveResourceBase(m_context) &&
           renameFile(m_context, getResourceBasePath(m_context.exportResourceDir), getResourceBasePath(exportSide()));
}

bool AdditionalPacks::saveTexts() {
    if (!m_context.resources.textLocation.isSet() || m_context.state.selection.texts.isEmpty())
        return true;
    // An editor's pack gets the texts database itself on both sides; other packs get an XML of the
    // selected texts.
    if (inEditor())
        return copyTextsDatabase(m_context, exportSide()) && copyTextsDatabase(m_context, convertedSide());

    const std::unique_ptr<XmlElement> selected = readSelectedTexts(m_context, SystemTexts::SelectedOnly);
    // Unreadable texts abandon the whole run, whereas a failed save below fails this pack alone.
    m_abandoned = !selected;
    const QString name = QString("/%1.xml").arg(kTextBaseName);
    if (!selected)
        return false;
    for (const QString& folder : {exportSide(), convertedSide()}) {
        if (const Status saved = texts::TTextsDB::save(folder + name, *selected); !saved) {
            texts::warnError(m_context.reporter.host().prompts(), reasonOf(saved));
            return false;
        }
    }
    // The converted file is the one entered as an asset, because "res.dat" is packed from that
    // side.
    m_context.state.addAsset(texts::TTextsDB::databasePath(convertedSide() + name));
    return true;
}

bool AdditionalPacks::copyLevels() {
    const QString projectFolder = m_context.projectFolder();
    QHash<QString, QString> levelOfName;
    for (const QString& file : m_levelFiles) {
        // A pack is flat: a level lies in it under its name alone.
        const std::optional<QString> source = containedPath(projectFolder, file);
        // A level without a path inside the project keeps its name as given. copyBuildFile then
        // passes over it as missing, and the warning after the loop reports it.
        const QString from = source ? QFileInfo(*source).path() : projectFolder;
        const QString name = source ? QFileInfo(*source).fileName() : file;
        // m_levelFiles has no duplicates, so a known name means two different files: "a/one.lvl"
        // and "b/one.lvl" would both become "one.lvl".
        if (levelOfName.contains(name))
            return m_context.reporter.fail(
                QObject::tr("Two levels of one pack have the same file name:\n%1\n%2").arg(levelOfName[name], file));
        levelOfName.insert(name, file);
        if (!copyBuildFile(m_context.reporter, name, from, {exportSide(), convertedSide()}))
            return false;
        // copyBuildFile also succeeds for a missing file, so the copy must be seen on the disk
        // before it becomes an asset.
        if (!inEditor() && QFileInfo::exists(convertedSide() + '/' + name))
            m_context.state.addAsset(convertedSide() + '/' + name);
    }
    warnOfUnusable(m_context.reporter, projectFolder, m_levelFiles);
    return true;
}

/// Everything, the resource base included, goes into the pack's "res.dat".
bool AdditionalPacks::finishDownloadable() {
    const QString index = getResourceBasePath(convertedSide());
    m_context.state.currentPackVovaPath = index;
    keepImagesExternal(m_context, m_packingFolder);
    // Texts and levels come before the packing, since they enter themselves as assets, and so does
    // the resource base, which is to lie within "res.dat".
    return saveTexts() && copyLevels() &&
           runSteps(m_context, {{"save new vova", stepOn(saveResourceBaseTo, index)},
                                {"pack resources in dat", stepOn(packAllResourcesRelease, m_packingFolder)}}) &&
           zipDownloadable();
}

bool AdditionalPacks::zipDownloadable() {
    const QDir folder(convertedSide());
    // Taken before the renaming, as it becomes part of the new name. A digest "ab12" would give
    // "res_ab12.dat" in "ab12.zip", so changed content gets a new name.
    const QString digest = level::getFileMd5(folder.filePath("res.dat"));
    const QString datName = QString("res_%1.dat").arg(digest);
    const QString dat = folder.filePath(datName);
    const QDir archives(archiveFolder());
    const QString archive = archives.filePath(digest + ".zip");
    if (!renameFile(m_context, folder.filePath("res.dat"), dat) ||
        !succeeded(m_context, makeFolder(archives.path()), message(Message::NamedFileNotOpen).arg(archive)) ||
        !succeeded(m_context, writeZip(archive, {dat}), message(Message::NamedFileNotOpen).arg(archive)))
        return false;
    // Gathered while the unpacked file still exists, because its size is read from the disk. The
    // digest is that of the data file, not of the archive.
    m_config.addPack({.number = m_context.state.currentPackNumber,
                      .url = QString("%1/%2.zip").arg(archives.dirName(), digest),
                      .archiveSize = QFileInfo(archive).size(),
                      .md5 = digest,
                      .datName = datName,
                      .datSize = QFileInfo(dat).size()});
    removeFile(dat);
    return true;
}

/// The editor's packs hold their resource base, texts and levels beside "res.dat".
bool AdditionalPacks::finishArchive() {
    // "res.dat" is packed first here, and the resource base, texts and levels are written after it
    // so that they stay separate files.
    return runSteps(m_context, {{"pack resources in dat", stepOn(packAllResourcesRelease, m_packingFolder)},
                                {"save new vova", stepOn(saveResourceBaseTo, getResourceBasePath(convertedSide()))}}) &&
           saveTexts() && copyLevels() && zipArchive();
}

bool AdditionalPacks::zipArchive() {
    const QDir folder(convertedSide());
    QStringList files;
    // Listed before the archive is made, so it neither contains itself nor is removed with its
    // sources below.
    for (const QString& name : folder.entryList(QDir::Files))
        files << folder.filePath(name);
    const QString archive = folder.filePath("pack_arch.zip");
    if (!succeeded(m_context, writeZip(archive, files), message(Message::NamedFileNotOpen).arg(archive)))
        return false;
    // The digest is that of the finished archive, which therefore gets a temporary name first.
    // Pack 3 ends up as "3_", the digest and ".zip".
    const QString name = QString("%1_%2.zip").arg(m_context.state.currentPackNumber).arg(level::getFileMd5(archive));
    if (!succeeded(m_context, makeFolder(archiveFolder()), message(Message::NamedFileNotOpen).arg(name)) ||
        !renameFile(m_context, archive, archiveFolder() + '/' + name))
        return false;
    for (const QString& file : files)
        removeFile(file);
    return true;
}

bool AdditionalPacks::movePacksIntoCommon() {
    const QString packs = m_pvrFolder + '/' + kPacksFolder;
    const QString common = m_pvrFolder + "/common";
    // Matches the archives that zipDownloadable makes, named by the 32 hexadecimal digits of an
    // MD5, and leaves other files alone.
    const QString archiveName = QString("[0-9a-f]").repeated(32) + ".zip";
    for (const QString& pack : QDir(packs).entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        const QDir takenOver(common + '/' + pack);
        // An earlier archive of a pack exported anew has to go: with another digest it would stay
        // beside the new one, and with the same digest it would make the copy below fail.
        for (const QString& archive : takenOver.entryList({archiveName}, QDir::Files))
            removeFile(takenOver.filePath(archive));
    }
    // Nothing of the main part may be replaced.
    Status moved = copyFolder(packs, common, IfExists::Fail);
    // The source is removed only after a complete copy, so a failed one loses no pack.
    if (moved)
        moved = removeFolder(packs);
    return succeeded(m_context, moved, message(Message::ExportFolderNotCopied).arg(packs, common));
}

} // namespace tessarine::exporting
