#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {
class GHiddenHint;
class GHiddenList;
class GHiddenObject;
class Random;
} // namespace tessarine::viewer

namespace tessarine::viewer::hidden {

/// What an action starts from.
struct HintContext {
    /// The objects that can be seen and found now, and the one of them that the hint has chosen, if any.
    std::vector<GHiddenObject*> candidates;
    GHiddenObject* target = nullptr;
    /// The object that shows the hint; may be null.
    GObject* display = nullptr;
};

/// One way of helping the player. It is made from its element of the hint, and used again for every request.
class GAction {
public:
    enum class Progress { Failed, Running, Done };

    explicit GAction(GHiddenHint& hint) : m_hint(hint) {}
    virtual ~GAction() = default;

    [[nodiscard]] virtual Progress begin(const HintContext& context) = 0;
    /// One frame of an action that runs. True when it is over; `end` follows.
    [[nodiscard]] virtual bool timer(float dt) = 0;
    /// Puts back what the action has changed.
    virtual void end() {}
    /// The objects that are left have changed.
    virtual void setTargets(const std::vector<GHiddenObject*>& /*objects*/) {}
    /// The screen is left, or the hint starts afresh, whether the action runs or not.
    virtual void leave() {}

    /// Whether the stage is to move before it begins.
    [[nodiscard]] virtual bool usesScene() const { return true; }
    /// Whether the clock of the game stands still from the request to the end.
    [[nodiscard]] virtual bool holdsClock() const { return false; }
    /// Whether the hint's state "end" ends it.
    [[nodiscard]] virtual bool endsOnRequest() const { return false; }

protected:
    static constexpr float kUsualShowTimeMs = 2000;
    static constexpr float kUsualLongTimeMs = 30'000;
    static constexpr float kUsualSparkTimeMs = 1000;
    static constexpr float kUsualSparkSpeed = 700;

    [[nodiscard]] GHiddenHint& hint() const { return m_hint; }
    [[nodiscard]] GHiddenList* list() const;
    [[nodiscard]] Random& random() const;
    [[nodiscard]] GObject* objectOf(const GData& element, std::string_view key) const;
    /// Puts an object, if there is one, into a state.
    void tell(GObject* object, std::string_view state) const;
    /// Lead the light of the effect around the objects: to a point of the screen, and a part of the way there.
    void aimLight(GVec2f point) const;
    void moveLight(float share) const;

private:
    GHiddenHint& m_hint;
};

/// Measures the time of one phase of an action, in milliseconds.
class Stopwatch {
public:
    void restart() { m_elapsed = 0; }
    /// Adds a frame, and tells whether that much time has passed.
    [[nodiscard]] bool passes(float duration, float dt) { return !((m_elapsed += dt) < duration); }
    [[nodiscard]] float elapsed() const { return m_elapsed; }

private:
    float m_elapsed = 0;
};

/// In milliseconds, for a speed in pixels per second. Without a speed it takes no time.
[[nodiscard]] inline float travelTime(GVec2f way, float speed) {
    return speed > 0 ? way.length() * kMillisecondsPerSecond / speed : 0;
}

} // namespace tessarine::viewer::hidden
