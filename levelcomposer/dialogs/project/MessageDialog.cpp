/*
 * Shows a report in a read-only text field that scrolls, with a header line above it and Ok as its
 * button.
 */
#include "levelcomposer/dialogs/project/MessageDialog.h"

#include "common/ui/Controls.h"
#include "common/ui/TextRoom.h"

#include <QPlainTextEdit>

namespace tessarine::level {

MessageDialog::MessageDialog(const QString& header, const QString& text, QWidget* parent) : QDialog(parent) {
    auto* headerText = withName(readOnlyLine(header), "headerText");
    auto* mainText = named<QPlainTextEdit>("mainText", text);
    mainText->setReadOnly(true);
    fillDialog(*this, tr("MessageDialog"), {headerText, mainText}, QDialogButtonBox::Ok);
    // An empty part would otherwise leave a blank field in the dialog.
    headerText->setHidden(header.isEmpty());
    mainText->setHidden(text.isEmpty());
    constexpr int kLeastWidth = 520;
    setLeastWidth(*this, kLeastWidth);
}

} // namespace tessarine::level
