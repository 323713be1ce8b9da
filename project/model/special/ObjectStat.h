#pragma once

#include "project/model/special/SpecialData.h"

namespace tessarine::level {

inline const QString kStatEventKind = QStringLiteral("event");
inline const QString kStatParamKind = QStringLiteral("param");
inline const QString kStatGroupKey = QStringLiteral("folder");
inline const QString kStatEventNameKey = QStringLiteral("name");
inline const QString kStatParamNameKey = QStringLiteral("param_name");

/// The naming rules of the statistics events. An event or a parameter is named by its index; -1 is a new one.
class ObjectStat {
public:
    explicit ObjectStat(const SpecialData& data) : m_data(data) {}

    /// A "folder" below 1 means group 1.
    [[nodiscard]] static int groupOf(const SpecialBlock& event);

    /// Among the events of all groups.
    [[nodiscard]] bool isEventNameUnique(const QString& name, int skippedEvent = -1) const;
    /// False for a name that another parameter of the event has, or that the game adds to every event.
    [[nodiscard]] bool isParamNameValid(const QString& name, int event, int skippedParam = -1) const;
    /// Whether the value would give an event or a parameter a name that is not free. Never in other special data.
    [[nodiscard]] bool isTakenName(const SpecialAddress& address, const QString& id, const QString& value) const;

private:
    const SpecialData& m_data;
};

} // namespace tessarine::level
