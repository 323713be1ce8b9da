#pragma once

#include <QBuffer>
#include <QObject>

#include <memory>

class QAudioOutput;
class QMediaPlayer;

namespace tessarine::assets {

/// Previews a sound file. An MP3 goes to the platform's media player and can be paused and sought; an Ogg file is
/// decoded here and always plays from its start. Without an audio device nothing plays.
class SoundPlayer : public QObject {
    Q_OBJECT

public:
    explicit SoundPlayer(QObject* parent = nullptr);
    ~SoundPlayer() override;

    void openFile(const QString& path);
    [[nodiscard]] bool canSeek() const { return m_kind == Kind::Mp3; }

    void playOrPause();
    void stopPlayback();
    void seek(qint64 milliseconds);

signals:
    void playingChanged(bool playing);
    void positionChanged(qint64 milliseconds);
    void durationChanged(qint64 milliseconds);

private:
    enum class Kind { None, Mp3, Ogg };

    /// Made on first use: loading the platform's media plug-ins takes a while.
    QMediaPlayer& mediaPlayer();
    [[nodiscard]] bool startOgg();
    void setPlaying(bool playing);

    QString m_path;
    Kind m_kind = Kind::None;
    bool m_playing = false;
    QBuffer m_samples;
    QBuffer m_mp3;
    std::unique_ptr<QMediaPlayer> m_mediaPlayer;
    std::unique_ptr<QAudioOutput> m_output;
};

} // namespace tessarine::assets
