/*
 * Answers questions about the names and groups of statistics events by going through the event
 * blocks on each call, without changing or caching anything. A group exists just as the "folder"
 * number of its events, so a group without events is unknown here. The uniqueness checks take the
 * index or id of the entry being edited, so that it does not conflict with itself.
 */
#include "project/objects/ObjectStat.h"

#include <algorithm>

namespace tessarine::level {
namespace {

const QString kEvent = QStringLiteral("event");
constexpr int kFirstGroup = 1;

int groupOfFolder(const QString& folder) {
    // An absent folder, or one that is no number, converts to 0 and so also lands in group 1.
    return std::max(folder.toInt(), kFirstGroup);
}

bool isUnused(const std::vector<const LevelBlock*>& blocks, const QString& id, const QString& name, int skipped) {
    for (int index = 0; index < std::ssize(blocks); ++index) {
        // Indexes start at 0, so a `skipped` of -1 leaves out no block.
        if (index != skipped && blocks[index]->pairs.value(id) == name)
            return false;
    }
    return true;
}

} // namespace

QList<int> ObjectStat::groupIds() const {
    QList<int> ids;
    for (const LevelBlock* event : m_data.children({}, kEvent)) {
        if (const int id = groupOfFolder(event->pairs.value("folder")); !ids.contains(id))
            ids.append(id);
    }
    return ids;
}

int ObjectStat::groupOf(int event) const {
    return groupOfFolder(m_data.value({{kEvent, event}}, "folder"));
}

bool ObjectStat::isEventNameUnique(const QString& name, int skippedEvent) const {
    return isUnused(m_data.children({}, kEvent), "name", name, skippedEvent);
}

bool ObjectStat::isGroupIdUnique(int id, int skippedGroupId) const {
    // A group that keeps its own id passes although its events use it.
    return id >= kFirstGroup && (id == skippedGroupId || !groupIds().contains(id));
}

bool ObjectStat::isParamNameValid(const QString& name, int event, int skippedParam) const {
    static const QStringList addedByGame = {"t_log_cal", "t_log_play", "t_log_ses"};
    // The names that the game adds are refused first, even for a parameter that already has one of
    // them.
    return !addedByGame.contains(name) &&
           isUnused(m_data.children({{kEvent, event}}, "param"), "param_name", name, skippedParam);
}

} // namespace tessarine::level
