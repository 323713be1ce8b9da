#pragma once

#include "levelcomposer/properties/PanelContext.h"

#include <QPainter>
#include <QPixmap>
#include <QTimer>

namespace tessarine::level {

/// Draws the current screen. With the cache on, all that lies behind the live object and all that lies in front of it
/// is kept in two pixmaps of the size of the view, so that dragging draws only the object itself.
class TurboRender {
public:
    explicit TurboRender(const PanelContext& context);

    [[nodiscard]] bool isEnabled() const { return m_context.options.turboRender; }
    /// Something other than the live object has changed. The work is done by the next `draw`.
    void rebuild() { m_key = {}; }
    /// `visible` is the part of the view that can be seen, in pixels; the painter's transform maps the screen to it.
    void draw(QPainter& painter, const QRect& visible, const Screen& screen, const SceneObject* live);

private:
    struct Key {
        const Screen* screen = nullptr;
        const SceneObject* live = nullptr;
        QTransform view;
        QRect visible;
        qreal pixelRatio = 1;

        bool operator==(const Key&) const = default;
    };

    void render(QPainter& painter, QPainter* foreground, const Key& key);
    void renderCache(const Key& key);
    /// Has the user told, once for each picture.
    void noteTooLarge(const QSet<int>& images);
    /// Waits until no other dialog, menu or drag has the user's hands.
    void tellOfTooLarge();

    PanelContext m_context;
    Key m_key;
    QPixmap m_background;
    QPixmap m_foreground;
    bool m_liveIsShown = false;
    QSet<QString> m_noted;
    QStringList m_tooLarge;
    QTimer m_notice;
};

} // namespace tessarine::level
