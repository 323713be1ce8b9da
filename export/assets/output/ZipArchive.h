#pragma once

#include "common/files/Result.h"

#include <QStringList>

namespace tessarine::exporting {

/// Writes an archive of these files, each under its name without folders. A failure leaves no archive.
Status writeZip(const QString& archive, const QStringList& files);

} // namespace tessarine::exporting
