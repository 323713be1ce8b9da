#pragma once

#include <QtGlobal>

namespace tessarine {

/// Brings a window of another process to the top, where the desktop offers a way to. False when the process is known to
/// have no window.
bool raiseWindowOfProcess(qint64 processId);

} // namespace tessarine
