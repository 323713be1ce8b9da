#pragma once

#include "levelcomposer/editors/EditorPage.h"

class QListWidget;

namespace tessarine::level {

/// Composes a campaign, which is a list of ids in one block, from the events that a sales manager declares.
class ObjectSalesmanagerProfilesWidget : public EditorPage {
    Q_OBJECT

public:
    explicit ObjectSalesmanagerProfilesWidget(const Binding& binding);

    /// An address of no block with a campaign empties the list and disables the buttons.
    void setCampaign(const SpecialAddress& address);
    /// Lists the declared events anew, and the campaign with them.
    void fillAllEvents();

private:
    [[nodiscard]] QWidget* createButtons();
    /// Warns of each id that no event has, and leaves it out.
    void refreshCampaign();
    void storeCampaign();
    void addEvents(const QModelIndexList& rows);
    void moveSelectedEvent(int step);

    QListWidget* m_events;
    QListWidget* m_campaign;
    QWidget* m_buttons;
    SpecialAddress m_address;
    /// Tells the block from another one that takes its place.
    qint64 m_blockKey = 0;
};

} // namespace tessarine::level
