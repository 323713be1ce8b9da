/*
 * Takes each texture of a build through the chain of converters that its quality and optimisation
 * select, replacing its files on disk and its names in step. `transformTextures` first works out
 * the chains and checks for name clashes, then converts one texture after another with progress
 * and a time estimate. `apply` sends a converter to the alpha split, which works in this process,
 * or to an encoder by way of `replaceFile`. Converters read the suffixes left by earlier ones, so
 * the order within a chain matters, and one that does not fit a texture is passed over.
 */
#include "export/assets/conversion/TextureConverter.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "project/model/Messages.h"

#include <QDir>
#include <QElapsedTimer>
#include <QSet>

namespace tessarine::exporting {

using level::Message;
using level::message;

namespace {

constexpr int kUsualJpegQuality = 90;

// How one converter calls the PVR tool. `arguments` is split at single spaces, so an argument
// cannot contain one, and `operation` appears in the log when a source cannot be removed.
struct PvrFormat {
    Converter converter;
    const char* operation;
    const char* arguments;
    const char* suffix;
    /// Otherwise it takes everything but JPEG.
    bool pngOnly;
};

// Each converter that `apply` leaves to `applyPvrTool` needs a row here, as the lookup there
// relies on finding one. `applyJxrMobile` recognises its input by these suffixes, so a change must
// be made in both places.
constexpr PvrFormat kPvrFormats[] = {
    {Converter::BC3, "transformToBC3", "-f BC3 -q pvrtcbest", "bc3", true},
    {Converter::ETC, "transformToETC", "-f ETC1 -q pvrtcbest", "etc1", true},
    {Converter::PVRTC_RGB, "transformToPVRTC_RGB", "-f PVRTC1_4_RGB -q pvrtcbest", "pvr", false},
    {Converter::PVRTC_RGBA, "transformToPVRTC_RGBA", "-f PVRTC1_4 -q pvrtcbest", "pvr", false},
    {Converter::UncompressedRGBA, "transformToUncompressedRGBA", "-f r8g8b8a8", "pvr_8888", false},
    {Converter::A8, "transformToA8", "-f r8", "pvr_a8", false},
};

QString suffixOf(const QString& name) {
    return QFileInfo(name).suffix().toLower();
}

// A name without a suffix counts as a PNG.
bool isPng(const QString& name) {
    return suffixOf(name) == "png" || suffixOf(name).isEmpty();
}

bool isJpeg(const QString& name) {
    return suffixOf(name) == "jpg" || suffixOf(name) == "jpeg";
}

// "a.png" becomes "a." and then "a", which gives "a_a.png".
QString alphaNameOf(const QString& name) {
    return replaceSuffix(name, "").chopped(1) + "_a.png";
}

/// The files that splitting off a texture's alpha writes beside it, under names that another texture may have.
QStringList sideFilesOf(const QString& name, const ConversionChain& chain) {
    const auto has = [&](Converter converter) { return std::ranges::count(chain.converters, converter) > 0; };
    // For "a.png" the JPEG split writes "a.jpg" and "a_a.png". The PNG split puts the colour back
    // into "a.png", so the alpha file is its one new name.
    if (isPng(name) && has(Converter::JpgWithAlpha))
        return {replaceSuffix(name, "jpg"), alphaNameOf(name)};
    return isPng(name) && has(Converter::Png) ? QStringList{alphaNameOf(name)} : QStringList();
}

Failure nameTaken(const QString& name, const QString& newName) {
    return failure(name + " would become " + newName + ", which is another picture. Rename one of them.");
}

Failure alphaMissing(const ExportTexture& texture) {
    return failure("There is no alpha file for " + texture.name);
}

/// Moves the alpha of an ARGB picture into a grey one, and leaves the picture opaque.
QImage takeAlpha(QImage& picture) {
    // The picture must have 32-bit ARGB pixels, since its rows are read as QRgb. Rows are fetched
    // one by one because QImage pads them: a grey row of 5 pixels takes 8 bytes.
    QImage alpha(picture.size(), QImage::Format_Grayscale8);
    for (int y = 0; y < picture.height(); ++y) {
        auto* pixels = reinterpret_cast<QRgb*>(picture.scanLine(y));
        uchar* alphas = alpha.scanLine(y);
        for (int x = 0; x < picture.width(); ++x) {
            alphas[x] = static_cast<uchar>(qAlpha(pixels[x]));
            // Sets the top byte to 255: 0x80112233 gives the alpha 0x80 and becomes 0xFF112233.
            pixels[x] |= ~RGB_MASK;
        }
    }
    picture = picture.convertToFormat(QImage::Format_RGB888);
    return alpha;
}

QString timeLeftText(qint64 estimateMs) {
    using namespace std::chrono;
    const milliseconds estimate(estimateMs);
    // The last number is the whole estimate, not a remainder: 90,061,000 ms reads as 1 day, time
    // 1:1:1, ms 90061000.
    const hh_mm_ss time(estimate % days(1));
    return QString("Time left: days %1 time %2:%3:%4 ms %5")
        .arg(estimate / days(1))
        .arg(time.hours().count())
        .arg(time.minutes().count())
        .arg(time.seconds().count())
        .arg(estimateMs);
}

} // namespace

// Chains and side files are checked for the whole list before the first conversion, so a bad
// setting or a clash found here leaves the files untouched.
Status TextureConverter::transformTextures(std::vector<ExportTexture>& textures) {
    QSet<QString> paths;
    for (const ExportTexture& texture : textures)
        paths << pathOf(texture, texture.name);

    std::vector<ConversionChain> chains;
    for (const ExportTexture& texture : textures) {
        const auto [quality, optimization] = qualityAndOptimization(texture);
        auto chain = conversionChain(m_settings.platformTypeId, quality, optimization, m_settings.convertToPvr);
        if (!chain)
            return failure(
                QString("There is no texture format for platform type %1, quality %2 and optimization %3: %4")
                    .arg(m_settings.platformTypeId)
                    .arg(quality)
                    .arg(optimization)
                    .arg(texture.name));
        for (const QString& name : sideFilesOf(texture.name, *chain)) {
            if (paths.contains(pathOf(texture, name)))
                return nameTaken(texture.name, name);
        }
        chains.push_back(std::move(*chain));
    }

    const int total = static_cast<int>(textures.size());
    m_progress.start(message(Message::TransformingTextures), total);
    QElapsedTimer clock;
    clock.start();
    for (int done = 1; done <= total; ++done) {
        if (Status transformed = transform(textures[done - 1], chains[done - 1]); !transformed)
            return transformed;
        // Assumes that the remaining textures take the average time so far: after 10 of 40 in
        // 60,000 ms, 30 * 60,000 / 10 gives 180,000 ms.
        m_progress.setLabel(
            QString("%1 \n %2")
                .arg(message(Message::TransformingTextures), timeLeftText((total - done) * clock.elapsed() / done)));
        m_progress.advance();
        // Looked at between textures, so the one just converted is complete. A cancellation during
        // the last texture still makes the call fail.
        if (m_progress.cancelled())
            return Failure{"The conversion of textures was cancelled"};
    }
    return {};
}

Status TextureConverter::transform(ExportTexture& texture, const ConversionChain& chain) {
    if (!chain.supported)
        m_notice(message(Message::CompressionUnsupported));
    // Each converter works on the names left by the one before: JpgWithAlpha turns "a.png" into
    // "a.jpg", which JXR then turns into "a.jxr".
    for (const Converter converter : chain.converters) {
        const Handled handled = apply(converter, texture, chain.jxrQuality);
        if (!handled)
            return handled.failure();
        if (*handled)
            std::tie(texture.quality, texture.optimization) = qualityAndOptimization(texture);
    }
    return {};
}

TextureConverter::Handled TextureConverter::apply(Converter converter, ExportTexture& texture, int jxrQuality) {
    switch (converter) {
    case Converter::Png:
        return splitAlpha(texture, "png");
    case Converter::JpgWithAlpha:
        return splitAlpha(texture, "jpg");
    case Converter::JXR:
        if (suffixOf(texture.name).isEmpty())
            return false;
        return replaceFile(texture, texture.name, "jxr", "transformToJXR", [&](const auto& source, const auto& target) {
            return m_encoders.convertToJXR(source, target, jxrQuality);
        });
    case Converter::JXRMobile:
        return applyJxrMobile(texture);
    default:
        return applyPvrTool(converter, texture);
    }
}

TextureConverter::Handled TextureConverter::splitAlpha(ExportTexture& texture, const QString& colourSuffix) {
    if (!isPng(texture.name))
        return false;
    const QString source = pathOf(texture, texture.name);
    // Converting a null image gives a null image, so the one check below also catches a file that
    // could not be read.
    QImage colour = QImage(source).convertToFormat(QImage::Format_ARGB32);
    if (colour.isNull())
        return failure("Cannot read the picture " + source);

    // Must come before `takeAlpha`, which makes the picture opaque; after that the transparent
    // pixels could no longer be told apart.
    colourTransparentPixels(colour, m_settings.colorCorrosion);
    const QString alphaName = alphaNameOf(texture.name);
    if (Status saved = savePicture(takeAlpha(colour), pathOf(texture, alphaName)); !saved)
        return saved.failure();
    const QString colourName = replaceSuffix(texture.name, colourSuffix);
    const int jpegQuality = m_settings.jpegQuality == -1 ? kUsualJpegQuality : m_settings.jpegQuality;
    if (Status saved = savePicture(colour, pathOf(texture, colourName), isJpeg(colourName) ? jpegQuality : -1); !saved)
        return saved.failure();

    // Under an unchanged name the colour has just been saved over the source, and removing it
    // would lose the result.
    if (colourName != texture.name)
        removeFile(source);
    // The names change only after both files are saved, so a failure leaves the texture naming its
    // source.
    texture.name = colourName;
    texture.alphaName = alphaName;
    return true;
}

TextureConverter::Handled TextureConverter::applyPvrTool(Converter converter, ExportTexture& texture) {
    const PvrFormat& format = *std::ranges::find(kPvrFormats, converter, &PvrFormat::converter);
    // The colour file's suffix decides even for A8, which then works on the alpha file. A8
    // therefore passes over a texture whose colour is JPEG.
    if (format.pngOnly ? !isPng(texture.name) : isJpeg(texture.name))
        return false;
    QString& name = converter == Converter::A8 ? texture.alphaName : texture.name;
    // The alpha name is filled in by the split, so a chain must have Png before A8.
    if (name.isEmpty())
        return alphaMissing(texture);
    return replaceFile(texture, name, format.suffix, format.operation, [&](const auto& source, const auto& target) {
        return m_encoders.convertUsingPVRTool(source, target, QString(format.arguments).split(' '));
    });
}

TextureConverter::Handled TextureConverter::applyJxrMobile(ExportTexture& texture) {
    const QString suffix = suffixOf(texture.name);
    // For "etc1" and "pvr" colour files the alpha file alone is converted, and the colour stays as
    // it is. For "pvr_8888" the colour file itself becomes JPEG XR.
    const bool alphaOnly = suffix == "etc1" || suffix == "pvr";
    if (!alphaOnly && suffix != "pvr_8888")
        return false;
    // The alpha must have been through A8 first; a plain "a_a.png" is refused here.
    if (alphaOnly && suffixOf(texture.alphaName) != "pvr_a8")
        return alphaMissing(texture);
    return replaceFile(
        texture, alphaOnly ? texture.alphaName : texture.name, "jxr", "transformToJXRMobile",
        [&](const auto& source, const auto& target) { return m_encoders.convertToJXRMobile(source, target); });
}

TextureConverter::Handled TextureConverter::replaceFile(const ExportTexture& texture, QString& name,
                                                        const QString& suffix, const char* operation,
                                                        const Encode& encode) {
    const QString newName = replaceSuffix(name, suffix);
    const QString source = pathOf(texture, name);
    const QString target = pathOf(texture, newName);
    // The first source to claim a target passes, because the lookup falls back to that source. If
    // "a.png" has become "a.jxr", a later "a.jpg" is refused, while "a.png" listed again is
    // accepted.
    if (m_sourceOfConverted.value(target, source) != source)
        return nameTaken(name, newName);
    m_sourceOfConverted.insert(target, source);
    // A target that exists is taken as it is. This covers a source listed twice, whose file was
    // encoded and removed the first time.
    if (!texture.reused && !QFileInfo::exists(target)) {
        if (Status encoded = encode(source, target); !encoded)
            return encoded.failure();
    }
    // A source that cannot be removed is logged and does not fail the conversion.
    if (source != target && QFileInfo::exists(source) && !removeFile(source))
        writeLog(kFailureLogLevel, QString("ProjectDataManager::%1 can't remove file %2").arg(operation, source));
    // `name` refers to one of the texture's own names, so the texture changes here although it is
    // passed as const.
    name = newName;
    return true;
}

// The two values fall back separately: a texture with 2 and -1 under export settings 0 and 1 gives
// 2 and 1.
std::pair<int, int> TextureConverter::qualityAndOptimization(const ExportTexture& texture) const {
    return {texture.quality == -1 ? m_settings.quality : texture.quality,
            texture.optimization == -1 ? m_settings.optimization : texture.optimization};
}

QString TextureConverter::pathOf(const ExportTexture& texture, const QString& name) const {
    const QString pack = texture.pack == 0 ? QString() : QString::number(texture.pack);
    // The inner cleaning drops a trailing slash, so that "images/" and pack 2 give "images2/a.png"
    // and not "images/2/a.png". The outer one gives equal paths one spelling, which the set and
    // the hash of paths depend on.
    return QDir::cleanPath(QDir::cleanPath(m_settings.imagesFolder) + pack + '/' + name);
}

} // namespace tessarine::exporting
