#pragma once

#include <QAction>
#include <QApplication>
#include <QDockWidget>
#include <QTimer>

namespace tessarine::assets {

/// Comes and goes with what it shows, but stays away once the user has closed it, until the menu brings it back.
class PanelDock : public QDockWidget {
public:
    explicit PanelDock(const QString& title) : QDockWidget(title) {
        connect(toggleViewAction(), &QAction::triggered, this, [this](bool on) { m_closed = !on; });
        m_click.setSingleShot(true);
        m_click.callOnTimeout(this, [this] { showIf(m_hasContent); });
    }

    /// Waits for the end of a click or a drag, as what lies above gets another height, and would move from under the
    /// pointer.
    void showIf(bool hasContent) {
        m_hasContent = hasContent;
        if (QApplication::mouseButtons() != Qt::NoButton)
            m_click.start(QApplication::doubleClickInterval());
        else
            setVisible(hasContent && !m_closed);
    }

protected:
    void closeEvent(QCloseEvent* event) override {
        m_closed = true;
        QDockWidget::closeEvent(event);
    }

private:
    QTimer m_click;
    bool m_hasContent = false;
    bool m_closed = false;
};

} // namespace tessarine::assets
