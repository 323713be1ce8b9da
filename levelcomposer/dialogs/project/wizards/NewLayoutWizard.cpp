/*
 * Shows the display page and then the store page, and lets Next leave a page only when each of its
 * lists has a tick.
 */
#include "levelcomposer/dialogs/project/wizards/NewLayoutWizard.h"

namespace tessarine::level {

NewLayoutWizard::NewLayoutWizard(const LayoutSets& sets, Prompts& prompts, QWidget* parent)
    : Wizard(tr("New layout"), parent), m_prompts(prompts), m_layouts(sets) {
    addPage(m_layouts.displayPage);
    addPage(m_layouts.storePage);
    showPage(0);
}

bool NewLayoutWizard::finishPage(int index) {
    return index == 0 ? m_layouts.checkDisplays(m_prompts) : m_layouts.checkStores(m_prompts);
}

} // namespace tessarine::level
