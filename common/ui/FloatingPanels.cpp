#include "common/ui/FloatingPanels.h"

#include <QDockWidget>
#include <QEvent>
#include <QMainWindow>
#include <QMoveEvent>
#include <QSet>
#include <QTimer>

namespace tessarine {

namespace {

class PanelKeeper : public QObject {
public:
    explicit PanelKeeper(QMainWindow& window) : QObject(&window), m_window(window) {
        window.installEventFilter(this);
        for (auto* panel : window.findChildren<QDockWidget*>())
            panel->installEventFilter(this);
    }

    bool eventFilter(QObject* watched, QEvent* event) override {
        if (auto* panel = qobject_cast<QDockWidget*>(watched))
            keepPlace(*panel, *event);
        else if (event->type() == QEvent::Show && !event->spontaneous())
            QTimer::singleShot(0, this, [this] { showAnew(); });
        return false;
    }

private:
    /// Some window managers frame a new window in the corner of the screen before they put it into place. Qt may ask
    /// for its place just then, and would open the panel's lists there, and the panel itself at the next start.
    void keepPlace(QDockWidget& panel, const QEvent& event) {
        if (event.type() == QEvent::Show && panel.isFloating()) {
            m_justShown.insert(&panel);
        } else if (event.type() == QEvent::Move && event.spontaneous() && m_justShown.remove(&panel)) {
            const auto& move = static_cast<const QMoveEvent&>(event);
            if (move.pos().isNull())
                QTimer::singleShot(0, &panel, [&panel, place = move.oldPos()] { panel.move(place); });
        }
    }

    void showAnew() {
        for (auto* panel : m_window.findChildren<QDockWidget*>()) {
            if (panel->isFloating() && panel->isVisible()) {
                panel->hide();
                panel->show();
            }
        }
    }

    QMainWindow& m_window;
    QSet<QDockWidget*> m_justShown;
};

} // namespace

void keepPanelsInFront(QMainWindow& window) {
    new PanelKeeper(window);
}

} // namespace tessarine
