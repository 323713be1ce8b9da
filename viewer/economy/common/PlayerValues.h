#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer::economy {

/// Where an object keeps the current player's progress. A game without options keeps it until it ends.
class PlayerValues {
public:
    explicit PlayerValues(const Engine& engine) : m_engine(engine) {}

    /// Ask anew each time: the player may have changed.
    [[nodiscard]] GData& element() { return m_engine.options() ? m_engine.options()->getPlayerGroup() : *m_unsaved; }

    /// Belongs to each load.
    void noteLoad() {
        m_hasChanged = m_hasChanged || areAnothers();
        m_loaded = m_engine.options() ? m_engine.options()->sharedPlayerGroup() : m_unsaved;
    }
    /// Whose values were loaded last.
    [[nodiscard]] const GDataPtr& loaded() const { return m_loaded; }
    /// Whether what was loaded last is not the current player's. It must not be written then.
    [[nodiscard]] bool areAnothers() { return m_loaded && m_loaded.get() != &element(); }
    /// Tells once that another player's values have been loaded, and are to be shown.
    [[nodiscard]] bool takeChange() { return std::exchange(m_hasChanged, false); }

private:
    const Engine& m_engine;
    const GDataPtr m_unsaved = std::make_shared<GData>();
    /// Kept, so that no later player's element takes its place in memory.
    GDataPtr m_loaded;
    bool m_hasChanged = false;
};

} // namespace tessarine::viewer::economy
