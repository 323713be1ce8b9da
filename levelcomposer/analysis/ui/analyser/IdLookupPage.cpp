/*
 * Builds the row in which an id is typed or picked and a search is started, by button or by Enter.
 * The page does not search: it emits signals, and the id, the kind and the choice of scenes are
 * read through its accessors. The kind also decides the wording of the button for invalid entries.
 */
#include "levelcomposer/analysis/ui/analyser/IdLookupPage.h"

#include "common/ui/Controls.h"

#include <QRegularExpressionValidator>

namespace tessarine::level {
namespace {

constexpr int kIdDigits = 16;

} // namespace

IdLookupPage::IdLookupPage(UsageKind kind)
    : m_kind(kind), m_ids(named<QComboBox>("idComboBox")),
      m_showShared(m_texts.make<QCheckBox>("checkBoxShowShared", QT_TR_NOOP("Show Shared"))) {
    m_ids->setEditable(true);
    m_ids->setCompleter(nullptr);
    // Leaves it to find() to add typed ids to the list.
    m_ids->setInsertPolicy(QComboBox::NoInsert);
    m_ids->setMinimumContentsLength(kIdDigits);
    // Enter needs at least one digit to start a search, as the line edit holds returnPressed back
    // until the validator accepts the text.
    m_ids->setValidator(new QRegularExpressionValidator(QRegularExpression("[0-9]+"), this));
    m_showShared->setChecked(true);

    const char* invalidText = kind == UsageKind::Resource ? QT_TR_NOOP("Find invalid Res")
                              : kind == UsageKind::Text   ? QT_TR_NOOP("Find Invalid Texts")
                                                          : QT_TR_NOOP("Find invalid Objects");
    QWidget* controls =
        rowWidget({m_texts.make<QLabel>("idLabel", QT_TR_NOOP("Id")), m_ids, m_showShared,
                   m_texts.button("findPushButton", QT_TR_NOOP("Find"), [this] { find(); }), kStretch,
                   m_texts.button("invalidPushButton", invalidText, [this] { emit findInvalidClicked(); })});
    setLayout(column({controls, kStretch}));
    connect(m_ids->lineEdit(), &QLineEdit::returnPressed, this, &IdLookupPage::find);
}

SharedScenes IdLookupPage::sharedScenes() const {
    return m_showShared->isChecked() ? SharedScenes::EveryScreen : SharedScenes::FirstScreen;
}

void IdLookupPage::setIds(const QList<int>& ids) {
    m_ids->clear();
    for (int id : ids)
        m_ids->addItem(QString::number(id));
}

void IdLookupPage::find() {
    // An id already listed is not added twice. An empty one is not added either, but the signal
    // still goes out.
    if (const QString id = idText(); !id.isEmpty() && m_ids->findText(id) < 0)
        m_ids->addItem(id);
    emit findClicked();
}

} // namespace tessarine::level
