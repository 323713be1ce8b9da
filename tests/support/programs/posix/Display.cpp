#include "tests/support/programs/Display.h"

#include <QThread>
#include <QtEndian>

#include <xcb/xcb.h>

#include <cstdlib>
#include <iostream>

namespace tessarine::test {

namespace {

template <typename Reply>
using XReply = std::unique_ptr<Reply, decltype(&std::free)>;

template <typename Reply>
XReply<Reply> owned(Reply* reply) {
    return {reply, &std::free};
}

xcb_window_t rootOf(xcb_connection_t* x) {
    return xcb_setup_roots_iterator(xcb_get_setup(x)).data->root;
}

xcb_atom_t atom(xcb_connection_t* x, std::string_view name) {
    const auto length = static_cast<uint16_t>(name.size());
    const auto reply = owned(xcb_intern_atom_reply(x, xcb_intern_atom(x, 0, length, name.data()), nullptr));
    return reply ? reply->atom : xcb_atom_t{XCB_ATOM_NONE};
}

/// A message from the window manager to a window's program.
xcb_client_message_event_t message(xcb_connection_t* x, xcb_window_t window, std::string_view name) {
    xcb_client_message_event_t message{};
    message.response_type = XCB_CLIENT_MESSAGE;
    message.format = 32;
    message.window = window;
    message.type = atom(x, "WM_PROTOCOLS");
    message.data.data32[0] = atom(x, name);
    return message;
}

void send(xcb_connection_t* x, const xcb_client_message_event_t& message) {
    xcb_send_event(x, 0, message.window, XCB_EVENT_MASK_NO_EVENT, reinterpret_cast<const char*>(&message));
    xcb_flush(x);
}

/// Asks a window's program for a sign of life, as a window manager does, and waits for it. By then the program has
/// taken in all that came before.
void awaitAnswer(xcb_connection_t* x, xcb_window_t window) {
    // One that is busy for longer is looked at as it is.
    constexpr int kPatienceMs = 1000;
    static uint32_t number = 0;
    xcb_client_message_event_t question = message(x, window, "_NET_WM_PING");
    question.data.data32[1] = ++number;
    question.data.data32[2] = window;
    send(x, question);
    static_cast<void>(waitUntil(
        [&] {
            while (const auto event = owned(xcb_poll_for_event(x))) {
                const auto& answer = reinterpret_cast<const xcb_client_message_event_t&>(*event);
                if ((event->response_type & 0x7F) == XCB_CLIENT_MESSAGE && answer.type == question.type &&
                    answer.data.data32[1] == number)
                    return true;
            }
            return false;
        },
        kPatienceMs));
}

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

Display::Display(QSize size) : m_x(nullptr, &xcb_disconnect) {
    m_server.setStandardErrorFile(QProcess::nullDevice());
    // The server would draw the pointer into the very memory that screenshots are read from.
    m_server.start("Xvfb", {"-displayfd", "1", "-screen", "0", QString("%1x%2x24").arg(size.width()).arg(size.height()),
                            "-fbdir", m_folder.path(), "-nolisten", "tcp", "-noreset", "-nocursor"});
    EXPECT_TRUE(waitUntil([this] { return m_server.canReadLine(); })) << "Xvfb did not start";
    m_name = ':' + m_server.readLine().trimmed();
    m_x.reset(xcb_connect(qPrintable(m_name), nullptr));
    EXPECT_EQ(xcb_connection_has_error(m_x.get()), 0);
    // Programs answer to the root window.
    constexpr uint32_t kAnswers = XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY;
    xcb_change_window_attributes(m_x.get(), rootOf(m_x.get()), XCB_CW_EVENT_MASK, &kAnswers);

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
    if (!active)
        std::cerr << "No window \"" << pattern.toStdString() << "\" has the keyboard. " << describeWindows() << '\n';
    return active ? window : QString();
}

QString Display::describeWindows() const {
    return QString("The keyboard is with \"%1\". There are:\n%2")
        .arg(xdotool({"getwindowfocus", "getwindowname"}),
             xdotool({"search", "--onlyvisible", "--name", ".", "getwindowname", "%@"}));
}

bool Display::awaitClosed(const QString& pattern) const {
    return waitUntil([&] { return findWindow(pattern).isEmpty(); });
}

QString Display::titleOf(const QString& window) const {
    constexpr uint32_t kMostWords = 1000;
    const auto asked = xcb_get_property(m_x.get(), 0, static_cast<xcb_window_t>(window.toULong()),
                                        atom(m_x.get(), "_NET_WM_NAME"), XCB_ATOM_ANY, 0, kMostWords);
    const auto title = owned(xcb_get_property_reply(m_x.get(), asked, nullptr));
    return title ? QString::fromUtf8(static_cast<const char*>(xcb_get_property_value(title.get())),
                                     xcb_get_property_value_length(title.get()))
                 : QString();
}

QRect Display::geometryOf(const QString& window) const {
    const auto id = static_cast<xcb_window_t>(window.toULong());
    const auto placeAsked = xcb_translate_coordinates(m_x.get(), id, rootOf(m_x.get()), 0, 0);
    const auto sizeAsked = xcb_get_geometry(m_x.get(), id);
    const auto place = owned(xcb_translate_coordinates_reply(m_x.get(), placeAsked, nullptr));
    const auto size = owned(xcb_get_geometry_reply(m_x.get(), sizeAsked, nullptr));
    return place && size ? QRect(place->dst_x, place->dst_y, size->width, size->height) : QRect();
}

void Display::close(const QString& window) const {
    send(m_x.get(), message(m_x.get(), static_cast<xcb_window_t>(window.toULong()), "WM_DELETE_WINDOW"));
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
    const auto pointer =
        owned(xcb_query_pointer_reply(m_x.get(), xcb_query_pointer(m_x.get(), rootOf(m_x.get())), nullptr));
    return pointer && (pointer->mask & kAnyButton) != 0;
}

QImage Display::grab(QRect area) const {
    // Looking is costly, and the program needs the time more.
    constexpr int kPauseMs = 20;
    QThread::msleep(kPauseMs);
    // Half of a frame could be on the screen while its program draws. The server now lets everybody else wait.
    xcb_grab_server(m_x.get());
    owned(xcb_get_input_focus_reply(m_x.get(), xcb_get_input_focus(m_x.get()), nullptr));
    const QByteArray screen = m_folder.read("Xvfb_screen0");
    xcb_ungrab_server(m_x.get());
    xcb_flush(m_x.get());
    return decodeXwd(screen, area);
}

QImage Display::screenshot(const QString& window) const {
    if (window.isEmpty())
        return grab({});
    // However slow the machine is, a game has then drawn another frame since the last look.
    awaitAnswer(m_x.get(), static_cast<xcb_window_t>(window.toULong()));
    const QRect area = geometryOf(window);
    return area.isEmpty() ? QImage() : grab(area);
}

QImage Display::awaitPicture(const QString& window, const std::function<bool(const QImage&)>& isRight) const {
    QImage picture;
    const bool seen = waitUntil([&] {
        // The window may still be on its way to its place.
        picture = screenshot(window);
        return !picture.isNull() && isRight(picture);
    });
    return seen ? picture : QImage();
}

QImage Display::awaitRest(const QString& window, const std::function<bool(const QImage&)>& isRight) const {
    constexpr int kLooks = 3;
    QImage last;
    int same = 0;
    return awaitPicture(window, [&](const QImage& seen) {
        same = std::exchange(last, seen) == seen ? same + 1 : 1;
        return same >= kLooks && isRight(seen);
    });
}

} // namespace tessarine::test
