/*
 * Searches the tree for objects of one type by an attribute value, and writes a new value into the
 * attribute that can be switched on or off. The two lists and the text field are turned into
 * search criteria by attributeCriteria, which findNext and replace both use, differing in the mode
 * they ask for. Both hand their result to rememberMatch, so a later search of the whole tree can
 * go on from it. The type and value lists are empty until fillLists has run, so it has to be
 * called before the page is used.
 */
#include "levelcomposer/analysis/ui/find/FindAndReplaceItemDialog.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

namespace tessarine::level {
namespace {

// This is at once the entry shown in the property list and the property id that goes into the
// search, so it must not be translated.
const QString kTraceProperty = QStringLiteral("trace");

} // namespace

FindAndReplaceItemDialog::FindAndReplaceItemDialog(Project& project)
    : SearchPage(project), m_type(named<QComboBox>("cbType")), m_property(named<QComboBox>("cbPropertie")),
      m_value(named<QComboBox>("cbVlaue")), m_text(named<QLineEdit>("findText")),
      m_replaceNext(m_texts.button("findButton", QT_TR_NOOP("Replace next"), [this] { replace(false); })),
      m_replaceAll(m_texts.button("replaceAllButton", QT_TR_NOOP("Replace All"), [this] { replace(true); })) {
    m_property->addItems({kTraceProperty, "txt"});
    QPushButton* find = m_texts.button("findnNextButton", QT_TR_NOOP("Find"), [this] { findNext(); });
    auto* fields = new QFormLayout;
    fields->addRow(m_texts.make<QLabel>("typeLabel", QT_TR_NOOP("Type")), m_type);
    fields->addRow(m_texts.make<QLabel>("propertyLabel", QT_TR_NOOP("Property")), rowWidget({m_property, m_value}));
    fields->addRow(m_texts.make<QLabel>("textLabel", QT_TR_NOOP("Text")), m_text);
    setLayout(
        column({fields, createScopeGroups(), kStretch, rowWidget({kStretch, find, m_replaceNext, m_replaceAll})}));
    setFocusProxy(m_type);
    // The list was filled before the signal is connected, so the first state of the fields has to
    // be set by hand.
    followProperty();
    connect(m_property, &QComboBox::currentTextChanged, this, &FindAndReplaceItemDialog::followProperty);
    connect(m_text, &QLineEdit::returnPressed, this, &FindAndReplaceItemDialog::findNext);
}

void FindAndReplaceItemDialog::fillLists() {
    QStringList names;
    for (const ObjectTypeEntry& type : project().document().context().sets().objectTypes())
        names << type.name;
    // Only the catalogue's names are sorted. The entry for all types is put in front afterwards,
    // so it stays first whatever the names are.
    names.sort();
    m_type->clear();
    m_type->addItems(QStringList{kAllTypes} + names);
    m_property->setCurrentIndex(0);
    // The label is for the user and the data is what is searched for or written: with the second
    // entry chosen, currentData gives "1". Clearing first keeps a repeated call from doubling the
    // entries, and the first one added becomes current.
    m_value->clear();
    m_value->addItem(tr("откл"), "0");
    m_value->addItem(tr("вкл"), "1");
}

bool FindAndReplaceItemDialog::isTrace() const {
    return m_property->currentText() == kTraceProperty;
}

// With "trace" the value comes from the list and can be replaced. With "txt" it comes from the
// text field and can only be searched for, so both replace buttons are off.
void FindAndReplaceItemDialog::followProperty() {
    m_text->setEnabled(!isTrace());
    m_value->setEnabled(isTrace());
    m_replaceNext->setEnabled(isTrace());
    m_replaceAll->setEnabled(isTrace());
}

// The type list shows names, but the search takes the key that getPairKey gives for a name. The
// entry for all types is no catalogue name and is passed on as it is.
ItemSearchCriteria FindAndReplaceItemDialog::attributeCriteria(SearchMode mode) const {
    const QString type = m_type->currentText();
    return criteria({.mode = mode,
                     .caseSensitive = true,
                     .text = type == kAllTypes ? type : project().document().context().sets().getPairKey(type),
                     .propertyId = m_property->currentText(),
                     .value = isTrace() ? m_value->currentData().toString() : m_text->text()});
}

void FindAndReplaceItemDialog::findNext() {
    ItemSearchCriteria search = attributeCriteria(SearchMode::ValueContains);
    const QModelIndex found = findItem(project().treeModel(), search, project().currentIndex());
    // The row is stored before it is known to be valid, so a search that finds nothing is recorded
    // too.
    rememberMatch(search, found);
    if (found.isValid())
        select(found);
    else
        warn(Message::Warning, message(Message::NoObjectWithAttribute).arg(search.propertyId, search.value));
}

// Replaces in the next match or, with all set, throughout the tree. Several checks may end it
// early, and they all come before anything is changed.
void FindAndReplaceItemDialog::replace(bool all) {
    if (project().isMultiUser() && !project().isInEditMode()) {
        warn(Message::Warning, tr("In multi-user mode only the item that is in edit mode can be changed."));
        return;
    }
    const Prompt question{.text = tr("Selected attribute of all objects\nof the selected type will be replaced."),
                          .answers = Answer::Ok | Answer::Cancel,
                          .preferred = Answer::Cancel,
                          .informativeText = tr("Do you want to continue?")};
    // The question is put only for a replacement of all. Whether commands are accepted is asked
    // after the answer, so it reflects the state once the prompt has closed.
    if ((all && project().prompts().ask(question) != Answer::Ok) || !project().acceptsCommands())
        return;

    // Has to come before the search, so that listeners can hand in their unfinished edits first.
    emit project().pendingEditsNeeded();
    ItemSearchCriteria search = attributeCriteria(SearchMode::SetValue);
    QStringList locked;
    // The lambda holds search and locked by reference, so both must stay in place until findItem
    // has returned. It also sees what is set in search further down.
    search.accepts = [&](const SceneObject& object) {
        const PropertyOwner* lock = userLockOf(object);
        const int index = object.propertyIndex(search.propertyId);
        // A lock holder is named once, and only if the object has the property with a different
        // value. An object that already has the wanted value would not have changed anyway. The
        // index is tested first because it is used to reach into the properties.
        if (lock && index >= 0 && object.properties()[index].value != search.value && !locked.contains(lock->getName()))
            locked << lock->getName();
        return project().mayChange(object);
    };
    search.replaceAll = all;
    // Drops the start that criteria has filled in; together with the empty index passed below, no
    // earlier match or current row limits the run.
    if (all)
        search.start = {};
    // Needs a name: a temporary would end on this line, before findItem makes its changes.
    const LogHistoryManager::OneStep step(project().history());
    const QModelIndex replaced =
        findItem(project().treeModel(), search, all ? QModelIndex() : project().currentIndex());
    rememberMatch(search, replaced);
    select(replaced);
    if (!locked.isEmpty())
        warn(Message::Warning, tr("Nothing was replaced in what is locked:") + '\n' + locked.join('\n'));
}

// An invalid row leaves the selection as it was. Unlike showResult, this does not emit rowFound,
// so the user stays on this page.
void FindAndReplaceItemDialog::select(const QModelIndex& row) {
    if (row.isValid())
        project().select(row);
}

} // namespace tessarine::level
