#include "levelcomposer/dialogs/forms/FormFields.h"

#include "levelcomposer/dialogs/forms/FormParts.h"

namespace tessarine::level {

QCheckBox* FormFields::check(const char* name, const QString& text, bool& value) {
    auto* box = named(new QCheckBox(text), name);
    box->setChecked(value);
    bind(value, [box] { return box->isChecked(); });
    return box;
}

QSpinBox* FormFields::number(const char* name, int minimum, int maximum, int& value) {
    auto* box = named(new QSpinBox, name);
    box->setRange(minimum, maximum);
    box->setValue(value);
    bind(value, [box] { return box->value(); });
    return box;
}

QLineEdit* FormFields::line(const char* name, QString& value) {
    auto* edit = named(new QLineEdit(value), name);
    bind(value, [edit] { return edit->text(); });
    return edit;
}

PathField* FormFields::path(const char* name, const QString& caption, QString& value, const QString& filter) {
    auto* field = named(new PathField(caption, filter), name);
    field->setPath(value);
    bind(value, [field] { return field->path(); });
    return field;
}

QComboBox* FormFields::choice(const char* name, const QStringList& items, int& value) {
    auto* box = named(new QComboBox, name);
    box->addItems(items);
    box->setCurrentIndex(value);
    bind(value, [box] { return box->currentIndex(); });
    return box;
}

QComboBox* FormFields::choice(const char* name, const QStringList& items, QString& value) {
    auto* box = named(new QComboBox, name);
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
