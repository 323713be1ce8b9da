/*
 * Changes the project file by reading it, altering its tree and writing it back, all under the
 * project lock. Each public step hands `edit` a function that works on the tree just read, so rows
 * that others have added or moved stay as they are. A move is a row taken out wherever it lies and
 * put in elsewhere.
 */
#include "project/storage/multiuser/SharedProjectFile.h"

#include "project/storage/elements/ElementNames.h"
#include "project/storage/elements/ProjectXml.h"
#include "project/storage/project/FileBatch.h"
#include "project/storage/project/OtherProjects.h"
#include "project/storage/project/ProjectFile.h"

namespace tessarine::level {

namespace {

// Searches at any depth, a row before its children. `kNoId` matches nothing, which is how callers
// arrive at the top level. Only the row's name is lowered, so `tag` has to be lower case already.
XmlElement* findRow(const XmlElement& parent, const QString& tag, int id) {
    for (const auto& row : parent.children()) {
        if (id != kNoId && row->name().toLower() == tag && row->intAttribute(xml::kId, kNoId) == id)
            return row.get();
        if (XmlElement* found = findRow(*row, tag, id))
            return found;
    }
    return nullptr;
}

std::unique_ptr<XmlElement> takeRow(const XmlElement& folders, const QString& tag, int id) {
    const XmlElement* row = findRow(folders, tag, id);
    return row ? row->parent()->take(*row) : nullptr;
}

void insertRow(XmlElement& parent, std::unique_ptr<XmlElement> row, SharedProjectFile::Position position) {
    const XmlElement::Children& siblings = parent.children();
    // An `afterId` that is found outweighs `first`. Among siblings 4, 7 and 9, an `afterId` of 7
    // gives index 2, just before 9; an unknown one gives 3, the end, unless `first` is set.
    std::size_t index = position.first ? 0 : siblings.size();
    for (std::size_t i = 0; i < siblings.size() && position.afterId != kNoId; ++i) {
        if (siblings[i]->intAttribute(xml::kId, kNoId) == position.afterId)
            index = i + 1;
    }
    parent.insert(index, std::move(row));
}

} // namespace

bool SharedProjectFile::edit(const std::function<void(const ProjectFile&)>& change) {
    StoredProject& stored = m_context.stored;
    if (stored.paths.projectFile().isEmpty())
        return false;
    // Held until the function returns, so no editor that takes this lock writes between the read
    // and the write.
    const HeldLock lock = m_locks.lockProject();
    const std::optional<ProjectFile> file =
        lock ? ProjectFile::read(stored.paths.projectFile(), m_context.prompts) : std::nullopt;
    if (!file)
        return false;
    change(*file);
    file->settings().removeAttribute(kViewersCopyMark);
    const QByteArray text = toProjectXml(*file->root);
    // Unchanged text is not written and counts as success.
    if (text != file->text && !FileBatch(m_context).write(stored.paths.projectFile(), text, kProjectFileMessages))
        return false;
    // With other users' changes in it, the file is still news to the next refresh.
    if (file->text == stored.projectText)
        stored.projectText = text;
    return true;
}

bool SharedProjectFile::placeScreen(int screenId, int folderId, Position position) {
    return edit([&](const ProjectFile& file) {
        // The old row goes first, or a move would leave the screen in the file twice.
        takeRow(file.folders(), kScreenType, screenId);
        XmlElement* folder = findRow(file.folders(), kFolderTag, folderId);
        insertRow(folder ? *folder : file.folders(), screenReference(screenId), position);
    });
}

bool SharedProjectFile::placeFolder(const ProjectFolder& folder, Position position) {
    return edit([&](const ProjectFile& file) {
        // A row that is there moves with whatever screens the file has in it. Only a new one is
        // built from `folder`, after its screens' rows have been taken from their former places.
        std::unique_ptr<XmlElement> row = takeRow(file.folders(), kFolderTag, folder.id());
        if (!row) {
            for (const int screenId : folder.screenIds())
                takeRow(file.folders(), kScreenType, screenId);
            row = folderElement(folder);
        }
        insertRow(file.folders(), std::move(row), position);
    });
}

bool SharedProjectFile::execChangeFolderName(const ProjectFolder& folder) {
    return edit([&](const ProjectFile& file) {
        if (XmlElement* row = findRow(file.folders(), kFolderTag, folder.id()))
            row->setAttribute(kNameProperty, folder.getName());
    });
}

bool SharedProjectFile::execDeleteFolder(int folderId, const QList<int>& deletedScreenIds) {
    return edit([&](const ProjectFile& file) {
        const std::unique_ptr<XmlElement> row = takeRow(file.folders(), kFolderTag, folderId);
        if (!row)
            return;
        // `row` is destroyed at the end of the step, so the screens to keep are cloned out of it.
        for (const XmlElement* screen : row->children(kScreenType)) {
            if (!deletedScreenIds.contains(screen->intAttribute(xml::kId)))
                file.folders().append(screen->clone());
        }
    });
}

bool SharedProjectFile::execDeleteScreenFromProjectFile(int screenId) {
    return edit([&](const ProjectFile& file) { takeRow(file.folders(), kScreenType, screenId); });
}

bool SharedProjectFile::updateProjectUid(int value) {
    return edit([&](const ProjectFile& file) {
        const int known = std::max(value, m_context.document.nextId());
        // The largest of three wins: a `value` of 120, a document at 95 and a stored 130 leave
        // 130.
        file.settings().setAttribute("uid", std::max(known, file.settings().intAttribute("uid")));
    });
}

} // namespace tessarine::level
