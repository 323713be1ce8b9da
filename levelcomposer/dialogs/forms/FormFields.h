#pragma once

#include "common/ui/PathField.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QSpinBox>

#include <functional>
#include <vector>

namespace tessarine::level {

/// Makes controls that each show one value, and writes back those that the user has changed. A stored value that a
/// control cannot show is therefore not lost by OK alone.
class FormFields {
public:
    QCheckBox* check(const char* name, const QString& text, bool& value);
    QSpinBox* number(const char* name, int minimum, int maximum, int& value);
    QLineEdit* line(const char* name, QString& value);
    /// A path chosen with a file dialog; without a filter, a folder.
    PathField* path(const char* name, const QString& caption, QString& value, const QString& filter = {});
    /// The value is the row of the chosen item.
    QComboBox* choice(const char* name, const QStringList& items, int& value);
    /// The value is the chosen item.
    QComboBox* choice(const char* name, const QStringList& items, QString& value);

    /// Ties a value to any control: `read` gives what the control shows.
    template <typename Value, typename Read>
    void bind(Value& value, Read read) {
        m_writers.push_back([&value, read, shown = read()] {
            if (read() != shown)
                value = read();
        });
    }

    void store() const;

private:
    std::vector<std::function<void()>> m_writers;
};

} // namespace tessarine::level
