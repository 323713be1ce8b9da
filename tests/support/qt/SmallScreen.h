#pragma once

#include <QApplication>
#include <QWidget>

namespace tessarine::test {

/// While it lives, new windows have the large font of somebody with a small laptop.
class SmallScreen {
public:
    SmallScreen() {
        QFont font = m_usual;
        font.setPixelSize(17);
        QApplication::setFont(font);
    }
    ~SmallScreen() { QApplication::setFont(m_usual); }
    SmallScreen(const SmallScreen&) = delete;
    SmallScreen& operator=(const SmallScreen&) = delete;

    /// By how many pixels the window is too wide for a screen of 1024. One that is too tall can scroll.
    [[nodiscard]] static int cutsOff(const QWidget& window) {
        constexpr int kWidthWithoutFrame = 1012;
        return std::max(0, window.minimumSizeHint().width() - kWidthWithoutFrame);
    }

private:
    const QFont m_usual = QApplication::font();
};

} // namespace tessarine::test
