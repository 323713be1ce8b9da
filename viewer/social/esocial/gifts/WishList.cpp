/*
 * Keeps the player's wishes in step between memory, the options, the wish table and the mirror
 * tables that other objects show. Changes run in one direction: the list is loaded, the wish table
 * and list are altered together, and store then redraws the mirrors and writes the options. The
 * list and the table must keep the same order, because a touched row is used as an index into the
 * list.
 */
#include "viewer/social/esocial/gifts/WishList.h"

#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/media/resources/GResTxt.h"
#include "viewer/social/common/Links.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

constexpr std::string_view kTable = "wishtbl";
constexpr std::size_t kLongestText = 2047;

} // namespace

// Without options the wishes in memory are the answer, so a load does not lose them.
std::vector<int> WishList::stored() const {
    return m_social.options() ? m_social.options()->getPlayerIntList("public.colWishList") : m_wishes;
}

void WishList::load() {
    m_wishes = stored();
    // Remembers whose wishes these are; followPlayer and removeTouched compare against it later.
    m_player.follow(m_social.object.engine());
    showIcons(m_social.table(kTable), m_wishes);
    showMirrors();
}

void WishList::followPlayer() {
    if (m_player.hasChanged(m_social.object.engine()))
        load();
}

void WishList::showMirrors() const {
    for (const GDataPtr& mirror : m_social.object.params().findGroup("one_more_wishlist")) {
        if (auto* table = m_social.object.getObject<GTable>(mirror->getInt("obj", kNoId)))
            showIcons(table->ensureInit().as<GTable>(), m_wishes);
    }
}

void WishList::store() const {
    showMirrors();
    if (GOptions* options = m_social.options())
        options->setWishList(m_wishes);
}

void WishList::add(int id) {
    // Its screen may not have been started yet, and what is stored must not be replaced by this one wish.
    load();
    // The id joins the list only if the table took its icon. A full table thus leaves both
    // unchanged, and the store below writes the same wishes again.
    if (GTable* table = m_social.table(kTable); id >= 0 && table && table->addImageCell(iconOfRow(table->engine(), id)))
        m_wishes.push_back(id);
    store();
}

void WishList::removeTouched() {
    // The row was another player's.
    if (m_player.hasChanged(m_social.object.engine()))
        return load();
    GTable* table = m_social.table(kTable);
    const int row = table ? table->touchedCellIndex() : -1;
    // Stops a row that has no wish, such as the -1 of a missing table, before it is used as an
    // offset.
    if (!entryAt(m_wishes, row))
        return;
    m_wishes.erase(m_wishes.begin() + row);
    table->delCell(row);
    store();
}

void WishList::shareWishList(std::span<const int> wishes, bool toFacebook) const {
    if (wishes.empty())
        return;
    const Engine& engine = m_social.object.engine();
    std::string text = textOfParam(m_social.object, "wishtxt", true);
    for (const char* separator = " "; const int wish : wishes) {
        const std::string entry =
            std::exchange(separator, ",  ") + (engine.texts ? engine.texts->getText(wish, 0, true) : "");
        // Measured in bytes before appending, so no name is cut in half: after 2040 bytes an entry
        // of 7 still fits, and one of 8 ends the list.
        if (text.size() + entry.size() > kLongestText)
            break;
        text += entry;
    }
    if (toFacebook)
        m_social.postToWall(text);
    if (IEconomy* economy = m_social.economy())
        engine.logEvent("fb_share", {{"diams_left", std::to_string(economy->res2())},
                                     {"xplevel", std::to_string(economy->level())}});
}

} // namespace tessarine::viewer::social
