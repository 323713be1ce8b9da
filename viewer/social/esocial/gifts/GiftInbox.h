#pragma once

#include "viewer/social/esocial/friends/FriendLists.h"

#include <deque>

namespace tessarine::viewer::social {

/// A request on the network that delivered it.
struct RequestRef {
    GSocialCommon::Network network = GSocialCommon::Network::Facebook;
    std::string id;

    auto operator<=>(const RequestRef&) const = default;
};

struct PendingGift {
    int id = kNoId;
    RequestRef request;
    /// Null unless it is a friend who plays.
    GDataPtr sender;

    [[nodiscard]] std::string senderName() const { return sender ? sender->getStr("first_name") : "anonymous"; }
    [[nodiscard]] int senderPicture() const { return sender ? sender->getInt("picture", kNoId) : kNoId; }
};

/// The gifts that other players have sent. They are taken one request at a time, in a dialog or from a list, and a
/// request is deleted when its gifts are taken or when it brings none.
class GiftInbox {
public:
    GiftInbox(SocialContext& social, FriendLists& friends) : m_social(social), m_friends(friends) {}

    /// With `thenGameService`, Facebook's requests are followed by the game service's. Nothing without a network.
    void askForRequests(GSocialCommon* network, bool thenGameService);
    void onRequests(GSocialCommon& network);
    void onRequestsError(const GSocialCommon& network);
    void onDeleted(const GSocialCommon& network, const std::string& requestId);
    /// A deletion has ended, well or badly. The name of the handler is for the log.
    void deleteNext(const char* handler);

    /// Fills the list; a game without one is shown the next gift, which is taken.
    void showGiftReceivedDialog();
    void receiveGiftAt(int row);
    /// The player has left the networks.
    void forget();
    void timer();

    [[nodiscard]] const std::vector<PendingGift>& pending() const { return m_pending; }

private:
    void readRequests(const GSocialCommon& network);
    /// Hands the economy every gift of a request, and has that deleted.
    void take(const RequestRef& request, const char* operation);
    void deleteRequest(const RequestRef& request) const;
    /// The option with the requests whose gifts were taken, until they are deleted. One that could not be comes again,
    /// perhaps after another account has looked, and must not bring them twice.
    [[nodiscard]] std::string takenKey(GSocialCommon::Network network) const;

    SocialContext& m_social;
    FriendLists& m_friends;
    std::vector<PendingGift> m_pending;
    std::deque<RequestRef> m_deleteQueue;
    bool m_gameServiceDue = false;
    bool m_listIsStale = false;
};

} // namespace tessarine::viewer::social
