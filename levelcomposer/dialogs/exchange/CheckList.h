#pragma once

#include <QListWidget>

namespace tessarine::level {

/// A list of names, each with a check box.
class CheckList : public QListWidget {
public:
    explicit CheckList(const char* name) { setObjectName(name); }

    /// Replaces the items by unchecked ones.
    void setNames(const QStringList& names) {
        clear();
        addItems(names);
        setAllChecked(false);
    }

    void setAllChecked(bool checked) {
        for (int row = 0; row < count(); ++row)
            item(row)->setCheckState(checked ? Qt::Checked : Qt::Unchecked);
    }

    /// Leaves the other items as they are.
    void check(const QStringList& names) {
        for (int row = 0; row < count(); ++row) {
            if (names.contains(item(row)->text()))
                item(row)->setCheckState(Qt::Checked);
        }
    }

    [[nodiscard]] QStringList checkedNames() const {
        QStringList names;
        for (int row = 0; row < count(); ++row) {
            if (item(row)->checkState() == Qt::Checked)
                names << item(row)->text();
        }
        return names;
    }

    [[nodiscard]] QSize sizeHint() const override { return {kWidth, kHeight}; }

private:
    static constexpr int kWidth = 220;
    static constexpr int kHeight = 80;
};

} // namespace tessarine::level
