#pragma once

#include "viewer/social/cloud/CloudContext.h"

// The members of a request's "user" that tell who the player is.

namespace tessarine::viewer::social {

enum class SocialIds { Facebook, FacebookAndGameService };

/// "usid", when the player has such an id.
void writeSocialIds(JsonWriter& user, const CloudContext& cloud, SocialIds which);
/// The balances, name, picture, address and friends, as far as they are known.
void writePlayerProfile(JsonWriter& user, const CloudContext& cloud);

} // namespace tessarine::viewer::social
