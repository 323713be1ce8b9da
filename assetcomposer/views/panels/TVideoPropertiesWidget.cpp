/*
 * Builds the panel of a video and passes the user's changes on as signals. The controls are wired
 * straight to those signals, so the panel itself changes no resource; showProperties goes the
 * other way and fills the controls from one.
 */
#include "assetcomposer/views/panels/TVideoPropertiesWidget.h"

#include "assetcomposer/base/resources/MediaResources.h"

namespace tessarine::assets {

namespace {

constexpr double kHighestPriority = 1'000'000;

} // namespace

TVideoPropertiesWidget::TVideoPropertiesWidget(QWidget* parent)
    : QWidget(parent), m_identity(new IdentityLine), m_dynamic(named<QCheckBox>("dynamicCheckBox", tr("Dynamic"))),
      m_priorityLabel(new QLabel(tr("Priority"))), m_priority(doubleSpinBox("priorityDSBox", 0, kHighestPriority, 2)) {
    QToolButton* open = toolButton("toolButton", "play", tr("Open in the default player"));
    QWidget* parameters = group("uiVideoParametersGroup", tr("Video parameters"),
                                row({open, m_dynamic, m_priorityLabel, m_priority, kStretch}));
    setLayout(column({m_identity, parameters, kStretch}));

    connect(open, &QToolButton::clicked, this, &TVideoPropertiesWidget::openRequested);
    connect(m_dynamic, &QCheckBox::clicked, this, &TVideoPropertiesWidget::dynamicChanged);
    connect(m_priority, kDoubleSpinBoxChanged, this, &TVideoPropertiesWidget::priorityChanged);
}

void TVideoPropertiesWidget::showProperties(const TVideoResource& video) {
    // The priority box reports changes made by code as well as by the user. Blocking this widget's
    // signals keeps such a change from leaving as priorityChanged while the panel is being filled.
    const QSignalBlocker filling(this);
    m_identity->showResource(video);
    showValue(*m_dynamic, video.dynamic());
    showValue(*m_priority, video.priority());
    markOverridden(*m_priorityLabel, video.priority().overridden());
}

} // namespace tessarine::assets
