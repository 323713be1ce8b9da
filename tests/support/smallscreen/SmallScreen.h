#pragma once

#include <QApplication>
#include <QWidget>

namespace tessarine::test {

/// While it lives, new windows have the large font of somebody with a small laptop, and are in English where their
/// source texts are not.
class SmallScreen {
public:
    /// Without a program, the texts stay as they are.
    explicit SmallScreen(const QString& program = {});
    ~SmallScreen();
    SmallScreen(const SmallScreen&) = delete;
    SmallScreen& operator=(const SmallScreen&) = delete;

    /// By how many pixels the window is too wide for a screen of 1024. One that is too tall can scroll.
    [[nodiscard]] static int cutsOff(const QWidget& window);
    /// What a visible window does not show whole on any of its pages when it is as wide as that screen lets it be: each
    /// label, button, tab, group title, table header and choice, and how many pixels it lacks.
    [[nodiscard]] static QStringList cutTexts(QWidget& window);

private:
    const QFont m_usual = QApplication::font();
};

} // namespace tessarine::test
