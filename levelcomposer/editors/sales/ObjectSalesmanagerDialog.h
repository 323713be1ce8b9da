#pragma once

#include "levelcomposer/editors/LevelDialog.h"

namespace tessarine::level {

/// The editor of a sales manager. Its "Switch" button shows the campaign of an event in place of its properties.
class ObjectSalesmanagerDialog : public LevelDialog {
    Q_OBJECT

public:
    using LevelDialog::LevelDialog;

private:
    void addControls(QLayout& buttonRow, QBoxLayout& rows) override;
    void updateButtons() override;

    QPushButton* m_switch = nullptr;
    bool m_showsCampaign = false;
};

} // namespace tessarine::level
