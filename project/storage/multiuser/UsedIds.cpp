/*
 * Gathers the ids that the project's files on disk use and lifts the document's next id above
 * them, so that a new item doesn't get one that a colleague has already saved. It takes folders
 * from the project file, screens and scenes from their file names, and objects from inside the
 * scene files.
 */
#include "project/storage/multiuser/UsedIds.h"

#include "common/formats/xml/XmlText.h"
#include "project/storage/elements/ElementNames.h"
#include "project/storage/elements/ProjectXml.h"

#include <QDir>

#include <limits>

namespace tessarine::level {

namespace {

// Objects can lie within objects, so this goes down through all levels.
void noteObjects(StorageContext& context, const XmlElement& parent) {
    for (const XmlElement* object : parent.children(xml::kObject)) {
        noteUsedId(context, object->intAttribute(xml::kId, kNoId));
        noteObjects(context, *object);
    }
}

} // namespace

void noteUsedId(StorageContext& context, int id) {
    context.stored.usedIds << id;
    // The next id only ever rises: at 40, an id of 57 makes it 58 and an id of 12 changes nothing.
    // The largest int is left out, as adding one would overflow.
    if (id >= context.document.nextId() && id < std::numeric_limits<int>::max())
        context.document.setNextId(id + 1);
}

void noteUsedIdsOnDisk(StorageContext& context) {
    const ProjectPaths& paths = context.stored.paths;
    const QByteArray text = readFile(paths.projectFile()).valueOr({});
    // Text that equals the stored one isn't parsed again.
    const std::unique_ptr<XmlElement> project = text == context.stored.projectText ? nullptr : parseXml(text);
    if (const XmlElement* folders = project ? project->child("folders") : nullptr) {
        for (const XmlElement* folder : folders->children(kFolderTag))
            noteUsedId(context, folder->intAttribute(xml::kId, kNoId));
    }
    for (const auto& layout : context.document.layouts()) {
        for (const SplitKind kind : {SplitKind::Screen, SplitKind::Scene}) {
            const QDir folder(paths.splitFolder(kind, layout->getName()));
            for (const QString& name : storedNames(folder.path(), "*." + ProjectPaths::wordFor(kind))) {
                const int id = QFileInfo(name).completeBaseName().toInt();
                noteUsedId(context, id);
                const Scene* known = layout->getSceneById(id);
                // A scene file is opened only if this layout has no such scene or its copy seems
                // outdated.
                if (kind == SplitKind::Screen || (known && !known->fileVersion().seemsOutdated(folder.filePath(name))))
                    continue;
                if (const auto scene = readXmlFile(folder.filePath(name)))
                    noteObjects(context, **scene);
            }
        }
    }
}

} // namespace tessarine::level
