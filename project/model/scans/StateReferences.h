#pragma once

// The states that an object's properties and script name.

#include "project/model/items/PropertyOwner.h"

namespace tessarine::level {

/// Whether a name of a state always means one of the object's own, whatever other object stands beside it.
[[nodiscard]] bool isOwnState(const QString& property);
/// Whether a field for an object means the script's own: as "this", or left empty where the command then asks the
/// machine itself.
[[nodiscard]] bool meansItself(const QString& block, const QString& property, const QString& value);
/// Whether a value holds the cases of a Switch.
[[nodiscard]] bool isCases(const QString& block, const QString& property);
/// The states to which they lead.
[[nodiscard]] QStringList statesOfCases(const QString& cases);

/// Has the object's first state and script follow the new name of one of its states.
void followStateName(PropertyOwner& object, const QString& from, const QString& to);

} // namespace tessarine::level
