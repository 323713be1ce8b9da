/*
 * Sends the chosen gift and books it once the network reports that it has gone. confirm() checks
 * the recipient, the price, the stock and the daily limit, and post() attaches the gift, its
 * recipient and the player to the network task. Until the task ends, onTheirWay() finds it there,
 * so that new gifts are checked against what is already promised. onSent() then leads through
 * settle() to book(), which pays, records the recipient, saves and refreshes the windows.
 */
#include "viewer/social/esocial/gifts/GiftSender.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/core/services/IItems.h"
#include "viewer/social/cloud/GCloud.h"
#include "viewer/social/common/Links.h"
#include "viewer/social/common/Numbers.h"
#include "viewer/social/esocial/gifts/GiftData.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

constexpr int kDefaultDailyLimit = 50;

void logConfirmation(const std::string& text) {
    logMessage("\nGESocial::STATE_GIFT_CONFIRM %s", text.c_str());
    consoleLog("GESocial::STATE_GIFT_CONFIRM %s", text.c_str());
}

void logProgress(const char* text) {
    logMessage("\n\nGESocial::onComplete sending gift %s", text);
}

} // namespace

// The object's id is part of the key, so layers with different ids count their gifts separately.
std::string GiftSender::optionsKey() const {
    return "esoc" + std::to_string(m_social.object.id());
}

void GiftSender::loadGifts() {
    if (const GOptions* options = m_social.options())
        m_today = DailyGifts::load(*options, optionsKey(), m_social.object.engine().clock.now());
    showValue(m_social.object, "gift_cnt", m_today.count);
    // The recipients just loaded decide who may still get a gift, so the list of friends is worked
    // out again after every load.
    m_friends.findGiftable(m_today.recipients);
}

void GiftSender::saveGifts() const {
    if (GOptions* options = m_social.options())
        m_today.save(*options, optionsKey(), m_social.object.engine().clock.now());
    showValue(m_social.object, "gift_cnt", m_today.count);
}

void GiftSender::clearGifts() {
    m_today = {};
    saveGifts();
}

// The limit itself counts as reached: with the default of 50, the fiftieth gift is allowed and the
// next is not.
bool GiftSender::isAtLimit(std::int64_t gifts) const {
    return gifts >= m_social.object.getParamInt("gift_max", kDefaultDailyLimit);
}

std::vector<GiftSender::Purpose> GiftSender::onTheirWay() const {
    std::vector<Purpose> gifts;
    for (GSocialCommon* network : {m_social.facebook(), m_social.gameService()}) {
        if (!network)
            continue;
        for (const auto& task : network->tasks().unfinished()) {
            // The pointer form of any_cast gives null for a task with another purpose, which skips
            // it. Gifts of another player are left out, since they are not charged to this one.
            if (const auto* gift = task->params ? std::any_cast<Purpose>(&task->params->purpose) : nullptr;
                gift && gift->player == m_social.player())
                gifts.push_back(*gift);
        }
    }
    return gifts;
}

std::optional<GGiftInfo> GiftSender::affordableGift() const {
    const int id = m_choice.giftId();
    IEconomy* economy = m_social.economy();
    // Without an economy there is nothing to check, and the gift goes on with only its id.
    if (id < 0 || !economy)
        return id < 0 ? std::nullopt : std::optional(GGiftInfo{id});
    const GGiftInfo gift = GiftShelf::find(*economy, id);
    std::int64_t res1 = economy->res1();
    std::int64_t res2 = economy->res2();
    int count = gift.count;
    // Gifts on their way are not paid for yet, so their cost is set aside here. With 100 of res1
    // and a price of 60, one gift under way leaves 40 and a second is refused.
    for (const Purpose& sent : onTheirWay()) {
        res1 -= sent.gift.price1;
        res2 -= sent.gift.price2;
        // The comparison counts as 1 or 0, so only gifts of the same kind reduce what is left.
        count -= sent.gift.id == id;
    }
    // A price of zero is not compared, so a free gift passes even when the remainder is negative.
    if ((gift.price1 > 0 && gift.price1 > res1) || (gift.price2 > 0 && gift.price2 > res2)) {
        economy->items()->setStateObjects(IItems::kCannotPayGroup);
        return std::nullopt;
    }
    if (count > 0 || gift.endless)
        return gift;
    logConfirmation("none is left");
    return std::nullopt;
}

void GiftSender::confirm() {
    logConfirmation("gift = " + std::to_string(m_choice.giftId()));
    // Before the day is read again, which may change the list that the player has chosen from.
    const GiftChoice::Recipient recipient = m_choice.recipient();
    const std::vector<Purpose> sent = onTheirWay();
    // A gift is recorded when it has gone, so a second press before that would send and charge it again.
    if (!recipient.id.empty() && std::ranges::count(sent, recipient, &Purpose::recipient) > 0)
        return;
    const std::optional<GGiftInfo> gift = affordableGift();
    if (!gift)
        return;
    loadGifts();
    // Only Facebook's recipient is checked, since the one chosen for the game service may still
    // change in its dialog.
    const bool servedAlready = !recipient.onGameService && m_today.wentTo(recipient.id);
    if (servedAlready)
        m_social.object.setStateObjects("nst_many_gifts_fr");
    logConfirmation("_giftsCur = " + std::to_string(m_today.count));
    // A gift without a recipient is left out, as book() does not count it either. With a limit of
    // 50, 48 gifts recorded and 2 on their way, the next one stops here.
    const auto toBeCounted =
        std::ranges::count_if(sent, [](const Purpose& each) { return !each.recipient.id.empty(); });
    if (servedAlready || isAtLimit(m_today.count + toBeCounted))
        return;
    logConfirmation(recipient.onGameService ? "soc_net == netGoogle" : "soc_net == netFacebook");
    post({*gift, recipient, m_social.player()});
}

// The empty recipient makes Facebook's dialog ask for one. book() later charges for such a gift
// but adds nothing to the day's count.
void GiftSender::sendThroughFacebookDialog() const {
    if (const std::optional<GGiftInfo> gift = affordableGift())
        post({*gift, {}, m_social.player()});
}

void GiftSender::post(const Purpose& purpose) const {
    const GiftChoice::Recipient& recipient = purpose.recipient;
    GSocialCommon* network = recipient.onGameService ? m_social.gameService() : m_social.facebook();
    if (!network)
        return;
    const std::string sender = m_social.ownIdOn(*network);
    AppRequest request{.title = textOfParam(m_social.object, "gift_t"),
                       .message = textOfParam(m_social.object, "gift_m"),
                       .data = GiftData::format(sender, purpose.gift.id),
                       .userId = recipient.id};
    // onSent() hides the activity display again. On Facebook the player's name, if known, is put
    // before the message instead.
    if (recipient.onGameService) {
        m_social.showActivity(true);
    } else {
        const std::string name =
            m_social.options() && !sender.empty() ? m_social.options()->getPlayerStr("facebook_user_name") : "";
        request.message.insert(0, name.empty() ? "" : name + ": ");
        request.type = AppRequest::Type::Direct;
    }
    // The purpose travels with the task, which is how onTheirWay() recognizes it.
    network->stPostRequest(request, true, purpose);
}

// The gift is put on the list first and booked from there, so one whose player is no longer the
// current one waits until settle() runs for that player.
void GiftSender::onSent(const Purpose& sent) {
    m_social.showActivity(false);
    m_unsettled.push_back(sent);
    settle();
}

void GiftSender::settle() {
    const auto isDue = [player = m_social.player()](const Purpose& each) { return each.player == player; };
    // The search starts afresh each time, because erase() invalidates the iterator. The entry is
    // copied and removed before book(), so it is booked once even if a call made there leads back
    // here.
    for (auto due = std::ranges::find_if(m_unsettled, isDue); due != m_unsettled.end();
         due = std::ranges::find_if(m_unsettled, isDue)) {
        const Purpose sent = *due;
        m_unsettled.erase(due);
        book(sent);
    }
}

void GiftSender::book(const Purpose& sent) {
    pay(sent.gift);
    logProgress("after economics save");
    logProgress("before load");
    // The day may have changed since confirm(): a gift confirmed before midnight that goes out
    // after it starts the new day's count at 1. The load must precede recordGift(), or it would
    // overwrite the new entry.
    loadGifts();
    logProgress("after load\n");
    if (!sent.recipient.id.empty())
        recordGift(sent.recipient);
    logProgress("before friends\n");
    // Needed a second time, because the recipient has been recorded since loadGifts() worked the
    // list out.
    m_friends.findGiftable(m_today.recipients);
    logProgress("after friends\n");
    showRemainingRecipients();
    logProgress("before save");
    saveGifts();
    // The friend has the gift, so a kill must not give back what it cost.
    saveAfterStep(m_social.object.engine(), &m_social.object, CloudSave::No, "gift sent");
    if (isAtLimit(m_today.count))
        m_social.object.setStateObjects("nst_many_gifts");
    logProgress("before refresh gifts");
    m_social.object.state("refresh_gifts", &m_social.object);
    logProgress("end");
}

void GiftSender::pay(const GGiftInfo& gift) const {
    IEconomy* economy = m_social.economy();
    if (!economy)
        return;
    // An endless gift costs its price but is not used up. Otherwise one is taken from the
    // collections or, if they do not give it, from the stock.
    if (!gift.endless && !economy->removeCollectionItem(gift.id) && economy->items())
        economy->items()->takeItem(gift.id, true);
    // The price is negated in 64 bits, because the lowest int has no positive counterpart;
    // clampToInt() brings the result back into range.
    economy->addRes1(clampToInt(-std::int64_t{gift.price1}), false);
    economy->addRes2(clampToInt(-std::int64_t{gift.price2}), false);
    economy->state(IEconomy::kStateUpdate);
    economy->save("GESocial::onTaskComplete 1");
}

// For Facebook the chosen recipient is final and is also notified. For the game service, each
// friend with an id in the platform's list counts as one gift of the day.
void GiftSender::recordGift(const GiftChoice::Recipient& recipient) {
    if (!recipient.onGameService) {
        m_today.record(recipient.id);
        return notify(recipient.id);
    }
    // The player may have changed the recipients in the service's dialog, so the platform tells who they were.
    if (const GSocialCommon* network = m_social.gameService()) {
        for (const GDataPtr& person : network->params().getGroupAt("last_friends.friend")) {
            if (person->has("id"))
                m_today.record(person->getStr("id"));
        }
    }
}

void GiftSender::notify(const std::string& recipientId) const {
    const GObject& layer = m_social.object;
    GCloud* cloud = GCloud::instance(layer.engine());
    // Both the title and the message must be given as parameters, or no notification is sent.
    if (!cloud || layer.getParamInt("gift_not_t", kNoId) < 0 || layer.getParamInt("gift_not_m", kNoId) < 0)
        return;
    const GOptions* options = m_social.options();
    cloud->setParam("notif_from", options ? options->getPlayerStr("facebook_user_id", "app") : "app");
    cloud->setParam("notif_to", recipientId);
    cloud->setParamInt("notif_permanent", 1);
    cloud->setParamInt("notif_date", layer.engine().clock.now());
    cloud->setParam("notif_name", textOfParam(layer, "gift_not_t"));
    cloud->setParam("notif_message", textOfParam(layer, "gift_not_m"));
    cloud->state(GCloud::State::AddNotification);
    // These parameters stay set on the shared cloud object, so sender, recipient and the permanent
    // flag are put back for the next notification.
    cloud->setParam("notif_from", "app");
    cloud->setParam("notif_to", "");
    cloud->setParamInt("notif_permanent", 0);
}

void GiftSender::showRemainingRecipients() const {
    m_friends.showGiftRecipients();
    for (const std::string_view key : {"tblcolgift", "frtblwndgift"}) {
        GTable* table = m_social.table(key);
        // With no friend under the cursor, recipient() returns an empty id for the game service,
        // which leaves the choice to the service's dialog.
        if (table && m_social.selection() == SocialContext::Selection::GameService)
            table->clearCursor();
        else if (table)
            table->moveCursor(0, 0, false);
    }
}

} // namespace tessarine::viewer::social
