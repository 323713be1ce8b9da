/*
 * Turns the state of an export into the elements of its resource base: counters, a list of the
 * files, then the records of pictures, animations, sounds, videos, models, fonts and particles.
 * Records and file entries are joined by file ids ("fid") from one file table, so the names in the
 * records must match the names in that table when the writing starts. Everything is appended to
 * the root in call order, which makes the order of the calls the order of the document. The index
 * style, the release mode and the packing settings are reduced to a few flags up front, and these
 * decide which attributes appear and where some sections go.
 */
#include "export/assets/output/ResourceIndex.h"

#include "export/assets/output/ResDatWriter.h"
#include "export/assets/state/ExportPaths.h"

namespace tessarine::exporting {

using level::BaseResourceInfo;
using level::ImageResourceInfo;

namespace {

/// A new child element, whose attributes are written in one expression.
class Entry {
public:
    // The element belongs to its parent, and an Entry merely refers to it. A temporary Entry may
    // therefore end with its statement while the element stays in the tree.
    Entry(XmlElement& parent, const QString& tag) : m_element(parent.append(tag)) {}

    // The value is computed by the caller even when `written` is false, so the condition does not
    // protect an expression that is invalid without it.
    template <typename Value>
    Entry& set(const char* name, const Value& value, bool written = true) {
        if (written)
            m_element.setAttribute(name, value);
        return *this;
    }
    /// Left out when empty.
    Entry& text(const char* name, const QString& value, bool written = true) {
        return set(name, value, written && !value.isEmpty());
    }
    // Written as 1 or not at all, so a reader has to take a missing attribute as "no".
    Entry& flag(const char* name, bool isSet) { return set(name, 1, isSet); }
    /// Left out when 0.
    Entry& positive(const char* name, int value, bool written = true) { return set(name, value, written && value > 0); }

    [[nodiscard]] XmlElement& element() const { return m_element; }

private:
    // Must stay valid while siblings are appended: `writeParticleFiles`, for one, fills its first
    // list after it has added the second.
    XmlElement& m_element;
};

// A QMap is walked in ascending order of its keys, so the records come out sorted by id and equal
// input gives an equal order.
template <typename Record, typename Write>
void forEach(const QMap<int, Record>& records, Write write) {
    for (auto record = records.cbegin(); record != records.cend(); ++record)
        write(record.key(), *record);
}

class IndexWriter {
public:
    // The flags are computed from `m_settings` and `m_converted`, and members are initialized in
    // the order of their declaration, so those two must stay declared before the flags that read
    // them. Folders are recorded in the converted copy in any case, and in the export folder only
    // when the resources are not packed.
    IndexWriter(const ExportContext& context, IndexStyle style, XmlElement& root)
        : m_context(context), m_settings(context.settings), m_base(context.state.exported),
          m_files(context.state.files), m_root(root), m_converted(style == IndexStyle::ConvertedCopy),
          m_debug(!m_settings.releaseMode), m_packsUsed(context.state.screenPacksUsed),
          m_recordDirs(m_converted || !m_settings.packResources) {}

    // The sections after the animations come in a different order for each style. They take their
    // ids from the file table and not from elements written before, so no section relies on an
    // earlier one.
    void write() {
        m_root.setAttribute("max_int_id", m_base.maxIntId);
        // The count serves as the highest file id, which holds as long as the table numbers its
        // files from 1 without gaps.
        m_root.setAttribute("max_int_fid", m_files.totalCount());
        writeFiles(m_root.append("files"));
        writeImages();
        writeAnimations();
        if (m_converted) {
            writeSoundsAndVideos();
            writeModels();
            writeFonts();
            writeParticles();
        } else {
            writeParticles();
            writeSoundsAndVideos();
            writeFonts();
            writeModels();
        }
    }

private:
    // The lookup goes by file name, so a file that was renamed in the table but not in its record
    // would no longer be found.
    [[nodiscard]] int fileId(FileKind kind, const BaseResourceInfo& record) const {
        return m_files.fileId(kind, record.fileName());
    }

    // A file that the table does not have gives an empty hash, and `text` then leaves the
    // attribute out.
    [[nodiscard]] QString hashOf(FileKind kind, const BaseResourceInfo& record) const {
        const ExportFile* file = m_files.find(kind, record.fileName());
        return file ? file->hash : QString();
    }

    // The fonts come before the particles in the export folder and after them in the converted
    // copy. Lists made with `append` are there even when empty, while those made with
    // `ensureChild` appear with their first file.
    void writeFiles(XmlElement& files) {
        writeAtlases(files.append("atlases"));
        writePlainFiles(files, FileKind::Mask, "hitmasks", "msk");
        writePlainFiles(files, FileKind::Alpha, "alphas", "alpha");
        writeSoundAndVideoFiles(files);
        if (!m_converted)
            writeFontFiles(files.append("fonts"));
        writeParticleFiles(files);
        if (m_converted)
            writeFontFiles(files.append("fonts"));
        XmlElement& configs = files.append("configs");
        forEach(m_base.configs, [&](int id, const BaseResourceInfo& config) {
            Entry entry(configs, "cfg");
            locate(entry.set("fid", fileId(FileKind::Config, config)).set("id", id), config, config.pack, m_recordDirs);
        });
        // The style is tested in the loop's condition, so the export folder gets no "assets"
        // element, and neither does a converted copy without assets.
        for (int row = 0; m_converted && row < m_files.count(FileKind::Asset); ++row) {
            const ExportFile& asset = m_files.rows(FileKind::Asset)[row];
            Entry(files.ensureChild("assets"), "asset")
                .positive("p", asset.pack)
                .set("fid", m_files.fileId(FileKind::Asset, row))
                .set("nm", namePart(asset.name));
        }
    }

    // A table row holds one name with its folder, which is split here. Outside release mode the
    // folder is named only for a file that stays loose. The pack is written even when it is 0,
    // provided that the build uses packs.
    Entry& locate(Entry& entry, const ExportFile& file) const {
        const bool withDir = m_settings.releaseMode || staysLoose(m_settings, file);
        return entry.set("p", file.pack, m_packsUsed)
            .text("dir", folderPart(file.name), withDir)
            .set("nm", namePart(file.name));
    }

    // The pack is a parameter of its own because a particle image is listed under the pack of its
    // particles, not under its own.
    Entry& locate(Entry& entry, const BaseResourceInfo& record, int pack, bool withDir = true) const {
        return entry.set("p", pack, m_packsUsed).text("dir", record.dir, withDir).set("nm", record.src);
    }

    void writeAtlases(XmlElement& list) {
        // Counted here and not looked up, while the records ask the table for the id. Both agree
        // only if the textures are the first files that the table numbers, starting from 1.
        int fid = 0;
        for (const ExportFile& file : m_files.rows(FileKind::Texture)) {
            Entry entry(list, "atl");
            entry.set("fid", ++fid);
            if (m_converted)
                linkCompanion(entry, file);
            // The hash of a texture is written in release mode only, unlike that of a sound or
            // video, which is written whenever there is one.
            locate(entry, file)
                .flag("dyn", file.dynamic)
                .flag("ext", file.external)
                .text("md5", file.hash, !m_debug)
                .set("rw", file.size.width())
                .set("rh", file.size.height())
                .set("vw", file.size.width())
                .set("vh", file.size.height());
        }
    }

    /// Names the alpha file or the mask that goes with a texture of this quality on this platform.
    void linkCompanion(Entry& entry, const ExportFile& texture) const {
        static const QList<int> kMaskPlatforms{platform::kIos, platform::kWindows, platform::kMacOs, platform::kLinux};
        // Textures of any other quality get no companion attribute.
        if (texture.quality != kMediumQuality && texture.quality != kLowQuality)
            return;
        const int platformId = m_settings.platformTypeId;
        const QString base = texture.name.left(texture.name.lastIndexOf('.'));
        // The optimization for size is tested first and so outweighs the platform. For "a.png" it
        // asks for "a_a.png". Otherwise Android, and iOS at medium quality, ask for "a_a.jxr" or
        // "a_a.png" depending on `convertToPvr`, and the remaining listed platforms, with iOS at
        // low quality, ask for "a.msk". The attribute is written only for an id above 0.
        if (texture.optimization == kOptimizeForSize) {
            entry.positive("aid", m_files.fileId(FileKind::Alpha, base + "_a.png"));
        } else if (platformId == platform::kAndroid ||
                   (platformId == platform::kIos && texture.quality == kMediumQuality)) {
            entry.positive("aid",
                           m_files.fileId(FileKind::Alpha, base + (m_settings.convertToPvr ? "_a.jxr" : "_a.png")));
        } else if (kMaskPlatforms.contains(platformId)) {
            entry.positive("hid", m_files.fileId(FileKind::Mask, base + ".msk"));
        }
    }

    // The list is created with its first row, so a build without such files has no empty list.
    void writePlainFiles(XmlElement& files, FileKind kind, const char* listTag, const char* tag) {
        for (int row = 0; row < m_files.count(kind); ++row) {
            Entry entry(files.ensureChild(listTag), tag);
            locate(entry.set("fid", m_files.fileId(kind, row)), m_files.rows(kind)[row]);
        }
    }

    void writeSoundAndVideoFiles(XmlElement& files) {
        const auto write = [&](XmlElement& list, const char* tag, FileKind kind, int id, const auto& record,
                               bool withDir) {
            Entry entry(list, tag);
            // The lambda's return type is deduced as an Entry by value, so the caller gets a copy
            // that refers to the same element and can add further attributes. A returned reference
            // would point to the local `entry`, which is gone by then.
            return locate(entry.set("fid", fileId(kind, record)).set("id", id), record, record.pack, withDir)
                .flag("dyn", record.dyn)
                .text("md5", hashOf(kind, record));
        };
        XmlElement& sounds = files.append("sounds");
        forEach(m_base.sounds,
                [&](int id, const auto& sound) { write(sounds, "snd", FileKind::Sound, id, sound, m_recordDirs); });
        XmlElement& videos = files.append("videos");
        forEach(m_base.videos, [&](int id, const auto& video) {
            // Videos name their folder whatever the packing, while sounds follow `m_recordDirs`. A
            // priority of 0 or less is left out.
            write(videos, "video", FileKind::Video, id, video, true)
                .set("priority", QString::number(video.priority), video.priority > 0);
        });
    }

    void writeFontFiles(XmlElement& list) {
        forEach(m_base.fonts, [&](int id, const level::FontResourceInfo& font) {
            Entry entry(list, "fnt");
            locate(entry.set("fntid", font.fntid).set("fid", fileId(FileKind::Font, font)).set("id", id), font,
                   font.pack);
        });
    }

    void writeParticleFiles(XmlElement& files) {
        XmlElement& configs = files.append("mpconfigs");
        XmlElement& images = files.append("particlesimgs");
        for (const level::MagicPaticlesResourceInfo& particles : m_base.particles) {
            // `set` returns an lvalue reference, which lets a temporary Entry be handed on to
            // `locate`. The temporary lives until the end of the statement.
            locate(Entry(configs, "mpcfg").set("fid", fileId(FileKind::ParticleConfig, particles)), particles,
                   particles.pack);
            // Particles without an image add nothing to the image list, so the two lists can
            // differ in length.
            if (const ImageResourceInfo& image = particles.particleImage; !image.src.isEmpty())
                locate(Entry(images, "mpimg").set("fid", fileId(FileKind::ParticleImage, image)), image,
                       particles.pack);
        }
    }

    // Ties a picture to the atlas that holds it. The pack is that of the atlas, and it is left out
    // when the atlas is in pack 0 or is not in the table.
    Entry& onTexture(Entry& entry, const QString& name) const {
        const ExportFile* texture = m_files.find(FileKind::Texture, name);
        return entry.set("fid", m_files.fileId(FileKind::Texture, name)).positive("p", texture ? texture->pack : 0);
    }

    // The first group of values is written outside release mode only. A missing "r" stands for 0.
    Entry& withGeometry(Entry& entry, const ImageResourceInfo& picture) const {
        if (m_debug)
            entry.set("use", picture.use)
                .set("bss", picture.bss)
                .set("bs", picture.bs)
                .set("cx", picture.cx)
                .set("cy", picture.cy);
        return entry.set("cw", picture.cw)
            .set("ch", picture.ch)
            .set("tx", picture.tx)
            .set("ty", picture.ty)
            .set("px", picture.px)
            .set("py", picture.py)
            .set("r", picture.r, picture.r != 0);
    }

    // Release builds drop the source and the name of a picture, but whether they keep its folder
    // depends on `m_recordDirs` alone.
    Entry& withSource(Entry& entry, const ImageResourceInfo& picture) const {
        return entry.text("dir", picture.dir, m_recordDirs)
            .set("src", picture.src, m_debug)
            .set("nm", picture.name, m_debug);
    }

    Entry& withTimestamp(Entry& entry, const BaseResourceInfo& record) const {
        return entry.text("timestamp", record.timestamp, !m_converted);
    }

    void writeImages() {
        // Turns the link from mask to picture around, so that each picture finds its mask without
        // a search through the rows. If two masks name the same picture, the later row wins. A
        // picture without a mask gets 0 from `value`, and `positive` then writes no "hid".
        QHash<int, int> maskOfImage;
        for (int row = 0; row < m_files.count(FileKind::Mask); ++row)
            maskOfImage.insert(m_files.rows(FileKind::Mask)[row].imageId, m_files.fileId(FileKind::Mask, row));
        XmlElement& list = m_root.append("images");
        forEach(m_base.images, [&](int id, const ImageResourceInfo& image) {
            Entry entry(list, "img");
            withTimestamp(onTexture(entry, image.fileName()).set("id", id), image);
            // A "tm" of -1 counts as not set and is left out, here as well as for animations.
            withGeometry(entry, image)
                .set("tm", image.tm, image.tm != -1)
                .set("rm", image.rm)
                .flag("dynNotAnim", image.dynNotAnim);
            withSource(entry, image).positive("hid", maskOfImage.value(id));
            // The shapes go inside the picture's own element, so this needs the element itself and
            // not the Entry.
            image.writeShapes(entry.element());
        });
    }

    void writeAnimations() {
        XmlElement& list = m_root.append("animations");
        forEach(m_base.animations, [&](int id, const level::AnimationResourceInfo& animation) {
            Entry entry(list, "animation");
            // The animation names no file or pack of its own, since its frames can lie on
            // different atlases and each "img" child carries its own. An empty name is still
            // written in the export folder but left out of the converted copy.
            withTimestamp(entry.set("id", id), animation)
                .set("use", animation.use, m_debug)
                .set("fps", animation.fps)
                .set("loop", animation.loop)
                .set("tm", animation.tm, animation.tm != -1)
                .set("rm", animation.rm, m_debug)
                .set("frames_order", animation.framesOrder)
                .set("frames_duration", animation.framesDuration)
                .text("dir", animation.dir, m_recordDirs)
                .set("nm", animation.name, !m_converted || !animation.name.isEmpty());
            for (const ImageResourceInfo& frame : animation.frames) {
                Entry image(entry.element(), "img");
                // The name of a frame's file comes from the animation, not from the frame alone.
                // Unlike for single pictures, "rm" is written outside release mode only.
                withGeometry(onTexture(image, animation.frameFileName(frame)), frame).set("rm", frame.rm, m_debug);
                withSource(image, frame);
            }
        });
    }

    void writeParticles() {
        XmlElement& list = m_root.append("magicparticles");
        forEach(m_base.particles, [&](int id, const level::MagicPaticlesResourceInfo& particles) {
            Entry entry(list, "mparticle");
            // The pack stands here in the export folder and on the "mpcfg" child in the converted
            // copy, never on both.
            withTimestamp(entry.set("id", id), particles)
                .positive("p", particles.pack, !m_converted)
                .set("use", particles.use)
                .text("dir", particles.dir)
                .text("nm", particles.name);
            // Both parts carry the name of the particles, while the folder and the source are
            // those of the part's own file.
            const auto describe = [&](Entry& part, FileKind kind, const BaseResourceInfo& file) {
                part.set("fid", fileId(kind, file))
                    .text("dir", file.dir)
                    .text("nm", particles.name)
                    .text("src", file.src);
            };
            describe(Entry(entry.element(), "mpcfg").positive("p", particles.pack, m_converted),
                     FileKind::ParticleConfig, particles);
            // The element is appended before the condition is tested, so particles without an
            // image still get an "mpimg" child, which has no attributes.
            if (Entry image(entry.element(), "mpimg"); !particles.particleImage.src.isEmpty())
                describe(image, FileKind::ParticleImage, particles.particleImage);
        });
    }

    Entry& withDetails(Entry& entry, FileKind kind, int id, const BaseResourceInfo& record, bool withDir = true) const {
        return withTimestamp(entry.set("fid", fileId(kind, record)), record)
            .set("id", id)
            .set("use", record.use)
            .positive("p", record.pack)
            .text("dir", record.dir, withDir)
            .set("src", record.src)
            .set("nm", record.name);
    }

    void writeSoundsAndVideos() {
        // A release build has these records only when the run is an AssetComposer one. The files
        // themselves are listed in any case, by `writeSoundAndVideoFiles`.
        if (!m_debug && m_context.kind != RunKind::AssetComposer)
            return;
        const auto write = [&](const char* listTag, const char* tag, FileKind kind, const auto& records, bool withDir) {
            XmlElement& list = m_root.append(listTag);
            forEach(records, [&](int id, const BaseResourceInfo& record) {
                Entry entry(list, tag);
                withDetails(entry, kind, id, record, withDir);
            });
        };
        // The folders of sounds depend on the packing alone here, so a converted copy with packed
        // resources leaves them out, although `m_recordDirs` is set for it.
        write("sounds", "snd", FileKind::Sound, m_base.sounds, !m_settings.packResources);
        write("videos", "video", FileKind::Video, m_base.videos, true);
    }

    void writeFonts() {
        XmlElement& list = m_root.append("fonts");
        forEach(m_base.fonts, [&](int id, const level::FontResourceInfo& font) {
            Entry entry(list, "fnt");
            withDetails(entry.set("fntid", font.fntid), FileKind::Font, id, font);
            // The key "koef" holds the font's general value, and any other key is the name of a
            // locale. With "koef" = 2 and "de" = 3, the font gets koef="2" and one "locale" child
            // with name="de" and koef="3".
            for (auto factor = font.koef.cbegin(); factor != font.koef.cend(); ++factor) {
                if (factor.key() == "koef")
                    entry.set("koef", QString::number(*factor));
                else
                    Entry(entry.element(), "locale").set("name", factor.key()).set("koef", QString::number(*factor));
            }
        });
    }

    void writeModels() {
        XmlElement& list = m_root.append("models");
        forEach(m_base.models, [&](int id, const level::ModelResourceInfo& model) {
            Entry entry(list, "mdl");
            entry.set("id", id).positive("p", model.pack).set("use", model.use);
            // Written with `set` and not with `text`, so these three attributes are there even
            // when they are empty.
            entry.set("dir", model.dir).set("src", model.src).set("nm", model.name);
            withTimestamp(entry, model).flag("alphaEnabled", model.alphaEnabled);
            model.texture.writeXml(entry.element(), -1, fileId(FileKind::Texture, model.texture));
        });
    }

    const ExportContext& m_context;
    const ExportSettings& m_settings;
    const level::ResourceBase& m_base;
    const FileTable& m_files;
    XmlElement& m_root;
    bool m_converted;
    bool m_debug;
    bool m_packsUsed;
    /// Whether records name their folders.
    bool m_recordDirs;
};

} // namespace

// Call it once for a root: the sections are appended, so a second call would add them all again.
void writeResourceIndex(const ExportContext& context, IndexStyle style, XmlElement& root) {
    IndexWriter(context, style, root).write();
}

} // namespace tessarine::exporting
