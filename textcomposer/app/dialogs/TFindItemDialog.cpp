/*
 * Turns the state of the form into a search request, runs it on the tree model and reveals the
 * match in the tree view. Each search starts either at the tree's current item or at the place
 * kept in m_lastMatch, so repeated clicks can walk through the matches. The dialog stays open
 * after a hit as well as after a miss.
 */
#include "textcomposer/app/dialogs/TFindItemDialog.h"

#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QRegularExpressionValidator>

namespace tessarine::texts {

namespace {

/// The first choice starts checked.
QGroupBox* choiceGroup(const QString& title, QBoxLayout::Direction direction, const QList<QRadioButton*>& choices) {
    // Radio buttons exclude each other when they share a parent. Adding them to this layout makes
    // the group box their parent, so the three groups of the dialog switch independently. The list
    // must not be empty, as its front is checked.
    auto* group = new QGroupBox(title);
    auto* layout = new QBoxLayout(direction, group);
    for (QRadioButton* choice : choices)
        layout->addWidget(choice);
    choices.front()->setChecked(true);
    return group;
}

} // namespace

TFindItemDialog::TFindItemDialog(TextsSession& session, TTreeView& tree)
    // It stands over the main window as its dialog. On top of everything, it would hide what waits for an answer.
    : QDialog(tree.window()), m_session(session), m_tree(tree),
      m_digits(new QRegularExpressionValidator(QRegularExpression("[0-9]+"), this)) {
    setWindowTitle(tr("Find text"));
    auto* find = new QPushButton(tr("Find next"));
    auto* cancel = new QPushButton(tr("Cancel"));
    find->setDefault(true);
    connect(find, &QPushButton::clicked, this, &TFindItemDialog::findNext);
    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
    // The signal comes when the button goes on and when it goes off, so this one connection covers
    // every change of search type that matters to the validator.
    connect(m_byId, &QRadioButton::toggled, this, &TFindItemDialog::updateValidator);

    auto* grid = new QGridLayout(this);
    grid->setSizeConstraint(QLayout::SetFixedSize);
    grid->addWidget(new QLabel(tr("Enter text")), 0, 0);
    grid->addWidget(m_text, 1, 0, 1, 2);
    grid->addWidget(m_matchCase, 2, 0, 1, 2);
    grid->addWidget(m_wholeText, 3, 0, 1, 2);
    grid->addWidget(
        choiceGroup(tr("Search type"), QBoxLayout::LeftToRight, {new QRadioButton(tr("By text")), m_byId, m_byName}), 4,
        0, 1, 3);
    grid->addWidget(choiceGroup(tr("Find direction"), QBoxLayout::TopToBottom, {new QRadioButton(tr("down")), m_up}), 5,
                    0);
    grid->addWidget(choiceGroup(tr("Find mode"), QBoxLayout::TopToBottom,
                                {new QRadioButton(tr("in the whole tree")), m_fromCurrent}),
                    5, 1, 1, 2);
    grid->addWidget(find, 1, 2);
    grid->addWidget(cancel, 2, 2);
}

// Also serves when the dialog is already open behind another window: activateWindow() then brings
// it forward.
void TFindItemDialog::prepareFind() {
    m_text->selectAll();
    m_text->setFocus();
    show();
    activateWindow();
}

void TFindItemDialog::updateValidator() {
    m_text->setValidator(m_byId->isChecked() ? m_digits : nullptr);
    // Setting a validator leaves the present text alone, so text that breaks the new rule is
    // removed here. On a switch to ids, "42" stays and "abc" goes. Without a validator any text is
    // acceptable, and switching back clears nothing.
    if (!m_text->hasAcceptableInput())
        m_text->clear();
}

FindRequest TFindItemDialog::request() const {
    const FindMode byWords = m_byName->isChecked() ? FindMode::Name : FindMode::Text;
    return {m_byId->isChecked() ? FindMode::Id : byWords, m_text->text(), m_matchCase->isChecked(),
            m_wholeText->isChecked(), !m_up->isChecked()};
}

void TFindItemDialog::findNext() {
    if (m_text->text().isEmpty() || !m_session.base())
        return;
    const TTreeModel& model = m_session.base()->model();
    FindRequest sought = request();
    // Direction and starting place are left out, so turning from down to up still counts as the
    // same search for m_lastMatch.
    const QVariantList subject{static_cast<int>(sought.mode), sought.text, sought.caseSensitive, sought.wholeText};
    sought.start = model.itemFromIndex(m_fromCurrent->isChecked() ? m_tree.currentIndex() : m_lastMatch.of(subject));
    const QModelIndex found = model.findNext(sought);
    // Runs before the result is tested, so a miss is passed on too, as an invalid index.
    m_lastMatch.remember(subject, found);
    if (found.isValid())
        return m_tree.reveal(found);
    // Indexed by the number of the find mode, so the order here must follow that of FindMode.
    const QStringList messages{tr("Item with text \"%1\" not found!"), tr("Item with ID \"%1\" not found!"),
                               tr("Item with Name \"%1\" not found!")};
    m_session.services().prompts.warn(tr("Warning"), messages[static_cast<int>(sought.mode)].arg(sought.text));
    activateWindow();
}

} // namespace tessarine::texts
