#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer::economy {

/// Where an object keeps the current player's progress. A game without options keeps it until it ends.
class PlayerValues {
public:
    explicit PlayerValues(const Engine& engine) : m_engine(engine) {}

    /// Ask anew each time: the player may have changed.
    [[nodiscard]] GData& element() { return m_engine.options() ? m_engine.options()->getPlayerGroup() : m_unsaved; }

private:
    const Engine& m_engine;
    GData m_unsaved;
};

} // namespace tessarine::viewer::economy
