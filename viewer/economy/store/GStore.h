#pragma once

#include "viewer/core/scene/Keeper.h"
#include "viewer/core/services/ObjectInterfaces.h"
#include "viewer/economy/store/BillingService.h"
#include "viewer/economy/store/Market.h"

namespace tessarine::viewer {

/// Sells products for real money: credits the wallet, records the purchase and reports it. A purchase completes at
/// once; prices and restores need a billing service.
class GStore : public IStore, public Keeper, public OBillingHandler {
public:
    static constexpr ClassInfo kClass{"GStore", "store", TypeCode{26}};
    /// `ShowMarket` is a command and never the current state.
    enum class State { Inactive, Active = kStateBuying, Cooldown = kStateRestoring, ShowMarket };

    GStore(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onLoaded() override;
    void advance(int elapsedMs) override;

    void buy(const std::string& productId, const StateTarget& bought, const StateTarget& failed) override;
    void restore() override;
    void consumePurchases() override;
    void RequestProductsInfo();

    void OnPurchased(const std::string& marketId) override;
    void OnRestored(const std::optional<std::string>& marketId) override;
    void OnError(const std::optional<std::string>& marketId, const std::string& message, int code) override;
    void OnLoadedInfo(const std::string& marketId, const ProductInfo& info) override;

protected:
    void readParams() override;
    void enterState(int code) override;

private:
    /// An "inapp" element.
    struct Product {
        std::string id;
        std::string marketId;
        int numid = 0;
        bool consumable = false;
        StateTarget restored;
    };
    struct PendingPurchase {
        Product product;
        StateTarget bought;
        StateTarget failed;
    };
    static constexpr int kNoRestore = -1;

    void connectBilling();
    [[nodiscard]] std::vector<Product> products() const;
    [[nodiscard]] std::optional<Product> productAtMarket(const std::string& marketId) const;
    [[nodiscard]] std::optional<PendingPurchase> takePending(const std::string& marketId);
    void OnLoad(const std::string& marketId);
    void fillWallet(const Product& product);
    /// Records it, together with what it has put into the wallet, and gives the number of purchases so far.
    int deliver(const Product& product, const StateTarget& target);
    /// Tells the market of what was delivered. Until that is on the disk, only the market remembers it.
    void consumeDelivered();
    void reportPurchase(const Product& product, int count);
    void beginRestore();
    void coolDownWhenAnswered();

    economy::Market m_market;
    std::vector<PendingPurchase> m_pending;
    /// The market ids of what was delivered and is still to be consumed.
    std::vector<std::string> m_delivered;
    /// Milliseconds since the purchase or restore began.
    int m_elapsed = 0;
    int m_restoredCount = kNoRestore;
    std::unique_ptr<BillingService> m_billing;
};

} // namespace tessarine::viewer
