#pragma once

// Copies records of another texts file into the base: words, sentences, addresses and images.

#include "textcomposer/base/TTextsFile.h"
#include "textcomposer/base/storage/TextsReader.h"

#include <QMap>

namespace tessarine::texts {

/// A path without the name of its top folder, which differs from base to base.
[[nodiscard]] QString cutPath(const QString& path);
/// The first ordinary or system folder of that name in `parent`, or null.
[[nodiscard]] TTextDirectory* childFolder(const TTextDirectory& parent, const QString& name);
TTextDirectory& findOrCreateFolder(TTextsFile& base, TTextDirectory& parent, const QString& name);

/// The texts of an item that LevelComposer imports, with their voices. One that the base has, in the same folder and by
/// the same name, is not copied. `resourceIds` renumbers images and sounds. Gives the old ids with the new ones.
QMap<int, int> importItemTexts(TTextsFile& base, TextsSource source, const QMap<int, int>& resourceIds);

/// Copies every record, with its folders, into a folder of the top folder. Leaves out images whose numbers mean others
/// here, and tells the user. Asks before it adds to a folder that exists, and is false when the user declines.
bool importBaseIntoFolder(TTextsFile& base, const TextsSource& source, const QString& folderName, Prompts& prompts);

/// Brings the system texts up to date, in a system folder. False when the base has merged this file before.
bool updateSystemTexts(TTextsFile& base, const TextsSource& source, const QString& folderName);

} // namespace tessarine::texts
