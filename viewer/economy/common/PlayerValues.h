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

    /// Belongs to each load. `key` names the child in which the object keeps its values. When a script deletes that,
    /// the player begins anew.
    void noteLoad(const std::string& key = {}) {
        m_hasChanged = areAnothers() || m_hasChanged;
        m_player.follow(m_engine);
        const GDataGroup own = element().findGroup(key);
        m_own = own.empty() ? nullptr : own.front();
        m_loaded = true;
    }
    [[nodiscard]] bool loaded() const { return m_loaded; }
    /// Whose values were loaded last.
    [[nodiscard]] const KnownPlayer& player() const { return m_player; }
    /// Whether what was loaded last is not the current player's, or not any more. It must not be written then.
    [[nodiscard]] bool areAnothers() {
        return m_player.hasChanged(m_engine) || (m_own && element().findChild(m_own->tag()) != m_own.get());
    }
    /// Tells once that another player's values have been loaded, and are to be shown.
    [[nodiscard]] bool takeChange() { return std::exchange(m_hasChanged, false); }

private:
    const Engine& m_engine;
    const GDataPtr m_unsaved = std::make_shared<GData>();
    KnownPlayer m_player;
    GDataPtr m_own;
    bool m_loaded = false;
    bool m_hasChanged = false;
};

} // namespace tessarine::viewer::economy
