/*
 * Sends invitations and messages through the networks, records who was invited and announces those
 * who then turn up as players. An invitation starts from the selected friends or a leaderboard
 * row; once it is sent, onSent() refreshes the friend lists, looks for friends who joined, and
 * records the new invitations from the marks on the friends. When a selection spans both networks,
 * Facebook goes first and a flag carries the game service's turn over to onSent(). The records
 * live in the player's options under the key of the scene object.
 */
#include "viewer/social/esocial/friends/Invitations.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/social/cloud/GCloud.h"
#include "viewer/social/common/Links.h"
#include "viewer/social/esocial/friends/GESocialFriendItem.h"
#include "viewer/social/esocial/friends/InvitationRecords.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

using Selection = SocialContext::Selection;

/// A request's data tells its receiver what it is.
constexpr const char* kInvitationData = "0";
constexpr const char* kMessageData = "4";
constexpr int kMostIncluded = 25;
constexpr std::size_t kLongestExcludeList = 1024;
constexpr int kDefaultPeriodSeconds = 86400;

} // namespace

// Rows are resolved by friendAt(), so a shuffled list or a template in the first row still leads
// to the right person, and rows without a friend are skipped. A missing table or row template
// counts as no selection.
GDataGroup Invitations::selectedFriends() const {
    const GTable* table = m_social.table("friendsnotinst");
    GDataGroup selection;
    if (!table || !m_social.object.getParamObject<GESocialFriendItem>("esocialfrienditem"))
        return selection;
    for (const int row : table->selectedIndices()) {
        if (GDataPtr person = m_friends.friendAt(table, row))
            selection.push_back(std::move(person));
    }
    return selection;
}

// With both networks selected, two Facebook friends "a" and "b" and one from the game service give
// the list "a,b" and set the flag: Facebook is asked now, the game service after onSent(). If only
// game service friends are chosen, the list is empty and that network is asked at once.
void Invitations::stateInvite() {
    const GDataGroup selection = selectedFriends();
    const bool onFacebook = m_social.facebookSide() != nullptr;
    // A turn left over from an earlier selection must not follow this one.
    m_gameServiceDue = false;
    if (selection.empty()) {
        if (onFacebook) {
            logMessage("\n\n\nGESocial::stateInvite() selectedIndexes.size() == 0 inviting facebook\n\n\n");
            const std::string exclude = buildExcludeList();
            if (inviteOnFacebook({}, exclude))
                logInvite({}, exclude);
        }
        return;
    }
    const std::string include = onFacebook ? buildIncludeList(selection) : "";
    if (!include.empty() || m_social.selection() == Selection::Facebook) {
        logMessage("\n\n\nGESocial::stateInvite() includedFB=%zu _selectedSocialNet =%d \n\n\n",
                   strTok(include, ",").size(), static_cast<int>(m_social.selection()));
        if (inviteOnFacebook(include, {}))
            logInvite(include, {});
    } else if (m_social.gameServiceSide()) {
        logMessage("\n\n\nGESocial::stateInvite() google! \n\n\n");
        // buildIncludeList() may just have set the flag. The game service gets its invitation
        // right here, and a flag still set would make onSent() send it a second time.
        m_gameServiceDue = false;
        inviteOnGameService();
        logInvite({}, {});
    }
}

// Besides building the list, it sets m_gameServiceDue when a friend is not from Facebook. Only
// Facebook friends count towards the limit: of 30 chosen, the first 25 are included and the other
// 5 dropped.
std::string Invitations::buildIncludeList(const GDataGroup& selection) {
    std::string ids;
    for (int count = 0; const GDataPtr& person : selection) {
        if (person->getInt("snflag") != 0)
            m_gameServiceDue = true;
        else if (count++ < kMostIncluded)
            ids += (ids.empty() ? "" : ",") + person->getStr("id", "0");
    }
    return ids;
}

// Friends who play come first and the recently invited after them, so when space runs out it is
// the later ones who are missing.
std::string Invitations::buildExcludeList() const {
    std::vector<std::string> ids;
    for (const GDataPtr& person : m_friends.installed()) {
        if (person->getInt("snflag") == 0)
            ids.push_back(person->getStr("id", "0"));
    }
    if (GOptions* options = m_social.options()) {
        const GObject& layer = m_social.object;
        std::ranges::copy(
            InvitationRecords(options->getPlayerGroup(), m_social.optionsKey({}))
                .recentOnFacebook(layer.engine().clock.now(), layer.getParamInt("invite_tm", kDefaultPeriodSeconds)),
            std::back_inserter(ids));
    }
    std::string list;
    for (const std::string& id : ids) {
        // The opening bracket or comma is part of the entry, giving a list like ["12","34"]. An
        // entry is added only while the total stays at 1023 characters or less, so the closing
        // bracket brings it to 1024 at most. The first entry that does not fit ends the list,
        // which therefore never breaks off inside an id.
        const std::string entry = (list.empty() ? '[' : ',') + JsonWriter::quoted(id);
        if (list.size() + entry.size() >= kLongestExcludeList)
            break;
        list += entry;
    }
    return list.empty() ? list : list + ']';
}

// Whether Facebook is selected is for the callers to decide; here only a missing object stops the
// request. The result lets stateInvite() log only those invitations that were passed on.
bool Invitations::inviteOnFacebook(const std::string& include, const std::string& exclude) const {
    GSocialCommon* facebook = m_social.facebook();
    if (!facebook)
        return false;
    facebook->stPostRequest({.title = textOfParam(m_social.object, "invite_t", true),
                             .message = textOfParam(m_social.object, "invite_m", true),
                             .data = kInvitationData,
                             .userId = include,
                             .excludeUserIds = exclude,
                             .type = AppRequest::Type::Invitation},
                            true, Purpose());
    return true;
}

// The game service must exist, which each caller checks first. The activity shown here is hidden
// again in onSent().
void Invitations::inviteOnGameService() const {
    m_social.showActivity(true);
    m_social.gameService()->stPostRequest(
        {textOfParam(m_social.object, "invite_t"), textOfParam(m_social.object, "invite_m"), kInvitationData}, true,
        Purpose());
}

void Invitations::logInvite(const std::string& include, const std::string& exclude) const {
    logMessage("\nGESocial STATE_INVITE title = %s", textOfParam(m_social.object, "invite_t", true).c_str());
    logMessage("\nGESocial STATE_INVITE message = %s", textOfParam(m_social.object, "invite_m", true).c_str());
    logInviteSent(include, exclude);
}

void Invitations::logInviteSent(const std::string& include, const std::string& exclude) const {
    if (!include.empty())
        logMessage("GESocial STATE_INVITE include = %s", include.c_str());
    if (!exclude.empty())
        logMessage("GESocial STATE_INVITE exclude = %s", exclude.c_str());
    flushLog();
    consoleLog("invite sent!");
    logInviteInit();
}

void Invitations::logInviteInit() const {
    m_social.object.engine().logEvent("social_invite_friends_init", {{"network", "0"}});
}

// Of the row's ids that carry the cloud's social prefix, only the first is used. Without a cloud,
// a selected row or such an id, nothing is sent.
void Invitations::inviteLeaderboardRow() const {
    const GCloud* cloud = GCloud::instance(m_social.object.engine());
    const auto selected = cloud ? cloud->leaderboards().getSelectedRow() : std::nullopt;
    const auto ids = selected ? selected->row.idsWith(cloud->getSocialPrefix()) : std::vector<std::string>();
    if (ids.empty())
        return;
    if (m_social.facebookSide()) {
        inviteOnFacebook(ids.front(), {});
        logInviteSent(ids.front(), {});
    } else if (m_social.gameService()) {
        inviteOnGameService();
        logInviteInit();
    }
}

void Invitations::messageFriends() const {
    std::string text = textOfParam(m_social.object, "notif_m");
    GSocialCommon* network = m_social.facebookSide() ? m_social.facebook() : m_social.gameService();
    if (text.empty() || !network)
        return;
    // At level 12, "%level%" in the text becomes "12"; without an economy the text goes out
    // unchanged.
    if (IEconomy* economy = m_social.economy())
        text = strReplaceAll(text, "%level%", std::to_string(economy->level()));
    network->stPostRequest(
        {.title = textOfParam(m_social.object, "notif_t"),
         .message = text,
         .data = kMessageData,
         .type = SocialContext::isFacebook(*network) ? AppRequest::Type::Direct : AppRequest::Type::Plain},
        true);
}

// The activity is hidden even without options, but everything else needs them. The records go to
// the player with the index `player`, who need not be the current one and may be gone, while
// joined friends are looked up in the current player's records.
void Invitations::onSent(int player) {
    GOptions* options = m_social.options();
    m_social.showActivity(false);
    if (!options)
        return;
    const Engine& engine = m_social.object.engine();
    engine.logEvent("social_invite_friends_sent",
                    {{"network", std::to_string(static_cast<int>(m_social.selection()))}});
    consoleLog("GESocial::invite successful!");
    m_social.writeDebugTrees("_i");
    // Both steps below read the lists, so these are refreshed first. Facebook starts them afresh
    // and the game service adds to them; the latter clears them itself only when it is the sole
    // network selected, as otherwise it would wipe out the Facebook friends just read.
    m_friends.refreshFriendsFromGFacebook(m_social.facebookSide(), true);
    m_friends.refreshFriendsFromGFacebook(m_social.gameServiceSide(), m_social.selection() == Selection::GameService);
    checkInvitations();
    if (GData* inviter = m_social.optionsOf(player))
        recordInvitedFriends(*inviter);
    if (engine.debugMode)
        (void)options->save(&m_social.object, CloudSave::No, "facebook invites debug", "options_i.xml");
    // Comes last, because it may show the activity again and start another request, whose marks
    // must not mix with those just recorded.
    continueOnGameService();
}

void Invitations::recordInvitedFriends(GData& player) const {
    InvitationRecords records(player, m_social.optionsKey({}));
    std::vector<std::string> invited;
    for (const GDataPtr& person : m_friends.all()) {
        if (person->getInt("request") == 0)
            continue;
        // The mark is removed from everybody who carries it, recorded or not, so the next onSent()
        // does not take it for a new invitation.
        person->setValueInt("request", 0);
        const std::string id = person->getStr("id");
        // A gift sets the same mark, on somebody who plays already and would be announced as having joined.
        if (!id.empty() && person->getInt("installed") == 0 &&
            records.add(id, person->getInt("snflag"), m_social.object.engine().clock.now()))
            invited.push_back(id);
    }
    IEconomy* economy = m_social.economy();
    for (const std::string& id : invited) {
        logEventAbout("invite_sent", id,
                      {{"exp_level", std::to_string(economy ? economy->level() : 0)},
                       {"diams_left", std::to_string(economy ? economy->res2() : 0)}});
    }
}

bool Invitations::continueOnGameService() {
    // Reading the flag also clears it, so each selection gives the game service one turn: the
    // onSent() that follows its own request finds false and the chain ends. Without a game service
    // the flag is left untouched.
    if (!m_social.gameService() || !std::exchange(m_gameServiceDue, false))
        return false;
    inviteOnGameService();
    return true;
}

void Invitations::checkInvitations() const {
    GOptions* options = m_social.options();
    if (!options)
        return;
    const InvitationRecords records(options->getPlayerGroup(), m_social.optionsKey({}));
    // The lists are ranked, so among several who have joined, the one with the highest level is
    // announced first. The rest wait for later calls, since only one window is filled at a time.
    const auto found = std::ranges::find_if(
        m_friends.installed(), [&](const GDataPtr& each) { return records.findUnannounced(each->getStr("id")); });
    if (found == m_friends.installed().end())
        return;
    // Taken out of the list, because the states entered below may lead to a refresh that rebuilds
    // it and leaves `found` invalid.
    const GDataPtr person = *found;
    // First, since the scripts below may ask for the next one at once.
    records.findUnannounced(person->getStr("id"))->setValueInt("done", 1);
    GObject& layer = m_social.object;
    showImage(layer, "invite_i", person->getInt("picture", kNoId));
    showName(layer, "invite_n", person->getStr("first_name"));
    enterLinkedState(layer, "invsuc_w", "show");
    layer.setStateObjects("nst_invite");
    logEventAbout("invite_success", person->getStr("id"));
}

void Invitations::logEventAbout(const std::string& name, const std::string& friendId,
                                const IAnalytics::Parameters& more) const {
    // The parameters in `more` follow these three. The initiator is empty while no profile has
    // arrived.
    IAnalytics::Parameters parameters{{"network", "0"}, {"invited_id", friendId}, {"initiator_id", m_social.ownId()}};
    parameters.insert(parameters.end(), more.begin(), more.end());
    m_social.object.engine().logEvent(name, parameters);
}

} // namespace tessarine::viewer::social
