/*
 * Credits a sold product by passing its amounts to the economy and saving at once; with no economy
 * nothing is credited and the answer is false.
 */
#include "viewer/economy/store/GWallet.h"

#include "viewer/base/Log.h"
#include "viewer/core/services/IEconomy.h"

namespace tessarine::viewer {

void GWallet::readParams() {
    if (hasParams() && !getParamObject<IEconomy>("economics"))
        alertError("GWallet::init - no economics, wallet becomes useless");
}

bool GWallet::processInApp(const std::string& productId, bool lasts) {
    ensureInit();
    auto* economy = getParamObject<IEconomy>("economics");
    for (const GDataPtr& product : params().findGroup("inapp")) {
        if (economy && product->getStr("id") == productId) {
            // Only the first element with this id counts. The id goes along just for a product
            // that lasts, and hasCredited later asks the economy by that same id.
            economy->addBought(product->getInt("res1"), product->getInt("res2"), lasts ? productId : "");
            economy->save("GWallet::processInApp");
            return true;
        }
    }
    return false;
}

bool GWallet::hasCredited(const std::string& productId) {
    auto* economy = getParamObject<IEconomy>("economics");
    return economy && economy->hasBought(productId);
}

} // namespace tessarine::viewer
