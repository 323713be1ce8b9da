#pragma once

#include <QWidget>

#include <map>

class QPushButton;

namespace tessarine::assets {

enum class ImageEditMode { None, Pivot, Shape, Transform, Rotate, Crop, Erase, HitMask };

/// The strip above the picture: the background, undo and redo, and a button for each edit mode.
class TImageEditorToolsPanel : public QWidget {
    Q_OBJECT

public:
    explicit TImageEditorToolsPanel(QWidget* parent = nullptr);

    /// The tile that is chosen at first.
    [[nodiscard]] static QPixmap defaultTile();

    void showMode(ImageEditMode mode, bool undoAllowed);
    void enableHitMask();

signals:
    void tileChosen(const QPixmap& tile);
    void undoClicked();
    void redoClicked();
    void modeClicked(tessarine::assets::ImageEditMode mode);

private:
    QPushButton* m_undo;
    QPushButton* m_redo;
    std::map<ImageEditMode, QPushButton*> m_modeButtons;
};

} // namespace tessarine::assets
