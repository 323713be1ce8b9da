/*
 * Looks for the next tree item that fits a name prefix, an id or the inactive state. The radio
 * buttons decide the mode, and followMode fits the prompt and the field's validator to it whenever
 * one of them changes. findNext builds the criteria from the fields, runs the search and leaves
 * selecting or warning to showResult.
 */
#include "levelcomposer/analysis/ui/find/FindItemDialog.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

#include <QValidator>

namespace tessarine::level {

FindItemDialog::FindItemDialog(Project& project)
    : SearchPage(project), m_prompt(named<QLabel>("promptLabel")), m_field(named<QLineEdit>("editFindStr")),
      m_matchCase(m_texts.make<QCheckBox>("caseCheckBox", QT_TR_NOOP("Match case"))),
      m_byName(m_texts.make<QRadioButton>("byNameRadioButton", QT_TR_NOOP("by name"))),
      m_byId(m_texts.make<QRadioButton>("byIDRadioButton", QT_TR_NOOP("by id"))) {
    auto* byState = m_texts.make<QRadioButton>("byStateRadioButton", QT_TR_NOOP("by inactive state"));
    QPushButton* find = m_texts.button("findButton", QT_TR_NOOP("Find next"), [this] { findNext(); });
    setLayout(column({m_prompt, rowWidget({m_field, m_matchCase}),
                      m_texts.group(QT_TR_NOOP("Find object"), {rowWidget({m_byName, m_byId, byState})}),
                      createScopeGroups(), kStretch, rowWidget({kStretch, find})}));
    setFocusProxy(m_field);
    // Checked before followMode is registered or connected, so mode() has a definite answer from
    // the start.
    m_byName->setChecked(true);
    m_texts.add([this] { followMode(); });

    for (const QRadioButton* button : {m_byName, m_byId, byState})
        connect(button, &QRadioButton::toggled, this, &FindItemDialog::followMode);
    connect(m_field, &QLineEdit::returnPressed, this, &FindItemDialog::findNext);
}

void FindItemDialog::setObjectId(int id) {
    // The digits go in before the mode changes: followMode then finds acceptable input and keeps
    // it, so 42 stays as "42". A negative id leaves both text and mode alone.
    if (id >= 0) {
        m_field->setText(QString::number(id));
        m_byId->setChecked(true);
    }
    // With everything selected, the first key typed replaces the old text.
    m_field->selectAll();
}

void FindItemDialog::setNameText(const QString& name) {
    // If the page was searching by id, this makes followMode remove the digit validator before the
    // name is put in.
    m_byName->setChecked(true);
    m_field->setText(name);
}

SearchMode FindItemDialog::mode() const {
    if (m_byName->isChecked())
        return SearchMode::NamePrefix;
    return m_byId->isChecked() ? SearchMode::Id : SearchMode::Unchecked;
}

// A switch runs this twice, since the button going off and the one going on both emit toggled, so
// it must bear repetition. The second delete then meets a null validator, which is harmless, and
// acceptOnlyDigits does not add a second one.
void FindItemDialog::followMode() {
    m_field->setEnabled(mode() != SearchMode::Unchecked);
    if (mode() == SearchMode::Id) {
        m_prompt->setText(tr("Enter object id"));
        acceptOnlyDigits(*m_field);
    } else {
        m_prompt->setText(mode() == SearchMode::NamePrefix ? tr("Enter object name") : QString());
        delete m_field->validator();
    }
}

void FindItemDialog::findNext() {
    ItemSearchCriteria search =
        criteria({.mode = mode(), .caseSensitive = m_matchCase->isChecked(), .text = m_field->text()});
    // The Find button works whatever the validator thinks of the text, so an empty field or
    // 2147483648, which does not fit an int, gets this far. checkId has then already told the
    // user.
    if (search.mode == SearchMode::Id && !checkId(search.text))
        return;
    const QModelIndex found = findItem(project().treeModel(), search, project().currentIndex());
    // The criteria are already built, so switching the start here affects the next search and not
    // this one.
    if (found.isValid() && project().storage().context().settings.editor.findDialogAutoSwitch)
        continueFromCurrent();
    if (search.mode == SearchMode::Unchecked)
        showResult(search, found, message(Message::NoInactiveObject));
    else
        showResult(search, found,
                   message(search.mode == SearchMode::Id ? Message::NoObjectWithId : Message::NoObjectWithName)
                       .arg(search.text));
}

} // namespace tessarine::level
