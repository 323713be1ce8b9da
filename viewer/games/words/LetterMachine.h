#pragma once

#include "viewer/core/script/GMachine.h"

namespace tessarine::viewer::words {

/// A copy of the designer's letter machine, which moves one letter. Its scripts "select", "unselect" and "swap" keep
/// the game waiting until they have run out or entered the state "end".
class LetterMachine : public GMachine {
public:
    enum class Mode { Idle, Selected, Unselected, Held, Dragged, Flying, Correct };

    using GMachine::GMachine;

    void timer(float dt) override;

    [[nodiscard]] Mode mode() const { return m_mode; }
    void setMode(Mode mode);
    /// Flies along a spline with this key.
    void fly(const std::string& key);
    [[nodiscard]] bool isBusy() const { return m_awaited && running; }
    [[nodiscard]] bool isChosen() const {
        return m_mode == Mode::Selected || m_mode == Mode::Held || m_mode == Mode::Dragged;
    }

    /// A hint has selected it, not the player.
    bool isHint = false;

protected:
    int enterNamedState(std::string_view name, GObject* sender) override;

private:
    Mode m_mode = Mode::Idle;
    bool m_awaited = false;
};

} // namespace tessarine::viewer::words
