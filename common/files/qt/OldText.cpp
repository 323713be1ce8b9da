/*
 * Decodes the bytes as UTF-8, and all of them anew with `oldCodec` if that fails.
 */
#include "common/files/qt/OldText.h"

#include <QTextCodec>

namespace tessarine {

QString oldText(const QByteArray& bytes) {
    QTextCodec::ConverterState state;
    const QString text = QTextCodec::codecForName("UTF-8")->toUnicode(bytes.constData(), bytes.size(), &state);
    // A text that breaks off within a character leaves `remainingChars`, and so does not pass for
    // UTF-8.
    const bool isUtf8 = state.invalidChars == 0 && state.remainingChars == 0;
    return isUtf8 ? text : oldCodec().toUnicode(bytes);
}

} // namespace tessarine
