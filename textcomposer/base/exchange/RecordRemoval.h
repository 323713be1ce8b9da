#pragma once

// Removes text records on LevelComposer's word, and the folders that this leaves empty.

#include "textcomposer/base/TTextsFile.h"

namespace tessarine::texts {

/// Url records and the engine's own texts stay.
void deleteTexts(TTextsFile& base, const QSet<int>& ids);

/// The paths of the texts in the system folders that are not in `usedIds`.
[[nodiscard]] QStringList unusedSystemTexts(const TTextsFile& base, const QSet<int>& usedIds);
/// Removes the texts of the system folders that are not in `usedIds`. True when there were any.
bool deleteUnusedSystemTexts(TTextsFile& base, const QSet<int>& usedIds);

} // namespace tessarine::texts
