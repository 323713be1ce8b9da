/*
 * Looks up the names, icons and pictures of the project's resources and caches pictures by id in
 * two generations. picture() tries the current generation, then the former one, then the file.
 * screenChanged makes the current generation the former one, so pictures that the next screen also
 * uses are not read again, while the rest go at a later change. reloaded empties both, and
 * dropRepainted removes just the pictures whose file has changed.
 */
#include "levelcomposer/properties/LoadedResources.h"

#include "common/formats/pictures/PictureFile.h"
#include "common/ui/Icons.h"
#include "project/storage/resources/ResourceNames.h"

#include <algorithm>
#include <numeric>

namespace tessarine::level {

namespace {

/// A few small files can stand for more than a machine has. No game could show as much on one screen, so the rest of
/// the pictures stays unseen.
constexpr qint64 kMostBytes = qint64{2} << 30;

// depth() is in bits per pixel: 1920 by 1080 at 32 bits makes 8294400 bytes. Starting from qint64
// keeps the product from overflowing an int.
qint64 bytesOf(const QHash<int, LoadedResources::Picture>& pictures) {
    return std::accumulate(pictures.cbegin(), pictures.cend(), qint64{0}, [](qint64 sum, const auto& picture) {
        return sum + qint64{picture.pixmap.width()} * picture.pixmap.height() * picture.pixmap.depth() / 8;
    });
}

} // namespace

void LoadedResources::reloaded() {
    m_pictures.clear();
    m_formerPictures.clear();
    emit changed();
}

void LoadedResources::dropRepainted() {
    bool isChanged = false;
    for (QHash<int, Picture>* pictures : {&m_pictures, &m_formerPictures}) {
        // keys() returns a copy, so entries can be removed inside the loop.
        for (const int id : pictures->keys()) {
            if (fileStampOf(m_bases.shownImagePath(id)) != pictures->value(id).version)
                isChanged = pictures->remove(id) > 0;
        }
    }
    if (isChanged)
        emit changed();
}

std::optional<QString> LoadedResources::nameOf(ReferenceKind kind, int id) const {
    return level::nameOf(m_bases, kind, id);
}

QList<LoadedResources::Entry> LoadedResources::entriesOf(ReferenceKind kind) const {
    QList<Entry> entries;
    visitRecords(m_bases, kind, [&](const auto& records) {
        for (auto record = records.cbegin(); record != records.cend(); ++record)
            entries.append({record.key(), record->name});
    });
    // Names that differ only in case keep the order in which the records were visited.
    std::stable_sort(entries.begin(), entries.end(), [](const Entry& left, const Entry& right) {
        return left.name.compare(right.name, Qt::CaseInsensitive) < 0;
    });
    return entries;
}

QIcon LoadedResources::iconOf(ReferenceKind kind, int id) {
    constexpr int kThumbnailSize = 32;
    if (const QPixmap pixmap = kind == ReferenceKind::Image ? picture(id).pixmap : QPixmap(); !pixmap.isNull())
        return pixmap.scaled(kThumbnailSize, kThumbnailSize, Qt::KeepAspectRatio);

    static const QMap<ReferenceKind, const char*> names = {{ReferenceKind::Image, "image"},
                                                           {ReferenceKind::Sound, "sound"},
                                                           {ReferenceKind::Video, "video"},
                                                           {ReferenceKind::Font, "font"},
                                                           {ReferenceKind::Text, "text"}};
    // Kinds without an entry, such as Particles, get the "file" icon.
    return icon(names.value(kind, "file"));
}

LoadedResources::Picture LoadedResources::picture(int id) {
    if (const auto found = m_pictures.constFind(id); found != m_pictures.cend())
        return *found;
    if (m_formerPictures.contains(id))
        return *m_pictures.insert(id, m_formerPictures.take(id));
    // The limit is checked before loading, so the last picture may exceed it. A refusal is not
    // cached, and the picture can still be loaded once the screen has changed.
    return bytesOf(m_pictures) < kMostBytes ? *m_pictures.insert(id, loadPicture(id)) : Picture();
}

LoadedResources::Picture LoadedResources::loadPicture(int id) const {
    const ImageResourceInfo* record = m_bases.shownImage(id);
    if (!record)
        return {};
    const QString path = m_bases.shownImagePath(id);
    // The stamp is taken before reading. If the file is rewritten meanwhile, the stamps differ and
    // dropRepainted discards the picture.
    const FileStamp version = fileStampOf(path);
    // A failed read gives a null image, which the cut below leaves alone. For a 100 by 100 image,
    // content at 10, 10 of size 200 by 50 is cut to 90 by 50.
    QImage image = readPicture(path).valueOr({});
    // The record is outside input, so the content is cut to what the file really holds.
    if (const QRect content(record->tx, record->ty, record->cw, record->ch);
        content.size() != image.size() && content.intersects(image.rect()))
        image = image.copy(content & image.rect());
    return {QPixmap::fromImage(image), {record->px, record->py}, version};
}

void LoadedResources::screenChanged() {
    // If no picture was requested since the last change, the former generation is kept instead of
    // being replaced by nothing.
    if (!m_pictures.isEmpty())
        m_formerPictures = std::exchange(m_pictures, {});
}

} // namespace tessarine::level
