/*
 * Builds the message box but leaves showing and hiding it to the caller.
 */
#include "common/ui/BusyHubNotice.h"

#include <QMessageBox>

namespace tessarine {

QWidget* createBusyHubNotice(QWidget& window) {
    auto* notice = new QMessageBox(QMessageBox::Information, "EditorHub",
                                   QObject::tr("EditorHub is busy and does not answer yet. Until it does, this program "
                                               "cannot reach the other editors.\n\nIf it stays so, end the program "
                                               "EditorHub. The editors start it again."),
                                   QMessageBox::Ok, &window);
    // Set before the box is shown, since a change of modality does not affect a visible window. As
    // a child of `window`, the box is deleted with it at the latest.
    notice->setModal(false);
    return notice;
}

} // namespace tessarine
