/*
 * Declares the receiver of the debug hooks, which owns one set of switches and three tools built
 * on it: the panel, the log and the states tool. Drags and releases go straight to the panel,
 * which decides whether they are its own.
 */
#pragma once

#include "viewer/app/DebugHooks.h"
#include "viewer/app/debug/DebugLog.h"
#include "viewer/app/debug/DebugPanel.h"
#include "viewer/app/debug/StatesPanel.h"

namespace tessarine::viewer {

/// All that debug mode adds to the player: its keys, panels and overlays.
class DebugTools final : public DebugHooks {
public:
    explicit DebugTools(GViewer& viewer);

    bool onMouseDown(const PointerEvent& event) override;
    void onMouseDrag(const PointerEvent& event) override { m_panel.drag(event); }
    bool onMouseUp(const PointerEvent& event) override { return m_panel.release(event); }
    void onKeyDown(Key key) override;
    void beginUpdate() override;
    void endUpdate() override;
    void draw(IGRender& render) override;
    void onLayoutLoaded() override;
    void onScreenChange(int screenId) override { m_panel.selectScreen(screenId); }
    std::optional<int> selectedDevice() const override { return m_switches.device; }

private:
    GViewer& m_viewer;
    DebugSwitches m_switches;
    // Must stay below m_viewer and m_switches: members are initialised in order of declaration,
    // and this initialiser uses both.
    DebugPanel m_panel{m_viewer, m_switches};
    DebugLog m_log{m_switches};
    StatesPanel m_states{m_switches};
};

} // namespace tessarine::viewer
