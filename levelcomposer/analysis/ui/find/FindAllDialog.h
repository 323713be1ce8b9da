#pragma once

#include "levelcomposer/analysis/ui/find/FindAndReplaceItemDialog.h"
#include "levelcomposer/analysis/ui/find/FindItemDialog.h"
#include "levelcomposer/analysis/ui/find/FindItemResDialog.h"

#include <QDialog>

namespace tessarine::level {

/// The find window. It stays open beside the tree, and its pages keep what was typed between two openings.
class FindAllDialog : public QDialog {
    Q_OBJECT

public:
    enum class Tab { Item, Resource, Text, Edit };

    FindAllDialog(Project& project, QWidget* parent);

    /// Comes to the front with that tab. An id of 0 or more is what the tab is to look for.
    void showTab(Tab tab, int id = kNoId);
    void setFindName(const QString& name) { m_item->setNameText(name); }

signals:
    /// A row is current now, and the user wants to go on in the tree.
    void rowFound();

private:
    FormTexts m_texts{*this, staticMetaObject.className()};
    QTabWidget* m_tabs;
    FindItemDialog* m_item;
    FindItemResDialog* m_resource;
    FindItemResDialog* m_text;
    FindAndReplaceItemDialog* m_edit;
};

} // namespace tessarine::level
