#pragma once

#include <QDialog>

class QDialogButtonBox;
class QTableWidget;

namespace tessarine::level {

/// Edits the cases of a "switch" command, "value:state,value:state", as a table.
class SwitchCaseDialog : public QDialog {
    Q_OBJECT

public:
    explicit SwitchCaseDialog(QWidget* parent = nullptr);

    void load(const QString& cases, const QStringList& stateNames);
    /// Rows without a state are left out.
    [[nodiscard]] QString cases() const;

private:
    void addCase(const QString& value, const QString& state);

    QTableWidget* m_table;
    QStringList m_stateNames;
};

} // namespace tessarine::level
