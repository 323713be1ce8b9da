/*
 * Takes one export from the checks of its settings to the record of its folders. exportProject
 * checks first, then prepares the folder, opens the logs there and goes one of two ways:
 * AssetComposer's run updates atlases in place, and the other runs make a build with a main part,
 * additional packs or both. The parts share m_context, whose platform and folders are set before
 * the work starts. They report by a bool that ends an && chain, while m_abandoned separately
 * remembers a failed copy, since the packs are still tried after other failures of the main part.
 */
#include "export/pipeline/ExportRun.h"

#include "common/environment/Folders.h"
#include "common/environment/Log.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/Stamps.h"
#include "export/assets/atlases/AtlasBuilder.h"
#include "export/assets/output/ResDatWriter.h"
#include "export/assets/output/ResourceIndexWriter.h"
#include "export/assets/output/TextureConversion.h"
#include "export/assets/placement/FilePlacer.h"
#include "export/assets/placement/ScreenPacks.h"
#include "export/assets/resources/ResourceSteps.h"
#include "export/assets/reuse/IncrementalCache.h"
#include "export/assets/reuse/PreviousExport.h"
#include "export/assets/reuse/ReusedResources.h"
#include "export/assets/selection/ResourceSelection.h"
#include "export/assets/state/ExportPaths.h"
#include "export/assets/state/FileWork.h"
#include "export/pipeline/layouts/LayoutFolderWriter.h"
#include "export/pipeline/layouts/ProjectFiles.h"
#include "export/pipeline/packs/AdditionalPacks.h"
#include "export/pipeline/run/ConvertedCopy.h"
#include "export/pipeline/run/SettingsEcho.h"
#include "export/pipeline/run/Steps.h"
#include "project/model/Messages.h"
#include "project/storage/DuplicateIds.h"

#include <QScopeGuard>

namespace tessarine::exporting {

using level::message;
using level::Message;

namespace {

// A pack profile index that asks for none, so exportMainPart accepts it although no profile can be
// selected for it.
constexpr int kNoProfile = -1;

// The constructor puts the result into m_context, so the other methods have to read the settings
// from there and not from what the caller passed.
ExportSettings completed(ExportSettings settings, const level::EditorOptions& editor, RunKind kind) {
    settings.helperPath = editor.exportHelperPath;
    settings.textureTimeLimitMinutes = editor.updateTextureExportTime;
    // A root from the caller wins. When the editor's default is empty too, the root stays empty
    // and checkSettings refuses the run.
    if (settings.exportRoot.isEmpty())
        settings.exportRoot = editor.defaultExportDir;
    if (kind == RunKind::AssetComposer) {
        settings.exportCurrentLayoutOnly = false;
        // This run makes no "res.dat", so its index has to name the folders of all files.
        settings.packResources = false;
    } else if (kind == RunKind::Editor) {
        // exportCurrentLayoutOnly is left as the caller set it, because hasFixedFolder depends on
        // it. The values here keep the incremental copy in convertResources on, and the removal of
        // the packs' resources in selectResources off.
        settings.dontUseForIncrementalExport = false;
        settings.datMaxSize = 0;
        settings.addPacksResourcesExclude = false;
        settings.textsExportType = 1;
        settings.dontPackExternalResources = false;
    }
    return settings;
}

bool mayContinue(Prompts& prompts, const QString& text, const QString& question) {
    return prompts.ask({.text = text, .answers = Answer::Ok | Answer::Cancel, .informativeText = question}) ==
           Answer::Ok;
}

// Resolves a relative path against the current directory and leaves one slash at the end, so names
// can be appended directly. From "/work", "out/../build/" becomes "/work/build/".
QString absoluteFolder(const QString& folder) {
    return QDir::cleanPath(QDir(folder).absolutePath()) + '/';
}

/// Gives the folder's path, or nothing when it cannot be made. No two exports get the same one, though two working
/// copies of a project may be exported to one place at the same time.
QString makeStampedFolder(const QString& start, const Clock& clock) {
    // When the folder for 10-00-00 is taken, the next try is 10-00-01. The stamp may therefore run
    // ahead of the clock.
    for (QDateTime stamp = clock.now();; stamp = stamp.addSecs(1)) {
        const QString folder = start + stampOf(stamp, "_yyyy-MM-dd__hh-mm-ss/");
        // mkdir fails on a folder that exists, so taking a name and testing it are one step. A
        // test before it would leave time for another export to take the same name.
        if (QDir().mkdir(folder))
            return folder;
        // Nothing has the name, so the failure has another cause, such as missing rights. Later
        // stamps would fail as well and the loop would not end.
        if (!QFileInfo::exists(folder))
            return {};
    }
}

/// A run that failed has left its log but no index. Another game's own base may have the name of that index too.
bool holdsExportedAtlases(const QString& folder) {
    // A project.resproj rules the folder out even if an index or a log is there. The path has to
    // end with "/", since names are appended to it.
    return storedNames(folder, "project.resproj").isEmpty() &&
           (QFileInfo::exists(getResourceBasePath(folder + kResourceBaseName)) ||
            QFileInfo::exists(folder + "exportLog.txt"));
}

/// An express export has to know them too: its texts are new, and what it takes over must hold the rest.
bool selectResources(ExportContext& context) {
    // The selection has to be found before the packs' resources can be taken out of it, and that
    // happens only if there are packs and the settings ask for it.
    const ExportSettings& settings = context.settings;
    const bool express = settings.expressExport;
    const bool excludesPacks = hasAdditionalPacks(settings) && settings.addPacksResourcesExclude;
    return runSteps(
        context, {{express ? nullptr : "find resources to export", findResourcesToExport},
                  {express ? nullptr : "remove resources from additional packs", removeLevelResources, excludesPacks},
                  {nullptr, checkTexts}});
}

} // namespace

// m_context is built from m_reporter and m_systemTools, so both must stay declared before it in
// the class. The storage and the host are kept as references and have to outlive the run.
ExportRun::ExportRun(level::ProjectDataManager& storage, ExportHost& host, const ExportSettings& settings, RunKind kind,
                     ToolRunner* tools)
    : m_storage(storage), m_projectOptions(storage.context().settings.project), m_host(host),
      m_reporter(host, storage.context().clock), m_context{.document = storage.context().document,
                                                           .reporter = m_reporter,
                                                           .tools = tools ? *tools : m_systemTools,
                                                           .kind = kind,
                                                           .settings = completed(
                                                               settings, storage.context().settings.editor, kind),
                                                           .projectFile = storage.getProjectFilePath(),
                                                           .resources = storage.resources()} {
    // The list follows the document's order, not that of the names. A name without a layout is
    // dropped silently here; checkSettings is what refuses it. The pointers belong to the
    // document, so its layouts must not be removed during the run.
    for (const auto& layout : m_context.document.layouts()) {
        if (settings.checkedLayoutNames.contains(layout->getName()))
            m_context.layoutsToExport << layout.get();
    }
}

bool ExportRun::exportProject() {
    m_reporter.finish();
    const auto endProgress = qScopeGuard([this] { m_host.progress().finish(); });
    const bool inPlace = m_context.kind == RunKind::AssetComposer;
    // No folder is touched before the settings have passed. prepareCommonFolder works on the paths
    // that makeDatedFolder sets, so the two cannot change places.
    if (!checkSettings() || !(inPlace ? prepareAtlasFolder() : makeDatedFolder() && prepareCommonFolder()))
        return false;

    // The logs lie in the export folder, so they can open only now. What was refused earlier has
    // been shown in a box alone.
    m_reporter.openLogs(exportFolder());
    m_reporter.logStep("Start Export");
    for (const QString& line : settingsEcho(m_context))
        m_reporter.logLine(line);
    // The editor has shown them as it opened the project.
    if (const QString repeated = level::duplicateIdsText(m_storage.context().stored);
        !inEditor() && !repeated.isEmpty())
        m_reporter.warn(QObject::tr("Duplicate IDs list") + '\n' + repeated.trimmed());
    // The result is kept instead of returned at once, because the closing log line and the cleanup
    // are due after a failure too.
    const bool succeeded = inPlace ? updateAtlases() : exportBuild();
    m_reporter.logStep(succeeded ? "End export" : "Export failed");
    m_reporter.closeLogs();
    // Drops what the steps gathered. The folders stay in the context, since the caller may ask for
    // them after the run.
    m_context.state = {};
    return succeeded;
}

// Returns false in every case, so a check can show its reason and end in one statement. It goes to
// the prompts directly, as its callers run before the logs are open.
bool ExportRun::refuse(const QString& text) {
    level::showError(m_host.prompts(), text);
    return false;
}

// Stops at the first problem, so one box is shown. Later code relies on two results: there is a
// current layout, which is dereferenced without another test, and m_context.platform is filled.
bool ExportRun::checkSettings() {
    const ExportSettings& settings = m_context.settings;
    if (!m_context.document.currentLayout())
        return refuse(message(Message::ProjectNotOpen));
    if (settings.exportRoot.isEmpty())
        return refuse(message(Message::SelectExportFolder));
    const PlatformTypeDef* platform = m_storage.context().settings.platforms.platformById(settings.platformTypeId);
    if (!platform)
        return refuse(QObject::tr("There is no platform with the id %1.").arg(settings.platformTypeId));
    m_context.platform = *platform;
    if (!isTextureQuality(settings.textureQuality))
        return refuse(QObject::tr("There is no texture quality %1.").arg(settings.textureQuality));
    if (!isTextureOptimization(settings.textureOptimization))
        return refuse(QObject::tr("There is no texture optimization %1.").arg(settings.textureOptimization));
    // For the current layout alone the names do not matter, so none are checked. Otherwise one
    // unknown name refuses the whole export, even if the others exist. Empty names are passed
    // over.
    for (const QString& name : settings.exportCurrentLayoutOnly ? QStringList() : settings.checkedLayoutNames) {
        if (!name.isEmpty() && !m_context.document.layoutByName(name))
            return refuse(QObject::tr("The project has no layout %1.").arg(name));
    }
    // A list that holds nothing but an empty name passes the loop above and is normally caught
    // here. An export of packs alone needs no layout.
    if (m_context.kind != RunKind::AssetComposer && hasMainPart(settings) && !settings.exportCurrentLayoutOnly &&
        m_context.layoutsToExport.isEmpty())
        return refuse(QObject::tr("No layout was chosen for the export."));
    return true;
}

// Sets the three paths that the later steps build on: the export folder, its resource folder and
// the folder of the build. Only the editor's default build goes to a fixed place; the others get a
// new folder below the root.
bool ExportRun::makeDatedFolder() {
    if (hasFixedFolder()) {
        m_context.exportFolder = absoluteFolder(folderToWriteIn(systemDir()) + level::kDefaultExportFolder);
    } else {
        const QString root = absoluteFolder(m_context.settings.exportRoot);
        // The path of a new run is empty until here. It stays so if the root cannot be made, and
        // becomes so if the stamped folder cannot, so one test below covers both.
        if (makeFolder(root))
            m_context.exportFolder = makeStampedFolder(root + m_storage.paths().baseName(), m_storage.context().clock);
        if (exportFolder().isEmpty())
            return refuse(message(Message::ProjectFolderNotCreated));
    }
    m_context.exportResourceDir = exportFolder() + "common/" + kResourceBaseName;
    m_exportPvrFolder = getIncrementalExportFolder(m_context);
    // The condition has to match the calls of recordEnd in exportBuild. A build of packs alone
    // outside the editor never gets there, so it would stay listed as unfinished.
    if (!hasFixedFolder() && (hasMainPart(m_context.settings) || inEditor()))
        recordStart();
    return true;
}

// An express export makes no resources of its own and takes them over later, in exportLayouts, so
// it needs neither the cleaning nor the new folders.
bool ExportRun::prepareCommonFolder() {
    if (m_context.settings.expressExport)
        return true;
    // Both folders are there already when the default build runs again.
    if (!cleanCommonFolder(exportFolder()) || !removeFolder(m_exportPvrFolder))
        return refuse(message(Message::CommonFolderNotCleared));
    // This folder lies inside "common", so making it first gives the resource project below a
    // place to be written to.
    if (!makeFolder(m_context.exportResourceDir))
        return refuse(message(Message::BaseFolderNotCreated));
    return level::createResourceProjectFile(exportFolder() + "common", kResourceBaseName, m_host.prompts());
}

// Checks the folder before the context gets its paths, so after a refusal exportFolder() does not
// name a folder that this run may not use.
bool ExportRun::prepareAtlasFolder() {
    const QString folder = absoluteFolder(m_context.settings.exportRoot);
    // This run deletes and replaces files in its folder, which the caller is free to choose.
    if (isWithinFolder(folder, m_context.projectFile) || isWithinFolder(folder, m_context.resources.resourceBaseFile()))
        return refuse(QObject::tr("The export folder must not hold the project.\n%1").arg(folder));
    // It lies where a stranger's archive may have put it, and its files are replaced unasked.
    if (entryKind(toPath(QDir::cleanPath(folder))) == EntryKind::Link)
        return refuse(folder + " is a link");
    // Whoever shares it may put new ones there.
    confineLinks(toPath(folder));
    // The link has to go before the test below, which would otherwise look at the content of the
    // folder it leads to.
    const QString resourceDir = folder + kResourceBaseName;
    removeLink(toPath(resourceDir));
    // A missing folder counts as empty and passes. One that holds a few images but has neither
    // index nor log beside it is refused; with a log it passes as the rest of a failed run.
    if (!QDir(resourceDir).isEmpty() && !holdsExportedAtlases(folder))
        return refuse(QObject::tr("The export folder holds files that are not exported atlases.\n%1").arg(resourceDir));
    if (const Status own = removeLinksWithin(toPath(resourceDir)); !own)
        return refuse(reasonOf(own));
    m_context.exportFolder = folder;
    m_context.exportResourceDir = resourceDir;
    if (!makeFolder(folder))
        return refuse(message(Message::ProjectFolderNotCreated));
    // An express run exports no atlases, so it does not create the folder for them.
    return m_context.settings.expressExport || makeFolder(m_context.exportResourceDir) ||
           refuse(message(Message::BaseFolderNotCreated));
}

// Works on the current layout alone, with a pack profile selected for the time of the steps. An
// express run skips the steps and only reloads the resource base and tidies up.
bool ExportRun::updateAtlases() {
    const ExportSettings& settings = m_context.settings;
    // Has to be read before the steps, which delete and replace what the last run left. The
    // deletion compares the new selection with it.
    const PreviousExport previous = loadPreviousExportBase(m_context);
    updateResourceBase();
    level::Layout& layout = *m_context.document.currentLayout();
    layout.selectPackProfile(settings.packProfileIndex);

    const auto deleteUnneeded = [&](ExportContext& context) { return deleteUnneededAtlasses(context, previous); };
    // Atlases can be judged unneeded only once the resources are selected. The index is saved
    // last, so a run that fails earlier leaves none that names atlases it did not make.
    const bool updated =
        settings.expressExport ||
        runSteps(m_context, {{"find resources to export", findResourcesToExport},
                             {"Delete unneded atlasses", deleteUnneeded},
                             {"init resources for export", initResourcesForExport},
                             {"export graphic", exportImages},
                             {"export hitmasks", exportHitMasks},
                             {"export sound", exportSounds},
                             {"export configs", exportConfigs},
                             {"export video", exportVideos},
                             {"export font", exportFonts},
                             {"export MP", exportParticles},
                             {"export 3D", copyModelsDatabase},
                             {"create texture atlasses", atlasStep(settings.imgColorCorrosion), settings.makeTextures},
                             {"move resources to export root", moveAtlasses},
                             {"save vova", saveResourceBase}});
    // Undoes selectPackProfile after failed steps as well, which is why their result waits in a
    // variable.
    layout.restorePackIds();
    tidyFolder(m_context.exportResourceDir);
    return updated;
}

// The main part and the packs succeed or fail on their own, but the build counts as successful
// only if all requested parts do.
bool ExportRun::exportBuild() {
    const ExportSettings& settings = m_context.settings;
    if (hasAdditionalPacks(settings) && !hasChosenPacks(m_context))
        return false;
    const bool withMainPart = hasMainPart(settings);
    // Asked once for both parts. After a Cancel the packs are skipped, and exportMainPart ends
    // before its steps.
    const bool masksConfirmed = !settings.updateImgMasks || askToUpdateMasks();
    // Without a main part the result starts as the answer about the masks, so a cancelled export
    // of packs alone is reported as failed.
    bool succeeded = withMainPart ? exportMainPart(masksConfirmed) : masksConfirmed;
    // Recorded before the packs start: a failure there does not make the finished main part count
    // as unfinished.
    if (succeeded && withMainPart)
        recordEnd();

    if (hasAdditionalPacks(settings) && masksConfirmed && !m_abandoned) {
        // The main part has worked on these resources, so the packs start from a fresh load. For
        // packs alone this is the first load with the platform's tag.
        m_context.resources.loadResourceBase(m_host.prompts(), level::ProjectResources::Reload::Always,
                                             m_context.platform.tag());
        // exportPacks stands on the left of && so that it runs even after a failed main part. If
        // that failed and the packs succeed, true && false still gives false.
        succeeded = AdditionalPacks(m_context, m_exportPvrFolder).exportPacks() && succeeded;
    }
    if (succeeded && !withMainPart && inEditor())
        recordEnd();
    return succeeded;
}

// The box holds the export until the user confirms that the masks are updated. The resource base
// is loaded after this in both parts, so the new masks are picked up.
bool ExportRun::askToUpdateMasks() {
    m_host.callAssetComposer({}, true);
    return mayContinue(m_host.prompts(), QObject::tr("Run asset composer to update masks.Wait for it to update."),
                       QObject::tr("Do you want to continue export?"));
}

// Reloads the base, selects the profiles, makes and converts the resources, and writes the layouts
// last. The layouts are skipped when anything before them failed.
bool ExportRun::exportMainPart(bool masksConfirmed) {
    updateResourceBase();
    level::Layout& layout = *m_context.document.currentLayout();
    const int packProfile = m_context.settings.packProfileIndex;
    // With two saved profiles, index 3 is not found and checkProfiles stops the export, whereas -1
    // passes as no profile.
    const bool profileFound = layout.selectPackProfile(packProfile) || packProfile == kNoProfile;
    layout.selectPreloadProfile(m_context.settings.preloadProfileIndex);
    // Runs on every return, but not before exportLayouts has finished, because the layout files
    // are to be written with the selected profiles.
    const auto restoreScreens = qScopeGuard([&] {
        layout.restorePackIds();
        layout.restorePreloadIds();
    });

    // The editor skips the check of the profiles. An express export only selects resources here;
    // their files come from the previous export in exportLayouts.
    const bool exported =
        masksConfirmed && (inEditor() || checkProfiles(profileFound)) &&
        runSteps(m_context, {{"check pack screens", prepareScreenPackFolders}}) &&
        (m_context.settings.expressExport ? selectResources(m_context) : exportResources() && convertResources());
    tidyFolder(exportFolder() + "common");
    return exported && exportLayouts();
}

// Loads anew even if a base is loaded already. It needs the platform's tag, so checkSettings must
// have run.
void ExportRun::updateResourceBase() {
    m_context.resources.loadResourceBase(m_host.prompts(), level::ProjectResources::Reload::Always,
                                         m_context.platform.tag());
    m_reporter.logStep("Update resource base");
}

// Shows one box at most, and the packs profile goes first. The preload index counts from zero:
// with two profiles 1 is found and 2 is not.
bool ExportRun::checkProfiles(bool packProfileFound) {
    const bool preloadProfileFound =
        m_context.settings.preloadProfileIndex < m_context.document.currentLayout()->getPreloadProfiles().size();
    if (!packProfileFound)
        m_host.prompts().inform(
            {}, QObject::tr("Selected Packs Profile is not saved.\n Please save project and restart export"));
    else if (!preloadProfileFound)
        m_host.prompts().inform(
            {}, QObject::tr("Selected Preload Profile is not saved.\n Please save project and restart export"));
    return packProfileFound && preloadProfileFound;
}

// Makes the unconverted resources. Atlases come after the single kinds of resources, the move
// after the packing of screens, and the index at the end, when the files are in place.
bool ExportRun::exportResources() {
    const ExportSettings& settings = m_context.settings;
    return selectResources(m_context) &&
           runSteps(m_context,
                    {{"init resources for export", initResourcesForExport},
                     {"export graphic", exportImages},
                     {"export hitmasks", exportHitMasks},
                     {"export sound", exportSounds},
                     {"export config", exportConfigs, !inEditor()},
                     {"export video", exportVideos},
                     {"export font", exportFonts},
                     {"export MP", exportParticles},
                     {"export 3D", copyModelsDatabase},
                     {"check for shared scenes", checkResourceReferenceDuplicates},
                     {"create texture atlasses", atlasStep(settings.imgColorCorrosion), settings.makeTextures},
                     {"pack screens", packScreens},
                     {"move resources to export root", moveAtlasses},
                     {"save vova", [this](ExportContext&) { return saveVova(); }}});
}

// If the copy fails, the packs are given up too. If only the index cannot be saved, they are still
// tried.
bool ExportRun::saveVova() {
    // The copy comes first: writing a resource base also changes the models database beside it.
    if (!abandonUnless(copyExportedResources(m_context, m_exportPvrFolder)) || !saveResourceBase(m_context))
        return false;
    // The resource folder lies in "common", so one step up leads to the resource project that
    // prepareCommonFolder made there.
    const QString resourceProject = m_context.exportResourceDir + "/../project.resproj";
    m_projectOptions.lastResourceExportProjectPath = resourceProject;
    writeProjectOptions();
    if (!m_context.settings.assetComposerReadMode)
        return true;
    m_host.callAssetComposer(resourceProject, false);
    // A Cancel ends the step with false, so neither the conversion nor the layouts follow. It does
    // not count as a failed copy, so additional packs still go ahead.
    return mayContinue(m_host.prompts(), QObject::tr("Run asset composer read mode."),
                       QObject::tr("Do you want to continue?"));
}

// Works on the copy that saveVova made, so the export folder keeps the unconverted files. The
// incremental copy is taken before the files go into the dat, and the index is written last, when
// packing can no longer change what it describes.
bool ExportRun::convertResources() {
    const ExportSettings& settings = m_context.settings;
    const QString folder = getIncrementalResourceFolder(m_context);
    return runSteps(m_context,
                    {{settings.incrementalExport ? "copy resources from incremental export folder" : nullptr,
                      stepOn(copyResourcesFromIncrementalExport, m_exportPvrFolder)},
                     {"pack resources", stepOn(transformTextures, folder)},
                     {"copy current export to incremental export folder",
                      stepOn(saveIncrementalExportCopy, m_exportPvrFolder), !settings.dontUseForIncrementalExport},
                     {"pack resources in dat", stepOn(packAllResourcesRelease, folder), settings.packResources},
                     {"save new vova", stepOn(saveResourceBaseTo, getResourceBasePath(folder))}});
}

bool ExportRun::exportLayouts() {
    const bool express = m_context.settings.expressExport;
    // Has to be read before recordEnd, which can replace the recorded path with that of this run.
    const PlatformExportPaths previous = m_projectOptions.getExportPath(m_context.platform.nm);
    LayoutFolderWriter layouts(m_context, express ? previous.lastProjectPath : QString());

    // The order matters: first the files are copied, then the selection is checked against them,
    // and only then do the new layouts get the old images. saveLayouts must have written those
    // layouts before.
    const auto takeOver = [&](ExportContext& context) {
        return abandonUnless(copyPreviousResources(context, previous, m_exportPvrFolder)) &&
               holdsSelectedResources(context) && layouts.updateLayoutJson();
    };
    // The platform folders are copied last, so the build gets layout.json with the images already
    // put in.
    return runSteps(m_context, {{"save layout and lvl files", [&](ExportContext&) { return layouts.saveLayouts(); }},
                                {"copy prev export resources", takeOver, express}}) &&
           abandonUnless(copyPlatformFolders(m_context, m_exportPvrFolder));
}

// Only ever sets the flag, so a later successful copy does not hide an earlier failure from
// exportBuild.
bool ExportRun::abandonUnless(bool copied) {
    m_abandoned |= !copied;
    return copied;
}

// Written to disk at once, so a run that breaks off midway stays listed as unfinished.
void ExportRun::recordStart() {
    m_projectOptions.unfinishedExportPaths << exportFolder();
    m_projectOptions.unfinishedExportPVRPaths << m_exportPvrFolder;
    writeProjectOptions();
}

void ExportRun::recordEnd() {
    // Only a full main part becomes the source for later express exports. An express run or packs
    // alone leave the earlier path in place.
    if (hasMainPart(m_context.settings) && !m_context.settings.expressExport)
        m_projectOptions.setExportPath(m_context.platform.id, {exportFolder(), m_exportPvrFolder});
    // Takes away the last entries, which are those that recordStart appended. Nothing may append
    // others in between. The fixed folder was never added, so removing here would take another
    // run's entry.
    if (!hasFixedFolder()) {
        m_projectOptions.removeLastExportPath();
        m_projectOptions.removeLastExportPVRPath();
    }
    writeProjectOptions();
}

// A failure is only logged, since the export itself does not depend on these options being saved.
void ExportRun::writeProjectOptions() {
    if (const Status written = m_projectOptions.writeEditorOptions(); !written)
        writeLog(reasonOf(written));
}

} // namespace tessarine::exporting
