#pragma once

class QString;
class QWidget;

namespace tessarine {

/// Shows a window, restored and in front of the others.
void bringToFront(QWidget& window);

/// Whether windows go nowhere, so that nobody can answer a message box.
[[nodiscard]] bool isUnattended();

/// Chooses Qt's offscreen platform when there is no display. Called before the application object is made.
void allowRunningWithoutDisplay();

/// Opens a page of the documentation that ships beside the programs, such as "first-game.md".
void openHelpPage(const QString& page, QWidget* parent);

} // namespace tessarine
