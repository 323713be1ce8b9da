#pragma once

#include "viewer/games/bubbles/rules/field/Geometry.h"
#include "viewer/games/common/TempObjects.h"

#include <deque>
#include <functional>

namespace tessarine::viewer::bubbles {

/// All that a shooter does to the scene around it: sounds, displays, effects and groups.
///
/// Whatever can set a script off is only noted here, and happens in `deliver`, when the game has finished its step. So
/// a script that pauses, restarts or destroys the game never finds it half-way through a move. Keys name parameters of
/// the game, and one that names no object or sound does nothing.
class Scenery {
public:
    Scenery(GObject& game, Generation generation) : m_game(game), m_generation(generation) {}

    /// The field's point at the game object's origin.
    GVec2f origin;

    [[nodiscard]] GObject& game() const { return m_game; }

    void post(std::function<void()> action) { m_pending.push_back(std::move(action)); }
    void deliver();
    /// Forgets what has not been delivered, and takes the copies of effects away.
    void clear();
    void advanceEffects() { m_effects.advance(kStepMs); }

    void play(std::string_view key) const;
    void fire(const char* groups);
    void setState(const char* key, std::string state);
    /// The first generation's displays count to a value, and the second's jump.
    void show(const char* key, int value);
    /// For a new game.
    void reset(const char* key);
    void showScore(int score);

    /// Moves a linked object onto a point of the field.
    void place(GObject* object, GVec2f point) const;
    /// The same, and it enters a state.
    void playAt(const char* key, GVec2f point, const char* state = "beg");
    /// Plays a copy of a flyer or a machine there.
    void spawn(int templateId, GVec2f point, int lifeMs);
    void keepAwhile(GObject& copy) { m_effects.add(copy); }

private:
    void showOn(GObject* display, int value) const;

    GObject& m_game;
    Generation m_generation;
    std::deque<std::function<void()>> m_pending;
    TempObjects m_effects;
};

} // namespace tessarine::viewer::bubbles
