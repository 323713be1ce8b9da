/*
 * Steps of the export that bring the selected resources into its resource folder and fill the
 * build's records in `context.state.exported`. initResourcesForExport empties these records, so it
 * has to run before the steps that add to them, and exportImages has to run before exportHitMasks,
 * which walks the exported images. Sounds, configs, videos, fonts and particles share exportEach,
 * which hands a copy of each record to a callback and stores what comes back. Images, animations
 * and models go through PictureExporter on all cores. A step that returns false has failed or was
 * stopped.
 */
#include "export/assets/resources/ResourceSteps.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/Entries.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/masks/PictureMask.h"
#include "common/formats/pictures/PictureFile.h"
#include "export/assets/conversion/Encoders.h"
#include "export/assets/resources/PictureExporter.h"
#include "export/assets/selection/ResourceSelection.h"
#include "export/assets/state/ExportPaths.h"
#include "export/assets/state/FileDamage.h"
#include "export/assets/state/FileWork.h"
#include "export/assets/state/MissingFiles.h"
#include "project/model/Messages.h"
#include "project/storage/resources/ChangeStamp.h"

#include <QDir>
#include <mutex>

namespace tessarine::exporting {

using level::Message;
using level::message;

namespace {

/// What the user is told when a file of one kind cannot be copied.
struct CopyTexts {
    // Takes the id and then the path, while the other two texts take just the target path.
    QString notFound;
    QString noFolder;
    QString notCopied;
};

CopyTexts copyTexts(Message notFound, Message noFolder, Message notCopied) {
    return {message(notFound), message(noFolder), message(notCopied)};
}

// Describes where copyResourceFile has put the file, so the callers use it after that copy.
QString exportedPath(const ExportContext& context, const level::BaseResourceInfo& record) {
    return context.exportResourceDir + '/' + record.fileName();
}

bool copyResourceFile(ExportContext& context, int id, const level::BaseResourceInfo& record, const CopyTexts& texts) {
    // A record that is not standalone has no file to copy here, and counts as done.
    if (!record.standalone)
        return true;
    const auto fail = [&](const QString& text) {
        writeLog(kFailureLogLevel, text);
        return context.reporter.fail(text);
    };
    const QString source = context.resources.filePath(record.fileName());
    const std::optional<QString> target = containedPath(context.exportResourceDir, record.fileName());
    if (!target || !QFileInfo(source).isFile())
        return fail(texts.notFound.arg(id).arg(source.isEmpty() ? record.fileName() : source));
    if (!makeFolder(folderPart(*target)))
        return context.reporter.fail(texts.noFolder.arg(*target));
    // An update in place also has to get past what a failed run has left behind.
    const IfExists ifExists = context.kind == RunKind::AssetComposer ? IfExists::Replace : IfExists::Fail;
    return copyFile(source, *target, ifExists, Durability::Derived) || fail(texts.notCopied.arg(*target));
}

/// Warns of an id that its base lacks. True when the export may go on.
bool reportUnknown(ExportContext& context, int id, Message notFound) {
    // Ids that stand for no choice pass without a warning: zero and below for a font, kNoId for
    // the other kinds.
    if (notFound == Message::FontResourceNotFound ? id <= 0 : id == level::kNoId)
        return true;
    const auto usage = notFound == Message::TextResourceNotFound ? level::UsageKind::Text : level::UsageKind::Resource;
    // The places in the current layout that use the id follow the message, so the user can see
    // where to correct it.
    QStringList lines = findResourceReferences(context.document.currentLayout(), id, usage);
    lines.prepend(message(notFound).arg(id));
    return context.reporter.report(ReportLevel::Warning, lines.join('\n'));
}

void noteDamage(const ExportContext& context, int id, const QStringList& fileNames, QMultiMap<int, QString>& damaged) {
    for (const QString& name : fileNames) {
        // Looks at the project's file and not at the exported copy. One id can gather several
        // entries, one for each damaged file.
        const QString path = context.resources.filePath(name);
        if (const QString damage = damageOf(path); !damage.isEmpty())
            damaged.insert(id, path + ": " + damage);
    }
}

/// `exportOne` gets the id and the build's record, which starts as a copy of the project's.
template <typename Record, typename ExportOne>
bool exportEach(ExportContext& context, const level::IdList& ids, QMap<int, Record> level::ResourceBase::*records,
                Message label, Message notFound, ExportOne exportOne) {
    context.reporter.start(message(label), ids.list().size());
    QMultiMap<int, QString> damaged;
    for (const int id : ids) {
        if (const Record* source = level::findRecord(context.resources.base.*records, id)) {
            // The callback may change this copy, as renameMp4Video does with the file name. The
            // project's record stays as it is, and the build gets the change through the insert
            // below.
            Record record = *source;
            record.pack = 0;
            if (!exportOne(id, record))
                return false;
            (context.state.exported.*records).insert(id, record);
            // Uses the project's record, because the name in the copy may have changed by now and
            // would not be found among the project's files.
            if (source->standalone)
                noteDamage(context, id, level::fileNamesOf(*source), damaged);
        } else if (!reportUnknown(context, id, notFound)) {
            return false;
        }
        if (!context.reporter.proceed())
            return false;
    }
    // Damage does not stop the step. It is gathered over all ids and told in one warning at the
    // end.
    warnOfDamaged(context.reporter, withFirstReferences(context, damaged));
    return true;
}

/// Whether AssetComposer has yet to see that another program has changed the picture's size.
bool hasNewSize(const level::ProjectResources& resources, const level::ImageResourceInfo& picture,
                const QFileInfo& file) {
    const QSize size = picture.standalone ? pictureSize(file.filePath()) : QSize();
    // A picture that is not standalone or cannot be read counts as unchanged. If the record knows
    // the size of its file, that alone decides; the rest is for records without it.
    if (!size.isValid() || picture.fileSize.isValid())
        return size.isValid() && size != picture.fileSize;
    const QSize shown(picture.cw, picture.ch);
    const QSize border(picture.bs, picture.bs);
    // There is no verdict if the content does not start at the border's width, and no change if
    // the file is as large as the content with or without its border: for 100 x 50 and a border of
    // 2, that is 100 x 50 or 104 x 54. Other sizes count as new if the record has a canvas or the
    // file is younger than the resource base.
    if (QSize(picture.tx, picture.ty) != border || size == shown || size == shown + 2 * border)
        return false;
    // An old record may show a part of an older file.
    return !picture.canvas.isNull() || file.lastModified() > QFileInfo(resources.resourceBaseFile()).lastModified();
}

// Only warns. It looks at all frames of an animation, even those that exportAnimation leaves out,
// and passes over models.
void checkSizes(const ExportContext& context, const QList<int>& ids) {
    const level::ProjectResources& resources = context.resources;
    QMultiMap<int, QString> changed;
    const auto check = [&](int id, const level::ImageResourceInfo& picture, const QString& name) {
        if (const QString path = resources.filePath(name); hasNewSize(resources, picture, QFileInfo(path)))
            changed.insert(id, path);
    };
    for (const int id : ids) {
        if (const auto* image = level::findRecord(resources.base.images, id))
            check(id, *image, image->fileName());
        else if (const auto* animation = level::findRecord(resources.base.animations, id)) {
            for (const level::ImageResourceInfo& frame : animation->frames)
                check(id, frame, animation->frameFileName(frame));
        }
    }
    warnOfNewSizes(context.reporter, withFirstReferences(context, changed));
}

bool convertToMp3(ExportContext& context, const QString& path) {
    Encoders encoders(context.tools, std::chrono::minutes(context.settings.textureTimeLimitMinutes));
    const Status converted = encoders.convertToMP3Implicitly(path);
    // A cancelled conversion ends the step as well, but without an error message, since it was
    // stopped on purpose.
    if (converted || context.reporter.cancelled())
        return converted.ok();
    return context.reporter.fail(QObject::tr("A problem occured when converting from ogg to mp3") + '\n' +
                                 reasonOf(converted));
}

bool renameMp4Video(ExportContext& context, level::VideoResourceInfo& video) {
    if (QFileInfo(video.src).suffix() != "mp4")
        return true;
    // Has to be taken before `src` changes, or both ends of the move would be the same path.
    const QString path = exportedPath(context, video);
    video.src = replaceSuffix(video.src, "tvmmp4");
    const Status moved = moveExportFile(path, exportedPath(context, video));
    return moved || context.reporter.fail(reasonOf(moved));
}

/// A copy or a checkout writes the files in any order, so an older mask is outdated only if it does not fit the
/// picture.
bool isMaskOutdated(const level::ProjectResources& resources, const QString& pictureName,
                    const level::ImageResourceInfo& record) {
    // The file times are compared first, so that only a mask older than its picture costs a
    // decoding. A missing mask is not outdated; exportHitMasks deals with it.
    const QFileInfo picture(resources.filePath(pictureName));
    const QFileInfo mask(resources.filePath(getMaskFileName(pictureName)));
    if (!picture.exists() || !mask.exists() || mask.lastModified() >= picture.lastModified())
        return false;
    const QImage file = readPicture(picture.filePath()).valueOr({});
    const QRect recorded(record.tx, record.ty, record.cw, record.ch);
    const HitMask fitting = hitMaskOf(file, visiblePart(file.size(), recorded, record.bs));
    // Computes the mask that the picture should have for its recorded part and compares all bytes.
    // An older mask that matches may stay.
    return readFile(mask.filePath()).valueOr({}) != QByteArray::fromStdString(fitting.bytes());
}

// Tells the user and then calls AssetComposer. It does not stop the export by itself;
// exportHitMasks does that by returning false afterwards.
void reportOutdatedMask(ExportReporter& reporter, const QString& maskName) {
    const QString text = "Mask was created before source file!";
    reporter.logReport(ReportLevel::Critical, text + '\n' + maskName);
    reporter.host().prompts().ask(
        {.severity = Severity::Warning,
         .text = text,
         .informativeText =
             "That is not possible, because of that export will be stopped and masks will be recreated."});
    reporter.host().callAssetComposer({}, false);
}

} // namespace

// The name "common" is appended as it is, so `exportFolder` has to end with a separator. A folder
// that does not exist has no entries and counts as clean.
bool cleanCommonFolder(const QString& exportFolder) {
    const QDir::Filters everything = QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot;
    for (const QFileInfo& entry : QDir(exportFolder + "common").entryInfoList(everything, QDir::DirsFirst)) {
        // Keeps a folder called "res" and a file called "app.icf", in upper or lower case. The
        // kind matters too: a file called "res" is removed.
        if (entry.fileName().toLower() == (entry.isDir() ? "res" : "app.icf"))
            continue;
        const QString path = entry.absoluteFilePath();
        // The first entry that cannot be removed ends the loop, and those after it stay in the
        // folder.
        if (entryKind(toPath(path)) == EntryKind::Folder ? !removeFolder(path) : !removeFile(path)) {
            writeLog(kFailureLogLevel, QString("ProjectDataManager can't remove file %1").arg(path));
            return false;
        }
    }
    return true;
}

bool initResourcesForExport(ExportContext& context) {
    // Replaces the whole base, so no record of an earlier run remains; just the highest id is
    // carried over.
    context.state.exported = {.maxIntId = context.resources.base.maxIntId};
    return !context.reporter.cancelled();
}

bool checkTexts(ExportContext& context) {
    const level::IdList& ids = context.state.selection.texts;
    // Ends at the first unknown text for which reportUnknown says no. One that was merely warned
    // of counts as passed.
    return std::all_of(ids.begin(), ids.end(), [&](int id) {
        return context.resources.texts.texts.contains(id) || reportUnknown(context, id, Message::TextResourceNotFound);
    });
}

bool exportImages(ExportContext& context) {
    const level::ResourceBase& base = context.resources.base;
    QList<int> ids;
    // An id may belong to an image, an animation or a model. Unknown ones are reported and left
    // out here, before the threads start, so each id handed to them has a record in one of the
    // three maps.
    for (const int id : context.state.selection.images) {
        if (base.images.contains(id) || base.animations.contains(id) || base.models.contains(id))
            ids << id;
        else if (!reportUnknown(context, id, Message::ImageResourceNotFound))
            return false;
    }

    checkSizes(context, ids);

    level::ResourceBase& exported = context.state.exported;
    std::mutex exportedMutex;
    // The picture is exported before this is called, as its result is an argument. So the lock
    // covers just the insert, and the threads hardly wait for each other. One mutex serves all
    // three maps.
    const auto store = [&](auto& records, int id, const auto& record) -> Status {
        if (!record)
            return record.failure();
        const std::lock_guard lock(exportedMutex);
        records.insert(id, *record);
        return {};
    };
    // All threads share this one. It reads the settings, the project's resources and the target
    // folder, but not the records that `store` is filling meanwhile.
    const PictureExporter exporter(context);
    context.reporter.start(message(Message::ProcessingImages), ids.size());
    return runOnAllCores(context.reporter, ids.size(), [&](std::size_t index) {
        const int id = ids.at(static_cast<int>(index));
        if (const auto* image = level::findRecord(base.images, id))
            return store(exported.images, id, exporter.exportImage(id, *image));
        if (const auto* animation = level::findRecord(base.animations, id))
            return store(exported.animations, id, exporter.exportAnimation(id, *animation));
        // Neither an image nor an animation, so it has to be a model: the loop above let nothing
        // else through.
        return store(exported.models, id, exporter.exportModel(id, base.models[id]));
    });
}

bool exportHitMasks(ExportContext& context) {
    const auto& images = context.state.exported.images;
    QMultiMap<int, QString> missing, damaged;
    for (auto image = images.cbegin(); image != images.cend(); ++image) {
        if (!image->hasMask)
            continue;
        // For an atlas picture exportPicture has moved the folder and name to the alternate
        // fields, and the mask is named after those.
        const QString name = image->standalone ? image->fileName() : QString(image->alternateDir + image->alternateSrc);
        // The project's record is needed here, since its rectangle fits the source picture. The
        // exported one describes the file that was written, which may be scaled.
        const auto* source = level::findRecord(context.resources.base.images, image.key());
        if (isMaskOutdated(context.resources, name, source ? *source : level::ImageResourceInfo())) {
            reportOutdatedMask(context.reporter, getMaskFileName(name));
            return false;
        }
        // Missing and damaged masks are looked for only with standalone images; they are gathered
        // and lead to warnings, not to a failure.
        if (image->standalone) {
            if (const QString mask = context.resources.filePath(getMaskFileName(name)); !QFileInfo::exists(mask))
                missing.insert(image.key(), mask);
            noteDamage(context, image.key(), {getMaskFileName(name)}, damaged);
        }
        // Atlas pictures get an entry as well, because their masks remain files of their own.
        context.state.files.add(FileKind::Mask, {.name = getMaskFileName(name), .imageId = image.key()});
    }
    warnOfMissing(context.reporter, withFirstReferences(context, missing));
    warnOfDamaged(context.reporter, withFirstReferences(context, damaged));
    return true;
}

bool exportSounds(ExportContext& context) {
    const CopyTexts texts =
        copyTexts(Message::SoundFileNotFound, Message::SoundFolderNotCreated, Message::SoundNotCopied);
    return exportEach(context, context.state.selection.sounds, &level::ResourceBase::sounds, Message::ProcessingSounds,
                      Message::SoundResourceNotFound, [&](int id, const level::SoundResourceInfo& sound) {
                          // The conversion works on the exported copy, so it has to come after
                          // copyResourceFile and is skipped if that fails.
                          const bool needsMp3 = sound.standalone && context.settings.isForBrowser();
                          return copyResourceFile(context, id, sound, texts) &&
                                 (!needsMp3 || convertToMp3(context, exportedPath(context, sound)));
                      });
}

bool exportConfigs(ExportContext& context) {
    const CopyTexts texts{"Config file (id=%1) not found.\n%2", "Config folder creation is failed.\n%1",
                          "Config file not copied.\n%1"};
    return exportEach(context, context.state.selection.configs, &level::ResourceBase::configs,
                      Message::ProcessingConfigs, Message::ConfigResourceNotFound,
                      [&](int id, const auto& config) { return copyResourceFile(context, id, config, texts); });
}

bool exportVideos(ExportContext& context) {
    const CopyTexts texts =
        copyTexts(Message::VideoFileNotFound, Message::VideoFolderNotCreated, Message::VideoNotCopied);
    return exportEach(context, context.state.selection.videos, &level::ResourceBase::videos, Message::ProcessingVideos,
                      Message::VideoResourceNotFound, [&](int id, level::VideoResourceInfo& video) {
                          // With the name kept, the file stays as copied. Otherwise renameMp4Video
                          // changes both the file and `video`, which is the record that exportEach
                          // stores afterwards.
                          const bool keepsName = !video.standalone || context.settings.platformTypeId == platform::kIos;
                          return copyResourceFile(context, id, video, texts) &&
                                 (keepsName || renameMp4Video(context, video));
                      });
}

bool exportFonts(ExportContext& context) {
    const CopyTexts texts = copyTexts(Message::FontFileNotFound, Message::FontFolderNotCreated, Message::FontNotCopied);
    return exportEach(context, context.state.selection.fonts, &level::ResourceBase::fonts, Message::ProcessingFonts,
                      Message::FontResourceNotFound,
                      [&](int id, const auto& font) { return copyResourceFile(context, id, font, texts); });
}

bool exportParticles(ExportContext& context) {
    const CopyTexts configTexts =
        copyTexts(Message::ParticlesFileNotFound, Message::ParticlesFolderNotCreated, Message::ParticlesNotCopied);
    const CopyTexts imageTexts{"Particles img file (id=%1) not found.\n%2",
                               message(Message::ParticlesImageFolderNotCreated),
                               message(Message::ParticlesImageNotCopied)};
    return exportEach(context, context.state.selection.particles, &level::ResourceBase::particles,
                      Message::ProcessingParticles, Message::ParticlesResourceNotFound,
                      [&](int id, const level::MagicPaticlesResourceInfo& particles) {
                          // The picture is optional, and an empty `src` means there is none. It is
                          // copied as it is, without the cropping and scaling of PictureExporter,
                          // and its messages name the id of the particles.
                          const level::ImageResourceInfo& image = particles.particleImage;
                          return copyResourceFile(context, id, particles, configTexts) &&
                                 (image.src.isEmpty() || copyResourceFile(context, id, image, imageTexts));
                      });
}

} // namespace tessarine::exporting
