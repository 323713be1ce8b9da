#pragma once

// What a drag carries from one editor to another: a data stream whose first string, the marker, tells its kind.

#include <QByteArray>
#include <QList>
#include <QMimeData>
#include <QString>

#include <memory>
#include <optional>

namespace tessarine {

inline constexpr char kDragMimeType[] = "application/vnd.text.list";

inline constexpr char kResourceDragMarker[] = "____asset_composer_data____";
inline constexpr char kTextsDragMarker[] = "____text_composer_data____";
inline constexpr char kSceneObjectsDragMarker[] = "____scene_object_data____";
inline constexpr char kProjectTreeDragMarker[] = "project_tree";

/// The type codes of resources as a drag carries them.
enum class DraggedType : qint32 {
    Image = 3,
    Animation = 4,
    Sound = 5,
    Video = 6,
    Font = 7,
    Model = 8,
    Particles = 9,
    Config = 14,
};

struct DraggedResource {
    /// The base's folder is the project folder, "/" and this name.
    QString baseName;
    /// The place below the base, ending in "/" unless empty.
    QString dir;
    QString name;
    /// A font carries its font id.
    qint64 id = 0;
    DraggedType type = DraggedType::Image;

    bool operator==(const DraggedResource&) const = default;
};

/// Resources dragged out of AssetComposer.
struct ResourceDrag {
    QString projectFolder;
    QList<DraggedResource> resources;

    bool operator==(const ResourceDrag&) const = default;
};

/// Records dragged out of TextComposer.
struct TextsDrag {
    /// The folder of the texts file.
    QString folder;
    /// The file's name without its last extension.
    QString baseName;
    QList<qint32> ids;

    bool operator==(const TextsDrag&) const = default;
};

/// Scene objects dragged out of LevelComposer. The ids mean something only in their own project.
struct ObjectsDrag {
    QString projectFolder;
    QList<int> ids;

    bool operator==(const ObjectsDrag&) const = default;
};

[[nodiscard]] QByteArray encodeDrag(const ResourceDrag& drag);
[[nodiscard]] QByteArray encodeDrag(const TextsDrag& drag);
/// The marker tells whether they come from the list of scene objects or from the project tree.
[[nodiscard]] QByteArray encodeDrag(const ObjectsDrag& drag, const char* marker = kSceneObjectsDragMarker);
/// Wraps an encoded payload for Qt's drag.
[[nodiscard]] std::unique_ptr<QMimeData> dragMimeData(const QByteArray& payload);

/// The payload's marker; empty for null, and for data of another type.
[[nodiscard]] QString dragMarker(const QMimeData* data);
/// Nothing for a drag of another kind, and for one that is cut short.
[[nodiscard]] std::optional<ResourceDrag> readResourceDrag(const QMimeData* data);
[[nodiscard]] std::optional<TextsDrag> readTextsDrag(const QMimeData* data);
[[nodiscard]] std::optional<ObjectsDrag> readObjectsDrag(const QMimeData* data);

} // namespace tessarine
