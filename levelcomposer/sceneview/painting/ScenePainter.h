#pragma once

#include "project/model/items/Screen.h"

#include <QPainter>

namespace tessarine::level {

class LoadedResources;

/// Draws a screen with its scenes and objects, through a painter whose transform maps the screen to the view.
class ScenePainter {
public:
    /// What lies wholly outside `area`, given in the screen's coordinates, is skipped.
    ScenePainter(QPainter& painter, LoadedResources& resources, const QRectF& area);

    /// When the walk comes to `live`, it leaves that subtree out and goes on with the other painter.
    void divertAt(const SceneObject* live, QPainter& foreground);
    [[nodiscard]] bool wasDiverted() const { return m_painter == m_foreground; }

    /// The images that were drawn as black areas, since there is no picture.
    [[nodiscard]] const QSet<int>& blackImages() const { return m_blackImages; }

    /// The chequer behind the screen.
    void drawBackground(const Screen& screen);
    void drawScenes(const Screen& screen);
    /// One subtree, in the place that it has on its screen.
    void drawSubtree(const SceneObject& object);
    /// Its frame and its pivot alone.
    void drawFrame(const SceneObject& object);
    /// The grid lines and the frame of the screen.
    void drawGrid(const Screen& screen, int step);

private:
    void draw(const SceneObject& object, const QTransform& parentMatrix, double parentAlpha);
    void paint(const SceneObject& object, const QTransform& matrix, double alpha);
    void paintFrame(const SceneObject& object, const QRectF& rect);
    void paintImages(const SceneObject& object, const QRectF& rect, double alpha);
    void paintMainImage(const SceneObject& object, const QRectF& rect, const QPixmap& pixmap);
    void paintOnCorners(const SceneObject& object, const QPixmap& pixmap);
    void paintRectangle(const SceneObject& object, const QRectF& rect);
    void paintSceneFrame(const SceneObject& scene, bool filled);
    [[nodiscard]] bool isInSight(const SceneObject& object, const QRectF& rect, const QTransform& matrix) const;

    QPainter* m_painter;
    QPainter* m_foreground = nullptr;
    const SceneObject* m_live = nullptr;
    LoadedResources& m_resources;
    QTransform m_view;
    QRectF m_area;
    QSet<int> m_blackImages;
};

} // namespace tessarine::level
