/*
 * Checks, if the configuration asks for it, whether presses on the pictures of hidden objects
 * reach them. run() sets the stage running, scan() lays a grid over each candidate, and probe()
 * sends a press to each point. Points whose press leaves m_hit false are gathered in m_failures
 * and written to a log at the end, after the stage has its former state back.
 */
#include "viewer/games/hiddenobject/list/HitTestScan.h"

#include "common/files/Files.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/GStage.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"
#include "viewer/media/GameConfig.h"

#include <algorithm>

namespace tessarine::viewer::hidden {
namespace {

/// The places from one edge on that lie before the other.
std::vector<float> stepsBetween(float low, float high, float step) {
    constexpr std::size_t kMostSteps = 4096;
    std::vector<float> places;
    // The limit also ends the loop where a float can no longer grow: 16777216 plus 1 is still
    // 16777216.
    for (float place = low; place < high && places.size() < kMostSteps; place += step)
        places.push_back(place);
    return places;
}

std::string logFileName(const GObject& list) {
    std::string name = formatText("hittest_%s_%d.log", list.getNameOrUnknown(), list.id());
    // Names may contain characters that separate paths: "room/1" with id 7 gives
    // "hittest_room_1_7.log".
    std::ranges::replace_if(
        name, [](char character) { return character == '/' || character == '\\' || character == ':'; }, '_');
    return name;
}

} // namespace

void HitTestScan::run(GObject& list, const std::vector<GHiddenObject*>& candidates) {
    Engine& engine = list.engine();
    // m_done is set last in the chain, so a call without candidates or without the option does not
    // use up the one scan.
    if (candidates.empty() || engine.config.getIcfInt("GHiddenList", "HitTest") != 1 || std::exchange(m_done, true))
        return;
    const auto step = [&](std::string_view key) {
        // Without an entry the step is 2. It is at least 1, because a step of 0 or less would not
        // move towards the far edge.
        return static_cast<float>(std::max(engine.config.getIcfInt("GHiddenList", key).value_or(2), 1));
    };
    GObject& stage = candidates.front()->getStage();
    const int formerState = stage.getState();
    stage.state(GStage::State::Run);
    for (const GHiddenObject* object : candidates)
        scan(stage, *object, {step("HitTestDx"), step("HitTestDy")});
    m_tested = nullptr;
    // The probes were presses without a release.
    engine.press.follower = nullptr;
    engine.press.touch(nullptr);
    stage.state(formerState);
    if (const Status written = writeFile(logFileName(list), std::exchange(m_failures, {}), Durability::Derived);
        !written)
        list.log("the hit-test log cannot be written");
}

void HitTestScan::scan(GObject& stage, const GHiddenObject& object, GVec2f step) {
    m_tested = &object;
    const GClip& picture = object.clip;
    const auto corner = [&](float x, float y) {
        return stage.screenToParent(object.localToScreen({x - picture.getDx(), y - picture.getDy()}));
    };
    // The corners lie one unit inside the picture, so that the probes do not fall on its very
    // border.
    const GVec2f one = corner(1, 1);
    const GVec2f other = corner(picture.w() - 1, picture.h() - 1);
    // For a mirrored object the corners change sides, so they are put in order before stepping
    // from low to high.
    const auto [left, right] = std::minmax(one.x, other.x);
    const auto [top, bottom] = std::minmax(one.y, other.y);
    const std::vector<float> rows = stepsBetween(top, bottom, step.y);
    for (const float x : stepsBetween(left, right, step.x)) {
        for (const float y : rows)
            probe(stage, {x, y});
        // stepsBetween() leaves out the far edge, so it is probed separately: from 0 to 5 in steps
        // of 2 the rows are 0, 2 and 4, and 5 is added here.
        probe(stage, {x, bottom});
    }
    for (const float y : rows)
        probe(stage, {right, y});
}

void HitTestScan::probe(GObject& stage, GVec2f point) {
    // Lowered before each press, or a hit at an earlier point would hide a failure at this one.
    m_hit = false;
    stage.mouseDn({point, true});
    if (!m_hit)
        m_failures += formatText("name=%s; id=%d; (%s, %s) ; fail\n", m_tested->getNameOrUnknown(), m_tested->id(),
                                 formatFixed(point.x, 1).c_str(), formatFixed(point.y, 1).c_str());
}

} // namespace tessarine::viewer::hidden
