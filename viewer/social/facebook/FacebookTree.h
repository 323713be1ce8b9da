#pragma once

#include "viewer/social/facebook/FacebookSession.h"

namespace tessarine::viewer::social {

/// Stores Facebook's answers in the object's parameters, where scripts and the social layer read them. An element of a
/// list is known by its "id" and updated in place.
class FacebookTree {
public:
    explicit FacebookTree(const FacebookSession& session) : m_session(session), m_owner(session.owner()) {}

    void storeMe(const JsonView& answer) const;
    /// The invitable friends replace all friends who do not play.
    void storeFriends(const JsonView& answer, bool invitable) const;
    void storeRequests(const JsonView& answer) const;
    void storeGroups(const JsonView& answer) const;
    void storeIsLike(const JsonView& answer) const;
    /// Sets "request" on the friends that a request went to.
    void markRequested(std::span<const std::string> ids, const char* callback) const;

    /// Whether a like, score or achievement is about this game.
    [[nodiscard]] bool isOfThisApp(const JsonView& entry) const;

private:
    void storePerson(const GDataPtr& element, const JsonView& person, const char* callback) const;
    void removeFriendsWhoDoNotPlay(GData& friends) const;

    const FacebookSession& m_session;
    GSocialCommon& m_owner;
};

} // namespace tessarine::viewer::social
