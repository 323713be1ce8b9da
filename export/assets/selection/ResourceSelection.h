#pragma once

// The steps that decide what goes into a build.

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Every build of the Export program has it, as a file of its own.
inline constexpr int kSystemImageId = 0;

/// Those of the current layout, in tree order.
[[nodiscard]] QList<level::Screen*> currentScreens(const ExportContext& context);

/// Notices screens that belong to a pack, and makes the folders of their packs.
[[nodiscard]] bool prepareScreenPackFolders(ExportContext& context);
/// Fills the selection from the scenes. Outside the editor it adds tile sets, a default font and the system image.
[[nodiscard]] bool findResourcesToExport(ExportContext& context);
/// Takes what the level files list out of the selection.
[[nodiscard]] bool removeLevelResources(ExportContext& context);
/// Fails when two selected ids name one picture file. Follows `exportImages`.
[[nodiscard]] bool checkResourceReferenceDuplicates(ExportContext& context);

/// One line for each place where the layout uses the resource or text.
[[nodiscard]] QStringList findResourceReferences(const level::Layout* layout, int id,
                                                 level::UsageKind kind = level::UsageKind::Resource);
/// From the screen down to the object.
[[nodiscard]] QString placeOf(const level::SceneObject& object);
/// For a report on files, by the ids of their resources: each with the first place that uses it.
[[nodiscard]] QStringList withFirstReferences(const ExportContext& context, const QMultiMap<int, QString>& files);

} // namespace tessarine::exporting
