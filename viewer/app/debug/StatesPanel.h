#pragma once

#include "viewer/app/debug/DebugSwitches.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/basic/controls/GEdit.h"
#include "viewer/widgets/table/GTable.h"

#include <map>

namespace tessarine::viewer {

/// Lists the states of the traced objects over the current screen, and lets the user trace more by their ids.
class StatesPanel {
public:
    explicit StatesPanel(const DebugSwitches& switches) : m_switches(switches) {}

    /// Comes and goes with its switch.
    void update(GScreen& screen);
    /// The id field has the keyboard only from a press on it to the next press, so that the debug keys keep working.
    void onMouseDown(GVec2f screenPoint);

private:
    void createStatesPanel(GScreen& screen);
    void refreshStatesPanel(GScreen& screen);
    void trace(bool on);
    [[nodiscard]] bool isTraced(const GObject& object) const;

    const DebugSwitches& m_switches;
    /// The rest live as long as this does.
    Handle<GObject> m_root;
    GTable* m_table = nullptr;
    GEdit* m_idField = nullptr;
    GButton* m_add = nullptr;
    GButton* m_del = nullptr;
    int m_addClicks = 0;
    int m_delClicks = 0;
    bool m_typing = false;
    /// By id: what the user has chosen in place of an object's own "trace".
    std::map<int, bool> m_traced;
};

} // namespace tessarine::viewer
