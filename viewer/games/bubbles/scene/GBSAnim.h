#pragma once

#include "viewer/games/bubbles/rules/field/GBSField.h"
#include "viewer/games/bubbles/scene/GBSRes.h"

#include <memory>

namespace tessarine::viewer::bubbles {

class Scenery;

/// What a special bubble does while play waits. The effects that it starts outlive it by themselves.
class GBSAnim {
public:
    struct Stage {
        GBSField& field;
        Scenery& scenery;
        const GBSRes& resources;
    };

    /// `block` is the game's group with the animation's times.
    GBSAnim(Stage stage, const char* block);
    virtual ~GBSAnim() = default;

    /// One step. False when play may go on.
    bool step() {
        m_time += kStepMs;
        return advance();
    }
    /// The bubble that it has taken out of the field, if any.
    [[nodiscard]] virtual const GBSBubble* carried() const { return nullptr; }
    /// The picture that it lends to a bubble, if any.
    [[nodiscard]] virtual const GClip* pictureOf(const GBSBubble&) const { return nullptr; }

protected:
    [[nodiscard]] virtual bool advance() = 0;

    [[nodiscard]] int number(const char* key, int fallback = 0) const;
    /// Milliseconds, of which no wait has more than an hour.
    [[nodiscard]] int duration(const char* key) const;
    [[nodiscard]] GClip clipOf(const char* key) const;
    /// Takes the bubble out of its cell.
    [[nodiscard]] GBSBubble lift(Cell cell) const;
    void playSound(BSFunc kind) const;
    /// For the block's "tlf" unless told otherwise.
    void startEffect(BSFunc kind, Cell cell, std::optional<int> lifeMs = {}) const;

    GBSField& m_field;
    Scenery& m_scenery;
    int m_time = 0;

private:
    const GBSRes& m_resources;
    const char* m_block;
};

/// The animations that run, in the order of their start.
class Animations {
public:
    explicit Animations(GBSAnim::Stage stage) : m_stage(stage) {}

    template <typename Animation, typename... Arguments>
    void start(Arguments... arguments) {
        m_running.push_back(std::make_unique<Animation>(m_stage, arguments...));
    }
    void step() {
        std::erase_if(m_running, [](const auto& each) { return !each->step(); });
    }
    void clear() { m_running.clear(); }
    [[nodiscard]] bool empty() const { return m_running.empty(); }
    [[nodiscard]] const std::vector<std::unique_ptr<GBSAnim>>& running() const { return m_running; }

private:
    GBSAnim::Stage m_stage;
    std::vector<std::unique_ptr<GBSAnim>> m_running;
};

} // namespace tessarine::viewer::bubbles
