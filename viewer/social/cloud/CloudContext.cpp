/*
 * Answers what the cloud's requests need to know about the game and its player. Nothing of the
 * player is kept here: each call reads the options afresh, so a change of player shows at once.
 * Versions and market are read by readSettings() and stay until it is called again.
 */
#include "viewer/social/cloud/CloudContext.h"

#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/media/GameConfig.h"
#include "viewer/social/cloud/IFriendSource.h"
#include "viewer/social/common/Links.h"

namespace tessarine::viewer::social {

void CloudContext::readSettings() {
    const GOptions* values = options();
    // Without options the earlier values stay, at first version 1.0.0 and the market "ios".
    if (!values)
        return;
    m_mainVersion = values->getInt("VersionMain", 1);
    m_graphicVersion = values->getInt("VersionGraphic");
    m_logicVersion = values->getInt("VersionLogic");
    if (const std::string configured = object.engine().config.getIcfValue("Game", "Market"); !configured.empty())
        market = configured;
}

GOptions* CloudContext::options() const {
    return object.engine().options();
}

IEconomy* CloudContext::economy() const {
    // Null both without an object and with one that is no IEconomy.
    return economyObject ? economyObject->as<IEconomy>() : nullptr;
}

IFriendSource* CloudContext::socialLayer() const {
    return object.getParamObject<IFriendSource>("esocial");
}

std::string CloudContext::playerValue(std::string_view key) const {
    return options() ? options()->getPlayerStr(key) : std::string();
}

std::string CloudContext::userIdOf(int player) const {
    return options() ? options()->getPlayerStrOf("ParseUserID", player) : std::string();
}

CloudPlayer CloudContext::player() const {
    // Without options this is kNoId with an empty id, and two such players compare as equal.
    return {options() ? options()->currentPlayer() : kNoId, userId()};
}

std::string_view CloudContext::getSocialPrefix() const {
    // Every other market, "ios" included, gets "fb_".
    return market == "webok" ? "ok_" : market == "webvk" ? "vk_" : market == "webya" ? "ya_" : "fb_";
}

std::string CloudContext::socialIdOf(const GData& person, std::string_view missingId) const {
    // In the market "webvk" a person with the id 42 becomes "vk_42", or "go_42" if "snflag" is 1.
    return std::string(person.getInt("snflag") == 1 ? kGameServicePrefix : getSocialPrefix()) +
           person.getStr("id", missingId);
}

JsonWriter CloudContext::versionedBody() {
    // Only the member "api" is closed; the body stays open for the caller's members.
    return JsonWriter().object("api").literal("version", "1.2").end();
}

void CloudContext::writeGameVersion(JsonWriter& body) const {
    body.object("version")
        .number("main", m_mainVersion)
        .number("graphic", m_graphicVersion)
        .number("logic", m_logicVersion)
        .end();
}

} // namespace tessarine::viewer::social
