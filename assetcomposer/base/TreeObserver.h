#pragma once

namespace tessarine::assets {

class TTreeItem;

/// Hears of every change to the resource tree, in the pairs that a Qt item model needs.
class TreeObserver {
public:
    virtual ~TreeObserver() = default;

    virtual void aboutToInsert(TTreeItem& parent, int row) = 0;
    virtual void inserted() = 0;
    /// The child and everything below it are whole during this call, and destroyed after `removed`.
    virtual void aboutToRemove(TTreeItem& parent, int row) = 0;
    virtual void removed() = 0;
    /// Items are about to be sorted or to go to another folder. They all stay alive.
    virtual void aboutToRearrange() = 0;
    virtual void rearranged() = 0;
    /// The item's name, icon or mark may have changed.
    virtual void changed(TTreeItem& item) = 0;
};

} // namespace tessarine::assets
