#pragma once

#include "assetcomposer/views/panels/PanelParts.h"

namespace tessarine::assets {

struct TFrame;

/// The panel of an image: its size, border, packing, mask and pivot.
class TImagePropertiesWidget : public QWidget {
    Q_OBJECT

public:
    explicit TImagePropertiesWidget(QWidget* parent = nullptr);

    void showProperties(const TBaseResource& image, const TFrame& frame, bool editable);
    /// Turns off the controls that can serve only one image at a time.
    void setSeveralSelected(bool several);

    [[nodiscard]] PivotBox& pivotBox() const { return *m_pivot; }

signals:
    void borderScopeChanged(bool local);
    void borderSizeApplied(int size);
    void textureModeChanged(int mode);
    void rotationModeChanged(bool fixed);
    void dynamicChanged(bool dynamic);
    void notAnimatedChanged(bool notAnimated);
    void alphaMaskChanged(bool hasMask);
    void shapeEditorRequested();

private:
    IdentityLine* m_identity;
    PictureInfoBox* m_info;
    QSpinBox* m_borderSize;
    QCheckBox* m_borderScope;
    ApplyButton* m_applyBorder;
    QSpinBox* m_textureMode;
    QCheckBox* m_dynamic;
    QCheckBox* m_rotationMode;
    QCheckBox* m_notAnimated;
    QCheckBox* m_alphaMask;
    QPushButton* m_shapeEditor;
    PivotBox* m_pivot;
};

} // namespace tessarine::assets
