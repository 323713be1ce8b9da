/*
 * Shows either one picture or the thumbnails of a folder, and m_owner decides which: painting, hit
 * tests and zooming all look at it. Whatever is shown passes through showPicture, which empties
 * the grid, stores picture, owner and frame, and puts the zoom back to 1. A folder is therefore
 * shown by first showing nothing and then filling the grid. RecalcSize turns the content into a
 * minimum size, from which the surrounding scroll area decides whether it has to scroll.
 */
#include "assetcomposer/views/viewer/TImageViewer.h"

#include "assetcomposer/base/resources/Pictures.h"
#include "assetcomposer/base/resources/TBaseResource.h"
#include "assetcomposer/base/resources/TFrame.h"
#include "common/ui/Icons.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>

namespace tessarine::assets {

namespace {

constexpr int kCachedKilobytes = 256 * 1024;
constexpr int kSoundIconSize = 128;
constexpr int kPictureMargin = 5;
constexpr int kCrossArm = 3;
// A common wheel notch reports 120 units, so it changes the scale by 0.012.
constexpr double kZoomPerWheelUnit = 0.0001;

} // namespace

TImageViewer::TImageViewer(QWidget* parent) : QWidget(parent), m_pictures(kCachedKilobytes) {
    setObjectName("uiImageViewer");
    setContextMenuPolicy(Qt::CustomContextMenu);
    setBackground("bg_pattern.png");
    connect(&m_player, &TAnimationPlayer::frameDue, this, &TImageViewer::ShowImage);
    // QWidget::update is overloaded; the one that takes a rectangle repaints only the cell that
    // changed.
    connect(&m_grid, &FolderGrid::cellChanged, this, qOverload<const QRect&>(&QWidget::update));
}

void TImageViewer::ShowImage(TFrame* frame) {
    showPicture(frame ? pictureOf(*frame) : QImage(), frame ? frame->owner : nullptr, frame);
}

void TImageViewer::ShowResource(TBaseResource& resource) {
    if (resource.type() != ItemType::Sound)
        return ShowImage(resource.previewFrame());
    QImage picture = icon(resource.iconName()).pixmap(kSoundIconSize).toImage();
    // It is shown by its own pixels, as those of the game are.
    picture.setDevicePixelRatio(1);
    showPicture(picture, &resource, nullptr);
}

void TImageViewer::ShowDirectory(const TTreeItem& folder) {
    // This must come before setFolder, because showPicture empties the grid. The null owner is
    // what makes paintEvent and itemAt turn to the grid.
    ShowImage(nullptr);
    m_grid.setFolder(&folder);
    RecalcSize();
}

void TImageViewer::Reset() {
    m_player.stop();
    m_pictures.clear();
    // The null owner makes showPicture drop m_owner, m_frame and m_pressedItem, so none of them
    // outlives the items it pointed to.
    ShowImage(nullptr);
}

void TImageViewer::setDirectoryViewMode(ThumbnailMode mode) {
    m_grid.setMode(mode);
    update();
}

void TImageViewer::setImageCentring(ImageCentring centring) {
    m_centring = centring;
    update();
}

void TImageViewer::setBackground(const QString& name) {
    m_background = QPixmap(iconPath(name));
    update();
}

void TImageViewer::setAvailableWidth(int width) {
    m_grid.setAvailableWidth(width);
    RecalcSize();
}

void TImageViewer::paintEvent(QPaintEvent* event) {
    QPainter painter(this);
    if (m_owner)
        paintFrame(painter);
    else
        m_grid.paint(painter, event->rect(), m_background);
}

void TImageViewer::mousePressEvent(QMouseEvent* event) {
    m_pressedItem = itemAt(event->pos());
    m_lastPressPos = event->pos();
}

void TImageViewer::mouseMoveEvent(QMouseEvent* event) {
    if (!event->buttons().testFlag(Qt::LeftButton))
        return;
    const QPoint delta = event->pos() - m_lastPressPos;
    // Without pivot editing, or when the owner is no resource, the cast gives null and the move
    // may start a drag of the item instead.
    if (auto* resource = m_editPivot ? dynamic_cast<TBaseResource*>(m_owner) : nullptr) {
        // The wheel can bring the scale down to 0, by which the mouse's way cannot be divided.
        if (m_scale <= 0)
            return;
        // The pivot follows the mouse at every zoom. What is less than a pixel of the picture counts with the next
        // move.
        const QPoint moved = delta / m_scale;
        // The division rounds to whole picture pixels, and the start point advances only by what
        // was used. At scale 4 a move of 9 gives 2 pixels and advances it by 8, which leaves 1 for
        // the next move.
        m_lastPressPos += moved * m_scale;
        resource->changePivotX(moved.x(), false);
        resource->changePivotY(moved.y(), false);
        update();
        emit pivotDragged(resource->pivot());
    } else if (m_pressedItem && delta.manhattanLength() >= QApplication::startDragDistance()) {
        // The pressed item is cleared before the signal goes out, so one press starts at most one
        // drag.
        emit ItemStartDrag(std::exchange(m_pressedItem, nullptr));
    }
}

void TImageViewer::mouseDoubleClickEvent(QMouseEvent* event) {
    // The item is looked up before the view changes, since ShowResource empties the grid that
    // itemAt searches.
    TTreeItem* item = itemAt(event->pos());
    if (!item)
        return;
    m_lastPressPos = event->pos();
    // Showing the same picture again puts the zoom back to 1.
    if (m_owner)
        showPicture(m_picture, m_owner, m_frame);
    else
        ShowResource(*m_grid.resourceAt(event->pos()));
    emit ItemDoubleClicked(item);
}

void TImageViewer::wheelEvent(QWheelEvent* event) {
    // An ignored event goes on to the parent, so the wheel scrolls the area unless Ctrl is held
    // over a single picture.
    if (!m_owner || !event->modifiers().testFlag(Qt::ControlModifier)) {
        event->ignore();
        return;
    }
    event->accept();
    m_scale = std::max(0.0, m_scale + event->angleDelta().y() * kZoomPerWheelUnit);
    RecalcSize();
}

void TImageViewer::showPicture(const QImage& picture, TTreeItem* owner, TFrame* frame) {
    m_grid.setFolder(nullptr);
    m_picture = picture;
    // An animation that changes frames of the same owner keeps the pressed item, so a drag can
    // still begin. A null owner clears it even if the old one was null too, as a thumbnail may
    // have been pressed.
    if (owner != m_owner || !owner)
        m_pressedItem = nullptr;
    m_owner = owner;
    m_frame = frame;
    m_scale = 1;
    RecalcSize();
}

QImage TImageViewer::pictureOf(const TFrame& frame) {
    const QString path = frame.filePath();
    // A paint program may have written the file anew.
    const FileStamp stamp = fileStampOf(path);
    if (const ReadPicture* cached = m_pictures.object(path); cached && cached->stamp == stamp)
        return cached->image;
    QImage picture = loadPicture(path).valueOr({});
    // The added 1 gives even an empty picture a cost. The cache owns the entry and may delete it
    // at once if it is too large, so the local copy is returned.
    m_pictures.insert(path, new ReadPicture{stamp, picture}, static_cast<int>(picture.sizeInBytes() / 1024) + 1);
    return picture;
}

TTreeItem* TImageViewer::itemAt(QPoint point) const {
    return m_owner ? m_owner : m_grid.resourceAt(point);
}

void TImageViewer::paintFrame(QPainter& painter) const {
    // Frames with transparent margins must not jitter.
    const QPoint pivot =
        m_frame ? QPoint(m_frame->px + m_frame->tx, m_frame->py + m_frame->ty) - QPoint(m_frame->bs, m_frame->bs)
                : QPoint();
    const QPoint fixedPoint =
        m_centring == ImageCentring::Pivot && m_frame ? pivot : QPoint(m_picture.width() / 2, m_picture.height() / 2);
    // These steps act on a point in reverse order: the fixed point goes to the origin, is scaled
    // there and then moved to the middle. In a widget 800 wide at scale 2, with the fixed point at
    // x = 50, picture column 60 lands at 400 + 2 * 10 = 420.
    painter.translate(width() / 2, height() / 2);
    painter.scale(m_scale, m_scale);
    painter.translate(-fixedPoint);

    // A pen of width 0 stays one pixel wide at any zoom.
    painter.setPen(QPen(Qt::red, 0));
    if (!m_picture.isNull()) {
        const QRect outline = m_picture.rect().adjusted(0, 0, -1, -1);
        painter.drawTiledPixmap(outline, m_background);
        painter.drawImage(0, 0, m_picture);
        painter.drawRect(outline);
    }
    if (m_frame) {
        const QPoint cross = pivot + QPoint(m_frame->bs, m_frame->bs);
        painter.drawLine(cross - QPoint(kCrossArm, 0), cross + QPoint(kCrossArm, 0));
        painter.drawLine(cross - QPoint(0, kCrossArm), cross + QPoint(0, kCrossArm));
    }
}

void TImageViewer::RecalcSize() {
    if (m_grid.isEmpty()) {
        // A picture 200 wide at scale 1.5 asks for 305 pixels.
        setMinimumSize(static_cast<int>(m_picture.width() * m_scale) + kPictureMargin,
                       static_cast<int>(m_picture.height() * m_scale) + kPictureMargin);
    } else {
        setMinimumSize(m_grid.size());
    }
    update();
}

TImageViewerScrollArea::TImageViewerScrollArea(QWidget* parent) : QScrollArea(parent), m_viewer(new TImageViewer) {
    setObjectName("scrollArea");
    // The viewer fills the viewport but never gets smaller than its minimum size. A small picture
    // is thus centred in the whole area, and a large one scrolls.
    setWidgetResizable(true);
    setWidget(m_viewer);
}

void TImageViewerScrollArea::resizeEvent(QResizeEvent* event) {
    QScrollArea::resizeEvent(event);
    // Room for the scroll bar is always kept, so that its coming and going never changes the columns.
    m_viewer->setAvailableWidth(maximumViewportSize().width() - verticalScrollBar()->sizeHint().width());
}

} // namespace tessarine::assets
