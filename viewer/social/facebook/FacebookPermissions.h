#pragma once

#include "viewer/social/facebook/FacebookSession.h"
#include "viewer/social/facebook/PermissionCycle.h"

namespace tessarine::viewer::social {

/// Gets a task the permission that it needs, through inner tasks that read the permissions and ask the player.
class FacebookPermissions {
public:
    explicit FacebookPermissions(FacebookSession& session) : m_session(session), m_owner(session.owner()) {}

    /// True when the task may go on. Otherwise it has failed, or runs again after an inner task.
    [[nodiscard]] bool fbCheckCyrclePermission(const std::string& permission, FacebookTask askTask,
                                               bool limited = true);

    void readUserPermissions();
    void readAppPermissions();
    void askToWrite();
    /// No extension can do that yet, so the task ends by its time-out.
    void askToRead();

private:
    [[nodiscard]] PermissionCycle cycleOf(const std::string& permission, FacebookTask askTask) const;
    void read(FacebookSession::GraphRequest request, const char* element);
    void recordAsk(const IFacebookExtension::Permissions& permissions) const;

    FacebookSession& m_session;
    GSocialCommon& m_owner;
};

} // namespace tessarine::viewer::social
