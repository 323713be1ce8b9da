/*
 * Drives a program through its windows while it may be killed at any moment. `start` has to come
 * first, as it sets the program and the title that the other steps rely on. Keys and clicks go
 * through `focus`, and that through `await`, which gives up when the program ends, so later steps
 * then do nothing.
 */
#include "tests/journeys/losses/Work.h"

#include <QThread>

namespace tessarine::test {

bool Work::complains() const {
    return !m_display.findWindow(kComplaintTitle).isEmpty();
}

int Work::quit() const {
    press("alt+F4");
    return m_program->awaitExit();
}

void Work::startHub() {
    m_installation.start(Program::EditorHub);
    m_display.xdotool({"windowunmap", "--sync", m_display.awaitWindow("^Editor Hub$")});
}

bool Work::start(Program program, const QStringList& arguments, const QString& title) {
    m_title = title;
    m_program = &m_installation.start(program, arguments);
    return await([this] { return !m_display.findWindow(m_title).isEmpty(); });
}

bool Work::await(const std::function<bool()>& condition) const {
    // The end of the program stops the wait too, so that only a real timeout fails the test. The
    // return value then tells the two apart.
    const bool inTime = waitUntil([&] {
        if (!m_program->isRunning() || condition())
            return true;
        // Looking is costly, and the program needs the time more.
        constexpr int kPauseMs = 60;
        QThread::msleep(kPauseMs);
        return false;
    });
    EXPECT_TRUE(inTime) << "The window in front is " << titleInFront();
    return inTime && m_program->isRunning();
}

QString Work::focus(const QString& title) const {
    QString window;
    const bool over = await([&] {
        window = m_display.findWindow(title);
        // Asking for the keyboard is not yet having it, so the window counts once it is reported
        // as the focused one.
        if (!window.isEmpty() && m_display.xdotool({"windowactivate", window, "getwindowfocus"}) == window)
            return true;
        // A complaint keeps the keyboard until it is answered.
        window.clear();
        // When the complaint itself is wanted, seeing it is not enough, and the wait goes on until
        // it has the keyboard.
        return title != kComplaintTitle && !m_display.findWindow(kComplaintTitle).isEmpty();
    });
    return over ? window : QString();
}

void Work::press(const QString& keys) const {
    if (!focus(m_title).isEmpty())
        m_display.press(keys);
}

void Work::click(QPoint point) const {
    if (const QString window = focus(m_title); !window.isEmpty())
        m_display.click(window, point);
}

void Work::acceptBox(const QString& title) const {
    const QString box = focus(title);
    if (box.isEmpty())
        return;
    // The wait below compares window ids, since a second box would have the same title but another
    // id.
    m_display.press("Return");
    // Another one may follow.
    EXPECT_TRUE(waitUntil([&] { return m_display.findWindow(title) != box; }));
}

} // namespace tessarine::test
