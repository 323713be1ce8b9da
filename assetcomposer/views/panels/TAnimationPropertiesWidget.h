#pragma once

#include "assetcomposer/views/panels/FrameOrderTable.h"
#include "assetcomposer/views/panels/PanelParts.h"

class QListWidget;

namespace tessarine::assets {

/// The panel of an animation: its frames and their order, playback, packing and pivot.
class TAnimationPropertiesWidget : public QWidget {
    Q_OBJECT

public:
    explicit TAnimationPropertiesWidget(QWidget* parent = nullptr);

    /// Leaves no frame selected.
    void showProperties(const TAnimationResource& animation);
    /// With several, only their packing can be changed.
    void setSeveralSelected(bool several);

    [[nodiscard]] QListWidget& frameList() const { return *m_frames; }
    [[nodiscard]] FrameOrderTable& orderTable() const { return *m_order; }
    [[nodiscard]] PivotBox& pivotBox() const { return *m_pivot; }
    /// Ascending.
    [[nodiscard]] QList<int> selectedFrames() const;

signals:
    void frameSelected(int index);
    void sliderMoved(int index);
    void playClicked();
    void fpsChanged(int fps);
    void loopedChanged(bool looped);
    void textureModeChanged(int mode);
    void rotationModeChanged(bool fixed);
    void alwaysOneChanged(bool alwaysOne);
    /// Whether the pivot controls are about the selected frame alone.
    void frameEditModeChanged(bool on);

private:
    void showFrameInfo(int index);

    IdentityLine* m_identity;
    QListWidget* m_frames;
    FrameOrderTable* m_order;
    QSpinBox* m_fps;
    QCheckBox* m_looped;
    QSlider* m_slider;
    PictureInfoBox* m_info;
    QSpinBox* m_textureMode;
    QCheckBox* m_rotationMode;
    QCheckBox* m_alwaysOne;
    QRadioButton* m_editAnimation;
    QRadioButton* m_editFrame;
    PivotBox* m_pivot;
    QStringList m_frameFiles;
    /// Without their borders.
    QList<QSize> m_frameSizes;
};

} // namespace tessarine::assets
