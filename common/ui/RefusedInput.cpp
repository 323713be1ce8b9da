/*
 * Shows a tool tip at the field's lower left corner on each inputRejected signal; the connection
 * ends with the field.
 */
#include "common/ui/RefusedInput.h"

#include <QLineEdit>
#include <QToolTip>

namespace tessarine {

void explainRefusals(QLineEdit& field, const QString& whatItTakes) {
    QObject::connect(&field, &QLineEdit::inputRejected, &field, [&field, whatItTakes] {
        QToolTip::showText(field.mapToGlobal(field.rect().bottomLeft()), whatItTakes, &field);
    });
}

} // namespace tessarine
