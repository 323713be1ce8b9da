#pragma once

#include <QtGlobal>

namespace tessarine {

/// Brings a window of another process to the top. Does nothing where the desktop offers no way to.
void raiseWindowOfProcess(qint64 processId);

} // namespace tessarine
