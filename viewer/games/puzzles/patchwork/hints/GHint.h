#pragma once

#include "viewer/games/puzzles/patchwork/portion/Portion.h"

namespace tessarine::viewer::patchwork {

/// One run of a patchwork's hint. It works one portion as the player would, who has to wait meanwhile.
class GHint {
public:
    virtual ~GHint() = default;

    virtual void timer(float dt) = 0;
    virtual void draw(IGRender& render) const = 0;
    /// Ends it at once.
    virtual void stop() = 0;
    [[nodiscard]] virtual bool isActive() const = 0;
    /// Whether another one can take its place, or else has to wait.
    [[nodiscard]] virtual bool isReplaceable() const = 0;

protected:
    /// Chooses a portion that is seen in the table, or else a free one. There may be none.
    GHint(GPatchwork& game, std::string_view pauseKey);

    /// A point on the portion near the given one, both in the coordinates of its parent.
    [[nodiscard]] GVec2f grabPoint(GVec2f near, int reach) const;
    void beginPause() { m_pauseLeft = m_pause; }
    /// Tells whether the pause is over.
    bool waitOut(float dt) { return (m_pauseLeft -= dt) < 0; }

    GPatchwork& m_game;
    Handle<Portion> m_portion;

private:
    float m_pause;
    float m_pauseLeft = 0;
};

} // namespace tessarine::viewer::patchwork
