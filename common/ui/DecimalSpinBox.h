#pragma once

#include <QDoubleSpinBox>

namespace tessarine {

/// Shows and takes numbers with a point in every language, as the rest of the editors does. The decimal key of the
/// number pad types a comma in many.
class DecimalSpinBox : public QDoubleSpinBox {
public:
    DecimalSpinBox() { setLocale(QLocale::c()); }

    QValidator::State validate(QString& input, int& position) const override {
        input.replace(',', '.');
        return QDoubleSpinBox::validate(input, position);
    }
};

} // namespace tessarine
