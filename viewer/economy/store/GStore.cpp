/*
 * Sells products and records what was sold. A purchase is put among the pending ones and answered
 * at once through OnPurchased, which credits the wallet, records and saves the purchase and sends
 * a report. The billing service, if there is one, hands in prices, restored products and errors
 * through the same handler interface. Delivered consumables wait in a list until the options are
 * saved, and only then is the market told.
 */
#include "viewer/economy/store/GStore.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/UnsavedOptions.h"
#include "viewer/core/services/IErrorManager.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/economy/common/Elements.h"
#include "viewer/economy/common/Numbers.h"
#include "viewer/economy/common/Reports.h"
#include "viewer/economy/common/Widget.h"
#include "viewer/economy/store/GWallet.h"
#include "viewer/media/GameConfig.h"

namespace tessarine::viewer {

using namespace economy;

namespace {

// How long Active may last without an answer. The timeout changes only the state: pending
// purchases and the restore count stay, so a late answer is still handled.
constexpr int kTimeoutMs = 120'000;
constexpr int kCooldownMs = 1000;

// For "gold" and "price" this gives "store.gold.price". Prices are written and read through it, so
// both sides agree on the key.
std::string productKey(const std::string& productId, const char* value) {
    return "store." + productId + '.' + value;
}

} // namespace

GStore::GStore(Engine& engine, GDataPtr params)
    : IStore(engine, std::move(params)), m_market(Market::of(engine.config)) {
    logMessage("\nGStore::GStore");
}

StateNames GStore::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Inactive, "inactive"},
        {State::Active, "active"},
        {State::Cooldown, "cooldown"},
        {State::ShowMarket, "showmarket", "Shows the game's page in the app store"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GStore::onLoaded() {
    engine().singletons.store = this;
}

void GStore::readParams() {
    // Not in the constructor: a service may answer at once, and its answers need the rest of the layout.
    if (initCount() == 1)
        connectBilling();
}

void GStore::connectBilling() {
    const auto& creators = engine().services.registerService<BillingRegistry>().creators;
    if (const auto found = creators.find(m_market.name); found != creators.end())
        m_billing = found->second(params());
    else
        logMessage("\nGFactory::Create ERROR creator for class %s not found!", m_market.name.c_str());
    // A market without a creator has no service. The store still sells then, and whoever uses the
    // service tests for null first.
    if (!m_billing)
        return;
    m_billing->start(*this, engine().config.getIcfInt("GAME", "inappTest") == 1);
    RequestProductsInfo();
    // This restore does not itself enter Active, so it starts no timeout; its end still leads to
    // Cooldown.
    if (m_billing->isRestoreDue()) {
        logMessage("\nGStore::restore in background");
        beginRestore();
    }
}

void GStore::enterState(int code) {
    // ShowMarket is not recorded, so a purchase or restore under way keeps its state.
    if (static_cast<State>(code) != State::ShowMarket)
        return recordState(code);
    logMessage("\nGStore::showMarket()");
    ensureInit();
    if (m_billing)
        m_billing->showMarket();
}

void GStore::advance(int elapsedMs) {
    ensureInit();
    if (m_billing)
        m_billing->update(elapsedMs);
    // Tried at each step, because the options may have been unsaved when the product was
    // delivered.
    consumeDelivered();
    if (!is(State::Active) && !is(State::Cooldown))
        return;
    // Counts from the start of the purchase or restore, not of Cooldown: after an answer that took
    // 5000 ms, Cooldown ends at the next step.
    m_elapsed = plus(m_elapsed, elapsedMs);
    if (m_elapsed > (is(State::Active) ? kTimeoutMs : kCooldownMs)) {
        m_elapsed = 0;
        state(State::Inactive);
    }
}

std::vector<GStore::Product> GStore::products() const {
    return readGroup(params(), "inapp", [this](const GData& item) {
        return Product{item.getStr("id"),
                       item.getStr(m_market.idKey),
                       item.getInt("numid"),
                       item.getBool("consumable"),
                       {item.getInt("resObj", kNoId), item.getStr("resSt")}};
    });
}

std::optional<GStore::Product> GStore::productAtMarket(const std::string& marketId) const {
    const std::vector<Product> all = products();
    const auto found = std::ranges::find(all, marketId, &Product::marketId);
    return found != all.end() ? std::optional(*found) : std::nullopt;
}

void GStore::buy(const std::string& productId, const StateTarget& bought, const StateTarget& failed) {
    ensureInit();
    logMessage("\nGStore::buy");
    state(State::Active);
    m_elapsed = 0;
    // Ends the count of a running restore, so that an error from here on does not set "resErr".
    m_restoredCount = kNoRestore;
    const std::vector<Product> all = products();
    // Searched from the back: of two elements with the same id, the last is sold.
    const auto last = std::ranges::find(all.rbegin(), all.rend(), productId, &Product::id);
    if (last == all.rend()) {
        Widget(*this, failed.objectId).tell(failed.state);
        return coolDownWhenAnswered();
    }
    // Must be in the list before OnPurchased, which looks it up by market id and credits nothing
    // for one it does not find.
    m_pending.push_back({*last, bought, failed});
    OnPurchased(last->marketId);
}

// Taking the purchase out of the list means that a second answer for it finds nothing and credits
// nothing. Of several with the same market id, the oldest goes first.
std::optional<GStore::PendingPurchase> GStore::takePending(const std::string& marketId) {
    const auto found =
        std::ranges::find_if(m_pending, [&](const PendingPurchase& each) { return each.product.marketId == marketId; });
    if (found == m_pending.end())
        return std::nullopt;
    PendingPurchase purchase = std::move(*found);
    m_pending.erase(found);
    return purchase;
}

void GStore::coolDownWhenAnswered() {
    if (m_pending.empty())
        state(State::Cooldown);
}

void GStore::OnPurchased(const std::string& marketId) {
    logMessage("\nGStore::OnPurchased");
    OnLoad(marketId);
    coolDownWhenAnswered();
}

void GStore::OnLoad(const std::string& marketId) {
    logMessage("\nGStore::OnLoad");
    const std::optional<PendingPurchase> purchase = takePending(marketId);
    if (!purchase)
        return;
    if (ICloud* cloud = engine().singletons.cloud)
        cloud->addPurchaseEvent({{"product_id", purchase->product.id}});
    if (GOptions* options = engine().options())
        options->setInt64("store_last_purchase_date", engine().clock.now());
    // The wallet is filled before deliver(), so that the save in there comes after the credit. The
    // count that deliver() gives goes into the report.
    fillWallet(purchase->product);
    reportPurchase(purchase->product, deliver(purchase->product, purchase->bought));
}

void GStore::fillWallet(const Product& product) {
    if (auto* wallet = getParamObject<GWallet>("wallet"))
        wallet->processInApp(product.id, !product.consumable);
}

int GStore::deliver(const Product& product, const StateTarget& target) {
    GOptions* options = engine().options();
    // Without options the count is 0, so reportPurchase does not take this for a first purchase.
    const int count = options ? options->setBuy(product.id, product.numid) : 0;
    Widget(*this, target.objectId).tell(target.state);
    if (options)
        (void)options->save(this, CloudSave::No, "delivered");
    // What is bought for good is not consumed, since the market has to give it again at later
    // restores.
    if (product.consumable)
        m_delivered.push_back(product.marketId);
    consumeDelivered();
    return count;
}

void GStore::consumeDelivered() {
    if (m_delivered.empty() || !m_billing || UnsavedOptions::of(engine()))
        return;
    // The list is emptied before the calls, so a service that answers at once and leads back here
    // does not meet the same ids again.
    for (const std::string& marketId : std::exchange(m_delivered, {}))
        m_billing->consume(marketId);
}

void GStore::reportPurchase(const Product& product, int count) {
    const GOptions* options = engine().options();
    const auto stored = [&](const char* value) {
        return options ? options->getStr(productKey(product.id, value)) : "";
    };
    report(engine(), "viewer_purchase_ok",
           {{"id", "purchase_" + product.id},
            {"price", stored("price")},
            {"currency", stored("currency")},
            {"t_log_ses", sessionLength(engine())},
            {"paycount", count}});
    if (IFacebook* facebook = engine().singletons.facebook; facebook && count == 1)
        facebook->logEventCustom("viewer_purchase_1st", {});
}

void GStore::OnError(const std::optional<std::string>& marketId, const std::string& message, int code) {
    logMessage("\nGStore::OnError: %s(%d)", message.c_str(), code);
    if (GOptions* options = engine().options())
        options->setInt("store.lastError", code);
    reportError(*this, code);
    // An error that names no product leaves the pending purchases waiting.
    if (const std::optional<PendingPurchase> purchase = marketId ? takePending(*marketId) : std::nullopt)
        Widget(*this, purchase->failed.objectId).tell(purchase->failed.state);
    // A count from 0 up means that a restore is under way, -1 that there is none. Only in the
    // first case is "resErr" set, and the restore is then over.
    if (std::exchange(m_restoredCount, kNoRestore) != kNoRestore)
        setStateObjects("resErr");
    coolDownWhenAnswered();
}

void GStore::restore() {
    ensureInit();
    if (!m_billing || (m_market.kind != MarketKind::Ios && m_market.kind != MarketKind::Samsung))
        return;
    logMessage("\nGStore::restore iOS");
    state(State::Active);
    beginRestore();
}

void GStore::beginRestore() {
    m_elapsed = 0;
    // Set before the call, since the service may answer at once and its answers add to this count.
    m_restoredCount = 0;
    m_billing->restore();
}

void GStore::OnRestored(const std::optional<std::string>& marketId) {
    logMessage("\nGStore::OnRestored \n");
    if (!marketId) {
        logMessage("\nGStore::OnRestored - completed \n");
        state(State::Cooldown);
        // Two restored products give "resSucc", none gives "resNo". The count goes back to -1, so
        // a later error is not taken for one of this restore.
        setStateObjects(std::exchange(m_restoredCount, kNoRestore) > 0 ? "resSucc" : "resNo");
        return;
    }
    logMessage("\nGStore::OnRestored - real id = %s \n", marketId->c_str());
    if (const std::optional<Product> product = productAtMarket(*marketId)) {
        m_restoredCount = plus(m_restoredCount, 1);
        logMessage("\nGStore::OnRestored - inner id = %s \n", product->id.c_str());
        // The market gives what is bought for good as often as it is asked. Anything else has not been delivered yet.
        auto* wallet = getParamObject<GWallet>("wallet");
        if (product->consumable || !wallet || !wallet->hasCredited(product->id))
            fillWallet(*product);
        // Runs even when the credit was skipped, so the product's restored state is sent and the
        // purchase is recorded in either case.
        deliver(*product, product->restored);
    }
}

void GStore::OnLoadedInfo(const std::string& marketId, const ProductInfo& info) {
    GOptions* options = engine().options();
    if (!options)
        return;
    logMessage("\nGStore::OnLoadedInfo(aId = %s, priceStr = %s, price = %.2f, currency = %s)\n", marketId.c_str(),
               info.priceText.c_str(), info.price, info.currency.c_str());
    const std::string productId = productAtMarket(marketId).value_or(Product{}).id;
    const std::string priceKey = productKey(productId, "priceStr");
    logMessage("\nGStore::OnLoadedInfo(...) key = %s, options = %x\n", priceKey.c_str(),
               static_cast<unsigned>(options->id()));
    options->setStr(priceKey, info.priceText);
    options->setInt("store.first_set_price", 1);
    // For Samsung only the text is kept; the price and currency that reportPurchase looks up are
    // not written here.
    if (m_market.kind == MarketKind::Samsung)
        return;
    options->setStr(productKey(productId, "price"), formatFixed(info.price, 2));
    options->setStr(productKey(productId, "currency"), info.currency);
    if (m_market.kind == MarketKind::Ios)
        options->setInt(productKey(productId, "d"), info.flag ? 1 : 0);
}

void GStore::RequestProductsInfo() {
    logMessage("\nGStore::RequestProductsInfo()");
    std::vector<std::string> marketIds;
    for (const Product& product : products())
        marketIds.push_back(product.marketId);
    if (m_billing)
        m_billing->requestProductsInfo(marketIds);
}

void GStore::consumePurchases() {
    logMessage("\nGStore::consumePurchases()");
    if (m_billing)
        m_billing->consumePurchases();
}

} // namespace tessarine::viewer
