#pragma once

#include "viewer/core/GClip.h"
#include "viewer/widgets/motion/flyer/FlyerSettings.h"

#include <string_view>
#include <vector>

namespace tessarine::viewer {

class GFlyer;
class Random;

/// Keeps a flyer's pool of particles and moves them. A subclass says what they look like.
class GPerformer {
public:
    /// A slot of the pool.
    struct Flyer {
        GClip clip;
        GVec2f pos;
        GVec2f velocity;
        float age = 0;
        float angle = 0;
        float alpha = 0;
        bool alive = false;
    };

    explicit GPerformer(GFlyer& owner);
    virtual ~GPerformer() = default;

    /// Reads the settings again and starts with an empty pool.
    void reset();
    /// What has not flown out will be born again.
    void clear() {
        m_pool = {};
        m_born -= std::exchange(m_alive, 0);
    }
    /// Counts the births from the first one on.
    void countAnew() { m_born = 0; }
    /// Takes over from one with other settings.
    void goOnFrom(const GPerformer& former) {
        m_birthsOn = former.m_birthsOn;
        m_born = former.m_born - former.m_alive;
    }
    void update(float dt);
    void draw(IGRender& render);
    virtual void setText(std::string_view /*text*/) {}
    void setBirths(bool on) { m_birthsOn = on; }

    [[nodiscard]] const std::vector<Flyer>& pool() const { return m_pool; }
    [[nodiscard]] int alive() const { return m_alive; }

protected:
    /// Called on each reset; false when there is nothing to make particles of.
    [[nodiscard]] virtual bool readLooks() { return true; }
    virtual void dress(Flyer& /*particle*/) {}
    /// Sets the renderer up; false when nothing is to be drawn.
    [[nodiscard]] virtual bool beginDrawing(IGRender& render) = 0;
    /// Draws a particle that is neither turned nor scaled.
    virtual void drawAt(IGRender& render, const Flyer& particle) = 0;
    virtual void drawAtOrigin(IGRender& render, const Flyer& particle) = 0;

    GFlyer& m_owner;
    Random& m_random;

private:
    [[nodiscard]] int birthsDue(float dt);
    void birth(Flyer& particle);
    /// Where particles are born, in the coordinates that they have.
    [[nodiscard]] GVec2f origin() const;
    [[nodiscard]] GVec2f birthOffset();
    /// False once the particle has died.
    [[nodiscard]] bool fade(Flyer& particle, float dt) const;
    void move(Flyer& particle, GVec2f centre, float dt);
    /// From -1 to 1.
    [[nodiscard]] float signedRandom();
    void drawParticles(IGRender& render);
    void drawDiagnostics(IGRender& render) const;

    FlyerSettings m_settings;
    std::vector<Flyer> m_pool;
    bool m_useScale;
    bool m_onBorder;
    bool m_birthsOn = true;
    int m_alive = 0;
    std::int64_t m_born = 0;
    float m_birthClock = 0;
    /// The births that the greatest rate allows now.
    float m_allowance = 0;
    float m_startAlpha = 1;
    /// The running average of the frame time, which stands in for a frame that took too long.
    float m_smoothDt = 17;
};

} // namespace tessarine::viewer
