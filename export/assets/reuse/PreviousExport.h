#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// What the resource base of an earlier export says.
struct PreviousExport {
    struct File {
        FileKind kind = FileKind::Texture;
        QString dir;
        QString name;
        int pack = 0;
        bool dynamic = false;
    };

    /// Their `fid` is the key of their file.
    level::ResourceBase records;
    QMap<int, File> files;
};

/// The reason of a failure is the message for the user.
Result<PreviousExport> readExportBase(const QString& path);

/// The base in the export's resource folder. Empty when there is none, or a broken one, which is reported.
[[nodiscard]] PreviousExport loadPreviousExportBase(ExportContext& context);

/// Points the unchanged records of `context.resources` at the files that the previous export left, and deletes all
/// else in the resource folder, the base first: a folder without one is no export to anybody. Follows
/// `findResourcesToExport`.
[[nodiscard]] bool deleteUnneededAtlasses(ExportContext& context, const PreviousExport& previous);

} // namespace tessarine::exporting
