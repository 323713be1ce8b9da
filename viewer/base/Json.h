#pragma once

#include "common/files/Result.h"

#include <json/value.h>

#include <string_view>

namespace tessarine::viewer {

/// The failure is the library's account of the fault, on one line. A text that is nested too deeply fails too.
Result<Json::Value> parseJson(std::string_view text);

} // namespace tessarine::viewer
