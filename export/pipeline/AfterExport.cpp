/*
 * Does what can follow a finished export: starts a build script, gathers a build into one folder
 * that can be played, and adds the Windows player to such a folder. The playable folder is made
 * anew each time, from the build first, then from the project and, for fonts that it lacks, from
 * the programs' folder. `addWindowsPlayer` works on the finished folder and so comes after
 * `makePlayableFolder`. In both, the first failure skips the remaining steps and is what the
 * caller gets.
 */
#include "export/pipeline/AfterExport.h"

#include "common/environment/Folders.h"
#include "common/environment/Scripts.h"
#include "common/environment/XmlDocuments.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "export/pipeline/layouts/ProjectFiles.h"
#include "export/pipeline/run/ConvertedCopy.h"
#include "project/model/Messages.h"
#include "project/storage/project/ViewerFiles.h"

namespace tessarine::exporting {

namespace {

/// One for each size of the window that has its own, beside the common one.
QStringList viewerXmls(const QString& projectFolder) {
    // "viewer.xml" is listed even if the project has none, so that `writeViewerXml` gets to make
    // up for it.
    return QStringList{"viewer.xml"} + QDir(projectFolder).entryList({"viewer_*_*.xml"}, QDir::Files);
}

Status writeViewerXml(const QString& folder, const QString& projectFolder, const QString& name, Prompts& prompts) {
    const auto root = openXmlDocument(projectFolder + '/' + name, prompts, IfMissing::Silent, getAppNameSuffix());
    if (!root)
        return level::ensureViewerXml(folder, {}, prompts);
    XmlElement& start = root->ensureChild("default");
    // Keeps the project's value and writes "0" where there is none. What else the document holds
    // is carried over unchanged.
    start.setAttribute("scr", start.attribute("scr", "0"));
    start.setAttribute("prj", level::kViewerProjectFileName);
    // A build has one layout, whichever the project was last run with.
    start.setAttribute("lay", 0);
    return writeFile(folder + '/' + name, toXml(*root, {.standaloneNo = true}), Durability::Derived);
}

/// Windows looks for a program's libraries beside it first, and what lies there is the project's.
Status removeLibraries(const QString& folder) {
    // QDir leaves out hidden and system files unless asked for them. The pattern ignores case, so
    // "A.DLL" is found as well.
    for (const QString& name : QDir(folder).entryList({"*.dll"}, QDir::Files | QDir::Hidden | QDir::System)) {
        if (!removeFile(folder + '/' + name))
            return failure("Cannot remove " + folder + '/' + name);
    }
    return {};
}

} // namespace

void launchBuildScript(const QString& name, const PlatformTypeDef& platform, ProcessStarter& starter,
                       Prompts& prompts) {
    const QString folder = systemDir() + "scripts";
    if (!starter.startDetached({folder + '/' + name + kScriptSuffix, {platform.os, platform.pv}, folder}))
        level::showError(prompts, level::message(level::Message::ScriptNotStarted));
}

Result<QString> makePlayableFolder(const QString& buildFolder, const QString& layoutFolderName,
                                   const level::AppIcfOptions& icf, Prompts& prompts, const QString& applicationDir) {
    const QString folder = buildFolder + "/exportall";
    const QString layoutFolder = buildFolder + "/platforms/" + layoutFolderName;
    // Checked before anything is removed, so that a wrong layout name leaves the previous playable
    // folder as it was.
    if (!isPlainName(layoutFolderName) || !QFileInfo(layoutFolder).isDir())
        return failure(level::message(level::Message::ExportFolderNotCopied).arg(layoutFolder, folder));

    Status made = removeFolder(folder);
    // "common" goes first and existing files are skipped, so a file that both folders hold comes
    // from "common".
    for (const QString& part : {buildFolder + "/common", layoutFolder}) {
        if (made)
            made = copyFolder(part, folder, IfExists::Skip);
    }
    // The place often holds the name of an account, which is nothing for players.
    if (const QString origin = folder + '/' + kOriginFileName; made && QFileInfo::exists(origin) && !removeFile(origin))
        made = failure("Cannot remove " + origin);
    // An "app.icf" that the build has brought along wins over the project's settings; the same
    // goes for the optional files below.
    if (made)
        made = copyFile(icf.filePath(), folder + "/app.icf", IfExists::Skip, Durability::Derived);
    for (const QString name : level::kOptionalGameFiles) {
        if (const QString file = icf.projectDir + '/' + name; made && QFileInfo::exists(file))
            made = copyFile(file, folder + '/' + name, IfExists::Skip, Durability::Derived);
    }
    for (const QString& name : viewerXmls(icf.projectDir)) {
        if (made)
            made = writeViewerXml(folder, icf.projectDir, name, prompts);
    }
    // Chosen for each font by itself: one that lies in the project's "res" is taken from there,
    // any other from the programs' "res".
    for (const QString& font : icf.fontFiles()) {
        const bool projectHasIt = QFileInfo::exists(icf.projectDir + "/res/" + font);
        if (made)
            made = level::copyProjectFile(font, folder + "/res",
                                          (projectHasIt ? icf.projectDir : applicationDir) + "/res");
    }
    return made ? Result<QString>(folder) : made.failure();
}

Status addWindowsPlayer(const QString& playableFolder, const QString& applicationDir) {
    // Counts as success and comes before the removal, so without a Viewer the folder keeps its
    // libraries.
    if (!QFileInfo::exists(applicationDir + "/viewer.exe"))
        return {};
    // Must come before the copying, since it would also remove the "ffmpeg.dll" and "libcurl.dll"
    // that are added below.
    Status added = removeLibraries(playableFolder);
    if (added)
        added = copyFolder(applicationDir + "/shaders", playableFolder + "/shaders", IfExists::Replace);
    // The libraries are for videos, MP3 sounds and the network.
    for (const char* name : {"viewer.exe", "ffmpeg.dll", "libcurl.dll"}) {
        // A file that the programs' folder lacks is passed over without a failure.
        if (const QString file = applicationDir + '/' + name; added && QFileInfo::exists(file))
            added = copyFile(file, playableFolder + '/' + name, IfExists::Replace, Durability::Derived);
    }
    return added;
}

} // namespace tessarine::exporting
