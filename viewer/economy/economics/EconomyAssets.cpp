/*
 * Gathers the images that an economy's windows can show and checks the designer's item lists
 * against each other. Both jobs walk the same model: the find tables of the locations' levels and
 * of the monsters, the collections and the inventory. For the images, the numbers of text rows are
 * first collected into one set, then turned into pictures, and pictures that hang on no row are
 * added beside them. The checks change nothing in the model and only write messages.
 */
#include "viewer/economy/economics/EconomyAssets.h"

#include "viewer/base/Log.h"
#include "viewer/economy/economics/Economy.h"
#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {
namespace {

// The pointers lead into the model itself, so they hold only while its locations, levels and
// monsters stay where they are. Both callers use them at once and drop them.
std::vector<const FindTable*> allFindTables(const EconomyModel& model) {
    std::vector<const FindTable*> tables;
    for (const Location& location : model.locations.all()) {
        for (const SkillLevel& level : location.levels)
            tables.push_back(&level.finds);
    }
    for (const Monster& monster : model.monsters)
        std::ranges::copy(monster.findTables(), std::back_inserter(tables));
    return tables;
}

/// The text rows whose icons may be shown.
std::unordered_set<int> shownRows(const Economy& economy) {
    const EconomyModel& model = economy.model;
    // A set, since one item may lie in several tables and belong to a collection as well, yet its
    // picture has to be asked for only once.
    std::unordered_set<int> rows;
    for (const FindTable* table : allFindTables(model))
        rows.insert(table->collection.items.begin(), table->collection.items.end());
    for (const Location& location : model.locations.all()) {
        rows.insert({location.name, location.key.id, location.linkedKey});
        for (const SkillLevel& level : location.levels)
            rows.insert(level.neededItem.id);
        for (const Drop& artefact : location.artefacts)
            rows.insert(artefact.id);
    }
    for (const AnomalyKind& kind : model.locations.anomalyKinds())
        rows.insert({kind.textId, kind.item});
    for (const Monster& monster : model.monsters)
        rows.insert(monster.name);
    for (const Collection& collection : model.collections.all()) {
        rows.insert({collection.name, collection.rewardItem});
        for (const Collection::Entry& item : collection.items)
            rows.insert(item.id);
    }
    // An economy without items gives an empty span here, so that the loop simply does not run.
    for (const Item& item : economy.items() ? economy.items()->inventory().all() : std::span<const Item>())
        rows.insert({item.info->id, item.info->effect.anomalyText});
    return rows;
}

} // namespace

void addEconomyImages(const Economy& economy, ResourceLists& lists) {
    for (const std::string_view key : {"resdigits", "addloc_ico", "res1redeem", "res2redeem"})
        lists.addImage(economy.object.params(), key);
    if (const GEItems* items = economy.items()) {
        lists.addImage(items->params(), "res1priceico");
        lists.addImage(items->params(), "res2priceico");
    }
    for (const int row : shownRows(economy))
        preload(lists, pictureOf(economy.engine, row));
    // Previews and task icons belong to the location itself and not to a text row, so the loop
    // above does not reach them.
    for (const Location& location : economy.model.locations.all()) {
        preload(lists, location.preview);
        preload(lists, location.taskIcon);
    }
    // The row loop has already asked for the collection's picture in its default size; this adds
    // the large one.
    for (const Collection& collection : economy.model.collections.all())
        preload(lists, pictureOf(economy.engine, collection.name, Picture::Large));
}

void checkConsistency(const Economy& economy) {
    const EconomyModel& model = economy.model;
    for (const FindTable* table : allFindTables(model)) {
        for (const int id : table->collection.items) {
            // A negative result means that no collection holds the item.
            if (model.collections.findCollectionOfItem(id) < 0)
                consoleLog("No collection found for id = %d", id);
        }
    }
    // The opposite direction: each collection entry has to turn up among the items that can be
    // found. The set is built once, ahead of the nested loops.
    const std::unordered_set<int> findable = model.findableItems();
    for (const Collection& collection : model.collections.all()) {
        for (const Collection::Entry& item : collection.items) {
            if (!findable.contains(item.id))
                warnDesigner(formatText("no location for collection item %d", item.id));
        }
    }
    GEItems* items = economy.items();
    for (const Location& location : model.locations.all()) {
        for (const SkillLevel& level : location.levels) {
            for (const int id : level.finds.inventory.items) {
                // Without an items object there is no list to compare with, and the check is
                // passed over.
                if (items && !items->findItem(id))
                    warnDesigner(formatText("wrong inventory item %d", id));
            }
        }
    }
}

} // namespace tessarine::viewer::economy
