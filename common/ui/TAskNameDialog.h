#pragma once

#include "common/environment/Prompts.h"

#include <QDialog>

#include <functional>

class QLineEdit;

namespace tessarine {

/// Asks for the name of something new, and stays open while the name is empty or has a fault.
class TAskNameDialog : public QDialog {
    Q_OBJECT

public:
    /// Words the fault of a name for the user; empty for a good name.
    using Check = std::function<QString(const QString& name)>;

    TAskNameDialog(Prompts& prompts, QWidget* parent, Check check = {});

    /// Runs the dialog. Empty when the user cancels.
    [[nodiscard]] QString askName();
    void accept() override;

private:
    [[nodiscard]] QString faultOf(const QString& name) const;

    Prompts& m_prompts;
    Check m_check;
    QLineEdit* m_name;
};

} // namespace tessarine
