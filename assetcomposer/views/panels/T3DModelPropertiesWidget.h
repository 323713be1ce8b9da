#pragma once

#include "assetcomposer/views/panels/PanelParts.h"

namespace tessarine::assets {

class T3DModelResource;

/// The panel of a 3D model. Its pivot takes effect with "Apply".
class T3DModelPropertiesWidget : public QWidget {
    Q_OBJECT

public:
    explicit T3DModelPropertiesWidget(QWidget* parent = nullptr);

    void showProperties(const T3DModelResource& model);

signals:
    void pivotValuesApplied(int x, int y, int z);
    void alphaChanged(bool enabled);

private:
    IdentityLine* m_identity;
    QSpinBox* m_x;
    QSpinBox* m_y;
    QSpinBox* m_z;
    ApplyButton* m_apply;
    QCheckBox* m_alpha;
};

} // namespace tessarine::assets
