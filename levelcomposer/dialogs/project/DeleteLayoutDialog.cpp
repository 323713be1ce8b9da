/*
 * Fills the dialog with the layout names to choose from and captions its Ok button for deleting;
 * the deletion itself is left to the caller.
 */
#include "levelcomposer/dialogs/project/DeleteLayoutDialog.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

#include <QPushButton>

namespace tessarine::level {

DeleteLayoutDialog::DeleteLayoutDialog(const QStringList& layoutNames, QWidget* parent) : QDialog(parent) {
    m_layouts->setNames(layoutNames);
    fillDialog(*this, tr("Delete layout"), {headedPage(tr("Select layout(s) for delete."), m_layouts)})
        .button(QDialogButtonBox::Ok)
        ->setText(message(Message::Delete));
}

} // namespace tessarine::level
