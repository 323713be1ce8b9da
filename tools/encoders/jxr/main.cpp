// Encodes a picture or an uncompressed PVR file as JPEG XR. jxrlib's JxrEncApp does the work, but reads neither,
// so it is handed a TIFF.

#include "common/files/qt/QtFiles.h"
#include "common/formats/pictures/PictureFile.h"
#include "tools/encoders/jxr/Encoder.h"
#include "tools/encoders/pvr/PvrFile.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QDataStream>
#include <QProcess>
#include <QTemporaryDir>

#include <iostream>

using namespace tessarine;

namespace {

/// An uncompressed TIFF of one strip, from a grey or an RGBA picture.
QByteArray toTiff(const QImage& picture) {
    enum Type : quint16 { Short = 3, Long = 4 };
    struct Field {
        quint16 tag;
        Type type;
        int count;
        int value;
    };
    constexpr int kBitsAt = 8;
    constexpr int kPixelsAt = 16;
    const int channels = picture.depth() / 8;
    const int rowSize = picture.width() * channels;
    const int pixelsSize = rowSize * picture.height();
    const bool grey = channels == 1;
    std::vector<Field> fields{
        {256, Long, 1, picture.width()},
        {257, Long, 1, picture.height()},
        {258, Short, channels, grey ? 8 : kBitsAt}, // bits of each channel
        {259, Short, 1, 1},                         // no compression
        {262, Short, 1, grey ? 1 : 2},              // black is zero, or RGB
        {273, Long, 1, kPixelsAt},
        {277, Short, 1, channels},
        {278, Long, 1, picture.height()}, // rows in the strip
        {279, Long, 1, pixelsSize},
    };
    if (!grey)
        fields.push_back({338, Short, 1, 2}); // the fourth channel is straight alpha

    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    out.setByteOrder(QDataStream::LittleEndian);
    out.writeRawData("II*", 4);
    out << kPixelsAt + pixelsSize << quint16{8} << quint16{8} << quint16{8} << quint16{8};
    for (int y = 0; y < picture.height(); ++y)
        out.writeRawData(reinterpret_cast<const char*>(picture.constScanLine(y)), rowSize);
    out << static_cast<quint16>(fields.size());
    for (const Field& field : fields)
        out << field.tag << static_cast<quint16>(field.type) << field.count << field.value;
    out << 0;
    return bytes;
}

Status convert(const QString& input, const QString& output, const QStringList& options) {
    const QByteArray bytes = readFile(input).valueOr({});
    QImage picture = encoders::decodeUncompressedPvr(bytes);
    if (picture.isNull())
        picture = decodePicture(bytes).valueOr({}).convertToFormat(QImage::Format_RGBA8888);
    if (picture.isNull())
        return failure("Cannot read the picture " + input);

    const QTemporaryDir folder;
    if (Status written = writeFile(folder.filePath("picture.tif"), toTiff(picture), Durability::Derived); !written)
        return written;
    const QStringList format = picture.depth() == 8 ? QStringList{"-c", "2"} : QStringList{"-c", "22", "-a", "2"};
    QProcess encoder;
    encoder.setProcessChannelMode(QProcess::ForwardedChannels);
    // On Windows it opens no path with characters that the local code page lacks.
    encoder.setWorkingDirectory(folder.path());
    encoder.start(jxrlibEncoder(), QStringList{"-i", "picture.tif", "-o", "picture.jxr"} + format + options);
    if (!encoder.waitForFinished(-1))
        return Failure{"Cannot run JxrEncApp: install libjxr-tools."};
    if (encoder.exitStatus() != QProcess::NormalExit || encoder.exitCode() != 0)
        return Failure{"JxrEncApp failed."};
    return copyFile(folder.filePath("picture.jxr"), output, IfExists::Replace, Durability::Derived);
}

} // namespace

int main(int argc, char** argv) {
    const QCoreApplication application(argc, argv);
    QCommandLineParser parser;
    parser.addHelpOption();
    parser.addPositionalArgument("picture", "The file to convert, unless -i names it.");
    parser.addOptions({{"i", "The file to convert.", "file"},
                       {"o", "The JPEG XR file to write.", "file"},
                       {"q", "Quantisation up to 255; 0 and 1 lose nothing.", "number"},
                       {"l", "Overlap filtering, 0 to 2.", "number"},
                       {"d", "Chroma sub-sampling, 0 to 3.", "number"}});
    parser.process(application);

    QStringList options{"-q", QString::number(std::max(1, parser.value("q").toInt()))};
    for (const QString& name : {QString("l"), QString("d")}) {
        if (parser.isSet(name))
            options << '-' + name << parser.value(name);
    }
    const Status converted =
        convert(parser.positionalArguments().value(0, parser.value("i")), parser.value("o"), options);
    // Qt's own messages would go to a debugger on Windows, where Export does not read them.
    if (!converted)
        std::cerr << qPrintable(reasonOf(converted)) << '\n';
    return converted ? EXIT_SUCCESS : EXIT_FAILURE;
}
