/*
 * Builds and runs the debug panel of lists, buttons and check boxes. The widgets are created at
 * the first draw() that has a current screen. Each check box is tied by pointer to the value it
 * stands for: showSwitches() copies the values into the boxes, and release() copies them back
 * after a click. Lists and buttons have no callbacks here; release() compares their state with
 * what it was before and then acts. A press that began on the panel belongs to it until the
 * release.
 */
#include "viewer/app/debug/DebugPanel.h"

#include "viewer/app/GViewer.h"
#include "viewer/app/debug/DebugWidgets.h"
#include "viewer/app/debug/ViewerInfo.h"
#include "viewer/base/FileExists.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/media/resources/GResTxt.h"
#include "viewer/widgets/basic/GRectangle.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kRow = GListBox::kLineHeight;
constexpr float kGap = 5;
constexpr GRectf kScreenList{5, 5, 360, 17 * kRow + kGap};
constexpr GRectf kLayoutList{535, 5, 360, 4 * kRow};
constexpr GRectf kDeviceList{535, 90, 360, 12 * kRow};
constexpr GRectf kSaveList{535, 335, 360, 12 * kRow};
constexpr GRectf kLanguageList{900, 5, 90, 7 * kRow + kGap};
constexpr GRectf kButton{370, 0, 160, 35};
constexpr float kBoxSide = 36;
constexpr float kWidth = 995;
constexpr float kWideWindow = 1024;
constexpr float kWideScale = 1.5F;
constexpr IGColor kFrameColor = IGColor::fromRgb(0x5555AA);
// The row in the list is the index into this table. Row 0 means the language of the device.
constexpr const char* kLanguages[] = {"def", "en", "de", "fr", "es", "cn", "ru",
                                      "pt",  "uk", "it", "ja", "tr", "cz", "ar"};
constexpr const char* kSaveIndex = "save_index";
/// As many as five digits can name.
constexpr int kMostSlots = 100'000;

// Slot 7 gives save_00007.xml. saveSlot(), restoreSlot() and the search for free slots all depend
// on this name.
std::string slotFile(int slot) {
    return formatText("save_%05d.xml", slot);
}

/// With the slots that the options have forgotten, as a new game does: the next must not replace them.
int slotCount(const GOptions* options) {
    int count = options ? std::clamp(options->getInt(kSaveIndex), 0, kMostSlots) : 0;
    // Starts at the stored index and goes on while files exist. With index 2 and files for slots 2
    // and 3 the count is 4, which is also the next free slot. Without options it is 0.
    while (options && count < kMostSlots && fileExists(options->engine().host.userFolder() / slotFile(count)))
        ++count;
    return count;
}

} // namespace

DebugPanel::DebugPanel(GViewer& viewer, DebugSwitches& switches)
    : m_viewer(viewer), m_player(viewer.player()), m_switches(switches) {}

void DebugPanel::createDebugPanel() {
    // Set before the lists are made, since selectScreen() does nothing without a root. A current
    // screen is needed too, which draw() has checked.
    m_root = &m_player.engine.create<GRectangle>();
    m_root->setParam("fillCol", "ffffffdd");
    m_root->init();
    createLists();
    m_root->w = kWidth;
    // The height follows from the contents: six buttons from 5 end at 265, the switches start at
    // 275 and end at 639, and the last gap makes 644.
    m_root->h = createSwitches(createButtons(kGap) + 2 * kGap) + kGap;
}

GListBox& DebugPanel::addList(GRectf box, std::vector<std::string> items, int selected) {
    auto& list = addWidget<GListBox>(*m_root, box);
    list.items = std::move(items);
    list.selected = selected;
    // Truncated, so a strip lower than a row adds no line.
    list.visibleLines = truncateToInt(box.h / kRow);
    return list;
}

void DebugPanel::createLists() {
    // Rows follow screenNames, while selectScreen() and release() use them as indices into
    // screenIds, so both lists must have the same order.
    m_screens = &addList(kScreenList, m_player.engine.navigation.screenNames, -1);
    selectScreen(m_player.currentScreen->id());
    m_layouts = &addList(kLayoutList, {}, m_player.layoutIndex);
    for (const ProjectFile::Layout& layout : m_player.project.layouts)
        m_layouts->addItem(layout.name);
    m_devices = &addList(kDeviceList, {}, m_player.deviceIndex);
    for (const GDataPtr& profile : m_player.settings.devices)
        m_devices->addItem(profile->getStr("nm"));
    m_saves = &addList(kSaveList, {}, 0);
    fillSaveList();
    m_languages = &addList(kLanguageList, {std::begin(kLanguages), std::end(kLanguages)}, m_switches.languageRow);
}

float DebugPanel::createButtons(float top) {
    Engine& engine = m_player.engine;
    const std::pair<const char*, std::function<void()>> actions[] = {
        {"Save", [this] { saveSlot(); }},
        {"Log", [this] { m_player.reportStatus("Log Button pressed"); }},
        {"Reload", [this] { m_viewer.reloadProject(); }},
        {"Verbose", [this, &engine] { showViewerInfo(m_player, engine.host.userFolder()); }},
        {"Consume Purch.",
         [&engine] {
             if (engine.singletons.store)
                 engine.singletons.store->consumePurchases();
         }},
        {"Crash", [this] { m_switches.crashRequested = true; }}};
    // The old entries point to widgets of the panel before this one.
    m_buttons.clear();
    for (const auto& [label, action] : actions) {
        // The action is copied, because the table of actions ends with this method.
        m_buttons.push_back({&addDebugButton(*m_root, {kButton.x, top, kButton.w, kButton.h}, label), action});
        top += kButton.h + 2 * kGap;
    }
    // Takes back the gap after the last button, so the result is its lower edge.
    return top - 2 * kGap;
}

float DebugPanel::createSwitches(float top) {
    constexpr float kPitch = kBoxSide + kGap;
    // Keeps the address of the value, which therefore has to outlive the panel's boxes. The three
    // colours share the first row; each of the others gets a row of its own.
    const auto add = [&](float column, const char* label, bool& value, bool needsLog = false) {
        auto& box = addWidget<GCheckBox>(*m_root, {kButton.x + column * kPitch, top, kBoxSide, kBoxSide});
        box.text = label;
        m_boxes.push_back({&box, &value, needsLog});
    };
    m_boxes.clear();
    add(0, "", m_switches.red);
    add(1, "", m_switches.green);
    add(2, "rgb", m_switches.blue);
    for (const auto& [label, value] : {std::pair{"time", &m_switches.statsShown},
                                       {"mouse", &m_switches.mouseInfoShown},
                                       {"frames", &m_player.engine.showFrames},
                                       {"states", &m_switches.statesShown},
                                       {"flyers", &m_switches.flyersShown},
                                       {"log", &m_switches.logShown},
                                       {"history", &m_switches.historyShown},
                                       {"pause", &m_switches.logPaused}}) {
        top += kPitch;
        // History and pause mean something only while the log is shown, so showSwitches() hides
        // them otherwise.
        add(0, label, *value, value == &m_switches.historyShown || value == &m_switches.logPaused);
    }
    return top + kBoxSide;
}

void DebugPanel::fillSaveList() {
    // Row 0 stands for no choice, so slot n is in row n + 1.
    m_saves->items = {"no save"};
    for (int slot = 0; slot < slotCount(m_player.engine.options()); ++slot)
        m_saves->addItem(formatText("save %d", slot));
    m_saves->selected = 0;
}

void DebugPanel::selectScreen(int screenId) {
    const std::vector<int>& ids = m_player.engine.navigation.screenIds;
    // m_screens is set only once the panel has been built, hence the test of the root.
    if (m_root)
        m_screens->selected = static_cast<int>(std::ranges::find(ids, screenId) - ids.begin());
}

void DebugPanel::showSwitches() {
    for (const auto& [box, value, needsLog] : m_boxes) {
        box->visible = !needsLog || m_switches.logShown;
        // Values can change without the panel, for example when DebugLog pauses itself. A box is
        // touched only if it differs.
        if (box->isOn() != *value)
            box->state(*value ? GCheckBox::State::On : GCheckBox::State::Off);
    }
}

void DebugPanel::draw(IGRender& render) {
    // Not built while a reload is waiting.
    if (!m_root && m_player.currentScreen && !m_player.reloadRequested)
        createDebugPanel();
    if (!m_root)
        return;
    showSwitches();
    const GVec2f window = m_player.engine.windowSize;
    // Enlarges the panel in a wide window, but never beyond what fits. A window of 1280 by 800
    // allows 1.5, 1.29 by width and 1.24 by height, so 1.24 is used.
    const float scale = std::min({window.x > kWideWindow ? kWideScale : 1, window.x / m_root->w, window.y / m_root->h});
    m_root->setScale(scale, scale);
    render.setFontSize(kDebugFontSize);
    m_root->draw(render);
    render.setHighlight(kFrameColor);
    // The frame is drawn outside the root and has to apply the scale itself.
    render.drawRectFrame(0, 0, m_root->w * scale, m_root->h * scale);
}

bool DebugPanel::press(const PointerEvent& event) {
    m_pressed = m_switches.panelShown && m_root && m_root->mouseDn(event);
    return m_pressed;
}

void DebugPanel::drag(const PointerEvent& event) {
    if (m_pressed && m_root)
        m_root->mouseMv(event);
}

bool DebugPanel::release(const PointerEvent& event) {
    // Ends the press in any case, even if the panel has gone since.
    if (!std::exchange(m_pressed, false) || !m_root)
        return false;
    // Brings the boxes up to date before the click. Otherwise the copy back below would undo a
    // switch that was changed elsewhere since the last draw.
    showSwitches();
    // Read before mouseUp(), which can change the selection.
    const int screenRow = m_screens->selected;
    m_root->mouseUp(event);
    for (const Switch& each : m_boxes)
        *each.value = each.widget->isOn();
    for (Button& button : m_buttons) {
        button.widget->onPressLost();
        // A run count that differs from the one seen at the last release means that the button was
        // clicked.
        if (std::exchange(button.clicks, button.widget->runCount()) != button.widget->runCount())
            button.action();
    }
    // Only asks for the change. ScreenSwitcher::changeScreen() carries it out in a later frame,
    // when nothing has to be waited for.
    if (Navigation& navigation = m_player.engine.navigation; m_screens->selected != screenRow)
        navigation.nextScreenId = navigation.screenIds[static_cast<std::size_t>(m_screens->selected)];
    followLists();
    return true;
}

void DebugPanel::followLists() {
    if (std::exchange(m_player.layoutIndex, m_layouts->selected) != m_layouts->selected)
        m_viewer.reloadProject();
    if (m_devices->selected >= 0 && m_devices->selected != m_player.deviceIndex) {
        m_switches.device = m_devices->selected;
        m_player.applyDeviceProfile();
    }
    // Goes back to row 0 at once, so the same slot can be chosen again. Row 3 restores slot 2.
    if (const int row = std::exchange(m_saves->selected, 0); row > 0)
        restoreSlot(row - 1);
    if (std::exchange(m_switches.languageRow, m_languages->selected) != m_languages->selected)
        chooseLanguage(m_languages->selected);
}

void DebugPanel::saveSlot() {
    GOptions* options = m_player.engine.options();
    if (!options)
        return;
    const int slot = slotCount(options);
    // Raised before saving, so that the file itself holds the new count. If the save fails the old
    // index is put back and the slot stays free.
    options->setInt(kSaveIndex, slot + 1);
    if (options->save(nullptr, CloudSave::No, "GViewer::reloadButton", slotFile(slot)))
        m_switches.saveCount = slot + 1;
    else
        options->setInt(kSaveIndex, slot);
    fillSaveList();
}

void DebugPanel::restoreSlot(int slot) {
    GOptions* options = m_player.engine.options();
    // Counted before load(), which brings in the options of the chosen slot.
    m_switches.saveCount = slotCount(options);
    if (!options || !options->load(slotFile(slot), false))
        return;
    (void)options->save(nullptr, CloudSave::No, "GViewer::save game");
    // Reached only if the slot could be loaded; otherwise the game goes on as it was.
    m_player.engine.navigation.needReload = true;
}

void DebugPanel::chooseLanguage(int row) {
    Engine& engine = m_player.engine;
    if (!engine.options())
        return;
    // Row 2 gives "de", while row 0 stores the code of the device's language and not "def".
    const std::string code = row == 0 ? engine.host.deviceLanguage() : kLanguages[row];
    if (engine.texts)
        engine.texts->setLanguage(code, true);
    engine.options()->setStr("lang", code);
}

} // namespace tessarine::viewer
