/*
 * Makes the social classes and services known to an engine, in two steps. The first function fills
 * the factory with the classes and registers the services for advertisements and pictures; the
 * second adds only the reporting services, at a later time. In both, a service that another one
 * needs is registered inside the argument list of the other.
 */
#include "viewer/social/SocialClasses.h"

#include "viewer/core/Engine.h"
#include "viewer/social/ads/GAdvertisement.h"
#include "viewer/social/ads/IAdConfigService.h"
#include "viewer/social/cloud/GCloud.h"
#include "viewer/social/cloud/rows/GLeaderboardsItem.h"
#include "viewer/social/cloud/rows/GPollItem.h"
#include "viewer/social/esocial/GESocial.h"
#include "viewer/social/esocial/friends/GESocialFriendItem.h"
#include "viewer/social/esocial/gifts/GESocialGiftItem.h"
#include "viewer/social/esocial/gifts/GGiftReceiveItem.h"
#include "viewer/social/facebook/GFacebook.h"
#include "viewer/social/gamecenter/GAchievementItem.h"
#include "viewer/social/gamecenter/GGameCenter.h"
#include "viewer/social/local/GLocalTopList.h"
#include "viewer/social/local/GNotification.h"
#include "viewer/social/networks/Placeholders.h"
#include "viewer/social/pictures/ICacheService.h"
#include "viewer/social/statistics/Analytics.h"
#include "viewer/social/statistics/GFlurry.h"
#include "viewer/social/statistics/GMATObject.h"
#include "viewer/social/statistics/GStatistics.h"

namespace tessarine::viewer {

void registerSocialClasses(Engine& engine) {
    using namespace social;
    // The factory is given nothing but the type, so a class that is missing from this list is not
    // registered here.
    engine.factory.Register<GAchievementItem>();
    engine.factory.Register<GAdvertisement>();
    engine.factory.Register<GCloud>();
    engine.factory.Register<GESocial>();
    engine.factory.Register<GESocialFriendItem>();
    engine.factory.Register<GESocialGiftItem>();
    engine.factory.Register<GFacebook>();
    engine.factory.Register<GFlurry>();
    engine.factory.Register<GGameCenter>();
    engine.factory.Register<GGiftReceiveItem>();
    engine.factory.Register<GGooglePlus>();
    engine.factory.Register<GLeaderboardsItem>();
    engine.factory.Register<GLocalTopList>();
    engine.factory.Register<GMATObject>();
    engine.factory.Register<GNotification>();
    engine.factory.Register<GOdnoklassniki>();
    engine.factory.Register<GPollItem>();
    engine.factory.Register<GTwitter>();

    ServiceRegistry& services = engine.services;
    services.registerService<IAdConfigService>(engine);
    // Arguments are evaluated before the call, so the cache is in the registry before the picture
    // loader, which is handed the result. Taking the calls apart must keep that order.
    services.registerService<IPictureLoaderService>(engine,
                                                    services.registerService<ICacheService>(engine.host, engine.clock));
}

// GStatistics goes in first, since what its registration returns is passed on to that of
// Analytics. Calling this together with `registerSocialClasses` would put both ahead of services
// that the program adds afterwards.
void registerReportingServices(Engine& engine) {
    engine.services.registerService<social::Analytics>(engine,
                                                       engine.services.registerService<social::GStatistics>(engine));
}

} // namespace tessarine::viewer
