#pragma once

#include "viewer/core/services/IItems.h"
#include "viewer/economy/common/Numbers.h"
#include "viewer/economy/common/Reports.h"

namespace tessarine::viewer::economy {

/// What using an item does to the economy. The percentages hold for `durationMs`.
struct ItemEffect {
    static constexpr int kFillUp = -1;
    static constexpr int kUnlimited = -1;

    int energy = 0;
    int freePlays = 0;
    std::int64_t durationMs = 0;
    int energySpeed = 0;
    int maxEnergy = 0;
    int exp = 0;
    int res1 = 0;
    int res2 = 0;
    int taskFinds = 0;
    float repFactor = 1;
    /// Units more for each purchase.
    int purchases = 0;
    /// Only summed, for the game's scripts.
    int bonus1 = 0;
    int bonus2 = 0;
    /// From 0, the anomaly that stands in for every location's own.
    int anomaly = -1;
    int anomalyText = kNoId;
    StateTarget onBegin;
    StateTarget onEnd;
    StateTarget onInspect;
};

/// An "item" element of the economy.
struct ItemInfo {
    enum class Uniqueness { Ordinary = 0, OneAtATime = 1, OnlyOnce = 2 };
    enum class Hidden { No = 0, Everywhere = 1, InStore = 2 };
    struct Ingredient {
        int id = kNoId;
        int amount = 0;
    };

    ItemInfo(const GData& element, int icon);

    /// A pack is never owned: it stands for `amount` units of `packedId`.
    [[nodiscard]] bool isPack() const { return packedId >= 0; }
    /// Using a box gives `amount` random items of its contents, or with 0 one of each.
    [[nodiscard]] bool isBox() const { return !isPack() && amount >= 0; }
    /// What the store hides and has no price is to be found.
    [[nodiscard]] bool isForSale() const { return hidden == Hidden::No || price != Price(); }
    [[nodiscard]] int usedId() const { return isPack() ? packedId : id; }
    [[nodiscard]] int unitsPerPurchase() const { return isPack() ? std::max(amount, 1) : 1; }

    int id;
    int icon;
    int section;
    bool usable;
    bool sellable;
    Uniqueness uniqueness;
    Hidden hidden;
    int startCount;
    int minLevel;
    Price price;
    Price salePrice;
    int amount;
    std::vector<int> contents;
    int packedId;
    /// A player value that mirrors the saved one.
    std::string mirrorKey;
    int sceneObjectId;
    int monster;
    int giftLevel;
    IItems::GiftKind giftKind;
    Achievement achievement;
    ItemEffect effect;
    std::vector<Ingredient> ingredients;
};

/// Shared, so that it outlives a new initialisation of the items window, which any script may ask for.
using ItemInfoPtr = std::shared_ptr<const ItemInfo>;

[[nodiscard]] Achievement readAchievement(const GData& element);

} // namespace tessarine::viewer::economy
