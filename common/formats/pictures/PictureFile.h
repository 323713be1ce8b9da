#pragma once

#include "common/files/Result.h"

#include <QImage>

namespace tessarine {

/// Fails, in words for the user that begin with `picture`, when no game can show one of this size.
Status checkPictureSize(QSize size, const QString& picture);

/// Fails, in words for the user, on a file that is no picture or too large a one.
Result<QImage> readPicture(const QString& path);

/// The same for the bytes of such a file.
Result<QImage> decodePicture(const QByteArray& bytes);

/// The bytes of a picture's file, the same on every machine; none when the format is unknown.
[[nodiscard]] QByteArray encodePicture(QImage picture, const QByteArray& format, int quality = -1);

/// From the file's header; invalid when it is no picture. `format` gets its true format, such as "jpeg".
[[nodiscard]] QSize pictureSize(const QString& path, QByteArray* format = nullptr);

/// The file that this thread reads with one of the above, for Qt's message handler: decoders warn without a name.
[[nodiscard]] QString pictureBeingRead();

} // namespace tessarine
