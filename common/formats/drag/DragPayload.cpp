/*
 * Turns the three kinds of drag into bytes for Qt's mime data and back. Each encoder writes a
 * marker first and then its fields in a fixed order, which the reader must repeat because the
 * stream does not name them. A reader gives nothing when the marker is another one or the stream
 * has failed by the end, so a partly read drag does not reach the caller.
 */
#include "common/formats/drag/DragPayload.h"

#include <QDataStream>

namespace tessarine {

namespace {

// Null gives empty bytes, as data of another type does; readString then yields an empty text,
// which matches no marker.
QByteArray payloadOf(const QMimeData* data) {
    return data ? data->data(kDragMimeType) : QByteArray();
}

QString readString(QDataStream& in) {
    QString text;
    in >> text;
    return text;
}

// The status counts too: after a failed read the stream need not be at its end, and the loops
// could go on adding empty entries.
bool hasMore(const QDataStream& in) {
    return in.status() == QDataStream::Ok && !in.atEnd();
}

} // namespace

QByteArray encodeDrag(const ResourceDrag& drag) {
    QByteArray payload;
    QDataStream out(&payload, QIODevice::WriteOnly);
    out << QString(kResourceDragMarker) << drag.projectFolder << qint32{drag.resources.size()};
    for (const DraggedResource& resource : drag.resources)
        out << resource.baseName << resource.dir << resource.name << resource.id << static_cast<qint32>(resource.type);
    return payload;
}

QByteArray encodeDrag(const TextsDrag& drag) {
    QByteArray payload;
    QDataStream out(&payload, QIODevice::WriteOnly);
    // Here the count goes out as text, not as a number as for resources, so the reader must take
    // it as a QString.
    out << QString(kTextsDragMarker) << drag.folder << drag.baseName << QString::number(drag.ids.size());
    for (const qint32 id : drag.ids)
        out << id;
    return payload;
}

QByteArray encodeDrag(const ObjectsDrag& drag, const char* marker) {
    QStringList ids;
    // The ids 4 and 17 become the single string "4,17".
    for (const int id : drag.ids)
        ids << QString::number(id);
    QByteArray payload;
    QDataStream out(&payload, QIODevice::WriteOnly);
    out << QString(marker) << ids.join(',') << drag.projectFolder;
    return payload;
}

std::unique_ptr<QMimeData> dragMimeData(const QByteArray& payload) {
    auto data = std::make_unique<QMimeData>();
    data->setData(kDragMimeType, payload);
    return data;
}

QString dragMarker(const QMimeData* data) {
    QDataStream in(payloadOf(data));
    return readString(in);
}

// Both readers pass over the count: the entries run to the end of the stream.

std::optional<ResourceDrag> readResourceDrag(const QMimeData* data) {
    QDataStream in(payloadOf(data));
    if (readString(in) != kResourceDragMarker)
        return std::nullopt;
    ResourceDrag drag;
    qint32 count = 0;
    in >> drag.projectFolder >> count;
    while (hasMore(in)) {
        DraggedResource resource;
        qint32 type = 0;
        in >> resource.baseName >> resource.dir >> resource.name >> resource.id >> type;
        resource.type = static_cast<DraggedType>(type);
        drag.resources << resource;
    }
    return in.status() == QDataStream::Ok ? std::optional(drag) : std::nullopt;
}

std::optional<TextsDrag> readTextsDrag(const QMimeData* data) {
    QDataStream in(payloadOf(data));
    if (readString(in) != kTextsDragMarker)
        return std::nullopt;
    TextsDrag drag;
    QString count;
    in >> drag.folder >> drag.baseName >> count;
    while (hasMore(in)) {
        qint32 id = 0;
        in >> id;
        drag.ids << id;
    }
    return in.status() == QDataStream::Ok ? std::optional(drag) : std::nullopt;
}

std::optional<ObjectsDrag> readObjectsDrag(const QMimeData* data) {
    QDataStream in(payloadOf(data));
    if (const QString marker = readString(in); marker != kSceneObjectsDragMarker && marker != kProjectTreeDragMarker)
        return std::nullopt;
    // The ids stand before the folder in the stream, so they must be read first although the
    // struct has them last. A part that is no number becomes 0, and an empty string gives no ids.
    const QString ids = readString(in);
    ObjectsDrag drag{readString(in), {}};
    for (const QString& id : ids.split(',', Qt::SkipEmptyParts))
        drag.ids << id.toInt();
    return in.status() == QDataStream::Ok ? std::optional(drag) : std::nullopt;
}

} // namespace tessarine
