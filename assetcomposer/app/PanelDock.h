#pragma once

#include <QAction>
#include <QDockWidget>

namespace tessarine::assets {

/// Comes and goes with what it shows, but stays away once the user has closed it, until the menu brings it back.
class PanelDock : public QDockWidget {
public:
    explicit PanelDock(const QString& title) : QDockWidget(title) {
        connect(toggleViewAction(), &QAction::triggered, this, [this](bool on) { m_closed = !on; });
    }

    void showIf(bool hasContent) { setVisible(hasContent && !m_closed); }

protected:
    void closeEvent(QCloseEvent* event) override {
        m_closed = true;
        QDockWidget::closeEvent(event);
    }

private:
    bool m_closed = false;
};

} // namespace tessarine::assets
