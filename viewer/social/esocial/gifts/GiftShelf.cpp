/*
 * Gathers what the player can give from the economy's collections and item stock, keeps what his
 * level allows, and shows it in two tables. Control starts in refill, which has offeredBy build
 * the list, keeps it and sizes both tables to it, so a gift's index in the list is also its row.
 * scrollToGift relies on that match. find takes another way: it looks up one id in the same
 * sources without the level filter and leaves the kept list alone.
 */
#include "viewer/social/esocial/gifts/GiftShelf.h"

#include "viewer/core/services/IEconomy.h"
#include "viewer/core/services/IItems.h"
#include "viewer/social/common/Links.h"
#include "viewer/social/esocial/gifts/GESocialGiftItem.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

void addCollectedItems(std::vector<GGiftInfo>& gifts, IEconomy& economy) {
    for (const IEconomy::Holdings& collection : economy.holdings()) {
        for (const IEconomy::Holdings::Entry& item : collection.items) {
            // Ends this collection, not the search. A level that is too high stops it at the first
            // entry, and an id of 0 or below cuts off the entries behind it, while a count of 0
            // just skips one entry.
            if (item.id <= 0 || collection.giftLevel > economy.level())
                break;
            if (item.count > 0)
                gifts.push_back({item.id, item.count});
        }
    }
}

std::vector<IItems::Stock> stockOf(IEconomy& economy) {
    IItems* items = economy.items();
    return items ? items->stock() : std::vector<IItems::Stock>();
}

GGiftInfo giftOf(const IItems::Stock& item) {
    // Prices are copied for paid items alone, so a free gift is endless and costs 0.
    const bool paid = item.giftKind == IItems::GiftKind::Paid;
    return {item.id, item.count, paid ? item.res1 : 0, paid ? item.res2 : 0,
            item.giftKind != IItems::GiftKind::Ordinary};
}

} // namespace

std::vector<GGiftInfo> GiftShelf::offeredBy(IEconomy& economy, Offer offer) {
    std::vector<GGiftInfo> gifts;
    if (offer == Offer::All)
        addCollectedItems(gifts, economy);
    for (const IItems::Stock& item : stockOf(economy)) {
        // The condition picks one of two tests. A paid item with a count of 0 is therefore missing
        // from All but present in OnlyPaid.
        const bool offered = offer == Offer::OnlyPaid ? item.giftKind == IItems::GiftKind::Paid
                                                      : item.count > 0 || item.giftKind == IItems::GiftKind::Free;
        if (offered && item.giftLevel >= 0 && item.giftLevel <= economy.level())
            gifts.push_back(giftOf(item));
    }
    return gifts;
}

GGiftInfo GiftShelf::find(IEconomy& economy, int id) {
    GGiftInfo collected{id};
    // Counts are summed over the collections: 2 in one and 3 in another give 5, without a price.
    // The stock's entry is used just when this sum is not above 0.
    for (const IEconomy::Holdings& collection : economy.holdings()) {
        for (const IEconomy::Holdings::Entry& item : collection.items)
            collected.count += item.id == id ? item.count : 0;
    }
    const std::vector<IItems::Stock> stock = stockOf(economy);
    const auto item = std::ranges::find(stock, id, &IItems::Stock::id);
    // As it is taken: from the collections first.
    return collected.count > 0 || item == stock.end() ? collected : giftOf(*item);
}

void GiftShelf::refill(Offer offer) {
    IEconomy* economy = m_social.economy();
    auto* rowTemplate = linked<GESocialGiftItem>(m_social.object, "giitwndgift");
    // Without an economy or a row template the list is emptied, so both tables are refilled to 0
    // rows.
    m_gifts = economy && rowTemplate ? offeredBy(*economy, offer) : std::vector<GGiftInfo>();
    for (const std::string_view key : {kTable, kSecondTable}) {
        if (GTable* table = m_social.table(key)) {
            refillRows(table, rowTemplate, m_gifts.size());
            table->clearCursor();
        }
    }
}

void GiftShelf::scrollToGift(int id, bool refresh) {
    if (m_social.object.getParamInt("scroll_gifts") == 0)
        return;
    if (refresh)
        refill(Offer::All);
    // An unknown id gives the list's size as its row, and the check below then leaves the tables
    // where they are.
    const auto row = std::ranges::find(m_gifts, id, &GGiftInfo::id) - m_gifts.begin();
    for (const std::string_view key : {kTable, kSecondTable}) {
        if (GTable* table = m_social.table(key); table && row < std::ssize(m_gifts))
            table->goToCell(static_cast<int>(row));
    }
}

} // namespace tessarine::viewer::social
