/*
 * Lets the pointer rub holes into the alpha channel of a private copy of an image. Entering
 * `Start` makes the copy and goes straight on to `Run`; presses and moves then lower the alpha
 * around the pointer, and a release or a lost press compares what is left with the threshold.
 * Erasing keeps m_opacity equal to the sum of the copy's alpha bytes, so that this comparison
 * needs no scan of the picture. The copy may be absent, before the start or when no image was in
 * memory, and the input handlers then leave erasing alone.
 */
#include "viewer/widgets/effects/GEraser.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/Extent.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/core/scene/GScreenLoader.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kDefaultInnerRadius = 10;
constexpr int kDefaultSoftBorder = 25;
// A share of the fully opaque picture, so 0.1 means a tenth.
constexpr float kDefaultThreshold = 0.1F;
constexpr float kOpaque = 255;

} // namespace

StateNames GEraser::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Start, "start", "Covers it anew, to be erased once more"},
        {State::Run, "run"},
        {State::Done, "done", "Sets nothing more, though it can still be erased"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GEraser::readParams() {
    // Negative radii become 0, which erase() can work with.
    m_innerRadius = static_cast<float>(std::max(getParamInt("R", kDefaultInnerRadius), 0));
    m_softBorder = static_cast<float>(std::max(getParamInt("r", kDefaultSoftBorder), 0));
    m_doneThreshold = getParamFloat("per", kDefaultThreshold);
}

void GEraser::goOn() {
    // In `Idle` there is nothing to replace yet, since start() makes the first copy.
    if (is(State::Idle) || !isAnotherGiven({"res"}))
        return;
    // Its pixels are copied at once.
    GScreenLoader::addImagesOf(*this);
    state(State::Start);
}

void GEraser::onShownAgain() {
    if (!isFrozen() && is(State::Done))
        state(State::Start);
}

void GEraser::start() {
    GObject::start();
    // Its picture may not have been loaded when another screen had it covered anew.
    if (begins() || !m_copy)
        state(State::Start);
}

void GEraser::getResources(ResourceLists& lists) {
    if (const int image = getParamInt("res", kNoId); image >= 0)
        lists.memory.push_back(image);
    GObject::getResources(lists);
}

void GEraser::enterState(int code) {
    recordState(code);
    if (is(State::Start)) {
        // The state moves on to `Run` even when no copy could be made; start() sees the missing
        // copy and tries again.
        makeWorkingCopy();
        state(State::Run);
    }
}

void GEraser::makeWorkingCopy() {
    // Dropped before the lookup, so that a failure leaves no copy instead of the former picture.
    m_copy.reset();
    Bitmap source = engine().images.getTexture(clip.res());
    if (source.empty()) {
        logMessage("\nGPaint::createMaskBitmap: - no mask in memory;\n");
        return;
    }
    m_opacity = 0;
    // Starts at the first alpha byte and advances by one whole pixel, so the colour bytes stay out
    // of the sum.
    for (std::size_t at = Bitmap::kAlpha; at < source.data.size(); at += Bitmap::kRgba)
        m_opacity += source.data[at];
    // Read before the call, because the bitmap is moved away among the same arguments, whose order
    // of evaluation is not fixed.
    const int centreX = source.width / 2;
    const int centreY = source.height / 2;
    m_copy.emplace(engine().images, std::move(source), centreX, centreY);
}

// Halves the sides as integers, just as makeWorkingCopy() does for the centre: in a picture 101
// pixels wide, x = 0 falls on column 50. The copy must exist.
GVec2f GEraser::toPixels(GVec2f point) const {
    return point + GVec2f{static_cast<float>(pixels()->width / 2), static_cast<float>(pixels()->height / 2)};
}

bool GEraser::isCoveredAt(GVec2f point) const {
    const GVec2f place = toPixels(point);
    const int column = truncateToInt(place.x);
    const int row = truncateToInt(place.y);
    return pixels()->contains(column, row) && pixels()->pixel(column, row)[Bitmap::kAlpha] > 0;
}

// Alpha drops to 0 within the inner radius and rises in a straight line across the soft border.
// With radii 10 and 25, a pixel 20 away keeps at most 10 * 255 / 25 = 102. The copy must exist.
void GEraser::erase(GVec2f point) {
    Bitmap& pixels = m_copy->pixels();
    const GVec2f centre = toPixels(point);
    const float reach = m_innerRadius + m_softBorder;
    // Clamping to the side itself suits the exclusive right and bottom ends, and leaves an empty
    // range when the brush is wholly off the picture.
    const auto within = [](float position, int side) { return std::clamp(truncateToInt(position), 0, side); };
    const int left = within(centre.x - reach, pixels.width);
    const int right = within(centre.x + reach + 1, pixels.width);
    const int top = within(centre.y - reach, pixels.height);
    const int bottom = within(centre.y + reach + 1, pixels.height);
    for (int row = top; row < bottom; ++row) {
        for (int column = left; column < right; ++column) {
            const float distance = (GVec2f{static_cast<float>(column), static_cast<float>(row)} - centre).length();
            if (distance > reach)
                continue;
            const float beyond = distance - m_innerRadius;
            // A border of 0 causes no division by zero: a pixel beyond the inner radius is then
            // beyond the reach as well and was skipped above.
            const int kept = beyond > 0 ? truncateToInt(beyond * kOpaque / m_softBorder) : 0;
            // Alpha is lowered but not raised, so a soft edge cannot restore what an earlier
            // stroke removed. The sum falls by the same difference: from 200 to 102 takes off 98.
            if (std::uint8_t& opacity = pixels.pixel(column, row)[Bitmap::kAlpha]; kept < opacity)
                m_opacity -= std::exchange(opacity, static_cast<std::uint8_t>(kept)) - kept;
        }
    }
    m_copy->update({left, top, right - left, bottom - top});
}

void GEraser::checkDone() {
    if (!m_copy || is(State::Done))
        return;
    const double whole = static_cast<double>(pixels()->width) * pixels()->height * kOpaque;
    // A picture of 100 by 50 has a whole of 1275000, so a threshold of 0.1 is met below 127500.
    // The test for 0 lets a threshold of 0 be met too.
    if (m_opacity == 0 || static_cast<double>(m_opacity) / whole < m_doneThreshold) {
        // First, since the group may lay the next one out.
        state(State::Done);
        setStateObjects("donest");
    }
}

// Tests the copy first, so a caller that gets true may use pixels() and erase().
bool GEraser::isTouchedBy(const PointerEvent& event) {
    return m_copy && takesInput() && hitTest(globalToLocal(event.pos));
}

// One corner outside the visible area is enough. Without a GScreen at the root the answer is
// false.
bool GEraser::goesOnBeyondView() {
    const auto* screen = getRoot().as<GScreen>();
    return screen && std::ranges::any_of(extentOf(*this).corners(), [&](GVec2f corner) {
               return !screen->visibleArea.contains(screen->screenToLocal(localToScreen(corner)));
           });
}

bool GEraser::mouseDn(const PointerEvent& event) {
    const bool isTouched = isTouchedBy(event);
    // Must be worked out before erase(), which clears the alpha under the pointer and would make a
    // covered spot look clean.
    const bool isRubbed =
        isTouched && !is(State::Done) && (isCoveredAt(globalToLocal(event.pos)) || !goesOnBeyondView());
    if (isTouched)
        erase(globalToLocal(event.pos));
    const bool taken = GObject::mouseDn(event);
    // The player reaches the rest of one that goes on beyond the window by dragging the scene where it is clean.
    if (Handle<GObject>& follower = engine().press.follower; isRubbed && !follower)
        follower = this;
    return taken;
}

bool GEraser::mouseMv(const PointerEvent& event) {
    if (isTouchedBy(event)) {
        // The press may have been made on another one, and its release is for that.
        engine().press.hold(*this);
        erase(globalToLocal(event.pos));
    }
    return GObject::mouseMv(event);
}

bool GEraser::mouseUp(const PointerEvent& event) {
    // Completion is tested when the press ends and not during moves, so "donest" does not fire in
    // the middle of a stroke.
    if (isTouchedBy(event))
        checkDone();
    return GObject::mouseUp(event);
}

void GEraser::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    if (m_copy) {
        const DrawScope blending(render);
        render.setAlphaMode(AlphaMode::Normal);
        engine().images.draw(m_copy->id(), 0, render);
    }
    GObject::draw(render);
}

void GEraser::sayToAll(Broadcast message) {
    // Without "memo" the copy goes when the screen is left, and the next start() covers the
    // picture anew.
    if (message == Broadcast::Leave && !getParamBool("memo"))
        m_copy.reset();
    GObject::sayToAll(message);
}

} // namespace tessarine::viewer
