#include "levelcomposer/history/LogHistoryManager.h"

#include "levelcomposer/history/HistoryText.h"

#include <QScopedValueRollback>

namespace tessarine::level {
namespace {

// An entry that is dropped frees what it owns, and the manager hears of that. So an entry first leaves its list and is
// destroyed only when the list is whole again.

void dropAll(LogHistoryManager::Entries& entries) {
    LogHistoryManager::Entries().swap(entries);
}

void dropOldest(LogHistoryManager::Entries& entries, int kept) {
    LogHistoryManager::Entries dropped;
    // A gesture is kept whole for as long as its last entry is.
    const auto startsWithKeptGesture = [&] {
        return kept > 0 && entries.front().gesture != 0 && entries.front().gesture == (entries.end() - kept)->gesture;
    };
    for (; std::ssize(entries) > kept && !startsWithKeptGesture(); entries.pop_front())
        dropped.push_back(std::move(entries.front()));
}

/// Where the newest step ends, counted from the back: after one entry, or after all of one gesture.
auto endOfStep(const LogHistoryManager::Entries& entries) {
    const int gesture = entries.empty() ? 0 : entries.back().gesture;
    if (gesture == 0)
        return std::next(entries.rbegin(), entries.empty() ? 0 : 1);
    return std::find_if(entries.rbegin(), entries.rend(),
                        [gesture](const HistoryEntry& entry) { return entry.gesture != gesture; });
}

} // namespace

LogHistoryManager::LogHistoryManager(ProjectStructure& structure, const Clock& clock, int historySize)
    : m_structure(structure), m_log(clock), m_historySize(std::max(historySize, 0)) {
    structure.document().context().setHistory(this);
    connect(&structure.document(), &ProjectDocument::currentLayoutChanged, this, &LogHistoryManager::clear);
}

LogHistoryManager::~LogHistoryManager() {
    m_structure.document().context().setHistory(nullptr);
    blockSignals(true);
    stopLog();
}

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
    const Entries undone = std::exchange(m_redoList, {});
    const Entries shelved = std::exchange(m_shelvedRedoList, {});
    dropAll(m_undoList);
    m_structure.document().restartEditStates();
    emit listsChanged();
}

void LogHistoryManager::addEntry(HistoryEntry::Edit edit) {
    HistoryEntry entry(std::move(edit));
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
    const QScopedValueRollback gesture(m_gesture, m_gesture != 0 ? m_gesture : ++m_gestureCount);
    edits();
}

void LogHistoryManager::tryOut(const std::function<void()>& edits) {
    const QScopedValueRollback trying(m_tryingOut, true);
    recordAsOneStep(edits);
}

void LogHistoryManager::takeBack(const std::function<void()>& edits) {
    Entries back;
    {
        const QScopedValueRollback collecting(m_back, &back);
        edits();
    }
    // All or none, so that no undo brings back half of what was cancelled.
    if (std::ranges::any_of(back, [&](const auto& entry) { return cancelledBy(entry) == m_undoList.end(); })) {
        for (HistoryEntry& entry : back)
            store(std::move(entry));
        return;
    }
    for (const HistoryEntry& entry : back) {
        const auto cancelled = cancelledBy(entry);
        m_trials -= cancelled->gesture >= m_firstTrial ? 1 : 0;
        if (std::next(cancelled) == m_undoList.end())
            m_structure.document().editStates().returnTo(cancelled->stateBefore);
        m_undoList.erase(cancelled);
    }
    // What was undone since had changed what is cancelled now.
    if (!back.empty())
        dropAll(m_redoList);
    if (m_trials == 0 && m_redoList.empty())
        m_redoList.swap(m_shelvedRedoList);
    emit listsChanged();
}

LogHistoryManager::Entries::iterator LogHistoryManager::cancelledBy(const HistoryEntry& back) {
    const auto last = std::find_if(m_undoList.rbegin(), m_undoList.rend(),
                                   [&](const HistoryEntry& entry) { return entry.isOfSameValue(back); });
    return last != m_undoList.rend() && last->isInverseOf(back) ? std::prev(last.base()) : m_undoList.end();
}

void LogHistoryManager::closeRedoList() {
    if (!m_tryingOut || !m_redoList.empty())
        dropAll(m_shelvedRedoList);
    if (m_tryingOut && !m_redoList.empty()) {
        m_shelvedRedoList.swap(m_redoList);
        m_firstTrial = m_gesture;
        m_trials = 0;
    }
    dropAll(m_redoList);
}

bool LogHistoryManager::isRepeat(const HistoryEntry& entry) const {
    return (!m_undoList.empty() && entry.isSameAction(m_undoList.back())) ||
           (!m_redoList.empty() && entry.isInverseOf(m_redoList.back()));
}

void LogHistoryManager::store(HistoryEntry entry) {
    closeRedoList();
    trimHistory();
    entry.gesture = m_gesture;
    EditStates& states = m_structure.document().editStates();
    entry.stateBefore = states.current();
    states.advance();
    entry.stateAfter = states.current();
    const bool mayMerge = !m_undoList.empty() && m_undoList.back().gesture == m_gesture;
    if (!entry.items().contains(nullptr) && !(mayMerge && m_undoList.back().merge(entry))) {
        for (const PropertyOwner* item : entry.items())
            connect(item, &QObject::destroyed, this, &LogHistoryManager::itemDestroyed, Qt::UniqueConnection);
        m_undoList.push_back(std::move(entry));
        ++m_trials;
    }
    emit listsChanged();
}

bool LogHistoryManager::isShown(const Entries& source, const PropertyOwner* shown) {
    return !shown || std::any_of(source.rbegin(), endOfStep(source),
                                 [shown](const HistoryEntry& entry) { return entry.isShownWith(*shown); });
}

QList<const PropertyOwner*> LogHistoryManager::changedByStep(const Entries& source, bool forwards) const {
    QList<const PropertyOwner*> items;
    const auto end = endOfStep(source);
    for (auto entry = source.rbegin(); entry != end; ++entry) {
        for (const PropertyOwner* item : entry->items())
            items << item;
        const auto* edit = std::get_if<TreeEdit>(&entry->edit());
        if (!edit)
            continue;
        for (const auto& scene : edit->repointed)
            items << scene;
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

bool LogHistoryManager::step(Entries& source, Entries& target, bool forwards) {
    if (!m_recording || source.empty() || (m_guard && !m_guard(changedByStep(source, forwards))))
        return false;
    dropAll(m_shelvedRedoList);
    const Pause pause(*this);
    const int gesture = source.back().gesture;
    do {
        if (!playNewest(source, target, forwards))
            return false;
    } while (gesture != 0 && !source.empty() && source.back().gesture == gesture);
    trimHistory();
    emit listsChanged();
    return true;
}

bool LogHistoryManager::playNewest(Entries& source, Entries& target, bool forwards) {
    HistoryEntry entry = std::move(source.back());
    source.pop_back();
    m_structure.document().editStates().returnTo(forwards ? entry.stateAfter : entry.stateBefore);
    if (!entry.play(m_structure, forwards)) {
        // The project is no longer what the other entries take it for.
        clear();
        return false;
    }
    if (const auto* edit = std::get_if<TreeEdit>(&entry.edit())) {
        PropertyOwner* holder = (forwards ? edit->to : edit->from).parent;
        PropertyOwner* former = (forwards ? edit->from : edit->to).parent;
        emit treeEditPlayed(holder ? edit->object.data() : nullptr, holder ? holder : former);
    } else if (PropertyOwner* item = entry.items().value(0)) {
        emit modelEditPlayed(item);
    }
    if (!entry.items().contains(nullptr))
        target.push_back(std::move(entry));
    return true;
}

void LogHistoryManager::trimHistory() {
    dropOldest(m_undoList, m_historySize);
    dropOldest(m_redoList, m_historySize);
}

void LogHistoryManager::itemDestroyed() {
    const auto isBroken = [](const HistoryEntry& entry) { return entry.items().contains(nullptr); };
    if (std::ranges::any_of(m_shelvedRedoList, isBroken))
        dropAll(m_shelvedRedoList);
    if (std::ranges::any_of(m_undoList, isBroken) || std::ranges::any_of(m_redoList, isBroken))
        clear();
}

} // namespace tessarine::level
