/*
 * Collects a choice of layouts: the caller runs the dialog and, once it is accepted, reads the
 * chosen rows from `checkedRows`.
 */
#pragma once

#include "levelcomposer/dialogs/forms/CheckList.h"

#include <QDialog>

namespace tessarine::level {

/// Asks which layouts to delete.
class DeleteLayoutDialog : public QDialog {
    Q_OBJECT

public:
    DeleteLayoutDialog(const QStringList& layoutNames, QWidget* parent);

    [[nodiscard]] QList<int> checkedRows() const { return m_layouts->checkedRows(); }

private:
    CheckList* m_layouts = new CheckList("layoutsListWidget");
};

} // namespace tessarine::level
