/*
 * Paints a screen by walking its scenes and their objects depth first, handing down the matrix and
 * opacity that children inherit. The view transform is read once from the painter; each step sets
 * an object's matrix times that view, and the public drawing calls leave the plain view behind
 * them. An object in sight gets its images or its bordered rectangle first, then its frame and
 * pivot. A diversion has to be set before the walk begins, since the walk swaps painters when it
 * reaches the live object. Ids of images without a picture gather along the way for the caller to
 * read afterwards.
 */
#include "levelcomposer/sceneview/painting/ScenePainter.h"

#include "levelcomposer/properties/LoadedResources.h"
#include "levelcomposer/properties/browser/ColorText.h"
#include "levelcomposer/sceneview/painting/ObjectGeometry.h"
#include "project/model/types/BuiltInStates.h"

#include <QPainterPath>

#include <algorithm>
#include <array>
#include <cmath>

namespace tessarine::level {

namespace {

// In pixels of the view, not units of the screen, because paintFrame drops the scale before it
// draws the pivot.
constexpr double kPivotRadius = 3;
constexpr double kSceneFrameWidth = 3;
constexpr double kSceneFillAlpha = 0.1;
constexpr double kGridOpacity = 0.25;
// With a step of 10 and a zoom of 0.3 the lines would be 3 pixels apart, so the grid is left out;
// at 0.4 they are 4 apart and it is drawn.
constexpr double kLeastGridPixels = 4;
constexpr int kChequerSize = 10;

double ownAlpha(const SceneObject& object) {
    return object.hasAlpha() ? object.getAlpha() : 1;
}

// Multiplies the opacities of those ancestors that carry their children: 0.5 inside 0.5 gives
// 0.25. This must agree with what draw hands down, or a subtree drawn by itself would differ from
// the same subtree in the whole screen.
double contentAlpha(const SceneObject* object) {
    if (!object)
        return 1;
    return (carriesChildren(object->type()) ? ownAlpha(*object) : 1) * contentAlpha(object->parentObject());
}

QColor frameColor(const SceneObject& object) {
    return object.isSelected() ? Qt::green : Qt::red;
}

// A width of 0 gives Qt's cosmetic pen, which is one pixel wide at any zoom.
QPen framePen(const QColor& color, double width) {
    return {color, width, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin};
}

// Cuts towards zero and keeps the top left corner: a width of 10.9 becomes 10, and -10.9 becomes
// -10.
QRectF truncatedSize(const QRectF& rect) {
    return {rect.topLeft(), QSizeF(std::trunc(rect.width()), std::trunc(rect.height()))};
}

QRectF screenRect(const Screen& screen) {
    return truncatedSize({0, 0, screen.getWidth(), screen.getHeight()});
}

/// Of an image that has its own: top left, bottom left, bottom right, top right.
QPolygonF cornersOf(const SceneObject& object) {
    // The order of the corners has to match that of the picture's corners in paintOnCorners, which
    // pairs them by index.
    QPolygonF corners;
    for (const int number : {1, 2, 3, 4}) {
        corners << QPointF(object.floatValue(QStringLiteral("vertex_x%1").arg(number)),
                           object.floatValue(QStringLiteral("vertex_y%1").arg(number)));
    }
    return corners;
}

QImage chequer() {
    QImage tile(2 * kChequerSize, 2 * kChequerSize, QImage::Format_RGB32);
    // A new QImage holds undefined pixels, so the whole tile is filled before the two darker
    // squares go on its diagonal, at (0, 0) and (10, 10).
    tile.fill(QColor(0xfa, 0xfa, 0xfa));
    QPainter painter(&tile);
    for (const int corner : {0, kChequerSize})
        painter.fillRect(corner, corner, kChequerSize, kChequerSize, QColor(0xec, 0xec, 0xec));
    return tile;
}

} // namespace

// The painter needs its transform before this point: the view is copied here, and later changes to
// the painter's transform are overwritten by the drawing calls.
ScenePainter::ScenePainter(QPainter& painter, LoadedResources& resources, const QRectF& area)
    : m_painter(&painter), m_resources(resources), m_view(painter.worldTransform()), m_area(area) {
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
}

void ScenePainter::divertAt(const SceneObject* live, QPainter& foreground) {
    m_live = live;
    m_foreground = &foreground;
    // Both painters need the same hints, or objects in front of the live one would look different
    // from those behind it. The transform need not be copied, since draw sets it from the view.
    foreground.setRenderHints(m_painter->renderHints());
}

void ScenePainter::drawBackground(const Screen& screen) {
    static const QImage pattern = chequer();
    m_painter->setWorldTransform(m_view);
    m_painter->fillRect(screenRect(screen) & m_area, QBrush(pattern));
}

void ScenePainter::drawScenes(const Screen& screen) {
    // Scenes have no parent, so the walk starts with the identity and full opacity. If it was
    // diverted on the way, m_painter is the foreground painter from then on, also for the line
    // that resets the transform.
    for (const Scene* scene : scenesFromBelow(screen))
        draw(*scene, {}, 1);
    m_painter->setWorldTransform(m_view);
}

void ScenePainter::drawSubtree(const SceneObject& object) {
    // Starts with the matrix and opacity that the full walk would have had here. Whether an
    // ancestor is hidden is not looked at, so the caller has to know that the object is shown.
    draw(object, contentMatrixOf(object.parentObject()), contentAlpha(object.parentObject()));
    m_painter->setWorldTransform(m_view);
}

void ScenePainter::drawFrame(const SceneObject& object) {
    m_painter->setWorldTransform(matrixOf(&object) * m_view);
    m_painter->setPen(framePen(frameColor(object), 0));
    paintFrame(object, objectRect(object));
    m_painter->setWorldTransform(m_view);
}

void ScenePainter::draw(const SceneObject& object, const QTransform& parentMatrix, double parentAlpha) {
    // Hidden in the game drops the whole subtree, while hidden in the editor drops just the
    // object's own painting and still draws its children. This test comes before the one for the
    // live object, so a hidden live object causes no diversion.
    if (object.isHiddenInGame())
        return;
    if (&object == m_live) {
        // From here on everything goes to the foreground: later siblings, later scenes and the
        // closing outline of the scene that holds the live object.
        m_painter = m_foreground;
        return;
    }
    const QTransform matrix = matrixOf(object, parentMatrix);
    const double alpha = parentAlpha * ownAlpha(object);
    const bool shown = !object.isHiddenInEditor();
    const bool isScene = object.kind() == ItemKind::Scene;

    if (shown && isScene)
        paintSceneFrame(object, true);
    else if (shown)
        paint(object, matrix, alpha);
    // Children of an object that does not carry them lie in the coordinates of that object's
    // parent, so they get the parent's matrix and opacity unchanged.
    const bool carries = carriesChildren(object.type());
    for (const SceneObject* child : object.drawList())
        draw(*child, carries ? matrix : parentMatrix, carries ? alpha : parentAlpha);
    // The outline is drawn a second time, without the fill, so that the scene's children do not
    // cover it.
    if (shown && isScene)
        paintSceneFrame(object, false);
}

bool ScenePainter::isInSight(const SceneObject& object, const QRectF& rect, const QTransform& matrix) const {
    // Underlays, overlays and frame parts have sizes of their own.
    const auto& images = object.imageList();
    if (std::ranges::any_of(images, [](const ImageEntry& image) { return image.mode != ImageEntry::kMainMode; }))
        return true;
    // The pivot circle has a fixed size in pixels, so its reach on the screen grows as the view
    // shrinks: at a zoom of 0.5 it is (3 + 1) / 0.5 = 8 units. The zoom is read from m11, which
    // holds for a view that is scaled but not turned.
    const double reach = (kPivotRadius + 1) / m_view.m11();
    // The pivot may lie outside the rectangle. It is added as a unit square because Qt leaves a
    // null rectangle out of a union.
    QRectF withPivot = rect.normalized() | QRectF(0, 0, 1, 1);
    if (object.isUseVertex())
        withPivot |= cornersOf(object).boundingRect();
    return matrix.mapRect(withPivot).adjusted(-reach, -reach, reach, reach).intersects(m_area);
}

void ScenePainter::paint(const SceneObject& object, const QTransform& matrix, double alpha) {
    const QRectF rect = objectRect(object);
    if (!isInSight(object, rect, matrix))
        return;
    // The transform and the pen have to be set before paintFrame, which relies on both.
    m_painter->setWorldTransform(matrix * m_view);
    m_painter->setPen(framePen(frameColor(object), 0));
    if (object.type() == QLatin1String("rectangle"))
        paintRectangle(object, rect);
    else
        paintImages(object, rect, alpha);
    // The frame and pivot stay fully visible however transparent the object is.
    m_painter->setOpacity(1);
    paintFrame(object, rect);
}

void ScenePainter::paintFrame(const SceneObject& object, const QRectF& rect) {
    m_painter->setBrush(Qt::NoBrush);
    m_painter->drawRect(truncatedSize(rect));
    // The object's origin is its pivot, so the translation of the current transform is the pivot's
    // place in the view. Keeping nothing but that translation leaves the circle round and of one
    // size under any turn or scale. The transform is not put back; callers set their own.
    const QTransform toView = m_painter->worldTransform();
    m_painter->setWorldTransform(QTransform::fromTranslate(toView.dx(), toView.dy()));
    m_painter->setBrush(frameColor(object));
    m_painter->drawEllipse(QPointF(), kPivotRadius, kPivotRadius);
}

void ScenePainter::paintImages(const SceneObject& object, const QRectF& rect, double alpha) {
    m_painter->setOpacity(alpha);
    for (const ImageEntry& image : object.imageList()) {
        // Images are painted in the order of the list. Modes below the main one are passed over,
        // apart from the underlay, and those above it are laid at the top left corner in their own
        // size.
        if (image.mode < ImageEntry::kMainMode && image.mode != ImageEntry::kUnderlayMode)
            continue;
        const LoadedResources::Picture picture = m_resources.picture(image.imageId);
        if (image.mode == ImageEntry::kUnderlayMode) {
            // An underlay is placed by its own pivot, which falls on the object's origin. As this
            // case comes first, an underlay without a picture is neither blackened nor noted.
            m_painter->drawPixmap(-picture.pivot, picture.pixmap);
        } else if (picture.pixmap.isNull()) {
            // An object without an area shows no black, yet its image is still noted below.
            if (!rect.isEmpty())
                m_painter->fillRect(truncatedSize(rect), Qt::black);
            m_blackImages << image.imageId;
        } else if (image.mode == ImageEntry::kMainMode) {
            paintMainImage(object, rect, picture.pixmap);
        } else {
            m_painter->drawPixmap(rect.topLeft(), picture.pixmap);
        }
    }
}

void ScenePainter::paintMainImage(const SceneObject& object, const QRectF& rect, const QPixmap& pixmap) {
    // Free corners take precedence over tiling. An untiled picture keeps its own size, whatever
    // the size of the rectangle.
    if (object.isUseVertex())
        paintOnCorners(object, pixmap);
    else if (!object.isTiled())
        m_painter->drawPixmap(rect.topLeft(), pixmap);
    else if (object.isTileRepeat())
        m_painter->drawTiledPixmap(rect, pixmap);
    else if (object.isTileStretch())
        m_painter->drawPixmap(rect, pixmap, pixmap.rect());
}

void ScenePainter::paintOnCorners(const SceneObject& object, const QPixmap& pixmap) {
    const QRectF whole = pixmap.rect();
    const QPolygonF picture({whole.topLeft(), whole.bottomLeft(), whole.bottomRight(), whole.topRight()});
    const QPolygonF corners = cornersOf(object);
    // As the game does it: each half by itself, and the picture bends where they meet.
    const QTransform toView = m_painter->worldTransform();
    // The halves share the diagonal from top left to bottom right, so together they cover the
    // picture.
    for (const std::array<int, 3>& half : {std::array{0, 1, 2}, std::array{0, 2, 3}}) {
        const auto triangle = [&](const QPolygonF& points) {
            const QPointF origin = points[half[0]];
            const QPointF first = points[half[1]] - origin;
            const QPointF second = points[half[2]] - origin;
            // Takes (0, 0), (1, 0) and (0, 1) to the three points of the half.
            return QTransform(first.x(), first.y(), second.x(), second.y(), origin.x(), origin.y());
        };
        m_painter->save();
        // Qt applies the left factor first: from the picture to the unit triangle, on to the
        // object's corners, then to the view. For a 100 by 50 picture with corners (0, 0), (0, 60)
        // and (120, 80), the point (50, 50) is half of both edges and lands on (60, 70).
        m_painter->setWorldTransform(triangle(picture).inverted() * triangle(corners) * toView);
        QPainterPath path;
        path.addPolygon(QPolygonF({picture[half[0]], picture[half[1]], picture[half[2]]}));
        // The path is in the picture's coordinates, so the transform must be set first.
        // Intersecting keeps a clip that the painter already had, and save and restore keep this
        // half's clip from the next one.
        m_painter->setClipPath(path, Qt::IntersectClip);
        m_painter->drawPixmap(QPointF(), pixmap);
        m_painter->restore();
    }
}

// Puts the corners down in their own size, tiles the borders between them and fills the middle. A
// part without a picture has the size 0 by 0, so its neighbours reach to the edge and fill skips
// it.
void ScenePainter::paintRectangle(const SceneObject& object, const QRectF& rect) {
    QHash<QString, QPixmap> parts;
    for (const ImageEntry& image : object.imageList())
        parts.insert(image.propertyId, m_resources.picture(image.imageId).pixmap);
    const auto size = [&](const char* id) { return parts.value(id).size(); };
    const auto fill = [&](const char* id, double x, double y, double width, double height, bool stretched = false) {
        const QPixmap part = parts.value(id);
        // Corners that together are as large as the rectangle leave nothing between them, and the
        // width or height comes out as zero or less.
        if (part.isNull() || width <= 0 || height <= 0)
            return;
        const QRectF area = QRectF(x, y, width, height).translated(rect.topLeft());
        stretched ? m_painter->drawPixmap(area, part, part.rect()) : m_painter->drawTiledPixmap(area, part);
    };
    const auto corner = [&](const char* id, double x, double y) {
        fill(id, x, y, size(id).width(), size(id).height());
    };

    const QSize topLeft = size("cLT");
    // With a width of 100, a left corner of 8 and a right one of 12, the right corner starts at 88
    // and the top border runs for 80 from 8.
    const double right = std::trunc(rect.width() - size("cRT").width());
    const double bottom = std::trunc(rect.height() - size("cLB").height());
    const double lastX = std::trunc(rect.width() - size("cRB").width());
    const double lastY = std::trunc(rect.height() - size("cRB").height());
    corner("cLT", 0, 0);
    corner("cRT", right, 0);
    corner("cLB", 0, bottom);
    corner("cRB", lastX, lastY);
    fill("bT", topLeft.width(), 0, right - topLeft.width(), size("bT").height());
    fill("bR", right, size("cRT").height(), size("bR").width(), lastY - size("cRT").height());
    fill("bB", size("cLB").width(), bottom, lastX - size("cLB").width(), size("bB").height());
    fill("bL", 0, topLeft.height(), size("bL").width(), bottom - topLeft.height());
    fill("fillText", topLeft.width(), topLeft.height(), lastX - topLeft.width(), lastY - topLeft.height(),
         object.value(QStringLiteral("bFillTp")).toInt() == 1);
}

void ScenePainter::paintSceneFrame(const SceneObject& scene, bool filled) {
    QColor fill = frameColor(scene);
    fill.setAlphaF(kSceneFillAlpha);
    m_painter->setWorldTransform(matrixOf(&scene) * m_view);
    // The scene's own colour goes on in the filled pass alone, beneath the faint tint of the frame
    // colour that drawRect adds.
    if (const QColor color = colorFromText(scene.value(QStringLiteral("fill")), true); filled && color.isValid())
        m_painter->fillRect(truncatedSize(objectRect(scene)), color);
    m_painter->setBrush(filled ? QBrush(fill) : QBrush());
    // The cosmetic pen counts in pixels, so the frame is 3 wide from a zoom of 1 upwards and thins
    // below it: 1.5 at a zoom of 0.5.
    QPen pen = framePen(frameColor(scene), kSceneFrameWidth * std::min(1.0, m_view.m11()));
    pen.setCosmetic(true);
    m_painter->setPen(pen);
    m_painter->drawRect(truncatedSize(objectRect(scene)));
}

void ScenePainter::drawGrid(const Screen& screen, int step) {
    const QRectF rect = screenRect(screen);
    const QRectF seen = rect & m_area;
    m_painter->setWorldTransform(m_view);
    // A step of 0 fails this test as well, which keeps it from the divisions below.
    if (step * m_view.m11() >= kLeastGridPixels && !seen.isEmpty()) {
        // Each line starts at the same place of its dash pattern, whatever part of the view is repainted.
        const QPointF first(std::floor(seen.left() / step) * step, std::floor(seen.top() / step) * step);
        QVector<QLineF> lines;
        for (int i = 0; first.x() + i * step <= seen.right(); ++i)
            lines << QLineF(first.x() + i * step, first.y(), first.x() + i * step, seen.bottom());
        for (int i = 0; first.y() + i * step <= seen.bottom(); ++i)
            lines << QLineF(first.x(), first.y() + i * step, seen.right(), first.y() + i * step);
        m_painter->setPen(QPen(Qt::blue, 0, Qt::DashLine, Qt::SquareCap, Qt::BevelJoin));
        m_painter->setOpacity(kGridOpacity);
        m_painter->drawLines(lines);
        m_painter->setOpacity(1);
    }
    // The screen's frame is drawn even where the grid is too dense or out of sight.
    m_painter->setPen(framePen(Qt::blue, 2));
    m_painter->setBrush(Qt::NoBrush);
    m_painter->drawRect(rect);
}

} // namespace tessarine::level
