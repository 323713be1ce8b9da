/*
 * Builds and runs the commands of a machine's state that take time. Those that go by the clock
 * derive from `Wait`, which turns elapsed time into progress up to 1 and hands it to `show`;
 * `Click` and `Drag` answer the pointer instead. An operation that returns true reports its
 * process as done. Goals and durations are read from the command once, at the start, so rewriting
 * the command later does not reach a running process.
 */
#include "viewer/core/script/Process.h"

#include "viewer/core/Engine.h"
#include "viewer/core/motion/GSpline.h"
#include "viewer/core/script/GMachine.h"

#include <algorithm>
#include <limits>

namespace tessarine::viewer {
namespace {

/// Without what a pin adds.
GVec2f placeOf(const GMachine& machine) {
    // Reads the parameters and not `position()`, which includes the pin. `Move` writes its results
    // back through the same two fields, so start and goal are in the same terms.
    return {toFloat(machine.getParam("x")), toFloat(machine.getParam("y"))};
}

/// Done after its time, and does nothing else.
class Wait : public Process {
public:
    Wait(const GData& command, float duration) : Process(command), m_duration(duration) {}

    bool isTimed() const override { return true; }
    bool advance(GMachine& machine, float dt) override {
        m_elapsed += dt;
        const bool over = m_elapsed >= m_duration;
        // Passing 1 at the end lands exactly on the goal however far the last frame overshoots,
        // and avoids dividing by a duration of 0. With an infinite duration the progress stays 0
        // and the wait never ends.
        show(machine, over ? 1 : m_elapsed / m_duration);
        return over;
    }

private:
    virtual void show(GMachine& /*machine*/, float /*progress*/) {}

    float m_duration;
    float m_elapsed = 0;
};

/// One value on its way, when the command gives it a goal.
class Change {
public:
    // The offset is added to the goal, or to the start value when there is no goal. From 100, an
    // offset of 50 leads to 150; with a goal of 200 as well, it leads to 250.
    Change(const GData& command, float from, std::string_view goalKey, std::string_view offsetKey = {})
        : m_from(from), m_to(command.getFloat(goalKey, from) + command.getFloat(offsetKey)),
          m_given(command.has(goalKey) || command.has(offsetKey)) {}

    explicit operator bool() const { return m_given; }
    // Returns the goal itself at the end, so that no rounding is left over from the interpolation.
    [[nodiscard]] float at(float progress) const { return progress < 1 ? m_from + (m_to - m_from) * progress : m_to; }

private:
    float m_from;
    float m_to;
    bool m_given;
};

// Changes over time those values that the command names and leaves the others alone, so moves of
// different values can run side by side. Start values are taken from the machine when the process
// is built.
class Move : public Wait {
public:
    Move(const GMachine& machine, const GData& command, bool accelerating)
        : Wait(command, command.getFloat("tm")), m_x(command, placeOf(machine).x, "tx", "dx"),
          m_y(command, placeOf(machine).y, "ty", "dy"), m_angle(command, machine.angle, "ang"),
          m_alpha(command, machine.alpha(), "al"), m_scaleX(command, machine.sx(), "sx"),
          m_scaleY(command, machine.sy(), "sy"), m_accelerating(accelerating) {}

private:
    void show(GMachine& machine, float progress) override {
        // Squaring gives an even acceleration from rest: half of the time covers a quarter of the
        // way, and 1 stays 1, so the goal is still met.
        if (m_accelerating)
            progress *= progress;
        if (m_x)
            machine.setField("x", m_x.at(progress));
        if (m_y)
            machine.setField("y", m_y.at(progress));
        if (m_angle)
            machine.angle = m_angle.at(progress);
        if (m_alpha)
            machine.setAlpha(m_alpha.at(progress));
        if (m_scaleX)
            machine.setScaleX(m_scaleX.at(progress));
        if (m_scaleY)
            machine.setScaleY(m_scaleY.at(progress));
    }

    Change m_x, m_y, m_angle, m_alpha, m_scaleX, m_scaleY;
    bool m_accelerating;
};

class FollowSpline : public Wait {
public:
    FollowSpline(const GData& command, GBreakedSpline path)
        : Wait(command, command.getFloat("tm")), m_path(std::move(path)), m_length(m_path.length()) {}

private:
    void show(GMachine& machine, float progress) override {
        // Distance along the path grows evenly with time. The end takes the last knot itself,
        // which needs a path that is not empty; `startSpline` sees to that.
        const GVec2f place = progress < 1 ? m_path.pointAtDistance(m_length * progress, GBreakedSpline::Pace::Even).pos
                                          : m_path.knots().back().pos;
        machine.setField("x", place.x);
        machine.setField("y", place.y);
    }

    // Has to be declared before the length, which is measured on this member after the path has
    // been moved into it.
    GBreakedSpline m_path;
    float m_length;
};

class Click : public Process {
public:
    using Process::Process;
    bool press(GMachine&, GVec2f) override { return true; }
};

// Lets the pointer pull the machine within limits. Dragging never finishes the process; letting go
// does, if there is a state to go on to.
class Drag : public Process {
public:
    explicit Drag(const GData& command)
        : Process(command), m_low{command.getFloat("x1", -kFar), command.getFloat("y1", -kFar)},
          m_high{command.getFloat("x2", kFar), command.getFloat("y2", kFar)},
          m_centred(command.getBool("piv", true)), m_told{command.getInt("obj", kNoId), command.getStr("st")} {}

    bool press(GMachine& machine, GVec2f point) override {
        // Shared by everything under the same press. A machine yields if the current follower lies
        // inside it, and otherwise takes the follower's place.
        Handle<GObject>& follower = machine.engine().press.follower;
        // Of those that can be dragged, the innermost is.
        m_held = follower == &machine || !(follower && follower->isWithin(machine));
        if (m_held)
            follower = &machine;
        // The distance from pointer to machine at the press, kept while dragging so that the
        // machine does not jump under the pointer. A centred one has none and goes to the pointer.
        m_grab = m_centred ? GVec2f() : machine.position() - point;
        return false;
    }

    bool drag(GMachine& machine, GVec2f point) override {
        const GVec2f from = machine.position();
        // The limits are pinned where the machine is.
        const GVec2f pin = from - placeOf(machine);
        // A limit that the command leaves out is infinite and stays so with the pin added, so that
        // side is open.
        const GVec2f low = m_low + pin;
        const GVec2f high = m_high + pin;
        // Limits that meet keep it still.
        if (m_held && low.x < high.x)
            machine.x = std::clamp(point.x, low.x, high.x) + m_grab.x;
        // The axes are checked apart, so a machine may slide along one and be fixed on the other.
        // The check also keeps `std::clamp` from getting a low limit above the high one, which is
        // undefined.
        if (m_held && low.y < high.y)
            machine.y = std::clamp(point.y, low.y, high.y) + m_grab.y;
        const bool hasMoved = machine.position() != from;
        // The other object is told only when the position has really changed, not at each pointer
        // event.
        if (GObject* told = hasMoved && !m_told.state.empty() ? machine.target(m_told.objectId) : nullptr)
            told->state(m_told.state, &machine);
        return false;
    }

    // Clears the hold in any case. Without a next state the process stays, ready for another drag.
    bool release() override { return std::exchange(m_held, false) && !go.empty(); }

private:
    static constexpr float kFar = std::numeric_limits<float>::infinity();

    GVec2f m_low;
    GVec2f m_high;
    bool m_centred;
    StateTarget m_told;
    GVec2f m_grab;
    bool m_held = false;
};

} // namespace

std::unique_ptr<Process> startWait(GMachine&, const GData& command) {
    return std::make_unique<Wait>(command, command.getFloat("tm"));
}

std::unique_ptr<Process> startMove(GMachine& machine, const GData& command) {
    return std::make_unique<Move>(machine, command, false);
}

std::unique_ptr<Process> startPhys(GMachine& machine, const GData& command) {
    return std::make_unique<Move>(machine, command, true);
}

std::unique_ptr<Process> startSpline(GMachine&, const GData& command) {
    GBreakedSpline path;
    path.fromString(command.getStr("key"));
    return path.count() < 2 ? nullptr : std::make_unique<FollowSpline>(command, std::move(path));
}

std::unique_ptr<Process> startClip(GMachine& machine, const GData& command) {
    GClip& clip = machine.clip;
    // The resource is set before the frames are counted, since the duration is that of the new
    // clip: 10 frames of 0.1 make a wait of 1. A looping clip waits forever, so its "go" is not
    // reached by time.
    clip.setRes(command.getInt("res"));
    clip.loop = command.getBool("loop");
    const float pass = static_cast<float>(clip.getFrameCount()) * clip.frameTime;
    return std::make_unique<Wait>(command, clip.loop ? std::numeric_limits<float>::infinity() : pass);
}

std::unique_ptr<Process> startClick(GMachine&, const GData& command) {
    return std::make_unique<Click>(command);
}

std::unique_ptr<Process> startDrag(GMachine&, const GData& command) {
    return std::make_unique<Drag>(command);
}

} // namespace tessarine::viewer
