#pragma once

#include "levelcomposer/editors/LevelPage.h"

namespace tessarine::level {

class ObjectSalesmanagerProfilesWidget;

/// The fixed groups of players and what each is offered.
class ObjectSalesmanagerGroupPageWidget : public LevelPage {
    Q_OBJECT

public:
    explicit ObjectSalesmanagerGroupPageWidget(const Binding& binding);

    /// Shows the campaign of the selected offer in place of its properties, or the other way round.
    void showProfiles(bool shown);
    void activate() override;

private:
    void bindCampaign();

    ObjectSalesmanagerProfilesWidget* m_campaign;
};

} // namespace tessarine::level
