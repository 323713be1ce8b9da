#pragma once

#include "project/model/items/Layout.h"
#include "project/model/scans/ReferenceScans.h"

#include <QHash>

namespace tessarine::level {

/// What a layout and each of its screens need to have loaded. They are scanned once, however many files name that.
class ScreenResources {
public:
    struct Lists {
        QList<int> images;
        QList<int> fonts;
        /// Those that the screen's scenes lead to.
        QList<int> screens;
    };

    const Lists& of(const Screen& screen);
    /// The images of the mouse cursors between commas, each once: those of the scenes, then those of `screens`.
    const QString& cursorImages(const Layout& layout, const QList<Screen*>& screens);

private:
    const QList<int>& sharedImages(const Layout& layout);

    QHash<const Screen*, Lists> m_lists;
    QHash<const Layout*, QString> m_cursorImages;
    const Layout* m_sharedImagesLayout = nullptr;
    QList<int> m_sharedImages;
};

} // namespace tessarine::level
