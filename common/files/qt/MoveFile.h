#pragma once

#include <QString>

namespace tessarine {

/// What `moveFile` does once it has looked at the links.
bool renameUnlessTaken(const QString& source, const QString& target);

} // namespace tessarine
