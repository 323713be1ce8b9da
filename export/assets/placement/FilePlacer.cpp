/*
 * Lists the files of the export in the file table and then gives them their final names on disk.
 * Registration comes first, because it measures and hashes files under their present names and the
 * moves work from its entries. Masks are renamed and moved into the pack of their image in both
 * modes; in release mode textures, sounds, videos, particle files and configs follow under
 * numbered names. Paths are built from the table's entries, so the table and the disk have to
 * change together. A failed move is reported and ends the work.
 */
#include "export/assets/placement/FilePlacer.h"

#include "common/files/qt/QtFiles.h"
#include "common/formats/pictures/PictureFile.h"
#include "export/assets/state/ExportPaths.h"
#include "export/assets/state/FileWork.h"

namespace tessarine::exporting {

namespace {

void registerAtlasImage(ExportContext& context, const level::ImageResourceInfo& picture, const QString& name) {
    ExportFile& file = context.state.files.add(FileKind::Texture, {.name = name,
                                                                   .pack = picture.pack,
                                                                   .dynamic = picture.dyn,
                                                                   .carriedOver = !picture.standalone,
                                                                   .quality = picture.quality,
                                                                   .optimization = picture.optimization});
    // The pack was already passed in above, so this matters when `add` hands back an entry that
    // differs from it: one still in pack 0 takes the pack of the present record.
    if (file.pack == 0)
        file.pack = picture.pack;
}

void registerTextures(ExportContext& context) {
    const level::ResourceBase& base = context.state.exported;
    for (const level::ImageResourceInfo& image : base.images)
        registerAtlasImage(context, image, image.fileName());
    for (const level::AnimationResourceInfo& animation : base.animations) {
        for (const level::ImageResourceInfo& frame : animation.frames)
            registerAtlasImage(context, frame, animation.frameFileName(frame));
    }
    for (const level::ModelResourceInfo& model : base.models)
        registerAtlasImage(context, model.texture, model.texture.fileName());

    // A second pass, since the path is built from the entry, whose pack a later record may still
    // set.
    for (int row = 0; row < context.state.files.count(FileKind::Texture); ++row) {
        ExportFile& file = context.state.files.at(FileKind::Texture, row);
        const QString path = packFilePath(context.exportResourceDir, file);
        // An invalid size of -1 x -1 becomes 0 x 0.
        file.size = pictureSize(path).expandedTo({0, 0});
        if (file.dynamic)
            file.hash = level::getFileMd5(path);
    }
}

void registerOtherFiles(ExportContext& context) {
    const auto add = [&](FileKind kind, const level::BaseResourceInfo& record, int pack, bool dynamic = false) {
        ExportFile file{.name = record.fileName(), .pack = pack, .dynamic = dynamic, .carriedOver = !record.standalone};
        // The hash goes into the name in `moveToRoot`, which runs in release mode alone, so other
        // exports are spared reading these files.
        if (dynamic && context.settings.releaseMode)
            file.hash = level::getFileMd5(packFilePath(context.exportResourceDir, file));
        context.state.files.add(kind, file);
    };
    const level::ResourceBase& base = context.state.exported;
    for (const level::SoundResourceInfo& sound : base.sounds)
        add(FileKind::Sound, sound, sound.pack, sound.dyn);
    for (const level::VideoResourceInfo& video : base.videos)
        add(FileKind::Video, video, video.pack, video.dyn);
    for (const level::FontResourceInfo& font : base.fonts)
        add(FileKind::Font, font, font.pack);
    for (const level::ConfigResourceInfo& config : base.configs)
        add(FileKind::Config, config, config.pack);
    // A particle image shares the pack of its particles and gets an entry of its own only if it
    // names a source.
    for (const level::MagicPaticlesResourceInfo& particles : base.particles) {
        add(FileKind::ParticleConfig, particles, particles.pack);
        if (!particles.particleImage.src.isEmpty())
            add(FileKind::ParticleImage, particles.particleImage, particles.pack);
    }
}

// With number 12, "hero.png" becomes "12_hero.png". A dynamic file gives up its own name for its
// hash: with the hash "ab12" it becomes "12_ab12.png", and without a hash "12.png". A name without
// a dot gets no suffix then.
QString numberedName(const ExportFile& file, int number) {
    const QString name = namePart(file.name);
    if (!file.dynamic)
        return QString::number(number) + '_' + name;
    const int dot = name.lastIndexOf('.');
    return QString::number(number) + (file.hash.isEmpty() ? "" : "_") + file.hash +
           (dot < 0 ? QString() : name.mid(dot));
}

/// An update in place finds numbers taken by the files that it has carried over.
QString freeNumberedName(const ExportContext& context, const ExportFile& file, int number) {
    const auto isTaken = [&](const QString& name) {
        // The file's own present name does not count as taken, or a file that already has the
        // right name would be pushed on to the next number.
        return name != file.name &&
               QFileInfo::exists(packFilePath(context.exportResourceDir, {.name = name, .pack = file.pack}));
    };
    // If "3_a.png" exists, "4_a.png" is tried next. The caller's count does not move along, so two
    // files may share a number; it is the whole name that must be free within the pack.
    while (isTaken(numberedName(file, number)))
        ++number;
    return numberedName(file, number);
}

bool placeMasks(ExportContext& context) {
    FileTable& files = context.state.files;
    for (int row = 0; row < files.count(FileKind::Mask); ++row) {
        ExportFile& mask = files.at(FileKind::Mask, row);
        // The source path has to be taken before the pack and the name change below. It leaves the
        // pack at its default, as masks are looked for there first.
        const QString source = packFilePath(context.exportResourceDir, {.name = mask.name});
        // The pack is set before the new name is chosen, so that the search for a free name looks
        // in the folder the mask is going to.
        mask.pack = context.state.exported.images.value(mask.imageId).pack;
        files.rename(FileKind::Mask, row, freeNumberedName(context, mask, files.fileId(FileKind::Mask, row)));
        // A missing mask file is no failure: its entry keeps the new pack and name, and just the
        // move is left out.
        if (!QFileInfo::exists(source))
            continue;
        if (const Status moved = moveExportFile(source, packFilePath(context.exportResourceDir, mask)); !moved)
            return context.reporter.fail(reasonOf(moved));
    }
    return true;
}

/// The textures that keep their names although they lie in a folder: that of an animation at the top of the base.
QSet<QString> framesThatStay(const level::ResourceBase& base) {
    QSet<QString> names;
    for (const level::AnimationResourceInfo& animation : base.animations) {
        for (const level::ImageResourceInfo& frame : animation.frames) {
            // The names must be built with `frameFileName`, as in `registerTextures`, or they
            // would not match the table's entries.
            if (animation.dir.isEmpty())
                names.insert(animation.frameFileName(frame));
        }
    }
    return names;
}

/// The numbers in the names go on from `numbersBefore`; they are not the file numbers.
bool moveToRoot(ExportContext& context, FileKind kind, int numbersBefore) {
    const QSet<QString> staying = kind == FileKind::Texture ? framesThatStay(context.state.exported) : QSet<QString>();
    QHash<QString, QString> newNames;
    int number = numbersBefore;
    for (const ExportFile& file : context.state.files.rows(kind)) {
        // Counted before the skips below, so a file's number depends on its row alone: with 40
        // numbers before, the third row starts from 43 even if the first two stay where they are.
        ++number;
        const bool inPlace = kind == FileKind::Texture && (!file.name.contains('/') || staying.contains(file.name));
        // Carried-over files are left alone. A dynamic texture is moved even when its place is
        // right, because its name has to take on the hash.
        if (file.carriedOver || (inPlace && !file.dynamic))
            continue;
        const QString name = freeNumberedName(context, file, number);
        const Status moved = moveExportFile(packFilePath(context.exportResourceDir, file),
                                            packFilePath(context.exportResourceDir, {.name = name, .pack = file.pack}));
        if (!moved)
            return context.reporter.fail(reasonOf(moved));
        newNames.insert(file.name, name);
    }
    // The new names are applied after the loop, so the rows it walks and the old names it compares
    // do not change under it.
    context.state.renameFiles(kind, newNames);
    return true;
}

} // namespace

bool moveAtlasses(ExportContext& context) {
    registerTextures(context);
    registerOtherFiles(context);
    if (!placeMasks(context))
        return false;
    // Outside release mode the files other than masks keep their names, and the table is complete
    // at this point.
    if (!context.settings.releaseMode)
        return true;

    // With 40 textures, 5 sounds, 2 videos and 1 font, sounds start at 41, videos and particle
    // configs both at 46, and configs at 49. Fonts take up numbers but are not moved. The ranges
    // may overlap, since `freeNumberedName` keeps the names apart. The chain stops at the first
    // kind that fails.
    const FileTable& files = context.state.files;
    const int textures = files.count(FileKind::Texture);
    const int withSounds = textures + files.count(FileKind::Sound);
    return moveToRoot(context, FileKind::Texture, 0) && moveToRoot(context, FileKind::Sound, textures) &&
           moveToRoot(context, FileKind::Video, withSounds) &&
           moveToRoot(context, FileKind::ParticleConfig, withSounds) &&
           moveToRoot(context, FileKind::ParticleImage, withSounds + files.count(FileKind::ParticleConfig)) &&
           moveToRoot(context, FileKind::Config,
                      withSounds + files.count(FileKind::Video) + files.count(FileKind::Font));
}

} // namespace tessarine::exporting
