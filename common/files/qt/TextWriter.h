#pragma once

// For files whose text is never held as a whole.

#include "common/files/qt/QtFiles.h"

#include <functional>
#include <string_view>

namespace tessarine {

/// Takes a text piece by piece, as it grows.
using TextSink = std::function<void(std::string_view)>;
using TextWriter = std::function<void(const TextSink&)>;

/// Puts all that `write` gives to its sink into the file.
Status writeFile(const QString& path, const TextWriter& write, Durability durability = Durability::Precious,
                 const BeforeReplacing& mayReplace = {});

} // namespace tessarine
