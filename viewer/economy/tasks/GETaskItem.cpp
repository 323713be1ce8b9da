/*
 * Draws the goals of a task into table rows and carries out the buttons of a row. A touch first
 * selects the task whose table is pressed and then goes on to the base class. The states Buy and
 * SetFilter look up the touched row's goal in the current task, act on it and fall back to Idle.
 */
#include "viewer/economy/tasks/GETaskItem.h"

#include "viewer/base/Log.h"
#include "viewer/economy/items/GEItems.h"
#include "viewer/economy/tasks/GTaskOrganizer.h"
#include "viewer/economy/tasks/views/GoalLook.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/table/GTable.h"
#include "viewer/widgets/table/layout/TablePainter.h"

namespace tessarine::viewer {

using namespace economy;

StateNames GETaskItem::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Buy, "buy", "Buys what the touched goal asks for"},
        {State::SetFilter, "set_filter", "Shows the shelf of the item that the touched goal asks for"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

Tasks* GETaskItem::tasks() const {
    auto* organizer = getParamObject<GTaskOrganizer>("taskorganizer");
    return organizer ? &organizer->core() : nullptr;
}

// Needs an organizer: the callers make sure of tasks() before they come here.
TaskPtr GETaskItem::task() const {
    return tasks()->book.at(tasks()->taskAround(table()));
}

void GETaskItem::goToPressedTable() {
    if (!tasks())
        return;
    for (const auto& [id, index] : tasks()->shownIn) {
        if (auto* pressed = getObject<GTable>(id); pressed && pressed->isBusy()) {
            say(pressed, TablePainter::kCellDrawing, 0);
            tasks()->select(index);
        }
    }
}

// The task is selected first, so that whatever the base class sets off finds the pressed table's
// task and not the one drawn last. The same order holds in mouseUp and tap.
bool GETaskItem::mouseDn(const PointerEvent& event) {
    goToPressedTable();
    return RowTemplate::mouseDn(event);
}

bool GETaskItem::mouseUp(const PointerEvent& event) {
    goToPressedTable();
    return RowTemplate::mouseUp(event);
}

bool GETaskItem::tap(const PointerEvent& event) {
    goToPressedTable();
    return RowTemplate::tap(event);
}

void GETaskItem::fill(int row) {
    if (!tasks())
        return;
    const TaskPtr task = this->task();
    const Goal* goal = task && tasks()->items() ? elementAt(task->goals, row) : nullptr;
    if (!goal)
        return logMessage("\nGETaskItem::Actualize ERROR: wrong item_index:%d", row);
    const GoalLook look = lookOfGoal(*goal, *task, *tasks());
    const Widgets ui(*this);
    ui["ico"].showImage(look.icon);
    ui["desc"].showText(look.text, look.sense);
    ui["ok"].setVisible(look.done);
    for (const std::string_view key : rowButtons())
        ui[key].setVisible(contains(look.buttons, key));
    showCount(look.count);
    // Comes after the loop over the buttons, since it may show "buy" where the look has left it
    // out.
    showPrice(*goal);
}

void GETaskItem::showCount(std::optional<std::pair<int, int>> count) {
    const Widgets ui(*this);
    // For {3, 10} and a "cnt2" widget, "cnt" shows 3 and "cnt2" shows 10. Without that widget, 10
    // becomes "val2" of "cnt", which is set up again before it shows 3.
    if (count && ui["cnt2"])
        ui["cnt2"].showValue(count->second);
    else if (count)
        ui["cnt"].set("val2", count->second).ofType(GCounter::kClass.type).reinit();
    // Hidden without a count, or they would keep the numbers of the row that was drawn before.
    ui["cnt"].showValue(count ? count->first : 0).setVisible(count.has_value());
    ui["cnt2"].setVisible(count.has_value());
}

void GETaskItem::showPrice(const Goal& goal) {
    const Widgets ui(*this);
    const Price price = ui["price"] ? goal.price : Price();
    // With a "price1" widget the two amounts are split: res1 goes there and res2 into "price".
    // Without one, "price" shows the single amount that shown() gives. An amount of 0 hides its
    // widget.
    const int main = ui["price1"] ? price.res2 : price.shown();
    ui["price1"].showAmount(price.res1).setVisible(price.res1 > 0);
    ui["price"].showAmount(main).setVisible(main > 0);
    if (price.shown() > 0 && !isEnough(goal))
        ui["buy"].setVisible(true);
}

void GETaskItem::enterState(int code) {
    // The checks below read the recorded state, so the command is recorded first. Idle replaces it
    // at the end, whether or not anything was done.
    recordState(code);
    const TaskPtr task = tasks() ? this->task() : nullptr;
    const Goal* goal = task ? elementAt(task->goals, touchedRow()) : nullptr;
    if (goal && is(State::Buy) && goal->kind == Goal::Kind::Item) {
        buy(*goal);
    } else if (goal && is(State::SetFilter) && tasks()->items()) {
        if (const ItemInfoPtr item = tasks()->items()->findItem(goal->target))
            tasks()->items()->setParamInt("filter", item->section);
    }
    recordState(State::Idle);
}

bool GETaskItem::isEnough(const Goal& goal) const {
    GEItems* items = tasks()->items();
    const ItemInfoPtr item = items ? items->findItem(goal.target) : nullptr;
    return item && items->isEnough(*item) && lookOfGoal(goal, *task(), *tasks()).done;
}

// A goal without a price, or a game without an economy, goes through the items' own purchase, and
// a failed try there ends the matter. Otherwise the balance must cover the goal's price before the
// item is handed out and paid for. If it does not, the cannot-pay states are set and the economy
// is still updated.
void GETaskItem::buy(const Goal& goal) {
    Economy* economy = tasks()->economy();
    GEItems* items = tasks()->items();
    if (isEnough(goal))
        return;
    if (!economy || goal.price.shown() <= 0) {
        if (!items || !items->tryToBuyItemById(goal.target))
            return;
    } else if (economy->model.resources.balance().covers(goal.price)) {
        economy->model.collections.addCollectionItem(goal.target);
        if (items)
            items->handOutItem(goal.target);
        economy->pay(goal.price);
    } else if (items) {
        items->setStateObjects(IItems::kCannotPayGroup);
    }
    if (economy)
        economy->UpdateGlobal();
}

} // namespace tessarine::viewer
