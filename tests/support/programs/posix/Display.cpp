#include "tests/support/programs/Display.h"

#include <QRegularExpression>
#include <QThread>
#include <QtEndian>

#include <xcb/xcb.h>

#include <cstdlib>
#include <iostream>

namespace tessarine::test {

namespace {

/// The words of an XWD file's header that matter here.
enum XwdWord { HeaderSize = 0, Width = 4, Height = 5, BytesPerLine = 12, ColourCount = 19, WordCount = 25 };

QImage decodeXwd(const QByteArray& file, QRect area) {
    constexpr int kColourSize = 12;
    if (file.size() < WordCount * 4)
        return {};
    const auto word = [&](XwdWord index) { return qFromBigEndian<qint32>(file.constData() + index * 4); };
    const auto* pixels =
        reinterpret_cast<const uchar*>(file.constData()) + word(HeaderSize) + word(ColourCount) * kColourSize;
    // The screen leaves the fourth byte of a pixel undefined.
    return QImage(pixels, word(Width), word(Height), word(BytesPerLine), QImage::Format_RGB32)
        .copy(area)
        .convertToFormat(QImage::Format_RGB888)
        .convertToFormat(QImage::Format_RGB32);
}

} // namespace

Display::Display(QSize size) {
    m_server.setStandardErrorFile(QProcess::nullDevice());
    // The server would draw the pointer into the very memory that screenshots are read from.
    m_server.start("Xvfb", {"-displayfd", "1", "-screen", "0", QString("%1x%2x24").arg(size.width()).arg(size.height()),
                            "-fbdir", m_folder.path(), "-nolisten", "tcp", "-noreset", "-nocursor"});
    EXPECT_TRUE(waitUntil([this] { return m_server.canReadLine(); })) << "Xvfb did not start";
    m_name = ':' + m_server.readLine().trimmed();

    // The window manager runs this command when it is ready to take windows.
    m_windowManager.setProcessEnvironment(environment());
    m_windowManager.start("openbox", {"--startup", "touch " + m_folder / "ready"});
    EXPECT_TRUE(waitUntil([this] { return m_folder.exists("ready"); })) << "openbox did not start";
}

Display::~Display() {
    m_windowManager.kill();
    m_windowManager.waitForFinished();
    m_server.terminate();
    m_server.waitForFinished();
}

QProcessEnvironment Display::environment() const {
    QProcessEnvironment variables = QProcessEnvironment::systemEnvironment();
    variables.insert("DISPLAY", m_name);
    return variables;
}

QString Display::xdotool(const QStringList& arguments) const {
    QProcess tool;
    tool.setProcessEnvironment(environment());
    tool.start("xdotool", arguments);
    EXPECT_TRUE(tool.waitForFinished(kDeadlineMs)) << "xdotool " << arguments.join(' ');
    return QString::fromUtf8(tool.readAllStandardOutput()).trimmed();
}

QString Display::findWindow(const QString& pattern) const {
    return xdotool({"search", "--onlyvisible", "--name", "--classname", pattern}).section('\n', -1);
}

QString Display::awaitWindow(const QString& pattern) const {
    QString window;
    const bool active = waitUntil([&] {
        window = findWindow(pattern);
        return !window.isEmpty() && xdotool({"windowactivate", window, "getwindowfocus"}) == window;
    });
    if (!active) {
        std::cerr << "No window \"" << pattern.toStdString() << "\" has the keyboard, which is with \""
                  << xdotool({"getwindowfocus", "getwindowname"}).toStdString() << "\". There are:\n"
                  << xdotool({"search", "--onlyvisible", "--name", ".", "getwindowname", "%@"}).toStdString() << '\n';
    }
    return active ? window : QString();
}

bool Display::awaitClosed(const QString& pattern) const {
    return waitUntil([&] { return findWindow(pattern).isEmpty(); });
}

QString Display::titleOf(const QString& window) const {
    return xdotool({"getwindowname", window});
}

QRect Display::geometryOf(const QString& window) const {
    // The position that xdotool reports counts the frame twice; where it puts the pointer is right.
    const QString report = xdotool({"getmouselocation", "--shell", "getwindowgeometry", "--shell", window, "mousemove",
                                    "--window", window, "0", "0", "getmouselocation", "--shell"});
    const auto numbers = [&](const QString& key) {
        QList<int> values;
        for (const QString& line : report.split('\n').filter(QRegularExpression('^' + key + '=')))
            values << line.section('=', 1).toInt();
        return values.isEmpty() ? QList<int>{0} : values;
    };
    xdotool({"mousemove", QString::number(numbers("X").first()), QString::number(numbers("Y").first())});
    return {numbers("X").last(), numbers("Y").last(), numbers("WIDTH").last(), numbers("HEIGHT").last()};
}

void Display::press(const QString& keys) const {
    xdotool(QStringList{"key"} + keys.split(' '));
}

void Display::type(const QString& text) const {
    xdotool({"type", "--", text});
}

void Display::click(const QString& window, QPoint point, int button) const {
    xdotool({"mousemove", "--window", window, QString::number(point.x()), QString::number(point.y()), "click",
             QString::number(button)});
    // The window manager gets each press first, and keys would overtake those that it still holds back.
    EXPECT_TRUE(waitUntil([this] { return !isButtonDown(); }));
}

bool Display::isButtonDown() const {
    constexpr uint16_t kAnyButton =
        XCB_BUTTON_MASK_1 | XCB_BUTTON_MASK_2 | XCB_BUTTON_MASK_3 | XCB_BUTTON_MASK_4 | XCB_BUTTON_MASK_5;
    const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> x(xcb_connect(qPrintable(m_name), nullptr),
                                                                         &xcb_disconnect);
    if (xcb_connection_has_error(x.get()))
        return false;
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(x.get())).data->root;
    const std::unique_ptr<xcb_query_pointer_reply_t, decltype(&std::free)> pointer(
        xcb_query_pointer_reply(x.get(), xcb_query_pointer(x.get(), root), nullptr), &std::free);
    return pointer && (pointer->mask & kAnyButton) != 0;
}

QRect Display::areaOf(const QString& window) const {
    return window.isEmpty() ? QRect() : geometryOf(window);
}

QImage Display::grab(QRect area) const {
    return decodeXwd(m_folder.read("Xvfb_screen0"), area);
}

QImage Display::screenshot(const QString& window) const {
    return grab(areaOf(window));
}

QImage Display::awaitPicture(const QString& window, const std::function<bool(const QImage&)>& isRight) const {
    constexpr int kPauseMs = 30;
    const QRect area = areaOf(window);
    QImage picture;
    const bool seen = waitUntil([&] {
        // Looking is costly, and the program needs the time more.
        QThread::msleep(kPauseMs);
        picture = grab(area);
        return !picture.isNull() && isRight(picture);
    });
    return seen ? picture : QImage();
}

} // namespace tessarine::test
