/*
 * Reads a zip archive of effects and turns one chosen effect into a package of an item file, an
 * image base and copied pictures. open() unpacks pictures and .tpa files into the archive's
 * folder, then parses the XML description into cloned effects and a table from shape index to file
 * name. buildExportRes() later joins the two: a particle's shape index leads to a file name, and
 * that to the unpacked picture. Damaged entries and missing pictures are passed over, while a
 * failure to write a description or unpacked file ends the work.
 */
#include "levelcomposer/editors/core/EffectArchive.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/pictures/PictureFile.h"
#include "common/formats/xml/XmlText.h"
#include "levelcomposer/editors/core/FolderName.h"

#include <QCoreApplication>
#include <QImage>
#include <quazip5/quazip.h>
#include <quazip5/quazipfile.h>

namespace tessarine::level {
namespace {

// A few bytes of an archive can stand for gigabytes.
constexpr qint64 kLargestEntry = 64 << 20;
// Shared by all entries of one archive, so eight of the largest size, 8 * 64 MiB, use it up.
constexpr qint64 kLargestArchive = 512 << 20;

const QString kParticle = QStringLiteral("PARTICLE");
const QString kPackageFolder = QStringLiteral("exportObj");

// Translates at run time, so the texts passed in are marked with QT_TRANSLATE_NOOP under the same
// context.
Failure because(const char* text) {
    return failure(QCoreApplication::translate("EffectArchive", text));
}

// Archives may use either slash. There is at least one part even for an empty path, so first() and
// last() can be called on the result.
QStringList pathParts(QString path) {
    return path.replace('\\', '/').split('/');
}

/// Empty for an entry whose name is absolute or leads out of the archive.
QString fileNameOfEntry(const QString& name) {
    // "/a.png" starts with an empty part, "C:\a.png" with a drive, and "x/../a.png" holds a step
    // upwards, so all three give an empty name. "fx/star.png" gives "star.png": folders are
    // dropped and the files lie side by side.
    const QStringList parts = pathParts(name);
    return parts.first().isEmpty() || parts.first().endsWith(':') || parts.contains("..") ? QString() : parts.last();
}

/// Nothing for an entry that is damaged or takes more than is left of the `budget`.
std::optional<QByteArray> readCurrentEntry(QuaZip& zip, qint64& budget) {
    constexpr qint64 kChunk = 1 << 16;
    QuaZipFile entry(&zip);
    if (!entry.open(QIODevice::ReadOnly))
        return std::nullopt;
    QByteArray bytes;
    for (QByteArray chunk; !(chunk = entry.read(kChunk)).isEmpty(); bytes += chunk) {
        // Counts the bytes that really come out, not the size the archive states. Once the budget
        // is below zero, the loop in unzipArch() ends as well.
        budget -= chunk.size();
        if (budget < 0 || bytes.size() > kLargestEntry)
            return std::nullopt;
    }
    // read() gives an empty chunk at the end and on an error alike, so the error code and the
    // stated size tell the two apart.
    const bool whole = entry.getZipError() == UNZ_OK && bytes.size() == entry.usize();
    // Closing compares the checksum.
    entry.close();
    return whole && entry.getZipError() == UNZ_OK ? std::optional(bytes) : std::nullopt;
}

Status writeXml(const QString& path, const XmlElement& root) {
    const Status written = writeFile(path, toXml(root, {.standaloneNo = true}), Durability::Derived);
    if (!written)
        writeLog(kFailureLogLevel, "ObjectEffectImportWizard::buildExportRes can't open file " + path);
    return written;
}

// The names "imgs" match the folder and the base file that buildExportRes() writes. The effect is
// cloned because the archive keeps its own for further exports.
std::unique_ptr<XmlElement> itemFileOf(const XmlElement& effect) {
    auto root = std::make_unique<XmlElement>("exp_object");
    XmlElement& base = root->append("resources").append("graphical_resources");
    base.setAttribute("base_name", "imgs");
    base.setAttribute("path", "imgs");
    base.setAttribute("rp", 1);
    root->append("objects").append(effect.clone());
    return root;
}

} // namespace

Result<std::unique_ptr<EffectArchive>> EffectArchive::open(const QString& path) {
    std::unique_ptr<EffectArchive> archive(new EffectArchive);
    if (!archive->m_folder.isValid())
        return failure(archive->m_folder.errorString());
    const Result<QByteArray> description = archive->unzipArch(path);
    if (!description)
        return description.failure();
    if (const Status read = archive->readDescription(*description); !read) {
        writeLog(kFailureLogLevel, "ObjectEffectImportWizard::updateEffectComboBox can't read as xml file " + path);
        return read.failure();
    }
    return archive;
}

Result<QByteArray> EffectArchive::unzipArch(const QString& path) {
    QuaZip zip(path);
    if (!zip.open(QuaZip::mdUnzip))
        return because(QT_TRANSLATE_NOOP("EffectArchive", "The file is no zip archive, or it is cut short."));

    // Starts as a failure and is replaced by each readable XML entry, so the last one counts.
    Result<QByteArray> description =
        because(QT_TRANSLATE_NOOP("EffectArchive", "The archive holds no readable description of effects."));
    qint64 budget = kLargestArchive;
    for (bool more = zip.goToFirstFile(); more && budget > 0; more = zip.goToNextFile()) {
        const QString name = fileNameOfEntry(zip.getCurrentFileName());
        const std::optional<QString> target = containedPath(m_folder.path(), name);
        const std::optional<QByteArray> bytes = target ? readCurrentEntry(zip, budget) : std::nullopt;
        if (!bytes)
            continue;
        if (name.contains(".png")) {
            if (const Status unpacked = unpackImage(name, *bytes); !unpacked)
                return unpacked.failure();
            continue;
        }
        // Cuts the text at the first zero byte: "<a/>" followed by zeros becomes its four
        // characters.
        if (name.contains(".xml", Qt::CaseInsensitive))
            description = bytes->left(static_cast<int>(qstrnlen(bytes->constData(), bytes->size())));
        if (!name.contains(".tpa", Qt::CaseInsensitive))
            continue;
        if (const Status written = writeFile(*target, *bytes, Durability::Derived); !written) {
            writeLog(kFailureLogLevel, "ObjectEffectImportWizard::unzipArch can't open file " + *target);
            return written.failure();
        }
    }
    return description;
}

// A picture that cannot be decoded is no failure: it gets no path, and packImage() later logs it
// as missing. The key is in lower case, since the description may spell the name differently. The
// file is written as PNG whatever format came in.
Status EffectArchive::unpackImage(const QString& name, const QByteArray& bytes) {
    const Result<QImage> picture = decodePicture(bytes);
    if (!picture)
        return {};
    const QString path = m_folder.filePath(name);
    m_imagePaths.insert(name.toLower(), path);
    return writeFile(path, encodePicture(*picture, "png"), Durability::Derived);
}

Status EffectArchive::readDescription(const QByteArray& text) {
    XmlError error;
    const std::unique_ptr<XmlElement> root = parseXml(text, &error);
    if (!root) {
        return failure(QCoreApplication::translate("EffectArchive", "The description is no valid XML. Line %1: %2")
                           .arg(QString::number(error.line), error.message));
    }

    // Effects can lie in folders or directly under the root. Those in folders come first, and this
    // order gives the indexes that effectNames() and buildExportRes() share.
    std::vector<XmlElement*> holders = root->children("FOLDER");
    holders.push_back(root.get());
    for (const XmlElement* holder : holders) {
        for (const XmlElement* effect : holder->children("EFFECT")) {
            // Cloned, since the parsed tree goes away with this method. Each particle gets its
            // trimmed shape index as "res", or an empty one without a SHAPE_INDEX.
            for (XmlElement* particle : m_effects.emplace_back(effect->clone())->children(kParticle)) {
                const XmlElement* shape = particle->child("SHAPE_INDEX");
                particle->setAttribute("res", shape ? shape->text().trimmed() : QString());
            }
        }
    }
    // Keeps just the file name, as unzipArch() does: "gfx\star.png" becomes "star.png". Without
    // SHAPES an empty element is made and nothing is listed.
    for (const XmlElement* image : root->ensureChild("SHAPES").children("IMAGE"))
        m_imageFiles.insert(image->attribute("INDEX"), pathParts(image->attribute("URL")).last());
    return {};
}

QStringList EffectArchive::effectNames() const {
    QStringList names;
    for (const auto& effect : m_effects)
        names << effect->attribute("NAME");
    return names;
}

// Each call clears the package folder and writes to the same paths, so a new export replaces the
// one before. The status carries the first failure past the remaining writes. Pictures do not
// affect it: one that cannot be copied is logged and the package still succeeds.
Result<EffectArchive::Package> EffectArchive::buildExportRes(int effect) const {
    if (effect < 0 || effect >= std::ssize(m_effects))
        return because(QT_TRANSLATE_NOOP("EffectArchive", "The archive holds no effect."));
    const XmlElement& element = *m_effects[effect];
    const QString folder = m_folder.filePath(kPackageFolder);
    const QString imagesFolder = folder + "/imgs";
    const QString name = plainFolderName(element.attribute("NAME"));
    // The slash belongs to the name, so an effect without a usable one puts its pictures straight
    // into "imgs", and "Fire" into "imgs/Fire/".
    const QString dir = name.isEmpty() ? name : QString(name + '/');
    Status status = removeFolder(folder);
    if (status)
        status = makeFolder(imagesFolder + '/' + dir);

    XmlElement base("resources");
    base.setAttribute("max_int_id", "11391");
    for (const char* section : {"images", "animations", "sounds", "videos", "magicparticles"})
        base.append(section);
    for (const XmlElement* particle : element.children(kParticle)) {
        // The index becomes the image's id, and any other text would be read as the id 0.
        bool isNumber = false;
        const QString shapeIndex = particle->attribute("res");
        if (shapeIndex.toInt(&isNumber); isNumber)
            packImage(shapeIndex, imagesFolder, dir, base.child("images")->append("img"));
    }

    const Package package{folder + "/item.expobj", imagesFolder + "/imgs.vova"};
    // Written after the loop, which fills its "images" section.
    if (status)
        status = writeXml(package.imagesBasePath, base);
    if (status)
        status = writeXml(package.itemPath, *itemFileOf(element));
    if (!status)
        return status.failure();
    return package;
}

// Looks up the index for a file name and that name, in lower case, for the unpacked file. A miss
// in either gives an empty source. The entry is still filled in then, with a size of 0.
void EffectArchive::packImage(const QString& shapeIndex, const QString& imagesFolder, const QString& dir,
                              XmlElement& entry) const {
    const QString file = m_imageFiles.value(shapeIndex);
    const QString source = m_imagePaths.value(file.toLower());
    const std::optional<QString> target = containedPath(imagesFolder, dir + file);
    if (source.isEmpty() || !target || !copyFile(source, *target, IfExists::Replace, Durability::Derived)) {
        writeLog(kFailureLogLevel, QString("ObjectEffectImportWizard::buildExportRes can't copy file %1 to %2")
                                       .arg(m_folder.filePath(file), target.value_or(file)));
    }

    const QSize size = source.isEmpty() ? QSize(0, 0) : pictureSize(source);
    const auto number = [](int value) { return QString::number(value); };
    // The halves are whole numbers: a picture 65 wide and 32 high gets px 32 and py 16. "nm" is
    // the file name without its ending, so "star.png" gives "star".
    const XmlElement::Attribute attributes[] = {{"ch", number(size.height())},
                                                {"bss", "0"},
                                                {"src", file},
                                                {"cw", number(size.width())},
                                                {"py", number(size.height() / 2)},
                                                {"use", "1"},
                                                {"px", number(size.width() / 2)},
                                                {"bs", "0"},
                                                {"cx", "0"},
                                                {"tx", "0"},
                                                {"cy", "0"},
                                                {"rm", "0"},
                                                {"ty", "0"},
                                                {"dir", dir},
                                                {"id", shapeIndex},
                                                {"nm", QString(file).remove(".png")}};
    for (const auto& [name, value] : attributes)
        entry.setAttribute(name, value);
}

} // namespace tessarine::level
