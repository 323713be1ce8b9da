/*
 * Picks the market from the game's configuration, together with the attribute under which products
 * carry their id there.
 */
#include "viewer/economy/store/Market.h"

#include "viewer/media/GameConfig.h"

#include <algorithm>

namespace tessarine::viewer::economy {

Market Market::of(const GameConfig& config) {
    using enum MarketKind;
    constexpr int kOldAndroidApi = 2;
    static const Market kKnown[] = {{"ios", Ios, "id_ios"},
                                    {"android", Android, "gpid"},
                                    {"amazon", Amazon, "id_amazon"},
                                    {"fortumo", Fortumo, "id_for"},
                                    {"samsung", Samsung, "sam_item_id"},
                                    {"wildtangent", WildTangent, "wt_prod_name"},
                                    {"wp8", WindowsPhone, "id_winphone8"},
                                    {"blackberry", BlackBerry, "id_bb"},
                                    {"w81", Windows, "id_w81"},
                                    {"netmarble", Netmarble, "id_nm_i"},
                                    {"webok", WebOk, "id_webok"},
                                    {"webvk", WebVk, "id_webvk"},
                                    {"webya", WebYa, "id_webya"},
                                    {"webfb", WebFacebook, "id_webfb"},
                                    {"openiab", OpenIab, "id"}};
    const std::string name = config.getIcfValue("GAME", "Market");
    const Market* found = std::ranges::find(kKnown, name, &Market::name);
    // A name that is not in the table takes the first row. A configured "foo" thus gives the kind
    // Ios and the key "id_ios", but keeps the name "foo", which is what the store looks up among
    // the billing creators. An empty name leaves "ios".
    Market market = found != std::end(kKnown) ? *found : kKnown[0];
    if (!name.empty())
        market.name = name;
    // Only the kind changes here; the name stays "android" and the key "gpid", so both kinds share
    // one creator and one set of product ids.
    if (market.kind == Android && config.getIcfInt("GAME", "android_billing_api") == kOldAndroidApi)
        market.kind = AndroidApi2;
    return market;
}

} // namespace tessarine::viewer::economy
