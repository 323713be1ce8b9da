/*
 * Shows which of the tasks named after a year are completed, in a table of centuries by decades
 * and a second table for one decade. Reading the parameters builds the map from year to task that
 * the drawing relies on. Refresh fills the first table; Decade takes the cell touched there, works
 * back to its years and lists them.
 */
#include "viewer/economy/tasks/GLNCustomLogbook.h"

#include "viewer/economy/common/Elements.h"
#include "viewer/economy/tasks/GTaskOrganizer.h"
#include "viewer/widgets/basic/GImage.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer {

using namespace economy;

namespace {

constexpr int kCenturies = 20;
constexpr int kYearsPerDecade = 10;
constexpr int kDecadesPerCentury = 10;

// Gives null when the widget has no table. Cells are numbered by rows, since the callers add them
// row by row, from left to right.
GTable* newGrid(const Widget& widget, int columns, int rows) {
    GTable* table = widget.emptiedTable();
    if (table) {
        numberByRows(*table);
        table->createTable(columns, rows);
    }
    return table;
}

void addFrame(GTable& table, int image, int frame) {
    TableCell* cell = table.addImageCell(image);
    if (!cell)
        return;
    cell->image.setFrame(frame);
    if (const auto images = cell->object ? cell->object->findByType<GImage>() : std::vector<GImage*>(); !images.empty())
        images.front()->clip.setFrame(frame);
}

} // namespace

StateNames GLNCustomLogbook::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Refresh, "refresh", "Fills the list of centuries anew"},
        {State::Decade, "decade", "Shows the decade that was touched"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GLNCustomLogbook::readParams() {
    auto* organizer = getParamObject<GTaskOrganizer>("tasks");
    // The map is built once, and tried again while it is empty. A task whose text is "1492" is
    // kept under 1492; of two with the same year, the later one stays.
    if (!organizer || !m_taskOfYear.empty())
        return;
    for (const TaskPtr& task : organizer->core().book.designed()) {
        if (const std::string name = engine().getText(task->id); isAllDigits(name))
            m_taskOfYear[toInt(name)] = task->id;
    }
}

void GLNCustomLogbook::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"roman", "hysto"});
    for (const auto& [year, taskId] : m_taskOfYear)
        preload(lists, pictureOf(engine(), taskId));
}

void GLNCustomLogbook::enterState(int code) {
    ensureInit();
    recordState(code);
    if (is(State::Refresh))
        showCenturies();
    else if (is(State::Decade))
        showTouchedDecade();
}

bool GLNCustomLogbook::isCompleted(int year) const {
    auto* organizer = getParamObject<GTaskOrganizer>("tasks");
    const auto found = m_taskOfYear.find(year);
    const TaskPtr task =
        organizer && found != m_taskOfYear.end() ? organizer->core().book.find(found->second) : nullptr;
    return task && task->isCompleted();
}

void GLNCustomLogbook::showCenturies() {
    GTable* table = newGrid(Widgets(*this)["table"], 1 + kDecadesPerCentury, kCenturies);
    if (!table)
        return;
    // Decade 149 lands in row 14, column 10, as column 0 holds the century's image, and it counts
    // 1490 to 1499. The count, from 0 to 10, serves as the frame number.
    for (int decade = 0; decade < kCenturies * kDecadesPerCentury; ++decade) {
        if (decade % kDecadesPerCentury == 0)
            addFrame(*table, getParamInt("roman", kNoId), decade / kDecadesPerCentury);
        int completed = 0;
        for (int year = 0; year < kYearsPerDecade; ++year)
            completed += isCompleted(decade * kYearsPerDecade + year) ? 1 : 0;
        addFrame(*table, getParamInt("hysto", kNoId), completed);
    }
}

void GLNCustomLogbook::showTouchedDecade() {
    const Widgets ui(*this);
    const int touched = ui["table"].touchedCell();
    if (touched < 0)
        return;
    const auto [century, column] = ui["table"].table()->grid().positionOf(touched);
    // Column 0 is the century's image and stands for no decade.
    GTable* table = column > 0 ? newGrid(ui["dectable"], 2, kYearsPerDecade) : nullptr;
    if (!table)
        return;
    // Reverses the layout of showCenturies: row 14, column 10 gives (140 + 10 - 1) * 10 = 1490.
    const int first = (century * kDecadesPerCentury + column - 1) * kYearsPerDecade;
    // The map is ordered, so its last key is the latest year. If that is 1492, the list of the
    // 1490s stops there; an empty map gives -1 and no rows.
    const int lastKnown = m_taskOfYear.empty() ? -1 : m_taskOfYear.rbegin()->first;
    for (int year = first; year < first + kYearsPerDecade && year <= lastKnown; ++year)
        addYear(*table, year);
    ui["decwndroot"].enter("open");
}

void GLNCustomLogbook::addYear(GTable& table, int year) {
    const auto found = m_taskOfYear.find(year);
    const int taskId = found != m_taskOfYear.end() ? found->second : kNoId;
    const int icon = pictureOf(engine(), taskId);
    // A picture comes first, then the task's name, then the bare number for a year without a task.
    TableCell* cell = icon >= 0 ? table.addImageCell(icon)
                                : table.addTextCell(taskId >= 0 ? engine().getText(taskId) : std::to_string(year));
    if (cell)
        cell->setMark(isCompleted(year) ? 0 : TableCell::kCrossed);
    // Fills the second column: the task's description once it is completed, and until then one
    // text common to all years.
    table.addTextCell(isCompleted(year) ? engine().getText(taskId, static_cast<int>(Sense::Description))
                                        : engine().getText(getParamInt("dectext", kNoId)));
}

} // namespace tessarine::viewer
