#pragma once

#include "common/environment/Clock.h"
#include "common/environment/Prompts.h"

#include <functional>

namespace tessarine::level {

/// Other users may add and delete files while a shared project is read, which then has gaps for a moment. So a failed
/// attempt is repeated a few times, and only what the last one had to say reaches the user.
bool readPatiently(Prompts& prompts, Clock& clock, const std::function<bool(Prompts&)>& read);

} // namespace tessarine::level
