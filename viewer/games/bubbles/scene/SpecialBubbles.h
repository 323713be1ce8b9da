#pragma once

#include "viewer/games/bubbles/scene/GBSAnim.h"

namespace tessarine::viewer::bubbles {

/// A hole or a predator draws the shot in and swallows it.
class GBSAnimHole : public GBSAnim {
public:
    GBSAnimHole(Stage stage, Cell shot, Cell eater);
    const GBSBubble* carried() const override { return &m_bubble; }
    const GClip* pictureOf(const GBSBubble& bubble) const override;

private:
    bool advance() override;
    [[nodiscard]] float progress(const char* key) const;

    Cell m_eater;
    BSFunc m_kind;
    GBSBubble m_bubble;
    GVec2f m_from;
    /// Of a predator that eats.
    GClip m_jaws;
    bool m_sinking = false;
};

/// A thorn pops the shot.
class GBSAnimThorn : public GBSAnim {
public:
    GBSAnimThorn(Stage stage, Cell shot);

private:
    bool advance() override { return m_field.anyPopping() && m_time < duration("tlf"); }
};

/// The snowflakes or the ghosts that a removal has woken become ordinary bubbles, each when its delay has run out.
class GBSAnimSnowflake : public GBSAnim {
public:
    GBSAnimSnowflake(Stage stage, BSFunc kind);
    /// `kind` is `Snowflake`, or `Ghost` for both sorts of ghost.
    [[nodiscard]] static std::vector<Cell> woken(const GBSField& field, BSFunc kind);

private:
    bool advance() override;

    BSFunc m_kind;
    std::vector<Cell> m_cells;
};

/// Each pest binds the nearest plain bubble in a snowflake.
class GBSAnimPest : public GBSAnim {
public:
    explicit GBSAnimPest(Stage stage);
    [[nodiscard]] static std::vector<Cell> pests(const GBSField& field);

private:
    bool advance() override;
    /// Looks through the snowflakes that no pest has been through before.
    [[nodiscard]] std::optional<Cell> findVictim(Cell pest);

    std::vector<Cell> m_victims;
    std::vector<bool> m_searched;
};

/// A gear rolls away from the shot and bursts the bubbles of its row.
class GBS2AnimGear : public GBSAnim {
public:
    GBS2AnimGear(Stage stage, Cell shot, Cell gear);
    const GBSBubble* carried() const override { return &m_bubble; }
    const GClip* pictureOf(const GBSBubble& bubble) const override;

private:
    bool advance() override;

    /// The last cell that it has reached.
    Cell m_cell;
    bool m_rollsLeft;
    GBSBubble m_bubble;
    GClip m_rolling;
};

/// A lightning strikes along its row.
class GBS2AnimLightning : public GBSAnim {
public:
    GBS2AnimLightning(Stage stage, Cell lightning);

private:
    bool advance() override { return m_time < duration("tlf"); }
};

/// Whether fire spreads to it. A lightning takes these and a few more.
[[nodiscard]] bool isBurnable(const GBSBubble& bubble);
/// Of one of the eight colours, and plain or a joker.
[[nodiscard]] bool isPlayable(const GBSBubble& bubble);

} // namespace tessarine::viewer::bubbles
