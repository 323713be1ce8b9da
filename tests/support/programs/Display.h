#pragma once

#include "tests/support/qt/QtTesting.h"

#include <QImage>
#include <QProcess>
#include <QRect>

#include <memory>

struct xcb_connection_t;

namespace tessarine::test {

/// Finds the window of a game, whose title is the game's own.
inline constexpr char kViewerWindow[] = "^viewer(\\.exe)?$";

/// A private X screen with a window manager, and a user's hands and eyes on it.
class Display {
public:
    explicit Display(QSize size = {1280, 800});
    ~Display();

    /// The value for DISPLAY.
    [[nodiscard]] const QString& name() const { return m_name; }

    /// The id of a visible window whose title, or whose program's file name, matches a regular expression; empty when
    /// there is none.
    [[nodiscard]] QString findWindow(const QString& pattern) const;
    /// Waits for such a window and gives it the keyboard.
    [[nodiscard]] QString awaitWindow(const QString& pattern) const;
    /// Waits until no such window is left.
    [[nodiscard]] bool awaitClosed(const QString& pattern) const;
    [[nodiscard]] QString titleOf(const QString& window) const;
    /// For a failure's report: which window has the keyboard, and which there are.
    [[nodiscard]] QString describeWindows() const;
    /// Where the window's content lies on the screen; an empty area when there is no such window.
    [[nodiscard]] QRect geometryOf(const QString& window) const;
    /// A part of the screen, or all of it.
    [[nodiscard]] QImage grab(QRect area) const;

    /// Presses keys named as xdotool names them, with blanks between them: "ctrl+s Return".
    void press(const QString& keys) const;
    void type(const QString& text) const;
    /// Clicks at a point of a window, and waits until the click is on its way there.
    void click(const QString& window, QPoint point, int button = 1) const;
    /// As its close button does.
    void close(const QString& window) const;
    /// Anything else that xdotool can do; gives what it printed.
    QString xdotool(const QStringList& arguments) const;

    /// The whole screen; or one window, whose program has taken in all that came before.
    [[nodiscard]] QImage screenshot(const QString& window = {}) const;
    /// Waits until a window, or the whole screen, looks right. Gives that picture, or a null one.
    [[nodiscard]] QImage awaitPicture(const QString& window, const std::function<bool(const QImage&)>& isRight) const;
    /// The same, once nothing in it has moved for some frames. A first frame can still lack what smooths the next.
    [[nodiscard]] QImage awaitRest(const QString& window, const std::function<bool(const QImage&)>& isRight) const;

private:
    [[nodiscard]] QProcessEnvironment environment() const;
    [[nodiscard]] bool isButtonDown() const;

    QtTemporaryFolder m_folder;
    QString m_name;
    QProcess m_server;
    std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)> m_x;
    QProcess m_windowManager;
};

} // namespace tessarine::test
