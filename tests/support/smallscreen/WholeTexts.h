#pragma once

#include <QStringList>

class QWidget;

namespace tessarine::test {

/// What a visible window, as it stands, does not show whole: the text of each label, button, tab, title, table header,
/// row and choice, the usual content of each field, and what lies beside an area that cannot scroll to it. Each line
/// tells how many pixels are lacking.
[[nodiscard]] QStringList cutTexts(const QWidget& window);

/// The fields of a visible window that say nowhere what they are for: neither with a label or a title, nor with a tool
/// tip or a placeholder.
[[nodiscard]] QStringList namelessFields(const QWidget& window);

} // namespace tessarine::test
