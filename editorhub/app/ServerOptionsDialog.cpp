#include "editorhub/app/ServerOptionsDialog.h"

#include "common/link/ServerOptions.h"

#include <QDialogButtonBox>
#include <QFormLayout>
#include <QSpinBox>

namespace tessarine::hub {

namespace {

constexpr int kHighestOfferedPort = 65000;

} // namespace

ServerOptionsDialog::ServerOptionsDialog(int port, QWidget* parent) : QDialog(parent), m_port(new QSpinBox) {
    setWindowTitle(tr("Server options"));
    resize(255, 81);
    m_port->setObjectName("serverPort");
    m_port->setRange(ServerOptions::kDefaultPort, kHighestOfferedPort);
    m_port->setValue(port);
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QFormLayout(this);
    layout->addRow(tr("Server port:"), m_port);
    layout->addRow(buttons);
    m_port->setFocus();
    m_port->selectAll();
}

int ServerOptionsDialog::port() const {
    return m_port->value();
}

} // namespace tessarine::hub
