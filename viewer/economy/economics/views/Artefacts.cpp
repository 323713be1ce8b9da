/*
 * Shows the artefacts that a location asks for, sells them and tells whether the player may switch
 * to the linked location. Both ways of buying end in refill, which redraws the two artefact tables
 * at once and leaves the purchase window to a later moment through the session. What is held is
 * asked of the economy each time, so nothing is remembered here between calls.
 */
#include "viewer/economy/economics/views/Artefacts.h"

#include "viewer/economy/common/Elements.h"
#include "viewer/economy/items/GEItems.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kShownInWindow = 4;

} // namespace

// Gives nothing while there is no item system, so the loops that buy never reach a null items().
std::span<const Drop> Artefacts::artefactsOf(int index) const {
    const Location* location = m_economy.model.locations.at(index);
    return location && m_economy.items() ? std::span(location->artefacts) : std::span<const Drop>();
}

// A negative linkedKey asks for no key, and a location without artefacts passes the last test, so
// the link alone can be enough.
bool Artefacts::canSwitch(int index) const {
    const Location* location = m_economy.model.locations.at(index);
    const auto isHeld = [this](int id) { return m_economy.itemCount(id) > 0; };
    return location && m_economy.items() && location->linked >= 0 &&
           (location->linkedKey < 0 || isHeld(location->linkedKey)) &&
           std::ranges::all_of(location->artefacts, isHeld, &Drop::id);
}

// Returns whether all are held, which is also true for an empty list. Artefacts without item data
// are skipped and do not count against it. With two of three held, last_loc_artefacts becomes 2
// and the result is false.
bool Artefacts::fillArtefactTables(int index, std::string_view firstKey, std::string_view secondKey) const {
    GTable* const tables[] = {m_economy.ui[firstKey].emptiedTable(), m_economy.ui[secondKey].emptiedTable()};
    int held = 0;
    bool complete = true;
    for (const Drop& artefact : artefactsOf(index)) {
        const ItemInfoPtr item = m_economy.findItem(artefact.id);
        if (!item)
            continue;
        const bool isHeld = m_economy.itemCount(item->id) > 0;
        held += isHeld ? 1 : 0;
        complete = complete && isHeld;
        const int mark = isHeld ? m_economy.object.getParamInt("addloc_ico", kNoId) : kNoId;
        for (GTable* table : tables) {
            if (TableCell* cell = table ? table->addImageCell(item->icon, mark) : nullptr)
                cell->setMark(isHeld ? 0 : TableCell::kCrossed);
        }
    }
    m_economy.object.setParamInt("last_loc_artefacts", held);
    return complete;
}

// Without open it only refreshes the contents, and the window is not told to show itself.
void Artefacts::showArtefactWindow(int index, bool open) const {
    const Widgets& ui = m_economy.ui;
    if (!m_economy.items() || !ui["wndbuyart"])
        return;
    GTable* table = ui["tblbuyart"].emptiedTable();
    int total = 0;
    for (int number = 1; const Drop& artefact : artefactsOf(index)) {
        const bool isHeld = m_economy.itemCount(artefact.id) > 0;
        const ItemInfoPtr item = m_economy.findItem(artefact.id);
        const int price = item ? item->price.shown() : 0;
        total = plus(total, isHeld ? 0 : price);
        // The total is summed before this, so it covers artefacts that have no row: six missing
        // ones at 10 each fill four rows and make 60. number stops at 5, as only a filled row
        // raises it.
        if (!table || number > kShownInWindow)
            continue;
        table->addTextCell(m_economy.engine.getText(artefact.id));
        table->addImageCell(pictureOf(m_economy.engine, artefact.id));
        // The button is an object of the window that is put into the table as a cell, not a new
        // one made for the row.
        if (const Widget button = ui[numbered("but", number, "buyart")])
            table->addObjectCell(*button.enable(!isHeld && m_economy.isForSale(artefact.id)).setVisible(true).object());
        ui[numbered("cnt", number++, "buyart")].showValue(price);
    }
    // The buttons of a location with more artefacts have gone back to where the designer left them.
    for (int number = countOf(artefactsOf(index)) + 1; table && number <= kShownInWindow; ++number)
        ui[numbered("but", number, "buyart")].setVisible(false);
    ui["cntbuyart"].showValue(total);
    if (const Location* location = m_economy.model.locations.at(index)) {
        ui["locicobuyart"].showPicture(location->name);
        ui["loctxtbuyart"].showText(location->name);
        ui["wndbuyart"].set(kShownPlace, index);
        if (open)
            m_economy.showPlace(index, "wndbuyart");
    }
    if (open)
        ui["wndbuyart"].enter("show");
}

// position counts in the location's whole list. One outside it buys nothing, but the views are
// still refreshed.
void Artefacts::buy(int index, int position) const {
    const std::span<const Drop> artefacts = artefactsOf(index);
    if (const Drop* artefact = elementAt(artefacts, position))
        m_economy.items()->tryToBuyItemById(artefact->id);
    refill(index);
}

// Buys in list order and stops at the first purchase that fails, so later artefacts are not tried,
// even cheaper ones. Those held or not for sale are passed over without stopping.
void Artefacts::buyMissing(int index) const {
    for (const Drop& artefact : artefactsOf(index)) {
        if (m_economy.itemCount(artefact.id) <= 0 && m_economy.isForSale(artefact.id) &&
            !m_economy.items()->tryToBuyItemById(artefact.id))
            break;
    }
    refill(index);
}

void Artefacts::refill(int index) const {
    const Location* location = m_economy.model.locations.at(index);
    if (!location || !m_economy.items())
        return;
    // The filling has to come first in this condition, since the tables must be redrawn even where
    // no linked location exists.
    if (fillArtefactTables(index, "addloc_table", "addloc_table_2") && m_economy.model.locations.at(location->linked))
        m_economy.ui["addloc_root"].enter("enable");
    m_economy.UpdateGlobal();
    // The button that was clicked stands in the window's table.
    m_economy.session.delayedArtefacts = index;
}

} // namespace tessarine::viewer::economy
