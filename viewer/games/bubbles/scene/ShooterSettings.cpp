/*
 * Turns the designer's parameters into the numbers that a shooter runs on. Most values pass
 * through a clamp, so that a missing or absurd entry still gives something usable, while a limit
 * of -1 mostly stands for an entry that is absent. The geometry is read first, since the bubble's
 * radius sets the scale of the physics, the gun and the predator's reach. Skill comes last,
 * because a chosen preset writes over rules that were read before it.
 */
#include "viewer/games/bubbles/scene/ShooterSettings.h"

namespace tessarine::viewer::bubbles {
namespace {

constexpr int kLargestCell = 1000;
constexpr int kMostDots = 1000;
constexpr float kSmallestDivisor = 0.01F;
constexpr float kLargestFactor = 1e6F;

Geometry readGeometry(const GData& params, Generation generation) {
    const bool first = generation == Generation::First;
    Geometry geometry;
    // Only the first generation takes its size from the parameters. The second has a fixed field
    // of 16 by 17, whatever they say.
    geometry.columns = first ? readInt(params, "pnw", 10, 1, Geometry::kLongestSide) : 16;
    geometry.rows = first ? readInt(params, "pnh", 13, 1, Geometry::kLongestSide) : 17;
    geometry.left = readInt(params, "offx", geometry.left, -kFurthest, kFurthest);
    geometry.top = readInt(params, "offy", geometry.top, -kFurthest, kFurthest);
    geometry.cellWidth = readInt(params, "bw", geometry.cellWidth, 1, kLargestCell);
    geometry.rowHeight = readInt(params, "bh", geometry.rowHeight, 1, kLargestCell);
    geometry.radius = readInt(params, "br", geometry.radius, 1, kLargestCell / 2);
    geometry.minDrawn = readInt(params, "brmn", geometry.minDrawn, 0, geometry.radius);
    // The lower bound follows `minDrawn`, but is at least 1, so the largest drawn size is never
    // zero. As `minDrawn` cannot exceed the radius, and that is at most 500, the bounds stay in
    // order for the clamp.
    geometry.maxDrawn = readInt(params, "brmx", geometry.maxDrawn, std::max(geometry.minDrawn, 1), kLargestCell);
    return geometry;
}

Physics readPhysics(const GData& params, int radius) {
    // The radius for which the usual values were chosen.
    constexpr float kTunedRadius = 15;
    const GData& block = blockOf(params, "ph");
    const auto divisor = [&](const char* key, float usual) {
        // The lower limit keeps the callers, which divide 1 by the result, from dividing by zero.
        return readFloat(block, key, usual, kSmallestDivisor, kLargestFactor);
    };
    Physics physics;
    physics.impulse = readFloat(block, "mv", physics.impulse, -kLargestFactor, kLargestFactor);
    physics.reach = readFloat(block, "mvc", physics.reach, 0, Geometry::kLongestSide);
    physics.restingDistance = block.getInt("md2", physics.restingDistance);
    physics.restingSpeed = block.getInt("mv2", physics.restingSpeed);
    // Written as a percentage but held as a fraction, so the usual value is scaled up before the
    // read and the result down after it.
    physics.damping = readFloat(block, "dn", physics.damping * kPercent, 0, kPercent) / kPercent;
    // The entry says how many steps a bubble needs at top speed to cross its own radius: with a
    // radius of 15 and the usual 10, the limit is 1.5.
    physics.maxSpeed = static_cast<float>(radius) / readFloat(block, "mxv", 10, 1, kLargestFactor);
    physics.stiffness = 1 / divisor("el", 128);
    physics.kick = 1 / divisor("bng", 2);
    // A designer who gives a physics block has tuned it for this radius, so nothing is scaled.
    // Without one, a radius of 30 gives 15 / 30 = 0.5.
    physics.scale = params.findChild("ph") ? 1 : kTunedRadius / static_cast<float>(radius);
    return physics;
}

GunPlaces readGunPlaces(const GData& params, Generation generation, int radius) {
    const auto point = [&](const std::string& stem) {
        return GVec2f{readFloat(params, stem + 'x', 0, -kFurthest, kFurthest),
                      readFloat(params, stem + 'y', 0, -kFurthest, kFurthest)};
    };
    const int drop = readInt(params, "fdy", 0, -kFurthest, kFurthest);
    // A drop of 0 counts as not set and becomes one bubble's diameter, so a radius of 15 gives 30.
    GunPlaces places{.muzzle = point("fb"), .drop = static_cast<float>(drop != 0 ? drop : 2 * radius)};
    // A next place at (0, 0) also counts as not set, and then the third place is not read either.
    if (generation == Generation::Second && point("nb") != GVec2f{}) {
        places.next = point("nb");
        places.third = point("n3b");
    }
    return places;
}

CursorSettings readCursor(const GData& params) {
    constexpr float kLargestScale = 100;
    CursorSettings cursor;
    cursor.dots = readInt(params, "curcnt", cursor.dots, 1, kMostDots);
    cursor.extraSegments = params.getInt("curlns");
    cursor.length = params.getFloat("curlen");
    // The lower bound keeps the growth times the number of dots from falling below -1: with 20
    // dots it is -0.05. The dots must therefore be read first.
    cursor.gapGrowth = readFloat(params, "curkoef", 0, -1.0F / static_cast<float>(cursor.dots), kLargestScale);
    cursor.minScale = readFloat(params, "curminsc", cursor.minScale, 0, kLargestScale);
    // Bounded below by the smallest scale, which is already clamped, so the two cannot cross.
    cursor.maxScale = readFloat(params, "curmaxsc", cursor.maxScale, cursor.minScale, kLargestScale);
    cursor.pulseMs = params.getInt("cursctm", cursor.pulseMs);
    return cursor;
}

void readBombRule(const GData& params, BombRule& rule) {
    // The rule's own name is the start of each key, so one function serves every kind of bomb.
    // Without its entries a rule has a chance of 0 and -1 for the rest.
    const std::string stem = rule.name;
    rule.percent = readInt(params, stem + "prob", 0, 0, kPercent);
    rule.most = params.getInt(stem + "numa", -1);
    rule.skips = params.getInt(stem + "skips", -1);
    rule.leastRemoved = params.getInt(stem + "n1", -1);
    rule.mostRemoved = params.getInt(stem + "n2", -1);
    rule.hits = params.getInt(stem + "stepsok", -1);
    rule.misses = params.getInt(stem + "stepsmiss", -1);
    rule.period = params.getInt(stem + "steps", -1);
}

int readCustomColors(const GData& block, Generation generation) {
    const int colors = block.getInt("colors", 4);
    // A number out of range means all colours and is not moved to the nearest bound, so 0 gives
    // the highest and not 1. A missing entry reads as 4.
    return colors >= 1 && colors <= highestColor(generation) ? colors : highestColor(generation);
}

/// How many colours in a row, from the first, have a picture.
int countPictures(const GData& params, Generation generation) {
    int count = 0;
    const auto hasPicture = [&](int color) {
        if (generation == Generation::Second)
            return params.getInt("res" + std::to_string(color)) > 0;
        const GDataGroup blocks = params.findGroup("bres");
        return std::ranges::any_of(
            blocks, [&](const GDataPtr& each) { return each->getInt("col") == color && each->getInt("res") > 0; });
    };
    // Stops at the first gap: with pictures for colours 1, 2 and 4 the count is 2.
    while (count < highestColor(generation) && hasPicture(count + 1))
        ++count;
    return count;
}

int readMineRadius(const GData& element) {
    return readInt(element, "bomb1radius", 1, 0, Geometry::kLongestSide);
}

} // namespace

int readInt(const GData& element, std::string_view key, int fallback, int least, int most) {
    // The fallback is clamped too. `least` must not exceed `most`, or the clamp is undefined,
    // which matters where a caller works a bound out from another setting.
    return std::clamp(element.getInt(key, fallback), least, most);
}

float readFloat(const GData& element, std::string_view key, float fallback, float least, float most) {
    return std::clamp(element.getFloat(key, fallback), least, most);
}

const GData& blockOf(const GData& params, std::string_view group) {
    // One empty block serves every caller and lives as long as the program. A block that was found
    // belongs to `params`, so the reference must not outlive them.
    static const GData none;
    const GData* block = params.findChild(group);
    return block ? *block : none;
}

// Members are initialised in the order of their declaration, so `geometry` must stay declared
// ahead of `physics` and `gun`, which use its radius.
ShooterSettings::ShooterSettings(const GData& params, Generation generation)
    : geometry(readGeometry(params, generation)), physics(readPhysics(params, geometry.radius)),
      gun(readGunPlaces(params, generation, geometry.radius)), cursor(readCursor(params)) {
    constexpr float kSlowestBullet = 10;
    if (generation == Generation::Second) {
        // Written in bubble diameters and held in pixels: 1.5 with a radius of 15 gives 1.5 * 2 *
        // 15 = 45.
        predatorReach = readFloat(blockOf(params, "ph"), "predd", 0, 0, Geometry::kLongestSide) * 2 *
                        static_cast<float>(geometry.radius);
    }
    for (BombRule* rule : {&bombs.color, &bombs.bullet, &bombs.mine})
        readBombRule(params, *rule);
    // Written in pixels a second and held in pixels a millisecond, so the usual 1000 becomes 1.
    // The lower limit keeps the bullet moving.
    bullet = {readFloat(params, "bomb3vel", 1000, kSlowestBullet, kLargestFactor) / kMillisecondsPerSecond,
              params.getInt("bomb3num", -1)};
    mineRadius = readMineRadius(params);

    gameKind = params.getInt("knd");
    firstSteps = std::max(params.getInt("stepsinit"), 0);
    rowTime = params.getInt("atm", 5000);
    addsRows = params.getBool("addrow", true);
    pushesColumns = params.getBool("addrowt");
    keepsColorsPresent = params.getBool("fbub1");
    saves = params.getBool("save");
    // Must follow the bombs, the bullet and the mine's radius, since a preset replaces parts of
    // them.
    readSkill(params, generation);
}

void ShooterSettings::readSkill(const GData& params, Generation generation) {
    const GData& custom = blockOf(params, "lvcust");
    customLines = custom.getInt("lines");
    customSteps = custom.getInt("steps", customSteps);
    skill = params.getInt("lv");
    // The two easiest skills have two colours and one colour less than all.
    const int spared = skill == 0 || skill == 1 ? 2 - skill : 0;
    colorCount = highestColor(generation) - spared;
    // Nobody could hit a colour that is not drawn.
    if (const int pictures = countPictures(params, generation); pictures > 0)
        colorCount = std::min(colorCount, pictures);
    // A custom game's own number replaces the one worked out from skill and pictures.
    if (skill == GameRecord::kCustomSkill)
        colorCount = readCustomColors(custom, generation);

    // A negative number selects no preset. Otherwise the first block with the same level is
    // applied, and later ones are ignored.
    const int preset = params.getInt("rules_preset", -1);
    for (const GDataPtr& each : params.findGroup("skilllevel")) {
        if (preset >= 0 && each->getInt("level", -1) == preset) {
            applyPreset(*each, generation);
            break;
        }
    }
}

// A preset turns the game into a custom one, whatever skill was set. What it does not name, such
// as the bullet's speed, keeps the value read earlier, but an entry missing from the preset falls
// back to its default and not to that earlier value.
void ShooterSettings::applyPreset(const GData& preset, Generation generation) {
    skill = GameRecord::kCustomSkill;
    colorCount = readCustomColors(preset, generation);
    // The fallback comes from fresh settings, because `customSteps` may already hold the number of
    // the custom block.
    customSteps = preset.getInt("steps", ShooterSettings().customSteps);
    bombs.mine.percent = readInt(preset, "bomb1prob", 0, 0, kPercent);
    mineRadius = readMineRadius(preset);
    bombs.color.most = preset.getInt("bomb2numa", -1);
    bombs.color.period = preset.getInt("bomb2steps", -1);
    bombs.bullet.percent = readInt(preset, "bomb3prob", 0, 0, kPercent);
    bullet.bounces = preset.getInt("bomb3num", -1);
}

} // namespace tessarine::viewer::bubbles
