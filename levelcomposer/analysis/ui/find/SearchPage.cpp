#include "levelcomposer/analysis/ui/find/SearchPage.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

#include <QRegularExpressionValidator>

namespace tessarine::level {

SearchPage::SearchPage(Project& project) : m_project(project) {}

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

ItemSearchCriteria SearchPage::criteria(SearchMode mode, const QString& text) const {
    return {.mode = mode,
            .forward = m_down->isChecked(),
            .text = text,
            .start = m_fromCurrent->isChecked() ? m_project.currentIndex() : QModelIndex()};
}

void SearchPage::warn(Message title, const QString& text) {
    m_project.prompts().warn(message(title), text);
    activateWindow();
}

bool SearchPage::checkId(const QString& text) {
    bool isNumber = false;
    const bool isId = text.toInt(&isNumber) >= 0 && isNumber;
    if (!isId)
        warn(Message::Error, message(isNumber ? Message::ObjectIdNegative : Message::ObjectIdInvalid).arg(text));
    return isId;
}

void SearchPage::showResult(const QModelIndex& row, const QString& notFound) {
    if (!row.isValid()) {
        warn(Message::Warning, notFound);
        return;
    }
    m_project.select(row);
    emit rowFound();
}

void SearchPage::acceptOnlyDigits(QLineEdit& field) {
    if (!field.validator())
        field.setValidator(new QRegularExpressionValidator(QRegularExpression("[0-9]+"), &field));
    if (!field.hasAcceptableInput())
        field.clear();
}

} // namespace tessarine::level
