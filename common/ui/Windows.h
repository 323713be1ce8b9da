#pragma once

class QGuiApplication;
class QPoint;
class QRect;
class QSettings;
class QString;
class QWidget;

namespace tessarine {

/// Shows a window, restored and in front of the others.
void bringToFront(QWidget& window);
/// Has `windowInUse` know the windows in which the user works.
void followActiveWindow(const QGuiApplication& application);
/// The window in which the user works, or last did; at first `main`. Messages and questions belong to it, since they
/// hand the keyboard to their parent when they close. Between two of them Qt knows of no active window.
[[nodiscard]] QWidget* windowInUse(QWidget* main);

/// Whether a dialog, a menu or a drag is waiting inside some command.
[[nodiscard]] bool isUserBusy();

/// Keeps a window above all others, or no longer, and shows it where it was.
void setStaysOnTop(QWidget& window, bool onTop);
/// As `bringToFront` when another program asks for it: window managers refuse a plain raise to one that is not in
/// front.
void comeToFront(QWidget& window);

/// Does nothing where no screen would show the window's title, as when a second one has gone.
void moveToRemembered(QWidget& window, QPoint position);
/// The nearest place to the wanted one that leaves the whole window, with its frame, on its screen.
[[nodiscard]] QRect withinScreen(const QWidget& window, QRect wanted);
/// Keeps a window's size and position under the keys `prefix` + "size" and `prefix` + "pos".
void storePlace(const QWidget& window, QSettings& store, const QString& prefix);
/// What is not stored stays as it is.
void restorePlace(QWidget& window, const QSettings& store, const QString& prefix);

/// Whether windows go nowhere, so that nobody can answer a message box.
[[nodiscard]] bool isUnattended();

/// Chooses Qt's offscreen platform when there is no display, without which Qt would crash, or wait for ever on Windows.
/// There, it also has Qt draw everything as large as the user wants it. Each program with windows calls this before it
/// makes the application object.
void prepareForDisplay();
/// For a program that is nothing but its windows: false, with a message on standard error, when nobody can see them.
[[nodiscard]] bool canShowWindows();

/// Opens a page of the documentation that ships beside the programs, such as "first-game.md".
void openHelpPage(const QString& page, QWidget* parent);

} // namespace tessarine
