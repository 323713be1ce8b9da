#include "editorhub/app/ServerOptionsDialog.h"

#include "common/link/ServerOptions.h"

#include <QDialogButtonBox>
#include <QFormLayout>
#include <QSpinBox>

namespace tessarine::hub {

namespace {

constexpr int kHighestOfferedPort = 65000;

} // namespace

ServerOptionsDialog::ServerOptionsDialog(Prompts& prompts, QWidget* parent)
    : QDialog(parent), m_prompts(prompts), m_port(new QSpinBox) {
    setWindowTitle(tr("Server options"));
    resize(255, 81);
    m_port->setObjectName("serverPort");
    m_port->setRange(ServerOptions::kDefaultPort, kHighestOfferedPort);
    m_port->setValue(ServerOptions::readServerOptions().port);
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QFormLayout(this);
    layout->addRow(tr("Server port:"), m_port);
    layout->addRow(buttons);
    m_port->setFocus();
    m_port->selectAll();
}

void ServerOptionsDialog::accept() {
    QDialog::accept();
    const int oldPort = ServerOptions::readServerOptions().port;
    ServerOptions{m_port->value()}.writeServerOptions();
    if (m_port->value() != oldPort)
        m_prompts.warn(tr("Warning"), tr("So that the changes take effect, restart the server."));
}

} // namespace tessarine::hub
