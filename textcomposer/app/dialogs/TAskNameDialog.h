#pragma once

#include "textcomposer/app/dialogs/FormParts.h"

#include <QDialog>

namespace tessarine::texts {

/// Asks for the name of a new record or folder, and refuses an empty one.
class TAskNameDialog : public QDialog {
    Q_OBJECT

public:
    TAskNameDialog(Prompts& prompts, QWidget* parent);

    [[nodiscard]] QString getName() const { return m_name->text(); }
    void accept() override;

private:
    Prompts& m_prompts;
    QLineEdit* m_name;
};

} // namespace tessarine::texts
