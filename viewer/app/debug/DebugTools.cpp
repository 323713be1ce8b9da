/*
 * Turns presses and keys into changes of the shared switches, the player's origin or the loaded
 * project, and passes updates and drawing on to the panel, the log and the states tool. Input
 * handlers only set the panel and help flags; draw() tests them on each call, so a change shows
 * when the next drawing comes.
 */
#include "viewer/app/debug/DebugTools.h"

#include "viewer/app/GViewer.h"
#include "viewer/app/debug/DebugOverlays.h"
#include "viewer/app/debug/IDebugger.h"
#include "viewer/app/debug/ViewerInfo.h"
#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/media/render/IGRender.h"

#include <cstdlib>

namespace tessarine::viewer {
namespace {

/// A press this near the left edge shows or hides the panel, where there is no keyboard.
constexpr float kPanelEdge = 20;
constexpr float kOriginStep = 100;

constexpr Key letter(char capital) {
    return Key::A + (capital - 'A');
}

} // namespace

DebugTools::DebugTools(GViewer& viewer) : m_viewer(viewer) {}

bool DebugTools::onMouseDown(const PointerEvent& event) {
    // A press at x = 12 flips the panel without being offered to it, yet still reaches m_states
    // and returns false. At x = 0 or x = 20 it is an ordinary press.
    if (event.pos.x > 0 && event.pos.x < kPanelEdge)
        m_switches.panelShown = !m_switches.panelShown;
    else if (m_panel.press(event))
        return true;
    m_states.onMouseDown(event.pos);
    return false;
}

void DebugTools::onKeyDown(Key key) {
    // The entries hold references, so the loop flips the switch itself. The last one lives in the
    // engine, not in m_switches.
    const std::pair<Key, bool&> toggles[] = {{Key::F1, m_switches.helpShown},
                                             {Key::F2, m_switches.panelShown},
                                             {letter('T'), m_switches.statsShown},
                                             {letter('M'), m_switches.mouseInfoShown},
                                             {letter('D'), m_switches.deviceInfoShown},
                                             {letter('S'), m_switches.statesShown},
                                             {letter('F'), m_viewer.engine().showFrames}};
    for (const auto& [toggleKey, value] : toggles) {
        if (key == toggleKey)
            value = !value;
    }
    GVec2f& origin = m_viewer.player().placement.origin;
    // The debugger is looked up for F6 alone; for other keys the pointer stays null and the chain
    // ends without effect.
    if (key == Key::Left || key == Key::Right)
        origin.x += key == Key::Left ? -kOriginStep : kOriginStep;
    else if (key == Key::Up || key == Key::Down)
        origin.y += key == Key::Up ? -kOriginStep : kOriginStep;
    else if (key == letter('R'))
        m_viewer.reloadProject();
    else if (key == letter('V'))
        showViewerInfo(m_viewer.player(), m_viewer.engine().host.userFolder());
    else if (key == letter('C'))
        m_switches.cyclePanelColour();
    else if (auto* debugger = key == Key::F6 ? m_viewer.engine().services.find<IDebugger>() : nullptr)
        debugger->connectFromConfig();
}

void DebugTools::beginUpdate() {
    // Cleared before the call, so that one request gives one simulated crash.
    if (std::exchange(m_switches.crashRequested, false))
        m_viewer.crashSimulate();
}

void DebugTools::endUpdate() {
    if (GScreen* screen = m_viewer.player().currentScreen) {
        m_log.update(*screen);
        m_states.update(*screen);
    }
}

void DebugTools::draw(IGRender& render) {
    render.setFont(0);
    drawDebugInfo(render, m_viewer, m_switches);
    if (auto* debugger = m_viewer.engine().services.find<IDebugger>())
        debugger->drawHighlight(render);
    // The panel comes after the overlays and help after the panel, so that the later ones are
    // drawn on top.
    if (m_switches.panelShown)
        m_panel.draw(render);
    if (m_switches.helpShown)
        drawHelp(render);
}

void DebugTools::onLayoutLoaded() {
    // Overwrites what the loaded layout has put in save_index. Without options or a noted count
    // nothing is changed.
    if (GOptions* options = m_viewer.engine().options(); options && m_switches.saveCount)
        options->setInt("save_index", *m_switches.saveCount);
}

} // namespace tessarine::viewer
