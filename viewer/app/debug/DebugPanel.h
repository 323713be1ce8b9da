#pragma once

#include "viewer/app/debug/DebugSwitches.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/basic/GCheckBox.h"
#include "viewer/widgets/table/lists/GListBox.h"

namespace tessarine::viewer {

class GViewer;
struct Player;

/// The options panel: lists of screens, layouts, device profiles, save slots and languages, with buttons and switches.
/// It is made when it is drawn, and again after a reload.
class DebugPanel {
public:
    DebugPanel(GViewer& viewer, DebugSwitches& switches);

    void draw(IGRender& render);
    /// True when the press is on the panel; the moves and the release that follow are then the panel's too.
    bool press(const PointerEvent& event);
    void drag(const PointerEvent& event);
    bool release(const PointerEvent& event);
    void selectScreen(int screenId);

private:
    struct Button {
        GButton* widget;
        std::function<void()> action;
        int clicks = 0;
    };
    struct Switch {
        GCheckBox* widget;
        bool* value;
        bool needsLog;
    };

    void createDebugPanel();
    void createLists();
    /// Both take the top of their first widget and give the bottom of their last.
    float createButtons(float top);
    float createSwitches(float top);
    GListBox& addList(GRectf box, std::vector<std::string> items, int selected);
    void fillSaveList();
    void showSwitches();
    void followLists();
    void saveSlot();
    void restoreSlot(int slot);
    void chooseLanguage(int row);

    GViewer& m_viewer;
    Player& m_player;
    DebugSwitches& m_switches;
    /// The rest live as long as this does.
    Handle<GObject> m_root;
    GListBox* m_screens = nullptr;
    GListBox* m_layouts = nullptr;
    GListBox* m_devices = nullptr;
    GListBox* m_saves = nullptr;
    GListBox* m_languages = nullptr;
    std::vector<Button> m_buttons;
    std::vector<Switch> m_boxes;
    bool m_pressed = false;
};

} // namespace tessarine::viewer
