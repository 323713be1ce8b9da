#pragma once

#include <QString>

namespace tessarine::texts {

/// Whether a spreadsheet has taken `original` for a formula, a number or a truth value, and written `text` for it: an
/// error, or the same value spelt anew, as 7 for 007. What somebody may have typed, as a time or a date, does not
/// count.
[[nodiscard]] bool isSheetValue(const QString& text, const QString& original);

} // namespace tessarine::texts
