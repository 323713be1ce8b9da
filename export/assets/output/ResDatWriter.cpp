/*
 * Packs the exported files of each pack into its "res.dat" and deletes the loose originals.
 * `packAllResourcesRelease` first takes out the pictures that a browser loads itself, then lists
 * the entries of a pack and writes its container. `staysLoose` decides what is left out, and the
 * file table supplies names, pack numbers and slots. Marking the pictures has to come first,
 * because the listing reads the `external` flag that it sets.
 */
#include "export/assets/output/ResDatWriter.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/ResourcePack.h"
#include "export/assets/state/ExportPaths.h"
#include "export/assets/state/FileWork.h"
#include "project/model/Messages.h"

namespace tessarine::exporting {

using level::Message;
using level::message;

namespace {

struct Packer {
    FileKind kind;
    const char* operation;
};

/// In the order of their bytes in a container.
constexpr Packer kPackers[] = {{FileKind::Texture, "packImage"},         {FileKind::Mask, "packMask"},
                               {FileKind::Alpha, "packAlpha"},           {FileKind::Sound, "packSound"},
                               {FileKind::Video, "packVideo"},           {FileKind::ParticleConfig, "packPartConfig"},
                               {FileKind::ParticleImage, "packPartImg"}, {FileKind::Font, "packFont"},
                               {FileKind::Config, "packConfig"},         {FileKind::Asset, "packAssets"}};
constexpr int kResourceBaseSlot = 0;

struct PackEntry {
    QString path;
    int slot;
    const char* operation;
    /// The project may lack it, which has been reported.
    bool optional = false;
};

/// A browser loads these by itself.
bool isForBrowserAlone(const ExportSettings& settings, const ExportFile& texture) {
    const QString suffix = QFileInfo(texture.name).suffix();
    // The suffix is compared case-sensitively, so "a.PNG" is packed. A texture that stays loose
    // anyway is not counted, which also keeps one already marked external from being renamed
    // again.
    return settings.platformTypeId == platform::kWeb && settings.dontPackExternalResources &&
           !staysLoose(settings, texture) && (suffix == "png" || suffix == "jpg");
}

std::vector<PackEntry> entriesOf(const ExportContext& context, const QString& resourceFolder, int pack) {
    const FileTable& files = context.state.files;
    std::vector<PackEntry> entries;
    // Walks the kinds in packing order and the rows within each kind, so the entries come out in
    // the order in which they are added to the container.
    for (const auto& [kind, operation] : kPackers) {
        for (int row = 0; row < files.count(kind); ++row) {
            const ExportFile& file = files.rows(kind)[row];
            // The Viewer plays every other video, even an ".OGV", from a file alone.
            if (file.pack != pack || staysLoose(context.settings, file) ||
                (kind == FileKind::Video && !file.name.endsWith(".ogv")))
                continue;
            // An asset's name is used as its path as it stands; the other kinds are looked up
            // below the resource folder.
            const QString path = kind == FileKind::Asset ? file.name : packFilePath(resourceFolder, file);
            entries.push_back({path, files.fileId(kind, row), operation, kind == FileKind::Mask});
        }
    }
    if (!context.state.currentPackVovaPath.isEmpty())
        entries.push_back({context.state.currentPackVovaPath, kResourceBaseSlot, "packAssets"});
    return entries;
}

/// The files are deleted only once the container is whole.
bool writeContainer(ExportContext& context, const QString& folder, const std::vector<PackEntry>& entries) {
    const QString path = folder + "/res.dat";
    const auto fail = [&](const Status& status) {
        writeLog(kFailureLogLevel,
                 QString("ProjectDataManager::createPackedResourcesFile can't open file %1").arg(path));
        return context.reporter.fail(message(Message::PackedResourcesNotCreated).arg(path) + '\n' + reasonOf(status));
    };
    if (const Status made = makeFolder(folder); !made)
        return fail(made);
    context.reporter.start(message(Message::PackingResources), static_cast<int>(entries.size()));
    // Sized for the whole file table and not for this pack, since the slots come from kind and
    // row, whatever the pack.
    ResourcePackWriter writer(toPath(path), context.state.files.totalCount());
    for (const PackEntry& entry : entries) {
        const bool exists = QFileInfo(entry.path).isFile();
        if (!exists)
            writeLog(kFailureLogLevel,
                     QString("ProjectDataManager::%1 can't open file %2").arg(entry.operation, entry.path));
        // A missing mask leaves its slot unfilled. Another missing file is still handed to the
        // writer, whose status decides whether packing goes on.
        if (!exists && entry.optional)
            continue;
        if (const Status added = writer.addFile(entry.slot, toPath(entry.path)); !added)
            return fail(added);
        // Stopping here comes before the commit and the deletions, so the source files are still
        // there.
        if (!context.reporter.proceed())
            return false;
    }
    if (const Status committed = writer.commit(); !committed)
        return fail(committed);
    // The container is committed by now, so an original that cannot be removed is logged and the
    // pack still counts as written.
    for (const PackEntry& entry : entries) {
        if (!removeFile(entry.path))
            writeLog(kFailureLogLevel,
                     QString("ProjectDataManager::packAllResourcesRelease can't remove file %1").arg(entry.path));
    }
    return true;
}

} // namespace

bool staysLoose(const ExportSettings& settings, const ExportFile& file) {
    // With packing on, a dynamic file stays loose unless dynamic resources are packed too, and an
    // external one stays loose in either case.
    return !settings.packResources || file.external || (file.dynamic && !settings.packDynamicResources);
}

void keepImagesExternal(ExportContext& context, const QString& resourceFolder) {
    QHash<QString, QString> newNames;
    for (int row = 0; row < context.state.files.count(FileKind::Texture); ++row) {
        ExportFile& file = context.state.files.at(FileKind::Texture, row);
        if (!isForBrowserAlone(context.settings, file))
            continue;
        file.external = true;
        // A dynamic picture is marked external but keeps its name and gets no hash here.
        if (file.dynamic)
            continue;
        const QString path = packFilePath(resourceFolder, file);
        const QString hash = level::getFileMd5(path);
        // The row keeps names apart when two pictures have the same content: row 6 gives "7_", the
        // digest and the suffix.
        const QString name = QString("%1_%2.%3").arg(row + 1).arg(hash, QFileInfo(file.name).suffix());
        // If the move fails, the picture keeps its old name and stays external.
        if (moveExportFile(path, folderPart(path) + name)) {
            file.hash = hash;
            newNames.insert(file.name, folderPart(file.name) + name);
        }
    }
    // Applied after the loop, in one step, from the old names collected there.
    context.state.renameFiles(FileKind::Texture, newNames);
}

bool packAllResourcesRelease(ExportContext& context, const QString& resourceFolder) {
    keepImagesExternal(context, resourceFolder);
    const int onlyPack = context.state.currentPackNumber;
    // A negative pack number stands for all used packs. They are written in ascending order, and
    // the first failure stops the rest, leaving earlier containers in place.
    return std::ranges::all_of(onlyPack >= 0 ? std::set{onlyPack} : context.state.usedPackIds, [&](int pack) {
        return writeContainer(context, packFolder(resourceFolder, pack), entriesOf(context, resourceFolder, pack));
    });
}

} // namespace tessarine::exporting
