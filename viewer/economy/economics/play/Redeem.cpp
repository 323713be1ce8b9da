/*
 * Hands out gifts from a stack kept in the player's options. The entries are numbered from 0 and a
 * counter tells how many wait, so the newest is the last. checkRedeem shows that one in a window,
 * and addRedeem pays it; taking one off only lowers the counter and leaves its values behind.
 */
#include "viewer/economy/economics/play/Redeem.h"

#include "viewer/economy/common/Elements.h"
#include "viewer/economy/economics/Economy.h"
#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {
namespace {

constexpr std::string_view kCountKey = "redeem_patch.num";

struct Patch {
    [[nodiscard]] bool isEmpty() const { return amount <= 0 || key.empty(); }
    [[nodiscard]] bool isCurrency() const { return key == "res1" || key == "res2"; }
    // A key that is neither currency nor a number gives kNoId, and addRedeem then pays nothing for
    // it.
    [[nodiscard]] int itemId() const { return parseNumber(key) ? toInt(key) : kNoId; }

    int index;
    std::string key;
    int amount;
};

// A count of 3 yields entry 2. A result also proves that the options exist, so callers use them
// untested.
std::optional<Patch> newestPatch(const GOptions* options) {
    const int count = options ? options->getPlayerInt(kCountKey) : 0;
    if (count <= 0)
        return std::nullopt;
    const std::string stem = numbered("redeem_patch.patch", count - 1);
    return Patch{count - 1, options->getPlayerStr(stem + ".key"), options->getPlayerInt(stem + ".value")};
}

} // namespace

void checkRedeem(Economy& economy) {
    const std::optional<Patch> patch = newestPatch(economy.engine.options());
    if (!patch)
        return;
    // The index equals the count that remains without this entry: dropping entry 2 of 3 writes 2.
    // Just one is dropped per call.
    if (patch->isEmpty())
        return economy.engine.options()->setPlayerInt(kCountKey, patch->index);
    economy.ui["cntredeem"].showAmount(patch->amount);
    economy.ui["icoredeem"].showImage(patch->isCurrency() ? economy.object.getParamInt(patch->key + "redeem", kNoId)
                                                          : pictureOf(economy.engine, patch->itemId()));
    economy.ui["wndredeem"].enter(patch->isCurrency() ? "open_" + patch->key : "open");
}

void addRedeem(Economy& economy) {
    const std::optional<Patch> patch = newestPatch(economy.engine.options());
    if (!patch)
        return;
    // Lowered before paying, so that the updates and saves below no longer see the gift as
    // waiting.
    economy.engine.options()->setPlayerInt(kCountKey, patch->index);
    if (patch->isEmpty())
        return;
    if (patch->isCurrency()) {
        patch->key == "res1" ? economy.addRes1(patch->amount, false) : economy.addRes2(patch->amount, false);
        economy.update();
        economy.save(("redeem " + patch->key).c_str());
    } else if (economy.items() && patch->itemId() >= 0) {
        economy.items()->addItem(patch->itemId(), patch->amount);
    }
}

} // namespace tessarine::viewer::economy
