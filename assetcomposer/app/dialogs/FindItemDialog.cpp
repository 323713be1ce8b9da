/*
 * Collects a text and the ways to match it, and steps through the project's items one press of the
 * button at a time. Each press turns the widgets into search parameters with a start item,
 * goToMatch searches and moves the tree, and the place reached is remembered under the subject of
 * the search for the next press. goToMatch uses no widget of the dialog, so it also serves callers
 * that bring their own parameters.
 */
#include "assetcomposer/app/dialogs/FindItemDialog.h"

#include "assetcomposer/base/UserTexts.h"
#include "common/environment/Translation.h"
#include "common/ui/Controls.h"

#include <QLineEdit>

namespace tessarine::assets {

namespace {

// Gives the untranslated text, since the caller looks up the translation first and only then puts
// the sought text in place of %1.
QString notFoundText(TFindParams::Mode mode) {
    switch (mode) {
    case TFindParams::Mode::FileName:
        return "Элемент с именем файла \"%1\" не найден!";
    case TFindParams::Mode::Id:
        return "Элемент с идентификатором \"%1\" не найден!";
    case TFindParams::Mode::Name:
        break;
    }
    return "Элемент с именем \"%1\" не найден!";
}

} // namespace

FindItemDialog::FindItemDialog(ProjectSession& session, QProjectTreeView& tree, QWidget* parent)
    : QDialog(parent, Qt::MSWindowsFixedSizeDialogHint), m_session(session), m_tree(tree),
      m_text(named<QLineEdit>("editFindStr")), m_matchCase(named<QCheckBox>("caseCheckBox", tr("Match case"))),
      m_byId(named<QRadioButton>("rbID", tr("id"))), m_down(checked<QRadioButton>("rbDown", tr("down"))),
      m_fromCurrent(named<QRadioButton>("rbCurItem", tr("from the current item"))) {
    setWindowTitle(tr("Find item"));
    const auto matchButton = [this](TFindParams::Match match, const QString& text) {
        auto* button = named<QRadioButton>(QString("findTextType%1").arg(static_cast<int>(match)), text);
        // The id is the enum value itself, which lets findButtonClicked cast checkedId() straight
        // back to a Match.
        m_match.addButton(button, static_cast<int>(match));
        button->setChecked(match == TFindParams::Match::StartsWith);
        return button;
    };
    using enum TFindParams::Match;
    QLayout* matches =
        row({column({matchButton(StartsWith, tr("В начале имени")), matchButton(Contains, tr("Имя содержит текст"))}),
             column({matchButton(EndsWith, tr("В конце имени")), matchButton(Equals, tr("Текст целиком"))})});
    QLayout* by = row({checked<QRadioButton>("rbName", tr("name")), m_byId});
    QLayout* direction = column({m_down, named<QRadioButton>("rbUp", tr("up"))});
    QLayout* scope = column({checked<QRadioButton>("rbGlobal", tr("in the whole tree")), m_fromCurrent});
    auto* find = named<QPushButton>("findButton", tr("Find next"));
    find->setDefault(true);
    setLayout(
        column({row({new QLabel(tr("Найти:")), m_text, find}), m_matchCase,
                group("groupBox_2", tr("Искать текст..."), matches), kStretch, group("groupBox", tr("Find by"), by),
                row({group("findDirectionGroupBox", tr("Find direction"), direction),
                     group("findModeGroupBox", tr("Find mode"), scope)})}));

    connect(find, &QPushButton::clicked, this, &FindItemDialog::findButtonClicked);
    connect(m_byId, &QRadioButton::toggled, this, &FindItemDialog::updateValidator);
}

void FindItemDialog::prepare() {
    m_text->selectAll();
    m_text->setFocus();
    show();
    activateWindow();
}

bool FindItemDialog::goToMatch(const TFindParams& params) {
    if (!m_session.project())
        return false;
    const TTreeItem* found = findItem(*m_session.project(), params, m_tree.currentTreeItem());
    if (!found)
        m_session.context().prompts.warn(kWarningTitle, localised(notFoundText(params.mode)).arg(params.text));
    // Also called with null after a failed search.
    m_tree.goToItem(found);
    return found != nullptr;
}

void FindItemDialog::findButtonClicked() {
    const QString text = m_text->text().trimmed();
    if (text.isEmpty())
        return;
    using Mode = TFindParams::Mode;
    // A dot decides: "hero.png" is sought as a file name, "hero" as a name. The id button
    // overrides both.
    const Mode byText = text.contains('.') ? Mode::FileName : Mode::Name;
    const Mode mode = m_byId->isChecked() ? Mode::Id : byText;
    // Direction and scope are left out, so changing from down to up goes on from the same match,
    // while another text, mode, match or case setting makes a new subject.
    const QVariantList subject{static_cast<int>(mode), text, m_match.checkedId(), m_matchCase->isChecked()};
    TTreeItem* start =
        m_fromCurrent->isChecked() ? m_tree.currentTreeItem() : TProjectModel::itemFromIndex(m_lastMatch.of(subject));
    const bool found = goToMatch({mode, static_cast<TFindParams::Match>(m_match.checkedId()), m_down->isChecked(),
                                  m_matchCase->isChecked(), text, start});
    // Reads the tree's current index, so it has to come after goToMatch has moved there. A failed
    // search leaves an invalid index.
    m_lastMatch.remember(subject, found ? m_tree.currentIndex() : QModelIndex());
}

void FindItemDialog::updateValidator() {
    m_text->setValidator(m_byId->isChecked() ? &m_digits : nullptr);
    // A new validator does not touch text that is already there. On changing to ids "120" stays
    // and "hero" is cleared; without a validator any text is acceptable and stays.
    if (!m_text->hasAcceptableInput())
        m_text->clear();
}

} // namespace tessarine::assets
