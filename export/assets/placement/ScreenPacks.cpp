/*
 * Moves the exported files of images, animations, models, sounds, videos, particles and configs
 * into one folder per pack, and notes the pack in each record. The pack number comes from the
 * selection's map under the resource's id, except for a picture on an atlas page, which goes by
 * the pack already in its record, so that has to be filled in before. PackMover walks the record
 * maps one kind after another, and every kind ends in `move`, which sets the record, collects the
 * pack id and moves the file. The first failure or a cancel ends the walk.
 */
#include "export/assets/placement/ScreenPacks.h"

#include "common/files/qt/QtFiles.h"
#include "export/assets/state/ExportPaths.h"
#include "export/assets/state/FileWork.h"
#include "project/model/Messages.h"

namespace tessarine::exporting {

namespace {

/// Moves files into the folders of their packs, until the first failure.
class PackMover {
public:
    explicit PackMover(ExportContext& context) : m_context(context), m_base(context.state.exported) {}

    bool moveAll() {
        return each(m_base.images, [&](auto& image, int pack) { return movePicture(image, image.fileName(), pack); }) &&
               each(m_base.animations, [&](auto& animation, int pack) { return moveFrames(animation, pack); }) &&
               each(m_base.models, [&](auto& model, int pack) { return moveModel(model, pack); }) &&
               eachFile(m_base.sounds) && eachFile(m_base.videos) &&
               each(m_base.particles, [&](auto& particles, int pack) { return moveParticles(particles, pack); }) &&
               eachFile(m_base.configs);
    }

private:
    template <typename Records, typename Move>
    bool each(Records& records, Move move) {
        for (auto record = records.begin(); record != records.end(); ++record) {
            // An id that the map lacks gives 0, which means no pack. The reporter is asked after
            // each record, so a cancel takes effect between two files.
            if (!move(*record, m_context.state.selection.resourcePackMap.value(record.key())) ||
                !m_context.reporter.proceed())
                return false;
        }
        return true;
    }

    template <typename Records>
    bool eachFile(Records& records) {
        return each(records, [&](auto& record, int pack) { return move(record, record.fileName(), pack); });
    }

    /// A file that is gone has been moved for another record.
    bool move(level::BaseResourceInfo& record, const QString& name, int pack) {
        // Zero, a negative number and the largest int all mean no pack: the record gets 0 and its
        // file stays where it is.
        record.pack = pack > 0 && pack < std::numeric_limits<int>::max() ? pack : 0;
        if (record.pack == 0)
            return true;
        // Noted before the file is looked for, because the record refers to this pack even if the
        // file has already been moved.
        m_context.state.usedPackIds.insert(pack);
        const QString source = packFilePath(m_context.exportResourceDir, {.name = name});
        if (!QFileInfo(source).isFile())
            return true;
        const Status moved =
            moveExportFile(source, packFilePath(m_context.exportResourceDir, {.name = name, .pack = pack}));
        return moved || m_context.reporter.fail(reasonOf(moved));
    }

    /// A picture in an atlas goes where its page goes.
    bool movePicture(level::ImageResourceInfo& picture, const QString& name, int pack) {
        return move(picture, name, picture.placed ? picture.pack : pack);
    }

    // Each frame settles its own pack, and the animation takes over that of the last one moved.
    // Without frames its pack stays as it was.
    bool moveFrames(level::AnimationResourceInfo& animation, int pack) {
        for (level::ImageResourceInfo& frame : animation.frames) {
            if (!movePicture(frame, animation.frameFileName(frame), pack))
                return false;
            animation.pack = frame.pack;
        }
        return true;
    }

    // The texture is the one file moved for a model, so the model takes the pack that the texture
    // ended up with, be it the atlas page's or the selection's.
    bool moveModel(level::ModelResourceInfo& model, int pack) {
        const bool moved = movePicture(model.texture, model.texture.fileName(), pack);
        model.pack = model.texture.pack;
        return moved;
    }

    // Both files follow the pack of the particles' own id; the picture is not looked up by itself.
    bool moveParticles(level::MagicPaticlesResourceInfo& particles, int pack) {
        return move(particles, particles.fileName(), pack) &&
               move(particles.particleImage, particles.particleImage.fileName(), pack);
    }

    ExportContext& m_context;
    level::ResourceBase& m_base;
};

} // namespace

bool packScreens(ExportContext& context) {
    context.reporter.start(level::message(level::Message::PackingScreens), 0);
    if (!context.state.screenPacksUsed)
        return true;
    // The result is kept until the folder has been tidied, which happens after a failed move as
    // well.
    const bool moved = PackMover(context).moveAll();
    tidyFolder(context.exportResourceDir);
    return moved;
}

} // namespace tessarine::exporting
