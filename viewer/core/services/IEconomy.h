#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

class IItems;

/// The player's level, currencies and collections, as games and the online side see them.
/// Every operation initialises the object when its screen has not been visited yet.
class IEconomy : public GObject {
public:
    static constexpr TypeCode kType{50};
    /// The state that shows the values anew and saves them.
    static constexpr int kStateUpdate = 1;

    /// The items of one collection and how many of each the player holds.
    struct Holdings {
        struct Entry {
            int id = kNoId;
            int count = 0;
        };
        /// The player level from which they can be sent as gifts.
        int giftLevel = 0;
        std::vector<Entry> items;
    };

    using GObject::GObject;
    [[nodiscard]] virtual int level() = 0;
    [[nodiscard]] virtual int res1() = 0;
    [[nodiscard]] virtual int res2() = 0;
    /// The level of a player whose total experience this is; at least 1.
    [[nodiscard]] virtual int levelForExp(int total) = 0;
    /// A negative amount is spent. With `bonus` a positive one grows by the running effects. Neither shows nor saves.
    virtual void addRes1(int amount, bool bonus) = 0;
    virtual void addRes2(int amount, bool bonus) = 0;
    /// What the player has paid for. It stays, also when the game of another device takes the place of this one. A
    /// purchase that lasts has a name, under which all his devices know it.
    virtual void addBought(int res1, int res2, const std::string& lasting) = 0;
    [[nodiscard]] virtual bool hasBought(const std::string& lasting) = 0;

    [[nodiscard]] virtual std::vector<Holdings> holdings() = 0;
    /// Both tell whether a collection changed.
    virtual bool addCollectionItem(int id) = 0;
    virtual bool removeCollectionItem(int id) = 0;

    /// Null when the economy names no items window.
    [[nodiscard]] virtual IItems* items() = 0;
    /// Writes the player's values into the options; the reason goes to the log.
    virtual void save(const char* reason) = 0;
};

} // namespace tessarine::viewer
