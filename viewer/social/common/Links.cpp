/*
 * Lets an object change the texts, images, visibility, states and tables that its parameters name.
 * Most setters find their target through `linked`, which initialises it first, and do nothing when
 * there is none. Tables are refilled through `TableFills`, except for rows of icons, which are
 * added at once.
 */
#include "viewer/social/common/Links.h"

#include "viewer/media/resources/GResTxt.h"
#include "viewer/social/common/TableFills.h"
#include "viewer/widgets/basic/text/GText.h"

namespace tessarine::viewer::social {

void showText(const GObject& owner, std::string_view key, std::string_view text) {
    if (auto* target = linked<GText>(owner, key))
        target->setText(text);
}

void showName(const GObject& owner, std::string_view key, std::string_view name) {
    if (auto* target = linked<GText>(owner, key))
        target->setText(name, Marks::None);
}

void showTextRow(const GObject& owner, std::string_view key, int row, int part) {
    if (auto* target = linked<GText>(owner, key))
        target->setTextId(row, part);
}

void showImage(const GObject& owner, std::string_view key, int image) {
    if (GObject* target = linked(owner, key))
        target->clip.setRes(image);
}

void showValue(const GObject& owner, std::string_view key, std::int64_t value) {
    // Hands the object on as found, without the initialising that `linked` does.
    setObjectValue(owner.getParamObject(key), value);
}

void setVisible(const GObject& owner, std::string_view key, bool visible) {
    if (GObject* target = linked(owner, key))
        target->visible = visible;
}

void enterLinkedState(GObject& owner, std::string_view key, std::string_view state) {
    if (GObject* target = linked(owner, key))
        target->state(state, &owner);
}

int iconOfRow(const Engine& engine, int row) {
    constexpr int kIconLink = 1;
    return engine.texts ? engine.texts->getVariantId(row, kIconLink) : kNoId;
}

void addIconOfRow(ResourceLists& lists, const Engine& engine, int row) {
    // A row without an icon gives a negative id, which must not get into the list of resources.
    if (const int icon = iconOfRow(engine, row); icon >= 0)
        lists.video.push_back(icon);
}

std::string textOfParam(const GObject& owner, std::string_view key, bool secondForm) {
    const GResTxt* texts = owner.engine().texts;
    return texts ? texts->getText(owner.getParamInt(key, kNoId), 0, secondForm) : std::string();
}

void clearTable(GTable* table) {
    TableFills::fill(table, [](GTable&) {});
}

void refillRows(GTable* table, GObject* rowTemplate, std::size_t count, GObject* heading) {
    // The lambda keeps handles and tests them when it runs, so a heading or template that is null
    // by then adds no cell.
    TableFills::fill(table, [=, rows = Handle<GObject>(rowTemplate), first = Handle<GObject>(heading)](GTable& filled) {
        if (first)
            filled.addObjectCell(*first);
        // The condition does the work: it adds one cell per round and stops at `count` or at the
        // first cell that the table refuses.
        for (std::size_t row = 0; rows && row < count && filled.addObjectCell(*rows, true); ++row) {
        }
    });
}

void showIcons(GTable* table, std::span<const int> rows) {
    if (table)
        table->clear();
    // Ends at the first icon that gets no cell, so the later rows are not tried.
    for (const int row : rows) {
        if (!table || !table->addImageCell(iconOfRow(table->engine(), row)))
            return;
    }
}

} // namespace tessarine::viewer::social
