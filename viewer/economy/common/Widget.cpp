/*
 * Lets the economy show values, texts, images and states on the designer's objects without first
 * asking whether they exist or of what class they are. The constructor finds an object by id and
 * initialises it, and each operation then tests the pointer or the class before it acts. Those
 * that return the widget can be chained. The pointer does not follow the object's life, so a
 * widget is made for the moment and not stored. The functions at the end fill and scroll tables.
 */
#include "viewer/economy/common/Widget.h"

#include "viewer/core/Engine.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/media/resources/GResTxt.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/basic/displays/CounterValue.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/text/GText.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::economy {

int pictureOf(const Engine& engine, int textRow, Picture kind) {
    return engine.texts ? engine.texts->getVariantId(textRow, static_cast<int>(kind)) : kNoId;
}

void preload(ResourceLists& lists, int image) {
    if (image >= 0)
        lists.video.push_back(image);
}

Widget::Widget(GObject& owner, int id) : m_owner(owner), m_object(id >= 0 ? owner.getObject(id) : nullptr) {
    if (m_object)
        m_object->ensureInit();
}

Widget Widget::ofType(TypeCode type) const {
    // A wrong type gives a widget without an object but with the same owner, so that a chain of
    // calls goes on and does nothing.
    return m_object && m_object->getType() == type ? *this : Widget(m_owner, kNoId);
}

GTable* Widget::table() const {
    return dynamic_cast<GTable*>(m_object);
}

GTable* Widget::emptiedTable() const {
    GTable* found = table();
    if (found) {
        // Comes before clear(), so that the cells can go even while a click within this table is
        // being handled.
        found->liftCellProtection();
        found->clear();
    }
    return found;
}

int Widget::touchedCell() const {
    return table() ? table()->touchedCellIndex() : -1;
}

const Widget& Widget::showValue(std::int64_t value, std::int64_t max) const {
    setObjectValue(m_object, value, max);
    return *this;
}

const Widget& Widget::showTime(std::int64_t time) const {
    setTimeValue(m_object, time);
    return *this;
}

const Widget& Widget::showSecondValue(std::optional<int> value) const {
    constexpr int kOneValue = 0;
    constexpr int kTwoValues = 2;
    // Asked here because set() would write the parameters to an object of any class.
    if (!dynamic_cast<GCounter*>(m_object))
        return *this;
    if (value)
        set("val2", *value);
    // The counter reads its parameters only when initialised. The value 7 sets val2 to 7 and time
    // to 2. Without a value time becomes 0, and an old val2 stays behind unused.
    return set("time", value ? kTwoValues : kOneValue).reinit();
}

const Widget& Widget::showText(int row, Sense sense) const {
    if (auto* text = dynamic_cast<GText*>(m_object))
        text->setTextId(row, static_cast<int>(sense));
    return *this;
}

const Widget& Widget::showLiteral(std::string_view literal) const {
    if (auto* text = dynamic_cast<GText*>(m_object))
        text->setText(literal);
    return *this;
}

const Widget& Widget::showImage(int image) const {
    if (m_object && m_object->clip.res() != image)
        m_object->clip.setRes(image);
    return *this;
}

const Widget& Widget::showPicture(int textRow, Picture kind) const {
    return showImage(pictureOf(m_owner.engine(), textRow, kind));
}

const Widget& Widget::setVisible(bool visible) const {
    if (m_object)
        m_object->visible = visible;
    return *this;
}

const Widget& Widget::setDimmed(bool dimmed) const {
    if (m_object)
        m_object->setAlpha(dimmed ? kDimmed : 1);
    return *this;
}

const Widget& Widget::set(std::string_view parameter, std::int64_t value) const {
    return set(parameter, std::to_string(value));
}

const Widget& Widget::set(std::string_view parameter, std::string_view value) const {
    if (m_object)
        m_object->setParam(parameter, value);
    return *this;
}

const Widget& Widget::give(std::string_view parameter, int value) const {
    if (m_object)
        m_object->giveParam(parameter, std::to_string(value));
    return *this;
}

const Widget& Widget::reinit() const {
    if (m_object)
        m_object->init();
    return *this;
}

void Widget::enter(std::string_view state) const {
    if (m_object)
        m_object->state(state, &m_owner);
}

void Widget::enterOnce(std::string_view state) const {
    const auto* script = dynamic_cast<GMachine*>(m_object);
    // A script may have moved on from the state it was told. toldState() still names that one, so
    // comparing the current state alone would enter it twice.
    if (m_object && m_object->getStateName() != state && !(script && script->toldState() == state))
        enter(state);
}

void Widget::enterFirstState() const {
    // The parameter "state" goes before the id of the first "st" child. With neither, the name is
    // empty and nothing is entered.
    const GData* first = m_object ? m_object->params().findChild("st") : nullptr;
    if (const std::string state = m_object ? m_object->getParamStr("state", first ? first->getStr("id") : "") : "";
        !state.empty())
        enter(state);
}

void Widget::tell(std::string_view state) const {
    if (m_object)
        m_object->state(state);
}

const Widget& Widget::enable(bool enabled) const {
    const auto* button = dynamic_cast<const GButton*>(m_object);
    // Only "up" is held back from a pressed button; "disable" goes through even then. An object
    // that is no button is sent either state.
    if (!enabled || !button || !button->isPressed())
        enter(enabled ? "up" : "disable");
    return *this;
}

void addCountedCell(GTable& table, int image, int digits, std::optional<int> count) {
    TableCell* cell = table.addImageCell(image);
    if (cell && count && cell->overlay.setRes(digits))
        cell->overlay.setFrame(*count);
}

void addTemplateCells(GTable& table, GObject& rowTemplate, int count) {
    // Ends at the first cell that the table refuses: 5 asked for with room for 3 give 3. A count
    // of zero or less adds nothing.
    while (count-- > 0 && table.addObjectCell(rowTemplate, true)) {
    }
}

void numberByRows(GTable& table) {
    // Initialising drops the cells, so a table that already goes by rows is left alone. Call this
    // before filling the table.
    if (table.grid().byRows)
        return;
    table.setParamInt("bystr", 1);
    table.init();
}

void scrollTo(GTable& table, int column, int row) {
    // Both positions are clamped to the layout, so a column or row beyond it leads to the nearest
    // one allowed.
    table.setFirstCol(table.layout().columns.clamp(column));
    table.setFirstRow(table.layout().rows.clamp(row));
    table.state(GTable::State::Refresh);
}

} // namespace tessarine::viewer::economy
