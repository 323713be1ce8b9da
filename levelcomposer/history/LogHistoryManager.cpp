/*
 * Keeps the undo and redo lists of a project and writes its edits to the log. Edits come in
 * through `addEntry` and go on to `store`, where they extend the newest step or begin another;
 * `step` takes a step from one list, plays its entries and puts it on the other. A preview shelves
 * the redo list instead of dropping it, and `takeBack` removes entries that its edits cancel
 * completely. Stored items are watched, since a step cannot be played once one of them is
 * destroyed.
 */
#include "levelcomposer/history/LogHistoryManager.h"

#include "levelcomposer/history/HistoryText.h"
#include "project/model/Messages.h"

namespace tessarine::level {
namespace {

bool isBroken(const HistoryEntry& entry) {
    return entry.items().contains(nullptr);
}

bool haveBroken(const LogHistoryManager::Steps& steps) {
    return std::ranges::any_of(steps, [](const auto& step) { return std::ranges::any_of(step.entries, isBroken); });
}

bool hasEditedData(const PropertyOwner& item) {
    return item.specialData() && item.specialData()->isEdited();
}

/// The same for the item and all that goes along with it. A shared scene stays on its other screens.
bool holdsEditedData(const PropertyOwner& item, const ProjectStructure& structure) {
    if (item.kind() == ItemKind::Scene && static_cast<const Scene&>(item).isShared())
        return false;
    const auto holds = [&](const PropertyOwner* child) { return holdsEditedData(*child, structure); };
    return hasEditedData(item) || std::ranges::any_of(structure.childrenOf(item), holds);
}

} // namespace

LogHistoryManager::LogHistoryManager(ProjectStructure& structure, const Clock& clock, int historySize)
    : m_structure(structure), m_log(clock), m_historySize(std::max(historySize, 0)) {
    structure.document().context().setHistory(this);
    connect(&structure.document(), &ProjectDocument::currentLayoutChanged, this, &LogHistoryManager::clear);
    // Stays set until the next stored edit, which then begins a step of its own.
    connect(&structure.document(), &ProjectDocument::modifiedChanged, this,
            [this](bool modified) { m_savedSinceEdit = m_savedSinceEdit || !modified; });
}

LogHistoryManager::~LogHistoryManager() {
    // Both ties are cut before `stopLog`, so that no edit is reported to this object and no signal
    // leaves it while the lists are emptied.
    m_structure.document().context().setHistory(nullptr);
    blockSignals(true);
    stopLog();
}

// Recording begins even when the log file cannot be opened; only the result tells of that.
bool LogHistoryManager::startLog(const QString& projectName) {
    clear();
    m_recording = true;
    return m_log.open(projectName);
}

void LogHistoryManager::stopLog() {
    m_recording = false;
    clear();
    m_log.close();
}

void LogHistoryManager::clear() {
    // Each list is emptied before its steps are destroyed, since `drop` looks at the lists again
    // and may come back here.
    drop(std::exchange(m_redoList, {}));
    drop(std::exchange(m_shelvedRedoList, {}));
    drop(std::exchange(m_undoList, {}));
    m_structure.document().restartEditStates();
    emit listsChanged();
}

void LogHistoryManager::addEntry(HistoryEntry::Edit edit) {
    HistoryEntry entry(std::move(edit));
    // While paused or not recording, an edit is still logged if a log is open, but it is not
    // stored.
    const bool stores = m_recording && m_pauses == 0;
    if (entry.action() == HistoryAction::ChangeFocus || (stores && !m_back && isRepeat(entry)))
        return;
    if (m_log.isOpen() && isLogged(entry.action()))
        m_log.writeLines(recordTexts(entry));
    if (!stores)
        return;
    if (!m_back)
        store(std::move(entry));
    else if (m_back->empty() || !m_back->back().merge(entry))
        m_back->push_back(std::move(entry));
}

void LogHistoryManager::recordAsOneStep(const std::function<void()>& edits) {
    const OneStep step(*this);
    edits();
}

void LogHistoryManager::tryOut(const std::function<void()>& edits, bool goesOn) {
    if (!goesOn)
        m_trial = ++m_commandCount;
    const QScopedValueRollback trying(m_tryingOut, true);
    // A preview inside a command joins that command's step. Otherwise previews share `m_trial`,
    // which stays the same while `goesOn` is true, so that they can gather in one step.
    const QScopedValueRollback command(m_command, m_command != 0 ? m_command : m_trial);
    edits();
}

void LogHistoryManager::takeBack(const std::function<void()>& edits) {
    std::vector<HistoryEntry> back;
    {
        const QScopedValueRollback collecting(m_back, &back);
        edits();
    }
    if (back.empty())
        return;
    // All or none, so that no undo brings back half of what was cancelled.
    if (std::ranges::any_of(back, [this](const HistoryEntry& entry) { return cancelledBy(entry).empty(); })) {
        for (HistoryEntry& entry : back)
            store(std::move(entry));
        return;
    }
    for (auto entry = back.rbegin(); entry != back.rend(); ++entry) {
        // The list is newest first, so erasing one entry leaves the older ones at the addresses
        // still to be visited.
        for (const HistoryEntry* cancelled : cancelledBy(*entry))
            forget(*cancelled);
    }
    // What was undone since had changed what is cancelled now.
    drop(std::exchange(m_redoList, {}));
    // If the project is back where the preview began, the redo list from then fits again.
    if (m_structure.document().editStates().current() == m_shelvedState)
        m_redoList.swap(m_shelvedRedoList);
    emit listsChanged();
}

// Walks back from the newest entry and needs an unbroken chain. With 1 to 2 and 2 to 3 stored and
// 3 to 1 given, it takes 2 to 3, then 1 to 2, whose start is where the given edit ends. The result
// is empty when a link does not fit or that start is not found.
std::vector<const HistoryEntry*> LogHistoryManager::cancelledBy(const HistoryEntry& back) const {
    std::vector<const HistoryEntry*> cancelled;
    for (auto step = m_undoList.rbegin(); step != m_undoList.rend(); ++step) {
        for (auto entry = step->entries.rbegin(); entry != step->entries.rend(); ++entry) {
            if (!entry->isOfSameValue(back))
                continue;
            if (!(cancelled.empty() ? back : *cancelled.back()).continues(*entry))
                return {};
            cancelled.push_back(&*entry);
            if (entry->continues(back))
                return cancelled;
        }
    }
    return {};
}

void LogHistoryManager::forget(const HistoryEntry& cancelled) {
    // Only when the newest entry goes is the project back in the earlier state; after an older
    // one, later edits still count. This has to come before the erasing, which ends the life of
    // `cancelled`.
    if (&cancelled == &m_undoList.back().entries.back())
        m_structure.document().editStates().returnTo(cancelled.stateBefore);
    for (HistoryStep& step : m_undoList)
        std::erase_if(step.entries, [&](const HistoryEntry& entry) { return &entry == &cancelled; });
    std::erase_if(m_undoList, [](const HistoryStep& step) { return step.entries.empty(); });
}

// Outside a preview both lists go. The first edit of a preview shelves the redo list together with
// the current state; further ones find the redo list empty and leave the shelf alone.
void LogHistoryManager::closeRedoList() {
    if (!m_tryingOut || !m_redoList.empty())
        drop(std::exchange(m_shelvedRedoList, {}));
    if (m_tryingOut && !m_redoList.empty()) {
        m_shelvedRedoList.swap(m_redoList);
        m_shelvedState = m_structure.document().editStates().current();
    }
    drop(std::exchange(m_redoList, {}));
}

// Compares with the last edit made, and with the one undone last, which is the first entry of its
// step. After 5 to 8 was undone, a report of 8 to 5 only echoes that undo.
bool LogHistoryManager::isRepeat(const HistoryEntry& entry) const {
    return (!m_undoList.empty() && entry.isSameAction(m_undoList.back().entries.back())) ||
           (!m_redoList.empty() && entry.isInverseOf(m_redoList.back().entries.front()));
}

void LogHistoryManager::store(HistoryEntry entry) {
    // What has been saved, and perhaps tried, can be reached again.
    const bool afterSave = std::exchange(m_savedSinceEdit, false);
    // Asked anew each time, as trimming may have taken the step away.
    const auto continuesStep = [&] {
        return !afterSave && !m_undoList.empty() && m_undoList.back().command == m_command;
    };
    // Has to precede `advance`, because the shelf remembers the state before this edit.
    closeRedoList();
    if (m_command == 0 || !continuesStep())
        trimHistory();
    EditStates& states = m_structure.document().editStates();
    entry.stateBefore = states.current();
    states.advance();
    entry.stateAfter = states.current();
    if (!isBroken(entry) && !(continuesStep() && m_undoList.back().entries.back().merge(entry))) {
        for (const PropertyOwner* item : entry.items())
            connect(item, &QObject::destroyed, this, &LogHistoryManager::itemDestroyed, Qt::UniqueConnection);
        // Outside a command, an edit that did not merge gets a step of its own.
        if (m_command == 0 || !continuesStep())
            m_undoList.push_back({m_command, {}});
        m_undoList.back().entries.push_back(std::move(entry));
    }
    emit listsChanged();
}

bool LogHistoryManager::isShown(const Steps& source, const PropertyOwner* shown) {
    return !shown || (!source.empty() && source.back().entries.front().isShownWith(*shown));
}

QList<const PropertyOwner*> LogHistoryManager::changedByStep(const Steps& source, bool forwards) const {
    QList<const PropertyOwner*> items;
    for (const HistoryEntry& entry : source.back().entries) {
        for (const PropertyOwner* item : entry.items())
            items << item;
        const auto* edit = std::get_if<TreeEdit>(&entry.edit());
        if (!edit)
            continue;
        for (const auto& scene : edit->repointed)
            items << scene;
        // Only an item that this step takes out of the tree needs the search below.
        if ((forwards ? edit->to : edit->from).parent || !edit->object)
            continue;
        // What goes takes along what lies in it.
        for (const PropertyOwner* child : m_structure.childrenOf(*edit->object)) {
            items << child;
            for (const PropertyOwner* inner : m_structure.childrenOf(*child))
                items << inner;
        }
    }
    items.removeAll(nullptr);
    return items;
}

// Asks only where undoing an addition or a change of type would lose edited special data; other
// steps pass without a question.
bool LogHistoryManager::mayUndo(const HistoryStep& step) const {
    const auto takesDataAway = [this](const HistoryEntry& entry) {
        if (const auto* edit = std::get_if<TreeEdit>(&entry.edit()))
            return !edit->from.parent && holdsEditedData(*edit->object, m_structure);
        const auto& edit = std::get<ModelEdit>(entry.edit());
        return std::holds_alternative<TypeChanged>(edit.change) && hasEditedData(*edit.object);
    };
    const auto entry = std::ranges::find_if(step.entries, takesDataAway);
    return entry == step.entries.end() ||
           m_structure.document().context().prompts().confirm(
               message(Message::Warning),
               tr("This would also undo all that was made in the editors of \"%1\". Continue?")
                   .arg(entry->items().first()->getName()),
               Answer::No);
}

bool LogHistoryManager::step(Steps& source, Steps& target, bool forwards) {
    if (!m_recording || source.empty() || (m_guard && !m_guard(changedByStep(source, forwards))) ||
        (!forwards && !mayUndo(source.back())))
        return false;
    drop(std::exchange(m_shelvedRedoList, {}));
    // Edits that are reported while the step is played must not be stored as new ones.
    const Pause pause(*this);
    HistoryStep step = std::move(source.back());
    source.pop_back();
    const auto playEntry = [&](HistoryEntry& entry) { return play(entry, forwards); };
    // Undo runs from the newest entry to the oldest, since later entries build on earlier ones.
    // Either way stops at the first entry that fails.
    const bool played = forwards ? std::all_of(step.entries.begin(), step.entries.end(), playEntry)
                                 : std::all_of(step.entries.rbegin(), step.entries.rend(), playEntry);
    if (!played) {
        // The project is no longer what the other steps take it for.
        clear();
        return false;
    }
    announce(step, forwards);
    target.push_back(std::move(step));
    emit listsChanged();
    return true;
}

bool LogHistoryManager::play(HistoryEntry& entry, bool forwards) {
    m_structure.document().editStates().returnTo(forwards ? entry.stateAfter : entry.stateBefore);
    return !isBroken(entry) && entry.play(m_structure, forwards);
}

void LogHistoryManager::announce(const HistoryStep& played, bool forwards) {
    const TreeEdit* last = nullptr;
    QList<PropertyOwner*> changed;
    for (const HistoryEntry& entry : played.entries) {
        const auto* edit = std::get_if<TreeEdit>(&entry.edit());
        // Finds the tree edit that was played last: the last one in the list going forwards, the
        // first one going back.
        if (edit && (forwards || !last))
            last = edit;
        else if (PropertyOwner* item = edit ? nullptr : entry.items().value(0).data())
            changed << item;
    }
    if (!last) {
        emit modelEditsPlayed(changed);
        return;
    }
    const TreePlace& now = forwards ? last->to : last->from;
    const TreePlace& former = forwards ? last->from : last->to;
    if (now.parent)
        emit treeEditPlayed(last->object, now.parent);
    else
        emit treeEditTaken(last->chosen, former);
}

// Runs before a new step is added: with a size of 3, four steps are cut to three.
void LogHistoryManager::trimHistory() {
    Steps dropped;
    for (; std::ssize(m_undoList) > m_historySize; m_undoList.pop_front())
        dropped.push_back(std::move(m_undoList.front()));
    drop(std::move(dropped));
}

void LogHistoryManager::drop(Steps steps) {
    if (steps.empty())
        return;
    {
        // One look at the others is enough, however many items go.
        const QScopedValueRollback dropping(m_dropping, true);
        // The temporary takes the steps and dies with this statement, while `m_dropping` still
        // mutes `itemDestroyed`. Items that the steps own are destroyed with them.
        Steps().swap(steps);
    }
    itemDestroyed();
}

void LogHistoryManager::itemDestroyed() {
    if (m_dropping)
        return;
    // A broken shelf can go alone, but the undo and redo steps build on one another, so one lost
    // item clears them all.
    if (haveBroken(m_shelvedRedoList))
        drop(std::exchange(m_shelvedRedoList, {}));
    if (haveBroken(m_undoList) || haveBroken(m_redoList))
        clear();
}

} // namespace tessarine::level
