#include "viewer/app/Placement.h"

#include "viewer/core/scene/GScreen.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kAspectTolerance = 0.01F;
/// A profile's size counts only above this.
constexpr float kSmallestDevice = 10;
constexpr int kAutoFit = 1;
constexpr int kAutoFill = 2;

bool suits(const GData& profile, GVec2f window) {
    const float from = profile.getFloat("aspB", -1);
    const float to = profile.getFloat("aspE", -1);
    if (from <= 0 || to <= 0) {
        const GVec2f size{profile.getFloat("w", -1), profile.getFloat("h", -1)};
        return size == window || size == GVec2f{window.y, window.x};
    }
    const float aspect = std::max(window.x, window.y) / std::min(window.x, window.y);
    return from == to ? std::abs(from - aspect) < kAspectTolerance : from <= aspect && aspect < to;
}

GVec2f centred(const Placement& placed) {
    return {(placed.window.x - placed.area().w) / 2, (placed.window.y - placed.area().h) / 2};
}

void placeWhole(Placement& placed, int mode, GVec2f fit) {
    if (mode == kAutoFit || mode == kAutoFill)
        placed.scale.x = placed.scale.y = mode == kAutoFit ? std::min(fit.x, fit.y) : std::max(fit.x, fit.y);
    if (placed.scale.x == 0 || placed.scale.y == 0) {
        const bool sized = placed.device.x > kSmallestDevice && placed.device.y > kSmallestDevice;
        placed.scale =
            sized ? GVec2f{placed.device.x / placed.window.x, placed.device.y / placed.window.y} : GVec2f{1, 1};
    }
    placed.origin = centred(placed);
}

void placeByAxis(Placement& placed, const GData& profile, GVec2f fit) {
    GVec2f& scale = placed.scale;
    const bool fitsX = profile.getBool("autoScX");
    const bool fitsY = profile.getBool("autoScY");
    scale = {fitsX ? fit.x : scale.x, fitsY ? fit.y : scale.y};
    if (scale.x == 0)
        scale.x = fitsY ? scale.y : 1;
    if (scale.y == 0)
        scale.y = fitsX ? scale.x : 1;
    if (profile.getBool("autoPosX"))
        placed.origin.x = centred(placed).x;
    if (profile.getBool("autoPosY"))
        placed.origin.y = centred(placed).y;
}

/// How far, in window pixels, a pin takes an object from where the scale alone would put it.
float pinOffset(float GVec2f::*axis, Pin pin, float place, float size, const Placement& before, const Placement& now,
                bool toLayoutEdges) {
    const float window = now.window.*axis;
    const float start = toLayoutEdges ? std::max(0.0F, now.origin.*axis) : 0;
    const float end = toLayoutEdges ? std::min(window, now.origin.*axis + now.scale.*axis * now.layout.*axis) : window;
    const float fromStart = place - before.origin.*axis;
    const float growth = (now.scale.*axis - before.scale.*axis) * size / 2;
    const float scaled = fromStart * now.scale.*axis / before.scale.*axis + now.origin.*axis;
    if (pin == Pin::Start)
        return std::max(0.0F, start + fromStart + growth) - scaled;
    if (pin == Pin::End)
        return std::min(window, end + fromStart - before.layout.*axis * before.scale.*axis - growth) - scaled;
    return 0;
}

} // namespace

int chooseDeviceProfile(const GDataGroup& profiles, GVec2f window, int fallback) {
    const auto found = std::ranges::find_if(profiles, [&](const GDataPtr& profile) { return suits(*profile, window); });
    return found != profiles.end() ? static_cast<int>(found - profiles.begin()) : std::max(fallback, 0);
}

Placement placeLayout(const GData* profile, GVec2f window, GVec2f layout) {
    Placement placed{window, layout};
    if (!profile)
        return placed;
    placed.device = {profile->getFloat("w", -1), profile->getFloat("h", -1)};
    placed.origin = {profile->getFloat("x"), profile->getFloat("y")};
    placed.scale = {profile->getFloat("sx"), profile->getFloat("sy")};
    const GVec2f fit{(placed.device.x > kSmallestDevice ? placed.device.x : window.x) / layout.x,
                     (placed.device.y > kSmallestDevice ? placed.device.y : window.y) / layout.y};
    if (const int mode = profile->getInt("auto"); mode > 0)
        placeWhole(placed, mode, fit);
    else
        placeByAxis(placed, *profile, fit);
    return placed;
}

void alignScreenObjects(GScreen& screen, const Placement& before, const Placement& now, bool toLayoutEdges) {
    screen.visibleArea = {-now.origin.x / now.scale.x, -now.origin.y / now.scale.y, now.window.x / now.scale.x,
                          now.window.y / now.scale.y};
    for (GObject* object : screen.descendants()) {
        if (object->alHor <= Pin::None && object->alVer <= Pin::None)
            continue;
        object->setPinOffset({});
        const GVec2f place = object->localToScreen();
        const float dx = pinOffset(&GVec2f::x, object->alHor, place.x, object->w, before, now, toLayoutEdges);
        const float dy = pinOffset(&GVec2f::y, object->alVer, place.y, object->h, before, now, toLayoutEdges);
        object->setPinOffset({dx / (now.scale.x * object->parent()->getAbsScaleX() / before.scale.x),
                              dy / (now.scale.y * object->parent()->getAbsScaleY() / before.scale.y)});
    }
}

} // namespace tessarine::viewer
