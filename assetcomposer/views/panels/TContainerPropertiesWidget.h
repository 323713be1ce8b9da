#pragma once

#include "assetcomposer/views/panels/PanelParts.h"

namespace tessarine::assets {

class TResourcesContainer;

/// The panel of a container: how its images are packed into atlases.
class TContainerPropertiesWidget : public QWidget {
    Q_OBJECT

public:
    enum class Setting { UseTexture, Dynamic, TextureSize, Quality, Optimization };

    explicit TContainerPropertiesWidget(QWidget* parent = nullptr);

    /// A texture size that is not in the list shows as the smallest.
    void showProperties(const TResourcesContainer& container);
    /// Gives the container the value that the panel shows.
    void copySetting(Setting setting, TResourcesContainer& container) const;

signals:
    void settingChanged(tessarine::assets::TContainerPropertiesWidget::Setting setting);

private:
    QCheckBox* m_useTexture;
    QComboBox* m_textureSize;
    QCheckBox* m_dynamic;
    QComboBox* m_quality;
    QComboBox* m_optimization;
};

} // namespace tessarine::assets
