#pragma once

#include "common/files/qt/Places.h"

#include <QString>

namespace tessarine::level {

inline constexpr char kResourceBaseSuffix[] = "vova";
inline constexpr char kTextBaseSuffix[] = "xml";

/// Where a project keeps its resource base or its texts base.
struct ResourceLocation {
    /// Absolute, without a trailing "/".
    QString folder;
    /// The file's name without its suffix; empty when the project has no such base.
    QString baseName;

    [[nodiscard]] bool isSet() const { return !baseName.isEmpty(); }
    [[nodiscard]] QString filePath(const QString& suffix) const { return folder + '/' + baseName + '.' + suffix; }
    /// Whether something dragged from the base of that name belongs to this one.
    [[nodiscard]] bool matches(const QString& name) const { return baseName.compare(name, Qt::CaseInsensitive) == 0; }

    /// Empty for `projectFolder` itself.
    [[nodiscard]] QString relativeFolder(const QString& projectFolder) const {
        const QString relative = storedPath(projectFolder, folder);
        return relative == "." ? QString() : relative;
    }

    bool operator==(const ResourceLocation&) const = default;
};

} // namespace tessarine::level
