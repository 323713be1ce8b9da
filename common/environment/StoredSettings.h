#pragma once

#include "common/environment/Prompts.h"

#include <QSettings>

namespace tessarine {

/// Writes what was set, and tells the user when that is not possible.
void checkStored(QSettings& store, Prompts& prompts);

} // namespace tessarine
