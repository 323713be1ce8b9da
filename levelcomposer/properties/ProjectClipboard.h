#pragma once

#include "levelcomposer/properties/PanelContext.h"
#include "project/model/PropertyList.h"

namespace tessarine::level {

// Commands and tasks on the clipboard name items, resources and texts by ids, which another project gives to others.

/// Puts the data there in its own format, with the project's folder beside it.
void putOnClipboard(const PanelContext& context, const QString& format, const QByteArray& data);

/// Whether that was done in another project. What has no folder beside it counts as this project's.
[[nodiscard]] bool isFromOtherProject(const PanelContext& context);

/// Clears all ids among pasted pairs, if they are another project's. Gives a line for each.
[[nodiscard]] QStringList clearForeignIds(const PanelContext& context, PropertyList& pairs,
                                          const PropertyDefList& definitions);

/// Tells the user of these lines, if there are any.
void reportForeignIds(const PanelContext& context, const QStringList& lines);

} // namespace tessarine::level
