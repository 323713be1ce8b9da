/*
 * Collects gift requests from the networks, hands their gifts to the economy and has the requests
 * deleted. An answer passes through onRequests(), which replaces that network's share of the
 * pending gifts and of the deletion queue, then either asks the game service or shows the gifts.
 * Taking a gift removes its whole request from the pending list and notes its id in the options,
 * where it stays until onDeleted() reports the deletion. Queued deletions run one after another:
 * the end of each has to lead to deleteNext().
 */
#include "viewer/social/esocial/gifts/GiftInbox.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/core/services/IItems.h"
#include "viewer/social/common/Links.h"
#include "viewer/social/esocial/gifts/GiftData.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

using Selection = SocialContext::Selection;

/// Request data is written by other players, who may name anything.
std::set<int> itemsKnownTo(IEconomy* economy) {
    // Two sources are joined: positive ids from the collections, and the ids in the stock. An item
    // missing from both is held back by readRequests().
    std::set<int> ids;
    if (!economy)
        return ids;
    for (const IEconomy::Holdings& collection : economy->holdings()) {
        for (const IEconomy::Holdings::Entry& item : collection.items) {
            if (item.id > 0)
                ids.insert(item.id);
        }
    }
    if (IItems* items = economy->items())
        std::ranges::transform(items->stock(), std::inserter(ids, ids.end()), &IItems::Stock::id);
    return ids;
}

bool isDeleting(GSocialCommon* network) {
    return network && std::ranges::count(network->tasks().unfinished(),
                                         network->taskOf(GSocialCommon::Job::DeleteRequest), &StateTask::task) > 0;
}

const char* logNameOf(const GSocialCommon& network) {
    return SocialContext::isFacebook(network) ? "facebook" : "google";
}

} // namespace

void GiftInbox::askForRequests(GSocialCommon* network, bool thenGameService) {
    if (!network)
        return;
    m_gameServiceDue = thenGameService;
    // The old answer is dropped first, so that a "requests" element found by onRequests() belongs
    // to this question.
    network->params().removeChildren("requests");
    // Looking for gifts is no reason to ask the player to log in to Facebook.
    const auto params = std::make_shared<ParamBase>();
    params->forcedLogin = !SocialContext::isFacebook(*network);
    network->request(SocialContext::Job::GetRequests, params);
}

void GiftInbox::onRequests(GSocialCommon& network) {
    m_social.writeDebugTrees("_r");
    if (!network.params().findChild("requests"))
        return;
    const auto logPending = [&](const char* when) {
        logMessage("\nGESocial::onComplete Get Requests net = %s, pending gifts %s = %zu\n", logNameOf(network), when,
                   m_pending.size());
    };
    logPending("before");
    // The answer lists the network's requests anew, so keeping the old entries would show each
    // gift twice. Entries of the other network stay.
    std::erase_if(m_pending, [&](const PendingGift& gift) { return gift.request.network == network.network(); });
    std::erase_if(m_deleteQueue, [&](const RequestRef& request) { return request.network == network.network(); });
    logPending("after");
    readRequests(network);
    if (IEconomy* economy = m_social.economy(); economy && network.params().findChild("requests")->findChild("request"))
        economy->save("GESocial::onTaskComplete 2");
    // This starts only the first deletion; the following ones wait for it to end.
    deleteNext("onComplete");

    const bool mayContinue = SocialContext::isFacebook(network) && m_social.selection() != Selection::Facebook;
    // The second question is asked with false, which clears m_gameServiceDue. The gifts are then
    // shown once, after the last answer, and not after each network.
    if (mayContinue && m_gameServiceDue && m_social.gameService())
        askForRequests(m_social.gameService(), false);
    else
        showGiftReceivedDialog();
}

// Each network has its own option, since an id is only meaningful together with the network that
// delivered it.
std::string GiftInbox::takenKey(GSocialCommon::Network network) const {
    return m_social.optionsKey("taken" + std::to_string(static_cast<int>(network)));
}

void GiftInbox::readRequests(const GSocialCommon& network) {
    const GOptions* options = m_social.options();
    const std::string taken = options ? options->getStr(takenKey(network.network())) : "";
    const auto takenIds = strTok(taken, " ");
    const std::set<int> known = itemsKnownTo(m_social.economy());
    std::unordered_map<std::string, GDataPtr> friendsById;
    for (const GDataPtr& person : m_friends.installed())
        friendsById[person->getStr("id", "0")] = person;

    for (const GDataPtr& element : network.params().getGroupAt("requests.request")) {
        const RequestRef request{network.network(), element->getStr("id", "undefined")};
        GiftData data = GiftData::parse(element->getStr("data"));
        logMessage("\nGESocial::onComplete Get Requests net = %s, request[0] = %d\n", logNameOf(network), data.kind);
        // A request whose gifts were already taken loses its items here, so it is queued for
        // deletion again and brings nothing a second time.
        if (!m_social.economy() || std::ranges::count(takenIds, request.id) > 0)
            data.items.clear();
        // This must come before unknown items are filtered out. A request "3,77,900" with 900
        // unknown is then neither pending nor queued, and stays on the network to be read again.
        if (data.items.empty())
            m_deleteQueue.push_back(request);
        // The friend may play a newer game already, whose items wait for the update.
        std::erase_if(data.items, [&](int item) { return !known.contains(item); });
        // The data may name the sender as another network knows them, or not at all.
        const GDataPtr named = friendsById[data.senderId];
        // An id that belongs to no installed friend yields null, and the gift is then shown as
        // anonymous.
        const GDataPtr sender = named ? named : friendsById[element->getStr("from", "undefined")];
        // Each item becomes a pending gift of its own, but all share the request, by which take()
        // finds them together.
        for (const int item : data.items) {
            m_pending.push_back({item, request, sender});
            logMessage("\nGESocial::onComplete Get Requests net = %s, need_delete = false\n", logNameOf(network));
        }
        logMessage("\nGESocial::onComplete Processing request %s\n", request.id.c_str());
        consoleLog("GESocial::onComplete Processing request %s", request.id.c_str());
    }
}

// A failure on Facebook does not hold back the game service when both are selected; otherwise the
// gifts already pending are shown.
void GiftInbox::onRequestsError(const GSocialCommon& network) {
    if (SocialContext::isFacebook(network) && m_social.selection() == Selection::Both && m_social.gameService())
        askForRequests(m_social.gameService(), false);
    else
        showGiftReceivedDialog();
}

void GiftInbox::onDeleted(const GSocialCommon& network, const std::string& requestId) {
    GOptions* options = m_social.options();
    const std::string key = takenKey(network.network());
    const std::string taken = options ? options->getStr(key) : "";
    std::string others;
    // The list is rebuilt in the form that take() appends to, with a space after every id: "12 15
    // " without 12 becomes "15 ".
    for (const std::string_view id : strTok(taken, " ")) {
        if (id != requestId)
            others.append(id) += ' ';
    }
    // Without options both strings are empty and therefore equal, so the null pointer is never
    // used.
    if (others != taken)
        options->setStr(key, others);
}

void GiftInbox::deleteNext(const char* handler) {
    if (m_deleteQueue.empty())
        return;
    const RequestRef request = m_deleteQueue.front();
    const std::string line =
        formatText("GESocial::%s Deleting request %s (num = %zu)", handler, request.id.c_str(), m_deleteQueue.size());
    logMessage("\n%s\n", line.c_str());
    consoleLog("%s", line.c_str());
    // The request leaves the queue before it is sent, so the next call moves on to another one
    // even if this deletion fails.
    m_deleteQueue.pop_front();
    deleteRequest(request);
}

void GiftInbox::deleteRequest(const RequestRef& request) const {
    if (GSocialCommon* network =
            request.network == GSocialCommon::Network::Facebook ? m_social.facebook() : m_social.gameService())
        network->stDeleteRequest(request.id, true);
}

void GiftInbox::showGiftReceivedDialog() {
    // The refill below makes the rows match the pending gifts again, so the list accepts presses
    // from here on.
    m_listIsStale = false;
    GObject& layer = m_social.object;
    GTable* table = m_social.table("giftreceivetable");
    GObject* rowTemplate = linked(layer, "giftreceiveitem");
    logMessage("\n\n\nGESocial::showGiftReceivedDialog _pendingGiftsTable = %d, _pendingGiftTemplate = %d\n\n\n",
               table != nullptr, rowTemplate != nullptr);
    // A layer with both a table and a row template gets the whole list and takes nothing; the rest
    // of the method serves a layer without them.
    if (table && rowTemplate)
        return refillRows(table, rowTemplate, m_pending.size());
    if (m_pending.empty())
        return;
    // It is taken first, since the window's script may ask for the next one at once.
    const PendingGift gift = m_pending.front();
    // The gift was copied above because take() erases it from m_pending, while the dialog still
    // needs its picture and names.
    take(gift.request, "showGiftReceivedDialog");
    showImage(layer, "icogetgift", iconOfRow(layer.engine(), gift.id));
    showImage(layer, "avagetgift", gift.senderPicture());
    showTextRow(layer, "txtgetgift", gift.id);
    showName(layer, "namegetgift", gift.senderName());
    enterLinkedState(layer, "wndgetgift", "open");
}

// The first press on a valid row sets the flag, and further presses are ignored until timer() has
// refilled the table. The row is looked up first, so that a press outside the list does not block
// it. take() gets a copy of the request, since the original lies in the vector it rearranges.
void GiftInbox::receiveGiftAt(int row) {
    // Until the table is filled again, its rows are not those of the list.
    if (const PendingGift* gift = entryAt(m_pending, row); gift && !std::exchange(m_listIsStale, true))
        take(RequestRef(gift->request), "showGiftReceivedDialog new");
}

void GiftInbox::forget() {
    m_pending.clear();
    m_deleteQueue.clear();
    m_gameServiceDue = false;
    clearTable(m_social.table("giftreceivetable"));
}

// The row's own button has asked, and a table must not be emptied under a cell that is handling a click.
void GiftInbox::timer() {
    // Showing the dialog clears the flag, so one press leads to one refill.
    if (m_listIsStale)
        showGiftReceivedDialog();
}

void GiftInbox::take(const RequestRef& request, const char* operation) {
    // The iterator marks where the gifts of this request begin, after all others. The stable form
    // keeps the others in order, so the list does not jump and the next gift stays in front.
    const auto others = std::stable_partition(m_pending.begin(), m_pending.end(),
                                              [&](const PendingGift& gift) { return gift.request != request; });
    const std::vector<PendingGift> taken(others, m_pending.end());
    m_pending.erase(others, m_pending.end());
    if (GOptions* options = m_social.options()) {
        const std::string key = takenKey(request.network);
        // readRequests() checks this list, so the gifts are not given again if the request comes
        // back before it is deleted.
        options->setStr(key, options->getStr(key) + request.id + ' ');
    }
    if (IEconomy* economy = m_social.economy()) {
        for (const PendingGift& gift : taken) {
            // An item that no collection accepts goes to the stock instead.
            if (!economy->addCollectionItem(gift.id) && economy->items())
                economy->items()->addItem(gift.id, 1);
        }
        economy->save("GESocial::showGiftReceivedDialog");
        // The server forgets the gift now.
        if (GOptions* options = m_social.options())
            (void)options->save(&m_social.object, CloudSave::No, "gift");
    }
    // After "cancel" or an expired login no deletion is under way whose end would start the next.
    if (!m_deleteQueue.empty() && (isDeleting(m_social.facebook()) || isDeleting(m_social.gameService())))
        return m_deleteQueue.push_back(request);
    // With an empty queue, or with no deletion running that would move the queue on, the request
    // is deleted at once, and its end can start whatever is still queued.
    consoleLog("GESocial::%s Deleting request %s (num = %d)", operation, request.id.c_str(), 0);
    deleteRequest(request);
}

} // namespace tessarine::viewer::social
