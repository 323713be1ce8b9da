/*
 * Finds the next object that uses a given resource or text, the kind being fixed when the page is
 * made. findNext checks the typed id, picks the scan that belongs to the kind and passes the row
 * to showResult, which selects it or warns.
 */
#include "levelcomposer/analysis/ui/find/FindItemResDialog.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

#include <QLabel>

namespace tessarine::level {

FindItemResDialog::FindItemResDialog(Project& project, UsageKind target)
    : SearchPage(project), m_target(target), m_field(named<QLineEdit>("editFindStr")) {
    // The kind decides the prompt, the validator and, in findNext, the scan.
    const bool isText = target == UsageKind::Text;
    auto* prompt =
        m_texts.make<QLabel>("promptLabel", isText ? QT_TR_NOOP("Enter text resource id") : QT_TR_NOOP("Enter res id"));
    QPushButton* find = m_texts.button("findButton", QT_TR_NOOP("Find next"), [this] { findNext(); });
    setLayout(column({prompt, m_field, createScopeGroups(), kStretch, rowWidget({kStretch, find})}));
    setFocusProxy(m_field);
    // For a text id nothing is held back while typing; it is checked when the search starts.
    if (!isText)
        acceptOnlyDigits(*m_field);
    connect(m_field, &QLineEdit::returnPressed, this, &FindItemResDialog::findNext);
}

void FindItemResDialog::setId(int id) {
    // A negative id keeps what was typed before.
    if (id >= 0)
        m_field->setText(QString::number(id));
    m_field->selectAll();
}

void FindItemResDialog::findNext() {
    const ItemSearchCriteria search = criteria({.text = m_field->text().trimmed()});
    // An empty field ends the search silently. It is tested first because checkId would show an
    // error for it.
    if (search.text.isEmpty() || !checkId(search.text))
        return;
    const TreeRows& rows = project().treeModel();
    const QModelIndex from = project().currentIndex();
    // The current row is passed besides the start in the criteria. Only the resource scan also
    // needs the font id map.
    showResult(search,
               m_target == UsageKind::Text
                   ? findTextResource(rows, search, from)
                   : findResource(rows, search, project().storage().resources().base.getFontIdMap(), from),
               message(Message::NoTextWithId).arg(search.text));
}

} // namespace tessarine::level
