#pragma once

#include "levelcomposer/tree/core/commands/TreeCommands.h"

namespace tessarine::level {

/// The entries of a menu, in the groups between its separators.
using MenuGroups = std::vector<std::vector<TreeCommand>>;

/// What the project tree's context menu offers for a row.
[[nodiscard]] MenuGroups contextMenuOf(const TreeItem& item, bool debuggerShown);

} // namespace tessarine::level
