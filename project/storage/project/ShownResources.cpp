/*
 * Gathers the ids of the loading pictures in the project's folder, then those named by the scenes,
 * screens and tile maps of each layout.
 */
#include "project/storage/project/ShownResources.h"

#include "project/settings/LoadingPictures.h"
#include "project/storage/project/LevelConfigs.h"

namespace tessarine::level {

ShownResources shownResources(const StorageContext& context) {
    const QString folder = context.stored.paths.folder();
    // Items name fonts by other ids than the base does, so these are translated through the base's
    // own map.
    const IdMap fontIdMap = context.stored.resources.base.getFontIdMap();
    ShownResources shown;
    for (const int id : LoadingPictures::allIn(folder))
        shown.images.add(id);
    for (const auto& layout : context.document.layouts()) {
        for (const PropertyOwner* item : layout->scenesAndScreens()) {
            getResIds(*item, shown);
            getFontIdsMapped(*item, shown.fonts, fontIdMap);
        }
        for (const int id : imagesOfTileMaps(folder, layout->getScreens()))
            shown.images.add(id);
    }
    return shown;
}

} // namespace tessarine::level
