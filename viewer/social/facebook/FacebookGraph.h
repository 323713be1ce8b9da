#pragma once

#include "viewer/social/facebook/FacebookPermissions.h"
#include "viewer/social/facebook/FacebookTree.h"

namespace tessarine::viewer::social {

/// The tasks that are one graph request each. The preamble has passed when one of them is called.
class FacebookGraph {
public:
    FacebookGraph(FacebookSession& session, FacebookPermissions& permissions)
        : m_session(session), m_permissions(permissions), m_owner(session.owner()), m_tree(session) {}

    void fbGetMe();
    void fbGetFriends(bool invitable);
    void fbGetRequests();
    void fbGetGroups();
    void fbGetIsLike();
    void fbPostScore();
    void fbDeleteRequest();
    /// An achievement that the player has on Facebook already is not posted again.
    void fbPostStory();
    /// To the first recipient of the current task that is left.
    void fbPostAppRequest();
    void fbCheckUserAchievements();

private:
    [[nodiscard]] bool mayPublish(const ParamBase& params);
    [[nodiscard]] IAnalytics::Parameters parametersOf(const Story& story) const;

    FacebookSession& m_session;
    FacebookPermissions& m_permissions;
    GSocialCommon& m_owner;
    FacebookTree m_tree;
    std::set<std::string> m_achievedUrls;
};

} // namespace tessarine::viewer::social
