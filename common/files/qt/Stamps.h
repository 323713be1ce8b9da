#pragma once

#include <QLocale>

namespace tessarine {

/// A time for files, their names and other programs. Qt's own `toString` writes the digits of the user's language,
/// which no program reads back.
template <typename Time>
[[nodiscard]] QString stampOf(const Time& time, const QString& format) {
    return QLocale::c().toString(time, format);
}

} // namespace tessarine
