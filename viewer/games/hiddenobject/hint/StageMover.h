#pragma once

#include "viewer/core/scene/GStage.h"

namespace tessarine::viewer::hidden {

/// Takes the stage to where a hint can be seen, and back again. The player cannot drag it in between.
class StageMover {
public:
    explicit StageMover(const GObject& hint) : m_hint(hint) {}

    /// Reads which stage is to move, and in what time, unless one is away from its place.
    void readScene();
    [[nodiscard]] bool canMove() const { return m_stage && m_duration > 0; }
    [[nodiscard]] bool isAway() const { return m_rest.has_value(); }

    /// Sets out for the whole view, or toward the target. False when there is no way to go.
    bool moveIn(const GObject* target);
    /// Sets out for where the stage was. One that was not moved stays, for as long as the way would take.
    void moveOut();
    /// The same for a stage that has not arrived: it takes as long as it has moved.
    void turnBack();
    /// True on arrival.
    bool advance(float dt);
    /// Ends the way at once, where the stage was.
    void putBack() const;
    /// Leaves the stage where it is, and to the player.
    void release();

private:
    enum class Kind { WholeView = 0, Focus = 1 };

    [[nodiscard]] GStage::View present() const;
    [[nodiscard]] std::optional<GStage::View> goalFor(const GObject* target);
    void place(const GStage::View& view) const;

    const GObject& m_hint;
    Handle<GStage> m_stage;
    /// How the player had the stage.
    std::optional<GStage::View> m_rest;
    GStage::View m_from;
    GStage::View m_to;
    float m_duration = 0;
    float m_elapsed = 0;
};

} // namespace tessarine::viewer::hidden
