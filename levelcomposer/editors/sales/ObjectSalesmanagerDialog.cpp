/*
 * Adds a checkable button to the button row and passes its state to the current group page
 * whenever the buttons are updated, so that one choice holds for whichever group page is shown.
 */
#include "levelcomposer/editors/sales/ObjectSalesmanagerDialog.h"

#include "levelcomposer/editors/sales/ObjectSalesmanagerGroupPageWidget.h"

#include <QBoxLayout>
#include <QPushButton>

namespace tessarine::level {

void ObjectSalesmanagerDialog::addControls(QLayout& buttonRow, QBoxLayout&) {
    m_switch = button("pushButton", tr("Switch"), [this] {
        m_showsCampaign = m_switch->isChecked();
        updateButtons();
    });
    m_switch->setCheckable(true);
    m_switch->setChecked(m_showsCampaign);
    buttonRow.addWidget(m_switch);
}

void ObjectSalesmanagerDialog::updateButtons() {
    LevelDialog::updateButtons();
    if (!specialData())
        return;
    // On another kind of page this is null: the button is disabled but keeps its state.
    auto* groups = qobject_cast<ObjectSalesmanagerGroupPageWidget*>(currentPage());
    m_switch->setEnabled(groups);
    if (groups)
        groups->showProfiles(m_showsCampaign);
}

} // namespace tessarine::level
