#pragma once

#include "common/environment/Prompts.h"

#include <QDialog>

class QSpinBox;

namespace tessarine::hub {

/// Edits the hub's main port. OK saves it for all programs.
class ServerOptionsDialog : public QDialog {
    Q_OBJECT

public:
    ServerOptionsDialog(Prompts& prompts, QWidget* parent);

    void accept() override;

private:
    Prompts& m_prompts;
    QSpinBox* m_port;
};

} // namespace tessarine::hub
