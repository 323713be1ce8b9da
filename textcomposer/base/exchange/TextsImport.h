#pragma once

// Takes the texts of chosen languages back from translators. Every question comes before the first change, so an
// import that answers false has left the base as it was.

#include "textcomposer/base/TTextsFile.h"

namespace tessarine::texts {

/// Replaces the words and sentences of the records that another texts file also has.
bool importXml(TTextsFile& base, const QString& path, const QStringList& codes, Prompts& prompts);

/// The same from a file of separated values.
bool importCsv(TTextsFile& base, const QString& path, const QStringList& codes, Prompts& prompts);

/// Makes a new record for each id of a file of separated values.
bool importCsvAsNew(TTextsFile& base, const QString& path, const QStringList& codes, Prompts& prompts);

} // namespace tessarine::texts
