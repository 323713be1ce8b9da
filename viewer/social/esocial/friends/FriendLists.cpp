/*
 * Gathers the friends that the networks have stored, drops duplicates, ranks them by level and
 * fills the tables. Tables receive only a number of rows; each row later asks friendAt() for its
 * person, so a list has to be final before its table is refilled. A refresh rebuilds the ranked
 * lists from those who arrived, while the giftable and random lists change only when they are
 * asked for anew or forgotten.
 */
#include "viewer/social/esocial/friends/FriendLists.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/social/common/Links.h"
#include "viewer/social/esocial/friends/GESocialFriendItem.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

constexpr std::string_view kFriendsTable = "friends";
constexpr std::string_view kInvitableTable = "friendsnotinst";
constexpr std::string_view kRandomTable = "friendrandom";
constexpr std::string_view kGiftTable = "tblcolgift";
constexpr std::string_view kWindowTable = "frtblwndgift";
constexpr std::string_view kFriendRow = "esocialfrienditem";
constexpr std::string_view kGiftRow = "itemcolgift";
constexpr std::string_view kWindowRow = "fritwndgift";

bool plays(const GDataPtr& person) {
    return person->getInt("installed") != 0;
}

void logRows(std::size_t count) {
    for (std::size_t row = 0; row < count; ++row)
        logMessage("\nGESocial::onComplete Adding item = %zu\n", row);
}

} // namespace

int FriendLists::levelForExp(int experience) const {
    IEconomy* economy = m_social.economy();
    return economy ? economy->levelForExp(experience) : 1;
}

// Outside Facebook, a positive "data" value is the experience that counts. With "data" 500 and
// "score" 300 the level is that of 500; with "data" 0, or for a Facebook friend, it is that of
// 300.
int FriendLists::friendLevel(const GData& person) const {
    const int ownExperience = person.getInt("snflag") != 0 ? person.getInt("data") : 0;
    return levelForExp(ownExperience > 0 ? ownExperience : person.getInt("score"));
}

// Without `clear` the new friends join those already held, which is how one list comes to cover
// both networks. The ids seen so far are kept between calls, so a repeated refresh adds nobody
// twice.
void FriendLists::refreshFriendsFromGFacebook(const GSocialCommon* network, bool clear) {
    if (!network)
        return;
    logMessage("\nGESocial::refreshFriendsFromGFacebook - begin");
    if (clear) {
        m_arrived.clear();
        m_ids.clear();
        m_invitable.clear();
    }
    if (network->params().findChild("friends"))
        logMessage("\nGESocial::refreshFriendsFromGFacebook - we have friends node");
    for (const GDataPtr& person : network->params().getGroupAt("friends.friend")) {
        logMessage("\nGESocial::refreshFriendsFromGFacebook - friend iteration");
        // Set before the ranking, because friendLevel() chooses the source of the experience by
        // it. The friend rows and the invitations also tell the networks apart by this value.
        person->setValueInt("snflag", static_cast<int>(network->network()));
        // The name is tested first, so an entry without one does not use up its id, and a later
        // entry with the same id and a name can still get in.
        if (!person->has("name") || !m_ids.insert(person->getStr("id")).second)
            continue;
        m_arrived.push_back(person);
        if (!plays(person))
            m_invitable.push_back(person);
    }
    sortByLevel();
    if (GOptions* options = m_social.options())
        options->setPlayerInt64("social_friends_inst_num", std::ssize(m_installed));
}

void FriendLists::sortByLevel() {
    using Ranked = std::pair<int, GDataPtr>;
    // Ranking starts from the order of arrival each time, not from the previous result, so
    // repeated calls with unchanged levels do not depend on earlier sorting. Each level is worked
    // out once, before any comparison.
    std::vector<Ranked> ranked;
    for (const GDataPtr& person : m_arrived)
        ranked.emplace_back(friendLevel(*person), person);
    sortHighestAndLatestFirst(ranked, &Ranked::first);
    m_all.clear();
    m_installed.clear();
    std::ranges::transform(ranked, std::back_inserter(m_all), &Ranked::second);
    // Copied from the ranked list, so those who play keep the same order without a second sort.
    std::ranges::copy_if(m_all, std::back_inserter(m_installed), plays);
}

void FriendLists::forget() {
    m_ids.clear();
    for (GDataGroup* list : {&m_arrived, &m_all, &m_installed, &m_invitable, &m_giftable, &m_random})
        list->clear();
    for (const std::string_view table : {kFriendsTable, kInvitableTable, kRandomTable, kGiftTable, kWindowTable})
        clearTable(m_social.table(table));
}

void FriendLists::findGiftable(const std::vector<std::string>& recipients) {
    const std::unordered_set<std::string> served(recipients.begin(), recipients.end());
    m_giftable.clear();
    std::ranges::copy_if(m_installed, std::back_inserter(m_giftable),
                         [&](const GDataPtr& person) { return !served.contains(person->getStr("id", "undefined")); });
}

// Only the count reaches the table. The rows find their friends through friendAt(), so the list
// behind `tableKey` must match `count`.
void FriendLists::addFriendRows(std::string_view tableKey, std::string_view templateKey, std::size_t count) const {
    refillRows(m_social.table(tableKey), linked<GESocialFriendItem>(m_social.object, templateKey), count);
}

void FriendLists::showFriends(bool all) {
    // Comes first, since listed() depends on it. The gift tables are refilled as well, because
    // they show the same list when nobody is giftable.
    m_listsAll = all;
    logRows(listed().size());
    addFriendRows(kFriendsTable, kFriendRow, listed().size());
    showGiftRecipients();
}

void FriendLists::showGiftRecipients() const {
    addFriendRows(kGiftTable, kGiftRow, giftRecipients().size());
    addFriendRows(kWindowTable, kWindowRow, m_giftable.size());
}

void FriendLists::showInvitable() {
    const GObject& layer = m_social.object;
    logMessage("\nGESocial::onComplete state() = %d; _friendsDataSize = %zu, _friendsDataAllSize = %zu, "
               "_friendsDataInstSize = %zu, _friendsDataNotInstSize = %zu \n",
               layer.getState(), listed().size(), m_all.size(), m_installed.size(), m_invitable.size());
    // Shuffles the list itself and does so before the refill, so that the rows and friendAt()
    // agree on who stands where.
    if (layer.getParamBool("shuffleinv"))
        layer.engine().random.shuffle(m_invitable);
    logRows(m_invitable.size());
    refillRows(m_social.table(kInvitableTable), linked<GESocialFriendItem>(layer, kFriendRow), m_invitable.size(),
               linked(layer, "invtemplate"));
}

void FriendLists::showRandom() {
    constexpr int kDefaultCount = 3;
    const GObject& layer = m_social.object;
    // The drawn friends are kept, because the rows and later selections must find the same people;
    // drawing again would change them.
    m_random = drawSome(m_invitable, layer.getParamInt("frrandomnum", kDefaultCount), layer.engine().random);
    addFriendRows(kRandomTable, kFriendRow, m_random.size());
}

void FriendLists::fillDebugFriends() const {
    constexpr std::size_t kRows = 50;
    // The lists stay as they are. A row past the end of its list gets null from friendAt() and
    // shows "Invalid Index".
    addFriendRows(kFriendsTable, kFriendRow, kRows);
    addFriendRows(kGiftTable, kGiftRow, kRows);
    addFriendRows(kWindowTable, kWindowRow, kRows);
}

// Tables are recognized by identity, and one that matches none of the three names, or null, is
// read as a gift table. With an "invtemplate", row 0 of the invitable table belongs to that
// template: row 1 becomes index 0, the first friend, and row 0 becomes -1, which is nobody.
GDataPtr FriendLists::friendAt(const GTable* table, int row) const {
    const GObject& layer = m_social.object;
    const auto isNamed = [&](std::string_view key) { return table && table == layer.getParamObject<GTable>(key); };
    const GDataPtr* found = isNamed(kInvitableTable)
                                ? entryAt(m_invitable, layer.getParamObject("invtemplate") ? row - 1 : row)
                            : isNamed(kRandomTable)  ? entryAt(m_random, row)
                            : isNamed(kFriendsTable) ? entryAt(listed(), row)
                                                     : entryAt(giftRecipients(), row);
    return found ? *found : nullptr;
}

} // namespace tessarine::viewer::social
