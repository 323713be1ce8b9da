#pragma once

#include "common/files/Result.h"

#include <QString>

namespace tessarine {

class XmlElement;

/// Where a project file says that one of its bases lies.
struct BaseLocation {
    /// Absolute, without a trailing "/".
    QString folder;
    /// The file's name without its suffix; empty when the project has no such base.
    QString baseName;
};

/// From the entry in the project's settings. A folder written with backslashes is the same folder. Fails as
/// `checkComputer` does.
[[nodiscard]] Result<BaseLocation> readBaseLocation(const XmlElement& entry, const QString& projectFolder);

enum class Base { Resources, Texts };

/// Fails when the project file cannot be read, or has no entry for the base.
[[nodiscard]] Result<BaseLocation> findBase(const QString& projectFile, Base base);

} // namespace tessarine
