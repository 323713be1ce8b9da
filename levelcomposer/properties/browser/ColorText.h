#pragma once

#include <QColor>
#include <QIcon>

namespace tessarine::level {

/// The colour of a stored text, RRGGBB or AARRGGBB in hexadecimal; invalid when it is neither.
[[nodiscard]] QColor colorFromText(const QString& text, bool withAlpha);
[[nodiscard]] QString colorToText(const QColor& color, bool withAlpha);
/// A small sample of the colour, over a chequer that shows how transparent it is.
[[nodiscard]] QIcon colorSwatch(const QColor& color);

} // namespace tessarine::level
