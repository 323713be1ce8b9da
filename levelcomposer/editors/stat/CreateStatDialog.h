#pragma once

#include "common/environment/Prompts.h"
#include "levelcomposer/editors/core/StatEvents.h"

#include <QDialog>

class QLineEdit;

namespace tessarine::level {

/// Asks for the number of a new group or the name of a new event or param, until it is a good one. It keeps its text
/// from one question to the next.
class CreateStatDialog : public QDialog {
    Q_OBJECT

public:
    using Check = std::function<StatEvents::NameCheck(const QString&)>;

    CreateStatDialog(Prompts& prompts, QWidget* parent);

    /// Nothing when the user calls it off.
    [[nodiscard]] std::optional<QString> askForName(Check check);
    void accept() override;

private:
    Prompts& m_prompts;
    QLineEdit* m_name;
    Check m_check;
};

} // namespace tessarine::level
