#pragma once

#include <QString>

namespace tessarine::level {

/// A text that may come from a foreign file, made fit to name one folder on any system. Empty only for an empty text.
[[nodiscard]] QString plainFolderName(const QString& text);

} // namespace tessarine::level
