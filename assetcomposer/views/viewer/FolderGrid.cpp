/*
 * Lays out a folder's resources in square cells, paints the exposed ones and makes their
 * thumbnails in worker threads. Painting drives the work: a cell without a thumbnail requests one,
 * a worker loads and shrinks the picture, and the result returns to the grid's own thread, where
 * it is cached and cellChanged asks for a repaint. Thumbnails are known by their index in
 * m_resources, so a new folder or mode drops them all and raises m_generation, which turns away
 * results still under way.
 */
#include "assetcomposer/views/viewer/FolderGrid.h"

#include "assetcomposer/base/resources/Pictures.h"
#include "assetcomposer/base/resources/TBaseResource.h"
#include "assetcomposer/base/resources/TFrame.h"
#include "common/ui/Icons.h"

#include <QPainter>

namespace tessarine::assets {

namespace {

constexpr int kCell = 192;
constexpr int kGap = 24;
// From one cell's left or top edge to the next: 192 + 24 = 216.
constexpr int kPitch = kCell + kGap;
constexpr int kOutline = 5;
constexpr int kLabelPoints = 10;
constexpr int kSoundIconSize = 64;
/// Several screens full.
constexpr int kKeptThumbnails = 600;
/// Each holds a whole picture while it works.
constexpr int kWorkers = 2;

QRect withOutline(const QRect& cell) {
    return cell.adjusted(-kOutline, -kOutline, kOutline, kOutline);
}

/// Scaled down until `visible` of it fits a cell.
QImage thumbnailOf(const QImage& picture, QSize visible) {
    if (picture.isNull())
        return picture;
    const QSize fitted = visible.isEmpty() ? picture.size() : visible;
    // A 1000x500 picture with 500x250 visible gets the target 384x384. Keeping its proportions
    // makes it 384x192, and the visible part 192x96, just as wide as a cell. Bounding the target
    // by the picture's size keeps small pictures from being enlarged.
    const QSize target(picture.width() * kCell / fitted.width(), picture.height() * kCell / fitted.height());
    return picture.scaled(target.boundedTo(picture.size()), Qt::KeepAspectRatio, Qt::FastTransformation);
}

} // namespace

FolderGrid::FolderGrid(QObject* parent) : QObject(parent), m_thumbnails(kKeptThumbnails) {
    m_workers.setMaxThreadCount(kWorkers);
}

FolderGrid::~FolderGrid() {
    // Waiting requests are discarded, but running ones hold a pointer to this grid and have to
    // finish before its members go.
    m_workers.clear();
    m_workers.waitForDone();
}

void FolderGrid::setFolder(const TTreeItem* folder) {
    dropThumbnails();
    m_resources.clear();
    for (int row = 0; folder && row < folder->childCount(); ++row) {
        auto* resource = dynamic_cast<TBaseResource*>(folder->child(row));
        if (!resource)
            continue;
        const ItemType type = resource->type();
        // Images and models without a preview frame are left out here, which is why the painting
        // code can dereference previewFrame() without asking.
        if (type == ItemType::Sound ||
            ((type == ItemType::Image || type == ItemType::Model) && resource->previewFrame()))
            m_resources.push_back(resource);
    }
}

void FolderGrid::setMode(ThumbnailMode mode) {
    m_mode = mode;
    dropThumbnails();
}

void FolderGrid::setAvailableWidth(int width) {
    // A width of 900 gives (900 - 48) / 216 = 3 columns. There is at least one, as the count is
    // used as a divisor.
    m_columns = std::max(1, (width - 2 * kGap) / kPitch);
}

QSize FolderGrid::size() const {
    // Rounds up, so that a partly filled row counts: 7 resources in 3 columns need 3 rows.
    const int rows = (static_cast<int>(m_resources.size()) + m_columns - 1) / m_columns;
    return {m_columns * kPitch + 2 * kGap, rows * kPitch + 2 * kGap};
}

TBaseResource* FolderGrid::resourceAt(QPoint point) const {
    for (int index = 0; index < std::ssize(m_resources); ++index) {
        // Only the cell itself counts; a point in a gap belongs to no resource.
        if (cellRect(index).contains(point))
            return m_resources[index];
    }
    return nullptr;
}

void FolderGrid::paint(QPainter& painter, const QRect& exposed, const QPixmap& background) {
    QFont font = painter.font();
    font.setPointSize(kLabelPoints);
    painter.setFont(font);
    // Starts one row early, since an outline reaches 5 pixels below its cell and so into the next
    // row's band. With 3 columns, an area from y = 500 to 900 covers rows 1 to 4, indexes 3 to 14.
    const int first = std::max(0, exposed.top() / kPitch - 1) * m_columns;
    const int end = std::min(static_cast<int>(m_resources.size()), (exposed.bottom() / kPitch + 1) * m_columns);
    for (int index = first; index < end; ++index)
        paintCell(painter, index, background);
}

QRect FolderGrid::cellRect(int index) const {
    return {index % m_columns * kPitch + kGap, index / m_columns * kPitch + kGap, kCell, kCell};
}

void FolderGrid::paintCell(QPainter& painter, int index, const QPixmap& background) {
    const TBaseResource& resource = *m_resources[index];
    const QRect cell = cellRect(index);
    // Painting a thumbnail may leave a blue pen behind, so the caller's pen is kept for the
    // outline and the label.
    const QPen outlinePen = painter.pen();
    if (resource.type() == ItemType::Sound)
        icon(resource.iconName()).paint(&painter, {cell.topLeft(), QSize(kSoundIconSize, kSoundIconSize)});
    else if (const Thumbnail* thumbnail = m_thumbnails.object(index))
        paintThumbnail(painter, index, *thumbnail, background);
    else
        requestThumbnail(index);

    painter.setPen(outlinePen);
    painter.drawRect(withOutline(cell));
    const QString label = painter.fontMetrics().elidedText(resource.fileName(), Qt::ElideMiddle, kCell);
    const QRect strip = cell.adjusted(0, kCell - painter.fontMetrics().height(), 0, 0);
    painter.fillRect(painter.boundingRect(strip, Qt::AlignCenter, label), painter.background());
    painter.drawText(strip, Qt::AlignCenter, label);
}

void FolderGrid::paintThumbnail(QPainter& painter, int index, const Thumbnail& thumbnail,
                                const QPixmap& background) const {
    // A picture that could not be loaded is cached as a null image, so that it is not requested
    // again at each repaint.
    if (thumbnail.image.isNull())
        return;
    QRect place(cellRect(index).topLeft(), thumbnail.image.size());
    if (m_mode == ThumbnailMode::Cropped) {
        const TFrame& frame = *m_resources[index]->previewFrame();
        const QSize stored(frame.cw, frame.ch);
        const QSize visible = stored.isEmpty() ? thumbnail.sourceSize : stored.boundedTo(thumbnail.sourceSize);
        // Centres the visible part and not the whole picture. With 500x250 visible of 1000x500 and
        // a thumbnail 384 wide, it is shown as 192x96 and moves down by (192 - 96) / 2 = 48.
        const QSize shown = visible * (1.0 * place.width() / thumbnail.sourceSize.width());
        place.translate((kCell - shown.width()) / 2, (kCell - shown.height()) / 2);
    }
    painter.drawTiledPixmap(place, background);
    painter.drawImage(place.topLeft(), thumbnail.image);
    if (m_mode == ThumbnailMode::FullSource) {
        painter.setPen(Qt::blue);
        painter.drawRect(place);
    }
}

void FolderGrid::requestThumbnail(int index) {
    // A cell may be painted many times before its thumbnail is ready; one request is enough.
    if (m_requested.contains(index))
        return;
    m_requested.insert(index);
    const TFrame& frame = *m_resources[index]->previewFrame();
    const QSize visible = m_mode == ThumbnailMode::Cropped ? QSize(frame.cw, frame.ch) : QSize();

    // The worker gets copies of the path, size and generation, so it does not touch the resources,
    // which may change meanwhile.
    const auto make = [this, index, visible, path = frame.filePath(), generation = m_generation] {
        const QImage picture = loadPicture(path).valueOr({});
        const Thumbnail thumbnail{thumbnailOf(picture, visible), picture.size()};
        // Runs in the grid's thread, so the cache and the set of requests need no lock.
        QMetaObject::invokeMethod(this, [this, index, generation, thumbnail] {
            if (generation != m_generation)
                return;
            // Once the cache has evicted this thumbnail, the cell can request it again.
            m_requested.remove(index);
            m_thumbnails.insert(index, new Thumbnail(thumbnail));
            emit cellChanged(cellRect(index).adjusted(-kGap, -kGap, kGap, kGap));
        });
    };
    // The latest request comes first: after fast scrolling, the earlier ones are no longer in sight.
    m_workers.start(make, ++m_requestCount);
}

void FolderGrid::dropThumbnails() {
    // Clearing the pool removes requests that have not started; those already running are caught
    // by the new generation when they deliver.
    ++m_generation;
    m_workers.clear();
    m_thumbnails.clear();
    m_requested.clear();
    m_requestCount = 0;
}

} // namespace tessarine::assets
