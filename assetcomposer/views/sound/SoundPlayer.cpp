/*
 * Plays one sound file at a time, by one of two routes that openFile chooses. An MP3 is read into
 * m_mp3 and streamed from there by the media player; an Ogg file is decoded afresh at each start
 * into m_samples, which feeds an audio output. Both routes report through setPlaying, so
 * playingChanged follows m_playing whichever is in use. The buffers are members because the
 * players read from them for as long as they run.
 */
#include "assetcomposer/views/sound/SoundPlayer.h"

#include "assetcomposer/views/sound/OggDecoder.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/Mp3Frames.h"

#include <QAudioOutput>
#include <QDebug>
#include <QFileInfo>
#include <QMediaPlayer>

namespace tessarine::assets {

namespace {

constexpr int kSampleBits = 16;
/// Longer than any sound; a damaged header may claim anything.
constexpr double kLongestSeconds = 1e6;

// Must describe exactly what loadOgg delivers, signed 16-bit little-endian samples, or the device
// would misread the bytes.
QAudioFormat formatOf(const OggSound& sound) {
    QAudioFormat format;
    format.setCodec("audio/pcm");
    format.setByteOrder(QAudioFormat::LittleEndian);
    format.setSampleType(QAudioFormat::SignedInt);
    format.setSampleSize(kSampleBits);
    format.setSampleRate(sound.sampleRate);
    format.setChannelCount(sound.channels);
    return format;
}

} // namespace

SoundPlayer::SoundPlayer(QObject* parent) : QObject(parent) {}

SoundPlayer::~SoundPlayer() {
    // stopPlayback emits playingChanged, which must not reach receivers while the player is being
    // destroyed.
    blockSignals(true);
    stopPlayback();
}

void SoundPlayer::openFile(const QString& path) {
    stopPlayback();
    m_path = path;
    const QString suffix = QFileInfo(path).suffix();
    m_kind = suffix == "mp3" ? Kind::Mp3 : suffix == "ogg" ? Kind::Ogg : Kind::None;
    // The media player lets go of the buffer before it is closed and filled anew.
    if (m_mediaPlayer)
        m_mediaPlayer->setMedia({});
    m_mp3.close();

    if (m_kind == Kind::Mp3) {
        qInfo("TSoundPropertiesWidget::openFile -- got MP3 file");
        const QByteArray bytes = readFile(path).valueOr({});
        const Mp3Frames sound = mp3FramesOf({bytes.constData(), static_cast<std::size_t>(bytes.size())});
        if (sound.frames.empty()) {
            // Without a kind, playOrPause does nothing and canSeek is false, just as for an
            // unknown suffix.
            m_kind = Kind::None;
            return;
        }
        // The length is in samples: 441,000 of them at 44,100 Hz give 10,000 ms.
        emit durationChanged(sound.length() * 1000 / sound.sampleRate);
        // Given the file, the platform's player would also follow a play list in it to other files and addresses.
        m_mp3.setData(bytes.mid(static_cast<int>(sound.start)));
        m_mp3.open(QIODevice::ReadOnly);
        mediaPlayer().setMedia({}, &m_mp3);
    } else if (m_kind == Kind::Ogg) {
        qInfo("TSoundPropertiesWidget::openFile -- got OGG file");
        // An unreadable file has 0 seconds, and a negative length is raised to 0. The upper limit
        // comes to 1,000,000,000 ms, which still fits the int that a slider takes.
        const double seconds = std::clamp(loadOgg(path, OggParts::Header).seconds, 0.0, kLongestSeconds);
        emit durationChanged(static_cast<qint64>(seconds * 1000));
    } else {
        qInfo("TSoundPropertiesWidget::openFile -- i dunno what format is this");
    }
}

void SoundPlayer::playOrPause() {
    if (m_kind == Kind::Mp3) {
        // The state is set before the media player is called, so that an error reported during the
        // call has the last word and sets it back to false.
        setPlaying(!m_playing);
        m_playing ? mediaPlayer().play() : mediaPlayer().pause();
    } else if (m_playing) {
        // An Ogg file cannot be paused: the second press stops it, and the next one decodes it
        // again from the start.
        stopPlayback();
    } else if (m_kind == Kind::Ogg) {
        setPlaying(startOgg());
    }
}

void SoundPlayer::stopPlayback() {
    if (m_mediaPlayer)
        m_mediaPlayer->stop();
    // The output goes before the buffer is closed, as it reads from it. Calling this with nothing
    // playing is fine, but playingChanged(false) is emitted all the same.
    m_output.reset();
    m_samples.close();
    m_samples.setData({});
    setPlaying(false);
}

void SoundPlayer::seek(qint64 milliseconds) {
    // A request for the present position is dropped, so a slider that merely follows the player
    // does not make it seek.
    if (canSeek() && milliseconds != mediaPlayer().position())
        mediaPlayer().setPosition(milliseconds);
}

QMediaPlayer& SoundPlayer::mediaPlayer() {
    if (m_mediaPlayer)
        return *m_mediaPlayer;
    m_mediaPlayer = std::make_unique<QMediaPlayer>();
    QMediaPlayer* player = m_mediaPlayer.get();
    connect(player, &QMediaPlayer::positionChanged, this, &SoundPlayer::positionChanged);
    connect(player, &QMediaPlayer::stateChanged, this, [this](QMediaPlayer::State state) {
        if (state == QMediaPlayer::StoppedState)
            setPlaying(false);
    });
    connect(player, qOverload<QMediaPlayer::Error>(&QMediaPlayer::error), this, [this] { setPlaying(false); });
    return *player;
}

bool SoundPlayer::startOgg() {
    const OggSound sound = loadOgg(m_path, OggParts::HeaderAndSamples);
    if (sound.pcm.isEmpty())
        return false;
    const QAudioDeviceInfo device = QAudioDeviceInfo::defaultOutputDevice();
    if (device.isNull() || !device.isFormatSupported(formatOf(sound))) {
        qDebug("Raw audio format not supported by backend, cannot play audio.");
        return false;
    }

    m_output = std::make_unique<QAudioOutput>(device, formatOf(sound));
    // Queued, because stopping destroys the output that signals.
    const auto stopWhenOver = [this](QAudio::State state) {
        // A queued signal may arrive after its output has been stopped or replaced; one that no
        // longer matches the present state is ignored.
        if (!m_output || m_output->state() != state)
            return;
        // Idle means that the output has run out of samples, which is how a sound normally ends.
        if (state == QAudio::IdleState)
            qInfo() << "audioOutputState : " << state << " : IdleState";
        else if (state == QAudio::StoppedState && m_output->error() != QAudio::NoError)
            qInfo() << "audioOutputState : " << state << " : " << m_output->error();
        else
            return;
        stopPlayback();
    };
    connect(m_output.get(), &QAudioOutput::stateChanged, this, stopWhenOver, Qt::QueuedConnection);
    // QBuffer refuses new data while it is open, hence the order of close, setData and open.
    m_samples.close();
    m_samples.setData(sound.pcm);
    m_samples.open(QIODevice::ReadOnly);
    m_output->start(&m_samples);
    return m_output->error() == QAudio::NoError;
}

void SoundPlayer::setPlaying(bool playing) {
    m_playing = playing;
    emit playingChanged(playing);
}

} // namespace tessarine::assets
