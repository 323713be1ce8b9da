#pragma once

#include "common/environment/Prompts.h"
#include "common/files/Result.h"
#include "common/formats/xml/XmlElement.h"
#include "project/storage/ProjectPaths.h"

#include <QStringList>

namespace tessarine::level {

/// The attribute of its settings by which the Viewer's copy of a project is known. Whoever saves his work in it takes
/// the mark away.
inline constexpr char kViewersCopyMark[] = "copy";

/// The mark names a layout's file. Former versions and git keep the mark when somebody's work comes into the copy, but
/// a save gives each layout a file of its own.
void markAsViewersCopy(XmlElement& project);

/// The names of the project files beside this one. Whatever bears no project's name may be theirs too, so it is neither
/// replaced nor removed unasked. The Viewer's copy is one of them only when somebody has saved work in it.
[[nodiscard]] QStringList otherProjectsBeside(const ProjectPaths& paths);

/// The path of the Viewer's copy, which is the project's own where the disk takes their names for the same.
[[nodiscard]] QString viewersCopyOf(const ProjectPaths& paths);

/// Whether another project has a layout of that name, and with it the same files of screens and scenes.
[[nodiscard]] bool hasNamesake(const ProjectPaths& paths, const QString& layoutName);

/// Before this project and its copy are written: keeps the work that somebody has saved in the copy under a free name,
/// and tells the user.
Status keepWorkInViewersCopy(const ProjectPaths& paths, Prompts& prompts);

} // namespace tessarine::level
