#include "common/files/qt/OldText.h"

#include <QTextCodec>

namespace tessarine {

QTextCodec& oldCodec() {
    // The code page of the user's language, whatever `codecForLocale` has been set to.
    return *QTextCodec::codecForName("System");
}

} // namespace tessarine
