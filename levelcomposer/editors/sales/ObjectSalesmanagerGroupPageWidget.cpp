/*
 * Lays out the groups, the offers and the details of the selected offer in a splitter. The details
 * are either the offer's properties or its campaign, and showProfiles() swaps the two. A change of
 * selection or a swap leads to bindCampaign(), which tells the campaign widget which offer to
 * edit.
 */
#include "levelcomposer/editors/sales/ObjectSalesmanagerGroupPageWidget.h"

#include "common/ui/Controls.h"
#include "levelcomposer/editors/sales/ObjectSalesmanagerProfilesWidget.h"
#include "levelcomposer/properties/ExtendedPropertyBrowser.h"
#include "project/model/special/ObjectSalesmanager.h"

#include <QSplitter>

namespace tessarine::level {
namespace {

enum Level { Groups, Offers, LevelCount };

} // namespace

ObjectSalesmanagerGroupPageWidget::ObjectSalesmanagerGroupPageWidget(const Binding& binding)
    : LevelPage(binding, kUsersGroupKind, {.levels = LevelCount, .fixedRows = true, .showsGroups = true}),
      m_campaign(new ObjectSalesmanagerProfilesWidget(binding)) {
    QWidget* groups = columnWidget({columnAt(Groups).list, columnAt(Groups).browser});
    groups->layout()->setContentsMargins({});
    splitter().insertWidget(0, groups);
    splitter().addWidget(rowWidget({columnAt(Offers).browser, m_campaign}));
    splitter().setSizes({3600, 1400, 3600});
    m_campaign->hide();
    connect(this, &BlockPage::selectionChanged, this, &ObjectSalesmanagerGroupPageWidget::bindCampaign);
}

void ObjectSalesmanagerGroupPageWidget::showProfiles(bool shown) {
    // Equal states are meant here, as one flag says hidden and the other shown: hidden and not to
    // be shown needs no work.
    if (m_campaign->isHidden() != shown)
        return;
    columnAt(Offers).browser->setVisible(!shown);
    m_campaign->setVisible(shown);
    bindCampaign();
}

void ObjectSalesmanagerGroupPageWidget::activate() {
    m_campaign->fillAllEvents();
}

void ObjectSalesmanagerGroupPageWidget::bindCampaign() {
    // While hidden, the widget gets an empty address, so that warnings about an offer's unknown
    // events wait until its campaign is shown.
    m_campaign->setCampaign(m_campaign->isHidden() ? SpecialAddress() : address(Offers));
}

} // namespace tessarine::level
