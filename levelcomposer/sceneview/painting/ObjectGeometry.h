#pragma once

// Where objects lie on their screen, and which of them is under a point. Points are in the screen's coordinates.

#include "project/model/items/Screen.h"

#include <QTransform>

namespace tessarine::level {

/// From the object's own coordinates to the screen's, given the same for its parent.
[[nodiscard]] QTransform matrixOf(const SceneObject& object, const QTransform& parentMatrix);
/// The identity for null.
[[nodiscard]] QTransform matrixOf(const SceneObject* object);
/// The same from the coordinates in which the object's children lie.
[[nodiscard]] QTransform contentMatrixOf(const SceneObject* object);
/// A way on the screen as the object's position has to go it, in the coordinates of its parent.
[[nodiscard]] QPointF wayInParent(const SceneObject& object, QPointF way);
/// In the object's own coordinates, in which its pivot is the origin.
[[nodiscard]] QRectF objectRect(const SceneObject& object);

/// Around the object and all below it, going by their positions and own scales: turns and the scales of parents are not
/// looked at.
[[nodiscard]] QRect globalRect(const SceneObject& object);

[[nodiscard]] bool containsPoint(const SceneObject& object, QPointF point);
/// The object of the subtree to pick: the topmost, and a transparent one only when nothing else is there.
[[nodiscard]] SceneObject* childAt(SceneObject& object, QPointF point);
[[nodiscard]] Scene* findSceneAt(const Screen& screen, QPointF point);
/// In the order in which the game draws them.
[[nodiscard]] QList<Scene*> scenesFromBelow(const Screen& screen);
/// Prefers objects to scenes.
[[nodiscard]] SceneObject* findObjectAt(const Screen& screen, QPointF point);

/// The size that holds the screen, its scenes and their top objects, with a tenth to spare.
[[nodiscard]] QSize sceneSize(const Screen& screen);

/// Whether the user has locked the object's scene, or a screen that shows it.
[[nodiscard]] bool isLockedForEditing(const SceneObject& object);

} // namespace tessarine::level
