#pragma once

#include "viewer/core/services/OnlineInterfaces.h"

#include <any>

namespace tessarine::viewer::social {

/// What a task of a social network carries. An empty text is one that was not given.
struct ParamBase {
    virtual ~ParamBase() = default;

    /// Without it the task runs only while the player is logged in, and is dropped otherwise.
    bool forcedLogin = true;
    /// Whatever the handler needs to know when the task has ended.
    std::any purpose;
};

struct ParamPostScore : ParamBase {
    std::int64_t score = 0;
    std::string data;
};

struct ParamDeleteRequest : ParamBase {
    std::string messageId;
};

struct ParamPostStory : ParamBase {
    Story story;
};

/// Stands in for the description that the object's parameters give.
struct ParamPostToWall : ParamBase {
    std::string text;
};

/// An application request to other players.
struct AppRequest {
    /// On Facebook a `Direct` request to named friends is sent without a dialog.
    enum class Type { Plain = 0, Invitation = 1, Direct = 2 };

    std::string title;
    std::string message;
    std::string data;
    /// One id, or several with "," between them.
    std::string userId;
    /// A JSON array.
    std::string excludeUserIds;
    bool frictionless = true;
    Type type = Type::Plain;
};

struct ParamPostRequest : ParamBase {
    AppRequest request;
    /// The recipients that have not been served yet.
    std::vector<std::string> userIds;
};

} // namespace tessarine::viewer::social
