#pragma once

// Hands the texts of chosen languages to translators. Both are false for no language and when the file is not written.

#include "textcomposer/base/TTextsFile.h"

namespace tessarine::texts {

/// A texts file whose text records hold only these languages.
bool exportXml(const TTextsFile& base, const QString& path, const QStringList& codes, Prompts& prompts);

/// One line of tab-separated values for each record and language; with `emptyLines` also for those without a text.
bool exportTxt(const TTextsFile& base, const QString& path, const QStringList& codes, bool emptyLines,
               Prompts& prompts);

} // namespace tessarine::texts
