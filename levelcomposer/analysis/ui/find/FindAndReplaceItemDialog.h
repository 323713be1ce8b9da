#pragma once

#include "levelcomposer/analysis/ui/find/SearchPage.h"

#include <QComboBox>

namespace tessarine::level {

/// Finds the objects of a type by the value of "txt" or "trace", and switches their tracing on or off.
class FindAndReplaceItemDialog : public SearchPage {
    Q_OBJECT

public:
    explicit FindAndReplaceItemDialog(Project& project);

    /// Offers the types of the catalogue in use, and goes back to the first entry of each list.
    void fillLists();

private:
    [[nodiscard]] bool isTrace() const;
    [[nodiscard]] ItemSearchCriteria attributeCriteria(SearchMode mode) const;
    void followProperty();
    void findNext();
    void replace(bool all);
    void select(const QModelIndex& row);

    FormTexts m_texts{*this, staticMetaObject.className()};
    QComboBox* m_type;
    QComboBox* m_property;
    QComboBox* m_value;
    QLineEdit* m_text;
    QPushButton* m_replaceNext;
    QPushButton* m_replaceAll;
};

} // namespace tessarine::level
