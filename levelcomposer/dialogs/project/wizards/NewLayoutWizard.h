#pragma once

#include "levelcomposer/dialogs/project/wizards/LayoutPages.h"
#include "levelcomposer/dialogs/project/wizards/Wizard.h"

namespace tessarine::level {

/// Asks which layouts to add to the open project. With nothing ticked, it adds none.
class NewLayoutWizard : public Wizard {
    Q_OBJECT

public:
    NewLayoutWizard(const LayoutSets& sets, QWidget* parent);

    [[nodiscard]] std::vector<LayoutChoice> choices() const { return m_layouts.choices(); }

private:
    LayoutPages m_layouts;
};

} // namespace tessarine::level
