#pragma once

#include <QList>
#include <QSize>
#include <QString>

namespace tessarine::test {

using ZipEntries = QList<std::pair<QString, QByteArray>>;

/// The bytes of a zip archive with these entries, whatever their names.
[[nodiscard]] QByteArray zipOf(const ZipEntries& entries);
/// The bytes of a PNG file of one colour.
[[nodiscard]] QByteArray pngOf(QSize size);

} // namespace tessarine::test
