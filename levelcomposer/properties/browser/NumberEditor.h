#pragma once

#include <QAbstractSpinBox>

#include <optional>

namespace tessarine::level {

struct PropertyDef;

/// A spin box over the text of a number property. Unlike Qt's own it keeps a stored value as it is until the user
/// changes it, and it can be left empty where an empty value means "not set".
class NumberEditor : public QAbstractSpinBox {
    Q_OBJECT

public:
    NumberEditor(const PropertyDef& def, QWidget* parent);

    void setValue(const QString& value);
    /// For the value that has been taken from the text.
    void remember(const QString& value) { m_stored = value; }
    /// The text to store, within the limits; the value last set when what was typed is no number.
    [[nodiscard]] QString value() const;

    void stepBy(int steps) override;
    QValidator::State validate(QString& input, int& position) const override;

signals:
    /// An arrow or the wheel changed the value, which should show at once.
    void stepped();

protected:
    [[nodiscard]] StepEnabled stepEnabled() const override;

private:
    [[nodiscard]] QString format(double number) const;

    QString m_stored;
    bool m_whole;
    bool m_mayBeEmpty;
    int m_decimals;
    double m_minimum;
    double m_maximum;
};

} // namespace tessarine::level
