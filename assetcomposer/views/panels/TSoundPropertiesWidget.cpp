/*
 * Builds the panel that shows a sound and lets the user play it. The controls report through this
 * widget's signals or go straight to the player, while the player's signals move the slider and
 * write the labels. The slider counts in milliseconds, so its value passes to and from the player
 * without conversion. showProperties fills in the data of the resource, and openFile loads the
 * file to be played.
 */
#include "assetcomposer/views/panels/TSoundPropertiesWidget.h"

#include "assetcomposer/base/resources/MediaResources.h"
#include "common/ui/Icons.h"

#include <QFileInfo>
#include <QTime>

namespace tessarine::assets {

namespace {

constexpr int kLargestFileKb = 100'000'000;
constexpr char kNoTime[] = "00:00";

// Added to midnight, the milliseconds become a time of day that QTime can format: 75,500 ms reads
// 01:15 as mm:ss.
QString timeText(qint64 milliseconds, const QString& format) {
    return QTime(0, 0).addMSecs(static_cast<int>(milliseconds)).toString(format);
}

} // namespace

TSoundPropertiesWidget::TSoundPropertiesWidget(QWidget* parent)
    : QWidget(parent), m_identity(new IdentityLine), m_fileSize(spinBox("uiSoundFileSize", 0, kLargestFileKb, " Kb")),
      m_duration(named<QLabel>("uiSoundDuration", kNoTime)), m_position(slider("uiPlaySlider", 0, 0, 0)),
      m_time(named<QLabel>("uiPlayTime", kNoTime)), m_dynamic(named<QCheckBox>("dynamicCheckBox", tr("Dynamic"))) {
    makeDisplay(*m_fileSize);
    QToolButton* play = toolButton("uiButtonPlayPause", "play", tr("Play or pause"));
    QToolButton* open = toolButton("toolButton", "open", tr("Open in the default player"));
    QBoxLayout* rows = column(
        {row({new QLabel(tr("File size:")), m_fileSize, new QLabel(tr("Sound duration: ")), m_duration, kStretch}),
         row({play, m_position, m_time}), row({m_dynamic, open, kStretch})});
    setLayout(column({m_identity, group("uiSoundParametersGroup", tr("Sound parameters"), rows), kStretch}));

    connect(m_dynamic, &QCheckBox::clicked, this, &TSoundPropertiesWidget::dynamicChanged);
    connect(open, &QToolButton::clicked, this, &TSoundPropertiesWidget::openRequested);
    connect(play, &QToolButton::clicked, &m_player, &SoundPlayer::playOrPause);
    connect(m_position, &QSlider::valueChanged, &m_player, &SoundPlayer::seek);
    connect(&m_player, &SoundPlayer::playingChanged, play,
            [play](bool on) { play->setIcon(icon(on ? "pause" : "play")); });
    connect(&m_player, &SoundPlayer::positionChanged, this, [this](qint64 position) {
        setQuietly(*m_position, static_cast<int>(position));
        m_time->setText(timeText(position, "mm:ss"));
    });
    connect(&m_player, &SoundPlayer::durationChanged, this, [this](qint64 duration) {
        m_position->setMaximum(static_cast<int>(duration));
        m_duration->setText(timeText(duration, "mm:ss:zzz"));
    });
}

void TSoundPropertiesWidget::showProperties(const TSoundResource& sound) {
    m_identity->showResource(sound);
    showValue(*m_dynamic, sound.dynamic());
    // Whole units of 1,024 bytes, rounded down: 1,535 bytes show as 1, and a file that does not
    // exist shows as 0.
    m_fileSize->setValue(static_cast<int>(QFileInfo(sound.filePath()).size() / 1024));
}

void TSoundPropertiesWidget::openFile(const QString& path) {
    // The labels are reset before the player opens the file, because it emits durationChanged
    // during that call and a later reset would wipe the new duration. canSeek is asked last, since
    // the player settles the kind of file while opening it.
    setQuietly(*m_position, 0);
    m_duration->setText(kNoTime);
    m_time->setText(kNoTime);
    m_player.openFile(path);
    m_position->setEnabled(m_player.canSeek());
}

} // namespace tessarine::assets
