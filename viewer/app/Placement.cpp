/*
 * Computes where a layout lies in the window and shifts pinned objects so that they keep their
 * distance from an edge. chooseDeviceProfile picks a profile, placeLayout turns it into a scale
 * and an origin, and alignScreenObjects uses both to set the visible area and the pin offsets. The
 * scale has to be final before anything is centred or pinned, since both depend on the scaled
 * size.
 */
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
    // Without a usable range of aspects the profile must match the window's size exactly, upright
    // or turned.
    if (from <= 0 || to <= 0) {
        const GVec2f size{profile.getFloat("w", -1), profile.getFloat("h", -1)};
        return size == window || size == GVec2f{window.y, window.x};
    }
    const float aspect = std::max(window.x, window.y) / std::min(window.x, window.y);
    // The longer side is divided by the shorter, so 1920x1080 and 1080x1920 both give 1.78. The
    // range excludes its end: of two profiles for 1.3 to 1.6 and 1.6 to 1.8, only the second takes
    // 1.6.
    return from == to ? std::abs(from - aspect) < kAspectTolerance : from <= aspect && aspect < to;
}

GVec2f centred(const Placement& placed) {
    return {(placed.window.x - placed.area().w) / 2, (placed.window.y - placed.area().h) / 2};
}

void placeWhole(Placement& placed, int mode, GVec2f fit) {
    // For a window of 1600x900 and a layout of 800x600, `fit` is (2, 1.5). Fitting takes 1.5 and
    // leaves 200 pixels free on the left and right; filling takes 2 and puts the origin at y =
    // -150. Other modes keep the profile's scale.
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
    // An axis without a scale follows the other one if that is fitted, which keeps the
    // proportions, or else stays at 1.
    if (scale.x == 0)
        scale.x = fitsY ? scale.y : 1;
    if (scale.y == 0)
        scale.y = fitsX ? scale.x : 1;
    if (profile.getBool("autoPosX"))
        placed.origin.x = centred(placed).x;
    if (profile.getBool("autoPosY"))
        placed.origin.y = centred(placed).y;
}

/// How far, in layout pixels, the pin at the start or the end of an axis takes an object from where the scale alone
/// would put it. `place` and the extent from `low` to `high` around it are as designed.
float pinOffset(float GVec2f::*axis, Pin pin, float place, float low, float high, const Placement& placed,
                bool toLayoutEdges) {
    const float window = placed.window.*axis;
    const float layout = placed.layout.*axis;
    const float scale = placed.scale.*axis;
    const float origin = placed.origin.*axis;
    const float start = toLayoutEdges ? std::max(0.0F, origin) : 0;
    const float end = toLayoutEdges ? std::min(window, origin + scale * layout) : window;
    // Keeps the designed gap in unscaled pixels. With place 50, low -20, scale 2 and no origin,
    // pinned is 70: the object's edge, now 40 before it, lies at 30 as designed. The offset is (70
    // - 100) / 2 = -15. The outer max and min keep the place itself inside the window.
    const float pinned = pin == Pin::Start ? std::max(0.0F, start + place - (scale - 1) * low)
                                           : std::min(window, end + place - layout - (scale - 1) * high);
    return (pinned - place * scale - origin) / scale;
}

/// The scale in which an object is seen while it is open: a script may have shrunk it to nothing for now. A scene is as
/// the player has zoomed it.
GVec2f openScale(const GObject& object) {
    const bool isZoomed = object.getType() == TypeCode::Stage;
    const float x = isZoomed ? object.sx() : object.getParamFloat("sx");
    const float y = isZoomed ? object.sy() : object.getParamFloat("sy");
    const GVec2f around = object.carrier() ? openScale(*object.carrier()) : GVec2f{1, 1};
    // Zero counts as 1 at each level, so the result can be divided by.
    return {(x != 0 ? x : 1) * around.x, (y != 0 ? y : 1) * around.y};
}

} // namespace

int chooseDeviceProfile(const GDataGroup& profiles, GVec2f window, int fallback) {
    const auto found = std::ranges::find_if(profiles, [&](const GDataPtr& profile) { return suits(*profile, window); });
    // The first match wins, so the order of the profiles matters. The result is not checked
    // against the length of the list; applyDeviceProfile does that.
    return found != profiles.end() ? static_cast<int>(found - profiles.begin()) : std::max(fallback, 0);
}

Placement placeLayout(const GData* profile, GVec2f window, GVec2f layout) {
    Placement placed{window, layout};
    if (!profile)
        return placed;
    placed.device = {profile->getFloat("w", -1), profile->getFloat("h", -1)};
    placed.origin = {profile->getFloat("x"), profile->getFloat("y")};
    placed.scale = {profile->getFloat("sx"), profile->getFloat("sy")};
    // Both sides of `layout` must be above zero here, as they divide.
    const GVec2f fit{(placed.device.x > kSmallestDevice ? placed.device.x : window.x) / layout.x,
                     (placed.device.y > kSmallestDevice ? placed.device.y : window.y) / layout.y};
    if (const int mode = profile->getInt("auto"); mode > 0)
        placeWhole(placed, mode, fit);
    else
        placeByAxis(placed, *profile, fit);
    return placed;
}

void alignScreenObjects(GScreen& screen, const Placement& placed, bool toLayoutEdges) {
    screen.visibleArea = {-placed.origin.x / placed.scale.x, -placed.origin.y / placed.scale.y,
                          placed.window.x / placed.scale.x, placed.window.y / placed.scale.y};
    const auto placeOf = [](GObject* object) {
        return object->parentToScreen({object->getParamFloat("x"), object->getParamFloat("y")});
    };
    const std::vector<GObject*> objects = screen.descendants();
    // Old offsets go before any place is measured; otherwise a second call would build on the
    // first.
    for (GObject* object : objects)
        object->setPinOffset({});
    std::vector<GVec2f> places;
    std::ranges::transform(objects, std::back_inserter(places), placeOf);
    for (std::size_t i = 0; i < objects.size(); ++i) {
        GObject& object = *objects[i];
        if (object.alHor <= Pin::None && object.alVer <= Pin::None)
            continue;
        const GVec2f scale = openScale(object);
        // An image lies around its origin.
        const GRectf box =
            object.clip.hasImage() ? GRectf{-object.w / 2, -object.h / 2, object.w, object.h} : object.box();
        // A negative scale mirrors the object and swaps its sides. The braces matter: this form of
        // std::minmax returns values, the one with two arguments would return references to
        // temporaries.
        const auto [left, right] = std::minmax({box.x * scale.x, box.right() * scale.x});
        const auto [top, bottom] = std::minmax({box.y * scale.y, box.bottom() * scale.y});
        // A pin may have moved what carries it, which comes before it.
        const GVec2f carried = placeOf(&object) - places[i];
        const auto offset = [&](float GVec2f::*axis, Pin pin, float low, float high) {
            const bool isPinned = pin == Pin::Start || pin == Pin::End;
            const float place = places[i].*axis;
            return isPinned ? pinOffset(axis, pin, place, low, high, placed, toLayoutEdges) - carried.*axis : 0;
        };
        const GVec2f around = openScale(*object.carrier());
        object.setPinOffset({offset(&GVec2f::x, object.alHor, left, right) / around.x,
                             offset(&GVec2f::y, object.alVer, top, bottom) / around.y});
    }
}

} // namespace tessarine::viewer
