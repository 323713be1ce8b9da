#pragma once

#include <QString>

namespace tessarine::texts {

/// Whether a spreadsheet has taken `original` for a formula, a number, a truth value, a day or a time, and written
/// `text` for it: an error, or the same value spelt anew, as 7 for 007. What somebody may have typed does not count.
[[nodiscard]] bool isSheetValue(const QString& text, const QString& original);

} // namespace tessarine::texts
