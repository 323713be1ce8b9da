#pragma once

#include <QListWidget>

namespace tessarine::level {

/// A list of names, each with a check box.
class CheckList : public QListWidget {
public:
    /// Without `wantedSize` it asks for as much room as any list does.
    explicit CheckList(const char* name, QSize wantedSize = {});

    /// Replaces the items by unchecked ones.
    void setNames(const QStringList& names);
    void setAllChecked(bool checked);
    /// Leaves the other items as they are.
    void check(const QStringList& names);

    [[nodiscard]] QList<int> checkedRows() const;
    [[nodiscard]] QStringList checkedNames() const;

    [[nodiscard]] QSize sizeHint() const override;

private:
    QSize m_wantedSize;
};

} // namespace tessarine::level
