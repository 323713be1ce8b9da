#pragma once

#include <QApplication>
#include <QWidget>

#include <functional>

namespace tessarine::test {

/// While it lives, new windows have the large font of somebody with a small laptop, or another one, and are in English
/// where their source texts are not.
class SmallScreen {
public:
    /// Without a program, the texts stay as they are.
    explicit SmallScreen(const QString& program = {}, int points = 14);
    ~SmallScreen();
    SmallScreen(const SmallScreen&) = delete;
    SmallScreen& operator=(const SmallScreen&) = delete;

    /// What a visible window does not show whole on a screen of 1024 x 768, on any of its pages, and the fields that
    /// have no name: see `cutTexts` and `namelessFields`. A dialog may scroll what is too tall, but not its buttons.
    [[nodiscard]] static QStringList faultsOf(QWidget& window);
    /// The same for every dialog that the command opens. Each is closed.
    [[nodiscard]] QStringList faultsDuring(const std::function<void()>& command);
    /// The titles of those dialogs so far.
    [[nodiscard]] const QStringList& seen() const { return m_seen; }

private:
    QStringList m_seen;
    const QFont m_usual = QApplication::font();
};

} // namespace tessarine::test
