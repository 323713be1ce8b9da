#include "levelcomposer/dialogs/project/MessageDialog.h"

#include "levelcomposer/dialogs/forms/FormParts.h"

#include <QPlainTextEdit>

namespace tessarine::level {

MessageDialog::MessageDialog(const QString& header, const QString& text, QWidget* parent) : QDialog(parent) {
    auto* headerText = named(readOnlyLine(header), "headerText");
    auto* mainText = named(new QPlainTextEdit(text), "mainText");
    mainText->setReadOnly(true);
    fillDialog(*this, tr("MessageDialog"), {headerText, mainText}, QDialogButtonBox::Ok);
    headerText->setHidden(header.isEmpty());
    mainText->setHidden(text.isEmpty());
    constexpr int kLeastWidth = 520;
    setMinimumWidth(kLeastWidth);
}

} // namespace tessarine::level
