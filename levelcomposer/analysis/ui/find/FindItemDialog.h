#pragma once

#include "levelcomposer/analysis/ui/find/SearchPage.h"

#include <QCheckBox>
#include <QLabel>

namespace tessarine::level {

/// Finds an item of the tree by its name, by its id or by its being switched off.
class FindItemDialog : public SearchPage {
    Q_OBJECT

public:
    explicit FindItemDialog(Project& project);

    /// Gets ready for typing; an id of 0 or more is filled in.
    void setObjectId(int id);
    void setNameText(const QString& name);

private:
    [[nodiscard]] SearchMode mode() const;
    void followMode();
    void findNext();

    FormTexts m_texts{*this, staticMetaObject.className()};
    QLabel* m_prompt;
    QLineEdit* m_field;
    QCheckBox* m_matchCase;
    QRadioButton* m_byName;
    QRadioButton* m_byId;
};

} // namespace tessarine::level
