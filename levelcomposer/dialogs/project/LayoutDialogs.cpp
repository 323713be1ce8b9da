/*
 * Sets up the dialogs for adding layouts to a project and for choosing some to delete; both gather
 * a choice and leave carrying it out to the caller.
 */
#include "levelcomposer/dialogs/project/LayoutDialogs.h"

#include "levelcomposer/dialogs/project/SmallDialogs.h"
#include "levelcomposer/model/Messages.h"

#include <QPushButton>

namespace tessarine::level {

NewLayoutWizard::NewLayoutWizard(const LayoutSets& sets, QWidget* parent)
    : Wizard(tr("New layout"), parent), m_layouts(sets) {
    addPage(m_layouts.displayPage);
    addPage(m_layouts.storePage);
    // Comes last, as a page has to be added before it can be shown.
    showPage(0);
}

DeleteLayoutDialog::DeleteLayoutDialog(const QStringList& layoutNames, QWidget* parent) : QDialog(parent) {
    m_layouts->setNames(layoutNames);
    fillDialog(*this, tr("Delete layout"), {headedPage(tr("Select layout(s) for delete."), m_layouts)})
        .button(QDialogButtonBox::Ok)
        ->setText(message(Message::Delete));
}

} // namespace tessarine::level
