/*
 * Shows an animation's frames, order, playback, packing and pivot, and passes the user's edits on
 * as signals. showProperties fills the controls with the panel's own signals blocked, while the
 * controls still signal to each other, which keeps the pivot box in step. Choosing a frame in the
 * list runs showFrameInfo, which allows "Edit Frame"; only that mode gives the pivot box an area.
 * Selecting another frame, moving the slider or playing leads back to "Edit anim".
 */
#include "assetcomposer/views/panels/TAnimationPropertiesWidget.h"

#include "common/ui/TextRoom.h"

#include <QListWidget>
#include <QSplitter>

namespace tessarine::assets {

namespace {

constexpr int kHighestFps = 9999;
// The least width of the two lists together, in letters, so that it follows the font.
constexpr int kListsLetters = 34;

} // namespace

TAnimationPropertiesWidget::TAnimationPropertiesWidget(QWidget* parent)
    : QWidget(parent), m_identity(new IdentityLine), m_frames(named<QListWidget>("uiFramesOrder")),
      m_order(new FrameOrderTable), m_fps(spinBox("uiAnimFPS", 1, kHighestFps)),
      m_looped(named<QCheckBox>("uiAnimLooped", tr("Looped"))), m_slider(slider("uiAnimSlider", 0, 0, 0)),
      m_info(new PictureInfoBox(tr("Frame info:"), "uiFrameSize")),
      m_textureMode(textureModeField("uiAnimationTextureMode")),
      m_rotationMode(named<QCheckBox>("uiAnimationRotationModeCheckBox", tr("Do not rotate"))),
      m_alwaysOne(named<QCheckBox>("alwaysOneCB", tr("pack in one Texture(particles)"))),
      m_editAnimation(checked<QRadioButton>("editAnimCheck", tr("Edit anim"))),
      m_editFrame(named<QRadioButton>("editFrameCheck", tr("Edit Frame"))),
      m_pivot(new PivotBox(tr("Pivot offset"), "spinBox", {}, row({m_editAnimation, m_editFrame}))) {
    // A right click makes the list emit customContextMenuRequested, which can be caught through
    // frameList().
    m_frames->setContextMenuPolicy(Qt::CustomContextMenu);
    m_frames->setSelectionMode(QAbstractItemView::ContiguousSelection);
    m_slider->setTickPosition(QSlider::TicksBelow);
    // One tick for each frame, as the slider's values are frame indexes.
    m_slider->setTickInterval(1);
    auto* lists = new QSplitter;
    lists->addWidget(m_frames);
    lists->addWidget(m_order);
    lists->setMinimumWidth(widthOfLetters(*lists, kListsLetters));
    QToolButton* play = toolButton("toolBtnPlay", "play", tr("Play or stop"));
    QWidget* playback = group("uiAnimationParametersGroup", tr("Animation parameters"),
                              row({new QLabel(tr("FPS:")), m_fps, m_looped, play, m_slider}));
    QWidget* packing = group("uiTextureModeGroup", tr("Texture mode"),
                             form({{tr("Mode:"), m_textureMode}, {{}, m_rotationMode}, {{}, m_alwaysOne}}));
    QBoxLayout* body = row({group("groupBox", tr("Анимация"), row({lists})),
                            column({playback, row({m_info, packing}), kStretch}), m_pivot});
    // The lists take the width that is left over.
    body->setStretch(0, 1);
    setLayout(column({m_identity, body}));

    using Self = TAnimationPropertiesWidget;
    connect(m_frames, &QListWidget::currentRowChanged, this, &Self::showFrameInfo);
    connect(m_slider, &QSlider::valueChanged, this, &Self::sliderMoved);
    connect(play, &QToolButton::clicked, this, &Self::playClicked);
    connect(m_fps, kSpinBoxChanged, this, &Self::fpsChanged);
    connect(m_looped, &QCheckBox::toggled, this, &Self::loopedChanged);
    connect(m_textureMode, kSpinBoxChanged, this, &Self::textureModeChanged);
    connect(m_rotationMode, &QCheckBox::toggled, this, &Self::rotationModeChanged);
    connect(m_alwaysOne, &QCheckBox::toggled, this, &Self::alwaysOneChanged);
    // The two radio buttons exclude each other, so this one's toggled reports both directions.
    // Without a current row, value() gives an invalid QSize instead of reading outside the list.
    connect(m_editFrame, &QRadioButton::toggled, this, [this](bool on) {
        m_pivot->setArea(on ? std::optional(m_frameSizes.value(m_frames->currentRow())) : std::nullopt);
        emit frameEditModeChanged(on);
    });
    // These bring other frames than the edited one on show.
    connect(m_slider, &QSlider::valueChanged, m_editAnimation, &QAbstractButton::click);
    connect(play, &QToolButton::clicked, m_editAnimation, &QAbstractButton::click);
}

void TAnimationPropertiesWidget::showProperties(const TAnimationResource& animation) {
    // Blocks the signals of this panel, not those of its controls. Their connections to
    // sliderMoved, fpsChanged and the like therefore emit nothing, but the radio buttons still
    // reach the lambda that sets the pivot area.
    const QSignalBlocker filling(this);
    m_identity->showResource(animation);
    // Emptied before m_frames, so that a row change reported while the list is being refilled
    // finds no file of the earlier animation. From here on, the index in both lists is the row in
    // m_frames.
    m_frameFiles.clear();
    m_frameSizes.clear();
    m_frames->clear();
    for (int index = 0; index < animation.frameCount(); ++index) {
        m_frames->addItem(animation.frame(index)->name);
        m_frameFiles << animation.frame(index)->filePath();
        m_frameSizes << QSize(animation.frame(index)->cw, animation.frame(index)->ch);
    }
    m_info->showFile({});
    m_order->showOrder(animation);
    m_slider->setEnabled(animation.frameCount() > 0);
    // Five frames give 0 to 4. An empty animation would give -1, so the limit stays at 0.
    m_slider->setMaximum(std::max(0, animation.frameCount() - 1));
    m_slider->setValue(0);
    m_fps->setValue(animation.fps());
    m_looped->setChecked(animation.loop());
    m_textureMode->setValue(animation.textureMode());
    m_rotationMode->setChecked(animation.rotationMode());
    m_alwaysOne->setChecked(animation.alwaysOne());
    // Comes before "Edit Frame" is disabled: this unchecks it, and its toggled signal takes the
    // area from the pivot box. showFrameInfo enables it again once a frame is chosen.
    m_editAnimation->setChecked(true);
    m_editFrame->setEnabled(false);
    m_pivot->showPivot(animation.commonPivot());
}

// showProperties does not call this, so the caller has to pass false to get the three controls
// back.
void TAnimationPropertiesWidget::setSeveralSelected(bool several) {
    for (QWidget* control : std::initializer_list<QWidget*>{m_frames, m_order, m_pivot})
        control->setEnabled(!several);
}

QList<int> TAnimationPropertiesWidget::selectedFrames() const {
    QList<int> rows;
    for (const QModelIndex& index : m_frames->selectionModel()->selectedRows())
        rows << index.row();
    // The selection model promises no order of rows.
    std::sort(rows.begin(), rows.end());
    return rows;
}

void TAnimationPropertiesWidget::showFrameInfo(int index) {
    // The row is -1 when the list has no current one.
    if (index < 0 || index >= m_frameFiles.size())
        return;
    // Ends the editing of the previous frame first, so frameEditModeChanged(false) goes out before
    // frameSelected, and the pivot box does not keep the old frame's size.
    m_editAnimation->setChecked(true);
    m_editFrame->setEnabled(true);
    m_info->showFile(m_frameFiles[index]);
    emit frameSelected(index);
}

} // namespace tessarine::assets
