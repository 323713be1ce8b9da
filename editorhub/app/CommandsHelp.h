#pragma once

#include <QString>

namespace tessarine::hub {

/// One numbered line for each command of the editor link.
[[nodiscard]] QString commandsHelpText();

} // namespace tessarine::hub
