#pragma once

// Opening the XML files of an installation or a project, and telling the user when that fails.

#include "common/environment/Programs.h"
#include "common/environment/Prompts.h"
#include "common/formats/xml/XmlText.h"

namespace tessarine {

/// "Layout_beta.sets" for "Layout.sets" and the suffix "_beta" when that file exists, else `path` itself.
[[nodiscard]] QString preferSuffixedFile(const QString& path, const QString& buildSuffix = getAppNameSuffix());

/// Warns with "File not found!" and the path when there is no such file.
[[nodiscard]] bool checkFileExists(const QString& path, Prompts& prompts);

enum class IfMissing { Warn, Silent };

/// The root element of a file, or null. A malformed file is always reported.
/// With a `buildSuffix`, the file of that build is read in place of `path` when there is one.
[[nodiscard]] std::unique_ptr<XmlElement> openXmlDocument(const QString& path, Prompts& prompts,
                                                          IfMissing ifMissing = IfMissing::Warn,
                                                          const QString& buildSuffix = {});

/// The root element of what that file held, or null after telling the user.
[[nodiscard]] std::unique_ptr<XmlElement> parseXmlOrWarn(const QString& path, const QByteArray& text, Prompts& prompts);

/// The warning for a file that cannot be opened.
void warnFileNotOpen(const QString& path, Prompts& prompts);
/// The warning for a file that is no well-formed XML.
void warnInvalidXml(const QString& path, const XmlError& error, Prompts& prompts);

} // namespace tessarine
