#pragma once

#include "common/ui/LastMatch.h"
#include "levelcomposer/analysis/ui/FormTexts.h"
#include "levelcomposer/tree/core/Project.h"
#include "levelcomposer/tree/core/TreeSearch.h"
#include "project/model/Messages.h"

#include <QLineEdit>
#include <QRadioButton>

namespace tessarine::level {

/// What the tabs of the find window share: the direction of a search, where it starts, and what becomes of its result.
class SearchPage : public QWidget {
    Q_OBJECT

public:
    explicit SearchPage(Project& project);

signals:
    /// The row is current now, and the user wants to go on in the tree.
    void rowFound();

protected:
    [[nodiscard]] Project& project() const { return m_project; }
    /// The direction and the mode side by side, for the page to place.
    [[nodiscard]] QWidget* createScopeGroups();
    /// With the direction and the start that the user has chosen. A search of the whole tree goes on after its last
    /// match.
    [[nodiscard]] ItemSearchCriteria criteria(ItemSearchCriteria wanted) const;
    void rememberMatch(const ItemSearchCriteria& search, const QModelIndex& row);
    /// The next search goes on from the current row.
    void continueFromCurrent() { m_fromCurrent->setChecked(true); }

    /// Afterwards the keyboard is with this page again, and not with the tree.
    void warn(Message title, const QString& text);
    /// Tells the user what is wrong with it.
    [[nodiscard]] bool checkId(const QString& text);
    /// Selects the row; without one, shows the warning.
    void showResult(const ItemSearchCriteria& search, const QModelIndex& row, const QString& notFound);
    /// Lets only digits be typed, and drops a text that is anything else.
    static void acceptOnlyDigits(QLineEdit& field);

private:
    [[nodiscard]] static QVariantList subjectOf(const ItemSearchCriteria& search);

    Project& m_project;
    LastMatch m_lastMatch;
    FormTexts m_scopeTexts{*this, staticMetaObject.className()};
    QRadioButton* m_down = nullptr;
    QRadioButton* m_fromCurrent = nullptr;
};

} // namespace tessarine::level
