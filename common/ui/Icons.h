#pragma once

#include <QIcon>
#include <QString>

namespace tessarine {

/// The icon drawn in common/ui/icons/<name>.svg. A name without a picture gives a null icon and a warning.
[[nodiscard]] QIcon icon(const QString& name);

/// The resource path of that picture, for style sheets and painters. A name with a suffix is taken as it is.
[[nodiscard]] QString iconPath(const QString& name);

} // namespace tessarine
