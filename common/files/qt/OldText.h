#pragma once

#include <QByteArray>
#include <QString>

class QTextCodec;

namespace tessarine {

/// A text that was not necessarily written by today's programs. They all write UTF-8; older ones and other tools used
/// the encoding of their system.
[[nodiscard]] QString oldText(const QByteArray& bytes);

/// What is taken for the encoding of such a system.
[[nodiscard]] QTextCodec& oldCodec();

} // namespace tessarine
