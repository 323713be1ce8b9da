/*
 * Checks the names of events and parameters against their siblings. An event competes with all
 * first-level events, a parameter only with those of its own event, so two events may each have a
 * parameter of the same name. The entry being edited is skipped, or it could not keep its own
 * name.
 */
#include "project/model/special/ObjectStat.h"

#include <algorithm>

namespace tessarine::level {
namespace {

constexpr int kFirstGroup = 1;

bool isUnused(const std::vector<const SpecialBlock*>& blocks, const QString& id, const QString& name, int skipped) {
    for (int index = 0; index < std::ssize(blocks); ++index) {
        if (index != skipped && blocks[index]->pairs.value(id) == name)
            return false;
    }
    return true;
}

} // namespace

int ObjectStat::groupOf(const SpecialBlock& event) {
    // Text that is no number becomes 0 in toInt and so ends as group 1, as does "-4", while "3"
    // stays 3.
    return std::max(event.pairs.value(kStatGroupKey).toInt(), kFirstGroup);
}

bool ObjectStat::isEventNameUnique(const QString& name, int skippedEvent) const {
    return isUnused(m_data.children({}, kStatEventKind), kStatEventNameKey, name, skippedEvent);
}

bool ObjectStat::isParamNameValid(const QString& name, int event, int skippedParam) const {
    static const QStringList addedByGame = {"t_log_cal", "t_log_play", "t_log_ses"};
    return !addedByGame.contains(name) &&
           isUnused(m_data.children({{kStatEventKind, event}}, kStatParamKind), kStatParamNameKey, name, skippedParam);
}

bool ObjectStat::isTakenName(const SpecialAddress& address, const QString& id, const QString& value) const {
    // For an empty address, value(0) gives a default step whose kind is empty, so first() below is
    // not reached without a step.
    if (m_data.traits().editorCode != PropertyTypeCode::EventsEditor || value.isEmpty() ||
        address.value(0).kind != kStatEventKind)
        return false;
    const int event = address.first().index;
    if (address.size() == 1)
        return id == kStatEventNameKey && !isEventNameUnique(value, event);
    return id == kStatParamNameKey && !isParamNameValid(value, event, address.last().index);
}

} // namespace tessarine::level
