/*
 * Carries out the tree's commands on records and folders. Each change goes to the base or its
 * model, then the session is marked as unsaved, and a new record or the neighbour of a deleted one
 * is revealed in the tree. Deletion takes the longest path: it asks the link which ids are in use,
 * lets the user confirm a list of names, and only then removes rows.
 */
#include "textcomposer/app/RecordCommands.h"

#include "common/environment/Questions.h"
#include "textcomposer/app/Settings.h"

namespace tessarine::texts {

QString RecordCommands::askName(const TAskNameDialog::Check& check) {
    return TAskNameDialog(m_session.services().prompts, m_tree.window(), check).askName();
}

void RecordCommands::addTextRecord() {
    addRecord(ItemKind::TextRecord, tr("Add text record"), tr("Please choose directory where to add text record."));
}

void RecordCommands::addUrlRecord() {
    addRecord(ItemKind::UrlRecord, tr("Add url record"), tr("Please choose directory where to add url record."));
}

void RecordCommands::addRecord(ItemKind kind, const QString& title, const QString& plea) {
    TTextsFile* base = m_session.base();
    if (!base)
        return;
    // A record needs a folder that the user has chosen, so without one the plea is shown.
    // createDirectory is less strict and falls back to the top folder.
    if (!m_session.currentFolder())
        return m_session.services().prompts.inform(title, plea);
    const QString name = askName();
    if (name.isEmpty())
        return;
    TTextDirectory& folder = m_session.currentOrTopFolder();
    // The two add calls return different types, so the cast gives both branches the common type
    // TRecord.
    const TRecord& record = kind == ItemKind::UrlRecord ? static_cast<TRecord&>(base->addUrlRecord(name, folder))
                                                        : base->addTextRecord(name, folder);
    m_tree.reveal(base->model().indexForItem(&record));
    m_session.setUnsaved();
}

void RecordCommands::createDirectory() {
    // An empty string means that the name is accepted; any other string is the complaint to show.
    const auto check = [](const QString& name) { return isFolderName(name) ? QString() : tr(kFolderNameRule); };
    const QString name = m_session.base() ? askName(check) : QString();
    if (name.isEmpty())
        return;
    m_session.base()->addDirectory(name, m_session.currentOrTopFolder());
    m_session.setUnsaved();
}

bool RecordCommands::confirmDeletion(const QModelIndexList& doomed, const UsedIds& used) {
    QStringList names;
    QStringList inUse;
    // A folder and a record inside it can both be selected. This set keeps the record from being
    // named twice, which would also turn a question about one item into one about several.
    QSet<const TTreeItem*> listed;
    const auto add = [&](const TTreeItem* item) {
        const auto* record = dynamic_cast<const TRecord*>(item);
        if (listed.contains(item))
            return;
        listed << item;
        if (record && used.ids.contains(record->id))
            inUse << tr("%1 (the game uses it)").arg(item->name());
        else
            names << item->name();
    };
    for (const QModelIndex& index : doomed) {
        const TTreeItem* item = m_session.base()->model().itemFromIndex(index);
        // What the base protects is left out of the question. The root folder is tested first,
        // before the parent of the item is asked.
        if (item == &m_session.base()->rootFolder() || !item->parentItem()->canRemoveChild(index.row()))
            continue;
        add(item);
        const auto* folder = dynamic_cast<const TTextDirectory*>(item);
        for (const TRecord* record : folder ? folder->records() : std::vector<TRecord*>())
            add(record);
    }
    // The used ones come first, so that they stand at the top of a long list.
    names = inUse + names;
    const QString note = used.complete ? QString() : reasonOf(used.complete) + '\n';
    if (names.isEmpty()) {
        m_session.services().prompts.inform(tr("Delete Record"), tr("This is part of every text base and stays."));
        return false;
    }
    // The number of names decides, not the number of selected rows: one folder with two records
    // gives three names and so the question with a list.
    if (names.size() > 1) {
        Prompt question = continueQuestion(note + tr("You are deleting all of this:"));
        question.informativeText += "\n\n";
        listNames(question, names);
        return m_session.services().prompts.ask(question) == Answer::Ok;
    }
    const QString text = note + tr("You are deleting current entry.") + '\n' + names.front();
    // Unknown is not unused.
    if (!used.complete || !inUse.isEmpty())
        return askToContinue(m_session.services().prompts, text);
    // Reached only for a single unused item. The setting is written only to switch the question
    // off, and that happens even if the user then cancels.
    bool keepAsking = settings::kDeleteRecordWarning.get();
    const bool confirmed = askToContinueUnlessSilenced(m_session.services().prompts, text, keepAsking);
    if (!keepAsking)
        settings::kDeleteRecordWarning.set(false);
    return confirmed;
}

void RecordCommands::deleteRecord() {
    if (!m_session.base() || !m_tree.selectionModel()->hasSelection())
        return;
    // Meanwhile, another program may change the texts.
    const UsedIds used = m_link.idsInUse();
    // The selection is read after the answer from the link and the base is tested again, since
    // either may have changed during the wait.
    const QModelIndexList selected = m_tree.selectionModel()->selectedIndexes();
    if (!m_session.base() || selected.isEmpty() || !confirmDeletion(selected, used))
        return;
    const QPersistentModelIndex folder = selected.front().parent();
    const int row = selected.front().row();
    // Removing a row shifts the rows below it, so plain indexes would soon point at the wrong
    // items. Persistent ones are adjusted by the model.
    const std::vector<QPersistentModelIndex> doomed(selected.rbegin(), selected.rend());
    for (const QPersistentModelIndex& index : doomed) {
        // An item that went with its folder has lost its index.
        if (index.isValid())
            m_tree.model()->removeRow(index.row(), index.parent());
    }
    // The next record, the one before it or their folder. Qt's choice may be a neighbouring folder, where a new record
    // would come.
    QModelIndex next = folder;
    // The last match wins. After row 3 is deleted, row 2 is tried and then row 3, which now holds
    // the next record. If row 3 was the last, row 2 stays chosen, and if neither is a record, the
    // folder does.
    for (const int left : {row - 1, row}) {
        const QModelIndex index = m_tree.model()->index(left, 0, folder);
        if (index.isValid() && !m_session.base()->model().itemFromIndex(index)->isFolder())
            next = index;
    }
    m_tree.reveal(next);
    m_session.setUnsaved();
}

void RecordCommands::findText(int id) {
    if (!m_session.base() || id < 0)
        return;
    if (const QModelIndex found = m_session.base()->model().findNext({FindMode::Id, QString::number(id)});
        found.isValid())
        m_tree.reveal(found);
    else
        m_session.services().prompts.warn(tr("Warning"), tr("Item with id \"%1\" not found!").arg(id));
}

} // namespace tessarine::texts
