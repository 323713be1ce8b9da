/*
 * Gives the find pages their direction and start settings, and handles what a search returns. A
 * page calls createScopeGroups while it builds its layout, then criteria before a search, and
 * showResult or rememberMatch after it. The last match is kept under a key made from the search,
 * which is how criteria finds where to go on.
 */
#include "levelcomposer/analysis/ui/find/SearchPage.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

#include <QRegularExpressionValidator>

#include <algorithm>

namespace tessarine::level {

SearchPage::SearchPage(Project& project) : m_project(project) {}

// Until this has run, m_down and m_fromCurrent are null, and criteria and continueFromCurrent
// would fail.
QWidget* SearchPage::createScopeGroups() {
    m_down = m_scopeTexts.make<QRadioButton>("rbDown", QT_TR_NOOP("down"));
    auto* up = m_scopeTexts.make<QRadioButton>("rbUp", QT_TR_NOOP("up"));
    auto* wholeTree = m_scopeTexts.make<QRadioButton>("rbGlobal", QT_TR_NOOP("in the whole tree"));
    m_fromCurrent = m_scopeTexts.make<QRadioButton>("rbCurItem", QT_TR_NOOP("from the current object"));
    m_down->setChecked(true);
    wholeTree->setChecked(true);
    return rowWidget({m_scopeTexts.group(QT_TR_NOOP("Find direction"), {m_down, up}),
                      m_scopeTexts.group(QT_TR_NOOP("Find mode"), {wholeTree, m_fromCurrent})});
}

// The start is left out because it is what the key serves to look up. Direction is part of it, so
// turning round makes a different subject.
QVariantList SearchPage::subjectOf(const ItemSearchCriteria& search) {
    // Replacing goes on where finding has stopped.
    return {static_cast<int>(std::min(search.mode, SearchMode::SetValue)),
            search.forward,
            search.text,
            search.caseSensitive,
            search.propertyId,
            search.value};
}

ItemSearchCriteria SearchPage::criteria(ItemSearchCriteria wanted) const {
    // Must be set before the next line, since subjectOf reads the direction. Otherwise the match
    // would be looked up under another key than the one it was stored under.
    wanted.forward = m_down->isChecked();
    wanted.start = m_fromCurrent->isChecked() ? m_project.currentIndex() : m_lastMatch.of(subjectOf(wanted));
    return wanted;
}

void SearchPage::warn(Message title, const QString& text) {
    m_project.prompts().warn(message(title), text);
    activateWindow();
}

bool SearchPage::checkId(const QString& text) {
    bool isNumber = false;
    // toInt gives 0 for text that is no number, so the sign alone is not enough: "abc" passes the
    // first test and fails the second. "-5" is a number and gets the message about negative ids.
    const bool isId = text.toInt(&isNumber) >= 0 && isNumber;
    if (!isId)
        warn(Message::Error, message(isNumber ? Message::ObjectIdNegative : Message::ObjectIdInvalid).arg(text));
    return isId;
}

void SearchPage::rememberMatch(const ItemSearchCriteria& search, const QModelIndex& row) {
    m_lastMatch.remember(subjectOf(search), row);
}

void SearchPage::showResult(const ItemSearchCriteria& search, const QModelIndex& row, const QString& notFound) {
    // Done for a failed search too, before the early return.
    rememberMatch(search, row);
    if (!row.isValid()) {
        warn(Message::Warning, notFound);
        return;
    }
    m_project.select(row);
    emit rowFound();
}

void SearchPage::acceptOnlyDigits(QLineEdit& field) {
    // The field owns the validator, and an existing one is kept, so repeated calls do not pile
    // them up.
    if (!field.validator())
        field.setValidator(new QRegularExpressionValidator(QRegularExpression("[0-9]+"), &field));
    // A new validator does not remove text that is already there: "abc" is cleared here, while
    // "42" stays.
    if (!field.hasAcceptableInput())
        field.clear();
}

} // namespace tessarine::level
