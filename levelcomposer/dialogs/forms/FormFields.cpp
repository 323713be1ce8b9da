#include "levelcomposer/dialogs/forms/FormFields.h"

#include "common/ui/Controls.h"

namespace tessarine::level {

QCheckBox* FormFields::check(const char* name, const QString& text, bool& value) {
    auto* box = named<QCheckBox>(name, text);
    box->setChecked(value);
    bind(value, [box] { return box->isChecked(); });
    return box;
}

QSpinBox* FormFields::number(const char* name, int minimum, int maximum, int& value) {
    auto* box = named<QSpinBox>(name);
    box->setRange(minimum, maximum);
    box->setValue(value);
    bind(value, [box] { return box->value(); });
    return box;
}

QLineEdit* FormFields::line(const char* name, QString& value) {
    auto* edit = named<QLineEdit>(name, value);
    bind(value, [edit] { return edit->text(); });
    return edit;
}

PathField* FormFields::path(const char* name, const QString& caption, QString& value, const QString& filter) {
    auto* field = named<PathField>(name, caption, filter);
    field->setPath(value);
    bind(value, [field] { return field->path(); });
    return field;
}

QComboBox* FormFields::choice(const char* name, const QStringList& items, int& value) {
    auto* box = named<QComboBox>(name);
    box->addItems(items);
    box->setCurrentIndex(value);
    bind(value, [box] { return box->currentIndex(); });
    return box;
}

QComboBox* FormFields::choice(const char* name, const QStringList& items, QString& value) {
    auto* box = named<QComboBox>(name);
    box->addItems(items);
    box->setCurrentIndex(items.indexOf(value));
    box->setEnabled(!items.isEmpty());
    bind(value, [box] { return box->currentText(); });
    return box;
}

void FormFields::store() const {
    for (const auto& write : m_writers)
        write();
}

} // namespace tessarine::level
