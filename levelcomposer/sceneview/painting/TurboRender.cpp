/*
 * Paints a screen either directly or from two cached layers, which are made again when the key
 * they were made for no longer matches. A cached draw lays down the background, paints the live
 * subtree afresh and puts the foreground over it. Images that came out black are checked for size
 * after painting, and a timer reports those refused.
 */
#include "levelcomposer/sceneview/painting/TurboRender.h"

#include "common/formats/pictures/PictureFile.h"
#include "levelcomposer/sceneview/painting/ScenePainter.h"
#include "project/storage/Warnings.h"

#include <QApplication>

#include <utility>

namespace tessarine::level {

TurboRender::TurboRender(const PanelContext& context) : m_context(context) {
    m_notice.setSingleShot(true);
    m_notice.callOnTimeout([this] { tellOfTooLarge(); });
}

void TurboRender::draw(QPainter& painter, const QRect& visible, const Screen& screen, const SceneObject* live) {
    const Key key = {&screen, live, painter.worldTransform(), visible, painter.device()->devicePixelRatioF()};
    if (!isEnabled() || visible.isEmpty()) {
        // Emptying the key makes the next cached draw build its layers anew, and the pixmaps'
        // memory is given back meanwhile.
        m_key = {};
        m_background = m_foreground = {};
        render(painter, nullptr, key);
        return;
    }
    if (key != m_key)
        renderCache(key);

    const auto drawLayer = [&](const QPixmap& layer) {
        // The layers are already in pixels of the view, so the screen's transform must not be
        // applied to them again.
        painter.resetTransform();
        painter.drawPixmap(visible.topLeft(), layer);
        painter.setWorldTransform(key.view);
    };
    drawLayer(m_background);
    // Without a diversion the whole screen is in the background layer, and the live object is
    // missing or hidden.
    if (m_liveIsShown) {
        ScenePainter(painter, m_context.resources, key.view.inverted().mapRect(QRectF(visible))).drawSubtree(*live);
        drawLayer(m_foreground);
    }
}

void TurboRender::render(QPainter& painter, QPainter* foreground, const Key& key) {
    const EditorOptions& options = m_context.options;
    ScenePainter scenes(painter, m_context.resources, key.view.inverted().mapRect(QRectF(key.visible)));
    if (foreground)
        scenes.divertAt(key.live, *foreground);
    if (options.drawGrid)
        scenes.drawBackground(*key.screen);
    scenes.drawScenes(*key.screen);
    if (options.drawGrid)
        scenes.drawGrid(*key.screen, options.gridSize);
    m_liveIsShown = scenes.wasDiverted();
    noteTooLarge(scenes.blackImages());
}

void TurboRender::noteTooLarge(const QSet<int>& images) {
    for (const int id : images) {
        const QString path = m_context.resources.bases().shownImagePath(id);
        if (m_noted.contains(path))
            continue;
        // Noted before the check, so a picture that fits is not measured again either.
        m_noted << path;
        if (const Status fits = checkPictureSize(pictureSize(path), path); !fits)
            m_tooLarge << reasonOf(fits);
    }
    // A box in the middle of painting would have all this painted again.
    if (!m_tooLarge.isEmpty())
        m_notice.start(0);
}

void TurboRender::tellOfTooLarge() {
    constexpr int kRetryMs = 100;
    // Else a key that is meant for another dialog would close this one unread.
    if (QApplication::activeModalWidget() || QApplication::activePopupWidget() || QApplication::mouseButtons())
        return m_notice.start(kRetryMs);
    // The list is emptied before the report, so whatever is added meanwhile waits for the next
    // one.
    reportError(m_context.prompts(), std::exchange(m_tooLarge, {}).join('\n'));
}

void TurboRender::renderCache(const Key& key) {
    m_key = key;
    QPainter background;
    QPainter foreground;
    // Visible pixels of 800 by 600 at a ratio of 1.5 need a pixmap of 1200 by 900.
    for (const auto& [layer, painter] :
         {std::pair(&m_background, &background), std::pair(&m_foreground, &foreground)}) {
        *layer = QPixmap(key.visible.size() * key.pixelRatio);
        layer->setDevicePixelRatio(key.pixelRatio);
        // A new pixmap has undefined content, and the foreground must let the live object show
        // through.
        layer->fill(Qt::transparent);
        painter->begin(layer);
        painter->setWorldTransform(key.view * QTransform::fromTranslate(-key.visible.x(), -key.visible.y()));
    }
    render(background, &foreground, key);
}

} // namespace tessarine::level
