#pragma once

#include <QDialog>

class QSpinBox;

namespace tessarine::hub {

/// Asks for the hub's main port.
class ServerOptionsDialog : public QDialog {
    Q_OBJECT

public:
    ServerOptionsDialog(int port, QWidget* parent);

    [[nodiscard]] int port() const;

private:
    QSpinBox* m_port;
};

} // namespace tessarine::hub
