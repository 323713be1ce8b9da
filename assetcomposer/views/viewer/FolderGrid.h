#pragma once

#include <QCache>
#include <QImage>
#include <QObject>
#include <QSet>
#include <QThreadPool>

#include <vector>

class QPainter;

namespace tessarine::assets {

class TBaseResource;
class TTreeItem;

/// The numbers are those of the setting "dir_view_mode".
enum class ThumbnailMode { FullSource = 0, Cropped = 1 };

/// The images, sounds and models of a folder as a grid of labelled thumbnails. A thumbnail is made in the background
/// when its cell is first painted, and the picture that it came from is not kept.
class FolderGrid : public QObject {
    Q_OBJECT

public:
    explicit FolderGrid(QObject* parent = nullptr);
    ~FolderGrid() override;

    /// Null empties the grid. It must be set again before a child of the folder is destroyed.
    void setFolder(const TTreeItem* folder);
    void setMode(ThumbnailMode mode);
    /// Decides the number of columns.
    void setAvailableWidth(int width);

    [[nodiscard]] bool isEmpty() const { return m_resources.empty(); }
    [[nodiscard]] QSize size() const;
    [[nodiscard]] TBaseResource* resourceAt(QPoint point) const;
    void paint(QPainter& painter, const QRect& exposed, const QPixmap& background);

signals:
    void cellChanged(const QRect& area);

private:
    struct Thumbnail {
        QImage image;
        /// The size of the picture in the file.
        QSize sourceSize;
    };

    [[nodiscard]] QRect cellRect(int index) const;
    void paintCell(QPainter& painter, int index, const QPixmap& background);
    void paintThumbnail(QPainter& painter, int index, const Thumbnail& thumbnail, const QPixmap& background) const;
    void requestThumbnail(int index);
    void dropThumbnails();

    std::vector<TBaseResource*> m_resources;
    ThumbnailMode m_mode = ThumbnailMode::FullSource;
    int m_columns = 1;
    QCache<int, Thumbnail> m_thumbnails;
    QSet<int> m_requested;
    /// Tells the thumbnails of an earlier folder or mode from the wanted ones.
    int m_generation = 0;
    int m_requestCount = 0;
    QThreadPool m_workers;
};

} // namespace tessarine::assets
