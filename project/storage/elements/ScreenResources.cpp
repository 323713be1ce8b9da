#include "project/storage/elements/ScreenResources.h"

#include "project/storage/elements/ElementNames.h"

namespace tessarine::level {

const ScreenResources::Lists& ScreenResources::of(const Screen& screen) {
    if (const auto found = m_lists.constFind(&screen); found != m_lists.cend())
        return *found;
    ResIds used = resIdsOf(screen);
    IdList fonts;
    for (const Scene* scene : screen.getScenes())
        getFontIds(*scene, fonts);
    for (const int id : sharedImages(screen.layout()))
        used.images.add(id);
    return *m_lists.insert(&screen, {used.images.list(), fonts.list(), used.screens.list()});
}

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
