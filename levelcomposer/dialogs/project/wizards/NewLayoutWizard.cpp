#include "levelcomposer/dialogs/project/wizards/NewLayoutWizard.h"

namespace tessarine::level {

NewLayoutWizard::NewLayoutWizard(const LayoutSets& sets, QWidget* parent)
    : Wizard(tr("New layout"), parent), m_layouts(sets) {
    addPage(m_layouts.displayPage);
    addPage(m_layouts.storePage);
    showPage(0);
}

} // namespace tessarine::level
