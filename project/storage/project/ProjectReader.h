#pragma once

#include "common/environment/Progress.h"
#include "project/model/items/LayoutUnion.h"
#include "project/storage/StorageContext.h"
#include "project/storage/project/ProjectFile.h"

#include <map>
#include <optional>
#include <set>

namespace tessarine::level {

/// A project that was read whole, and is not yet the open one.
struct LoadedProject {
    StoredProject stored;
    ProjectDocument::Layouts layouts;
    FolderTree folderTree;
    /// What the layouts had not in common.
    std::optional<LayoutUnion> united;
    int currentLayoutIndex = 0;
    /// As the project file says, and as the ids that were met demand.
    int storedNextId = 0;
    int neededNextId = 0;
    /// The files that a split project names and does not have, each with the screens that need it.
    std::map<QString, std::set<int>> missingFiles;
};

/// Users add a screen only to the layout they work in. This gives the other layouts a copy of each such screen, which
/// has no file yet; without it, the next synchronisation from one of them would delete the screen.
void adoptMissingScreens(const ProjectDocument::Layouts& layouts, const QList<int>& screenIds);

/// Reads all the files of a project, aside from the project that is open. Tells the user what stops it.
class ProjectReader {
public:
    ProjectReader(ModelContext& context, Progress& progress, Prompts& prompts)
        : m_context(context), m_progress(progress), m_prompts(prompts), m_elements(context) {}

    [[nodiscard]] std::optional<LoadedProject> read(const ProjectFile& file, const QString& shownLanguage);

private:
    /// What tells a screen or scene from all others of a layout file.
    struct ItemKey {
        ItemKind kind = ItemKind::Scene;
        int id = 0;
        quint64 birthmark = 0;
        /// How many before it have the same, as when a merge has left it there twice.
        int number = 0;

        auto operator<=>(const ItemKey&) const = default;
    };

    bool loadResources(const XmlElement& settings);
    bool loadLayouts(const XmlElement& list);
    bool loadLayoutType0(Layout& layout);
    bool loadLayoutType3(Layout& layout, const XmlElement& entry);
    bool loadSplitScenes(Layout& layout);
    bool loadSplitScene(Layout& layout, int id);
    bool checkScreenFiles();
    /// Also of the row by which a screen names a scene.
    [[nodiscard]] static ItemKey keyOf(const XmlElement& element);
    /// Whether it is the first that has its id.
    bool keepsId(const ItemKey& key);
    bool adoptRepeated();
    void noteIds(const Layout& layout);
    void noteId(int id);

    ModelContext& m_context;
    Progress& m_progress;
    Prompts& m_prompts;
    ElementReader m_elements;
    LoadedProject m_project;
    /// The name under which each id was first met in the layout that is being read.
    QHash<int, QString> m_firstHolders;

    /// What keeps its id in all layouts, by kind and id.
    std::map<std::pair<ItemKind, int>, ItemKey> m_keepers;

    /// The scenes of a layout file that repeat an id, and the screens that repeat one or may show such a scene.
    struct WaitingItems {
        Layout* layout = nullptr;
        QString path;
        std::unique_ptr<XmlElement> root;
        std::vector<std::pair<XmlElement*, ItemKey>> items;
        QHash<int, QString> firstHolders;
    };
    std::vector<WaitingItems> m_waiting;
};

} // namespace tessarine::level
