// Stands in for PVRTexToolCL for the formats that free libraries can encode.

#include "common/files/qt/QtFiles.h"
#include "common/formats/pictures/PictureFile.h"
#include "tools/encoders/pvr/PvrFile.h"

#include <QCommandLineParser>
#include <QCoreApplication>

#include <iostream>

using namespace tessarine;

namespace {

Status convert(const QString& input, const QString& format, const QString& output) {
    const Result<QImage> picture = readPicture(input);
    if (!picture)
        return failure("Cannot read the picture " + input + '\n' + reasonOf(picture));
    const Result<QByteArray> file = encoders::encodePvr(*picture, format);
    return file ? writeFile(output, *file, Durability::Derived) : file.failure();
}

} // namespace

int main(int argc, char** argv) {
    const QCoreApplication application(argc, argv);
    QCommandLineParser parser;
    parser.addHelpOption();
    parser.addOptions({{"i", "The picture to convert.", "file"},
                       {"f", "BC3, r8g8b8a8 or r8.", "format"},
                       {"q", "Accepted and ignored.", "quality"},
                       {"o", "The PVR file to write.", "file"}});
    parser.process(application);

    const Status converted = convert(parser.value("i"), parser.value("f"), parser.value("o"));
    // Qt's own messages would go to a debugger on Windows, where Export does not read them.
    if (!converted)
        std::cerr << qPrintable(reasonOf(converted)) << '\n';
    return converted ? EXIT_SUCCESS : EXIT_FAILURE;
}
