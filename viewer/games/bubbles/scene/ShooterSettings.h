#pragma once

#include "viewer/base/GData.h"
#include "viewer/games/bubbles/rules/Board.h"

namespace tessarine::viewer::bubbles {

/// What the designer has set for either shooter, held in a usable range. Sounds and linked objects are not here: they
/// are looked up when they are used.
struct ShooterSettings {
    ShooterSettings() = default;
    ShooterSettings(const GData& params, Generation generation);

    Geometry geometry;
    Physics physics;
    float predatorReach = 0;
    GunPlaces gun;
    CursorSettings cursor;
    BombRules bombs;
    BulletSettings bullet;
    int mineRadius = 1;

    int gameKind = kRowsByMisses;
    int skill = 0;
    int colorCount = 1;
    int customLines = 0;
    int customSteps = 5;
    int firstSteps = 0;
    int rowTime = 0;
    bool addsRows = true;
    bool pushesColumns = false;
    /// A waiting bubble whose colour has left the field gets another.
    bool keepsColorsPresent = false;
    bool saves = false;

private:
    void readSkill(const GData& params, Generation generation);
    void applyPreset(const GData& preset, Generation generation);
};

/// Numbers that a game can work with, whatever was written.
[[nodiscard]] int readInt(const GData& element, std::string_view key, int fallback, int least, int most);
[[nodiscard]] float readFloat(const GData& element, std::string_view key, float fallback, float least, float most);
/// The first block of a group, or an empty one.
[[nodiscard]] const GData& blockOf(const GData& params, std::string_view group);

/// In pixels, from the game's origin.
inline constexpr int kFurthest = 20'000;

} // namespace tessarine::viewer::bubbles
