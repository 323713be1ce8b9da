#pragma once

#include "project/model/levels/LevelData.h"

namespace tessarine::level {

/// The naming rules of the statistics events. An event or a parameter is named by its index; -1 is a new one.
class ObjectStat {
public:
    explicit ObjectStat(const LevelData& data) : m_data(data) {}

    /// The groups that have events, in the order in which they are first met.
    [[nodiscard]] QList<int> groupIds() const;
    /// A "folder" below 1 means group 1.
    [[nodiscard]] int groupOf(int event) const;

    /// Among the events of all groups.
    [[nodiscard]] bool isEventNameUnique(const QString& name, int skippedEvent = -1) const;
    /// False also for an id below 1.
    [[nodiscard]] bool isGroupIdUnique(int id, int skippedGroupId = -1) const;
    /// False for a name that another parameter of the event has, or that the game adds to every event.
    [[nodiscard]] bool isParamNameValid(const QString& name, int event, int skippedParam = -1) const;

private:
    const LevelData& m_data;
};

} // namespace tessarine::level
