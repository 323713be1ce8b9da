/*
 * Turns entered states, button presses and calls from other objects into item trades, and keeps
 * the item table and the buy, sell and craft windows in step with the result. A state code goes
 * through enterState, which offers it in turn to the list, the selection and the "param" commands.
 * Definitions and counts come from m_stock, trades go through m_trade, and ItemWindows paints the
 * windows, while the buy and sell buttons are set here from an Offer. The list parameter and the
 * predicate m_isChosen together decide m_filtered, which translates table rows into inventory
 * positions. Once a frame, timer works out the list and the offers again and repaints those that
 * have changed.
 */
#include "viewer/economy/items/GEItems.h"

#include "viewer/base/Log.h"
#include "viewer/economy/common/Screens.h"
#include "viewer/economy/items/rows/GECraftItem.h"
#include "viewer/economy/items/rows/GEInventoryItem.h"
#include "viewer/economy/items/rows/GEStoreItem.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer {

using namespace economy;

namespace {

// Ties a list to the widget that serves as the template of its rows, and to the class that this
// widget must have to be used.
struct ListTemplate {
    ItemList list;
    std::string_view key;
    TypeCode type;
};
constexpr ListTemplate kTemplates[] = {{ItemList::Store, "storeTemplate", GEStoreItem::kClass.type},
                                       {ItemList::Inventory, "invTemplate", GEInventoryItem::kClass.type},
                                       {ItemList::Craft, "craftTemplate", GECraftItem::kClass.type}};

// As with "filter", each player finds his own value of these parameters again.

/// The `ItemList` that was shown last.
constexpr const char* kList = "shown_list";
/// The number of the custom filter that was listed last, and no section since.
constexpr const char* kCustomFilter = "listed_filter";

} // namespace

StateNames GEItems::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Filter, "filter", "Shows the shelf that \"filter\" names"},
        {State::Inventory, "inventory", "Shows what the player has"},
        {State::Store, "store", "Shows what can be bought"},
        {State::Craft, "craft", "Shows what can be made"},
        {State::Buy, "buy", "Buys the chosen item"},
        {State::Use, "use", "Uses the chosen item"},
        {State::BuyParam, "buy_param", "Buys the item that \"param\" names"},
        {State::AddParam, "add_param", "Gives the item that \"param\" names"},
        {State::UseParam, "use_param", "Uses the item that \"param\" names"},
        {State::Sell, "sell", "Sells the chosen item"},
        {State::HideParam, "hide_param", "Hides the item that \"param\" names"},
        {State::WindowParam, "wnd_param", "Shows the window of the item that \"param\" names"},
        {State::CancelParam, "cancel_param", "Ends the effect of the item that \"param\" names"},
        {State::CraftItem, "craft_item", "Makes the chosen item"},
        {State::ShowCraftParam, "show_craft_param", "Shows how to make the item that \"param\" names"},
        {State::IngredientClick, "ingridient_click", "Shows the window of the touched ingredient"},
        {State::CraftRefresh, "craft_refresh", "Shows anew how to make the chosen item"},
        {State::CustomFilter, "custom_filter", "Shows the items that \"filter\" lists"},
        {State::FillVip, "fill_vip", "Appends the owned paid gifts to their table"},
    };
    // The build stops when the table is out of order, so a new state has to be added at the same
    // place here as in State.
    static_assert(inOrder(kStates));
    return kStates;
}

void GEItems::onLoaded() {
    inEachFrame(*this, [this] {
        // What a new player begins with may still be set up.
        if (!m_stock.isSaved())
            return;
        ensureInit();
        m_trade.replaceUsedObject();
    });
}

void GEItems::readParams() {
    if (economics()) {
        // The stock has to know the economy's items before it can load what the player has of
        // them.
        m_stock.define(economics()->params());
        m_stock.loadItems();
    } else if (hasParams()) {
        return consoleLog("Economics required fo items sets!");
    }
    visible = false;
}

void GEItems::start() {
    GObject::start();
    m_stock.loadItems();
    m_trade.replaceLeftObjects();
    // A script above may have listed a custom filter already.
    if (!applyCustomFilter(getParamInt(kCustomFilter, -1)))
        applyFilterParam();
}

// The two flags cover a single frame only, so a script's selection or refusal counts for the
// commands that follow it at once, and a later press goes by its window again.
void GEItems::timer(float dt) {
    GObject::timer(dt);
    m_isJustSelected = false;
    m_isCraftRefused = false;
    followOffers();
    if (m_fillPending)
        fillTable();
    // Positions are compared, not counts: going from 0, 2, 5 to 0, 5 refills the table, but a
    // count that changes without moving an item in or out does not. applyFilter updates m_filtered
    // itself, so its own change isn't seen here as a second one.
    const std::vector<int> former = std::exchange(m_filtered, chosenItems());
    GTable* table = m_filtered != former ? Widgets(*this)["table"].table() : nullptr;
    // What is left stays where the player has scrolled it.
    if (table)
        fillTable(table->layout().columns.first, table->layout().rows.first);
}

void GEItems::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"res1priceico", "res2priceico", "resdigits"});
    // Goes through the whole inventory and not just the listed items, since another list or a
    // craft window may be opened without loading anew.
    for (const Item& item : inventory().all()) {
        preload(lists, item.info->icon);
        for (const ItemInfo::Ingredient& ingredient : item.info->ingredients)
            preload(lists, pictureOf(engine(), ingredient.id));
    }
}

// A new "param" belongs to the next command, whoever sends it, until a command has used it. A new
// "filter" drops the remembered custom filter, so that start doesn't bring it back over the
// section.
void GEItems::setParam(std::string_view path, std::string_view value) {
    IItems::setParam(path, value);
    if (path == "param")
        m_isParamUsed = false;
    else if (path == "filter")
        setParamInt(kCustomFilter, -1);
}

// Lookups go through here so that the stock is initialised before it is read.
const Inventory& GEItems::inventory() {
    ensureInit();
    return m_stock.inventory();
}

ItemInfoPtr GEItems::findItem(int id) {
    const Item* item = inventory().find(id);
    return item ? item->info : nullptr;
}

bool GEItems::isUsedUp(int id) {
    const Item* item = inventory().find(id);
    return item && item->isUsedUp();
}

bool GEItems::isEnough(const ItemInfo& item) {
    const Item* sold = inventory().findHeld(item.id);
    return sold && sold->isEnough();
}

ItemInfoPtr GEItems::getFilteredItem(int position) {
    const std::span<const Item> all = inventory().all();
    // Two steps: with 4, 7, 9 in m_filtered, row 1 is the inventory's item at position 7. A row
    // outside the list becomes -1, which names no item and gives null.
    const Item* item = elementAt(all, valueAt(m_filtered, position, -1));
    return item ? item->info : nullptr;
}

bool GEItems::isOnSale(const ItemInfo& item) const {
    // Without an economy the level counts as 0, so an item that needs level 1 is not on sale.
    return item.minLevel <= (economics() ? economics()->level() : 0);
}

std::vector<IItems::Stock> GEItems::stock() {
    std::vector<Stock> all;
    for (const Item& item : inventory().all()) {
        const ItemInfo& info = *item.info;
        all.push_back({info.id, item.count, info.price.res1, info.price.res2, info.giftLevel, info.giftKind});
    }
    return all;
}

bool GEItems::addItem(int id, int amount) {
    ensureInit();
    const ItemInfoPtr item = findItem(id);
    // While the trade is handing this very item out, the call reports success without adding to
    // the count.
    return item && (m_trade.isHandingOut(*item) || m_trade.add(id, amount));
}

bool GEItems::handOutItem(int id) {
    ensureInit();
    return m_trade.handOut(id);
}

// As a gift, a free one is refused and the rest goes through takeAway; otherwise the unit is
// spent. Both report whether it worked.
bool GEItems::takeItem(int id, bool asGift) {
    const ItemInfoPtr item = findItem(id);
    if (asGift)
        return item && item->giftKind != GiftKind::Free && m_trade.takeAway(id, 1);
    return m_trade.spend(id, 1);
}

void GEItems::takeItems(int id, int units) {
    ensureInit();
    (void)m_trade.spend(id, units);
}

bool GEItems::tryToBuyItemById(int id, int purchases) {
    const ItemInfoPtr item = findItem(id);
    // Zero or fewer purchases succeed without buying, provided the item exists. Unlike buy, this
    // doesn't ask isEnough, so an item that the store would no longer offer can still be had.
    return item && (purchases <= 0 || m_trade.buy(item, ItemTrade::Origin::Id, purchases));
}

void GEItems::buy(const ItemInfoPtr& item, ItemTrade::Origin origin) {
    if (item && !isEnough(*item))
        m_trade.buy(item, origin);
}

bool GEItems::canUse(const ItemInfo& item) {
    ensureInit();
    return m_trade.canUse(item, ItemTrade::Origin::List);
}

bool GEItems::canSell(const ItemInfo& item) {
    ensureInit();
    return m_trade.canSell(item);
}

bool GEItems::useItem(int position) {
    return use(getFilteredItem(position), ItemTrade::Origin::List);
}

bool GEItems::useItemById(int id) {
    return use(findItem(id), ItemTrade::Origin::Id);
}

bool GEItems::use(const ItemInfoPtr& item, ItemTrade::Origin origin) {
    return item && m_trade.use(item, origin);
}

// Apart from Idle, each state acts in just one of the three steps and passes through the others.
// runParamState must still see them all, because any state but Idle marks "param" as used.
void GEItems::enterState(int code) {
    ensureInit();
    recordState(code);
    const auto entered = static_cast<State>(code);
    runListState(entered);
    runSelectionState(entered);
    runParamState(entered);
}

void GEItems::runListState(State entered) {
    switch (entered) {
    case State::Filter:
        setParamInt(kCustomFilter, -1);
        applyFilterParam();
        return state(State::Idle);
    case State::Inventory:
    case State::Store:
    case State::Craft:
        // Choosing a list only records it. The Filter state that follows applies the section and
        // then goes back to Idle.
        setList(entered == State::Inventory ? ItemList::Inventory
                                            : (entered == State::Store ? ItemList::Store : ItemList::Craft));
        return state(State::Filter);
    case State::CustomFilter:
        // The number is remembered only after the filter was found; an unknown one leaves both the
        // list and the remembered number as they were.
        if (const int number = getParamInt("filter", -1); applyCustomFilter(number))
            setParamInt(kCustomFilter, number);
        return;
    case State::FillVip:
        return windows().appendVipItems();
    default:
        return;
    }
}

void GEItems::runSelectionState(State entered) {
    // Both items are looked up before anything is traded, so the windows below are filled for the
    // item that was meant even if the trade changes the list.
    const ItemInfoPtr selected = selectedItem();
    const ItemInfoPtr crafted = m_craftItemId ? findItem(*m_craftItemId) : nullptr;
    if (entered == State::Buy && selected) {
        buy(selected, ItemTrade::Origin::List);
        fillBuyWindow(*selected, m_forceUse);
    } else if (entered == State::Use && selected) {
        use(selected, ItemTrade::Origin::List);
        // Using an item may affect what either window says, so both are filled again. One that is
        // open keeps its own item, which may differ from the one just used.
        fillBuyWindow(*openItem("buwnd", selected), false);
        fillSellWindow(*openItem("suwnd", selected));
    } else if (entered == State::Sell && selected) {
        m_trade.sell(selected);
        fillSellWindow(*selected);
    } else if (entered == State::CraftItem && crafted && !m_isCraftRefused) {
        m_trade.craft(crafted);
        windows().fillCraft(*crafted);
    } else if (entered == State::CraftRefresh && crafted) {
        // Refills without entering the window's state. This selects the crafted item, hence the
        // reselection below.
        showCraftWindowOf(crafted->id, false);
        // An ingredient may be on offer above it.
        if (selected)
            select(selected->id);
    } else if (entered == State::IngredientClick && crafted) {
        selectIngredient(*crafted);
    }
}

void GEItems::offerAt(GObject* button, int itemId) {
    m_offerButton = button;
    m_offeredId = itemId;
    setParamInt("param", itemId);
}

int GEItems::paramItem() const {
    // Say the button offers item 12, and a script then sets "param" to 30 and gives its command.
    // From then on a press of that button means 12 again, while other senders get 30.
    const bool isOffer = m_isParamUsed && m_offerButton && sender() == m_offerButton;
    return isOffer ? m_offeredId : getParamInt("param", kNoId);
}

void GEItems::runParamState(State entered) {
    // Read before the flag is raised on the next line: otherwise the first command after a new
    // "param" would already be taken for the offer when the offer's button sends it.
    const int id = paramItem();
    m_isParamUsed = m_isParamUsed || entered != State::Idle;
    // A place that cannot be entered without the item asks for it, also when that could be had only once.
    const bool isAskedFor = m_offerButton && sender() == m_offerButton && id == m_offeredId && !hasItem(id);
    if (entered == State::BuyParam && isAskedFor)
        (void)tryToBuyItemById(id);
    else if (entered == State::BuyParam && id >= 0)
        buy(findItem(id), ItemTrade::Origin::Id);
    else if (entered == State::AddParam && id >= 0)
        addItem(id, 1);
    else if (entered == State::UseParam && id >= 0)
        useItemById(id);
    else if (entered == State::HideParam)
        m_stock.hide(id);
    else if (entered == State::WindowParam)
        selectItemById(false, id);
    else if (entered == State::CancelParam && economics())
        economics()->cancelItem(id);
    else if (entered == State::ShowCraftParam)
        showCraftWindowOf(id, true);
}

ItemList GEItems::list() const {
    return static_cast<ItemList>(getParamInt(kList, static_cast<int>(ItemList::Store)));
}

void GEItems::setList(ItemList list) {
    setParamInt(kList, static_cast<int>(list));
}

std::vector<int> GEItems::chosenItems() {
    return inventory().listed(list(), getParamFloat("al_mis") > 0, m_isChosen);
}

void GEItems::applyFilter(std::function<bool(const ItemInfo&)> isChosen) {
    m_isChosen = std::move(isChosen);
    // Worked out here at once, since fillTable needs the new positions and row lookups may come
    // before the next frame.
    m_filtered = chosenItems();
    // Clearing the selection also sets m_isJustSelected, so for the rest of the frame no window
    // can supply the old item. Callers that want an item selected must do so after this.
    select({});
    fillTable();
}

void GEItems::applyFilterParam() {
    // A negative section lets every item through. The section is captured now, so a later change
    // of "filter" has no effect until a filter is applied again.
    applyFilter(
        [section = getParamInt("filter", -1)](const ItemInfo& item) { return section < 0 || item.section == section; });
}

bool GEItems::applyCustomFilter(int number) {
    const GDataGroup filters = params().findGroup("customfilter");
    const GDataPtr* filter = elementAt(filters, number);
    // Nothing is touched when the number names no filter, which lets start fall back on the
    // section.
    if (filter)
        applyFilter(
            [ids = (*filter)->getIntArray("customitems")](const ItemInfo& item) { return contains(ids, item.id); });
    return filter != nullptr;
}

void GEItems::fillTable(int column, int row) {
    const Widgets ui(*this);
    // The click that asked for another list may still be inside one of the rows.
    m_fillPending = ui["table"].table() && ui["table"].table()->isBusy();
    // The rows can't be replaced while the table is busy; timer tries again in the next frame.
    if (m_fillPending)
        return;
    GObject* shown = nullptr;
    // All templates are hidden, also those of the other lists, and only the one for the current
    // list is kept. Without it, or without a table, nothing is filled.
    for (const ListTemplate& each : kTemplates) {
        const Widget found = ui[each.key].ofType(each.type).setVisible(false);
        shown = each.list == list() ? found.object() : shown;
    }
    if (GTable* table = shown ? ui["table"].emptiedTable() : nullptr) {
        addTemplateCells(*table, *shown, countOf(m_filtered));
        scrollTo(*table, column, row);
    }
}

void GEItems::listStore() {
    setList(ItemList::Store);
    applyFilter([](const ItemInfo&) { return true; });
}

bool GEItems::isListed(int id, ItemList list) {
    const Item* item = inventory().find(id);
    return item && item->isListed(list);
}

void GEItems::selectItemById(bool forceUse, int id) {
    m_forceUse = forceUse;
    // The list changes first, because applying a filter clears the selection that showBuyWindow
    // then makes. It changes even if no window follows.
    listStore();
    // What the player has is used in the same window, also when the store does not offer it.
    if (isListed(id, ItemList::Store) || isListed(id, ItemList::Inventory))
        showBuyWindow(findItem(id), forceUse);
}

void GEItems::showCraftWindowOf(int id, bool open) {
    listStore();
    const Item* item = inventory().find(id);
    // An item that is unknown, or of which the player can't have more, is passed on as null, and
    // showCraftWindow then records the refusal.
    showCraftWindow(item && item->canHaveMore() ? item->info : nullptr, open);
}

void GEItems::selectIngredient(const ItemInfo& crafted) {
    const int cell = Widgets(*this)["cutable"].touchedCell();
    // The cells of an ingredient follow one another, so the division gives its index: with 3 cells
    // each, cell 4 would belong to ingredient 1. The test for a negative cell is needed because
    // integer division rounds toward zero and could turn -1 into ingredient 0.
    if (const auto* ingredient =
            cell >= 0 ? elementAt(crafted.ingredients, cell / ItemWindows::kCellsPerIngredient) : nullptr)
        selectItemById(false, ingredient->id);
}

GEItems::Offer GEItems::offerOf(const ItemInfo& item) {
    // As in the store's list, or a second press in the open window buys it again.
    const bool isOffered = isListed(item.id, ItemList::Store) && !isEnough(item);
    const Price balance = economics() ? economics()->balance() : Price();
    // Measured in the currency of the price: 50 against a balance of 30 leaves 20 missing, and a
    // balance of 80 gives -30, which is cut off to 0 below.
    const int missing = minus(item.price.shown(), item.price.isInRes2() ? balance.res2 : balance.res1);
    return {.itemId = item.id,
            .canBuy = isOffered && economics() && balance.covers(item.price) && isOnSale(item),
            .canSell = canSell(item),
            .canUse = canUse(item),
            .missing = std::max(missing, 0),
            .owned = getItemCount(item.usedId())};
}

void GEItems::select(std::optional<int> id) {
    m_selectedId = id;
    m_isJustSelected = true;
}

ItemInfoPtr GEItems::selectedItem() {
    // A script that has just selected an item means that one, wherever its button stands.
    for (const GObject* asker = m_isJustSelected ? nullptr : sender(); asker; asker = asker->parent()) {
        // The walk goes from the button outward, so the innermost window with a noted item wins
        // over those around it.
        if (const ItemInfoPtr shown = shownItem(*asker))
            return shown;
    }
    return m_selectedId ? findItem(*m_selectedId) : nullptr;
}

void GEItems::noteShown(std::string_view window, const ItemInfo& item) {
    if (const Widget shown = Widgets(*this)[window])
        m_shownItems[shown.object()->id()] = item.id;
}

void GEItems::forgetAround(std::string_view window) {
    const GObject* shown = Widgets(*this)[window].object();
    // A window without an object of its own can't tell which ones surround it, so all notes are
    // dropped.
    if (!shown)
        m_shownItems.clear();
    for (; shown; shown = shown->parent())
        m_shownItems.erase(shown->id());
}

ItemInfoPtr GEItems::shownItem(const GObject& window) {
    const auto shown = m_shownItems.find(window.id());
    return shown != m_shownItems.end() ? findItem(shown->second) : nullptr;
}

ItemInfoPtr GEItems::openItem(std::string_view window, const ItemInfoPtr& otherwise) {
    const GObject* object = Widgets(*this)[window].object();
    // A closed window may still have a note of its last item, so only an open one counts.
    const ItemInfoPtr shown = object && object->isState("open") ? shownItem(*object) : nullptr;
    return shown ? shown : otherwise;
}

void GEItems::endOfferIn(std::string_view window) {
    const int id = getParamInt(window, kNoId);
    // Compares ids, not names: if "buwnd" and "suwnd" name the same object, ending one ends both.
    // followOffers then no longer sets buttons that have come to serve another item.
    if (id == getParamInt("buwnd", kNoId))
        m_offer.reset();
    if (id == getParamInt("suwnd", kNoId))
        m_sale.reset();
}

void GEItems::fillBuyWindow(const ItemInfo& item, bool forceUse) {
    // Has to come before showOffer, which stores the new offer that this would otherwise clear.
    endOfferIn("buwnd");
    noteShown("buwnd", item);
    m_forceUse = forceUse;
    windows().fillBuy(item, forceUse);
    showOffer(item);
}

void GEItems::fillSellWindow(const ItemInfo& item) {
    noteShown("suwnd", item);
    windows().fillSell(item);
    showSale(item);
}

void GEItems::showOffer(const ItemInfo& item) {
    const Widgets ui(*this);
    // A copy, since the buttons run scripts.
    const Offer offer = m_offer.emplace(offerOf(item));
    ui["bubuy"].enable(offer.canBuy);
    ui["bunum"].showValue(offer.owned);
    ui["buuse"].enable(offer.canUse);
    ui["bulack"].showAmount(offer.missing).setVisible(offer.missing > 0);
}

void GEItems::showSale(const ItemInfo& item) {
    const Widgets ui(*this);
    const Offer offer = m_sale.emplace(offerOf(item));
    ui["subuy"].enable(offer.canSell);
    // Counts the item itself, whereas the buy window's number is that of usedId.
    ui["sunum"].showValue(getItemCount(item.id));
    ui["suuse"].enable(offer.canUse);
}

void GEItems::followOffers() {
    const auto changedItem = [this](const std::optional<Offer>& shown) {
        const ItemInfoPtr item = shown ? findItem(shown->itemId) : nullptr;
        // If the player earns the 20 that were missing, the new offer has 0 missing and differs
        // from the one shown, so the buttons are set again. That stores the new offer, and the
        // next frame finds no difference.
        return item && offerOf(*item) != *shown ? item : nullptr;
    };
    if (const ItemInfoPtr item = changedItem(m_offer))
        showOffer(*item);
    if (const ItemInfoPtr item = changedItem(m_sale))
        showSale(*item);
}

void GEItems::showBuyWindow(const ItemInfoPtr& item, bool forceUse) {
    if (item) {
        select(item->id);
        // Must precede fillBuyWindow, which notes the item for this window; the other way round
        // the fresh note would be erased.
        forgetAround("buwnd");
        fillBuyWindow(*item, forceUse);
        Widgets(*this)["buwnd"].enter("open");
    }
}

void GEItems::showSellWindow(const ItemInfoPtr& item) {
    if (item) {
        select(item->id);
        // Done here because fillSellWindow, unlike fillBuyWindow, doesn't end the former offers
        // itself.
        endOfferIn("suwnd");
        forgetAround("suwnd");
        fillSellWindow(*item);
        Widgets(*this)["suwnd"].enter("open");
    }
}

void GEItems::showCraftWindow(const ItemInfoPtr& item, bool open) {
    // The former m_craftItemId survives a refusal, so this flag is what keeps CraftItem from
    // making that item in the same frame.
    m_isCraftRefused = !item;
    if (item) {
        m_craftItemId = item->id;
        select(item->id);
        endOfferIn("cuwnd");
        windows().fillCraft(*item);
        // A mere refresh leaves the window's state and the notes of shown items alone.
        if (open) {
            forgetAround("cuwnd");
            noteShown("cuwnd", *item);
            Widgets(*this)["cuwnd"].enter("open");
        }
    }
}

} // namespace tessarine::viewer
