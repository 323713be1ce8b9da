#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// The items that the player owns, and the window that sells them. An item's id is the text row of its name.
/// Every operation initialises the object when its screen has not been visited yet.
class IItems : public GObject {
public:
    static constexpr TypeCode kType{56};
    /// What `useRequester` is told; the value is the item's id.
    static constexpr Message kItemUsed{1};
    /// The window's group of states for a price that the player cannot pay.
    static constexpr std::string_view kCannotPayGroup = "failst";

    enum class GiftKind {
        Ordinary = 0,
        /// Can be sent whatever its count, and sending takes none.
        Free = 1,
        /// Sending costs the item's price.
        Paid = 2,
    };
    /// What sending an item to a friend needs to know of it.
    struct Stock {
        int id = kNoId;
        int count = 0;
        int res1 = 0;
        int res2 = 0;
        /// The player level from which it can be sent; never when negative.
        int giftLevel = -1;
        GiftKind giftKind = GiftKind::Ordinary;
    };

    using GObject::GObject;
    /// 0 for an id that is no item.
    [[nodiscard]] virtual int getItemCount(int id) = 0;
    [[nodiscard]] bool hasItem(int id) { return getItemCount(id) > 0; }
    /// Every item, in the designer's order.
    [[nodiscard]] virtual std::vector<Stock> stock() = 0;
    /// The amount may be negative. False for an id that is no item.
    virtual bool addItem(int id, int amount) = 0;
    /// Takes one unit; false without one, and for a gift of the free kind.
    virtual bool takeItem(int id, bool asGift = false) = 0;
    /// Uses one unit: starts its effect or opens it.
    virtual bool useItemById(int id) = 0;
    /// Opens the item's buy window; `forceUse` shows its use button whatever the item says.
    virtual void selectItemById(bool forceUse, int id) = 0;

    /// Hears `kItemUsed` once the item that it asks for is used. Whoever puts itself here also takes itself out.
    Handle<GObject> useRequester;
    int requestedItem = kNoId;
};

} // namespace tessarine::viewer
