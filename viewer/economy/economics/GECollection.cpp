/*
 * Shows one collection of the economy in each row of a list and carries out what the player
 * touches there. The row keeps no data of its own: it reaches the economy through its "economics"
 * parameter and turns a row number into a collection each time. `fill` sets the widgets for a row,
 * `draw` lends the sell button other looks while chargers are missing, and `enterState` acts on
 * the touched row. Selling and the windows are left to `CollectionTrade` and `CollectionWindows`.
 */
#include "viewer/economy/economics/GECollection.h"

#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/economy/common/Elements.h"
#include "viewer/economy/economics/EconomyAssets.h"
#include "viewer/economy/economics/GEconomics.h"
#include "viewer/economy/economics/play/CollectionTrade.h"
#include "viewer/economy/economics/views/CollectionWindows.h"
#include "viewer/widgets/basic/GButton.h"

namespace tessarine::viewer {

using namespace economy;

StateNames GECollection::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Collection, "collection", "Sells the touched collection"},
        {State::Chargers, "chargers", "Shows what charges the touched collection"},
        {State::Gift, "gift", "Offers the touched item as a gift"},
        {State::Wish, "wish", "Puts the touched item on the wish list"},
    };
    // `enterState` casts its code straight to `State`, so the table has to keep the order of the
    // enum.
    static_assert(inOrder(kStates));
    return kStates;
}

// Every call goes through `GEconomics::core`, which initialises the economy if need be and brings
// it up to date.
Economy* GECollection::core() const {
    auto* economics = getParamObject<GEconomics>("economics");
    return economics ? &economics->core() : nullptr;
}

// A row number is not an index into the collections. `indexOfRow` translates it, and the trade and
// the windows must be given the translated index too.
const Collection* GECollection::collectionAt(int row) const {
    return core() ? core()->model.collections.at(core()->model.collections.indexOfRow(row)) : nullptr;
}

void GECollection::start() {
    GObject::start();
    // Not in `init`, after which the button is initialised too.
    Widgets(*this)["btnSell2"].setVisible(false);
}

void GECollection::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    // An economy under the same root adds these images in its own `getResources`, so they are
    // added here only when it lives elsewhere.
    if (core() && &core()->object.getRoot() != &getRoot())
        addEconomyImages(*core(), lists);
}

// The sell button works only on a complete collection. A row without a collection has it disabled
// too.
std::string_view GECollection::disabledButton(int row) {
    return collectionAt(row) && collectionAt(row)->isComplete() ? "" : "btnSell1";
}

void GECollection::fill(int row) {
    const Widgets ui(*this);
    // This button is never shown itself. It only supplies the looks that `draw` borrows.
    ui["btnSell2"].setVisible(false);
    const Collection* collection = collectionAt(row);
    if (!collection)
        return;
    const Busy::Scope scope(core()->busy);
    CollectionWindows(*core()).fillFoundItemTable(*collection, ui["table"], kNoId, true);
    ui["name"].showText(collection->name);
    ui["preview"].showPicture(collection->name, Picture::Large);
    showReward(*collection);
    showChargers(*collection);
    showGiftButtons(*collection);
    // The light needs both a complete set and the chargers, so it is off for a complete set that
    // cannot be sold yet.
    ui["light"].enter(collection->isComplete() && CollectionTrade(*core()).hasChargers(*collection) ? "on" : "off");
}

void GECollection::showReward(const Collection& collection) {
    const Widgets ui(*this);
    const Economy& economy = *core();
    const int id = collection.rewardItem;
    // The reward may be an ordinary item or a piece of another collection. What `findItem` does
    // not know is counted among the collected pieces.
    const int held = economy.findItem(id) ? economy.itemCount(id) : economy.model.collections.getCollectedCount(id);
    const bool wasSold = collection.completions > 0;
    // Dimmed until the collection has been sold once. After that it is also dimmed while none of
    // the reward is held, unless "checkrew" is false: with 2 completions and 0 held it is dimmed
    // by default and bright without the check.
    ui["reward"].showPicture(id).setDimmed(!wasSold || (getParamBool("checkrew", true) && held <= 0));
    ui["txtrew"].showText(id);
    ui["cntres1"].showValue(collection.reward.res1);
    ui["cntres2"].showValue(collection.reward.res2);
    ui["cntexp"].showValue(collection.rewardExp);
    ui["cntrew"].showValue(collection.completions).setVisible(wasSold);
    ui["objsold"].setVisible(wasSold);
}

void GECollection::showChargers(const Collection& collection) {
    const Widgets ui(*this);
    for (int number = 1; number <= static_cast<int>(Collection::kMostChargers); ++number) {
        // Positions past the end of the list give an empty entry, so the loop visits every charger
        // widget and clears those without a charger.
        const Collection::Entry charger = valueAt(collection.chargers, number - 1, {});
        const ItemInfoPtr item = charger.count > 0 ? core()->findItem(charger.id) : nullptr;
        const int held = core()->itemCount(charger.id);
        ui[numbered("charger", number)].showImage(item ? item->icon : kNoId).setDimmed(held < charger.count);
        // Hidden without a charger, or they would keep the numbers of the row that was drawn before.
        ui[numbered("cntcharger", number)].showValue(charger.count).setVisible(item != nullptr);
        ui[numbered("cntcharger", number, "h")].showValue(held).setVisible(item != nullptr);
    }
}

void GECollection::showGiftButtons(const Collection& collection) {
    // The buttons match the items by position: the first "giftbut" entry belongs to the first
    // item, and so on. The position advances for hidden buttons too, which keeps the rest in step.
    for (int position = 0; const GDataPtr& button : params().findGroup("giftbut")) {
        const bool isHeld = valueAt(collection.items, position++, {}).count > 0;
        Widget(*this, button->getInt("obj", kNoId)).setVisible(isHeld && core()->level() >= collection.giftLevel);
    }
}

void GECollection::draw(IGRender& render) {
    auto* button = getParamObject<GButton>("btnSell1");
    const auto* second = getParamObject<GButton>("btnSell2");
    const Collection* collection = visible ? collectionAt(drawnRow()) : nullptr;
    if (!button || !second || !collection || !collection->isComplete() ||
        CollectionTrade(*core()).hasChargers(*collection))
        return RowTemplate::draw(render);
    // The rows share one button, so its looks are lent for this row's drawing and put back at
    // once. Otherwise the rows drawn next would show them too.
    const GButton::Looks own = button->looks();
    button->setLooks(second->looks());
    RowTemplate::draw(render);
    button->setLooks(own);
}

void GECollection::enterState(int code) {
    // Recorded before acting, because `offerItem` asks the recorded state whether this is a gift
    // or a wish.
    recordState(code);
    const Collection* collection = collectionAt(touchedRow());
    if (!collection)
        return;
    const int index = core()->model.collections.indexOfRow(touchedRow());
    const auto entered = static_cast<State>(code);
    if (entered == State::Collection)
        CollectionTrade(*core()).sellCollection(index);
    else if (entered == State::Chargers)
        CollectionWindows(*core()).showChargerWindow(index, true);
    else if (entered == State::Gift || entered == State::Wish)
        offerItem(*collection);
    // Back to idle once the work is done. A wish alone stays recorded as the current state.
    if (entered != State::Wish)
        recordState(State::Idle);
}

void GECollection::offerItem(const Collection& collection) {
    auto* social = getParamObject<ISocialLayer>("esocial");
    if (!social)
        return;
    const bool isGift = is(State::Gift);
    // "param" is the position of the touched item within the collection, not its id. A position
    // outside the list gives id 0.
    const int itemId = valueAt(collection.items, getParamInt("param"), {0, 0}).id;
    social->ensureInit().setParamInt("param", itemId);
    social->state(isGift ? ISocialLayer::ItemState::Gift : ISocialLayer::ItemState::Wish);
    if (isGift)
        social->scrollToGift(itemId, true);
}

} // namespace tessarine::viewer
