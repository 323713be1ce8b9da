#pragma once

// Makes the references of an item, and of the descendants of an object, follow new ids.
// Nothing is recorded or marked; the result says whether anything changed.

#include "project/model/scans/PropertyWalk.h"
#include "project/model/special/SpecialBlock.h"

#include <functional>

namespace tessarine::level {

/// Rewrites the references to screens and objects.
bool updateRefIdProps(PropertyOwner& item, const IdMap& itemIds);
/// Rewrites the links to objects, but for those that may lead to any screen.
bool updateNearLinks(PropertyOwner& item, const IdMap& objectIds);
/// Gives each link to an object the id that `newIdOf` has for it, one after the other as `getObjectIds` finds them.
/// Leaves out the children.
bool updateLinks(PropertyOwner& item, const std::function<int(int)>& newIdOf);

/// Rewrites the references to resources, fonts and texts. Also true when a listed text has a renumbered attachment.
/// Font ids follow `resIdMap` unless they have a map of their own.
bool updateResIdProps(PropertyOwner& item, const IdMap& resIdMap, const IdMap& textIdMap,
                      const IdMap* fontIdMap = nullptr);

/// Visits the values among pairs, whose project may be another, that may hold ids that are not known.
void visitIds(PropertyList& pairs, const PropertyDefList& definitions, const ObjectTypeSets& sets,
              const IsKnownId& isKnown, const std::function<void(const PropertyDef&, QString&)>& visit);

/// Clears the ids among pairs, or in a block, that come from another project and are not known. Gives a line for each.
[[nodiscard]] QStringList clearIds(PropertyList& pairs, const PropertyDefList& definitions, const ObjectTypeSets& sets,
                                   const IsKnownId& isKnown);
[[nodiscard]] QStringList clearIds(SpecialBlock& block, const PropertyDefList& definitions, const ObjectTypeSets& sets,
                                   const IsKnownId& isKnown);

} // namespace tessarine::level
