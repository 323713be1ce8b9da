#pragma once

class QWidget;

namespace tessarine {

/// A box above `window` that is shown while the editors wait for EditorHub, and leaves the window free to work in.
[[nodiscard]] QWidget* createBusyHubNotice(QWidget& window);

} // namespace tessarine
