#pragma once

#include <QString>

class QLineEdit;

namespace tessarine {

/// Says beside the field what it takes, whenever it refuses what was typed or pasted.
void explainRefusals(QLineEdit& field, const QString& whatItTakes);

} // namespace tessarine
