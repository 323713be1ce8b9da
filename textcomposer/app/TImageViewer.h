#pragma once

#include "common/formats/drag/DragPayload.h"
#include "textcomposer/app/session/TextsSession.h"

#include <QScrollArea>

namespace tessarine::texts {

/// Shows the images of the current record in columns. A right click changes an image's slot or removes it, and images
/// dragged from AssetComposer are attached.
class TImageViewer : public QWidget {
    Q_OBJECT

public:
    explicit TImageViewer(TextsSession& session);

    /// Lays the cells out for a scroll area of this height.
    void setAvailableHeight(int height);

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    struct Thumbnail {
        AttachedImage attached;
        QString fileName;
        QImage image;
        /// The size of the crop rectangle within the scaled image.
        QSizeF crop;
    };

    [[nodiscard]] TTextRecord* record() const { return dynamic_cast<TTextRecord*>(m_session.currentRecord()); }
    [[nodiscard]] Thumbnail thumbnailOf(const AttachedImage& attached) const;
    [[nodiscard]] QRect cellRect(int index) const;
    void showCurrent();
    void updateMinimumSize();
    void showImageMenu(const QPoint& position, int index);
    /// Runs `change` on the current text record, which answers whether it changed anything.
    void changeRecord(const std::function<bool(TTextRecord&)>& change);

    TextsSession& m_session;
    std::vector<Thumbnail> m_thumbnails;
    int m_rows = 1;
};

/// Scrolls a `TImageViewer` sideways, and tells it how many rows fit.
class TImageViewerScrollArea : public QScrollArea {
public:
    TImageViewerScrollArea(TextsSession& session, QWidget* parent);

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    TImageViewer* m_viewer;
};

} // namespace tessarine::texts
