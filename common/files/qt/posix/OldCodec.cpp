#include "common/files/qt/OldText.h"

#include <QTextCodec>

namespace tessarine {

QTextCodec& oldCodec() {
    // This system writes UTF-8. Older files come from Windows, where the toolkit's first users were Russian.
    return *QTextCodec::codecForName("Windows-1251");
}

} // namespace tessarine
