#pragma once

#include "viewer/core/services/IGService.h"

#include <functional>
#include <map>
#include <optional>
#include <string>

namespace tessarine::viewer {

class GData;

/// What a market says about a product.
struct ProductInfo {
    /// As the market formats it.
    std::string priceText;
    std::string currency;
    float price = 0;
    bool flag = false;
};

/// Hears the answers of a billing service, on the game's thread. Products are named as the market names them.
class OBillingHandler {
public:
    virtual ~OBillingHandler() = default;
    virtual void OnPurchased(const std::string& marketId) = 0;
    /// Once for each product, and without one when the restore has ended.
    virtual void OnRestored(const std::optional<std::string>& marketId) = 0;
    virtual void OnError(const std::optional<std::string>& marketId, const std::string& message, int code) = 0;
    virtual void OnLoadedInfo(const std::string& /*marketId*/, const ProductInfo& /*info*/) {}
};

/// A market's side of the in-app store.
class BillingService {
public:
    virtual ~BillingService() = default;
    /// The handler outlives the service.
    virtual void start(OBillingHandler& handler, bool testMode) = 0;
    virtual void update(int elapsedMs) = 0;
    virtual void requestProductsInfo(const std::vector<std::string>& marketIds) = 0;
    [[nodiscard]] virtual bool isRestoreDue() = 0;
    virtual void restore() = 0;
    virtual void consume(const std::string& marketId) = 0;
    virtual void consumePurchases() = 0;
    virtual void showMarket() = 0;
};

/// The billing services that a platform offers, by the name of their market. The desktop has none.
struct BillingRegistry : IGService {
    /// Gets the store's parameters, where the products carry what else their market needs to know.
    using Creator = std::function<std::unique_ptr<BillingService>(const GData& store)>;

    std::map<std::string, Creator> creators;
};

} // namespace tessarine::viewer
