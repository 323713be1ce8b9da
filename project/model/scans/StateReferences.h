#pragma once

// The states that an object's properties and script name.

#include "project/model/items/SceneObject.h"

#include <functional>

namespace tessarine::level {

/// What a script calls its own object, and the one that has set its state.
inline constexpr int kThisObject = -2;
inline constexpr int kGuestObject = -3;

/// Whether a name of a state always means one of the object's own, whatever other object stands beside it.
[[nodiscard]] bool isOwnState(const PropertyDef& property);
/// Whether a field for an object means the script's own: as "this", or left empty where the command then asks the
/// machine itself.
[[nodiscard]] bool meansItself(const QString& block, const QString& property, const QString& value);
/// Whether a value holds the cases of a Switch.
[[nodiscard]] bool isCases(const QString& block, const QString& property);
/// The states to which they lead.
[[nodiscard]] QStringList statesOfCases(const QString& cases);

/// Renames one of the object's states, in every layout that has it. All that mean that one follow, such as its own
/// script and the buttons that set it. Gives those that go on naming the former: what the user may not change, special
/// data, and what sets it in a guest or a whole group. The state keeps a note of the former, for games that players
/// have saved.
[[nodiscard]] QStringList renameState(SceneObject& object, PropertyOwner& state, const QString& name,
                                      const std::function<bool(const SceneObject&)>& mayChange);

} // namespace tessarine::level
