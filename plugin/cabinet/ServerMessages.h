#pragma once

#include "plugin/cabinet/Round.h"

#include <string_view>

namespace tessarine::plugin {

/// Turns one line of the server into its event. A line that is not understood is only logged.
void onServerMessage(Round& round, std::string_view line);

} // namespace tessarine::plugin
