/*
 * Draws the debug texts straight onto the finished picture through the renderer, without widgets.
 * Each block is a column that moves its own position down after every line. drawDebugInfo()
 * chooses between the statistics and the console log, then adds the info line and the focus lines,
 * while drawHelp() paints a box of its own. Nothing is kept between frames: all values are read
 * from the player, the engine and the switches at the time of drawing.
 */
#include "viewer/app/debug/DebugOverlays.h"

#include "viewer/app/GViewer.h"
#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer {
namespace {

/// A column of lines.
struct Lines {
    GVec2f at;
    float pitch;
    int fontSize;

    void draw(IGRender& render, std::string_view text) {
        render.setFontSize(fontSize);
        render.drawText(trimmed(text), at.x, at.y);
        // Moves on even if the text was blank, so rows keep their places.
        at.y += pitch;
    }
};

void drawStatsOverlay(IGRender& render, const Player& player) {
    const AtlasLoader& loader = player.engine.images.loader();
    const std::string& screen = player.screenLoader.screenName();
    // The percentage is 0 while nothing is queued, which avoids a division by zero.
    Lines heading{.at = {10, 54}, .pitch = 26, .fontSize = 12};
    heading.draw(render,
                 formatText("Loading... screen: %s ;  %3d %%  (img = %3d of %3d) errs=%d",
                            screen.empty() ? "???" : screen.c_str(),
                            loader.queuedCount() > 0 ? kPercent * loader.loadedCount() / loader.queuedCount() : 0,
                            loader.loadedCount(), loader.queuedCount(), static_cast<int>(player.errors.size())));
    heading.draw(render, "Render:");

    // One row for each load step, with its slowest time and the file that took it. The column
    // stands to the right of the counters, which start at x 12.
    Lines steps{.at = {360, 75}, .pitch = 25, .fontSize = 12};
    for (const auto& step : loader.loadSteps())
        steps.draw(render, formatText("%3d:%s-%s", step.slowestMs, step.step, step.slowestFile.c_str()));

    const RenderStatistics counted = render.statistics();
    Lines counters{.at = {12, 100}, .pitch = 20, .fontSize = 12};
    counters.draw(render, formatText("textures:%d, max: %d,", counted.liveTextures, counted.maxLiveTextures));
    counters.draw(render, formatText("imPerLastFrame:%d, max: %d,", counted.lastQuads, counted.maxQuads));
    counters.draw(render, formatText("imBatchPerLastFrame:%d, max: %d,", counted.lastDrawCalls, counted.maxDrawCalls));
    // Each switch of texture starts a batch.
    counters.draw(render,
                  formatText("textureSwitchesPerFrameCount:%d, max: %d", counted.lastDrawCalls, counted.maxDrawCalls));
}

void drawConsoleLog(IGRender& render) {
    constexpr std::size_t kTooManyLines = 40;
    constexpr std::size_t kLinesAtEachEnd = 10;
    const std::vector<std::string>& console = consoleLines();
    Lines lines{.at = {5, 38}, .pitch = 18, .fontSize = 10};
    for (std::size_t i = 0; i < console.size(); ++i) {
        // Shortens a long log to its two ends. With 45 lines it draws 0 to 9, then "...", then
        // jumps to 35 and draws up to 44. With 39 lines nothing is left out. As the jump needs at
        // least 40 lines, it cannot go backwards or repeat a line.
        if (i == kLinesAtEachEnd && console.size() >= kTooManyLines) {
            lines.draw(render, "...");
            i = console.size() - kLinesAtEachEnd;
        }
        lines.draw(render, console[i].empty() ? "????" : console[i]);
    }
}

std::string infoLine(GViewer& viewer, const DebugSwitches& switches) {
    constexpr int kDefaultFps = 60;
    const Player& player = viewer.player();
    std::string line;
    // Each part is added only if its switch is on, and the parts share one line. With all of them
    // off the result is empty and the caller draws nothing.
    if (const GOptions* options = viewer.engine().options(); switches.statsShown)
        line += formatText("f: %.0f d: %d  ", viewer.fps(), options ? options->desiredFps() : kDefaultFps);
    if (const GVec2f mouse = viewer.mousePosition(); switches.mouseInfoShown) {
        // Before there is a current screen, the local position equals that of the pointer.
        const GVec2f local = player.currentScreen ? player.currentScreen->globalToLocal(mouse) : mouse;
        line += formatText("m: %3.0f,%3.0f l: %3.0f,%3.0f  ", mouse.x, mouse.y, local.x, local.y);
    }
    if (const Placement& placed = player.placement; switches.deviceInfoShown) {
        line += formatText("W: %3.0fx%3.0f  L: %3.0fx%3.0f D: %3.0fx%3.0f  S: %3.2fx%3.2f", placed.window.x,
                           placed.window.y, placed.layout.x, placed.layout.y, placed.device.x, placed.device.y,
                           placed.scale.x, placed.scale.y);
    }
    return line;
}

// Accepts null, as nothing may be hovered or touched.
std::string describe(const GObject* object) {
    return object ? formatText("%s %s(%d)", object->getParamStr("type").c_str(), object->name().c_str(), object->id())
                  : " (-1)";
}

} // namespace

void drawDebugInfo(IGRender& render, GViewer& viewer, const DebugSwitches& switches) {
    const Engine& engine = viewer.engine();
    // Set once for all blocks below, since none of them changes the colour.
    render.setColor(switches.panelColor());
    // The statistics take the place of the console log. Without them, the log is drawn only as
    // long as the player has no errors.
    if (switches.statsShown)
        drawStatsOverlay(render, viewer.player());
    else if (viewer.player().errors.empty())
        drawConsoleLog(render);
    if (const std::string info = infoLine(viewer, switches); !info.empty())
        Lines{.at = {20, 40}, .pitch = 0, .fontSize = 16}.draw(render, info);
    // This switch lives in the engine and not among the others, so it works with all of them off.
    if (engine.showFrames) {
        Lines focus{.at = {100, 40}, .pitch = 24, .fontSize = 16};
        focus.draw(render, formatText("Focus over obj: %s cursor: %d", describe(engine.hovered()).c_str(),
                                      engine.cursor.index));
        focus.draw(render, "Focus obj: " + describe(engine.press.touched()));
    }
}

void drawHelp(IGRender& render) {
    constexpr float kSide = 200;
    constexpr IGColor kPaper = IGColor::fromRgb(0xFFFFE6);
    constexpr IGColor kShadow = IGColor::fromRgb(0x808080);
    constexpr IGColor kKeyColor = IGColor::fromRgb(0x800000);
    constexpr IGColor kTextColor = IGColor::fromRgb(0x000080);
    constexpr std::pair<const char*, const char*> kKeys[] = {
        {"F1", ": help"}, {"F2", ": options"}, {"S", ": states"},  {"F", ": frames"}, {"V", ": verbose"},
        {"T", ": fps"},   {"M", ": mouse"},    {"D", ": devices"}, {"R", ": reload"}, {"space", ": pause"}};
    render.setRGB(kPaper);
    render.drawStateRect(0, 0, kSide, kSide);
    render.setHighlight(kBlack);
    render.drawRectFrame(0, 0, kSide, kSide);
    // Two lines, one unit outside the right and the lower edge, make the shadow.
    render.setHighlight(kShadow);
    render.drawLine3D(kSide + 1, 1, 0, kSide + 1, kSide + 1, 0);
    render.drawLine3D(1, kSide + 1, 0, kSide + 1, kSide + 1, 0);
    // Keys and texts are separate columns with equal start and pitch, so each pair stays on one
    // row. Ten rows from 32 at a pitch of 16 end at 176, inside the box of 200. A longer list
    // needs a larger kSide.
    Lines keys{.at = {10, 32}, .pitch = 16, .fontSize = 12};
    Lines texts{.at = {106, 32}, .pitch = 16, .fontSize = 12};
    for (const auto& [key, text] : kKeys) {
        render.setColor(kKeyColor);
        keys.draw(render, key);
        render.setColor(kTextColor);
        texts.draw(render, text);
    }
}

} // namespace tessarine::viewer
