/*
 * Writes the XML and JSON by which the Viewer starts a game, from a project's folder or from a
 * build. For a project, a clone of its XML is marked as the Viewer's and, while the exported
 * atlases match the resource base, pointed at them; a default "viewer.xml" follows where no
 * readable one exists. For a build, a small project file is written first and then the layout that
 * it names. Failures travel back as a Status, and the first one decides what the caller sees.
 */
#include "project/storage/project/ViewerFiles.h"

#include "common/environment/XmlDocuments.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/LayoutXml.h"
#include "project/storage/elements/ProjectXml.h"
#include "project/storage/project/OtherProjects.h"
#include "project/storage/project/ShownResources.h"
#include "project/storage/resources/ChangeStamp.h"

namespace tessarine::level {

namespace {

// Used both for the layout's entry in the project file and for the file itself, so the two cannot
// drift apart.
constexpr char kBuildLayoutFileName[] = "layout.json";

/// The base's mark tells nothing of a game that has come to show more since, nor of files that were replaced by hand.
/// It also travels to colleagues, whose exports are older.
bool isExportUpToDate(const StorageContext& context, const QString& index) {
    // An index that cannot be read counts as empty text, which has no root element, so the export
    // is taken as outdated.
    const std::unique_ptr<XmlElement> root = parseXml(readFile(index).valueOr({}));
    if (!root)
        return false;
    ResourceBase exported;
    // Problems in the index need no report here: a record that got lost through them fails the
    // comparison below.
    std::ignore = exported.read(*root);
    const ProjectResources& resources = context.stored.resources;
    // An id without a record in the base passes. That is why one list of image ids can be checked
    // against images, animations and models in turn. Where the base has a record, the export must
    // have it too, and the stamp stored there must equal the one that the resource's files give
    // now.
    const auto holds = [&]<typename Record>(QMap<int, Record> ResourceBase::*records, const IdList& ids) {
        return std::ranges::all_of(ids, [&](int id) {
            const Record* record = findRecord(resources.base.*records, id);
            const Record* copy = findRecord(exported.*records, id);
            return !record || (copy && copy->timestamp == changeStamp(resources, *record, fileNamesOf(*record)));
        });
    };
    const ShownResources shown = shownResources(context);
    return holds(&ResourceBase::images, shown.images) && holds(&ResourceBase::animations, shown.images) &&
           holds(&ResourceBase::models, shown.images) && holds(&ResourceBase::sounds, shown.sounds) &&
           holds(&ResourceBase::videos, shown.videos) && holds(&ResourceBase::particles, shown.particles) &&
           holds(&ResourceBase::fonts, shown.fonts);
}

void pointAtExportedAtlases(XmlElement& settings, const StorageContext& context) {
    const ProjectPaths& paths = context.stored.paths;
    // The export lies beside the project's folder: "game.ridova" in "/work/demo" gives
    // "../game_demo_exported_atlasses". Both names go into a single arg call, so a "%2" within the
    // first is not taken for a placeholder.
    const QString exported = QString("../%1_%2_exported_atlasses")
                                 .arg(QFileInfo(paths.projectFile()).baseName(), QFileInfo(paths.folder()).fileName());
    // An update that has failed leaves the folder without its index.
    if (!isExportUpToDate(context, paths.file(exported + "/imgs/imgs.vova")))
        return;
    if (XmlElement* resource = settings.child("resource")) {
        // Where the project is copied or cloned to, the atlases are missing.
        std::unique_ptr<XmlElement> own = resource->clone();
        // The clone keeps the location that writeLocation replaces below. An "own_resource" from
        // before is removed first, so that a single one remains.
        own->setName("own_resource");
        settings.removeChildren(own->name());
        settings.append(std::move(own));
        writeLocation(*resource, "imgs", exported + "/imgs");
    }
    XmlElement& database = settings.ensureChild("viewer_db");
    // Only the folder changes: the database keeps its base name, or gets "viewer" if it had none.
    writeLocation(database, database.attribute("base_name", "viewer"), exported);
}

// Sets the message for the user, with the path filled in, above the technical reason, because the
// callers return this status unchanged.
template <typename Content>
Status writeBuildFile(const QString& path, const Content& content, Message notCreated) {
    if (const Status written = writeFile(path, content, Durability::Derived); !written)
        return failure(message(notCreated).arg(path) + '\n' + reasonOf(written));
    return {};
}

} // namespace

Status ensureViewerXml(const QString& folder, const ViewerStart& start, Prompts& prompts) {
    const QString path = folder + "/viewer.xml";
    // A file that can be parsed is left as it is, even if it starts another project, so `start`
    // counts only for a new one. A missing file is an ordinary case and raises no prompt.
    if (openXmlDocument(path, prompts, IfMissing::Silent, getAppNameSuffix()))
        return {};
    XmlElement root("viewer");
    XmlElement& device = root.append("dev");
    for (const auto& [name, value] : {std::pair{"w", -1}, {"h", -1}, {"autoPosX", 1}, {"autoScX", 0}, {"autoScY", 1}})
        device.setAttribute(name, value);
    device.setAttribute("nm", "Auto Generated Fit Height");
    XmlElement& defaults = root.append("default");
    defaults.setAttribute("prj", start.project);
    defaults.setAttribute("scr", start.screen);
    defaults.setAttribute("lay", start.layout);
    // The unreadable file may hold somebody's device rules, one typing slip away from working.
    if (QFileInfo::exists(path)) {
        // A link left at this path could pass the backup on to the file it leads to.
        removeLink(toPath(path + ".bak"));
        // Without a backup the function stops here, and the unreadable file stays in place.
        if (Status kept = copyFile(path, path + ".bak", IfExists::Replace); !kept)
            return kept;
        removeLink(toPath(path));
    }
    return writeFile(path, toXml(root, {.standaloneNo = true, .encoding = start.encoding}));
}

Status saveExportViewerXml(const StorageContext& context, const XmlElement& projectRoot, const ViewerStart& start,
                           Prompts& prompts) {
    const ProjectPaths& paths = context.stored.paths;
    // The changes below are meant for the Viewer alone, so the caller's tree must not get them.
    const std::unique_ptr<XmlElement> copy = projectRoot.clone();
    if (XmlElement* settings = copy->child("settings")) {
        settings->setAttribute("setsVer", context.document.context().sets().loadedSetsVersion());
        settings->setAttribute("editorVer", editorSetsVersion());
        markAsViewersCopy(*copy);
        // The flag is asked first because it costs nothing, while the full comparison looks at the
        // files of each shown resource.
        if (context.stored.resources.base.validExport)
            pointAtExportedAtlases(*settings, context);
    }
    // A project of that very name is its own copy.
    const QString path = viewersCopyOf(paths);
    // Where both paths are the same, writing would replace the project itself with the changed
    // settings of the copy.
    const Status copied =
        path == paths.projectFile() ? Status() : writeFile(path, toProjectXml(*copy), Durability::Derived);
    // Tried even when the copy has failed, since the two files do not depend on each other. If
    // both fail, the copy's failure is the one returned.
    const Status ensured = ensureViewerXml(paths.folder(), start, prompts);
    return copied ? ensured : copied;
}

Status saveExportProjectType0(const ProjectDocument& document, const Layout& layout, const QString& folder,
                              const BuildBases& bases, const QMap<int, QList<int>>& resourceFileIds) {
    XmlElement root("project");
    XmlElement& settings = root.append("settings");
    settings.setAttribute("uid", document.nextId());
    settings.setAttribute("type", static_cast<int>(SaveMode::OneFile));
    settings.setAttribute("lay", 0);
    // The resource base lies in a folder of its own name: "res" is found in the folder "res"
    // beside the project file.
    writeLocation(settings.append("resource"), bases.resourceBaseName, bases.resourceBaseName);
    if (!bases.textBaseName.isEmpty())
        writeLocation(settings.append("string_resource"), bases.textBaseName, bases.textFolder);
    writeLayoutEntry(root.append("layouts").append("layout"), layout, kBuildLayoutFileName);
    saveFolders(document.folderTree(), root.append("folders"));
    const QString path = folder + '/' + kViewerProjectFileName;
    // A failure here ends the build before its layout is written.
    if (Status written = writeBuildFile(path, toProjectXml(root), Message::ProjectFileNotCreated); !written)
        return written;

    const auto saveJson = [&](const TextSink& sink) {
        saveLayoutJson(sink, document, layout, {.forExport = true, .resourceFileIds = resourceFileIds});
    };
    return writeBuildFile(folder + '/' + kBuildLayoutFileName, saveJson, Message::LayoutFileNotCreated);
}

} // namespace tessarine::level
