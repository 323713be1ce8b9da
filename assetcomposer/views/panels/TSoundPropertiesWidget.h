#pragma once

#include "assetcomposer/views/panels/PanelParts.h"
#include "assetcomposer/views/sound/SoundPlayer.h"

namespace tessarine::assets {

class TSoundResource;

/// The panel of a sound, with a small player.
class TSoundPropertiesWidget : public QWidget {
    Q_OBJECT

public:
    explicit TSoundPropertiesWidget(QWidget* parent = nullptr);

    void showProperties(const TSoundResource& sound);
    void openFile(const QString& path);
    void stopPlayback() { m_player.stopPlayback(); }

signals:
    void dynamicChanged(bool dynamic);
    /// The user wants the file opened in the desktop's own player.
    void openRequested();

private:
    IdentityLine* m_identity;
    QSpinBox* m_fileSize;
    QLabel* m_duration;
    QSlider* m_position;
    QLabel* m_time;
    QCheckBox* m_dynamic;
    SoundPlayer m_player;
};

} // namespace tessarine::assets
