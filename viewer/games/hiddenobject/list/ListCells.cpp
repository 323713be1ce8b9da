/*
 * Ties each hidden object to a table cell through a shared entry that counts how many of its
 * objects are still unfound. An object gets its entry when it is given, lowers the count when it
 * is found, and lets go of the entry when its flight ends. Only the find that brings the count to
 * 0 crosses the cell out, and the removal comes later, on release. Where texts are shared, a map
 * leads equal objects to one entry. Colour fades run beside this and need a regular advance.
 */
#include "viewer/games/hiddenobject/list/ListCells.h"

#include "viewer/base/Log.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

#include <algorithm>

namespace tessarine::viewer::hidden {
namespace {

// The share must lie from 0 to 1 to keep each channel within a byte. The cast drops the fraction:
// from 200 to 100 with a share of 0.25 gives 175, and from 0 to 255 with 0.5 gives 127.
IGColor blend(IGColor from, IGColor to, float share) {
    const auto channel = [&](std::uint8_t IGColor::*part) {
        return static_cast<std::uint8_t>(
            std::lerp(static_cast<float>(from.*part), static_cast<float>(to.*part), share));
    };
    return {channel(&IGColor::r), channel(&IGColor::g), channel(&IGColor::b)};
}

} // namespace

void ListCells::reset(GTable* table) {
    m_table = table;
    m_shared.clear();
    m_fades.clear();
}

// An absent parameter gives no value, which keeps it apart from a colour that is set to black.
std::optional<IGColor> ListCells::colour(std::string_view key) const {
    return m_list.params().has(key) ? std::optional(IGColor::fromRgb(m_list.getParamHex(key))) : std::nullopt;
}

void ListCells::give(GHiddenObject& object) {
    if (!m_table)
        return;
    const int icon = m_settings.showsIcons() ? object.rowImage(RowImage::Icon) : kNoId;
    // An object with an icon leaves its text out of the key, so that equals are matched by the
    // icon alone.
    const Key key{icon >= 0 ? "" : object.text(m_settings.kind == ListKind::Sentence), icon};
    std::shared_ptr<ListEntry> entry = m_settings.selection.sharesTexts ? m_shared[key] : object.entry;
    // An entry whose cell is gone or is just leaving cannot be used again, so a new one takes its
    // place. One with a count of 0 still shows its crossed-out cell and has to be restored before
    // it counts up.
    if (!entry || !entry->isInPlay())
        entry = addEntry(key);
    else if (entry->unfound == 0)
        reopen(*entry);
    object.entry = entry;
    // Only the first object of an entry decides about the forced colour. Those that join it later
    // change the count and leave the colour alone.
    if (++entry->unfound > 1)
        showCount(*entry);
    else if (entry->cell && icon < 0)
        entry->cell->color = object.traits().forced && object.traits().colored ? colour("c_forced") : std::nullopt;
}

std::shared_ptr<ListEntry> ListCells::addEntry(const Key& key) {
    const auto& [text, icon] = key;
    GTable& table = *m_table;
    // What leaves the queue comes before the cell of what was found has gone.
    if (m_settings.freesCells())
        table.makeRoom();
    TableCell* cell = icon >= 0 ? table.addImageCell(icon) : table.addTextCell(text);
    // The entry is made even without a cell, so that finds are still counted. It is not in play,
    // so the next equal object tries for a cell of its own.
    if (!cell)
        logMessage("\nGHiddenList::addTextToCell can not add cell into the table");
    auto entry = std::make_shared<ListEntry>(ListEntry{.cell = {table, cell}, .text = text, .icon = icon});
    if (m_settings.selection.sharesTexts)
        m_shared[key] = entry;
    return entry;
}

void ListCells::reopen(ListEntry& entry) {
    // A fade that is still running would go on writing its colour into the restored cell.
    std::erase_if(m_fades, [&](const GColorChangingCell& fade) { return fade.cell.get() == entry.cell.get(); });
    // Where texts are shared, an object still in flight from the earlier find must no longer
    // match, or its arrival would remove the cell that is in use again.
    entry.closer = nullptr;
    entry.cell->color.reset();
    entry.cell->setMark(0);
    if (entry.icon >= 0)
        entry.cell.table().setCellImage(entry.cell.get(), entry.icon);
    // The copy of a template has crossed itself out, and only its own script can undo that.
    if (GObject* item = entry.cell->object; item && item->findStateName("show"))
        item->state("show", &entry.cell.table());
}

void ListCells::showCount(const ListEntry& entry) const {
    TableCell* cell = entry.cell.get();
    if (!cell)
        return;
    // Text cells carry the count in their caption, and icon cells carry it in a badge.
    if (entry.icon < 0)
        return entry.cell.table().setCellText(*cell, entry.caption());
    // The first frame of the badge stands for two objects.
    cell->overlay.setRes(entry.unfound > 1 ? m_list.getParamInt("ico_res", kNoId) : kNoId);
    // Two left show frame 0, three left show frame 1.
    cell->overlay.setFrame(entry.unfound - 2);
}

GVec2f ListCells::reveal(const GHiddenObject& object) {
    GTable& table = *m_table;
    TableCell* cell = object.cell().get();
    // An object without a cell still gets a usable point, the middle of the table.
    if (!cell)
        return table.box().centre();
    if (TableLayout& layout = table.layout(); !layout.isInView(*cell))
        table.moveCell(*cell, layout.rows.step(TableAxis::Step::Nearest),
                       layout.columns.step(TableAxis::Step::Nearest));
    return table.layout().cellCentre(*cell);
}

void ListCells::markFound(GHiddenObject& object) {
    const std::shared_ptr<ListEntry> entry = object.entry;
    if (!entry)
        return;
    // With three objects on "key", the finds turn "key x3" into "key x2", then into "key", and the
    // third one crosses it out.
    if (--entry->unfound > 0)
        return showCount(*entry);
    entry->closer = &object;
    if (entry->cell)
        crossOut(*entry, object);
}

void ListCells::crossOut(const ListEntry& entry, const GHiddenObject& object) {
    const CellRef cell = entry.cell;
    GTable& table = cell.table();
    if (colour("c_found")) {
        m_fades.push_back({cell, table.getCellColor(cell->row, cell->column)});
        // A step of 0 sets the first colour at once and moves no other fade forward.
        advanceFades(0);
    }
    if (const int found = object.rowImage(RowImage::FoundIcon); m_settings.kind == ListKind::Icon && found >= 0)
        table.setCellImage(cell.get(), found);
    cell->setMark(TableCell::kCrossed);
    // Release removes nothing while found cells are kept, so a vanishing icon has to go here.
    if (m_settings.kind == ListKind::VanishingIcon && m_settings.keepsFoundCells)
        cell.remove();
    table.refresh();
}

bool ListCells::release(GHiddenObject& object) {
    if (m_settings.keepsFoundCells)
        return false;
    const std::shared_ptr<ListEntry> entry = std::exchange(object.entry, nullptr);
    // If A and then B are found on one cell, B is the closer. A's arrival gives false whether it
    // comes before or after B's, and only B's removes the cell.
    if (entry && m_settings.selection.sharesTexts && entry->closer != &object)
        return false;
    if (entry)
        entry->cell.remove();
    return true;
}

void ListCells::advanceFades(float dt) {
    if (m_fades.empty())
        return;
    // Without "c_time" the duration is -1, so the goal colour is set in the first step and the
    // fade is dropped.
    const float duration = m_list.getParamFloat("c_time", -1);
    const IGColor goal = colour("c_found").value_or(kWhite);
    for (GColorChangingCell& fade : m_fades) {
        fade.elapsed += dt;
        if (fade.cell)
            fade.cell->color = fade.elapsed < duration ? blend(fade.from, goal, fade.elapsed / duration) : goal;
    }
    std::erase_if(m_fades, [&](const GColorChangingCell& fade) { return fade.elapsed >= duration; });
}

} // namespace tessarine::viewer::hidden
