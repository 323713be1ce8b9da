#pragma once

#include "assetcomposer/views/panels/PanelParts.h"

namespace tessarine::assets {

class TVideoResource;

/// The panel of a video.
class TVideoPropertiesWidget : public QWidget {
    Q_OBJECT

public:
    explicit TVideoPropertiesWidget(QWidget* parent = nullptr);

    void showProperties(const TVideoResource& video);

signals:
    void dynamicChanged(bool dynamic);
    void priorityChanged(double priority);
    /// The user wants the file opened in the desktop's own player.
    void openRequested();

private:
    IdentityLine* m_identity;
    QCheckBox* m_dynamic;
    QLabel* m_priorityLabel;
    QDoubleSpinBox* m_priority;
};

} // namespace tessarine::assets
