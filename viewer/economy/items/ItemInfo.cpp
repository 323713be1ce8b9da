/*
 * Reads an item's definition from its element once, into an object that is then shared as const.
 * Attributes give the plain values, with helpers for the effect, its listeners and the
 * achievement, and a child group gives the ingredients. Where 0 has a meaning of its own, a
 * missing attribute becomes -1 or kNoId instead.
 */
#include "viewer/economy/items/ItemInfo.h"

namespace tessarine::viewer::economy {
namespace {

StateTarget readListener(const GData& element, const std::string& key) {
    // The state stands beside the target under the same key with "_st", so "listener_beg" goes
    // with "listener_beg_st".
    return {element.getInt(key, kNoId), element.getStr(key + "_st")};
}

ItemEffect readEffect(const GData& element) {
    // The seconds are bounded before they are multiplied, because a huge number could overflow the
    // product, and the milliseconds are bounded again. "dFnd" counts only where "dOvP" is missing.
    return {.energy = element.getInt("en"),
            .freePlays = element.getInt("dLocations"),
            .durationMs = boundedTime(boundedTime(element.getInt64("tm")) * kMillisecondsPerSecond),
            .energySpeed = element.getInt("dTm"),
            .maxEnergy = element.getInt("dMaxEn"),
            .exp = element.getInt("dExp"),
            .res1 = element.getInt("dRes1"),
            .res2 = element.getInt("res"),
            .taskFinds = element.getInt("dOvP", element.getInt("dFnd")),
            .repFactor = element.getFloat("dRep", 1),
            .purchases = element.getInt("dPurchase"),
            .bonus1 = element.getInt("dBonus1"),
            .bonus2 = element.getInt("dBonus2"),
            .anomaly = element.getInt("override_anom", -1),
            .anomalyText = element.getInt("override_txt", kNoId),
            .onBegin = readListener(element, "listener_beg"),
            .onEnd = readListener(element, "listener"),
            .onInspect = readListener(element, "listener_ie")};
}

} // namespace

Achievement readAchievement(const GData& element) {
    return {element.getStr("achvm"), element.getInt("apcnt", kPercent)};
}

// A negative start count becomes 0, since Item::restore would read it as the sign of a hidden
// item. An amount of -1 means neither a box nor a size for a pack, while 0 makes a box that gives
// all its contents.
ItemInfo::ItemInfo(const GData& element, int icon)
    : id(element.getInt("nm", kNoId)), icon(icon), section(element.getInt("section", -1)),
      usable(element.getBool("use", true)), sellable(element.getBool("sell")),
      uniqueness(static_cast<Uniqueness>(element.getInt("uni"))), hidden(static_cast<Hidden>(element.getInt("hidden"))),
      startCount(std::max(element.getInt("begnum"), 0)),
      minLevel(element.getInt("minlvl")), price{saturated(element.getInt("res1")), saturated(element.getInt("res2"))},
      salePrice{element.getInt("sres1"), element.getInt("sres2")}, amount(element.getInt("num", -1)),
      contents(element.getIntArray("items")), packedId(element.getInt("use_id", kNoId)),
      mirrorKey(element.getStr("opt")), sceneObjectId(element.getInt("obj", kNoId)),
      monster(element.getInt("monster", -1)), giftLevel(element.getInt("gift", -1)),
      giftKind(static_cast<IItems::GiftKind>(element.getInt("gift_t"))), achievement(readAchievement(element)),
      effect(readEffect(element)) {
    // Entries without a valid id or a positive amount are dropped, so a list that is not empty
    // always needs at least one unit.
    for (const GDataPtr& each : element.findGroup("ingr")) {
        if (const Ingredient read{each->getInt("id", kNoId), each->getInt("inum")}; read.id >= 0 && read.amount > 0)
            ingredients.push_back(read);
    }
}

} // namespace tessarine::viewer::economy
