#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer::economy {

class Economy;

/// Every image that the windows of an economy may show.
void addEconomyImages(const Economy& economy, ResourceLists& lists);
/// Warns the designer of items that cannot be found or do not exist.
void checkConsistency(const Economy& economy);

} // namespace tessarine::viewer::economy
