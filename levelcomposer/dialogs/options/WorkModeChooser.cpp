/*
 * Offers two work modes and lets the guard object to a change either way. Single-user is refused
 * at the click while other users are counted, whereas multi-user is settled only in
 * confirmedMode().
 */
#include "levelcomposer/dialogs/options/WorkModeChooser.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

#include <QRadioButton>

namespace tessarine::level {

WorkModeChooser::WorkModeChooser(WorkMode mode, WorkModeGuard guard, Prompts& prompts)
    : QGroupBox(tr("Work mode")), m_shown(mode), m_guard(std::move(guard)),
      m_multiUser(named<QRadioButton>("multiUserRadioButton", tr("multi-user"))) {
    auto* singleUser = named<QRadioButton>("singleUserRadioButton", tr("single-user"));
    setLayout(row({singleUser, m_multiUser, kStretch}));
    (mode == WorkMode::SingleUser ? singleUser : m_multiUser)->setChecked(true);
    // clicked comes from the user and not from setChecked(), so the constructor's own choice
    // raises no warning.
    connect(singleUser, &QRadioButton::clicked, this, [this, &prompts] {
        if (m_shown == WorkMode::SingleUser || m_guard.countOtherUsers() == 0)
            return;
        prompts.warn(message(Message::Warning), message(Message::OtherUsersWork));
        m_multiUser->setChecked(true);
    });
}

// May ask the user at each call, so call it once, on OK.
WorkMode WorkModeChooser::confirmedMode() const {
    const bool multiUser =
        m_multiUser->isChecked() && (m_shown != WorkMode::SingleUser || m_guard.settleUnsavedChanges());
    return multiUser ? WorkMode::MultiUser : WorkMode::SingleUser;
}

} // namespace tessarine::level
