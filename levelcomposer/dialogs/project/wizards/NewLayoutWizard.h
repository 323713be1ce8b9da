#pragma once

#include "levelcomposer/dialogs/project/wizards/LayoutPages.h"
#include "levelcomposer/dialogs/project/wizards/Wizard.h"

namespace tessarine::level {

/// Asks which layouts to add to the open project.
class NewLayoutWizard : public Wizard {
    Q_OBJECT

public:
    NewLayoutWizard(const LayoutSets& sets, Prompts& prompts, QWidget* parent);

    [[nodiscard]] std::vector<LayoutChoice> choices() const { return m_layouts.choices(); }

protected:
    bool finishPage(int index) override;

private:
    Prompts& m_prompts;
    LayoutPages m_layouts;
};

} // namespace tessarine::level
