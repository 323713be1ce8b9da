/*
 * Shows one state as a column, with its name as a header above the browser of its properties, and
 * signals when the user turns to it. One event filter watches both parts and reduces clicks,
 * drops, context menus and keyboard focus to the signal entered. The column does not mark itself
 * as current then; that happens when setCurrent is called. The header follows changes of the state
 * and of the browser's rows through updateHeader.
 */
#include "levelcomposer/properties/states/StateColumn.h"

#include "common/ui/PlainTexts.h"

#include <QBoxLayout>
#include <QFocusEvent>
#include <QLabel>

namespace tessarine::level {

StateColumn::StateColumn(const PanelContext& context, ObjectState& state, bool editable, QWidget* parent)
    : QWidget(parent), m_wantedWidth(context.options.machineColumnWidth), m_header(new QLabel),
      m_browser(new StateMachinePropertyBrowser(context, state, editable, this)) {
    constexpr int kHeaderMargin = 5;
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    QFont bold = m_header->font();
    bold.setBold(true);
    m_header->setFont(bold);
    m_header->setTextFormat(Qt::PlainText);
    m_header->setAlignment(Qt::AlignCenter);
    m_header->setMargin(kHeaderMargin);
    m_header->setAutoFillBackground(true);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(m_header);
    layout->addWidget(m_browser);

    // Mouse and drop events of a scroll area arrive at its viewport, so watching the browser alone
    // would miss them.
    for (QWidget* part : QWidgetList{m_header, m_browser, m_browser->viewport()})
        part->installEventFilter(this);
    connect(&state, &PropertyOwner::usedPropertyValueChanged, this, &StateColumn::updateHeader);
    connect(m_browser, &CommonPropertyBrowser::propertyItemChanged, this, &StateColumn::updateHeader);
    updateHeader();
    setCurrent(false);
}

void StateColumn::setCurrent(bool current) {
    m_header->setBackgroundRole(current ? QPalette::Highlight : QPalette::Midlight);
    m_header->setForegroundRole(current ? QPalette::HighlightedText : QPalette::WindowText);
    // Without this, a column that is no longer current would go on showing a selected row.
    if (!current)
        m_browser->setCurrentItem(nullptr);
}

void StateColumn::updateHeader() {
    // The state can be destroyed before the column; the header then keeps its last text.
    if (state()) {
        m_header->setText(state()->getName());
        m_header->setToolTip(plainToolTip(state()->getComment()));
    }
}

QSize StateColumn::sizeHint() const {
    // With a wanted width of 200, a name that needs 180 and a browser that needs 230, the column
    // gets 230.
    const int needed = std::max(m_header->sizeHint().width(), m_browser->leastWidth());
    return {std::max(m_wantedWidth, needed), QWidget::sizeHint().height()};
}

bool StateColumn::eventFilter(QObject* watched, QEvent* event) {
    // A press waits for its release, which would miss a column that has come into view in between.
    const bool getsFocusWithoutPress =
        event->type() == QEvent::FocusIn && static_cast<QFocusEvent*>(event)->reason() != Qt::MouseFocusReason;
    if (getsFocusWithoutPress || event->type() == QEvent::MouseButtonRelease || event->type() == QEvent::Drop ||
        event->type() == QEvent::ContextMenu)
        emit entered();
    // The focus is passed on with the mouse reason, so the resulting FocusIn is not reported
    // above; the release that follows reports the column.
    if (watched == m_header && event->type() == QEvent::MouseButtonPress)
        m_browser->setFocus(Qt::MouseFocusReason);
    if (watched == m_header && event->type() == QEvent::MouseButtonDblClick)
        m_browser->startRenaming();
    // Events are only observed here, so the header and the browser still handle them as usual.
    return false;
}

} // namespace tessarine::level
