#include "viewer/social/SocialClasses.h"

namespace tessarine::viewer {

void registerSocialClasses(Engine&) {}

} // namespace tessarine::viewer
