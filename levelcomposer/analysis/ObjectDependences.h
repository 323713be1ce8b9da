#pragma once

// What the dependence finder asks of a project.

#include "project/model/items/Layout.h"
#include "project/model/scans/ReferenceScans.h"
#include "project/storage/resources/ProjectResources.h"

namespace tessarine::level {

/// The objects that the project tree shows, by id. Scenes are not among them.
using ObjectsById = QHash<int, SceneObject*>;

[[nodiscard]] ObjectsById objectsInTree(const Layout& layout);
[[nodiscard]] Dependencies collectDependencies(SceneObject& item, const ObjectsById& objects,
                                               DependencyOptions options);
/// The scenes and objects that refer to the object.
[[nodiscard]] QVector<SceneObject*> findReferrers(const Layout& layout, int objectId);

enum class DependenceKind { None, Text, Image, Sound, Video, Object };

inline const QString kUnknownName = QStringLiteral("<unknown>");

/// A resource or a text of a record.
struct NamedDependence {
    DependenceKind kind;
    int id;
    /// `kUnknownName` when the bases lack it.
    QString name;
};

/// The images, sounds, videos and texts of the record, in that order.
[[nodiscard]] std::vector<NamedDependence> namedDependences(const Dependencies& record,
                                                            const ProjectResources& resources);

} // namespace tessarine::level
