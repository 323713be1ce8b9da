#pragma once

#include "levelcomposer/mainwindow/workbench/Workbench.h"

#include <memory>
#include <vector>

namespace tessarine::level {

using CommandGroups = std::vector<std::unique_ptr<QObject>>;

/// Builds every group of commands; each attaches itself to its actions.
[[nodiscard]] CommandGroups createCommandGroups(const Workbench& bench);

} // namespace tessarine::level
