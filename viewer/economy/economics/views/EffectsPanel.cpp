/*
 * Puts the running effects into the slots that the "timeeffect" parameter lines describe, one
 * effect per slot in the order of the model. The backgrounds of the used slots, followed by the
 * "amulet" widget, are then lined up in a table, which is rebuilt only if its objects have
 * changed.
 */
#include "viewer/economy/economics/views/EffectsPanel.h"

#include "viewer/economy/economics/Economy.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::economy {
namespace {

/// Leaves a table alone that holds these objects already.
void lineUp(const Widget& widget, const std::vector<GObject*>& objects) {
    const auto objectOf = [](const auto& cell) { return cell->object.get(); };
    if (!widget.table())
        return;
    std::vector<GObject*> shown;
    std::ranges::transform(widget.table()->grid().cells(), std::back_inserter(shown), objectOf);
    // Cells without an object would make an unchanged table look different from the wanted list.
    std::erase(shown, nullptr);
    if (shown == objects)
        return;
    GTable* table = widget.emptiedTable();
    for (GObject* object : objects)
        table->addObjectCell(*object);
}

} // namespace

void showEffectsPanel(Economy& economy) {
    const std::vector<Effects::Running> running = economy.model.effects.running();
    const GDataGroup slots = economy.object.params().findGroup("timeeffect");
    const auto part = [&](int slot, std::string_view key) {
        // A slot out of range or a key that its line lacks ends in kNoId.
        return economy.ui[elementAt(slots, slot) ? (*elementAt(slots, slot))->getInt(key, kNoId) : kNoId];
    };
    std::vector<GObject*> backgrounds;
    for (int slot = 0; slot < countOf(slots); ++slot) {
        const Effects::Running* effect = elementAt(running, slot);
        // With two effects and five slots, the parts of slots 0 and 1 show and those of slots 2 to
        // 4 are hidden. Effects beyond the last slot are not shown.
        for (const std::string_view key : {"timer", "bg", "ico"})
            part(slot, key).setVisible(effect != nullptr);
        if (!effect)
            continue;
        part(slot, "ico").showImage(effect->item->icon);
        part(slot, "timer").showTime(effect->remainingMs);
        if (part(slot, "bg"))
            backgrounds.push_back(part(slot, "bg").object());
    }
    if (GObject* follower = economy.ui["amulet"].object()) {
        // With two of five slots used, the follower takes the place of slot 2. With all five used,
        // the minimum keeps it on slot 4, the last one.
        if (const Widget firstFree = part(std::min(countOf(running), countOf(slots) - 1), "bg"))
            follower->setPosition(firstFree.object()->position());
        backgrounds.push_back(follower);
    }
    lineUp(economy.ui["timeftable"], backgrounds);
}

} // namespace tessarine::viewer::economy
