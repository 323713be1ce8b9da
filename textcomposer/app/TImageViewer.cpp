/*
 * Shows the pictures attached to the current text record as a grid of captioned thumbnails and
 * lets the user change them by menu or by drop. The session's currentChanged signal rebuilds the
 * thumbnails, and painting and mouse hits both use cellRect, so they agree on where a cell lies.
 * Every edit goes through changeRecord, which rebuilds the list again. The scroll area around it
 * passes its height down, and that height sets how many rows the grid has.
 */
#include "textcomposer/app/TImageViewer.h"

#include "common/formats/pictures/PictureFile.h"
#include "common/ui/Icons.h"
#include "textcomposer/app/DraggedResources.h"
#include "textcomposer/base/Errors.h"

#include <QDragEnterEvent>
#include <QMenu>
#include <QPainter>

namespace tessarine::texts {

namespace {

// The distance from one cell to the next. A picture of 128 with a frame gap of 5 on both sides
// takes 138, so neighbouring frames do not touch.
constexpr int kCellSize = 140;
constexpr int kImageSize = 128;
constexpr int kMargin = 12;
constexpr int kFrameGap = 5;
constexpr int kCaptionPoints = 10;
constexpr QSize kPlaceholderSize(100, 100);

} // namespace

TImageViewer::TImageViewer(TextsSession& session) : m_session(session) {
    setAcceptDrops(true);
    connect(&session, &TextsSession::currentChanged, this, &TImageViewer::showCurrent);
}

void TImageViewer::showCurrent() {
    m_thumbnails.clear();
    if (const TTextRecord* current = record()) {
        // Must come before the thumbnails are built, as each of them looks up its frame in the
        // session.
        m_session.refreshFrames();
        for (const AttachedImage& attached : current->resources)
            m_thumbnails.push_back(thumbnailOf(attached));
    }
    updateMinimumSize();
}

TImageViewer::Thumbnail TImageViewer::thumbnailOf(const AttachedImage& attached) const {
    const TFrame* frame = m_session.findFrame(attached.resourceId);
    // A missing frame or an unreadable picture still gets an entry. The menu uses the index in
    // this list as the index in the record's resources, so none may be skipped.
    if (!frame)
        return {attached, "empty_resource.png", icon("image-missing").pixmap(kPlaceholderSize).toImage(),
                kPlaceholderSize};
    const QImage loaded = readPicture(frame->filePath()).valueOr({});
    if (loaded.isNull())
        return {attached, frame->fileName};
    // The crop rectangle fits the cell, and no image is drawn larger than it is.
    const QSizeF crop = frame->cropSize.isEmpty() ? loaded.size() : frame->cropSize;
    // A crop of 256 by 64 gives min(1, 0.5, 2) = 0.5 and is shown as 128 by 32, while one of 64 by
    // 64 stays as it is. The whole picture is scaled by the same factor as its crop.
    const double scale = std::min({1.0, kImageSize / crop.width(), kImageSize / crop.height()});
    return {attached, frame->fileName, loaded.scaled(loaded.size() * scale, Qt::KeepAspectRatio), crop * scale};
}

void TImageViewer::setAvailableHeight(int height) {
    // A height of 440 gives (440 - 24) / 140 = 2 rows. At least one row is kept, because the row
    // count is a divisor below.
    m_rows = std::max(1, (height - 2 * kMargin) / kCellSize);
    updateMinimumSize();
}

void TImageViewer::updateMinimumSize() {
    // Rounds up: 5 thumbnails in 2 rows need (5 + 2 - 1) / 2 = 3 columns.
    const int columns = (static_cast<int>(m_thumbnails.size()) + m_rows - 1) / m_rows;
    setMinimumSize(columns == 0 ? QSize(0, 0) : QSize(columns, m_rows) * kCellSize + QSize(kMargin, kMargin) * 2);
    update();
}

QRect TImageViewer::cellRect(int index) const {
    // Fills column by column. With 2 rows, index 3 lies in column 1 and row 1, at 152, 152.
    return {index / m_rows * kCellSize + kMargin, index % m_rows * kCellSize + kMargin, kImageSize, kImageSize};
}

void TImageViewer::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.setFont(QFont("arial", kCaptionPoints));
    const int captionHeight = painter.fontMetrics().height();
    for (int index = 0; const Thumbnail& thumbnail : m_thumbnails) {
        const QRect cell = cellRect(index++);
        const QPointF halfCrop(thumbnail.crop.width() / 2, thumbnail.crop.height() / 2);
        // Centred by the crop size, not by the size of the picture, which may differ from it.
        painter.drawImage((QRectF(cell).center() - halfCrop).toPoint(), thumbnail.image);
        painter.drawRect(cell.adjusted(-kFrameGap, -kFrameGap, kFrameGap, kFrameGap));
        const QRect caption(cell.topLeft(), QSize(kImageSize, captionHeight));
        painter.drawText(caption, Qt::AlignCenter, imageSlotNames().value(thumbnail.attached.slot, tr("Invalid")));
        painter.drawText(caption.translated(0, kImageSize - captionHeight), Qt::AlignCenter,
                         painter.fontMetrics().elidedText(thumbnail.fileName, Qt::ElideMiddle, kImageSize));
    }
}

void TImageViewer::mousePressEvent(QMouseEvent* event) {
    QWidget::mousePressEvent(event);
    if (event->button() != Qt::RightButton || !m_session.isEditable())
        return;
    for (int index = 0; index < std::ssize(m_thumbnails); ++index) {
        // The gaps and margins between the cells belong to no picture, so a click there opens
        // nothing.
        if (cellRect(index).contains(event->pos()))
            return showImageMenu(event->globalPos(), index);
    }
}

void TImageViewer::showImageMenu(const QPoint& position, int index) {
    const int id = m_thumbnails[index].attached.resourceId;
    auto* menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    for (int slot = 0; const QString& name : {tr("Main Picture"), tr("Icon 1"), tr("Icon 2"), tr("Icon 3")}) {
        // The action copies slot before the increment below, so each entry sets the slot that it
        // was checked against. Index and id are copied too, as the thumbnails may be rebuilt
        // before the user chooses.
        QAction* action = menu->addAction(name, this, [=, this] {
            changeRecord([=](TTextRecord& text) { return text.setResourceTypeAt(index, id, slot); });
        });
        action->setCheckable(true);
        action->setChecked(slot++ == m_thumbnails[index].attached.slot);
    }
    menu->addSeparator();
    menu->addAction(icon("remove"), tr("Delete Image"), this, [=, this] {
        changeRecord([=](TTextRecord& text) {
            text.removeResource(index, id);
            return true;
        });
    });
    menu->popup(position);
}

// The change returns whether it altered the record. On false the session is not marked and the
// view is left alone.
void TImageViewer::changeRecord(const std::function<bool(TTextRecord&)>& change) {
    if (record() && change(*record())) {
        m_session.setUnsaved();
        showCurrent();
    }
}

void TImageViewer::dragEnterEvent(QDragEnterEvent* event) {
    // What comes from another project is refused only when it is dropped, with the reason.
    const ResourceDrag drag = loggedResources(event->mimeData());
    // One resource that is not a picture refuses the whole drag.
    if (drag.resources.isEmpty() ||
        (m_session.isEditable() && record() && std::ranges::all_of(drag.resources, isPicture)))
        event->acceptProposedAction();
}

void TImageViewer::dropEvent(QDropEvent* event) {
    const ResourceDrag drag = loggedResources(event->mimeData());
    if (!drag.resources.isEmpty() && m_session.base()->resourceFile().isEmpty()) {
        warnError(m_session.services().prompts,
                  tr("These texts have no resource file yet.\nSet one with Resource > Choose Resource File."));
        return event->ignore();
    }
    for (const DraggedResource& resource : drag.resources) {
        // Checked before the id is added, because an id has a meaning only within its own resource
        // base.
        if (!m_session.usesResourceBase(drag.projectFolder, resource.baseName))
            return event->ignore();
        changeRecord([&](TTextRecord& text) {
            text.addResource(static_cast<int>(resource.id));
            return true;
        });
    }
    event->acceptProposedAction();
}

TImageViewerScrollArea::TImageViewerScrollArea(TextsSession& session, QWidget* parent)
    : QScrollArea(parent), m_viewer(new TImageViewer(session)) {
    // The viewer fills the area when it is small, and its minimum size brings up the scroll bars
    // when there are more columns than fit.
    setWidgetResizable(true);
    setWidget(m_viewer);
}

void TImageViewerScrollArea::resizeEvent(QResizeEvent* event) {
    QScrollArea::resizeEvent(event);
    m_viewer->setAvailableHeight(height());
}

} // namespace tessarine::texts
