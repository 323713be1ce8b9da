/*
 * Reads a split project straight from its files and notes the parent and x of each item, by
 * layout. The project file gives the screen ids and layout names, a screen file leads to its
 * scenes, and a scene file holds the objects. withContent() follows the parent links of such a map
 * downwards.
 */
#include "tests/journeys/losses/SavedItems.h"

#include "common/formats/xml/XmlText.h"
#include "project/storage/elements/ElementReader.h"
#include "project/storage/project/ProjectFile.h"

namespace tessarine::test {

namespace {

// Any row that is not a screen is searched as a folder, so screens are found at every depth.
void addRows(const XmlElement& folder, QList<int>& screenIds) {
    for (const auto& row : folder.children()) {
        if (row->name() == "scr")
            screenIds << row->intAttribute("id");
        else
            addRows(*row, screenIds);
    }
}

void addObjects(const XmlElement& parent, int parentId, SavedItems& items) {
    for (const XmlElement* object : parent.children("obj")) {
        const int id = object->intAttribute("id");
        items[id] = {parentId, object->intAttribute("x")};
        addObjects(*object, id, items);
    }
}

} // namespace

QMap<QString, SavedItems> savedItemsIn(const QString& projectFile) {
    const level::ProjectPaths paths(projectFile);
    QMap<QString, SavedItems> saved;
    const auto project = readXmlFile(projectFile);
    if (!project)
        return saved;
    QList<int> screenIds;
    addRows((*project)->ensureChild("folders"), screenIds);
    for (const XmlElement* layout : (*project)->ensureChild("layouts").children("layout")) {
        const QString name = layout->attribute("nm");
        SavedItems& items = saved[name];
        for (const int screenId : screenIds) {
            const auto screen = readXmlFile(paths.splitFile(level::SplitKind::Screen, name, screenId));
            // A screen that cannot be read is left out with its scenes, so a caller sees them as
            // missing.
            if (!screen)
                continue;
            items[screenId] = {};
            for (const int sceneId : level::ElementReader::sceneIdsOf(**screen)) {
                const auto scene = readXmlFile(paths.splitFile(level::SplitKind::Scene, name, sceneId));
                if (!scene)
                    continue;
                items[sceneId] = {screenId};
                addObjects(**scene, sceneId, items);
            }
        }
    }
    return saved;
}

// The list grows while it is walked: if 1 holds 2 and 2 holds 3, asking for 1 gives 1, 2, 3. The
// id itself is in the result even when the items do not have it.
QList<int> withContent(int id, const SavedItems& items) {
    QList<int> all{id};
    for (int at = 0; at < all.size(); ++at) {
        for (auto item = items.cbegin(); item != items.cend(); ++item) {
            if (item->parent == all[at])
                all << item.key();
        }
    }
    return all;
}

} // namespace tessarine::test
