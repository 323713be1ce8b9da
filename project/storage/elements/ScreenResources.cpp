/*
 * Collects the ids of the resources that screens and layouts use, and caches them by the address
 * of the screen or layout. Nothing here clears the caches, so a change to a screen after its first
 * query does not show in the lists, and one object of this class suits a span in which the model
 * stands still.
 */
#include "project/storage/elements/ScreenResources.h"

#include "project/model/items/ObjectState.h"
#include "project/storage/elements/ElementNames.h"

namespace tessarine::level {

namespace {

/// Compared with every property. A view tells texts of another length apart without a call.
constexpr QStringView kCursorProperty = u"curs";

} // namespace

const ScreenResources::Lists& ScreenResources::of(const Screen& screen) {
    if (const auto found = m_lists.constFind(&screen); found != m_lists.cend())
        return *found;
    ResIds used;
    for (const Scene* scene : screen.getScenes())
        getResIds(*scene, used);
    // Taken before the screen itself is scanned, so the fonts come from its scenes alone, while
    // images and screens also include what the screen's own scan adds.
    const QList<int> fonts = used.fonts.list();
    getResIds(screen, used);
    for (const int id : sharedImages(screen.layout()))
        used.images.add(id);
    return *m_lists.insert(&screen, {used.images.list(), fonts, used.screens.list()});
}

// The layout alone is the key: a later call with other `screens` gets the text of the first one.
const QString& ScreenResources::cursorImages(const Layout& layout, const QList<Screen*>& screens) {
    if (const auto found = m_cursorImages.constFind(&layout); found != m_cursorImages.cend())
        return *found;
    QStringList ids;
    const auto add = [&](const PropertyOwner& item) {
        for (const PropertyList* pairs : {&item.properties(), &item.addedProperties()}) {
            for (const Property& pair : *pairs) {
                if (pair.id == kCursorProperty && !pair.value.isEmpty() && !ids.contains(pair.value))
                    ids << pair.value;
            }
        }
    };
    for (const SceneObject* object : layout.allObjects()) {
        add(*object);
        for (const auto& state : object->states())
            add(*state);
    }
    for (const Screen* screen : screens)
        add(*screen);
    return *m_cursorImages.insert(&layout, ids.join(','));
}

// Remembers one layout at a time. Asking for the screens of one layout after another scans each
// layout once, but switching from A to B and back scans A again.
const QList<int>& ScreenResources::sharedImages(const Layout& layout) {
    if (std::exchange(m_sharedImagesLayout, &layout) != &layout) {
        ResIds used;
        for (const SceneObject* options : layout.objectsOfType(xml::kOptionsType))
            getResIds(*options, used, {.withChildren = false});
        m_sharedImages = used.images.list();
    }
    return m_sharedImages;
}

} // namespace tessarine::level
