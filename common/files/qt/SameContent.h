#pragma once

#include <QString>

namespace tessarine {

/// Whether two files hold the same bytes. One that does not exist counts as empty; one that is unreadable differs.
[[nodiscard]] bool haveSameContent(const QString& first, const QString& second);

} // namespace tessarine
