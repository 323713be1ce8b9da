#pragma once

#include <string_view>

namespace tessarine::viewer {

class GData;
class GObject;

// Groups of an object's parameters that act on others, or ask how they are. Each element names one in "obj". All do
// nothing for a group that is missing. See also `GObject::setStateObjects`.

/// The strict form initialises each target first, and refuses the object itself.
enum class Strict { No, Yes };

/// An element's target enters "st", asked by `sender` or else by the object.
void switchTarget(GObject& object, const GData& element, GObject* sender = nullptr, Strict strict = Strict::No);
/// The same for each element. Tells whether there is any.
bool switchTargets(GObject& object, std::string_view group, GObject* sender, Strict strict = Strict::No);
/// Does what one element says: its target gets "par" = "val" and is initialised again, enters "st", or both.
void act(GObject& object, const GData& element);
/// Both for each element, without a new initialisation.
void setStateParamObjects(GObject& object, std::string_view group);
/// Whether all that the elements ask for is so.
[[nodiscard]] bool checkConditions(const GObject& object, std::string_view group);

} // namespace tessarine::viewer
