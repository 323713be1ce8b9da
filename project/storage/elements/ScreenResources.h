#pragma once

#include "project/model/items/Layout.h"
#include "project/model/scans/ReferenceScans.h"

#include <QHash>

namespace tessarine::level {

/// What each screen of a layout needs to have loaded. A screen is scanned once, however many files name its resources.
class ScreenResources {
public:
    struct Lists {
        QList<int> images;
        QList<int> fonts;
        /// Those that the screen's scenes lead to.
        QList<int> screens;
    };

    const Lists& of(const Screen& screen);

private:
    const QList<int>& sharedImages(const Layout& layout);

    QHash<const Screen*, Lists> m_lists;
    const Layout* m_sharedImagesLayout = nullptr;
    QList<int> m_sharedImages;
};

} // namespace tessarine::level
