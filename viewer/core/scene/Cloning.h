#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// The work of `GObject::clone`: makes an object and those below it again from a copy of its parameters, under the
/// ids of free slots.
[[nodiscard]] GObject* cloneFromParams(const GObject& original, GObject::CloneIds& ids);
/// A copy of what a designer has laid out as a template. It is seen though the template is hidden, and its scripts act
/// on its own parts. Null when it cannot be made.
[[nodiscard]] GObject* cloneTemplate(GObject& original);
/// Has what a copy holds begin, without entering the first state of the copy itself.
void startParts(GObject& copy);
/// Makes the scripts and buttons in the element of a copy act on its own parts.
void retargetCommands(const GData& element, const GObject::CloneIds& ids);
/// Gives an object to the "set" commands of a copy that name none.
void aimOpenCommands(const GData& element, int objectId);

} // namespace tessarine::viewer
