#pragma once

#include "viewer/base/GData.h"

namespace tessarine::viewer::social {

/// What the cloud asks of the social layer. A friend is an element with "id", "name" and "snflag".
class IFriendSource {
public:
    virtual ~IFriendSource() = default;
    [[nodiscard]] virtual const GDataGroup& installedFriends() const = 0;
    [[nodiscard]] virtual const GDataGroup& invitableFriends() const = 0;
    /// The game's id on Facebook; empty without one.
    [[nodiscard]] virtual std::string getRealAppId() = 0;
    virtual void shareText(const std::string& text) = 0;
};

} // namespace tessarine::viewer::social
