/*
 * Holds the picked gift and the way to find its recipient until the gift is sent. The picking
 * methods set the gift's id from a parameter or a table's cursor, and also decide whether
 * recipient() will read a table of friends or the layer's parameters. A leaderboard window works
 * in two steps: opening it stores the touched row, and picking a gift later turns that row's
 * network ids into the recipient.
 */
#include "viewer/social/esocial/gifts/GiftChoice.h"

#include "viewer/base/Log.h"
#include "viewer/social/cloud/GCloud.h"
#include "viewer/social/common/Links.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

using Selection = SocialContext::Selection;

constexpr std::string_view kGiftFriendsTable = "tblcolgift";
constexpr std::string_view kWindowFriendsTable = "frtblwndgift";

} // namespace

// On failure the gift picked before stays picked, so callers must heed the result.
bool GiftChoice::pickFrom(std::string_view giftsTable, const char* operation) {
    const GTable* table = m_social.table(giftsTable);
    if (!table)
        return false;
    const int row = table->cursorCellIndex();
    if (operation) {
        logMessage("\nGESocial::%s ind = %d, size = %zu", operation, row, m_shelf.gifts().size());
        consoleLog("GESocial::%s gift = %d, size = %zu", operation, row, m_shelf.gifts().size());
    }
    const GGiftInfo* picked = entryAt(m_shelf.gifts(), row);
    if (picked)
        m_giftId = picked->id;
    return picked != nullptr;
}

bool GiftChoice::pickByCursor(const char* operation) {
    if (!pickFrom(GiftShelf::kTable, operation))
        return false;
    // Set only after a gift was found, so a failed pick leaves the earlier source of recipients in
    // force.
    m_recipientTable = kWindowFriendsTable;
    return true;
}

void GiftChoice::pickByParamOrCursor(const char* operation) {
    m_giftId = m_social.object.getParamInt("param", kNoId);
    // The parameter has already overwritten the old gift here, so if the cursor stands on no gift
    // either, the id stays negative and affordableGift() refuses it.
    if (m_giftId < 0)
        pickByCursor(operation);
}

void GiftChoice::openWindow() {
    m_giftId = m_social.object.getParamInt("param", kNoId);
    m_recipientTable = kGiftFriendsTable;
    showPicked();
    enterLinkedState(m_social.object, "wndcolgift", "open");
}

void GiftChoice::showPicked() const {
    const GObject& layer = m_social.object;
    showImage(layer, "icocolgift", iconOfRow(layer.engine(), m_giftId));
    showTextRow(layer, "txtcolgift", m_giftId);
    showTextRow(layer, "dsccolgift", m_giftId, kDescriptionPart);
}

GiftChoice::Recipient GiftChoice::recipient() const {
    const GObject& layer = m_social.object;
    const GTable* table = m_recipientTable.empty() ? nullptr : m_social.table(m_recipientTable);
    // Without a table the recipient comes from the parameters, which is how
    // pickForLeaderboardRow() hands over its choice.
    if (!table)
        return {layer.getParamStr("param"), layer.getParamInt("param2") == 1};
    const GDataPtr* person = entryAt(m_friends.giftRecipients(), table->cursorCellIndex());
    // Only a list of both networks needs the friend's own "snflag"; with one network selected, the
    // selection decides. If the cursor is on no friend the id stays empty, but the network is
    // still set.
    const bool byFriend = person && m_social.selection() == Selection::Both;
    return {person ? (*person)->getStr("id", "0") : "",
            byFriend ? (*person)->getInt("snflag") != 0 : m_social.selection() == Selection::GameService};
}

void GiftChoice::openLeaderboardWindow() {
    GObject& layer = m_social.object;
    const GCloud* cloud = GCloud::instance(layer.engine());
    const auto selected = cloud ? cloud->leaderboards().getSelectedRow() : std::nullopt;
    // The row is copied, or cleared when none is selected, so that a later pick cannot use the row
    // of an earlier window.
    m_leaderboardRow = selected ? std::optional(selected->row) : std::nullopt;
    if (!selected)
        return;
    layer.setParamInt("lb_me_tap", selected->row.isMe);
    showName(layer, "txtfrwndgift", selected->row.name);
    showImage(layer, "icofrwndgift", selected->row.picture());
    showIcons(m_social.table("wishtblwndgift"), selected->row.wishList);
    if (layer.getParamInt("scroll_gifts") == 0)
        return;
    m_shelf.scrollToGift(selected->wishId, false);
    // A player may have several ids; the first one found among the friends shown moves the cursor,
    // and the rest are not tried.
    for (const Recipient& each : recipientsOfRow()) {
        if (selectFriendById(each.id))
            return;
    }
}

std::vector<GiftChoice::Recipient> GiftChoice::recipientsOfRow() const {
    const GCloud* cloud = GCloud::instance(m_social.object.engine());
    std::vector<Recipient> recipients;
    for (const Selection network : {Selection::Facebook, Selection::GameService}) {
        if (!cloud || !m_leaderboardRow || !m_social.selects(network))
            continue;
        const bool onGameService = network == Selection::GameService;
        for (std::string& id :
             m_leaderboardRow->idsWith(onGameService ? CloudContext::kGameServicePrefix : cloud->getSocialPrefix()))
            recipients.push_back({std::move(id), onGameService});
    }
    return recipients;
}

// The position in the friend list serves as the table row, since recipient() maps the cursor back
// through the same list. Both must therefore keep the same order.
bool GiftChoice::selectFriendById(const std::string& id) const {
    const GDataGroup& shown = m_friends.giftRecipients();
    const auto found = std::ranges::find(shown, id, [](const GDataPtr& person) { return person->getStr("id", "0"); });
    if (found == shown.end())
        return false;
    const auto row = static_cast<int>(found - shown.begin());
    // Both tables are moved, because either may be the one that recipient() reads next.
    for (const std::string_view key : {kGiftFriendsTable, kWindowFriendsTable}) {
        if (GTable* table = m_social.table(key))
            table->goToCell(row);
    }
    return true;
}

bool GiftChoice::pickForLeaderboardRow() {
    if (!m_leaderboardRow || !pickFrom(GiftShelf::kSecondTable, "STATE_GIFT_SEND_LB"))
        return false;
    // With no table named, recipient() falls back to the two parameters set below.
    m_recipientTable = {};
    const std::vector<Recipient> recipients = recipientsOfRow();
    if (recipients.empty())
        return false;
    // Facebook's ids come first, so a player known on both selected networks is reached there with
    // "param2" at 0; one known only to the game service gets 1.
    m_social.object.setParam("param", recipients.front().id);
    m_social.object.setParamInt("param2", recipients.front().onGameService);
    return true;
}

} // namespace tessarine::viewer::social
