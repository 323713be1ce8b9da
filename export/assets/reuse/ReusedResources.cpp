/*
 * Compares the ids that the selection needs with those in the resource base under
 * `exportResourceDir`, and checks that the files of the incremental folder are still there. Lost
 * places and lacking resources go into one list, so a single critical report shows them together.
 * The selection and the project's records are only read, so the selection must be filled
 * beforehand.
 */
#include "export/assets/reuse/ReusedResources.h"

#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"
#include "export/assets/reuse/PreviousExport.h"
#include "export/assets/state/ExportPaths.h"

#include <QDir>

namespace tessarine::exporting {

namespace {

/// Of all kinds together, which share their ids. A release build lists sounds and videos among its files alone.
QSet<int> idsInBase(const QString& path) {
    // A base that yields no root gives an empty set, and each selected id that has a record then
    // counts as missing.
    QSet<int> ids;
    const std::unique_ptr<XmlElement> root = parseXml(readFile(path).valueOr({}));
    if (!root)
        return ids;
    for (const XmlElement* holder : {root.get(), &root->ensureChild("files")}) {
        for (const auto& section : holder->children()) {
            for (const auto& entry : section->children()) {
                // 0 is a real id, that of the system image, so an entry without the attribute must
                // not pass for one.
                if (entry->hasAttribute("id"))
                    ids << entry->intAttribute("id");
            }
        }
    }
    return ids;
}

/// What the build has lost since it was made: its resource base, or folders without files that this lists. A mask may
/// never have been there.
QStringList lostPlaces(const QString& resourceDir) {
    const QString index = getResourceBasePath(resourceDir);
    if (!QFileInfo::exists(index))
        return {index};
    QStringList places;
    // A file that is not loose in its folder is excused by any "res*.dat" or "res*.zip" there. The
    // container is not opened, so this does not prove that the file is inside.
    for (const PreviousExport::File& file : readExportBase(index).valueOr({}).files) {
        const QString folder = packFolder(resourceDir, file.pack);
        if (file.kind != FileKind::Mask && !QFileInfo::exists(folder + '/' + file.dir + file.name) &&
            QDir(folder).entryList({"res*.dat", "res*.zip"}, QDir::Files).isEmpty())
            places << folder;
    }
    // A folder comes up once for each lost file.
    places.removeDuplicates();
    return places;
}

} // namespace

bool holdsSelectedResources(ExportContext& context) {
    const QSet<int> held = idsInBase(getResourceBasePath(context.exportResourceDir));
    QStringList missing = lostPlaces(getIncrementalResourceFolder(context));
    const auto compare = [&](const auto& records, const level::IdList& selected) {
        for (const int id : selected) {
            // An id without a record in this map is passed over. That lets the image ids be
            // compared with three maps in turn, as each map answers only for its own.
            if (const auto* record = level::findRecord(records, id); record && !held.contains(id))
                missing << QString("%1 (id=%2)").arg(record->name).arg(id);
        }
    };
    const level::ResourceBase& base = context.resources.base;
    const ExportSelection& selection = context.state.selection;
    compare(base.images, selection.images);
    compare(base.animations, selection.images);
    compare(base.models, selection.images);
    compare(base.sounds, selection.sounds);
    compare(base.videos, selection.videos);
    compare(base.particles, selection.particles);
    compare(base.fonts, selection.fonts);
    // The editor's own builds have none.
    if (context.kind != RunKind::Editor)
        compare(base.configs, selection.configs);
    return missing.isEmpty() ||
           context.reporter.fail(
               QObject::tr("The last full export lacks resources that are used now. Make a full export first.") + '\n' +
               missing.join('\n'));
}

} // namespace tessarine::exporting
