#pragma once

#include "levelcomposer/history/ProjectStructure.h"
#include "project/model/ModelEdit.h"

namespace tessarine::level {

/// An item that came into the tree, left it or moved in it. The edit owns the item for as long as the tree does not.
struct TreeEdit {
    /// `chosen` was selected until then.
    [[nodiscard]] static TreeEdit added(PropertyOwner& item, const TreePlace& place, PropertyOwner* chosen = nullptr);
    [[nodiscard]] static TreeEdit deleted(DetachedItem item, const TreePlace& place);

    /// False, and nothing changes, when the tree no longer allows the step.
    bool play(ProjectStructure& structure, bool forwards);

    HistoryAction action = HistoryAction::ChangeFocus;
    QPointer<PropertyOwner> object;
    /// An added item comes from no parent, and a deleted one goes to none.
    TreePlace from;
    TreePlace to;
    DetachedItem detached;
    /// What was selected before an addition, to which its undo returns.
    QPointer<PropertyOwner> chosen;
    /// How a moved object's position changed to keep it where it is drawn.
    std::optional<ObjectMoved> shift;
    /// The scenes whose references were turned to a pasted copy, and the ids that this exchanged.
    QList<QPointer<Scene>> repointed;
    IdMap copiedIds;
};

/// One edit of the history.
class HistoryEntry {
public:
    using Edit = std::variant<ModelEdit, TreeEdit>;

    explicit HistoryEntry(Edit edit);

    [[nodiscard]] const Edit& edit() const { return m_edit; }
    [[nodiscard]] HistoryAction action() const;
    /// Whether an editor shows the edit: that of an object's states, or of the special data that is given.
    [[nodiscard]] bool isShownWith(const PropertyOwner& shown) const;
    /// The items that playing the entry needs. One that was destroyed is null.
    [[nodiscard]] const QList<QPointer<PropertyOwner>>& items() const { return m_items; }

    /// Whether both take one value from the same start to the same end. Edits that add or remove something never do.
    [[nodiscard]] bool isSameAction(const HistoryEntry& other) const { return matches(other, false); }
    [[nodiscard]] bool isInverseOf(const HistoryEntry& other) const { return matches(other, true); }
    /// Whether both change one value.
    [[nodiscard]] bool isOfSameValue(const HistoryEntry& other) const;
    /// Whether this takes that value on from where the other has left it.
    [[nodiscard]] bool continues(const HistoryEntry& other) const;
    /// Extends this entry by the next change of the same value. False for any other entry.
    bool merge(const HistoryEntry& next);

    bool play(ProjectStructure& structure, bool forwards);

    /// Of the project before and after the entry, as `EditStates` counts.
    int stateBefore = 0;
    int stateAfter = 0;

private:
    [[nodiscard]] bool matches(const HistoryEntry& other, bool reversed) const;

    Edit m_edit;
    QList<QPointer<PropertyOwner>> m_items;
};

/// What one command has changed. It is undone, redone and forgotten as a whole.
struct HistoryStep {
    /// The number of the command; 0 for an edit outside of any, which the next change of the same value extends.
    int command = 0;
    /// Oldest first, and at least one.
    std::vector<HistoryEntry> entries;
};

} // namespace tessarine::level
