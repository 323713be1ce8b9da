#include "export/assets/reuse/ReusedResources.h"

#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"
#include "export/assets/state/ExportPaths.h"

namespace tessarine::exporting {

namespace {

/// Of all kinds together, which share their ids. A release build lists sounds and videos among its files alone.
QSet<int> idsInBase(const QString& path) {
    QSet<int> ids;
    const std::unique_ptr<XmlElement> root = parseXml(readFile(path).valueOr({}));
    if (!root)
        return ids;
    for (const XmlElement* holder : {root.get(), &root->ensureChild("files")}) {
        for (const auto& section : holder->children()) {
            for (const auto& entry : section->children()) {
                if (entry->hasAttribute("id"))
                    ids << entry->intAttribute("id");
            }
        }
    }
    return ids;
}

} // namespace

bool holdsSelectedResources(ExportContext& context) {
    const QSet<int> held = idsInBase(getResourceBasePath(context.exportResourceDir));
    QStringList missing;
    const auto compare = [&](const auto& records, const level::IdList& selected) {
        for (const int id : selected) {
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
