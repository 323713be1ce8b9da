/*
 * Copies what a network has answered about its player into the options: profile, group membership
 * and like. storeOwnProfile() also keeps the profile node in the shared context, reads the copied
 * values from there, and may let Facebook post a first story.
 */
#include "viewer/social/esocial/OwnProfile.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer::social {
namespace {

void postFirstStory(const GObject& layer, GOptions& options, GSocialCommon& facebook) {
    constexpr std::string_view kPosted = "facebook_story_first_me_post";
    // The story needs a layer that has its action set, and goes out once per player.
    if (options.getPlayerInt(kPosted) > 0 || !layer.params().has("fbstoryactionme"))
        return;
    facebook.stPostStory({.action = layer.getParamStr("fbstoryactionme"),
                          .objectName = layer.getParamStr("fbstoryobjectme"),
                          .objectUrl = layer.getParamStr("fbstoryurlme"),
                          .imageUrl = layer.getParamStr("fbstoryurlpicme")},
                         false);
    // Marked and saved at once, so that a restart does not post the story again.
    options.setPlayerInt(kPosted, 1);
    (void)options.save(&layer, CloudSave::No, "first me request post");
}

} // namespace

void storeOwnProfile(SocialContext& social, GSocialCommon& network, int player) {
    const GDataGroup profiles = network.params().findGroup("me");
    if (profiles.empty())
        return;
    social.me = profiles.front();
    logMessage("\nGESocial::onComplete - we have me node");
    GData* stored = social.optionsOf(player);
    if (!stored)
        return;
    // The prefix depends on the network, which keeps the profiles of both apart in the same
    // options.
    const auto store = [&](const char* key, const char* value) {
        stored->setAttr(std::string(SocialContext::profilePrefix(network)) + key, social.me->getStr(value));
    };
    store("id", "id");
    store("name", "name");
    store("pic_url", "picture_url");
    if (!SocialContext::isFacebook(network))
        return;
    store("email", "email");
    // The answer may belong to a player who is not the current one. His profile is stored, but the
    // story is posted only for the current player.
    if (player == social.player())
        postFirstStory(social.object, *social.options(), network);
}

void storeGroupMembership(const SocialContext& social, const GSocialCommon& facebook) {
    const std::string wanted = social.object.getParamStr("checkgroup");
    for (const GDataPtr& group : facebook.params().getGroupAt("groups.group")) {
        // An empty "checkgroup" matches nothing, not even a group without an id.
        if (social.options() && !wanted.empty() && group->getStr("id") == wanted)
            social.options()->setPlayerInt("facebook_is_in_group", 1);
    }
}

void storeLike(const SocialContext& social, const GSocialCommon& facebook) {
    if (GOptions* options = social.options())
        options->setPlayerStr("facebook_is_like", facebook.getParamStr("is_like"));
}

} // namespace tessarine::viewer::social
