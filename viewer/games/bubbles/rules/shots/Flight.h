#pragma once

#include "viewer/games/bubbles/rules/shots/GBSPathQuery.h"

namespace tessarine::viewer::bubbles {

class Particles;

/// A shot that has come to rest.
struct Landing {
    Cell cell;
    bool hitNail = false;
};

/// Flies up to five shots along their paths and steers each into its cell.
class Flight {
public:
    static constexpr std::size_t kMostShots = 5;

    /// The gun's own bubble is the first shot.
    Flight(GBSField& field, Particles& particles, GBSBubble& gunBubble)
        : m_field(field), m_particles(particles), m_gunBubble(gunBubble), m_query(field, GBSPathQuery::Purpose::Shot) {}

    /// In pixels a step. Games in which bubbles grow back shoot slowly.
    [[nodiscard]] static float speed(bool slow);

    /// One shot for each target. The others have `spareColor` and follow when the way is clear.
    void begin(std::span<const GVec2f> targets, float speed, int spareColor);
    /// False when no shot is in the air any more.
    bool step();
    void cancel();

    /// Empty after a shot that has found no cell or has fallen out of the field.
    [[nodiscard]] const std::vector<Landing>& landings() const { return m_landings; }
    /// The shots after the first.
    [[nodiscard]] std::span<const GBSBubble> spares() const { return m_spares; }

private:
    enum class Stage { Queued, Flying, Homing, Done };
    struct Shot {
        GBSBubble* bubble = nullptr;
        Stage stage = Stage::Done;
        GVec2f target;
        float speed = 0;
        ShotPath path;
        std::size_t nextTurn = 0;
        int homingSteps = 0;
        /// From each later shot, by more than a cell.
        std::array<bool, kMostShots> apart{};

        [[nodiscard]] bool isAirborne() const { return stage == Stage::Flying || stage == Stage::Homing; }
    };

    [[nodiscard]] std::span<Shot> shots() { return std::span(m_shots).first(m_count); }
    void launchNext();
    void aim(Shot& shot, GVec2f direction);
    void move(Shot& shot);
    /// True on reaching the point, where the step ends.
    static bool flyToward(Shot& shot, GVec2f point);
    void home(Shot& shot);
    static void stop(Shot& shot);
    /// Shots that meet bounce apart; tells whether any has.
    bool collide();

    GBSField& m_field;
    Particles& m_particles;
    GBSBubble& m_gunBubble;
    GBSPathQuery m_query;
    std::array<GBSBubble, kMostShots - 1> m_spares;
    std::array<Shot, kMostShots> m_shots;
    std::size_t m_count = 0;
    std::vector<Landing> m_landings;
};

} // namespace tessarine::viewer::bubbles
