#pragma once

#include <optional>

namespace tessarine::viewer::social {

/// All that decides whether a task has the permission that it needs, and what to do next if not.
struct PermissionCycle {
    enum class Answer { Unknown, Granted, Declined };
    enum class Step {
        GoOn,
        ReadAppPermissions,
        ReadUserPermissions,
        Ask,
        // The task fails.
        Declined,
        NotApproved,
        AlreadyAsked,
        AskedRecently,
        Denied
    };
    /// A limited ask is not repeated within so many launches.
    static constexpr int kAskInterval = 5;

    Answer answer = Answer::Unknown;
    bool appPermissionsRead = false;
    bool appApproved = false;
    /// The player did not start the task, so they are not to be pestered.
    bool limited = true;
    bool askedForEarlierTask = false;
    std::optional<int> launchesSinceAsk;
    // For this task:
    bool userPermissionsRead = false;
    bool asked = false;
    bool askedLast = false;

    [[nodiscard]] Step next() const {
        if (answer != Answer::Unknown)
            return answer == Answer::Granted ? Step::GoOn : Step::Declined;
        if (!appPermissionsRead)
            return Step::ReadAppPermissions;
        if (!appApproved)
            return Step::NotApproved;
        // The limits are on asking. They must not stop the task from learning how its own question was answered.
        if (asked)
            return askedLast ? Step::ReadUserPermissions : Step::Denied;
        if (limited && askedForEarlierTask)
            return Step::AlreadyAsked;
        if (limited && launchesSinceAsk && *launchesSinceAsk < kAskInterval)
            return Step::AskedRecently;
        return userPermissionsRead ? Step::Ask : Step::ReadUserPermissions;
    }
};

} // namespace tessarine::viewer::social
