/*
 * Gathers the resource ids that the scenes use into `context.state.selection`, thins and checks
 * them, and turns ids into readable places for reports. `prepareScreenPackFolders` has to run
 * before `findResourcesToExport`, because its `screenPacksUsed` decides how the ids are gathered.
 * The later steps work on that same selection. A step that gives false has reported the reason or
 * met a cancel.
 */
#include "export/assets/selection/ResourceSelection.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/QtFiles.h"
#include "export/assets/state/ExportPaths.h"
#include "project/model/Messages.h"
#include "project/model/items/Screen.h"
#include "project/model/scans/ReferenceReports.h"
#include "project/settings/LoadingPictures.h"
#include "project/storage/project/LevelConfigs.h"

namespace tessarine::exporting {

using level::Message;
using level::message;

namespace {

// Without a current layout this is an empty list, not a list with a null in it, so callers may
// dereference each element.
QList<level::Layout*> exportedLayouts(const ExportContext& context) {
    if (!context.settings.exportCurrentLayoutOnly)
        return context.layoutsToExport;
    level::Layout* current = context.document.currentLayout();
    return current ? QList{current} : QList<level::Layout*>();
}

void collectTilesetImages(ExportContext& context) {
    for (const level::Layout* layout : exportedLayouts(context)) {
        for (const int id :
             level::imagesOfTileMaps(context.projectFolder(), context.document.screensInTreeOrder(*layout)))
            context.state.selection.images.add(id);
    }
}

// Has to follow the reading of the scenes, since it acts only while no font is selected. A project
// without fonts gets a notice and the export goes on.
void addDefaultFont(ExportContext& context) {
    const auto& fonts = context.resources.base.fonts;
    if (fonts.isEmpty()) {
        context.reporter.report(ReportLevel::Information, "There is no fonts in the project");
    } else if (context.state.selection.fonts.isEmpty()) {
        writeLog(kFailureLogLevel, QString("Default font %1").arg(fonts.firstKey()));
        context.state.selection.fonts.add(fonts.firstKey());
    }
}

// A missing system image ends the export. The result of `add` decides whether pack 0 is entered,
// so the pack of an id is not overwritten blindly.
bool addSystemImage(ExportContext& context) {
    if (!context.resources.base.images.contains(kSystemImageId))
        return context.reporter.fail("There is no system img in the project.\nOpen and then close Asset Composer");
    if (context.state.selection.images.add(kSystemImageId))
        context.state.selection.resourcePackMap.insert(kSystemImageId, 0);
    return true;
}

/// No object shows them, so only the game's settings tell of them.
bool addLoadingPictures(ExportContext& context) {
    const auto& base = context.resources.base;
    for (const int id : level::LoadingPictures::allIn(context.projectFolder())) {
        // Models do not count here: an id that only a model has is reported as not found.
        const bool exists = base.images.contains(id) || base.animations.contains(id);
        if (exists && context.state.selection.images.add(id))
            context.state.selection.resourcePackMap.insert(id, 0);
        const auto where = QObject::tr("It is chosen under Project Options > Appicf Options > Loading screen.");
        // Ignoring the warning leaves the id unselected and goes on with the next one; cancelling
        // ends the export.
        if (!exists && !context.reporter.report(ReportLevel::Warning,
                                                message(Message::ImageResourceNotFound).arg(id) + '\n' + where))
            return false;
    }
    return true;
}

// The old list is moved out and walked while `list` is filled anew, so the rest keep their order:
// 4, 7, 9 without 7 becomes 4, 9.
void removeIds(level::IdList& list, const QList<int>& ids) {
    const QSet<int> removed(ids.begin(), ids.end());
    for (const int id : std::exchange(list, {})) {
        if (!removed.contains(id))
            list.add(id);
    }
}

// An image has one file, an animation one for each frame. Frames come from `exported.animations`,
// so an animation has no names here until it has been exported. Any other id, such as a model's,
// gives an empty list and can clash with nothing.
QStringList pictureFilesOf(const ExportContext& context, int id) {
    if (const auto* image = level::findRecord(context.resources.base.images, id))
        return {image->fileName().toLower()};
    QStringList names;
    if (const auto* animation = level::findRecord(context.state.exported.animations, id)) {
        for (const level::ImageResourceInfo& frame : animation->frames)
            names << animation->frameFileName(frame);
    }
    return names;
}

/// The reference lines leave fonts out.
QString firstPlaceOfFont(const ExportContext& context, int id) {
    const level::IdMap fontIdMap = context.resources.base.getFontIdMap();
    // Needs a current layout; `withFirstReferences` has made sure of one before it calls this.
    for (const level::SceneObject* object : context.document.currentLayout()->allObjects()) {
        level::IdList used;
        // Children are left out so that the place found is the object that uses the font itself,
        // not a parent that merely contains it.
        level::getFontIdsMapped(*object, used, fontIdMap, {.withChildren = false});
        if (used.contains(id))
            return placeOf(*object);
    }
    return {};
}

} // namespace

QList<level::Screen*> currentScreens(const ExportContext& context) {
    const level::Layout* layout = context.document.currentLayout();
    return layout ? context.document.screensInTreeOrder(*layout) : QList<level::Screen*>();
}

bool prepareScreenPackFolders(ExportContext& context) {
    ExportState& state = context.state;
    state.screenPacksUsed = false;
    state.usedPackIds = {0};
    state.selection.resourcePackMap.clear();

    const QList<level::Screen*> screens = currentScreens(context);
    // The folder tree and the walk through it must agree on the number of screens. If they differ,
    // the export ends before any pack folder is made.
    if (context.document.folderTree().getScreenIDs().size() != screens.size())
        return context.reporter.fail(message(Message::ScreenOrderNotFormed));
    QStringList unlisted;
    for (const level::Screen* screen : screens) {
        // Pack 0 and below mean the main folder, so such a screen needs no folder of its own and
        // does not switch on the gathering by packs.
        if (const int pack = screen->getPackId(); pack > 0) {
            state.screenPacksUsed = true;
            // An unlisted pack does not stop the export. Its folder is made all the same, and one
            // warning after the loop names all such screens.
            if (!context.resources.base.packs.contains(pack))
                unlisted << QString("%1 (%2)").arg(screen->getName()).arg(pack);
            if (const Status made = makeFolder(packFolder(context.exportResourceDir, pack)); !made)
                return context.reporter.fail(reasonOf(made));
        }
        if (!context.reporter.proceed())
            return false;
    }
    if (!unlisted.isEmpty())
        context.reporter.warn(
            QObject::tr("These screens are in packs that are not among the downloadable packages, so the game cannot "
                        "show their pictures:") +
            '\n' + unlisted.join('\n'));
    return true;
}

bool findResourcesToExport(ExportContext& context) {
    // Replaces the whole selection, pack map included, so a second call does not add to the first.
    // The reference stays bound to the context's own selection, which the helpers called below
    // change too.
    ExportSelection& selection = context.state.selection = {};
    QList<const level::PropertyOwner*> items;
    for (const level::Layout* layout : exportedLayouts(context))
        items += layout->scenesAndScreens();
    const level::IdMap fontIdMap = context.resources.base.getFontIdMap();
    // The total is the number of items because the loop calls `proceed` once for each.
    context.reporter.start(message(Message::FindingResources), items.size());
    for (const level::PropertyOwner* item : items) {
        // With packs in use, the gathering also notes packs in `resourcePackMap`. Otherwise the
        // only entries made here are those for pack 0, from the loading pictures and the system
        // image.
        if (context.state.screenPacksUsed) {
            level::getResIdsByPack(*item, selection, selection.resourcePackMap);
            level::getFontIdsByPack(*item, selection.fonts, fontIdMap, selection.resourcePackMap);
        } else {
            level::getResIds(*item, selection);
            level::getFontIdsMapped(*item, selection.fonts, fontIdMap);
        }
        if (!context.reporter.proceed())
            return false;
    }
    if (!addLoadingPictures(context))
        return false;
    // The editor's run ends here, so a project without a system image does not fail in it.
    if (context.kind == RunKind::Editor)
        return true;
    collectTilesetImages(context);
    addDefaultFont(context);
    return addSystemImage(context);
}

// An id goes even if an object also names it directly. Only images, sounds and texts are thinned;
// the other kinds and the pack map stay as they are. The level files are those of the current
// layout.
bool removeLevelResources(ExportContext& context) {
    const level::LevelResources listed = level::resourcesOfLevels(context.projectFolder(), currentScreens(context));
    removeIds(context.state.selection.images, listed.images);
    removeIds(context.state.selection.sounds, listed.sounds);
    removeIds(context.state.selection.texts, listed.texts);
    return true;
}

bool checkResourceReferenceDuplicates(ExportContext& context) {
    const QList<int>& ids = context.state.selection.images.list();
    QHash<QString, QList<int>> positionsOfFile;
    // For each position in the list, the later ones that share a file with it.
    std::map<int, QList<int>> sharers;
    // Works on positions in the list, not on ids. If the ids 5, 8 and 9 share one file, position 0
    // gets 1 and 2, and position 1 gets 2, which makes the lines "5, 8, 9" and "8, 9".
    for (int position = 0; position < ids.size(); ++position) {
        const QStringList names = pictureFilesOf(context, ids[position]);
        for (const QString& name : names) {
            for (const int earlier : positionsOfFile.value(name))
                sharers[earlier] << position;
        }
        // A loop of its own, after the search: an animation that shows one file in several frames
        // would otherwise clash with itself.
        for (const QString& name : names)
            positionsOfFile[name] << position;
    }
    if (sharers.empty())
        return true;

    QStringList lines;
    // The map is sorted by position, so the lines follow the order of the selection.
    for (const auto& [position, others] : sharers) {
        lines << QString::number(ids[position]);
        for (const int other : others)
            lines.last() += QString(", %1").arg(ids[other]);
    }
    // Only logged, since the host shows the duplicates in its own way; `fail` would add a box.
    // False is therefore returned by hand.
    context.reporter.logReport(ReportLevel::Critical, "Duplication resource reference IDs\n" + lines.join('\n'));
    context.reporter.host().showDuplicates(lines);
    return false;
}

QStringList findResourceReferences(const level::Layout* layout, int id, level::UsageKind kind) {
    if (!layout)
        return {};
    return level::findReferences(*layout, kind, {id}, level::SharedScenes::EveryScreen, {.lineWithObjectId = false})
        .value(id);
}

// Climbs from the object to its root and puts each name in front. A button "Ok" with id 12 in
// "Panel" of the scene "Main" on the screen "Menu" gives "Menu/Main/Panel/Ok (id=12)".
QString placeOf(const level::SceneObject& object) {
    QStringList names;
    const level::SceneObject* top = nullptr;
    for (const level::SceneObject* each = &object; each; each = each->parentObject()) {
        names.prepend(each->getName());
        top = each;
    }
    // Only a root that is a scene gets a screen put before it. When several screens share the
    // scene, the first stands for all.
    if (const auto* scene = dynamic_cast<const level::Scene*>(top); scene && !scene->getParentScreens().isEmpty())
        names.prepend(scene->getParentScreens().first()->getName());
    return QString("%1 (id=%2)").arg(names.join('/')).arg(object.id());
}

QStringList withFirstReferences(const ExportContext& context, const QMultiMap<int, QString>& files) {
    const level::Layout* layout = context.document.currentLayout();
    if (!layout || files.isEmpty())
        return files.values();
    // One search covers all ids, as `uniqueKeys` names an id once even when it has several files.
    const QHash<int, QStringList> references =
        level::findReferences(*layout, level::UsageKind::Resource, files.uniqueKeys(), level::SharedScenes::FirstScreen,
                              {.lineWithObjectId = false});
    QStringList lines;
    for (auto file = files.cbegin(); file != files.cend(); ++file) {
        const QStringList places = references.value(file.key());
        // Fonts never appear among the references, so an id without any is looked up as a font. If
        // that finds nothing either, the file stands alone on its line.
        const QString place = places.isEmpty() ? firstPlaceOfFont(context, file.key()) : places.first();
        lines << (place.isEmpty() ? *file : *file + "\n    " + place);
    }
    return lines;
}

} // namespace tessarine::exporting
