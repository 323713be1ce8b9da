#pragma once

#include "assetcomposer/views/viewer/FolderGrid.h"
#include "assetcomposer/views/viewer/TAnimationPlayer.h"
#include "common/files/qt/FileStamp.h"

#include <QCache>
#include <QScrollArea>
#include <QWidget>

namespace tessarine::assets {

/// What lies on the viewer's centre. The numbers are those of the setting "frame_view_mode".
enum class ImageCentring { Centre = 0, Pivot = 1 };

/// Shows one frame with its pivot, or a folder as thumbnails. It must be reset before what it shows is destroyed.
class TImageViewer : public QWidget {
    Q_OBJECT

public:
    explicit TImageViewer(QWidget* parent = nullptr);

    [[nodiscard]] TAnimationPlayer& player() { return m_player; }

    /// Null shows nothing.
    void ShowImage(TFrame* frame);
    /// A resource's picture, or its icon when it is a sound.
    void ShowResource(TBaseResource& resource);
    void ShowDirectory(const TTreeItem& folder);
    /// Shows nothing, stops the player and forgets the pictures that it has read.
    void Reset();

    void setDirectoryViewMode(ThumbnailMode mode);
    void setImageCentring(ImageCentring centring);
    /// The file name of a tile of the icon set.
    void setBackground(const QString& name);
    /// The width that the folder grid has to fit.
    void setAvailableWidth(int width);

    /// While it is on, a drag moves the pivot of the shown resource, in memory only.
    void setEditPivot(bool on) { m_editPivot = on; }

signals:
    void ItemDoubleClicked(tessarine::assets::TTreeItem* item);
    void ItemStartDrag(tessarine::assets::TTreeItem* item);
    void pivotDragged(QPoint pivot);

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    void showPicture(const QImage& picture, TTreeItem* owner, TFrame* frame);
    [[nodiscard]] QImage pictureOf(const TFrame& frame);
    [[nodiscard]] TTreeItem* itemAt(QPoint point) const;
    void paintFrame(QPainter& painter) const;
    void RecalcSize();

    TAnimationPlayer m_player;
    FolderGrid m_grid;
    /// The owner of the single picture; null in the folder view.
    TTreeItem* m_owner = nullptr;
    TFrame* m_frame = nullptr;
    QImage m_picture;
    struct ReadPicture {
        FileStamp stamp;
        QImage image;
    };
    /// Spares a playing animation the reading of its files. Costs are kilobytes.
    QCache<QString, ReadPicture> m_pictures;
    QPixmap m_background;
    ImageCentring m_centring = ImageCentring::Centre;
    double m_scale = 1;
    bool m_editPivot = false;
    TTreeItem* m_pressedItem = nullptr;
    QPoint m_lastPressPos;
};

/// Scrolls a viewer, and tells it how wide its folder grid may be.
class TImageViewerScrollArea : public QScrollArea {
    Q_OBJECT

public:
    explicit TImageViewerScrollArea(QWidget* parent = nullptr);

    [[nodiscard]] TImageViewer& viewer() const { return *m_viewer; }

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    TImageViewer* m_viewer;
};

} // namespace tessarine::assets
