#pragma once

#include "levelcomposer/dialogs/project/LayoutPages.h"
#include "levelcomposer/dialogs/project/Wizard.h"

namespace tessarine::level {

/// Asks which layouts to add to the open project.
class NewLayoutWizard : public Wizard {
    Q_OBJECT

public:
    NewLayoutWizard(const LayoutSets& sets, QWidget* parent);

    [[nodiscard]] std::vector<LayoutChoice> choices() const { return m_layouts.choices(); }

private:
    LayoutPages m_layouts;
};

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
