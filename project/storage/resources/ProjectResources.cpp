/*
 * Reads a project's two bases into memory, answers lookups by id from them and writes the list of
 * downloadable packs back. A load checks the whole document before it empties the old records, so
 * the lookups go on with the former ones after a failure. The lookups themselves read no files:
 * they see what the last successful load left.
 */
#include "project/storage/resources/ProjectResources.h"

#include "common/environment/LockedSaves.h"
#include "common/environment/XmlDocuments.h"
#include "common/files/LinkGuard.h"
#include "common/files/OtherComputers.h"
#include "common/files/ProcessMark.h"
#include "common/files/qt/OpenToRead.h"
#include "project/storage/Warnings.h"

#include <QCryptographicHash>

namespace tessarine::level {

namespace {

const ImageResourceInfo* firstPlayedFrame(const AnimationResourceInfo& animation) {
    const QList<ImageResourceInfo>& frames = animation.frames;
    // The order is a list of frame indices with commas: with five frames, "3,1" gives frame 3. An
    // empty or unreadable order and an index out of range, such as "9", give frame 0.
    const int index = animation.framesOrder.section(',', 0, 0, QString::SectionSkipEmpty).toInt();
    return frames.isEmpty() ? nullptr : &frames.at(index > 0 && index < frames.size() ? index : 0);
}

} // namespace

bool ProjectResources::loadResourceBase(Prompts& prompts, Reload reload, const QString& platformTag) {
    const QString path = resourceBaseFile();
    // The tag must match too, because the same file gives other records for another platform.
    if (reload == Reload::IfChanged && m_baseVersion.exists() && !m_baseVersion.seemsOutdated(path) &&
        platformTag == m_platformTag)
        return true;
    if (!checkFileExists(path, prompts))
        return false;
    // Kept in a local until the base is read. A failed attempt must not be remembered as the
    // loaded version, or the next call would skip the file.
    FileVersion version;
    const Result<QByteArray> text = readFile(path, version);
    if (!text)
        warnFileNotOpen(path, prompts);
    const auto root = text ? parseXmlOrWarn(path, *text, prompts) : nullptr;
    if (!root)
        return false;
    if (root->name() != "resources")
        return reportInvalidFile(prompts, path);

    // Nothing below can fail the load any more. Problems with single records are reported, but
    // what could be read is used and the call succeeds.
    base = {};
    if (const QStringList problems = base.read(*root, platformTag); !problems.isEmpty())
        reportError(prompts, problems.join('\n'));
    m_baseVersion = version;
    m_platformTag = platformTag;
    // Comes after the version and the tag are set, so that a listener who asks for the same base
    // again can find it current.
    if (onBaseRead)
        onBaseRead();
    return true;
}

bool ProjectResources::loadTextBase(Prompts& prompts) {
    if (!textLocation.isSet())
        return true;
    const QString path = textBaseFile();
    if (!isStored(path))
        return reportError(prompts, message(Message::TextFileNotFound) + '\n' + path);
    const auto root = openXmlDocument(path, prompts);
    if (!root)
        return false;
    if (root->name() != "p")
        return reportInvalidFile(prompts, path);

    texts = {};
    if (const QStringList problems = texts.read(*root, shownLanguage); !problems.isEmpty())
        reportError(prompts, problems.join('\n'));
    return true;
}

bool ProjectResources::setTextBaseFile(const QString& path, const QString& projectFolder, Prompts& prompts) {
    // Comes even before the check for existence, which would already access the path.
    if (const Status allowed = checkComputer(toPath(projectFolder), toPath(path)); !allowed)
        return reportError(prompts, reasonOf(allowed));
    if (!checkFileExists(path, prompts))
        return false;
    const QFileInfo file(path);
    // An export takes along the database that lies beside it.
    confineNamedFiles(toPath(file.absolutePath()));
    // The new location is set first because loadTextBase reads from it. Just the last suffix is
    // cut off, so "a/texts.v2.xml" becomes "texts.v2" in "a", and textBaseFile() adds the suffix
    // again.
    const ResourceLocation former = std::exchange(textLocation, {file.absolutePath(), file.completeBaseName()});
    if (loadTextBase(prompts))
        return true;
    // A project that names an unreadable texts base could not be opened again.
    textLocation = former;
    return false;
}

bool ProjectResources::saveDownloadables(Prompts& prompts, Backups& backups, const BackupPolicy& policy) const {
    const QString& folder = resourceLocation.folder;
    // Built before saveLocked, because the digests need each data file read whole and would
    // prolong the locked step.
    XmlElement packs("downloadables");
    for (auto pack = base.packs.cbegin(); pack != base.packs.cend(); ++pack) {
        const QString dataFile = folder + QString::number(pack.key()) + "/res.dat";
        XmlElement& entry = packs.append("pack");
        entry.setAttribute("url", pack->url);
        entry.setAttribute("p", pack.key());
        entry.setAttribute("md5", getFileMd5(dataFile));
        entry.setAttribute("fsize", QString::number(QFileInfo(dataFile).size()));
    }
    const QString path = resourceBaseFile();
    return saveLocked(path, prompts, [&](Prompts& messages) {
        // Asked inside the locked step, close to the write, since a marker may appear while the
        // digests are made.
        if (isMarkerHeld(toPath(folder + "/../locked")) || isMarkerHeld(toPath(folder + "/locked")))
            return reportError(messages, message(Message::ResourceBaseLocked));
        // The file is read anew and only its list of packs replaced, so that entries which `base`
        // does not hold survive. Without a backup nothing is written.
        const auto root = openXmlDocument(path, messages);
        if (!root || !succeeded(backups.createBakFile(path, policy), messages, Message::ProjectBackupNotCreated, path))
            return false;
        XmlElement& list = root->ensureChild("downloadables");
        list.removeChildren();
        for (const auto& pack : packs.children())
            list.append(pack->clone());
        return succeeded(writeFile(path, toXml(*root)), messages, Message::NamedFileNotOpen, path);
    });
}

QString ProjectResources::filePath(const QString& fileName) const {
    return containedPath(resourceLocation.folder, fileName).value_or(QString());
}

// The result points into `base`, so it must not be kept across a load, which replaces the records.
const ImageResourceInfo* ProjectResources::shownImage(int id) const {
    if (const ImageResourceInfo* image = findRecord(base.images, id))
        return image;
    // An animation without frames gives null here; models are not searched after it.
    if (const AnimationResourceInfo* animation = findRecord(base.animations, id))
        return firstPlayedFrame(*animation);
    const ModelResourceInfo* model = findRecord(base.models, id);
    return model ? &model->texture : nullptr;
}

QString ProjectResources::shownImagePath(int id) const {
    const ImageResourceInfo* image = shownImage(id);
    if (!image)
        return {};
    // Images are asked first, as in shownImage, so that an id found in both gives the picture and
    // the path of the same record. A frame's file name can only be formed with its animation.
    const AnimationResourceInfo* animation = base.images.contains(id) ? nullptr : findRecord(base.animations, id);
    return filePath(animation ? animation->frameFileName(*image) : image->fileName());
}

std::optional<ImageGeometry> ProjectResources::imageGeometry(int id) const {
    const ImageResourceInfo* image = shownImage(id);
    return image ? std::optional(ImageGeometry{image->cw, image->ch, image->px, image->py}) : std::nullopt;
}

// Sizes include the border on both sides: a width of 100 with a border of 2 gives 104. Unlike
// shownImage, this knows no models and returns nullopt for them, whereas an animation without
// frames gives an empty list.
std::optional<QList<QSize>> ProjectResources::textureSizes(int id) const {
    const auto sizeOf = [](const ImageResourceInfo& image) {
        return QSize(image.cw + 2 * image.bs, image.ch + 2 * image.bs);
    };
    if (const ImageResourceInfo* image = findRecord(base.images, id))
        return QList<QSize>{sizeOf(*image)};
    const AnimationResourceInfo* animation = findRecord(base.animations, id);
    if (!animation)
        return std::nullopt;
    QList<QSize> sizes;
    for (const ImageResourceInfo& frame : animation->frames)
        sizes << sizeOf(frame);
    return sizes;
}

TextAttachments ProjectResources::textAttachments(int textId) const {
    const TextInfo* text = findRecord(texts.texts, textId);
    // An unknown text counts as one without pictures and sounds.
    return text ? TextAttachments{text->imageIds, text->soundIds} : TextAttachments();
}

QString getFileMd5(const QString& path) {
    QFile file;
    QCryptographicHash hash(QCryptographicHash::Md5);
    // addData also fails when the file cannot be read to its end, so a digest of only a part is
    // not returned.
    return openToRead(file, path) && hash.addData(&file) ? QString(hash.result().toHex()) : QString();
}

} // namespace tessarine::level
