#pragma once

#include "tests/journeys/losses/Work.h"

namespace tessarine::test {

/// Playing a game in the real Viewer. Points are those of its window, which is 800 by 600 in the middle of the screen.
class GameWork : public Work {
public:
    QString folder() const override { return m_installation.homeFolder() + "/data/Tarvelmont Games/Tarvelmont/Viewer"; }

    int quit() const override {
        m_program->requestEnd();
        return m_program->awaitExit();
    }

protected:
    /// Starts the game and waits until the middle of the window looks right.
    [[nodiscard]] bool play(const QString& gameFolder, const std::function<bool(QRgb)>& isRight) {
        m_title = kViewerWindow;
        m_program = &m_installation.start(Program::Viewer, {}, gameFolder);
        return await([&] { return isRight(colourAt(kMiddle)); });
    }
    [[nodiscard]] QRgb colourAt(QPoint point) const {
        const QImage screen = m_display.screenshot();
        return screen.pixel(screen.rect().center() + point - kMiddle);
    }
    void drag(QPoint from, QPoint to) const {
        const auto at = [](QPoint point) {
            return QStringList{QString::number(point.x()), QString::number(point.y())};
        };
        if (const QString window = focus(m_title); !window.isEmpty())
            m_display.xdotool(QStringList{"mousemove", "--window", window} + at(from) + QStringList{"mousedown", "1"} +
                              QStringList{"mousemove", "--window", window} + at(to) + QStringList{"mouseup", "1"});
    }

private:
    static constexpr QPoint kMiddle{400, 300};
};

} // namespace tessarine::test
