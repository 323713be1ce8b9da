#include "levelcomposer/sceneview/painting/TurboRender.h"

#include "common/formats/PictureLimits.h"
#include "common/formats/pictures/PictureFile.h"
#include "levelcomposer/sceneview/painting/ScenePainter.h"
#include "project/storage/Warnings.h"

#include <QCoreApplication>
#include <QTimer>

namespace tessarine::level {

void TurboRender::draw(QPainter& painter, const QRect& visible, const Screen& screen, const SceneObject* live) {
    const Key key = {&screen, live, painter.worldTransform(), visible, painter.device()->devicePixelRatioF()};
    if (!isEnabled() || visible.isEmpty()) {
        m_key = {};
        m_background = m_foreground = {};
        render(painter, nullptr, key);
        return;
    }
    if (key != m_key)
        renderCache(key);

    const auto drawLayer = [&](const QPixmap& layer) {
        painter.resetTransform();
        painter.drawPixmap(visible.topLeft(), layer);
        painter.setWorldTransform(key.view);
    };
    drawLayer(m_background);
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
    tellOfTooLarge(scenes.blackImages());
}

void TurboRender::tellOfTooLarge(const QSet<int>& images) {
    QStringList tooLarge;
    for (const int id : images) {
        const QString path = m_context.resources.bases().shownImagePath(id);
        if (m_told.contains(path))
            continue;
        m_told << path;
        if (const QSize size = pictureSize(path); isPictureTooLarge(size.width(), size.height()))
            tooLarge << path + '\n' + reasonOf(readPicture(path));
    }
    // A box in the middle of painting would have all this painted again.
    if (!tooLarge.isEmpty())
        QTimer::singleShot(
            0, qApp, [&prompts = m_context.prompts(), text = tooLarge.join('\n')] { reportError(prompts, text); });
}

void TurboRender::renderCache(const Key& key) {
    m_key = key;
    QPainter background;
    QPainter foreground;
    for (const auto& [layer, painter] :
         {std::pair(&m_background, &background), std::pair(&m_foreground, &foreground)}) {
        *layer = QPixmap(key.visible.size() * key.pixelRatio);
        layer->setDevicePixelRatio(key.pixelRatio);
        layer->fill(Qt::transparent);
        painter->begin(layer);
        painter->setWorldTransform(key.view * QTransform::fromTranslate(-key.visible.x(), -key.visible.y()));
    }
    render(background, &foreground, key);
}

} // namespace tessarine::level
