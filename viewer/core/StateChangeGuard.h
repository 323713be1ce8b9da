#pragma once

#include <optional>

namespace tessarine::viewer {

class GObject;

/// Stops state changes that set each other off without end.
class StateChangeGuard {
public:
    static constexpr int kDeepest = 256;

    /// One change in progress. False when it must not happen.
    class Level {
    public:
        /// By name if there is no code.
        Level(StateChangeGuard& guard, const GObject& object, std::optional<int> code = {});
        ~Level();
        Level(const Level&) = delete;
        Level& operator=(const Level&) = delete;
        explicit operator bool() const { return !m_guard.m_stopped; }

    private:
        friend StateChangeGuard;
        StateChangeGuard& m_guard;
        const GObject& m_object;
        const Level* m_outer;
        std::optional<int> m_code;
    };

    /// Whether one of this object's is in progress.
    [[nodiscard]] bool isChanging(const GObject& object) const;
    /// Whether the present one was set off by the same one of the same object, as when somebody who is told of its end
    /// ends it in turn.
    [[nodiscard]] bool isRepeated() const;

private:
    const Level* m_innermost = nullptr;
    /// A change by name usually makes one by code, so the two are counted apart.
    int m_depth[2] = {};
    /// Holds until the whole chain has unwound, or a loop that branches would still run for ages.
    bool m_stopped = false;
};

} // namespace tessarine::viewer
