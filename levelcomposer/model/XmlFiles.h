#pragma once

// Finding and reading files, with the user told of what went wrong.

#include "common/environment/Prompts.h"
#include "common/formats/xml/XmlElement.h"
#include "levelcomposer/model/Messages.h"

#include <memory>

namespace tessarine::level {

/// A warning with the caption "Error".
void showError(Prompts& prompts, const QString& text);

/// Warns with `missing` and the path when there is no such file.
bool checkFileExists(const QString& path, Prompts& prompts, Message missing = Message::FileNotFound);

struct XmlOpening {
    bool warnIfNotOpened = true;
    /// Else the name with this build's suffix before its last dot is tried first.
    bool withoutSuffix = false;
};

/// The root element, or null.
[[nodiscard]] std::unique_ptr<XmlElement> openXmlDocument(const QString& path, Prompts& prompts,
                                                          XmlOpening opening = {});

} // namespace tessarine::level
