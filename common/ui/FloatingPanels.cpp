#include "common/ui/FloatingPanels.h"

#include <QDockWidget>
#include <QEvent>
#include <QMainWindow>
#include <QTimer>

namespace tessarine {

namespace {

class PanelKeeper : public QObject {
public:
    explicit PanelKeeper(QMainWindow& window) : QObject(&window), m_window(window) { window.installEventFilter(this); }

    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() == QEvent::Show && !event->spontaneous())
            QTimer::singleShot(0, this, [this] { showAnew(); });
        return false;
    }

private:
    void showAnew() {
        for (auto* panel : m_window.findChildren<QDockWidget*>()) {
            if (panel->isFloating() && panel->isVisible()) {
                panel->hide();
                panel->show();
            }
        }
    }

    QMainWindow& m_window;
};

} // namespace

void keepPanelsInFront(QMainWindow& window) {
    new PanelKeeper(window);
}

} // namespace tessarine
