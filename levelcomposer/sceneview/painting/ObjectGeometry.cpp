/*
 * Works out where objects lie on the screen and which one is under a point. matrixOf and
 * contentMatrixOf call each other up the parent chain to build an object's transform, and
 * objectRect gives the rectangle in the object's own coordinates; hit tests map the point back
 * through the matrix into that rectangle. findObjectAt combines this with depth, visibility and
 * transparency to choose one object. Nothing is cached here, so each call reads the objects'
 * current values.
 */
#include "levelcomposer/sceneview/painting/ObjectGeometry.h"

#include "project/model/ModelContext.h"
#include "project/model/ResourceLookup.h"
#include "project/model/ValueCodec.h"
#include "project/model/types/BuiltInStates.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace tessarine::level {

namespace {

constexpr float kLowestZ = -100000;

/// A fixed scale is the total one, so the parent's is divided out; that cannot be done when the parent's is 0.
double ownScale(const QString& scale, float fixedScale, double parentScale) {
    // A fixed scale of 0 counts as none. With a fixed scale of 3 under a parent scale of 2 the own
    // scale is 1.5, which the parent's matrix brings back to 3.
    if (fixedScale != 0 && !qFuzzyIsNull(parentScale))
        return fixedScale / parentScale;
    return scale.isEmpty() ? 1 : scale.toFloat();
}

template <typename... Types>
bool isOneOf(const SceneObject& object, Types... types) {
    return (... || (object.type() == QLatin1String(types)));
}

bool isBoard(const SceneObject& object) {
    return isOneOf(object, "match", "match10", "collapse", "bejewelled");
}

/// How far apart the cells of a match-three board are, across and down.
double cellOf(const SceneObject& board) {
    const double share = board.getW() / std::max(board.value(QStringLiteral("cols")).toInt(), 1);
    if (board.value(QStringLiteral("autosize")).toInt() == 0)
        return share;
    const auto widthOf = [&](const QString& parameter) {
        const auto image = board.context().resources().imageGeometry(board.value(parameter).toInt());
        return image ? image->width : 0;
    };
    const int own = widthOf(QStringLiteral("cell"));
    // A board 300 wide with 6 columns has a share of 50. With a cell image of 40 and a token image
    // of 48 the cells are 48 apart; without a cell image they are 50 apart.
    return std::max<double>(own > 0 ? own : share, widthOf(QStringLiteral("token")));
}

/// What the game draws is larger or smaller than the object when its cells have the size of their images.
QSizeF sizeOf(const SceneObject& object) {
    if (!isBoard(object) || object.value(QStringLiteral("autosize")).toInt() == 0)
        return {object.getW(), object.getH()};
    return cellOf(object) *
           QSizeF(object.value(QStringLiteral("cols")).toInt(), object.value(QStringLiteral("rows")).toInt());
}

/// The top left corner of what the game draws around the position of an object that is more than a picture.
QPointF ownCorner(const SceneObject& object) {
    const bool hasPicture = object.value(QStringLiteral("res")).toInt() > 0;
    const QPointF middle(object.getW() / 2, object.getH() / 2);
    if (isOneOf(object, "memory", "words") || (isOneOf(object, "timer") && !hasPicture))
        return -middle;
    if (isBoard(object)) {
        // The first cell lies around the position.
        const double halfCell = cellOf(object) / 2;
        return {-halfCell, -halfCell};
    }
    if (!isOneOf(object, "counter") || hasPicture)
        return {};
    enum Align { Right, Left, Centre };
    const int align = object.value(QStringLiteral("left")).toInt();
    // The last digit of a number that ends at the position begins there.
    const float digitWidth = object.value(QStringLiteral("fs")).toFloat() / 2;
    // With a digit width of 10 and an object 100 wide this is -90, so the rectangle runs from -90
    // to 10; a centred one starts at -45. Alignment values other than 1 and 2 act as Right.
    const float leftmost = digitWidth - object.getW();
    return {align == Left ? 0 : align == Centre ? leftmost / 2 : leftmost, -middle.y()};
}

bool contains(const SceneObject& object, const QTransform& matrix, QPointF point) {
    bool invertible = false;
    // The point is rounded to whole units and the borders are excluded: in a rectangle from 0 to
    // 100, 0.4 misses and 0.6 hits. A scale of 0 leaves no inverse, so such an object is not hit.
    const QPointF exact = matrix.inverted(&invertible).map(point);
    const double x = std::round(exact.x());
    const double y = std::round(exact.y());
    const QRectF rect = objectRect(object);
    return invertible && rect.left() < x && x < rect.right() && rect.top() < y && y < rect.bottom();
}

bool isTransparent(const SceneObject& object) {
    return object.hasAlpha() && object.getAlpha() <= 0;
}

SceneObject* descendantAt(const SceneObject& object, const QTransform& contentMatrix, QPointF point) {
    SceneObject* best = nullptr;
    float bestZ = kLowestZ;
    for (const auto& child : object.childObjects()) {
        // Being hidden in the game drops the whole branch, while being hidden in the editor,
        // tested below, drops only the child itself. On equal z a later child can still replace an
        // earlier one.
        if (child->isHiddenInGame() || child->getZ() < bestZ)
            continue;
        const QTransform childMatrix = matrixOf(*child, contentMatrix);
        // When the child's type does not carry children, its own children are placed in the same
        // coordinates as the child, so the matrix is passed on unchanged.
        const QTransform& inChild = carriesChildren(child->type()) ? childMatrix : contentMatrix;
        const bool hit = !child->isHiddenInEditor() && contains(*child, childMatrix, point);
        for (SceneObject* candidate : {hit ? child.get() : nullptr, descendantAt(*child, inChild, point)}) {
            // The descendant comes after the child and so replaces it, unless it is transparent:
            // such a candidate is taken only while nothing else has been found. The z kept is the
            // child's, so a branch competes with its siblings as a whole.
            if (candidate && (!best || !isTransparent(*candidate))) {
                best = candidate;
                bestZ = child->getZ();
            }
        }
    }
    return best;
}

bool showsPictureAt(const SceneObject& object, QPointF point) {
    if (object.isHiddenInGame() || isTransparent(object))
        return false;
    const bool hasPicture = std::ranges::count(object.imageList(), ImageEntry::kMainMode, &ImageEntry::mode) > 0;
    return (hasPicture && !object.isHiddenInEditor() && containsPoint(object, point)) ||
           std::ranges::any_of(object.childObjects(), [&](const auto& child) { return showsPictureAt(*child, point); });
}

} // namespace

QTransform matrixOf(const SceneObject& object, const QTransform& parentMatrix) {
    const bool nested = object.parentObject() != nullptr;
    QTransform own;
    own.translate(object.getX(), object.getY());
    own.rotate(object.getAngle());
    own.scale(ownScale(object.value(QStringLiteral("sx")), nested ? object.getFixedScaleX() : 0, parentMatrix.m11()),
              ownScale(object.value(QStringLiteral("sy")), nested ? object.getFixedScaleY() : 0, parentMatrix.m22()));
    // Qt applies the left factor first, so a point is scaled, rotated and moved by the object
    // before the parent's matrix acts on it.
    return own * parentMatrix;
}

QTransform matrixOf(const SceneObject* object) {
    return object ? matrixOf(*object, contentMatrixOf(object->parentObject())) : QTransform();
}

// An object whose type does not carry children hands the question to its parent; null, above the
// root, yields the identity matrix and ends the recursion.
QTransform contentMatrixOf(const SceneObject* object) {
    return object && !carriesChildren(object->type()) ? contentMatrixOf(object->parentObject()) : matrixOf(object);
}

QPointF wayInParent(const SceneObject& object, QPointF way) {
    // A way has no position, so the mapped origin is subtracted to cancel the translation. Under
    // an unrotated parent scaled by 2, a way of 10 becomes 5 wherever the parent lies.
    const QTransform toParent = contentMatrixOf(object.parentObject()).inverted();
    return toParent.map(way) - toParent.map(QPointF());
}

QRectF objectRect(const SceneObject& object) {
    const QSizeF size = sizeOf(object);
    const QPointF pivot(object.getPivotX(), object.getPivotY());
    if (!object.isTileStretch())
        return {ownCorner(object) - pivot, size};
    // The game stretches an image away from its pivot.
    const std::vector<ImageEntry>& images = object.imageList();
    const auto main = std::ranges::find(images, ImageEntry::kMainMode, &ImageEntry::mode);
    const std::optional<ImageGeometry> image =
        main == images.end() ? std::nullopt : object.context().resources().imageGeometry(main->imageId);
    if (!image || image->width <= 0 || image->height <= 0)
        return {-pivot, size};
    // The pivot is taken in image pixels here: pivot 50 in an image 100 wide, stretched to 300,
    // puts the left edge at -150.
    return {{-pivot.x() * size.width() / image->width, -pivot.y() * size.height() / image->height}, size};
}

QRect globalRect(const SceneObject& object) {
    const double scaleX = ownScale(object.value(QStringLiteral("sx")), 0, 1);
    const double scaleY = ownScale(object.value(QStringLiteral("sy")), 0, 1);
    int left = truncateToInt(object.getGlobalX() - scaleX * object.getPivotX());
    int top = truncateToInt(object.getGlobalY() - scaleY * object.getPivotY());
    int right = truncateToInt(left + object.getW() * scaleX);
    int bottom = truncateToInt(top + object.getH() * scaleY);
    for (const auto& child : object.childObjects()) {
        const QRect rect = globalRect(*child);
        left = std::min(left, rect.x());
        top = std::min(top, rect.y());
        right = std::max(right, rect.x() + rect.width());
        bottom = std::max(bottom, rect.y() + rect.height());
    }
    return {left, top, right - left, bottom - top};
}

bool containsPoint(const SceneObject& object, QPointF point) {
    return contains(object, matrixOf(&object), point);
}

SceneObject* childAt(SceneObject& object, QPointF point) {
    if (SceneObject* descendant = descendantAt(object, contentMatrixOf(&object), point))
        return descendant;
    return !object.isHiddenInGame() && !object.isHiddenInEditor() && containsPoint(object, point) ? &object : nullptr;
}

Scene* findSceneAt(const Screen& screen, QPointF point) {
    Scene* best = nullptr;
    for (Scene* scene : screen.getScenes()) {
        if (!scene->isHiddenInGame() && scene->getZ() >= (best ? best->getZ() : kLowestZ) &&
            containsPoint(*scene, point))
            best = scene;
    }
    return best;
}

QList<Scene*> scenesFromBelow(const Screen& screen) {
    // NaN compares false with everything, which would break the strict ordering that the sort
    // requires, so it counts as 0.
    const auto depthOf = [](const Scene* scene) { return std::isnan(scene->getZ()) ? 0 : scene->getZ(); };
    QList<Scene*> scenes = screen.getScenes();
    std::stable_sort(scenes.begin(), scenes.end(),
                     [&](const Scene* left, const Scene* right) { return depthOf(left) < depthOf(right); });
    return scenes;
}

SceneObject* findObjectAt(const Screen& screen, QPointF point) {
    // A picture covers the scenes below its own, however deep it lies there.
    QList<Scene*> covered = scenesFromBelow(screen);
    // takeLast removes the scenes from the top down, including the first that shows a picture, so
    // only those below it stay covered. If none shows one, the list ends up empty.
    while (!covered.isEmpty() && !showsPictureAt(*covered.takeLast(), point)) {
    }
    SceneObject* best = nullptr;
    for (Scene* scene : screen.getScenes()) {
        if (covered.contains(scene))
            continue;
        SceneObject* candidate = scene->isHiddenInGame() ? nullptr : childAt(*scene, point);
        if (!candidate || candidate->getZ() < (best ? best->getZ() : kLowestZ))
            continue;
        // A scene hit only by its own area does not displace an object already found in another
        // scene, whatever its z.
        if (!best || best->kind() == ItemKind::Scene || candidate != scene)
            best = candidate;
    }
    return best;
}

QSize sceneSize(const Screen& screen) {
    constexpr double kSpare = 1.1;
    QSizeF size(screen.getWidth(), screen.getHeight());
    const auto scaledSize = [](const SceneObject& object) {
        return QSizeF(object.getScaleX() * object.getW(), object.getScaleY() * object.getH());
    };
    for (const Scene* scene : screen.getScenes()) {
        size = size.expandedTo(scaledSize(*scene));
        const QSizeF origin(scene->getX(), scene->getY());
        for (const auto& object : scene->childObjects())
            size = size.expandedTo(scaledSize(*object) + origin + QSizeF(object->getX(), object->getY()));
    }
    return {truncateToInt(size.width() * kSpare), truncateToInt(size.height() * kSpare)};
}

bool isLockedForEditing(const SceneObject& object) {
    const Scene* scene = object.holdingScene();
    // An object outside any scene counts as locked.
    return !scene || scene->isLockedForEditing();
}

} // namespace tessarine::level
