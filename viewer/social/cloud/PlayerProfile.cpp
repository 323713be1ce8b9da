/*
 * Adds the player's identity to a request's "user" object, which the caller has opened and must
 * close. Values that are not known are left out instead of being written empty, so a reader of the
 * request must expect members to be missing.
 */
#include "viewer/social/cloud/PlayerProfile.h"

#include "viewer/base/Log.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/social/cloud/IFriendSource.h"

namespace tessarine::viewer::social {
namespace {

// Invitable friends are only counted, while installed ones are listed by id, as in "friends":
// {"param": "usid", "values": [...]}. The list is written even when it is empty.
void writeFriends(JsonWriter& user, const CloudContext& cloud, const IFriendSource& social) {
    user.number("invitable_friends", std::ssize(social.invitableFriends()));
    user.object("friends").text("param", "usid").array("values");
    for (const GDataPtr& person : social.installedFriends()) {
        const std::string id = cloud.socialIdOf(*person, "undefined");
        logMessage("\nGCloud::stateParseSave friend = %s\n", id.c_str());
        user.item(id);
    }
    // Closes the array first, then "friends".
    user.end().end();
}

} // namespace

void writeSocialIds(JsonWriter& user, const CloudContext& cloud, SocialIds which) {
    const std::string facebookId = cloud.playerValue("facebook_user_id");
    const std::string googleId = which == SocialIds::Facebook ? "" : cloud.playerValue("google_user_id");
    // Checked before the array is opened, so an empty "usid" is not sent.
    if (facebookId.empty() && googleId.empty())
        return;
    user.array("usid");
    if (!facebookId.empty())
        user.item(std::string(cloud.getSocialPrefix()) + facebookId);
    if (!googleId.empty())
        user.item(std::string(CloudContext::kGameServicePrefix) + googleId);
    user.end();
}

void writePlayerProfile(JsonWriter& user, const CloudContext& cloud) {
    if (IEconomy* economy = cloud.economy())
        user.number("crystals", economy->res2()).number("gold", economy->res1());
    for (const auto& [member, key] :
         {std::pair<const char*, std::string>{"name", "name"}, {"picture", "pic_url"}, {"email", "email"}}) {
        std::string value = cloud.playerValue("facebook_user_" + key);
        // Name and picture fall back to the Google values one by one, so they may come from
        // different accounts; the email is taken from Facebook alone.
        if (value.empty() && key != "email")
            value = cloud.playerValue("google_user_" + key);
        if (!value.empty())
            user.text(member, value);
    }
    if (const IFriendSource* social = cloud.socialLayer())
        writeFriends(user, cloud, *social);
}

} // namespace tessarine::viewer::social
