/*
 * Finds the row's item in the window's filtered list, fills the texts common to the lists and
 * leaves the rest to the subclass; a row without an item is left untouched.
 */
#include "viewer/economy/items/rows/ItemRow.h"

namespace tessarine::viewer {

using namespace economy;

void ItemRow::fill(int row) {
    const ItemInfoPtr item = window() ? window()->getFilteredItem(row) : nullptr;
    if (!item)
        return;
    ui()["name"].showText(item->id);
    ui()["desc"].showText(item->id, Sense::Description);
    fillDetails(*window(), *item);
}

void ItemRow::enterState(int code) {
    recordState(code);
    if (window() && touchedRow() >= 0)
        act(*window(), touchedRow());
    recordState(0);
}

} // namespace tessarine::viewer
