#pragma once

#include "levelcomposer/properties/PanelContext.h"
#include "project/model/PropertyList.h"

namespace tessarine::level {

// Commands and tasks on the clipboard name items, resources and texts by ids, which another project gives to others.

/// Puts the data there in its own format, with a note of the project beside it. `part` is the state or special data
/// that it is copied from.
void putOnClipboard(const PanelContext& context, const PropertyOwner& part, const QString& format,
                    const QByteArray& data);

/// Whether a copied id, to be pasted into `part`, is that of an object that this project does not have.
[[nodiscard]] bool isForeignObject(const PanelContext& context, const PropertyOwner& part, int id);

/// Clears the ids among pairs pasted into `part` that mean something else in this project. Gives a line for each.
[[nodiscard]] QStringList clearForeignIds(const PanelContext& context, const PropertyOwner& part, PropertyList& pairs);

/// Tells the user of these lines, if there are any.
void reportForeignIds(const PanelContext& context, const QStringList& lines);

} // namespace tessarine::level
