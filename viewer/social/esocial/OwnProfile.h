#pragma once

#include "viewer/social/esocial/SocialContext.h"

// What the networks tell of the player goes into the player's options, where the cloud and scripts read it.

namespace tessarine::viewer::social {

/// For the player who has asked for it. The first time, it also posts the story that the "fbstory" parameters describe.
void storeOwnProfile(SocialContext& social, GSocialCommon& network, int player);
void storeGroupMembership(const SocialContext& social, const GSocialCommon& facebook);
void storeLike(const SocialContext& social, const GSocialCommon& facebook);

} // namespace tessarine::viewer::social
