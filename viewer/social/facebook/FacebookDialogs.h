#pragma once

#include "viewer/social/facebook/FacebookTree.h"

namespace tessarine::viewer::social {

/// The two tasks that show the player a dialog of Facebook's, and read the outcome from the address that it ends with.
class FacebookDialogs {
public:
    explicit FacebookDialogs(FacebookSession& session)
        : m_session(session), m_owner(session.owner()), m_tree(session) {}

    void fbPostToWall();
    void fbPostRequest();

private:
    using Outcome = std::function<void(const std::string& url)>;

    void show(FacebookTask task, const char* callback, const std::string& action,
              const IAnalytics::Parameters& parameters, Outcome onUrl);
    /// The wall post as JSON, from the texts that the object's parameters name.
    [[nodiscard]] std::string readPostToWallParams() const;
    void onWallUrl(const std::string& url) const;
    void onRequestUrl(const std::string& url) const;

    FacebookSession& m_session;
    GSocialCommon& m_owner;
    FacebookTree m_tree;
};

} // namespace tessarine::viewer::social
