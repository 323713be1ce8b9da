/*
 * Shows a small debug window: an id field, two buttons and a table of object states. Each update
 * builds or destroys the widgets by the switch, turns button clicks into entries of m_traced, and
 * then fills the table again from the live objects. The widget pointers may be used only while
 * m_root is set, whereas m_traced belongs to the panel and outlasts a hidden window.
 */
#include "viewer/app/debug/StatesPanel.h"

#include "viewer/app/debug/DebugWidgets.h"
#include "viewer/widgets/basic/GGroupBox.h"

namespace tessarine::viewer {
namespace {

constexpr GVec2f kCorner{25, 5};
constexpr GRectf kIdBox{0, 0, 120, 40};
constexpr GRectf kAddBox{125, 0, 70, 40};
constexpr GRectf kDelBox{200, 0, 70, 40};
constexpr GVec2f kTableCorner{0, 45};
constexpr int kRows = 100;
using Row = std::array<std::string, 5>;
constexpr int kColumns = std::tuple_size_v<Row>;

} // namespace

void StatesPanel::update(GScreen& screen) {
    if (!m_switches.statesShown) {
        if (m_root)
            m_root->destroy();
        return;
    }
    if (!m_root)
        createStatesPanel(screen);
    keepOnTop(*m_root, screen);
    m_root->setPosition(GVec2f{screen.visibleArea.x, screen.visibleArea.y} + kCorner);
    if (!m_typing)
        m_idField->releaseKeyboard();
    // The old run count is swapped for the new one, so several clicks between two updates act
    // once.
    if (std::exchange(m_addClicks, m_add->runCount()) != m_add->runCount())
        trace(true);
    if (std::exchange(m_delClicks, m_del->runCount()) != m_del->runCount())
        trace(false);
    refreshStatesPanel(screen);
}

void StatesPanel::onMouseDown(GVec2f screenPoint) {
    m_typing = m_root && m_idField->hitTest(m_idField->screenToLocal(screenPoint));
}

void StatesPanel::createStatesPanel(GScreen& screen) {
    m_root = &addWidget<GGroupBox>(screen, {});
    m_table = &addDebugTable(*m_root, screen, kTableCorner, R"(dxC="6" dyC="4" fixX="0" bystr="1" vel="600")");
    const Handle<GObject> gameField = screen.engine().singletons.edit;
    m_idField = &addWidget<GEdit>(*m_root, kIdBox, R"(txt="ID" fs="16")");
    m_idField->start();
    // Creating and starting the field may change the engine's edit, so the game's own is put back.
    screen.engine().singletons.edit = gameField;
    m_add = &addDebugButton(*m_root, kAddBox, "Add");
    m_del = &addDebugButton(*m_root, kDelBox, "Del");
    m_addClicks = m_delClicks = 0;
    m_typing = false;
}

void StatesPanel::trace(bool on) {
    const std::optional<double> id = parseNumber(m_idField->getText());
    // A fraction is dropped, so 12.7 means object 12; text that is no number and an unknown id
    // both end in ERR.
    const GObject* object = id ? m_root->engine().objects.at(truncateToInt(*id)) : nullptr;
    if (object)
        m_traced[object->id()] = on;
    m_idField->setText(object ? "OK" : "ERR", ITextField::Origin::Generated);
}

// Del stores false rather than erasing the entry, so it also hides an object whose own trace is
// on.
bool StatesPanel::isTraced(const GObject& object) const {
    const auto chosen = m_traced.find(object.id());
    return chosen != m_traced.end() ? chosen->second : object.isTraced();
}

void StatesPanel::refreshStatesPanel(GScreen& screen) {
    // Cells are added with no mark between rows, so each row has to fill exactly kColumns cells.
    m_table->createTable(kColumns, kRows, kColumns, visibleRowsOf(*m_table));
    m_table->layout().style.color = m_switches.panelColor();
    const auto addRow = [this](const Row& row) {
        for (const std::string& text : row)
            m_table->addTextCell(text);
    };
    addRow({"Scene", "Object", "ID", "State", "Info"});
    for (const GObject* stage : screen.children()) {
        for (const GObject* object : stage->descendants()) {
            if (isTraced(*object))
                addRow({stage->getNameOrUnknown(), object->getNameOrUnknown(), std::to_string(object->id()),
                        std::string(object->getStateName()), object->getDebugInfo()});
        }
    }
}

} // namespace tessarine::viewer
