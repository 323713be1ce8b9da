#pragma once

#include "common/environment/EditorProjectOptions.h"
#include "common/environment/Prompts.h"

#include <QGroupBox>

#include <functional>

class QRadioButton;

namespace tessarine::level {

/// What the open project, if there is one, has to say about a change of the work mode.
struct WorkModeGuard {
    std::function<int()> countOtherUsers = [] { return 0; };
    /// Asks the save question for a modified project, which multi-user mode could not save. False on Cancel.
    std::function<bool()> settleUnsavedChanges = [] { return true; };
};

/// The choice between single-user and multi-user work.
class WorkModeChooser : public QGroupBox {
    Q_OBJECT

public:
    WorkModeChooser(WorkMode mode, WorkModeGuard guard, Prompts& prompts);

    /// The mode to store on OK: the chosen one, unless the user backs out of it when asked to save.
    [[nodiscard]] WorkMode confirmedMode() const;

private:
    WorkMode m_shown;
    WorkModeGuard m_guard;
    QRadioButton* m_multiUser;
};

} // namespace tessarine::level
