#pragma once

#include "levelcomposer/history/HistoryEntry.h"
#include "levelcomposer/history/HistoryLog.h"

#include <QScopedValueRollback>

#include <deque>
#include <functional>

namespace tessarine::level {

/// The undo and redo lists of the open project, and its log of edits. The model reports to it for as long as it lives.
/// Both lists are emptied when another layout becomes current, and when an item that an entry needs is destroyed.
class LogHistoryManager : public QObject, public HistorySink {
    Q_OBJECT

public:
    using Steps = std::deque<HistoryStep>;

    /// While one lives, edits are logged but not stored.
    class Pause {
    public:
        explicit Pause(LogHistoryManager& history) : m_history(history) { ++m_history.m_pauses; }
        ~Pause() { --m_history.m_pauses; }
        Q_DISABLE_COPY_MOVE(Pause)

    private:
        LogHistoryManager& m_history;
    };

    /// What is recorded while one lives is undone and redone as a whole.
    class OneStep {
    public:
        explicit OneStep(LogHistoryManager& history)
            : m_command(history.m_command, history.m_command != 0 ? history.m_command : ++history.m_commandCount) {}

    private:
        QScopedValueRollback<int> m_command;
    };

    /// Whether a step may change these items.
    using Guard = std::function<bool(const QList<const PropertyOwner*>& items)>;

    /// A new step leaves `historySize` of the former ones. Undo and redo lose none.
    LogHistoryManager(ProjectStructure& structure, const Clock& clock, int historySize);
    ~LogHistoryManager() override;

    /// Begins an empty history. False when it has to do without a log file.
    bool startLog(const QString& projectName);
    void stopLog();
    [[nodiscard]] bool isRecording() const { return m_recording; }
    [[nodiscard]] HistoryLog& log() { return m_log; }

    void record(ModelEdit edit) override { addEntry(std::move(edit)); }
    void addEntry(HistoryEntry::Edit edit);
    void recordAsOneStep(const std::function<void()>& edits) override;
    /// The same, and keeps what can be redone until `takeBack` has cancelled it all or something else happens.
    void tryOut(const std::function<void()>& edits, bool goesOn) override;
    /// Runs edits that give values back. They are forgotten with those which had brought the values there, unless
    /// a later one needs these.
    void takeBack(const std::function<void()>& edits) override;
    void clear();

    /// Oldest first.
    [[nodiscard]] const Steps& undoList() const { return m_undoList; }
    [[nodiscard]] const Steps& redoList() const { return m_redoList; }

    /// Asked before each step.
    void setGuard(Guard guard) { m_guard = std::move(guard); }
    /// These give whether a step was played.
    bool undoAction() { return step(m_undoList, m_redoList, false); }
    bool redoAction() { return step(m_redoList, m_undoList, true); }
    /// The same, but only for a step that began in what an editor of this object's states or of this special data
    /// shows; null for any step.
    bool undo(const PropertyOwner* shown) { return isShown(m_undoList, shown) && undoAction(); }
    bool redo(const PropertyOwner* shown) { return isShown(m_redoList, shown) && redoAction(); }

signals:
    /// A step came, went or changed lists.
    void listsChanged();
    /// A step of the tree has left the item under `parent`.
    void treeEditPlayed(tessarine::level::PropertyOwner* item, tessarine::level::PropertyOwner* parent);
    /// It has taken something from that place. `chosen` was selected before that came there; null when unknown.
    void treeEditTaken(tessarine::level::PropertyOwner* chosen, const tessarine::level::TreePlace& place);
    /// Any other step has changed these items.
    void modelEditsPlayed(const QList<tessarine::level::PropertyOwner*>& items);

private:
    [[nodiscard]] bool isRepeat(const HistoryEntry& entry) const;
    void store(HistoryEntry entry);
    /// The last edits of its value that `back` has cancelled together, newest first. None when they began elsewhere.
    [[nodiscard]] std::vector<const HistoryEntry*> cancelledBy(const HistoryEntry& back) const;
    void forget(const HistoryEntry& cancelled);
    /// Makes room in the redo list for a new edit.
    void closeRedoList();
    [[nodiscard]] static bool isShown(const Steps& source, const PropertyOwner* shown);
    /// The items that the newest step of a list would change.
    [[nodiscard]] QList<const PropertyOwner*> changedByStep(const Steps& source, bool forwards) const;
    /// Asks the user when special data would go that was edited since. Those edits are no steps of their own.
    [[nodiscard]] bool mayUndo(const HistoryStep& step) const;
    bool step(Steps& source, Steps& target, bool forwards);
    bool play(HistoryEntry& entry, bool forwards);
    void announce(const HistoryStep& played, bool forwards);
    /// Makes room in the undo list for a new step.
    void trimHistory();
    /// Frees what the steps own.
    void drop(Steps steps);
    void itemDestroyed();

    ProjectStructure& m_structure;
    HistoryLog m_log;
    Guard m_guard;
    Steps m_undoList;
    Steps m_redoList;
    /// What could be redone before edits were tried out, and the state in which that was.
    Steps m_shelvedRedoList;
    int m_shelvedState = EditStates::kNone;
    bool m_tryingOut = false;
    bool m_dropping = false;
    /// Where edits go that take others back.
    std::vector<HistoryEntry>* m_back = nullptr;
    int m_historySize;
    int m_pauses = 0;
    bool m_savedSinceEdit = false;
    int m_command = 0;
    int m_commandCount = 0;
    /// The command of what was last tried out.
    int m_trial = 0;
    bool m_recording = false;
};

} // namespace tessarine::level
