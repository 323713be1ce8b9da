/*
 * Carries an atlas plan through to page files and changed records. The stages of build() rely on
 * their order: loose containers rename their files, the sets are laid out from picture sizes, the
 * pages are drawn, the records are pointed at them, the packed source files are deleted, and what
 * stayed single is padded. Layout and recording both look pictures up by the path that a record
 * gives, so a record must keep its name between the two. A failed layout, drawing or padding ends
 * the run, and the stages before it are not undone.
 */
#include "export/assets/atlases/AtlasBuilder.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/pictures/PictureFile.h"
#include "export/assets/atlases/AtlasPlanner.h"
#include "export/assets/atlases/PageLayout.h"
#include "export/assets/packing/PageImages.h"
#include "export/assets/resources/PictureMemory.h"
#include "export/assets/resources/PictureSizes.h"
#include "export/assets/selection/ResourceSelection.h"
#include "export/assets/state/ExportPaths.h"
#include "export/assets/state/FileWork.h"
#include "project/model/Messages.h"
#include "project/storage/resources/TextureRules.h"

namespace tessarine::exporting {

using level::ImageResourceInfo;
using level::Message;
using level::message;

namespace {

constexpr int kUsualPageSide = 2048;

/// An image, a frame or a model's texture among the exported records.
struct Picture {
    // Points into the exported resource base, so it holds only while no record is added or removed
    // there.
    ImageResourceInfo* record;
    QString path;
};

struct PackedSet {
    // Points into the plan that is local to build(), so a PackedSet is of use only while build()
    // runs.
    const AtlasSet* set;
    QString atlasName;
    std::vector<AtlasPage> pages;
};

/// The smallest square that holds each frame, and together those that must be, and no less than is usual.
QSize pageSizeFor(const std::vector<AtlasFrame>& frames, const QSet<int>& onePageIds) {
    // Frames that may spread over pages count one by one, those of a one-page resource as a group.
    // If one frame needs a side of 4096 and a group 16384, the maximum is 16384 and the cap makes
    // it 8192; selecting() in layOut() then decides whether the frames fit.
    int side = kUsualPageSide;
    std::map<int, std::vector<AtlasFrame>> together;
    for (const AtlasFrame& frame : frames) {
        if (onePageIds.contains(frame.imageId))
            together[frame.imageId].push_back(frame);
        else
            side = std::max(side, AtlasPacker::sideForAll({frame}));
    }
    for (const auto& [id, group] : together)
        side = std::max(side, AtlasPacker::sideForAll(group));
    side = std::min(side, kLargestPageSide);
    return {side, side};
}

Message failureOf(AtlasSet::Kind kind) {
    static const std::map<AtlasSet::Kind, Message> messages{
        {AtlasSet::Kind::Container, Message::SelectingFailedForContainer},
        {AtlasSet::Kind::SharedScene, Message::SelectingFailedForScene},
        {AtlasSet::Kind::Screen, Message::SelectingFailedForScreen},
        {AtlasSet::Kind::Group, Message::SelectingFailedForMode}};
    // at() throws for a kind without an entry, so a new AtlasSet::Kind needs a message here too.
    return messages.at(kind);
}

/// A container may lie in a sub-folder, but its name becomes part of file names. That of a stranger's picture may lead
/// out of the build.
QString asFileName(QString name) {
    // Different names can become equal here, as "a/b" and "a_b" do. For atlases takeAtlasName()
    // tells them apart again.
    return name.replace('/', '_').replace('\\', '_');
}

/// Points the record from its own file to its place on a page.
void place(ImageResourceInfo& record, const AtlasFrame& frame) {
    // Worked out before tx and ty are overwritten below. Any rotation but 0 counts as a quarter
    // turn clockwise, where the bottom edge of the frame becomes its left one: with a frame height
    // of 100, tx 10, ty 20 and ch 30 the offset is (100 - 20 - 30, 10) = (50, 10). On a page
    // position of (200, 300) that gives tx 250 and ty 310.
    const QPoint inFrame = frame.rotation == 0 ? QPoint(record.tx, record.ty)
                                               : QPoint(frame.size.height() - record.ty - record.ch, record.tx);
    record.tx = frame.placedRect.x() + inFrame.x();
    record.ty = frame.placedRect.y() + inFrame.y();
    record.r = frame.rotation;
    // removePackedFiles() and padSingles() tell packed records from single ones by this flag.
    record.placed = true;
    record.dir.clear();
}

/// Carries out an atlas plan. Pages are laid out from sizes alone, and then all drawn at once.
class AtlasBuilder {
public:
    AtlasBuilder(ExportContext& context, ColorCorrosion corrosion)
        : m_context(context), m_reporter(context.reporter), m_base(context.state.exported),
          m_folder(context.exportResourceDir), m_corrosion(corrosion) {}

    bool build() {
        m_log.open(m_context.exportFolder + "packingLog.txt");
        // Of an atlas that was carried over, any page may be all that is left.
        for (const QString& page : QDir(m_folder).entryList({"*_[0-9][0-9][0-9][0-9].png"}, QDir::Files))
            m_atlasNames.insert(page.left(page.lastIndexOf('_')));
        // Planning also writes container settings into the exported records, so the steps below
        // already see them.
        const AtlasPlan plan = planAtlases(m_context);
        for (const auto& [container, ids] : plan.looseContainers)
            nameAfterContainer(container, ids);
        // Drawing starts only after the last set has been laid out, so a set that does not fit
        // ends the build before any page is written.
        if (!std::ranges::all_of(plan.sets, [&](const AtlasSet& set) { return layOut(set); }) || !drawPages())
            return false;
        for (const PackedSet& packed : m_packed)
            recordSet(packed);
        // Waits for the records of the last set, because whether a file may go depends on the
        // placed flags of them all.
        removePackedFiles();
        // Left-over resources are logged but do not fail the export. Whatever is not an animation
        // is called an image here, a model too.
        for (const int id : plan.unprocessed)
            m_log.writeLine(QString("%1 resource with id=%2 not processed!")
                                .arg(m_base.animations.contains(id) ? "Animation" : "Image")
                                .arg(id));
        // Padding rewrites picture files, so it has to wait until the pages have been drawn from
        // them.
        if (!padSingles(plan.singles))
            return false;
        // Comes after padSingles(), which still asks the animations for the file names of their
        // frames.
        for (level::AnimationResourceInfo& animation : m_base.animations) {
            if (animation.placed)
                animation.dir = animation.name = QString();
        }
        tidyFolder(m_folder);
        return true;
    }

private:
    // Gives one picture for an image or a model and one per frame for an animation; an unknown id
    // gives none. The tables are tried in this order and the first that holds the id wins. Paths
    // are built from the present state of the records, so they can differ after a record was
    // renamed or placed.
    std::vector<Picture> picturesOf(int id) {
        std::vector<Picture> pictures;
        const auto add = [&](ImageResourceInfo& record, const QString& name) {
            pictures.push_back({&record, m_folder + '/' + name});
        };
        if (const auto image = m_base.images.find(id); image != m_base.images.end()) {
            add(*image, image->fileName());
        } else if (const auto animation = m_base.animations.find(id); animation != m_base.animations.end()) {
            for (ImageResourceInfo& frame : animation->frames)
                add(frame, animation->frameFileName(frame));
        } else if (const auto model = m_base.models.find(id); model != m_base.models.end()) {
            add(model->texture, model->texture.fileName());
        }
        return pictures;
    }

    // Moves each file within its folder and lets the records follow. For the container "ui/menu"
    // the source "ok.png" becomes "ui_menu_ok.png".
    void nameAfterContainer(const level::ContainerInfo& container, const QList<int>& ids) {
        QSet<QString> moved;
        for (const int id : ids) {
            for (const auto& [record, path] : picturesOf(id)) {
                const QString name = asFileName(container.name + '_' + record->src);
                // Several records may share a file. The first one moves it, and the later ones
                // find the old path in `moved` and just take the new name. If the move fails, the
                // record keeps its old name and settings.
                if (!moved.contains(path) && !moveExportFile(path, folderPart(path) + name))
                    continue;
                moved.insert(path);
                record->src = name;
                record->quality = container.quality;
                record->optimization = container.optimization;
            }
        }
    }

    // Finds a name that neither this run nor a page already in the folder uses, so that
    // carried-over pages are not overwritten. Suffixes pile up: if "menu" is taken it tries
    // "menu_0", then "menu_0_1". A group with the number 3 starts from "tm3".
    QString takeAtlasName(const AtlasSet& set) {
        QString name = set.kind == AtlasSet::Kind::Group ? QString("tm" + set.owner) : asFileName(set.owner);
        for (int k = 0; m_atlasNames.contains(name); ++k)
            name += QString("_%1").arg(k);
        m_atlasNames.insert(name);
        return name;
    }

    // Measures the pictures of a set, checks that they fit and distributes them over pages.
    // Nothing is drawn here; the result waits in m_packed for drawPages() and recordSet().
    bool layOut(const AtlasSet& set) {
        std::vector<AtlasFrame> frames;
        QSet<int> onePageIds;
        for (const int id : set.ids) {
            // The mapping of a model's texture coordinates knows no turn.
            for (const auto& [record, path] : picturesOf(id))
                frames.push_back(AtlasFrame::fromFile(path, id, !record->rm && !m_base.models.contains(id)));
            // Such an animation must have its frames on one page, which affects both the page size
            // and the layout.
            if (const auto* animation = level::findRecord(m_base.animations, id); animation && animation->alwaysOne)
                onePageIds.insert(id);
        }
        // A valid size from the container or the settings is binding; only without one is the size
        // derived from the frames.
        const AtlasPacker packer(set.pageSize.isValid() ? set.pageSize : pageSizeFor(frames, onePageIds));
        // layOutPages() expects frames that have passed this check. The usages go in as a callback
        // because finding them walks the layout.
        if (const Status fits = packer.selecting(frames, [&](int id) { return usagesOf(id); }); !fits)
            return refuse(set, reasonOf(fits));
        const bool square = needsSquareTextures(m_context.settings.platformTypeId, set.quality, set.optimization);
        auto pages =
            layOutPages(packer, std::move(frames), square ? PackMode::ShrinkSquare : PackMode::ShrinkRect, onePageIds);
        if (!pages)
            return refuse(set, reasonOf(pages));
        // The name is taken only now, so a refused set uses none up.
        m_packed.push_back({&set, takeAtlasName(set), std::move(*pages)});
        return m_reporter.proceed();
    }

    // Describes where a resource is used, for the message about a picture that does not fit. It
    // reads the project's record and not the exported one, whose source nameAfterContainer() may
    // have changed.
    [[nodiscard]] QString usagesOf(int id) const {
        QString text;
        if (const auto* image = level::findRecord(m_context.resources.base.images, id))
            text = QString("\nimage id=%1, dir=%2, src=%3").arg(QString::number(id), image->dir, image->src);
        for (const QString& line : findResourceReferences(m_context.document.currentLayout(), id))
            text += '\n' + line;
        return text;
    }

    // Gives the reason to the report and to the prompt, and then fails the export with a message
    // that names the kind and owner of the set.
    bool refuse(const AtlasSet& set, const QString& why) {
        m_reporter.logReport(ReportLevel::Critical, why);
        m_reporter.host().prompts().critical(AtlasPacker::kSelectingTitle, why);
        return m_reporter.fail(message(failureOf(set.kind)).arg(set.owner));
    }

    bool drawPages() {
        // The pages of all sets go into one list, so that small sets do not leave cores idle. The
        // pointers lead into m_packed, which must not change until the drawing is done.
        std::vector<std::pair<QString, const AtlasPage*>> pages;
        for (const PackedSet& packed : m_packed) {
            for (const AtlasPage& page : packed.pages)
                pages.emplace_back(packed.atlasName, &page);
        }
        m_reporter.start(message(Message::ProcessingTextures), static_cast<int>(pages.size()));
        return runOnAllCores(m_reporter, pages.size(), [&](std::size_t index) {
            const auto& [name, page] = pages[index];
            // Held until the page is saved, and sized by the page and not by its pictures.
            const PictureMemory memory(page->size());
            return savePages({*page}, m_folder, name, m_corrosion);
        });
    }

    // Points the records of a set at their pages and gives them its settings. It needs the paths
    // that layOut() saw, so nothing may rename these records in between.
    void recordSet(const PackedSet& packed) {
        const AtlasSet& set = *packed.set;
        const bool isContainer = set.kind == AtlasSet::Kind::Container;
        // An occupancy of 0.8734 is logged as "87.34%".
        for (const AtlasPage& page : packed.pages)
            m_log.writeLine(pageFileName(isContainer ? set.owner : packed.atlasName, page.index()) +
                            (set.kind == AtlasSet::Kind::SharedScene ? "=  " : "= ") +
                            QString::number(page.occupancy() * 100, 'f', 2) + '%');
        // A multi-hash, because frames of one animation may share a file and then have the same
        // key. It is filled before the loop below, which changes the names that the paths are
        // built from.
        QMultiHash<QString, ImageResourceInfo*> recordsOfPath;
        for (const int id : set.ids) {
            for (const auto& [record, path] : picturesOf(id))
                recordsOfPath.insert(QString::number(id) + path, record);
        }
        for (const AtlasPage& page : packed.pages) {
            if (isContainer)
                m_log.writeLine(QString("container: %1 at %2").arg(packed.atlasName, QString::number(page.index())));
            const int pack = packOf(page, isContainer);
            // Read before the loop, which may overwrite the flags it looks at.
            const bool dynamic = holdsDynamicImage(page);
            for (const AtlasFrame& frame : page.frames()) {
                // take() removes the entry, so a second frame with the same id and path gets the
                // next record and not the same one again. A frame without an entry would give a
                // null pointer here.
                ImageResourceInfo& record = *recordsOfPath.take(QString::number(frame.imageId) + frame.path);
                place(record, frame);
                record.src = pageFileName(packed.atlasName, page.index());
                record.pack = pack;
                record.quality = set.quality;
                record.optimization = set.optimization;
                // On a page of a shared scene one dynamic image makes the records of the whole
                // page dynamic. In other sets they keep their own flag.
                if (set.kind == AtlasSet::Kind::SharedScene)
                    record.dyn = dynamic;
                // One packed frame is enough to mark the animation as placed, and build() then
                // clears its folder and name.
                if (const auto animation = m_base.animations.find(frame.imageId);
                    animation != m_base.animations.end()) {
                    animation->pack = pack;
                    animation->placed = true;
                }
                // The record now names the page, so the path of the source file is kept from the
                // frame.
                m_packedFiles.insert(frame.path);
            }
        }
    }

    /// A second record of the same file may have kept it as a texture of its own.
    void removePackedFiles() {
        // If images 7 and 9 use the same file and only 7 was packed, the record of 9 is not placed
        // and takes the path off the list.
        for (const int id : m_context.state.selection.images) {
            for (const auto& [record, path] : picturesOf(id)) {
                if (!record->placed)
                    m_packedFiles.remove(path);
            }
        }
        for (const QString& path : std::as_const(m_packedFiles)) {
            // A file that cannot be deleted is logged, and the export goes on.
            if (!removeFile(path))
                writeLog(kFailureLogLevel, QString("ProjectDataManager can't remove file %1").arg(path));
        }
    }

    /// The smallest pack that needs a picture of the page.
    int packOf(const AtlasPage& page, bool logged) {
        // Without screen packs the result is 0 at once, and no image is logged. Otherwise the
        // search starts at the largest int and stops at 0: packs 3, 1, 2 give 1, while 3, 0, 2
        // give 0 without a look at the third. A resource that the map lacks counts as pack 0.
        int smallest = m_context.state.screenPacksUsed ? std::numeric_limits<int>::max() : 0;
        for (auto frame = page.frames().begin(); frame != page.frames().end() && smallest != 0; ++frame) {
            const int pack = m_context.state.selection.resourcePackMap.value(frame->imageId);
            if (logged)
                m_log.writeLine(QString("image ID %1 packID %2").arg(frame->imageId).arg(pack));
            smallest = std::min(smallest, pack);
        }
        return smallest;
    }

    // Asks images alone; the flags of animation frames and model textures do not count.
    [[nodiscard]] bool holdsDynamicImage(const AtlasPage& page) const {
        return std::ranges::any_of(page.frames(), [&](const AtlasFrame& frame) {
            const auto* image = level::findRecord(m_base.images, frame.imageId);
            return image && image->dyn;
        });
    }

    // Pads the files of images and animation frames that are not on a page, which are more than
    // the `singles`: those are extended to a texture's size as well, the others just follow the
    // size rule.
    bool padSingles(const QList<int>& singles) {
        struct Padding {
            bool extended;
            bool square;
        };
        const ExportSettings& settings = m_context.settings;
        const QSet<int> extended(singles.begin(), singles.end());
        // Keyed by path, so a file that several records share is one task, and no two cores work
        // on the same file.
        QMap<QString, Padding> paddings;
        for (const int id : m_base.images.keys() + m_base.animations.keys()) {
            for (const auto& [record, path] : picturesOf(id)) {
                const auto [quality, optimization] = settings.orOwn(record->quality, record->optimization);
                if (!record->placed)
                    paddings.insert(path, {extended.contains(id),
                                           needsSquareTextures(settings.platformTypeId, quality, optimization)});
            }
        }
        const QStringList paths = paddings.keys();
        m_reporter.start(message(Message::ProcessingTextures), paths.size());
        return runOnAllCores(m_reporter, paths.size(), [&](std::size_t index) {
            const QString& path = paths.at(static_cast<int>(index));
            const Padding padding = paddings.value(path);
            // The size rule goes first because it pads at least as far: no JPEG is encoded twice.
            if (Status padded = setImageSizePower2(path, padding.square); !padded || !padding.extended)
                return padded;
            // The size is read anew from the file, because the step above may have enlarged it.
            return extendPicture(path, level::getTextureSize(pictureSize(path)));
        });
    }

    ExportContext& m_context;
    ExportReporter& m_reporter;
    level::ResourceBase& m_base;
    const QString m_folder;
    ColorCorrosion m_corrosion;
    ExportLog m_log;
    // Names in use, both by pages found in the folder and by sets laid out in this run.
    QSet<QString> m_atlasNames;
    std::vector<PackedSet> m_packed;
    // Source files that were drawn onto pages. removePackedFiles() spares those that a single
    // record still needs.
    QSet<QString> m_packedFiles;
};

} // namespace

// An empty selection counts as success and leaves the folder alone, so no packing log is written
// then.
bool createTextureAtlasses(ExportContext& context, bool colorCorrosion) {
    context.reporter.start(message(Message::ProcessingTextures), 0);
    return context.state.selection.images.isEmpty() ||
           AtlasBuilder(context, colorCorrosion ? ColorCorrosion::On : ColorCorrosion::Off).build();
}

} // namespace tessarine::exporting
