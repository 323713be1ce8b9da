#include "tools/encoders/jxr/Encoder.h"

#include <QCoreApplication>

/// It ships beside one of this program's two names. The other differs from it in capitals alone, which mean nothing
/// here.
QString jxrlibEncoder() {
    return QCoreApplication::applicationDirPath() + "/../jpegxr/JxrEncApp.exe";
}
