#pragma once

// The language of an editor's windows.

#include "common/environment/Programs.h"

namespace tessarine {

/// The file, without ".qm", that gives `program` the language chosen in LevelComposer: the first of its translations
/// if it has none for that language. The file need not exist.
[[nodiscard]] QString chosenTranslation(Program program, const QString& programDir = programFolder());

/// Replaces the program's translation. With a file that does not load, the source texts show.
/// What the file lists under the context "*" holds for every context.
void loadTranslation(const QString& path);

/// A source text as a window is to show it, for where no `tr` is at hand or the text is no literal.
[[nodiscard]] QString localised(const QString& text);

} // namespace tessarine
