/*
 * Finds the networks, economy, options and tables through the scene object, and works out under
 * which id and option keys the player is known. Objects are looked up afresh on each call, so the
 * only state here is the last profile that arrived and the logout flag. Ids come from a network's
 * live data first and from saved options second. Requests to a network start here too, and their
 * answers are handled elsewhere.
 */
#include "viewer/social/esocial/SocialContext.h"

#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/social/common/DebugFiles.h"
#include "viewer/social/common/Links.h"
#include "viewer/social/facebook/GFacebook.h"
#include "viewer/social/gamecenter/GGameCenter.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {

GSocialCommon* SocialContext::facebook() const {
    return linked<GFacebook>(object, "facebook");
}

GSocialCommon* SocialContext::gameService() const {
    return GGameCenter::instance(object.engine());
}

IEconomy* SocialContext::economy() const {
    return object.getParamObject<IEconomy>("economics");
}

GOptions* SocialContext::options() const {
    return object.engine().options();
}

GTable* SocialContext::table(std::string_view key) const {
    return linked<GTable>(object, key);
}

std::string SocialContext::ownId(std::string_view unknown) const {
    return me ? me->getStr("id") : std::string(unknown);
}

// A profile in the network's own data wins. Otherwise the saved id counts only while the network
// is logged in and no logout has happened, since it could belong to an account that was left. If
// that gives nothing, the game service falls back to the last profile received, while Facebook
// stays empty.
std::string SocialContext::ownIdOn(GSocialCommon& network) const {
    if (const GData* profile = network.params().findChild("me"))
        return profile->getStr("id");
    // An earlier run may have asked for the profile.
    const bool isKnown = options() && !hasLoggedOut && network.isLoggedIn();
    const std::string stored = isKnown ? options()->getPlayerStr(std::string(profilePrefix(network)) + "id") : "";
    return stored.empty() && !isFacebook(network) ? ownId() : stored;
}

const char* SocialContext::profilePrefix(const GSocialCommon& network) {
    return isFacebook(network) ? "facebook_user_" : "google_user_";
}

int SocialContext::player() const {
    return options() ? options()->currentPlayer() : kNoId;
}

// The current player's group comes straight from the options. Others are found by element name, so
// index 2 looks for "p2"; a missing element or missing options give null.
GData* SocialContext::optionsOf(int player) const {
    GOptions* all = options();
    if (all && player == all->currentPlayer())
        return &all->getPlayerGroup();
    return all ? all->getData().findChild(formatText("p%d", player)) : nullptr;
}

// For object 7, the name "x" gives "esocial7.x" and an empty name gives "esocial7", the element
// that holds the invitation records.
std::string SocialContext::optionsKey(std::string_view name) const {
    return "esocial" + std::to_string(object.id()) + (name.empty() ? "" : ".") + std::string(name);
}

void SocialContext::showActivity(bool visible) const {
    setVisible(object, "activity", visible);
}

void SocialContext::askForFriends(GSocialCommon* network, Job list) const {
    if (!network)
        return;
    // Nothing in this method hides the activity again; that is left to whoever handles the answer.
    showActivity(true);
    network->request(Job::GetMe);
    if (isFacebook(*network)) {
        if (object.params().has("checkgroup"))
            network->state(FacebookTask::GetGroups);
        network->state(FacebookTask::GetIsLike);
    }
    network->request(list);
}

void SocialContext::postToWall(const std::string& text) const {
    if (GSocialCommon* network = facebookSide()) {
        const auto params = std::make_shared<ParamPostToWall>();
        // In the game's texts it breaks a line.
        params->text = strReplaceAll(text, "|", " ");
        network->tasks().add(static_cast<int>(FacebookTask::SendToWall), params);
    }
}

void SocialContext::writeDebugTrees(const std::string& suffix) const {
    writeDebugTree(facebook(), "facebook_debug" + suffix + ".xml");
    writeDebugTree(gameService(), "gamecenter_debug" + suffix + ".xml");
}

} // namespace tessarine::viewer::social
