#pragma once

#include <QLoggingCategory>

namespace tessarine {

/// The link's diagnostic lines. QT_LOGGING_RULES="tessarine.link.debug=true" shows them.
inline Q_LOGGING_CATEGORY(linkLog, "tessarine.link", QtInfoMsg)

} // namespace tessarine
