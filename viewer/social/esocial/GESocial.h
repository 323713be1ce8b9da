#pragma once

#include "viewer/social/cloud/IFriendSource.h"
#include "viewer/social/esocial/friends/Invitations.h"
#include "viewer/social/esocial/gifts/GiftInbox.h"
#include "viewer/social/esocial/gifts/GiftSender.h"
#include "viewer/social/esocial/gifts/WishList.h"

namespace tessarine::viewer::social {

/// Puts the economy on the social networks: friends, invitations, gifts and wishes. Its states hand the work to its
/// parts, and it hears how each task of the two network objects ends.
class GESocial : public ISocialLayer, public IFriendSource, public SocialHandler {
public:
    static constexpr ClassInfo kClass{"GESocial", "esocial", TypeCode{80}};
    enum class State {
        Ready,
        Friends,
        FriendsDebug,
        FriendsInst,
        FriendsNotInst,
        Report,
        Invite,
        Cancel,
        Retry,
        ContinueFb,
        ContinueGoogle,
        NextInv,
        Gift,
        GiftConfirm,
        Wish,
        CheckRequests,
        NextGift,
        RefreshGifts,
        RefreshVipGifts,
        GiftSend,
        Logout,
        ClearGifts,
        WishTable,
        WishAll,
        RemoveGift,
        GiftFb,
        GiftInfo,
        GiftLb,
        GiftSendLb,
        GiftReceive,
        InviteLb,
        GetMeGoogle,
        FriendsInstGoogle,
        FriendsNotInstGoogle,
        MessageFriend,
        FriendsRandom,
        WishAllGoogle,
        GetMeFb,
        CheckRequestsFb,
        CheckRequestsGoogle
    };

    using ISocialLayer::ISocialLayer;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;

    void postScore(std::int64_t score) override;
    void stPostStory(const Story& story) override;
    void scrollToGift(int itemId, bool refresh) override { m_shelf.scrollToGift(itemId, refresh); }

    const GDataGroup& installedFriends() const override { return m_friends.installed(); }
    const GDataGroup& invitableFriends() const override { return m_friends.invitable(); }
    std::string getRealAppId() override;
    void shareText(const std::string& text) override;

    void onTaskComplete(GSocialCommon& network, const StateTask& task) override;
    void onTaskError(GSocialCommon& network, const StateTask& task, TaskError error) override;
    void onStateFromSocialNet() override { setStateObjects("nst_from_social_net"); }

    /// For the row templates.
    [[nodiscard]] const FriendLists& friends() const { return m_friends; }
    [[nodiscard]] const std::vector<GGiftInfo>& giftsToSend() const { return m_shelf.gifts(); }
    [[nodiscard]] const std::vector<PendingGift>& receivedGifts() const { return m_inbox.pending(); }

protected:
    void reset() override;
    void enterState(int code) override;

private:
    using Job = GSocialCommon::Job;

    // Each takes the states that are its own, and ignores the others.
    void runFriendState(State entered);
    void runSendingState(State entered);
    void runReceivingState(State entered);
    void runQueueState(State entered);

    void askForInvitableFriends();
    void checkRequests(GSocialCommon* network);
    void logout();
    void onFriendsArrived(const GSocialCommon& network, bool invitable);
    void onFriendsError(const GSocialCommon& network, Job list, TaskError error);
    void onRequestPosted(const StateTask& task);
    void onRequestDeleted(const GSocialCommon& network, const StateTask& task);

    SocialContext m_social{*this};
    FriendLists m_friends{m_social};
    Invitations m_invitations{m_social, m_friends};
    GiftShelf m_shelf{m_social};
    GiftChoice m_choice{m_social, m_friends, m_shelf};
    GiftSender m_sender{m_social, m_friends, m_choice};
    GiftInbox m_inbox{m_social, m_friends};
    WishList m_wishes{m_social};
    /// What happens in the game does not ask for a login then; only the player's own steps do.
    bool m_loginRefused = false;
    /// Whether the friends that were asked for are to be listed with those who don't play.
    bool m_listsAllFriends = false;
};

} // namespace tessarine::viewer::social
