#include "levelcomposer/properties/browser/NumberEditor.h"

#include "project/model/types/PropertyDef.h"

#include <QLineEdit>
#include <QRegularExpression>

#include <algorithm>
#include <cmath>
#include <limits>

namespace tessarine::level {

namespace {

constexpr double kFineStep = 0.1;
constexpr double kWidestFineRange = 10;

double limit(const QString& text, double unbounded) {
    bool ok = false;
    const double number = text.toDouble(&ok);
    return ok ? number : unbounded;
}

} // namespace

NumberEditor::NumberEditor(const PropertyDef& def, QWidget* parent)
    : QAbstractSpinBox(parent), m_whole(def.code == PropertyTypeCode::Int), m_mayBeEmpty(def.value.isEmpty()),
      m_decimals(def.accuracy), m_minimum(limit(def.min, std::numeric_limits<int>::min())),
      m_maximum(std::max(m_minimum, limit(def.max, std::numeric_limits<int>::max()))) {
    setFrame(false);
}

void NumberEditor::setValue(const QString& value) {
    m_stored = value;
    lineEdit()->setText(value);
    selectAll();
}

QString NumberEditor::value() const {
    if (text().isEmpty() && m_mayBeEmpty)
        return {};
    bool ok = false;
    const double number = text().toDouble(&ok);
    return ok && text() != m_stored ? format(number) : m_stored;
}

QString NumberEditor::format(double number) const {
    if (!m_whole && m_decimals > 0) {
        const double scale = std::pow(10.0, m_decimals);
        number = std::round(number * scale) / scale;
    }
    number = std::clamp(number, m_minimum, m_maximum);
    // All digits that were typed, and adding zero turns a negative zero into a plain one.
    return m_whole ? QString::number(std::llround(number))
                   : QString::number(number + 0.0, 'g', std::numeric_limits<double>::digits10);
}

void NumberEditor::stepBy(int steps) {
    const bool fine = !m_whole && m_maximum - m_minimum <= kWidestFineRange;
    setValue(format(text().toDouble() + steps * (fine ? kFineStep : 1)));
    emit stepped();
}

QAbstractSpinBox::StepEnabled NumberEditor::stepEnabled() const {
    // Several objects with values of their own show none; a step from there would give them all the same.
    const bool isMixed = !m_mayBeEmpty && m_stored.isEmpty() && text().isEmpty();
    return isMixed ? StepEnabled(StepNone) : StepUpEnabled | StepDownEnabled;
}

QValidator::State NumberEditor::validate(QString& input, int&) const {
    static const QRegularExpression whole("^-?\\d*$");
    static const QRegularExpression real("^-?\\d*\\.?\\d*(e[+-]?\\d*)?$");
    // The decimal key of the number pad types a comma in many languages.
    input.replace(',', '.');
    return (m_whole ? whole : real).match(input).hasMatch() ? QValidator::Acceptable : QValidator::Invalid;
}

} // namespace tessarine::level
