#include "levelcomposer/dialogs/forms/CheckList.h"

namespace tessarine::level {

CheckList::CheckList(const char* name, QSize wantedSize) : m_wantedSize(wantedSize) {
    setObjectName(name);
}

void CheckList::setNames(const QStringList& names) {
    clear();
    addItems(names);
    setAllChecked(false);
}

void CheckList::setAllChecked(bool checked) {
    for (int row = 0; row < count(); ++row)
        item(row)->setCheckState(checked ? Qt::Checked : Qt::Unchecked);
}

void CheckList::check(const QStringList& names) {
    for (int row = 0; row < count(); ++row) {
        if (names.contains(item(row)->text()))
            item(row)->setCheckState(Qt::Checked);
    }
}

QList<int> CheckList::checkedRows() const {
    QList<int> rows;
    for (int row = 0; row < count(); ++row) {
        if (item(row)->checkState() == Qt::Checked)
            rows << row;
    }
    return rows;
}

QStringList CheckList::checkedNames() const {
    QStringList names;
    for (const int row : checkedRows())
        names << item(row)->text();
    return names;
}

QSize CheckList::sizeHint() const {
    return m_wantedSize.isValid() ? m_wantedSize : QListWidget::sizeHint();
}

} // namespace tessarine::level
